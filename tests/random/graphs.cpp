// Draws graphs of all types; heights, angles and texts are those reckoned from the rows.
#include <chrono>
#include <cmath>
#include <functional>
#include <map>
#include <numbers>
#include <optional>

#include "control/report.h"
#include "looks/graph/colors.h"
#include "looks/graph/space.h"
#include "round.h"
#include "win32/testing.h"

using looks::graph::Drawing;
using looks::graph::SeriesColor;
using looks::graph::Shape;
using looks::graph::Text;

// As the property view calls them. Lying ones are called bars, those whose series stand behind each other end
// with 3D.
const vector<string> kTypes = {"Area",
                               "Bar",
                               "Bar3D",
                               "Bar3DObj",
                               "BarStacked",
                               "BarStacked3DObj",
                               "Col",
                               "Col3D",
                               "Col3DObj",
                               "ColStacked",
                               "ColStacked3DObj",
                               "Line",
                               "Pie",
                               "Scatter",
                               "Area3D",
                               "Line3D",
                               "Pie3D"};
enum Part {
    kTitle = 1,
    kCategoryName = 3,
    kValuesName,
    kCategoryText = 6,
    kValuesText,
    kLegendText,
    kPieText
};

const vector<string> kWords = {"ant", "bee", "cow and calf", "dog", "eel of the southern sea",
                               "fox", "gnu", "hen"};
const vector<string> kYears = {"1998", "2003", "2004", "2009", "2019", "2023"};
const vector<string> kDays = {"2023-12-31", "2024-01-30", "2024-02-29", "2024-05-01", "2024-12-24"};
const std::map<string, const vector<string>*> kCategories = {
    {"char(40)", &kWords}, {"number", &kYears}, {"date", &kDays}};
const vector<string> kNames = {"x", "yard", "z"};
const vector<string> kAngles = {"0", "300", "450", "900", "1800", "2700", "3300", "-450"};

struct Setting {
    string name;
    vector<string> values;
};
const vector<Setting> kSettings = {
    {"legend", {"1", "2", "3", "4"}},
    {"title", {"Sales", "What was sold in all of the shops of the northern countries and at sea"}},
    {"values.scaletype", {"2", "3"}},
    {"values.scalevalue", {"2", "3", "4"}},
    {"values.majordivisions", {"1", "2", "3", "7"}},
    {"values.roundto", {"3", "25"}},
    {"values.dispattr.format", {"0.00######", "#,##0.0#######", "0", "0%"}},
    {"title.dispattr.font.height", {"-14", "-30"}},
    {"legend.dispattr.font.height", {"-14", "-30"}},
    {"values.dispattr.displayexpression", {"string(values) + ' kg'"}},
    {"category.dispattr.displayexpression", {"'No ' + string(category)"}},
    {"category.sort", {"0", "2"}},
    {"series.sort", {"0", "2"}},
    {"category.displayeverynlabels", {"2", "3"}},
    {"values.label", {"Amount"}},
    {"category.label", {"Kind"}},
    {"values.labeldispattr.displayexpression", {"'All ' + title"}},
    {"title.dispattr.font.escapement", kAngles},
    {"legend.dispattr.font.escapement", kAngles},
    {"pie.dispattr.font.escapement", kAngles},
    {"values.dispattr.font.escapement", kAngles},
    {"category.dispattr.font.escapement", kAngles},
    {"series.dispattr.font.escapement", kAngles},
    {"values.labeldispattr.font.escapement", kAngles},
    {"category.labeldispattr.font.escapement", kAngles},
    {"rotation", {"-60", "0", "30", "75"}},
    {"elevation", {"1", "45", "90"}},
    {"depth", {"0", "30"}},
    {"perspective", {"1", "100"}},
    {"spacing", {"1", "300"}},
    {"overlappercent", {"50", "100"}},
    {"width", {"320", "900"}},
    {"height", {"240", "600"}},
};

constexpr double kLowest = 5, kHighest = 60;

struct Row {
    string category, series;
    std::optional<double> value;
};
using Amounts = vector<std::optional<double>>;  // by category

size_t placeIn(const vector<string>& names, const string& name) {
    return size_t(std::find(names.begin(), names.end(), name) - names.begin());
}

struct Graph {
    string type = "Col";
    string category = "char(40)";  // the type of its column
    vector<Row> rows;
    std::map<string, string> settings = {{"width", "600"}, {"height", "400"}};

