#include "control/data/sort_and_filter.h"

#include <algorithm>
#include <numeric>
#include <unordered_map>
#include <unordered_set>

#include "ascii/ascii.h"
#include "control/data/sort_in_slices.h"
#include "engine/access/scope.h"
#include "engine/iterator/lists.h"

namespace control {
namespace {

std::optional<zve::Expression> Compile(const Report& report, std::string_view text,
                                       zve::Expression::Purpose purpose) {
    std::string error;
    return zve::Expression::compile(text, zve::ObjectScope(*report.object), error, purpose);
}

bool IsBlank(std::string_view text) {
    return ascii::trimmed(text).empty();
}

using RowIds = std::vector<zve::RowId>;

RowIds IdsIn(const zve::Rows& rows, zve::Buffer buffer = zve::Buffer::Primary) {
    RowIds ids;
    ids.reserve(static_cast<std::size_t>(rows.count(buffer)));
    for (long row = 1; row <= rows.count(buffer); ++row) ids.push_back(rows.id(row, buffer));
    return ids;
}

void ShowOnly(zve::Rows& rows, const RowIds& ids) {
    std::vector<bool> shown(ids.empty() ? 0 : std::size_t{std::ranges::max(ids)} + 1);
    for (const zve::RowId row : ids) shown[row] = true;
    rows.filter([&](zve::RowId row) { return row < shown.size() && shown[row]; });
}

// Evaluates for each row that shows. False: the work was ended, or somebody moved the rows.
bool EachRow(const zve::Rows& rows, const RowIds& ids, const MayGoOn& goesOn,
             const std::function<void(long row)>& evaluate) {
    const auto count = static_cast<long>(ids.size());
    for (long row = 1; row <= count; ++row) {
        if (!goesOn() || row > rows.count() || rows.id(row) != ids[static_cast<std::size_t>(row) - 1])
            return false;
        evaluate(row);
    }
    return true;
}

struct Key {
    zve::Column values;  // in the order of the rows
    bool descending;
};

bool IsBefore(const std::vector<Key>& keys, std::uint32_t left, std::uint32_t right) {
    for (const Key& key : keys)
        if (const auto order = key.values.compare(left, right); order != 0)
            return (order < 0) != key.descending;
    return false;
}

}  // namespace

ShownRows::ShownRows(std::shared_ptr<zve::Rows> rows)
    : rows_(std::move(rows)),
      resets_(rows_->resets()),
      unarranged_(rows_->unarranged),
      shown_(IdsIn(*rows_)),
      hidden_(IdsIn(*rows_, zve::Buffer::Filtered)),
      deleted_(IdsIn(*rows_, zve::Buffer::Deleted)) {}

bool ShownRows::showAgain() const {
    if (rows_->resets() != resets_) return false;  // these are gone
    const std::unordered_set<zve::RowId> hidden(hidden_.begin(), hidden_.end());
    rows_->filter([&](zve::RowId row) { return !hidden.contains(row); });
    rows_->arrange(shown_);
    rows_->unarranged = unarranged_;
    return IdsIn(*rows_) == shown_ && rows_->count(zve::Buffer::Filtered) == std::ssize(hidden_) &&
           IdsIn(*rows_, zve::Buffer::Deleted) == deleted_;
}

bool IsSort(const Report& report, std::string_view text) {
    return std::ranges::all_of(zve::parseSort(text), [&](const ZVE_SORTKEY& key) {
        return Compile(report, key.expression, zve::Expression::Purpose::Value).has_value();
    });
}

bool IsFilter(const Report& report, std::string_view text) {
    return IsBlank(text) || Compile(report, text, zve::Expression::Purpose::Condition);
}

namespace {

// Keys for all rows that show. Each step is false when the work was ended: then nothing may move.
class Arranging {
  public:
    Arranging(Report& report, const MayGoOn& goesOn)
        : report_(report), goesOn_(goesOn), ids_(IdsIn(*report.rows)) {}

