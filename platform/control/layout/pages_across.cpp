#include "control/layout/pages_across.h"

#include <algorithm>

#include "control/layout/cuts.h"
#include "control/layout/placement.h"

namespace control {
namespace {

bool Stretches(const Item& item) {
    using enum ZVE_CONTROLKIND;
    return item.kind == LINE || item.kind == RECTANGLE || item.kind == ELLIPSE ||
           item.kind == ROUNDRECTANGLE || item.kind == GROUPBOX;
}

Span AcrossOf(const Placed& one, int margin) {
    const auto [left, right] = std::minmax(one.rect.left, one.rect.right);
    return {left - margin, right - margin};
}

bool Overlap(const RECT& a, const RECT& b) {
    return a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;
}

// A heading may be wider than the row headings below it, but covers nothing that only this sheet shows.
void LeaveOutCovering(std::vector<Placed>& placed, int edge) {
    const auto covers = [&](const Placed& one) {
        return one.isAgain && one.rect.right > edge && !Stretches(*one.item) &&
               std::ranges::any_of(placed, [&](const Placed& other) {
                   return other.item && !other.isAgain && !Stretches(*other.item) &&
                          Overlap(one.rect, other.rect);
               });
    };
    std::vector<bool> gone;
    for (const Placed& one : placed) gone.push_back(covers(one));
    std::size_t i = 0;
    std::erase_if(placed, [&](const Placed&) { return gone[i++]; });
}

}  // namespace

int Sheet::at(int x) const {
    if (!isCrosstab) return x - begin;
    return x < repeatedWidth || x < 0 ? x : repeatedWidth + std::clamp(x, begin, end) - begin;
}

bool Sheet::shows(int left, int right) const {
    return left < repeatedWidth || (right >= begin && left < end);
}

bool Sheet::canTake(const Placed& one, int margin) const {
    if (!one.item || one.fillsDisplay()) return true;
    const Span across = AcrossOf(one, margin);
    // What only touches the edge would leave a hair there on paper.
    if (!isCrosstab) return across.begin < end && (across.end > begin || across.begin == begin);
    if (Stretches(*one.item)) return shows(across.begin, across.end);
    if (one.item->headsColumns || across.end - across.begin > width)
        return across.begin < end && across.end > begin;
    return across.begin < repeatedWidth || (across.begin < end && (begin <= across.begin || begin == 0));
}

void Sheet::move(Placed& one, int margin) const {
    if (!one.item) {
        one.sheet = *this;
        return;
    }
    const Span across = AcrossOf(one, margin);
    one.isAgain = one.fillsDisplay() ? begin > 0 : across.begin < repeatedWidth;
    if (one.fillsDisplay()) return;
    const bool ends = Stretches(*one.item) || one.item->headsColumns || across.end - across.begin > width;
    if (isCrosstab && ends) {
        for (int* x : {&one.rect.left, &one.rect.right})
            *x = margin + at(std::min(*x - margin, lastWholeEnd));
        return;
    }
    const int left = at(across.begin), tooFar = left + across.end - across.begin - width;
    const int wanted = isCrosstab ? std::max(left - std::max(tooFar, 0), 0) : left;
    OffsetRect(&one.rect, wanted - across.begin, 0);
}

void Sheet::take(std::vector<Placed>& placed, int margin) const {
    std::erase_if(placed, [&](const Placed& one) { return !canTake(one, margin); });
    for (Placed& one : placed) move(one, margin);
    if (repeatedWidth) LeaveOutCovering(placed, margin + repeatedWidth);
}

std::vector<Span> SpansAcross(Plan& plan) {
    std::vector<Span> spans;
    plan.eachBand([&](const Band& band) {
        // A heading of a crosstab may stand over columns on several sheets.
        if (plan.isCrosstab && band.kind != ZVE_BANDKIND::DETAIL) return;
        for (const Item& item : band.items) {
            const Form& form = item.usual();
            const auto [left, right] = std::minmax(form.place.left, form.place.right);
            const int frame = form.look.border != looks::kNoBorder;  // lies around the control
            if (form.visible && !item.fillsDisplay) spans.push_back({left - frame, right + frame});
        }
    });
    for (const auto& [left, right] : plan.innerSpans) spans.push_back({left, right});
    return spans;
}

std::vector<Sheet> SheetsOf(Plan& plan, int width) {
    constexpr std::size_t kMost = 10'000;  // a damaged object may be of any width
    // Row headings that leave little room stand on the first sheet only.
    const int repeatedWidth = plan.rowHeadings <= width * 2 / 3 ? plan.rowHeadings : 0;
    std::vector<Span> spans = SpansAcross(plan);
    std::erase_if(spans, [&](const Span& span) { return span.end - span.begin > width - repeatedWidth; });
    std::vector<int> ends;
    for (const Span& span : spans) ends.push_back(span.end);
    std::ranges::sort(ends);
    const WholeSpans whole(std::move(spans));
    std::vector<Sheet> sheets{{.width = width, .isCrosstab = plan.isCrosstab}};
    while (sheets.size() < kMost) {
        Sheet& last = sheets.back();
        const int limit = last.begin + width - last.repeatedWidth;
        if (limit >= plan.printedWidth - kHair) break;
        last.end = whole.cutBetween(last.begin, limit, width - repeatedWidth);
        const auto beyond = std::ranges::upper_bound(ends, last.end);
        const bool hasWhole = beyond != ends.begin() && beyond[-1] > last.begin;
        last.lastWholeEnd = hasWhole ? beyond[-1] : last.end;
        sheets.push_back({.begin = last.end,
                          .repeatedWidth = repeatedWidth,
                          .width = width,
                          .isCrosstab = plan.isCrosstab});
    }
    return sheets;
}

int ShownWidth(const Sheet& sheet, const Plan& plan) {
    const bool isLast = sheet.end == std::numeric_limits<int>::max();
    if (!isLast && !sheet.isCrosstab) return sheet.end - sheet.begin;
    const int standsOut = isLast ? plan.printedWidth - sheet.begin + sheet.repeatedWidth - sheet.width : 0;
    return sheet.width + std::clamp(standsOut, 0, kHair);
}

}  // namespace control
