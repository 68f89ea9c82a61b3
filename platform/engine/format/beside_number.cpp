#include "engine/format/beside_number.h"

#include <algorithm>
#include <string>

#include "engine/format/display_format.h"
#include "engine/format/plain_signs.h"
#include "engine/property/letter_case.h"
#include "engine/property/letters.h"

namespace zve {
namespace {

// Beside their signs and codes, in small letters without points and blanks.
constexpr std::string_view kCurrencies =
    " us$ a$ au$ c$ ca$ hk$ nt$ nz$ r$ s$ cn¥ jp¥ gh₵ eur euro euros евро ευρώ dollar dollars rupees rs tl "
    "francs franken fr sfr kr kč zł lei đ đồng р руб рубль рубля рублей грн лв тг сом сўм ден บาท रु रुपये "
    "円 圓 圆 元 块 원 ドル 米ドル ユーロ 美元 欧元 歐元 유로 달러 ریال ريال جنيه درهم دينار ש״ח ש\"ח שקל ";

// What is counted or measured, as spreadsheets of East Asia and Russia show it in the cells of numbers.
constexpr std::string_view kUnits =
    " 個 箇 个 人 名 件 台 本 枚 冊 册 回 次 歳 岁 개 명 건 대 장 권 회 шт чел кг км ° ℃ № ";

std::string bare(std::string_view word) {
    std::string name = lowerCase(withPlainSigns(word));
    std::erase_if(name, [](char c) { return c == ' ' || c == '.'; });
    return name;
}

// As it stands beside the user's amounts. Elsewhere a single letter could mean anything.
bool isOwn(std::string_view name, Side side) {
    std::string amount = withPlainSigns(show(std::int64_t{1}, "[currency]", Type::Decimal).text);
    const std::size_t first = amount.find_first_of("0123456789"), last = amount.find_last_of("0123456789");
    if (first == amount.npos) return false;
    const bool isThere = side == (first ? Side::Before : Side::After);
    return name == bare(amount.erase(first, last + 1 - first)) && (isThere || name.size() > 1);
}

}  // namespace

bool endsWithSign(std::string_view text) {
    if (text.empty()) return false;
    std::size_t last = text.size() - 1;
    while (last > 0 && continuesCharacter(text[last])) --last;
    return isCurrencySign(text.substr(last));
}

bool keepsNumber(std::string_view word, Side side) {
    const std::string name = bare(word);
    if (name.empty()) return false;
    const auto isIn = [&](std::string_view words) { return words.find(' ' + name + ' ') != words.npos; };
    return isCurrencySign(name) || isCurrencyCode(word) || isIn(kCurrencies) || isIn(kUnits) ||
           isOwn(name, side);
}

}  // namespace zve
