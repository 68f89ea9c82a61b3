#include "control/layout/grow_and_slide.h"

#include <algorithm>
#include <limits>

#include "control/layout/placement.h"
#include "control/layout/visible_part.h"

namespace control {
namespace {

bool OverlapAcross(const RECT& a, const RECT& b) {
    return a.left < b.right && b.left < a.right;
}

bool OverlapDown(const RECT& a, const RECT& b) {
    return a.top < b.bottom && b.top < a.bottom;
}

int WidthOf(const RECT& rect) {
    return rect.right - rect.left;
}

int HeightOf(const RECT& rect) {
    return rect.bottom - rect.top;
}

bool BeginsLeft(const Placed& text) {
    return text.item->holdsText() && !(text.look.textFlags & (DT_RIGHT | DT_CENTER));
}

class Flowing {
  public:
    static constexpr int kAllLines = 0, kAsDrawn = -1;
    Flowing(TextBreaker& breaker, HDC dc, std::span<Placed> placed)
        : breaker_(breaker), dc_(dc), placed_(placed) {
        for (const Placed& one : placed) designed_.push_back(one.rect);
        heights_.resize(placed.size());
    }

    void run(int mostLines = kAllLines) {
        mostLines_ = mostLines;
        for (std::size_t i = 0; i < placed_.size(); ++i) placed_[i].rect = designed_[i];
        std::vector<std::size_t> order(placed_.size());
        for (std::size_t i = 0; i < order.size(); ++i) order[i] = i;
        std::ranges::stable_sort(
            order, {}, [&](std::size_t i) { return std::pair(designed_[i].top, designed_[i].left); });
        for (const std::size_t i : order) {
            if (placed_[i].item->slidesLeft) slideLeft(i);
            if (placed_[i].item->grows) grow(i);
            if (placed_[i].item->slidesUp != SlideUp::No) slideUp(i);
        }
    }

    // Long texts have fewer lines where what stands below them would else be pushed out, and keep to their
    // place where a larger font than the one they were drawn for leaves no room at all.
    void runAbove(int bottom) {
        const auto fits = [&](int mostLines) {
            run(mostLines);
            return !isPushedBelow();
        };
        findLowest(bottom);
        if (fits(kAllLines)) return;
        takesRoomLeft_ = true;
        if (fits(kAllLines)) return;
        int lines = 0;
        while (fits(lines + 1)) ++lines;
        run(lines ? lines : kAsDrawn);
    }

    // What is still counts also where it was left out.
    int bottomMoved(int stillBottom) const {
        int before = stillBottom, now = stillBottom;
        for (std::size_t i = 0; i < placed_.size(); ++i) {
            before = std::max(before, designed_[i].bottom);
            if (!vanished(i)) now = std::max(now, placed_[i].rect.bottom);
        }
        return now - before;
    }

    // A row in which nobody has written yet.
    bool hasOnlyEmptyCells() const {
        bool hasCells = false;
        for (std::size_t i = 0; i < placed_.size(); ++i) {
            if (!vanished(i)) return false;
            hasCells |= placed_[i].item->kind == ZVE_CONTROLKIND::COLUMN;
        }
        return hasCells;
    }

  private:
    // As far as it was drawn: what has grown itself may end there.
    int drawnEnd(std::size_t i) const {
        return std::min(placed_[i].rect.bottom, placed_[i].rect.top + HeightOf(designed_[i]));
    }

    // What stands outside however little the texts above it grow may stay there, and half a line always may.
    void findLowest(int bottom) {
        lowest_.assign(placed_.size(), bottom);
        if (std::ranges::all_of(designed_, [&](const RECT& rect) { return rect.bottom <= bottom; })) return;
        run(kAsDrawn);
        for (std::size_t i = 0; i < placed_.size(); ++i)
            lowest_[i] = std::max({bottom, drawnEnd(i),
                                   std::min<int>(designed_[i].bottom, bottom + HeightOf(designed_[i]) / 2)});
    }

