#include "painter/views/view.h"

#include <utility>

CKXWS_View::CKXWS_View(std::shared_ptr<KXServiceRegistry> registry, std::shared_ptr<IVS_ViewSite> site,
                       std::string viewCode)
    : registry_(std::move(registry)),
      site_(std::move(site)),
      publisher_(registry_->QueryService<IKX_Publisher>()),
      code_(std::move(viewCode)) {}

bool CKXWS_View::create(HWND parent) {
    activate();
    return createWindow("CKXWS_View", WS_CHILD | WS_VISIBLE, parent);
}

unsigned CKXWS_View::GetState() const {
    return IVS_STATE_BASE | (active_ ? IVS_STATE_ACTIVE : 0) | (current_ ? IVS_STATE_CURRENT : 0);
}

void CKXWS_View::SetRect(const RECT& rect) {
    MoveWindow(window(), rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top, true);
}

LRESULT CKXWS_View::windowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_CREATE:
            onCreate();
            return 0;
        case WM_DESTROY:
            onDestroy();
            break;
        case WM_MOUSEACTIVATE:  // also for a press on one of its child windows
            activate();
            break;
        case WM_COMMAND:
            return onCommand({LOWORD(wParam), reinterpret_cast<HWND>(lParam), HIWORD(wParam)});
        default:
            break;
    }
    return KXWnd::windowProc(message, wParam, lParam);
}

void CKXWS_View::onCreate() {
    publisher_->Subscribe(this);
}

// The others of its kind, or of the painter, take over what this view was.
void CKXWS_View::onDestroy() {
    publisher_->Unsubscribe(this);
    site_->ViewGone();
    if (current_) {
        pzvAsk(*publisher_, PZVOC_VIEWCLOSED, reinterpret_cast<WPARAM>(code_.c_str()), this);
        setCurrent(false);
    }
    if (active_) {
        pzvAsk(*publisher_, PZVOC_VIEWGONE, 0, this);
        deactivate();
    }
}

LRESULT CKXWS_View::onCommand(const PZV_COMMANDRECORD&) {
    return 0;
}

void CKXWS_View::activate() {
    if (active_) return;
    active_ = current_ = true;
    pzvAsk(*publisher_, PZVOC_VIEWACTIVE, reinterpret_cast<WPARAM>(code_.c_str()), this);
    site_->StateChanged();
}

// The property view has no commands that would tell who went on there.
bool CKXWS_View::isWorkedIn() const {
    return active_ && !pzvAsk(*publisher_, PZVOC_FOLLOWFOCUS, reinterpret_cast<WPARAM>(GetFocus()));
}

void CKXWS_View::deactivate() {
    if (std::exchange(active_, false)) site_->StateChanged();
}

void CKXWS_View::setCurrent(bool current) {
    if (std::exchange(current_, current) != current) site_->StateChanged();
}

bool CKXWS_View::hasCode(WPARAM viewCode) const {
    return code_ == reinterpret_cast<const char*>(viewCode);
}

HRESULT CKXWS_View::Notify(unsigned event, WPARAM wParam, LPARAM lParam) {
    auto* answer = reinterpret_cast<PZV_ANSWER*>(lParam);
    switch (event) {
        case PZVOC_VIEWACTIVE:
            deactivate();
            if (hasCode(wParam)) setCurrent(false);
            break;
        case PZVOC_VIEWCLOSED:
            // One heir is enough.
            if (!hasCode(wParam) || *answer) break;
            *answer = 1;
            setCurrent(true);
            break;
        case PZVOC_VIEWGONE:
            if (*answer || !site_->QueryShown()) break;
            *answer = 1;
            activate();
            site_->BringForward();
            break;
        case PZVOC_FOLLOWFOCUS: {
            const auto focus = reinterpret_cast<HWND>(wParam);
            if (focus == window() || IsChild(window(), focus)) activate();
            break;
        }
        case PZVOC_QUERYVIEW:
            if (hasCode(wParam)) *answer = 1;
            break;
        case PZVOC_SHOWVIEW:
            if (!hasCode(wParam)) break;
            site_->Present();
            SetFocus();
            break;
        case PZVOC_VIEWUNUSED:
            if (hasCode(wParam)) site_->Withdraw();
            break;
        default:
            break;
    }
    return S_OK;
}
