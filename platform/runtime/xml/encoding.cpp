#include "runtime/xml/encoding.h"

#include <QStringDecoder>
#include <optional>

#include "engine/source/converter.h"
#include "runtime/xml/characters.h"

namespace kxxml {

namespace {

// A sign stands in the place of bytes that are no letter.
std::string FromUnicode(std::string_view bytes, QStringDecoder::Encoding encoding, const MayGoOn& goesOn) {
    constexpr std::size_t kSlice = 1 << 16;
    QStringDecoder decoder(encoding);
    std::string text;
    text.reserve(bytes.size());
    for (std::size_t at = 0; at < bytes.size() && goesOn(); at += kSlice) {
        const std::string_view slice = bytes.substr(at, kSlice);
        const QString letters = decoder(QByteArrayView(slice.data(), qsizetype(slice.size())));
        text += letters.toStdString();
    }
    return text;
}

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
    zve::Converter converter("UTF-8", encoding);
    std::string text;
    text.reserve(2 * file.size());  // to move it all while it grows would take long
    if (converter.isValid()) {
        converter.append(file, text, goesOn);
        converter.finish(text);
    }
    // The declaration may name an encoding in which it isn't written itself.
    const bool isRead = converter.isValid() && file.empty() && text.find('<') < text.find('>');
    return isRead ? std::optional(std::move(text)) : std::nullopt;
}

}  // namespace

std::string withPlainLineEnds(std::string_view text) {
    std::string plain;
    plain.reserve(text.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '\r' && text.substr(i + 1).starts_with('\n')) continue;
        plain += text[i] == '\r' ? '\n' : text[i];
    }
    return plain;
}

void makeUtf8(std::string& bytes, const MayGoOn& goesOn) {
    using namespace std::string_view_literals;
    for (const auto& [beginning, encoding] :
         {std::pair("\xFF\xFE"sv, QStringDecoder::Utf16LE), std::pair("\xFE\xFF"sv, QStringDecoder::Utf16BE)})
        if (bytes.starts_with(beginning)) {
            bytes = FromUnicode(std::string_view(bytes).substr(2), encoding, goesOn);
            return;
        }
    const bool isMarked = bytes.starts_with("\xEF\xBB\xBF");
    if (bytes.starts_with("<\0"sv) || bytes.starts_with("\0<"sv))
        bytes = FromUnicode(bytes, bytes.front() == '\0' ? QStringDecoder::Utf16BE : QStringDecoder::Utf16LE,
                            goesOn);
    else if (isMarked)
        bytes.erase(0, 3);
    unsigned characters = 0;
    const auto asked = [&] {
        constexpr unsigned kOften = 0xFFFF;
        return (++characters & kOften) != 0 || goesOn();
    };
    if (ascii::isUtf8(bytes, asked)) return;
    bytes =
        isMarked ? FromUnicode(bytes, QStringDecoder::Utf8, goesOn) : zve::fromWindowsLetters(bytes, goesOn);
}

std::string asUtf8(std::string_view bytes) {
    std::string text(bytes);
    makeUtf8(text);
    return text;
}

std::string decoded(std::string_view bytes) {
    return withPlainLineEnds(asUtf8(bytes));
}

bool isKnownEncoding(const std::string& encoding) {
    return !encoding.empty() && zve::Converter(encoding, "UTF-8").isValid();
}

Encoder::Encoder(const std::string& encoding)
    : converter_(std::make_unique<zve::Converter>(encoding, "UTF-8")) {}
Encoder::~Encoder() = default;

void Encoder::append(std::string_view piece, std::string& out) {
    const bool hasSections = piece.find(kSection) != piece.npos;
    for (std::string_view rest = piece; !rest.empty();) {
        converter_->append(rest, out);
        if (rest.empty()) break;
        const bool isApart = hasSections && IsInSection(piece, piece.size() - rest.size());
        std::string reference = "&#" + std::to_string(readCharacter(rest)) + ';';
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
