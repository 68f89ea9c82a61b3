// Dialogs and property pages, driven as a person does.
#include <algorithm>
#include <functional>

#include "dialogs/columns/expression.h"
#include "dialogs/columns/expression_parts.h"
#include "dialogs/columns/large_object.h"
#include "dialogs/datasource/described_columns.h"
#include "dialogs/datasource/prompt_for_criteria.h"
#include "dialogs/form/code_table.h"
#include "dialogs/form/expressions.h"
#include "dialogs/form/page.h"
#include "dialogs/presentation/generation_options.h"
#include "dialogs/presentation/graph_data.h"
#include "dialogs/presentation/grid_options.h"
#include "dialogs/presentation/label_options.h"
#include "dialogs/presentation/name_prefixes.h"
#include "dialogs/presentation/picking.h"
#include "dialogs/presentation/print_options.h"
#include "dialogs/presentation/rename.h"
#include "dialogs/presentation/rows_in_detail.h"
#include "dialogs/presentation/sort_and_group.h"
#include "dialogs/presentation/wrap_height.h"
#include "dialogs/presentation/zoom.h"
#include "engine/iterator/lists.h"
#include "generate/save.h"
#include "host/commands.h"
#include "painter/commands/command.h"
#include "painter/editing/edit.h"
#include "painter/editing/groups.h"
#include "painter/editing/place_tool.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "painter/selection/selection.h"
#include "propmodel/property.h"
#include "runtime/runtime.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/opened_object.h"
#include "tests/painter/program.h"
#include "tests/temporary_folder.h"
#include "win32/testing_texts.h"

