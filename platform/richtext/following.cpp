/*
 * Brings changes of an original into a copy that somebody has written into, by comparing three
 * forms paragraph by paragraph. Follow takes the state that the copy last followed as the common
 * base and has ChangesBetween list what the original changed and what the writer changed since.
 * Where the two meet with different results the copy's paragraphs stay; other changes are put into
 * the copy's text and into its remembered original. The comparison uses simplified forms, while
 * the paragraphs that are put in come from the full original.
 */
#include "richtext/following.h"

#include <algorithm>
#include <ranges>
#include <span>

#include "richtext/fields.h"

namespace richtext {
namespace {

// Windows and files divide the same letters into other pieces, and know less of a field.
Document Comparable(const Document& document) {
    // Paragraphs are neither added nor dropped here, only their pieces: ranges found in the
    // simplified forms are used as places in the full documents.
    Document plain = WithoutValues(document);
    for (Paragraph& paragraph : plain) {
        std::vector<Piece> pieces;
        for (Piece& piece : paragraph.pieces) {
            if (!piece.field.empty()) {
                Piece& field = pieces.emplace_back();
                field.field = piece.field;
                field.format = piece.format;
                continue;
            }
            const bool isText = piece.picture.empty();
            if (isText && piece.text.empty()) continue;
            const bool goesOn = isText && !pieces.empty() && pieces.back().field.empty() &&
                                pieces.back().picture.empty() && pieces.back().format == piece.format;
            if (goesOn)
                pieces.back().text += piece.text;
            else
                pieces.push_back(std::move(piece));
        }
        paragraph.pieces = std::move(pieces);
        // The paragraph's own format counts in the comparison only while the paragraph has no
        // pieces.
        if (!paragraph.pieces.empty()) paragraph.format = {};
    }
    return plain;
}

struct Range {
    std::size_t begin, end;
    std::size_t size() const { return end - begin; }
    bool operator==(const Range&) const = default;
};

struct Change {
    Range before, now;  // paragraphs
    bool isReplaced() const { return before.size() == 1 && now.size() == 1; }
};

std::span<const Paragraph> Part(const Document& document, const Range& range) {
    return std::span(document).subspan(range.begin, range.size());
}

// How many paragraphs both have in common from each place on: the longest way through both.
class Common {
  public:
    // Filled from the back, since a place needs its neighbours below and to the right. The extra
    // row and column stay 0 and stand for the end of either text.
    Common(const Document& before, const Document& now, Range rows, Range columns)
        : rows_(rows), columns_(columns), lengths_((rows.size() + 1) * (columns.size() + 1)) {
        for (std::size_t i = rows.end; i-- > rows.begin;)
            for (std::size_t j = columns.end; j-- > columns.begin;)
                at(i, j) = before[i] == now[j] ? at(i + 1, j + 1) + 1 : std::max(at(i + 1, j), at(i, j + 1));
    }
    unsigned& at(std::size_t i, std::size_t j) {
        return lengths_[(i - rows_.begin) * (columns_.size() + 1) + j - columns_.begin];
    }

  private:
    Range rows_, columns_;
    std::vector<unsigned> lengths_;
};

// Paragraph by paragraph where as many came as went.
void AddChange(std::vector<Change>& changes, Range before, Range now) {
    if (!before.size() && !now.size()) return;
    if (before.size() != now.size()) return changes.push_back({before, now});
    // Split up so that Follow can judge each paragraph by itself: 2 to 4 replaced by 5 to 7
    // becomes 2 to 3 by 5 to 6, and 3 to 4 by 6 to 7.
    for (std::size_t i = 0; i < before.size(); ++i)
        changes.push_back({{before.begin + i, before.begin + i + 1}, {now.begin + i, now.begin + i + 1}});
}

std::vector<Change> ChangesBetween(const Document& before, const Document& now) {
    constexpr std::size_t kMostCompared = 4'000'000;  // else nobody could go on meanwhile
    const auto first = static_cast<std::size_t>(std::ranges::mismatch(before, now).in1 - before.begin());
    Range rows{first, before.size()}, columns{first, now.size()};
    while (rows.size() && columns.size() && before[rows.end - 1] == now[columns.end - 1])
        --rows.end, --columns.end;
    std::vector<Change> changes;
    // The table grows with the product: 2000 by 2000 paragraphs are still compared, beyond that
    // the whole middle counts as changed.
    if (rows.size() * columns.size() > kMostCompared) {
        AddChange(changes, rows, columns);
        return changes;
    }
    Common common(before, now, rows, columns);
    std::size_t i = rows.begin, j = columns.begin;
    Range gone{i, i}, came{j, j};
    while (i < rows.end && j < columns.end) {
        // An equal paragraph closes the change that was open before it, and the next one begins
        // behind it. Otherwise the walk takes the side that keeps more in common.
        if (before[i] == now[j]) {
            AddChange(changes, {gone.begin, i}, {came.begin, j});
            gone.begin = ++i;
            came.begin = ++j;
        } else if (common.at(i + 1, j) >= common.at(i, j + 1)) {
            ++i;
        } else {
            ++j;
        }
    }
    AddChange(changes, {gone.begin, rows.end}, {came.begin, columns.end});
    return changes;
}

bool Meet(const Range& one, const Range& other) {
    // The first test is for two insertions at the same place: both ranges are empty there and
    // wouldn't overlap.
    return one == other || (one.begin < other.end && other.begin < one.end);
}

// Paragraphs move in a copy by what its writer added and took away above them.
std::size_t PlaceInCopy(std::size_t place, const std::vector<Change>& own) {
    std::size_t moved = place;
    for (const Change& change : own)
        if (change.before.end <= place) moved += change.now.size() - change.before.size();
    return moved;
}

void Replace(Document& document, std::size_t place, const Change& change, const Document& from) {
    const auto at = [](auto& all, std::size_t i) { return all.begin() + static_cast<std::ptrdiff_t>(i); };
    document.erase(at(document, place), at(document, place + change.before.size()));
    document.insert(at(document, place), at(from, change.now.begin), at(from, change.now.end));
}

}  // namespace

bool Follow(Copy& copy, const Document& original) {
    const Document before = Comparable(copy.original), now = Comparable(original),
                   written = Comparable(copy.text);
    const std::vector<Change> changes = ChangesBetween(before, now), own = ChangesBetween(before, written);
    // The writer has already made the same change. It isn't put into the text again, but the
    // remembered original still moves on.
    const auto isKnown = [&](const Change& change) {
        return std::ranges::any_of(own, [&](const Change& mine) {
            return mine.before == change.before &&
                   std::ranges::equal(Part(now, change.now), Part(written, mine.now));
        });
    };
    const auto isRefused = [&](const Change& change) {
        const auto meets = [&](const Change& mine) { return Meet(mine.before, change.before); };
        return std::ranges::any_of(own, meets) && !isKnown(change);
    };
    const bool isWhole = std::ranges::none_of(changes, isRefused);
    // A paragraph that went may stand elsewhere by now: half of that would lose it, or say it twice.
    if (!isWhole && !std::ranges::all_of(changes, &Change::isReplaced)) return false;
    // From the back, so that places of changes still to come stay valid in both documents. A
    // refused change is left out of copy.original as well, so the next call finds it again.
    for (const Change& change : changes | std::views::reverse) {
        if (isRefused(change)) continue;
        if (!isKnown(change)) Replace(copy.text, PlaceInCopy(change.before.begin, own), change, original);
        Replace(copy.original, change.before.begin, change, original);
    }
    if (copy.text.empty()) copy.text.emplace_back();
    return isWhole;
}

}  // namespace richtext
