// Editing on the layout as a person does it: placing, deleting, arranging, copying, and taking all of it
// back.
#include <algorithm>
#include <map>
#include <random>

#include "dialogs/columns/expression_parts.h"
#include "dialogs/datasource/report_choice.h"
#include "dialogs/presentation/graph_data.h"
#include "engine/source/writer.h"
#include "host/commands.h"
#include "painter/editing/aggregate.h"
#include "painter/editing/arrange.h"
#include "painter/editing/clipboard.h"
#include "painter/editing/edit.h"
#include "painter/editing/erase.h"
#include "painter/editing/groups.h"
#include "painter/editing/new_control.h"
#include "painter/editing/place_tool.h"
#include "painter/load/open_object.h"
#include "painter/parts/design.h"
#include "painter/selection/selection.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/offered_values.h"
#include "tests/painter/opened_object.h"
#include "tests/painter/program.h"

namespace {

using Names = std::vector<std::string>;

// A person who does anything at any time.
class RandomEditor {
  public:
    RandomEditor(PZV_PAINTER& painter, unsigned seed) : painter_(painter), random_(seed) {}

    void step() {
        switch (below(16)) {
            case 0:
            case 1:
                return selectSome();
            case 2:
            case 3:
            case 4:
                return press(static_cast<int>(VK_LEFT + below(4)));
            case 5:
                KeyPress(static_cast<int>(VK_LEFT + below(4)), MK_SHIFT);
                return;
            case 6:
                return place();
            case 7:
                return pzvPlaceColumn(painter_, 1 + below(7), {below(700), below(200)});
            case 8:
                if (below(3) == 0) pzvDeleteSelected(painter_);
                return;
            case 9:
                return paste();
            case 10:
                return pzvArrangeSelected(painter_, static_cast<PZV_ARRANGE>(below(5)),
                                          static_cast<PZV_AXIS>(below(2)));
            case 11:
                return pzvAddAggregateFields(painter_, below(2) ? "sum" : "count");
            case 12:
                painter_.undoStack->Undo();
                return;
            case 13:
            case 14:
                return choose();
            default:
                painter_.undoStack->Redo();
        }
    }

  private:
    int below(int end) { return static_cast<int>(random_() % static_cast<unsigned>(end)); }
    void press(int key) { SendMessage(painter_.surface, WM_KEYDOWN, static_cast<WPARAM>(key), 1); }

    void selectSome() {
        std::vector<HGOB> gobs = pzvTopLevelGobs(painter_);
        if (gobs.empty()) return;
        std::ranges::shuffle(gobs, random_);
        gobs.resize(std::min<std::size_t>(gobs.size(), static_cast<std::size_t>(1 + below(4))));
        pzvSelectGobs(painter_, gobs);
    }

    void place() {
        constexpr PZV_KIND kTools[] = {PZV_KIND::TEXT,    PZV_KIND::BUTTON,   PZV_KIND::LINE,
                                       PZV_KIND::COMPUTE, PZV_KIND::GROUPBOX, PZV_KIND::RECTANGLE,
                                       PZV_KIND::TODAY,   PZV_KIND::PAGE,     PZV_KIND::ELLIPSE,
                                       PZV_KIND::GRAPH,   PZV_KIND::REPORT,   PZV_KIND::ROUNDRECTANGLE,
                                       PZV_KIND::OLE};
        const int x = below(700);
        const int y = below(250);
        const PZV_KIND tool = kTools[below(static_cast<int>(std::size(kTools)))];
        pzvChooseTool(painter_, tool);
        During(
            [&] {
                pzvPlaceWithTool(painter_, {x, y, x + below(60), y + below(40)});
            },
            [&](HWND dialog) { sayWhatToShow(dialog, tool); });
    }
    void sayWhatToShow(HWND dialog, PZV_KIND tool) {
        if (tool == PZV_KIND::COMPUTE) SetDlgItemText(dialog, expression::kText, "count(1 for all)");
        if (tool == PZV_KIND::REPORT)
            SendDlgItemMessage(dialog, report_choice::kObjects, LB_SETCURSEL, below(9), 0);
        if (tool == PZV_KIND::GRAPH)
            for (const int field : {graph_data::kCategory, graph_data::kValue})
                SetDlgItemText(dialog, field, "1");
        Press(dialog, IDOK);
    }

    // What is selected, from back to front.
    std::vector<std::string> stack() const {
        std::vector<PZV_CONTROL*> controls = pzvSelectedControls(painter_);
        std::ranges::sort(controls, {}, [&](const PZV_CONTROL* control) {
            return kxDrawGetGobPlace(painter_.surface, control->gob).order;
        });
        std::vector<std::string> shown;
        for (const PZV_CONTROL* control : controls) {
            shown.push_back(std::to_string(static_cast<int>(control->kind)));
            for (const zve::PropertyId property : {zve::PropertyId("text"), zve::PropertyId("expression")})
                shown.back().append(" ").append(control->value(property));
        }
        return shown;
    }
    void paste() {
        const std::vector<std::string> copied = stack();
        if (copied.empty() || painter_.controls.size() > 60) return;
        if (below(3)) {
            const bool cuts = below(2);
            runCommand(cuts ? IDM_CUT : IDM_COPY);
            if (cuts && painter_.current) return;  // a crosstab needs it
            runCommand(IDM_PASTE);
        } else {
            runCommand(IDM_DUPLICATE);
        }
        const std::vector<std::string> pasted = stack();
        if (pasted.size() != copied.size()) return;
        EXPECT_EQ(pasted, copied) << "others lie in front now";
    }

