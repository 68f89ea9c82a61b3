// The preview, with rows of the sample database.
#include "tests/painter/preview.h"

#include "control/control.h"
#include "dialogs/presentation/grid_options.h"
#include "dialogs/rows/print_rows.h"
#include "host/commands.h"
#include "host/frame/program.h"
#include "painter/editing/edit.h"
#include "tests/content.h"
#include "tests/control/running.h"
#include "tests/painter/driven_dialogs.h"
#include "win32/system.h"
#include "win32/testing_choosers.h"

TEST_F(PreviewTest, SettlesItsRowsBeforeAHostReadsTheObjectAnew) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    IKX_Publisher& publisher = pzvPublisherOf(*painter);
    SetFocus(preview(*painter));
    zveSetCurrentCell(preview(*painter), 1, 2);
    TypeText("Aaron");
    const std::string name = painter->objectName;
    const MessageBoxAnswers answers({IDCANCEL, IDNO});
    EXPECT_EQ(pzvAsk(publisher, PZVOC_BEFOREREBUILD), 1);
    EXPECT_EQ(pzvAsk(publisher, PZVOC_BEFOREREBUILD), 0);
    painter->objectName = "other";
    painter->isNew = true;
    publisher.Publish(nullptr, PZVOC_AFTERREBUILD, 0, 0);
    publisher.Publish(nullptr, PZVOC_BEFOREREBUILD, 0, 0);  // a host that doesn't ask
    EXPECT_EQ(painter->objectName, name);
    EXPECT_FALSE(painter->isNew);
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, DoesWhatHostsAskOfIt) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    IKX_Publisher& publisher = pzvPublisherOf(*painter);
    EXPECT_EQ(pzvAsk(publisher, PZVE_PREVIEW35031), 0);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    painter->registry->QueryService<IVS_PaneManager>()->SetLayout("KXTB{0 ZVLO{0 }ZVPR{0 }0 }");
    EXPECT_FALSE(IsWindowVisible(preview(*painter)));
    EXPECT_EQ(pzvAsk(publisher, PZVE_PREVIEW35031), 1);
    EXPECT_TRUE(IsWindowVisible(preview(*painter)));

    const auto* shown = reinterpret_cast<const ZVE_OBJECT*>(pzvAsk(publisher, PZVE_HOST34019));
    ASSERT_TRUE(shown);
    EXPECT_EQ(pzvReadTableDefinition(shown).retrieve, painter->object->table.retrieve);
    auto* view = reinterpret_cast<IKX_Subscriber*>(pzvAsk(publisher, PZVE_PREVIEW35026));
    ASSERT_TRUE(view);
    const PZV_COMMANDRECORD pages{IDM_PRINT_PREVIEW, nullptr, 0};
    view->Notify(PZVOC_COMMAND33, reinterpret_cast<WPARAM>(&pages), 0);
    EXPECT_EQ(zveDescribe(preview(*painter), "zevoform.print.preview"), "yes");

    const MessageBoxAnswers no({IDNO});
    retrieveFrom(*painter, kEndless);
    EXPECT_EQ(pzvAsk(publisher, PZVE_RETRIEVING), 0);
    bool retrieved = false;
    Meanwhile([&] {
        if (!pzvAsk(publisher, PZVE_RETRIEVING)) return false;
        return retrieved = pzvAsk(publisher, PZVE_RETRIEVE) == 1;  // ends it
    });
    EXPECT_EQ(pzvAsk(publisher, PZVE_RETRIEVE), 1);
    while (!retrieved) PumpMessages();
    EXPECT_EQ(pzvAsk(publisher, PZVE_RETRIEVING), 0);
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, ImportsRowsAlsoWhereNobodyEditsThem) {
    for (const char* entry : {"sales_graph", "employee_list"}) {
        app->companionTool = entry == std::string_view("employee_list");
        PZV_PAINTER* painter = open(entry);
        ASSERT_TRUE(painter);
        ChooseMenuCommand(app->frameWindow, IDM_PREVIEW);
        const HWND control = preview(*painter);
        ASSERT_TRUE(control);
        const ChooserAnswers file;
        EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_IMPORT)) << entry;
        PumpMessages();
        EXPECT_EQ(file.shown().size(), 1u);

        bool offersRetrieve = false;
        const PopupMenuAnswers menu([&](HMENU popup) {
            offersRetrieve = GetMenuState(popup, IDM_RETRIEVE, MF_BYCOMMAND) == MF_ENABLED;
            return 0u;
        });
        MouseClick(control, 30, 60, MouseButton::Right);
        PumpMessages();
        EXPECT_TRUE(offersRetrieve) << entry;
    }
}

