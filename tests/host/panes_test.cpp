#include <gtest/gtest.h>

#include <map>

#include "host/services.h"
#include "win32/testing.h"

namespace {

constexpr std::string_view kStandard =
    "KXTR{0 KXTV{0 KXTR{0 ZVLO{0 }52 ZVPR{0 }48 }77 KXPL{0 0}23 }70 "
    "KXTV{0 ZVEX{0 }50 KXTB{0 ZVCS{0 }ZVDA{0 }ZVCL{0 }0 }50 }30 }";
constexpr std::string_view kReport = "KXTR{0 KXTB{0 ZVLO{0 }ZVPR{0 }1 }100 }";

struct View final : IVS_ViewWindow {
    View(std::shared_ptr<IVS_ViewSite> itsSite, HWND parent, std::string itsCode)
        : site(std::move(itsSite)),
          code(std::move(itsCode)),
          window(CreateWindowEx(0, "KXTESTVIEW", "", WS_CHILD | WS_VISIBLE, 0, 0, 0, 0, parent, nullptr,
                                nullptr, nullptr)) {}
    unsigned GetState() const override { return IVS_STATE_BASE; }
    HRESULT QueryClose() override { return code == "ZVLO" ? E_FAIL : S_OK; }
    void DestroyView() override {
        DestroyWindow(window);
        site->ViewGone();
    }
    HWND GetWindowHandle() const override { return window; }
    void SetRect(const RECT&) override {}
    void SetFocus() override { ::SetFocus(window); }
    void BringToTop() override {}
    std::string GetViewCode() const override { return code; }
    std::string GetTitle() const override { return code; }

    std::shared_ptr<IVS_ViewSite> site;
    std::string code;
    HWND window;
};

struct Factory final : IVS_ViewFactory {
    std::shared_ptr<IVS_ViewWindow> CreateView(std::shared_ptr<IVS_ViewSite> site, HWND parent,
                                               std::string_view code) override {
        if (!code.starts_with("ZV") && code != "KXPL") return nullptr;
        auto view = std::make_shared<View>(std::move(site), parent, std::string(code));
        views[view->code] = view;
        return view;
    }
    std::map<std::string, std::shared_ptr<View>> views;
};

class PanesTest : public testing::Test {
  protected:
    PanesTest() {
        WNDCLASS description;
        description.lpfnWndProc = DefWindowProc;
        description.lpszClassName = "KXTESTVIEW";
        RegisterClass(description);
        window_ = CreateWindowEx(0, "KXTESTVIEW", "", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 1000, 800,
                                 nullptr, nullptr, nullptr, nullptr);
        panes_ = kxdevPaneManagerCreate(std::make_shared<KXServiceRegistry>(), window_);
        panes_->SetViewFactory(factory_);
    }
    ~PanesTest() override {
        panes_.reset();
        DestroyWindow(window_);
        PumpMessages();
    }

    RECT place(const std::string& code) {
        RECT rect;
        GetWindowRect(factory_->views.at(code)->window, &rect);
        return rect;
    }
    bool isSeen(const std::string& code) { return IsWindowVisible(factory_->views.at(code)->window); }

