/*
 * Runs the view window around the tree: window messages, tree notifications and events of the
 * design come in here and become changes of document_ or calls to the tree. Typing goes from
 * editLabel() to the tree and comes back later through TVN_ENDLABELEDIT to acceptLabel(), so
 * typed_ keeps the place of a new node in between. painter_ is null until followObject() gets it
 * and again after the object is gone; without a document root the tree's notifications are
 * ignored, apart from drawing. Renaming by a click waits for a timer, which a double click or a
 * key stops.
 */
#include "views/template/view.h"

#include "engine/property/letter_case.h"
#include "host/commands.h"
#include "painter/commands/text_commands.h"
#include "painter/object/titles.h"
#include "painter/views/design_view.h"
#include "resources/resources.h"
#include "resources/texts.h"

using xmltemplate::Document;
using xmltemplate::Kind;
using xmltemplate::References;

namespace {

constexpr std::uintptr_t kRename = 1;
constexpr int kF2 = VK_F1 + 1;

}  // namespace

std::shared_ptr<IVS_ViewWindow> KXWS_CreateExpTemplateXMLView(std::shared_ptr<KXServiceRegistry> registry,
                                                              std::shared_ptr<IVS_ViewSite> site,
                                                              HWND parent) {
    auto view = std::make_shared<CKXWS_ExpTemplateXMLView>(std::move(registry), std::move(site));
    return view->create(parent) ? view : nullptr;
}

// services is moved from by the time steps_ is made, so steps_ takes the base's registry().
CKXWS_ExpTemplateXMLView::CKXWS_ExpTemplateXMLView(std::shared_ptr<KXServiceRegistry> services,
                                                   std::shared_ptr<IVS_ViewSite> itsSite)
    : CKXWS_View(std::move(services), std::move(itsSite), PZVIEW_XML), steps_(registry()) {}

std::string CKXWS_ExpTemplateXMLView::GetTitle() const {
    const std::string name = LoadString(zvResources(), texts::kTemplateView);
    if (!painter_) return name;
    // A template named Orders gives the view's name with " - orders" behind it; one without a name
    // leaves the title to pzvViewTitle().
    return document_.name.empty() ? pzvViewTitle(*painter_, texts::kTemplateView)
                                  : name + " - " + zve::lowerCase(document_.name);
}

void CKXWS_ExpTemplateXMLView::onCreate() {
    CKXWS_View::onCreate();
    tree_.create(window());
    registry().QueryService<IKX_DropService>()->RegisterDropTarget(window(), this);
    // While the document opens the object may not be whole yet.
    if (registry().QueryService<PZV_OPENING>()->isDone) followObject();
}

void CKXWS_ExpTemplateXMLView::onDestroy() {
    registry().QueryService<IKX_DropService>()->RevokeDropTarget(window());
    CKXWS_View::onDestroy();
    tree_.destroy();
}

void CKXWS_ExpTemplateXMLView::followObject() {
    painter_ = reinterpret_cast<PZV_PAINTER*>(pzvAsk(publisher(), PZVE_GETEDITCONTEXT));
    if (painter_ && painter_->object) openCurrentTemplate();
}

void CKXWS_ExpTemplateXMLView::showTemplate() {
    // References is built anew, so the kinds and quotes in the tree fit the controls that the
    // design has now.
    if (document_.root()) tree_.show(document_, References(*painter_));
}

// ---- Typing names and texts in the tree ----

void CKXWS_ExpTemplateXMLView::editLabel(const Place& place, Kind kind) {
    if (place.edited) return tree_.editLabel(tree_.selectedItem());
    typed_ = place;
    tree_.typeLabel(place, kind);
}

