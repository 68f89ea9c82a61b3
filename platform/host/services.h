// The services that a painter and its views share: how they find each other, talk, undo, drag and are laid
// out. One thread; every call may lead back into its caller before it returns.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>

#include "win32/win32.h"

using HRESULT = std::int32_t;
constexpr HRESULT S_OK = 0;
constexpr HRESULT E_NOTIMPL = static_cast<HRESULT>(0x80004001);
constexpr HRESULT S_FALSE = 1;
constexpr HRESULT E_FAIL = static_cast<HRESULT>(0x80004005);
constexpr bool FAILED(HRESULT result) {
    return result < 0;
}

// ---- Finding services ----
// A painter has a registry of its own that falls back to the host's. Services are found by their interface.
class KXServiceRegistry {
  public:
    explicit KXServiceRegistry(std::shared_ptr<KXServiceRegistry> parent = nullptr)
        : parent_(std::move(parent)) {}

    template <class Interface>
    void RegisterService(std::shared_ptr<Interface> service) {
        services_[typeid(Interface)] = std::move(service);
    }
    template <class Interface>
    void RevokeService() {
        services_.erase(typeid(Interface));
    }
    // Null when neither this registry nor its parent has one.
    template <class Interface>
    std::shared_ptr<Interface> QueryService() const {
        const auto found = services_.find(typeid(Interface));
        if (found != services_.end()) return std::static_pointer_cast<Interface>(found->second);
        return parent_ ? parent_->template QueryService<Interface>() : nullptr;
    }
    // Drops everything registered here; the parent stays.
    void Close() { services_.clear(); }

  private:
    std::shared_ptr<KXServiceRegistry> parent_;
    std::unordered_map<std::type_index, std::shared_ptr<void>> services_;
};

// ---- Notifications ----
class IKX_Subscriber {
  public:
    virtual ~IKX_Subscriber() = default;
    // Answers go to the place that a parameter points to, as the event says.
    virtual HRESULT Notify(unsigned event, WPARAM wParam, LPARAM lParam) = 0;
};

class IKX_Publisher {
  public:
    virtual ~IKX_Publisher() = default;
    virtual void Subscribe(IKX_Subscriber* subscriber) = 0;
    virtual void Unsubscribe(IKX_Subscriber* subscriber) = 0;
    // Calls every subscriber but the sender before it returns. Subscribers may come, go and publish
    // meanwhile.
    virtual void Publish(IKX_Subscriber* sender, unsigned event, WPARAM wParam, LPARAM lParam) = 0;
};
std::shared_ptr<IKX_Publisher> kxdevPublisherCreate();

// ---- Undo ----
class IKX_Undo {
  public:
    virtual ~IKX_Undo() = default;
    // E_FAIL when what it changed is gone for good.
    virtual HRESULT Undo() = 0;
    virtual HRESULT Redo() = 0;
    virtual std::string Describe() const = 0;
    // Takes in what was done right after it, so that held keys and typing are one step. False when they are
    // two.
    virtual bool Merge(const IKX_Undo& /*next*/) { return false; }
};

// What Undo and Redo go through.
class IKX_History {
  public:
    virtual ~IKX_History() = default;
    virtual bool CanUndo() const = 0;
    virtual bool CanRedo() const = 0;
    virtual HRESULT Undo() = 0;
    virtual HRESULT Redo() = 0;
    // The step that Undo would move. Steps of all histories are numbered as they are done; 0: none.
    virtual unsigned long StepToUndo() const = 0;
    virtual std::string UndoDescription() const = 0;
    virtual std::string RedoDescription() const = 0;
};

class IKX_UndoStack : public IKX_History {
  public:
    // Ignored while applying. Anything that could be redone is dropped. The newest step may take the record
    // in, unless it is a group, or the object was saved or a step undone or redone since.
    virtual void Push(std::shared_ptr<IKX_Undo> record) = 0;
    virtual void Clear() = 0;
    // Undoing or redoing up to the marked state makes the object saved again. A new stack is saved; one that
    // was cleared while it wasn't stays unsaved until the next mark.
    virtual void MarkSaved() = 0;
    virtual bool IsSaved() const = 0;
    virtual void DropUndone() = 0;  // nothing can be redone then
    // True while a record is undone or redone, or while someone holds recording off. Calls may be nested.
    virtual void SetApplying(bool applying) = 0;
    virtual bool IsApplying() const = 0;
    // Groups may be nested; the outermost one names the step. An empty group leaves nothing. Its records are
    // undone last to first; the first failure ends that and is the answer.
    virtual void BeginGroup(std::string_view name) = 0;
    virtual void EndGroup() = 0;
    virtual unsigned long StepToRedo() const = 0;  // likewise, of Redo
};
std::shared_ptr<IKX_UndoStack> kxdevUndoStackCreate();

