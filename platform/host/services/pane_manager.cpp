#include <QTimer>
#include <map>

#include "host/services/pane_area.h"
#include "runtime/runtime.h"

namespace {

using host::LayoutNode;
using host::LayoutTree;
using host::Pane;

constexpr std::string_view kLayoutPreference = "Panes";

class PaneManager final : public IVS_PaneManager,
                          public host::PaneOwner,
                          public std::enable_shared_from_this<PaneManager> {
  public:
    explicit PaneManager(HWND document) : document_(document), area_(host::CreatePaneArea(document)) {
        if (host::PaneArea* area = host::PaneAreaOf(area_)) area->setOwner(this);
    }
    ~PaneManager() override {
        if (host::PaneArea* area = host::PaneAreaOf(area_)) area->setOwner(nullptr);
    }

    void SetViewFactory(std::shared_ptr<IVS_ViewFactory> factory) override { factory_ = std::move(factory); }
    void ShowView(std::string_view viewCode) override;
    bool SetLayout(std::string_view text) override;
    std::string GetLayout() const override { return tree_ ? host::WriteLayout(*tree_) : std::string(); }
    bool FilterMessage(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override;
    bool FindView(const IVS_ViewWindow* view) const override;
    void SetLayoutKey(std::string_view key, std::string_view defaultLayout) override;
    void SetLayoutObserver(std::function<void()> observer) override { observer_ = std::move(observer); }

    LayoutNode* layout() override { return tree_.get(); }
    const Pane* seenPane(const LayoutNode& view) const override;
    void choose(const std::string& code) override;
    void close(const std::string& code) override;
    void gapMoved() override { keepLayout(); }

    // What a view's site passes on.
    void viewGone(const std::string& code);
    void setWithdrawn(const std::string& code, bool withdrawn);
    void setTitle(const std::string& code, std::string_view title);
    void setSubtitle(const std::string& code, std::string_view subtitle);
    bool isInFront(const std::string& code) const;
    void arrange();

  private:
    Pane* findPane(std::string_view code);
    bool openView(const std::string& code);
    std::vector<std::string> closeAllBut(const std::vector<std::string>& codes);
    void openPlace(const std::string& code);
    void bringForward(const std::string& code);
    void focusSomeView();
    void keepLayout() const;

    HWND document_;
    HWND area_;
    std::shared_ptr<IVS_ViewFactory> factory_;
    LayoutTree tree_;
    // The user's places of views that the layout doesn't show.
    LayoutTree home_;
    std::string key_;
    std::function<void()> observer_;
    std::map<std::string, Pane, std::less<>> panes_;
    // While views are made and ended nothing is laid out.
    bool changing_ = false;
};

class ViewSite final : public IVS_ViewSite {
  public:
    ViewSite(std::weak_ptr<PaneManager> manager, std::string code)
        : manager_(std::move(manager)), code_(std::move(code)) {}

    bool QueryShown() override {
        const auto manager = manager_.lock();
        return manager && manager->isInFront(code_);
    }
    void StateChanged() override {
        if (const auto manager = manager_.lock()) manager->arrange();
    }
    void ViewGone() override {
        if (const auto manager = manager_.lock()) manager->viewGone(code_);
    }
    void BringForward() override { Present(); }
    void SetTitle(std::string_view title) override {
        if (const auto manager = manager_.lock()) manager->setTitle(code_, title);
    }
    void SetSubtitle(std::string_view subtitle) override {
        if (const auto manager = manager_.lock()) manager->setSubtitle(code_, subtitle);
    }
    void Withdraw() override {
        if (const auto manager = manager_.lock()) manager->setWithdrawn(code_, true);
    }
    void Present() override {
        if (const auto manager = manager_.lock()) manager->setWithdrawn(code_, false);
    }

  private:
    std::weak_ptr<PaneManager> manager_;
    std::string code_;
};

Pane* PaneManager::findPane(std::string_view code) {
    const auto found = panes_.find(code);
    return found == panes_.end() ? nullptr : &found->second;
}

const Pane* PaneManager::seenPane(const LayoutNode& view) const {
    const auto found = panes_.find(view.code);
    const bool seen = found != panes_.end() && found->second.view && !found->second.withdrawn;
    return seen ? &found->second : nullptr;
}

// A view that the factory can't make keeps its place in the layout.
bool PaneManager::openView(const std::string& code) {
    if (const Pane* pane = findPane(code); pane && pane->view) return true;
    if (!factory_) return false;
    const std::shared_ptr<PaneManager> alive = shared_from_this();
    // The view titles itself while it is made.
    panes_[code] = {};
    auto view = factory_->CreateView(std::make_shared<ViewSite>(weak_from_this(), code), area_, code);
    Pane* pane = findPane(code);
    if (!view || !pane) {
        panes_.erase(code);
        return false;
    }
    if (pane->title.empty()) pane->title = view->GetTitle();
    if (pane->title.empty()) pane->title = code;
    pane->view = std::move(view);
    return true;
}

bool PaneManager::SetLayout(std::string_view text) {
    LayoutTree tree = host::ReadLayout(text);
    if (!tree) return false;
    const std::shared_ptr<PaneManager> alive = shared_from_this();
    LayoutTree before = std::exchange(tree_, std::move(tree));
    changing_ = true;
    std::vector<std::string> codes;
    for (const LayoutNode* view : host::ViewsOf(*tree_)) codes.push_back(view->code);
    bool any = false;
    for (const std::string& code : codes) any = openView(code) || any;
    if (any) {
        const std::vector<std::string> staying = closeAllBut(codes);
        if (home_) host::AddPlacesFrom(tree_, *home_);
        for (const std::string& code : staying) openPlace(code);
    } else {
        tree_ = std::move(before);
    }
    changing_ = false;
    arrange();
    return any;
}

// Those that refuse it stay.
std::vector<std::string> PaneManager::closeAllBut(const std::vector<std::string>& codes) {
    std::vector<std::shared_ptr<IVS_ViewWindow>> leaving;
    std::vector<std::string> staying;
    for (const auto& [code, pane] : panes_)
        if (pane.view && std::ranges::find(codes, code) == codes.end()) leaving.push_back(pane.view);
    for (const auto& view : leaving)
        if (view->QueryClose() == S_OK)
            view->DestroyView();
        else
            staying.push_back(view->GetViewCode());
    return staying;
}

void PaneManager::openPlace(const std::string& code) {
    LayoutNode* place = host::FindViewNode(*tree_, code);
    if (!place) place = host::AddPlace(tree_, code);
    place->closed = false;
}

void PaneManager::ShowView(std::string_view viewCode) {
    const std::string code(viewCode);
    if (!tree_) {
        SetLayout(code + "{0 }");
        return;
    }
    const std::shared_ptr<PaneManager> alive = shared_from_this();
    if (!openView(code)) return;
    openPlace(code);
    setWithdrawn(code, false);
    if (const Pane* pane = findPane(code); pane && pane->view) pane->view->SetFocus();
    keepLayout();
}

void PaneManager::bringForward(const std::string& code) {
    for (LayoutNode* node = tree_ ? host::FindViewNode(*tree_, code) : nullptr; node && node->parent;
         node = node->parent)
        if (node->parent->kind == LayoutNode::Kind::Tabs) node->parent->front = node;
    arrange();
}

void PaneManager::choose(const std::string& code) {
    const std::shared_ptr<PaneManager> alive = shared_from_this();
    bringForward(code);
    if (const Pane* pane = findPane(code); pane && pane->view) {
        const auto view = pane->view;
        view->BringToTop();
        view->SetFocus();
    }
    keepLayout();
}

void PaneManager::close(const std::string& code) {
    const Pane* pane = findPane(code);
    if (!pane || !pane->view) return;
    const std::shared_ptr<PaneManager> alive = shared_from_this();
    const auto view = pane->view;
    if (view->QueryClose() != S_OK) return;
    if (LayoutNode* place = tree_ ? host::FindViewNode(*tree_, code) : nullptr) place->closed = true;
    view->DestroyView();
    viewGone(code);
    focusSomeView();
    keepLayout();
}

void PaneManager::viewGone(const std::string& code) {
    Pane* pane = findPane(code);
    if (!pane) return;
    // The call comes from the view's own last message.
    if (pane->view) QTimer::singleShot(0, [view = std::move(pane->view)] {});
    panes_.erase(code);
    arrange();
}

void PaneManager::setWithdrawn(const std::string& code, bool withdrawn) {
    Pane* pane = findPane(code);
    if (!pane) return;
    pane->withdrawn = withdrawn;
    if (withdrawn && pane->view) ShowWindow(pane->view->GetWindowHandle(), SW_HIDE);
    if (withdrawn)
        arrange();
    else
        bringForward(code);
}

void PaneManager::setTitle(const std::string& code, std::string_view title) {
    Pane* pane = findPane(code);
    if (!pane || pane->title == title) return;
    pane->title = title;
    arrange();
}

void PaneManager::setSubtitle(const std::string& code, std::string_view subtitle) {
    Pane* pane = findPane(code);
    if (!pane || pane->subtitle == subtitle) return;
    pane->subtitle = subtitle;
    arrange();
}

bool PaneManager::isInFront(const std::string& code) const {
    const LayoutNode* node = tree_ ? host::FindViewNode(*tree_, code) : nullptr;
    if (!node || !seenPane(*node)) return false;
    for (; node->parent; node = node->parent)
        if (node->parent->kind == LayoutNode::Kind::Tabs && node->parent->front != node) return false;
    return true;
}

void PaneManager::arrange() {
    host::PaneArea* area = host::PaneAreaOf(area_);
    if (area && !changing_) area->arrange();
}

void PaneManager::focusSomeView() {
    std::shared_ptr<IVS_ViewWindow> chosen;
    for (const auto& [code, pane] : panes_) {
        if (!isInFront(code)) continue;
        if (!chosen || (pane.view->GetState() & IVS_STATE_ACTIVE)) chosen = pane.view;
    }
    if (chosen) chosen->SetFocus();
}

void PaneManager::keepLayout() const {
    if (tree_ && !key_.empty()) kxvmProfileSetString(key_, kLayoutPreference, host::WritePlaces(*tree_));
    if (observer_) observer_();
}

bool PaneManager::FilterMessage(UINT message, WPARAM, LPARAM lParam, LRESULT*) {
    switch (message) {
        case WM_SIZE:
            MoveWindow(area_, 0, 0, LOWORD(static_cast<std::uintptr_t>(lParam)),
                       HIWORD(static_cast<std::uintptr_t>(lParam)), true);
            break;
        case WM_SETFOCUS:
            focusSomeView();
            break;
        case WM_DESTROY:
            changing_ = true;
            break;
        default:
            break;
    }
    return false;
}

bool PaneManager::FindView(const IVS_ViewWindow* view) const {
    return view &&
           std::ranges::any_of(panes_, [view](const auto& pane) { return pane.second.view.get() == view; });
}

void PaneManager::SetLayoutKey(std::string_view key, std::string_view defaultLayout) {
    key_ = key;
    home_ = host::ReadLayout(kxvmProfileReadString(key_, kLayoutPreference, ""));
    LayoutTree standard = host::ReadLayout(defaultLayout);
    if (!home_)
        home_ = std::move(standard);
    else if (standard)
        host::AddPlacesFrom(home_, *standard);
}

}  // namespace

std::shared_ptr<IVS_PaneManager> kxdevPaneManagerCreate(std::shared_ptr<KXServiceRegistry>, HWND document) {
    return std::make_shared<PaneManager>(document);
}
