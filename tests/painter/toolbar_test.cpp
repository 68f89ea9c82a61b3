// What the toolbars and the Format menu change.
#include <functional>
#include <set>

#include "host/commands.h"
#include "painter/commands/command.h"
#include "painter/editing/tab_order.h"
#include "painter/editing/units.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/apply.h"
#include "painter/toolbars/text_box.h"
#include "painter/toolbars/toolbars.h"
#include "tests/objects.h"
#include "tests/painter/opened_object.h"
#include "tests/painter/program.h"

namespace {

constexpr const char* kSource = R"srz(release 9;
zevoform(units=1 color=16777215 processing=0)
header(height=40 color="536870912")
detail(height=300 color="536870912")
summary(height=0) footer(height=0)
table(column=(type=char(10) name=who dbname="who") column=(type=number name=pay dbname="pay"))
text(band=detail text="Hello" name=t x="10" y="10" height="20" width="90" font.face="Arial" font.height="-10"
 font.weight="400~tif(pay > 1, 700, 400)" background.mode="1" background.color="536870912" color="0")
column(band=detail id=1 name=who x="10" y="40" height="20" width="90" font.face="Arial" font.height="-10")
column(band=detail id=2 name=pay x="10" y="70" height="20" width="90" font.face="Arial" font.height="-10")
rectangle(band=detail name=r x="10" y="100" height="20" width="90" pen.style="0" pen.width="1" pen.color="0"
 brush.hatch="6" brush.color="255" background.mode="2" background.color="255")
rectangle(band=detail name=hatched x="110" y="100" height="20" width="90" pen.style="0" pen.width="1"
 pen.color="0" brush.hatch="2" brush.color="0" background.mode="2" background.color="255")
line(band=detail name=l x1="10" y1="130" x2="90" y2="130" pen.style="0" pen.width="1" pen.color="0")
graph(band=detail name=g x="10" y="140" height="100" width="150" graphtype="7" title="Pay" category="who"
 values="pay" backcolor="16777215" color="0")
button(band=detail name=b text="Go" x="200" y="10" height="30" width="60" font.face="Arial" font.height="-10")
)srz";

using Changes = std::set<std::string>;

// "control.attribute", or the attribute alone of what is no control.
Changes ChangesBetween(const zve::Object& before, const zve::Object& after) {
    Changes changes;
    for (std::size_t i = 0; i < after.elements.size(); ++i) {
        const std::string owner(after.elements[i].value("name"));
        for (const zve::Attribute& attribute : after.elements[i].attributes) {
            const zve::Attribute* was = before.elements.at(i).attribute(attribute.property);
            if (was && was->value == attribute.value && was->expression == attribute.expression) continue;
            changes.insert((owner.empty() ? "" : owner + ".") + std::string(attribute.name()));
        }
    }
    return changes;
}

void RunCommand(PZV_PAINTER& painter, unsigned id, unsigned choice = 0) {
    const PZV_COMMAND* command = pzvFindCommand(id);
    ASSERT_TRUE(command && pzvIsCommandEnabled(painter, *command)) << id;
    command->run(painter, {id, nullptr, choice});
}

void Choose(PZV_PAINTER& painter, unsigned changed, const std::string& face = {}, int height = 0) {
    KXTEXTSTYLE style;
    style.changed = changed;
    style.face = face;
    style.height = height;
    pzvApplyTextStyle(painter, style);
}

class Toolbars : public testing::Test {
  protected:
    Toolbars() { EXPECT_TRUE(pzvOpenSource(*opened.painter, kSource)) << zveLastError().text; }
    void select(const std::vector<std::string>& names) {
        std::vector<HGOB> gobs;
        for (const std::string& name : names) gobs.push_back(opened.control(name)->gob);
        pzvSelectGobs(painter, gobs);
    }
    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
};

// A file may hold any number; it is kept, but drop-down and spin buttons belong to edit styles.
TEST_F(Toolbars, BordersThatNoObjectCanHaveAreNotDrawn) {
    for (const auto& [stated, shown] : {std::pair{6, 6}, {7, 0}, {11, 0}, {-1, 0}}) {
        std::string source = kSource;
        source.replace(source.find("text=\"Hello\""), 0, "border=\"" + std::to_string(stated) + "\" ");
        ASSERT_TRUE(pzvOpenSource(painter, source));
        EXPECT_EQ(kxDrawGetTextAccent(painter.surface, opened.control("t")->gob), shown) << stated;
        EXPECT_EQ(opened.control("t")->number("border"), stated);
    }
}