    bool isPushedBelow() const {
        for (std::size_t i = 0; i < placed_.size(); ++i)
            if (!vanished(i) && drawnEnd(i) > lowest_[i]) return true;
        return false;
    }

    // An empty text that may grow takes no room at all, but for a frame around it.
    void grow(std::size_t i) {
        Placed& one = placed_[i];
        if (one.inner) one.rect.bottom = one.rect.top + one.needed;
        if (!one.item->holdsText()) return;
        const int designed = one.rect.bottom - one.rect.top;
        int needed = one.look.text.empty() ? 0 : textHeight(i);
        if (mostLines_ == kAsDrawn)
            needed = std::min(needed, designed);
        else if (mostLines_ != kAllLines)
            needed = std::min(needed, mostLines_ * breaker_.lineHeight(dc_, one.look));
        one.rect.bottom = one.rect.top + (needed || one.look.border ? std::max(needed, designed) : 0);
    }

    int textHeight(std::size_t i) {
        const Placed& one = placed_[i];
        if (!heights_[i] || one.item->slidesLeft)
            heights_[i] = breaker_.textSize(dc_, one.look, one.rect.right - one.rect.left).cy;
        return heights_[i];
    }

    bool vanished(std::size_t i) const {
        return placed_[i].rect.top == placed_[i].rect.bottom && designed_[i].top < designed_[i].bottom;
    }

    // What stands before a sliding control, along the way that it slides. It keeps the distance to the
    // nearest, and takes the place of what has nothing to show.
    class Ahead {
      public:
        void add(int designedEnd, int end) {
            designed_ = std::max(designed_, designedEnd);
            end_ = std::max(end_, end);
        }
        void addGone(int designedEnd, int begin) {
            designed_ = std::max(designed_, designedEnd);
            gone_ = std::max(gone_, begin);
        }
        int placeFor(int own) const {
            if (designed_ == kNothing) return own;
            return std::max(end_ == kNothing ? kNothing : end_ + own - designed_, gone_);
        }

      private:
        static constexpr int kNothing = std::numeric_limits<int>::min();
        int designed_ = kNothing;  // where all of it ended
        int end_ = kNothing;
        int gone_ = kNothing;
    };

    void slideUp(std::size_t moving) {
        const RECT own = OrderedRect(designed_[moving]);  // lines may begin below their end
        const bool all = placed_[moving].item->slidesUp == SlideUp::AllAbove;
        const auto isAbove = [&](std::size_t i) {
            return i != moving && designed_[i].bottom <= own.top && (all || OverlapAcross(designed_[i], own));
        };
        // What has grown keeps its own distance, though something beside it ended a little lower, unless that
        // left room. Beside a picture it grows into the room that it has there.
        constexpr int kLittle = 8;  // less than a line
        Ahead above;
        int lastRow = std::numeric_limits<int>::min(), end = lastRow;
        for (std::size_t i = 0; i < placed_.size(); ++i) {
            if (!isAbove(i)) continue;
            lastRow = std::max<int>(lastRow, designed_[i].top);
            const bool leftRoom = HeightOf(placed_[i].rect) < HeightOf(designed_[i]);
            end = std::max<int>(end, designed_[i].bottom - (leftRoom ? 0 : kLittle));
            if (vanished(i))
                above.addGone(designed_[i].bottom, placed_[i].rect.top);
            else
                above.add(designed_[i].bottom, placed_[i].rect.bottom);
        }
        int top = above.placeFor(own.top);
        for (std::size_t i = 0; i < placed_.size(); ++i)
            if (isAbove(i) && designed_[i].bottom > lastRow && placed_[i].rect.bottom > designed_[i].bottom)
                top = std::max<int>(
                    top, placed_[i].rect.bottom + own.top - std::max<int>(designed_[i].bottom, end));
        OffsetRect(&placed_[moving].rect, 0, top - own.top);
    }

