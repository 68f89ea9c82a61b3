// A field with a mask, as people fill it: what they mean is saved, or nothing.
#include "engine/format/mask_entry.h"

#include <gtest/gtest.h>

#include "engine/format/calendar.h"
#include "engine/format/date_picture.h"
#include "engine/format/display_format.h"
#include "engine/format/mask_kinds.h"

namespace {

using namespace zve;

MaskEntry Entry(const char* mask, MaskKind kind, const Value& value = {}) {
    MaskEntry entry(readEditMask(mask, kind));
    entry.show(value);
    entry.select(0, entry.field().text.size());
    return entry;
}

void Type(MaskEntry& entry, std::string_view keys) {
    for (const char32_t key : decodeText(keys)) entry.type(key);
}

constexpr auto String = MaskKind::String, Number = MaskKind::Number, Day = MaskKind::Date,
               Clock = MaskKind::Time, Moment = MaskKind::DateTime;

struct Case {
    const char* mask;
    MaskKind kind;
    const char* text;
    const char* value;  // "": refused
};

TEST(MaskEntry, SeveralPastedCellsAreNoValue) {
    const Case cases[] = {{"dd.mm.yyyy", Day, "12\n11\n2027", ""},
                          {"dd.mm.yyyy hh:mm", Moment, "12.11.2027\t08:30", ""},
                          {"hh:mm", Clock, "08\r\n30", ""},
                          {"#,##0", Number, "12\t500", ""},
                          {"dd.mm.yyyy", Day, "12.11.2027\r\n", "2027-11-12"},
                          {"#,##0", Number, "500\t", "500"}};
    for (const auto& [mask, kind, text, value] : cases) {
        MaskEntry entry = Entry(mask, kind);
        entry.paste(decodeText(text));
        EXPECT_EQ(plainText(entry.value()), value) << text << " pasted into " << mask;
    }
}

TEST(MaskEntry, TakesWhatIsMeantOrNothing) {
    const Case both[] = {{"mm/dd/yy", Day, "12/28/2024", "2024-12-28"},
                         {"mm/dd/yy", Day, "49-03-12", ""},
                         {"mm/dd/yy", Day, "1949-03-12", "1949-03-12"},
                         {"#,##0", Number, "(5)", "-5"},
                         {"(###) ###-####", String, "(555) 123-4567", "5551234567"},
                         {"yyyy-mm-dd", Day, "31.12.2011", "2011-12-31"},
                         {"yyyy-mm-dd", Day, "5/12/26", "2026-05-12"},
                         {"yyyy-mm-dd", Day, "26-12-05", "2026-12-05"},
                         {"yyyy-mm-dd", Day, "12-05-26", ""},
                         {"dd.mm.yyyy", Day, "2024-12-28", "2024-12-28"},
                         {"dd.mm.yyyy", Day, "12.03.49", ""},
                         {"dd.mm.yyyy", Day, "120349", ""},
                         {"dd.mm.yyyy hh:mm", Moment, "12.03.49 08:30", ""},
                         {"mm/dd/yy hh:mm:ss:fff", Moment, "2011-12-31", "2011-12-31 00:00:00"},
                         {"dd/mm/yyyy hh:mm", Moment, "2010-10-05", "2010-10-05 00:00:00"},
                         {"dd/mm hh:mm", Moment, "2010-10-05", "2010-10-05 00:00:00"},
                         {"yyyy/mm/dd hh:mm", Moment, "27/01/05 0830", "2027-01-05 08:30:00"},
                         {"yyyy/mm/dd hh:mm", Moment, "27/01/05 2530", ""},
                         {"mm/dd/yy hh:mm:ss", Moment, "5 Dec 1926 083015", "1926-12-05 08:30:15"},
                         {"mm/dd/yyyy h:mm AM/PM", Moment, "10/05/2010 0830 pm", "2010-10-05 20:30:00"},
                         {"mm/dd/yyyy", Day, "28 Dec 2024", "2024-12-28"},
                         {"mm/dd/yyyy", Day, "12/28/202", ""},
                         {"mm/dd/yy", Day, "12/28/202", ""},
                         {"mm/dd/yyyy", Day, "tomorrow", ""},
                         {"mm/dd/yyyy", Day, "13/03/2026", ""},
                         {"dd/mm/yyyy", Day, "03/13/2026", ""},
                         {"dd/mm/yyyy hh:mm", Moment, "03/13/2026 8:30", ""},
                         {"hh:mm", Clock, "25:00", ""},
                         {"hh:mm", Clock, "8:5", "08:05:00"},
                         {"hh:mm", Clock, "9.30", "09:30:00"},
                         {"h:mm AM/PM", Clock, "8:30", "08:30:00"},
                         {"hh:mm", Clock, "오후 8:30", ""},  // but where people write so
                         {"#####", Number, "12.5", ""},
                         {"#####", Number, ".5", ""},
                         {"###,###.00", Number, "1,234.5", "1234.50"},
                         {"###,###.00", Number, "1,23", ""},
                         {"###,###.00", Number, "1234567", ""},
                         {"###,###.00", Number, "12.345", ""},
                         {"##%", Number, "12%", "0.12"},
                         {"#,##0.00", Number, "۱۲۳۴٫۵۶", "1234.56"},
                         {"#,##0.00", Number, "๑๒๓๔.๕๖", "1234.56"},
                         {"dd/mm/yyyy", Day, "٢٨/١٢/٢٠٢٤", "2024-12-28"},
                         {"###-aaa", String, "٢٨١-٢٠٢", "281٢٠٢"},
                         {"###-##", String, "123-45", "12345"},
                         {"###-##", String, "123456", ""},
                         {"!!-!!", String, "ab-cd", "ABCD"},
                         {"xxx-xxx", String, "a-c-def", "a-cdef"}};
    for (const auto& [mask, kind, text, value] : both) {
        MaskEntry typed = Entry(mask, kind), pasted = Entry(mask, kind);
        Type(typed, text);
        pasted.paste(decodeText(text));
        EXPECT_EQ(plainText(typed.value()), value) << text << " typed into " << mask;
        EXPECT_EQ(plainText(pasted.value()), value) << text << " pasted into " << mask;
        EXPECT_EQ(typed.isEmpty(), false);
    }
}

TEST(MaskEntry, TakesDigitsAloneThatFillIt) {
    const char* whole = "dd.mm.yyyy hh:mm";
    const char* withSeconds = "dd.mm.yyyy hh:mm:ss";
    const char* inHalves = "m/d/yyyy h:mm:ss AM/PM";
    const Case cases[] = {{whole, Moment, "051220240930", "2024-12-05 09:30:00"},
                          {whole, Moment, "05122024093", ""},
                          {whole, Moment, "0512241011", ""},
                          {whole, Moment, "310220240930", ""},
                          {whole, Moment, "512202409301", ""},
                          {withSeconds, Moment, "130220270600", "2027-02-13 06:00:00"},
                          {withSeconds, Moment, "13022027060015", "2027-02-13 06:00:15"},
                          {withSeconds, Moment, "1302202706", ""},
                          {withSeconds, Moment, "051224101130", ""},  // 10:11:30, with a short year
                          {"dd.mm.yy hh:mm:ss", Moment, "1302270600", "2027-02-13 06:00:00"},
                          {"dd.mm.yy hh:mm:ss", Moment, "1302201806", ""},
                          {inHalves, Moment, "12282024093005", "2024-12-28 09:30:05"},
                          {inHalves, Moment, "12282024093005p", "2024-12-28 21:30:05"},
                          {inHalves, Moment, "12282024093005 PM", "2024-12-28 21:30:05"},
                          {inHalves, Moment, "122820240930PM", ""},
                          {"dd.mm.yyyy", Day, "20122012", "2012-12-20"},
                          {"dd.mm.yyyy", Day, "20121120", "2012-11-20"},  // as machines write it
                          {"dd.mm.yyyy hh:mm", Moment, "20030217 0815", "2003-02-17 08:15:00"}};
    for (const auto& [mask, kind, keys, value] : cases) {
        MaskEntry entry = Entry(mask, kind);
        Type(entry, keys);
        EXPECT_EQ(plainText(entry.value()), value) << keys;
    }
}

// "261224" was saved as a day of February 2612.
TEST(MaskEntry, SixDigitsThatMayBeAShortDateMakeNoOther) {
    const Value day = Date{2024, 1, 15}, moment = DateTime{{2024, 1, 15}, {10, 30, 0, 0}},
                endless = DateTime{{9999, 12, 31}, {23, 59, 0, 0}};
    const struct {
        const char* mask;
        Value before;  // typed over from its first place on; null: nothing is there
        const char *keys, *value;
    } cases[] = {{"yyyy-mm-dd", {}, "261224", ""},
                 {"yyyy-mm-dd", {}, "261231", ""},
                 {"yyyy-mm-dd", {}, "150624", ""},
                 {"yyyy-mm-dd", {}, "201224", ""},
                 {"yyyy-mm-dd", {}, "241226", ""},
                 {"yyyy-mm-dd", {}, "123126", ""},
                 {"yyyy-mm-dd", day, "260105", ""},
                 {"yyyy-mm-dd", day, "101112", ""},
                 {"yyyy/mm/dd hh:mm", {}, "261224", ""},
                 {"yyyy/mm/dd hh:mm", {}, "261224 0830", ""},
                 {"mm/dd/yyyy", {}, "241226", ""},
                 {"dd.mm.yyyy", {}, "241226", "2026-12-24"},
                 {"dd.mm.yyyy", day, "241226", "2026-12-24"},
                 {"yy-mm-dd", {}, "261224", "2026-12-24"},
                 {"yyyy-mm-dd", {}, "202654", "2026-05-04"},
                 {"yyyy-mm-dd", {}, "175024", "1750-02-04"},
                 {"yyyy-mm-dd", {}, "2012-2-4", "2012-02-04"},
                 {"yyyy-mm-dd", {}, "2012221", "2012-02-21"},
                 {"yyyy-mm-dd", {}, "17051224", "1705-12-24"},
                 {"yyyy-mm-dd", {}, "21051224", "2105-12-24"},
                 {"mm/dd/yyyy", {}, "3102012", "2012-03-10"},
                 {"yyyy-mm-dd", day, "201205", "2012-05-15"},
                 {"yyyy/mm/dd hh:mm", moment, "20051224", "2005-12-24 10:30:00"},
                 {"yyyy/mm/dd hh:mm", moment, "21051224", "2105-12-24 10:30:00"},
                 {"dd.mm.yyyy hh:mm", moment, "31129999 2359", "9999-12-31 23:59:00"},
                 {"dd.mm.yyyy hh:mm", endless, "24122026 0830", "2026-12-24 08:30:00"},
                 {"dd.mm.yyyy hh:mm", endless, "241226 0830", ""},
                 {"dd.mm.yyyy", day, "24.12.26", "2026-12-24"},
                 {"yyyy-mm-dd", day, "26-12-24", "2026-12-24"},
                 {"yyyy-mm-dd", day, "2026", "2026-01-15"},
                 {"yyyy-mm-dd hh:mm", moment, "26-12-24", "2026-12-24 10:30:00"},
                 {"dd.mm.yyyy", day, "24.12.2026", "2026-12-24"},
                 {"dd.mm.yyyy hh:mm", moment, "24.12.26", "2026-12-24 10:30:00"},
                 {"dd.mm.yyyy hh:mm", moment, "24.12.26 8:15", "2026-12-24 08:15:00"},
                 {"dd.mm.yyyy hh:mm", moment, "24.12.2026 0815", "2026-12-24 08:15:00"}};
    for (const auto& [mask, before, keys, value] : cases) {
        MaskEntry entry = Entry(mask, std::string_view(mask).ends_with("hh:mm") ? Moment : Day, before);
        entry.select(0, 0);
        Type(entry, keys);
        EXPECT_EQ(plainText(entry.value()), value) << keys << " in " << mask << " over " << plainText(before);
    }
}

// "1:15" over 10:30 was saved as 10:15, and "2026-7-1" over a 15th as another 15th.
TEST(MaskEntry, AShortNumberKeepsNoDigitOfTheOneBefore) {
    const Value day = Date{2024, 1, 15}, time = Time{10, 30, 0, 0},
                moment = DateTime{{2024, 11, 15}, {10, 30, 0, 0}};
    const struct {
        const char* mask;
        MaskKind kind;
        Value before;
        std::size_t caret;
        const char *keys, *value;
    } cases[] = {{"dd.mm.yy", Day, day, 0, "1.3.26", "2026-03-01"},
                 {"dd.mm.yyyy", Day, day, 0, "1.", "2024-01-01"},
                 {"dd.mm.yyyy", Day, day, 0, "2", "2024-01-25"},
                 {"yyyy-mm-dd", Day, day, 0, "2026-7-1", "2026-07-01"},
                 {"yyyy-mm-dd", Day, day, 0, "2026-7-12", "2026-07-12"},
                 {"yyyy-mm-dd", Day, day, 2, "3-", "2034-01-15"},
                 {"yyyy-mm-dd hh:mm", Moment, moment, 0, "2026-1-1 8:15", "2026-01-01 08:15:00"},
                 {"yyyy. mm. dd. hh:mm", Moment, moment, 0, "2026. 1. 12. 8:15", "2026-01-12 08:15:00"},
                 {"dd.mm.yyyy hh:mm", Moment, moment, 0, "2026-12-24", "2026-12-24 10:30:00"},
                 {"dd.mm.yyyy hh:mm", Moment, moment, 0, "2026-12-24 0815", "2026-12-24 08:15:00"},
                 {"dd.mm.yyyy hh:mm", Moment, moment, 0, "20030217 0815", "2003-02-17 08:15:00"},
                 {"dd.mm.yyyy", Day, day, 6, "26", "2026-01-15"},
                 {"dd.mm.yyyy", Day, day, 6, "2605", "2605-01-15"},
                 {"dd.mm.yyyy", Day, day, 6, "19", "1924-01-15"},
                 {"dd.mm.yyyy", Day, day, 3, "3.26", "2026-03-15"},
                 {"dd.mm.yyyy", Day, day, 3, "1226", "2026-12-15"},
                 {"dd.mm.yyyy", Day, day, 3, "3.19", "2019-03-15"},
                 {"yyyy-mm-dd", Day, day, 0, "26", "2026-01-15"},
                 {"yyyy-mm-dd", Day, day, 0, "17", "2017-01-15"},
                 {"dd.mm.yyyy", Day, day, 6, "1781", "1781-01-15"},
                 {"hh:mm", Clock, time, 0, "1:15", "01:15:00"}};
    for (const auto& [mask, kind, before, caret, keys, value] : cases) {
        MaskEntry entry = Entry(mask, kind, before);
        entry.select(caret, caret);
        Type(entry, keys);
        EXPECT_EQ(plainText(entry.value()), value) << keys << " in " << mask;
    }
}

// "130" was saved as 13:00, and "229" as 22:09.
TEST(MaskEntry, DigitsThatMayBeTwoTimesAreNone) {
    const Value time = Time{10, 30, 45, 0};
    const struct {
        const char* mask;
        MaskKind kind;
        Value before;  // typed over from its first place on
        const char *keys, *value;
    } cases[] = {{"hh:mm", Clock, {}, "130", ""},
                 {"hh:mm", Clock, {}, "229", ""},
                 {"hh:mm", Clock, {}, "45", ""},
                 {"hh:mm", Clock, {}, "915", "09:15:00"},
                 {"hh:mm", Clock, {}, "0130", "01:30:00"},
                 {"hh:mm", Clock, {}, "22", "22:00:00"},
                 {"hh:mm", Clock, {}, "1:30", "01:30:00"},
                 {"hh:mm", Clock, {}, "8:5", "08:05:00"},
                 {"hh:mm", Clock, {}, "8:", "08:00:00"},
                 {"hh:mm:ss", Clock, {}, "115", ""},
                 {"hh:mm:ss", Clock, {}, "1130", "11:30:00"},
                 {"hh:mm:ss", Clock, {}, "12930", ""},
                 {"hh:mm:ss", Clock, {}, "130:15", ""},
                 {"hh:mm:ss", Clock, {}, "91530", "09:15:30"},
                 {"h:mm am/pm", Clock, {}, "115p", ""},
                 {"h:mm am/pm", Clock, {}, "945p", "21:45:00"},
                 {"dd.mm.yyyy hh:mm", Moment, {}, "24.12.2026 130", ""},
                 {"dd.mm.yyyy hh:mm", Moment, {}, "24.12.2026 8", "2026-12-24 08:00:00"},
                 {"dd.mm.yyyy hh:mm", Moment, {}, "24.12.2026 815", "2026-12-24 08:15:00"},
                 {"hh:mm", Clock, time, "130", ""},
                 {"hh:mm", Clock, time, "1145", "11:45:00"},
                 {"hh:mm:ss", Clock, time, "1145", "11:45:45"},
                 {"hh:mm:ss", Clock, time, "12", "12:30:45"}};
    for (const auto& [mask, kind, before, keys, value] : cases) {
        MaskEntry typed = Entry(mask, kind, before), pasted = Entry(mask, kind);
        typed.select(0, 0);
        Type(typed, keys);
        EXPECT_EQ(plainText(typed.value()), value) << keys << " typed into " << mask;
        typed.select(1, 1);
        typed.settle();
        EXPECT_EQ(plainText(typed.value()), value) << keys << " typed into " << mask << " and left";
        pasted.paste(decodeText(keys));
        const Value whole = pasted.value();
        EXPECT_TRUE(isNull(whole) || plainText(whole) == value) << keys << " pasted into " << mask;
    }
    MaskEntry mended = Entry("hh:mm", Clock);
    Type(mended, "130");
    mended.erase(true);
    EXPECT_TRUE(isNull(mended.value()));
    mended.select(0, 1);
    Type(mended, "0");
    EXPECT_TRUE(isNull(mended.value()));
    mended.select(4, 4);
    Type(mended, "5");
    EXPECT_EQ(plainText(mended.value()), "03:05:00");
}

TEST(MaskEntry, AShortYearOrDayStaysInTheMaskWhereTheRestIsMended) {
    const Value day = Date{2024, 1, 15}, moment = DateTime{{2024, 1, 15}, {10, 30, 0, 0}};
    const std::tuple<const char*, Value, std::size_t, const char*, const char*> cases[] = {
        {"dd.mm.yyyy", day, 6, "26", "2026-01-25"},
        {"dd.mm.yyyy", day, 0, "11.1.26", "2026-01-21"},
        {"yyyy-mm-dd", day, 0, "2026-7-1", "2026-07-01"},
        {"dd.mm.yyyy hh:mm", moment, 0, "11.1.26", "2026-01-21 10:30:00"}};
    for (const auto& [mask, before, caret, keys, value] : cases) {
        MaskEntry entry = Entry(mask, std::holds_alternative<Date>(before) ? Day : Moment, before);
        entry.select(caret, caret);
        Type(entry, keys);
        entry.select(0, 0);
        Type(entry, "2");
        EXPECT_EQ(plainText(entry.value()), value) << keys << " in " << mask;
    }
}

TEST(MaskEntry, NumbersFollowTheUsersCountry) {
    FormatSettings german;
    german.decimalPoint = ',';
    german.thousandsSeparator = '.';
    setFormatSettings(german);
    for (const auto& [text, value] : {std::pair{"1.234,5", "1234.50"}, {"12.5", ""}, {"12,5", "12.50"}}) {
        MaskEntry entry = Entry("###,###.00", Number);
        Type(entry, text);
        EXPECT_EQ(plainText(entry.value()), value) << text;
    }
    setFormatSettings({});
}

TEST(MaskEntry, PointsPutTheDayFirst) {
    const Case cases[] = {{"mm/dd/yyyy", Day, "03.04.2024", "2024-04-03"},
                          {"mm/dd/yyyy", Day, "3.4.24", "2024-04-03"},
                          {"mm/dd/yyyy hh:mm", Moment, "03.04.2024 8:30", "2024-04-03 08:30:00"},
                          {"mm/dd/yyyy", Day, "03/04/2024", "2024-03-04"},
                          {"dd/mm/yyyy", Day, "03.04.2024", "2024-04-03"},
                          {"dd.mm.yyyy", Day, "03.04.2024", "2024-04-03"},
                          {"hh:mm", Clock, "9.30", "09:30:00"}};
    for (const char* ownDate : {"mm/dd/yyyy", "dd.mm.yyyy", "yyyy. mm. dd."}) {
        FormatSettings settings;
        settings.shortDate = ownDate;
        setFormatSettings(settings);
        for (const auto& [mask, kind, text, value] : cases) {
            MaskEntry typed = Entry(mask, kind), pasted = Entry(mask, kind);
            Type(typed, text);
            pasted.paste(decodeText(text));
            EXPECT_EQ(plainText(typed.value()), value) << text << " typed into " << mask;
            EXPECT_EQ(plainText(pasted.value()), value) << text << " pasted into " << mask;
        }
    }
    MaskEntry changed = Entry("mm/dd/yyyy", Day, Date{2024, 3, 4});
    changed.select(3, 5);
    Type(changed, "15.");
    EXPECT_EQ(plainText(changed.value()), "2024-03-15");
    setFormatSettings({});
}

TEST(MaskEntry, GoesOnWithAFractionBehindItsZeros) {
    const auto end = [](MaskEntry& field) {
        const std::size_t place = field.placeFor(field.field().text.size());
        field.select(place, place);
    };
    for (const char* mask : {"#,##0.00", "#,##0.00 €"}) {
        SCOPED_TRACE(mask);
        MaskEntry shown = Entry(mask, Number, numberFromPlainText("12.8"));
        shown.select(4, 4);
        shown.erase(false);
        end(shown);
        Type(shown, "50");
        EXPECT_EQ(plainText(shown.value()), "12.50");
    }
    MaskEntry small = Entry("#,##0.00", Number);
    Type(small, "0.5");
    small.erase(false);
    end(small);
    Type(small, "25");
    EXPECT_EQ(plainText(small.value()), "0.25");
    MaskEntry cents = Entry("#,##0.00", Number);
    Type(cents, "12.5");
    end(cents);
    cents.erase(false);
    Type(cents, "5");
    EXPECT_EQ(plainText(cents.value()), "12.55") << "of the zero that he saw last";
    MaskEntry passed = Entry("#,##0.00", Number);
    Type(passed, "12.");
    const std::size_t behindZero = passed.beside(true);
    passed.select(behindZero, behindZero);
    Type(passed, "5");
    EXPECT_EQ(plainText(passed.value()), "12.05") << "by the Right key";
    MaskEntry whole = Entry("#,##0.00", Number, numberFromPlainText("12"));
    end(whole);
    Type(whole, "5");
    EXPECT_EQ(plainText(whole.value()), "12.00") << "which nobody has typed into";
}

TEST(MaskEntry, KeepsWhatTheMaskDoesNotShow) {
    MaskEntry birthday = Entry("mm/dd/yy", Day, Date{1945, 3, 7});
    birthday.select(3, 3);
    Type(birthday, "08");
    EXPECT_EQ(plainText(birthday.value()), "1945-03-08");
    Type(birthday, "46");
    EXPECT_EQ(plainText(birthday.value()), "2046-03-08");
    MaskEntry anew = Entry("mm/dd/yy", Day, Date{1946, 11, 4});
    for (const char* typed : {"11/05/46", "11-5-46"}) {
        anew.write(decodeText(typed));
        EXPECT_EQ(plainText(anew.value()), "1946-11-05") << typed;
    }
    EXPECT_EQ(encodeText(Entry("mm/dd/yy", Day, Date{1945, 3, 7}).copied()), "03/07/1945");
    EXPECT_EQ(encodeText(Entry("mm/dd/yy", Day, Date{2015, 3, 7}).copied()), "03/07/15");
    EXPECT_EQ(encodeText(Entry("XXXXXXXXXX", String, std::string("Miller")).copied()), "Miller");

    const std::string longer = "a text of thirty-one characters";
    MaskEntry text = Entry("XXXXXXXXXXXXXXXXXXXX", String, longer);
    text.select(0, 1);
    Type(text, "A");
    EXPECT_EQ(plainText(text.value()), "A" + longer.substr(1));

    MaskEntry phone = Entry("(###) ###-!!a", String, std::string("+49 30 1234567"));
    phone.select(14, 14);
    phone.erase(false);
    Type(phone, "8");
    EXPECT_EQ(plainText(phone.value()), "+49 30 1234568");

    MaskEntry exact = Entry("###.00", Number, numberFromPlainText("3.14159"));
    EXPECT_EQ(plainText(exact.value()), "3.14159") << "nobody has typed";

    MaskEntry late = Entry("hh:mm", Moment, DateTime{{2024, 2, 29}, {10, 30, 45, 0}});
    Type(late, "1131");
    EXPECT_EQ(plainText(late.value()), "2024-02-29 11:31:00") << "the seconds were another time's";
}

TEST(MaskEntry, ShowsTheMaskAgainAsSoonAsItCan) {
    MaskEntry entry = Entry("mm/dd/yyyy", Day);
    Type(entry, "2024-12-28");
    EXPECT_EQ(encodeText(entry.field().text), "2024-12-28");
    entry.settle();
    EXPECT_EQ(encodeText(entry.field().text), "12/28/2024");
    entry.select(0, 10);
    Type(entry, "13");
    EXPECT_EQ(encodeText(entry.field().text), "13");
    entry.erase(false);
    Type(entry, "2");
    EXPECT_EQ(encodeText(entry.field().text).substr(0, 3), "12/");
}

// "<" is Backspace.
TEST(MaskEntry, BackspaceTakesAllThatTheLastKeyHadPutThere) {
    const struct {
        const char* mask;
        MaskKind kind;
        Value before;
        std::optional<std::size_t> caret;  // none: all is selected
        const char* keys;
        const char* value;
    } cases[] = {{"hh:mm:ss", Clock, Time{19, 5, 0, 0}, {}, "22:9<49", "22:49:00"},
                 {"hh:mm:ss", Clock, Time{19, 5, 0, 0}, {}, "229<:49", "22:49:00"},
                 {"hh:mm", Clock, {}, {}, "1:<1:30", "11:30:00"},
                 {"hh:mm", Clock, {}, {}, "12:<<1:30", "11:30:00"},
                 {"hh:mm", Clock, Time{19, 5, 0, 0}, {}, "9<", ""},
                 {"hh:mm", Clock, Time{19, 5, 0, 0}, 3, "9<49", "19:49:00"},
                 {"dd/mm/yyyy", Day, {}, {}, "15/2<12/2024", "2024-12-15"},
                 {"dd/mm/yyyy", Day, {}, {}, "5<25/12/2024", "2024-12-25"},
                 {"dd/mm/yyyy", Day, {}, {}, "5/3<</11/2024", "2024-11-05"},
                 {"dd/mm/yyyy", Day, {}, {}, "12/28<<11/2024", "2024-11-12"},
                 {"dd.mm.yyyy hh:mm", Moment, {}, {}, "051220240930<5", "2024-12-05 09:35:00"},
                 {"#,##0.00", Number, numberFromPlainText("5.37"), 2, "4<5", "5.57"},
                 {"###-####", String, std::string("1230099"), 4, "5<", "1230099"}};
    for (const auto& [mask, kind, before, caret, keys, value] : cases) {
        MaskEntry entry = Entry(mask, kind, before);
        if (caret) entry.select(*caret, *caret);
        for (const char32_t key : decodeText(keys)) key == U'<' ? entry.erase(false) : void(entry.type(key));
        EXPECT_EQ(plainText(entry.value()), value) << keys << " in " << mask;
    }
}

TEST(MaskEntry, GoesOnBehindWhatIsTyped) {
    const struct {
        const char* mask;
        MaskKind kind;
        const char *begun, *rest, *value;
    } cases[] = {{"dd/mm/yyyy", Day, "27/02/17", "81", "1781-02-27"},
                 {"dd/mm/yyyy", Day, "27/2", "1781", "1781-02-27"},
                 {"dd/mm/yyyy hh:mm", Moment, "30/12/2026", "09:30", "2026-12-30 09:30:00"},
                 {"hh:mm", Clock, "", "0930", "09:30:00"},
                 {"(###) ###", String, "55", "5123", "555123"}};
    for (const auto& [mask, kind, begun, rest, value] : cases) {
        MaskEntry entry = Entry(mask, kind);
        Type(entry, begun);
        const std::size_t end = entry.field().text.size();
        entry.select(end, end);
        const std::size_t place = entry.placeFor(end);
        entry.select(place, place);
        Type(entry, rest);
        EXPECT_EQ(plainText(entry.value()), value) << begun << " and " << rest;
    }
}

TEST(MaskEntry, APastedPartLeavesTheRest) {
    const Value day = Date{1781, 2, 27}, time = Time{10, 30, 0, 0};
    const struct {
        const char* mask;
        MaskKind kind;
        Value before;
        std::size_t from, to;
        const char *pasted, *value;
    } cases[] = {{"dd/mm/yyyy", Day, day, 6, 10, "1655", "1655-02-27"},
                 {"dd/mm/yyyy", Day, day, 6, 6, "26", "2026-02-27"},
                 {"dd/mm/yyyy", Day, day, 0, 0, "1/", "1781-02-01"},
                 {"dd/mm/yyyy", Day, day, 6, 10, "1999-12-28", "1999-12-28"},
                 {"dd/mm/yyyy", Day, day, 0, 0, "28/12/1999", "1999-12-28"},
                 {"dd/mm/yyyy", Day, day, 0, 0, "2025", ""},
                 {"dd/mm/yyyy", Day, day, 6, 10, "later", ""},
                 {"hh:mm", Clock, time, 3, 5, "45", "10:45:00"},
                 {"#,##0", Number, std::int64_t{12345}, 0, 1, "77", "77"}};
    for (const auto& [mask, kind, before, from, to, pasted, value] : cases) {
        MaskEntry entry = Entry(mask, kind, before);
        entry.select(from, to);
        entry.paste(decodeText(pasted));
        EXPECT_EQ(plainText(entry.value()), value) << pasted << " into " << mask;
    }
}

TEST(MaskEntry, DigitsAloneMayBeTypedOverADateAndItsTime) {
    const Value before = DateTime{{1997, 4, 7}, {16, 56, 14, 0}};
    const std::pair<const char*, const char*> cases[] = {
        {"20261230101112", "2026-12-30 10:11:12"}, {"20261230", "2026-12-30 16:56:14"}, {"2026123010", ""}};
    for (const auto& [keys, value] : cases) {
        MaskEntry entry = Entry("yyyy-mm-dd hh:mm:ss", Moment, before);
        entry.select(0, 0);
        Type(entry, keys);
        EXPECT_EQ(plainText(entry.value()), value) << keys;
    }
}

// Each mask and each way of writing, for days of many years.
TEST(MaskEntry, NoDateBecomesAnother) {
    const char* masks[] = {
        "mm/dd/yy",         "dd/mm/yy",   "mm/dd/yyyy", "dd/mm/yyyy", "dd.mm.yyyy",
        "yyyy-mm-dd",       "dd/mmm/yy",  "yy/mm/dd",   "jjj/yyyy",   "mm/dd/yy hh:mm:ss:fff",
        "dd.mm.yyyy hh:mm", "mmm dd yyyy"};
    const char* ways[] = {"yyyy-mm-dd",  "yyyy/m/d",   "dd mmm yyyy", "mmm d, yyyy",
                          "d-mmmm-yyyy", "dd.mm.yyyy", "d.m.yyyy",    "d. m. yyyy"};
    long refused = 0, all = 0;
    const auto check = [&](const char* mask, const char* way, const Date& date) {
        const std::string text = DatePicture(way).show({date, {}});
        for (const char* how : {" typed into ", " typed over a date in ", " pasted into "}) {
            const bool hasTime = std::string_view(mask).find("hh") != std::string_view::npos;
            const bool isOver = std::string_view(how).find("over") != std::string_view::npos;
            const Date before{2024, 11, 15};
            MaskEntry entry = Entry(mask, hasTime ? Moment : Day,
                                    !isOver   ? Value()
                                    : hasTime ? Value(DateTime{before, {}})
                                              : Value(before));
            if (isOver) entry.select(0, 0);
            if (how[1] == 't')
                Type(entry, text);
            else
                entry.paste(decodeText(text));
            const std::string value = plainText(entry.value());
            ++all;
            refused += value.empty();
            if (!value.empty()) {
                ASSERT_EQ(value.substr(0, 10), plainText(date)) << text << how << mask;
            }
        }
    };
    for (long day = dayNumber({1902, 1, 1}); day < dayNumber({2090, 1, 1}); day += 97) {
        const Date date = *dateFromDayNumber(day);
        for (const char* mask : masks) {
            for (const char* way : ways) check(mask, way, date);
            // Which number is the month, the mask says, else the country.
            const bool isDayFirst = std::string_view(mask).starts_with("dd");
            check(mask, isDayFirst ? "dd/mm/yyyy" : "mm/dd/yyyy", date);
            check(mask, isDayFirst ? "d/m/yyyy" : "m/d/yyyy", date);
        }
    }
    EXPECT_LT(refused, all / 50);
}

}  // namespace
