// Names, measures and expressions.
#include "engine/engine.h"
#include "engine/format/display_format.h"
#include "painter/object/expressions.h"
#include "painter/object/measures.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "tests/painter/opened_object.h"

namespace {

TEST(OpenFailure, TellsTheLineThatTheEngineRefuses) {
    ASSERT_FALSE(zveCompile("release 9;\nzevoform(units=0\n"));
    EXPECT_NE(pzvOpenFailure("orders.srz").find("\n\nLine 3: "), std::string::npos)
        << pzvOpenFailure("orders.srz");
}

TEST(Names, FollowTheRule) {
    const OpenedObject opened;
    const std::pair<std::string, bool> names[] = {
        {"", false},
        {"Data", false},
        {"COLUMN", false},
        {"_a", false},
        {"$a", false},
        {"1a", false},
        {"a b", false},
        {"a$_1", true},
        {"\xC3\xA4rger", true},
        {std::string(261, 'a'), true},
        {std::string(262, 'a'), false},
    };
    for (const auto& [name, valid] : names)
        EXPECT_EQ(pzvValidateName(*opened.painter, name, false), valid) << name;
}

TEST(Names, AreUniqueAndComeBackWhenFree) {
    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
    const auto make = [&](std::string_view model = {}) -> PZV_CONTROL& {
        PZV_CONTROL& control = pzvNewControl(painter, PZV_KIND::TEXT);
        pzvMakeUniqueName(painter, control, PZV_NAMEKIND::TEXT, model);
        return control;
    };
    PZV_CONTROL& first = make();
    EXPECT_EQ(first.name, "t_1");
    EXPECT_EQ(make().name, "t_2");
    EXPECT_EQ(make("emp_id").name, "emp_id_t");
    EXPECT_EQ(make("emp_id").name, "emp_id_t_1");
    EXPECT_EQ(make("no name").name, "t_3") << "a model that no name can begin with";

    EXPECT_FALSE(pzvSetControlName(painter, first, "T_2"));
    EXPECT_TRUE(pzvSetControlName(painter, first, "Other"));
    EXPECT_EQ(first.name, "other");
    EXPECT_EQ(make().name, "t_1");
}

TEST(Measures, AreShownAndRead) {
    const struct {
        int value, units;
        const char* text;
    } rows[] = {
        {1500, 2, "1.500"}, {-1500, 2, "-1.500"}, {-500, 3, "-0.500"}, {7, 3, "0.007"}, {1500, 1, "1500"}};
    for (const auto& row : rows) {
        EXPECT_EQ(pzvFormatThousandths(row.value, row.units), row.text);
        EXPECT_EQ(pzvReadThousandths(row.text, row.units), row.value);
    }
    const std::pair<const char*, int> typed[] = {{"2.5", 2500},    {" 1,250.5 ", 1250500}, {"0.0009", 0},
                                                 {"1.2999", 1299}, {"1.29996", 1300},      {"x", 0},
                                                 {"", 0},          {"1,5", 1500},          {"1,250", 1250000},
                                                 {"0,250", 250},   {"-0,125", -125}};
    for (const auto& [text, value] : typed) EXPECT_EQ(pzvReadThousandths(text, 2), value) << text;

    zve::FormatSettings swiss;
    swiss.thousandsSeparator = '\'';
    zve::setFormatSettings(swiss);
    for (const auto& [text, value] : {std::pair{"2,5", 2500}, {"2.5", 2500}, {"1'250.5", 1250500}})
        EXPECT_EQ(pzvReadThousandths(text, 2), value) << text;
    zve::setFormatSettings({});
}

TEST(Expressions, OfANamedListGiveTexts) {
    const OpenedObject opened;
    const std::pair<const char*, const char*> lists[] = {
        {"  ", ""},
        {"a = \"'x'\" | b='\"y\" + \"z\"'", ""},
        {"a=''|", ""},
        {"a='1", "Invalid expression for a"},
        {"a='(' ", "Invalid expression for a"},
        {"1a='2'", "Invalid expression for 1a"},
        {"n='1 + 1'", "Expression for n, when evaluated, will not result in a string value"},
    };
    for (std::string list; const auto& [written, reason] : lists)
        EXPECT_EQ(pzvReadNamedExpressionList(*opened.painter, list = written).value_or(""), reason)
            << written;

    std::string dated = R"(a='"x"' | b = 'if(today() > "12/31/2010", "y", "z")'|c='"12/31/2010"')";
    EXPECT_EQ(pzvReadNamedExpressionList(*opened.painter, dated), std::nullopt);
    EXPECT_EQ(dated, R"(a='"x"' | b = 'if(today() > 2010-12-31, "y", "z")'|c='"12/31/2010"')");
}

}  // namespace
