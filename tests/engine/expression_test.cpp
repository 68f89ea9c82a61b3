#include "engine/expression/expression.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/format/display_format.h"
#include "tests/engine/expression_rows.h"

using namespace expression_test;

namespace {

const Employees kRows;

std::string Evaluated(const std::string& text, long row = 1) {
    std::string error;
    const auto expression = Expression::compile(text, kRows, error);
    if (!expression) return "error: " + error;
    const Value value = Evaluator(*expression, kRows).evaluate(row);
    return isNull(value) ? "null" : plainText(value);
}

struct Case {
    const char* text;
    const char* result;
};

void Check(std::initializer_list<Case> cases, long row = 1) {
    for (const auto& [text, result] : cases) EXPECT_EQ(Evaluated(text, row), result) << text;
}

}  // namespace

TEST(Expression, CalculatesExactlyAndWithTheUsualStrength) {
    Check({{"1 + 2 * 3 - -4", "11"},
           {"-2 ^ 2", "-4"},
           {"2 ^ -1", "0.5"},
           {"0.1 + 0.2", "0.3"},
           {"0.3 / 3 = 0.1", "1"},
           {"7 / 2", "3.5"},
           {"7 / 0", "null"},
           {"9223372036854775807 + 1 > 9.2e18", "1"},
           {"salary * 2", "2000.20"},
           {"salary / 3 * 3 = salary", "1"},
           {"2 > 1 and not 1 = 2 or 1 / 0 = 1", "1"},
           {"hired + 5", "2024-03-01"},
           {"hired - 2024-01-31", "25"},
           {"hired + 99999999", "null"}});
}

TEST(Expression, TreatsNullAsUnknown) {
    Check({{"salary + 1", "null"},
           {"'x' + salary", "null"},
           {"salary = salary", "null"},
           {"salary > 1 or 1 = 1", "1"},
           {"salary > 1 and 1 = 2", "0"},
           {"1 = 1 and salary > 1", "null"},
           {"if(salary > 1, 'yes', 'no')", "no"},
           {"isNull(salary)", "1"},
           {"isNull(overlay(salary))", "1"},
           {"upper(string(salary))", "null"},
           {"salary in (1, 2)", "null"}},
          4);
}

// In row 4 the salary is missing.
TEST(Expression, JoinsTheTextsThatThereAre) {
    Check({{"string(salary) + ' ' + name", "Dan"},
           {"name + ' ' + salary", "Dan "},
           {"(name + ' ') + (salary + ' EUR')", "Dan "},
           {"'Pay: ' + salary + ' EUR'", "null"},
           {"'(' + upper(string(salary)) + ')'", "null"},
           {"string(salary) + string(salary)", "null"},
           {"salary + id", "null"},
           {"string(salary) + ' – ' + name", "Dan"},
           {"'Pay: ' + salary + ' Name: ' + name", "null"},
           {"salary + ' EUR, ' + name", "null"},
           {"('Pay: ' + salary) + ('Name: ' + name)", "Name: Dan"},
           {"name like '%' + string(salary)", "null"}},
          4);
}

TEST(Expression, ComparesAndFinds) {
    Check({{"#2 = \"Ann\"", "1"},
           {"upper(name) = upper(\"ann\")", "1"},
           {"name like 'A%'", "1"},
           {"name not like '_n_'", "0"},
           {"'a%b' like '%b%b'", "0"},
           {"id in (3, 1)", "1"},
           {"id not in (3, 1)", "0"},
           {"#5 + 1 in wanted", "1"},
           {"id in (wanted)", "0"},
           {"hired = '2024-02-25'", "1"},
           {"hired < 2024-02-25 10:30", "1"},
           {"salary < min_salary", "1"},
           {"GRÖSSE = 1", "error: 'grösse' is no column, computed field or argument."},
           {"GRÖßE = 1", "1"}});
}

TEST(Expression, ChoosesAndFormats) {
    Check({{"'Page ' + page() + ' of ' + pageCount()", "Page 1 of 2"},
           {"case(id when 2, 1 then 'low' else 'high')", "low"},
           {"case(name when 'Bob' then 1)", "null"},
           {"string(salary, '#,##0.0')", "1,000.1"},
           {"string(hired, 'dd.mm.yyyy') /* comment */", "25.02.2024"},
           {"real(gettext()) > 12", "1"},
           {"date('2024-02-30')", "null"},
           {"date(2024, 2, 29)", "2024-02-29"},
           {"dayName(hired)", "Sunday"},
           {"relativeTime(23:59:00, 90)", "23:59:59"},
           {"'it~'s ~~ \"fine\"'", "it's ~ \"fine\""}});
}

