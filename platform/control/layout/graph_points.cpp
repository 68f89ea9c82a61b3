#include "control/layout/graph_points.h"

#include <algorithm>

#include "engine/property/letter_case.h"
#include "engine/source/scanner.h"

namespace control {
namespace {

// Some rows of another source, as if there were no others.
class Part final : public zve::RowSource {
  public:
    Part(const zve::RowSource& whole, const std::vector<long>& rows) : whole_(whole), rows_(rows) {}
    long rowCount() const override { return static_cast<long>(rows_.size()); }
    zve::Value value(const zve::Reference& reference, long row) const override {
        const bool exists = row >= 1 && row <= rowCount();
        return whole_.value(reference, exists ? rows_[static_cast<std::size_t>(row) - 1] : 0);
    }
    zve::PagePosition pagePosition(long) const override {
        return rows_.empty() ? zve::PagePosition() : whole_.pagePosition(rows_.front());
    }

  private:
    const zve::RowSource& whole_;
    const std::vector<long>& rows_;
};

}  // namespace

bool IsPie(const zve::Element& graph) {
    constexpr int kPie = 13, kPie3D = 17;
    const long type = graph.number("graphtype");
    return type == kPie || type == kPie3D;
}

Graph::Graph(const ZVE_OBJECT& object, const ZVE_CONTROL& control, const zve::RowSource& rows,
             const std::map<int, Codes>& codes)
    : rows_(rows), codes_(codes), range_(static_cast<int>(control.number("range"))) {
    constexpr int kScatter = 14;
    const zve::ObjectScope scope(object);
    keepsRows_ = control.number("graphtype") == kScatter;
    isPie_ = IsPie(control);
    if (!isPie_) series_ = compile(control.value("series"), scope);
    category_ = compile(control.value("category"), scope);
    for (Item& item : compile(control.value("values"), scope))
        (item.shown.isOverlay ? overlays_ : values_).push_back(std::move(item));
}

std::vector<Graph::Item> Graph::compile(std::string_view text, const zve::ObjectScope& scope) const {
    std::vector<Item> items;
    std::string error;
    auto list = text.empty() ? std::nullopt : zve::Expression::compileList(text, scope, error);
    if (!list) return items;
    for (zve::Expression::ListItem& one : *list) {
        Item& item = items.emplace_back();
        item.shown = zveGraphValueOf(one);
        zve::Expression& expression = one.expression;
        const auto column = scope.findName(zve::lowerCase(zve::trimmed(one.text)));
        if (column && column->kind == zve::Reference::Kind::Column)
            if (const auto found = codes_.find(column->index); found != codes_.end())
                item.codes = &found->second;
        if (expression.hasTotals()) item.total = expression;
        item.evaluator = std::make_unique<zve::Evaluator>(std::move(expression), rows_);
    }
    return items;
}

zve::Value Graph::Item::valueIn(long row) const {
    const zve::Value value = evaluator->evaluate(row);
    const int code = codes ? codes->find(value) : -1;
    return code < 0 ? value : zve::Value(codes->entries()[static_cast<std::size_t>(code)].display);
}

// Several expressions name one thing together.
zve::Value Graph::nameIn(const std::vector<Item>& items, long row) {
    if (items.size() == 1) return items.front().valueIn(row);
    std::string text;
    for (const Item& item : items) text += (text.empty() ? "" : " ") + zve::plainText(item.valueIn(row));
    return text.empty() ? zve::Value() : zve::Value(text);
}

template <class Each>
void Graph::eachEvaluator(const Each& each) {
    for (std::vector<Item>* items : {&series_, &category_, &values_, &overlays_})
        for (Item& item : *items) each(*item.evaluator);
}

void Graph::rowsChanged() {
    gathered_.clear();
    names_.clear();
    known_.clear();
    named_ = 0;
    eachEvaluator([](zve::Evaluator& evaluator) { evaluator.rowsChanged(); });
}

void Graph::rowsAdded() {
    eachEvaluator([](zve::Evaluator& evaluator) { evaluator.rowsAdded(); });
}

zve::RowRange Graph::rangeAt(long row) const {
    return range_ == AllRows    ? zve::RowRange{1, rows_.rowCount()}
           : range_ == PageRows ? rows_.pageRows(row)
                                : rows_.groupRows(range_, row);
}

void Graph::take(Gathered& gathered, long row) {
    const zve::Value series = nameIn(series_, row), category = nameIn(category_, row);
    const auto isTotal = [](const Item& item) { return item.total.has_value(); };
    const bool isAlone = keepsRows_ && std::ranges::none_of(values_, isTotal);
    if (!values_.empty())
        take(gathered,
             (isAlone ? std::to_string(row) + ' ' : "") + zve::plainText(series) + '\n' +
                 zve::plainText(category),
             {.series = series, .category = category}, row);
    if (!overlays_.empty())
        take(gathered, "overlay\n\n" + zve::plainText(category), {.isOverlay = true, .category = category},
             row);
}

void Graph::take(Gathered& gathered, const std::string& key, Point first, long row) {
    const auto [entry, isNew] = gathered.numbers.try_emplace(key, gathered.points.size());
    if (isNew) gathered.points.push_back(std::move(first));
    Point& point = gathered.points[entry->second];
    const std::vector<Item>& values = valuesOf(point);
    point.sums.resize(values.size());
    if (std::ranges::any_of(values, [](const Item& item) { return item.total.has_value(); }))
        point.rows.push_back(row);
    for (std::size_t i = 0; i < values.size(); ++i) {
        if (values[i].total) continue;
        const zve::Value value = values[i].evaluator->evaluate(row);
        zve::Value& sum = point.sums[i];
        // What can't be added up, such as a date, shows as it came first.
        if (zve::isNull(sum))
            sum = value;
        else if (zve::toDouble(sum) && zve::toDouble(value))
            sum = zve::add(sum, value);
    }
}

zve::Value Graph::totalOf(const zve::Expression& expression, const std::vector<long>& rows) const {
    const Part part(rows_, rows);
    return zve::Evaluator(expression, part).evaluate(1);
}

// Several values are series of their own.
zve::Value Graph::seriesOf(const zve::Value& series, const Item& item) const {
    const bool isOnly = values_.size() == 1 && (overlays_.empty() || !series_.empty());
    if (isOnly) return series;
    const std::string name = zve::plainText(series);
    return name.empty() ? item.shown.name : name + ' ' + item.shown.name;
}

const std::vector<zve::Value>& Graph::allNames() {
    if (range_ == AllRows) return names_;  // its points have them all
    const auto add = [&](const zve::Value& name) {
        if (known_.insert(zve::plainText(name)).second) names_.push_back(name);
    };
    while (named_ < rows_.rowCount()) {
        const zve::Value name = nameIn(isPie_ ? category_ : series_, ++named_);
        if (isPie_)
            add(name);
        else
            for (const Item& value : values_) add(seriesOf(name, value));
    }
    return names_;
}

std::vector<looks::graph::DataPoint> Graph::pointsOf(const Gathered& gathered) const {
    std::vector<looks::graph::DataPoint> points;
    for (const Point& point : gathered.points) {
        const std::vector<Item>& values = valuesOf(point);
        for (std::size_t i = 0; i < values.size(); ++i)
            points.push_back(
                {point.isOverlay ? zve::Value(values[i].shown.name) : seriesOf(point.series, values[i]),
                 point.category, values[i].total ? totalOf(*values[i].total, point.rows) : point.sums[i],
                 point.isOverlay});
    }
    return points;
}

std::shared_ptr<const looks::graph::Drawing> Graph::draw(const std::shared_ptr<const ZVE_GRAPH>& look,
                                                         long row, SIZE size) {
    constexpr std::size_t kKept = 256;  // of graphs in groups
    const zve::RowRange range = rangeAt(row);
    if (gathered_.size() >= kKept && !gathered_.contains(range.first)) gathered_.clear();
    Gathered& gathered = gathered_[range.first];
    if (gathered.last > range.last) gathered = {};
    if (gathered.drawing && gathered.last == std::max(range.last, range.first - 1) && gathered.look == look &&
        gathered.size == size)
        return gathered.drawing;
    for (long each = std::max(gathered.last + 1, range.first); each <= range.last; ++each)
        take(gathered, each);
    gathered.last = std::max(range.last, range.first - 1);
    gathered.look = look;
    gathered.size = size;
    gathered.drawing = std::make_shared<const looks::graph::Drawing>(
        looks::graph::LayOut(*look, pointsOf(gathered), size, allNames()));
    return gathered.drawing;
}

}  // namespace control