namespace {

// ---- Every kind of field ----
enum Id {
    kText = 110,
    kLines,
    kNumber,
    kMeasure,
    kCheck,
    kYes,
    kNo,
    kRed,
    kGreen,
    kChoice,
    kWord,
    kList,
    kColor
};

struct Everything {
    std::string text = "a";
    std::string lines = "one\r\ntwo";
    int number = 5;
    int measure = 1250;
    bool check = true;
    bool either = false;
    int radio = 2;
    int choice = 7;
    std::string word = "unknown";
    std::vector<int> list = {0, 2};
    DWORD color = RGB(1, 2, 3);
    bool operator==(const Everything&) const = default;
};
constexpr DialogControl kControls[] = {
    dialog::edit(kText).at(0, 0),        dialog::textBox(kLines, 3).at(1, 0),
    dialog::edit(kNumber).at(2, 0),      dialog::edit(kMeasure).at(3, 0),
    dialog::check(kCheck, "C").at(4, 0), dialog::radio(kYes, "Y").at(5, 0),
    dialog::radio(kNo, "N").at(6, 0),    dialog::radio(kRed, "R").with(WS_GROUP).at(7, 0),
    dialog::radio(kGreen, "G").at(8, 0), dialog::comboBox(kChoice).at(9, 0),
    dialog::comboBox(kWord).at(10, 0),   dialog::listBox(kList, 3, LBS_MULTIPLESEL).at(11, 0),
    forms::colorBox(kColor).at(12, 0),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel()};
constexpr DialogTemplate kLayout{"Everything", kControls, kButtons};
constexpr forms::Radio kRadios[] = {{kRed, 1}, {kGreen, 2}};
constexpr forms::Option kOptions[] = {{"three", 3}, {"seven", 7}};
constexpr std::string_view kWords[] = {"known"};
constexpr forms::Field<Everything> kFields[] = {
    {forms::Text{kText, 3}, &Everything::text},
    {forms::Lines{{kLines}}, &Everything::lines},
    {forms::Number{kNumber, 1, 9}, &Everything::number},
    {forms::Measure{kMeasure}, &Everything::measure},
    {forms::Check{kCheck}, &Everything::check},
    {forms::Either{kYes, kNo}, &Everything::either},
    {forms::Radios{kRadios}, &Everything::radio},
    {forms::Choice{kChoice, kOptions}, &Everything::choice},
    {forms::Word{kWord, kWords}, &Everything::word},
    {forms::Selection{kList}, &Everything::list},
    {forms::Color{kColor}, &Everything::color},
};

bool EditEverything(Everything& record, const std::function<void(HWND)>& act) {
    const auto open = [](const forms::Place& place, Everything&) {
        SendDlgItemMessage(place.dialog, kList, LB_RESETCONTENT, 0, 0);
        for (const char* row : {"a", "b", "c"})
            SendDlgItemMessage(place.dialog, kList, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(row));
    };
    return During(
        [&] { return forms::EditInDialog(kLayout, {.fields = kFields, .open = open}, nullptr, record); },
        act);
}

TEST(Forms, GiveBackWhatNobodyTouched) {
    Everything record;
    EXPECT_TRUE(EditEverything(record, [](HWND dialog) { Press(dialog, IDOK); }));
    EXPECT_EQ(record, Everything());
}

TEST(Forms, KeepTheRecordUntilAllIsAccepted) {
    Everything record;
    EXPECT_FALSE(EditEverything(record, [](HWND dialog) {
        SetDlgItemText(dialog, kText, "b");
        SetDlgItemText(dialog, kNumber, "10");
        Press(dialog, IDOK);
        ASSERT_TRUE(IsWindowVisible(dialog));
        EXPECT_EQ(GetFocus(), GetDlgItem(dialog, kNumber));
        KeyPress(VK_ESCAPE);
    }));
    EXPECT_EQ(record, Everything());

    EXPECT_TRUE(EditEverything(record, [](HWND dialog) {
        SetFocus(GetDlgItem(dialog, kNumber));
        SendDlgItemMessage(dialog, kNumber, EM_SETSEL, 0, -1);
        TypeText("9");
        Press(dialog, kRed);
        Press(dialog, kYes);
        SendDlgItemMessage(dialog, kChoice, CB_SETCURSEL, 0, 0);
        SetFocus(GetDlgItem(dialog, kNumber));
        KeyPress(VK_RETURN);
    }));
    Everything expected;
    expected.number = 9;
    expected.radio = 1;
    expected.either = true;
    expected.choice = 3;
    EXPECT_EQ(record, expected);
}

TEST(Dialogs, AskForRowsInDetail) {
    const int rows = During([] { return pzvRowsInDetailDialog(nullptr, 0); },
                            [](HWND dialog) {
                                Picture(dialog, "rows_in_detail");
                                EXPECT_EQ(GetDlgItemText(dialog, rows_in_detail::kRows), "2");
                                for (const char* refused : {"1", "", "x"}) {
                                    SetDlgItemText(dialog, rows_in_detail::kRows, refused);
                                    Press(dialog, IDOK);
                                    EXPECT_EQ(GetDlgItemText(dialog, rows_in_detail::kRows), "2") << refused;
                                }
                                SetDlgItemText(dialog, rows_in_detail::kRows, "3");
                                Press(dialog, IDOK);
                            });
    EXPECT_EQ(rows, 3);
}

TEST(Dialogs, ZoomByChoiceOrNumber) {
    using enum zoom::Id;
    const OpenedObject opened;
    const HWND surface = opened.painter->surface;
    const auto zoom = [&](const std::function<void(HWND)>& act) {
        return During([&] { return pzvZoomDialog(nullptr, surface); }, act);
    };
    EXPECT_EQ(zoom([&](HWND dialog) {
                  Picture(dialog, "zoom");
                  Press(dialog, k65);
                  EXPECT_EQ(GetDlgItemText(dialog, kPercent), "65");
                  Press(dialog, kCustom);
                  TypeText("20");
                  EXPECT_TRUE(IsDlgButtonChecked(dialog, kCustom)) << "the number was selected, and replaced";
                  TypeText("0");
                  EXPECT_TRUE(IsDlgButtonChecked(dialog, k200));
                  Press(dialog, IDOK);
              }),
              200);
    EXPECT_EQ(zoom([&](HWND dialog) { SetDlgItemText(dialog, kPercent, "50"); }), 200) << "cancelled";
}

TEST(Dialogs, RefuseNamesThatAreTaken) {
    const OpenedObject opened;
    const PZV_NAMETABLE names = {{"taken", {}}};
    std::string name = "old";
    const MessageBoxAnswers answers;
    EXPECT_TRUE(During([&] { return pzvRenameDialog(*opened.painter, name, nullptr, names); },
                       [&](HWND dialog) {
                           Picture(dialog, "rename");
                           for (const char* refused : {"Taken", "1st"}) {
                               SetDlgItemText(dialog, renaming::kName, refused);
                               Press(dialog, IDOK);
                           }
                           EXPECT_EQ(answers.shown().size(), 2u);
                           SetDlgItemText(dialog, renaming::kName, "New");
                           Press(dialog, IDOK);
                       }));
    EXPECT_EQ(name, "new");
}

// ---- Pages ----
template <class Record>
std::intptr_t RunPage(unsigned templateId, DLGPROC procedure, PZV_SHEET<Record>& sheet,
                      const std::function<void(HWND)>& act) {
    const PROPSHEETPAGE pages[] = {forms::PageOf(templateId, "Page", procedure, sheet)};
    PROPSHEETHEADER header;
    header.pszCaption = "Sheet";
    header.ppsp = pages;
    return During([&] { return PropertySheet(header); }, act);
}

struct Sizes {
    int across = 1, height = 1000;
    bool operator==(const Sizes&) const = default;
};
constexpr int kAcross = 160, kHeight = 162;
constexpr DialogControl kSizeControls[] = {dialog::edit(kAcross).at(0, 0), dialog::edit(kHeight).at(1, 0)};
constexpr DialogTemplate kSizeLayout{"Sizes", kSizeControls};
constexpr unsigned kSizePage = 9999;
const zvDialogResource kKnownSizePage{kSizePage, kSizeLayout};
constexpr forms::Field<Sizes> kSizeFields[] = {{forms::Number{kAcross, 1}, &Sizes::across},
                                               {forms::Measure{kHeight, 0, 32000}, &Sizes::height}};

std::intptr_t SizePage(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    static const forms::Form<Sizes> form{.fields = kSizeFields, .refuse = [](HWND, Sizes& entered) {
                                             return entered.height ? 0 : int{kHeight};
                                         }};
    return forms::AnswerPage(form, page, message, wParam, lParam);
}

TEST(Pages, ApplyOnceAndOnlyWhatIsValid) {
    int applied = 0;
    bool engineAgrees = false;
    PZV_SHEET<Sizes> sheet{.record = {}, .apply = [&](const Sizes&) {
                               ++applied;
                               return engineAgrees;
                           }};
    const auto press = [](HWND window, WPARAM button) { SendMessage(window, PSM_PRESSBUTTON, button, 0); };
    const std::intptr_t result = RunPage(kSizePage, SizePage, sheet, [&](HWND window) {
        const HWND page = Holder(window, kAcross);
        ASSERT_TRUE(page);
        press(window, PSBTN_APPLYNOW);
        EXPECT_EQ(applied, 0) << "nothing was changed";
        SetDlgItemText(page, kAcross, "0");
        press(window, PSBTN_OK);
        SetDlgItemText(page, kAcross, "3");
        SetDlgItemText(page, kHeight, "40");  // more than any sheet has: counts as none
        press(window, PSBTN_OK);
        EXPECT_EQ(applied, 0);
        ASSERT_TRUE(IsWindowVisible(window));
        SetDlgItemText(page, kHeight, "2.5");
        press(window, PSBTN_OK);
        EXPECT_EQ(applied, 1);
        ASSERT_TRUE(IsWindowVisible(window)) << "what was refused isn't lost";
        engineAgrees = true;
        press(window, PSBTN_APPLYNOW);
        press(window, PSBTN_OK);
    });
    EXPECT_EQ(result, 1);
    EXPECT_EQ(applied, 2);
    EXPECT_EQ(sheet.record, (Sizes{3, 2500}));
}

TEST(Labels, ReadAStock) {
    const std::vector<std::string> stocks = pzvLabelStocks();
    ASSERT_FALSE(stocks.empty());
    const PZV_LABELSPEC spec = pzvReadLabelStock(stocks.front());
    EXPECT_EQ(spec.units, 3);
    EXPECT_EQ(spec.down, 7);
    EXPECT_EQ(spec.downSpacing, 0);
    EXPECT_EQ(spec.shape, ZVE_LABELSHAPE::ROUND_RECTANGLE);
    EXPECT_EQ(spec.ellipseWidth, 250);
    EXPECT_EQ(pzvReadLabelStock("unknown").width, 1000);
}

TEST(Pages, CompletePrintSpecifications) {
    using print_options::kSize, print_options::kAcross;
    PZV_SHEET<PZV_PRINTSPEC> sheet{.units = 1};
    sheet.record.paperSize = 300;
    sheet.record.paperSource = 12;
    sheet.record.layoutWidth = 640;
    EXPECT_EQ(RunPage(PZV_PRINTPAGE, PZV_PSXpspecDlgProc, sheet,
                      [&](HWND window) {
                          Picture(window, "print_page");
                          for (const PRINTERCHOICE& paper : GetPrinterPapers("")) {
                              const HWND sizes = GetDlgItem(Holder(window, kSize), kSize);
                              const auto name = reinterpret_cast<LPARAM>(paper.name.c_str());
                              const bool isCommon = paper.code <= PZV_MOSTPAPERS;
                              EXPECT_EQ(SendMessage(sizes, CB_FINDSTRINGEXACT, 0, name) < 0, isCommon);
                          }
                          SetDlgItemText(Holder(window, kAcross), kAcross, "3");
                          SendMessage(window, PSM_PRESSBUTTON, PSBTN_OK, 0);
                      }),
              1);
    EXPECT_EQ(sheet.record.paperSize, 300) << "a paper that this printer lacks stays the object's";
    EXPECT_EQ(sheet.record.paperSource, 12);
    EXPECT_EQ(sheet.record.columns, 3);
    EXPECT_EQ(sheet.record.columnWidth, 640);
}

// ---- What dialogs share ----
TEST(CodeTables, AreReadAsTheyWereWritten) {
    const std::vector<PZV_CODEROW> rows = {{"a", "1"}, {"b", ""}, {"x/y", "NULL!"}};
    const std::string text = pzvCodeTableText(rows);
    EXPECT_EQ(text, "a\t1/b\tb/x//y\tnull!/");
    EXPECT_EQ(pzvReadCodeTable(text), (std::vector<PZV_CODEROW>{{"a", "1"}, {"b", "b"}, {"x/y", "null!"}}));
    EXPECT_EQ(pzvReadCodeTable("/a\tb/c"), (std::vector<PZV_CODEROW>{{"a", "b"}, {"c", ""}}));
    EXPECT_EQ(pzvReadCodeTable("//a\tb/"), (std::vector<PZV_CODEROW>{{"/a", "b"}}));
    EXPECT_TRUE(pzvReadCodeTable("").empty());
    EXPECT_EQ(pzvCodeTableGap(rows), -1);
    EXPECT_EQ(pzvCodeTableGap(std::vector<PZV_CODEROW>{{"a", ""}, {"", "1"}, {"b", ""}}), 1);
    EXPECT_EQ(pzvCodeTableGap(std::vector<PZV_CODEROW>{{"", ""}}), -1);
}

TEST_F(ProgramTest, KnowsWhatExpressionsMayName) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const auto computes = [&] { return pzvListNames(*painter, {.computes = true}); };
    const std::vector<std::string> before = computes();
    ASSERT_FALSE(before.empty());
    Click(*painter, before.front());
    Click(*painter, "emp_id", MK_CONTROL);
    EXPECT_TRUE(std::ranges::is_permutation(computes(), before)) << "also while it is selected with others";
    EXPECT_EQ(pzvListNames(*painter, {.computes = true}, nullptr, before.front()).size(), before.size() - 1);