    void runCommand(unsigned command) { SendMessage(painter_.documentWindow, WM_COMMAND, command, 0); }

    void choose() {
        const auto choice = ChooseAnything(painter_, [this](int end) { return below(end); });
        EXPECT_TRUE(!choice || choice->isTaken) << choice->what;
    }

    PZV_PAINTER& painter_;
    std::mt19937 random_;
};

class AnythingGoes : public ProgramTest, public testing::WithParamInterface<const char*> {};

}  // namespace

TEST_P(AnythingGoes, AndIsTakenBackWhole) {
    const MessageBoxAnswers answers(std::vector<int>(10000, IDNO));
    PZV_PAINTER* painter = open(GetParam());
    ASSERT_TRUE(painter);
    const std::string first = Written(*painter);
    IKX_UndoStack& steps = *painter->undoStack;
    for (unsigned seed = 1; seed <= 6; ++seed) {
        RandomEditor editor(*painter, seed);
        for (int i = 0; i < 400; ++i) editor.step();
        while (steps.CanRedo()) ASSERT_EQ(steps.Redo(), S_OK);
        const std::string last = Written(*painter);
        int done = 0;
        for (; steps.CanUndo(); ++done) ASSERT_EQ(steps.Undo(), S_OK);
        EXPECT_GT(done, 20);
        ASSERT_EQ(Written(*painter), first) << "seed " << seed;
        while (steps.CanRedo()) ASSERT_EQ(steps.Redo(), S_OK);
        ASSERT_EQ(Written(*painter), last) << "seed " << seed;
        while (steps.CanUndo()) steps.Undo();
    }
}
INSTANTIATE_TEST_SUITE_P(Samples, AnythingGoes,
                         testing::Values("employee_list", "department_grid", "salaries_by_department",
                                         "customer_labels", "employee_card", "sales_graph", "sales_crosstab",
                                         "sales_overview"));

TEST_F(ProgramTest, PlacesAControlByClickAndByDrag) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    kxDrawSnapGrid(painter->surface, false);
    RECT footer;
    kxDrawGetSectionRect(painter->surface, painter->object->footer, &footer);
    const int y = footer.top - 12;
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_TEXT));
    PumpMessages();
    MouseClick(painter->surface, 300, y);
    PumpMessages();
    ASSERT_EQ(SelectedNames(*painter), Names({"t_1"}));
    EXPECT_EQ(pzvWrittenControl(*painter, Control(*painter, "t_1")).value("name"), "t_1");
    EXPECT_EQ(painter->tool, PZV_KIND::POINTER);

    // Over another control, too.
    const POINT at = CentreOf(*painter, Control(*painter, "title_t"));
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_RECTANGLE));
    PumpMessages();
    MousePress(painter->surface, at.x, at.y);
    MouseMove(painter->surface, at.x + 30, at.y + 5, MK_LBUTTON);
    MouseMove(painter->surface, at.x + 50, at.y + 10, MK_LBUTTON);
    MouseRelease(painter->surface, at.x + 50, at.y + 10);
    PumpMessages();
    ASSERT_EQ(SelectedNames(*painter), Names({"r_1"}));
    const RECT rect = kxDrawGetGobPlace(painter->surface, painter->current).rect;
    EXPECT_EQ(rect.right - rect.left, 50);
    EXPECT_EQ(rect.bottom - rect.top, 10);
    EXPECT_EQ(painter->undoStack->UndoDescription(), "Control Add");

    // Shift places one more of these where nothing stands.
    MouseClick(painter->surface, 400, y, MouseButton::Left, MK_SHIFT);
    PumpMessages();
    EXPECT_EQ(SelectedNames(*painter), Names({"r_2"}));
    MouseClick(painter->surface, at.x + 20, at.y + 5, MouseButton::Left, MK_SHIFT);
    PumpMessages();
    EXPECT_FALSE(painter->names.contains("r_3"));
    painter->undoStack->Undo();

    // Given up: by Escape, and by a click below all bands.
    const std::size_t controls = painter->controls.size();
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_BUTTON));
    PumpMessages();
    MouseClick(painter->surface, 300, footer.bottom + 100);
    PumpMessages();
    EXPECT_EQ(painter->controls.size(), controls);

    // Out of the surface nothing can be seen.
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_GROUP_BOX));
    PumpMessages();
    MousePress(painter->surface, 300, 30);
    MouseMove(painter->surface, 250, 10, MK_LBUTTON);
    MouseMove(painter->surface, 200, -5, MK_LBUTTON);
    MouseRelease(painter->surface, 200, -5);
    PumpMessages();
    EXPECT_EQ(kxDrawGetGobPlace(painter->surface, painter->current).rect, RECT(200, 0, 300, 30));
    painter->undoStack->Undo();

    painter->undoStack->Undo();
    painter->undoStack->Undo();
    EXPECT_FALSE(painter->undoStack->CanUndo());
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, AGridsColumnTakesItsHeadingWithIt) {
    PZV_PAINTER* painter = open("department_grid");
    ASSERT_TRUE(painter);
    const std::string before = Written(*painter);
    const std::size_t columns = kxDrawGetColumns(painter->surface).size();
    Click(*painter, "dept_name");
    KeyPress(VK_DELETE);
    PumpMessages();
    EXPECT_EQ(kxDrawGetColumns(painter->surface).size(), columns - 1);
    EXPECT_THROW(Control(*painter, "dept_name_t"), std::out_of_range);
    EXPECT_EQ(painter->undoStack->UndoDescription(), "Control Delete");
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_UNDO));
    PumpMessages();
    EXPECT_EQ(Written(*painter), before);

    pzvPlaceColumn(*painter, 2, {400, 60});
    EXPECT_EQ(kxDrawGetColumns(painter->surface).size(), columns + 1);
    painter->undoStack->Undo();
    EXPECT_EQ(Written(*painter), before);
    EXPECT_TRUE(close());
}

