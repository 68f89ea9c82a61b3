// Documents of other programs are in the encoding that their declaration names. Here they are in UTF-8.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace zve {
class Converter;
}

namespace kxxml {

// Long texts are converted a little at a time: it is asked in between, and false ends the work unfinished.
using MayGoOn = std::function<bool()>;
inline const MayGoOn kAtOnce = [] { return true; };

// The bytes as UTF-8 without a mark in front; `decoded` also makes its line ends plain. UTF-16 is known by
// what it looks like; else they are in the letters that Windows has in the person's country.
std::string asUtf8(std::string_view bytes);
// Without a copy, unless something else was there.
void makeUtf8(std::string& bytes, const MayGoOn& goesOn = kAtOnce);
std::string decoded(std::string_view bytes);
std::string withPlainLineEnds(std::string_view text);

bool isKnownEncoding(const std::string& encoding);
std::string fromDeclared(std::string file, const MayGoOn& goesOn = kAtOnce);

// Writes a document piece by piece; none ends within a section. Characters that the encoding lacks become
// references. The encoding is a known one.
class Encoder {
  public:
    explicit Encoder(const std::string& encoding);
    ~Encoder();
    void append(std::string_view piece, std::string& out);

  private:
    std::unique_ptr<zve::Converter> converter_;
};

}  // namespace kxxml