// Stored conditions compare the names of days.
TEST(Expression, SpeaksEnglishInEveryCountryButInFormats) {
    const FormatSettings before = formatSettings();
    FormatSettings german = before;
    german.names.days[0] = "Sonntag";
    setFormatSettings(german);
    Check({{"dayName(hired)", "Sunday"}, {"string(hired, 'dddd')", "Sonntag"}});
    setFormatSettings(before);
}

TEST(Expression, CountsCharactersAndNotBytes) {
    Check({{"len(name)", "3"},
           {"left(name, 2) + '|' + right(name, 1)", "Zo|ë"},
           {"mid('äöü', 2)", "öü"},
           {"pos('äöü', 'ü')", "3"},
           {"upper('größe')", "GRÖßE"},
           {"upper('Iğdır') + lower('İZMİR')", "IĞDIRizmir"},
           {"upper('tiếng việt') + lower('ẾΣ')", "TIẾNG VIỆTếσ"},
           {"replace('aaa', 'a', 'bb')", "bbbbbb"}},
          3);
}

TEST(Expression, RoundsWhatTheUserSees) {
    Check({{"round(2.675, 2)", "2.68"},
           {"round(real('2.675'), 2)", "2.68"},
           {"round(-1250, -2)", "-1300"},
           {"truncate(-2.79, 1)", "-2.7"},
           {"int(-2.5)", "-3"},
           {"ceiling(2.1)", "3"},
           {"round(1e-20, 3)", "0"},
           {"mod(-7, 3)", "-1"}});
}

TEST(Expression, ComesOutAsByHand) {
    Check({{"mod(10.00, 0.10) = 0", "1"},
           {"mod(12345678901234567890, 10)", "0"},
           {"mod(real('10'), real('0.1'))", "0"},
           {"mod(-7.5, 2)", "-1.5"},
           {"mod(7, 0.00)", "null"},
           {"int(1.00 / 3 * 3)", "1"},
           {"int(1.00 / 3 + 1.00 / 3 + 1.00 / 3)", "1"},
           {"int(150.00 / 7000000 * 7000000)", "150"},
           {"int(1 / 49 * 49)", "1"},
           {"int(real('0.29') * 100)", "29"},
           {"string(10.00 / 51319 * 51319)", "10"},
           {"1.00 - 1.00 / 3 * 3 = 0", "1"},
           {"100.00 / 3 - 33 = 1.00 / 3", "1"},
           {"1 / (1.00 / 3 * 3 - 1)", "null"},
           {"0.01 / 700000000000 * 700000000000 = 0.01", "1"},
           {"real('0.1') + real('0.2') - real('0.3')", "0"},
           {"real('0.1') + real('0.2') = real('0.3')", "1"},
           {"real('100.1') - 100", "0.1"},
           {"string(real('1234567890123456'))", "1234567890123456"},
           {"string(real('0') * -1)", "0"},
           {"sum(real('0.1')) - real('0.5') = 0", "1"},
           {"string(id = 1, '\"yes\";;\"no\"')", "yes"},
           {"secondsAfter(2024-01-01 23:00:00, 2024-01-02 01:00:00)", "7200"},
           {"secondsAfter(23:00:00, 2024-01-02 01:00:00)", "-79200"},
           {"secondsAfter(10:00:00.8, time(11, 5, 9.5))", "3908.7"},
           {"mod(secondsAfter(00:00:00, now()), 1)", "0"}});
}

// As MariaDB has them in its columns of times. The parts add up to the whole, also below zero.
TEST(Expression, ReckonsWithLengthsOfTime) {
    Check({{"(hour(time('123:59:58')) * 60 + minute(time('123:59:58'))) * 60 + second(time('123:59:58'))",
            "446398"},
           {"hour(time('-02:30:00')) + minute(time('-02:30:00')) / 60", "-2.5"},
           {"time('123:59') > time('30:15:00') and time('-00:30:00') < time('00:10:00')", "1"},
           {"time('-02:30:00') < time('-02:15:00')", "1"},
           {"time('-838:59:59.5')", "-838:59:59.500000"},
           {"string(time('30:15:00')) + string(time('-02:30:00'), ' h:mm')", "30:15:00 -2:30"},
           {"string(time('30:15:00'), 'h:mm am/pm') + string(time('-00:30:00'), ' mm:ss')", "30:15 -30:00"},
           {"secondsAfter(time('30:00:00'), time('-01:00:00'))", "-111600"},
           {"relativeTime(time('-02:30:00'), 10800)", "00:30:00"},
           {"dateTime(2024-02-29, time('30:15:00'))", "2024-03-01 06:15:00"},
           {"dateTime(2024-03-01, time('-02:30:00'))", "2024-02-29 21:30:00"},
           {"isTime('25:00')", "0"},
           {"time('1234:00')", "null"},
           {"time('25:60')", "null"},
           {"time('25:30 pm')", "null"}});
}