// Of each selected column how far its heading stands from it.
static std::map<std::string, int> HeadingsBeside(const PZV_PAINTER& painter) {
    std::map<std::string, int> distances;
    const auto leftOf = [&](const PZV_CONTROL& control) {
        return int{kxDrawGetGobPlace(painter.surface, control.gob).rect.left};
    };
    const std::vector<PZV_CONTROL*> selected = pzvSelectedControls(painter);
    for (const PZV_CONTROL* column : selected)
        for (const PZV_CONTROL* text : selected)
            if (column->kind == PZV_KIND::COLUMN && text->kind == PZV_KIND::TEXT &&
                text->value("tag") == column->value("tag"))
                distances[std::string(text->value("tag"))] = leftOf(*text) - leftOf(*column);
    return distances;
}

TEST_F(ProgramTest, PastedColumnsOfAGridStandBelowTheirHeadings) {
    struct PasteCase {
        const char* sample;
        Names columns;
        bool cuts;
    };
    const PasteCase cases[] = {{"department_grid", {"dept_name"}, true},
                               {"department_grid", {"dept_id", "dept_name"}, true},
                               {"department_grid", {"dept_id", "location"}, false},
                               {"sales_crosstab", {"country"}, false}};
    for (const auto& [sample, columns, cuts] : cases) {
        SCOPED_TRACE(sample + columns.back());
        PZV_PAINTER* painter = open(sample);
        ASSERT_TRUE(painter);
        std::vector<HGOB> gobs;
        for (const std::string& column : columns)
            for (const std::string& name : {column, column + "_t"}) {
                PZV_CONTROL& control = Control(*painter, name);
                pzvEditControls(*painter, PZVSTEP_CHANGE, {&control},
                                [&](PZV_SAVEDCONTROL& tagged) { tagged.set("tag", column); });
                gobs.push_back(control.gob);
            }
        pzvSelectGobs(*painter, gobs);
        const std::string before = Written(*painter);
        const auto distances = HeadingsBeside(*painter);
        ASSERT_EQ(distances.size(), columns.size());
        const std::vector<unsigned> commands =
            cuts ? std::vector{IDM_CUT, IDM_PASTE} : std::vector{IDM_DUPLICATE};
        for (const unsigned command : commands) {
            ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, command));
            PumpMessages();
        }
        EXPECT_EQ(HeadingsBeside(*painter), distances);
        EXPECT_EQ(SelectedNames(*painter).size(), gobs.size());
        for (std::size_t step = 0; step < commands.size(); ++step) painter->undoStack->Undo();
        EXPECT_EQ(Written(*painter), before);
        const MessageBoxAnswers no({IDNO});
        EXPECT_TRUE(close());
    }
}

// Outside the detail the grid says where a column stands, and what was pasted above it goes along.
TEST_F(ProgramTest, AColumnPastedIntoAGridsHeaderKeepsItsHeading) {
    PZV_PAINTER* form = open("dd_departments");
    ASSERT_TRUE(form);
    const PZV_CONTROL& name = Control(*form, "dept_name");
    PZV_SAVEDCONTROL heading = pzvNewText(*form, "Name");
    OffsetRect(&heading.place.rect, kxDrawGetGobPlace(form->surface, name.gob).rect.left - 2, 0);
    pzvSelectGobs(*form, {name.gob, pzvAddControl(*form, heading)->gob});
    ASSERT_TRUE(pzvCopyControls(*form));

    PZV_PAINTER* grid = open("department_grid");
    ASSERT_TRUE(grid);
    pzvPasteControls(*grid);
    std::map<PZV_KIND, KXDRAW_PLACE> pasted;
    for (const PZV_CONTROL* control : pzvSelectedControls(*grid))
        pasted[control->kind] = kxDrawGetGobPlace(grid->surface, control->gob);
    ASSERT_EQ(pasted[PZV_KIND::COLUMN].section, grid->object->headers[0]);
    EXPECT_EQ(pasted[PZV_KIND::TEXT].rect.left, pasted[PZV_KIND::COLUMN].rect.left - 2);
}

