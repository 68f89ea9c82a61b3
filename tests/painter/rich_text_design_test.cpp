// Writing a rich text in the design view.
#include "painter/editing/rich_text_design.h"
#include "engine/source/writer.h"
#include "painter/parts/design.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/program.h"

namespace {

constexpr unsigned kUndo = 1258;
constexpr unsigned kToday = 1750;
constexpr unsigned kPageOfPages = 1748;

class RichTextDesign : public ProgramTest {
  public:
    RichTextDesign() {
        painter = open("welcome_letter");
        SetFocus(text());
        KeyPress(VK_HOME, MK_CONTROL);
    }
    HWND text() const { return painter->object->richText->active(); }
    void command(unsigned id) const {
        SendMessage(document, WM_COMMAND, id, 0);
        PumpMessages();
    }
    std::string written() const { return zve::writeObject(pzvWrittenObject(*painter)->object); }

    PZV_PAINTER* painter = nullptr;
};

TEST_F(RichTextDesign, KeepsWhatIsWrittenAsOneStep) {
    const std::string before = written();
    EXPECT_EQ(GetWindowText(text()).substr(0, 16), "Dear {emp_name},");
    TypeText("My ");
    pzvPublisherOf(*painter).Publish(nullptr, PZVOC_FINISHEDITS, 0, 0);
    EXPECT_NE(written().find("My Dear "), std::string::npos);
    EXPECT_NE(written().find("fldinst emp_name}"), std::string::npos);
    EXPECT_EQ(written().find("{emp_name}"), std::string::npos);  // only the window shows it so
    command(kUndo);
    EXPECT_EQ(written(), before);
    EXPECT_EQ(GetWindowText(text()).substr(0, 5), "Dear ");
}

TEST_F(RichTextDesign, PlacesFieldsWhereThePersonClicks) {
    const std::string before = written();
    for (const char* name : {"zvdate", "zvdate1"}) {
        command(kToday);
        MouseClick(text(), 12, 16);
        PumpMessages();
        EXPECT_NE(GetWindowText(text()).find("{" + std::string(name) + "}"), std::string::npos);
        EXPECT_NE(written().find("name=" + std::string(name) + " "), std::string::npos) << written();
        EXPECT_EQ(painter->tool, PZV_KIND::POINTER);
    }
    command(kUndo);
    command(kUndo);
    EXPECT_EQ(written(), before);
}

TEST_F(RichTextDesign, LeavesThePageNumberOfItsFooterAlone) {
    ASSERT_NE(written().find("fldinst zvpage}"), std::string::npos);
    command(kPageOfPages);
    MouseClick(text(), 12, 16);
    PumpMessages();
    EXPECT_NE(GetWindowText(text()).find("{zvpage1}"), std::string::npos);
    EXPECT_EQ(written().find("name=zvpage "), std::string::npos);
}

TEST_F(RichTextDesign, LosesHeaderAndFooterByItsSettings) {
    constexpr int kHeaderFooter = 2810;
    ASSERT_EQ(painter->object->richText->activePart(), 0U);
    During([&] { painter->object->richText->editProperties(); },
           [](HWND dialog) {
               Picture(dialog, "rich_text");
               Press(dialog, kHeaderFooter);
               Press(dialog, IDOK);
           });
    EXPECT_NE(written().find("richtext.headerfooter=no"), std::string::npos);
    EXPECT_NE(written().find("Personnel"), std::string::npos);  // for when they come back
    command(kUndo);
    EXPECT_EQ(written().find("richtext.headerfooter=no"), std::string::npos);
}

}  // namespace