    string at(const string& name, const string& otherwise = "0") const {
        const auto found = settings.find(name);
        return found == settings.end() ? otherwise : found->second;
    }
    bool is(const string& part) const { return type.find(part) != string::npos; }
    bool isPie() const { return is("Pie"); }
    bool isLying() const { return is("Bar"); }
    bool isDeep() const { return type.ends_with("3D") && !isPie(); }
    bool hasBars() const { return is("Bar") || is("Col"); }
    // Its categories stand where they are, not side by side.
    bool isMeasured() const { return type == "Scatter" && category != "char(40)"; }
    bool isLogarithmic() const { return at("values.scaletype", "1") != "1"; }
    // Where the axis of the values begins and ends, if the person says so.
    bool hasEnds() const { return at("values.autoscale", "1") == "0"; }
    double shown(double value) const { return hasEnds() ? std::clamp(value, kLowest, kHighest) : value; }
    int scaleValue() const {
        return type == "Scatter" || isPie() ? 1 : std::stoi(at("values.scalevalue", "1"));
    }
    size_t number() const { return placeIn(kTypes, type) + 1; }

    string source() const {
        string data, set;
        for (const Row& row : rows) {
            char value[40] = "null";
            if (row.value) std::snprintf(value, sizeof value, "%.15g", *row.value);
            const string mark = category == "number" ? "" : "\"";
            data += mark + row.category + mark + ",\"" + row.series + "\"," + value + ',';
        }
        for (const auto& [name, value] : settings) set += ' ' + name + "=\"" + value + '"';
        return "release 9;zevoform(units=1)header(height=0)summary(height=" + at("height") +
               ")footer(height=0)detail(height=0)table(column=(type=" + category +
               " name=item)column=(type=char(9) name=kind)column=(type=number name=amount))data(" + data +
               ")graph(band=summary name=g x=\"0\" y=\"0\" backcolor=\"16777215\" "
               "pie.dispattr.textcolor=\"0\" "
               "values=\"amount\" category=\"item\" graphtype=\"" +
               std::to_string(number()) + '"' + set + ')';
    }
};

// In the order in which they are shown.
vector<string> namesIn(const Graph& graph, string Row::*member, const string& sort) {
    vector<string> names;
    for (const Row& row : graph.rows)
        if (placeIn(names, row.*member) == names.size()) names.push_back(row.*member);
    if (sort != "0") std::sort(names.begin(), names.end());
    if (sort == "2") std::reverse(names.begin(), names.end());
    return names;
}

// What is left of 0.1 + 0.2 - 0.3 is nothing.
double sumOf(const std::optional<double>& sum, double value) {
    const double all = sum.value_or(0) + value;
    return std::abs(all) < 1e-9 ? 0 : all;
}

// What the axis shows of each series.
vector<Amounts> amountsOf(const Graph& graph, const vector<string>& series,
                          const vector<string>& categories) {
    vector<Amounts> all(series.size(), Amounts(categories.size()));
    for (const Row& row : graph.rows)
        if (row.value) {
            auto& sum =
                all[series.size() == 1 ? 0 : placeIn(series, row.series)][placeIn(categories, row.category)];
            sum = sumOf(sum, *row.value);
        }
    const int shown = graph.scaleValue();
    const bool isCumulative = shown == 2 || shown == 4, isPercent = shown >= 3,
               isStacked = graph.is("Stacked");
    const auto wholeOf = [&](const std::function<bool(size_t, size_t)>& belongs) {
        double whole = 0;
        for (size_t s = 0; s < series.size(); ++s)
            for (size_t c = 0; c < categories.size(); ++c)
                if (belongs(s, c)) whole += std::abs(all[s][c].value_or(0));
        return whole;
    };
    vector<Amounts> result = all;
    for (size_t s = 0; s < series.size(); ++s) {
        std::optional<double> sum;
        for (size_t c = 0; c < categories.size(); ++c) {
            auto& value = result[s][c];
            const double whole = wholeOf([&](size_t otherSeries, size_t other) {
                return isStacked ? isCumulative || other == c : otherSeries == s;
            });
            if (value && isPercent) value = whole > 0 ? *value * 100 / whole : 0;
            if (value) sum = sumOf(sum, *value);
            if (isCumulative) value = sum;
        }
    }
    return result;
}

// ---- What stands in the drawing

struct Place {
    double x = 0, y = 0;
};
struct Extent {
    double left, top, right, bottom;
    Place middle() const { return {(left + right) / 2, (top + bottom) / 2}; }
};
Extent extentOf(const Shape& shape) {
    Extent extent{1e9, 1e9, -1e9, -1e9};
    for (const POINTF& point : shape.points)
        extent = {std::min(extent.left, point.x), std::min(extent.top, point.y),
                  std::max(extent.right, point.x), std::max(extent.bottom, point.y)};
    return extent;
}
double areaOf(const Shape& shape) {
    double twice = 0;
    for (size_t i = 0; i < shape.points.size(); ++i) {
        const POINTF &a = shape.points[i], &b = shape.points[(i + 1) % shape.points.size()];
        twice += a.x * b.y - b.x * a.y;
    }
    return std::abs(twice) / 2;
}

