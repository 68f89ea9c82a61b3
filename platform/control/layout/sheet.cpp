#include "control/layout/sheet.h"

#include <algorithm>

#include "control/layout/flow.h"
#include "engine/format/display_format.h"

namespace control {

Sheet::Sheet(Plan& plan) : plan_(plan), ruler_(ScreenResolution().cy) {
    finishSlots();
}

Sheet::~Sheet() {
    if (rows_) rows_->leave(this);
}

void Sheet::show(std::shared_ptr<zve::Rows> rows) {
    if (rows_) rows_->leave(this);
    rows_ = std::move(rows);
    rows_->listen(this);
    rowsReordered();
}

// ---- Rows become slots

bool Sheet::differs(const Group::Key& key, long row) const {
    if (key.column)
        return rows_->column(key.column).compare(rows_->id(row), rows_->id(row - 1)) !=
               std::strong_ordering::equal;
    const zve::Value before = key.expression->evaluate(row - 1), now = key.expression->evaluate(row);
    if (zve::isNull(before) || zve::isNull(now)) return zve::isNull(before) != zve::isNull(now);
    return zve::compare(before, now) != std::strong_ordering::equal;
}

int Sheet::levelAt(long row) const {
    const int deepest = static_cast<int>(plan_.groups.size());
    if (row == 1) return 0;
    for (int level = 0; level < deepest; ++level)
        for (const Group::Key& key : plan_.groups[static_cast<std::size_t>(level)].by)
            if (differs(key, row)) return level;
    return deepest;
}

void Sheet::takeRow(long row) {
    const int level = plan_.groups.empty() ? 0 : levelAt(row);
    const bool beginsGroup = level < static_cast<int>(plan_.groups.size());
    if (plan_.rowsPerDetail > 1) {
        const bool hasRoom = !firstRows_.empty() && row < firstRows_.back() + plan_.rowsPerDetail;
        if (hasRoom && !beginsGroup) return;
        firstRows_.push_back(row);
    }
    if (!plan_.groups.empty()) levels_.push_back(static_cast<std::uint8_t>(level));
    for (std::size_t each = static_cast<std::size_t>(level); each < starts_.size(); ++each)
        starts_[each].push_back(row);
    heights_.append(designedHeight(heights_.count(), static_cast<std::size_t>(level), false));
    settled_.push_back(false);
}

void Sheet::finishSlots() {
    heights_.append(designedHeight(heights_.count(), 0, true));
    settled_.push_back(false);
}

int Sheet::designedHeight(long slot, std::size_t level, bool isEnd) const {
    int height = isEnd ? plan_.summary.height : plan_.detail.height;
    for (std::size_t each = level; each < plan_.groups.size(); ++each) {
        if (slot > 0) height += plan_.groups[each].trailer.height;
        if (!isEnd) height += plan_.groups[each].header.height;
    }
    return height;
}

void Sheet::rowsAdded() {
    starts_.resize(plan_.groups.size());
    heights_.erase(heights_.count() - 1);
    settled_.pop_back();
    if (!firstRows_.empty()) settled_.back() = false;  // it may have had room for more rows
    const long before = taken_;
    taken_ = rows_->count();
    plan_.rowsAdded();
    for (long row = before + 1; row <= taken_; ++row) takeRow(row);
    finishSlots();
}

void Sheet::rowsReordered() {
    heights_ = {};
    settled_.clear();
    levels_.clear();
    starts_.clear();
    firstRows_.clear();
    taken_ = 0;
    plan_.rowsChanged();
    finishSlots();
    rowsAdded();
}

void Sheet::cellChanged(long row, int column) {
    const bool isKey = std::ranges::any_of(plan_.groups, [&](const Group& group) {
        return std::ranges::any_of(
            group.by, [&](const Group::Key& key) { return key.column == column || key.expression; });
    });
    if (isKey) return rowsReordered();
    plan_.rowsChanged();
    settled_[static_cast<std::size_t>(slotOf(row))] = false;
}

void Sheet::rowInserted(long row) {
    if (!plan_.groups.empty() || plan_.rowsPerDetail > 1) return rowsReordered();
    ++taken_;
    plan_.rowsChanged();
    heights_.insert(row - 1, plan_.detail.height);
    settled_.insert(settled_.begin() + row - 1, false);
}

void Sheet::rowRemoved(long row) {
    if (!plan_.groups.empty() || plan_.rowsPerDetail > 1) return rowsReordered();
    --taken_;
    plan_.rowsChanged();
    heights_.erase(row - 1);
    settled_.erase(settled_.begin() + row - 1);
}

long Sheet::firstRow(long slot) const {
    if (slot >= heights_.count() - 1) return taken_ + 1;
    return firstRows_.empty() ? slot + 1 : firstRows_[static_cast<std::size_t>(slot)];
}

long Sheet::lastRow(long slot) const {
    return std::min(firstRow(slot + 1) - 1, taken_);
}

long Sheet::slotOf(long row) const {
    if (firstRows_.empty() || row > taken_) return std::clamp(row - 1, 0L, heights_.count() - 1);
    return std::ranges::upper_bound(firstRows_, row) - firstRows_.begin() - 1;
}

// ---- What expressions ask for

zve::Value Sheet::value(const zve::Reference& reference, long row) const {
    const auto evaluated = [&](const auto& evaluators) -> zve::Value {
        const auto found = evaluators.find(reference.index);
        return found == evaluators.end() || !found->second ? zve::Value() : found->second->evaluate(row);
    };
    switch (reference.kind) {
        case zve::Reference::Kind::Argument: {
            const auto index = static_cast<std::size_t>(reference.index);
            return index < arguments.size() ? arguments[index] : zve::Value();
        }
        case zve::Reference::Kind::Computed:
            return evaluated(plan_.fields);
        case zve::Reference::Kind::Column:
            break;
    }
    if (plan_.columns.contains(reference.index)) return evaluated(plan_.columns);
    const bool exists = row >= 1 && row <= taken_ && reference.index <= rows_->columnCount();
    return exists ? rows_->value(row, reference.index) : zve::Value();
}

zve::RowRange Sheet::groupRows(int level, long row) const {
    if (level < 1 || static_cast<std::size_t>(level) > starts_.size()) return {1, taken_};
    const auto& starts = starts_[static_cast<std::size_t>(level) - 1];
    const auto next = std::ranges::upper_bound(starts, row);
    if (next == starts.begin()) return {};
    return {next[-1], next == starts.end() ? taken_ : *next - 1};
}

// ---- Slots become places

// The bands of a slot from top to bottom, each with the rows that it speaks of.
template <class Each>
void Sheet::bands(long slot, const Each& each) {
    const bool isEnd = slot == heights_.count() - 1;
    const std::size_t deepest = plan_.groups.size();
    const std::size_t first = isEnd || !deepest ? 0 : levels_[static_cast<std::size_t>(slot)];
    const zve::RowRange rows{firstRow(slot), lastRow(slot)};
    if (rows.first > 1)
        for (std::size_t level = deepest; level-- > first;)
            each(plan_.groups[level].trailer, zve::RowRange{rows.first - 1, rows.first - 1});
    if (isEnd) return each(plan_.summary, zve::RowRange{taken_, taken_});
    for (std::size_t level = first; level < deepest; ++level)
        each(plan_.groups[level].header, zve::RowRange{rows.first, rows.first});
    each(plan_.detail, rows);
}

int Sheet::settle(HDC dc, long slot) {
    if (settled_[static_cast<std::size_t>(slot)]) return heights_.height(slot);
    int height = 0;
    bands(slot, [&](Band& band, zve::RowRange rows) {
        height += band.fits && band.flows ? arrange(dc, band, rows, 0, nullptr) : band.height;
    });
    settled_[static_cast<std::size_t>(slot)] = true;
    if (height != heights_.height(slot)) heights_.set(slot, height);
    return height;
}

void Sheet::place(HDC dc, long slot, int top, std::vector<Placed>& placed, bool first) {
    showsRepeats_ = first;
    bands(slot, [&](Band& band, zve::RowRange rows) { top += arrange(dc, band, rows, top, &placed); });
    showsRepeats_ = false;
}

int Sheet::placeBand(HDC dc, Band& band, long row, int top, std::vector<Placed>& placed) {
    return arrange(dc, band, {row, row}, top, &placed);
}

// ---- What they say

bool Sheet::repeats(const Item& item, long row) const {
    if (!item.hidesRepeats || showsRepeats_ || row < 2) return false;
    const auto begins = [&](const std::vector<long>& starts) {
        return std::ranges::binary_search(starts, row);
    };
    if (std::ranges::any_of(starts_, begins)) return false;
    return rows_->column(item.column).compare(rows_->id(row), rows_->id(row - 1)) ==
           std::strong_ordering::equal;
}

void Sheet::sayColumn(const Item& item, const Form& form, long row, Placed& placed) const {
    looks::Look& look = placed.look;
    const zve::Value value = this->value({zve::Reference::Kind::Column, item.column}, row);
    const int code = item.codes ? item.codes->find(value) : -1;
    if (item.editStyle & kCheckBoxStyle && item.codes) {
        look.text = item.codes->entries().front().display;
        look.chosen = code;
    } else if (item.editStyle & kRadioButtonsStyle && item.codes) {
        for (const zve::Code& each : item.codes->entries()) look.items.push_back(each.display);
        look.chosen = code;
    } else if (item.showsPicture) {
        look.pictureFile = zve::plainText(value);
    } else if (repeats(item, row)) {
        look.text.clear();
    } else if (code >= 0 && item.showsCodes) {
        look.text = item.codes->entries()[static_cast<std::size_t>(code)].display;
    } else {
        zve::ShownValue shown = zve::show(value, form.format);
        look.text = item.hidesText ? std::string(shown.text.size(), '*') : std::move(shown.text);
        if (shown.color) look.textColor = *shown.color;
    }
}

void Sheet::say(const Item& item, const Form& form, long row, Placed& placed) const {
    if (item.kind == ZVE_CONTROLKIND::COLUMN) {
        sayColumn(item, form, row, placed);
    } else if (item.kind == ZVE_CONTROLKIND::COMPUTE && item.value) {
        zve::ShownValue shown = zve::show(item.value->evaluate(row), form.format);
        placed.look.text = std::move(shown.text);
        if (shown.color) placed.look.textColor = *shown.color;
    }
}

// ---- Where they stand

int Sheet::arrange(HDC dc, Band& band, zve::RowRange rows, int top, std::vector<Placed>* placed) {
    std::vector<Placed> own;
    for (Item& item : band.items) {
        const long row = item.column ? rows.first + item.rowInDetail - 1 : rows.first;
        if (item.column && item.rowInDetail > 1 && row > rows.last) continue;
        const Form& form = item.in(row);
        if (!form.visible) continue;
        Placed& one = own.emplace_back(Placed{&band, &item, row, form.place, form.look});
        say(item, form, row, one);
    }
    const int needed = band.flows ? Flow(ruler_, dc, band, own) : band.height;
    const int height = band.fits ? needed : band.height;
    if (!placed) return height;
    Placed& ground = placed->emplace_back(Placed{&band, nullptr, rows.first, {0, top, 0, top + height}, {}});
    ground.look.textColor = band.colorIn(rows.first);
    for (Placed& one : own) {
        OffsetRect(&one.rect, 0, top);
        placed->push_back(std::move(one));
    }
    return height;
}

}  // namespace control
