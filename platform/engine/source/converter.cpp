#include "engine/source/converter.h"

#include <array>
#include <cerrno>

#include "engine/format/display_format.h"

namespace zve {

Converter::Converter(const std::string& to, const std::string& from)
    : converter_(iconv_open(to.c_str(), from.c_str())) {}

Converter::~Converter() {
    if (isValid()) iconv_close(converter_);
}

bool Converter::isValid() const {
    return converter_ != reinterpret_cast<iconv_t>(-1);
}

void Converter::append(std::string_view& text, std::string& out, const MayConvert& goesOn) {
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

void Converter::finish(std::string& out) {
    std::array<char, 16> room;
    char* to = room.data();
    std::size_t free = room.size();
    iconv(converter_, nullptr, nullptr, &to, &free);
    out.append(room.data(), room.size() - free);
}

namespace {

constexpr const char* kWestern = "CP1252";

const char* encodingOfWindows() {
    constexpr struct {
        std::string_view locales;
        const char* encoding;
    } kEncodings[] = {{"zh", "GB18030"},
                      {"zh_TW zh_HK zh_MO", "CP950"},
                      {"ja", "CP932"},
                      {"ko", "CP949"},
                      {"cs sk pl hu ro hr bs sl sq", "CP1250"},
                      {"ru uk be bg mk sr kk ky tg mn", "CP1251"},
                      {"el", "CP1253"},
                      {"tr az", "CP1254"},
                      {"he", "CP1255"},
                      {"ar fa ur", "CP1256"},
                      {"et lv lt", "CP1257"},
                      {"vi", "CP1258"},
                      {"th", "CP874"}};
    const std::string_view locale = formatSettings().locale;
    for (const std::string_view name : {locale, locale.substr(0, locale.find('_'))})
        for (const auto& [locales, encoding] : kEncodings)
            if (!name.empty() && locales.find(name) != locales.npos) return encoding;
    return kWestern;
}

}  // namespace

std::string fromWindowsLetters(std::string_view bytes, const MayConvert& goesOn) {
    std::string text;
    for (const char* const encoding : {encodingOfWindows(), kWestern}) {
        Converter converter("UTF-8", encoding);
        text.clear();
        text.reserve(2 * bytes.size());  // to move it all while it grows would take long
        std::string_view rest = bytes;
        converter.append(rest, text, goesOn);
        // A few bytes stand for nothing there.
        while (encoding == kWestern && !rest.empty() && goesOn()) {
            rest.remove_prefix(1);
            converter.append(rest, text, goesOn);
        }
        converter.finish(text);
        if (rest.empty() || !goesOn()) break;
    }
    return text;
}

}  // namespace zve
