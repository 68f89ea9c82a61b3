#include "engine/format/display_format.h"
#include "engine/format/date_reading.h"

#include <gtest/gtest.h>

#include "engine/format/calendar.h"
#include "engine/format/written_value.h"

using namespace zve;

namespace {

Value Cents(std::int64_t units) {
    return Decimal{units, 2};
}

struct Case {
    Value value;
    const char* picture;
    const char* text;
};

void Check(std::initializer_list<Case> cases) {
    for (const auto& [value, picture, text] : cases)
        EXPECT_EQ(show(value, picture, typeOf(value)).text, text) << plainText(value) << " as " << picture;
}

}  // namespace

TEST(DisplayFormat, ShowsNumbers) {
    Check({{Cents(123456789), "#,##0.00", "1,234,567.89"},
           {1234567.89, "#,##0.00##########", "1,234,567.89"},
           {2.1, "0.################", "2.1"},
           {9.667e-9, "#,##0.00##########", "0.000000009667"},
           {12345678901234.56, "0.00", "12345678901234.56"},
           {Cents(50), "#,##0.00", "0.50"},
           {Cents(50), "#.##", ".5"},
           {Cents(-123456), "#,##0.00;[RED]-#,##0.00", "-1,234.56"},
           {Cents(-1250), "[currency]", "($12.50)"},
           {Cents(-1250), "0.0", "-12.5"},
           {-0.001, "0.00", "0.00"},
           {2.675, "0.00", "2.68"},
           {0.125, "0%", "13%"},
           {0.1 + 0.2, "[general]", "0.3"},
           {Cents(1200), "[GENERAL]", "12"},
           {1e20, "#,##0", "100,000,000,000,000,000,000"},
           {std::int64_t{0}, "0;-0;'none'", "none"},
           {0.3, "0;-0;'none'", "0"},
           {1000000.1 + 0.2 - 1000000.3, "0.00;-0.00;'none'", "none"},
           {std::int64_t{5551234567}, "(###) ###-####", "(555) 123-4567"},
           {std::int64_t{42}, "00000", "00042"},
           {12345.678, "0.00E+00", "1.23E+04"},
           {0.1555, "0.00E+00", "1.56E-01"},
           {-9.995e12, "0.00E+00", "-1.00E+13"},
           {std::int64_t{7}, "0E+", "7E+"},
           {std::int64_t{7}, "'*****';'*****'", "*****"},
           {std::int64_t{-7}, "*********", "*********"},
           {std::int64_t{7}, "[nonsense]", "7"},
           {true, "#,##0;-#,##0;0", "1"},
           {false, "0", "0"},
           {std::int64_t{5}, "$[general]", "$5"},
           {std::int64_t{-5}, "$[general]", "-$5"},
           {Cents(550), "[general] \"km\"", "5.5 km"},
           {Cents(-1050), "$[general];($[general])", "($10.5)"},
           {std::int64_t{7}, "[red];[blue]", "7"},
           {std::int64_t{-7}, "0.0;[blue]", "-7.0"},
           {Value(), "0.00", ""}});
    EXPECT_EQ(show(std::int64_t{-7}, "[red];[blue]", Type::Long).color, 0xFF0000U);
    EXPECT_EQ(show({}, "0.00;-0.00;0;'none'", Type::Long).text, "none");
    EXPECT_EQ(show(Cents(-1), "0.00;[RED]-0.00", Type::Decimal).color, 0x0000FFU);
    EXPECT_FALSE(show(Cents(1), "0.00;[RED]-0.00", Type::Decimal).color);
    EXPECT_FALSE(DisplayFormat("[nonsense]", Type::Number).isValid());
}

TEST(DisplayFormat, ShowsDatesTimesAndTexts) {
    const DateTime moment{{2012, 3, 4}, {13, 5, 6, 70000}};
    Check({{moment, "dd.mm.yyyy hh:mm:ss:fff", "04.03.2012 13:05:06:070"},
           {moment, "d mmm yy h:mm am/pm", "4 Mar 12 1:05 pm"},
           {moment, "dddd, mmmm d 'day' jjj", "Sunday, March 4 day 064"},
           {moment, "[SHORTDATE] [TIME]", "03/04/2012 13:05:06"},
           {moment.date, "[general]", "03/04/2012"},
           {moment.time, "mm:ss", "05:06"},
           {moment.time, "[shortdate] [time]", "13:05:06"},
           {moment.time, "'at' h:mm a/p, d.m.yyyy", "at 1:05 p"},
           {moment.time, "dd.mm.yyyy", "13:05:06"},
           {moment.date, "[shortdate] [time]", "03/04/2012"},
           {moment.date, "h:mm a/p 'on' d.m.yyyy", "4.3.2012"},
           {moment.date, "hh:mm", "03/04/2012"},
           {"5551234", "@@@-@@@@", "555-1234"},
           {"äöü", "@ @", "ä öü"},
           {"", "(@@@) @@@-@@@@", ""},
           {"secret", "*********", "*********"},
           {"text", "[general]", "text"},
           {"S\xE3o Jos\xE9", "[general]", "São José"},
           {std::string("\x89PNG\0", 5), "[general]", ""},
           {"text", "<[general]\">\"", "<text>"},
           {moment.date, "dddd, [general]", "Sunday, 03/04/2012"}});
}

