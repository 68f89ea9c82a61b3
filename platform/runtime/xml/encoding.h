// Documents of other programs are in the encoding that their declaration names. Here they are in UTF-8.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "runtime/xml/characters.h"

namespace kxxml {

bool isKnownEncoding(const std::string& encoding);
std::string fromDeclared(std::string file, const MayGoOn& goesOn = kAtOnce);

// Writes a document piece by piece; none ends within a section. Characters that the encoding lacks become
// references. The encoding is a known one.
class Converter;
class Encoder {
  public:
    explicit Encoder(const std::string& encoding);
    ~Encoder();
    void append(std::string_view piece, std::string& out);

  private:
    std::unique_ptr<Converter> converter_;
};

}  // namespace kxxml
