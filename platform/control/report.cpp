#include "control/report.h"

#include <algorithm>
#include <limits>
#include <map>
#include <optional>
#include <set>
#include <utility>

#include "control/data/kept_rows.h"
#include "control/data/saved_rows.h"
#include "control/layout/measuring.h"
#include "control/richtext/rich_text.h"
#include "engine/access/scope.h"
#include "engine/object/column_type.h"
#include "engine/object/processing.h"
#include "engine/source/saved_rows_refit.h"
#include "scope/meanwhile.h"

namespace control {
namespace {

constexpr zve::RowId kNoRow = ~zve::RowId{0};

// Null: some only tell the page that they stand on, or the day.
std::optional<zve::Expression> DiffersByRow(const Item& item, const zve::Scope& scope) {
    if (!item.value || item.name.empty() || !item.usual().visible) return std::nullopt;
    std::string error;
    auto expression = zve::Expression::compile(item.control().value("expression"), scope, error);
    const bool differs = expression && (!expression->references().empty() || expression->isCallOf("getRow"));
    return differs ? std::move(expression) : std::nullopt;
}

// What a computed field of a crosstab belongs to; empty: to the whole row, or to several values.
// Fields are known by their places in the object.
std::string ValuesAcross(const zve::Expression& field, const std::vector<ShownColumn>& columns,
                         const std::map<int, std::string>& acrossOfFields) {
    std::set<std::string> across;
    for (const zve::Reference& used : field.references()) {
        const auto other = acrossOfFields.find(used.index);
        if (used.kind == zve::Reference::Kind::Computed && other != acrossOfFields.end())
            across.insert(other->second);
        const auto column = std::ranges::find(columns, used.index, &ShownColumn::number);
        if (used.kind == zve::Reference::Kind::Column && column != columns.end())
            across.insert(column->across);
    }
    across.erase("");
    return across.size() == 1 ? *across.begin() : std::string();
}

// Behind the name of a repeated field stands a number, so that expressions can tell it from the first one.
std::string HeadingOver(const std::string& field, const std::string& across,
                        const std::vector<ShownColumn>& before) {
    if (across.empty()) return field;
    const std::size_t end = field.find_last_not_of("0123456789");
    const bool isNumbered = end != field.npos && field[end] == '_' && end + 1 < field.size();
    const std::string first = isNumbered ? field.substr(0, end) : field;
    const bool isRepeated = std::ranges::any_of(before, [&](const ShownColumn& column) {
        return column.field == first && !column.across.empty() && column.across != across;
    });
    return across + ' ' + (isRepeated ? first : field);
}

}  // namespace

std::shared_ptr<zve::Rows> EmptyRows(const zve::Object& object) {
    std::vector<zve::ColumnType> types;
    for (std::size_t number = 1; number <= object.tableColumnCount(); ++number)
        types.push_back(zve::columnType(object.tableColumn(static_cast<long>(number))->value("type")));
    return std::make_shared<zve::Rows>(types);
}

Report::Report(Object made) : placement(plan), pages(placement, plan) {
    placement.pages = &pages;
    placement.inner = [this](const Item& item, long row) { return inner(item, row); };
    become(std::move(made));
}

void Report::become(Object made) {
    const Object former = std::exchange(object, std::move(made));  // which the plan still names
    rows = EmptyRows(object->object);
    if (!zve::keepsSourceRows(object->object)) ReadSavedRows(object->object, *rows, [] { return true; });
    if (isComposite()) rows->arrived();
    richText.reset();  // what was written there belonged to other rows
    forgetNested();
    placement.show(rows);
    planAnew();
    RestoreKept(*this, [] { return true; });
}

void Report::addSavedRows(const std::function<bool()>& goesOn) {
    ReadSavedRows(object->object, *rows, goesOn);
    rows->tellArrived();
    // Who asks for the object's header copies all its texts, and this one is long.
    std::string text = std::exchange(object->object.savedRows, {});
    RestoreKept(*this, goesOn);
    object->object.savedRows = std::move(text);
}

void Report::planAnew() {
    plan.make(*object, placement);
    for (const auto& [place, inner] : nested_) planFor(place.control, *inner);
    if (plan.isRichText) {
        auto made = std::make_shared<RichText>(*object, placement, plan, PaperOf(*object).width());
        if (richText) made->reuseWritten(*richText), made->reuseLaid(*richText);
        richText = std::move(made);
        pages.prepareMore = [this](HDC dc, long row) { return richText->layOutMore(dc, row); };
        return richTextWritten();
    }
    nestedArrived();
}

void Report::richTextWritten() {
    const Measuring dc;
    plan.headers.front().height = richText->report(RichText::Header, 1)->height(dc, {});
    plan.footer.height = richText->report(RichText::Footer, 1)->height(dc, {});
    placement.rowsReordered();
}

InnerReport* Report::inner(const Item& item, long row) {
    if (richText) {
        const bool isDetail = &item == plan.detail.items.data();
        const bool isFooter = &item == plan.footer.items.data();
        return richText->report(isDetail   ? RichText::Detail
                                : isFooter ? RichText::Footer
                                           : RichText::Header,
                                row);
    }
    Report* nested = nestedIn(row, item.name);
    if (nested) nested->placement.standIn(placement, row);
    return nested;
}

void Report::nestedArrived() {
    fitPageBands();
    placement.rowsReordered();
}

// As high as the reports in them, but most of a page is for rows.
void Report::fitPageBands() {
    cutShort_.clear();
    const auto fit = [&](Band& band) {
        const auto grows = [](const Item& item) {
            return item.kind == ZVE_CONTROLKIND::REPORT && item.grows;
        };
        const auto growing = std::ranges::find_if(band.items, grows);
        if (growing == band.items.end()) return;
        const Measuring dc;
        band.height = band.designedHeight;
        band.fits = true;
        const int needed = placement.heightOf(dc, band, 1);
        band.fits = false;
        band.height = std::clamp(needed, band.designedHeight,
                                 std::max(PaperOf(*object).height() / 3, band.designedHeight));
        if (needed > band.height && cutShort_.empty()) cutShort_ = growing->name;
    };
    for (Band& header : plan.headers) fit(header);
    fit(plan.footer);
}

std::string Report::objectionWithin() const {
    std::string why = missingReports.objection();
    eachNested([&](long, const std::string&, const Report& inner) {
        if (why.empty()) why = inner.objection();
    });
    return why;
}

std::string Report::objection() const {
    std::string why = rows->missing.objection();
    return why.empty() ? objectionWithin() : why;
}

std::string Report::reportCutShort() const {
    if (!cutShort_.empty()) return cutShort_;
    for (const auto& [place, inner] : nested_)
        if (std::string name = inner->reportCutShort(); !name.empty()) return name;
    return {};
}

bool Report::canShow(const zve::Rows& others) const {
    return std::ranges::all_of(zve::filledColumns(object->object), [&](int column) {
        return column <= others.columnCount() && others.column(column).type() == rows->column(column).type();
    });
}

void Report::share(std::shared_ptr<zve::Rows> others) {
    rows = std::move(others);
    placement.show(rows);
}

void Report::become(Object made, std::shared_ptr<zve::Rows> others) {
    const Object former = std::exchange(object, std::move(made));
    nested_.clear();
    plan.make(*object, placement);
    share(std::move(others));
}

bool Report::isComposite() const {
    return zve::processingOf(object->object) == zve::Processing::Composite;
}

std::vector<ShownColumn> Report::shownColumns() const {
    constexpr std::uint8_t kAnyDecimals = std::numeric_limits<std::uint8_t>::max();
    std::vector<ShownColumn> columns = crosstabColumns;
    if (columns.empty())
        for (ZVE_COLUMN& column : zveGetColumns(object.get())) columns.push_back({std::move(column)});
    const zve::ObjectScope scope(*object);
    std::map<int, std::string> acrossOfFields;
    for (const Item& item : plan.detail.items) {
        const auto expression = DiffersByRow(item, scope);
        if (!expression) continue;
        const std::string across = ValuesAcross(*expression, crosstabColumns, acrossOfFields);
        acrossOfFields[static_cast<int>(&item.control() - object->object.elements.data())] = across;
        const std::string heading = HeadingOver(item.name, across, columns);
        ShownColumn& field = columns.emplace_back();
        field.field = item.name;
        field.name = heading;
        field.across = across;
        field.type = static_cast<std::uint8_t>(item.type);
        field.length = zve::kAnyLength;
        field.decimals = kAnyDecimals;
    }
    return columns;
}

bool Report::isOfGroup(const std::string& control) const {
    const auto level = plan.reportLevels.find(control);
    return level != plan.reportLevels.end() && level->second > 0;
}

bool Report::isOfMany(const std::string& control) const {
    return plan.reportLevels.contains(control);
}

Report::Place Report::placeOf(long row, const std::string& control) const {
    const auto level = plan.reportLevels.find(control);
    const bool isOfAll = level != plan.reportLevels.end() && level->second == 0;
    if (isOfAll || row < 1 || row > rows->count()) return {control, {}, kNoRow};
    return {control, isOfGroup(control) ? placement.groupValues(level->second, row) : std::string(),
            rows->id(row)};
}

Report::Nested::const_iterator Report::findNested(long row, const std::string& control) const {
    const Place place = placeOf(row, control);
    auto found = nested_.find(place);
    // Another row of the group may have been the first one when it was retrieved.
    if (found == nested_.end() && !place.group.empty()) {
        found = nested_.lower_bound({control, place.group, 0});
        if (found != nested_.end() && (found->first.control != control || found->first.group != place.group))
            found = nested_.end();
    }
    return found;
}

Report* Report::nestedIn(long row, const std::string& control) const {
    const auto found = findNested(row, control);
    return found == nested_.end() ? nullptr : found->second.get();
}

std::unique_ptr<Report> Report::releaseNested(long row, const std::string& control) {
    const auto found = findNested(row, control);
    return found == nested_.end() ? nullptr : std::move(nested_.extract(found).mapped());
}

void Report::eachNested(
    const std::function<void(long row, const std::string& control, const Report& inner)>& each) const {
    if (nested_.empty()) return;
    std::unordered_map<zve::RowId, long> places;
    for (long row = 1; row <= rows->count(); ++row) places[rows->id(row)] = row;
    std::map<std::string, std::unordered_map<std::string, long>> groups;  // by control and values
    const auto firstRowOf = [&](const Place& place) {
        const auto [known, isNew] = groups.try_emplace(place.control);
        for (long row = rows->count(); isNew && row > 0; --row)
            known->second[placeOf(row, place.control).group] = row;
        const auto found = known->second.find(place.group);
        return found == known->second.end() ? 0 : found->second;
    };
    for (const auto& [place, inner] : nested_) {
        const auto own = places.find(place.row);
        long row = own == places.end() ? 0 : own->second;
        if (place.row == kNoRow) row = std::min(rows->count(), 1L);
        if (!place.group.empty() && (!row || placeOf(row, place.control) != place)) row = firstRowOf(place);
        if (row || place.row == kNoRow) each(row, place.control, *inner);
    }
}

// It may be wider than its control, and break pages.
void Report::planFor(const std::string& control, Report& inner) {
    plan.breaksInside |= inner.plan.breaksPages();
    plan.eachBand([&](Band& band) {
        for (Item& item : band.items)
            if (item.name == control && item.kind == ZVE_CONTROLKIND::REPORT && !inner.plan.isOneGraph) {
                const int left = item.usual().place.left;
                plan.width = std::max(plan.width, left + inner.plan.width);
                plan.countPrinted(band, item, left + inner.plan.printedWidth);
                for (const Span& span : SpansAcross(inner.plan))
                    plan.innerSpans.insert({left + span.begin, left + span.end, span.kind});
                const Plan& own = inner.plan;
                if (own.rowHeadings)
                    plan.rowHeadingsWithin.emplace(left + own.rowHeadings, left + own.printedWidth);
                for (const auto& [headings, end] : own.rowHeadingsWithin)
                    plan.rowHeadingsWithin.emplace(left + headings, left + end);
            }
    });
}

void Report::nest(long row, const std::string& control, std::unique_ptr<Report> inner) {
    planFor(control, *inner);
    releaseNested(row, control);  // that of a group may have come for another row
    nested_[placeOf(row, control)] = std::move(inner);
}

void Report::dropObjects(void (looks::AttributeSet::*drop)()) {
    (plan.attributes.*drop)();
    for (const auto& [place, inner] : nested_) inner->dropObjects(drop);
}

int Report::height(HDC dc, SIZE room) {
    placement.display = room;
    if (plan.isOneGraph) return room.cy;
    return headersHeight() + placement.settleAll(dc) + plan.footer.height;
}

int Report::headersHeight() const {
    int height = 0;
    for (const Band& header : plan.headers) height += header.height;
    return height;
}

void Report::place(HDC dc, POINT at, const Reach& reach, std::vector<Placed>& placed) {
    const std::size_t before = placed.size();
    const scope::Meanwhile wanted(placement.reach, reach);
    const int rowsTop = at.y + headersHeight();
    const scope::Meanwhile withItsRows(
        placement.rowsOnPage, reach.page ? std::optional(placement.rowsBegunIn(
                                               dc, {reach.page->begin - rowsTop, reach.page->end - rowsTop}))
                                         : std::nullopt);
    int top = at.y;
    placement.placeBand(dc, plan.background, 1, top, placed);
    for (Band& header : plan.headers) top += placement.placeBand(dc, header, 1, top, placed);
    const int bottom = top + placement.settleAll(dc);
    const HeightIndex::Found first = placement.heights().at(std::max(reach.top - top, 0));
    top += static_cast<int>(first.top);
    for (long slot = first.slot; slot < placement.heights().count() && top < reach.bottom; ++slot) {
        placement.place(dc, slot, top, placed, slot == first.slot);
        top += placement.settle(dc, slot);
    }
    placement.placeBand(dc, plan.footer, 1, bottom, placed);
    placement.placeBand(dc, plan.foreground, 1, at.y, placed);
    const int width = std::max<int>(plan.width, placement.display.cx);
    for (std::size_t i = before; i < placed.size(); ++i) {
        Placed& one = placed[i];
        // The ground of its bands covers nothing that stands beside it.
        if (!one.item && one.rect.left == one.rect.right) one.rect.right += width;
        OffsetRect(&one.rect, at.x, 0);
        one.reportLeft += at.x;
    }
}

}  // namespace control
