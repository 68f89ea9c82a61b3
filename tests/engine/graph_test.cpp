/*
 * Checks the engine's graph functions from four sides: copying a graph, setting an axis range,
 * validating display expressions and naming the values. The first two tests work on a graph made
 * by zveGraphCreate, the third fills a ZVE_GRAPH by hand, and the last needs no graph, only
 * expressions compiled against the employee rows.
 */
#include "engine/graph/graph.h"
#include "engine/engine.h"

#include <gtest/gtest.h>

#include "tests/engine/expression_rows.h"

namespace {

TEST(Graph, ACopyHasTextsOfItsOwn) {
    auto graph = zveGraphCreate(11);
    std::string title = "Sales";
    zveGraphSetTitle(*graph, title);
    title = "changed";
    ZVE_DISPATTR legend = zveGraphGetDispAttr(*graph, kGraphLegend);
    legend.format = "0.0";
    zveGraphSetDispAttr(*graph, kGraphLegend, legend);
    zveGraphSetAxisLabel(*graph, kValuesAxis, "Amount");
    const auto copy = zveGraphCopy(*graph);
    zveGraphSetTitle(*graph, "other");
    // The original is freed before the copy is read, so a text that the copy merely shared would
    // no longer exist here.
    graph.reset();
    EXPECT_EQ(zveGraphGetType(*copy), 11);
    EXPECT_EQ(zveGraphGetTitle(*copy), "Sales");
    EXPECT_EQ(zveGraphGetDispAttr(*copy, kGraphLegend).format, "0.0");
    EXPECT_EQ(zveGraphGetAxisLabel(*copy, kValuesAxis), "Amount");
    EXPECT_EQ(zveGraphGetAxisLabel(*copy, kSeriesAxis), "");
}

TEST(Graph, AxisEndsAreReadInTheAxisType) {
    const auto graph = zveGraphCreate(13);
    const struct {
        int type;
        std::string minimum, maximum;
        bool isValid;
    } cases[] = {
        {2, "-1.5", "200", true},          {4, "2024-02-29", "2024-12-31", true},
        {5, "08:00:00", "17:30:00", true}, {4, "", "", true},
        {2, "many", "200", false},         {4, "2024-02-30", "2024-12-31", false},
    };
    for (const auto& [type, minimum, maximum, isValid] : cases) {
        SCOPED_TRACE(minimum);
        zveGraphSetCategoryDataType(*graph, type);
        // Read after the type is set, so that a change caused by the type is not blamed on the
        // range call. With "many" as minimum, the maximum "200" must be refused too, although it
        // is a number.
        const std::string before = zveGraphGetAxisMaxText(*graph, kCategoryAxis);
        EXPECT_EQ(zveGraphSetAxisRange(*graph, kCategoryAxis, minimum, maximum), isValid);
        EXPECT_EQ(zveGraphGetAxisMaxText(*graph, kCategoryAxis), isValid ? maximum : before);
        if (isValid) {
            EXPECT_EQ(zveGraphGetAxisMinText(*graph, kCategoryAxis), minimum);
        }
    }
}

TEST(Graph, DisplayExpressionsAreCheckedAgainstTheGraph) {
    ZVE_GRAPH graph;
    // The types decide the outcome: values * 2 passes while category * 2 fails, because only the
    // values axis is numeric here.
    graph.axes[kValuesAxis].dataType = 2;
    graph.axes[kCategoryAxis].dataType = 1;
    const auto context = zveGraphGetExprContext(graph);
    for (const std::string valid : {"", "category", "title + ': ' + string(values * 2)", "upper(Series)"})
        EXPECT_EQ(zveValidateExpression(*context, valid), "") << valid;
    for (const std::string invalid : {"category * 2", "salary", "#1", "title +"})
        EXPECT_NE(zveValidateExpression(*context, invalid), "") << invalid;
}

// An overlay counts only where it wraps the whole expression, in any letter case; within a sum or
// an if it stays part of the name. A trailing comment supplies the name, otherwise the text does,
// without its "for graph" clause.
TEST(Graph, ValuesAreNamedAndMayLieOverTheOthers) {
    const expression_test::Employees rows;
    const struct {
        std::string text, name;
        bool isOverlay;
    } cases[] = {
        {"sum(salary for graph)", "sum(salary)", false},
        {"overlay(avg(salary for graph))", "avg(salary)", true},
        {"Overlay( abs(salary) ) /* Average */", "Average", true},
        {"#1 /* Number */", "Number", false},
        {"overlay(id) + 1", "overlay(id) + 1", false},
        {"if(id > 1, 2, overlay(id))", "if(id > 1, 2, overlay(id))", false},
    };
    for (const auto& [text, name, isOverlay] : cases) {
        std::string error;
        const auto items = zve::Expression::compileList(text, rows, error);
        ASSERT_TRUE(items) << text << ": " << error;
        EXPECT_EQ(zveGraphValueOf(items->front()), (ZVE_GRAPHVALUE{name, isOverlay}));
    }
}

}  // namespace
