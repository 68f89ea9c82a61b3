#include "control/layout/pages_across.h"

#include <algorithm>
#include <ranges>
#include <span>

#include "control/layout/cuts.h"
#include "control/layout/placement.h"

namespace control {
namespace {

// The contents of a report speak for themselves.
bool MayBeCut(const Item& item) {
    return item.stretches() || item.isTitle || item.kind == ZVE_CONTROLKIND::REPORT;
}

// Sheets end beside the usual places: what has left its own may lie across the edge.
bool MayGoOn(const Item& item) {
    return MayBeCut(item) || !item.hasFixedPlace || item.slidesLeft;
}

bool IsOfCrosstab(const Placed& one) {
    return one.plan && one.plan->isCrosstab;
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
        return one.isAgain && one.rect.right > edge && !one.item->stretches() &&
               std::ranges::any_of(placed, [&](const Placed& other) {
                   return other.item && !other.isAgain && !other.item->stretches() &&
                          Overlap(one.rect, other.rect);
               });
    };
    std::vector<bool> gone;
    for (const Placed& one : placed) gone.push_back(covers(one));
    std::size_t i = 0;
    std::erase_if(placed, [&](const Placed&) { return gone[i++]; });
}

}  // namespace

// Up to there a row of the crosstab says on this sheet too what it is. 0: nothing stands there again.
int Sheet::headingsOf(const Placed& one) const {
    if (!IsOfCrosstab(one) || one.reportLeft + one.plan->printedWidth <= begin) return 0;
    const int headings = one.reportLeft + one.plan->rowHeadings;
    return headings <= repeatedWidth ? headings : 0;
}

// Where a place of a crosstab is on the sheet, or comes nearest to it.
int Sheet::at(int x, int headings) const {
    return x < headings || x < 0 ? x : repeatedWidth + std::clamp(x, begin, end) - begin;
}

bool Sheet::shows(int left, int right) const {
    return left < repeatedWidth || (right >= begin && left < end);
}

Span Sheet::placeOf(const Placed& ground) const {
    const int left = ground.reportLeft, right = left + ground.rect.right - ground.rect.left;
    const int first = left < headingsOf(ground) ? left : repeatedWidth + std::max(left, begin) - begin;
    return {first, repeatedWidth + right - begin};
}

std::optional<int> Sheet::lineAt(const Placed& ground, int line) const {
    const int x = ground.reportLeft + line;
    if (x < headingsOf(ground)) return x;
    return begin <= x && x < end ? std::optional(repeatedWidth + x - begin) : std::nullopt;
}

// What only touches the edge would leave a hair there on paper.
bool Sheet::isReachedBy(const Span& across) const {
    return across.begin < end && (across.end > begin || across.begin == begin);
}

// The first sheet also holds what stands out of the layout before it.
bool Sheet::holdsBeginOf(const Span& across) const {
    return across.begin < end && (across.begin >= begin || begin == 0);
}

// Once, if a sheet has room for all of it.
bool Sheet::showsTitle(const Item& title, const Span& across) const {
    const Span letters{across.begin + title.letters.begin, across.begin + title.letters.end};
    const Span& shown = title.showsOnlyLetters() ? letters : across;
    return shown.begin < end && (shown.begin >= begin || shown.end > shownBefore);
}

bool Sheet::canTake(const Placed& one, int margin) const {
    if (one.fillsDisplay()) return true;
    const Span across = AcrossOf(one, margin);
    if (!one.item) return !one.isWithin || across.end > begin;
    const Item& item = *one.item;
    const bool isWide = across.end - across.begin > width;
    if (IsOfCrosstab(one)) {
        const bool isHeading = across.begin < headingsOf(one);
        if (item.stretches()) return isHeading || isReachedBy(across);
        return isWide || item.headsColumns ? isReachedBy(across) : isHeading || holdsBeginOf(across);
    }
    if (item.isTitle) return showsTitle(item, across);
    return isWide || MayGoOn(item) ? isReachedBy(across) : holdsBeginOf(across);
}

