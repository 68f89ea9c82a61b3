#include "win32/core/byte_letters.h"

#include <algorithm>

namespace win32 {
namespace {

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
        decoder_ = QStringDecoder(NameOf(codePage).c_str());
        if (!decoder_.isValid()) decoder_ = QStringDecoder(NameOf(kWesternPage).c_str());
        isWithinLetter_ = false;
    }
    const QString letter = decoder_(QByteArrayView(&byte, 1));
    isWithinLetter_ = letter.isEmpty();
    return letter.toStdString();
}

void ByteLetters::leaveLetter() {
    if (isWithinLetter_) decoder_.resetState();
    isWithinLetter_ = false;
}

}  // namespace win32
