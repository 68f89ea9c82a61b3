#include "views/control_list.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "dialogs/form/lists.h"
#include "engine/property/letter_case.h"
#include "host/commands.h"
#include "painter/commands/context_menu.h"
#include "painter/editing/erase.h"
#include "painter/object/titles.h"
#include "painter/selection/selection.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "scope/raised.h"

namespace {

constexpr int kNameColumn = 0;
constexpr int kTagColumn = 1;

// Pictures are those of the commands that insert the kinds; the kinds' names follow them by number.
struct ListedKind {
    PZV_KIND kind;
    unsigned command;
    bool canBeDragged = false;
};
constexpr ListedKind kKinds[] = {
    {PZV_KIND::GROUPBOX, IDM_GROUP_BOX},
    {PZV_KIND::BUTTON, IDM_BUTTON},
    {PZV_KIND::REPORT, IDM_REPORT, true},
    {PZV_KIND::COLUMN, IDM_COLUMN, true},
    {PZV_KIND::RECTANGLE, IDM_RECTANGLE},
    {PZV_KIND::LINE, IDM_LINE},
    {PZV_KIND::COMPUTE, IDM_COMPUTED_FIELD, true},
    {PZV_KIND::OLE, IDM_OLE_OBJECT},
    {PZV_KIND::ELLIPSE, IDM_OVAL},
    {PZV_KIND::ROUNDRECTANGLE, IDM_ROUND_RECTANGLE},
    {PZV_KIND::GRAPH, IDM_GRAPH},
    {PZV_KIND::TEXT, IDM_TEXT, true},
    {PZV_KIND::BITMAP, IDM_PICTURE},
    {PZV_KIND::TABLEBLOB, IDM_OLE_DATABASE_BLOB},
};

const ListedKind& ListedKindOf(PZV_KIND kind) {
    return *std::ranges::find(kKinds, kind, &ListedKind::kind);
}

std::string KindName(PZV_KIND kind) {
    return LoadString(zvResources(), ListedKindOf(kind).command + 1);
}

// What comes or goes is told by PZVE_LISTCHANGED.
bool ChangesRows(const PZV_EDITED& edited) {
    const auto* before = edited.before ? std::get_if<PZV_SAVEDCONTROL>(&*edited.before) : nullptr;
    const auto* after = edited.after ? std::get_if<PZV_SAVEDCONTROL>(&*edited.after) : nullptr;
    return before && after &&
           (before->record.name != after->record.name || before->place.order != after->place.order ||
            before->record.value("tag") != after->record.value("tag"));
}

}  // namespace

unsigned pzvPictureOf(PZV_KIND kind) {
    return ListedKindOf(kind).command;
}

std::vector<PZV_CONTROLROW> pzvListControls(const PZV_PAINTER& painter) {
    std::vector<std::pair<std::int64_t, PZV_CONTROLROW>> placed;
    for (const auto& [id, control] : painter.controls) {
        if (!control->source || control->name.empty() || pzvIsWholeObject(painter, control->gob)) continue;
        placed.emplace_back(
            kxDrawGetGobPlace(painter.surface, control->gob).order,
            PZV_CONTROLROW{id, control->kind, control->name, std::string(control->value("tag"))});
    }
    std::ranges::sort(placed, {}, &std::pair<std::int64_t, PZV_CONTROLROW>::first);
    std::vector<PZV_CONTROLROW> rows;
    for (auto& [order, row] : placed) rows.push_back(std::move(row));
    return rows;
}

int ZVControlListViewCompareFunction(const PZV_CONTROLROW& first, const PZV_CONTROLROW& second,
                                     const PZV_CLSORTPARAM& sort) {
    const auto compare = [&] {
        if (sort.column == kTagColumn) {
            if (first.tag.empty() != second.tag.empty()) return first.tag.empty() ? 1 : -1;
            return zve::lowerCase(first.tag).compare(zve::lowerCase(second.tag));
        }
        const int kinds = sort.nameOnly ? 0 : KindName(first.kind).compare(KindName(second.kind));
        return kinds ? kinds : zve::lowerCase(first.name).compare(zve::lowerCase(second.name));
    };
    return sort.ascending ? compare() : -compare();
}

std::shared_ptr<IVS_ViewWindow> KXWS_CreateControlListView(std::shared_ptr<KXServiceRegistry> registry,
                                                           std::shared_ptr<IVS_ViewSite> site, HWND parent) {
    auto view = std::make_shared<CKXWS_ControlListView>(std::move(registry), std::move(site));
    return view->create(parent) ? view : nullptr;
}

