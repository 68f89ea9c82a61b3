// Values as a country writes them, and read back.
#include <gtest/gtest.h>

#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "runtime/runtime.h"

namespace {

struct Country {
    const char* locale;
    const char* date;
    const char* time;
    const char* number;
    const char* money;
    const char* day;
};

class LocaleFormats : public testing::Test {
  protected:
    void TearDown() override { zve::setFormatSettings(before_); }
    const zve::FormatSettings before_ = zve::formatSettings();
};

class CountryFormats : public LocaleFormats, public testing::WithParamInterface<Country> {};

TEST_P(CountryFormats, ShowAndReadValues) {
    const Country& country = GetParam();
    kxvmUseLocaleFormats(country.locale);
    constexpr zve::Date kDate{2026, 3, 9};
    constexpr zve::Time kTime{14, 5, 7, 0};
    constexpr zve::Decimal kNumber{123456, 2};
    EXPECT_EQ(zve::show(kDate, "[shortdate]", zve::typeOf(kDate)).text, country.date);
    EXPECT_EQ(zve::show(kTime, "[time]", zve::typeOf(kTime)).text, country.time);
    EXPECT_EQ(zve::show(kNumber, "#,##0.00", zve::typeOf(kNumber)).text, country.number);
    EXPECT_EQ(zve::show(kNumber, "[currency]", zve::typeOf(kNumber)).text, country.money);
    EXPECT_EQ(zve::show(kDate, "[longdate]", zve::typeOf(kDate)).text, country.day);
    EXPECT_EQ(std::get<zve::Date>(zve::parseValue(country.date, zve::Type::Date)), kDate);
    EXPECT_EQ(std::get<zve::Time>(zve::parseValue(country.time, zve::Type::Time)), kTime);
    EXPECT_EQ(zve::toDouble(zve::parseNumber(country.number)), 1234.56);
}

// Every language, and the larger ones in every country; an unknown name changes nothing.
std::vector<std::string> AllLocales() {
    std::vector<std::string> codes, locales;
    for (char first = 'a'; first <= 'z'; ++first)
        for (char second = 'a'; second <= 'z'; ++second) codes.push_back({first, second});
    locales = codes;
    for (const char* language : {"ar", "de", "en", "es", "fr", "pt", "zh"})
        for (const std::string& code : codes)
            locales.push_back(std::string(language) + '_' + char(code[0] - 32) + char(code[1] - 32));
    return locales;
}

TEST_F(LocaleFormats, ReadInEveryCountryWhatTheyShow) {
    const auto expectBack = [](const zve::Value& value, zve::Type type, const char* picture) {
        const std::string shown = zve::show(value, picture, type).text;
        EXPECT_EQ(zve::plainText(zve::parseValue(shown, type)), zve::plainText(value))
            << picture << ' ' << shown;
    };
    for (const std::string& locale : AllLocales()) {
        SCOPED_TRACE(locale);
        kxvmUseLocaleFormats(locale);
        for (std::uint8_t month = 1; month <= 12; ++month) {
            const zve::Date date{2026, month, std::uint8_t(month + 3)};
            const zve::Time time{std::int16_t(2 * month - 1), 5, std::int8_t(month), 0};
            for (const char* picture : {"[general]", "[shortdate]", "[longdate]"})
                expectBack(date, zve::Type::Date, picture);
            expectBack(time, zve::Type::Time, "[time]");
            for (const char* picture : {"[general]", "[shortdate] [time]", "[longdate] [time]"})
                expectBack(zve::DateTime{date, time}, zve::Type::DateTime, picture);
        }
        const std::string amount = zve::show(zve::Decimal{123456789, 2}, "#,##0.00", zve::Type::Decimal).text;
        EXPECT_EQ(zve::plainText(zve::parseNumber(amount)), "1234567.89") << amount;
        EXPECT_NE(zve::show(zve::Decimal{123456789, 2}, "[currency]", zve::Type::Decimal).text.find(amount),
                  std::string::npos);
        const std::string money =
            zve::show(zve::Decimal{123456789, 2}, "[currency]", zve::Type::Decimal).text;
        EXPECT_EQ(zve::plainText(zve::writtenValue(money, zve::Type::Decimal)), "1234567.89") << money;
        if (testing::Test::HasFailure()) break;
    }
}

// Nobody knows what other words do to a number: "5k" is five thousand.
TEST_F(LocaleFormats, TakeWhatPeopleWriteThereOrNothing) {
    using zve::Type;
    const struct {
        const char* locale;
        Type type;
        const char *text, *value;
    } cases[] = {
        {"de_DE", Type::Decimal, "5,- €", "5"},
        {"de_DE", Type::Decimal, "EUR 5", "5"},
        {"de_DE", Type::Decimal, "1.234,- €", "1234.00"},
        {"en_US", Type::Decimal, "€1.234,-", ""},
        {"de_DE", Type::Decimal, "5 k€", ""},
        {"de_DE", Type::Decimal, "12.5", ""},
        {"de_CH", Type::Decimal, "Fr. 1’234.–", "1234"},
        {"de_CH", Type::Decimal, "CHF 5.-", "5"},
        {"sv_SE", Type::Decimal, "5 kr", "5"},
        {"sv_SE", Type::Decimal, "5k", ""},
        {"cs_CZ", Type::Decimal, "5 K", ""},
        {"en_ZA", Type::Decimal, "R5", "5"},
        {"en_ZM", Type::Decimal, "5K", ""},
        {"pt_BR", Type::Decimal, "R$ -5,50", "-5.50"},
        {"pl_PL", Type::Decimal, "5 zł", "5"},
        {"en_IN", Type::Decimal, "₹1,00,000/-", "100000"},
        {"hi_IN", Type::Decimal, "5 हज़ार", ""},
        {"ar_EG", Type::Decimal, "٥ ج.م", "5"},
        {"ar_EG", Type::Decimal, "٪٥", ""},
        {"ja_JP", Type::Decimal, "▲5", ""},
        {"ja_JP", Type::Decimal, "1,250個", "1250"},
        {"ja_JP", Type::Decimal, "ユーロ 100", "100"},
        {"ja_JP", Type::Decimal, "5万", ""},
        {"ru_RU", Type::Decimal, "5 шт.", "5"},
        {"en_US", Type::Decimal, "5 USD", "5"},
        {"en_US", Type::Decimal, "5 all", ""},
        {"en_US", Type::Decimal, "5 km", ""},
        {"en_US", Type::Decimal, "5 TL", "5"},
        {"en_US", Type::Decimal, "US$.50", "0.50"},
        {"en_US", Type::Decimal, "$.50", "0.50"},
        {"en_US", Type::Decimal, "-$.50", "-0.50"},
        {"de_CH", Type::Decimal, "Fr.50", "50"},
        {"de_CH", Type::Decimal, "Fr. .50", "0.50"},
        {"en_US", Type::Decimal, "\u202a5\u202c\u200b", "5"},
        {"en_US", Type::Decimal, "5¢", ""},
        {"fr_FR", Type::Decimal, "12.50 €", "12.50"},
        {"fr_FR", Type::Decimal, "1.234 €", ""},
        {"fr_FR", Type::Decimal, "12,5.3", ""},
        {"ja_JP", Type::Date, "2024年12月28日", "2024-12-28"},
        {"es_ES", Type::Date, "28 de diciembre de 2024", "2024-12-28"},
        {"he_IL", Type::Date, "28 בדצמבר 2024", "2024-12-28"},
        {"tr_TR", Type::Date, "28 ARALIK 2024", "2024-12-28"},
        {"ar_EG", Type::Time, "٨:٣٠ م", "20:30:00"},
        {"ko_KR", Type::DateTime, "2024-12-28 오후 8:30", "2024-12-28 20:30:00"},
        {"en_CA", Type::Time, "8:30 p.m.", "20:30:00"},
        {"en_US", Type::Time, "8:30 xm", ""},
    };
    for (const auto& [locale, type, text, value] : cases) {
        kxvmUseLocaleFormats(locale);
        EXPECT_EQ(zve::plainText(zve::writtenValue(text, type)), value) << locale << ' ' << text;
    }
}

INSTANTIATE_TEST_SUITE_P(
    Countries, CountryFormats,
    testing::Values(
        Country{"de_DE", "09.03.2026", "14:05:07", "1.234,56", "1.234,56\u00a0€", "Montag, 9. März 2026"},
        Country{"en_US", "3/9/2026", "2:05:07 PM", "1,234.56", "$1,234.56", "Monday, March 9, 2026"},
        Country{"en_GB", "09/03/2026", "14:05:07", "1,234.56", "£1,234.56", "Monday, 9 March 2026"},
        Country{"de_CH", "09.03.2026", "14:05:07", "1'234.56", "1'234.56\u00a0CHF", "Montag, 9. März 2026"},
        Country{"fr_FR", "09/03/2026", "14:05:07", "1 234,56", "1 234,56\u00a0€", "lundi 9 mars 2026"},
        Country{"sv_SE", "2026-03-09", "14:05:07", "1 234,56", "1 234,56\u00a0kr", "måndag 9 mars 2026"},
        Country{"ar_EG", "9/3/2026", "2:05:07 م", "1,234.56", "1,234.56\u00a0ج.م.\u200f",
                "الاثنين، 9 مارس 2026"}),
    [](const auto& info) { return std::string(info.param.locale); });

// As people know formats from their spreadsheets: the cents were left out on paper.
TEST_F(LocaleFormats, DecimalsBehindACommaAreNamed) {
    const struct {
        const char *format, *meant;
    } formats[] = {{"0,00", "0.00"},
                   {"#.##0,00 €", "#,##0.00 €"},
                   {"#,##0,00;-0,00", "#,##0.00;-0.00"},
                   {"0;-0,0", "0;-0.0"},
                   {"#,##0", ""},
                   {"#,##0.00;[red]-#,##0.00", ""},
                   {"#,###,###.0", ""},
                   {"[general]", ""}};
    for (const char* locale : {"de_DE", "en_US"}) {
        kxvmUseLocaleFormats(locale);
        for (const auto& [format, meant] : formats) {
            const bool isNamed = *meant && zve::formatSettings().decimalPoint == ',';
            EXPECT_EQ(kxvmFaultOfFormat(format, KXFK_NUMBER),
                      isNamed ? "In a format decimals stand behind a point: " + std::string(meant) : "");
        }
    }
}

}  // namespace
