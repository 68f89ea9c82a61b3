// Document windows in their client.
#include <gtest/gtest.h>

#include "win32/testing.h"
#include "win32/testing_dialogs.h"
#include "win32/win32.h"

namespace {

bool mayClose = true;
std::vector<std::pair<HWND, HWND>> activations;

LRESULT DocumentProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_CLOSE && !mayClose) return 0;
    if (message == WM_MDIACTIVATE)
        activations.emplace_back(reinterpret_cast<HWND>(wParam), reinterpret_cast<HWND>(lParam));
    return DefWindowProc(window, message, wParam, lParam);
}

class MdiTest : public testing::Test {
  protected:
    void SetUp() override {
        WNDCLASS description;
        description.lpfnWndProc = DocumentProcedure;
        description.hbrBackground = GetSysColorBrush(COLOR_WINDOW);
        description.lpszClassName = "Document";
        RegisterClass(description);
        frame_ = CreateWindowEx(0, "Document", "Frame", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 800, 600,
                                nullptr, nullptr, nullptr, nullptr);
        client_ = CreateWindowEx(0, "MDICLIENT", "", WS_CHILD | WS_VISIBLE, 0, 0, 800, 600, frame_,
                                 ChildId(1), nullptr, nullptr);
        PumpMessages();
        activations.clear();
        mayClose = true;
    }
    void TearDown() override {
        DestroyWindow(frame_);
        PumpMessages();
    }

    HWND open(const char* title, DWORD style = 0) const {
        const HWND document =
            CreateWindowEx(WS_EX_MDICHILD, "Document", title, WS_CHILD | WS_VISIBLE | style, CW_USEDEFAULT,
                           CW_USEDEFAULT, CW_USEDEFAULT, CW_USEDEFAULT, client_, nullptr, nullptr, nullptr);
        PumpMessages();
        return document;
    }
    HWND active() const { return reinterpret_cast<HWND>(SendMessage(client_, WM_MDIGETACTIVE, 0, 0)); }

    HWND frame_ = nullptr;
    HWND client_ = nullptr;
};

// As after a question, when the field in which a person typed goes before the frame is active again.
TEST_F(MdiTest, TheDocumentInFrontStaysWhenItsFieldGoesBehindAnotherWindow) {
    const auto addField = [](HWND document) {
        return CreateWindowEx(0, "EDIT", "", WS_CHILD | WS_VISIBLE | WS_TABSTOP, 0, 0, 80, 20, document,
                              ChildId(1), nullptr, nullptr);
    };
    addField(open("One"));
    const HWND two = open("Two");
    const HWND field = addField(two);
    SetFocus(field);
    const HWND question = CreateWindowEx(0, "Document", "Question", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0,
                                         200, 100, nullptr, nullptr, nullptr, nullptr);
    PumpMessages();
    ASSERT_EQ(GetActiveWindow(), question);
    DestroyWindow(field);
    EXPECT_EQ(GetActiveWindow(), question);
    DestroyWindow(question);
    SetForegroundWindow(frame_);
    PumpMessages();
    ASSERT_EQ(GetActiveWindow(), frame_);
    EXPECT_EQ(active(), two);
    EXPECT_EQ(GetFocus(), two);
}

TEST_F(MdiTest, DocumentsHearWhoIsInFront) {
    const HWND one = open("One");
    const HWND two = open("Two");
    EXPECT_EQ(active(), two);
    EXPECT_EQ(GetFocus(), two);
    activations.clear();
    SendMessage(client_, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(one), 0);
    EXPECT_EQ(active(), one);
    EXPECT_EQ(activations, (std::vector<std::pair<HWND, HWND>>{{two, one}, {two, one}}));
    EXPECT_EQ(GetWindow(client_, GW_CHILD), one);
    EXPECT_EQ(GetFocus(), one);

    MouseClick(two, 5, 5);
    EXPECT_EQ(active(), two);
}

TEST_F(MdiTest, AQuestionBringsItsDocumentForward) {
    const HWND one = open("One");
    const HWND two = open("Two");
    HWND seen = nullptr;
    const MessageBoxAnswers answers([&](const ShownMessageBox&) {
        seen = active();
        return IDOK;
    });
    MessageBox(one, "Save?", "Program", MB_YESNO);
    EXPECT_EQ(seen, one);
    MessageBox(frame_, "Ended", "Program", MB_OK);
    EXPECT_EQ(seen, one);
    MessageBox(two, "Failed", "Program", MB_OK);
    EXPECT_EQ(seen, two);
    EXPECT_EQ(active(), one) << "who was told something goes on where he was";
}

