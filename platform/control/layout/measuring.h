// The screen, to measure texts on where nothing is drawn. How texts are broken into lines: text_breaking.h.
#pragma once

#include "win32/win32.h"

namespace control {

class Measuring {
  public:
    Measuring() : dc_(GetDC(nullptr)) {}
    ~Measuring() { ReleaseDC(nullptr, dc_); }
    Measuring(const Measuring&) = delete;
    Measuring& operator=(const Measuring&) = delete;
    operator HDC() const { return dc_; }

  private:
    HDC dc_;
};

constexpr int kUnzoomed = 100;

}  // namespace control