    PZV_TABLEDEF table = painter->object->table;
    table.columns.resize(2);
    table.columns[0].name = "3=cust";
    table.columns[1].name = "city";
    table.arguments.entries = {{"CITY", 3}, {"from", 7}};
    EXPECT_EQ(pzvListNames(*painter, {.columns = true, .arguments = true}, &table),
              (std::vector<std::string>{"#3 /* cust */", "city", "from"}));

    const MessageBoxAnswers answers;
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(*painter);
    const auto check = [&](std::string text, PZV_CHECK kind = PZV_CHECK::EXPRESSION) {
        return pzvCheckExpression(*painter, request, text, nullptr, kind);
    };
    EXPECT_EQ(check("   "), PZV_CHECKED::BLANK);
    EXPECT_EQ(check("emp_id + 1"), PZV_CHECKED::VALID);
    EXPECT_EQ(check("emp_id > 1", PZV_CHECK::CONDITION), PZV_CHECKED::VALID);
    EXPECT_EQ(check("emp_id, 2", PZV_CHECK::LIST), PZV_CHECKED::VALID);
    EXPECT_TRUE(answers.shown().empty());
    EXPECT_EQ(check("emp_id +"), PZV_CHECKED::INVALID);
    ASSERT_EQ(answers.shown().size(), 1u);
    EXPECT_FALSE(answers.shown()[0].text.empty());
}

TEST_F(ProgramTest, AskForNamesThatExpressionsCanUse) {
    using enum described_columns::Id;
    const MessageBoxAnswers answers;
    std::vector<ZVE_NEWCOLUMN> columns;
    const bool described = During([&] { return pzvDescribeColumnsDialog(nullptr, columns); },
                                  [&](HWND dialog) {
                                      const HWND rows = GetDlgItem(dialog, kRows);
                                      for (const char* name : {"1 a(b)", "", "column", "city"}) {
                                          zveSetItemString(rows, 1, 1, name);
                                          Press(dialog, IDOK);
                                          if (std::string_view(name) != "column") continue;
                                          Press(dialog, kAdd);
                                          zveSetItemString(rows, 2, 1, "price");
                                          KeyPress(VK_TAB);
                                          TypeText("dec");  // stands for what the list marks
                                          Press(dialog, kInsert);
                                          TypeText("CITY");
                                          zveSetItemString(rows, 1, 1, "city");
                                          Press(dialog, IDOK);
                                          zveSetItemString(rows, 2, 1, "since");
                                          zveSetItemString(rows, 2, 2, "date");
                                          Picture(dialog, "described_columns");
                                      }
                                  });
    EXPECT_TRUE(described);
    ASSERT_EQ(answers.shown().size(), 4U);
    EXPECT_EQ(answers.shown()[0].text, "'1 a(b)' is not a valid name or is already in use.");
    ASSERT_EQ(columns.size(), 3U);
    EXPECT_EQ(columns[0], (ZVE_NEWCOLUMN{"city", 1, 10, 2}));
    EXPECT_EQ(columns[1].name, "since");
    EXPECT_EQ(columns[2].type, 10);
}

TEST_F(ProgramTest, AGroupNeedsMoreThanBlanks) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const MessageBoxAnswers answers;
    std::vector<std::string> by{"dept_id"};
    const bool grouped = During([&] { return pzvGroupColumnsDialog(*painter, painter->designWindow, by); },
                                [&](HWND dialog) {
                                    SetDlgItemText(dialog, picking::kExpression, "   ");
                                    Press(dialog, IDOK);
                                });
    EXPECT_FALSE(grouped);
    ASSERT_EQ(answers.shown().size(), 1U);
    EXPECT_EQ(answers.shown()[0].text, "Group definition is required");
    EXPECT_EQ(by, std::vector<std::string>{"dept_id"});
}

TEST_F(ProgramTest, LargeObjectsMayHaveBlanksInTheirNames) {
    using large_object::kColumn;
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const TemporaryFolder folder;
    KX_TRANSACTION db;
    ASSERT_TRUE(kxvmDbConnect(db, {.database = folder / "album.db", .create = true}));
    painter->app->transaction = &db;
    ASSERT_TRUE(kxvmDbPrepare(db, "CREATE TABLE album (id INTEGER, \"my photo\" BLOB)") && kxvmDbExecute(db))
        << db.errorText;
    PZV_LARGEOBJECT object;
    object.table = "album";
    object.keyClause = "id = 1";
    object.oleClass = "Picture";
    object.clientNameExpression = "'a'";
    const bool chosen = During([&] { return pzvBlobColumnDialog(*painter, painter->designWindow, object); },
                               [&](HWND dialog) {
                                   const HWND columns = GetDlgItem(dialog, kColumn);
                                   ASSERT_EQ(SendMessage(columns, CB_GETCOUNT, 0, 0), 2);
                                   SetDlgItemText(dialog, kColumn, "my photo  blob");
                                   Press(dialog, IDOK);
                               });
    EXPECT_TRUE(chosen);
    EXPECT_EQ(object.column, "my photo");

    kxvmDbDisconnect(db);
    const MessageBoxAnswers answers;
    During([&] { return pzvBlobColumnDialog(*painter, painter->designWindow, object); },
           [](HWND dialog) { Press(dialog, IDCANCEL); });
    ASSERT_EQ(answers.shown().size(), 1U);
    EXPECT_TRUE(answers.shown()[0].text.starts_with("Database error ")) << answers.shown()[0].text;
    painter->app->transaction = nullptr;
}

// ---- Expressions and the filter ----
void Pick(HWND dialog, int list, const std::string& text) {
    const auto row = SendDlgItemMessage(dialog, list, LB_FINDSTRINGEXACT, static_cast<WPARAM>(-1),
                                        reinterpret_cast<LPARAM>(text.c_str()));
    ASSERT_NE(row, LB_ERR) << text;
    SendDlgItemMessage(dialog, list, LB_SETCURSEL, static_cast<WPARAM>(row), 0);
    SendMessage(dialog, WM_COMMAND, MAKELONG(static_cast<unsigned>(list), LBN_SELCHANGE), 0);
}