// In a grid the second one pushes the first one along.
TEST_F(ProgramTest, AHeadingStandsAboveItsColumnAlsoWhereAnotherOneLayOverThat) {
    PZV_PAINTER* from = open("department_staff");
    ASSERT_TRUE(from);
    const PZV_CONTROL& name = Control(*from, "dept_name");
    const POINT within = CentreOf(*from, name);
    const int id = from->object->source->object.columnNumber("dept_id");
    pzvPlaceColumn(*from, id, {within.x - 100, within.y - 10});
    const HGOB over = pzvSelectedControls(*from).front()->gob;
    pzvSelectGobs(*from, {Control(*from, "title_t").gob, name.gob, over});
    const auto distance = [](const PZV_PAINTER& painter) {
        std::map<PZV_KIND, int> left;
        for (const PZV_CONTROL* control : pzvSelectedControls(painter))
            if (control->name.starts_with("title") || control->name.starts_with("dept_name"))
                left[control->kind] = kxDrawGetGobPlace(painter.surface, control->gob).rect.left;
        return left.at(PZV_KIND::TEXT) - left.at(PZV_KIND::COLUMN);
    };
    const int copied = distance(*from);
    ASSERT_TRUE(pzvCopyControls(*from));

    PZV_PAINTER* grid = open("department_grid");
    ASSERT_TRUE(grid);
    pzvPasteControls(*grid);
    EXPECT_EQ(distance(*grid), copied);
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

// What is made from a column that a crosstab repeats repeats with it, and only the column itself is needed.
TEST_F(ProgramTest, ACrosstabsSubtotalsRepeatWithTheirColumn) {
    PZV_PAINTER* painter = open("sales_crosstab");
    ASSERT_TRUE(painter);
    pzvCreateGroup(*painter, {"country"});
    for (const char* column : {"sum_amount", "sum_amount_total"}) {
        pzvSelectGobs(*painter, {Control(*painter, column).gob});
        pzvAddAggregateFields(*painter, "sum");
    }
    const auto repeats = [&](std::string_view expression) {
        for (const auto& [id, control] : painter->controls)
            if (control->value("expression") == expression) {
                EXPECT_TRUE(pzvCanDeleteControl(*painter, control->gob));
                return control->flag("crosstab.repeat");
            }
        ADD_FAILURE() << expression;
        return false;
    };
    EXPECT_TRUE(repeats("sum(sum_amount for group 1)"));
    EXPECT_FALSE(repeats("sum(sum_amount_total for group 1)"));

    pzvSelectGobs(*painter, {Control(*painter, "sum_amount").gob});
    ASSERT_TRUE(pzvCopyControls(*painter));
    pzvPasteControls(*painter);
    EXPECT_TRUE(pzvCanDeleteControl(*painter, painter->current));
    pzvDeleteSelected(*painter);
    const MessageBoxAnswers answers({IDOK});
    EXPECT_FALSE(pzvCanDeleteControl(*painter, Control(*painter, "sum_amount").gob));
}

TEST_F(ProgramTest, ACrosstabKeepsItsResultColumnAlsoAmongOthers) {
    PZV_PAINTER* painter = open("sales_crosstab");
    ASSERT_TRUE(painter);
    const std::string before = Written(*painter);
    const MessageBoxAnswers told;
    pzvSelectByCommand(*painter, PZV_SELECT::ALL);
    for (const unsigned command : {IDM_DELETE, IDM_CUT}) SendMessage(document, WM_COMMAND, command, 0);
    EXPECT_EQ(told.shown().size(), 2u);
    EXPECT_EQ(Written(*painter), before);
}

TEST_F(ProgramTest, CopiesBetweenPaintersAndLosesNothingOfOthers) {
    PZV_PAINTER* from = open("employee_list");
    ASSERT_TRUE(from);
    const HWND first = document;
    Click(*from, "title_t");
    Click(*from, "salary", MK_CONTROL);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_COPY));
    PumpMessages();
    PZV_PAINTER* to = open("phone_list");
    ASSERT_TRUE(to);
    const MessageBoxAnswers answers({IDOK, IDNO});
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PASTE));
    PumpMessages();
    EXPECT_FALSE(SelectedNames(*to).empty());
    // Its controls go with the painter that they were copied from.
    const HWND second = document;
    document = first;
    EXPECT_TRUE(close());
    EXPECT_FALSE(pzvCanPasteControls());
    document = second;
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, PastedControlsKeepTheirColumns) {
    PZV_PAINTER* from = open("employee_list");
    ASSERT_TRUE(from);
    const HWND first = document;
    Click(*from, "dept_id");
    Click(*from, "emp_name", MK_CONTROL);
    ASSERT_TRUE(pzvCopyControls(*from));

    // Its table has one of the two, and another column where the other one was.
    PZV_PAINTER* to = open("department_staff");
    ASSERT_TRUE(to);
    const MessageBoxAnswers answers({IDOK, IDNO, IDNO});
    pzvPasteControls(*to);
    const std::vector<PZV_CONTROL*> pasted = pzvSelectedControls(*to);
    ASSERT_EQ(pasted.size(), 1u);
    EXPECT_EQ(pasted[0]->number("id"), to->object->source->object.columnNumber("dept_id"));
    EXPECT_TRUE(close());
    document = first;
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, PastedControlsStandAboveTheBar) {
    PZV_PAINTER* from = open("salaries_by_department");
    ASSERT_TRUE(from);
    pzvSelectByCommand(*from, PZV_SELECT::ALL);
    ASSERT_TRUE(pzvCopyControls(*from));
    PZV_PAINTER* to = open("employee_list");
    ASSERT_TRUE(to);
    const MessageBoxAnswers answers({IDOK, IDNO, IDNO});
    pzvPasteControls(*to);
    EXPECT_GT(pzvSelectedControls(*to).size(), 5u);
    const std::vector<KXDRAW_BANDPLACE> bands = kxDrawGetSectionPlaces(to->surface);
    for (const PZV_CONTROL* control : pzvSelectedControls(*to)) {
        const auto [section, rect, order] = kxDrawGetGobPlace(to->surface, control->gob);
        const auto band = std::ranges::find(bands, section, &KXDRAW_BANDPLACE::section);
        ASSERT_NE(band, bands.end());
        EXPECT_TRUE(rect.top <= 0 || rect.bottom <= band->end - band->top) << control->name;
    }
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, PastedControlsStandAsTheyStoodToEachOther) {
    PZV_PAINTER* from = open("employee_list");
    ASSERT_TRUE(from);
    const auto distance = [](const PZV_PAINTER& painter, const char* one, const char* other) {
        const auto top = [&](const char* name) {
            return kxDrawGetGobPlace(painter.surface, Control(painter, name).gob).rect.top;
        };
        return top(other) - top(one);
    };
    pzvSelectGobs(*from, {Control(*from, "title_t").gob, Control(*from, "subtitle_t").gob});
    ASSERT_TRUE(pzvCopyControls(*from));
    PZV_PAINTER* to = open("department_staff");  // its header is lower
    ASSERT_TRUE(to);
    const MessageBoxAnswers answers({IDNO, IDNO});
    pzvPasteControls(*to);
    const std::vector<PZV_CONTROL*> pasted = pzvSelectedControls(*to);
    ASSERT_EQ(pasted.size(), 2u);
    EXPECT_EQ(distance(*to, pasted[0]->name.c_str(), pasted[1]->name.c_str()),
              distance(*from, "title_t", "subtitle_t"));
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, PastedReportsHaveRoomAndNeverShowThemselves) {
    PZV_PAINTER* from = open("department_staff");
    ASSERT_TRUE(from);
    Click(*from, "zv_staff");
    ASSERT_TRUE(pzvCopyControls(*from));
    const MessageBoxAnswers boxes({IDOK, IDNO});
    PZV_PAINTER* own = open("staff_list");
    ASSERT_TRUE(own);
    pzvPasteControls(*own);
    EXPECT_EQ(boxes.shown().size(), 1u);
    EXPECT_FALSE(own->undoStack->CanUndo());
    PZV_PAINTER* to = open("price_list");
    ASSERT_TRUE(to);
    pzvPasteControls(*to);
    const PZV_CONTROL& report = Control(*to, "zv_staff");
    const KXDRAW_PLACE place = kxDrawGetGobPlace(to->surface, report.gob);
    for (const KXDRAW_BANDPLACE& band : kxDrawGetSectionPlaces(to->surface))
        EXPECT_TRUE(band.section != place.section || place.rect.bottom <= band.end - band.top);
    EXPECT_TRUE(close());
}

