// A window class of the test's own: it paints, scrolls, and takes the mouse and keys.
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "win32/testing.h"
#include "win32/win32.h"

namespace {

struct Heard {
    HWND window;
    UINT message;
    WPARAM wParam;
    LPARAM lParam;
};

std::vector<Heard> heard;
// What the procedure does first, when a test sets it; true ends the message there.
std::function<bool(const Heard&)> reaction;

std::vector<Heard> HeardAmong(HWND window, std::initializer_list<UINT> messages) {
    std::vector<Heard> found;
    for (const Heard& one : heard)
        if (one.window == window && std::ranges::find(messages, one.message) != messages.end())
            found.push_back(one);
    return found;
}

std::vector<UINT> Numbers(const std::vector<Heard>& all) {
    std::vector<UINT> numbers;
    for (const Heard& one : all) numbers.push_back(one.message);
    return numbers;
}

void Paint(HWND window) {
    PAINTSTRUCT paint;
    const HDC dc = BeginPaint(window, &paint);
    for (int row = 0; row < 20; ++row) {
        Rectangle(dc, 10, 10 + row * 20, 110, 26 + row * 20);
        RECT cell{12, 12 + row * 20, 108, 24 + row * 20};
        DrawText(dc, "Row " + std::to_string(row), &cell, DT_SINGLELINE | DT_VCENTER);
    }
    EndPaint(window, &paint);
}

LRESULT TestProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    const Heard one{window, message, wParam, lParam};
    heard.push_back(one);
    if (reaction && reaction(one)) return 0;
    if (message == WM_PAINT) {
        Paint(window);
        return 0;
    }
    return DefWindowProc(window, message, wParam, lParam);
}

std::vector<COLORREF> Pixels(HWND window) {
    RECT client;
    GetClientRect(window, &client);
    const HDC dc = GetDC(window);
    std::vector<COLORREF> pixels;
    for (int y = 0; y < client.bottom; ++y)
        for (int x = 0; x < client.right; ++x) pixels.push_back(GetPixel(dc, x, y));
    ReleaseDC(window, dc);
    return pixels;
}

class Window : public testing::Test {
  protected:
    static void SetUpTestSuite() {
        WNDCLASS description;
        description.style = CS_DBLCLKS;
        description.lpfnWndProc = TestProcedure;
        description.windowWords = 2;
        description.hbrBackground = GetSysColorBrush(COLOR_WINDOW);
        description.lpszClassName = "TestWindow";
        RegisterClass(description);
    }
    void SetUp() override {
        window = CreateWindowEx(0, "testwindow", "A test", WS_OVERLAPPEDWINDOW | WS_VISIBLE | WS_VSCROLL, 0,
                                0, 300, 200, nullptr, nullptr, nullptr, nullptr);
        ASSERT_TRUE(window);
        PumpMessages();
        heard.clear();
    }
    void TearDown() override {
        reaction = nullptr;
        DestroyWindow(window);
        heard.clear();
    }
    HWND child(int id, RECT place = {20, 30, 60, 50}) const {
        return CreateWindowEx(0, "TestWindow", "", WS_CHILD | WS_VISIBLE, place.left, place.top,
                              place.right - place.left, place.bottom - place.top, window, ChildId(id),
                              nullptr, nullptr);
    }
    HWND window = nullptr;
};

TEST_F(Window, PaintsOnlyWhatIsInvalid) {
    EXPECT_EQ(Pixels(window)[10 * 284 + 10], RGB(0, 0, 0));
    RECT painted;
    reaction = [&](const Heard& one) {
        if (one.message != WM_PAINT) return false;
        PAINTSTRUCT paint;
        const HDC dc = BeginPaint(one.window, &paint);
        painted = paint.rcPaint;
        const HBRUSH red = CreateSolidBrush(RGB(255, 0, 0));
        FillRect(dc, {0, 0, 300, 200}, red);
        DeleteObject(red);
        EndPaint(one.window, &paint);
        return true;
    };
    const RECT part{5, 6, 25, 16};
    InvalidateRect(window, &part, false);
    EXPECT_TRUE(HeardAmong(window, {WM_PAINT}).empty());
    UpdateWindow(window);
    EXPECT_EQ(painted, part);
    const std::vector<COLORREF> pixels = Pixels(window);
    EXPECT_EQ(std::ranges::count(pixels, RGB(255, 0, 0)), 20 * 10);
    EXPECT_EQ(pixels[6 * 284 + 5], RGB(255, 0, 0));
    EXPECT_EQ(pixels[6 * 284 + 25], RGB(255, 255, 255));
}