TEST(Expression, OrdersTextsAsTheyAreSorted) {
    Check({{"'Ärzte' < 'C' and 'apple' < 'Banana' and 'Zoo' > 'öl'", "1"},
           {"'a' = 'A'", "0"},
           {"max(case(id when 1 then 'Zoo' else 'öl'))", "Zoo"}});
}

TEST(Expression, KeepsThirtyEightDigits) {
    Check(
        {{"12345678901234567890123456789.123456789 + 0.000000001", "12345678901234567890123456789.123456790"},
         {"9223372036854775807 + 1", "9223372036854775808"},
         {"-9223372036854775807 - 1", "-9223372036854775808"},
         {"12345678901234567890.5 * 98765432109876543.21", "1219326311370217952286846517166201798.5"},
         {"99999999999999999.99 * 2", "199999999999999999.98"},
         {"1234567890123456789012345678.90 / 1234567890", "1000000000100000000.01"},
         {"10.0 / 3", "3.33333333333333333"},
         {"10.0 / 3 * 1.23", "4.10000000000000000"},
         {"0.1 + 0.00000000000000000000000000000000000001 > 0.1", "1"},
         {"round(1234567890123456789012.345, 2)", "1234567890123456789012.35"}});
}

TEST(Expression, AggregatesOverItsRange) {
    Check({{"sum(salary for all)", "7000.70"},
           {"sum(salary)", "7000.70"},
           {"sum(salary for group 1)", "4000.40"},
           {"count(salary for page)", "1"},
           {"avg(id for crosstab)", "3"},
           {"median(id for group 1)", "4"},
           {"mode(dept for all)", "2"},
           {"min(name) + max(name)", "AnnZoë"},
           {"first(id for page) + last(id for page)", "9"},
           {"var(id)", "2.5"},
           {"varp(id)", "2"},
           {"sum(if(dept = 2, id, 0))", "12"},
           {"id / sum(id for all) * 100 > 33", "1"},
           {"sum(id / sum(id for group 1) for all)", "2"},
           {"sum(sum(id for group 1) for all)", "15"},
           {"sum(if(sum(id for group 1) > 5, 1, 0))", "3"},
           {"sum(sum(id for all) for group 1)", "45"}},
          5);
}

TEST(Expression, SaysWhatIsWrong) {
    Check({{"", "error: An expression is missing."},
           {"/* sum(id) */", "error: An expression is missing."},
           {"salry + 1", "error: 'salry' is no column, computed field or argument."},
           {"#8", "error: There is no column #8."},
           {"upper(id)", "error: The arguments do not fit upper(text)."},
           {"nothing(1)", "error: There is no function 'nothing'."},
           {"name * 2", "error: '*' cannot join a text and a number."},
           {"name > 5", "error: '>' cannot join a text and a number."},
           {"(1 + 2", "error: ')' is missing at the end."},
           {"1 2", "error: '2' is not expected here."},
           {"id > 1000,5", "error: In an expression decimals stand behind a point: 1000.5"},
           {"(id * 1,19)", "error: In an expression decimals stand behind a point: 1.19"},
           {"hired < 24.12.2026", "error: In an expression a date begins with its year: 2026-12-24"},
           {"hired < 24.12.49",
            "error: In an expression a date begins with its year: 1949-12-24 or 2049-12-24"},
           {"id, 5", "error: ',' is not expected here."},
           {"'open", "error: A text is not closed with its quotation mark."},
           {"1 /* open", "error: A comment is not closed with */."},
           {"sum(id for group 2)", "error: There is no group 2."},
           {"sum(name)", "error: sum() needs numbers, not a text."},
           {"if(id, 1, 2)", "error: A condition must stand first in if(), not a number."},
           {"if(id = 1, 1, 'a')", "error: The results of if() must be alike, not a number and a text."},
           {"wanted = 1", "error: 'wanted' holds several values and can only stand after 'in'."},
           {"1e999", "error: '1e999' is not a number."},
           {"id ; 1", "error: The character ';' has no meaning here."}});
}

TEST(Expression, KnowsItsTypeBeforeAnyRowExists) {
    const std::pair<const char*, Type> cases[] = {
        {"id * 2", Type::Long},     {"salary + id", Type::Decimal},
        {"'a' + id", Type::String}, {"today()", Type::Date},
        {"id > 1", Type::Boolean},  {"avg(id for all)", Type::Number},
        {"max(hired)", Type::Date}, {"if(id = 1, id, salary)", Type::Decimal},
        {"now()", Type::Time},      {"2024-01-01 10:00", Type::DateTime},
    };
    for (const auto& [text, type] : cases) {
        std::string error;
        const auto expression = Expression::compile(text, kRows, error);
        ASSERT_TRUE(expression) << text << error;
        EXPECT_EQ(expression->type(), type) << text;
    }
}