TEST(DisplayFormat, FollowsTheUsersCountry) {
    const FormatSettings before = formatSettings();
    setFormatSettings({"dd.mm.yyyy", "d. mmmm yyyy", "hh:mm", "#,##0.00 €", ',', '.'});
    EXPECT_EQ(show(Cents(123450), "[currency]", Type::Decimal).text, "1.234,50 €");
    EXPECT_EQ(plainText(parseNumber("1.234,5")), "1234.5");
    EXPECT_EQ(plainText(parseValue("3.4.12", Type::Date)), "2012-04-03");
    EXPECT_EQ(plainText(parseValue("3/4/12", Type::Date, "mm/dd/yyyy")), "2012-03-04");
    EXPECT_EQ(plainText(parseValue("3.4.12", Type::Date, "dddd, [general]")), "2012-04-03");
    EXPECT_TRUE(isNull(parseNumber("1.5"))) << "neither fifteen nor one and a half";
    const struct {
        Type type;
        std::string stored, local;
    } texts[] = {{Type::Number, "-1234.50", "-1234,50"}, {Type::Date, "2012-04-03", "03.04.2012"},
                 {Type::Time, "05:06:00", "05:06"},      {Type::Time, "05:06:07", "05:06:07"},
                 {Type::String, "1.5", "1.5"},           {Type::Number, "1x", "1x"}};
    for (const auto& [type, stored, local] : texts) {
        EXPECT_EQ(localText(stored, type), local);
        EXPECT_EQ(storedText(local, type), stored);
    }
    setFormatSettings(before);
}

TEST(DisplayFormat, TakesOnlyNamesForItsKindOfValue) {
    const auto isFormat = [](const char* picture, Type type) {
        return DisplayFormat(picture, type).isValid();
    };
    EXPECT_TRUE(isFormat("[red][currency]", Type::Decimal));
    EXPECT_TRUE(isFormat("[SHORTDATE] [TIME]", Type::DateTime));
    EXPECT_FALSE(isFormat("[shortdate]", Type::Number));
    EXPECT_FALSE(isFormat("[currency]", Type::Date));
    EXPECT_FALSE(isFormat("[time]", Type::String));
    EXPECT_EQ(show(std::int64_t{7}, "[shortdate]", Type::Long).text, "7")
        << "old objects still tell the value";
}

TEST(Parsing, ReadsDatesAndNamesTheFault) {
    const auto read = [](const char* text, DateTimeKind kind) {
        DateTime moment;
        const auto error = parseDateTime(text, kind, moment);
        return error == DateTimeError::None ? plainText(moment) : std::to_string(static_cast<int>(error));
    };
    const std::pair<const char*, const char*> moments[] = {
        {"10/11/12 5:6:7", "2012-10-11 05:06:07"},
        {"2024-02-29T23:59:59.5", "2024-02-29 23:59:59.500000"},
        {"5 Jan 1999", "1999-01-05 00:00:00"},
        {"5. January 1999., 7:30", "1999-01-05 07:30:00"},
        {"January 5, 99 12:30 am", "1999-01-05 00:30:00"},
        {"2/30/2024", "1"},
        {"13/1/2024", "2"},
        {"1/1/2024 1:2:60", "3"},
        {"1/1/2024 1:60", "4"},
        {"1/1/2024 24:00", "5"},
        {"soon", "6"},
        {"", "6"},
        {"1/1/10000", "7"},
        {"1/1/2024 1:00 x", "6"},
    };
    for (const auto& [text, result] : moments) EXPECT_EQ(read(text, DateTimeKind::DateTime), result) << text;
    EXPECT_EQ(read("1:2:34", DateTimeKind::Time), "0001-01-01 01:02:34");
}

TEST(Parsing, ReadsOnlyWholeNumbers) {
    EXPECT_EQ(plainText(parseNumber(" -1,234.50 ")), "-1234.50");
    EXPECT_EQ(toDouble(parseNumber("1e3")), 1000);
    EXPECT_EQ(plainText(parseNumber("1,23,456")), "123456");
    for (const char* text : {"", " ", "-", "1x", "1,50", "1.2.3", ".", "--1", "nan", "inf", "0x10", "1e999"})
        EXPECT_TRUE(isNull(parseNumber(text))) << text;
}
