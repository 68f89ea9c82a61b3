// Objects that are shown in others as reports.
#include <algorithm>

#include "control/control.h"
#include "database/database.h"
#include "dialogs/datasource/report_choice.h"
#include "engine/source/writer.h"
#include "generate/composite.h"
#include "host/frame/program.h"
#include "newobject/newobject.h"
#include "painter/editing/place_tool.h"
#include "painter/object/preferences.h"
#include "painter/parts/design.h"
#include "propmodel/propmodel.h"
#include "propmodel/session.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/program.h"
#include "tests/temporary_folder.h"

namespace {

class NestedReports : public ProgramTest {
  protected:
    // Places one with the tool, and tries the names in turn until one is taken.
    PZV_CONTROL* place(PZV_PAINTER& painter, const RECT& drawn, const std::vector<std::string>& names) {
        pzvChooseTool(painter, PZV_KIND::REPORT);
        During([&] { pzvPlaceWithTool(painter, drawn); },
               [&](HWND dialog) {
                   for (const std::string& name : names) {
                       const LRESULT row =
                           SendDlgItemMessage(dialog, report_choice::kObjects, LB_FINDSTRINGEXACT,
                                              static_cast<WPARAM>(-1), Address(name));
                       if (row == LB_ERR || !IsWindowVisible(dialog)) continue;
                       SendDlgItemMessage(dialog, report_choice::kObjects, LB_SETCURSEL,
                                          static_cast<WPARAM>(row), 0);
                       Press(dialog, IDOK);
                   }
               });
        return pzvControlOf(painter, painter.current);
    }
    HRESULT set(PZV_PAINTER& painter, const PZV_CONTROL& control, const char* property,
                std::string_view value) {
        const auto variable = PZV_PROPERTYSESSION::of(painter).typeOf(control.id)->GetVariable(property);
        return dynamic_cast<IMT_VariableModify&>(*variable).SetValue(value);
    }