TEST_F(ProgramTest, WritesAnExpressionByPicking) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    painter->object->table.columns[0].name = "1=no name";
    const MessageBoxAnswers answers;
    const auto edited = During(
        [&] {
            return pzvExpressionDialog(*painter, painter->designWindow, {.text = "2", .functionsFor = 1});
        },
        [&](HWND dialog) {
            const auto text = [&] { return GetDlgItemText(dialog, expression::kText); };
            Press(dialog, expression::kFirstOperator);
            EXPECT_EQ(text(), "2 + ");
            Pick(dialog, expression::kFunctions, "sum(#value for group 1)");
            Press(dialog, expression::kVerify);
            EXPECT_EQ(answers.shown().size(), 1u) << "no value yet";
            Pick(dialog, expression::kColumns, "#1 /* no name */");
            EXPECT_EQ(text(), "2 + sum( #1  for group 1)") << "the value was to be replaced";
            Press(dialog, expression::kFirstOperator);
            EXPECT_EQ(text(), "2 + sum( #1  +  for group 1)") << "a picked column stays";
            Press(dialog, IDOK);
            EXPECT_TRUE(IsWindowVisible(dialog)) << "closed with an invalid expression";
            SetDlgItemText(dialog, expression::kText, " ");
            Press(dialog, IDOK);
            SetDlgItemText(dialog, expression::kText, "2 + 3");
            Press(dialog, expression::kVerify);
            Picture(dialog, "expression");
            Press(dialog, IDOK);
        });
    EXPECT_EQ(edited, "2 + 3");
    ASSERT_EQ(answers.shown().size(), 4u);
    EXPECT_EQ(answers.shown()[2].text, "NULL expression is not valid.");
    EXPECT_EQ(answers.shown()[3].text, "Expression is OK.");
}

TEST_F(ProgramTest, KeysInsertOnlyThePartOfAnExpressionThatTheyLeadTo) {
    open("employee_list");
    During([&] { return SendMessage(document, WM_COMMAND, IDM_FILTER, 0); },
           [](HWND dialog) {
               SetFocus(GetDlgItem(dialog, expression::kColumns));
               for (int row = 0; row < 3; ++row) KeyPress(VK_DOWN);
               EXPECT_EQ(GetDlgItemText(dialog, expression::kText), "");
               KeyPress(VK_RETURN);
               EXPECT_EQ(GetDlgItemText(dialog, expression::kText), " status ");
               EXPECT_EQ(GetFocus(), GetDlgItem(dialog, expression::kText));
           });
}

TEST_F(ProgramTest, ChoosesTheColumnsToPromptForInOneStep) {
    using prompt_for_criteria::kColumns;
    PZV_PAINTER* painter = open("find_employees");
    ASSERT_TRUE(painter);
    painter->object->table.columns[0].dbName = "compute_0001";
    const std::string before = Written(*painter);
    const auto prompted = [&] {
        std::string names;
        for (const PZV_TABLECOLUMN& column : painter->object->table.columns)
            if (column.criteriaDialog) names += column.name + ' ';
        return names;
    };
    During([&] { return SendMessage(document, WM_COMMAND, IDM_PROMPT_FOR_CRITERIA, 0); },
           [&](HWND dialog) {
               EXPECT_EQ(SendDlgItemMessage(dialog, kColumns, LB_GETCOUNT, 0, 0), 5) << "none is computed";
               SendDlgItemMessage(dialog, kColumns, LB_SETSEL, 0, 0);  // emp_name
               SendDlgItemMessage(dialog, kColumns, LB_SETSEL, 1, 3);  // hire_date
               Press(dialog, IDOK);
           });
    EXPECT_EQ(prompted(), "dept_id hire_date salary ");
    ASSERT_EQ(painter->undoStack->Undo(), S_OK);
    EXPECT_EQ(Written(*painter), before);
    EXPECT_FALSE(painter->undoStack->CanUndo());
}

TEST_F(ProgramTest, PlacesAComputedFieldUnlessItIsCancelled) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const std::string before = Written(*painter);
    const auto place = [&](int button, const char* expression = "today()") {
        SendMessage(document, WM_COMMAND, IDM_COMPUTED_FIELD, 0);
        EXPECT_EQ(painter->tool, PZV_KIND::COMPUTE);
        During(
            [&] {
                pzvPlaceWithTool(*painter, {20, 5, 20, 5});
                return 0;
            },
            [&](HWND dialog) {
                SetDlgItemText(dialog, expression::kText, expression);
                Press(dialog, button);
            });
    };
    place(IDCANCEL);
    EXPECT_EQ(Written(*painter), before);
    EXPECT_FALSE(painter->undoStack->CanUndo());
    place(IDOK);
    const std::vector<PZV_CONTROL*> made = pzvSelectedControls(*painter);
    ASSERT_EQ(made.size(), 1u);
    EXPECT_EQ(made[0]->value("expression"), "today()");
    EXPECT_EQ(made[0]->value("format"), "[SHORTDATE]");
    ASSERT_EQ(painter->undoStack->Undo(), S_OK);
    EXPECT_EQ(Written(*painter), before);

    place(IDOK, "sum(salary for all)");
    EXPECT_EQ(pzvControlOf(*painter, painter->current)->value("format"),
              Control(*painter, "salary").value("format"));

    const auto widthOf = [&](const PZV_CONTROL& control) {
        const RECT rect = kxDrawGetGobPlace(painter->surface, control.gob).rect;
        return rect.right - rect.left;
    };
    place(IDOK, "salary - salary");
    EXPECT_GE(widthOf(*pzvControlOf(*painter, painter->current)), widthOf(Control(*painter, "salary")))
        << "other rows don't make 0";

    const std::pair<const char*, bool> amounts[] = {{"salary - if(isNull(salary), 0, salary)", true},
                                                    {"salary * 0.1", false},
                                                    {"emp_id + 1", false},
                                                    {"salary / sum(salary for all)", false},
                                                    {"sum(salary * 12 for all)", true},
                                                    {"avg(salary for all) / 12", true},
                                                    {"sum(salary for all) / sum(emp_id for all)", false},
                                                    {"var(salary for all)", false}};
    for (const auto& [expression, isAmount] : amounts) {
        place(IDOK, expression);
        EXPECT_EQ(pzvControlOf(*painter, painter->current)->value("format"),
                  isAmount ? Control(*painter, "salary").value("format") : "[GENERAL]")
            << expression;
    }
}

TEST_F(ProgramTest, PlacesAComputedFieldInTheFreeLineThatIsClicked) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const HGOB below = Control(*painter, "emp_name_t").gob;
    KXDRAW_PLACE place = kxDrawGetGobPlace(painter->surface, below);
    place.rect = {10, 18, 110, 34};
    kxDrawSetGobPlace(painter->surface, below, place);
    SendMessage(document, WM_COMMAND, IDM_COMPUTED_FIELD, 0);
    During(
        [&] {
            pzvPlaceWithTool(*painter, {20, 5, 20, 5});
            return 0;
        },
        [](HWND dialog) {
            SetDlgItemText(dialog, expression::kText, "today()");
            Press(dialog, IDOK);
        });
    const HGOB field = pzvControlOf(*painter, painter->current)->gob;
    EXPECT_EQ(kxDrawGetGobPlace(painter->surface, field).rect.top, 5);
}

