#include "engine/format/beside_number.h"

#include <algorithm>
#include <set>
#include <string>

#include "engine/format/display_format.h"
#include "engine/format/plain_signs.h"
#include "engine/property/letter_case.h"
#include "engine/property/letters.h"

namespace zve {
namespace {

// What ICU lacks, in small letters without points and blanks. It has many names only with their country, as
// "US dollars".
constexpr std::string_view kCurrencies =
    " dollar dollars pounds rupees francs franken fr sfr s$ đ đồng р руб рубль рубля рублей тг रु रुपये "
    "ريال جنيه درهم دينار ש״ח ש\"ח שקל 元 圓 圆 块 원 ドル 달러 ";

// What is counted or measured, as spreadsheets of East Asia and Russia show it in the cells of numbers.
constexpr std::string_view kUnits =
    " 個 箇 个 人 名 件 台 本 枚 冊 册 回 次 歳 岁 개 명 건 대 장 권 회 шт чел кг км ° ℃ № ";

std::string bare(std::string_view word) {
    std::string name = lowerCase(withPlainSigns(word));
    std::erase_if(name, [](char c) { return c == ' ' || c == '.'; });
    return name;
}

// Codes stay in capitals, as some are words: "5 all" is no Albanian money.
bool isCode(std::string_view name) {
    return name.size() == 3 && std::ranges::all_of(name, [](char c) { return c >= 'A' && c <= 'Z'; });
}

const std::set<std::string, std::less<>>& currencies() {
    static std::set<std::string, std::less<>> currencies;
    static std::string locale;
    if (currencies.empty() || locale != formatSettings().locale) {
        currencies.clear();
        locale = formatSettings().locale;
        for (const std::string& name : currencyNames(locale))
            currencies.insert(isCode(name) ? name : bare(name));
    }
    return currencies;
}

// As it stands beside the user's amounts.
bool isOwn(std::string_view name, Side side) {
    const std::string amount = withPlainSigns(show(std::int64_t{1}, "[currency]", Type::Decimal).text);
    const std::size_t first = amount.find_first_of("0123456789"), last = amount.find_last_of("0123456789");
    if (first == amount.npos) return false;
    return name == bare(side == Side::Before ? amount.substr(0, first) : amount.substr(last + 1));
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
    if (isCurrencySign(name) || isIn(kCurrencies) || isIn(kUnits) || isOwn(name, side)) return true;
    // A single letter could mean anything elsewhere.
    return name.size() > 1 && (currencies().contains(name) || currencies().contains(word));
}

}  // namespace zve
