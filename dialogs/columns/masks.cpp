#include "dialogs/columns/masks.h"

#include <algorithm>

#include "dialogs/columns/display_format.h"
#include "engine/format/edit_mask.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace {

constexpr std::string_view kTexts[] = {
    "! - Upper case",    "^ - Lower case", "# - Number", "a - Alphanumeric",
    "x - Any character", "###-##-####",    "#####"};
constexpr std::string_view kNumbers[] = {"# - Number", "[currency(7)] - International", "###,###.00",
                                         "#####"};
constexpr std::string_view kMoments[] = {"dd - Day of Month",
                                         "mm - Month Number",
                                         "yy - Year",
                                         "jjj - Julian day",
                                         "mmm - Month Abbreviation",
                                         "yyyy - Century and Year",
                                         "hh:mm:ss:fff - Hour:Minute:Second:Fraction",
                                         "[date] [time] - International",
                                         "mm/dd/yy hh:mm:ss",
                                         "mm/dd/yyyy hh:mm:ss",
                                         "dd/mm/yyyy hh:mm:ss",
                                         "dd/mmm/yy hh:mm:ss",
                                         "jjj/yy hh:mm:ss",
                                         "jjj/yyyy hh:mm:ss",
                                         "mm/dd/yy hh:mm:ss:ffffff"};
constexpr std::string_view kDates[] = {"dd - Day of Month",
                                       "mm - Month Number",
                                       "yy - Year",
                                       "jjj - Julian Day",
                                       "mmm - Month Abbreviation",
                                       "yyyy - Century and Year",
                                       "[date] - International",
                                       "mm/dd/yy",
                                       "dd/mm/yy",
                                       "mm/dd/yyyy",
                                       "dd/mm/yyyy",
                                       "dd/mmm/yy",
                                       "jjj/yy",
                                       "jjj/yyyy"};
constexpr std::string_view kTimes[] = {"hh:mm:ss:fff - Hour:Minute:Second:Fraction", "[time] - International",
                                       "hh:mm:ss", "hh:mm:ss:fff", "hh:mm:ss:ffffff"};

constexpr PZV_MASKING kMaskings[] = {
    {KXFK_STRING, "XXXXXXXXXXXXXXXXXXXX", kTexts},
    {KXFK_NUMBER, "###,###.00", kNumbers},
    {KXFK_DATETIME, "mm/dd/yy hh:mm:ss:fff", kMoments},
    {KXFK_DATE, "mm/dd/yy", kDates},
    {KXFK_TIME, "hh:mm:ss:fff", kTimes},
};

}  // namespace

const PZV_MASKING& pzvMaskingOf(int columnType) {
    return *std::ranges::find(kMaskings, pzvFormatKindOf(columnType), &PZV_MASKING::type);
}

std::string_view pzvMaskIn(std::string_view choice) {
    return choice.substr(0, choice.find(" - "));
}

std::string pzvFaultOfMask(const std::string& mask, int columnType, std::string_view before) {
    constexpr auto kMostDigits = 18;
    const bool isNumber = pzvFormatKindOf(columnType) == KXFK_NUMBER;
    const bool isNewFormat = isNumber && mask != before && kxvmIsFormat(mask, KXFK_NUMBER);
    if (std::string fault = isNewFormat ? kxvmFaultOfFormat(mask, KXFK_NUMBER) : ""; !fault.empty())
        return fault;
    if (!zve::readEditMask(mask, zve::maskKindOf(static_cast<zve::Type>(columnType))))
        return pzvFormatFromId(texts::kInvalidEditMask);
    const auto isDigit = [](char c) { return c == '#' || c == '0'; };
    const bool isTooLong = isNumber && std::ranges::count_if(mask, isDigit) > kMostDigits;
    return isTooLong ? pzvFormatFromId(texts::kNumericMaskTooLong) : "";
}

PZV_SPINRANGE pzvReadSpinRange(std::string_view text) {
    const std::size_t end = std::min(text.find('~'), text.size());
    const std::size_t next = std::min(text.find_first_not_of('~', end), text.size());
    return {std::string(text.substr(0, end)), std::string(text.substr(next))};
}

std::string pzvSpinRangeText(const PZV_SPINRANGE& range) {
    const bool isEmpty = range.lowest.empty() && range.highest.empty();
    return isEmpty ? "" : range.lowest + "~" + range.highest;
}
