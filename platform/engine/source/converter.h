// Texts in other encodings than UTF-8.
#pragma once

#include <iconv.h>

#include <functional>
#include <string>
#include <string_view>

namespace zve {

// It is asked in between, and false ends the work unfinished.
using MayConvert = std::function<bool()>;

class Converter {
  public:
    Converter(const std::string& to, const std::string& from);
    ~Converter();
    Converter(const Converter&) = delete;
    Converter& operator=(const Converter&) = delete;

    bool isValid() const;
    // Takes off the text what could be converted: the rest begins with what couldn't.
    void append(
        std::string_view& text, std::string& out, const MayConvert& goesOn = [] { return true; });
    // The last letter waits for an accent that might follow, as in Hebrew and Vietnamese.
    void finish(std::string& out);

  private:
    iconv_t converter_;
};

// What programs without Unicode wrote: in the letters that Windows has where the person lives, or, when it is
// none of these, in Western ones.
std::string fromWindowsLetters(
    std::string_view bytes, const MayConvert& goesOn = [] { return true; });

}  // namespace zve
