// The window around a report: it adds the current cell, the selection and the place to which it was scrolled.
// Any notification and any look at the messages may destroy the window, its parent or the transaction. So
// whoever calls out holds a reference to this record, and looks at `window` or `stopped()` before anything
// else afterwards.
#pragma once

#include <optional>
#include <set>

#include "control/control.h"
#include "control/crosstab/crosstab.h"
#include "control/data/drop_down.h"
#include "control/layout/draw.h"
#include "control/output/print.h"
#include "control/report.h"
#include "control/window/preview.h"
#include "engine/access/describe.h"

namespace control {

class ControlWindow final : public std::enable_shared_from_this<ControlWindow>,
                            public zve::LiveState,
                            public zve::RowsListener {
  public:
    ControlWindow(HWND made, HINSTANCE module, Report::Object object);
    ~ControlWindow() override;

    // Null for any other window.
    static std::shared_ptr<ControlWindow> of(HWND window);

    HWND window;  // null once it is gone
    Report report;
    KX_TRANSACTION* transaction = nullptr;
    std::string lastMessage;

    // ---- Messages: one row for each in messages.cpp
    LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam);
    void gone();  // the window was destroyed

    // ---- Notifications
    struct Answer {
        LRESULT reply = 0;  // of the parent
        int action = 0;     // what zveSetActionCode said meanwhile
    };
    Answer notify(ZVE_NOTIFICATION code);
    void setActionCode(int code);
    // Keeps the text for zveLastMessage and tells the parent.
    void tell(std::string text);

    // ---- Retrieval (retrieve.cpp)
    long retrieve(const PZVT_ARGVALUES* values);  // the number of rows; -1: it failed, lastMessage says why
    void endRetrieve() { stopped_ = true; }
    bool retrieving() const { return retrieving_; }
    long nestedRows() const { return nestedRows_; }
    bool stopped() const { return stopped_ || !window; }

    // ---- To the database and to files (exchange.cpp)
    long update();  // the number of rows written; -1: none, lastMessage says why
    bool takeBlock(std::string_view block);
    bool saveReport(const std::string& path);
    long saveRows(ZVE_SAVED form, std::string path);  // 0: done; an empty path asks for one
    long importRows(std::string path);                // the number of rows
    std::string selectedText() const;                 // for the clipboard

    // ---- Rows
    long currentRow() const;
    int currentColumn() const { return currentColumn_; }
    bool setCurrentCell(long row, int column);  // false: there is no such cell
    bool goToRow(long row);
    long insertRow(long before);
    long deleteRow(long row);
    long deleteAll();
    long sort();
    long filter();
    void selectRow(long row, bool select);
    bool readOnly() const { return report.object->object.view.flag("readonly"); }

    // ---- Showing (painting.cpp, scrolling.cpp, preview.cpp)
    void paint();
    void repaint() const;
    void showRow(long row);  // scrolls as little as it takes
    void scrollBy(int pixels);
    void scrollPages(int pages);
    void scrolled(int bar, WPARAM request);
    void sized();
    void planAnew();     // after the object was changed
    void viewChanged();  // another zoom
    void share(std::shared_ptr<zve::Rows> rows);
    void shareWith(const ControlWindow& other);
    // Columns come and go with the rows of a crosstab: what was changed holds for those to come, too.
    void changeCrosstab(std::string_view assignments);
    long firstVisibleRow() const;
    long lastVisibleRow() const;

    bool isPreview() const;
    long print();  // the preview's pages; below 0: refused, stopped or failed

    // ---- Mouse and keys
    void pressed(POINT point, bool twice);
    void pressedRight(POINT point);
    bool keyDown(int key);
    struct Clicked {
        std::string name;
        long row = 0;
        int column = 0;
    };
    const Clicked& clicked() const { return clicked_; }

    // ---- LiveState
    const zve::RowSource& rows() const override { return report.sheet; }
    std::optional<std::string> describe(std::string_view path) const override;

    // ---- RowsListener: the sheet has taken it up already
    void rowsAdded() override { repaint(); }
    void rowsReordered() override;
    void cellChanged(long, int) override { repaint(); }
    void rowInserted(long row) override;
    void rowRemoved(long row) override;

  private:
    struct Notification {
        int action = 0;
        Notification* outer = nullptr;
    };
    struct Area {
        int top = 0;  // of the rows, below the header
        int bottom = 0;
        int width = 0;
    };

    int zoom() const;
    Area area() const;  // in layout pixels
    void normalize(HDC dc);
    void updateScrollBars();
    int contentsWidth() const;  // in pixels of the window
    int clientHeight() const;
    void bringIntoView(HDC dc, long slot);
    void dragTo(int step);
    void scrolledAcross(int code, int position);
    void fetch(KX_DBCURSOR& cursor);
    void makeCrosstab();
    void fetchNested(bool asks);  // for arguments that nobody gave
    std::string obstacle(const ZVE_OBJECTHEADER& header) const;
    void finishRetrieval();
    void showFromStart();
    long print(const PrintOrder& order);
    std::optional<std::string> written(ZVE_SAVED form);
    void draw(looks::Canvas& canvas);
    void drawSelection(looks::Canvas& canvas, const std::vector<Placed>& placed);
    std::vector<Placed> placeVisible(HDC dc);
    std::optional<Placed> findAt(POINT point);

    std::unique_ptr<Crosstab> crosstab_;  // null: the rows are shown as they come
    Pictures pictures_;
    Notification* notification_ = nullptr;  // the innermost one
    bool retrieving_ = false;
    long nestedRows_ = 0;
    bool stopped_ = false;

    std::optional<zve::RowId> current_;
    int currentColumn_ = 1;
    std::set<zve::RowId> selected_;
    Clicked clicked_;

    // Heights above may become exact without anything moving: so the place is a slot, not a pixel.
    long topSlot_ = 0;
    int offset_ = 0;  // of the slot's upper end above the area
    int scrollX_ = 0;
    mutable Preview preview_{report};  // makes its pages when they are first asked for
    bool writing_ = false;             // to a printer or a file
    HINSTANCE module_;
};

}  // namespace control
