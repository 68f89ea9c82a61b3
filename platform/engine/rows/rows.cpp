#include "engine/rows/rows.h"

#include <algorithm>
#include <ranges>

#include "engine/format/same_value.h"
#include "engine/rows/whole_row.h"

namespace zve {
namespace {

std::uint64_t cellKey(RowId row, int column) {
    return std::uint64_t{row} << 16 | static_cast<std::uint16_t>(column);
}

bool isNew(RowState state) {
    return state == RowState::New || state == RowState::NewModified;
}

}  // namespace

bool isSame(const Value& left, const Value& right) {
    return SameValue()(left, right) || (isNull(left) == isNull(right) && plainText(left) == plainText(right));
}

std::string Missing::objection() const {
    return waiting ? "Not all rows have come yet." : isWanted ? "" : why;
}

Rows::Rows(std::span<const ColumnType> types) : columns_(types.begin(), types.end()) {}

std::shared_ptr<Rows> Rows::copy() const {
    auto made = std::make_shared<Rows>(std::span<const ColumnType>());
    made->columns_ = columns_;
    made->states_ = states_;
    std::ranges::copy(lists_, made->lists_);
    made->resets_ = resets_;  // its rows have the same ids
    made->begun_ = begun_;
    made->came_ = came_;
    made->behind_ = behind_;
    made->originals_ = originals_;
    made->writtenStates_ = writtenStates_;
    made->writtenOriginals_ = writtenOriginals_;
    made->ended(false);  // nobody will tell the copy
    made->missing = {{}, missing.waiting ? missing.objection() : missing.why, missing.isWanted};
    made->unarranged = unarranged;
    made->kept = kept;
    return made;
}

// A listener may leave while it is told something. One that heard half of it would show other rows than there
// are: nobody may go on then.
template <class... Arguments>
void Rows::tell(void (RowsListener::*what)(Arguments...), Arguments... arguments) noexcept {
    for (RowsListener* listener : std::vector(listeners_))
        if (std::ranges::find(listeners_, listener) != listeners_.end()) (listener->*what)(arguments...);
}

long Rows::rowOf(RowId id, Buffer buffer) const {
    const auto& ids = list(buffer);
    const auto found = std::ranges::find(ids, id);
    return found == ids.end() ? 0 : found - ids.begin() + 1;
}

std::vector<long> Rows::untouched() const {
    std::vector<long> found;
    for (long row = 1; !begun_.empty() && row <= count(); ++row)
        if (state(id(row)) == RowState::New && begun_.contains(id(row))) found.push_back(row);
    return found;
}

void Rows::wantUntouched() {
    const std::vector<long> rows = untouched();
    begun_.clear();
    for (const long row : rows) tell(&RowsListener::cellChanged, row, 1);
}

Value Rows::original(RowId row, int column) const {
    const auto changed = originals_.find(cellKey(row, column));
    return changed == originals_.end() ? this->column(column).value(row) : changed->second;
}

bool Rows::isModified(RowId row, int column) const {
    return originals_.contains(cellKey(row, column));
}

bool Rows::isGiven(RowId row, int column) const {
    return isNew(states_[row]) || isModified(row, column) || savedCells_.contains(cellKey(row, kWholeRow)) ||
           savedCells_.contains(cellKey(row, column));
}

long Rows::modifiedCount() const {
    const auto isModified = [&](RowId row) {
        return states_[row] == RowState::Modified || states_[row] == RowState::NewModified ||
               writtenStates_.contains(row);
    };
    return std::ranges::count_if(list(Buffer::Primary), isModified) +
           std::ranges::count_if(list(Buffer::Filtered), isModified);
}

void Rows::arrived() {
    list(Buffer::Primary).push_back(arrivedUnseen(RowState::NotModified));
}

void Rows::dropUnfinished() {
    for (Column& column : columns_) column.shorten(states_.size());
}

RowId Rows::arrivedUnseen(RowState state) {
    for (Column& column : columns_)
        if (column.size() == states_.size()) column.appendNull();
    states_.push_back(state);
    return static_cast<RowId>(states_.size() - 1);
}

bool Rows::cameWith(RowId row, int column) const {
    const auto came = std::ranges::lower_bound(came_, row, {}, &Came::last);
    return came != came_.end() && came->first <= row && std::ranges::count(came->columns, column);
}

bool Rows::cameWhole(RowId row) const {
    return states_[row] == RowState::NewModified && (isModified(row, kWholeRow) || !hasChanges(row));
}

void Rows::noteCameWith(RowId row, std::vector<int> columns) {
    const bool goesOn = !came_.empty() && came_.back().last + 1 == row && came_.back().columns == columns;
    if (goesOn)
        came_.back().last = row;
    else
        came_.push_back({row, row, std::move(columns)});
}

void Rows::show(const std::vector<RowId>& unseen, long before) {
    auto& primary = list(Buffer::Primary);
    const bool isLast = before < 1 || before > count();
    primary.insert(isLast ? primary.end() : primary.begin() + before - 1, unseen.begin(), unseen.end());
    isLast ? tellArrived() : tell(&RowsListener::rowInserted, before);
}

void Rows::tellArrived() {
    tell(&RowsListener::rowsAdded);
}

void Rows::set(long row, int column, const Value& value) {
    const RowId changed = id(row);
    if (cameWhole(changed)) originals_.try_emplace(cellKey(changed, kWholeRow));
    originals_.try_emplace(cellKey(changed, column), this->column(column).value(changed));
    const Value before = original(changed, column);
    const bool changes = !isSame(before, value);
    if (!changes) originals_.erase(cellKey(changed, column));
    RowState& state = states_[changed];
    if (changes)
        state = isNew(state) ? RowState::NewModified : RowState::Modified;
    else if (!hasChanges(changed))
        state = isNew(state) ? RowState::New : RowState::NotModified;
    if (changes)
        arriving(column).set(changed, value);
    else
        arriving(column).setAgain(changed, before);
    tell(&RowsListener::cellChanged, row, column);
}

bool Rows::hasChanges(RowId row) const {
    for (int column = kWholeRow; column <= columnCount(); ++column)
        if (isModified(row, column)) return true;
    return false;
}

void Rows::initialise(long row, int column, const Value& value) {
    arriving(column).set(id(row), value);
    tell(&RowsListener::cellChanged, row, column);
}

void Rows::setState(long row, RowState state) {
    states_[id(row)] = state;
    begun_.erase(id(row));
}

long Rows::insert(long before) {
    auto& primary = list(Buffer::Primary);
    const long row = before < 1 || before > count() ? count() + 1 : before;
    primary.insert(primary.begin() + row - 1, arrivedUnseen(RowState::New));
    tell(&RowsListener::rowInserted, row);
    return row;
}

void Rows::remove(long first, long last) {
    auto& primary = list(Buffer::Primary);
    const auto begin = primary.begin() + first - 1, end = primary.begin() + last;
    for (auto row = begin; row != end; ++row) behind_[*row] = row == primary.begin() ? kNone : row[-1];
    std::copy_if(begin, end, std::back_inserter(list(Buffer::Deleted)),
                 [&](RowId row) { return !isNew(states_[row]); });
    primary.erase(begin, end);
    tell(&RowsListener::rowRemoved, first);
}

void Rows::removeAll() {
    std::ranges::copy_if(list(Buffer::Primary), std::back_inserter(list(Buffer::Deleted)),
                         [&](RowId row) { return !isNew(states_[row]); });
    list(Buffer::Primary).clear();
    tell(&RowsListener::rowsReordered);
}

void Rows::move(long first, long last, long before) {
    const auto at = [&](long row) { return list(Buffer::Primary).begin() + row - 1; };
    before = std::clamp(before, 1L, count() + 1);
    if (before < first)
        std::rotate(at(before), at(first), at(last + 1));
    else if (before > last + 1)
        std::rotate(at(first), at(last + 1), at(before));
    tell(&RowsListener::rowsReordered);
}

long Rows::restore(long before, long count) {
    auto& deleted = list(Buffer::Deleted);
    if (count < 1 || count > std::ssize(deleted)) return 0;
    auto& primary = list(Buffer::Primary);
    const long row = before < 1 || before > this->count() ? this->count() + 1 : before;
    primary.insert(primary.begin() + row - 1, deleted.end() - count, deleted.end());
    for (auto back = deleted.end() - count; back != deleted.end(); ++back) behind_.erase(*back);
    deleted.resize(deleted.size() - static_cast<std::size_t>(count));
    tell(&RowsListener::rowInserted, row);
    return row;
}

// Also one that a filter hides.
void Rows::restoreRow(RowId gone) {
    for (const Buffer buffer : {Buffer::Deleted, Buffer::Filtered}) {
        if (!std::erase(list(buffer), gone)) continue;
        const long row = formerPlace(gone);
        list(Buffer::Primary).insert(list(Buffer::Primary).begin() + row - 1, gone);
        behind_.erase(gone);
        return tell(&RowsListener::rowInserted, row);
    }
}

// Behind the same row as before. That may be gone, too, or hidden: then where it arrived.
long Rows::formerPlace(RowId gone) const {
    RowId before = gone;
    for (auto at = behind_.find(gone); at != behind_.end(); at = behind_.find(before)) before = at->second;
    if (before == kNone) return 1;
    if (const long row = rowOf(before)) return row + 1;
    const std::vector<RowId>& primary = list(Buffer::Primary);
    return std::ranges::find_if(primary, [&](RowId row) { return row > gone; }) - primary.begin() + 1;
}

void Rows::filter(const std::function<bool(RowId)>& shows) {
    auto& primary = list(Buffer::Primary);
    auto& hidden = list(Buffer::Filtered);
    primary.insert(primary.end(), hidden.begin(), hidden.end());
    const auto split = std::stable_partition(primary.begin(), primary.end(), shows);
    hidden.assign(split, primary.end());
    primary.erase(split, primary.end());
    tell(&RowsListener::rowsReordered);
}

void Rows::arrange(const std::vector<RowId>& order) {
    auto& primary = list(Buffer::Primary);
    std::vector<bool> waits(states_.size());
    for (const RowId row : primary) waits[row] = true;
    std::vector<RowId> arranged;
    arranged.reserve(primary.size());
    const auto take = [&](RowId row) {
        if (row < waits.size() && waits[row]) arranged.push_back(row), waits[row] = false;
    };
    std::ranges::for_each(order, take);
    std::ranges::for_each(primary, take);
    primary = std::move(arranged);
    behind_.clear();
    tell(&RowsListener::rowsReordered);
}

void Rows::written(RowId row) {
    writtenStates_.try_emplace(row, states_[row]);
    states_[row] = RowState::NotModified;
    for (int column = kWholeRow; column <= columnCount(); ++column)
        if (auto original = originals_.extract(cellKey(row, column)))
            writtenOriginals_.insert(std::move(original));
}

void Rows::answered(RowId row, int column, const Value& value) {
    answered_.push_back({row, column, this->column(column).value(row)});
    arriving(column).setAgain(row, value);
}

void Rows::ended(bool committed) {
    std::vector<RowId>& deleted = list(Buffer::Deleted);
    if (committed) {
        for (const auto& [row, state] : writtenStates_)
            if (isNew(state)) savedCells_.insert(cellKey(row, kWholeRow));
        for (const auto& [cell, original] : writtenOriginals_) savedCells_.insert(cell);
        std::erase_if(deleted, [&](RowId row) { return writtenDeletions_.contains(row); });
    } else {
        for (const auto& [row, state] : writtenStates_) states_[row] = state;
        for (const auto& [cell, original] : writtenOriginals_) originals_.insert_or_assign(cell, original);
        for (const Answered& cell : answered_ | std::views::reverse)
            arriving(cell.column).setAgain(cell.row, cell.before);
        std::erase_if(deleted, [&](RowId row) { return isNew(states_[row]); });
    }
    const bool shows = !answered_.empty();
    forgetWritten();
    if (shows) tell(&RowsListener::rowsReordered);
}

void Rows::forgetWritten() {
    writtenStates_.clear();
    writtenOriginals_.clear();
    answered_.clear();
    writtenDeletions_.clear();
}

void Rows::reset() {
    for (Column& column : columns_) column = column.emptied();
    for (auto& rows : lists_) rows.clear();
    states_.clear();
    begun_.clear();
    came_.clear();
    behind_.clear();
    originals_.clear();
    savedCells_.clear();
    forgetWritten();
    missing = {};
    unarranged.clear();
    kept.clear();
    ++resets_;
    tell(&RowsListener::rowsReordered);
}

}  // namespace zve