void CKXWS_ExpTemplateXMLView::acceptLabel(const NMTVDISPINFO& typed) {
    const HTREEITEM item = typed.item.hItem;
    Node* const edited = tree_.nodeOf(item);
    const std::string text = typed.item.mask & TVIF_TEXT ? typed.item.pszText : std::string();
    // Cancelled typing comes without TVIF_TEXT and counts as empty. An existing node then keeps
    // its text; a new item has no node to fall back on and is removed.
    if (text.empty()) {
        if (edited) return;
        tree_.removeItem(item);
        return tree_.select(typed_.before ? typed_.before : typed_.parent);
    }
    const Place place = edited ? Place{.edited = edited} : typed_;
    const Node* made = nullptr;
    // The item's kind chooses the meaning: plain text goes to setControlReference(), and other
    // kinds are taken as elements.
    if (tree_.kindOf(item) == Kind::Text)
        made = document_.setControlReference(text, place);
    else
        made = document_.setElement(text, place);
    // A refused text opens the line again, and finishLabel() reads the flag to hold back its
    // caller.
    refusedLabel_ = !take(window(), made);
    if (refusedLabel_) tree_.editLabel(item);
}

bool CKXWS_ExpTemplateXMLView::finishLabel() {
    // Reset first, so that an earlier refusal isn't taken for one of this call.
    refusedLabel_ = false;
    tree_.finishLabel();
    return !refusedLabel_;
}

// Elsewhere in the tree only Delete means something: the node, as its key does.
void CKXWS_ExpTemplateXMLView::showTextCommands() {
    const bool isTyping = pzvIsTypedIn(tree_.window());
    const bool canDelete = isTyping || (tree_.selected() && tree_.selected() != document_.root());
    PZV_MENUSTATE state;
    for (const unsigned command : {IDM_CUT, IDM_COPY, IDM_PASTE, IDM_DELETE, IDM_SELECT_ALL}) {
        const bool isEnabled = command == IDM_DELETE ? canDelete : isTyping;
        state.push_back({command, isEnabled ? PZVMS_ENABLED : PZVMS_GRAYED});
    }
    pzvAsk(publisher(), PZVOC_MENUSTATE, reinterpret_cast<WPARAM>(&state), this);
}

// ---- The tree's notifications ----

// A second click may still follow: two are no wish to rename.
void CKXWS_ExpTemplateXMLView::onClick() {
    constexpr UINT kDoubleClickTime = 500;
    POINT point;
    GetCursorPos(&point);
    const HTREEITEM item = tree_.itemAt(point, true);
    KillTimer(window(), kRename);
    // The wait starts on the label of the item already selected. After 500 ms WM_TIMER begins the
    // renaming, unless another click or a key has stopped the timer.
    if (item && item == tree_.selectedItem() && canRename())
        SetTimer(window(), kRename, kDoubleClickTime, nullptr);
}

// Elements open and close.
bool CKXWS_ExpTemplateXMLView::onDoubleClick() {
    POINT point;
    GetCursorPos(&point);
    KillTimer(window(), kRename);
    Node* const node = tree_.nodeOf(tree_.itemAt(point));
    // False leaves the double click to the control, which opens or closes the element; true keeps
    // it from doing so.
    if (!node || node->GetNodeType() == KX_XMLNODETYPE::ELEMENT) return false;
    tree_.select(node);
    editNode({.edited = node});
    return true;
}

// Names with attributes behind them are changed in a dialog.
bool CKXWS_ExpTemplateXMLView::canRename() const {
    const Node* node = tree_.selected();
    const bool isElement = node && node->GetNodeType() == KX_XMLNODETYPE::ELEMENT;
    // An element's label shows its attributes too, so typing over item id=price would hand the
    // whole string to setElement() as a name.
    return (isElement && Document::attributesOf(*node).empty()) ||
           (node && tree_.kindOf(tree_.selectedItem()) == Kind::Text);
}

bool CKXWS_ExpTemplateXMLView::onKey(WORD key) {
    KillTimer(window(), kRename);
    if (key == kF2 && canRename())
        tree_.editLabel(tree_.selectedItem());
    else if (key == VK_DELETE && tree_.selected())
        deleteNode({.edited = tree_.selected()});
    else
        return false;
    return true;
}

