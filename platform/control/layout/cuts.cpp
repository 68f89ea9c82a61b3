#include "control/layout/cuts.h"

#include <algorithm>
#include <limits>

#include "control/layout/sheet.h"

namespace control {

WholeSpans::WholeSpans(std::vector<Span> spans) {
    std::ranges::sort(spans, {}, &Span::begin);
    for (const Span& span : spans) {
        if (spans_.empty() || span.begin >= spans_.back().end)
            spans_.push_back(span);
        else
            spans_.back().end = std::max(spans_.back().end, span.end);
    }
}

int WholeSpans::cutBetween(int from, int limit) const {
    const auto beyond = std::ranges::lower_bound(spans_, limit, {}, &Span::begin);
    const bool isWithin = beyond != spans_.begin() && beyond[-1].end > limit;
    return isWithin && beyond[-1].begin > from ? beyond[-1].begin : limit;
}

namespace {

// Lines of text, whatever else fits on a page, a header with what follows and a trailer with what is above.
class Collector {
  public:
    explicit Collector(int room) : room_(room) {}

    void add(const Placed& one) {
        const auto [top, bottom] = std::minmax(one.rect.top, one.rect.bottom);
        if (!one.item) return addGround(*one.band, {top, bottom});
        if (one.inner) return;
        const int line = one.look.lineHeight;
        for (int i = 0; i < static_cast<int>(one.look.lines.size()); ++i)
            spans.push_back({top + i * line, top + (i + 1) * line});
        if (one.look.lines.empty()) addWhole({top, bottom});
    }

    std::vector<Span> spans;

  private:
    void addWhole(const Span& span) {
        if (span.end - span.begin <= room_) spans.push_back(span);
    }

    void addGround(const Band& band, const Span& span) {
        using enum ZVE_BANDKIND;
        if (band.kind == BACKGROUND || band.kind == FOREGROUND) return;
        const bool isHeld = above_ == HEADER || above_ == GROUP_HEADER || band.kind == GROUP_TRAILER;
        if (isHeld && span.begin > top_) spans.push_back({top_, span.begin + 1});
        addWhole(span);
        above_ = band.kind;
        top_ = span.begin;
    }

    int room_;
    ZVE_BANDKIND above_ = ZVE_BANDKIND::SUMMARY;
    int top_ = std::numeric_limits<int>::max();
};

}  // namespace

Cuts FindCuts(const std::vector<Placed>& block, int room) {
    Cuts cuts;
    Collector collector(room);
    for (const Placed& one : block) {
        collector.add(one);
        if (one.item && one.item->beginsPage) cuts.must.push_back(one.rect.top);
    }
    cuts.whole = WholeSpans(std::move(collector.spans));
    std::ranges::sort(cuts.must);
    return cuts;
}

namespace {

bool canCrop(const Placed& one) {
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

void Crop(Placed& one, int height) {
    if (!canCrop(one)) return;
    RECT& rect = one.rect;
    const int above = std::max(-rect.top, 0), below = std::max(rect.bottom - height, 0);
    if (!above && !below) return;
    std::vector<std::string>& lines = one.look.lines;
    if (!lines.empty()) {
        const auto linesIn = [&](int pixels) {
            const int count = (pixels + one.look.lineHeight / 2) / one.look.lineHeight;
            return static_cast<std::size_t>(std::clamp<int>(count, 0, static_cast<int>(lines.size())));
        };
        const std::size_t end = below ? linesIn(height - rect.top) : lines.size();
        const std::size_t begin = linesIn(above);
        one.look.text.clear();
        const char between = one.look.textFlags & looks::kJustifiedText ? ' ' : '\n';
        for (std::size_t i = begin; i < end; ++i) {
            if (i > begin && !one.look.text.ends_with('\n')) one.look.text += between;
            one.look.text += lines[i];
        }
        one.look.textFlags |= DT_NOPREFIX;  // the lines have no marks any more
        lines.clear();
    }
    rect.top += above;
    rect.bottom -= below;
}

}  // namespace control
