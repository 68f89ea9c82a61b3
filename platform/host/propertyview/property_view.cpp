// The property view among the other views of a painter.
#include "host/propertyview/property_pane.h"
#include "host/testing_propertyview.h"

namespace {

constexpr const char* kCode = "KXPL";

// What painters tell all their views.
constexpr unsigned kObjectGone = 35016;
constexpr unsigned kObjectNamed = 35037;
constexpr unsigned kGetSteps = 35049;
constexpr unsigned kQueryView = 0x70000036;
constexpr unsigned kShowView = 0x70000040;
constexpr unsigned kViewUnused = 0x70000041;
constexpr unsigned kFinishEdits = 0x70000044;
constexpr unsigned kFollowFocus = 0x70000047;

class PropertyView final : public IVS_ViewWindow, public IKX_Subscriber {
  public:
    PropertyView(std::shared_ptr<KXServiceRegistry> registry, std::shared_ptr<IVS_ViewSite> site, HWND window)
        : registry_(std::move(registry)),
          site_(std::move(site)),
          publisher_(registry_->QueryService<IKX_Publisher>()),
          window_(window) {
        if (publisher_) publisher_->Subscribe(this);
        site_->SetTitle(GetTitle());
    }
    ~PropertyView() override { leave(); }

    unsigned GetState() const override { return IVS_STATE_BASE; }
    HRESULT QueryClose() override {
        finishEditing();
        return S_OK;
    }
    void DestroyView() override {
        finishEditing();
        leave();
        DestroyWindow(window_);
        site_->ViewGone();
    }
    HWND GetWindowHandle() const override { return window_; }
    void SetRect(const RECT& rect) override {
        MoveWindow(window_, rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top, true);
    }
    void SetFocus() override {
        ::SetFocus(window_);
        if (auto* pane = host::PropertyPaneOf(window_)) pane->grid().selectAnew();
    }
    void BringToTop() override { BringWindowToTop(window_); }
    std::string GetViewCode() const override { return kCode; }
    std::string GetTitle() const override { return "Properties"; }

    HRESULT Notify(unsigned event, WPARAM wParam, LPARAM lParam) override;

  private:
    void leave();
    void finishEditing();
    void show(KX_TYPELIST types);
    void notifyView(unsigned event, LPARAM answer);

    std::shared_ptr<KXServiceRegistry> registry_;
    std::shared_ptr<IVS_ViewSite> site_;
    std::shared_ptr<IKX_Publisher> publisher_;
    HWND window_;
    std::weak_ptr<host::Selection> shown_;
    unsigned turns_ = 0;
};

void PropertyView::leave() {
    if (publisher_) publisher_->Unsubscribe(this);
    publisher_ = nullptr;
    if (auto* pane = host::PropertyPaneOf(window_)) pane->grid().forget();
}

void PropertyView::finishEditing() {
    if (auto* pane = host::PropertyPaneOf(window_)) pane->grid().finishEditing();
}

void PropertyView::show(KX_TYPELIST types) {
    // May itself lead to a selection; the one that is told now is the later one.
    finishEditing();
    const unsigned turn = ++turns_;
    auto* pane = host::PropertyPaneOf(window_);
    if (!pane) return;
    const auto selection = std::make_shared<host::Selection>(registry_, std::move(types), this);
    // Setting the rows up may have led to another selection, too.
    pane = host::PropertyPaneOf(window_);
    if (!pane || turn != turns_) return;
    pane->grid().show(selection);
    shown_ = selection;
    site_->SetSubtitle(selection->title());
}

void PropertyView::notifyView(unsigned event, LPARAM answer) {
    if (event == kQueryView && answer)
        *reinterpret_cast<std::intptr_t*>(answer) = 1;
    else if (event == kViewUnused)
        site_->Withdraw();
    else if (event == kShowView) {
        site_->Present();
        SetFocus();
    }
}

HRESULT PropertyView::Notify(unsigned event, WPARAM wParam, LPARAM lParam) {
    switch (event) {
        case KXPL_OBJECT: {
            const auto* type = reinterpret_cast<const std::shared_ptr<IMT_TypeQuery>*>(wParam);
            show(type ? KX_TYPELIST{*type} : KX_TYPELIST{});
            break;
        }
        case KXPL_SELECTION: {
            const auto* types = reinterpret_cast<const KX_TYPELIST*>(wParam);
            show(types ? *types : KX_TYPELIST{});
            break;
        }
        case kObjectGone:
            if (auto* pane = host::PropertyPaneOf(window_)) pane->grid().forget();
            break;
        case kObjectNamed:
            if (const auto shown = shown_.lock()) site_->SetSubtitle(shown->title());
            break;
        case kFinishEdits:
            finishEditing();
            break;
        case kGetSteps:
            if (auto* pane = host::PropertyPaneOf(window_))
                if (const host::PropertyEntry* typed = pane->grid().typedEntry())
                    *reinterpret_cast<std::string*>(wParam) = typed->label();
            break;
        case kFollowFocus:
            if (reinterpret_cast<HWND>(wParam) == window_ && lParam)
                *reinterpret_cast<std::intptr_t*>(lParam) = 1;
            break;
        case kQueryView:
        case kShowView:
        case kViewUnused:
            if (wParam && reinterpret_cast<const char*>(wParam) == std::string_view(kCode))
                notifyView(event, lParam);
            break;
        default:
            break;
    }
    return S_OK;
}

}  // namespace

std::shared_ptr<IVS_ViewWindow> kxdevPropertyViewCreate(std::shared_ptr<KXServiceRegistry> registry,
                                                        std::shared_ptr<IVS_ViewSite> site, HWND parent) {
    const HWND window = host::CreatePropertyPane(parent);
    if (!window) return nullptr;
    return std::make_shared<PropertyView>(std::move(registry), std::move(site), window);
}

RECT PropertyRowRect(HWND view, std::string_view name) {
    host::PropertyPane* pane = host::PropertyPaneOf(view);
    if (!pane) return {};
    const QRect row = pane->grid().rowRect(name);
    return {row.left(), row.top(), row.left() + row.width(), row.top() + row.height()};
}
