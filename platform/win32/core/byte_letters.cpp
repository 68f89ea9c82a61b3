#include "win32/core/byte_letters.h"

#include <algorithm>
#include <array>

namespace win32 {
namespace {

// From 0x80 on; beyond 0x9F they are those of Unicode.
constexpr std::array<char16_t, 32> kWestern{0x20AC, 0x81,   0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021,
                                            0x02C6, 0x2030, 0x0160, 0x2039, 0x0152, 0x8D,   0x017D, 0x8F,
                                            0x90,   0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014,
                                            0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x9D,   0x017E, 0x0178};

std::string Western(unsigned char byte) {
    const char16_t letter = byte >= 0x80 && byte < 0xA0 ? kWestern[byte - 0x80U] : byte;
    return QString(QChar(letter)).toStdString();
}

constexpr struct {
    int characterSet;
    int codePage;
} kPages[] = {
    {0, kWesternPage}, {77, 10000}, {128, 932},  {129, 949},  {134, 936},  {136, 950},
    {161, 1253},       {162, 1254}, {163, 1258}, {177, 1255}, {178, 1256}, {186, 1257},
    {204, 1251},       {222, 874},  {238, 1250}, {254, 437},  {255, 850},
};

std::string NameOf(int codePage) {
    constexpr int kMac = 10000, kUtf8 = 65001, kFirstOfWindows = 874;
    if (codePage == kMac) return "macintosh";
    if (codePage == kUtf8) return "UTF-8";
    return (codePage < kFirstOfWindows ? "ibm-" : "windows-") + std::to_string(codePage);
}

}  // namespace

int CodePageOf(int characterSet) {
    const auto* found =
        std::ranges::find(kPages, characterSet, [](const auto& row) { return row.characterSet; });
    return found == std::end(kPages) ? 0 : found->codePage;
}

std::string ByteLetters::read(char byte, int codePage) {
    if (codePage != codePage_) {
        codePage_ = codePage;
        decoder_ = codePage == kWesternPage ? QStringDecoder() : QStringDecoder(NameOf(codePage).c_str());
        isWithinLetter_ = false;
    }
    if (!decoder_.isValid()) return Western(static_cast<unsigned char>(byte));
    const QString letter = decoder_(QByteArrayView(&byte, 1));
    isWithinLetter_ = letter.isEmpty();
    return letter.toStdString();
}

void ByteLetters::leaveLetter() {
    if (isWithinLetter_) decoder_.resetState();
    isWithinLetter_ = false;
}

}  // namespace win32
