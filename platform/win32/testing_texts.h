// For tests: a desktop with other texts.
#pragma once

// While it lives, the desktop's texts are so many pixels high.
class TextHeight {
  public:
    explicit TextHeight(int pixels);
    ~TextHeight();
    TextHeight(const TextHeight&) = delete;
    TextHeight& operator=(const TextHeight&) = delete;
};