TEST_F(ProgramTest, PlacesAComputedFieldOnTheLineOfTheTextThatIsClicked) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const KXDRAW_PLACE name = kxDrawGetGobPlace(painter->surface, Control(*painter, "emp_name").gob);
    for (const KXDRAW_BANDPLACE& band : kxDrawGetSectionPlaces(painter->surface)) {
        if (band.section != name.section) continue;
        std::set<int> tops;
        for (const int below : {1, 6, 11}) {
            const int x = name.rect.right - 10, y = static_cast<int>(band.top + name.rect.top) + below;
            SendMessage(document, WM_COMMAND, IDM_COMPUTED_FIELD, 0);
            During(
                [&] {
                    pzvPlaceWithTool(*painter, {x, y, x, y});
                    return 0;
                },
                [](HWND dialog) {
                    SetDlgItemText(dialog, expression::kText, "today()");
                    Press(dialog, IDOK);
                });
            const HGOB field = pzvControlOf(*painter, painter->current)->gob;
            tops.insert(kxDrawGetGobPlace(painter->surface, field).rect.top);
            ASSERT_EQ(painter->undoStack->Undo(), S_OK);
        }
        EXPECT_EQ(tops.size(), 1u);
    }
}

TEST_F(ProgramTest, GivesALineOfALabelAllTheRoomOfTheOthers) {
    PZV_PAINTER* painter = open("customer_labels");
    ASSERT_TRUE(painter);
    const auto right = [&](const PZV_CONTROL& control) {
        return kxDrawGetGobPlace(painter->surface, control.gob).rect.right;
    };
    int widest = 0;
    for (const auto& [id, control] : painter->controls) widest = std::max<int>(widest, right(*control));
    SendMessage(document, WM_COMMAND, IDM_COMPUTED_FIELD, 0);
    During(
        [&] {
            pzvPlaceWithTool(*painter, {20, 5, 20, 5});
            return 0;
        },
        [&](HWND dialog) {
            SetDlgItemText(dialog, expression::kText, "'To ' + 'you'");
            Press(dialog, IDOK);
        });
    EXPECT_EQ(right(*pzvControlOf(*painter, painter->current)), widest);
    pzvChooseTool(*painter, PZV_KIND::TODAY);
    pzvPlaceWithTool(*painter, {20, 5, 20, 5});
    EXPECT_LT(right(*pzvControlOf(*painter, painter->current)), widest) << "a date has the width of a date";
}

TEST_F(ProgramTest, GivesComputedTextsRoomForTheirLongestResult) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const std::pair<const char*, const char*> fields[] = {
        {"'Page ' + page() + ' of ' + pageCount()", "Page 345 of 678"},
        {"'People: ' + string(count(emp_id for all))", "People: 3814"},
        {"'Grade: ' + case(dept_id when 1 then 'good' when 2 then 'satisfactory')", "Grade: satisfactory"},
        {"if(salary < 0, 'has been active', 'no')", "has been active"},
        {"'Difference: ' + string(emp_id - dept_id)", "Difference: 100"},
        {"string(today(), 'dddd, d mmmm yyyy')", "Wednesday, 22 September 2026"},
        {"'Days in this company: ' + string(daysAfter(hire_date, today()))", "Days in this company: 10000"},
        {"'Status: ' + if(status = 'A', 'has been active', 'gone') + '.'", "Status: has been active."}};
    for (const auto& [expression, longest] : fields) {
        SendMessage(document, WM_COMMAND, IDM_COMPUTED_FIELD, 0);
        During(
            [&] {
                pzvPlaceWithTool(*painter, {20, 5, 20, 5});
                return 0;
            },
            [&, text = expression](HWND dialog) {
                SetDlgItemText(dialog, expression::kText, text);
                Press(dialog, IDOK);
            });
        const HGOB field = pzvControlOf(*painter, painter->current)->gob;
        const RECT rect = kxDrawGetGobPlace(painter->surface, field).rect;
        int height = 0;
        int width = 0;
        ASSERT_TRUE(kxDrawTextSize(painter->surface, longest, kxDrawGetTextFont(painter->surface, field),
                                   &height, &width));
        EXPECT_GE(rect.right - rect.left, kxDrawGetLXtoPX(painter->surface, width)) << expression;
    }
}

TEST_F(ProgramTest, PlacesAGraphOnceItsDataIsDefined) {
    using enum graph_data::Id;
    constexpr int kLine = 3;
    PZV_PAINTER* painter = open("salaries_by_department");
    ASSERT_TRUE(painter);
    const std::string before = Written(*painter);
    const MessageBoxAnswers answers;
    SendMessage(document, WM_COMMAND, IDM_GRAPH, 0);
    During(
        [&] {
            pzvPlaceWithTool(*painter, {100, 20, 420, 220});
            return 0;
        },
        [&](HWND dialog) {
            EXPECT_EQ(SendDlgItemMessage(dialog, kRows, CB_GETCOUNT, 0, 0), 4) << "all, two groups, a page";
            EXPECT_FALSE(IsWindowEnabled(GetDlgItem(dialog, kSeries)));
            SetDlgItemText(dialog, kCategory, "dept_name");
            Press(dialog, IDOK);
            EXPECT_TRUE(IsWindowVisible(dialog)) << "without a value";
            SetDlgItemText(dialog, kValue, "sum(salary for graph)");
            const LVITEM chosen{.state = LVIS_SELECTED, .stateMask = LVIS_SELECTED, .pszText = {}};
            SendDlgItemMessage(dialog, kType, LVM_SETITEMSTATE, kLine, reinterpret_cast<LPARAM>(&chosen));
            SendDlgItemMessage(dialog, kRows, CB_SETCURSEL, 1, 0);
            Press(dialog, kUsesSeries);
            EXPECT_TRUE(IsWindowEnabled(GetDlgItem(dialog, kSeries)));
            SetDlgItemText(dialog, kSeries, "dept_name");
            Picture(dialog, "graph_data");
            Press(dialog, IDOK);
        });
    ASSERT_EQ(answers.shown().size(), 1u);
    EXPECT_EQ(answers.shown()[0].text, "Data definition is required");
    const std::vector<PZV_CONTROL*> made = pzvSelectedControls(*painter);
    ASSERT_EQ(made.size(), 1u);
    EXPECT_EQ(made[0]->number("graphtype"), 12);
    EXPECT_TRUE(made[0]->flag("resizeable") && made[0]->flag("moveable"));
    EXPECT_EQ(made[0]->number("range"), 1);
    EXPECT_EQ(made[0]->value("category"), "dept_name");
    EXPECT_EQ(made[0]->value("values"), "sum(salary for graph)");
    EXPECT_EQ(made[0]->value("series"), "dept_name");
    EXPECT_EQ(kxDrawGetGobPlace(painter->surface, made[0]->gob).section, SECTION_FOREGROUND);
    EXPECT_TRUE(PZV_COMPILED(zveCompile(Written(*painter)))) << zveLastError().text;
    painter->undoStack->Undo();
    EXPECT_EQ(Written(*painter), before);
}