  private:
    static LPARAM Address(const std::string& text) { return reinterpret_cast<LPARAM>(text.c_str()); }
};

TEST_F(NestedReports, StandAsWideAsWhatTheyShowAndGrow) {
    PZV_PAINTER& painter = *open("employee_list");
    const std::string before = zve::writeObject(pzvWrittenObject(painter)->object);
    const MessageBoxAnswers told;
    const RECT drawn{10, 130, 60, 170};
    const PZV_CONTROL* list =
        place(painter, drawn, {"employee_list", "welcome_letter", "find_employees", "staff_list"});
    ASSERT_TRUE(list);
    ASSERT_EQ(told.shown().size(), 1u);
    EXPECT_EQ(told.shown()[0].text, "RTF report welcome_letter cannot be used as a nested report.");
    EXPECT_EQ(list->value("dataobject"), "find_employees") << "the object itself isn't offered";
    const PZV_COMPILED object(zveCreateFromLibrary(kxvmLibListGet(), "find_employees"));
    const RECT rect = kxDrawGetGobPlace(painter.surface, list->gob).rect;
    EXPECT_EQ(rect.right - rect.left, zveGetObjectWidth(object.get()) + 8);
    EXPECT_EQ(rect.bottom - rect.top, 40);
    EXPECT_TRUE(list->flag("height.autosize"));
    EXPECT_EQ(list->slidesUp(), PZV_SLIDEUP::DIRECTLYABOVE);
    EXPECT_TRUE(painter.object->source->object.first(zve::Section::DETAIL)->flag("height.autosize"));
    painter.undoStack->Undo();
    EXPECT_EQ(zve::writeObject(pzvWrittenObject(painter)->object), before);

    const PZV_CONTROL* graph = place(painter, drawn, {"sales_graph"});
    ASSERT_TRUE(graph);
    const RECT square = kxDrawGetGobPlace(painter.surface, graph->gob).rect;
    EXPECT_EQ(square.right - square.left, 180);
    EXPECT_EQ(square.bottom - square.top, 180);
    EXPECT_FALSE(graph->flag("height.autosize"));
}

TEST_F(NestedReports, StandWhereTheyWereClicked) {
    PZV_PAINTER& painter = *open("employee_list");
    const POINT at = CentreOf(painter, Control(painter, "emp_name"));
    const PZV_CONTROL* report = place(painter, {at.x, at.y, at.x, at.y}, {"employee_card"});
    ASSERT_TRUE(report);
    RECT rect;
    kxDrawGetGobWindowRect(painter.surface, report->gob, &rect);
    EXPECT_EQ(rect.left, at.x);
    EXPECT_EQ(rect.top, at.y);
    const KXDRAW_PLACE own = kxDrawGetGobPlace(painter.surface, report->gob);
    const auto bands = kxDrawGetSectionPlaces(painter.surface);
    const auto band = std::ranges::find(bands, own.section, &KXDRAW_BANDPLACE::section);
    EXPECT_LE(own.rect.bottom, band->end - band->top) << "its band made room";
}

TEST_F(NestedReports, NeverContainThemselves) {
    const TemporaryFolder folder;
    const std::string path = (folder / "loop.kxl").string();
    const KX_LIBRARYPTR library = kxvmLibCreate(path);
    const auto store = [&](const char* name, const char* shown) {
        const std::string source =
            "release 9;\r\nzevoform(units=1 processing=5)\r\ndetail(height=20)\r\ntable(unbound=yes)\r\n"
            "report(band=detail dataobject=\"" +
            std::string(shown) + "\" name=zv_1)\r\n";
        ASSERT_TRUE(kxvmLibObjectSave(*library, name, {source, {}, {}, {}}));
    };
    store("outer", "middle");
    store("middle", "inner");
    store("inner", "sales_graph");
    kxvmLibListSet({SampleLibrary(), path});
    document = kxsysOpenObject(app, kxvmLibJoinName(path, "inner"));
    PumpMessages();
    PZV_PAINTER& painter = *pzvPainterIn(document);
    const MessageBoxAnswers told;
    EXPECT_FALSE(place(painter, {10, 5, 60, 15}, {"outer"}));
    ASSERT_EQ(told.shown().size(), 1u);
    EXPECT_EQ(told.shown()[0].text, "Report outer would contain itself.");
    EXPECT_EQ(set(painter, Control(painter, "zv_1"), "redoDataObject", "middle"), E_FAIL);

    // Others may have stored what they liked.
    store("inner", "middle");
    KX_TRANSACTION transaction;
    ASSERT_TRUE(kxvmDbConnect(transaction, {.database = SampleDatabase()}));
    const HWND control = zveCreateWindow("kxzv90", "", WS_CHILD, 0, 0, 100, 100, painter.designWindow, 0,
                                         nullptr, zveCreateFromLibrary(kxvmLibListGet(), "outer"));
    zveSetTransObject(control, &transaction);
    EXPECT_LT(zveSendMessage(control, ZVEM_RETRIEVE, 0, 0), 0);
    EXPECT_EQ(zveLastMessage(control), "The report middle contains itself.");
    DestroyWindow(control);
}

TEST_F(NestedReports, MayShowAnotherObjectOfTheirNameWithin) {
    const TemporaryFolder folder;
    const std::string own = (folder / "own.kxl").string(), other = (folder / "other.kxl").string();
    const auto store = [](const std::string& library, const char* name, const std::string& shown) {
        const std::string source =
            "release 9;\r\nzevoform(units=1 processing=5)\r\ndetail(height=20)\r\ntable(unbound=yes)\r\n"
            "report(band=detail dataobject=\"" +
            shown + "\" name=zv_1)\r\n";
        EXPECT_TRUE(kxvmLibObjectSave(*kxvmLibOpen(library), name, {source, {}, {}, {}}));
    };
    ASSERT_TRUE(kxvmLibCreate(own) && kxvmLibCreate(other));
    store(own, "outer", "sales_graph");
    store(other, "outer", "sales_graph");
    store(other, "middle", "outer");
    kxvmLibListSet({SampleLibrary(), other});
    document = kxsysOpenObject(app, kxvmLibJoinName(own, "outer"));
    PumpMessages();
    PZV_PAINTER& painter = *pzvPainterIn(document);
    const MessageBoxAnswers told;
    EXPECT_TRUE(place(painter, {10, 5, 60, 15}, {"middle"}));
    EXPECT_TRUE(told.shown().empty());
    KX_TRANSACTION transaction;
    ASSERT_TRUE(kxvmDbConnect(transaction, {.database = SampleDatabase()}));
    const HWND control = zveCreateWindow("kxzv90", "", WS_CHILD, 0, 0, 100, 100, painter.designWindow, 0,
                                         nullptr, pzvWrittenObject(painter).release());
    zveSetTransObject(control, &transaction);
    EXPECT_GE(zveSendMessage(control, ZVEM_RETRIEVE, 0, 0), 0) << zveLastMessage(control);
    DestroyWindow(control);
}

TEST_F(NestedReports, TakeOnlyValuesOfTheirArgumentsTypes) {
    PZV_PAINTER& painter = *open("employee_list");
    const MessageBoxAnswers told;
    const PZV_CONTROL* card = place(painter, {10, 130, 60, 170}, {"employee_card"});
    ASSERT_TRUE(card);
    EXPECT_EQ(set(painter, *card, "Nest_Arguments", "emp|Number|emp_name"), E_FAIL);
    ASSERT_EQ(told.shown().size(), 1u);
    EXPECT_EQ(told.shown()[0].text, "One or more arguments are invalid.");
    EXPECT_EQ(set(painter, *card, "Nest_Arguments", "emp|Number|emp_id + 1"), S_OK);
    EXPECT_EQ(card->value("nest_arguments"), "((\"emp_id + 1\" ))");
    const auto status = [] { return host::ActiveDocument()->message; };
    EXPECT_EQ(set(painter, *card, "Nest_Arguments", "emp|Number|"), S_OK);
    EXPECT_FALSE(card->source->has("nest_arguments"));
    EXPECT_EQ(status(), "Need to specify all retrieval arguments");

    EXPECT_EQ(set(painter, *card, "Nest_Arguments", "emp|Number|emp_id"), S_OK);
    EXPECT_EQ(status(), "Ready");
    EXPECT_EQ(set(painter, *card, "redoDataObject", "employe_card"), S_OK);
    EXPECT_EQ(status(), "'employe_card' was not found.");
    EXPECT_EQ(set(painter, *card, "redoDataObject", "employee_card"), S_OK);
    EXPECT_EQ(card->value("nest_arguments"), "((\"emp_id\" ))");
    EXPECT_EQ(set(painter, *card, "redoDataObject", "find_employees"), S_OK);
    EXPECT_FALSE(card->source->has("nest_arguments")) << "it takes none";
}

TEST_F(NestedReports, ShowNoValuesThatWereGivenForFewerArguments) {
    PZV_PAINTER& painter = *open("department_staff");
    PZV_CONTROL& report = Control(painter, "zv_staff");
    const auto shown = [&] {
        std::string value;
        PZV_PROPERTYSESSION::of(painter).typeOf(report.id)->GetVariable("Nest_Arguments")->GetValue(&value);
        return value;
    };
    EXPECT_EQ(shown(), "dept|Number|dept_id");
    report.arguments->entries.push_back({"least", report.arguments->entries[0].type});
    EXPECT_EQ(shown(), "dept|Number||least|Number|");
}

TEST_F(NestedReports, OfANewCompositeFillThePagesWidth) {
    const auto reports = [](const std::vector<std::string>& entries) {
        std::vector<RECT> rects;
        std::string error;
        const std::string source = zveSyntaxFromDescription(
            {}, {}, {}, "zevoform(units=1) style(type=nested)" + pzvPlaceCompositeReports(entries), error);
        const PZV_COMPILED object(zveCompile(source));
        for (const zve::Element& element : object->object.elements)
            if (element.section == zve::Section::REPORT) rects.push_back(pzvRectIn(element));
        return rects;
    };
    const std::vector<RECT> placed = reports({"sales_graph", "sales_graph", "missing", "employee_list"});
    ASSERT_EQ(placed.size(), 3u);
    EXPECT_EQ(placed[0], (RECT{10, 20, 190, 200}));
    EXPECT_EQ(placed[1], (RECT{200, 20, 380, 200}));
    EXPECT_EQ(placed[2].left, 10) << "it would reach over the edge";
    EXPECT_EQ(placed[2].top, 210);

    const std::vector<RECT> crossed = reports({"sales_graph", "sales_crosstab", "sales_graph"});
    ASSERT_EQ(crossed.size(), 3u);
    EXPECT_GE(crossed[1].top, crossed[0].bottom) << "it gets as wide as its data";
    EXPECT_GE(crossed[2].top, crossed[1].bottom);
}

TEST_F(NestedReports, OfANewCompositeAreCalledAsThePersonPrefers) {
    const auto names = [this](const char* prefix) {
        kxsysProfileSetString(app, PZV_PREFERENCES, "Zevoform", prefix);
        std::string error, names;
        const PZV_COMPILED object(zveCompile(zveSyntaxFromDescription(
            {}, {}, {}, "style(type=nested)" + pzvPlaceCompositeReports({"sales_graph", "sales_graph"}),
            error)));
        for (const zve::Element& element : object->object.elements)
            if (element.section == zve::Section::REPORT) names += std::string(element.value("name")) + ' ';
        return names;
    };
    EXPECT_EQ(names("part_"), "part_1 part_2 ");
    EXPECT_EQ(names(""), "zv_1 zv_2 ");
}

}  // namespace
