// Objects with damage in them, as the painter opens, shows, changes and writes them. PAINTER_FUZZ_ROUNDS
// makes it run longer, and PAINTER_FUZZ_SEED starts it elsewhere.
#include "database/database.h"
#include "painter/editing/arrange.h"
#include "painter/editing/edit.h"
#include "painter/editing/erase.h"
#include "painter/load/crosstab.h"
#include "painter/selection/selection.h"
#include "propmodel/session.h"
#include "tests/damage.h"
#include "tests/objects.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/opened_object.h"
#include "tests/samples.h"
#include "win32/testing_dialogs.h"

namespace {

void ReadProperties(PZV_PAINTER& painter, const PZV_SUBJECT& subject) {
    const auto type = PZV_PROPERTYSESSION::of(painter).typeOf(subject);
    if (!type) return;
    for (PZV_VARIABLE& variable : type->variables()) {
        std::string value;
        variable.GetValue(&value);
    }
}

TEST(DamagedObjects, AreShownChangedAndWrittenWithoutHarm) {
    const MessageBoxAnswers boxes;
    const std::vector<std::string> files = ObjectFiles();
    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
    Damage random(setting("PAINTER_FUZZ_SEED", 1), kPiecesOfObjects);
    int shown = 0;
    for (unsigned round = setting("PAINTER_FUZZ_ROUNDS", 150); round > 0; --round) {
        std::string source = ContentOf(random.oneOf(files));
        for (std::size_t changes = 1 + random.below(4); changes > 0; --changes) random.damage(source);
        SCOPED_TRACE(source);
        if (!pzvOpenSource(painter, source)) continue;
        ++shown;
        PumpMessages();
        const std::string before = Written(painter);
        ReadProperties(painter, PZV_DESIGN{});
        for (const auto& [id, control] : painter.controls) ReadProperties(painter, id);
        pzvSelectByCommand(painter, PZV_SELECT::ALL);
        pzvEditControls(painter, PZVSTEP_CHANGE, pzvSelectedControls(painter),
                        [](PZV_SAVEDCONTROL& control) { OffsetRect(&control.place.rect, 3, 5); });
        pzvArrangeSelected(painter, PZV_ARRANGE::ENDS, PZV_AXIS::ACROSS);
        pzvDeleteSelected(painter);
        while (painter.undoStack->CanUndo()) ASSERT_EQ(painter.undoStack->Undo(), S_OK);
        ASSERT_EQ(Written(painter), before);
    }
    EXPECT_GT(shown, 0);
}

// Somebody may have written the file by hand.
TEST(DamagedObjects, ACrosstabMayLackItsDefinition) {
    KX_TRANSACTION transaction;
    ASSERT_TRUE(kxvmDbConnect(transaction, {.database = SampleDatabase()}));
    OpenedObject opened;
    opened.app.transaction = &transaction;
    const std::string begin = "release 9;zevoform(processing=4 )detail(height=60 )";
    const std::string table =
        "table(column=(type=char(40) name=name )retrieve=\"SELECT dept_name FROM department\" )";
    const std::string crosstab = "crosstab(band=foreground columns=\"name\" rows=\"\" values=\"\" )";
    for (const std::string& said : {std::string(), table, crosstab}) {
        SCOPED_TRACE(said);
        ASSERT_TRUE(pzvOpenSource(*opened.painter, begin + said));
        EXPECT_FALSE(During([&] { return pzvCrosstabDialog(*opened.painter); },
                            [](HWND dialog) { Press(dialog, IDCANCEL); }));
        EXPECT_TRUE(pzvOpenSource(*opened.painter, Written(*opened.painter)));
    }
}

}  // namespace
