#include "runtime/xml/encoding.h"

#include <iconv.h>

#include <array>
#include <cerrno>
#include <optional>

#include "runtime/xml/characters.h"

namespace kxxml {

class Converter {
  public:
    Converter(const std::string& to, const std::string& from)
        : converter_(iconv_open(to.c_str(), from.c_str())) {}
    ~Converter() {
        if (isValid()) iconv_close(converter_);
    }
    Converter(const Converter&) = delete;
    Converter& operator=(const Converter&) = delete;

    bool isValid() const { return converter_ != reinterpret_cast<iconv_t>(-1); }

    // Takes off the text what could be converted: the rest begins with what couldn't.
    void append(std::string_view& text, std::string& out, const MayGoOn& goesOn = kAtOnce) {
        std::array<char, 1 << 16> room;
        char* from = const_cast<char*>(text.data());
        std::size_t left = text.size();
        bool isFull = true;
        while (left && isFull && goesOn()) {
            char* to = room.data();
            std::size_t free = room.size();
            isFull =
                iconv(converter_, &from, &left, &to, &free) == static_cast<std::size_t>(-1) && errno == E2BIG;
            out.append(room.data(), room.size() - free);
        }
        text.remove_prefix(text.size() - left);
    }

  private:
    iconv_t converter_;
};

namespace {

constexpr std::string_view kSection = "<![CDATA[", kSectionEnd = "]]>";

bool IsInSection(std::string_view document, std::size_t at) {
    const std::size_t begin = document.rfind(kSection, at);
    return begin != document.npos && document.substr(begin, at - begin).find(kSectionEnd) == document.npos;
}

std::string EncodingIn(std::string_view declaration) {
    declaration = declaration.substr(0, declaration.find('>'));
    const std::size_t name = declaration.find("encoding");
    const std::size_t begin = declaration.find_first_of("\"'", name);
    if (!declaration.starts_with("<?xml") || name == declaration.npos || begin == declaration.npos) return {};
    const std::size_t end = declaration.find(declaration[begin], begin + 1);
    return std::string(declaration.substr(begin + 1, end - begin - 1));
}

std::optional<std::string> Converted(std::string_view file, const std::string& encoding,
                                     const MayGoOn& goesOn = kAtOnce) {
    Converter converter("UTF-8", encoding);
    std::string text;
    text.reserve(2 * file.size());  // to move it all while it grows would take long
    if (converter.isValid()) converter.append(file, text, goesOn);
    // The declaration may name an encoding in which it isn't written itself.
    const bool isRead = converter.isValid() && file.empty() && text.find('<') < text.find('>');
    return isRead ? std::optional(std::move(text)) : std::nullopt;
}

}  // namespace

bool isKnownEncoding(const std::string& encoding) {
    return !encoding.empty() && Converter(encoding, "UTF-8").isValid();
}

Encoder::Encoder(const std::string& encoding) : converter_(std::make_unique<Converter>(encoding, "UTF-8")) {}
Encoder::~Encoder() = default;

void Encoder::append(std::string_view piece, std::string& out) {
    const bool hasSections = piece.find(kSection) != piece.npos;
    for (std::string_view rest = piece; !rest.empty();) {
        converter_->append(rest, out);
        if (rest.empty()) break;
        const bool isApart = hasSections && IsInSection(piece, piece.size() - rest.size());
        std::string reference = "&#" + std::to_string(takeCharacter(rest)) + ';';
        if (isApart) reference = std::string(kSectionEnd) + reference + std::string(kSection);
        std::string_view written = reference;
        converter_->append(written, out);
    }
}

std::string fromDeclared(std::string file, const MayGoOn& goesOn) {
    using namespace std::string_view_literals;
    constexpr std::size_t kLongest = 200;  // of a declaration
    for (const auto& [beginning, encoding] :
         {std::pair("<\0\0\0"sv, "UCS-4LE"), std::pair("\0\0\0<"sv, "UCS-4BE")})
        if (file.starts_with(beginning)) return Converted(file, encoding, goesOn).value_or(std::string());
    std::string declaration = file.substr(0, kLongest);
    if (file.starts_with("\x4C\x6F\xA7\x94")) declaration = Converted(declaration, "IBM037").value_or("");
    const std::string encoding = EncodingIn(declaration);
    const bool isForeign = !encoding.empty() && encoding != "UTF-8" && encoding != "utf-8";
    if (auto text = isForeign ? Converted(file, encoding, goesOn) : std::nullopt) return std::move(*text);
    makeUtf8(file, goesOn);
    return file;
}

}  // namespace kxxml