TEST_F(ProgramTest, PlacesALargeObjectWithItsColumn) {
    using enum large_object::Id;
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const std::string before = Written(*painter);
    const auto columns = painter->object->source->object.first(zve::Section::TABLE)->children.size();
    const auto place = [&](const std::function<void(HWND)>& act) {
        During(
            [&] {
                pzvChooseTool(*painter, PZV_KIND::TABLEBLOB);
                pzvPlaceWithTool(*painter, {40, 30, 120, 60});
                return 0;
            },
            act);
    };
    place([](HWND dialog) { Press(dialog, IDCANCEL); });
    EXPECT_FALSE(painter->undoStack->CanUndo());

    const MessageBoxAnswers answers;
    place([&](HWND dialog) {
        Press(dialog, IDOK);
        EXPECT_EQ(answers.shown().size(), 1u) << "a table is missing";
        SetDlgItemText(dialog, kTable, "employee");
        SetDlgItemText(dialog, kColumn, "photo  blob");
        SetDlgItemText(dialog, kKeyClause, "emp_id = :emp_id");
        SetDlgItemText(dialog, kOleClass, "Some.Picture");
        SetDlgItemText(dialog, kClientExpression, "12");
        Press(dialog, IDOK);
        EXPECT_EQ(answers.shown().size(), 2u) << "the name is a number";
        SetDlgItemText(dialog, kClientExpression, "'Photo of \"' + emp_name");
        Picture(dialog, "large_object");
        Press(dialog, IDOK);
    });
    const PZV_CONTROL* blob = pzvControlOf(*painter, painter->current);
    ASSERT_TRUE(blob);
    EXPECT_EQ(blob->number("id"), static_cast<int>(columns) + 1);
    const std::string after = Written(*painter);
    EXPECT_NE(after.find("type=blob name=" + blob->name + " dbname=\"employee.photo\""), std::string::npos);
    const PZV_COMPILED compiled(zveCompile(after));
    ASSERT_TRUE(compiled);
    EXPECT_EQ(zve::writeObject(compiled->object), after);
    ASSERT_EQ(painter->undoStack->Undo(), S_OK);
    EXPECT_EQ(Written(*painter), before);
}

TEST_F(ProgramTest, FiltersRows) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const std::string before = Written(*painter);
    const MessageBoxAnswers answers;
    const auto filter = [&](const std::string& text, int button) {
        During([&] { return SendMessage(document, WM_COMMAND, IDM_FILTER, 0); },
               [&](HWND dialog) {
                   SetDlgItemText(dialog, expression::kText, text);
                   Picture(dialog, "filter");
                   Press(dialog, button);
               });
    };
    filter("emp_id > 1", IDCANCEL);
    filter("'a'", IDOK);
    EXPECT_EQ(answers.shown().size(), 1u) << "that is no condition";
    EXPECT_EQ(Written(*painter), before);
    filter("emp_id > 1", IDOK);
    EXPECT_EQ(painter->object->table.filter, "emp_id > 1");
    filter("dateTime(hire_date) <= '12/30/2026'", IDOK);
    EXPECT_EQ(painter->object->table.filter, "date(dateTime(hire_date)) <= 2026-12-30");
    filter(" ", IDOK);
    EXPECT_EQ(painter->object->table.filter, "");
    for (int i = 0; i < 3; ++i) painter->undoStack->Undo();
    EXPECT_EQ(Written(*painter), before);
}

// In a row of a crosstab stand several values of them, and a filter would compare the first one or none.
TEST_F(ProgramTest, FiltersACrosstabByWhatItsRowsHaveOnce) {
    PZV_PAINTER* painter = open("sales_crosstab");
    ASSERT_TRUE(painter);
    const MessageBoxAnswers answers;
    During([&] { return SendMessage(document, WM_COMMAND, IDM_FILTER, 0); },
           [&](HWND dialog) {
               const auto offers = [&](const char* name) {
                   return SendDlgItemMessage(dialog, expression::kColumns, LB_FINDSTRINGEXACT,
                                             static_cast<WPARAM>(-1),
                                             reinterpret_cast<LPARAM>(name)) != LB_ERR;
               };
               EXPECT_TRUE(offers("country") && offers("sum_amount_total"));
               EXPECT_FALSE(offers("category") || offers("sum_amount"));
               for (const char* typed : {"category = 'Tea'", "sum_amount > 5", "sum_amount_total > 5"}) {
                   SetDlgItemText(dialog, expression::kText, typed);
                   Press(dialog, IDOK);
               }
           });
    EXPECT_EQ(answers.shown().size(), 2u);
    EXPECT_EQ(painter->object->table.filter, "sum_amount_total > 5");
}

TEST(WrapHeights, AreShownInTheCountrysUnits) {
    for (const char* measure : {"1", "0"}) {
        WriteProfileString("intl", "iMeasure", measure);
        const bool inches = *measure == '1';
        EXPECT_EQ(pzvWrapHeightText(2540), inches ? "1.0" : "2.5");
        EXPECT_EQ(pzvWrapHeightText(0), "None");
        EXPECT_EQ(pzvReadWrapHeight("1.5", 0), inches ? 3810 : 1500);
        EXPECT_EQ(pzvReadWrapHeight("None", 2540), 0);
        EXPECT_EQ(pzvReadWrapHeight(pzvWrapHeightText(3033), 3033), 3033) << "rounded only to be shown";
    }
}

TEST_F(ProgramTest, ChangesThePaintersOptions) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const auto preference = [&](const char* key) {
        return kxsysProfileGetString(app, "zevo form", key, "-");
    };
    During([&] { return SendMessage(document, WM_COMMAND, IDM_OPTIONS, 0); },
           [&](HWND window) {
               using grid_options::kX, grid_options::kSnap;
               const HWND grid = Holder(window, kSnap);
               ASSERT_TRUE(grid);
               Picture(window, "options_general");
               Press(grid, kSnap);
               SetDlgItemText(grid, kX, "3");
               SendMessage(window, PSM_SETCURSEL, 1, 0);
               EXPECT_TRUE(IsWindowVisible(grid)) << "too small a distance";
               SetDlgItemText(grid, kX, "4");

               SendMessage(window, PSM_SETCURSEL, 1, 0);
               EXPECT_FALSE(IsWindowVisible(grid));
               Picture(window, "options_generation");
               using generation_options::kStyle, generation_options::kTextBorder;
               const HWND generation = Holder(window, kStyle);
               const auto choose = [&](int control, int row) {
                   SendDlgItemMessage(generation, control, CB_SETCURSEL, static_cast<WPARAM>(row), 0);
                   SendMessage(generation, WM_COMMAND,
                               MAKELONG(static_cast<unsigned>(control), CBN_SELCHANGE), 0);
               };
               choose(kTextBorder, 2);
               choose(kStyle, 2);
               EXPECT_EQ(GetDlgItemText(generation, kTextBorder), "None");
               choose(kStyle, PZV_FORMLOOK);
               EXPECT_EQ(GetDlgItemText(generation, kTextBorder), "Box");

               SendMessage(window, PSM_SETCURSEL, 2, 0);
               Picture(window, "options_prefixes");
               using name_prefixes::kText;
               SetDlgItemText(Holder(window, kText), kText, "txt_");
               SendMessage(window, PSM_PRESSBUTTON, PSBTN_OK, 0);
           });
    EXPECT_EQ(kxDrawGetGridX(painter->surface), 4);
    EXPECT_TRUE(kxDrawGetGridSnap(painter->surface));
    EXPECT_EQ(preference("GridOn"), "1");
    EXPECT_EQ(preference("new_form_text_border"), "Box");
    EXPECT_EQ(preference("new_grid_text_border"), "-") << "nobody changed it";
    EXPECT_EQ(preference("Text"), "txt_");
    EXPECT_EQ(preference("Button"), "-");
}