TEST_F(Toolbars, ChangeExactlyWhatWasChosenInOneStep) {
    constexpr DWORD kBlue = 0xFF0000;
    constexpr DWORD kClear = 0x20000000;
    const auto command = [](unsigned id, unsigned choice = 0) {
        return [=](PZV_PAINTER& painter) { RunCommand(painter, id, choice); };
    };
    const auto style = [](unsigned changed, const char* face = "", int height = 0) {
        return [=](PZV_PAINTER& painter) { Choose(painter, changed, face, height); };
    };
    const auto color = [](PZV_COLOR which, DWORD value) {
        return [=](PZV_PAINTER& painter) { pzvApplyColour(painter, which, value); };
    };
    const struct {
        std::vector<std::string> selected;
        std::function<void(PZV_PAINTER&)> run;
        Changes changes;
    } cases[] = {
        {{"who"}, style(KXSTYLE_FACE, "Courier"), {"who.font.face", "who.font.family", "who.font.pitch"}},
        {{"who"}, style(KXSTYLE_FACE, "Arial"), {}},
        {{"who", "r", "pay"}, style(KXSTYLE_SIZE, "", -12), {"who.font.height", "pay.font.height"}},
        {{"who"}, style(KXSTYLE_BOLD), {"who.font.weight"}},
        {{"who"}, style(KXSTYLE_ITALIC), {"who.font.italic"}},
        {{"who"}, style(KXSTYLE_UNDERLINE), {"who.font.underline"}},
        {{"t"}, style(KXSTYLE_SIZE, "", -40), {"t.font.height", "t.width", "t.height"}},
        {{"r"}, style(KXSTYLE_BOLD), {}},
        {{"t", "r"}, command(IDM_ALIGN_CENTER), {"t.alignment"}},
        {{"t"}, command(IDM_ALIGN_LEFT), {}},
        {{"t"}, color(PZV_COLOR::TEXT, kBlue), {"t.color"}},
        {{"t"}, color(PZV_COLOR::TEXT, kClear), {}},
        {{"t"}, color(PZV_COLOR::BACKGROUND, kBlue), {"t.background.color", "t.background.mode"}},
        {{"r"}, color(PZV_COLOR::TEXT, kBlue), {"r.brush.color"}},
        {{"r"}, color(PZV_COLOR::BACKGROUND, kBlue), {"r.pen.color"}},
        {{"r"}, color(PZV_COLOR::BACKGROUND, kClear), {"r.pen.color", "r.pen.style"}},
        {{"hatched"}, color(PZV_COLOR::TEXT, kBlue), {"hatched.background.color"}},
        {{"hatched"}, color(PZV_COLOR::BACKGROUND, kBlue), {"hatched.pen.color", "hatched.brush.color"}},
        {{"r"}, command(IDM_FILL_HATCH_2), {"r.brush.hatch", "r.brush.color"}},
        {{"hatched"}, command(IDM_FILL_SOLID), {"hatched.brush.hatch", "hatched.brush.color"}},
        {{"l"}, color(PZV_COLOR::TEXT, kBlue), {"l.pen.color"}},
        {{"g"}, color(PZV_COLOR::BACKGROUND, kBlue), {"g.backcolor"}},
        {{}, color(PZV_COLOR::BACKGROUND, kBlue), {"color"}},
        {{"who", "r"}, command(IDM_BORDER_BOX), {"who.border"}},
        {{"t"}, command(IDM_BORDER, 1772), {"t.border", "t.resizeable"}},
        {{"t", "r"}, command(IDM_AUTOSIZE_HEIGHT), {"t.height.autosize"}},
        {{"t", "r"}, command(IDM_SLIDE_LEFT), {"t.slideleft", "r.slideleft"}},
        {{"r"}, command(IDM_NEWSPAPER_COLUMN), {"r.hidesnaked"}},
        {{"t"}, command(IDM_SLIDE_ABOVE_LIST, 1806), {"t.slideup"}},
        {{"t"}, command(IDM_NO_SLIDE_ABOVE), {}},
        {{"who", "pay"}, command(IDM_CURRENCY), {"pay.format"}},
        {{"pay"}, command(IDM_PERCENT), {"pay.format"}},
    };
    const std::string source = Written(painter);
    const PZV_COMPILED before = pzvWrittenObject(painter);
    for (const auto& row : cases) {
        SCOPED_TRACE(&row - cases);
        select(row.selected);
        row.run(painter);
        EXPECT_EQ(ChangesBetween(before->object, pzvWrittenObject(painter)->object), row.changes);
        if (!row.changes.empty()) painter.undoStack->Undo();
        EXPECT_FALSE(painter.undoStack->CanUndo());
        EXPECT_EQ(Written(painter), source);
    }
}

