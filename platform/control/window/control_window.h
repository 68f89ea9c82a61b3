// The window around a report: it adds the current cell, the selection and the place to which it was scrolled.
// Any notification and any look at the messages may destroy the window, its parent or the transaction. So
// whoever calls out holds a reference to this record, and looks at `window` or `stopped()` before anything
// else afterwards.
#pragma once

#include <optional>

#include "control/control.h"
#include "control/criteria/query_mode.h"
#include "control/crosstab/crosstab.h"
#include "control/data/sort_and_filter.h"
#include "control/data/update.h"
#include "control/edit/buttons.h"
#include "control/edit/control_dragging.h"
#include "control/edit/editing.h"
#include "control/edit/grid_dragging.h"
#include "control/layout/draw.h"
#include "control/layout/measuring.h"
#include "control/output/print.h"
#include "control/report.h"
#include "control/window/long_work.h"
#include "control/window/print_preview.h"
#include "control/window/printing.h"
#include "control/window/reports_within.h"
#include "control/window/retrieval.h"
#include "control/window/row_files.h"
#include "control/window/scrolled_rows.h"
#include "control/window/scrolling_aside.h"
#include "control/window/selection.h"
#include "engine/access/describe.h"

namespace control {

class RichTextWindow;

class ControlWindow final : public std::enable_shared_from_this<ControlWindow>,
                            public zve::LiveState,
                            public zve::RowsListener {
  public:
    ControlWindow(HWND made, HINSTANCE module, Report::Object object);
    ~ControlWindow() override;

    // The record of a control's window; null for any other window.
    static std::shared_ptr<ControlWindow> of(HWND window);

    // The first is the field's.
    enum Timer : std::uintptr_t {
        kPagesTimer = 2,
        kClockTimer,
        kReportsTimer,
        kWaitingTimer,
        kAsideTimer,
        kToldTimer
    };

    HWND window;  // null once it is gone
    Report report;
    KX_TRANSACTION* transaction = nullptr;
    std::string lastMessage;
    // What the object said before the person chose anew: it holds again when he cancels the work.
    std::optional<std::string> formerSort, formerFilter;
    // Set: the window drops down under that control's cells. It takes no focus, and tells nobody else.
    HWND listOf = nullptr;
    // By column, where cells take criteria: those are texts about values of such a type.
    std::map<int, zve::Type> askedTypes;
    // Where a name was typed there that several entries of the list have: the values of all of them.
    std::map<Cell, std::vector<zve::Value>> askedNamesakes;
    int textSize = kUnzoomed;  // of the program's own lists: how large they are when nobody zooms
    bool inDialog = false;     // callers there use the cell's field before anybody types
    Editing editing{*this};
    GridDragging gridDragging{*this};
    ControlDragging controlDragging{*this};
    Buttons buttons{*this};
    Query query{*this};
    Aside aside{*this};
    Printing printing;
    RowFiles files{*this};
    ReportsWithin reportsWithin{*this};
    Retrieval retrieval{};
    mutable LongWork work{};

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
    void connect(KX_TRANSACTION* other);  // the lists under the cells, too
    // What that one has needn't come from the database. Answers the reason when one can't be read.
    std::string fetchLists(const Report& known);
    void followLists(const ListSources& before);  // the object was changed, and with it what drops down
    // Keeps the text for zveLastMessage and tells the parent.
    void tell(std::string text);

    // ---- Retrieval (retrieve.cpp)
    // The number of rows; -1: it failed, lastMessage says why. `asksAnew`: also for what was answered before.
    long retrieve(const PZVT_ARGVALUES* values, bool asksAnew);
    // What came stays. A reason says that nobody wanted it: what came doesn't stand for all rows then.
    void endRetrieve(std::string why = {});
    // Rows that are retrieved as needed: all of them, or enough for whoever scrolls on.
    void fetchWaiting(bool all);
    void fetchForSight();  // what shows may depend on all
    // Asked by whoever stands for all rows. False: some are missing, and the person was told why.
    bool fetchRows();
    // With those of reports within. Also false when a value that was written into a text is refused.
    bool fetchAll();
    bool isWhole(const std::string& objection);  // or else it is told
    bool isBusy() const { return retrieval.isRunning() || work.isUnderWay(); }
    bool stopped() const { return retrieval.isStopped() || !window; }
    bool mayBringMore() { return window && !retrieval.isOver(); }
    // For long work: messages come through as long as it goes on.
    MayGoOn whileOpen() const;
    MayGoOn whileRetrieving();  // until somebody stops that
    bool isCrosstab() const { return crosstab_ != nullptr; }
    Crosstab* crosstab() const { return crosstab_.get(); }

    // ---- To the database, and beside the program (updating.cpp, keeping.cpp)
    long update();  // the number of rows written; -1: none, lastMessage says why
    std::string keptBlock();
    bool restoreBlock(std::string_view block);
    void giveRows(zve::Object& object);
    bool giveReports(zve::Object& object);  // that it lacks; false: not all have come
    void addSavedRows(std::string rows);
    std::string rowsAsText(bool onlySelected);  // for other programs
    enum class Which { Shown, All };
    std::string savedRows(Which which);  // as the source writes them

    // ---- Rows
    long currentRow() const;
    int currentColumn() const { return currentColumn_ ? currentColumn_ : FirstColumn(report); }
    // False: there is no such cell. `beside`: the control in the row for which people left the cell.
    bool setCurrentCell(long row, int column, const std::string& beside = {});
    bool goToRow(long row);
    void makeCurrent(Cell cell);  // without asking or telling anybody
    long insertRow(long before);
    void learnBoxes();  // of new rows, before some come
    void learnDrawnKeys();
    bool takesLengths() const;  // of time, where others have times of a day alone
    long deleteRow(long row);
    long deleteAll();
    long restoreRows(long before, long count);
    bool moveRows(long first, long last, ControlWindow& target, long before, bool removes);
    long find(std::string_view condition, long first, long last);
    long sort();
    // 1: rows moved. The columns are those of the groups, where the rows came sorted by them.
    long joinGroups(const std::vector<int>& columns);
    long filter();
    void arrange(const std::vector<long>& numbers);
    bool showAgain(const ShownRows& rows);  // false: they aren't the same ones any more, or it was cancelled
    void selectRows(long first, long last, bool select);
    void selectByMouse(long row);
    bool hasSelectedRows() const { return selected_.count() > 0; }
    // The cells of a crosstab are totals; in query mode nobody sees the rows.
    bool readOnly() const {
        return crosstab_ || query.isOpen() || report.object->object.view.flag("readonly");
    }

    // ---- Showing (painting.cpp, scrolling.cpp, print_preview.cpp)
    void paint();
    HBITMAP picture(SIZE size);  // null: it is too large
    void repaint() const;
    void updateScrollBars();
    void makePages();        // those that don't show, a little at a time
    void showRow(long row);  // scrolls as little as it takes
    void scrollBy(int pixels);
    void reveal(const RECT& cell, const RECT& room);  // both on the window
    bool scrollPages(int pages);                      // false: there are no more
    void turnPages(int pages);                        // as a command
    long rowAfterPages(int pages, long moved);        // that many rows, where there are any
    void takeCellAlong();                             // after a person has scrolled
    void scrolledDown(WPARAM request);
    void scrolledByWheel(int turned, bool isAside, POINT pointer);  // on the screen
    void sized();
    void planAnew();  // after the object was changed
    // Another one stands in its place; the caller knows that it would bring the same rows.
    void changeDesign(Report::Object design, ZVE_KEPT kept);
    void setFont(HFONT font);  // of all texts
    void followTextSize();     // of the desktop, as the texts around it
    void viewChanged();        // another zoom
    void share(std::shared_ptr<zve::Rows> rows);
    // Those that still wait in the database come here. False: its rows have other columns.
    bool shareWith(ControlWindow& other);
    bool redefineCrosstab();                                   // with a dialog
    ZVE_OBJECT* withFixedColumns(const ZVE_OBJECT& crosstab);  // for its rows; null: there are none
    // Columns come and go with the rows of a crosstab: what was changed holds for those to come, too.
    void changeCrosstab(std::string_view assignments);
    // By a person. Places count from 0, widths are the object's units.
    void resizeColumn(std::size_t place, int width);
    void moveColumn(std::size_t from, std::size_t to);
    bool resizeRows(int pixels);  // false: nothing is different
    void markModified() { report.object->object.view.set("syntax.modified", "yes"); }
    // The object without what it has only for its rows.
    const ZVE_OBJECT& design() const { return crosstab_ ? *crosstab_->design : *report.object; }
    long firstVisibleRow() const;
    long lastVisibleRow();

    bool isPreview() const;
    long pageShown() const { return isPreview() ? preview_.page() + 1 : 0; }
    long pagesToShow() const { return isPreview() ? report.pages.count() : 0; }
    int zoom() const;
    // From layout pixels to those of the window, whatever was scrolled.
    int across(int x) const;
    RECT onWindow(const RECT& layout) const;
    RECT room() const;         // of the window, above the bars that lie within
    SIZE displaySize() const;  // the same in layout pixels
    int pagesWidth() const;    // of the preview, in pixels of the window
    // What can be seen of the rows, below the header and above the footer, beside that layout pixel.
    RECT rowsPlace(int x) const;
    std::map<int, int> widthsOfTexts(long rows);  // by the left edge, headers included; in layout pixels
    // Calls `look` with the rows as they stand on the window now.
    void lookAtRows(const std::function<void(looks::Canvas& canvas, std::vector<Placed>& placed)>& look);
    std::string title() const;     // of its pages
    std::string fileName() const;  // that is proposed for them and the rows

    // ---- Mouse and keys
    void pressed(POINT point, bool twice);
    void pressedRight(POINT point);
    POINT layoutAt(POINT point) const;
    // The bands at that height with what lies before and behind them, as they are drawn; in layout pixels.
    std::vector<Placed> placeAround(int y);
    std::optional<Placed> findAt(POINT point);
    long rowAt(POINT point);  // 0: none
    void moved(POINT point);
    struct Clicked {
        std::string name;
        long row = 0;
        int column = 0;
        bool isInRow = false;  // and not in the bands around it
        zve::RowId id = 0;
        RECT place{};  // of the control, in pixels of the window
    };
    const Clicked& clicked() const { return clicked_; }
    // What that press was for, wherever its row was scrolled since; nothing when that is gone.
    std::optional<Placed> findPressed(const Clicked& press, POINT point);
    void pressedField();  // over the current cell
    void copyClick(const ControlWindow& other) { clicked_ = other.clicked_; }

    std::string statusText() const;  // what one doesn't see of the rows; empty: nothing
    // Which rows' own texts lack a change of the design; empty: none do.
    std::string textsBehind() const;

    // ---- LiveState
    const zve::RowSource& rows() const override { return report.placement; }
    const zve::RowSource& allRows() const override;
    std::optional<std::string> describe(std::string_view path) const override;

    // ---- RowsListener: the placement has taken it up already
    void rowsAdded() override;
    void rowsReordered() override;
    void cellChanged(long row, int column) override;
    void rowInserted(long row) override;
    void rowRemoved(long row) override;

  private:
    struct Notification {
        ZVE_NOTIFICATION code;
        int action = 0;
        Notification* outer = nullptr;
    };

    void askForBoxes();
    void askDatabase(const char* title, const std::function<void(KX_TRANSACTION&)>& question);
    zve::Value tableDefaultOf(const Item& box) const;
    void showSameRows(Report::Object design);
    void showOtherRows(Report::Object design);
    void stayOnPage(long first, std::int64_t within);
    void nameColumns();
    void needCurrentRow(long near);
    void rowsRenewed();  // where they are
    bool needsPages() const;
    Clicked clickedOn(const Placed& found, POINT point);
    const Placed* cellOn(std::span<const Placed> row, POINT at);
    long order(std::string_view title, std::string_view text,
               const std::function<bool(const MayGoOn& goesOn)>& arrange);
    long settleOrder(long result, zve::PropertyId property, std::optional<std::string>& former);
    int clientHeight() const;
    void dragTo(int step);
    using Place = std::pair<ScrolledRows::Place, std::int64_t>;  // to which rows and pages are scrolled
    Place place() const;
    void scrollFrom(const Place& before, int pixels);
    void comeBackFromPages();
    bool ask(const PZVT_ARGVALUES* values, const PZV_ARGLIST& arguments, bool asksAnew);  // false: cancelled
    enum class Came { Nothing, Some, All };  // some: the others wait
    Came bringRows(const PZVT_ARGVALUES* values, bool asksAnew);
    struct Reads {
        KX_DBCURSOROWNER rows;
        std::vector<DropDown> dropDowns;
    };
    Reads openReads(const ZVE_OBJECTHEADER& header);
    enum class Wanted { All, Ahead };
    bool fetch(const KX_DBCURSOROWNER& cursor, Wanted wanted);
    bool mayWaitOn() const;  // rows that waited, after a stop
    zve::Missing missingAfter(const KX_DBCURSOROWNER& cursor, KX_DBFETCHED fetched, bool hasWaited) const;
    zve::Rows& retrieved() const { return crosstab_ ? *crosstab_->source : *report.rows; }
    void endWaiting();
    // False: the work was ended, and the former one still shows.
    bool makeCrosstab(Crosstab& made, const MayGoOn& goesOn, std::string& error);
    void makeCrosstab(std::string& error);
    void orderAsRetrieved(const ZVE_OBJECTHEADER& header);
    void showFromStart();
    void showArrived();
    Updated writeChanges();
    long showRefused(zve::RowId refused);  // answers where it stands
    int columnToMend(long row, int named, const std::string& reason);
    void paint(HDC dc, const RECT& place);
    void draw(looks::Canvas& canvas);
    void breakUnzoomed(const looks::Canvas& canvas, Placed& value);
    void drawPageBreaks(looks::Canvas& canvas, const std::vector<Placed>& placed) const;
    looks::Canvas canvasOn(HDC dc, const RECT& area, int scroll) const;
    void markSelected(std::vector<Placed>& placed);
    long selectedNear(long row) const;
    bool sortBy(const std::vector<ZVE_SORTKEY>& keys, const MayGoOn& goesOn);  // false: it is invalid
    // richtext/rich_text_window.cpp
    void showRichText();    // of the current row, or none while the pages show
    bool acceptRichText();  // what was written; false: a value is refused, and the person knows why
    void renewRichText();
    void reuseWritten(ControlWindow& other);
    std::optional<LRESULT> handleRichText(UINT message, WPARAM wParam, LPARAM lParam);

    // ---- The design's: made anew with each one, as the report's object, plan and pages are
    std::unique_ptr<Crosstab> crosstab_;  // null: the rows are shown as they come
    Pictures pictures_;
    std::shared_ptr<RichTextWindow> richTextWindow_;  // of a rich text object; whoever calls out keeps it

    // ---- The person's: stays, as the object's view, what he types, asks and answers, and the rows do
    std::optional<zve::RowId> current_;
    int currentColumn_ = 0;  // until somebody is in a cell
    Selection selected_;
    Clicked clicked_;
    ScrolledRows scrolled_{*this};
    bool showedPages_ = false;
    struct TableDefaults {
        std::weak_ptr<KX_DBCONNECTION> connection;
        std::string table;
        std::map<std::string, std::string> values;  // see kxvmDbPlainDefaults
    };
    std::optional<TableDefaults> tableDefaults_;  // once a new row needs them, until the next retrieval
    long rowBeforePages_ = 0;                     // the current one when they opened
    long toldPage_ = 0;                           // of the preview
    mutable Preview preview_{report};             // makes its pages when they are first asked for

    Notification* notification_ = nullptr;  // the innermost one
    HINSTANCE module_;
};

}  // namespace control
