#include "engine/format/edit_mask.h"

#include <gtest/gtest.h>

#include "engine/format/display_format.h"
#include "engine/format/mask_kinds.h"

namespace {

using namespace zve;

// "<" and ">" erase before and behind the caret, "{" and "}" move it, "*" selects all.
MaskedText Typed(const EditMask& mask, std::string_view keys, MaskedText field = {}) {
    for (const char32_t key : decodeText(keys)) {
        if (key == U'<' || key == U'>')
            mask.erase(field, key == U'>');
        else if (key == U'{' || key == U'}')
            field.caret = field.anchor = mask.beside(field, key == U'}');
        else if (key == U'*')
            field.anchor = 0, field.caret = field.text.size();
        else
            mask.type(field, key);
    }
    return field;
}

std::string Seen(const MaskedText& field) {
    std::string text = encodeText(field.text.substr(0, field.caret) + U"|" + field.text.substr(field.caret));
    const std::string untyped = encodeText(std::u32string(1, kUntyped));
    for (std::size_t at = text.find(untyped); at != std::string::npos; at = text.find(untyped))
        text.replace(at, untyped.size(), "_");
    return text;
}

struct Case {
    MaskKind kind;
    const char* mask;
    const char* keys;
    const char* seen;
    const char* value;
};
constexpr auto String = MaskKind::String, Number = MaskKind::Number, Day = MaskKind::Date,
               Clock = MaskKind::Time, Moment = MaskKind::DateTime;

class EditMaskTest : public testing::Test {
  protected:
    void TearDown() override { setFormatSettings({}); }
    static void expect(const std::vector<Case>& cases) {
        for (const Case& each : cases) {
            SCOPED_TRACE(std::string(each.mask) + " typed " + each.keys);
            const auto mask = readEditMask(each.mask, each.kind);
            ASSERT_TRUE(mask);
            const MaskedText field = Typed(*mask, each.keys);
            EXPECT_EQ(Seen(field), each.seen);
            const Value before = Date{2024, 2, 29};
            EXPECT_EQ(plainText(mask->value(field.text, before)), each.value);
        }
    }
};

TEST_F(EditMaskTest, TextsTakeWhatTheirPlacesAllow) {
    expect({{String, "###-##-####", "123456789", "123-45-6789|", "123456789"},
            {String, "###-##-####", "12x3-4", "123-4|_-____", "1234"},
            {String, "###-##-####", "12345<<", "123-|__-____", "123"},
            {String, "!^ax", "äÖ-7-", "Äö7-|", "Äö7-"},
            {String, "!!^", "şдŞ", "ŞДş|", "ŞДş"},
            {String, "###", "123{{9", "19|3", "193"},
            {String, "\"No. \"##", "42", "No. 42|", "42"},
            {String, "None", "any <", "any|", "any"}});
}

TEST_F(EditMaskTest, TextsOfOldDatabasesHaveTheirLetters) {
    for (const char* mask : {"!!!!!!", "!!", "None"})
        EXPECT_EQ(maskedText(*readEditMask(mask, String), "Jos\xE9").substr(0, 5), "José") << mask;
}

TEST_F(EditMaskTest, NumbersGroupThemselves) {
    expect({{Number, "###,###.00", "1234.5", "1,234.5|0", "1234.50"},
            {Number, "###,###.00", "-12", "-12|.00", "-12.00"},
            {Number, "###,###.00", "1234567", "123,456|.00", "123456.00"},
            {Number, "###,###.00", "1234<", "123|.00", "123.00"},
            {Number, "###,###.00", "1234{{{>", "1|34.00", "134.00"},
            {Number, "###,###.00", "0.05", "0.05|", "0.05"},
            {Number, "###,###.00", "12*7", "7|.00", "7.00"},
            {Number, "###,###.00", "12*<", "|", ""},
            {Number, "####0", "12a3", "123|", "123"},
            {Number, "€ ##0 m²", "12", "€ 12| m²", "12"},
            {Number, "[currency(7)]", "1234567.5", "$1,234,567.5|0", "1234567.50"}});
}

TEST_F(EditMaskTest, DatesAndTimesCompleteTheirNumbers) {
    expect({{Day, "mm/dd/yy", "3524", "03/05/24|", "2024-03-05"},
            {Day, "mm/dd/yyyy", "1/2/2024", "01/02/2024|", "2024-01-02"},
            {Day, "dd/mm/yyyy", "3.04-2025", "03/04/2025|", "2025-04-03"},
            {Day, "dd/mm/yyyy", "3.4.25", "03/04/25|__", "2025-04-03"},
            {Day, "dd/mm/yyyy", "3.4.49", "03/04/49|__", ""},
            {Day, "dd/mm/yy", "3.4.49", "03/04/49|", "2049-04-03"},
            {Day, "yyyy-mm-dd", "49-4-30", "49__-04-30|", ""},
            {Moment, "dd.mm.yyyy hh:mm", "3.4.49 8:30", "03.04.49__ 08:30|", ""},
            {Day, "yyyy-mm-dd", "25-4-30", "2025-04-30|", "2025-04-30"},
            {Clock, "hh:mm", "9.30", "09:30|", "09:30:00"},
            {Day, "mm/dd/yyyy", "13", "1|_/__/____", ""},
            {Day, "dd/mmm/yy", "31dec99", "31/Dec/99|", "1999-12-31"},
            {Day, "dd/mm/yyyy", "31022024", "31/02/2024|", ""},
            {Day, "jjj/yyyy", "0602024", "060/2024|", "2024-02-29"},
            {Day, "yy", "25", "25|", ""},
            {Clock, "hh:mm:ss:fff", "930", "09:30:|__:___", "09:30:00"},
            {Clock, "hh:mm:ss", "2561", "21:|__:__", "21:00:00"},
            {Clock, "mm:ss", ":15", "__:15|", ""},
            {Moment, "mm/dd/yyyy hh:mm:ss", "12252024", "12/25/2024 |__:__:__", "2024-12-25 00:00:00"}});
}

TEST_F(EditMaskTest, FollowTheUsersCountry) {
    FormatSettings german;
    german.shortDate = "dd.mm.yyyy";
    german.decimalPoint = ',';
    german.thousandsSeparator = '.';
    setFormatSettings(german);
    expect({{Number, "###,###.00", "1234,5", "1.234,5|0", "1234.50"},
            {Day, "[date]", "1.2.2024", "01.02.2024|", "2024-02-01"}});
}

TEST_F(EditMaskTest, ShowWhatTheyCanRead) {
    const std::pair<MaskKind, const char*> masks[] = {{Day, "dd/mmm/yyyy"}, {Day, "jjj/yy"}, {Day, "[date]"}};
    for (const auto& [kind, text] : masks) {
        const auto mask = readEditMask(text, kind);
        const Value day = Date{2024, 2, 29};
        EXPECT_EQ(plainText(mask->value(mask->show(day).text)), "2024-02-29") << text;
    }
    const auto amount = readEditMask("###,###.00", Number);
    EXPECT_EQ(Seen(amount->show(-1234.5)), "-|1,234.50");
    EXPECT_EQ(Seen(readEditMask("##-##", String)->show(std::string("12-34"))), "|12-34");
}

TEST_F(EditMaskTest, KeepTheTimeThatTheyDontAskFor) {
    const auto mask = readEditMask("mm/dd/yyyy", Moment);
    const Value before = DateTime{{2024, 2, 29}, {13, 45, 10, 0}};
    EXPECT_EQ(plainText(mask->value(Typed(*mask, "03012024").text, before)), "2024-03-01 13:45:10");
}

TEST_F(EditMaskTest, RefuseWhatNobodyCanTypeInto) {
    const std::pair<MaskKind, const char*> masks[] = {
        {Number, "abc"},     {Number, "##-##"}, {Day, "hh:mm"},
        {Clock, "mm/dd/yy"}, {Day, "mmmm dd"},  {Day, "[nothing]"},
        {String, "---"},     {String, ""},      {Moment, "mm/dd/yy hh:mm:ss:fffyy"}};
    for (const auto& [kind, mask] : masks) EXPECT_FALSE(readEditMask(mask, kind)) << mask;
}

TEST_F(EditMaskTest, SpinningCountsThePartAtTheCaret) {
    const auto mask = readEditMask("dd.mm.yyyy", Day);
    MaskedText field = mask->show(Date{2024, 1, 31});
    const auto after = [&](std::size_t caret, int steps) {
        field.caret = caret;
        return plainText(mask->stepped(field, Date{2024, 1, 31}, steps));
    };
    EXPECT_EQ(after(1, 1), "2024-02-01");
    EXPECT_EQ(after(4, 1), "2024-02-29");
    EXPECT_EQ(after(8, -1), "2023-01-31");
    for (const std::size_t caret : {1, 4, 8}) EXPECT_EQ(after(caret, -2147483647), "2024-01-31");
    const DateTime late{{2024, 12, 31}, {23, 30, 5, 0}};
    EXPECT_EQ(plainText(readEditMask("hh:mm", Moment)->stepped({}, late, 1)), "2025-01-01 00:30:05");
    const std::string today = plainText(readEditMask("dd.mm.yyyy", Moment)->stepped({}, {}, 1));
    EXPECT_TRUE(today.ends_with(" 00:00:00")) << today << " has a time that nobody sees";
    const std::string month = plainText(readEditMask("mm/yyyy", Day)->stepped({}, {}, 1));
    EXPECT_TRUE(month.ends_with("-01")) << month << " has a day that nobody sees";

    EXPECT_EQ(plainText(readEditMask("##0.00%", Number)->stepped({}, 0.1925, 1)), "0.2025");

    const auto range = readSpinRange("-5~~5", Number);
    ASSERT_TRUE(range);
    EXPECT_EQ(plainText(range->nearest(std::int64_t{9})), "5");
    EXPECT_TRUE(readSpinRange("1\t5000", Number));
    EXPECT_TRUE(readSpinRange("", Number)->holds(std::int64_t{9}));
    EXPECT_FALSE(readSpinRange("5~1", Number));
    EXPECT_FALSE(readSpinRange("x~1", Number));

    FormatSettings german;
    german.decimalPoint = ',';
    german.thousandsSeparator = '.';
    setFormatSettings(german);
    EXPECT_EQ(plainText(readSpinRange("1.5~~2.125", Number)->most), "2.125") << "whoever wrote the object";
    EXPECT_EQ(plainText(readSpinRange("1,5~~", Number)->least), "1.5") << "written by hand";
}

// Nobody sees whether the mask's signs are stored: other texts of the column tell it.
TEST(EditMask, StoresATextWithItsSignsAsAnotherOne) {
    const struct {
        const char *mask, *text, *other, *stored;  // without the other one: it tells nothing
    } cases[] = {{"!!-####", "XY0100", "AB-0099", "XY-0100"},
                 {"!!-####", "XY0100", "AB-1", "XY-0100"},
                 {"!!-####", "XY-0100", "AB0099", "XY0100"},
                 {"!!-####", "XY01", "AB-0099", "XY-01"},
                 {"!!-####", "XY", "AB-0099", "XY"},
                 {"!!-####", "XY0100", "AB", ""},
                 {"!!-####", "XY0100", "none", ""},
                 {"!!-####", "none", "AB-0099", "none"},
                 {"(###) ###", "555123", "(508) 5", "(555) 123"},
                 {"###.###-##", "1234", "719.574-31", "123.4"},
                 {"###.###-##", "12", "719.574-31", "12"},
                 {"###.###-##", "12345678", "719.5", "123.456-78"},
                 {"(###-##)", "1", "(123-45)", "(1"},
                 {"##%", "12", "15%", "12%"},
                 {"(###) ###", "555123", "508-555", ""},
                 {"xxxxxx", "Miller", "Smith", ""}};
    for (const auto& [text, typed, other, stored] : cases) {
        const auto mask = readEditMask(text, String);
        const Value known = std::string(other);
        EXPECT_EQ(mask->tellsSigns(known), *stored != '\0') << other << " in " << text;
        if (*stored) {
            EXPECT_EQ(plainText(storedLike(*mask, std::string(typed), known)), stored) << text;
        }
    }
    const auto mask = readEditMask("###.###.###-##", String);
    const Value whole = std::string("719.574.944-31");
    EXPECT_EQ(plainText(mask->value(Typed(*mask, "12").text, whole)), "12") << "without the free places";
    EXPECT_EQ(Seen(readEditMask("!!-####", String)->show(std::string("XY-01"))).substr(0, 6), "|XY-01");
}

}  // namespace
