// Letters as programs without Unicode write them: one byte or two each, by the code page of their font.
#pragma once

#include <QStringDecoder>
#include <string>

namespace win32 {

constexpr int kWesternPage = 1252;

// The code page of a font's character set; 0: the text's own.
int CodePageOf(int characterSet);

class ByteLetters {
  public:
    // Empty while the letter isn't whole.
    std::string read(char byte, int codePage);
    bool isWithinLetter() const { return isWithinLetter_; }
    void leaveLetter();

  private:
    QStringDecoder decoder_;
    int codePage_ = -1;  // of the decoder; it has none yet
    bool isWithinLetter_ = false;
};

}  // namespace win32