// A person works on the design, sees a row below it that shouldn't be there, and clicks beside its texts.
TEST_F(PreviewTest, ARightClickMeansTheRowUnderThePointer) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ChooseMenuCommand(app->frameWindow, IDM_PREVIEW);
    const HWND control = preview(*painter);
    ASSERT_TRUE(control);
    const long rows = RowsOf(control);
    zveSetCurrentCell(control, rows, 2);
    SetFocus(painter->designWindow);
    std::string clicked;
    const PopupMenuAnswers menu([&](HMENU) {
        zveGetItemString(control, zveSendMessage(control, ZVEM_CLICKED_ROW, 0, 0), 2, &clicked);
        return static_cast<unsigned>(IDM_DELETE_ROW);
    });
    RECT area;
    GetClientRect(control, &area);
    MouseClick(control, area.right - 30, 100, MouseButton::Right);
    PumpMessages();
    ASSERT_FALSE(clicked.empty());
    EXPECT_EQ(RowsOf(control), rows - 1);
    EXPECT_FALSE(Shows(control, clicked));

    zveSetCurrentCell(control, 2, 2);
    const PopupMenuAnswers nothing([](HMENU) { return 0u; });
    for (const int x : {80, static_cast<int>(area.right) - 30})
        MouseClick(control, x, 75, MouseButton::Right);
    EXPECT_EQ(zveSendMessage(control, ZVEM_CURRENT_ROW, 0, 0), 2) << "a heading is no row";
}

TEST_F(PreviewTest, GoesOnWithTheRowsOfTheOneThatWasClosed) {
    PZV_PAINTER* painter = open("employee_card");
    ASSERT_TRUE(painter);
    const auto opensAgain = [&](const std::function<void()>& meanwhile = [] {}) {
        EXPECT_TRUE(painter->registry->QueryService<IVS_PaneManager>()->SetLayout("ZVLO{0 }"));
        PumpMessages();
        EXPECT_FALSE(pzvIsViewOpen(pzvPublisherOf(*painter), PZVIEW_PREVIEW));
        meanwhile();
        ConfirmArguments({"4"});
        ChooseMenuCommand(app->frameWindow, IDM_PREVIEW);
        std::string name;
        const HWND control = preview(*painter);
        if (!control) return std::string("nothing");
        EXPECT_TRUE(GetFocus() == control || IsChild(control, GetFocus())) << "he wants to type";
        zveGetItemString(control, 1, 2, &name);
        return name;
    };
    ConfirmArguments({"3"});
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    std::string first;
    zveGetItemString(preview(*painter), 1, 2, &first);
    changeElsewhere("UPDATE employee SET emp_name = 'Number ' || emp_id");
    EXPECT_EQ(opensAgain(), first);
    EXPECT_EQ(opensAgain([&] {
                  pzvEditDesign(*painter, PZVSTEP_CHANGE, [](zve::Object& object) {
                      object.need(zve::Section::DETAIL).set("color", "255");
                  });
              }),
              first);
    PZV_GRIDOPTIONS options = pzvReadGridOptions(app);
    options.retrievesOnPreview = false;
    pzvWriteGridOptions(app, options);
    EXPECT_EQ(opensAgain(), first);
    options.retrievesOnPreview = true;
    pzvWriteGridOptions(app, options);

    zveSetItemString(preview(*painter), 1, 2, "Given up");
    {
        const MessageBoxAnswers no({IDNO});
        EXPECT_EQ(opensAgain(), "Number 4");
    }
    changeElsewhere("UPDATE employee SET emp_name = 'Shown to others'");
    EXPECT_EQ(opensAgain([&] { pzvPublisherOf(*painter).Publish(nullptr, PZVE_CONNECTED, 0, 0); }),
              "Shown to others");
    kxsysProfileSetString(app, "zevo form", "preview_retaindata", "0");
    changeElsewhere("UPDATE employee SET emp_name = 'Later'");
    EXPECT_EQ(opensAgain(), "Later");
    kxsysProfileSetString(app, "zevo form", "preview_retaindata", "1");
    EXPECT_EQ(opensAgain([&] {
                  retrieveFrom(
                      *painter,
                      "SELECT emp_id, 'Others', sex, status, dept_id, hire_date, salary, photo_file, notes "
                      "FROM employee WHERE emp_id = :emp");
              }),
              "Others");
    Meanwhile([] { return true; });
    EXPECT_TRUE(close());
}

TEST_F(PreviewTest, ScrollingTakesNoMessageAway) {
    const PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ChooseMenuCommand(app->frameWindow, IDM_PREVIEW);
    const HWND rows = preview(*painter);
    ASSERT_TRUE(rows);
    kxsysMessageById(app, zvResources(), texts::kNoExpression, KXMSG_ERROR);
    const std::string told = host::ActiveDocument()->message;
    const std::string first = zveDescribe(rows, "zevoform.firstrowonpage");
    SendMessage(rows, WM_VSCROLL, SB_PAGEDOWN, 0);
    PumpMessages();
    EXPECT_NE(zveDescribe(rows, "zevoform.firstrowonpage"), first);
    EXPECT_EQ(host::ActiveDocument()->message, told);
}