CKXWS_ControlListView::CKXWS_ControlListView(std::shared_ptr<KXServiceRegistry> services,
                                             std::shared_ptr<IVS_ViewSite> itsSite)
    : CKXWS_View(std::move(services), std::move(itsSite), PZVIEW_CONTROLS) {}

std::string CKXWS_ControlListView::GetTitle() const {
    return painter_ ? pzvViewTitle(*painter_, texts::kControlListView)
                    : LoadString(zvResources(), texts::kControlListView);
}

void CKXWS_ControlListView::onCreate() {
    CKXWS_View::onCreate();
    createList();
    registry().QueryService<IKX_DropService>()->RegisterDropTarget(window(), this);
    followObject();
}

void CKXWS_ControlListView::onDestroy() {
    syncing_ = true;
    if (const auto service = registry().QueryService<IKX_DropService>()) service->RevokeDropTarget(window());
    CKXWS_View::onDestroy();
}

void CKXWS_ControlListView::createList() {
    list_ = CreateWindowEx(0, WC_LISTVIEW, "",
                           WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | LVS_REPORT | LVS_SHOWSELALWAYS, 0, 0, 0,
                           0, window(), nullptr, zvResources(), nullptr);
    forms::AddColumn(list_, kNameColumn, 160, LoadString(zvResources(), texts::kControlNameHeading));
    forms::AddColumn(list_, kTagColumn, 200, LoadString(zvResources(), texts::kTagHeading));
    std::vector<unsigned> pictures;
    for (const ListedKind& kind : kKinds) pictures.push_back(kind.command);
    images_ = forms::MakePictures(pictures);
    SendMessage(list_, LVM_SETIMAGELIST, LVSIL_SMALL, reinterpret_cast<LPARAM>(images_.get()));
}

void CKXWS_ControlListView::followObject() {
    painter_ = reinterpret_cast<PZV_PAINTER*>(pzvAsk(publisher(), PZVE_GETEDITCONTEXT));
    site().SetTitle(GetTitle());
    fillList();
}

void CKXWS_ControlListView::fillList() {
    std::vector<PZV_CONTROLROW> rows;
    if (painter_ && painter_->object) rows = pzvListControls(*painter_);
    if (sort_)
        std::ranges::stable_sort(rows, [this](const PZV_CONTROLROW& first, const PZV_CONTROLROW& second) {
            return ZVControlListViewCompareFunction(first, second, *sort_) < 0;
        });
    if (rows == rows_) return;
    rows_ = std::move(rows);
    const scope::Raised syncing(syncing_);
    SendMessage(list_, WM_SETREDRAW, FALSE, 0);
    SendMessage(list_, LVM_DELETEALLITEMS, 0, 0);
    for (int i = 0; const PZV_CONTROLROW& row : rows_)
        forms::AddRow(list_, i++, {row.name, row.tag}, static_cast<int>(&ListedKindOf(row.kind) - kKinds));
    SendMessage(list_, WM_SETREDRAW, TRUE, 0);
    showSelection();
}

std::vector<int> CKXWS_ControlListView::selectedRows() const {
    std::vector<int> rows;
    SendMessage(list_, LVM_GETSELECTEDROWS, 0, reinterpret_cast<LPARAM>(&rows));
    return rows;
}

// ---- From the surface to the list ----

void CKXWS_ControlListView::showSelection() {
    selected_.clear();
    if (painter_ && painter_->object)
        for (const PZV_CONTROL* control : pzvSelectedControls(*painter_)) selected_.insert(control->id);
    const scope::Raised syncing(syncing_);
    const std::vector<int> before = selectedRows();
    std::vector<int> now;
    for (std::size_t i = 0; i < rows_.size(); ++i)
        if (selected_.contains(rows_[i].control)) now.push_back(static_cast<int>(i));
    if (now != before) {
        SendMessage(list_, LVM_SETSELECTEDROWS, 0, reinterpret_cast<LPARAM>(&now));
        std::vector<int> added;
        std::ranges::set_difference(now, before, std::back_inserter(added));
        if (!added.empty()) SendMessage(list_, LVM_ENSUREVISIBLE, static_cast<WPARAM>(added.back()), 0);
    }
}

// ---- From the list to the surface ----

