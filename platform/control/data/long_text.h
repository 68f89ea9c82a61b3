// A text of many megabytes. What it has isn't moved about while it grows.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "control/data/may_go_on.h"

namespace control {

class LongText {
  public:
    std::string end;  // whoever writes appends here, and settles it now and then

    void settle() {
        constexpr std::size_t kPiece = 1 << 20;
        if (end.size() < kPiece) return;
        pieces_.push_back(std::exchange(end, {}));
        end.reserve(kPiece + kPiece / 8);
    }
    template <class Each>
    void eachPiece(const Each& each) const {
        for (const std::string& piece : pieces_) each(piece);
        each(end);
    }
    // Empties it.
    std::string joined(const MayGoOn& goesOn, std::string beginning = {}) {
        std::size_t size = beginning.size();
        eachPiece([&](const std::string& piece) { size += piece.size(); });
        pieces_.push_back(std::move(end));
        beginning.reserve(size);
        for (std::string& piece : std::exchange(pieces_, {})) {
            beginning += std::exchange(piece, {});
            goesOn();
        }
        return beginning;
    }

  private:
    std::vector<std::string> pieces_;
};

}  // namespace control