// ---- Drag and drop between views ----
// What is dragged: its format tells which fields count.
struct KXDragData {
    unsigned format = 0;
    WORD column = 0;            // a table column, from 1
    std::uintptr_t object = 0;  // the handle of a graphic object, or of a view being moved
};
constexpr unsigned KXDRAG_GOB = 111;
constexpr unsigned KXDRAG_COLUMN = 222;
constexpr unsigned KXDROP_NONE = 0;
constexpr unsigned KXDROP_ACCEPT = 4;

class IKX_DropTarget {
  public:
    virtual ~IKX_DropTarget() = default;
    // Each answers the effect: KXDROP_…. Points are the screen's.
    virtual unsigned DragEnter(const KXDragData& data, POINT point) = 0;
    virtual unsigned DragOver(const KXDragData& data, POINT point) = 0;
    virtual void DragLeave() = 0;
    virtual unsigned Drop(const KXDragData& data, POINT point) = 0;
};

class IKX_DropService {
  public:
    virtual ~IKX_DropService() = default;
    virtual void RegisterDropTarget(HWND window, IKX_DropTarget* target) = 0;
    virtual void RevokeDropTarget(HWND window) = 0;
    // Runs the drag until the button is released or Escape is pressed; answers the drop's effect.
    virtual unsigned StartDrag(HWND source, const KXDragData& data) = 0;
};
std::shared_ptr<IKX_DropService> kxdevDropServiceCreate();

// ---- Views and panes ----
// What a pane tells its view, and hears of it.
class IVS_ViewSite {
  public:
    virtual ~IVS_ViewSite() = default;
    // Whether this view is the one to become active next.
    virtual bool QueryShown() = 0;
    virtual void StateChanged() = 0;
    virtual void ViewGone() = 0;
    virtual void BringForward() = 0;
    virtual void SetTitle(std::string_view title) = 0;
    // Stands behind the title, less prominent.
    virtual void SetSubtitle(std::string_view subtitle) = 0;
    // Takes the view out of sight, and back to its place and to the front. The user's layout keeps the place.
    virtual void Withdraw() = 0;
    virtual void Present() = 0;
};

constexpr unsigned IVS_STATE_BASE = 3;
constexpr unsigned IVS_STATE_ACTIVE = 4;
constexpr unsigned IVS_STATE_CURRENT = 8;

class IVS_ViewWindow {
  public:
    virtual ~IVS_ViewWindow() = default;
    virtual unsigned GetState() const = 0;  // IVS_STATE_…
    // False for a view that stays as long as its document.
    virtual bool IsClosable() const { return true; }
    // S_OK lets the view close.
    virtual HRESULT QueryClose() = 0;
    virtual void DestroyView() = 0;
    virtual HWND GetWindowHandle() const = 0;
    virtual void SetRect(const RECT& rect) = 0;
    virtual void SetFocus() = 0;
    virtual void BringToTop() = 0;
    virtual std::string GetViewCode() const = 0;
    virtual std::string GetTitle() const = 0;
};

class IVS_ViewFactory {
  public:
    virtual ~IVS_ViewFactory() = default;
    // Null when the code is unknown or the view could not be made.
    virtual std::shared_ptr<IVS_ViewWindow> CreateView(std::shared_ptr<IVS_ViewSite> site, HWND parent,
                                                       std::string_view viewCode) = 0;
};

class IVS_PaneManager {
  public:
    virtual ~IVS_PaneManager() = default;
    virtual void SetViewFactory(std::shared_ptr<IVS_ViewFactory> factory) = 0;
    // Opens the view when the layout doesn't hold it, and brings it forward.
    virtual void ShowView(std::string_view viewCode) = 0;
    // Splits "KXTR" (rows, one above the other) and "KXTV" (columns, side by side), tabs "KXTB", views;
    // creates the views before it returns. A text that can't be read, or leaves nothing to show, changes
    // nothing and answers false.
    virtual bool SetLayout(std::string_view layout) = 0;
    virtual std::string GetLayout() const = 0;
    // The document window's messages pass here first. True: handled, `result` is the answer.
    virtual bool FilterMessage(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) = 0;
    // By identity; the view is not touched, so it may be gone.
    virtual bool FindView(const IVS_ViewWindow* view) const = 0;
    // Under this key the user's arrangement is kept from run to run.
    virtual void SetLayoutKey(std::string_view key, std::string_view defaultLayout) = 0;
    // Called each time that the user has arranged the panes anew.
    virtual void SetLayoutObserver(std::function<void()> observer) = 0;
};
std::shared_ptr<IVS_PaneManager> kxdevPaneManagerCreate(std::shared_ptr<KXServiceRegistry> registry,
                                                        HWND document);

// The property view, "KXPL". A painter's view factory makes it like a view of its own.
std::shared_ptr<IVS_ViewWindow> kxdevPropertyViewCreate(std::shared_ptr<KXServiceRegistry> registry,
                                                        std::shared_ptr<IVS_ViewSite> site, HWND parent);
