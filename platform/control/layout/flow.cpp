#include "control/layout/flow.h"

#include <algorithm>

#include "control/layout/sheet.h"

namespace control {
namespace {

bool overlapAcross(const RECT& a, const RECT& b) {
    return a.left < b.right && b.left < a.right;
}

bool overlapDown(const RECT& a, const RECT& b) {
    return a.top < b.bottom && b.top < a.bottom;
}

bool holdsText(const Placed& placed) {
    return placed.item->kind == ZVE_CONTROLKIND::TEXT || placed.item->kind == ZVE_CONTROLKIND::COMPUTE ||
           (placed.item->kind == ZVE_CONTROLKIND::COLUMN && !placed.item->showsPicture &&
            !(placed.item->editStyle & (kCheckBoxStyle | kRadioButtonsStyle)));
}

class Flowing {
  public:
    Flowing(Ruler& ruler, HDC dc, std::span<Placed> placed) : ruler_(ruler), dc_(dc), placed_(placed) {
        for (const Placed& one : placed) designed_.push_back(one.rect);
    }

    void run() {
        std::vector<std::size_t> order(placed_.size());
        for (std::size_t i = 0; i < order.size(); ++i) order[i] = i;
        std::ranges::stable_sort(
            order, {}, [&](std::size_t i) { return std::pair(designed_[i].top, designed_[i].left); });
        for (const std::size_t i : order) {
            if (placed_[i].item->slidesLeft) slideLeft(i);
            if (placed_[i].item->grows) grow(placed_[i]);
            if (placed_[i].item->slidesUp != SlideUp::No) slideUp(i);
        }
    }

    int bottomMoved() const {
        int before = 0, now = 0;
        for (std::size_t i = 0; i < placed_.size(); ++i) {
            before = std::max(before, designed_[i].bottom);
            now = std::max(now, placed_[i].rect.bottom);
        }
        return now - before;
    }

  private:
    // An empty text that may grow takes no room at all.
    void grow(Placed& one) {
        if (one.inner) one.rect.bottom = one.rect.top + one.needed;
        if (!holdsText(one)) return;
        const int designed = one.rect.bottom - one.rect.top;
        const int needed =
            one.look.text.empty() ? 0 : ruler_.textSize(dc_, one.look, one.rect.right - one.rect.left).cy;
        one.rect.bottom = one.rect.top + (needed ? std::max(needed, designed) : 0);
    }

    // Keeps the distance from what stands above.
    void slideUp(std::size_t moving) {
        const RECT& own = designed_[moving];
        const bool all = placed_[moving].item->slidesUp == SlideUp::AllAbove;
        int top = own.top, nearest = 0;
        bool found = false;
        for (std::size_t i = 0; i < placed_.size(); ++i) {
            if (i == moving || designed_[i].bottom > own.top) continue;
            if (!all && !overlapAcross(designed_[i], own)) continue;
            const int moved = placed_[i].rect.bottom + own.top - designed_[i].bottom;
            nearest = found ? std::max(nearest, moved) : moved;
            found = true;
        }
        if (found) top = nearest;
        OffsetRect(&placed_[moving].rect, 0, top - placed_[moving].rect.top);
    }

    // To where the texts on the left end.
    void slideLeft(std::size_t moving) {
        const RECT& own = designed_[moving];
        int left = own.left, nearest = 0;
        bool found = false;
        for (std::size_t i = 0; i < placed_.size(); ++i) {
            if (i == moving || designed_[i].right > own.left || !overlapDown(designed_[i], own)) continue;
            const int moved = rightEnd(placed_[i]) + own.left - designed_[i].right;
            nearest = found ? std::max(nearest, moved) : moved;
            found = true;
        }
        if (found) left = std::min(left, nearest);
        OffsetRect(&placed_[moving].rect, left - placed_[moving].rect.left, 0);
    }

    int rightEnd(const Placed& one) const {
        if (!holdsText(one) || one.look.textFlags & (DT_RIGHT | DT_CENTER)) return one.rect.right;
        if (one.look.text.empty()) return one.rect.left;
        const int width = ruler_.textSize(dc_, one.look, one.rect.right - one.rect.left).cx;
        return std::min(one.rect.left + width, one.rect.right);
    }

    Ruler& ruler_;
    HDC dc_;
    std::span<Placed> placed_;
    std::vector<RECT> designed_;
};

}  // namespace

int Flow(Ruler& ruler, HDC dc, const Band& band, std::span<Placed> placed) {
    Flowing flowing(ruler, dc, placed);
    flowing.run();
    return std::max(band.height + flowing.bottomMoved(), 0);
}

}  // namespace control
