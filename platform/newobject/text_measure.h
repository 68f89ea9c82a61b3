// How much room texts take on the screen, in pixels of 96 to the inch.
#pragma once

#include "engine/object/model.h"
#include "win32/owned.h"

namespace newobject {

class TextMeasure {
  public:
    // Measures in the font that the element says.
    explicit TextMeasure(const zve::Element& look);

    int width(std::string_view text) const;  // of its widest line
    int digits(int count) const;
    int linesIn(std::string_view text, int width) const;  // broken at blanks
    int line() const { return line_; }

  private:
    int atUsualResolution(int pixels) const;

    const win32::WindowDC dc_;
    const win32::Selected<win32::Owned<HFONT>> font_;
    int line_ = 0;
};

}  // namespace newobject
