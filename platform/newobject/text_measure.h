// How much room texts take on the screen, in pixels of 96 to the inch.
#pragma once

#include "engine/object/model.h"
#include "win32/win32.h"

namespace newobject {

class TextMeasure {
  public:
    // Measures in the font that the element says.
    explicit TextMeasure(const zve::Element& look);
    ~TextMeasure();
    TextMeasure(const TextMeasure&) = delete;
    TextMeasure& operator=(const TextMeasure&) = delete;

    int width(std::string_view text) const;  // of its widest line
    int digits(int count) const;
    int linesIn(std::string_view text, int width) const;  // broken at blanks
    int line() const { return line_; }

  private:
    int atUsualResolution(int pixels) const;

    HDC dc_;
    HFONT font_;
    HFONT before_;
    int line_ = 0;
};

}  // namespace newobject