// The end of a text that stands at its mark, on a side of the graph.
Place endOf(const Text& text, bool isAtLeft) {
    const double angle = text.font.lfEscapement * std::numbers::pi / 1800;
    const double x = std::cos(angle), y = -std::sin(angle), half = text.size.cx / 2.0;
    const double towards = isAtLeft ? x : -y;
    const double sign = std::abs(towards) < 1e-6 ? 0 : towards > 0 ? 1 : -1;
    return {text.middle.x + sign * x * half, text.middle.y + sign * y * half};
}

// The texts of an axis, along it; the lines of one belong together.
struct Label {
    double at = 0;
    string text;
};

// A straight connection of values and pixels.
struct Line {
    double begin = 0, slope = 0;
    double at(double value) const { return begin + slope * value; }
    static Line through(double value, double pixel, double otherValue, double otherPixel) {
        const double slope = (otherPixel - pixel) / (otherValue - value);
        return {pixel - slope * value, slope};
    }
};

class Check {
  public:
    Check(Round& round, const Graph& graph, const Drawing& drawing)
        : round_(round), graph_(graph), drawing_(drawing) {
        const bool hasSeries = graph.settings.contains("series") && !graph.isPie();
        series_ = hasSeries ? namesIn(graph, &Row::series, graph.at("series.sort", "1")) : vector<string>{""};
        categories_ = namesIn(graph, &Row::category, graph.at("category.sort", "1"));
        amounts_ = amountsOf(graph, series_, categories_);
        legend_ = std::count_if(drawing.texts.begin(), drawing.texts.end(), [](const Text& text) {
            return text.part == kLegendText && text.text != "...";
        });
    }

    void run() {
        checkTitle();
        checkAngles();
        checkLegend();
        if (graph_.isPie()) return checkPie();
        if (!findValues()) return;
        findCategories();
        checkNames();
        if (graph_.type == "Scatter") return checkPoints();
        for (size_t series = 0; series < series_.size(); ++series)
            graph_.hasBars() ? checkBars(series) : checkCurve(series);
    }

  private:
    static constexpr double kHair = 1.6;  // pixels

    void differs(const string& kind, const string& details = "") const {
        round_.differs(kind, graph_.type + " " + details + "\n" + graph_.source());
    }
    vector<const Text*> textsOf(int part) const {
        vector<const Text*> texts;
        for (const Text& text : drawing_.texts)
            if (text.part == part) texts.push_back(&text);
        return texts;
    }
    // What may be shortened or broken into lines.
    static bool tells(const string& shown, const string& whole) {
        return shown == whole ||
               (shown.ends_with("...") && whole.starts_with(shown.substr(0, shown.size() - 3)));
    }
    string shownCategory(size_t category) const {
        const bool hasExpression = graph_.settings.contains("category.dispattr.displayexpression");
        return (hasExpression ? "No " : "") + categories_[category];
    }

    void checkTitle() const {
        string title;
        for (const Text* text : textsOf(kTitle)) title += (title.empty() ? "" : " ") + text->text;
        const string whole = graph_.at("title", "");
        if (title.empty() != whole.empty() || !tells(title, whole))
            differs("a title says something else", title);
    }
    void checkAngles() const {
        for (const auto& [part, name] :
             {std::pair(kTitle, "title"), {kLegendText, "legend"}, {kPieText, "pie"}}) {
            const int angle = std::stoi(graph_.at(string(name) + ".dispattr.font.escapement"));
            for (const Text* text : textsOf(part))
                if (text->font.lfEscapement != (angle + 3600) % 3600 && !text->text.starts_with("Left out"))
                    differs("a text isn't turned as it should be", text->text);
        }
    }
    void checkNames() const {
        // A long title that is turned takes a third of the height; the texts of categories go before names.
        const bool isTitleHigh = graph_.at("title", "").size() > 20 &&
                                 std::stoi(graph_.at("title.dispattr.font.escapement")) % 1800 != 0;
        const int height = std::stoi(graph_.at("height")) * (isTitleHigh ? 2 : 3) / 3;
        const bool hasRoom = std::stoi(graph_.at("width")) >= 600 && height >= 400;
        if (!hasRoom || categories_.size() > 4) return;
        const bool isSaid = graph_.settings.contains("values.labeldispattr.displayexpression");
        const string values = isSaid ? "All " + graph_.at("title", "") : graph_.at("values.label", "");
        for (const auto& [part, whole] :
             {std::pair(int(kValuesName), values), {int(kCategoryName), graph_.at("category.label", "")}}) {
            const auto texts = textsOf(part);
            if (texts.empty() != whole.empty() || (!texts.empty() && !tells(texts[0]->text, whole)))
                differs("the name of an axis is missing or another one", whole);
        }
    }