// Those that were selected before stay in front: the first one leads when they are aligned.
void CKXWS_ControlListView::applyListSelection() {
    std::unordered_set<PZV_CONTROLID> chosen;
    std::vector<HGOB> gobs;
    for (const int row : selectedRows()) chosen.insert(rows_[static_cast<std::size_t>(row)].control);
    for (const PZV_CONTROL* control : pzvSelectedControls(*painter_))
        if (chosen.contains(control->id)) gobs.push_back(control->gob);
    for (const PZV_CONTROLROW& row : rows_) {
        if (!chosen.contains(row.control) || selected_.contains(row.control)) continue;
        if (const PZV_CONTROL* control = pzvFindControl(*painter_, row.control)) gobs.push_back(control->gob);
    }
    selected_ = std::move(chosen);
    scope::raisedDuring(syncing_, [&] { pzvSelectGobs(*painter_, gobs); });
    // Another view may lie in front of what was chosen.
    if (!IsWindowVisible(painter_->designWindow))
        pzvAsk(publisher(), PZVOC_SHOWVIEW, reinterpret_cast<WPARAM>(PZVIEW_DESIGN));
    ::SetFocus(list_);
}

// By name up and down, then by kind and name up and down, and round again; tags go up and down.
void CKXWS_ControlListView::sortBy(int column) {
    if (!sort_ || sort_->column != column) {
        sort_ = {column, true, true};
    } else {
        sort_->ascending = !sort_->ascending;
        if (sort_->ascending) sort_->nameOnly = !sort_->nameOnly;
    }
    fillList();
}

void CKXWS_ControlListView::startDrag(const NMLISTVIEW& dragged) {
    const PZV_CONTROLROW& row = rows_.at(static_cast<std::size_t>(dragged.iItem));
    const PZV_CONTROL* control = pzvFindControl(*painter_, row.control);
    if (!control || !ListedKindOf(row.kind).canBeDragged) return;
    registry().QueryService<IKX_DropService>()->StartDrag(
        list_, {.format = KXDRAG_GOB, .object = reinterpret_cast<std::uintptr_t>(control->gob)});
}

void CKXWS_ControlListView::deleteSelected() {
    if (!pzvCanDeleteControl(*painter_, painter_->current)) return;
    pzvDeleteSelected(*painter_);
    ::SetFocus(list_);  // the surface took it
}

void CKXWS_ControlListView::onNotify(const NMHDR& notice) {
    if (notice.hwndFrom != list_ || syncing_ || !painter_ || !painter_->object) return;
    const auto& change = reinterpret_cast<const NMLISTVIEW&>(notice);
    switch (notice.code) {
        case NM_SETFOCUS:
            activate();
            break;
        case LVN_ITEMCHANGED: {
            // All rows have their new states by now, so the first of several changes brings all over.
            const auto row = static_cast<std::size_t>(change.iItem);
            const bool isSelected = change.uNewState & LVIS_SELECTED;
            if (row < rows_.size() && selected_.contains(rows_[row].control) != isSelected)
                applyListSelection();
            break;
        }
        case LVN_COLUMNCLICK:
            sortBy(change.iSubItem);
            break;
        case LVN_BEGINDRAG:
        case LVN_BEGINRDRAG:
            startDrag(change);
            break;
        case LVN_KEYDOWN:
            if (reinterpret_cast<const NMLVKEYDOWN&>(notice).wVKey == VK_DELETE) deleteSelected();
            break;
        case NM_RCLICK:
            pzvShowContextMenu(*painter_);
            ::SetFocus(list_);
            break;
        default:
            break;
    }
}

LRESULT CKXWS_ControlListView::windowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_SIZE:
            MoveWindow(list_, 0, 0, LOWORD(static_cast<WPARAM>(lParam)), HIWORD(static_cast<WPARAM>(lParam)),
                       true);
            break;
        case WM_SETFOCUS:
            activate();
            ::SetFocus(list_);
            return 0;
        case WM_NOTIFY:
            onNotify(*reinterpret_cast<const NMHDR*>(lParam));
            return 0;
        default:
            break;
    }
    return CKXWS_View::windowProc(message, wParam, lParam);
}

HRESULT CKXWS_ControlListView::Notify(unsigned event, WPARAM wParam, LPARAM lParam) {
    switch (event) {
        case PZVE_OBJECTLOADED:
        case PZVE_OBJECTEVENT:
            followObject();
            break;
        case PZVE_OBJECTGONE:
            painter_ = nullptr;
            fillList();
            break;
        case PZVE_LISTCHANGED:
        case PZVE_STYLECHANGE:
            fillList();
            break;
        case PZVE_EDITED:
            if (std::ranges::any_of(*reinterpret_cast<const PZV_EDIT*>(wParam), ChangesRows)) fillList();
            break;
        case PZVE_SELECTIONCHANGED:
            if (!syncing_) showSelection();
            break;
        default:
            break;
    }
    return CKXWS_View::Notify(event, wParam, lParam);
}
