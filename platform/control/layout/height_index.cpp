#include "control/layout/height_index.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace control {
namespace {

// The last of the blocks that still begins there, with the sums over those before it.
template <class Sum, class BeginsThere>
std::pair<std::size_t, Sum> LastBlock(const std::vector<Sum>& tree, std::size_t count,
                                      const BeginsThere& beginsThere) {
    std::size_t block = 0;
    Sum before;
    for (std::size_t step = std::bit_floor(tree.size() - 1); step; step /= 2) {
        if (block + step >= tree.size() || block + step >= count) continue;
        const Sum& more = tree[block + step];
        const Sum sum{before.count + more.count, before.height + more.height};
        if (!beginsThere(sum)) continue;
        block += step;
        before = sum;
    }
    return {block, before};
}

}  // namespace

void HeightIndex::add(std::size_t block, long count, std::int64_t height) {
    blocks_[block].sum += height;
    count_ += count;
    total_ += height;
    for (std::size_t i = block + 1; i < tree_.size(); i += i & -i) {
        tree_[i].count += count;
        tree_[i].height += height;
    }
}

void HeightIndex::rebuild() {
    tree_.assign(std::bit_ceil(blocks_.size() + 1) + 1, {});
    for (std::size_t i = 1; i < tree_.size(); ++i) {
        if (i <= blocks_.size()) {
            tree_[i].count += static_cast<long>(blocks_[i - 1].heights.size());
            tree_[i].height += blocks_[i - 1].sum;
        }
        if (const std::size_t up = i + (i & -i); up < tree_.size()) {
            tree_[up].count += tree_[i].count;
            tree_[up].height += tree_[i].height;
        }
    }
}

HeightIndex::Place HeightIndex::find(long slot) const {
    const auto [block, before] =
        LastBlock(tree_, blocks_.size(), [slot](const Sum& before) { return before.count <= slot; });
    return {block, static_cast<std::size_t>(slot - before.count), before.height};
}

int HeightIndex::height(long slot) const {
    const Place place = find(slot);
    return blocks_[place.block].heights[place.in];
}

std::int64_t HeightIndex::top(long slot) const {
    if (slot >= count_) return total_;
    const Place place = find(slot);
    std::int64_t top = place.top;
    for (std::size_t i = 0; i < place.in; ++i) top += blocks_[place.block].heights[i];
    return top;
}

HeightIndex::Found HeightIndex::at(std::int64_t y) const {
    if (!count_) return {};
    auto [block, before] =
        LastBlock(tree_, blocks_.size(), [y](const Sum& before) { return before.height <= y; });
    const auto& heights = blocks_[block].heights;
    std::size_t in = 0;
    while (in + 1 < heights.size() && before.height + heights[in] <= y) before.height += heights[in++];
    return {before.count + static_cast<long>(in), before.height};
}

void HeightIndex::append(int height) {
    if (blocks_.empty() || blocks_.back().heights.size() >= kBlock) {
        blocks_.emplace_back().heights.reserve(kBlock);
        if (blocks_.size() + 1 >= tree_.size()) rebuild();
    }
    blocks_.back().heights.push_back(height);
    add(blocks_.size() - 1, 1, height);
}

void HeightIndex::set(long slot, int height) {
    const Place place = find(slot);
    std::int32_t& old = blocks_[place.block].heights[place.in];
    add(place.block, 0, height - old);
    old = height;
}

void HeightIndex::insert(long slot, int height) {
    if (slot >= count_) return append(height);
    const Place place = find(slot);
    auto& heights = blocks_[place.block].heights;
    heights.insert(heights.begin() + static_cast<std::ptrdiff_t>(place.in), height);
    add(place.block, 1, height);
    if (heights.size() < 2 * kBlock) return;
    Block upper;
    upper.heights.assign(heights.begin() + kBlock, heights.end());
    for (const int each : upper.heights) upper.sum += each;
    heights.resize(kBlock);
    blocks_[place.block].sum -= upper.sum;
    blocks_.insert(blocks_.begin() + static_cast<std::ptrdiff_t>(place.block) + 1, std::move(upper));
    rebuild();
}

void HeightIndex::erase(long slot) {
    const Place place = find(slot);
    auto& heights = blocks_[place.block].heights;
    const int old = heights[place.in];
    heights.erase(heights.begin() + static_cast<std::ptrdiff_t>(place.in));
    add(place.block, -1, -old);
    if (!heights.empty()) return;
    blocks_.erase(blocks_.begin() + static_cast<std::ptrdiff_t>(place.block));
    rebuild();
}

}  // namespace control