TEST_F(MdiTest, KeysTurnToTheNextDocumentAndCloseIt) {
    const HWND one = open("One");
    const HWND two = open("Two");
    ASSERT_EQ(active(), two);
    KeyPress(VK_F6, MK_CONTROL);
    EXPECT_EQ(active(), one);
    KeyPress(VK_F4, MK_CONTROL);
    PumpMessages();
    EXPECT_FALSE(IsWindow(one));
    EXPECT_EQ(active(), two);
}

TEST_F(MdiTest, ADocumentMayRefuseToClose) {
    const HWND one = open("One");
    const HWND two = open("Two");
    mayClose = false;
    SendMessage(two, WM_CLOSE, 0, 0);
    EXPECT_TRUE(IsWindow(two));
    mayClose = true;
    SendMessage(two, WM_CLOSE, 0, 0);
    PumpMessages();
    EXPECT_FALSE(IsWindow(two));
    EXPECT_EQ(active(), one);
    DestroyWindow(one);
    PumpMessages();
    EXPECT_EQ(active(), nullptr);
}

TEST_F(MdiTest, AMaximizedDocumentStaysInFrontAndNamesTheFrame) {
    SetWindowText(frame_, "Program");
    const HMENU menu = CreateMenu();
    AppendMenu(menu, MF_STRING, 1, "File");
    SetMenu(frame_, menu);
    const HWND one = open("One");
    const HWND two = open("Two");
    EXPECT_EQ(ShownCaption(frame_), "Program");
    activations.clear();
    ShowWindow(two, SW_MAXIMIZE);
    PumpMessages();
    EXPECT_EQ(active(), two);
    EXPECT_TRUE(activations.empty());
    EXPECT_EQ(ShownCaption(frame_), "Two");
    EXPECT_EQ(GetWindowText(frame_), "Program");
    SendMessage(client_, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(one), 0);
    SetWindowText(one, "One *");
    EXPECT_EQ(ShownCaption(frame_), "One *");
    ShowWindow(one, SW_RESTORE);
    EXPECT_EQ(ShownCaption(frame_), "Program");
}

TEST_F(MdiTest, AMinimizedDocumentPassesTheKeysOn) {
    const HWND one = open("One");
    const HWND two = open("Two");
    ShowWindow(two, SW_SHOWMINIMIZED);
    PumpMessages();
    EXPECT_EQ(active(), one);
    EXPECT_EQ(GetFocus(), one);
    ShowWindow(one, SW_SHOWMINIMIZED);
    PumpMessages();
    EXPECT_EQ(GetFocus(), client_);
}

TEST_F(MdiTest, DocumentsAreMaximizedAndTiled) {
    const HWND one = open("One", WS_MAXIMIZE);
    EXPECT_TRUE(IsZoomed(one));
    RECT client, document;
    GetClientRect(client_, &client);
    GetWindowRect(one, &document);
    EXPECT_EQ(document.right - document.left, client.right);
    EXPECT_EQ(document.bottom - document.top, client.bottom);
    const HWND two = open("Two");
    EXPECT_TRUE(IsZoomed(two)) << "a document opened on a maximized one is maximized";
    DestroyWindow(open("Three"));
    PumpMessages();
    EXPECT_EQ(active(), two);
    EXPECT_TRUE(IsZoomed(two)) << "and so is the one below a maximized one that closes";

    SendMessage(client_, WM_MDITILE, 0, 0);
    RECT other, common;
    GetWindowRect(one, &document);
    GetWindowRect(two, &other);
    EXPECT_FALSE(IntersectRect(&common, document, other));
    GetClientRect(one, &document);
    EXPECT_GT(document.right, 100);

    SendMessage(client_, WM_MDICASCADE, 0, 0);
    GetWindowRect(one, &document);
    GetWindowRect(two, &other);
    EXPECT_GT(other.left, document.left);
    EXPECT_GT(other.top, document.top);
    for (const RECT& place : {document, other}) {
        EXPECT_GT(place.right - place.left, client.right / 2);
        EXPECT_GT(place.bottom - place.top, client.bottom / 2);
    }
}

}  // namespace