long PagesIn(const std::string& pdf) {
    const std::string bytes = ContentOf(pdf);
    long count = 0;
    for (std::size_t at = 0; (at = bytes.find("/Type /Page\n", at)) != std::string::npos; ++at) ++count;
    return count;
}

// What the dialog asks is for one print.
TEST_F(PreviewTest, KeepsNothingOfAPrint) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND control = preview(*painter);
    ASSERT_TRUE(control);
    const std::string printed = GetTempPath() + "printed.pdf", saved = GetTempPath() + "saved.pdf";
    const auto pagesSaved = [&] {
        zveSendMessage(control, ZVEM_SAVE_ROWS, ZVE_SAVED_PDF, reinterpret_cast<LPARAM>(saved.c_str()));
        return PagesIn(saved);
    };
    const long pages = pagesSaved();
    const ChooserAnswers file({printed});
    During([&] { command(IDM_PRINT_DEFINITION); },
           [](HWND dialog) {
               using enum print_rows::Id;
               Press(dialog, kPrinter);
               SetDlgItemText(dialog, kCopies, "5");
               SetDlgItemText(dialog, kPages, "1");
               Press(dialog, IDOK);
           });
    EXPECT_EQ(PagesIn(printed), 5);
    EXPECT_EQ(pagesSaved(), pages);
    EXPECT_EQ(zvePrinterOf(control).dmDeviceName, "") << "nobody has agreed to lose the file next time";
}

// Its rows come as they were kept, and are put in order then.
TEST_F(PreviewTest, BeginsAReportFileWithItsFirstRow) {
    const std::string file = GetTempPath() + "first.qrf";
    {
        const Running running("employee_list");
        running.retrieve();
        zveSetItemString(running.control, 1, 2, "Zuleika");
        ASSERT_EQ(zveSendMessage(running.control, ZVEM_SAVE_ROWS, ZVE_SAVED_REPORT,
                                 reinterpret_cast<LPARAM>(file.c_str())),
                  0);
    }
    document = kxsysOpenObject(app, file);
    PumpMessages();
    PZV_PAINTER* painter = pzvPainterIn(document);
    ASSERT_TRUE(painter);
    const HWND control = preview(*painter);
    std::string last;
    zveGetItemString(control, RowsOf(control), 2, &last);
    EXPECT_EQ(last, "Zuleika");
    EXPECT_EQ(zveSendMessage(control, ZVEM_CURRENT_ROW, 0, 0), 1);
    EXPECT_EQ(zveDescribe(control, "zevoform.firstrowonpage"), "1");
}

TEST_F(PreviewTest, WhoComesBackToADocumentTypesIntoTheCellThatHeLeft) {
    ASSERT_TRUE(open("phone_list"));
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND shown = preview(*painter);
    ShowWindow(GetParent(document), SW_MAXIMIZE);
    constexpr int kSalary = 6;
    zveSetCurrentCell(shown, 1, kSalary);
    SetFocus(shown);
    const auto turn = [] {
        KeyPress(VK_F6, MK_CONTROL);
        PumpMessages();
    };
    {
        // But first he has to mend what stands there.
        TypeText("x");
        const LRESULT shownFirst = front();
        const MessageBoxAnswers told;
        turn();
        EXPECT_EQ(told.shown().size(), 1u);
        EXPECT_EQ(front(), shownFirst);
        TypeText("8");
        EXPECT_EQ(zveGetEditText(shown), "8");
    }
    KeyPress(VK_END);
    const std::string before = Written(*painter);
    turn();
    turn();
    TypeText("7");
    EXPECT_EQ(zveSendMessage(shown, ZVEM_ACCEPT_EDIT, 0, 0), 0);
    double salary = 0;
    zveGetItemNumber(shown, 1, kSalary, &salary);
    EXPECT_EQ(salary, 7);
    EXPECT_EQ(Written(*painter), before);
}

TEST_F(PreviewTest, ATextGoesOnWhereItsDocumentTakesAnotherSize) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);
    ASSERT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_PREVIEW));
    const HWND shown = preview(*painter);
    zveSetCurrentCell(shown, 1, 2);
    SetFocus(shown);
    TypeText("Ha");
    ShowWindow(GetParent(document), SW_MAXIMIZE);
    PumpMessages();
    TypeText("n");
    ShowWindow(GetParent(document), SW_RESTORE);
    PumpMessages();
    TypeText("s");
    EXPECT_EQ(zveGetEditText(shown), "Hans");
}