LRESULT CKXWS_ExpTemplateXMLView::onTreeNotify(NMHDR& notice) {
    if (notice.code == NM_CUSTOMDRAW) return tree_.draw(reinterpret_cast<NMTVCUSTOMDRAW&>(notice));
    if (!document_.root()) return 0;
    switch (notice.code) {
        case NM_SETFOCUS:
            activate();
            return 0;
        case NM_CLICK:
            onClick();
            return 0;
        case NM_DBLCLK:
            return onDoubleClick();
        case NM_RCLICK:
            contextMenu();
            return 1;
        case TVN_KEYDOWN:
            return onKey(reinterpret_cast<const NMTVKEYDOWN&>(notice).wVKey);
        case TVN_ENDLABELEDIT:
            acceptLabel(reinterpret_cast<const NMTVDISPINFO&>(notice));
            // Answering zero makes the control discard the typed text; the item gets its label
            // from the document by way of assign().
            return 0;
        default:
            return 0;
    }
}

// ---- Messages and events ----

LRESULT CKXWS_ExpTemplateXMLView::onCommand(const PZV_COMMANDRECORD& command) {
    if (!command.control) runCommand(command.command);
    return 0;
}

LRESULT CKXWS_ExpTemplateXMLView::windowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_SIZE:
            MoveWindow(tree_.window(), 0, 0, LOWORD(static_cast<WPARAM>(lParam)),
                       HIWORD(static_cast<WPARAM>(lParam)), true);
            break;
        case WM_SETFOCUS:
            activate();
            ::SetFocus(tree_.window());
            return 0;
        case WM_TIMER:
            // Timers repeat until killed, and this one is to fire once.
            KillTimer(window(), kRename);
            // Focus and selection may have changed during the wait.
            if (GetFocus() == tree_.window() && canRename()) tree_.editLabel(tree_.selectedItem());
            return 0;
        case WM_NOTIFY:
            return onTreeNotify(*reinterpret_cast<NMHDR*>(lParam));
        default:
            break;
    }
    return CKXWS_View::windowProc(message, wParam, lParam);
}

HRESULT CKXWS_ExpTemplateXMLView::Notify(unsigned event, WPARAM wParam, LPARAM lParam) {
    auto* answer = reinterpret_cast<PZV_ANSWER*>(lParam);
    switch (event) {
        case PZVE_COMMAND:
            runCommand(reinterpret_cast<const PZV_COMMANDRECORD*>(wParam)->command);
            break;
        case PZVE_OBJECTLOADED:
            if (!painter_) followObject();
            break;
        case PZVE_STYLECHANGE:
            if (painter_) openCurrentTemplate();
            break;
        case PZVE_OBJECTGONE:
            painter_ = nullptr;
            // The items go before the document whose nodes they point to.
            tree_.clear();
            document_ = {};
            break;
        case PZVE_OBJECTEVENT:
            site().SetTitle(GetTitle());
            break;
        case PZVE_EDITED:
            if (isWorkedIn()) steps_.designChanged();
            if (document_.root()) follow(*reinterpret_cast<const PZV_EDIT*>(wParam));
            break;
        case PZVE_LISTCHANGED:
            showTemplate();
            break;
        case PZVOC_INITMENU:
            if (isActive()) showTextCommands();
            break;
        case PZVOC_FINISHEDITS:
            // A refused label is reported through the answer, so the sender learns that typing
            // isn't finished.
            if (!finishLabel() && answer) *answer = 1;
            break;
        case PZVE_GETSTEPS:
            // The cast to IKX_History* comes first because the receiver gets a bare number and
            // can't adjust the address to the base class itself.
            if (!isActive()) break;
            *answer = reinterpret_cast<PZV_ANSWER>(static_cast<IKX_History*>(&steps_));
            if (tree_.isLabelTyped())
                *reinterpret_cast<std::string*>(wParam) =
                    LoadString(zvResources(), texts::kPropertyChangeStep);
            break;
        case PZVE_SAVING:
            // Stores without asking; a template without a name still brings up the save dialog.
            if (isModified()) storeTemplate();
            break;
        case PZVE_QUERYSAVE:
            // An answer that is already set stands, and the person isn't asked. Cancelling sets it
            // to 1.
            if (!*answer && !promptSaveTemplate()) *answer = 1;
            break;
        default:
            break;
    }
    return CKXWS_View::Notify(event, wParam, lParam);
}