TEST_F(Window, PaintsAgainWhatAPaintMakesInvalid) {
    int paints = 0;
    reaction = [&](const Heard& one) {
        if (one.message != WM_PAINT) return false;
        PAINTSTRUCT paint;
        BeginPaint(one.window, &paint);
        EndPaint(one.window, &paint);
        if (++paints < 3) InvalidateRect(one.window, nullptr, false);
        return true;
    };
    InvalidateRect(window, nullptr, false);
    PumpMessages();
    EXPECT_EQ(paints, 3);
}

TEST_F(Window, ScrollingMovesPixelsAndChildrenAndPaintsWhatAppears) {
    const HWND inner = child(1);
    PumpMessages();
    const std::vector<COLORREF> before = Pixels(window);
    RECT painted;
    reaction = [&](const Heard& one) {
        if (one.message != WM_PAINT || one.window != window) return false;
        PAINTSTRUCT paint;
        BeginPaint(window, &paint);
        painted = paint.rcPaint;
        EndPaint(window, &paint);
        return true;
    };
    ScrollWindow(window, 0, -7, nullptr, nullptr);
    UpdateWindow(window);
    EXPECT_EQ(painted, (RECT{0, 193, 284, 200}));
    const std::vector<COLORREF> after = Pixels(window);
    EXPECT_TRUE(std::equal(before.begin() + 7 * 284, before.end(), after.begin()));
    POINT corner;
    MapWindowPoints(inner, window, &corner, 1);
    EXPECT_EQ(corner, (POINT{20, 23}));

    // Within a band all else stays.
    const RECT band{0, 50, 284, 90};
    ScrollWindow(window, 5, 0, &band, &band);
    UpdateWindow(window);
    EXPECT_EQ(painted, (RECT{0, 50, 5, 90}));
    const std::vector<COLORREF> inBand = Pixels(window);
    EXPECT_TRUE(std::equal(after.begin(), after.begin() + 50 * 284, inBand.begin()));
    EXPECT_TRUE(
        std::equal(after.begin() + 60 * 284, after.begin() + 60 * 284 + 279, inBand.begin() + 60 * 284 + 5));
}

TEST_F(Window, InvertedFramesVanishWhenDrawnAgain) {
    const std::vector<COLORREF> before = Pixels(window);
    const HDC dc = GetDC(window);
    const HPEN grey = CreatePen(PS_SOLID, 3, RGB(128, 128, 128));
    const auto frame = [&](int operation) {
        SetROP2(dc, operation);
        SelectObject(dc, grey);
        SelectObject(dc, GetStockObject(StockBrush::Null));
        Rectangle(dc, 5, 5, 150, 90);
        Ellipse(dc, 20, 20, 200, 120);
        MoveToEx(dc, 0, 0, nullptr);
        LineTo(dc, 250, 170);
        DrawFocusRect(dc, {30, 30, 90, 95});
    };
    for (const int operation : {R2_NOT, R2_XORPEN}) {
        frame(operation);
        EXPECT_NE(Pixels(window), before);
        frame(operation);
        EXPECT_EQ(Pixels(window), before);
    }
    DeleteObject(grey);
    ReleaseDC(window, dc);
}

