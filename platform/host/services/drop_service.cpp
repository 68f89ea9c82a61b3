/*
 * Runs a drag between windows: while StartDrag loops, messages are pumped, and an unseen window
 * that holds the mouse capture records moves, release and cancelling in a Hand. The loop reads
 * those flags and passes the cursor's place to a Drag, which finds the target window there and
 * calls its target. Targets are kept by window and looked up anew before each call, because one
 * call may revoke others.
 */
#include <QApplication>
#include <map>

#include "host/services.h"
#include "win32/core/window_object.h"

namespace {

class DropService final : public IKX_DropService, public std::enable_shared_from_this<DropService> {
  public:
    void RegisterDropTarget(HWND window, IKX_DropTarget* target) override {
        // The pointer is not owned, so a target has to be revoked before it goes. Registering a
        // window again replaces its target; null is ignored.
        if (target) targets_[window] = target;
    }
    void RevokeDropTarget(HWND window) override { targets_.erase(window); }

    unsigned StartDrag(HWND source, const KXDragData& data) override;

  private:
    friend class Drag;
    std::map<HWND, IKX_DropTarget*> targets_;
};

// One drag, from the press that began it to the release. Any call of a target may end windows, targets and
// the painter that the service belongs to.
class Drag {
  public:
    Drag(std::shared_ptr<DropService> service, const KXDragData& data)
        : service_(std::move(service)), data_(data) {
        QApplication::setOverrideCursor(Qt::ForbiddenCursor);
    }
    ~Drag() { QApplication::restoreOverrideCursor(); }

    void moveTo(POINT point) {
        const HWND under = targetAt(point);
        unsigned effect = KXDROP_NONE;
        // leave() looks up the old window, so it must run before over_ changes. If that call
        // revokes the new target, current() is null and the effect stays KXDROP_NONE.
        if (under != over_) {
            leave();
            over_ = under;
            if (IKX_DropTarget* target = current()) effect = target->DragEnter(data_, point);
        } else if (IKX_DropTarget* target = current()) {
            effect = target->DragOver(data_, point);
        }
        accepted_ = effect != KXDROP_NONE;
        QApplication::changeOverrideCursor(accepted_ ? Qt::DragCopyCursor : Qt::ForbiddenCursor);
    }

    unsigned drop(POINT point) {
        // No move may have reported the place of the release, so the target hears of it first and
        // its latest answer decides. A target that gets Drop gets no DragLeave.
        moveTo(point);
        IKX_DropTarget* target = current();
        if (target && accepted_) return target->Drop(data_, point);
        leave();
        return KXDROP_NONE;
    }

    void leave() {
        if (IKX_DropTarget* target = current()) target->DragLeave();
        over_ = nullptr;
    }

  private:
    IKX_DropTarget* current() const {
        const auto found = service_->targets_.find(over_);
        return found == service_->targets_.end() ? nullptr : found->second;
    }

    HWND targetAt(POINT point) const {
        // A window without a target counts for its nearest ancestor that has one; null when none
        // has.
        HWND window = WindowFromPoint(point);
        while (window && !service_->targets_.contains(window)) window = GetParent(window);
        return window;
    }

    // Keeps the targets' map alive when a target's call lets go of the last other owner.
    std::shared_ptr<DropService> service_;
    // A reference: the caller's data must stay until StartDrag returns.
    const KXDragData& data_;
    HWND over_ = nullptr;
    bool accepted_ = false;
};

// The mouse is captured by a window of the drag's own: the source may go while the drag runs.
struct Hand {
    UINT releases;  // the message of the button that began it
    UINT cancels;   // of the other one
    bool moved = false;
    bool released = false;
    bool cancelled = false;
};

LRESULT HandProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // The user data is 0 until MakeHandWindow sets it, so messages sent during creation are passed
    // over.
    if (auto* hand = reinterpret_cast<Hand*>(GetWindowLong(window, GWL_USERDATA))) {
        if (message == WM_MOUSEMOVE) hand->moved = true;
        if (message == hand->releases) hand->released = true;
        if (message == hand->cancels || message == WM_CAPTURECHANGED) hand->cancelled = !hand->released;
    }
    return DefWindowProc(window, message, wParam, lParam);
}

HWND MakeHandWindow(Hand& hand) {
    static const bool registered = [] {
        WNDCLASS description;
        description.lpfnWndProc = HandProcedure;
        description.lpszClassName = "KXDRAGHAND";
        return RegisterClass(description);
    }();
    if (!registered) return nullptr;
    const HWND window =
        CreateWindowEx(0, "KXDRAGHAND", "", WS_POPUP, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
    SetWindowLong(window, GWL_USERDATA, reinterpret_cast<std::intptr_t>(&hand));
    return window;
}

unsigned DropService::StartDrag(HWND source, const KXDragData& data) {
    // GetKeyState is negative while a button is down. With both down the left one leads; with
    // neither there is no release to wait for, and no drag begins.
    const bool isLeft = GetKeyState(VK_LBUTTON) < 0;
    if (!IsWindow(source) || (!isLeft && GetKeyState(VK_RBUTTON) >= 0)) return KXDROP_NONE;
    Hand hand = isLeft ? Hand{WM_LBUTTONUP, WM_RBUTTONDOWN} : Hand{WM_RBUTTONUP, WM_LBUTTONDOWN};
    const HWND window = MakeHandWindow(hand);
    const int keys = win32::AddKeyHook([&hand](const win32::KeyMessage& key) {
        if (key.message == WM_KEYDOWN && key.wParam == VK_ESCAPE) hand.cancelled = true;
        return true;
    });
    SetCapture(window);
    Drag drag(shared_from_this(), data);
    POINT point;
    while (!hand.released && !hand.cancelled) {
        PumpMessagesUntil([&hand] { return hand.moved || hand.released || hand.cancelled; });
        GetCursorPos(&point);
        // The program may end meanwhile.
        if (!hand.moved && !hand.released) hand.cancelled = true;
        // Moves that arrive before the flag is read become one moveTo, at the cursor's present
        // place.
        if (std::exchange(hand.moved, false) && !hand.released && !hand.cancelled) drag.moveTo(point);
    }
    // Must be read before released is forced: the WM_CAPTURECHANGED that ReleaseCapture causes
    // then clears cancelled, and a cancelled drag would look like a drop.
    const bool dropped = hand.released && !hand.cancelled;
    hand.released = true;
    ReleaseCapture();
    // The hook and the window both point to hand on this stack, so they go before the function
    // returns.
    win32::RemoveKeyHook(keys);
    DestroyWindow(window);
    if (dropped) return drag.drop(point);
    drag.leave();
    return KXDROP_NONE;
}

}  // namespace

std::shared_ptr<IKX_DropService> kxdevDropServiceCreate() {
    return std::make_shared<DropService>();
}
