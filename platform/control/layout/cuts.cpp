#include "control/layout/cuts.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "control/layout/placement.h"

namespace control {

WholeSpans::WholeSpans(std::vector<Span> spans) : single_(std::move(spans)) {
    std::ranges::sort(single_, {}, &Span::begin);
    for (const Span& span : single_) {
        longest_ = std::max(longest_, span.end - span.begin);
        if (joined_.empty() || span.begin >= joined_.back().end)
            joined_.push_back(span);
        else
            joined_.back().end = std::max(joined_.back().end, span.end);
    }
}

int WholeSpans::cutBetween(int from, int limit, int page) const {
    const auto beyond = std::ranges::lower_bound(joined_, limit, {}, &Span::begin);
    if (beyond == joined_.begin() || beyond[-1].end <= limit) return limit;
    const auto& [begin, end, kind] = beyond[-1];
    if (begin > from && end - begin <= page) return begin;
    return cutWithin(std::max(begin, from + (limit - from) / 2), limit);
}

std::vector<Span> WholeSpans::reaching(int first, int last) const {
    std::vector<Span> found;
    for (auto span = std::ranges::lower_bound(single_, first - longest_, {}, &Span::begin);
         span != single_.end() && span->begin < last; ++span)
        if (span->end > first) found.push_back(*span);
    return found;
}

bool WholeSpans::partsHeading(int place) const {
    return std::ranges::any_of(reaching(place, place),
                               [](const Span& span) { return span.kind == Span::Tie; });
}

int WholeSpans::lineCutAt(int place) const {
    int begin = place;
    for (const Span& span : reaching(place, place))
        if (span.kind == Span::Line) begin = std::min(begin, span.begin);
    return begin;
}

int WholeSpans::cutWithin(int first, int last) const {
    constexpr int kManyThings = 1000;
    const std::vector<Span> spans = reaching(first, last);
    int best = last;
    const auto harmAt = [&](int place) {
        int harm = 0;
        for (const Span& span : spans)
            if (span.begin < place && place < span.end) harm += span.kind == Span::Tie ? kManyThings : 1;
        return harm;
    };
    int least = harmAt(last);
    for (const Span& span : spans)
        for (const int place : {span.begin, span.end}) {
            if (place <= first || place > last) continue;
            const int harm = harmAt(place);
            if (harm > least || (harm == least && place <= best)) continue;
            least = harm;
            best = place;
        }
    return best;
}

namespace {

// Lines of text, whatever else fits on a page, a header with what follows and a trailer with what is above.
class Collector {
  public:
    explicit Collector(int room) : room_(room) {}

    int end() const { return end_; }

    void add(const Placed& one) {
        const auto [top, bottom] = std::minmax(one.rect.top, one.rect.bottom);
        if (!one.item) return addGround(*one.band, {top, bottom});
        if (one.inner && !one.inner->fillsItsRoom()) return;
        const int line = one.look.lineHeight, text = line * static_cast<int>(one.look.lines.size());
        const bool saysNothing = one.look.font && one.look.text.empty() && !one.look.border;
        if (!saysNothing) end_ = std::max(end_, text && !one.look.border ? top + text : bottom);
        if (!saysNothing) tieTo(text ? top + line : bottom);
        for (int i = 0; i < static_cast<int>(one.look.lines.size()); ++i)
            spans.push_back({top + i * line, std::min<int>(top + (i + 1) * line, bottom), Span::Line});
        if (one.look.lines.empty()) addWhole({top, bottom});
    }

    std::vector<Span> spans;

  private:
    // A heading wants to stand above something that its row says, and not above empty room.
    void tieTo(int bottom) {
        if (tied_ && bottom - spans[*tied_].end <= room_)
            spans[*tied_].end = std::max(spans[*tied_].end, bottom);
        tied_.reset();
    }

    void addWhole(const Span& span) {
        if (span.end - span.begin <= room_) spans.push_back(span);
    }

    void addGround(const Band& band, const Span& span) {
        using enum ZVE_BANDKIND;
        if (band.kind == BACKGROUND || band.kind == FOREGROUND) return;
        const bool isBelowHeading = above_ == HEADER || above_ == GROUP_HEADER;
        if ((isBelowHeading || band.kind == GROUP_TRAILER) && span.begin > top_)
            spans.push_back({top_, span.begin + 1, isBelowHeading ? Span::Tie : Span::Thing});
        tied_ = isBelowHeading && span.begin > top_ ? std::optional(spans.size() - 1) : std::nullopt;
        addWhole(span);
        // Nobody asked what it holds.
        if (!band.flows && band.height <= room_) end_ = std::max(end_, span.end);
        above_ = band.kind;
        top_ = span.begin;
    }

