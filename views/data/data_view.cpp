#include "views/data/data_view.h"

#include <utility>

#include "control/all_rows.h"
#include "control/kept_reports.h"
#include "control/typing.h"
#include "engine/object/model.h"
#include "host/commands.h"
#include "painter/editing/edit.h"
#include "resources/menus.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "views/turn_pages.h"
#include "win32/owned.h"

std::shared_ptr<IVS_ViewWindow> KXWS_CreateDataView(std::shared_ptr<KXServiceRegistry> registry,
                                                    std::shared_ptr<IVS_ViewSite> site, HWND parent) {
    auto view = std::make_shared<CKXWS_DataView>(std::move(registry), std::move(site));
    return view->create(parent) ? view : nullptr;
}

CKXWS_DataView::CKXWS_DataView(std::shared_ptr<KXServiceRegistry> services,
                               std::shared_ptr<IVS_ViewSite> itsSite)
    : CKXWS_GridView(std::move(services), std::move(itsSite), PZVIEW_DATA, texts::kDataView) {
    run_.showPlace = [](const std::string&, const std::string&) {};
}

void CKXWS_DataView::onCreate() {
    run_.steps.emplace(PZV_ROWVIEW{registry(), this, window()});
    CKXWS_GridView::onCreate();
}

// ---- From the design to the grid

void CKXWS_DataView::followDesign() {
    const PZV_OBJECTDEF& object = *painter()->object;
    if (run_.retrieving || object.source == shownDesign_) return;
    shownDesign_ = object.source;
    PZV_DATAGRID wanted = pzvDescribeDataGrid(*painter());
    const bool isSameGrid = grid() && wanted == shown_;
    if (isSameGrid && object.table.savedRows == designRows_) return;
    shown_ = std::move(wanted);
    designRows_ = object.table.savedRows;
    isSameGrid ? showRows() : BuildGrid();
}

PZV_COMPILED CKXWS_DataView::makeObject() const {
    return pzvMakeDataGrid(shown_, win32::WindowDC(window()), designRows_);
}

void CKXWS_DataView::BuildGrid() {
    showObject(makeObject());
    if (auto rows = rowsInGrid()) gridRows_ = std::move(*rows);
}

void CKXWS_DataView::showRows() {
    views::Place place;
    zveGetCurrentCell(grid(), &place.row, &place.column);
    pzvShowDataRows(grid(), shown_, designRows_);
    run_.steps->leadOn(place);
    if (auto rows = rowsInGrid()) gridRows_ = std::move(*rows);
}

// ---- From the grid to the design

// Of a million rows messages come through meanwhile.
std::optional<std::string> CKXWS_DataView::rowsInGrid() {
    const auto self = shared_from_this();
    const unsigned reading = ++readings_;
    std::string rows = countRows() ? zveDescribe(grid(), "zevoform.syntax.data") : std::string();
    const bool isLatest = reading == readings_ && window() && painter() && painter()->object;
    return isLatest && rows != "!" ? std::optional(std::move(rows)) : std::nullopt;
}

bool CKXWS_DataView::StoreRows(unsigned stepTextId) {
    std::optional<std::string> rows = rowsInGrid();
    if (!rows) return false;
    const std::vector<long> places = zveKeepRows(grid(), ZVE_ROWS::SHOWN);
    if (rows == gridRows_) return false;
    gridRows_ = designRows_ = std::move(*rows);
    run_.steps->changeDesign([&] { pzvEditRows(*painter(), stepTextId, designRows_, places); });
    return true;
}

void CKXWS_DataView::insertRow(long before) {
    if (!acceptEdit()) return;
    run_.steps->changeRows([&] {
        const LRESULT row = zveSendMessage(grid(), ZVEM_INSERT_ROW, 0, before);
        if (row <= 0) return;
        zveSetCurrentCell(grid(), static_cast<long>(row), 1);
        StoreRows(texts::kDataInsertRowStep);
    });
    ::SetFocus(grid());
}

void CKXWS_DataView::gridNotified(unsigned notification) {
    switch (notification) {
        case ZVEN_ITEM_CHANGED:
            run_.steps->changeRows([&] { StoreRows(texts::kDataItemChangeStep); });
            return;
        case ZVEN_RETRIEVE_START:
            pzvtRetrievalStarted(run_);
            return;
        case ZVEN_RETRIEVE_ROW:
            pzvtRowRetrieved(run_);
            return;
        case ZVEN_TAB_OUT:
        case ZVEN_PAST_END:
            if (canRun(IDM_APPEND_ROW)) insertRow(currentRow() + 1);
            return;
        default:
            CKXWS_GridView::gridNotified(notification);
    }
}

// ---- Retrieving

