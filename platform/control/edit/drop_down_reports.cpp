#include "control/edit/drop_down_reports.h"

#include "control/dialogs/progress.h"
#include "control/window/control_window.h"
#include "engine/iterator/edit_options.h"
#include "win32/kept_input.h"

namespace control {

class Lists::List final : public zve::RowsListener {
  public:
    // `isStale`: the cells don't show the texts of its rows yet.
    List(ControlWindow& control, DropDown made, bool isStale)
        : made_(std::move(made)), control_(control), stale_(isStale) {
        rows().listen(this);
    }
    ~List() override {
        rows().leave(this);
        DestroyWindow(window_);
    }
    List(const List&) = delete;
    List& operator=(const List&) = delete;

    const DropDown& dropDown() const { return made_; }
    // Other rows, in the window that callers may know.
    void take(DropDown made, bool isStale) {
        rows().leave(this);
        made_ = std::move(made);
        rows().listen(this);
        if (const auto list = ControlWindow::of(window_)) list->share(made_.list->rows);
        stale_ = isStale;
        broken_ = isOwners_ = false;
    }

    HWND window() {
        if (IsWindow(window_)) return window_;
        const ZVE_CONTROL* column = control_.report.object->object.columnControl(made_.source.column);
        Report::Object object(
            column ? zveCreateFromLibrary(control_.report.object->libraries, made_.source.report) : nullptr);
        if (!object) return nullptr;
        const std::uint32_t style = zveGetColumnAttrs(*column).editStyle;
        window_ = MakeListWindow(control_.window, std::move(object),
                                 (style & zve::CHILD_DOWN_BAR ? WS_VSCROLL : 0) |
                                     (style & zve::CHILD_ACROSS_BAR ? WS_HSCROLL : 0));
        if (const auto list = ControlWindow::of(window_)) {
            list->aside.allowSplit(style & zve::CHILD_SPLIT_SCROLL);
            list->share(made_.list->rows);
            list->transaction = control_.transaction;
        }
        return window_;
    }
    HWND shown() const { return window_; }  // null as long as nobody needed it
    // With the cursor over what hasn't come yet, which nobody else gets.
    DropDown release() {
        if (isOwners_) made_.saved = {}, made_.error.clear(), broken_ = false;
        DropDown released = made_;
        made_.cursor.reset();
        return released;
    }
    // A read that was stopped before its first row, or has failed, can't go on, only begin anew.
    void breakOff() { broken_ = true; }
    // Whether the database has other rows by now. What callers have changed stays theirs.
    bool isOutdated() {
        return broken_ || !made_.error.empty() ||
               (control_.transaction && made_.saved.any(*control_.transaction));
    }
    // Whether the cells show old texts.
    bool isStale() { return std::exchange(stale_, false); }

    void rowsAdded() override { changed(); }
    void cellChanged(long, int) override { changed(); }
    void rowInserted(long) override { changed(); }
    void rowRemoved(long) override { changed(); }
    void rowsReordered() override { changed(); }

  private:
    zve::Rows& rows() const { return *made_.list->rows; }
    void changed() {
        stale_ = isOwners_ = true;
        control_.repaint();
    }

