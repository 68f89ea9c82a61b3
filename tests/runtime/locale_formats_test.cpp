// Values as a country writes them, and read back.
#include <gtest/gtest.h>

#include "engine/format/display_format.h"
#include "runtime/runtime.h"

namespace {

struct Country {
    const char* locale;
    const char* date;
    const char* time;
    const char* number;
    const char* money;
};

class LocaleFormats : public testing::TestWithParam<Country> {
  protected:
    void TearDown() override { zve::setFormatSettings(before_); }
    const zve::FormatSettings before_ = zve::formatSettings();
};

TEST_P(LocaleFormats, ShowAndReadValues) {
    const Country& country = GetParam();
    kxvmUseLocaleFormats(country.locale);
    constexpr zve::Date date{2026, 3, 9};
    constexpr zve::Time time{14, 5, 7, 0};
    constexpr zve::Decimal number{123456, 2};
    EXPECT_EQ(zve::show(date, "[shortdate]").text, country.date);
    EXPECT_EQ(zve::show(time, "[time]").text, country.time);
    EXPECT_EQ(zve::show(number, "#,##0.00").text, country.number);
    EXPECT_EQ(zve::show(number, "[currency]").text, country.money);
    EXPECT_EQ(std::get<zve::Date>(zve::parseValue(country.date, zve::Type::Date)), date);
    EXPECT_EQ(std::get<zve::Time>(zve::parseValue(country.time, zve::Type::Time)), time);
    EXPECT_EQ(zve::toDouble(zve::parseNumber(country.number)), 1234.56);
}

INSTANTIATE_TEST_SUITE_P(
    Countries, LocaleFormats,
    testing::Values(Country{"de_DE", "09.03.2026", "14:05:07", "1.234,56", "1.234,56\u00a0€"},
                    Country{"en_US", "3/9/2026", "2:05:07 PM", "1,234.56", "$1,234.56"},
                    Country{"en_GB", "09/03/2026", "14:05:07", "1,234.56", "£1,234.56"},
                    Country{"fr_FR", "09/03/2026", "14:05:07", "1 234,56", "1 234,56\u00a0€"},
                    Country{"sv_SE", "2026-03-09", "14:05:07", "1 234,56", "1 234,56\u00a0kr"}),
    [](const auto& info) { return std::string(info.param.locale); });

}  // namespace
