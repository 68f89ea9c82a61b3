// A list for cells and rows that never moves what it holds: each new piece has room for as much as all
// before it. Growing a list of a million takes no longer than growing one of ten.
#pragma once

#include <algorithm>
#include <bit>
#include <memory>
#include <vector>

namespace zve {

template <class Item>
class Pieces {
  public:
    Pieces() = default;
    Pieces(const Pieces& other) {
        while (size_ < other.size_) {
            addPiece();
            const auto count = std::min(static_cast<std::size_t>(end_ - next_), other.size_ - size_);
            next_ = std::copy_n(other.at(size_), count, next_);
            size_ += count;
        }
    }
    Pieces(Pieces&& other) noexcept { swap(other); }
    Pieces& operator=(Pieces other) noexcept {
        swap(other);
        return *this;
    }

    std::size_t size() const { return size_; }
    bool empty() const { return size_ == 0; }
    Item& operator[](std::size_t index) { return *at(index); }
    const Item& operator[](std::size_t index) const { return *at(index); }
    const Item& back() const { return *at(size_ - 1); }

    void push_back(Item item) {
        if (next_ == end_) addPiece();
        *next_++ = item;
        ++size_;
    }
    void shorten(std::size_t size) {
        if (size >= size_) return;
        if (!size) return clear();
        next_ = at(size - 1) + 1;
        size_ = size;
        pieces_.resize(pieceOf(size - 1) + 1);
        end_ = pieces_.back().get() + (kFirst << (pieces_.size() - 1));
    }
    void clear() { *this = {}; }
    void swap(Pieces& other) noexcept {
        pieces_.swap(other.pieces_);
        std::swap(size_, other.size_);
        std::swap(next_, other.next_);
        std::swap(end_, other.end_);
    }

  private:
    static constexpr std::size_t kFirst = 16;  // a power of two
    static constexpr int kFirstWidth = std::bit_width(kFirst);

    static std::size_t pieceOf(std::size_t index) {
        return static_cast<std::size_t>(std::bit_width(index + kFirst) - kFirstWidth);
    }
    Item* at(std::size_t index) const {
        const std::size_t piece = pieceOf(index);
        return pieces_[piece].get() + (index + kFirst - (kFirst << piece));
    }
    void addPiece() {
        const std::size_t room = kFirst << pieces_.size();
        next_ = pieces_.emplace_back(std::make_unique_for_overwrite<Item[]>(room)).get();
        end_ = next_ + room;
    }

    std::vector<std::unique_ptr<Item[]>> pieces_;
    std::size_t size_ = 0;
    Item* next_ = nullptr;
    Item* end_ = nullptr;
};

}  // namespace zve