// ---- Lists that say what becomes of the rows ----
void RunCommand(PZV_PAINTER& painter, unsigned id) {
    const PZV_COMMAND* command = pzvFindCommand(id);
    ASSERT_TRUE(command && pzvIsCommandEnabled(painter, *command)) << id;
    command->run(painter, {id});
}

void Add(HWND dialog, const char* name) {
    ChooseRow(dialog, picking::kSource, name);
    Press(dialog, picking::kAdd);
}

void RemoveAll(HWND dialog) {
    while (zveSendMessage(GetDlgItem(dialog, picking::kRows), ZVEM_ROW_COUNT, 0, 0) > 0)
        Press(dialog, picking::kRemove);
}

TEST_F(ProgramTest, SortsByWhatThePersonPicks) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const std::string before = Written(*painter);
    const MessageBoxAnswers answers;
    During([&] { RunCommand(*painter, IDM_SORT); },
           [&](HWND dialog) {
               RemoveAll(dialog);
               Add(dialog, "emp_id");
               Add(dialog, "salary");
               constexpr int kDirection = 200, kSecondRow = 24;  // in its list
               MouseClick(GetDlgItem(dialog, picking::kRows), kDirection, kSecondRow);
               Press(dialog, picking::kUp);
               Picture(dialog, "sort");
               SetDlgItemText(dialog, picking::kExpression, "salary +");
               Press(dialog, IDOK);
               EXPECT_EQ(answers.shown().size(), 1u);
               ASSERT_TRUE(IsWindowVisible(dialog));
               SetDlgItemText(dialog, picking::kExpression, "salary * 2");
               Press(dialog, IDOK);
           });
    EXPECT_EQ(painter->object->table.sort,
              (std::vector<ZVE_SORTKEY>{{"salary * 2", true}, {"emp_id", false}}));
    painter->undoStack->Undo();
    EXPECT_EQ(Written(*painter), before);
}

TEST_F(ProgramTest, SortsByWhatThePersonDrags) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    During([&] { RunCommand(*painter, IDM_SORT); },
           [&](HWND dialog) {
               RemoveAll(dialog);
               for (const int row : {1, 2, 3}) DragRow(dialog, picking::kSource, row, picking::kRows);
               DragRow(dialog, picking::kRows, 1, picking::kRows);    // behind the others
               DragRow(dialog, picking::kRows, 2, picking::kSource);  // away with it
               Press(dialog, IDOK);
           });
    const std::vector<PZV_TABLECOLUMN>& columns = painter->object->table.columns;
    EXPECT_EQ(painter->object->table.sort,
              (std::vector<ZVE_SORTKEY>{{columns[1].name, false}, {columns[0].name, false}}));
}

// As large as what stands around them, also for who points at their rows.
TEST_F(ProgramTest, HasListsWithTheDesktopsLargeTexts) {
    constexpr int kRow = 32;
    const TextHeight twice(24);
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    During([&] { RunCommand(*painter, IDM_SORT); },
           [&](HWND dialog) {
               RemoveAll(dialog);
               const HWND offered = GetDlgItem(dialog, picking::kSource),
                          picked = GetDlgItem(dialog, picking::kRows);
               for (const auto& [row, above] : {std::pair(0, 0), {1, 1}, {2, 1}}) {
                   MousePress(offered, 20, row * kRow + kRow / 2);
                   POINT end{20, above * kRow + 4};
                   ClientToScreen(picked, &end);
                   ScreenToClient(offered, &end);
                   MouseMove(offered, end.x, end.y, MK_LBUTTON);
                   MouseRelease(offered, end.x, end.y);
               }
               Picture(dialog, "large_texts");
               Press(dialog, IDOK);
           });
    const std::vector<PZV_TABLECOLUMN>& columns = painter->object->table.columns;
    EXPECT_EQ(painter->object->table.sort,
              (std::vector<ZVE_SORTKEY>{
                  {columns[0].name, false}, {columns[2].name, false}, {columns[1].name, false}}));
}

// A database only knows that sums of products are numbers.
TEST_F(ProgramTest, ACrosstabAcceptedAsItIsStaysAsItIs) {
    PZV_PAINTER* painter = open("sales_crosstab");
    ASSERT_TRUE(painter);
    KX_TRANSACTION db;
    ASSERT_TRUE(kxvmDbConnect(db, {.database = SampleDatabase()}));
    app->transaction = &db;
    pzvCreateGroup(*painter, {"country"});
    const auto types = [&] {
        std::string all;
        for (const zve::Element& column :
             painter->object->source->object.first(zve::Section::TABLE)->children)
            all += std::string(column.value("type")) + ' ';
        return all;
    };
    const std::string before = types();
    During([&] { RunCommand(*painter, IDM_CROSSTAB_20009); }, [&](HWND dialog) { Press(dialog, IDOK); });
    app->transaction = nullptr;
    EXPECT_EQ(types(), before);
    EXPECT_EQ(painter->object->groups.size(), 1u);
}

// Columns are dragged from list to list; what lands among the values is summed up.
TEST_F(ProgramTest, DefinesACrosstabByDragging) {
    enum List { kColumns = 111, kRows, kValues, kSource };
    PZV_PAINTER* painter = open("sales_crosstab");
    ASSERT_TRUE(painter);
    KX_TRANSACTION db;
    ASSERT_TRUE(kxvmDbConnect(db, {.database = SampleDatabase()}));
    app->transaction = &db;
    const std::string original = Written(*painter);
    pzvEditDesign(*painter, PZVSTEP_CHANGE,
                  [](zve::Object& object) { object.need(zve::Section::DETAIL).set("color", "255"); });
    const std::string colored = Written(*painter);
    During([&] { RunCommand(*painter, IDM_CROSSTAB_20009); },
           [&](HWND dialog) {
               Picture(dialog, "crosstab");
               DragRow(dialog, kValues, 1, kSource);  // away with it
               EXPECT_FALSE(IsWindowEnabled(GetDlgItem(dialog, IDOK)));
               DragRow(dialog, kSource, 1, kValues);
               DragRow(dialog, kSource, 3, kValues);
               DragRow(dialog, kColumns, 1, kRows);
               DragRow(dialog, kRows, 1, kColumns);
               Press(dialog, IDOK);
           });
    app->transaction = nullptr;
    const zve::Element& definition = *painter->object->source->object.first(zve::Section::CROSSTAB);
    EXPECT_EQ(definition.value("columns"), "country");
    EXPECT_EQ(definition.value("rows"), "category");
    EXPECT_EQ(definition.value("values"), "count(category for crosstab), sum(amount for crosstab)");
    EXPECT_TRUE(Control(*painter, "count_category").flag("crosstab.repeat"));

    const std::string defined = Written(*painter);
    for (int round = 0; round < 2; ++round) {
        painter->undoStack->Undo();
        EXPECT_EQ(Written(*painter), colored);
        painter->undoStack->Undo();
        EXPECT_EQ(Written(*painter), original) << "the steps before still know their controls";
        painter->undoStack->Redo();
        painter->undoStack->Redo();
        EXPECT_EQ(Written(*painter), defined);
    }
}

