#include "control/layout/placement.h"

#include <algorithm>
#include <utility>

#include "control/layout/grow_and_slide.h"
#include "control/layout/pages.h"
#include "scope/meanwhile.h"

namespace control {
namespace {

// Answers the height of the band with these controls.
int FitInto(const Band& band, int room, std::span<Placed> controls, TextBreaker& breaker, HDC dc) {
    int needed = band.flows ? GrowAndSlide(breaker, dc, band, room, controls) : band.height;
    // What grows may stand out of the band that it was drawn in: a report's last rows and the lower part of a
    // picture belong there too. An empty text takes no room.
    for (const Placed& one : controls)
        if (one.item->grows && (one.inner || one.rect.bottom > one.rect.top))
            needed = std::max(needed, one.rect.bottom);
    if (band.fits) return needed;
    if (band.grows) return std::max(needed, band.height);
    // What grows in a band that doesn't ends with it, and covers nothing of the next one.
    for (Placed& one : controls)
        if (one.item->grows && one.rect.top < band.height)
            one.rect.bottom = std::min(one.rect.bottom, band.height);
    return band.height;
}

}  // namespace

Placement::Placement(Plan& plan) : plan_(plan), breaker_(ScreenResolution().cy) {
    finishSlots();
}

Placement::~Placement() {
    if (rows_) rows_->leave(this);
}

void Placement::show(std::shared_ptr<zve::Rows> rows) {
    if (rows_) rows_->leave(this);
    rows_ = std::move(rows);
    rows_->listen(this);
    rowsReordered();
}

void Placement::changed() {
    ++changes_;
    if (pages) pages->forget();
    trailersHeights_.clear();
    plan_.rowsChanged();
}

// ---- Rows become slots

void Placement::addRow(long row) {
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

void Placement::finishSlots() {
    heights_.append(designedHeight(heights_.count(), 0, true));
    settled_.push_back(false);
}

int Placement::designedHeight(long slot, std::size_t level, bool isEnd) const {
    int height = isEnd ? plan_.summary.height : plan_.detail.height;
    for (std::size_t each = level; each < plan_.groups.size(); ++each) {
        if (slot > 0) height += plan_.groups[each].trailer.height;
        if (!isEnd) height += plan_.groups[each].header.height;
    }
    return height;
}

// What happens between two slices may come back here, and isn't sliced itself.
void Placement::rowsAdded() {
    constexpr long kSlice = 8192;
    const std::function<void()> between = std::exchange(between_, nullptr);
    const auto end = [&] { return between ? std::min(taken_ + kSlice, rows_->count()) : rows_->count(); };
    addRowsUpTo(end());
    while (taken_ < rows_->count()) {
        between();
        addRowsUpTo(end());
    }
    between_ = between;
}

void Placement::addRowsUpTo(long last) {
    starts_.resize(plan_.groups.size());
    heights_.erase(heights_.count() - 1);
    settled_.pop_back();
    if (!firstRows_.empty()) settled_.back() = false;  // it may have had room for more rows
    const long before = taken_;
    taken_ = last;
    ++changes_;
    if (pages) pages->forget();
    trailersHeights_.clear();
    plan_.rowsAdded();
    for (long row = before + 1; row <= taken_; ++row) addRow(row);
    finishSlots();
}

void Placement::rowsReordered() {
    heights_ = {};
    settled_.clear();
    levels_.clear();
    starts_.clear();
    firstRows_.clear();
    taken_ = 0;
    changed();
    finishSlots();
    rowsAdded();
}

void Placement::cellChanged(long row, int column) {
    const bool isKey = std::ranges::any_of(plan_.groups, [&](const Group& group) {
        return std::ranges::any_of(
            group.by, [&](const Group::Key& key) { return key.column == column || key.expression; });
    });
    if (isKey) return rowsReordered();
    changed();
    settled_[static_cast<std::size_t>(slotOf(row))] = false;
    // Totals below it may be longer or shorter now.
    for (int level = 1; level <= static_cast<int>(starts_.size()); ++level)
        settled_[static_cast<std::size_t>(slotOf(groupRows(level, row).last + 1))] = false;
    settled_.back() = false;
}

// Rows may have arrived that nobody has told of yet.
void Placement::rowInserted(long row) {
    if (!plan_.groups.empty() || plan_.rowsPerDetail > 1 || rows_->count() != taken_ + 1)
        return rowsReordered();
    ++taken_;
    changed();
    heights_.insert(row - 1, plan_.detail.height);
    settled_.insert(settled_.begin() + row - 1, false);
}

void Placement::rowRemoved(long row) {
    if (!plan_.groups.empty() || plan_.rowsPerDetail > 1 || rows_->count() != taken_ - 1)
        return rowsReordered();
    --taken_;
    changed();
    heights_.erase(row - 1);
    settled_.erase(settled_.begin() + row - 1);
}

long Slots::firstRow(long slot) const {
    if (isEnd(slot)) return taken_ + 1;
    return firstRows_.empty() ? slot + 1 : firstRows_[static_cast<std::size_t>(slot)];
}

long Placement::lastRow(long slot) const {
    return std::min(firstRow(slot + 1) - 1, taken_);
}

long Slots::slotOf(long row) const {
    if (firstRows_.empty() || row > taken_) return std::clamp(row - 1, 0L, heights_.count() - 1);
    return std::ranges::upper_bound(firstRows_, row) - firstRows_.begin() - 1;
}

// ---- Rows that only began by themselves

bool Placement::leaveOutBegun() {
    if (isFilled_) return false;
    const bool isKnown = filled_ && filled_->changes == changes_;
    if (!isKnown) filled_ = Filled{changes_, rows_->untouched(), {}, {}};
    const std::vector<long>& begun = filled_->begun;
    if (begun.empty() || std::ssize(begun) == rows_->count()) return false;
    for (long row = 1; !isKnown && row <= rows_->count(); ++row)
        if (!std::ranges::binary_search(begun, row)) filled_->rows.push_back(rows_->id(row));
    exchangeFilled();
    if (isKnown) return true;
    const scope::Meanwhile sameRows(changes_, changes_);
    const scope::Meanwhile atOnce(between_, nullptr);
    const scope::Meanwhile keptPages(pages, nullptr);
    rowsReordered();
    return true;
}

void Placement::takeInBegun() {
    exchangeFilled();
}

void Placement::exchangeFilled() {
    rows_->exchangeShown(filled_->rows);
    std::swap(static_cast<Slots&>(*this), filled_->places);
    isFilled_ = !isFilled_;
    plan_.rowsChanged();
}

bool Placement::leavesOut() const {
    return !isFilled_ && filled_ && filled_->changes == changes_ && !filled_->rows.empty();
}

const Slots& Placement::onPaper() const {
    return leavesOut() ? filled_->places : *this;
}

long Placement::numberOnPaper(long row) const {
    if (!leavesOut()) return row;
    return row - (std::ranges::lower_bound(filled_->begun, row) - filled_->begun.begin());
}

long Placement::fromPaper(long row) const {
    for (const long begun : leavesOut() ? std::span(filled_->begun) : std::span<const long>())
        row += begun <= row;
    return row;
}

// ---- What expressions ask for

zve::Value Placement::value(const zve::Reference& reference, long row) const {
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
    const bool exists =
        row >= 1 && row <= taken_ && reference.index >= 1 && reference.index <= rows_->columnCount();
    return exists ? rows_->value(row, reference.index) : zve::Value();
}

zve::PagePosition Placement::pagePosition(long row) const {
    if (page) return *page;
    if (around_.placement) return around_.placement->pagePosition(around_.row);
    if (!pages) return {};
    if (!pages->made()) pages->miss();
    return pages->reachesRow(row) ? pages->position(pages->pageOf(row), 1) : zve::PagePosition();
}

zve::RowRange Placement::pageRows(long row) const {
    if (rowsOnPage) return *rowsOnPage;
    if (pages && !pages->made()) pages->miss();
    return pages && pages->reachesRow(row) ? pages->rowsBegunOn(pages->pageOf(row))
                                           : zve::RowRange{1, taken_};
}

// ---- Slots become places

std::size_t Placement::levelOf(long slot) const {
    return isEnd(slot) || plan_.groups.empty() ? 0 : levels_[static_cast<std::size_t>(slot)];
}

// The bands of a slot from top to bottom, each with the rows that it speaks of: first those of the rows
// before.
template <class Each>
void Placement::trailers(long slot, const Each& each) {
    const long row = firstRow(slot) - 1;
    if (row < 1) return;
    for (std::size_t level = plan_.groups.size(); level-- > levelOf(slot);)
        each(plan_.groups[level].trailer, zve::RowRange{row, row});
}

template <class Each>
void Placement::body(long slot, const Each& each) {
    if (isEnd(slot)) return each(plan_.summary, zve::RowRange{taken_, taken_});
    const zve::RowRange rows{firstRow(slot), lastRow(slot)};
    for (std::size_t level = levelOf(slot); level < plan_.groups.size(); ++level)
        each(plan_.groups[level].header, zve::RowRange{rows.first, rows.first});
    each(plan_.detail, rows);
}

int Placement::settle(HDC dc, long slot) {
    if (settled_[static_cast<std::size_t>(slot)]) return heights_.height(slot);
    int height = trailersHeight(dc, slot);
    body(slot, [&](Band& band, zve::RowRange rows) { height += heightOf(dc, band, rows); });
    settled_[static_cast<std::size_t>(slot)] = true;
    if (height != heights_.height(slot)) heights_.set(slot, height);
    return height;
}

int Placement::settleAll(HDC dc) {
    const auto first = std::ranges::find(settled_, false) - settled_.begin();
    for (long slot = first; slot < heights_.count(); ++slot) settle(dc, slot);
    constexpr std::int64_t kHighest = 1'000'000'000;  // among other controls
    return static_cast<int>(std::min(heights_.total(), kHighest));
}

// A row begins below the trailers and headers of its slot.
long Placement::firstRowFrom(HDC dc, int y) {
    if (y <= 0) return 1;
    const auto [slot, top] = heights_.at(y);
    if (isEnd(slot)) return taken_ + 1;
    const int row = heightOf(dc, plan_.detail, zve::RowRange{firstRow(slot), lastRow(slot)});
    return firstRow(top + heights_.height(slot) - row < y ? slot + 1 : slot);
}

zve::RowRange Placement::rowsBegunIn(HDC dc, const Span& part) {
    settleAll(dc);
    return {firstRowFrom(dc, part.begin), firstRowFrom(dc, part.end) - 1};
}

int Placement::heightOf(HDC dc, Band& band, long row) {
    return heightOf(dc, band, {row, row});
}

int Placement::heightOf(HDC dc, Band& band, zve::RowRange rows) {
    if (!band.hasOwnHeights()) return band.height;
    // To know how high the reports within are, nobody needs their rows.
    const scope::Meanwhile nothing(reach, {.bottom = Reach().top});
    const scope::Meanwhile measuring(isMeasuring_, true);
    std::vector<Placed> measured;
    return arrange(dc, band, rows, 0, measured);
}

int Placement::trailersHeight(HDC dc, long slot) {
    if (const auto known = trailersHeights_.find(slot); known != trailersHeights_.end()) return known->second;
    int height = 0;
    bool isMeasured = false;
    trailers(slot, [&](Band& band, zve::RowRange rows) {
        height += heightOf(dc, band, rows);
        isMeasured |= band.hasOwnHeights();
    });
    if (isMeasured) trailersHeights_[slot] = height;
    return height;
}

void Placement::place(HDC dc, long slot, int top, std::vector<Placed>& placed, bool first) {
    const scope::Meanwhile repeats(showsRepeats_, first);
    const auto add = [&](Band& band, zve::RowRange rows) { top += arrange(dc, band, rows, top, placed); };
    trailers(slot, add);
    body(slot, add);
}

int Placement::blockHeight(HDC dc, long block) {
    return settle(dc, block) - trailersHeight(dc, block) + (isEnd(block) ? 0 : trailersHeight(dc, block + 1));
}

void Placement::placeBlock(HDC dc, long block, int top, std::vector<Placed>& placed, bool first) {
    const scope::Meanwhile repeats(showsRepeats_, first);
    const Span part = partOnPage ? partOnPage(block) : Span();
    const scope::Meanwhile onPage(
        reach.page, partOnPage ? std::optional(Span{top + part.begin, top + part.end}) : std::nullopt);
    const auto add = [&](Band& band, zve::RowRange rows) { top += arrange(dc, band, rows, top, placed); };
    body(block, add);
    if (!isEnd(block)) trailers(block + 1, add);
}

int Placement::placeBand(HDC dc, Band& band, long row, int top, std::vector<Placed>& placed) {
    if (taken_ > 0 && row > taken_) return arrangeWithSummary(dc, band, top, placed);
    row = std::min(row, taken_);  // there may be none to speak of
    return arrange(dc, band, {row, row}, top, placed);
}

void Placement::breakText(HDC dc, Placed& one) {
    if (one.look.font && !one.look.text.empty()) breaker_.breakText(dc, one.look, one.rect);
}

bool Placement::hasRoomForText(HDC dc, const Placed& one) {
    if (!one.look.font || one.look.text.empty()) return true;
    const int height = one.rect.bottom - one.rect.top;
    const int needed = breaker_.textSize(dc, one.look, one.rect.right - one.rect.left).cy;
    return needed <= height + breaker_.lineHeight(dc, one.look) / 2;
}

// ---- Where they stand

bool Placement::isElsewhere(const Item& item) const {
    constexpr int kStandsOut = 16;  // borders, and the last letter of a text
    if (!sheet || !item.hasFixedPlace || item.fillsDisplay || item.kind == ZVE_CONTROLKIND::REPORT)
        return false;
    const auto [left, right] = std::minmax(item.usual().place.left, item.usual().place.right);
    return !sheet->shows(left - kStandsOut, right + kStandsOut);
}

int Placement::firstSheetEnd() const {
    return sheet ? sheet->firstEnd : reach.firstSheetEnd;
}

// In the window too the summary, and what stands around it alone, speaks of the page on which it will stand,
// which may be one of its own.
int Placement::arrangeWithSummary(HDC dc, Band& band, int top, std::vector<Placed>& placed) {
    const zve::RowRange last{taken_, taken_};
    if (page || !pages || !pages->made()) return arrange(dc, band, last, top, placed);
    const long own = pages->pageOf(taken_ + 1);
    const scope::Meanwhile onIt(page, pages->position(own, 1));
    const scope::Meanwhile withItsRows(rowsOnPage, pages->rowsBegunOn(own));
    return arrange(dc, band, last, top, placed);
}

// Adds the band's ground and controls, and answers the height that it then has.
int Placement::arrange(HDC dc, Band& band, zve::RowRange rows, int top, std::vector<Placed>& placed) {
    if (&band == &plan_.summary && !page && pages && pages->made())
        return arrangeWithSummary(dc, band, top, placed);
    const std::size_t ground = placed.size();
    const auto add = [&]() -> Placed& {
        Placed& one = placed.emplace_back();
        one.plan = &plan_;
        one.band = &band;
        return one;
    };
    add();
    for (Item& item : band.items) {
        const long row = item.column ? rows.first + item.rowInDetail - 1 : rows.first;
        if (item.column && item.rowInDetail > 1 && row > rows.last) continue;
        const bool staysWhole = reach.whole && !band.flows && band.height <= reach.whole;
        if (staysWhole && item.kind != ZVE_CONTROLKIND::REPORT) continue;
        const bool makesHeight = band.flows && (band.slides || !item.isStill);
        if (!makesHeight && (isMeasuring_ || isElsewhere(item))) continue;
        const Form& form = item.in(row);
        if (!form.visible) continue;
        Placed& one = add();
        one.item = &item;
        one.row = row;
        one.rect = form.place;
        one.look = form.look;
        one.look.inMiddle = band.isForm;
        one.firstSheetEnd = firstSheetEnd();
        say(item, form, row, one);
        if (item.kind == ZVE_CONTROLKIND::REPORT && inner) one.inner = inner(item, row);
        SIZE room{one.rect.right - one.rect.left, one.rect.bottom - one.rect.top};
        // A flat strip that may grow is no room for a graph.
        if (one.inner && item.grows && one.inner->fillsItsRoom()) room.cy = std::max(room.cy, room.cx / 3);
        if (one.inner) one.needed = one.inner->height(dc, room);
    }
    if (label) {
        for (std::size_t i = ground + 1; i < placed.size(); ++i)
            if (placed[i].item->holdsText() && placed[i].rect.left < label->cx)
                placed[i].rect.right = std::min(placed[i].rect.right, label->cx);
        ShareLines(breaker_, dc, label->cx, std::span(placed).subspan(ground + 1));
    }
    const int room = label ? std::min<int>(band.height, label->cy) : band.height;
    const int height = FitInto(band, room, std::span(placed).subspan(ground + 1), breaker_, dc);
    if (label)
        placed.erase(
            std::remove_if(placed.begin() + static_cast<std::ptrdiff_t>(ground) + 1, placed.end(),
                           [&](Placed& one) { return one.item->holdsText() && !endAtLabel(dc, one); }),
            placed.end());
    const std::span<Placed> own = std::span(placed).subspan(ground + 1);
    for (Placed& one : own) OffsetRect(&one.rect, 0, top);
    for (Placed& one : own) {
        if (one.item->fillsDisplay && display.cx > 0 && display.cy > 0)
            one.rect = {0, top, display.cx, top + display.cy};
        if (one.item->graph) drawGraph(one);
    }
    placed[ground].row = rows.first;
    placed[ground].rect = {0, top, 0, top + height};
    placed[ground].look.textColor = band.colorIn(rows.first);
    for (std::size_t i = ground + 1, end = placed.size(); i < end; ++i)
        if (placed[i].inner) placeInner(dc, Placed(placed[i]), placed);
    return height;
}

// As everywhere, half a line shows whole.
bool Placement::endAtLabel(HDC dc, Placed& text) {
    RECT& rect = text.rect;
    const int line = text.look.font ? breaker_.lineHeight(dc, text.look) : 0;
    if (rect.left >= label->cx || rect.top + line / 2 > label->cy) return false;
    rect.right = std::min(rect.right, label->cx);  // it may have slid there from outside
    rect.bottom = std::min(rect.bottom, label->cy);
    return true;
}

RECT Placed::entry() const {
    if (rect.top != rect.bottom) return rect;
    const RECT& designed = item->in(row).place;
    return {rect.left, rect.top, rect.right, rect.top + designed.bottom - designed.top};
}

bool Placed::fillsDisplay() const {
    return item && item->fillsDisplay && !isWithin;
}

void Placement::drawGraph(Placed& one) const {
    const SIZE size{one.rect.right - one.rect.left, one.rect.bottom - one.rect.top};
    one.graph = one.item->graph->draw(one.item->in(one.row).graph, one.row, size);
}

// What doesn't fit into a report's control is left out, row by row.
void Placement::placeInner(HDC dc, const Placed& report, std::vector<Placed>& placed) {
    const auto before = static_cast<std::ptrdiff_t>(placed.size());
    const scope::Meanwhile sameSheet(reach.firstSheetEnd, firstSheetEnd() - report.rect.left);
    report.inner->place(dc, {report.rect.left, report.rect.top}, reach, placed);
    for (auto one = placed.begin() + before; one != placed.end(); ++one) {
        if (!one->band) one->band = report.band;
        one->isWithin = true;
    }
    const auto outside = std::remove_if(placed.begin() + before, placed.end(), [&](const Placed& one) {
        return std::max(one.rect.top, one.rect.bottom) > report.rect.bottom;
    });
    placed.erase(outside, placed.end());
}

void Placement::eachReport(const std::function<void(const Item& item, long row)>& each) {
    const auto tell = [&](const Band& band, zve::RowRange rows) {
        for (const Item& item : band.items)
            if (item.kind == ZVE_CONTROLKIND::REPORT) each(item, rows.first);
    };
    for (const Band& header : plan_.headers) tell(header, {1, 1});
    for (long slot = 0; slot < heights_.count(); ++slot) {
        trailers(slot, tell);
        body(slot, tell);
    }
    tell(plan_.footer, {1, 1});
}

}  // namespace control
