#include "engine/expression/entered_dates.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

struct Request {
    PZV_NAMETABLE names = {{"total", {"total", kComputedNameClass, 10}}, {"t_1", {"t_1", 7, 0}}};
    PZV_ARGLIST arguments = {{{"Low", 1}, {"Towns", 4}}};
    PZV_EXPRREQUEST request;

    explicit Request(const char* text) {
        request.text = text;
        request.names = &names;
        request.arguments = &arguments;
        request.groupCount = 1;
        request.columns = {{1, "City", 20}, {10, "", 0}};
    }
};

}  // namespace

TEST(ExpressionRequest, ResolvesColumnsArgumentsAndComputedFields) {
    Request valid("sum(#2 for group 1) + total + low");
    EXPECT_EQ(zveParseExpression(valid.request), 1) << valid.request.error;
    EXPECT_EQ(valid.request.resultType, 2);

    Request text("t_1 + 1");
    EXPECT_EQ(zveParseExpression(text.request), 0);
    EXPECT_EQ(text.request.error, "'t_1' is no column, computed field or argument.");
}

TEST(ExpressionRequest, OnlyTakesConditionsAsConditions) {
    Request condition("city in (towns) and #2 > 5");
    EXPECT_EQ(zveParseCondition(condition.request), 1) << condition.request.error;
    for (const char* text : {"'text'", "city", "#2 + 1", "", "city ="}) {
        Request other(text);
        EXPECT_EQ(zveParseCondition(other.request), 0) << text;
    }
}

TEST(ExpressionRequest, SplitsListsOnlyBetweenExpressions) {
    Request list(" city, sum(#2 for crosstab),\n #2 /* a, b */ , if(#2 > 1, 'a,b', 'c')");
    const auto texts = zveParseExpressionList(list.request);
    ASSERT_TRUE(texts) << list.request.error;
    EXPECT_EQ(*texts, (std::vector<std::string>{"city", "sum(#2 for crosstab)", "#2 /* a, b */",
                                                "if(#2 > 1, 'a,b', 'c')"}));
    Request open("city,");
    EXPECT_FALSE(zveParseExpressionList(open.request));
}

TEST(FunctionList, OffersAggregatesForTheContextAndOnlyKnownFunctions) {
    std::vector<std::string> texts;
    zveFillFunctionList([&](const std::string& text) { texts.push_back(text); }, 2);
    const auto has = [&](const char* text) {
        return std::find(texts.begin(), texts.end(), text) != texts.end();
    };
    EXPECT_TRUE(has("sum(#value for group 2)"));
    EXPECT_TRUE(has("today()"));
    EXPECT_TRUE(has("round(#number,digits)"));
    EXPECT_EQ(std::adjacent_find(texts.begin(), texts.end()), texts.end());
}

// Whoever reads a date in another way finds the same rows.
TEST(ExpressionRequest, GivesTextsThatMeanDatesTheirOwnForm) {
    const struct {
        const char *entered, *own;  // or why it is refused
    } cases[] = {
        {"day < '12/31/2010' and city = '1/2/2010'", "day < 2010-12-31 and city = '1/2/2010'"},
        {"'12/31/2010'>=day, day in('1/2/2010', \"2010-01-03\")",
         "2010-12-31>=day, day in(2010-01-02, 2010-01-03)"},
        {"case(day when'1/2/2010'then 1 else 2)", "case(day when 2010-01-02 then 1 else 2)"},
        {"day = if(#2 > 1, '1/2/2010', '1/3/2010')", "day = if(#2 > 1, '1/2/2010', '1/3/2010')"},
        {"'x' = city or '1/2/2010' < day", "'x' = city or 2010-01-02 < day"},
        {"day > date('12/31/2010') and isDate('1/2/2010')", "day > date(2010-12-31) and isDate('1/2/2010')"},
        {"if(#2 > 1, day, date('')) > day", "if(#2 > 1, day, date('')) > day"},
        {"day > date('00/00/0000')", "day > date('00/00/0000')"},
        {"day > 'yesterday'", "'yesterday' is not a date."},
        {"day > '2/30/2010'", "'2/30/2010' is not a date. There is no such day."},
    };
    for (const auto& [entered, own] : cases) {
        Request asked(entered);
        asked.request.columns.push_back({static_cast<std::uint8_t>(zve::Type::Date), "day", 0});
        const auto made = zveWithOwnMoments(asked.request);
        EXPECT_EQ(made.value_or(asked.request.error), own);
    }
}

// Rows of the day itself would be left out: their times come after its midnight.
TEST(ExpressionRequest, MeansWholeDaysInFilters) {
    const struct {
        const char *entered, *whole, *former = "";
    } cases[] = {
        {"at <= '12/30/2026' and at >= '12/29/2026'", "date(at) <= 2026-12-30 and at >= 2026-12-29"},
        {"at<=date('12/30/2026')", "date(at)<=date(2026-12-30)"},
        {"2026-12-30 >= at or today() = (at)", "2026-12-30 >= date(at) or today() = date((at))"},
        {"not at > due or at < due", "not date(at) > due or at < due"},
        {"at <= '12/30/2026 0:00' or due <= '12/30/2026'", "at <= 2026-12-30 00:00:00 or due <= 2026-12-30"},
        {"date(at) <= 2026-12-30", "date(at) <= 2026-12-30"},
        {"at in ('12/30/2026')", "at in (2026-12-30)"},
        {"at <= 2026-12-30 and at > 2026-12-28", "at <= 2026-12-30 and date(at) > 2026-12-28",
         "at <= 2026-12-30"},
    };
    for (const auto& [entered, whole, former] : cases) {
        Request asked(entered);
        asked.request.columns.push_back({static_cast<std::uint8_t>(zve::Type::Date), "due", 0});
        asked.request.columns.push_back({static_cast<std::uint8_t>(zve::Type::DateTime), "at", 0});
        asked.request.text = zveWithOwnMoments(asked.request).value_or(asked.request.error);
        EXPECT_EQ(zveWithWholeDays(asked.request, former), whole);
    }
}
