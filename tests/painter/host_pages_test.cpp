// A host that shows pages of the open object in sheets of its own, and calls the dialogs of graphs.
#include "painter/editing/host_pages.h"

#include "dialogs/columns/expression_parts.h"
#include "dialogs/datasource/arguments.h"
#include "dialogs/datasource/nested_arguments.h"
#include "dialogs/presentation/graph_look.h"
#include "dialogs/presentation/grid_options.h"
#include "dialogs/presentation/group_report.h"
#include "dialogs/presentation/label_options.h"
#include "dialogs/presentation/picking.h"
#include "dialogs/presentation/print_options.h"
#include "painter/commands/options.h"
#include "painter/editing/edit.h"
#include "painter/editing/print_settings.h"
#include "painter/editing/units.h"
#include "painter/object/measures.h"
#include "surface/objects.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/opened_object.h"
#include "tests/painter/program.h"

namespace {

using enum picking::Id;

class HostPages : public ProgramTest {
  protected:
    // `act` gets the sheet and its page; what is left open is cancelled.
    template <class Record>
    void show(unsigned id, DLGPROC procedure, PZV_SHEET<Record>& sheet, int control,
              const std::function<void(HWND sheet, HWND page)>& act) const {
        const PROPSHEETPAGE pages[] = {forms::PageOf(id, "Page", procedure, sheet)};
        PROPSHEETHEADER header;
        header.hwndParent = app->frameWindow;
        header.pszCaption = "Host";
        header.ppsp = pages;
        During([&] { return PropertySheet(header); },
               [&](HWND window) {
                   const HWND page = Holder(window, control);
                   ASSERT_TRUE(page);
                   act(window, page);
                   Picture(window, "host_page_" + std::to_string(id));
                   PressSheet(window, PSBTN_OK);
               });
    }
    // The painter is as before again.
    static void expectOneStep(PZV_PAINTER& painter, const std::string& before) {
        EXPECT_NE(Written(painter), before);
        painter.undoStack->Undo();
        EXPECT_EQ(Written(painter), before);
        EXPECT_FALSE(painter.undoStack->CanUndo());
    }
    static std::string cell(HWND page, int grid, long row, int column) {
        std::string text;
        zveGetItemString(GetDlgItem(page, grid), row, column, &text);
        return text;
    }
    static void setCell(HWND page, int grid, long row, int column, const char* text) {
        zveSetItemString(GetDlgItem(page, grid), row, column, text);
    }
};

TEST_F(HostPages, SortRowsAndGroups) {
    PZV_PAINTER& painter = *open("salaries_by_department");
    const std::string before = Written(painter);
    for (const int group : {0, 1}) {
        SCOPED_TRACE(group);
        int applied = 0;
        PZV_SHEET<PZV_SORTPAGE> sheet{.record = pzvSortPageOf(painter, group),
                                      .apply = [&](const auto& page) {
                                          ++applied;
                                          return pzvInvokeGroupSortUpdate(painter, page);
                                      }};
        show(PZV_SORTPAGEID, PZV_PSXsortgDlgProc, sheet, kRows, [&](HWND window, HWND page) {
            PressSheet(window, PSBTN_APPLYNOW);
            EXPECT_EQ(applied, 0) << "nothing was changed";
            const HWND rows = GetDlgItem(page, kRows), offered = GetDlgItem(page, kSource);
            MousePress(offered, 20, 8);
            MouseMove(offered, 20, 30, MK_LBUTTON);
            KeyPress(VK_ESCAPE);
            ASSERT_TRUE(IsWindowVisible(window)) << "only the drag was given up";
            MouseRelease(offered, 20, 30);
            while (zveSendMessage(rows, ZVEM_ROW_COUNT, 0, 0) > 0) Press(page, kRemove);
            DragRow(page, kSource, 5, kRows);
            PressSheet(window, PSBTN_APPLYNOW);
        });
        EXPECT_EQ(applied, 1);
        const std::vector<ZVE_SORTKEY> keys{{group ? "sum(salary for group 1)" : "salary", false}};
        EXPECT_EQ(group ? painter.object->groups[0].sort : painter.object->table.sort, keys);
        expectOneStep(painter, before);
    }
    EXPECT_FALSE(pzvInvokeGroupSortUpdate(painter, pzvSortPageOf(painter, 3))) << "there are two groups";
}

// What is left of a taller sheet's height is for the lists.
TEST_F(HostPages, StayTogetherBesideATallerPage) {
    PZV_PAINTER& painter = *open("salaries_by_department");
    PZV_SHEET<PZV_SORTPAGE> sort{.record = pzvSortPageOf(painter)};
    PZV_SHEET<PZV_PRINTSPEC> print{.record = pzvPrintSpecOf(painter), .units = painter.object->units};
    const PROPSHEETPAGE pages[] = {forms::PageOf(PZV_SORTPAGEID, "Sort", PZV_PSXsortgDlgProc, sort),
                                   forms::PageOf(PZV_PRINTPAGE, "Print", PZV_PSXpspecDlgProc, print)};
    struct Shape {
        int above, height;
    };
    const auto shapeWith = [&](std::size_t count) {
        Shape shape{};
        PROPSHEETHEADER header;
        header.hwndParent = app->frameWindow;
        header.pszCaption = "Host";
        header.ppsp = std::span(pages, count);
        During([&] { return PropertySheet(header); },
               [&](HWND window) {
                   const HWND page = Holder(window, kRows);
                   RECT hint, list;
                   GetWindowRect(GetDlgItem(page, kFirstHint), &hint);
                   GetWindowRect(GetDlgItem(page, kRows), &list);
                   shape = {list.top - hint.top, list.bottom - list.top};
                   Picture(window, "host_pages_" + std::to_string(count));
               });
        return shape;
    };
    const Shape alone = shapeWith(1), beside = shapeWith(2);
    ASSERT_GT(beside.height, alone.height);
    EXPECT_EQ(beside.above, alone.above);
}

TEST_F(HostPages, ChangeGroupsAndMakeOne) {
    PZV_PAINTER& painter = *open("salaries_by_department");
    const std::string before = Written(painter);
    const MessageBoxAnswers answers;
    const auto change = [&](int group, const std::function<void(HWND, HWND)>& act) {
        PZV_SHEET<PZV_GROUPPAGE> sheet{
            .record = pzvGroupPageOf(painter, group),
            .apply = [&](PZV_GROUPPAGE& page) { return pzvInvokeGroupUpdate(painter, page); }};
        show(PZV_GROUPPAGEID, PZV_PSXgrpDlgProc, sheet, kRows, act);
    };
    change(2, [](HWND, HWND page) {
        EXPECT_EQ(cell(page, kRows, 1, 1), "status");
        Press(page, kNewPage);
    });
    ASSERT_EQ(painter.object->groups.size(), 2u);
    EXPECT_TRUE(painter.object->groups[1].newPage);
    expectOneStep(painter, before);

    change(0, [&](HWND window, HWND page) {
        PressSheet(window, PSBTN_APPLYNOW);
        ASSERT_EQ(answers.shown().size(), 1u);
        EXPECT_EQ(answers.shown()[0].text, "Group definition is required");
        zveSendMessage(GetDlgItem(page, kSource), ZVEM_GO_TO_ROW, 0, 4);
        Press(page, kAdd);
        SetDlgItemText(page, kExpression, "year(hire_date)");
        PressSheet(window, PSBTN_APPLYNOW);
        ASSERT_EQ(painter.object->groups.size(), 3u);
        Press(page, kResetPageCount);
    });
    ASSERT_EQ(painter.object->groups.size(), 3u) << "the second update is of the same group";
    EXPECT_EQ(painter.object->groups[2].by, std::vector<std::string>{"year(hire_date)"});
    EXPECT_TRUE(painter.object->groups[2].resetPageCount);
    painter.undoStack->Undo();
    expectOneStep(painter, before);
}

TEST_F(HostPages, DescribeRetrievalArguments) {
    using enum arguments::Id;
    PZV_PAINTER& painter = *open("staff_list");
    pzvEditDesign(painter, PZVSTEP_CHANGE,
                  [](zve::Object& object) { object.need(zve::Section::TABLE).set("filter", "dept > 1"); });
    painter.undoStack->Clear();
    const std::string before = Written(painter);
    const MessageBoxAnswers answers;
    PZV_SHEET<PZV_ARGSPAGE> sheet{.record = pzvArgsPageOf(painter), .apply = [&](const auto& page) {
                                      return pzvInvokeArgsUpdate(painter, page);
                                  }};
    show(PZV_ARGSPAGEID, PZV_PSXargsDlgProc, sheet, kRows, [&](HWND window, HWND page) {
        EXPECT_EQ(cell(page, kRows, 1, 1), "dept");
        Press(page, kAdd);
        Press(page, kAdd);
        setCell(page, kRows, 3, 1, "1st");
        PressSheet(window, PSBTN_OK);
        ASSERT_EQ(answers.shown().size(), 1u);
        EXPECT_EQ(answers.shown()[0].text, "Argument 3 has an invalid name.") << "as the row is numbered";
        setCell(page, kRows, 3, 1, "since");
        setCell(page, kRows, 3, 2, "Date");
        setCell(page, kRows, 1, 1, "department");
    });
    EXPECT_EQ(painter.object->table.arguments, (PZV_ARGLIST{{{"department", 1}, {"since", 7}}}));
    EXPECT_EQ(painter.object->table.filter, "/* dept > 1 */");
    EXPECT_EQ(answers.shown().size(), 2u) << "the person is told of the filter";
    expectOneStep(painter, before);

    PZV_PAINTER& composite = *open("sales_overview");
    ASSERT_EQ(composite.style(), PZV_STYLE::COMPOSITE);
    const std::string none = Written(composite);
    sheet = {.record = pzvArgsPageOf(composite),
             .apply = [&](const auto& page) { return pzvInvokeArgsUpdate(composite, page); }};
    show(PZV_ARGSPAGEID, PZV_PSXargsDlgProc, sheet, kRows, [](HWND, HWND page) {
        const std::string types = zveDescribe(GetDlgItem(page, kRows), "type.values");
        EXPECT_NE(types.find("Datetime"), std::string::npos);
        EXPECT_EQ(types.find("array"), std::string::npos) << types;
        SetFocus(GetDlgItem(page, kRows));
        TypeText("region");
    });
    EXPECT_EQ(composite.object->table.arguments, (PZV_ARGLIST{{{"region", 1}}}));
    expectOneStep(composite, none);
}

TEST_F(HostPages, GiveANestedReportItsArguments) {
    using nested_arguments::kRows;
    constexpr int kValue = 3;
    PZV_PAINTER& painter = *open("department_staff");
    const std::string before = Written(painter);
    const MessageBoxAnswers answers;
    const auto change = [&](const std::function<void(HWND, HWND)>& act) {
        PZV_SHEET<PZV_NARGPAGE> sheet{.record = pzvNargPageOf(painter), .apply = [&](const auto& page) {
                                          return pzvInvokeNargsUpdate(painter, page);
                                      }};
        show(PZV_NARGPAGEID, PZV_PSXnargsDlgProc, sheet, kRows, act);
    };
    const auto type = [](HWND page, const char* text) {
        setCell(page, kRows, 1, kValue, nullptr);
        SetFocus(GetDlgItem(page, kRows));
        TypeText(text);
    };
    change([](HWND, HWND page) { EXPECT_FALSE(IsWindowEnabled(GetDlgItem(page, kRows))) << "no report"; });
    Click(painter, "zv_staff");
    change([&](HWND window, HWND page) {
        EXPECT_EQ(
            cell(page, kRows, 1, 1) + '|' + cell(page, kRows, 1, 2) + '|' + cell(page, kRows, 1, kValue),
            "dept|Number|dept_id");
        type(page, "dept_name");
        PressSheet(window, PSBTN_OK);
        ASSERT_EQ(answers.shown().size(), 1u);
        EXPECT_EQ(answers.shown()[0].text, "One or more arguments are invalid.");
        setCell(page, kRows, 1, kValue, "dept_id");
        During([&] { return MouseDoubleClick(GetDlgItem(page, kRows), 300, 30), 0; },
               [](HWND dialog) {
                   EXPECT_EQ(GetDlgItemText(dialog, expression::kText), "dept_id");
                   SetDlgItemText(dialog, expression::kText, "dept_id + 1");
                   Press(dialog, IDOK);
               });
    });
    const PZV_CONTROL& report = Control(painter, "zv_staff");
    EXPECT_EQ(report.value("nest_arguments"), "((\"dept_id + 1\" ))");
    expectOneStep(painter, before);
    change([&](HWND, HWND page) { type(page, " "); });
    EXPECT_FALSE(Control(painter, "zv_staff").source->has("nest_arguments"));
}

TEST_F(HostPages, MeasureLabels) {
    using enum label_options::Id;
    PZV_PAINTER& painter = *open("customer_labels");
    pzvChangeUnits(painter, 0);
    painter.undoStack->Clear();
    const std::string before = Written(painter);
    PZV_SHEET<PZV_LABELSPEC> sheet{.record = pzvLabelSpecOf(painter), .apply = [&](const auto& labels) {
                                       return pzvInvokeLabelUpdate(painter, labels);
                                   }};
    show(PZV_LABELPAGEID, PZV_PSXlabelDlgProc, sheet, kAcross, [&](HWND window, HWND page) {
        SetDlgItemText(page, kAcross, "0");
        PressSheet(window, PSBTN_OK);
        EXPECT_EQ(Written(painter), before);
        SetDlgItemText(page, kAcross, "2");
        SetDlgItemText(page, kHeight, "1.5");
    });
    EXPECT_EQ(painter.object->units, PZV_THOUSANDTHINCH) << "that of the page";
    const ZVE_LABELSETTINGS labels = zveGetObjectSettings(painter.object->source.get()).label;
    EXPECT_EQ(labels.columns, 2);
    EXPECT_EQ(labels.height, 1500);
    EXPECT_NEAR(kxDrawGetSectionHeight(painter.surface, painter.object->detail), 1500, 10);
    expectOneStep(painter, before);
}

TEST_F(HostPages, SetHowItIsPrintedAndHowTheGridHelps) {
    using print_options::kPrompt, grid_options::kX;
    PZV_PAINTER& painter = *open("employee_list");
    const std::string before = Written(painter);
    PZV_SHEET<PZV_PRINTSPEC> print{
        .record = pzvPrintSpecOf(painter),
        .apply = [&](const auto& settings) { return pzvInvokePrintSpecUpdate(painter, settings); },
        .units = painter.object->units};
    show(PZV_PRINTPAGE, PZV_PSXpspecDlgProc, print, kPrompt, [](HWND, HWND page) { Press(page, kPrompt); });
    expectOneStep(painter, before);

    PZV_SHEET<PZV_GRIDOPTIONS> grid{.record = pzvGridOptionsOf(painter), .apply = [&](const auto& options) {
                                        return pzvInvokeGridUpdate(painter, options);
                                    }};
    show(PZV_GRIDPAGE, PZV_PSXgridDlgProc, grid, kX, [](HWND, HWND page) { SetDlgItemText(page, kX, "12"); });
    EXPECT_EQ(kxDrawGetGridX(painter.surface), 12);
    pzvInvokeGridUpdate(painter, {});
}

// What stands there is the host's proposal: it counts though nobody touches it, and once.
TEST_F(HostPages, TitleANewGroupReport) {
    using group_report::kTitle;
    std::string style;
    PZV_SHEET<PZV_TITLEPAGE> sheet{.record = {"Sales by \"Region\""}, .apply = [&](const auto& page) {
                                       return pzvInvokeGroupTitleUpdate(page, style);
                                   }};
    show(PZV_TITLEPAGEID, PZV_PSXgrptDlgProc, sheet, kTitle,
         [](HWND window, HWND) { PressSheet(window, PSBTN_APPLYNOW); });
    EXPECT_EQ(style, "title(\"Sales by ~\"Region~\"\") ");

    PZV_SHEET<PZV_GROUPPAGE> groups{
        .record = {.columns = {"region", "year"}, .by = {"year"}},
        .apply = [&](const auto& page) { return pzvInvokeGroupReportUpdate(page, style = ""); }};
    show(PZV_GROUPPAGEID, PZV_PSXgrpDlgProc, groups, kRows, [](HWND, HWND) {});
    EXPECT_EQ(style, " group( 2) ");
}

// ---- Graphs ----

void ChooseLine(HWND dialog) {
    constexpr int kLine = 3;
    const LVITEM chosen{.state = LVIS_SELECTED, .stateMask = LVIS_SELECTED, .pszText = {}};
    SendDlgItemMessage(dialog, graph_look::kType, LVM_SETITEMSTATE, kLine, reinterpret_cast<LPARAM>(&chosen));
}

TEST_F(HostPages, AskWhatAGraphIs) {
    PZV_PAINTER& painter = *open("sales_graph");
    const HGOB gob = painter.object->graphOnly;
    const std::string before = Written(painter);
    std::string title;
    const auto define = [&](const std::function<void(HWND)>& act) {
        return During([&] { return kxDrawGraphDefDlg(painter.surface, gob, &title, 0, 0, 0); }, act);
    };
    EXPECT_FALSE(define([](HWND dialog) { SetDlgItemText(dialog, graph_look::kTitle, "Other"); }));
    EXPECT_EQ(title, "");
    EXPECT_EQ(Written(painter), before);
    EXPECT_TRUE(define([](HWND dialog) {
        SetDlgItemText(dialog, graph_look::kTitle, "Turnover");
        ChooseLine(dialog);
        Picture(dialog, "graph_definition");
        Press(dialog, IDOK);
    }));
    EXPECT_EQ(title, "Turnover");
    const PZV_CONTROL* graph = pzvControlOf(painter, gob);
    EXPECT_EQ(graph->value("title"), "Turnover");
    EXPECT_EQ(graph->number("graphtype"), 12);
    expectOneStep(painter, before);

    EXPECT_TRUE(During([&] { return kxDrawGraph3DDlg(painter.surface, gob, &title, 0); },
                       [](HWND dialog) {
                           SetDlgItemText(dialog, graph_look::kRotation, "-91");
                           Press(dialog, IDOK);
                           ASSERT_TRUE(IsWindowVisible(dialog));
                           SetDlgItemText(dialog, graph_look::kRotation, "-45");
                           Picture(dialog, "graph_3d_view");
                           Press(dialog, IDOK);
                       }));
    EXPECT_EQ(pzvControlOf(painter, gob)->number("rotation"), -45);
    EXPECT_EQ(title, "Turnover") << "not its matter";
    expectOneStep(painter, before);
}

TEST_F(HostPages, AskWhatAGraphOnTheirOwnSurfaceIs) {
    const HWND surface = CreateWindowEx(0, SURFACE_CLASS, "", WS_CHILD | WS_VISIBLE, 0, 0, 400, 400,
                                        app->frameWindow, nullptr, nullptr, nullptr);
    const HGOB graph = kxDrawGraph(surface, nullptr, nullptr, 0, 0, 300, 200, 6, 0, 0xFFFFFF, 2);
    EXPECT_TRUE(kxDrawGraphIsBorder(surface, graph));
    std::string title = "Mine";
    EXPECT_TRUE(During([&] { return kxDrawGraphDefDlg(surface, graph, &title, 0, 0, 0); },
                       [](HWND dialog) {
                           EXPECT_EQ(GetDlgItemText(dialog, graph_look::kTitle), "Mine");
                           ChooseLine(dialog);
                           Press(dialog, IDOK);
                       }));
    EXPECT_EQ(kxDrawGraphGetHandle(surface, graph)->title, "Mine");
    EXPECT_EQ(kxDrawGraphGetHandle(surface, graph)->type, 11);
    const HGOB other = kxDrawOle(surface, nullptr, nullptr, 0, 0, 10, 10, 2);
    EXPECT_FALSE(kxDrawGraphDefDlg(surface, other, &title, 0, 0, 0));
    EXPECT_FALSE(kxDrawGraphIsBorder(surface, other));
    DestroyWindow(surface);
}

}  // namespace