void CKXWS_DataView::Retrieve() {
    if (!acceptEdit()) return;
    const auto self = shared_from_this();
    run_.app = painter()->app;
    run_.window = window();
    run_.document = painter()->documentWindow;
    run_.control = grid();
    run_.title = painter()->title;
    const bool succeeded = pzvtRetrieve(run_);
    // Messages came through meanwhile.
    if (!window() || !painter() || !painter()->object) return;
    painter()->connected.takeOver(run_.connected);
    if (run_.app->transaction) kxvmDbRollback(*run_.app->transaction);
    if (pzvDescribeDataGrid(*painter()) != shown_)
        followDesign();  // these rows are for columns that are gone
    else if (succeeded && !pzvtCameToNothing(run_) && zveFetchRows(grid())) {
        pzvSortDataGrid(grid(), *painter());
        StoreRows(texts::kDataItemChangeStep);
    } else
        showRows();
}

// ---- Sharing the rows with the preview: both show those of the design, and change them there

void CKXWS_DataView::shareRows() {
    if (!pzvMayRowsGo(publisher()) || !window()) return;
    sharing_ = true;
    pzvAsk(publisher(), PZVE_ROWS35036, 0, this);
}

void CKXWS_DataView::endSharing() {
    if (std::exchange(sharing_, false)) pzvAsk(publisher(), PZVE_ROWS35035, 0, this);
}

LRESULT CKXWS_DataView::windowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_TIMER && pzvtTimer(run_, wParam)) return 0;
    if (message == WM_DESTROY) run_.window = nullptr;
    return CKXWS_GridView::windowProc(message, wParam, lParam);
}

// The retrieval's own call is still under way.
bool CKXWS_DataView::mayClose() const {
    if (run_.retrieving) pzvtErrorBox(run_, texts::kFinishRetrievalFirst);
    return !run_.retrieving;
}

HRESULT CKXWS_DataView::QueryClose() {
    if (!mayClose() || FAILED(CKXWS_GridView::QueryClose())) return E_FAIL;
    endSharing();
    return S_OK;
}

// ---- Commands

bool CKXWS_DataView::canRun(unsigned command) const {
    switch (command) {
        case IDM_ROW:
        case IDM_APPEND_ROW:
            return grid() && !run_.retrieving;
        case IDM_DELETE_ROW:
        case IDM_DELETE_ALL_ROWS:
            return grid() && !run_.retrieving && countRows() > 0;
        case IDM_RETRIEVE:
        case IDM_CANCEL_RETRIEVE:
            return grid() && shown_.canRetrieve();
        case IDM_SHAREDATA:
            return sharing_ || pzvIsViewOpen(publisher(), PZVIEW_PREVIEW);
        default:
            return CKXWS_GridView::canRun(command);
    }
}

void CKXWS_DataView::run(unsigned command) {
    switch (command) {
        case IDM_ROW:
            insertRow(currentRow());
            break;
        case IDM_APPEND_ROW:
            insertRow(0);
            break;
        case IDM_DELETE_ROW:
            if (!pzvSeesCurrentRow(grid())) break;
            zveTakeTypedText(grid());
            run_.steps->changeRows([&] {
                zveSendMessage(grid(), ZVEM_DELETE_ROW, 0, 0);
                StoreRows(texts::kDataDeleteRowStep);
            });
            break;
        case IDM_DELETE_ALL_ROWS:
            zveTakeTypedText(grid());
            run_.steps->changeRows([&] {
                zveSendMessage(grid(), ZVEM_DELETE_ALL, 0, 0);
                StoreRows(texts::kDataDeleteAllRowsStep);
            });
            break;
        case IDM_RETRIEVE:
        case IDM_CANCEL_RETRIEVE:
            run_.retrieving ? pzvtEndRetrieve(run_) : Retrieve();
            break;
        case IDM_SHAREDATA:
            sharing_ ? endSharing() : shareRows();
            break;
        default:
            CKXWS_GridView::run(command);
    }
}

unsigned CKXWS_DataView::contextMenu() const {
    return shown_.canRetrieve() ? menus::kData : menus::kEnteredData;
}

bool CKXWS_DataView::isChecked(unsigned command) const {
    return command == IDM_SHAREDATA && sharing_;
}

HRESULT CKXWS_DataView::Notify(unsigned event, WPARAM wParam, LPARAM lParam) {
    switch (event) {
        case PZVE_QUERYCLOSE: {
            auto* answer = reinterpret_cast<PZV_ANSWER*>(lParam);
            if (!*answer && !mayClose()) *answer = 1;
            break;
        }
        case PZVE_EDITED:
            if (isWorkedIn()) run_.steps->designChanged();
            break;
        case PZVE_GETSTEPS:
            if (isActive())
                *reinterpret_cast<PZV_ANSWER*>(lParam) =
                    reinterpret_cast<PZV_ANSWER>(static_cast<IKX_History*>(&*run_.steps));
            break;
        case PZVE_ROWS35032:
            // Nothing here goes to the database or comes from files, and people don't mean the preview's
            // rows.
            if (isActive() && (wParam == IDM_UPDATE || wParam == IDM_IMPORT))
                *reinterpret_cast<PZV_ANSWER*>(lParam) = 1;
            break;
        case PZVE_ROWS35035:
            sharing_ = false;
            break;
        case PZVE_STYLECHANGE:
            endSharing();  // the rows were another object's
            break;
        default:
            break;
    }
    return CKXWS_GridView::Notify(event, wParam, lParam);
}
