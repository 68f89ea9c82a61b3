// The rows that an object holds: which are shown, filtered out or deleted, and what was changed since they
// were retrieved. Showing or hiding a row moves a number, never its cells. Where rows come from is decided
// elsewhere: whoever has some appends them.
#pragma once

#include <functional>
#include <limits>
#include <span>
#include <unordered_map>
#include <unordered_set>

#include "engine/rows/column.h"

struct KX_DBCURSOR;

namespace zve {

// Whether both are null, or read the same.
bool isSame(const Value& left, const Value& right);

// Stays with the row from its arrival to the next reset. Row numbers count from 1 and change with every row
// that comes or goes: keep the id across anything that may call others.
using RowId = std::uint32_t;
enum class Buffer : std::uint8_t { Primary, Filtered, Deleted };
enum class RowState : std::uint8_t { NotModified, Modified, New, NewModified };

// Hears of the rows that are shown. Several controls may share the rows.
class RowsListener {
  public:
    virtual ~RowsListener() = default;
    virtual void rowsAdded() = 0;  // behind the last one
    virtual void cellChanged(long row, int column) = 0;
    virtual void rowInserted(long row) = 0;
    virtual void rowRemoved(long row) = 0;  // the number that it had
    virtual void rowsReordered() = 0;       // sorted, filtered, emptied: any row may stand anywhere
};

// What is missing of the rows that were asked for. It goes where they go: whoever stands for all of them asks
// it first.
struct Missing {
    std::shared_ptr<KX_DBCURSOR> waiting{};  // brings the rest once somebody needs it
    std::string why{};                       // nothing brings it; empty: nothing is missing
    bool isWanted = false;                   // by whoever ended the retrieval: what came is all he wants
    // Why the rows can't stand for all; empty: they can.
    std::string objection() const;
};

class Rows {
  public:
    explicit Rows(std::span<const ColumnType> types);
    std::shared_ptr<Rows> copy() const;  // without the listeners
    Rows(const Rows&) = delete;
    Rows& operator=(const Rows&) = delete;

    long count(Buffer buffer = Buffer::Primary) const { return static_cast<long>(list(buffer).size()); }
    RowId id(long row, Buffer buffer = Buffer::Primary) const {
        return list(buffer)[static_cast<std::size_t>(row) - 1];
    }
    long rowOf(RowId id, Buffer buffer = Buffer::Primary) const;  // 0: it isn't there

    int columnCount() const { return static_cast<int>(columns_.size()); }
    const Column& column(int number) const { return columns_[static_cast<std::size_t>(number) - 1]; }
    Value value(long row, int column) const { return this->column(column).value(id(row)); }
    Value original(RowId row, int column) const;  // as it was retrieved
    bool isModified(RowId row, int column) const;
    // Whether a person gave the cell its value since the rows came, also when it is saved.
    bool isGiven(RowId row, int column) const;
    RowState state(RowId row) const { return states_[row]; }
    bool isStored(RowId row) const {  // and not only here
        return state(row) == RowState::NotModified || state(row) == RowState::Modified;
    }
    // Those that show, began by themselves, and hold nothing but what they began with.
    std::vector<long> untouched() const;
    long modifiedCount() const;  // of the rows that are shown or filtered out

    // ---- Arriving: one cell after the other, then the row as a whole. Columns that got no cell are null
    // there.
    Column& arriving(int number) { return columns_[static_cast<std::size_t>(number) - 1]; }
    void arrived();
    void dropUnfinished();  // the cells of a row for which there was no memory
    // Rows that come in together or not at all: nobody sees them before they are shown, all at once.
    RowId arrivedUnseen(RowState state);
    // Whether a new row came from somewhere that names the column, also with nothing in it.
    bool cameWith(RowId row, int column) const;
    bool cameWhole(RowId row) const;                         // a new row that came with values
    void noteCameWith(RowId row, std::vector<int> columns);  // each row has a higher id than the last one
    void show(const std::vector<RowId>& unseen, long before = 0);  // 0 or past the end: behind the last one
    // How often all rows were forgotten, unseen ones with them: others may have their ids since.
    unsigned resets() const { return resets_; }
    void tellArrived();  // to the listeners, for as many rows as the caller likes at once
    // For a while that nobody notices: no listener hears of it.
    void exchangeShown(std::vector<RowId>& others) { list(Buffer::Primary).swap(others); }
    // Until the next reset.
    Missing missing;         // while rows arrive it says so
    std::string unarranged;  // why they don't show as their object's filter and order say; empty: they do
    // Those that their object keeps, in its order.
    std::vector<RowId> kept;

    // ---- Changes
    void set(long row, int column, const Value& value);         // back to what it was: nothing was changed
    void initialise(long row, int column, const Value& value);  // a value that nobody has typed
    void setState(long row, RowState state);
    long insert(long before);  // 0 or past the end appends; answers the new row's number
    void beganByItself(long row) { begun_.insert(id(row)); }  // nobody asked for the new row
    void wantUntouched();                                     // somebody asks for those that began so
    void remove(long first, long last);                       // into the deleted buffer; new rows vanish
    void removeAll();
    void move(long first, long last, long before);  // past the end: behind the last one
    // The rows removed last, as they were; 0: not so many are kept.
    long restore(long before, long count = 1);
    void restoreRow(RowId gone);  // to where it stood, as long as nobody sorted the rows since
    void filter(const std::function<bool(RowId)>& shows);
    void arrange(const std::vector<RowId>& order);  // rows that it doesn't name stand behind the others
    void reset();

    // ---- Saving. A row that was written still counts as changed, until its transaction has ended. In
    // between it has the state of one that was just retrieved, so that nothing is written twice.
    void written(RowId row);
    void deletionWritten(RowId row) { writtenDeletions_.insert(row); }
    bool isDeletionWritten(RowId row) const { return writtenDeletions_.contains(row); }
    void answered(RowId row, int column, const Value& value);  // by the database, such as a new row's number
    void ended(bool committed);

    void listen(RowsListener* listener) { listeners_.push_back(listener); }
    void leave(RowsListener* listener) { std::erase(listeners_, listener); }

  private:
    bool hasChanges(RowId row) const;
    long formerPlace(RowId gone) const;
    std::vector<RowId>& list(Buffer buffer) { return lists_[static_cast<int>(buffer)]; }
    const std::vector<RowId>& list(Buffer buffer) const { return lists_[static_cast<int>(buffer)]; }
    void forgetWritten();
    template <class... Arguments>
    void tell(void (RowsListener::*what)(Arguments...), Arguments... arguments) noexcept;

    std::vector<Column> columns_;
    Pieces<RowState> states_;
    unsigned resets_ = 0;
    std::vector<RowId> lists_[3];
    std::unordered_set<RowId> begun_;  // by themselves
    struct Came {
        RowId first, last;
        std::vector<int> columns;
    };
    std::vector<Came> came_;  // by their ids
    static constexpr RowId kNone = std::numeric_limits<RowId>::max();
    std::unordered_map<RowId, RowId> behind_;  // removed ones: which row each stood behind
    using Cells = std::unordered_map<std::uint64_t, Value>;
    Cells originals_;                               // of changed cells only
    std::unordered_set<std::uint64_t> savedCells_;  // that were changed; of new rows the whole row
    // What comes back when the transaction is rolled back.
    std::unordered_map<RowId, RowState> writtenStates_;
    Cells writtenOriginals_;
    struct Answered {
        RowId row;
        int column;
        Value before;
    };
    std::vector<Answered> answered_;
    std::unordered_set<RowId> writtenDeletions_;
    std::vector<RowsListener*> listeners_;
};

}  // namespace zve