    // Its squares come first, right behind the ground.
    void checkLegend() const {
        const vector<string>& names = graph_.isPie() ? categories_ : series_;
        size_t number = 0;
        for (const Text* text : textsOf(kLegendText)) {
            if (text->text == "...") continue;
            const Shape& square = drawing_.shapes[1 + number];
            if (std::abs(extentOf(square).middle().y - text->middle.y) > 2)
                differs("a colour stands away from its name in the legend", text->text);
            const bool isSo = std::any_of(names.begin(), names.end(), [&](const string& name) {
                return tells(text->text, name) && square.color == SeriesColor(placeIn(names, name));
            });
            if (!isSo) differs("the legend gives a colour another name", text->text);
            ++number;
        }
        const vector<const Text*> texts = textsOf(kLegendText);
        if (!texts.empty() && texts.back()->text != "..." && number < names.size())
            differs("the legend has no name for a colour", names[number]);
    }
    // In one colour, without the legend's.
    vector<const Shape*> shapesIn(COLORREF color, const std::function<bool(const Shape&)>& isWanted) const {
        vector<const Shape*> shapes;
        for (size_t i = 1 + size_t(legend_); i < drawing_.shapes.size(); ++i)
            if (const Shape& shape = drawing_.shapes[i]; shape.color == color && isWanted(shape))
                shapes.push_back(&shape);
        return shapes;
    }

    // ---- Pies

    void checkPie() const {
        double whole = 0, area = 0;
        for (const auto& value : amounts_[0]) whole += std::max(value.value_or(0), 0.0);
        vector<double> areas;
        for (size_t i = 0; i < categories_.size(); ++i) {
            const auto slices = shapesIn(SeriesColor(i), [](const Shape& shape) { return shape.width == 0; });
            // The wall of a solid one is darker.
            areas.push_back(slices.empty() ? 0 : areaOf(*slices[0]));
            area += areas.back();
        }
        for (size_t i = 0; i < categories_.size() && whole > 0; ++i) {
            const double wanted = std::max(amounts_[0][i].value_or(0), 0.0) / whole;
            if (std::abs(areas[i] / area - wanted) > 0.004)
                differs("a slice is too large or too small", categories_[i] + " has " +
                                                                 std::to_string(areas[i] / area) +
                                                                 " instead of " + std::to_string(wanted));
        }
        if (whole > 0) checkSlices(whole);
    }
    // Lines lead from the slices to their texts.
    void checkSlices(double whole) const {
        for (const Text& text : labels()) {
            if (text.text.starts_with("Left out")) continue;
            const vector<const Shape*> lines = linesTo(text);
            if (lines.empty()) return differs("a slice's text has no line", text.text);
            string others;
            const bool isNamed = std::any_of(lines.begin(), lines.end(), [&](const Shape* line) {
                const vector<size_t> slices = slicesAt(line->points[0]);
                if (!slices.empty()) others = " for " + categories_[slices[0]];
                return std::any_of(slices.begin(), slices.end(),
                                   [&](size_t slice) { return names(text.text, slice, whole); });
            });
            if (!isNamed) differs("the text of a slice has no name or another share", text.text + others);
            if (hasRoomForMore(text)) differs("the name of a slice is cut beside empty paper", text.text);
        }
    }
    // A long name has several lines, which touch each other.
    vector<Text> labels() const {
        vector<Text> labels;
        for (const Text* text : textsOf(kPieText)) {
            const double top = text->middle.y - text->size.cy / 2.0;
            const bool goesOn = !labels.empty() && text->font.lfEscapement == 0 &&
                                std::abs(labels.back().middle.y + labels.back().size.cy / 2.0 - top) < 0.01;
            if (!goesOn) {
                labels.push_back(*text);
                continue;
            }
            Text& label = labels.back();
            const auto edge = [](const Text& of, int side) { return of.middle.x + side * of.size.cx / 2.0; };
            const double left = std::min(edge(label, -1), edge(*text, -1));
            const double right = std::max(edge(label, 1), edge(*text, 1));
            const bool isShare = text->text.find(' ') == string::npos && text->text.ends_with('%');
            label.text += (isShare ? "  " : " ") + text->text;
            label.middle = {(left + right) / 2, label.middle.y + text->size.cy / 2.0};
            label.size = {int(std::lround(right - left)), label.size.cy + text->size.cy};
        }
        return labels;
    }
    // Letters are narrower than they are high.
    bool hasRoomForMore(const Text& text) const {
        const size_t cut = text.text.find("...");
        if (cut == string::npos || graph_.at("legend") != "0" || text.font.lfEscapement != 0) return false;
        const double width = std::stod(graph_.at("width"));
        const double beside = std::min(text.middle.x, width - text.middle.x) - text.size.cx / 2.0;
        return std::any_of(categories_.begin(), categories_.end(), [&](const string& name) {
            return name.starts_with(text.text.substr(0, cut)) &&
                   beside > double(name.size() - cut + 1) * text.size.cy;
        });
    }
    // Several where two texts stand side by side and their lines end between them.
    vector<const Shape*> linesTo(const Text& text) const {
        vector<const Shape*> lines;
        for (const Shape& shape : drawing_.shapes) {
            if (shape.points.size() != 2 || shape.width != 1 ||
                std::abs(shape.points[1].y - text.middle.y) > 0.01)
                continue;
            const double further = lines.empty() ? 0 : awayFrom(text, shape) - awayFrom(text, *lines[0]);
            if (further > 0.01) continue;
            if (further < -0.01) lines.clear();
            lines.push_back(&shape);
        }
        return lines;
    }
    // From the side at which the line ends.
    static double awayFrom(const Text& text, const Shape& line) {
        const double angle = text.font.lfEscapement * std::numbers::pi / 1800;
        const double width =
            std::abs(std::cos(angle)) * text.size.cx + std::abs(std::sin(angle)) * text.size.cy;
        return std::abs(std::abs(line.points[1].x - text.middle.x) - width / 2);
    }
    bool names(const string& text, size_t slice, double whole) const {
        const string& name = categories_[slice];
        const vector<const Text*> legend = textsOf(kLegendText);
        const bool isInLegend = std::any_of(legend.begin(), legend.end(), [&](const Text* entry) {
            return entry->text != "..." && tells(entry->text, name);
        });
        const size_t gap =
            text.rfind("  ");  // between the name and the share, which has no name where all is narrow
        if (!isInLegend && gap != string::npos && !tells(text.substr(0, gap), name)) return false;
        const string number = text.substr(gap == string::npos ? 0 : gap + 2);
        if (!number.ends_with('%')) return false;
        const double away = std::abs(std::atof(number.c_str()) - *amounts_[0][slice] * 100 / whole);
        return away < (number.find('.') == string::npos ? 0.501 : 0.0501);
    }
    // Very small ones share a place. The rim of a solid pie is thick.
    vector<size_t> slicesAt(const POINTF& place) const {
        constexpr double kThickest = 120;
        vector<size_t> found;
        for (size_t i = 0; i < categories_.size(); ++i)
            for (const Shape* slice :
                 shapesIn(SeriesColor(i), [](const Shape& shape) { return shape.width == 0; })) {
                // The middle of the pie comes last, unless there is one slice only.
                const POINTF &first = slice->points.front(), &last = slice->points.back();
                const bool isWhole = std::hypot(first.x - last.x, first.y - last.y) < 0.01;
                const size_t rim = slice->points.size() - (isWhole ? 0 : 1);
                const POINTF &a = slice->points[(rim - 1) / 2], &b = slice->points[rim / 2];
                const double x = place.x - (a.x + b.x) / 2, y = place.y - (a.y + b.y) / 2;
                if (std::abs(x) < 2 && y > -2 && y < (graph_.type == "Pie" ? 2 : kThickest))
                    found.push_back(i);
            }
        return found;
    }

