#include "win32/gdi/pdf_letters.h"

#include <QFile>
#include <QString>
#include <algorithm>
#include <charconv>
#include <functional>
#include <span>
#include <string_view>

namespace win32 {
namespace {

// Beginning with U+2E80: the characters that look like these parts of others.
constexpr char16_t kFirstRadical = 0x2E80;
constexpr std::u16string_view kRadicals =
    u"⺀厂乛乚乙亻冂⺇刀刂卜㔾小小兀尣尢⺑巳幺彑彐忄心扌攵⺚旡日月"
    u"歺母民氵氺灬爫爫丬牛犭王⺪目示礻⺮糹纟罓罒㓁冗⺵羊⺷⺸耂肀聿"
    u"肉⺽艹艹艹虎衤覀西见角⻇讠贝⻊车辶辶辶邑钅長镸长门⻕阝雨青韦"
    u"页风飞食⻞飠饣⻡马骨鬼鱼鸟卤麦黄黾斉齐歯齿竜龙龜亀龟";

char16_t UsualLetter(char16_t letter) {
    const auto isWithin = [&](char16_t first, char16_t last) { return letter >= first && letter <= last; };
    if (letter == u'\t') return u' ';
    if (isWithin(kFirstRadical, kFirstRadical + kRadicals.size() - 1))
        return kRadicals[letter - kFirstRadical];
    const bool isForm = isWithin(0x2F00, 0x2FD5) || isWithin(0xFB50, 0xFDFB) || isWithin(0xFE70, 0xFEFC);
    const QString usual =
        isForm ? QString(letter).normalized(QString::NormalizationForm_KC) : QString(letter);
    return usual.size() == 1 ? usual[0].unicode() : letter;  // two that are joined stay so
}

void NameUsualLetter(std::span<char> digits) {
    unsigned letter = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), letter, 16);
    const QByteArray usual = QByteArray::number(UsualLetter(static_cast<char16_t>(letter)), 16).toUpper();
    std::ranges::copy(usual.rightJustified(4, '0'), digits.begin());
}

// "<first shape> <last shape> " and a list of letters in brackets, or the first one of an alphabet's part.
void NameUsualLetters(std::span<char> line) {
    constexpr std::size_t kLetters = 14, kDigits = 4;
    if (line.size() < kLetters + kDigits + 2 || line[0] != '<') return;
    const bool isList =
        line[kLetters] == '[' || std::ranges::equal(line.subspan(1, kDigits), line.subspan(8, kDigits));
    for (std::size_t at = kLetters; isList && at + kDigits < line.size(); ++at)
        if (line[at] == '<') NameUsualLetter(line.subspan(at + 1, kDigits));
}

}  // namespace

void NameUsualLetters(const QString& pdf) {
    QFile file(pdf);
    if (!file.open(QIODevice::ReadWrite)) return;
    auto* const bytes = reinterpret_cast<char*>(file.map(0, file.size()));
    if (!bytes) return;
    char* const end = bytes + file.size();
    const auto find = [end](char* from, std::string_view word) {
        return std::search(from, end, std::boyer_moore_horspool_searcher(word.begin(), word.end()));
    };
    for (char* table = find(bytes, "beginbfrange"); table != end; table = find(table, "beginbfrange"))
        for (char* const last = find(table, "endbfrange"); table != last;) {
            char* const next = std::find(table, last, '\n');
            NameUsualLetters(std::span(table, next));
            table = next == last ? last : next + 1;
        }
}

}  // namespace win32