TEST_F(Toolbars, LeaveNoStepWhereNothingChanges) {
    constexpr DWORD kBlue = 0xFF0000;
    const auto command = [](unsigned id) { return [=](PZV_PAINTER& painter) { RunCommand(painter, id); }; };
    const auto ground = [](PZV_PAINTER& painter) { pzvApplyColour(painter, PZV_COLOR::BACKGROUND, kBlue); };
    const auto font = [](PZV_PAINTER& painter) {
        Choose(painter, KXSTYLE_FACE | KXSTYLE_SIZE, "Courier", -12);
    };
    const struct {
        std::vector<std::string> selected;
        std::function<void(PZV_PAINTER&)> run;
    } cases[] = {
        {{"t"}, command(IDM_BRING_TO_FRONT)},
        {{"who", "l"}, command(IDM_BRING_TO_FRONT)},
        {{"b"}, command(IDM_SEND_TO_BACK)},
        {{"who", "l"}, command(IDM_SEND_TO_BACK)},
        {{"b", "t"}, command(IDM_LEFT_EDGES)},
        {{"b", "t"}, command(IDM_CENTERS_HORIZONTAL)},
        {{"b", "t", "who"}, command(IDM_SPACE_VERTICALLY)},
        {{"b", "t"}, command(IDM_SAME_SIZES)},
        {{"b", "t"}, command(IDM_BORDER_BOX)},
        {{"t", "who"}, command(IDM_ALIGN_CENTER)},
        {{"who", "pay"}, command(IDM_PERCENT)},
        {{"t", "r", "l", "g"}, ground},
        {{"t", "who"}, font},
        {{}, ground},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(&row - cases);
        select(row.selected);
        row.run(painter);
        ASSERT_TRUE(painter.undoStack->CanUndo());
        row.run(painter);
        painter.undoStack->Undo();
        EXPECT_FALSE(painter.undoStack->CanUndo());
        while (painter.undoStack->CanUndo()) painter.undoStack->Undo();
    }
}

TEST_F(Toolbars, LeaveTheGroundToItsExpression) {
    std::string source = kSource;
    const std::string_view clear = "background.mode=\"1\" background.color=\"536870912\"";
    source.replace(source.find(clear), clear.size(),
                   "background.mode=\"0\" background.color=\"255~tif(pay > 1, 255, 65280)\"");
    ASSERT_TRUE(pzvOpenSource(painter, source));
    select({"t"});
    pzvApplyColour(painter, PZV_COLOR::BACKGROUND, 0x20000000);
    EXPECT_EQ(opened.control("t")->expression("background.color"), "if(pay > 1, 255, 65280)");
    EXPECT_EQ(opened.control("t")->number("background.mode"), 0) << "the highlight shows";
}

TEST_F(Toolbars, LetNobodySizeAReportWhileItRuns) {
    std::string source = kSource;
    source.insert(source.find("button("),
                  "report(band=detail name=list dataobject=\"staff_list\" x=\"300\" y=\"10\" height=\"30\" "
                  "width=\"60\" border=\"0\" resizeable=1 moveable=1)\r\n");
    ASSERT_TRUE(pzvOpenSource(painter, source)) << "as older ones were saved";
    select({"list", "t"});
    RunCommand(painter, IDM_BORDER_RESIZE);
    EXPECT_EQ(opened.control("list")->number("border"), 3);
    const zve::Element report = pzvWrittenControl(painter, *opened.control("list"));
    EXPECT_FALSE(report.has("resizeable") || report.has("moveable"));
    EXPECT_TRUE(opened.control("t")->flag("resizeable"));
}

TEST_F(Toolbars, ToggleAllSelectedControlsTheSameWay) {
    select({"t"});
    RunCommand(painter, IDM_AUTOSIZE_HEIGHT);
    select({"who", "t"});
    RunCommand(painter, IDM_AUTOSIZE_HEIGHT);
    EXPECT_TRUE(opened.control("who")->flag("height.autosize"));
    EXPECT_TRUE(opened.control("t")->flag("height.autosize"));
    RunCommand(painter, IDM_AUTOSIZE_HEIGHT);
    EXPECT_FALSE(opened.control("who")->flag("height.autosize"));
    EXPECT_FALSE(opened.control("t")->flag("height.autosize"));
}