    // ---- Axes

    vector<Label> labelsOf(int part, bool isAtLeft) const {
        vector<Label> labels;
        for (const Text* text : textsOf(part)) {
            const Place end = endOf(*text, isAtLeft);
            const double at = isAtLeft ? end.y : end.x;
            if (!labels.empty() && !isAtLeft && std::abs(labels.back().at - at) < 0.01)
                labels.back().text += ' ' + text->text;
            else
                labels.push_back({at, text->text});
        }
        return labels;
    }
    // Where an axis has its tics; they stand out by four pixels.
    vector<double> ticsOf(bool isAtLeft) const {
        vector<double> tics;
        for (const Shape& shape : drawing_.shapes) {
            if (shape.points.size() != 2 || shape.width != 1) continue;
            const double x = shape.points[1].x - shape.points[0].x, y = shape.points[1].y - shape.points[0].y;
            if (isAtLeft ? std::abs(x + 4) < 1e-6 && y == 0 : std::abs(y - 4) < 1e-6 && x == 0)
                tics.push_back(isAtLeft ? shape.points[0].y : shape.points[0].x);
        }
        return tics;
    }
    // From the first tic on each one, or each second one and so on, has its text.
    void checkRow(const string& axis, const vector<Label>& labels, bool isAtLeft) const {
        if (graph_.isDeep() && isTurned()) return;  // two axes to the left
        const vector<double> tics = ticsOf(isAtLeft);
        vector<size_t> at;
        for (const Label& label : labels) {
            const auto tic = std::find_if(tics.begin(), tics.end(),
                                          [&](double tic) { return std::abs(tic - label.at) < 1; });
            if (tic == tics.end()) return differs("a text of the " + axis + " stands at no tic", label.text);
            at.push_back(size_t(tic - tics.begin()));
        }
        if (at.empty()) return tics.empty() ? void() : differs("the " + axis + " have no texts");
        const size_t step = at.size() > 1 ? at[1] - at[0] : tics.size();
        for (size_t i = 0; i < at.size(); ++i)
            if (at[i] != i * step)
                return differs("a text of the " + axis + " is missing", labels[i].text + " comes too early");
        if (at.back() + step < tics.size())
            differs("the last texts of the " + axis + " are missing", labels.back().text);
    }

