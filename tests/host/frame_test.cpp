#include <gtest/gtest.h>

#include <functional>

#include "database/database.h"
#include "host/commands.h"
#include "host/host.h"
#include "runtime/preferences/preferences.h"
#include "win32/testing.h"
#include "win32/testing_menus.h"

namespace {

constexpr unsigned kMenu = 1;
constexpr MenuItemTemplate kItems[] = {
    {0, "&File"}, {1, "&Save\tCtrl+S", IDM_SAVE}, {0, "&Edit"}, {1, "&Undo\tCtrl+Z", IDM_UNDO}};
constexpr MenuTemplate kMenuTemplate{kItems};
constexpr AcceleratorEntry kKeys[] = {{.key = 'S', .control = true, .command = IDM_SAVE}};

struct Resources final : ResourceModule {
    std::string_view text(unsigned id) const override { return id == 7 ? "%s has %d rows, 100%%" : ""; }
    const DialogTemplate* dialog(unsigned) const override { return nullptr; }
    const MenuTemplate* menu(unsigned id) const override { return id == kMenu ? &kMenuTemplate : nullptr; }
    std::span<const AcceleratorEntry> accelerators(unsigned) const override { return kKeys; }
    const PictureResource* bitmap(unsigned) const override { return nullptr; }
    const PictureResource* icon(unsigned) const override { return nullptr; }
    const PictureResource* cursor(unsigned) const override { return nullptr; }
};
const Resources kResources;

// A document as a painter makes one: services of its own, and a window procedure.
struct Painter final : KXDocumentOwner, IKX_Subscriber {
    explicit Painter(KX_APPRECORD* itsApp)
        : app(itsApp), services(std::make_shared<KXServiceRegistry>(app->serviceRegistry)) {
        services->RegisterService(kxdevPublisherCreate());
        services->QueryService<IKX_Publisher>()->Subscribe(this);
    }
    ~Painter() override { ++ended; }

    LRESULT DocumentProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override {
        if (!document) document = window;
        if (message == KXFM_DISCONNECTING) wasConnected = app->transaction != nullptr;
        messages.push_back(message);
        if (message == WM_CLOSE || message == WM_QUERYENDSESSION) return refuses;
        if (message == WM_COMMAND) commands.push_back({LOWORD(wParam), HIWORD(wParam)});
        if (message == WM_NOTIFY) {
            const auto* style = reinterpret_cast<const KXTEXTSTYLE*>(lParam);
            if (style->header.code == KXN_TEXTSTYLE) styleChange = style->changed;
        }
        if (message == KXFM_TOOLBAR && wParam == KXBAR_STYLE) {
            auto* list = reinterpret_cast<WORD*>(lParam);
            list[0] = 600;
            list[1] = IDM_BOLD;
            return 2;
        }
        return 0;
    }
    HRESULT Notify(unsigned event, WPARAM, LPARAM) override {
        events.push_back(event);
        if (onEvent) onEvent();
        return S_OK;
    }
    void publish(unsigned event) { services->QueryService<IKX_Publisher>()->Publish(nullptr, event, 0, 0); }

    KX_APPRECORD* app;
    std::shared_ptr<KXServiceRegistry> services;
    HWND document = nullptr;
    bool refuses = false;
    bool wasConnected = false;
    std::vector<UINT> messages;
    std::vector<std::pair<unsigned, unsigned>> commands;
    std::vector<unsigned> events;
    std::function<void()> onEvent;
    unsigned styleChange = 0;
    static inline int ended = 0;
};

class FrameTest : public testing::Test {
  protected:
    FrameTest() { Painter::ended = 0; }
    ~FrameTest() override {
        kxsysEndFrame();
        PumpMessages();
    }

    std::shared_ptr<Painter> open() {
        auto painter = std::make_shared<Painter>(app_);
        EXPECT_TRUE(kxsysCreateSheet(
            app_, {.module = &kResources, .menu = kMenu, .accelerators = 1, .owner = painter}));
        PumpMessages();
        return painter;
    }
    HWND active() { return reinterpret_cast<HWND>(SendMessage(app_->mdiClient, WM_MDIGETACTIVE, 0, 0)); }