TEST_F(Window, MouseEventsBecomeMessages) {
    reaction = [](const Heard& one) {
        if (one.message == WM_LBUTTONDOWN) {
            EXPECT_LT(GetKeyState(VK_LBUTTON), 0);
            EXPECT_LT(GetKeyState(VK_CONTROL), 0);
            EXPECT_EQ(GetKeyState(VK_SHIFT), 0);
            POINT pointer;
            GetCursorPos(&pointer);
            ScreenToClient(one.window, &pointer);
            EXPECT_EQ(pointer, (POINT{30, 40}));
        }
        return false;
    };
    MouseClick(window, 30, 40, MouseButton::Left, MK_CONTROL);
    reaction = nullptr;
    const auto pressed = HeardAmong(window, {WM_LBUTTONDOWN});
    ASSERT_EQ(pressed.size(), 1u);
    EXPECT_EQ(pressed[0].wParam, MK_LBUTTON | MK_CONTROL);
    EXPECT_EQ(pressed[0].lParam, MAKELPARAM(30, 40));
    EXPECT_EQ(GetKeyState(VK_LBUTTON), 0);

    heard.clear();
    MouseDoubleClick(window, 1, 1);
    EXPECT_EQ(Numbers(HeardAmong(window, {WM_LBUTTONDOWN, WM_LBUTTONUP, WM_LBUTTONDBLCLK})),
              (std::vector<UINT>{WM_LBUTTONDOWN, WM_LBUTTONUP, WM_LBUTTONDBLCLK, WM_LBUTTONUP}));
}