    // Marks between powers of ten are rounded.
    double hairOn(const Line& line) const {
        return kHair + (graph_.isLogarithmic() ? std::abs(line.slope) * 0.01 : 0);
    }
    double along(double value) const { return graph_.isLogarithmic() ? std::log(value) : value; }

    // Reads the axis of the values as a person does.
    bool findValues() {
        const bool isAtLeft = !graph_.isLying();
        const vector<Label> labels = labelsOf(kValuesText, isAtLeft);
        if (categories_.empty()) return false;
        checkRow("values", labels, isAtLeft);
        if (labels.size() < 2) {
            differs("the values have fewer than two texts");
            return false;
        }
        const bool isShare = graph_.scaleValue() >= 3;
        const auto numberOf = [&](string text) {
            std::erase(text, ',');
            return std::atof(text.c_str()) / (text.ends_with('%') && !isShare ? 100 : 1);
        };
        const double first = numberOf(labels.front().text), last = numberOf(labels.back().text);
        if (first == last || (graph_.isLogarithmic() && first <= 0)) {
            differs("different marks say the same", labels.front().text);
            return false;
        }
        values_ = Line::through(along(first), labels.front().at, along(last), labels.back().at);
        for (const Label& label : labels) {
            const double wanted = values_.at(along(numberOf(label.text)));
            if (std::abs(wanted - label.at) > hairOn(values_)) {
                differs("a mark says another value", label.text);
                return false;
            }
        }
        return true;
    }

    static double measured(const string& category) {
        int year = 0, month = 1, day = 1;
        if (std::sscanf(category.c_str(), "%d-%d-%d", &year, &month, &day) < 2) return year;
        const auto date = std::chrono::year(year) / month / day;
        return std::chrono::sys_days(date).time_since_epoch().count();
    }

    void findCategories() {
        const bool isAtLeft = graph_.isLying();
        const vector<Label> labels = labelsOf(kCategoryText, isAtLeft);
        checkRow("categories", labels, isAtLeft);
        vector<std::pair<double, double>> places;
        for (const Label& label : labels) {
            if (graph_.isMeasured()) {
                const size_t number = label.text.find_first_of("0123456789");
                if (number == string::npos || label.text.find(',') != string::npos)
                    return differs("a year is written as a number of things", label.text);
                places.emplace_back(measured(label.text.substr(number)), label.at);
                continue;
            }
            vector<size_t> called;
            for (size_t category = 0; category < categories_.size(); ++category)
                if (tells(label.text, shownCategory(category))) called.push_back(category);
            if (called.empty()) return differs("a category is called otherwise", label.text);
            if (called.size() == 1) places.emplace_back(double(called[0]), label.at);
        }
        if (places.size() < 2) return;
        categoryLine_ = Line::through(places.front().first, places.front().second, places.back().first,
                                      places.back().second);
        for (const auto& [category, at] : places)
            if (std::abs(categoryLine_->at(category) - at) > kHair)
                differs("a category stands at another place");
    }

    // ---- Values

    // So that the axis of the values stands at the back.
    bool isTurned() const { return std::stoi(graph_.at("rotation", "-20")) > 0; }
    // What is to be seen of a series: in the order of the categories a value and where it stands.
    struct Seen {
        double value = 0, pixel = 0;
    };
    // At the front the axis measures all. Farther back things are smaller and higher, but keep their
    // proportions.
    void compare(vector<Seen> seen, const string& kind) const {
        if (seen.empty()) return;
        const bool isBehind = graph_.at("depth", "100") != "0" &&
                              (graph_.isDeep() || (graph_.is("3DObj") && !graph_.isLying() && isTurned()));
        Line line = values_;
        if (isBehind) {
            const auto [low, high] = std::minmax_element(
                seen.begin(), seen.end(), [](const Seen& a, const Seen& b) { return a.value < b.value; });
            if (along(high->value) - along(low->value) < 1e-9) return;
            line = Line::through(along(low->value), low->pixel, along(high->value), high->pixel);
            const double size = line.slope / values_.slope, height = std::abs(high->pixel - low->pixel);
            const double largest = isTurned() ? 1.4 : 1;  // than an axis at the back
            if (height > 10 && (size < 0.6 || size > largest + 3 / height))
                differs(kind, "is " + std::to_string(size) + " times as high");
        }
        for (const auto& [value, pixel] : seen)
            if (std::abs(line.at(along(value)) - pixel) > hairOn(line))
                differs(kind, std::to_string(value) + " stands " +
                                  std::to_string(pixel - line.at(along(value))) + " pixels away");
    }

