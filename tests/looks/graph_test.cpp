#include "looks/graph/graph.h"
#include "looks/graph/colors.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <set>

#include "looks/graph/scale.h"
#include "looks/graph/space.h"
#include "looks/graph/table.h"

using namespace looks;
using namespace looks::graph;

namespace {

constexpr int kColumn = 6, kStacked = 9, kLine = 11, kPie = 12, kScatter = 13, kPie3D = 14;
constexpr int kTypes = 17;

ZVE_GRAPH GraphOf(int type) {
    ZVE_GRAPH graph;
    graph.type = type;
    graph.title = "Sales";
    graph.axes[kCategoryAxis].label = "Region";
    graph.axes[kValuesAxis].label = "Amount";
    graph.axes[kValuesAxis].dataType = 2;
    return graph;
}

std::vector<DataPoint> Amounts(std::initializer_list<double> amounts) {
    std::vector<DataPoint> points;
    for (const double amount : amounts)
        points.push_back({{}, std::string(1, static_cast<char>('A' + points.size())), amount});
    return points;
}

RECT BoxOf(const Shape& shape) {
    const auto [left, right] = std::ranges::minmax(shape.points, {}, &POINTF::x);
    const auto [top, bottom] = std::ranges::minmax(shape.points, {}, &POINTF::y);
    return {static_cast<int>(std::lround(left.x)), static_cast<int>(std::lround(top.y)),
            static_cast<int>(std::lround(right.x)), static_cast<int>(std::lround(bottom.y))};
}

std::vector<RECT> AreasIn(const Drawing& drawing, COLORREF color) {
    std::vector<RECT> boxes;
    for (const Shape& shape : drawing.shapes)
        if (shape.width == 0 && shape.color == color) boxes.push_back(BoxOf(shape));
    return boxes;
}

std::vector<std::string> TextsOf(const Drawing& drawing, int part) {
    std::vector<std::string> texts;
    for (const Text& text : drawing.texts)
        if (text.part == part) texts.push_back(text.text);
    return texts;
}

// Around a text that stands level or upright.
RECT PlaceOf(const Text& text) {
    SIZE size = text.size;
    if (text.font.lfEscapement == 900) std::swap(size.cx, size.cy);
    const int left = static_cast<int>(std::lround(text.middle.x - size.cx / 2.0));
    const int top = static_cast<int>(std::lround(text.middle.y - size.cy / 2.0));
    return {left, top, left + size.cx, top + size.cy};
}

// Whatever there is to show: nothing leaves the graph, no number is impossible, no text lies on another.
void ExpectSound(const Drawing& drawing, SIZE size) {
    constexpr double kHair = 6;  // points and thick lines reach over the edge of the values
    for (const Shape& shape : drawing.shapes)
        for (const POINTF& point : shape.points) {
            ASSERT_TRUE(std::isfinite(point.x) && std::isfinite(point.y));
            ASSERT_TRUE(point.x >= -kHair && point.x <= size.cx + kHair) << point.x;
            ASSERT_TRUE(point.y >= -kHair && point.y <= size.cy + kHair) << point.y;
        }
    std::vector<const Text*> straight;
    for (const Text& text : drawing.texts)
        if (text.font.lfEscapement % 900 == 0) straight.push_back(&text);
    for (std::size_t i = 0; i < straight.size(); ++i) {
        const RECT own = PlaceOf(*straight[i]);
        EXPECT_TRUE(own.left >= -1 && own.top >= -1 && own.right <= size.cx + 1 && own.bottom <= size.cy + 1)
            << straight[i]->text;
        for (std::size_t j = 0; j < i; ++j) {
            RECT common;
            RECT other = PlaceOf(*straight[j]);
            InflateRect(&other, -1, -1);
            EXPECT_FALSE(IntersectRect(&common, own, other))
                << straight[i]->text << " on " << straight[j]->text;
        }
    }
}

TEST(Graph, IsSoundWhateverThereIsToShow) {
    const auto many = [](int categories, const std::function<double(int)>& value) {
        std::vector<DataPoint> points;
        for (int series = 0; series < 3; ++series)
            for (int i = 0; i < categories; ++i)
                points.push_back({std::string(1, static_cast<char>('x' + series)),
                                  "A rather long name for number " + std::to_string(i), value(i + series)});
        return points;
    };
    const struct {
        const char* name;
        std::vector<DataPoint> points;
        int scaleType = 0;
    } cases[] = {
        {"no rows", {}},
        {"one point", Amounts({5})},
        {"all equal", Amounts({5, 5, 5})},
        {"all zero", Amounts({0, 0})},
        {"nothing but null", {{{}, std::string("A"), {}}, {{}, {}, {}}}},
        {"huge and tiny", Amounts({1e299, -1e299, 1e-300, 1e308 * 10})},
        {"negative", many(8, [](int i) { return 30 - 10.0 * i; })},
        {"sixty", many(60, [](int i) { return std::sin(i) * 100; })},
        {"logarithm of zero", Amounts({0, -1, 10, 1000}), 1},
        {"logarithm of nothing else", Amounts({0, 0}), 2},
    };
    for (int type = 0; type < kTypes; ++type)
        for (const auto& [name, points, scaleType] : cases)
            for (const SIZE size : {SIZE{640, 400}, SIZE{240, 160}, SIZE{60, 40}, SIZE{1, 1}})
                for (const int rotation : {-20, 35}) {
                    SCOPED_TRACE(std::string(name) + " as type " + std::to_string(type) + ", " +
                                 std::to_string(size.cx) + " wide");
                    ZVE_GRAPH graph = GraphOf(type);
                    graph.axes[kValuesAxis].scaleType = scaleType;
                    graph.useSeries = points.size() > 10;
                    graph.legend = type % 5;
                    graph.rotation = rotation;
                    ExpectSound(LayOut(graph, points, size), size);
                }
}

TEST(Graph, ColumnsAreAsHighAsTheirValues) {
    const Drawing drawing = LayOut(GraphOf(kColumn), Amounts({10, 20, -10}), {400, 300});
    const std::vector<RECT> columns = AreasIn(drawing, SeriesColor(0));
    ASSERT_EQ(columns.size(), 3u);
    const auto height = [](const RECT& column) { return column.bottom - column.top; };
    EXPECT_NEAR(height(columns[1]), 2 * height(columns[0]), 2);
    EXPECT_NEAR(height(columns[2]), height(columns[0]), 2);
    EXPECT_EQ(columns[0].bottom, columns[1].bottom);
    EXPECT_EQ(columns[2].top, columns[0].bottom) << "below zero";
    EXPECT_EQ(TextsOf(drawing, kGraphAxisTexts + kCategoryAxis), (std::vector<std::string>{"A", "B", "C"}));
}

TEST(Graph, PointsAreSortedAddedUpAndScaled) {
    const std::vector<DataPoint> points{{std::string("s"), std::string("b"), 10.0},
                                        {std::string("s"), std::string("a"), 20.0},
                                        {std::string("t"), std::string("b"), 30.0},
                                        {std::string("s"), std::string("b"), 5.0}};
    using Row = Table::Row;
    const struct {
        int sort, scaleValue;
        bool isStacked;
        std::vector<Row> values;
    } cases[] = {
        {1, 0, false, {{20, 15}, {std::nullopt, 30}}},
        {0, 0, false, {{15, 20}, {30, std::nullopt}}},
        {2, 1, false, {{15, 35}, {30, 30}}},
        {1, 1, true, {{20, 35}, {std::nullopt, 30}}},
        {0, 2, false, {{15 * 100.0 / 35, 20 * 100.0 / 35}, {100, std::nullopt}}},
        {0, 2, true, {{15 * 100.0 / 45, 100}, {30 * 100.0 / 45, std::nullopt}}},
    };
    for (const auto& [sort, scaleValue, isStacked, values] : cases) {
        SCOPED_TRACE(std::to_string(sort) + ' ' + std::to_string(scaleValue));
        ZVE_GRAPH graph;
        graph.categorySort = sort;
        graph.axes[kValuesAxis].scaleValue = scaleValue;
        graph.type = isStacked ? kStacked : kColumn;
        EXPECT_EQ(TableOf(graph, points).values, values);
    }
}

TEST(Graph, StackedPercentagesEndAtAHundred) {
    ZVE_GRAPH graph = GraphOf(kStacked);
    graph.axes[kValuesAxis].scaleValue = kCumulativePercent;
    std::vector<DataPoint> points = Amounts({10, 20, 30});
    for (const DataPoint& point : Amounts({5, 5, 10}))
        points.push_back({std::string("t"), point.category, point.value});
    const Table table = TableOf(graph, points);
    EXPECT_NEAR(table.sums(0).above, 15 * 100.0 / 80, 1e-9);
    EXPECT_NEAR(table.sums(2).above, 100, 1e-9);
}

TEST(Graph, SharesThatAddUpToNothingHaveNoColumn) {
    ZVE_GRAPH graph = GraphOf(kColumn);
    graph.axes[kValuesAxis].scaleValue = kCumulativePercent;
    for (const auto& [scaleType, columns] : {std::pair(0, 4u), std::pair(1, 3u)}) {
        graph.axes[kValuesAxis].scaleType = scaleType;
        const Drawing drawing = LayOut(graph, Amounts({-15, 20, -5, 7, 48}), {400, 300});
        EXPECT_EQ(AreasIn(drawing, SeriesColor(0)).size(), columns) << scaleType;
    }
}

TEST(Graph, EqualSharesHaveAnAxisWithMarks) {
    constexpr int kLineInSpace = 16;
    ZVE_GRAPH graph = GraphOf(kLineInSpace);
    graph.useSeries = true;
    graph.axes[kValuesAxis].scaleValue = kCumulativePercent;
    const std::vector<DataPoint> points{{std::string("s"), std::string("a"), 0.72},
                                        {std::string("t"), std::string("b"), 5.44}};
    EXPECT_GE(TextsOf(LayOut(graph, points, {600, 400}), kGraphAxisTexts + kValuesAxis).size(), 2u);
}

// Somebody may take the number of the row for both.
TEST(Graph, TooManySeriesAreShownTogether) {
    constexpr int kMany = 5000;
    std::vector<DataPoint> points;
    for (int i = 0; i < kMany; ++i) points.push_back({std::int64_t{i}, std::int64_t{i}, 1.0});
    const Table table = TableOf(GraphOf(kStacked), points);
    EXPECT_LT(table.series.size() * table.categories.size(), 3'000'000u);
    EXPECT_EQ(table.sums(kMany - 1).above, 1);
}

// It is no part of a stack, and stands over all that is drawn with an area.
TEST(Graph, AnOverlayIsALineOverEverything) {
    for (int type = 0; type < kTypes; ++type) {
        const bool isPie = type == kPie || type == 14;
        if (isPie) continue;
        SCOPED_TRACE(type);
        ZVE_GRAPH graph = GraphOf(type);
        graph.values = {{"Amount"}, {"Average", true}};
        graph.legend = 2;
        std::vector<DataPoint> points = Amounts({10, 20, 30});
        for (const DataPoint& point : Amounts({35, 41, 15}))
            points.push_back({std::string("Average"), point.category, point.value, true});
        const Drawing drawing = LayOut(graph, points, {500, 300});
        EXPECT_EQ(TextsOf(drawing, kGraphLegend).back(), "Average");
        const auto isLine = [](const Shape& shape) {
            return shape.width > 0 && shape.color == SeriesColor(1);
        };
        const auto isBar = [](const Shape& shape) {
            return shape.width == 0 && shape.color == SeriesColor(0);
        };
        const auto line = std::ranges::find_if(drawing.shapes, isLine);
        ASSERT_NE(line, drawing.shapes.end());
        EXPECT_EQ(line->points.size(), 3u) << "within the scale";
        EXPECT_TRUE(std::none_of(line, drawing.shapes.end(), isBar));
    }
}

TEST(Graph, ASmallOneTellsItsCategories) {
    for (const SIZE size : {SIZE{180, 130}, SIZE{140, 100}, SIZE{100, 70}})
        EXPECT_FALSE(
            TextsOf(LayOut(GraphOf(kColumn), Amounts({3, 5, 4}), size), kGraphAxisTexts + kCategoryAxis)
                .empty())
            << size.cx;
}

TEST(Graph, AnExampleSuitsItsAxesAndCategoriesStandInTheAlphabet) {
    for (const int type : {1, 2, 3, 4, 5}) {
        ZVE_GRAPH graph = GraphOf(kLine);
        graph.axes[kValuesAxis].dataType = type;
        const zve::Value value = ExamplePoints(graph).front().value;
        EXPECT_EQ(std::holds_alternative<std::int64_t>(value), type < 3) << type;
    }
    std::vector<DataPoint> points = Amounts({1, 2, 3});
    points[0].category = std::string("Zürich");
    points[1].category = std::string("École");
    points[2].category = std::string("east");
    const Table table = TableOf(GraphOf(kColumn), points);
    EXPECT_EQ(zve::plainText(table.categories.back()), "Zürich");
}

template <class... Members>
ZVE_GRAPHAXIS AxisWith(Members... members) {
    ZVE_GRAPHAXIS axis;
    ((axis.*members.first = members.second), ...);
    return axis;
}

TEST(Graph, AxesHaveRoundMarks) {
    using Axis = ZVE_GRAPHAXIS;
    const auto marks = [](const ZVE_GRAPHAXIS& axis, std::vector<double> values, bool zero = true) {
        return Scale(axis, values, {.zero = zero, .marks = 5}).major();
    };
    using Marks = std::vector<double>;
    EXPECT_EQ(marks({}, {3, 97}), (Marks{0, 20, 40, 60, 80, 100}));
    EXPECT_EQ(marks({}, {1, 2}), (Marks{0, 1, 2})) << "things that are counted have no halves";
    EXPECT_EQ(marks(AxisWith(std::pair(&Axis::roundTo, 30)), {3, 97}), (Marks{0, 30, 60, 90, 120}));
    EXPECT_EQ(marks(AxisWith(std::pair(&Axis::majorDivisions, 2)), {3, 97}), (Marks{0, 50, 100}));
    EXPECT_EQ(marks(AxisWith(std::pair(&Axis::autoScale, 0), std::pair(&Axis::maximumValue, 50),
                             std::pair(&Axis::minimumValue, 10)),
                    {3, 97}),
              (Marks{10, 20, 30, 40, 50}));
    const auto between = [&](double minimum, double maximum, std::vector<double> values) {
        return marks(AxisWith(std::pair(&Axis::autoScale, 0), std::pair(&Axis::minimumValue, minimum),
                              std::pair(&Axis::maximumValue, maximum)),
                     std::move(values));
    };
    EXPECT_EQ(between(50, 0, {60, 97}), (Marks{50, 60, 70, 80, 90, 100})) << "the other end is automatic";
    EXPECT_EQ(between(-50, 0, {60, 97}), (Marks{-50, 0, 50, 100}));
    EXPECT_EQ(between(0, 150, {60, 97}), (Marks{0, 50, 100, 150}));
    EXPECT_EQ(between(200, 0, {60, 97}).front(), 200);
    const ZVE_GRAPHAXIS logarithm = AxisWith(std::pair(&Axis::scaleType, 1));
    const Marks powers = marks(logarithm, {0, 5, 2000});
    ASSERT_EQ(powers.size(), 5u);
    EXPECT_NEAR(powers.back(), 10000, 1e-6);
    EXPECT_EQ(Scale(logarithm, Marks{1, 100}, {}).at(0), std::nullopt);

    const Marks days{*Measured(zve::Date{2024, 1, 20}), *Measured(zve::Date{2024, 5, 3})};
    std::string months;
    for (const double mark : marks(AxisWith(std::pair(&Axis::dataType, kDate)), days, false))
        months += zve::plainText(ValueOf(mark, kDate)) + ' ';
    ZVE_GRAPHAXIS hours = AxisWith(std::pair(&Axis::dataType, kTime), std::pair(&Axis::autoScale, 0));
    hours.minValDateTime = zve::DateTime{{2024, 5, 3}, {6}};
    hours.maxValDateTime = zve::DateTime{{2024, 5, 3}, {18}};
    EXPECT_EQ(*Scale(hours, Marks{9 * 3600.0}, {}).at(12 * 3600.0), 0.5) << "a time has no day";
    EXPECT_EQ(months, "2024-01-01 2024-02-01 2024-03-01 2024-04-01 2024-05-01 2024-06-01 ");
}

TEST(Graph, AxesShowAllThatIsDrawn) {
    const Scale one(AxisWith(std::pair(&ZVE_GRAPHAXIS::majorDivisions, 1)), std::vector<double>{-10, 40},
                    {.zero = true});
    EXPECT_EQ(one.major(), (std::vector<double>{-10, 40}));
    const Scale narrow(
        AxisWith(std::pair(&ZVE_GRAPHAXIS::scaleType, 1), std::pair(&ZVE_GRAPHAXIS::autoScale, 0),
                 std::pair(&ZVE_GRAPHAXIS::minimumValue, 5), std::pair(&ZVE_GRAPHAXIS::maximumValue, 60)),
        std::vector<double>{7}, {});
    EXPECT_EQ(narrow.major(), (std::vector<double>{5, 10, 20, 50})) << "one power alone";

    ZVE_GRAPH graph = GraphOf(kStacked);
    graph.useSeries = true;
    graph.axes[kValuesAxis].scaleType = 1;
    const std::vector<DataPoint> points{{std::string("x"), std::string("A"), 2.0},
                                        {std::string("y"), std::string("A"), 900.0}};
    const std::vector<RECT> lowest = AreasIn(LayOut(graph, points, {400, 300}), SeriesColor(0));
    ASSERT_EQ(lowest.size(), 1u);
    EXPECT_GT(lowest[0].bottom - lowest[0].top, 10);
}

TEST(Graph, MarksTellWhatTheyMean) {
    const auto marks = [](int type, int axis, std::vector<DataPoint> points, int scaleType) {
        ZVE_GRAPH graph = GraphOf(type);
        graph.axes[kCategoryAxis].dataType = 2;
        graph.axes[kValuesAxis].scaleType = scaleType;
        return TextsOf(LayOut(graph, points, {500, 300}), kGraphAxisTexts + axis);
    };
    EXPECT_EQ(marks(kColumn, kValuesAxis, Amounts({0.2, 6}), 2),
              (std::vector<std::string>{"0.135", "0.368", "1", "2.72", "7.39"}));
    EXPECT_EQ(marks(kScatter, kCategoryAxis, {{{}, 2018.0, 1.0}, {{}, 2021.0, 2000.0}}, 0),
              (std::vector<std::string>{"2018", "2019", "2020", "2021"}));
}

TEST(Graph, AnExampleStandsWithinTheEndsOfItsAxis) {
    for (const int type : {kColumn, kStacked, kLine})
        for (const auto& [low, high] :
             {std::pair(1000.0, 0.0), {0.0, 5.0}, {-2000.0, -1000.0}, {-50.0, 0.0}}) {
            ZVE_GRAPH graph = GraphOf(type);
            graph.useSeries = true;
            graph.axes[kValuesAxis].autoScale = 0;
            graph.axes[kValuesAxis].minimumValue = low;
            graph.axes[kValuesAxis].maximumValue = high;
            for (const DataPoint& point : ExamplePoints(graph)) {
                const double value = *Measured(point.value) * (type == kStacked ? 3 : 1);
                EXPECT_GE(value, low);
                EXPECT_LE(value, high != 0 ? high : low + std::max(std::abs(low), 100.0));
            }
        }
}

TEST(Graph, NamesKeepTheirColorsFromOneGraphToTheNext) {
    const std::vector<zve::Value> all{std::string("C"), std::string("A"), std::string("B")};
    for (const int type : {kColumn, kLine, kPie}) {
        ZVE_GRAPH graph = GraphOf(type);
        graph.seriesSort = graph.categorySort = 1;
        const std::vector<DataPoint> points{{std::string("B"), std::string("B"), 5.0}};
        EXPECT_EQ(TableOf(graph, points, all).colors, std::vector<std::size_t>{1}) << type;
        EXPECT_EQ(TableOf(graph, points).colors, std::vector<std::size_t>{0}) << type;
    }
}

TEST(Graph, NoTwoMarksSayTheSame) {
    const struct {
        const char* format;
        std::vector<double> amounts;
        int divisions;
        std::vector<std::string> marks;
        int scaleType = 0;
    } cases[] = {
        {"0%", {0.004, 0.021}, 0, {"0%", "1%", "2%", "3%"}},
        {"0%", {0.004, 0.021}, 6, {"0%", "1%", "2%", "3%", "4%", "5%", "6%"}},
        {"0", {0.2, 0.3}, 0, {"0", "1"}},
        {"0.0", {0.2, 0.3}, 0, {"0.0", "0.1", "0.2", "0.3"}},
        {"0", {1, -24}, 0, {"1", "10"}, 1},
    };
    for (const auto& [format, amounts, divisions, marks, scaleType] : cases) {
        ZVE_GRAPH graph = GraphOf(kColumn);
        graph.texts[kGraphAxisTexts + kValuesAxis].format = format;
        graph.axes[kValuesAxis].majorDivisions = divisions;
        graph.axes[kValuesAxis].scaleType = scaleType;
        EXPECT_EQ(TextsOf(LayOut(graph, Amounts({amounts[0], amounts[1]}), {600, 500}),
                          kGraphAxisTexts + kValuesAxis),
                  marks)
            << format;
    }
}

TEST(Graph, AnAxisWithWideNumbersTellsTwoAtLeast) {
    constexpr int kBar3D = 2;
    ZVE_GRAPH graph = GraphOf(kBar3D);
    graph.useSeries = true;
    graph.legend = 2;
    graph.rotation = -60;
    graph.texts[kGraphAxisTexts + kValuesAxis].format = "0.00######";
    graph.axes[kValuesAxis].roundTo = 25;
    std::vector<DataPoint> points;
    for (const char* series : {"x", "yard", "z"})
        for (const char* category :
             {"dog", "cow and calf", "fox", "gnu", "eel of the southern sea", "hen", "ant"})
            points.push_back({std::string(series), std::string(category), 967831.0});
    EXPECT_GE(TextsOf(LayOut(graph, points, {320, 400}), kGraphAxisTexts + kValuesAxis).size(), 2u);
}

TEST(Graph, AnAxisWithAnEmptyDayTellsTheOthers) {
    ZVE_GRAPH graph = GraphOf(kColumn);
    graph.texts[kGraphAxisTexts + kCategoryAxis].format = "d mmmm yyyy";
    const zve::Date first{1999, 12, 31}, second{2024, 12, 24};
    const std::vector<DataPoint> points{{{}, {}, 1.0}, {{}, first, 2.0}, {{}, second, 3.0}};
    EXPECT_EQ(TextsOf(LayOut(graph, points, {280, 400}), kGraphAxisTexts + kCategoryAxis),
              (std::vector<std::string>{"31 December 1999", "24 December 2024"}));
}

TEST(Graph, ATinyGainStandsAboveZero) {
    for (const int type : {1, kColumn}) {
        const Drawing drawing = LayOut(GraphOf(type), Amounts({0.01, -0.01, 1e6, -1e6}), {400, 300});
        std::vector<RECT> bars = AreasIn(drawing, SeriesColor(0));
        ASSERT_EQ(bars.size(), 4u);
        if (type == kColumn)
            EXPECT_TRUE(bars[0].bottom == bars[2].bottom && bars[1].top == bars[3].top);
        else
            EXPECT_TRUE(bars[0].left == bars[2].left && bars[1].right == bars[3].right);
    }
}

TEST(Graph, LargeLettersBecomeSmallerBeforeTheyVanish) {
    ZVE_GRAPH graph = GraphOf(kColumn);
    graph.useSeries = true;
    graph.legend = 4;
    for (const int part : {kGraphTitle, kGraphLegend}) {
        graph.texts[part].autosize = 0;
        graph.texts[part].font.height = -60;
    }
    const Drawing drawing =
        LayOut(graph, std::vector<DataPoint>{{std::string("x"), std::string("A"), 5.0}}, {500, 300});
    EXPECT_EQ(TextsOf(drawing, kGraphTitle), std::vector<std::string>{"Sales"});
    EXPECT_EQ(TextsOf(drawing, kGraphLegend), std::vector<std::string>{"x"});
}

TEST(Graph, LongNamesBesideSlicesGoOnInFurtherLines) {
    ZVE_GRAPH graph = GraphOf(kPie);
    graph.legend = 0;
    const std::vector<DataPoint> points{
        {{}, std::string("Labour and Social Union"), 29.0},
        {{}, std::string("Conservative People's List"), 27.0},
        {{}, std::string("Liberal Democrats"), 11.0},
        {{}, std::string("Green & Independent"), 14.0},
        {{}, std::string("Regional Alliance of the Northern Marches and Islands"), 19.0}};
    for (const SIZE size : {SIZE{698, 1000}, SIZE{960, 640}, SIZE{500, 350}}) {
        const Drawing drawing = LayOut(graph, points, size);
        std::string all;
        for (const std::string& text : TextsOf(drawing, kGraphPieLabels)) all += text + ' ';
        for (const DataPoint& point : points)
            EXPECT_NE(all.find(std::get<std::string>(point.category)), all.npos) << all;
        EXPECT_EQ(std::ranges::count(all, '%'), 5) << all;
        ExpectSound(drawing, size);
    }
}

TEST(Graph, NoNameBesideASliceLosesItsBeginning) {
    const std::array names{"Labour and Social Union",  "Conservative People's List", "Liberal Democrats",
                           "Green & Independent",      "Pensioners' Own Party",      "Alliance of the North",
                           "Farmers with their Wives", "Friends of All Animals",     "Young Voters Ahead"};
    for (const int type : {kPie, kPie3D})
        for (SIZE size{160, 0}; size.cx <= 480; size.cx += 20)
            for (size.cy = 200; size.cy <= 800; size.cy += 50) {
                ZVE_GRAPH graph = GraphOf(type);
                graph.legend = 0;
                std::vector<DataPoint> points;
                for (const std::string name : names)
                    points.push_back({{}, name, 5.0 + static_cast<double>(points.size())});
                std::string all;
                for (const std::string& text : TextsOf(LayOut(graph, points, size), kGraphPieLabels))
                    all += text + ' ';
                for (const std::string name : names) {
                    const std::string end = name.substr(name.rfind(' '));
                    const bool isWhole = all.find(name) != all.npos;
                    EXPECT_TRUE(isWhole || all.find(end) == all.npos)
                        << name << " on " << size.cx << 'x' << size.cy << ": " << all;
                }
            }
}

TEST(Graph, ALongNameBesideASliceGivesWayToTheShare) {
    ZVE_GRAPH graph = GraphOf(kPie);
    graph.legend = 0;
    std::vector<DataPoint> points;
    for (const char* name : {"Northernmost-territories", "Southernmost-territories"})
        points.push_back({{}, std::string(name), 5.0});
    const std::vector<std::string> texts = TextsOf(LayOut(graph, points, {400, 400}), kGraphPieLabels);
    ASSERT_EQ(texts.size(), 2u);
    for (const std::string& text : texts) EXPECT_TRUE(text.ends_with("...  50%")) << text;
}

TEST(Graph, APieTellsWhatItCannotShow) {
    const auto notes = [](std::initializer_list<double> amounts) {
        std::vector<std::string> texts =
            TextsOf(LayOut(GraphOf(kPie), Amounts(amounts), {400, 300}), kGraphPieLabels);
        std::erase_if(texts, [](const std::string& text) { return !text.starts_with("Left out"); });
        return texts;
    };
    EXPECT_EQ(notes({5, 3}), std::vector<std::string>());
    EXPECT_EQ(notes({5, -3, 2, -1}), std::vector<std::string>{"Left out, as negative: B, D"});
}

TEST(Graph, ASliceIsNamedByItsTextOrTheLegend) {
    ZVE_GRAPH graph = GraphOf(kPie);
    graph.legend = 2;
    graph.axes[kValuesAxis].scaleValue = kCumulative;  // of another type that it had
    const auto texts = [&](SIZE size) {
        return TextsOf(LayOut(graph, Amounts({10, 30}), size), kGraphPieLabels);
    };
    EXPECT_EQ(texts({400, 300}), (std::vector<std::string>{"75%", "25%"}));
    EXPECT_EQ(texts({260, 125}), (std::vector<std::string>{"B  75%", "A  25%"})) << "no room for the legend";
}

TEST(Graph, ATallPieHasLongNamesBelowWhereAllHaveRoom) {
    constexpr SIZE kSize{200, 400};
    ZVE_GRAPH graph = GraphOf(kPie);
    graph.legend = kLegendRight;
    for (const int count : {2, 20}) {
        std::vector<DataPoint> points;
        std::vector<std::string> names;
        for (int i = 0; i < count; ++i) {
            names.push_back("Territory " + std::to_string(i + 10) + " of the north");
            points.push_back({{}, names.back(), 5.0});
        }
        const Drawing drawing = LayOut(graph, points, kSize);
        const std::vector<std::string> shown = TextsOf(drawing, kGraphLegend);
        EXPECT_EQ(shown.size(), names.size());
        EXPECT_EQ(shown == names, count == 2);
        ExpectSound(drawing, kSize);
    }
}

TEST(Graph, TextsAreAsWideOnPaperAsTheirPlace) {
    constexpr int kFiner = 10, kWidth = 300, kHeight = 40;
    ZVE_GRAPH graph = GraphOf(kPie);
    graph.title = "Mississippi, Illinois";
    Drawing drawing = LayOut(graph, {}, {kWidth, 200});
    drawing.shapes.clear();
    ASSERT_EQ(drawing.texts.size(), 1u);
    const HDC dc = CreateCompatibleDC(nullptr);
    const HBITMAP paper = CreateCompatibleBitmap(dc, kFiner * kWidth, kFiner * kHeight);
    SelectObject(dc, paper);
    {
        Canvas canvas({}, dc, Canvas::Device::Printer, {kFiner}, {kFiner},
                      {0, 0, kFiner * kWidth, kFiner * kHeight});
        canvas.fill(canvas.area(), RGB(255, 255, 255));
        Draw(canvas, drawing, {0, 0});
    }
    int first = kFiner * kWidth, last = 0;
    for (int x = 0; x < kFiner * kWidth; ++x)
        for (int y = 0; y < kFiner * kHeight; ++y)
            if (GetPixel(dc, x, y) != RGB(255, 255, 255)) first = std::min(first, x), last = x;
    EXPECT_NEAR(last - first, kFiner * drawing.texts[0].size.cx, 2 * kFiner);
    DeleteDC(dc);
    DeleteObject(paper);
}

TEST(Graph, EachTextMayBeTurned) {
    constexpr int kBar = 1, kColumn3D = 7;
    for (const int type : {kColumn, kBar, kColumn3D, kPie})
        for (const int angle : {300, 1800, 2700, -450}) {
            ZVE_GRAPH graph = GraphOf(type);
            graph.useSeries = true;
            graph.legend = 2;
            std::vector<DataPoint> points = Amounts({10, 20, 30});
            for (DataPoint& point : points) point.series = std::string("s");
            const auto partsAt = [&](int escapement) {
                std::set<int> parts;
                for (const Text& text : LayOut(graph, points, {640, 480}).texts)
                    if (text.font.lfEscapement == escapement) parts.insert(text.part);
                return parts;
            };
            std::set<int> all = partsAt(0);
            if (type != kPie) all.insert(kGraphAxisLabels + (type == kBar ? kCategoryAxis : kValuesAxis));
            for (ZVE_DISPATTR& text : graph.texts) text.font.escapement = angle;
            EXPECT_EQ(partsAt((angle + 3600) % 3600), all) << type << ' ' << angle;
        }
}

TEST(Graph, WhatStandsInFrontIsDrawnLast) {
    constexpr int kColumn3D = 7;
    ZVE_GRAPH graph = GraphOf(kColumn3D);
    graph.useSeries = true;
    const std::vector<DataPoint> points{{std::string("1"), std::string("A"), 5.0},
                                        {std::string("2"), std::string("A"), 9.0}};
    const Drawing drawing = LayOut(graph, points, {500, 300});
    const auto lastOf = [&](std::size_t series) {
        const auto found =
            std::find_if(drawing.shapes.rbegin(), drawing.shapes.rend(),
                         [&](const Shape& shape) { return shape.color == SeriesColor(series); });
        return drawing.shapes.rend() - found;
    };
    EXPECT_GT(lastOf(0), lastOf(1));
    EXPECT_GT(lastOf(1), 0);
}

TEST(Graph, ALineHasAGapWhereAValueIsMissing) {
    std::vector<DataPoint> points = Amounts({1, 2, 3, 4, 5});
    points[2].value = {};
    const Drawing drawing = LayOut(GraphOf(kLine), points, {400, 300});
    const auto lines = std::ranges::count_if(
        drawing.shapes, [](const Shape& shape) { return shape.width > 0 && shape.color == SeriesColor(0); });
    EXPECT_EQ(lines, 2);
}

// Two series whose categories differ are two lines all the same.
TEST(Graph, ALineGoesOnWhereOnlyOthersHavePoints) {
    ZVE_GRAPH graph = GraphOf(kLine);
    graph.useSeries = true;
    std::vector<DataPoint> points = Amounts({1, 2, 3, 4, 5, 6});
    for (std::size_t i = 0; i < points.size(); ++i) points[i].series = std::string(i % 2 ? "odd" : "even");
    const Drawing drawing = LayOut(graph, points, {400, 300});
    for (const std::size_t series : {0u, 1u})
        EXPECT_EQ(std::ranges::count_if(drawing.shapes,
                                        [&](const Shape& shape) {
                                            return shape.width > 0 && shape.color == SeriesColor(series);
                                        }),
                  1);
}

TEST(Graph, TextsSayWhatTheirExpressionsMake) {
    ZVE_GRAPH graph = GraphOf(kColumn);
    graph.axes[kCategoryAxis].dataType = 1;
    graph.texts[kGraphTitle].displayExpression = "upper(title) + '!'";
    graph.texts[kGraphAxisLabels + kValuesAxis].displayExpression = "title + ' in kg'";
    graph.texts[kGraphAxisLabels + kCategoryAxis].format = "@@@-@@@";
    graph.texts[kGraphAxisTexts + kCategoryAxis].displayExpression = "'Region ' + category";
    graph.texts[kGraphAxisTexts + kValuesAxis].format = "0.0";
    const Drawing drawing = LayOut(graph, Amounts({2, 4}), {400, 300});
    EXPECT_EQ(TextsOf(drawing, kGraphTitle), std::vector<std::string>{"SALES!"});
    EXPECT_EQ(TextsOf(drawing, kGraphAxisLabels + kValuesAxis), std::vector<std::string>{"Sales in kg"});
    EXPECT_EQ(TextsOf(drawing, kGraphAxisLabels + kCategoryAxis), std::vector<std::string>{"Reg-ion"});
    EXPECT_EQ(TextsOf(drawing, kGraphAxisTexts + kCategoryAxis),
              (std::vector<std::string>{"Region A", "Region B"}));
    EXPECT_EQ(TextsOf(drawing, kGraphAxisTexts + kValuesAxis).front(), "0.0");
    graph.texts[kGraphAxisTexts + kValuesAxis].format = "0;[RED]-0";
    for (const Text& text : LayOut(graph, Amounts({2, -4}), {400, 300}).texts)
        if (text.part == kGraphAxisTexts + kValuesAxis) {
            EXPECT_EQ(text.color == RGB(255, 0, 0), text.text.starts_with('-')) << text.text;
        }
    graph.texts[kGraphAxisTexts + kValuesAxis].format = "";
    const Text& title = drawing.texts.front();
    EXPECT_EQ(PartAt(drawing, title.middle), kGraphTitle);
    EXPECT_EQ(PartAt(drawing, {200, 150}), 0);

    graph.title = "Sales\r\nby region";
    graph.axes[kValuesAxis].scaleValue = 2;
    graph.texts[kGraphAxisTexts + kValuesAxis].format = "0%";
    const Drawing percent = LayOut(graph, Amounts({1, 3}), {400, 300});
    EXPECT_EQ(TextsOf(percent, kGraphTitle), (std::vector<std::string>{"SALES", "BY REGION!"}));
    EXPECT_EQ(TextsOf(percent, kGraphAxisTexts + kValuesAxis).back(), "80%");
    graph.axes[kValuesAxis].scaleValue = 0;
    graph.texts[kGraphAxisTexts + kValuesAxis].format = "";
    graph.texts[kGraphAxisTexts + kValuesAxis].displayExpression = "string(values) + ' kg'";
    EXPECT_EQ(TextsOf(LayOut(graph, Amounts({2, 4}), {400, 300}), kGraphAxisTexts + kValuesAxis).front(),
              "0 kg");
    graph.texts[kGraphAxisTexts + kValuesAxis].format = "0.00";
    EXPECT_EQ(TextsOf(LayOut(graph, Amounts({2, 4}), {400, 300}), kGraphAxisTexts + kValuesAxis).front(),
              "0 kg")
        << "a format for numbers";

    graph.type = kPie;
    graph.legend = 2;
    const Drawing pie = LayOut(graph, Amounts({1, 3}), {400, 300});
    EXPECT_EQ(TextsOf(pie, kGraphPieLabels), (std::vector<std::string>{"75%", "25%"}));
    EXPECT_EQ(TextsOf(pie, kGraphLegend), (std::vector<std::string>{"A", "B"}));
}

}  // namespace