// The window is the same, but the object is another one.
TEST_F(ProgramTest, PastesIntoTheObjectThatWasOpenedInPlaceOfTheCopiedOne) {
    PZV_PAINTER* painter = open("department_staff");
    ASSERT_TRUE(painter);
    const MessageBoxAnswers boxes;
    Click(*painter, "zv_staff");
    pzvCutControls(*painter);
    painter->modified = false;
    ASSERT_TRUE(pzvOpenLibraryEntry(*painter, kxvmLibJoinName(SampleLibrary(), "staff_list")));
    pzvPasteControls(*painter);
    EXPECT_EQ(boxes.shown().size(), 1u) << "it would contain itself";
    EXPECT_FALSE(painter->undoStack->CanUndo());
    ASSERT_TRUE(pzvOpenLibraryEntry(*painter, kxvmLibJoinName(SampleLibrary(), "price_list")));
    pzvPasteControls(*painter);
    const KXDRAW_PLACE place = kxDrawGetGobPlace(painter->surface, Control(*painter, "zv_staff").gob);
    for (const KXDRAW_BANDPLACE& band : kxDrawGetSectionPlaces(painter->surface))
        EXPECT_TRUE(band.section != place.section || place.rect.bottom <= band.end - band.top);
    EXPECT_TRUE(close());
}

namespace {

// As another running program leaves it.
class ForeignClipboard {
  public:
    explicit ForeignClipboard(const std::string& source) {
        const DWORD otherProcess = GetCurrentProcessId() + 1;
        OpenClipboard(nullptr);
        SetClipboardData(RegisterClipboardFormat("PZVCLIP90"),
                         {reinterpret_cast<const char*>(&otherProcess), sizeof otherProcess});
        SetClipboardData(RegisterClipboardFormat("PZVCLIP90 source"), source);
        CloseClipboard();
    }
    ~ForeignClipboard() {
        OpenClipboard(nullptr);
        EmptyClipboard();
        CloseClipboard();
    }
    ForeignClipboard(const ForeignClipboard&) = delete;
    ForeignClipboard& operator=(const ForeignClipboard&) = delete;
};

std::string SourceOnClipboard() {
    if (!OpenClipboard(nullptr)) return {};
    const auto source = GetClipboardData(RegisterClipboardFormat("PZVCLIP90 source"));
    CloseClipboard();
    return source.value_or("");
}

}  // namespace

