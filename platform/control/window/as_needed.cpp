#include "control/window/as_needed.h"

#include <algorithm>

#include "control/window/control_window.h"
#include "engine/access/scope.h"

namespace control {
namespace {

bool AddsUp(const zve::Element& element, const zve::ObjectScope& scope) {
    const auto one = [&](std::string_view text) {
        std::string error;
        const auto expression = zve::Expression::compile(text, scope, error);
        return expression && expression->hasTotals();
    };
    return one(element.value("expression")) || one(element.value("compute")) ||
           std::ranges::any_of(element.attributes,
                               [&](const zve::Attribute& attribute) { return one(attribute.expression); }) ||
           std::ranges::any_of(element.children,
                               [&](const zve::Element& child) { return AddsUp(child, scope); });
}

}  // namespace

bool MayWait(const ZVE_OBJECT& object) {
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(&object);
    if (!header.retrieveAsNeeded || !header.sort.empty() || !header.filter.empty()) return false;
    const zve::ObjectScope scope(object);
    return std::ranges::none_of(object.object.elements, [&](const zve::Element& element) {
        return element.section == zve::Section::REPORT || element.section == zve::Section::GRAPH ||
               element.section == zve::Section::CROSSTAB ||
               (element.section == zve::Section::GROUP && element.has("sort")) || AddsUp(element, scope);
    });
}

// A few pages below what shows are ready for whoever scrolls.
bool ControlWindow::hasRowsAhead() const {
    constexpr int kPages = 3;
    const Area view = area();
    const HeightIndex& heights = report.placement.heights();
    return heights.total() - heights.top(topSlot_) > std::int64_t{kPages} * (view.bottom - view.top);
}

bool ControlWindow::fetchWaiting(bool all) {
    if (!waiting_ || isBusy() || (!all && hasRowsAhead())) return true;
    retrieving_ = true;
    lastMessage.clear();
    const KX_DBCURSOROWNER cursor = waiting_;
    const bool hasMore = fetch(*cursor, all ? Wanted::All : Wanted::Ahead);
    const bool hasFailed = !lastMessage.empty();
    retrieving_ = false;
    if (hasFailed) cutShort_ = lastMessage;
    if (!hasMore) endWaiting();
    updateScrollBars();
    return !hasFailed;
}

bool ControlWindow::fetchAll() {
    if (!takeRichText() || !fetchWaiting(true)) return false;
    fetchNeededReports();
    if (!cutShort_.empty()) tell(cutShort_);
    return cutShort_.empty();
}

void ControlWindow::endWaiting() {
    waiting_.reset();
    if (!lastMessage.empty()) tell(lastMessage);
    notify(ZVEN_RETRIEVE_END);
}

void ControlWindow::takeWaiting(ControlWindow& other) {
    if (!other.waiting_ || other.isBusy()) return;
    waiting_ = std::exchange(other.waiting_, nullptr);
    stopped_ = false;
    fetchWaiting(isPreview() || !MayWait(*report.object));
}

}  // namespace control
