#include "engine/format/beside_number.h"

#include <algorithm>
#include <string>

#include "engine/format/display_format.h"
#include "engine/format/plain_signs.h"
#include "engine/property/letter_case.h"

namespace zve {
namespace {

constexpr std::string_view kCodes =
    "AED AFN ALL AMD ANG AOA ARS AUD AWG AZN BAM BBD BDT BGN BHD BIF BMD BND BOB BRL BSD BTN BWP BYN BZD CAD "
    "CDF CHF CLP CNY COP CRC CUP CVE CZK DJF DKK DOP DZD EGP ERN ETB EUR FJD FKP GBP GEL GHS GIP GMD GNF GTQ "
    "GYD HKD HNL HTG HUF IDR ILS INR IQD IRR ISK JMD JOD JPY KES KGS KHR KMF KPW KRW KWD KYD KZT LAK LBP LKR "
    "LRD LSL LYD MAD MDL MGA MKD MMK MNT MOP MRU MUR MVR MWK MXN MYR MZN NAD NGN NIO NOK NPR NZD OMR PAB PEN "
    "PGK PHP PKR PLN PYG QAR RON RSD RUB RWF SAR SBD SCR SDG SEK SGD SHP SLE SOS SRD SSP STN SYP SZL THB TJS "
    "TMT TND TOP TRY TTD TWD TZS UAH UGX USD UYU UZS VES VND VUV WST XAF XCD XOF XPF YER ZAR ZMW";

// In small letters, without points and blanks. Not those of a hundredth, nor what counts in another country.
constexpr std::string_view kSigns =
    " $ £ ¤ ¥ ֏ ؋ ৳ ฿ ៛ ₡ ₣ ₤ ₦ ₨ ₩ ₪ ₫ € "
    "₭ ₮ ₱ ₲ ₴ ₵ ₸ ₹ ₺ ₼ ₽ ₾ ₿ ﷼ ";
constexpr std::string_view kNames =
    " ＄ ￡ ￥ ￦ us$ a$ au$ c$ ca$ hk$ nt$ nz$ r$ s$ cn¥ jp¥ gh₵ euro euros евро ευρώ fr sfr kr tl rs "
    "руб р грн лв тг сом сўм ден 円 圓 圆 元 块 원 บาท रु रुपये ریال ريال جنيه درهم دينار ש״ח ש\"ח שקל "
    "đ đồng ドル 米ドル ユーロ 美元 欧元 歐元 アメリカ・ドル 유로 달러 ";

// What is counted or measured, as spreadsheets of East Asia and Russia show it in the cells of numbers.
constexpr std::string_view kUnits =
    " 個 箇 个 人 名 件 台 本 枚 冊 册 回 次 歳 岁 개 명 건 대 장 권 회 шт чел кг км ° ℃ № ";

bool isIn(std::string_view words, std::string_view word) {
    return !word.empty() && words.find(' ' + std::string(word) + ' ') != words.npos;
}

std::string bare(std::string_view word) {
    std::string name = lowerCase(withPlainSigns(word));
    std::erase_if(name, [](char c) { return c == ' ' || c == '.'; });
    return name;
}

// As it stands beside the user's amounts. A single letter could mean anything elsewhere.
bool isOwn(const std::string& name, Side side) {
    if (name.empty()) return false;
    const std::string amount = withPlainSigns(show(std::int64_t{1}, "[currency]", Type::Decimal).text);
    const std::size_t first = amount.find_first_of("0123456789"), last = amount.find_last_of("0123456789");
    if (first == amount.npos) return false;
    const std::string before = bare(amount.substr(0, first)), after = bare(amount.substr(last + 1));
    const bool isElsewhere = name.size() > 1 && name == (side == Side::Before ? after : before);
    return isElsewhere || name == (side == Side::Before ? before : after);
}

}  // namespace

bool endsWithSign(std::string_view text) {
    if (text.empty()) return false;
    std::size_t last = text.size() - 1;
    while (last > 0 && continuesCharacter(text[last])) --last;
    return isIn(kSigns, text.substr(last));
}

bool keepsNumber(std::string_view word, Side side) {
    constexpr std::size_t kLetters = 3;
    const std::size_t code = word.size() == kLetters ? kCodes.find(word) : kCodes.npos;
    if (code != kCodes.npos && code % (kLetters + 1) == 0) return true;
    const std::string name = bare(word);
    return isIn(kSigns, name) || isIn(kNames, name) || isIn(kUnits, name) || isOwn(name, side);
}

}  // namespace zve
