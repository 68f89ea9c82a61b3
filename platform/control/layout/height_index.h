// The heights of a long sequence of slots. Finding the slot at a position, or the position of a slot, takes a
// few steps however many there are.
#pragma once

#include <cstdint>
#include <vector>

namespace control {

class HeightIndex {
  public:
    struct Found {
        long slot = 0;
        std::int64_t top = 0;
    };

    long count() const { return count_; }
    std::int64_t total() const { return total_; }
    int height(long slot) const;
    std::int64_t top(long slot) const;
    Found at(std::int64_t y) const;  // the last slot for what lies below all

    void append(int height);
    void set(long slot, int height);
    void insert(long slot, int height);
    void erase(long slot);

  private:
    static constexpr int kBlock = 512;
    struct Block {
        std::vector<std::int32_t> heights;
        std::int64_t sum = 0;
    };
    struct Sum {
        long count = 0;
        std::int64_t height = 0;
    };
    struct Place {
        std::size_t block;
        std::size_t in;
        std::int64_t top;
    };
    Place find(long slot) const;
    void add(std::size_t block, long count, std::int64_t height);  // to the tree
    void rebuild();

    std::vector<Block> blocks_;
    std::vector<Sum> tree_;  // sums over blocks, each over as many as its lowest set bit says
    long count_ = 0;
    std::int64_t total_ = 0;
};

}  // namespace control
