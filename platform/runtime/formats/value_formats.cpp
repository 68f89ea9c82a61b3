#include "runtime/formats/value_formats.h"

#include <ranges>
#include <utility>

#include "engine/format/calendar.h"
#include "engine/format/date_reading.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"

namespace {

zve::Type TypeOf(KX_FORMATKIND kind) {
    switch (kind) {
        case KXFK_NUMBER:
            return zve::Type::Number;
        case KXFK_DATE:
            return zve::Type::Date;
        case KXFK_TIME:
            return zve::Type::Time;
        case KXFK_DATETIME:
            return zve::Type::DateTime;
        default:
            return zve::Type::String;
    }
}

KX_SHOWNVALUE Shown(const zve::Value& value, std::string_view format) {
    zve::ShownValue result = zve::show(value, format, zve::typeOf(value));
    return {std::move(result.text), result.color};
}

zve::Value ValueOf(const KX_DATETIME& moment) {
    const zve::Date date{std::int16_t(moment.year), std::uint8_t(moment.month), std::uint8_t(moment.day)};
    const zve::Time time{std::int16_t(moment.hour), std::int8_t(moment.minute), std::int8_t(moment.second),
                         moment.microsecond};
    if (moment.kind == int(zve::DateTimeKind::Date)) return date;
    if (moment.kind == int(zve::DateTimeKind::Time)) return time;
    return zve::DateTime{date, time};
}

}  // namespace

bool kxvmIsFormat(std::string_view format, KX_FORMATKIND kind) {
    return zve::DisplayFormat(format, TypeOf(kind)).isValid();
}

std::string kxvmFaultOfFormat(std::string_view format, KX_FORMATKIND kind) {
    const zve::DisplayFormat read(format, TypeOf(kind));
    if (!read.isValid()) return "'" + std::string(format) + "' is no display format for this kind of value.";
    if (zve::formatSettings().decimalPoint != ',' || !read.hasDecimalComma()) return {};
    std::string meant(format);
    bool partsDecimals = true;  // the last sign of each number does
    for (char& sign : meant | std::views::reverse) {
        if (sign == ',' || sign == '.') sign = std::exchange(partsDecimals, false) ? '.' : ',';
        partsDecimals |= sign == ';';
    }
    return "In a format decimals stand behind a point: " + meant;
}

KX_SHOWNVALUE kxvmFormatString(std::string_view format, std::string_view text) {
    return Shown(std::string(text), format);
}

KX_SHOWNVALUE kxvmFormatNumber(std::string_view format, double number) {
    return Shown(number, format);
}

KX_SHOWNVALUE kxvmFormatDateTime(std::string_view format, const KX_DATETIME& moment) {
    return Shown(ValueOf(moment), format);
}

int kxvmDateTimeFromText(KX_DATETIME& moment, std::string_view text, int kind) {
    zve::DateTime read;
    const zve::DateTimeError error = zve::parseDateTime(text, zve::DateTimeKind(kind), read);
    if (error == zve::DateTimeError::None)
        moment = {kind,           read.date.year,   read.date.month,  read.date.day,
                  read.time.hour, read.time.minute, read.time.second, int(read.time.microsecond)};
    return int(error);
}

std::string kxvmNumTextToC(std::string_view text) {
    return zve::plainText(zve::parseNumber(text));
}