    // A report also stands beside what is drawn below its place, unless that makes room for its rows.
    bool isBeside(std::size_t i, std::size_t moving) const {
        const Placed& one = placed_[moving];
        RECT own = designed_[moving];
        if (OverlapDown(designed_[i], own)) return true;
        if (!one.inner || !one.item->grows || placed_[i].item->slidesUp == SlideUp::AllAbove) return false;
        own.bottom = std::max<int>(own.bottom, own.top + one.needed);
        return OverlapDown(designed_[i], own);
    }

    // To where the texts on the left end, and the frames and grounds around them.
    void slideLeft(std::size_t moving) {
        const RECT& own = designed_[moving];
        Ahead before;
        for (std::size_t i = 0; i < placed_.size(); ++i) {
            if (i == moving || designed_[i].right > own.left || !isBeside(i, moving)) continue;
            if (isEmpty(placed_[i]))
                before.addGone(designed_[i].right, placed_[i].rect.left);
            else
                before.add(designed_[i].right, rightEnd(placed_[i]));
        }
        int left = std::min(own.left, before.placeFor(own.left));
        // Sheets end between the columns of a report where it was drawn.
        const Placed& one = placed_[moving];
        if (one.inner && left + one.inner->printedWidth() > one.firstSheetEnd) left = own.left;
        OffsetRect(&placed_[moving].rect, left - placed_[moving].rect.left, 0);
        // Before a text is cut it takes the room that it has left behind.
        const bool isPlain = BeginsLeft(placed_[moving]) && !placed_[moving].look.border;
        if (takesRoomLeft_ && isPlain) placed_[moving].rect.right = own.right;
    }

    // What grows leaves its ground out with its text, but not its frame.
    static bool isEmpty(const Placed& one) {
        if (!one.item->holdsText() || !one.look.text.empty()) return false;
        return one.item->grows ? !one.look.border : !ShowsItsPlace(*one.item, one.look);
    }

    int rightEnd(const Placed& one) const {
        if (!BeginsLeft(one) || ShowsItsPlace(*one.item, one.look)) return one.rect.right;
        const SIZE text = breaker_.textSize(dc_, one.look, one.rect.right - one.rect.left);
        const int room = one.rect.bottom - one.rect.top + breaker_.lineHeight(dc_, one.look) / 2;
        // Where lines are missing, the last one goes on to the end.
        return text.cy > room ? one.rect.right : std::min(one.rect.left + text.cx, one.rect.right);
    }

