// The clipboard, profile files and the machine.
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "win32/profile_section.h"
#include "win32/win32.h"

namespace {

namespace fs = std::filesystem;

class ProfileTest : public testing::Test {
  protected:
    void TearDown() override { fs::remove_all(folder_); }

    void write(const std::string& name, const std::string& text) const {
        std::ofstream(folder_ / name) << text;
    }
    std::string read(const std::string& name) const {
        std::ostringstream text;
        text << std::ifstream(folder_ / name).rdbuf();
        return text.str();
    }

    const fs::path folder_ = GetConfigurationFolder();
};

TEST_F(ProfileTest, AnyValueComesBackUnchanged) {
    const std::string values[] = {"",         "a=b;c",           "two\nlines\r\nand more", "\"quoted\"",
                                  "\"",       "  blanks round ", "C:\\new\\table",         "\\\"odd\"",
                                  "'single'", "[section]",       "\n[other]\nkey=stolen"};
    for (const std::string& value : values) {
        ASSERT_TRUE(WritePrivateProfileString("Layout\\Default", "Zevoform", value, "a.ini"));
        EXPECT_EQ(GetPrivateProfileString("layout\\default", "ZEVOFORM", "none", "a.ini"), value);
    }
    EXPECT_EQ(GetPrivateProfileKeys("Layout\\Default", "a.ini"), std::vector<std::string>{"Zevoform"});
}

TEST_F(ProfileTest, WritingKeepsCommentsOrderAndForeignLines) {
    write("b.ini", "; mine\r\n[One]\nB = 2\n;A=0\nA=\"C:\\new\"\n\n[Two]\nX=1\nodd line\n");
    EXPECT_EQ(GetPrivateProfileString("one", "a", "", "b.ini"), "C:\\new");
    ASSERT_TRUE(WritePrivateProfileString("ONE", "b", "3", "b.ini"));
    ASSERT_TRUE(WritePrivateProfileString("One", "C", "4", "b.ini"));
    ASSERT_TRUE(WritePrivateProfileString("two", "x", std::nullopt, "b.ini"));
    ASSERT_TRUE(WritePrivateProfileString("Three", "Y", "5", "b.ini"));
    EXPECT_EQ(read("b.ini"),
              "; mine\r\n[One]\nB=3\n;A=0\nA=\"C:\\new\"\nC=4\n\n[Two]\nodd line\n\n[Three]\nY=5\n");
}

TEST_F(ProfileTest, SeesWhatOthersWroteAndRefusesWhatAFileCannotHold) {
    write("c.ini", "[s]\nn=12 mm\n");
    EXPECT_EQ(GetPrivateProfileInt("s", "n", 7, "c.ini"), 12);
    write("c.ini", "[s]\nn=-345\n");
    EXPECT_EQ(GetPrivateProfileInt("s", "n", 7, "c.ini"), -345);
    EXPECT_EQ(GetPrivateProfileInt("s", "other", 7, "c.ini"), 7);
    EXPECT_FALSE(WritePrivateProfileString("s", "a=b", "1", "c.ini"));
    EXPECT_FALSE(WritePrivateProfileString("s\n[t]", "a", "1", "c.ini"));
    EXPECT_FALSE(WritePrivateProfileString("s", "n", "1", "/nowhere/at/all.ini"));
    EXPECT_FALSE(WritePrivateProfileStrings("s", {{"n", "1"}, {"a=b", "1"}}, "c.ini"));
    EXPECT_EQ(read("c.ini"), "[s]\nn=-345\n");
    EXPECT_TRUE(WritePrivateProfileStrings("s", {{"n", "1"}, {"m", "2"}}, "c.ini"));
    EXPECT_EQ(read("c.ini"), "[s]\nn=1\nm=2\n");
}

TEST_F(ProfileTest, KeepsWhatSeveralProgramsWriteAtOnce) {
    constexpr int kPrograms = 3;
    constexpr int kKeys = 40;
    for (int program = 0; program < kPrograms; ++program)
        if (fork() == 0) {
            for (int key = 0; key < kKeys; ++key)
                WritePrivateProfileString("s" + std::to_string(program), std::to_string(key), "1", "d.ini");
            _exit(0);
        }
    for (int program = 0; program < kPrograms; ++program) wait(nullptr);
    for (int program = 0; program < kPrograms; ++program)
        EXPECT_EQ(GetPrivateProfileKeys("s" + std::to_string(program), "d.ini").size(), kKeys);
}

TEST_F(ProfileTest, LocaleAnswersUntilTheUserSays) {
    EXPECT_FALSE(GetProfileString("intl", "sDecimal", "").empty());
    EXPECT_EQ(GetProfileString("intl", "sUnknown", "default"), "default");
    ASSERT_TRUE(WriteProfileString("intl", "iMeasure", "1"));
    EXPECT_EQ(GetProfileInt("INTL", "IMEASURE", 5), 1);
    ASSERT_TRUE(WriteProfileString("intl", "iMeasure", "0"));
    EXPECT_EQ(GetProfileInt("INTL", "IMEASURE", 5), 0);
}

TEST(Clipboard, FormatsStayUntilItIsEmptied) {
    const unsigned format = RegisterClipboardFormat("PZVCLIP90");
    EXPECT_EQ(RegisterClipboardFormat("PZVCLIP90"), format);
    const std::string bytes("\0\x01\xFFz", 4);

    EXPECT_FALSE(SetClipboardData(CF_TEXT, "closed"));
    ASSERT_TRUE(OpenClipboard(nullptr));
    EmptyClipboard();
    EXPECT_TRUE(SetClipboardData(CF_TEXT, "Größe"));
    CloseClipboard();
    ASSERT_TRUE(OpenClipboard(nullptr));
    EXPECT_TRUE(SetClipboardData(format, bytes));
    CloseClipboard();

    ASSERT_TRUE(OpenClipboard(nullptr));
    EXPECT_EQ(GetClipboardData(CF_TEXT), "Größe");
    EXPECT_EQ(GetClipboardData(format), bytes);
    EmptyClipboard();
    CloseClipboard();
    EXPECT_FALSE(IsClipboardFormatAvailable(format));
    EXPECT_FALSE(IsClipboardFormatAvailable(CF_TEXT));
}

TEST(Machine, ViewerGetsThePathAsOneArgument) {
    const fs::path folder = fs::path(GetTempPath()) / "viewer";
    fs::create_directories(folder);
    const fs::path file = folder / "a b; $(touch oops).htm";
    const fs::path seen = folder / "seen";
    std::ofstream(file) << "x";
    std::ofstream(folder / "xdg-open")
        << "#!/bin/sh\nprintf '%s|%s' \"$#\" \"$1\" > '" << seen.string() << ".new'\nmv '" << seen.string()
        << ".new' '" << seen.string() << "'\n";
    fs::permissions(folder / "xdg-open", fs::perms::owner_all);
    const std::string path = std::getenv("PATH");
    setenv("PATH", (folder.string() + ":" + path).c_str(), 1);
    EXPECT_TRUE(OpenInViewer(file.string()));
    EXPECT_FALSE(OpenInViewer((folder / "missing").string()));
    setenv("PATH", path.c_str(), 1);

    const DWORD start = GetTickCount();
    while (!fs::exists(seen) && GetTickCount() - start < 10000) PumpMessages();
    std::string arguments;
    std::getline(std::ifstream(seen), arguments);
    EXPECT_EQ(arguments, "1|" + file.string());
    fs::remove_all(folder);
}

}  // namespace