    void checkBars(size_t series) const {
        const bool isLying = graph_.isLying(), isStacked = graph_.is("Stacked");
        auto bars = shapesIn(SeriesColor(series),
                             [](const Shape& shape) { return shape.width == 0 && shape.points.size() == 4; });
        const auto sideOf = [&](const Shape* bar) {
            return isLying ? extentOf(*bar).top : extentOf(*bar).left;
        };
        std::sort(bars.begin(), bars.end(), [&](auto* a, auto* b) { return sideOf(a) < sideOf(b); });
        vector<Seen> seen;
        size_t number = 0;
        for (size_t category = 0; category < categories_.size(); ++category) {
            const auto& value = amounts_[series][category];
            if (!value || std::abs(*value) < 1e-9 || (graph_.isLogarithmic() && *value < 0)) continue;
            double from = 0;
            for (size_t below = 0; isStacked && below < series; ++below)
                if (const double part = amounts_[below][category].value_or(0); (part < 0) == (*value < 0))
                    from += part;
            if (graph_.shown(from) == graph_.shown(from + *value)) continue;
            if (number == bars.size()) return differs("a bar is missing", categories_[category]);
            const Extent bar = extentOf(*bars[number++]);
            const double low = isLying ? bar.left : bar.bottom, high = isLying ? bar.right : bar.top;
            if (from != 0 || !graph_.isLogarithmic() || graph_.hasEnds())
                seen.push_back({graph_.shown(from), *value < 0 ? high : low});
            seen.push_back({graph_.shown(from + *value), *value < 0 ? low : high});
            if (graph_.isLogarithmic() && from == 0 && !graph_.hasEnds() && std::abs(high - low) < 1.5)
                differs("the lowest part can't be seen", std::to_string(*value));
            const double side = isLying ? bar.middle().y : bar.middle().x;
            if (categoryLine_ && !graph_.isDeep() && !graph_.is("3DObj") &&
                std::abs(categoryLine_->at(double(category)) - side) > std::abs(categoryLine_->slope) / 2)
                differs("a bar stands at another category", categories_[category]);
        }
        if (number < bars.size()) differs("there is a bar too many");
        compare(std::move(seen), "a bar has another height");
    }

    // The corners of a curve, or the middle of a point that stands alone.
    vector<Place> spotsOf(size_t series) const {
        const COLORREF color = SeriesColor(series), edge = looks::graph::Mixed(color, RGB(0, 0, 0), 0.1);
        const bool isArea = graph_.type == "Area3D";
        vector<Place> spots;
        const auto add = [&](const Place& place) {
            for (const Place& spot : spots)
                if (std::hypot(spot.x - place.x, spot.y - place.y) < 0.01) return;
            spots.push_back(place);
        };
        for (const Shape* shape : shapesIn(graph_.type == "Line3D" ? edge : color, [&](const Shape& shape) {
                 return isArea ? shape.width == 0 : shape.width > 0;
             }))
            for (size_t i = 0; i + (isArea ? 2 : 0) < shape->points.size(); ++i)
                add({shape->points[i].x, shape->points[i].y});
        constexpr size_t kCornersOfPoints = 20;
        if (!isArea)
            for (const Shape* shape : shapesIn(color, [](const Shape& shape) {
                     return shape.width == 0 && shape.points.size() == kCornersOfPoints;
                 }))
                add(extentOf(*shape).middle());
        std::sort(spots.begin(), spots.end(), [](const Place& a, const Place& b) { return a.x < b.x; });
        return spots;
    }

    // A curve that leaves the axis has corners there too.
    void checkWithin(const vector<double>& values, const vector<Place>& spots) const {
        for (const double value : values)
            if (!graph_.isDeep() && value == graph_.shown(value) &&
                std::none_of(spots.begin(), spots.end(), [&](const Place& spot) {
                    return std::abs(spot.y - values_.at(along(value))) < hairOn(values_);
                }))
                differs("a curve misses a value", std::to_string(value));
    }

    void checkCurve(size_t series) const {
        vector<double> values;
        vector<size_t> categories;
        for (size_t category = 0; category < categories_.size(); ++category)
            if (const auto& value = amounts_[series][category];
                value && (!graph_.isLogarithmic() || *value > 0)) {
                values.push_back(*value);
                categories.push_back(category);
            }
        vector<Place> spots = spotsOf(series);
        if (graph_.hasEnds()) return checkWithin(values, spots);
        if (graph_.type == "Area3D" && spots.size() != values.size())
            return;  // it turns at zero, or is one value wide
        if (spots.size() != values.size())
            return differs("a curve has more or fewer corners than values",
                           std::to_string(spots.size()) + " for " + std::to_string(values.size()));
        vector<Seen> seen;
        for (size_t i = 0; i < spots.size(); ++i) {
            seen.push_back({values[i], spots[i].y});
            if (categoryLine_ && !graph_.isDeep() &&
                std::abs(categoryLine_->at(double(categories[i])) - spots[i].x) > kHair)
                differs("a corner stands at another category", categories_[categories[i]]);
        }
        compare(std::move(seen), "a curve has another height");
    }

