// Draws what a Placement has placed, on the window as on paper.
#pragma once

#include <map>

#include "control/layout/placement.h"

namespace control {

// Pictures at the sizes at which they were last drawn.
class Pictures {
  public:
    explicit Pictures(HINSTANCE module = nullptr) : module_(module) {}
    // The picture of a look; null: there is none, or it can't be read.
    const KXVM_PICTURE* find(const looks::Canvas& canvas, const looks::Look& look, const RECT& rect);
    void forget() { kept_.clear(); }

  private:
    HINSTANCE module_;  // holds the pictures of the buttons' actions
    std::map<std::tuple<std::string, int, bool, int, int>, PictureOwner> kept_;
};

void Draw(looks::Canvas& canvas, const Placed& placed, Pictures& pictures);

}  // namespace control