    TextBreaker& breaker_;
    HDC dc_;
    std::span<Placed> placed_;
    std::vector<RECT> designed_;
    std::vector<int> heights_;  // of the texts, once they are measured
    std::vector<int> lowest_;   // where each may end as far as it was drawn
    int mostLines_ = kAllLines;
    bool takesRoomLeft_ = false;  // what has slid to the left
};

bool IsPlain(const Placed& one) {
    return BeginsLeft(one) && !ShowsItsPlace(*one.item, one.look) && one.look.font &&
           !one.look.font->font.escapement;
}

constexpr int kRounding = 1;

bool HasRoomBelow(TextBreaker& breaker, HDC dc, const Placed& one, const SIZE& text) {
    return text.cy <= HeightOf(one.rect) + breaker.lineHeight(dc, one.look) / 2;
}

// Where its paragraphs have no room below each other they go on behind each other.
int WidthFor(TextBreaker& breaker, HDC dc, const Placed& one) {
    constexpr int kAnyWidth = 100'000;
    if (one.look.text.empty()) return 0;
    const SIZE text = breaker.textSize(dc, one.look, kAnyWidth);
    const int width = text.cx + kRounding;
    const bool isWhole = one.item->grows || HasRoomBelow(breaker, dc, one, text);
    return isWhole ? width : std::max(width, WidthOf(one.rect));
}

// A field that was drawn for several lines has them.
bool IsLonger(TextBreaker& breaker, HDC dc, const Placed& one, int width) {
    const int drawn = WidthOf(one.rect);
    if (width <= drawn + kRounding) return false;
    const SIZE text = breaker.textSize(dc, one.look, drawn);
    return text.cx > drawn + kRounding || !HasRoomBelow(breaker, dc, one, text);
}

void ShareLine(TextBreaker& breaker, HDC dc, int labelEnd, std::span<Placed* const> line) {
    std::vector<int> widths;
    bool isLonger = false;
    int left = std::min<int>(line.back()->rect.right, labelEnd) - line.front()->rect.left;  // over
    for (std::size_t i = 0; i < line.size(); ++i) {
        const Placed& one = *line[i];
        widths.push_back(WidthFor(breaker, dc, one));
        isLonger |= IsLonger(breaker, dc, one, widths.back());
        left -= widths.back() + (i ? one.rect.left - line[i - 1]->rect.right : 0);
    }
    if (!isLonger) return;
    // One that is too long for the whole line gets what the others leave.
    const auto longest = std::ranges::max_element(widths);
    const RECT& drawn = line[static_cast<std::size_t>(longest - widths.begin())]->rect;
    if (left < 0 && *longest + left <= drawn.right - drawn.left) return;
    (left < 0 ? *longest : widths.back()) += left;
    int end = line.front()->rect.left, designedEnd = end;
    for (std::size_t i = 0; i < line.size(); ++i) {
        RECT& rect = line[i]->rect;
        const int begin = end + rect.left - designedEnd;
        designedEnd = rect.right;
        end = begin + widths[i];
        rect.left = begin;
        rect.right = end;
    }
}

// What stands in the way. A frame around both texts does not, nor another line drawn a little into theirs.
bool Parts(const Placed& other, const Placed& before, const Placed& one) {
    const RECT place = OrderedRect(other.rect);
    RECT both{before.rect.left, one.rect.top, one.rect.right, std::max(before.rect.bottom, one.rect.bottom)};
    InflateRect(&both, 0, -HeightOf(one.rect) / 4);
    const bool isAround = place.left <= both.left && place.right >= both.right;
    return !isAround && OverlapAcross(place, both) && OverlapDown(place, both);
}

}  // namespace

void ShareLines(TextBreaker& breaker, HDC dc, int labelEnd, std::span<Placed> placed) {
    std::vector<Placed*> texts;
    for (Placed& one : placed)
        if (IsPlain(one)) texts.push_back(&one);
    std::ranges::stable_sort(texts, {},
                             [](const Placed* one) { return std::pair(one->rect.top, one->rect.left); });
    const auto follows = [&](const Placed* before, const Placed* one) {
        return one->item->slidesLeft && one->rect.top == before->rect.top &&
               one->rect.left >= before->rect.right && std::ranges::none_of(placed, [&](const Placed& other) {
                   return &other != before && &other != one && Parts(other, *before, *one);
               });
    };
    for (auto first = texts.begin(); first != texts.end();) {
        auto end = first + 1;
        while (end != texts.end() && follows(end[-1], *end)) ++end;
        if (end - first > 1) ShareLine(breaker, dc, labelEnd, {first, end});
        first = end;
    }
}

int GrowAndSlide(TextBreaker& breaker, HDC dc, const Band& band, int room, std::span<Placed> placed) {
    Flowing flowing(breaker, dc, placed);
    band.fits || band.grows ? flowing.run() : flowing.runAbove(room);
    // People write there: it stays as high as it was drawn, or its cells would lie over the next row.
    if (band.kind == ZVE_BANDKIND::DETAIL && flowing.hasOnlyEmptyCells()) return band.height;
    return std::max(band.height + flowing.bottomMoved(band.stillBottom), 0);
}

}  // namespace control
