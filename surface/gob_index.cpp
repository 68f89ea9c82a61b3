#include "surface/gob_index.h"

#include <algorithm>

#include "surface/geometry.h"

namespace surface {
namespace {

constexpr int kCellShift = 8;  // cells of 256 pixels
// A gob that covers more cells is looked at in every search.
constexpr std::int64_t kMostCells = 64;

struct CellRange {
    int left;
    int top;
    int right;
    int bottom;
    std::int64_t count() const {
        return (static_cast<std::int64_t>(right) - left + 1) * (static_cast<std::int64_t>(bottom) - top + 1);
    }
    template <class Visitor>
    void forEach(const Visitor& visit) const {
        for (int y = top; y <= bottom; ++y) {
            for (int x = left; x <= right; ++x) {
                visit((static_cast<std::uint64_t>(static_cast<std::uint32_t>(y)) << 32) |
                      static_cast<std::uint32_t>(x));
            }
        }
    }
};

CellRange CellsOf(const RECT& area) {
    return {area.left >> kCellShift, area.top >> kCellShift, area.right >> kCellShift,
            area.bottom >> kCellShift};
}

bool Meets(const RECT& a, const RECT& b) {
    return a.left <= b.right && b.left <= a.right && a.top <= b.bottom && b.top <= a.bottom;
}

void EraseFrom(std::vector<KXDRAW_GOB*>& cell, const KXDRAW_GOB& gob) {
    const auto found = std::find(cell.begin(), cell.end(), &gob);
    *found = cell.back();
    cell.pop_back();
}

}  // namespace

void GobIndex::orderInFront(KXDRAW_GOB& gob) {
    gob.order = ++front_;
}

void GobIndex::orderBehind(KXDRAW_GOB& gob) {
    gob.order = --back_;
}

void GobIndex::orderAt(KXDRAW_GOB& gob, std::int64_t order) {
    gob.order = order;
    front_ = std::max(front_, order);
    back_ = std::min(back_, order);
}

void GobIndex::add(KXDRAW_GOB& gob) {
    gob.listed = true;
    changed(gob);
}

void GobIndex::remove(KXDRAW_GOB& gob) {
    if (gob.pendingSlot >= 0) {
        pending_[static_cast<std::size_t>(gob.pendingSlot)] = nullptr;
        gob.pendingSlot = -1;
    }
    erase(gob);
    gob.listed = false;
}

void GobIndex::changed(KXDRAW_GOB& gob) {
    KXDRAW_GOB* top = &gob;
    while (top->group && !top->group->memberHandles) top = top->group;
    if (top->listed && top->pendingSlot < 0) {
        top->pendingSlot = static_cast<int>(pending_.size());
        pending_.push_back(top);
    }
}

std::vector<KXDRAW_GOB*> GobIndex::find(const RECT& area) {
    settle();
    ++query_;
    std::vector<KXDRAW_GOB*> found;
    const auto collect = [&](const Cell& cell) {
        for (KXDRAW_GOB* gob : cell) {
            if (gob->lastQuery != query_ && Meets(gob->indexedRect, area)) {
                gob->lastQuery = query_;
                found.push_back(gob);
            }
        }
    };
    collect(large_);
    const CellRange cells = CellsOf(area);
    if (cells.count() > static_cast<std::int64_t>(cells_.size())) {
        for (const auto& [key, cell] : cells_) collect(cell);
    } else {
        cells.forEach([&](std::uint64_t key) {
            if (const auto cell = cells_.find(key); cell != cells_.end()) collect(cell->second);
        });
    }
    std::sort(found.begin(), found.end(),
              [](const KXDRAW_GOB* a, const KXDRAW_GOB* b) { return a->order < b->order; });
    return found;
}

void GobIndex::settle() {
    for (KXDRAW_GOB* gob : pending_) {
        if (gob) {
            gob->pendingSlot = -1;
            erase(*gob);
            if (!gob->memberHandles) insert(*gob);
        }
    }
    pending_.clear();
}

void GobIndex::insert(KXDRAW_GOB& gob) {
    gob.indexedRect = AreaOf(gob);
    gob.indexed = true;
    const CellRange cells = CellsOf(gob.indexedRect);
    if (cells.count() > kMostCells)
        large_.push_back(&gob);
    else
        cells.forEach([&](std::uint64_t key) { cells_[key].push_back(&gob); });
}

void GobIndex::erase(KXDRAW_GOB& gob) {
    if (!gob.indexed) return;
    gob.indexed = false;
    const CellRange cells = CellsOf(gob.indexedRect);
    if (cells.count() > kMostCells) {
        EraseFrom(large_, gob);
    } else {
        cells.forEach([&](std::uint64_t key) {
            const auto cell = cells_.find(key);
            EraseFrom(cell->second, gob);
            if (cell->second.empty()) cells_.erase(cell);
        });
    }
}

RECT AreaOf(const KXDRAW_GOB& gob) {
    RECT area = gob.rect == kEmptyBounds ? kEmptyBounds : Normalized(gob.rect);
    if (gob.pen) InflateRect(&area, gob.pen->pen.width, gob.pen->pen.width);
    for (const KXDRAW_GOB* member = gob.firstMember; member; member = member->next) {
        const RECT covered = AreaOf(*member);
        area = {std::min(area.left, covered.left), std::min(area.top, covered.top),
                std::max(area.right, covered.right), std::max(area.bottom, covered.bottom)};
    }
    return area;
}

}  // namespace surface