TEST(Expression, SurvivesHostileTexts) {
    const std::string deep(100'000, '(');
    EXPECT_EQ(Evaluated(deep), "error: The expression is nested too deeply.");
    EXPECT_EQ(Evaluated(std::string(100'000, '-') + "1"), "error: The expression is nested too deeply.");
    std::string sum = "1";
    for (int i = 1; i < 100'000; ++i) sum += "+1";
    EXPECT_EQ(Evaluated(sum), "100000");
    EXPECT_EQ(Evaluated(std::string(39, '9')), "1e+39");
    EXPECT_LT(Evaluated(std::string(1'000'000, 'x')).size(), 200U);
}

// Computed fields that use each other.
class Fields : public Scope, public RowSource {
  public:
    explicit Fields(const std::vector<std::string>& texts) {
        for (const auto& text : texts) {
            std::string error;
            const auto expression = Expression::compile(text, *this, error);
            EXPECT_TRUE(expression) << error;
            evaluators_.emplace_back(*expression, *this);
        }
    }
    std::optional<Reference> findName(std::string_view name) const override {
        return Reference{Reference::Kind::Computed, std::atoi(name.data() + 1), Type::Number};
    }
    std::optional<Reference> findColumn(int) const override { return std::nullopt; }
    long rowCount() const override { return 50; }
    Value value(const Reference& reference, long row) const override {
        return evaluators_[static_cast<std::size_t>(reference.index)].evaluate(row);
    }
    Value operator()(std::size_t field) const { return evaluators_[field].evaluate(1); }

  private:
    mutable std::vector<Evaluator> evaluators_;
};

TEST(Evaluator, AFieldThatUsesItselfIsNull) {
    const Fields fields({"f1 + 1", "sum(f0 for all)", "f1 + f0"});
    EXPECT_TRUE(isNull(fields(0)));
    EXPECT_TRUE(isNull(fields(2)));
}

TEST(Evaluator, AChainThatDoublesItsWorkStaysFast) {
    std::vector<std::string> texts = {"1"};
    for (int i = 0; i < 60; ++i) texts.push_back("f" + std::to_string(i) + " + f" + std::to_string(i));
    EXPECT_EQ(toDouble(Fields(texts)(60)), std::pow(2.0, 60));
}

TEST(Evaluator, LongChainsHaveTheirValue) {
    std::vector<std::string> texts = {"1"};
    const int length = 1500;
    for (int i = 0; i < length; ++i) texts.push_back("f" + std::to_string(i) + " + 1");
    EXPECT_EQ(toDouble(Fields(texts)(length)), length + 1);
}

TEST(Evaluator, SeesChangedRowsAfterRowsChanged) {
    struct Growing : Employees {
        long count = 1;
        long rowCount() const override { return count; }
    } rows;
    std::string error;
    Evaluator evaluator(*Expression::compile("sum(id)", rows, error), rows);
    EXPECT_EQ(plainText(evaluator.evaluate(1)), "1");
    rows.count = 3;
    evaluator.rowsChanged();
    EXPECT_EQ(plainText(evaluator.evaluate(1)), "6");
}

// The row is the same, its page isn't.
TEST(Evaluator, FollowsThePageThatIsBeingPlaced) {
    struct Placing : Employees {
        int page = 1;
        PagePosition pagePosition(long) const override { return {page, 2, 1, 1}; }
        RowRange pageRows(long) const override { return {1, 3 - page}; }
    } rows;
    std::string error;
    Evaluator evaluator(*Expression::compile("page() * 10 + count(id for page)", rows, error), rows);
    EXPECT_EQ(plainText(evaluator.evaluate(1)), "12");
    rows.page = 2;
    EXPECT_EQ(plainText(evaluator.evaluate(1)), "21");
}

TEST(Evaluator, TotalsThatGrowEqualTotalsMadeAnew) {
    struct Growing : Employees {
        long count = 0;
        long rowCount() const override { return count; }
    } rows;
    std::string error;
    for (const char* text : {"sum(salary)", "avg(salary for group 1)", "count(id)", "median(salary)",
                             "mode(dept)", "stdev(rate)", "first(name)", "last(name)", "max(hired)",
                             "sum(salary / sum(salary))", "sum(rowCount())"}) {
        const auto expression = *Expression::compile(text, rows, error);
        Evaluator growing(expression, rows);
        for (rows.count = 1; rows.count <= 5; ++rows.count) {
            growing.rowsAdded();
            for (const long row : {1L, rows.count})
                EXPECT_EQ(plainText(growing.evaluate(row)),
                          plainText(Evaluator(expression, rows).evaluate(row)))
                    << text << " of " << rows.count;
        }
    }
}