    void checkPoints() const {
        for (const Row& row : graph_.rows) {
            if (!row.value || (graph_.isLogarithmic() && *row.value <= 0)) continue;
            if (*row.value != graph_.shown(*row.value)) continue;
            const size_t category = placeIn(categories_, row.category);
            const size_t series = series_.size() == 1 ? 0 : placeIn(series_, row.series);
            const double x = categoryLine_ ? categoryLine_->at(graph_.isMeasured() ? measured(row.category)
                                                                                   : double(category))
                                           : 0;
            const double y = values_.at(along(*row.value));
            const auto points = shapesIn(SeriesColor(series), [&](const Shape& shape) {
                const Place middle = extentOf(shape).middle();
                return shape.width == 0 && std::abs(middle.y - y) < hairOn(values_) &&
                       (!categoryLine_ || std::abs(middle.x - x) < kHair);
            });
            if (points.empty())
                differs("a point is missing", row.category + ", " + std::to_string(*row.value));
        }
    }

    Round& round_;
    const Graph& graph_;
    const Drawing& drawing_;
    vector<string> series_, categories_;
    vector<Amounts> amounts_;
    std::ptrdiff_t legend_ = 0;  // its squares
    Line values_;
    std::optional<Line> categoryLine_;
};

// ---- Steps

string addRows(Round& round, Graph& graph) {
    const int size = round.below(4);
    string told;
    for (int row = 1 + round.below(8); row > 0; --row) {
        double value = size == 0   ? round.below(100)
                       : size == 1 ? round.below(1'000'000)
                       : size == 2 ? round.below(1000) / 100.0
                                   : round.below(100) - 40;
        graph.rows.push_back({round.oneOf(*kCategories.at(graph.category)), round.oneOf(kNames), value});
        if (round.onceIn(12)) graph.rows.back().value.reset();
        told +=
            graph.rows.back().category + ' ' + graph.rows.back().series + ' ' + std::to_string(value) + "; ";
    }
    return told;
}

string changeSetting(Round& round, Graph& graph) {
    const Setting& setting = round.oneOf(kSettings);
    if (graph.category == "date" && setting.name == "category.dispattr.displayexpression") return "nothing";
    // A per cent sign multiplies numbers, and an expression makes texts of them.
    if (setting.name.starts_with("values.dispattr."))
        for (const string part : {"format", "displayexpression"})
            graph.settings.erase("values.dispattr." + part);
    // Otherwise the graph chooses the height itself.
    if (const size_t font = setting.name.find("font.height"); font != string::npos)
        graph.settings[setting.name.substr(0, font) + "autosize"] = "0";
    return setting.name + '=' + (graph.settings[setting.name] = round.oneOf(setting.values));
}

void drawGraph(Round& round) {
    Graph graph;
    if (round.next()) round.tell("a graph: " + (graph.type = round.oneOf(kTypes)));
    if (round.next()) {
        round.tell("its categories: " + (graph.category = round.oneOf(kCategories).first));
        if (graph.category == "date")
            for (const string part : {"category", graph.isPie() ? "legend" : "category"})
                graph.settings[part + ".dispattr.format"] = "yyyy-mm-dd";
    }
    if (round.next() && round.onceIn(2)) graph.settings["series"] = "kind", round.tell("it has series");
    for (int step = 0; step < 2; ++step)
        if (round.next()) round.tell("rows " + addRows(round, graph));
    if (round.next() && round.onceIn(6)) {
        graph.settings["values.autoscale"] = "0";
        graph.settings["values.minimumvalue"] = std::to_string(kLowest);
        graph.settings["values.maximumvalue"] = std::to_string(kHighest);
        round.tell("its values end at " + std::to_string(kLowest) + " and " + std::to_string(kHighest));
    }
    for (int step = 0; step < 6; ++step)
        if (round.next()) round.tell(changeSetting(round, graph));

    ZVE_OBJECT* object = zveCompile(graph.source());
    if (!object) return round.differs("a graph can't be read", zveLastError().text + graph.source());
    control::Report report{control::Report::Object(object)};
    vector<control::Placed> placed;
    const HDC dc = GetDC(nullptr);
    report.place(dc, {}, {}, placed);
    ReleaseDC(nullptr, dc);
    for (const control::Placed& one : placed)
        if (one.graph) Check(round, graph, *one.graph).run();
}

int main(int count, char** words) {
    Round round(count, words);
    const Win32Session session(count, words);
    for (int graph = 0; graph < 40; ++graph) drawGraph(round);
    return round.hasDifference();
}