void Sheet::move(Placed& one, int margin) const {
    if (!one.item) {
        one.sheet = *this;
        return;
    }
    const Span across = AcrossOf(one, margin);
    const int headings = headingsOf(one), length = across.end - across.begin;
    one.isAgain = one.fillsDisplay() ? begin > 0 : across.begin < headings;
    if (one.fillsDisplay()) return;
    const bool isOfCrosstab = IsOfCrosstab(one);
    // What reaches beyond the part of the sheet ends with it.
    if (isOfCrosstab && (one.item->stretches() || one.item->headsColumns || length > width)) {
        for (int* x : {&one.rect.left, &one.rect.right})
            *x = margin + at(std::min(*x - margin, lastWholeEnd), headings);
        // The letters of a heading may be longer than the few columns that are left for it.
        if (const int letters = one.item->shownWidth(); one.item->headsColumns && letters < length)
            one.rect.right = std::max(one.rect.right, std::min(one.rect.left + letters, margin + width));
        return;
    }
    int left = isOfCrosstab ? at(across.begin, headings) : repeatedWidth + across.begin - begin;
    // Beside the headings there may be less room than it takes.
    const bool isWhole = isOfCrosstab || (repeatedWidth && !MayGoOn(*one.item) && length <= width);
    if (isWhole) left = std::max(std::min(left, width - length), 0);
    OffsetRect(&one.rect, left - across.begin, 0);
}

void Sheet::take(std::vector<Placed>& placed, int margin) const {
    std::erase_if(placed, [&](const Placed& one) { return !canTake(one, margin); });
    for (Placed& one : placed) move(one, margin);
    if (repeatedWidth) LeaveOutCovering(placed, margin + repeatedWidth);
}

namespace {

// Where what a text names ends, if that stands right behind it.
int EndOfNamed(const Band& band, const Item& text) {
    constexpr int kBehind = 20;
    const RECT& label = text.usual().place;
    int end = label.right;
    for (const Item& item : band.items) {
        const RECT& place = item.usual().place;
        const int gap = place.left - label.right;
        if (item.kind != ZVE_CONTROLKIND::TEXT && !MayBeCut(item) && item.usual().visible && gap >= 0 &&
            gap <= kBehind && place.top < label.bottom && label.top < place.bottom)
            end = std::max<int>(end, place.right);
    }
    return end;
}

}  // namespace

std::vector<Span> SpansAcross(Plan& plan) {
    std::vector<Span> spans;
    plan.eachBand([&](const Band& band) {
        // A heading of a crosstab may stand over columns on several sheets.
        if (plan.isCrosstab && band.kind != ZVE_BANDKIND::DETAIL) return;
        for (const Item& item : band.items) {
            const Form& form = item.usual();
            const bool isReport = item.kind == ZVE_CONTROLKIND::REPORT;
            if (!form.visible || item.fillsDisplay || (isReport && !form.look.border)) continue;
            const int left = std::min(form.place.left, form.place.right);
            const int frame = form.look.border != looks::kNoBorder;  // lies around the control
            // Of what may be cut anywhere it only matters where it begins.
            spans.push_back({left - frame, MayBeCut(item) ? left - frame : left + item.shownWidth() + frame});
            if (item.isTitle)
                spans.push_back({left + item.letters.begin, left + item.letters.end, Span::Title});
            else if (item.kind == ZVE_CONTROLKIND::TEXT)
                spans.push_back({left - frame, EndOfNamed(band, item), Span::Tie});
        }
    });
    spans.insert(spans.end(), plan.innerSpans.begin(), plan.innerSpans.end());
    return spans;
}

namespace {

// Finds where sheets end, so that all stays whole that fits on one.
class Cutter {
  public:
    Cutter(std::vector<Span> spans, int width) : spans_(std::move(spans)), width_(width) {
        std::ranges::sort(spans_, {}, &Span::begin);
    }

    int firstBegin() const { return spans_.empty() ? 0 : spans_.front().begin; }

    // Where no thing lies across the end, nor a title that would be cut, if that leaves half a sheet.
    // Otherwise before the first thing without room: what begins earlier stands out of the part, and is whole
    // on the sheet nevertheless.
    int cut(int begin, int limit) const {
        const int latest = firstWithoutRoom(begin, limit);
        int place = latest;
        for (const Span& span : beginningIn(begin, latest) | std::views::reverse)
            if (span.end > place && fits(span) && (span.kind != Span::Title || span.end > limit))
                place = span.begin;
        return place >= begin + (limit - begin) / 2 ? place : latest;
    }

