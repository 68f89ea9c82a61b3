// Values as texts and back: display formats such as "#,##0.00", "[general]" or "[shortdate] [time]", where
// the names stand for the user's own way.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// The kinds of values that have formats of their own, by the letters under which formats are stored.
enum KX_FORMATKIND : char {
    KXFK_STRING = 'P',
    KXFK_NUMBER = 'Q',
    KXFK_DATE = 'R',
    KXFK_TIME = 'S',
    KXFK_DATETIME = 'T',
};

// False when the format can't show values of that kind.
bool kxvmIsFormat(std::string_view format, KX_FORMATKIND kind);
// Why nobody should choose the format for values of that kind; empty where he may.
std::string kxvmFaultOfFormat(std::string_view format, KX_FORMATKIND kind);

struct KX_SHOWNVALUE {
    std::string text;
    std::optional<std::uint32_t> color;  // 0x00BBGGRR, when the format names one for this value
};

struct KX_DATETIME {
    int kind = 1;  // 1 date and time, 2 date, 3 time
    int year = 1, month = 1, day = 1;
    int hour = 0, minute = 0, second = 0, microsecond = 0;
};

KX_SHOWNVALUE kxvmFormatString(std::string_view format, std::string_view text);
KX_SHOWNVALUE kxvmFormatNumber(std::string_view format, double number);
KX_SHOWNVALUE kxvmFormatDateTime(std::string_view format, const KX_DATETIME& moment);

// Reads what a person typed, as a moment of the kind. 0, or what is out of range: 1 day, 2 month, 3 second,
// 4 minute, 5 hour, 7 year; 6 when the text can't be read at all.
int kxvmDateTimeFromText(KX_DATETIME& moment, std::string_view text, int kind);

// A number typed in the user's way in the form of programs: "1.234,5" becomes "1234.5". Empty when it is
// none.
std::string kxvmNumTextToC(std::string_view text);