    std::shared_ptr<Factory> factory_ = std::make_shared<Factory>();
    HWND window_;
    std::shared_ptr<IVS_PaneManager> panes_;
};

TEST_F(PanesTest, LayoutTextsGiveTheirPanesAndComeBackUnchanged) {
    ASSERT_TRUE(panes_->SetLayout(kStandard));
    EXPECT_EQ(panes_->GetLayout(), kStandard);
    const RECT design = place("ZVLO"), preview = place("ZVPR"), properties = place("KXPL");
    EXPECT_GT(preview.top, design.bottom);
    EXPECT_GT(properties.left, design.right);
    EXPECT_NEAR(design.right - design.left, 770, 10);
    EXPECT_GT(place("ZVEX").top, preview.bottom);
    EXPECT_TRUE(isSeen("ZVCS"));
    EXPECT_FALSE(isSeen("ZVDA"));

    ASSERT_TRUE(panes_->SetLayout(kReport));
    EXPECT_EQ(panes_->GetLayout(), kReport);
    EXPECT_TRUE(isSeen("ZVPR"));
    EXPECT_FALSE(isSeen("ZVLO"));
}

TEST_F(PanesTest, AViewThatRefusesToCloseStaysInAnyLayout) {
    ASSERT_TRUE(panes_->SetLayout(kReport));
    ASSERT_TRUE(panes_->SetLayout("KXTR{0 ZVDA{0 }100 }"));
    EXPECT_TRUE(isSeen("ZVDA"));
    EXPECT_TRUE(isSeen("ZVLO"));
    EXPECT_FALSE(panes_->FindView(factory_->views.at("ZVPR").get()));
}

TEST_F(PanesTest, UnreadableTextsChangeNothing) {
    ASSERT_TRUE(panes_->SetLayout(kReport));
    for (const std::string_view text :
         {"", "ZVLO", "ZVLO{0 ", "KXTR{0 }", "KXTR{0 ZVLO{0 }}", "KXTR{0 ZVLO{0 }50 ZVLO{0 }50 }",
          "KXTB{0 ZVLO{0 }}", "KXTR{x ZVLO{0 }100 }", "ABCD{0 }", "KXTR{0 ZVLO{0 }100 } "})
        EXPECT_FALSE(panes_->SetLayout(text)) << text;
    std::string deep;
    for (int i = 0; i < 5000; ++i) deep += "KXTB{0 ";
    EXPECT_FALSE(panes_->SetLayout(deep));
    EXPECT_EQ(panes_->GetLayout(), kReport);
}

TEST_F(PanesTest, AGapIsDraggedAndTheSharesDoNotDrift) {
    ASSERT_TRUE(panes_->SetLayout("KXTV{0 ZVLO{0 }33 ZVPR{0 }33 ZVDA{0 }34 }"));
    const HWND area = GetParent(factory_->views.at("ZVLO")->window);
    RECT left = place("ZVLO");
    POINT gap{left.right + 3, left.top + 50};
    ScreenToClient(area, &gap);
    MousePress(area, gap.x, gap.y);
    MouseMove(area, gap.x + 101, gap.y);
    MouseRelease(area, gap.x + 101, gap.y);
    EXPECT_NEAR(place("ZVLO").right, left.right + 101, 2);
    const std::string text = panes_->GetLayout();
    EXPECT_EQ(text, "KXTV{0 ZVLO{0 }43 ZVPR{0 }23 ZVDA{0 }34 }");
    ASSERT_TRUE(panes_->SetLayout(text));
    EXPECT_EQ(panes_->GetLayout(), text);
}

TEST_F(PanesTest, ASidePaneKeepsItsWidthAndTheTextItsShares) {
    ASSERT_TRUE(panes_->SetLayout(kStandard));
    PumpMessages();
    const auto widthOf = [this](const char* code) { return place(code).right - place(code).left; };
    const auto resize = [this](int width) {
        LRESULT answer = 0;
        panes_->FilterMessage(WM_SIZE, 0, MAKELPARAM(static_cast<unsigned>(width), 800), &answer);
    };
    const int width = widthOf("KXPL");
    resize(1600);
    EXPECT_EQ(widthOf("KXPL"), width);
    EXPECT_EQ(panes_->GetLayout(), kStandard);
    resize(300);
    EXPECT_GT(widthOf("ZVLO"), 100) << "the main pane must not vanish";
    resize(1000);
    EXPECT_EQ(widthOf("KXPL"), width);
}

TEST_F(PanesTest, ClosedViewsOpenWhereTheyBelong) {
    panes_->SetLayoutKey("Layout\\Test", kStandard);
    ASSERT_TRUE(panes_->SetLayout(kReport));
    panes_->ShowView("KXPL");
    panes_->ShowView("ZVDA");
    panes_->ShowView("ZVCS");
    EXPECT_GT(place("KXPL").left, place("ZVPR").right);
    EXPECT_GT(place("ZVCS").top, place("KXPL").bottom);
    EXPECT_EQ(place("ZVDA").left, place("ZVCS").left);
    EXPECT_FALSE(isSeen("ZVDA"));

    const IVS_ViewWindow* view = factory_->views.at("ZVCS").get();
    EXPECT_TRUE(panes_->FindView(view));
    factory_->views.at("ZVCS")->DestroyView();
    EXPECT_FALSE(panes_->FindView(view));
    EXPECT_TRUE(isSeen("ZVDA"));
}

TEST_F(PanesTest, AWithdrawnViewKeepsItsPlaceInTheUsersLayout) {
    ASSERT_TRUE(panes_->SetLayout(kStandard));
    IVS_ViewSite& site = *factory_->views.at("ZVCS")->site;
    site.Withdraw();
    EXPECT_FALSE(isSeen("ZVCS"));
    EXPECT_FALSE(site.QueryShown());
    EXPECT_TRUE(isSeen("ZVDA"));
    EXPECT_EQ(panes_->GetLayout().size(), kStandard.size());
    site.Present();
    EXPECT_TRUE(isSeen("ZVCS"));
    EXPECT_TRUE(site.QueryShown());
    EXPECT_EQ(panes_->GetLayout(), kStandard);
}

}  // namespace