    DropDown made_;
    ControlWindow& control_;
    HWND window_ = nullptr;
    bool stale_;
    bool broken_ = false;
    bool isOwners_ = false;
};

Lists::Lists(ControlWindow& control) : control_(control) {}
Lists::~Lists() = default;

void Lists::gone() {
    lists_.clear();
}

void Lists::forget(const ListSource& source) {
    lists_.erase(source);
}

void Lists::connect(const KX_TRANSACTION* before, KX_TRANSACTION* now) {
    std::vector<HWND> children;  // each may let messages through, in which lists go
    for (const auto& [source, list] : lists_) children.push_back(list->shown());
    for (const HWND child : children) {
        // Unless its owner gave it another one.
        const auto list = ControlWindow::of(child);
        if (list && list->transaction == before) list->connect(now);
    }
}

void Lists::keep(std::vector<DropDown> retrieved) {
    for (DropDown& made : retrieved) {
        const bool wasRead = made.cursor != nullptr;
        made.cursor.reset();
        auto& list = lists_[made.source];
        if (!list)
            list = std::make_unique<List>(control_, std::move(made), false);
        else if (wasRead)
            list->take(std::move(made), false);
    }
}

Lists::List* Lists::find(const ListSource& source) {
    if (const auto known = lists_.find(source); known != lists_.end()) return known->second.get();
    auto made = OpenDropDown(*control_.report.object, source, control_.transaction);
    if (!made) return nullptr;
    const bool hasRows = made->list->rows->count() > 0;
    return (lists_[source] = std::make_unique<List>(control_, std::move(*made), hasRows)).get();
}

HWND Lists::child(int column) {
    const ZVE_CONTROL* control = control_.report.object->object.columnControl(column);
    List* list = control ? find(ListSourceOf(zveGetColumnAttrs(*control))) : nullptr;
    return list ? list->window() : nullptr;
}

namespace {

// Whoever waits for a list learns why, and how to end that.
class Waiting {
  public:
    explicit Waiting(ControlWindow& control) : control_(control) {}
    ~Waiting() {
        SetCursor(before_);
        if (told_) control_.tell({});
    }
    Waiting(const Waiting&) = delete;
    Waiting& operator=(const Waiting&) = delete;

    void look() {
        constexpr DWORD kUnnoticed = 500;  // milliseconds
        if (!told_ && GetTickCount() - begun_ > kUnnoticed) {
            told_ = true;
            control_.tell("Waiting for the list of the column. Press Esc to go on without it.");
        }
        lookout_.lookIfDue();
    }

  private:
    ControlWindow& control_;
    const HCURSOR before_ = SetCursor(LoadCursor(nullptr, IDC_WAIT));
    const DWORD begun_ = GetTickCount();
    bool told_ = false;
    Lookout lookout_;
};

}  // namespace

// What was left in the database waits for the next time. Rows that are there stay until all others have come.
void Lists::fetch(const ListSource& source) {
    List* list = isGivenUp_ ? nullptr : find(source);
    if (!list) return;
    DropDown coming = list->release();
    const std::shared_ptr<Report> before = coming.list;
    if (!coming.cursor && list->isOutdated())
        coming = OpenDropDown(*control_.report.object, source, control_.transaction).value_or(DropDown());
    if (!coming.cursor) {
        isGivenUp_ = !coming.error.empty();  // or each letter that is typed would ask for it again
        if (isGivenUp_) control_.tell(coming.error);
        return;
    }
    const std::shared_ptr<ControlWindow> control = control_.shared_from_this();
    const KeptInput kept(control->window, [&] {
        const Editing& editing = control->editing;
        return editing.needsList() ? std::optional(editing.placeOnScreen()) : std::nullopt;
    });
    const auto goesOn = [&] { return fetching_ && control->window; };
    fetching_ = true;
    KX_DBFETCHED fetched;
    {
        Waiting waiting(*control);
        fetched = FetchDropDown(*coming.cursor, *coming.list, [&] { return waiting.look(), goesOn(); });
    }
    const bool isWhole = fetched == KXDB_END && goesOn();
    isGivenUp_ = !isWhole;
    fetching_ = false;
    if (!isWhole) KeptInput::forget();  // whoever went on meant an entry that hasn't come
    if (fetched == KXDB_FAILED) control->tell(kxvmDbCursorError(*coming.cursor).text);
    const auto known = lists_.find(source);
    const bool isOther = known == lists_.end() || known->second->dropDown().list != before;
    if (isOther || (!isWhole && coming.list != before)) return;
    if (fetched != KXDB_MORE) coming.cursor.reset();
    known->second->take(std::move(coming), true);
    if (!isWhole && fetched != KXDB_MORE) known->second->breakOff();
}

DropList::Source Lists::sourceOf(const ListSource& source) {
    fetch(source);
    List* list = control_.window ? find(source) : nullptr;
    if (!list) return {};
    refresh();
    return {list->window(), list->dropDown().display, list->dropDown().data, list->dropDown().data};
}

void Lists::refresh() {
    for (auto& [source, list] : lists_) {
        if (!list->isStale()) continue;
        control_.report.plan.reportCodes[source] =
            CodesOf(list->dropDown(), control_.report.rows->column(source.column).type());
    }
}

}  // namespace control