    int room_;
    std::optional<std::size_t> tied_;  // which span of a heading waits for what follows it
    int end_ = 0;
    ZVE_BANDKIND above_ = ZVE_BANDKIND::SUMMARY;
    int top_ = std::numeric_limits<int>::max();
};

// Finds out how far each header of the reports within a block reaches. Grounds come from top to bottom.
class Headings {
  public:
    void add(const Placed& one) {
        if (one.inner) frames_.push_back({one.rect, {}});
        if (one.item) return;
        std::erase_if(frames_, [&](const Frame& frame) { return frame.rect.bottom <= one.rect.top; });
        const auto frame = std::find_if(frames_.rbegin(), frames_.rend(), [&](const Frame& each) {
            return each.rect.left == one.rect.left && each.rect.top <= one.rect.top;
        });
        if (frame != frames_.rend()) addGround(*frame, one);
    }

    std::vector<Heading> found;
    std::vector<int> breaks;  // where groups begin that want a page of their own

  private:
    struct Group {
        const Band* header;
        std::size_t heading;  // of those that were found
    };
    struct Frame {
        RECT rect;
        std::vector<Group> groups;  // that go on
    };

    void addGround(Frame& frame, const Placed& ground) {
        using enum ZVE_BANDKIND;
        const ZVE_BANDKIND kind = ground.band->kind;
        if (kind == GROUP_HEADER || kind == SUMMARY) {
            // It ends the group before, and all within that.
            const auto ended = kind == SUMMARY ? frame.groups.begin()
                                               : std::ranges::find(frame.groups, ground.band, &Group::header);
            for (auto group = ended; group != frame.groups.end(); ++group)
                found[group->heading].until = ground.rect.top;
            if (kind == GROUP_HEADER && std::any_of(ended, frame.groups.end(), [](const Group& group) {
                    return group.header->beginsPage;
                }))
                breaks.push_back(ground.rect.top);
            frame.groups.erase(ended, frame.groups.end());
        }
        if (kind == GROUP_HEADER) frame.groups.push_back({ground.band, found.size()});
        if (kind == GROUP_HEADER || kind == HEADER)
            found.push_back({ground.band, {ground.rect.top, ground.rect.bottom}, frame.rect.bottom});
    }

    std::vector<Frame> frames_;
};

}  // namespace

std::vector<Heading> Cuts::headingsAt(int place, int room) const {
    std::vector<Heading> found;
    int height = 0;
    for (const Heading& heading : headings) {
        const Span& span = heading.place;
        if (span.end > place || place >= heading.until || span.begin == span.end) continue;
        if (!found.empty() && span.begin < found.back().place.end) return {};
        found.push_back(heading);
        height += span.end - span.begin;
    }
    return height <= room / 2 ? found : std::vector<Heading>();
}

struct CutFinder::Found {
    Collector collector;
    Headings headings;
    std::vector<int> must;
};

CutFinder::CutFinder(int room) : found_(new Found{Collector(room), {}, {}}) {}
CutFinder::~CutFinder() = default;

void CutFinder::add(const Placed& one) {
    found_->collector.add(one);
    found_->headings.add(one);
    if (one.item && one.item->beginsPage) found_->must.push_back(one.rect.top);
}

Cuts CutFinder::found() {
    auto& [collector, headings, must] = *found_;
    must.insert(must.end(), headings.breaks.begin(), headings.breaks.end());
    std::ranges::sort(must);
    return {WholeSpans(std::move(collector.spans)), std::move(must), std::move(headings.found),
            collector.end()};
}

namespace {

bool CanCrop(const Placed& one) {
    if (!one.item) return true;
    switch (one.item->kind) {
        case ZVE_CONTROLKIND::LINE:
            return one.rect.left == one.rect.right && one.rect.top < one.rect.bottom;
        case ZVE_CONTROLKIND::RECTANGLE:
        case ZVE_CONTROLKIND::REPORT:
            return true;
        default:
            return !one.look.lines.empty();
    }
}

}  // namespace

void Crop(Placed& one, Span shown, int cut) {
    if (!CanCrop(one)) return;
    RECT& rect = one.rect;
    const int above = std::max(shown.begin - rect.top, 0), below = std::max(rect.bottom - shown.end, 0);
    std::vector<std::string>& lines = one.look.lines;
    if (!lines.empty()) {
        const auto lineAt = [&](int place) {
            const int count = (place - rect.top) / one.look.lineHeight;
            return lines.begin() + std::clamp<int>(count, 0, static_cast<int>(lines.size()));
        };
        if (below) lines.erase(lineAt(shown.end), lines.end());
        lines.erase(lines.begin(), lineAt(cut));
        if (lines.empty()) one.look.text.clear();
    }
    rect.top += above;
    rect.bottom -= below;
}

}  // namespace control