    // A group's key is that of its first row; level 0: each row has its own.
    bool addKey(const zve::Expression& expression, bool descending, int level = 0) {
        zve::Evaluator value(expression, report_.placement);
        return addKey(expression.type(), descending,
                      [&](long row) { return value.evaluate(level ? firstOf(level, row) : row); });
    }
    // Groups with the same key stay apart, in the order that they have.
    bool addPlace(int level) {
        return addKey(zve::Type::Long, false,
                      [&](long row) { return zve::Value(std::int64_t{firstOf(level, row)}); });
    }
    // The parts of a group share the place of the row that came first: people also type above all others. One
    // to which a person gave its group is younger than all others, though these may have waited in the
    // database.
    bool addOldestPlace(int level, const std::vector<int>& columns) {
        struct Oldest {
            std::pair<bool, zve::RowId> age;
            std::int64_t place;
        };
        std::unordered_map<std::string, Oldest> groups;
        std::vector<const Oldest*> groupOf;  // each row
        Oldest* group = nullptr;
        long part = 0;
        const bool complete = EachRow(*report_.rows, ids_, goesOn_, [&](long row) {
            const long first = firstOf(level, row);
            const zve::RowId id = report_.rows->id(row);
            const bool isGiven =
                std::ranges::any_of(columns, [&](int column) { return report_.rows->isGiven(id, column); });
            const Oldest own{{isGiven, id}, first};
            if (std::exchange(part, first) != first)
                group = &groups.try_emplace(report_.placement.groupValues(level, first), own).first->second;
            if (own.age < group->age) *group = own;
            groupOf.push_back(group);
        });
        return complete && addKey(zve::Type::Long, false, [&](long row) {
                   return zve::Value(groupOf[static_cast<std::size_t>(row) - 1]->place);
               });
    }
    void run() {
        std::vector<std::uint32_t> order(ids_.size());
        std::iota(order.begin(), order.end(), 0U);
        const auto before = [&](std::uint32_t left, std::uint32_t right) {
            return IsBefore(keys_, left, right);
        };
        if (!SortInSlices(order, before, goesOn_)) return;
        RowIds arranged(ids_.size());
        std::ranges::transform(order, arranged.begin(), [&](std::uint32_t number) { return ids_[number]; });
        report_.rows->arrange(arranged);
    }

  private:
    template <class ValueOf>
    bool addKey(zve::Type type, bool descending, const ValueOf& valueOf) {
        Key& key = keys_.emplace_back(Key{zve::Column(type), descending});
        return EachRow(*report_.rows, ids_, goesOn_, [&](long row) { key.values.append(valueOf(row)); });
    }
    long firstOf(int level, long row) const { return report_.placement.groupRows(level, row).first; }

    Report& report_;
    const MayGoOn& goesOn_;
    const RowIds ids_;
    std::vector<Key> keys_;
};

// Groups change places as wholes, and within the group around them.
bool SortGroups(Report& report, const MayGoOn& goesOn) {
    std::vector<ZVE_BAND> groups = zveGetBands(report.object.get());
    std::erase_if(groups, [](const ZVE_BAND& band) { return band.kind != ZVE_BANDKIND::GROUP_HEADER; });
    while (!groups.empty() && groups.back().group.sort.empty()) groups.pop_back();
    if (groups.empty()) return true;
    Arranging arranging(report, goesOn);
    for (const ZVE_BAND& band : groups) {
        for (const ZVE_SORTKEY& key : band.group.sort) {
            const auto expression = Compile(report, key.expression, zve::Expression::Purpose::Value);
            if (!expression) return false;
            if (!arranging.addKey(*expression, key.descending, band.level)) return true;
        }
        if (!arranging.addPlace(band.level)) return true;
    }
    arranging.run();
    return true;
}

}  // namespace

bool SortRows(Report& report, const std::vector<ZVE_SORTKEY>& keys, const MayGoOn& goesOn) {
    if (!keys.empty()) {
        Arranging arranging(report, goesOn);
        for (const ZVE_SORTKEY& key : keys) {
            const auto expression = Compile(report, key.expression, zve::Expression::Purpose::Value);
            if (!expression) return false;
            if (!arranging.addKey(*expression, key.descending)) return true;
        }
        arranging.run();
    }
    return SortGroups(report, goesOn);
}

void JoinGroups(Report& report, const std::vector<int>& columns, int deepest, const MayGoOn& goesOn) {
    Arranging arranging(report, goesOn);
    for (int level = 1; level <= deepest; ++level)
        if (!arranging.addOldestPlace(level, columns)) return;
    arranging.run();
}

bool FilterRows(Report& report, std::string_view condition, const MayGoOn& goesOn) {
    zve::Rows& rows = *report.rows;
    const bool all = IsBlank(condition);
    const auto expression =
        all ? std::nullopt : Compile(report, condition, zve::Expression::Purpose::Condition);
    if (!all && !expression) return false;
    // The condition is asked about rows that are shown.
    const RowIds before = IdsIn(rows);
    const bool hidesRows = rows.count(zve::Buffer::Filtered) > 0;
    if (hidesRows) rows.filter([](zve::RowId) { return true; });
    if (all) return true;
    zve::Evaluator holds(*expression, report.placement);
    RowIds found;
    const bool complete = EachRow(rows, IdsIn(rows), goesOn, [&](long row) {
        if (holds.isTrue(row)) found.push_back(rows.id(row));
    });
    if (complete || hidesRows) ShowOnly(rows, complete ? found : before);
    return true;
}

void ArrangeRows(Report& report, const MayGoOn& goesOn) {
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(report.object.get());
    FilterRows(report, header.filter, goesOn);
    SortRows(report, header.sort, goesOn);
}

void ArrangeAsArrived(zve::Rows& rows) {
    const RowIds shown = IdsIn(rows);
    RowIds all(shown.empty() ? 0 : std::size_t{std::ranges::max(shown)} + 1);
    std::iota(all.begin(), all.end(), 0U);
    rows.arrange(all);
}

}  // namespace control