TEST_F(ProgramTest, PastesWhatAnotherProgramCopied) {
    PZV_PAINTER* from = open("employee_list");
    ASSERT_TRUE(from);
    Click(*from, "title_t");
    Click(*from, "dept_id", MK_CONTROL);
    ASSERT_TRUE(pzvCopyControls(*from));
    const RECT copied = kxDrawGetGobPlace(from->surface, Control(*from, "title_t").gob).rect;
    const std::string source = SourceOnClipboard();
    EXPECT_TRUE(close());
    const ForeignClipboard clipboard(source);

    // Here the column has another number, and the title's name is taken.
    PZV_PAINTER* to = open("department_staff");
    ASSERT_TRUE(to);
    const std::string before = Written(*to);
    pzvPasteControls(*to);
    const std::vector<PZV_CONTROL*> pasted = pzvSelectedControls(*to);
    ASSERT_EQ(pasted.size(), 2u);
    for (const PZV_CONTROL* control : pasted) {
        if (control->kind == PZV_KIND::COLUMN) {
            EXPECT_EQ(control->number("id"), to->object->source->object.columnNumber("dept_id"));
            continue;
        }
        EXPECT_NE(control->name, "title_t");
        EXPECT_EQ(kxDrawGetGobPlace(to->surface, control->gob).rect, copied);
    }
    to->undoStack->Undo();
    EXPECT_EQ(Written(*to), before);
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, PastedControlsLookTheSameInOtherUnits) {
    PZV_PAINTER* from = open("employee_card");
    ASSERT_TRUE(from);
    const HWND first = document;
    pzvEditControls(*from, PZVSTEP_CHANGE, {&Control(*from, "photo_frame")},
                    [](PZV_SAVEDCONTROL& frame) { frame.set("pen.width", "31"); });
    const int pixels = kxDrawGetLXtoPX(from->surface, 31);
    pzvSelectGobs(*from, {Control(*from, "photo_frame").gob});
    ASSERT_TRUE(pzvCopyControls(*from));
    const std::string source = SourceOnClipboard();

    PZV_PAINTER* to = open("order_entry");  // in pixels
    ASSERT_TRUE(to);
    const auto pasted = [&] {
        pzvPasteControls(*to);
        return pzvControlOf(*to, to->current)->number("pen.width");
    };
    EXPECT_EQ(pasted(), pixels);
    {
        const ForeignClipboard clipboard(source);
        EXPECT_EQ(pasted(), pixels) << "from another program";
    }
    const MessageBoxAnswers no({IDNO, IDNO});
    EXPECT_TRUE(close());
    document = first;
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, AGraphObjectKeepsItsOwnGraphAndItsSize) {
    PZV_PAINTER* painter = open("sales_graph");
    ASSERT_TRUE(painter);
    const PZV_CONTROL& graph = *pzvControlOf(*painter, painter->object->graphOnly);
    const auto written = [&] { return PZV_COMPILED(zveCompile(Written(*painter))); };
    EXPECT_EQ(written()->object.control(graph.name)->number("width"), graph.source->number("width"))
        << "and not the window's";

    pzvSelectGobs(*painter, {graph.gob});
    ASSERT_TRUE(pzvCopyControls(*painter));
    const std::size_t controls = painter->controls.size();
    const MessageBoxAnswers told;
    pzvPasteControls(*painter);
    EXPECT_EQ(painter->controls.size(), controls) << "no other graph lies over it";
    EXPECT_EQ(told.shown().size(), 1u);
    {
        const ForeignClipboard clipboard(SourceOnClipboard());
        pzvPasteControls(*painter);
    }
    EXPECT_EQ(painter->controls.size(), controls) << "nor one of another program";
    const OpenedObject again;
    pzvOpenCompiled(*again.painter, written().get(), PZV_ORIGIN::EDITED);
    EXPECT_EQ(pzvControlOf(*again.painter, again.painter->object->graphOnly)->name, graph.name);
    const MessageBoxAnswers no({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, AGraphObjectIsPastedAsLargeAsItIsAndNotAsItsWindow) {
    PZV_PAINTER* from = open("sales_graph");
    ASSERT_TRUE(from);
    const PZV_CONTROL& graph = *pzvControlOf(*from, from->object->graphOnly);
    pzvSelectGobs(*from, {graph.gob});
    ASSERT_TRUE(pzvCopyControls(*from));
    PZV_PAINTER* to = open("price_list");
    ASSERT_TRUE(to);
    pzvPasteControls(*to);
    for (const zve::PropertyId size : {zve::PropertyId("width"), zve::PropertyId("height")})
        EXPECT_EQ(pzvMeasureOf(*to, Control(*to, graph.name), size), graph.source->number(size));
}

TEST_F(ProgramTest, WhatIsPastedIntoAGraphObjectLiesBeforeTheGraph) {
    PZV_PAINTER* from = open("employee_list");
    ASSERT_TRUE(from);
    Click(*from, "title_t");
    ASSERT_TRUE(pzvCopyControls(*from));
    PZV_PAINTER* to = open("sales_graph");
    ASSERT_TRUE(to);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PASTE));
    PumpMessages();
    ASSERT_EQ(SelectedNames(*to).size(), 1u);
    EXPECT_EQ(kxDrawGetSection(to->surface, to->current), SECTION_FOREGROUND);
}