    KX_APPRECORD* app_ = kxsysStartFrame(&kResources, nullptr);
};

TEST(FramePlace, FitsTheScreenThatThereIsNowAndStaysMaximized) {
    for (const std::string place : {"20 40 500 400", "9000 7000 500 400", "-900 -900 9000 7000 maximized"}) {
        kxvmProfileSetString("frame", "place", place);
        const HWND frame = kxsysStartFrame(&kResources, nullptr)->frameWindow;
        RECT window;
        GetWindowRect(frame, &window);
        EXPECT_GE(std::min(window.left, window.top), 0) << place;
        EXPECT_LE(window.right, GetSystemMetrics(SM_CXSCREEN)) << place;
        EXPECT_LE(window.bottom, GetSystemMetrics(SM_CYSCREEN)) << place;
        EXPECT_EQ(IsZoomed(frame), place.ends_with("maximized"));

        PostMessage(frame, WM_CLOSE, 0, 0);
        RunMessageLoop();
        const std::string kept = kxvmProfileReadString("frame", "place", "");
        EXPECT_EQ(kept == place, place.starts_with("20 ")) << kept;
        EXPECT_EQ(kept.ends_with("maximized"), place.ends_with("maximized")) << kept;
        kxsysEndFrame();
    }
    kxvmProfileSetString("frame", "place", "");
}

TEST_F(FrameTest, ADocumentClosesWithinAnEventAndTheOtherGoesOn) {
    const auto stays = open();
    auto goes = open();
    std::weak_ptr<Painter> gone = goes;
    bool heardLater = false;
    struct Later final : IKX_Subscriber {
        explicit Later(bool& itsFlag) : flag(itsFlag) {}
        HRESULT Notify(unsigned, WPARAM, LPARAM) override {
            flag = true;
            return S_OK;
        }
        bool& flag;
    } later(heardLater);
    goes->services->QueryService<IKX_Publisher>()->Subscribe(&later);
    const HWND document = goes->document;
    goes->onEvent = [document] { SendMessage(GetParent(document), WM_CLOSE, 0, 0); };
    goes->publish(1);
    EXPECT_FALSE(IsWindow(document));
    EXPECT_TRUE(heardLater);
    goes.reset();
    PumpMessages();
    EXPECT_TRUE(gone.expired());

    EXPECT_EQ(active(), GetParent(stays->document));
    EXPECT_EQ(GetMenu(app_->frameWindow), kxsysGetFrameMenu(app_, stays->document));
    stays->publish(2);
    EXPECT_EQ(stays->events, std::vector<unsigned>{2});
}

TEST_F(FrameTest, TheFirstMessageMakesAndTheLastOneEndsTheOwner) {
    auto painter = open();
    EXPECT_EQ(painter->messages.front(), WM_CREATE);
    SendMessage(GetParent(painter->document), WM_CLOSE, 0, 0);
    EXPECT_EQ(painter->messages.back(), WM_NCDESTROY);
    painter.reset();
    PumpMessages();
    EXPECT_EQ(Painter::ended, 1);
}

TEST_F(FrameTest, ADocumentMayRefuseToClose) {
    const auto painter = open();
    painter->refuses = true;
    EXPECT_FALSE(SendMessage(app_->frameWindow, WM_QUERYENDSESSION, 0, 0));
    SendMessage(GetParent(painter->document), WM_CLOSE, 0, 0);
    SendMessage(app_->frameWindow, WM_CLOSE, 0, 0);
    EXPECT_TRUE(IsWindow(painter->document));
    painter->refuses = false;
    EXPECT_TRUE(SendMessage(app_->frameWindow, WM_QUERYENDSESSION, 0, 0));
}

TEST_F(FrameTest, AnExitThatOneRefusesClosesNoDocument) {
    const auto agrees = open();
    const auto refuses = open();
    refuses->refuses = true;
    SendMessage(app_->frameWindow, WM_CLOSE, 0, 0);
    EXPECT_TRUE(IsWindow(agrees->document));
}

TEST_F(FrameTest, CommandsReachTheDocumentInFront) {
    const auto first = open();
    const auto second = open();
    EXPECT_TRUE(ChooseMenuCommand(app_->frameWindow, IDM_SAVE));
    PumpMessages();
    EXPECT_EQ(second->commands, (std::vector<std::pair<unsigned, unsigned>>{{IDM_SAVE, 0}}));
    EXPECT_TRUE(first->commands.empty());
    // Menu positions that painters count on.
    const HMENU menu = kxsysGetFrameMenu(app_, second->document);
    EXPECT_TRUE(GetMenuString(GetSubMenu(menu, 0), 0, MF_BYPOSITION).starts_with("&New"));
    EXPECT_EQ(GetMenuString(menu, 1, MF_BYPOSITION), "&Edit");
}

TEST_F(FrameTest, ShortcutsWorkWhateverHasTheFocus) {
    const auto first = open();
    const auto second = open();
    SendMessage(GetParent(second->document), WM_CLOSE, 0, 0);
    PumpMessages();
    KeyPress('S', MK_CONTROL);
    PumpMessages();
    EXPECT_EQ(first->commands.size(), 1u);
    SetFocus(nullptr);
    KeyPress('S', MK_CONTROL);
    PumpMessages();
    EXPECT_EQ(first->commands.size(), 2u);
}

TEST_F(FrameTest, TheTextBoxReportsAtOnceAndFollowsTheDocument) {
    const auto first = open();
    kxsysSetTextBox(app_, first->document, "Salary", true);
    EXPECT_EQ(first->commands, (std::vector<std::pair<unsigned, unsigned>>{{600, EN_CHANGE}}));
    const HWND box = kxsysGetToolbarControl(app_, first->document, 600);
    EXPECT_EQ(GetWindowText(box), "Salary");
    const auto second = open();
    EXPECT_EQ(GetWindowText(box), "");
    EXPECT_EQ(kxsysGetToolbarControl(app_, first->document, 600), nullptr);
    SendMessage(GetParent(second->document), WM_CLOSE, 0, 0);
    PumpMessages();
    EXPECT_EQ(GetWindowText(box), "Salary");
    EXPECT_EQ(first->commands.size(), 1u) << "the document knows its own text";
}

TEST_F(FrameTest, KeysLeadFromTheTextBoxToItsOwnDocument) {
    const auto first = open();
    const auto second = open();
    kxsysSetTextBox(app_, second->document, "Salary", true);
    const std::pair<int, int> keys[] = {{VK_TAB, 0}, {VK_TAB, MK_SHIFT}, {VK_RETURN, 0}, {VK_ESCAPE, 0}};
    for (const auto& [key, withKey] : keys) {
        kxsysFocusTextBox(app_, second->document);
        ASSERT_EQ(GetFocus(), kxsysGetToolbarControl(app_, second->document, 600));
        KeyPress(key, withKey);
        PumpMessages();
        EXPECT_EQ(GetFocus(), second->document) << key;
    }
}

TEST_F(FrameTest, DocumentsHearOfAConnectionThatEnds) {
    const auto first = open();
    const auto second = open();
    kxdtsSetStandardLogin({.database = ":memory:", .create = true});
    ASSERT_TRUE(kxdtsConnect(app_, "Data", nullptr));
    kxdtsDisconnect(app_);
    EXPECT_TRUE(first->wasConnected);
    EXPECT_TRUE(second->wasConnected);
    EXPECT_FALSE(app_->transaction);
}

TEST(HostMessages, PlacesAreFilledInOrder) {
    const std::string arguments[] = {"employee%s", "12"};
    EXPECT_EQ(kxsysFormat(kResources.text(7), arguments), "employee%s has 12 rows, 100%");
    EXPECT_EQ(kxsysFormat("%s%d%", {}), "%");
}

}  // namespace