TEST_F(ProgramTest, SuppressesRepeatingValuesOfThePicked) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    const auto suppress = [&](const std::function<void(HWND)>& act) {
        During([&] { RunCommand(*painter, IDM_SUPPRESS_REPEATING_VALUES); },
               [&](HWND dialog) {
                   act(dialog);
                   Press(dialog, IDOK);
               });
        const zve::Element* list = painter->object->source->object.first(zve::Section::SPARSE);
        return list ? std::string(list->value("names")) : "none";
    };
    EXPECT_EQ(suppress([](HWND dialog) {
                  RemoveAll(dialog);
                  Add(dialog, "emp_id");
                  Add(dialog, "salary");
                  Add(dialog, "emp_id");
                  Picture(dialog, "suppress");
              }),
              "salary\temp_id");
    Click(*painter, "salary");
    KeyPress(VK_DELETE);
    EXPECT_EQ(suppress([](HWND) {}), "emp_id");
    EXPECT_EQ(suppress(RemoveAll), "none");
}

TEST_F(ProgramTest, SortsGroupsByTheirSums) {
    PZV_PAINTER* painter = open("salaries_by_department");
    ASSERT_TRUE(painter);
    PZV_CHOSEN chosen;
    const PZV_ITEM inner{*painter, chosen, nullptr, painter->object->groups[1].header};
    for (const PZV_PROPERTY* property : pzvPropertiesOf(inner))
        if (property->name == "redoGroup_Sort")
            During([&] { return property->more.press(inner, painter->designWindow); },
                   [](HWND dialog) {
                       Add(dialog, "salary");
                       Add(dialog, "emp_name");
                       Press(dialog, IDOK);
                   });
    EXPECT_EQ(painter->object->groups[1].sort,
              (std::vector<ZVE_SORTKEY>{{"sum(salary for group 2)"}, {"count(emp_name for group 2)"}}));
}

TEST_F(ProgramTest, PicksWhatAnOleObjectGets) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    pzvChooseTool(*painter, PZV_KIND::OLE);
    pzvPlaceWithTool(*painter, {40, 30, 240, 180});
    PZV_CONTROL* ole = pzvControlOf(*painter, painter->current);
    ASSERT_TRUE(ole && ole->kind == PZV_KIND::OLE);
    pzvEditControls(*painter, PZVSTEP_CHANGE, {ole},
                    [](PZV_SAVEDCONTROL& control) { control.set("target", "left(emp_name, 3), emp_id"); });
    PZV_CHOSEN chosen;
    const PZV_ITEM item{*painter, chosen, ole};
    const std::vector<const PZV_PROPERTY*> properties = pzvPropertiesOf(item);
    const auto target = std::ranges::find(properties, "Target", &PZV_PROPERTY::name);
    ASSERT_NE(target, properties.end());
    const std::optional<std::string> picked =
        During([&] { return (*target)->more.press(item, painter->designWindow); },
               [](HWND dialog) {
                   EXPECT_EQ(zveSendMessage(GetDlgItem(dialog, picking::kRows), ZVEM_ROW_COUNT, 0, 0), 2);
                   Add(dialog, "salary");
                   Press(dialog, IDOK);
               });
    EXPECT_EQ(picked, "left(emp_name, 3), emp_id, salary");
}

TEST_F(ProgramTest, TellsOfGroupsThatTheOrderOfTheRowsSplits) {
    const struct {
        const char* select;
        const char* sort;
        const char* by;
        bool isSplit;
    } cases[] = {
        {"", "emp_name A", "dept_id", true},
        {"", "dept_id D emp_name A", "dept_id", false},
        {"", "emp_name A dept_id A", "dept_id", true},
        {"", "hire_date A", "year(hire_date)", false},
        {" ORDER BY employee.dept_id", "", "dept_id", false},
        {" ORDER BY 4 DESC, emp_name", "", "dept_id", false},
        {" ORDER BY emp_name", "", "dept_id", true},
        {" ORDER BY emp_name, dept_id", "dept_id A", "dept_id", false},
        {"", "emp_id A", "emp_name", false},
    };
    kxdtsSetStandardLogin({.database = SampleDatabase()});
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_PREVIEW);
    SendMessage(document, WM_COMMAND, IDM_RETRIEVE, 0);
    const std::string select = painter->object->table.retrieve;
    for (const auto& [order, sort, by, isSplit] : cases) {
        pzvEditDesign(*painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
            object.need(zve::Section::TABLE).set("retrieve", select + order);
            object.need(zve::Section::TABLE).set("sort", sort);
        });
        const MessageBoxAnswers boxes;
        During([&] { RunCommand(*painter, IDM_CREATE_GROUP); },
               [&](HWND dialog) {
                   Add(dialog, "dept_id");
                   SetDlgItemText(dialog, picking::kExpression, by);
                   Press(dialog, IDOK);
               });
        ASSERT_EQ(painter->object->groups.size(), 1u);
        EXPECT_EQ(painter->object->groups[0].by, std::vector<std::string>{by});
        ASSERT_TRUE(PreviewOf(*painter));
        EXPECT_EQ(boxes.shown().size(), isSplit ? 1u : 0u) << order << " / " << sort;
        RunCommand(*painter, IDM_DELETE_GROUP);
    }
}

TEST_F(ProgramTest, GroupsComeAndGoWithoutLoss) {
    PZV_PAINTER* painter = open("salaries_by_department");
    ASSERT_TRUE(painter);
    const std::string before = Written(*painter);
    const std::vector<PZV_GROUP> groups = painter->object->groups;
    ASSERT_EQ(groups.size(), 2u);
    const std::string column = painter->object->table.columns.front().name;
    During([&] { RunCommand(*painter, IDM_CREATE_GROUP); },
           [&](HWND dialog) {
               EXPECT_FALSE(IsWindowEnabled(GetDlgItem(dialog, IDOK)));
               Add(dialog, column.c_str());
               Picture(dialog, "group");
               Press(dialog, IDOK);
           });
    ASSERT_EQ(painter->object->groups.size(), 3u);
    EXPECT_EQ(painter->object->groups[2].by, std::vector{column});
    EXPECT_EQ(painter->contextBand, painter->object->groups[2].header);
    RunCommand(*painter, IDM_DELETE_GROUP + 2 * 2);
    EXPECT_EQ(Written(*painter), before);

    const auto countIn = [&](const PZV_GROUP& group) {
        return std::ranges::count_if(painter->controls, [&](const auto& entry) {
            const HSECTION band = kxDrawGetGobPlace(painter->surface, entry.second->gob).section;
            return band == group.header || band == group.trailer;
        });
    };
    const auto inInner = countIn(painter->object->groups[1]);
    ASSERT_GT(inInner, 0);
    const MessageBoxAnswers boxes;
    RunCommand(*painter, IDM_DELETE_GROUP);
    ASSERT_EQ(boxes.shown().size(), 1u) << "the share of a department is one of a status now";
    ASSERT_EQ(painter->object->groups.size(), 1u);
    EXPECT_EQ(painter->object->groups[0].by, groups[1].by);
    EXPECT_EQ(countIn(painter->object->groups[0]), inInner);

    // Steps that lie before stay, and controls come back into their bands.
    const std::string after = Written(*painter);
    for (int step = 0; step < 3; ++step) EXPECT_EQ(painter->undoStack->Undo(), S_OK);
    EXPECT_EQ(Written(*painter), before);
    EXPECT_FALSE(pzvHasChanges(*painter));
    for (int step = 0; step < 3; ++step) EXPECT_EQ(painter->undoStack->Redo(), S_OK);
    EXPECT_EQ(Written(*painter), after);
}

}  // namespace