TEST_F(Toolbars, OfferNoToolWhileClicksNumberColumns) {
    const PZV_COMMAND& first = *pzvFindCommand(IDM_SELECT_POINTER);
    EXPECT_TRUE(pzvIsCommandEnabled(painter, first));
    pzvToggleTabOrder(painter);
    ASSERT_TRUE(painter.tabOrderMode);
    EXPECT_FALSE(pzvIsCommandEnabled(painter, first));
    pzvToggleTabOrder(painter);
    EXPECT_TRUE(pzvIsCommandEnabled(painter, first));
}

TEST_F(Toolbars, SetWhatNewControlsGetWithoutASelection) {
    Choose(painter, KXSTYLE_BOLD | KXSTYLE_SIZE, "", -14);
    RunCommand(painter, IDM_ALIGN_RIGHT);
    const PZV_TEXTSTYLE shown = pzvShownTextStyle(painter);
    EXPECT_TRUE(shown.bold);
    EXPECT_EQ(shown.height, -14);
    EXPECT_EQ(shown.alignment, 1);  // right
}

// ---- Units ----

class Units : public testing::TestWithParam<std::string> {};

std::vector<KXDRAW_PLACE> Places(const PZV_PAINTER& painter) {
    std::vector<KXDRAW_PLACE> places;
    for (const HGOB gob : pzvTopLevelGobs(painter)) {
        places.push_back(kxDrawGetGobPlace(painter.surface, gob));
        places.back().section = nullptr;
        places.back().order = 0;
    }
    return places;
}

std::vector<int> BandEnds(const PZV_PAINTER& painter) {
    std::vector<int> ends;
    for (HSECTION band = kxDrawGetSectionFirst(painter.surface); band;
         band = kxDrawGetSectionNext(painter.surface, band))
        ends.push_back(kxDrawGetLYtoPY(painter.surface, kxDrawGetSectionPos(painter.surface, band)));
    return ends;
}

TEST_P(Units, ChangeWithoutMovingAnything) {
    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
    ASSERT_TRUE(pzvOpenFile(painter, GetParam()));
    const std::string source = Written(painter);
    const std::vector<KXDRAW_PLACE> places = Places(painter);
    const std::vector<int> bands = BandEnds(painter);
    const int read = painter.object->units;
    for (int units = 0; units < 4; ++units) {
        if (units == read) continue;
        SCOPED_TRACE(units);
        pzvChangeUnits(painter, units);
        EXPECT_EQ(painter.object->units, units);
        EXPECT_EQ(Places(painter), places);
        EXPECT_EQ(BandEnds(painter), bands);

        OpenedObject again;
        ASSERT_TRUE(pzvOpenSource(*again.painter, Written(painter))) << zveLastError().text;
        EXPECT_EQ(Places(*again.painter), places);
        // A label's band is one unit higher than the label, whatever the unit.
        if (painter.style() != PZV_STYLE::LABEL) {
            EXPECT_EQ(BandEnds(*again.painter), bands);
        }

        painter.undoStack->Undo();
        EXPECT_EQ(painter.object->units, read);
        EXPECT_EQ(Written(painter), source);
    }
}

INSTANTIATE_TEST_SUITE_P(Objects, Units, testing::ValuesIn(ObjectFiles()), NameOfObjectFile);

}  // namespace

TEST_F(ProgramTest, FontsOfSeveralControlsStayWhileTheToolbarIsOnlyLookedAt) {
    const PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    Click(*painter, "emp_name");
    Click(*painter, "title_t", MK_CONTROL);
    const std::string before = Written(*painter);
    // Face and size stand beside the text, and their widths go by it.
    const HWND text = kxsysGetToolbarControl(app, document, IDM_TOOLBAR_TEXTBOX);
    RECT place;
    GetWindowRect(text, &place);
    for (const double widths : {1.3, 1.95}) {
        POINT point{place.left + static_cast<int>(widths * (place.right - place.left)),
                    (place.top + place.bottom) / 2};
        ScreenToClient(GetParent(text), &point);
        MouseClick(GetParent(text), point.x, point.y);
        EXPECT_NE(GetFocus(), painter->designWindow) << "no field is there";
        SetFocus(painter->designWindow);
        PumpMessages();
        EXPECT_EQ(Written(*painter), before);
    }
}