TEST_F(ProgramTest, TrustsNothingThatAnotherProgramCopied) {
    PZV_PAINTER* painter = open("phone_list");
    ASSERT_TRUE(painter);
    {
        const ForeignClipboard clipboard("release 9;zevoform(text");
        pzvPasteControls(*painter);
    }
    EXPECT_FALSE(painter->undoStack->CanUndo());

    const ForeignClipboard clipboard(
        "release 9;zevoform(units=1 )table(column=(name=salary ))"
        "text(band=nowhere text=\"a\" x=\"2000000000\" y=\"0\" width=\"-9\" height=\"9\" name=\"1 )\" )"
        "ole(band=detail x=\"0\" y=\"0\" width=\"9\" height=\"9\" binaryindex=1 name=chart )"
        "column(band=detail id=1 x=\"0\" y=\"0\" width=\"9\" height=\"9\" name=salary )"
        "column(band=detail id=77 x=\"0\" y=\"0\" width=\"9\" height=\"9\" name=none )");
    const MessageBoxAnswers answers({IDOK, IDNO});
    pzvPasteControls(*painter);
    EXPECT_EQ(pzvSelectedControls(*painter).size(), 2u);
    EXPECT_EQ(Control(*painter, "chart").number("binaryindex"), 0);
    EXPECT_EQ(Written(*painter).find("1 )"), std::string::npos);
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, ALargeObjectsColumnKeepsItsName) {
    PZV_PAINTER* painter = open("order_entry");
    ASSERT_TRUE(painter);
    const auto names = [&] {
        Names all;
        for (const zve::Element& column :
             painter->object->source->object.first(zve::Section::TABLE)->children)
            all.emplace_back(column.value("name"));
        return all;
    };
    const Names before = names();
    pzvSelectGobs(*painter, {Control(*painter, "blob_note").gob});
    pzvCutControls(*painter);
    EXPECT_EQ(names().size(), before.size() - 1);
    pzvPasteControls(*painter);
    EXPECT_EQ(names(), before);
    pzvPasteControls(*painter);
    EXPECT_EQ(names().size(), before.size()) << "both show the same one";
}

TEST_F(ProgramTest, ArrangedControlsTakeTheFirstOnesOwnMeasures) {
    PZV_PAINTER* painter = open("employee_card");  // in thousandths
    ASSERT_TRUE(painter);
    PZV_CONTROL &first = Control(*painter, "emp_name"), &other = Control(*painter, "status");
    pzvEditControls(*painter, PZVSTEP_CHANGE, {&first}, [&](PZV_SAVEDCONTROL& control) {
        control.set("x", "1003");
        control.set("width", "1501");
        control.place.rect = pzvSaidPlace(*painter, *control.record.source).rect;
    });
    pzvSelectGobs(*painter, {first.gob, other.gob});
    const auto measured = [&](PZV_ARRANGE how) {
        pzvArrangeSelected(*painter, how, PZV_AXIS::ACROSS);
        const zve::Element written = pzvWrittenControl(*painter, other);
        return std::pair(written.number("x"), written.number("width"));
    };
    EXPECT_EQ(measured(PZV_ARRANGE::SIZES).second, 1501);
    EXPECT_EQ(measured(PZV_ARRANGE::BEGINS), std::pair(1003L, 1501L));
    EXPECT_EQ(pzvWrittenControl(*painter, first).number("x"), 1003);
}

TEST_F(ProgramTest, FieldsPlacedOnALabelEndAtItsEdge) {
    PZV_PAINTER* painter = open("customer_labels");
    ASSERT_TRUE(painter);
    const int edge =
        kxDrawGetLXtoPX(painter->surface, zveGetObjectSettings(painter->object->source.get()).label.width);
    pzvPlaceColumn(*painter, 1, {edge - 40, 5});
    EXPECT_EQ(kxDrawGetGobPlace(painter->surface, painter->current).rect.right, edge);
}

TEST_F(ProgramTest, PicturesAndLinesStayWhereTheyAreDrawnOnALabel) {
    PZV_PAINTER* painter = open("customer_labels");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(
        pzvOpenSource(*painter,
                      "release 9;\r\nzevoform(units=1 processing=2 label.width=240 label.height=144)\r\n"
                      "detail(height=144)\r\ntable(column=(type=char(90) name=a))\r\n"
                      "column(band=detail id=1 name=a x=\"9\" y=\"40\" height=\"16\" width=\"200\" "
                      "height.autosize=yes)\r\n"));
    for (const auto& [kind, slides] :
         {std::pair(PZV_KIND::LINE, "no"), {PZV_KIND::ELLIPSE, "no"}, {PZV_KIND::TEXT, "allabove"}}) {
        pzvChooseTool(*painter, kind);
        pzvPlaceWithTool(*painter, {180, 100, 220, 130});
        const PZV_CONTROL* const placed = pzvControlOf(*painter, painter->current);
        ASSERT_TRUE(placed);
        EXPECT_EQ(placed->value("slideup"), slides) << int(kind);
    }
}