TEST_F(Window, CaptureBringsTheMouseToOneWindow) {
    const HWND inner = child(1);
    SetCapture(inner);
    MouseMove(window, 5, 10);
    ASSERT_EQ(HeardAmong(inner, {WM_MOUSEMOVE}).size(), 1u);
    const Heard moved = HeardAmong(inner, {WM_MOUSEMOVE})[0];
    EXPECT_EQ(GET_X_LPARAM(moved.lParam), 5 - 20);
    EXPECT_EQ(GET_Y_LPARAM(moved.lParam), 10 - 30);
    EXPECT_TRUE(HeardAmong(window, {WM_MOUSEMOVE}).empty());
    DestroyWindow(inner);
    EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(Window, KeysGoToTheFocus) {
    const HWND inner = child(1);
    SetFocus(window);
    heard.clear();
    SetFocus(inner);
    EXPECT_EQ(HeardAmong(window, {WM_KILLFOCUS}).size(), 1u);
    EXPECT_EQ(HeardAmong(inner, {WM_SETFOCUS}).size(), 1u);
    KeyPress(VK_LEFT, MK_SHIFT);
    TypeText("é");
    const auto keys = HeardAmong(inner, {WM_KEYDOWN, WM_CHAR});
    ASSERT_EQ(keys.size(), 2u);
    EXPECT_EQ(keys[0].wParam, static_cast<WPARAM>(VK_LEFT));
    EXPECT_EQ(keys[0].lParam & 0xFFFF, 1);
    EXPECT_EQ(keys[1].wParam, 0xE9u);
    EXPECT_TRUE(HeardAmong(window, {WM_KEYDOWN, WM_CHAR}).empty());
}

TEST_F(Window, ComposedLettersFollowTheFocusOnce) {
    const HWND field = CreateWindowEx(0, "EDIT", "", WS_CHILD | WS_VISIBLE, 10, 10, 90, 20, window,
                                      ChildId(1), nullptr, nullptr);
    SetFocus(window);
    reaction = [&](const Heard& one) {
        if (one.message != WM_CHAR || one.window != window) return false;
        ComposeText("漢字");  // as input methods do when the focus leaves
        SetFocus(field);
        SendMessage(field, WM_CHAR, one.wParam, 1);
        return true;
    };
    ComposeText("漢字");
    EXPECT_EQ(GetWindowText(field), "漢字");
}

TEST_F(Window, DisabledWindowsTakeNoInput) {
    const HWND inner = child(1);
    EnableWindow(window, false);
    MouseClick(inner, 3, 3);
    EXPECT_TRUE(HeardAmong(inner, {WM_LBUTTONDOWN}).empty());
    EnableWindow(window, true);
    MouseClick(inner, 3, 3);
    EXPECT_EQ(HeardAmong(inner, {WM_LBUTTONDOWN}).size(), 1u);
}

TEST_F(Window, SentMessagesRunWithinPostedOnesAlsoInModalLoops) {
    std::string order;
    bool done = false;
    reaction = [&](const Heard& one) {
        switch (one.message) {
            case WM_USER + 1:
                order += "1(";
                SendMessage(window, WM_USER + 9, 0, 0);
                PumpMessagesUntil([&] { return done; });
                order += ")";
                return true;
            case WM_USER + 2:
                order += "2";
                return true;
            case WM_USER + 3:
                order += "3";
                done = true;
                return true;
            case WM_USER + 4:
                order += "4";
                return true;
            case WM_USER + 9:
                order += "s";
                return true;
            default:
                return false;
        }
    };
    for (const UINT number : {1, 2, 3, 4}) PostMessage(window, WM_USER + number, 0, 0);
    EXPECT_EQ(order, "");
    PumpMessages();
    EXPECT_EQ(order.substr(0, 5), "1(s23");
    EXPECT_EQ(std::ranges::count(order, '4'), 1);
}

TEST_F(Window, DiesInAnyHandler) {
    const HWND inner = child(1);
    for (const UINT message : {WM_PAINT, WM_LBUTTONDOWN, WM_SIZE, WM_USER}) {
        const HWND victim = child(2);
        reaction = [&](const Heard& one) {
            if (one.window != victim || one.message != message) return false;
            EXPECT_TRUE(DestroyWindow(victim));
            EXPECT_FALSE(IsWindow(victim));
            PumpMessages();  // as an open menu does; the event still comes back to the victim
            return true;
        };
        PostMessage(victim, WM_USER, 0, 0);
        PostMessage(victim, WM_USER, 0, 0);
        MoveWindow(victim, 1, 1, 30, 30, true);
        if (IsWindow(victim) && message == WM_LBUTTONDOWN) MousePress(victim, 5, 5);
        PumpMessages();
        EXPECT_FALSE(IsWindow(victim)) << message;
    }
    reaction = nullptr;
    EXPECT_EQ(GetWindow(window, GW_CHILD), inner);
    EXPECT_EQ(GetWindow(inner, GW_HWNDNEXT), nullptr);
}

// A field that is left with a wrong value shows a message, and meanwhile other windows go.
TEST_F(Window, DiesWhileItGetsTheFocusBack) {
    const HWND victim = child(1);
    SetFocus(victim);
    const HWND other = CreateWindowEx(0, "testwindow", "", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 90, 90,
                                      nullptr, nullptr, nullptr, nullptr);
    SetFocus(other);
    PumpMessages();
    reaction = [&](const Heard& one) {
        if (one.window != other) return false;
        if (one.message == WM_USER) DestroyWindow(victim);
        if (one.message != WM_KILLFOCUS || !IsWindow(victim)) return false;
        PostMessage(other, WM_USER, 0, 0);
        PumpMessages();
        return true;
    };
    SetForegroundWindow(window);
    PumpMessages();
    EXPECT_FALSE(IsWindow(victim));
    DestroyWindow(other);
}

TEST_F(Window, TellsParentsAndThenChildrenOfTheirEnd) {
    const HWND inner = child(1);
    heard.clear();
    DestroyWindow(window);
    std::vector<std::pair<HWND, UINT>> ends;
    for (const Heard& one : heard)
        if (one.message == WM_DESTROY || one.message == WM_NCDESTROY)
            ends.emplace_back(one.window, one.message);
    EXPECT_EQ(ends,
              (std::vector<std::pair<HWND, UINT>>{
                  {window, WM_DESTROY}, {inner, WM_DESTROY}, {inner, WM_NCDESTROY}, {window, WM_NCDESTROY}}));
    EXPECT_FALSE(IsWindow(inner));
    EXPECT_EQ(SendMessage(inner, WM_USER, 0, 0), 0);
}

TEST_F(Window, RefusesToBeMade) {
    reaction = [](const Heard& one) {
        if (one.message == WM_CREATE) DestroyWindow(one.window);
        return one.message == WM_CREATE;
    };
    EXPECT_EQ(child(5), nullptr);
    EXPECT_EQ(GetDlgItem(window, 5), nullptr);
    EXPECT_EQ(CreateWindowEx(0, "NoSuchClass", "", 0, 0, 0, 1, 1, nullptr, nullptr, nullptr, nullptr),
              nullptr);
}

TEST_F(Window, SubclassesKeepWordsAndProperties) {
    static WNDPROC previous;
    previous = reinterpret_cast<WNDPROC>(GetWindowLong(window, GWL_WNDPROC));
    const WNDPROC doubling = [](HWND one, UINT message, WPARAM wParam, LPARAM lParam) -> LRESULT {
        if (message == WM_USER) return static_cast<LRESULT>(2 * wParam);
        return CallWindowProc(previous, one, message, wParam, lParam);
    };
    SetWindowLong(window, GWL_WNDPROC, reinterpret_cast<std::intptr_t>(doubling));
    EXPECT_EQ(SendMessage(window, WM_USER, 21, 0), 42);
    SetWindowText(window, "New");
    EXPECT_EQ(GetWindowText(window), "New");

    int object = 0;
    SetWindowLong(window, 1, reinterpret_cast<std::intptr_t>(&object));
    SetProp(window, "PROP", &object);
    EXPECT_EQ(GetWindowLong(window, 1), reinterpret_cast<std::intptr_t>(&object));
    EXPECT_EQ(GetWindowLong(window, 2), 0);
    EXPECT_EQ(RemoveProp(window, "PROP"), &object);
    EXPECT_EQ(GetProp(window, "PROP"), nullptr);
}

TEST_F(Window, PaintsOnceAfterRedrawIsOnAgain) {
    const std::vector<COLORREF> before = Pixels(window);
    SendMessage(window, WM_SETREDRAW, FALSE, 0);
    InvalidateRect(window, nullptr, true);
    const HDC dc = GetDC(window);
    InvertRect(dc, {0, 0, 50, 50});
    ReleaseDC(window, dc);
    PumpMessages();
    EXPECT_TRUE(HeardAmong(window, {WM_PAINT}).empty());
    SendMessage(window, WM_SETREDRAW, TRUE, 0);
    RedrawWindow(window, nullptr, nullptr, 0x185);
    EXPECT_EQ(HeardAmong(window, {WM_PAINT}).size(), 1u);
    EXPECT_EQ(Pixels(window), before);
}

TEST_F(Window, TimersTickUntilTheyAreKilled) {
    int ticks = 0;
    reaction = [&](const Heard& one) {
        if (one.message == WM_TIMER && one.wParam == 3 && ++ticks == 2) KillTimer(window, 3);
        return false;
    };
    bool over = false;
    SetTimer(window, 3, 1, nullptr);
    PumpMessagesUntil([&] { return ticks == 2; });
    const DWORD start = GetTickCount();
    SetTimer(window, 4, 20, nullptr);
    PumpMessagesUntil([&] { return over = GetTickCount() - start >= 20; });
    EXPECT_EQ(ticks, 2);
}

TEST_F(Window, ATimerTicksOnInTheLoopThatItsTickRuns) {
    int ticks = 0;
    reaction = [&](const Heard& one) {
        const DWORD start = GetTickCount();
        if (one.message == WM_TIMER && ++ticks == 1)
            PumpMessagesUntil([&] { return ticks == 3 || GetTickCount() - start > 5000; });
        return false;
    };
    SetTimer(window, 3, 1, nullptr);
    PumpMessagesUntil([&] { return ticks > 0; });
    EXPECT_EQ(ticks, 3);
}

TEST_F(Window, ScrollBarsTakeRoomAndComeAndGo) {
    RECT client;
    GetClientRect(window, &client);
    EXPECT_EQ(client.right, 300 - GetSystemMetrics(SM_CXVSCROLL));
    SetScrollRange(window, SB_VERT, 0, 0, true);
    EXPECT_EQ(HeardAmong(window, {WM_SIZE}).size(), 1u);
    GetClientRect(window, &client);
    EXPECT_EQ(client.right, 300);
    SetScrollRange(window, SB_VERT, 0, 100, true);
    EXPECT_EQ(SetScrollPos(window, SB_VERT, 40, true), 0);
    EXPECT_EQ(GetScrollPos(window, SB_VERT), 40);
}

}  // namespace
