// Printing a design. Without a printer a PDF file takes its place.
#include <cstdlib>
#include <filesystem>

#include "host/commands.h"
#include "tests/content.h"
#include "tests/painter/program.h"
#include "win32/testing_choosers.h"

namespace {

TEST_F(ProgramTest, PrintsADesignWithItsDefinition) {
    const std::string path = testing::TempDir() + "definition.pdf";
    ASSERT_TRUE(open("employee_list"));
    const ChooserAnswers file({path});
    SendMessage(document, WM_COMMAND, IDM_PRINT_DEFINITION, 0);
    ASSERT_EQ(std::system(("pdftotext -layout '" + path + "' '" + path + ".txt'").c_str()), 0);
    const std::string printed = ContentOf(path + ".txt");
    for (const char* words : {"Zevoform: employee_list", "Page: 1", "All people on the payroll", "Page: 2",
                              "Retrieve: SELECT employee.emp_id", "Arguments: None", "Update Table: employee",
                              "Sort: emp_name Ascending", "Column: emp_id", "Key: Yes", "Tab Sequence: 10",
                              "Validation: len(trim(emp_name)) > 0", "Edit Style: DropDownList",
                              "\"Terminated\" to \"T\"", "dd_departments"})
        EXPECT_NE(printed.find(words), std::string::npos) << words << " in\n" << printed;
    EXPECT_TRUE(IsWindowEnabled(app->frameWindow));
}

TEST_F(ProgramTest, PrintingADesignCanBeCancelled) {
    const std::string path = testing::TempDir() + "cancelled.pdf";
    ASSERT_TRUE(open("employee_list"));
    const ChooserAnswers file({path});
    const MessageBoxAnswers told;
    static HWND frame;
    frame = GetActiveWindow();
    SetTimer(nullptr, 0, 0, [](HWND, UINT, std::uintptr_t id, DWORD) {
        const HWND dialog = GetActiveWindow();
        if (dialog == frame) return;
        KillTimer(nullptr, id);
        MouseClick(GetDlgItem(dialog, IDCANCEL), 5, 5);
    });
    SendMessage(document, WM_COMMAND, IDM_PRINT_DEFINITION, 0);
    EXPECT_FALSE(std::filesystem::exists(path));
    EXPECT_TRUE(told.shown().empty());
    EXPECT_TRUE(IsWindowEnabled(app->frameWindow));
}

TEST_F(ProgramTest, PrintsTheRowsOfAnActivePreview) {
    const PZV_PAINTER* painter = open("price_list");
    ASSERT_TRUE(painter);
    painter->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_PREVIEW);
    PumpMessagesUntil([&] { return pzvAsk(pzvPublisherOf(*painter), PZVE_PREVIEW) != 0; });
    static HWND frame;
    static std::string asked;
    frame = GetActiveWindow();
    SetTimer(nullptr, 0, 10, [](HWND, UINT, std::uintptr_t id, DWORD) {
        const HWND dialog = GetActiveWindow();
        if (dialog == frame) return;
        KillTimer(nullptr, id);
        asked = GetWindowText(dialog);
        SendDlgItemMessage(dialog, IDCANCEL, BM_CLICK, 0, 0);
    });
    const ChooserAnswers none;
    SendMessage(document, WM_COMMAND, IDM_PRINT_DEFINITION, 0);
    EXPECT_EQ(asked, "Print");
    EXPECT_TRUE(none.shown().empty());
}

}  // namespace
