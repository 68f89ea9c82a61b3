#include "control/layout/graph.h"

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

Graph::Graph(const ZVE_OBJECT& object, const ZVE_CONTROL& control, const zve::RowSource& rows,
             const std::map<int, Codes>& codes)
    : rows_(rows), codes_(codes), range_(static_cast<int>(control.number("range"))) {
    constexpr int kScatter = 14;
    const zve::ObjectScope scope(object);
    keepsRows_ = control.number("graphtype") == kScatter;
    series_ = compile(control.value("series"), scope);
    category_ = compile(control.value("category"), scope);
    values_ = compile(control.value("values"), scope);
}

std::vector<Graph::Item> Graph::compile(std::string_view text, const zve::ObjectScope& scope) const {
    std::vector<Item> items;
    std::string error;
    auto list = text.empty() ? std::nullopt : zve::Expression::compileList(text, scope, error);
    if (!list) return items;
    for (auto& [own, expression] : *list) {
        Item& item = items.emplace_back();
        item.text = std::move(own);
        const auto column = scope.findName(zve::lowerCase(zve::trimmed(item.text)));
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
    for (std::vector<Item>* items : {&series_, &category_, &values_})
        for (Item& item : *items) each(*item.evaluator);
}

void Graph::rowsChanged() {
    gathered_.clear();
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
    std::string name = keepsRows_ ? std::to_string(row) + ' ' : "";
    const bool isTotal =
        std::ranges::any_of(values_, [](const Item& item) { return item.total.has_value(); });
    if (isTotal) name.clear();
    name += zve::plainText(series) + '\n' + zve::plainText(category);
    const auto [entry, isNew] = gathered.numbers.try_emplace(std::move(name), gathered.points.size());
    if (isNew) gathered.points.push_back({series, category, std::vector<zve::Value>(values_.size()), {}});
    Point& point = gathered.points[entry->second];
    if (isTotal) point.rows.push_back(row);
    for (std::size_t i = 0; i < values_.size(); ++i) {
        if (values_[i].total) continue;
        const zve::Value value = values_[i].evaluator->evaluate(row);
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

std::vector<looks::graph::DataPoint> Graph::pointsOf(const Gathered& gathered) const {
    std::vector<looks::graph::DataPoint> points;
    for (const Point& point : gathered.points)
        for (std::size_t i = 0; i < values_.size(); ++i) {
            // Several values are series of their own.
            const std::string series = zve::plainText(point.series);
            const bool hasOwn = values_.size() > 1;
            const std::string own = series.empty() ? values_[i].text : series + ' ' + values_[i].text;
            points.push_back({hasOwn ? zve::Value(own) : point.series, point.category,
                              values_[i].total ? totalOf(*values_[i].total, point.rows) : point.sums[i]});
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
    ZVE_GRAPH shown = *look;
    shown.useSeries = shown.useSeries || values_.size() > 1;
    gathered.drawing =
        std::make_shared<const looks::graph::Drawing>(looks::graph::LayOut(shown, pointsOf(gathered), size));
    return gathered.drawing;
}

}  // namespace control