TEST_F(ProgramTest, WhatIsPlacedBelowATextThatGrowsMakesRoomAsItsLineDoes) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const auto text = [](const char* name, int y, const char* more) {
        return "text(band=detail name=" + std::string(name) + " text=\"a\" x=\"0\" y=\"" + std::to_string(y) +
               "\" height=\"16\" width=\"50\"" + more + ")\r\n";
    };
    ASSERT_TRUE(
        pzvOpenSource(*painter, "release 9;\r\nzevoform(units=1)\r\ndetail(height=200)\r\ntable()\r\n" +
                                    text("grows", 20, " height.autosize=yes") +
                                    text("slides", 60, " slideup=allabove") + text("stays", 100, "")));
    const struct {
        PZV_KIND kind;
        RECT drawn;
        const char* slides;
    } cases[] = {{PZV_KIND::LINE, {0, 50, 300, 50}, "allabove"},
                 {PZV_KIND::LINE, {200, 90, 200, 60}, "allabove"},
                 {PZV_KIND::RECTANGLE, {100, 60, 150, 80}, "allabove"},
                 {PZV_KIND::TEXT, {100, 62, 100, 62}, "allabove"},
                 {PZV_KIND::TEXT, {100, 102, 100, 102}, "no"},
                 {PZV_KIND::RECTANGLE, {0, 90, 300, 130}, "no"},
                 {PZV_KIND::LINE, {0, 10, 300, 10}, "no"},
                 {PZV_KIND::RECTANGLE, {0, 10, 300, 80}, "no"}};
    int top = 0;
    for (const KXDRAW_BANDPLACE& band : kxDrawGetSectionPlaces(painter->surface))
        if (band.section == painter->object->detail) top = band.top;
    for (const auto& [kind, drawn, slides] : cases) {
        pzvChooseTool(*painter, kind);
        pzvPlaceWithTool(*painter, {drawn.left, drawn.top + top, drawn.right, drawn.bottom + top});
        const PZV_CONTROL* const placed = pzvControlOf(*painter, painter->current);
        ASSERT_TRUE(placed);
        EXPECT_EQ(placed->value("slideup"), slides) << int(kind) << " at " << drawn.top;
        painter->undoStack->Undo();
    }
}

TEST_F(ProgramTest, ANewFieldLeavesThoseBehindItInSight) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const auto placeOf = [&](std::string_view name) {
        return kxDrawGetGobPlace(painter->surface, Control(*painter, name).gob);
    };
    const RECT next = placeOf("status").rect;
    POINT at{next.left - 90, 0};
    for (const KXDRAW_BANDPLACE& band : kxDrawGetSectionPlaces(painter->surface))
        if (band.section == painter->object->detail) at.y = band.top + 2;
    pzvPlaceColumn(*painter, 2, at);
    const RECT placed = kxDrawGetGobPlace(painter->surface, painter->current).rect;
    EXPECT_EQ(placed.left, at.x);
    EXPECT_EQ(placed.right, next.left);
}

TEST(Arranging, FollowsTheFirst) {
    const std::vector<PZV_EXTENT> extents = {{10, 20}, {30, 37}, {5, 9}};
    const auto arranged = [&](PZV_ARRANGE how) {
        std::vector<PZV_EXTENT> result = extents;
        pzvArrange(result, how);
        return result;
    };
    using Extents = std::vector<PZV_EXTENT>;
    EXPECT_EQ(arranged(PZV_ARRANGE::BEGINS), Extents({{10, 20}, {10, 17}, {10, 14}}));
    EXPECT_EQ(arranged(PZV_ARRANGE::MIDDLES), Extents({{10, 20}, {12, 19}, {13, 17}}));
    EXPECT_EQ(arranged(PZV_ARRANGE::ENDS), Extents({{10, 20}, {13, 20}, {16, 20}}));
    EXPECT_EQ(arranged(PZV_ARRANGE::SIZES), Extents({{10, 20}, {30, 40}, {5, 15}}));
    EXPECT_EQ(arranged(PZV_ARRANGE::GAPS), Extents({{10, 20}, {30, 37}, {47, 51}}));
}

TEST_F(ProgramTest, ACountIsNoDateWhateverItCounts) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    Click(*painter, "hire_date");
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_COUNT));
    PumpMessages();
    EXPECT_EQ(Control(*painter, "compute_1").value("format"), "[general]");
}

TEST_F(ProgramTest, ANewTextLooksLikeTheSelectedOne) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const PZV_CONTROL& title = Control(*painter, "title_t");
    Click(*painter, "title_t");
    SendMessage(document, WM_COMMAND, IDM_ALIGN_CENTER, 0);
    SendMessage(document, WM_COMMAND, IDM_SELECT_POINTER, 0);
    EXPECT_EQ(SelectedNames(*painter), Names({"title_t"}));
    SendMessage(document, WM_COMMAND, IDM_TEXT, 0);
    EXPECT_EQ(SelectedNames(*painter), Names()) << "what is chosen next is for the new one";
    pzvPlaceWithTool(*painter, {300, 5, 300, 5});
    const PZV_CONTROL& text = *pzvControlOf(*painter, painter->current);
    ASSERT_EQ(text.value("text"), "text");
    constexpr zve::PropertyId kLooks[] = {"font.face", "font.height", "font.weight", "color", "alignment"};
    for (const zve::PropertyId look : kLooks) EXPECT_EQ(text.value(look), title.value(look));
}

TEST_F(ProgramTest, AddsEachTotalOnce) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    Click(*painter, "emp_id");
    for (int i = 0; i < 2; ++i) {
        pzvChooseTool(*painter, PZV_KIND::TEXT);
        ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_AVERAGE));
        PumpMessages();
        EXPECT_EQ(painter->tool, PZV_KIND::POINTER) << "the next click selects";
    }
    const PZV_CONTROL& total = Control(*painter, "compute_1");
    EXPECT_EQ(total.value("expression"), "avg(emp_id for all)");
    EXPECT_EQ(kxDrawGetSection(painter->surface, total.gob), painter->object->summary);
    EXPECT_EQ(SelectedNames(*painter), Names({"emp_id"}));
    painter->undoStack->Undo();
    EXPECT_FALSE(painter->undoStack->CanUndo());
    EXPECT_TRUE(close());
}
