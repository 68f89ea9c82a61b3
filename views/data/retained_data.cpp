#include "views/data/retained_data.h"

#include "control/all_rows.h"
#include "control/kept_reports.h"
#include "dialogs/form/form.h"
#include "engine/object/model.h"
#include "host/database_session.h"
#include "painter/editing/edit.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "views/data/data_grid.h"
#include "views/preview/running.h"
#include "win32/owned.h"

namespace {

using enum retained_data::Id;

constexpr DialogControl kControls[] = {dialog::label("", kPlace).at(0, 0).size(80, 16)};
constexpr forms::Grid kGrid{.control = kRows, .add = kAdd, .remove = kDelete, .insert = kInsert};
constexpr auto kButtons = forms::ButtonsOf(kGrid, kHelp, dialog::button(kClearAll, "&Clear All"),
                                           dialog::button(kRetrieve, "&Retrieve"));
constexpr DialogTemplate kLayout{"Data Retained On Save", kControls, kButtons};

// What a person does there changes nothing but the grid.
class RetainedData final : public forms::Talk {
  public:
    explicit RetainedData(const PZV_PAINTER& painter)
        : Talk({kHelp, 108}, 2), painter_(painter), description_(pzvDescribeDataGrid(painter)) {}

    bool haveChanged() const { return rows_ != shownFirst_; }
    const std::string& rows() const { return rows_; }
    const std::vector<long>& places() const { return places_; }  // of the design's rows among them

    bool handle(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message == WM_DESTROY) run_.window = nullptr;
        return (message == WM_TIMER && pzvtTimer(run_, wParam)) || Talk::handle(message, wParam, lParam);
    }

  protected:
    void open(const forms::Place& place) override {
        const std::string& rows = painter_.object->table.savedRows;
        makeGrid(place.dialog, rows);
        kGrid.open(place);
        shownFirst_ = rowsInGrid();
        places_ = zveKeepRows(run_.control, ZVE_ROWS::SHOWN);
        if (!description_.canRetrieve()) ShowWindow(GetDlgItem(place.dialog, kRetrieve), SW_HIDE);
        showButtons();
        SetFocus(rows.empty() ? GetDlgItem(place.dialog, IDOK) : run_.control);
    }
    void show(const forms::Place&) override {}
    int read(const forms::Place& place) override {
        if (run_.retrieving || !kGrid.accept(place)) return kRows;
        rows_ = rowsInGrid();
        if (rows_ == "!") return kRows;  // the person gave up to wait for so many
        followPlaces();
        return 0;
    }
    bool isChange(int, unsigned) const override { return false; }
    // While rows come, Cancel only ends that.
    bool mayCancel(const forms::Place&) override {
        if (run_.retrieving) pzvtEndRetrieve(run_);
        return !run_.retrieving;
    }

    bool use(const forms::Place& place, int control, unsigned notification) override {
        if (control == kRows && notification == ZVEN_RETRIEVE_START) {
            pzvtRetrievalStarted(run_);
        } else if (control == kRows && notification == ZVEN_RETRIEVE_ROW) {
            pzvtRowRetrieved(run_);
        } else if (!run_.retrieving) {
            if (control == kRetrieve)
                retrieve(place);
            else if (control == kClearAll)
                clear();
            else
                kGrid.use(place, control, notification);
            showButtons();
        }
        return false;
    }

  private:
    void makeGrid(HWND dialog, const std::string& rows) {
        PZV_COMPILED object = pzvMakeDataGrid(description_, win32::WindowDC(dialog), rows);
        run_.app = painter_.app;
        run_.window = dialog;
        run_.document = painter_.documentWindow;
        run_.title = painter_.title;
        run_.showPlace = [](const std::string&, const std::string&) {};
        run_.control = zveCreateWindow(
            "kxzv90", "", WS_CHILD | WS_VISIBLE | WS_TABSTOP | WS_BORDER | WS_VSCROLL | WS_HSCROLL, 0, 0, 0,
            0, dialog, kRows, zvResources(), object.get());
        if (!run_.control) return;
        object.release();
        PlaceInDialog(dialog, kPlace, run_.control);
    }

    long countRows() const { return static_cast<long>(zveSendMessage(run_.control, ZVEM_ROW_COUNT, 0, 0)); }
    std::string rowsInGrid() const {
        return countRows() > 0 ? zveDescribe(run_.control, "zevoform.syntax.data") : std::string();
    }
    void followPlaces() {
        const std::vector<long> moved = zveKeepRows(run_.control, ZVE_ROWS::SHOWN);
        for (long& place : places_)
            place = place && place <= std::ssize(moved) ? moved[static_cast<std::size_t>(place) - 1] : 0;
    }
    void showButtons() const {
        for (const int button : {kDelete, kClearAll})
            EnableWindow(GetDlgItem(dialog(), button), countRows() > 0);
    }

    void clear() {
        zveSendMessage(run_.control, ZVEM_DELETE_ALL, 0, 0);
        SetFocus(run_.control);
    }

    // Those that were there come back unless others have come.
    void retrieve(const forms::Place& place) {
        if (!kGrid.accept(place)) return;
        const std::string before = rowsInGrid();
        followPlaces();
        const bool succeeded = pzvtRetrieve(run_);
        if (!run_.window) return;
        if (run_.app->transaction) kxvmDbRollback(*run_.app->transaction);
        if (succeeded && zveFetchRows(run_.control))
            pzvSortDataGrid(run_.control, painter_);
        else
            pzvShowDataRows(run_.control, description_, before);
        SetFocus(run_.control);
    }

    const PZV_PAINTER& painter_;
    PZV_DATAGRID description_;
    PZVT_RUNWINDOW run_;
    std::string shownFirst_, rows_;
    std::vector<long> places_;
};

}  // namespace

bool pzvRetainedDataDialog(PZV_PAINTER& painter) {
    RetainedData retained(painter);
    if (!forms::RunDialog(kLayout, painter.designWindow, retained)) return false;
    if (retained.haveChanged())
        pzvEditRows(painter, texts::kDataItemChangeStep, retained.rows(), retained.places());
    return retained.haveChanged();
}
