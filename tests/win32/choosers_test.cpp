// Choosers, shown and answered.
#include <filesystem>

#include <gtest/gtest.h>

#include "win32/testing.h"
#include "win32/testing_choosers.h"
#include "win32/win32.h"

namespace {

TEST(Choosers, TestsAnswerWithoutAWindow) {
    ChooserAnswers answers({"/tmp/a.srz", "#102030"});
    OPENFILENAME file;
    file.lpstrTitle = "Select a File Name";
    file.lpstrFile = "before.srz";
    EXPECT_TRUE(GetSaveFileName(&file));
    EXPECT_EQ(file.lpstrFile, "/tmp/a.srz");
    CHOOSECOLOR color;
    EXPECT_TRUE(ChooseColor(nullptr, &color));
    EXPECT_EQ(color.rgbResult, RGB(0x10, 0x20, 0x30));
    EXPECT_FALSE(GetOpenFileName(&file));
    EXPECT_EQ(file.lpstrFile, "/tmp/a.srz") << "cancelling changes nothing";
    ASSERT_EQ(answers.shown().size(), 3u);
    EXPECT_EQ(answers.shown()[0].proposed, "before.srz");
}

// The real dialog, closed by Enter on what it proposes.
TEST(Choosers, SavingAddsTheExtensionOfTheFilter) {
    const std::string folder = GetTempPath();
    SetTimer(nullptr, 0, 50, [](HWND, UINT, std::uintptr_t id, DWORD) {
        KillTimer(nullptr, id);
        AcceptChooser();
    });
    OPENFILENAME file;
    file.lpstrFilter = "Brastel Report (*.qrf)\t*.qrf\tAll\t*.*\t";
    file.lpstrInitialDir = folder;
    file.lpstrFile = "report";
    EXPECT_TRUE(GetSaveFileName(&file));
    EXPECT_EQ(file.lpstrFile, folder + "report.qrf");
}

// Only the endings of the forms to choose from are extensions.
TEST(Choosers, SavingInTheFormThatWasChosen) {
    struct {
        const char* proposed;
        const char* saved;
    } const cases[] = {
        {"Prices 31.12.2025", "Prices 31.12.2025.pdf"},
        {"Prices v1.5 (new)", "Prices v1.5 (new).pdf"},
        {"prices.CSV", "prices.CSV"},
    };
    const std::string folder = GetTempPath();
    for (const auto& each : cases) {
        SetTimer(nullptr, 0, 50, [](HWND, UINT, std::uintptr_t id, DWORD) {
            KillTimer(nullptr, id);
            AcceptChooser();
        });
        OPENFILENAME file;
        file.lpstrFilter = "PDF Document (*.pdf)\t*.pdf\tTexts (*.csv)\t*.csv\t";
        file.lpstrInitialDir = folder;
        file.lpstrFile = each.proposed;
        EXPECT_TRUE(GetSaveFileName(&file));
        EXPECT_EQ(file.lpstrFile, folder + each.saved);
    }
}

// The name is typed before the form is chosen.
TEST(Choosers, AnotherFormChangesOnlyTheExtensionOfAName) {
    static const char* typed;
    struct {
        const char* typed;
        const char* saved;
    } const cases[] = {{"wines.csv", "wines.csv"},
                       {"wines.log", "wines.csv"},
                       {"wines", "wines.csv"},
                       {"wines 31.12.2025", "wines 31.12.2025.csv"}};
    const std::string folder = GetTempPath();
    for (const auto& each : cases) {
        typed = each.typed;
        SetTimer(nullptr, 0, 50, [](HWND, UINT, std::uintptr_t id, DWORD) {
            KillTimer(nullptr, id);
            PumpMessages();  // a first dialog gets the focus late
            KeyPress('A', MK_CONTROL);
            TypeText(typed);
            PumpMessages();
            KeyPress(VK_TAB);
            KeyPress(VK_DOWN);
            PumpMessages();
            AcceptChooser();
        });
        OPENFILENAME file;
        file.lpstrFilter = "Texts (*.log)\t*.log\tTables (*.csv)\t*.csv\t";
        file.lpstrInitialDir = folder;
        file.lpstrFile = "other";
        EXPECT_TRUE(GetSaveFileName(&file));
        EXPECT_EQ(file.lpstrFile, folder + each.saved);
    }
}

// Also after the next start. First, and where that folder is gone, come the person's own files.
TEST(Choosers, BeginInTheFolderWhereAFileWasChosenLast) {
    const std::string folder = GetTempPath() + "papers";
    const auto choose = [](const char* name, const std::string& initialFolder, const char* filter = "") {
        SetTimer(nullptr, 0, 50, [](HWND, UINT, std::uintptr_t id, DWORD) {
            KillTimer(nullptr, id);
            AcceptChooser();
        });
        OPENFILENAME file;
        file.lpstrInitialDir = initialFolder;
        file.lpstrFilter = filter;
        file.lpstrFile = name;
        EXPECT_TRUE(GetSaveFileName(&file));
        return file.lpstrFile;
    };
    ASSERT_TRUE(std::filesystem::create_directory(folder));
    choose("first", folder);
    EXPECT_EQ(choose("second", ""), folder + "/second");
    EXPECT_EQ(choose("a.txt", "", "Rows\t*.txt\t"), GetDocumentsFolder() + "/a.txt")
        << "others lie elsewhere";
    std::filesystem::remove(folder);
    EXPECT_EQ(choose("third", ""), GetDocumentsFolder() + "/third");
}

}  // namespace
