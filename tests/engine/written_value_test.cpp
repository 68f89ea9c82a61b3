// What people write as a value: the one they mean, or none.
#include "engine/format/written_value.h"

#include <gtest/gtest.h>

#include "engine/format/calendar.h"
#include "engine/format/display_format.h"

namespace {

using namespace zve;

struct Written {
    Type type;
    const char* text;
    const char* picture;
    const char* value;  // "": refused
};

void Expect(const std::vector<Written>& cases) {
    for (const Written& each : cases)
        EXPECT_EQ(plainText(writtenValue(each.text, each.type, each.picture)), each.value)
            << each.text << " as " << each.picture;
}

TEST(WrittenValue, DatesOfAnyCountryAreTheOnesThatWereMeant) {
    Expect({{Type::Date, "12/31/2010", "", "2010-12-31"},
            {Type::Date, "31.12.2010", "", "2010-12-31"},
            {Type::Date, "31.12.2011", "yyyy-mm-dd", "2011-12-31"},
            {Type::Date, "5/12/26", "yyyy-mm-dd", "2026-05-12"},
            {Type::Date, "26-12-05", "yyyy-mm-dd", "2026-12-05"},
            {Type::Date, "2010-12-31", "dd.mm.yyyy", "2010-12-31"},
            {Type::Date, "03/04/2024", "", "2024-03-04"},
            {Type::Date, "03/04/2024", "dd/mm/yyyy", "2024-04-03"},
            {Type::Date, "31.12.11", "mm/dd/yy", "2011-12-31"},
            {Type::Date, "24/11/31", "yy/mm/dd", ""},
            {Type::Date, "2027/05/01", "yyyy/dd/mm", "2027-01-05"},
            {Type::Date, "2027/01/31", "yyyy/dd/mm", "2027-01-31"},
            {Type::Date, "2027-05-01", "yyyy/dd/mm", "2027-05-01"},
            {Type::Date, "2027/Jan/05", "yyyy/dd/mm", "2027-01-05"},
            {Type::Date, "12/28/202", "mm/dd/yyyy", ""},
            {Type::Date, "02/30/2024", "", ""},
            {Type::Date, "yesterday", "", ""},
            {Type::Date, "20261228", "", "2026-12-28"},
            {Type::DateTime, "20261228", "dd.mm.yyyy", "2026-12-28 00:00:00"},
            {Type::DateTime, "20261228 08:30", "dd.mm.yyyy", "2026-12-28 08:30:00"},
            {Type::Date, "2012 05", "", ""},
            {Type::Date, "20122026", "dd.mm.yyyy", ""},
            {Type::Date, "12202026", "mm/dd/yyyy", ""},
            {Type::Date, "10020305", "", ""},
            {Type::Date, "46384", "", ""},
            {Type::DateTime, "31.12.2010 8:30", "", "2010-12-31 08:30:00"},
            {Type::Time, "25:00", "", ""}});
}

TEST(WrittenValue, ASlipInTheMonthMakesNoDateOfAnotherMonth) {
    FormatSettings british;
    british.shortDate = "dd/mm/yyyy";
    setFormatSettings(british);
    Expect({{Type::Date, "03/13/2026", "", ""},
            {Type::Date, "3/13/26", "", ""},
            {Type::Date, "03.13.2026", "", ""},
            {Type::Date, "03/13/2026", "yyyy-mm-dd", ""},
            {Type::Date, "03-13-26", "yyyy-mm-dd", ""},
            {Type::Date, "03/13/2026", "mm/dd/yyyy", "2026-03-13"},
            {Type::Date, "13/03/2026", "mm/dd/yyyy", ""},
            {Type::DateTime, "03/13/2026 8:30", "", ""},
            {Type::Date, "13 Mar 2026", "", "2026-03-13"},
            {Type::Date, "Mar 13, 2026", "", "2026-03-13"},
            {Type::Date, "26-Dec-2026", "yy-mmm-dd", "2026-12-26"}});
    EXPECT_EQ(writtenDay("03/13/2026"), std::nullopt);
    setFormatSettings({});
    Expect({{Type::Date, "13/03/2026", "", ""},
            {Type::Date, "03/13/2026", "dd/mm/yyyy", ""},
            {Type::Date, "03/13/2026", "d mmm yyyy", "2026-03-13"},
            {Type::Date, "13.03.2026", "", "2026-03-13"}});
}

TEST(WrittenValue, TellsWhatIsWrongWithADate) {
    const std::pair<const char*, const char*> cases[] = {{"31.2.27", " There is no such day."},
                                                         {"2/29/2027", " There is no such day."},
                                                         {"3/12/49", " Write the year with four digits."},
                                                         {"13/3/2027", ""},
                                                         {"20270229", " There is no such day."},
                                                         {"someday", ""}};
    for (const auto& [text, fault] : cases) EXPECT_EQ(faultOfDate(text, Type::Date), fault) << text;
    EXPECT_EQ(faultOfDate("31.2.27", Type::String), "");
}

// Birthdays became days of the next century.
TEST(WrittenValue, ADateThatLiesFarAheadSaysItsCentury) {
    FormatSettings german, swedish;
    german.shortDate = "dd.mm.yyyy";
    swedish.shortDate = "yyyy-mm-dd";
    const std::string ahead = std::to_string(currentDateTime().date.year % 100 + 4) + "-03-12";
    const struct {
        FormatSettings country;
        Type type;
        const char *text, *picture, *value;
        bool needsYear;
    } cases[] = {{{}, Type::Date, "3/12/49", "", "", true},
                 {{}, Type::Date, "49-03-12", "", "", true},
                 {{}, Type::Date, "3/12/2049", "", "2049-03-12", false},
                 {{}, Type::Date, "3/12/50", "", "1950-03-12", false},
                 {{}, Type::Date, "3/12/27", "", "2027-03-12", false},
                 {{}, Type::Date, "yesterday", "", "", false},
                 {{}, Type::Date, "2/30/49", "", "", false},
                 {{}, Type::Date, "4/31/26", "", "", false},
                 {{}, Type::Date, "31.2.27", "", "", false},
                 {{}, Type::Date, ahead.c_str(), "", "", true},
                 {{}, Type::DateTime, "12 Mar 49 10:30", "", "", true},
                 {{}, Type::DateTime, "12 Mar 2049 10:30", "", "2049-03-12 10:30:00", false},
                 {{}, Type::Long, "49", "", "49", false},
                 {german, Type::Date, "12.3.49", "dd.mm.yy", "", true},
                 {german, Type::Date, "12.3.1949", "dd.mm.yy", "1949-03-12", false},
                 {german, Type::Date, "31-12-26", "yyyy-mm-dd", "", true},
                 {german, Type::Date, "31-2-27", "", "", false},
                 {german, Type::Date, "31 Feb 27", "", "", false},
                 {swedish, Type::Date, "49-03-12", "", "", true},
                 {swedish, Type::Date, "12.3.49", "", "", true},
                 {swedish, Type::Date, "1949-03-12", "", "1949-03-12", false}};
    for (const auto& [country, type, text, picture, value, needsYear] : cases) {
        SCOPED_TRACE(std::string(text) + " where " + country.shortDate);
        setFormatSettings(country);
        EXPECT_EQ(plainText(writtenValue(text, type, picture)), value);
        EXPECT_EQ(needsWholeYear(text, type, picture), needsYear);
    }
    // What objects hold goes through dialogs as it is.
    german.shortDate = "dd.mm.yy";
    setFormatSettings(german);
    EXPECT_EQ(localText("2049-03-12", Type::Date), "2049-03-12");
    EXPECT_EQ(storedText("12.03.49", Type::Date), "2049-03-12");
    EXPECT_EQ(plainText(storedValue("49-03-12", Type::Date)), "");
    setFormatSettings({});
}

TEST(WrittenValue, DatesWithPointsHaveTheDayFirst) {
    Expect({{Type::Date, "03/04/2024", "dd.mm.yyyy", "2024-04-03"},
            {Type::Date, "03.04.2024", "", "2024-04-03"},
            {Type::Date, "03.04.2024", "mm/dd/yyyy", "2024-04-03"},
            {Type::Date, "03.04.2024", "mm.dd.yyyy", "2024-03-04"},
            {Type::Date, "24.11.30", "yy.mm.dd", "2024-11-30"}});
    EXPECT_EQ(plainText(storedValue("03.04.2024", Type::Date)), "2024-04-03");
    FormatSettings hungarian;
    hungarian.shortDate = "yyyy. mm. dd.";
    setFormatSettings(hungarian);
    Expect({{Type::Date, "24.11.30", "", "2024-11-30"},
            {Type::Date, "03.04.2024", "", "2024-04-03"},
            {Type::Date, "3.4.80", "", "1980-04-03"},
            {Type::Date, "05.12.1926", "mm/dd/yyyy", "1926-12-05"},
            {Type::Date, "5/12/26", "", ""}});
    FormatSettings german;
    german.shortDate = "dd.mm.yyyy";
    setFormatSettings(german);
    Expect({{Type::Date, "03.04.2024", "mm/dd/yyyy", "2024-04-03"},
            {Type::DateTime, "3.4.24 8:30", "mm/dd/yyyy hh:mm", "2024-04-03 08:30:00"},
            {Type::Date, "03/04/2024", "mm/dd/yyyy", "2024-03-04"}});
    setFormatSettings({});
}

TEST(WrittenValue, AShortYearIsNeverTakenForTheDay) {
    const struct {
        const char* ownDate;
        std::vector<Written> cases;
    } countries[] = {{"mm/dd/yyyy",
                      {{Type::Date, "12-05-26", "yyyy-mm-dd", ""},
                       {Type::Date, "12-31-26", "yyyy-mm-dd", "2026-12-31"},
                       {Type::Date, "12-05-2026", "yyyy-mm-dd", "2026-12-05"},
                       {Type::Date, "12-05-26", "yy-mm-dd", "2012-05-26"},
                       {Type::Date, "26/12/05", "yy-mm-dd", "2026-12-05"},
                       {Type::Date, "26-12-05", "yyyy/mm/dd", "2026-12-05"},
                       {Type::Date, "26-Dec-05", "yyyy-mmm-dd", "2005-12-26"}}},
                     {"dd/mm/yyyy",
                      {{Type::Date, "26-12-05", "yyyy-mm-dd", ""},
                       {Type::Date, "12-05-26", "yyyy-mm-dd", ""},
                       {Type::Date, "05.12.26", "yy-mm-dd", "2026-12-05"},
                       {Type::Date, "05/12/26", "yyyy-mm-dd", "2026-12-05"}}},
                     {"yyyy-mm-dd",
                      {{Type::Date, "26-12-05", "", "2026-12-05"},
                       {Type::Date, "31/12/26", "", ""},
                       {Type::Date, "31/12/2026", "", "2026-12-31"},
                       {Type::Date, "05/12/2026", "", ""},
                       {Type::Date, "05/12/26", "dd/mm/yyyy", "2026-12-05"},
                       {Type::Date, "05-12-26", "dd/mm/yyyy", ""},
                       {Type::Date, "26-12-05", "dd/mm/yyyy", ""},
                       {Type::Date, "26-12-05", "mm/dd/yyyy", "2026-12-05"}}},
                     {"yyyy/mm/dd",
                      {{Type::Date, "31/12/26", "", ""},
                       {Type::Date, "29/12/26", "yy/mm/dd", "2029-12-26"},
                       {Type::Date, "25/06/26", "", "2025-06-26"},
                       {Type::Date, "26/12/05", "", "2026-12-05"},
                       {Type::Date, "26-12-05", "", "2026-12-05"},
                       {Type::Date, "26/12/05", "yyyy-mm-dd", "2026-12-05"},
                       {Type::Date, "12/05/26", "mm/dd/yyyy", "2026-12-05"}}}};
    for (const auto& [ownDate, cases] : countries) {
        SCOPED_TRACE(ownDate);
        FormatSettings settings;
        settings.shortDate = ownDate;
        setFormatSettings(settings);
        Expect(cases);
    }
    setFormatSettings({});
}

// Who writes the day first got some dates right, some refused and some wrong, where a column has the year
// first.
TEST(WrittenValue, AShortYearThatMayStandAtEitherEndIsAskedFor) {
    FormatSettings dutch;
    dutch.shortDate = "dd-mm-yyyy";
    setFormatSettings(dutch);
    for (const char* text :
         {"11-12-10", "15-06-05", "12-11-09", "05-06-15", "31-12-09", "01-02-24", "26-12-31"})
        for (const Type type : {Type::Date, Type::DateTime}) {
            EXPECT_EQ(plainText(writtenValue(text, type, "yyyy-mm-dd")), "") << text;
            EXPECT_EQ(faultOfDate(text, type, "yyyy-mm-dd"), " Write the year with four digits.") << text;
        }
    Expect({{Type::Date, "1-12-10", "yyyy-mm-dd", "2010-12-01"},
            {Type::Date, "15-06-85", "yyyy-mm-dd", "1985-06-15"},
            {Type::Date, "85-06-15", "yyyy-mm-dd", "1985-06-15"},
            {Type::Date, "10-12-10", "yyyy-mm-dd", "2010-12-10"},
            {Type::Date, "11-12-2010", "yyyy-mm-dd", "2010-12-11"},
            {Type::Date, "2011-12-10", "yyyy-mm-dd", "2011-12-10"},
            {Type::Date, "11-12-10", "yy-mm-dd", "2011-12-10"},
            {Type::Date, "11-12-10", "dd-mm-yyyy", "2010-12-11"},
            {Type::Date, "11-12-10", "", "2010-12-11"}});
    const auto sought = [](const char* text) {
        std::string all;
        for (const Value& value : soughtValues(text, Type::Date, "yyyy-mm-dd")) all += plainText(value) + ' ';
        return all;
    };
    EXPECT_EQ(sought("11-12-10"), "2011-12-10 2010-12-11 ");
    EXPECT_EQ(sought("26-12-31"), "2026-12-31 1931-12-26 2031-12-26 ");
    EXPECT_EQ(sought("11-13-10"), "");
    setFormatSettings({});
}

TEST(WrittenValue, TimesMayHavePoints) {
    Expect({{Type::Time, "8.30 pm", "", "20:30:00"},
            {Type::Time, "9.30", "", "09:30:00"},
            {Type::Time, "9.30.15", "", "09:30:15"},
            {Type::DateTime, "5.12.2026 9.30", "", "2026-12-05 09:30:00"},
            {Type::Time, "8.5", "", ""},
            {Type::Time, "8:30.15", "", ""}});
}

TEST(WrittenValue, LengthsOfTimeHavePointsWhereTimesShowWithThem) {
    const auto all = [] {
        std::string all;
        for (const char* text : {"123:59", "-2.30", "25.30.15", "25.75"})
            all += plainText(writtenLength(text)) + ' ';
        for (const char* text : {"123:59", "8.30"}) all += plainText(soughtValues(text, Type::Time)[0]) + ' ';
        return all;
    };
    EXPECT_EQ(all(), "123:59:00    123:59:00 08:30:00 ");
    FormatSettings danish;
    danish.time = "hh.mm.ss";
    setFormatSettings(danish);
    EXPECT_EQ(all(), "123:59:00 -02:30:00 25:30:15  123:59:00 08:30:00 ");
    setFormatSettings({});
}

TEST(WrittenValue, AnHourIsEnoughWhereTheColumnShowsNoMinutes) {
    Expect({{Type::DateTime, "5.12.2026 14", "dd.mm.yyyy hh", "2026-12-05 14:00:00"},
            {Type::DateTime, "5.12.2026 14", "dd.mm.yyyy hh:mm", ""},
            {Type::Time, "14", "hh", "14:00:00"},
            {Type::Time, "14", "hh:mm", ""}});
}

TEST(WrittenValue, AnHourIsEnoughWithTheWordThatTheCountryHasForIt) {
    FormatSettings canadian;
    canadian.shortDate = "yyyy-mm-dd";
    canadian.time = "hh \"h\" mm \"min\" ss \"s\"";
    setFormatSettings(canadian);
    Expect({{Type::Time, "8h", "", "08:00:00"},
            {Type::Time, "8 h", "", "08:00:00"},
            {Type::Time, "8 h 30", "", "08:30:00"},
            {Type::Time, "8", "", ""},
            {Type::Time, "25 h", "", ""},
            {Type::Time, "8 x", "", ""},
            {Type::DateTime, "2026-12-05 8h", "", "2026-12-05 08:00:00"},
            {Type::DateTime, "5.12.2026 8h", "", "2026-12-05 08:00:00"},
            {Type::DateTime, "5 Dec 2026 8 h 30", "", "2026-12-05 08:30:00"},
            {Type::DateTime, "5.12.2026 25h", "", ""},
            {Type::DateTime, "5.12.2026 8", "", ""}});
    setFormatSettings({});
    Expect({{Type::Time, "8h", "", ""}});
}

TEST(WrittenValue, AListKeepsTheCommasWithinItsValues) {
    const struct {
        Type type;
        const char* text;
        std::vector<std::string_view> values;
    } cases[] = {
        {Type::Time, "13:00:00,5, 14:00", {"13:00:00,5", "14:00"}},
        {Type::Time, "13:00:00,14:00:00,x", {"13:00:00", "14:00:00", "x"}},
        {Type::Date, "1/2/2026,May 12, 2026", {"1/2/2026", "May 12, 2026"}},
        {Type::Long, "1,234, 5", {"1", "234", "5"}},
        {Type::String, "a, b,", {"a", "b"}},
        {Type::String, "\"Nut, M8\", 'a, b' , '90s, O'Neil", {"\"Nut, M8\"", "'a, b'", "'90s", "O'Neil"}},
        {Type::String, "\"Nut; M8\", Bolt", {"\"Nut; M8\"", "Bolt"}},
        {Type::String, "\"Nut; M8\"; Bolt, M8", {"\"Nut; M8\"", "Bolt, M8"}},
    };
    for (const auto& [type, text, values] : cases) EXPECT_EQ(writtenList(text, type), values) << text;
}

TEST(WrittenValue, NumbersLoseNothing) {
    Expect({{Type::Decimal, "$1,234.50", "", "1234.50"},
            {Type::Decimal, "($1,234.50)", "", "-1234.50"},
            {Type::Decimal, "-$5", "", "-5"},
            {Type::Decimal, "--5", "", ""},
            {Type::Decimal, "((5))", "", ""},
            {Type::Decimal, "5 apples", "", ""},
            {Type::Decimal, "1.234,50", "", ""},
            {Type::Decimal, "0,123", "", ""},
            {Type::Decimal, "1234,567", "", ""},
            {Type::Long, "12.0", "", "12"},
            {Type::Long, "12.5", "", ""}});
    FormatSettings german;
    german.decimalPoint = ',';
    german.thousandsSeparator = '.';
    german.currency = "#,##0.00 \"EUR\"";
    setFormatSettings(german);
    Expect({{Type::Decimal, "1.234,50 €", "", "1234.50"},
            {Type::Decimal, "-4,50 EUR", "", "-4.50"},
            {Type::Decimal, "12.5", "", ""}});
    FormatSettings british;
    british.currency = "£#,##0.00;-£#,##0.00";
    setFormatSettings(british);
    Expect({{Type::Decimal, "-£4.50", "", "-4.50"}, {Type::Decimal, "4.50-", "", ""}});
    setFormatSettings({});
}

TEST(WrittenValue, NumbersMayHaveTheSignsOfOtherPrograms) {
    FormatSettings french;
    french.decimalPoint = ',';
    french.thousandsSeparator = ' ';
    setFormatSettings(french);
    Expect({{Type::Decimal, "1\u00a0234,50\u00a0€", "", "1234.50"},
            {Type::Decimal, "1\u202f234\u202f567,5", "", "1234567.5"},
            {Type::Decimal, "\u22121\u2009234", "", "-1234"},
            {Type::Decimal, "1\u00a02", "", ""}});
    FormatSettings swiss;
    swiss.thousandsSeparator = '\'';
    setFormatSettings(swiss);
    Expect({{Type::Decimal, "1'234.50", "", "1234.50"}, {Type::Decimal, "1’234.50", "", "1234.50"}});
    setFormatSettings({});
}

TEST(WrittenValue, SeveralCellsAreNoValue) {
    Expect({{Type::DateTime, "2027-11-12\t08:30", "", ""},
            {Type::Date, "2027\n11\n12", "", ""},
            {Type::Time, "8\n30", "", ""},
            {Type::Decimal, "500\n", "", "500"},
            {Type::String, "a\nb", "", "a\nb"}});
}

TEST(WrittenValue, WhatCountsIsNoCurrency) {
    Expect({{Type::Decimal, "2½", "", ""},
            {Type::Decimal, "5²", "", ""},
            {Type::Decimal, "10％", "", ""},
            {Type::Decimal, "100万円", "", ""},
            {Type::Decimal, "5만 원", "", ""},
            {Type::Decimal, "5 тыс. ₽", "", ""},
            {Type::Decimal, "100円", "", "100"},
            {Type::Decimal, "5 ₽", "", "5"},
            {Type::Decimal, "5원", "", "5"}});
}

TEST(WrittenValue, DigitsMayBeOfAnyScript) {
    Expect({{Type::Decimal, "١٬٢٣٤٫٥٦", "", "1234.56"},
            {Type::Decimal, "๑๒๓๔.๕๖", "", "1234.56"},
            {Type::Date, "۲۰۲۴/۱۲/۲۸", "", "2024-12-28"},
            {Type::Time, "२३:०५", "", "23:05:00"},
            {Type::Decimal, "－１，２３４．５", "", "-1234.5"},
            {Type::Decimal, "ー１２。５", "", "-12.5"},
            {Type::Decimal, "–5", "", "-5"},
            {Type::Decimal, "（５）", "", "-5"},
            {Type::Date, "２０２４・１２・２８", "", "2024-12-28"},
            {Type::Date, "２０２４／１２／２８", "", "2024-12-28"},
            {Type::String, "۱۲", "", "۱۲"}});
}

TEST(WrittenValue, RealNumbersAreWrittenOut) {
    Expect({{Type::Number, "100000", "", "100000"},
            {Type::Number, "0.0001", "", "0.0001"},
            {Type::Number, "1000000000000000", "", "1000000000000000"},
            {Type::Number, "12345678901234568", "", "12345678901234568"},
            {Type::Number, "12345678901234567", "", ""},
            {Type::Number, "12345678901234567890", "", ""},
            {Type::Number, "100000000000000000000", "", "1e+20"}});
}

}  // namespace