    // Of what begins on the sheet; it may lie behind the sheet's part. The first may need the room of the
    // headings before it.
    int lastWholeEnd(const Sheet& sheet, int limit) const {
        int last = sheet.begin;
        for (const Span& span : beginningIn(sheet.begin, sheet.end))
            if (span.end <= limit || staysWhole(span)) last = std::max(last, std::min(span.end, limit));
        return last > sheet.begin ? last : sheet.end;
    }

  private:
    bool fits(const Span& span) const { return span.end - span.begin <= width_; }
    bool staysWhole(const Span& span) const { return span.kind == Span::Thing && fits(span); }

    std::span<const Span> beginningIn(int from, int end) const {
        return {std::ranges::lower_bound(spans_, from, {}, &Span::begin),
                std::ranges::lower_bound(spans_, end, {}, &Span::begin)};
    }

    // A hair behind the edge the next sheet begins: the line between two columns stays here.
    int firstWithoutRoom(int begin, int limit) const {
        for (const Span& span : beginningIn(begin + 1, limit + kHair + 1))
            if (span.end > limit && staysWhole(span)) return span.begin;
        return limit;
    }

    std::vector<Span> spans_;
    int width_;
};

// Of the crosstabs that go on there. Row headings that leave little room stand on the first sheet only.
int RepeatedWidth(const Plan& plan, int begin, int width) {
    int repeated = 0;
    for (const auto& [headings, end] : plan.rowHeadingsWithin)
        if (end > begin && headings <= width * 2 / 3) repeated = std::max(repeated, headings);
    return plan.rowHeadings <= width * 2 / 3 ? std::max(repeated, plan.rowHeadings) : repeated;
}

// A field above the rows may be far wider than they are, and stands on the first sheet already.
bool ShowsMore(const Sheet& sheet, Plan& plan) {
    std::vector<Placed> placed;
    plan.eachBand([&](Band& band) {
        for (Item& item : band.items)
            placed.push_back({.band = &band, .item = &item, .rect = item.usual().place, .plan = &plan});
    });
    sheet.take(placed, 0);
    return !std::ranges::all_of(placed, &Placed::isAgain);
}

}  // namespace

std::vector<Sheet> SheetsOf(Plan& plan, int width) {
    constexpr std::size_t kMost = 10'000;  // a damaged object may be of any width
    const Cutter cutter(SpansAcross(plan), plan.isCrosstab ? width - RepeatedWidth(plan, 0, width) : width);
    std::vector<Sheet> sheets{{.width = width}};
    while (sheets.size() < kMost) {
        Sheet& last = sheets.back();
        const int limit = last.begin + width - last.repeatedWidth;
        if (limit >= plan.printedWidth - kHair) break;
        const int end = cutter.cut(last.begin, limit);
        // What fits from the margin on begins there, rather than on a second sheet behind an empty one.
        if (sheets.size() == 1 && !plan.isCrosstab && last.begin < end && cutter.firstBegin() >= end) {
            last.begin = cutter.firstBegin();
            continue;
        }
        last.end = end;
        last.lastWholeEnd = cutter.lastWholeEnd(last, limit);
        sheets.push_back({.begin = last.end,
                          .shownBefore = std::max(last.end, last.lastWholeEnd),
                          .repeatedWidth = RepeatedWidth(plan, last.end, width),
                          .width = width});
    }
    while (plan.isCrosstab && sheets.size() > 1 && !ShowsMore(sheets.back(), plan)) sheets.pop_back();
    if (sheets.size() > 1)
        for (Sheet& sheet : sheets)
            sheet.firstEnd = std::max(sheets.front().end, sheets.front().lastWholeEnd);
    return sheets;
}

int ShownWidth(const Sheet& sheet, const Plan& plan) {
    const bool isLast = sheet.end == std::numeric_limits<int>::max();
    if (!isLast && !plan.isCrosstab)
        return sheet.repeatedWidth + std::max(sheet.end, sheet.lastWholeEnd) - sheet.begin;
    const int end = isLast ? plan.printedWidth : sheet.end;
    return sheet.width + std::clamp(end - sheet.begin + sheet.repeatedWidth - sheet.width, 0, kHair);
}

}  // namespace control
