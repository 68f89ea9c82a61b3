// The small controls that stand in dialogs and toolbars beside the surface.
#include <cstdlib>

#include "owner.h"
#include "runtime/runtime.h"
#include "tests/temporary_folder.h"

namespace {

// Drives a palette, a picture button and a text bar as children of a plain parent window. The
// parent's procedure stores each WM_COMMAND in a shared list, and the tests compare that list with
// what the clicks and keys should have sent. Control state is also read back through WM_USER
// messages and, for the text bar, from a pixel.
struct Command {
    WPARAM id;
    LPARAM value;
    bool operator==(const Command&) const = default;
};
// Global because a window procedure has no fixture to reach. SetUp empties it, so a test sees only
// its own commands.
std::vector<Command> commands;

LRESULT NoteCommands(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_COMMAND) {
        commands.push_back({wParam, lParam});
        return 0;
    }
    return DefWindowProc(window, message, wParam, lParam);
}

class ControlTest : public testing::Test {
  protected:
    void SetUp() override {
        // Static, as registering the same class name a second time would fail.
        static const bool registered =
            RegisterClass({.lpfnWndProc = NoteCommands, .lpszClassName = "control_parent"});
        ASSERT_TRUE(registered);
        // Each test has its own folder, so a colour stored by one doesn't reach the next. It has
        // to be set before a control is made.
        setenv("ZEVOFORM_CONFIG", settings.path.c_str(), 1);
        parent = CreateWindowEx(0, "control_parent", "", WS_POPUP | WS_VISIBLE, 0, 0, 300, 100, nullptr,
                                nullptr, nullptr, nullptr);
        commands.clear();
    }
    // Takes the child control along.
    void TearDown() override { DestroyWindow(parent); }
    // The control's id is 9, which comes back in the low word of its commands.
    HWND make(const char* windowClass, int width, int height) {
        const HWND control = CreateWindowEx(0, windowClass, "Choice", WS_CHILD | WS_VISIBLE, 0, 0, width,
                                            height, parent, ChildId(9), nullptr, nullptr);
        PumpMessages();
        return control;
    }

    const TemporaryFolder settings;
    HWND parent = nullptr;
};

// Added to the colour when the right button picks it.
constexpr LPARAM kBackground = 0x80000000;

TEST_F(ControlTest, PaletteReportsWhatIsPicked) {
    // Stored before the palette is made. The cell at x 215 then reports 255.
    kxvmProfileSetString("colors", "color1", "255");
    const HWND palette = make(COLOR_PALETTE_CLASS, 260, 20);
    MouseClick(palette, 20, 5);
    EXPECT_TRUE(commands.empty()) << "the swatches end there";
    MouseClick(palette, 25, 5);
    MouseClick(palette, 35, 5);
    MouseClick(palette, 35, 5, MouseButton::Right);
    MouseClick(palette, 215, 5, MouseButton::Right);
    // Left at 25 gives 0, left at 35 gives 0xFFFFFF. The right button at 35 and 215 gives the
    // cell's colour with kBackground added.
    EXPECT_EQ(commands, (std::vector<Command>{
                            {9, 0}, {9, 0xFFFFFF}, {9, 0xFFFFFF | kBackground}, {9, 255 | kBackground}}));
    SendMessage(palette, WM_USER + 5, 0, 0);
    MouseClick(palette, 255, 5);
    EXPECT_EQ(commands.size(), 4U) << "the transparent cell is no longer offered";
    // The colour bits are 0 going in. The system's window colour comes back in them, and the flag
    // is kept.
    SendMessage(palette, WM_USER + 2, 0, 0x40000000);
    EXPECT_EQ(SendMessage(palette, WM_USER + 1, 0, 0),
              static_cast<LRESULT>(GetSysColor(COLOR_WINDOW) | 0x40000000));
}

TEST_F(ControlTest, PaletteTooNarrowForItsCellsIgnoresClicks) {
    MouseClick(make(COLOR_PALETTE_CLASS, 20, 20), 15, 5);
    EXPECT_TRUE(commands.empty());
}

TEST_F(ControlTest, PictureButtonIsChosenOnceUntilItsParentReleasesIt) {
    const HWND button = make(PICTURE_BUTTON_CLASS, 80, 60);
    const auto chosen = [&] {
        return std::ranges::count(commands, Command{MAKEWPARAM(9, 1), reinterpret_cast<LPARAM>(button)});
    };
    MouseClick(button, 10, 10);
    // The second click adds no command, because the button stays chosen until WM_USER + 1 with 0
    // releases it. After that a space can choose it again.
    MouseClick(button, 10, 10);
    EXPECT_EQ(chosen(), 1);
    EXPECT_EQ(SendMessage(button, WM_USER + 2, 0, 0), 1);
    SendMessage(button, WM_USER + 1, 0, 0);
    SendMessage(button, WM_CHAR, ' ', 0);
    EXPECT_EQ(chosen(), 2);
    SendMessage(button, WM_KEYDOWN, VK_RIGHT, 0);
    // An arrow key is told with 4 in the high word, where a choice has 1.
    EXPECT_EQ(HIWORD(commands.back().id), 4);
}

TEST_F(ControlTest, TextBarGoesOnAndOff) {
    const HWND bar = make(TEXT_BAR_CLASS, 80, 30);
    const auto middle = [&] {
        // Waiting paint messages must run first, or the pixel would still show the former state.
        PumpMessages();
        const HDC dc = GetDC(bar);
        const COLORREF color = GetPixel(dc, 40, 4);
        ReleaseDC(bar, dc);
        return color;
    };
    EXPECT_EQ(middle(), RGB(255, 255, 255));
    MouseClick(bar, 10, 10);
    EXPECT_EQ(middle(), RGB(0, 0, 0));
    EXPECT_EQ(commands, (std::vector<Command>{{MAKEWPARAM(9, 1), reinterpret_cast<LPARAM>(bar)}}));
    EXPECT_EQ(SendMessage(bar, WM_USER + 2, 1, 0), 1);
    // The answer is the state before the message: this one switches the bar off and still returns
    // 1.
    EXPECT_EQ(SendMessage(bar, WM_USER + 2, 0, 0), 1);
    EXPECT_EQ(middle(), RGB(255, 255, 255));
}

}  // namespace
