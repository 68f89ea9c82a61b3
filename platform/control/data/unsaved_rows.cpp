#include "control/data/unsaved_rows.h"

#include "control/data/saved_rows.h"
#include "control/report.h"
#include "engine/rows/whole_row.h"
#include "engine/source/saved_rows_refit.h"
#include "engine/source/scanner.h"
#include "engine/source/sealed.h"

namespace control {
namespace {

enum Text { kDigest, kStates, kOriginals, kHidden, kDeleted, kTexts };

// A changed new row that came with values, beside the states that all rows can have.
constexpr long kCameWhole = static_cast<long>(zve::RowState::NewModified) + 1;

long StateOf(const zve::Rows& rows, zve::RowId row) {
    return rows.isModified(row, zve::kWholeRow) ? kCameWhole : static_cast<long>(rows.state(row));
}

// Of the rows that show, as the object keeps them.
std::uint64_t DigestOf(const zve::Object& object, const zve::Rows& rows, const MayGoOn& goesOn) {
    std::uint64_t digest = zve::digestOf({});
    std::string text(rows.count() ? "" : kNoRows);
    const auto take = [&] {
        digest = zve::digestOf(std::exchange(text, {}), digest);
        return goesOn();
    };
    WriteSavedRows(object, rows, text, take);
    take();
    return digest;
}

long Read(const std::string& text, const zve::Object& object, zve::Rows& rows) {
    const long before = rows.count();
    zve::Object kept;
    kept.elements = {*object.first(zve::Section::TABLE)};
    kept.savedRows = text;
    ReadSavedRows(kept, rows, [] { return true; });
    return rows.count() - before;
}

}  // namespace

std::vector<std::string> UnsavedRows(const zve::Object& object, const zve::Rows& rows,
                                     const MayGoOn& goesOn) {
    std::vector<zve::RowId> waiting, hidden, deleted;
    std::string states;
    const auto add = [&](zve::RowId row, long number) {
        if (rows.state(row) == zve::RowState::NotModified) return false;
        states += std::to_string(number) + ' ' + std::to_string(StateOf(rows, row)) + ' ';
        waiting.push_back(row);
        return true;
    };
    for (long i = 1; i <= rows.count(); ++i) add(rows.id(i), i);
    for (long i = 1; i <= rows.count(zve::Buffer::Filtered); ++i) {
        const zve::RowId row = rows.id(i, zve::Buffer::Filtered);
        if (add(row, rows.count() + std::ssize(hidden) + 1)) hidden.push_back(row);
    }
    for (long i = 1; i <= rows.count(zve::Buffer::Deleted); ++i) {
        deleted.push_back(rows.id(i, zve::Buffer::Deleted));
        add(deleted.back(), rows.count() + std::ssize(hidden) + i);
    }
    if (waiting.empty() && deleted.empty()) return {};
    std::vector<std::string> texts(kTexts);
    texts[kDigest] = std::to_string(DigestOf(object, rows, goesOn));
    texts[kStates] = std::move(states);
    texts[kOriginals] = TheseRows(object, rows, waiting, Cells::Original);
    texts[kHidden] = TheseRows(object, rows, hidden, Cells::Now);
    texts[kDeleted] = TheseRows(object, rows, deleted, Cells::Now);
    return texts;
}

void RestoreUnsavedRows(std::span<const std::string> texts, const zve::Object& object, zve::Rows& rows) {
    if (texts.size() != kTexts || texts[kDigest] != std::to_string(zve::digestOf(object.savedRows))) return;
    const std::vector<int> columns = zve::filledColumns(object);
    const long hidden = Read(texts[kHidden], object, rows), deleted = Read(texts[kDeleted], object, rows);
    const std::shared_ptr<zve::Rows> originals = EmptyRows(object);
    const long waiting = Read(texts[kOriginals], object, *originals);
    zve::Scanner states(texts[kStates]);
    const auto number = [&] {
        states.skipBlanks();
        return zve::numberIn(states.word());
    };
    for (long i = 1; i <= waiting; ++i) {
        const long row = number(), state = number();
        if (row < 1 || row > rows.count() || state > kCameWhole) return;
        const auto known = state == kCameWhole ? zve::RowState::NewModified : zve::RowState(state);
        if (state == kCameWhole) rows.setState(row, known);  // before its changes, which tell the same then
        for (const int column : columns) {
            const zve::Value was = originals->value(i, column), now = rows.value(row, column);
            if (zve::isSame(was, now)) continue;
            rows.arriving(column).setAgain(rows.id(row), was);
            rows.set(row, column, now);
        }
        rows.setState(row, known);
    }
    if (deleted) rows.remove(rows.count() - deleted + 1, rows.count());
    if (hidden) {
        const zve::RowId first = rows.id(rows.count() - hidden + 1);
        rows.filter([&](zve::RowId row) { return row < first; });
    }
}

}  // namespace control
