#include "control/crosstab/crosstab.h"

#include <algorithm>
#include <numeric>
#include <span>
#include <utility>

#include "control/data/saved_rows.h"
#include "engine/access/scope.h"
#include "engine/iterator/lists.h"
#include "engine/object/processing.h"
#include "newobject/newobject.h"

namespace control {
namespace {

using zve::Element;
using zve::Section;

// Beside the types of the source's columns stand the values of columns that are fixed. A null has no "=".
std::vector<std::string> WriteFixed(const std::vector<Combination>& combinations) {
    std::vector<std::string> texts;
    for (const Combination& combination : combinations)
        for (const zve::Value& value : combination)
            texts.push_back(zve::isNull(value) ? "" : '=' + zve::plainText(value));
    return texts;
}

std::vector<Combination> ReadFixed(std::span<const std::string> texts,
                                   const std::vector<zve::Expression>& levels) {
    std::vector<Combination> combinations(texts.size() / levels.size());
    for (std::size_t i = 0; i < combinations.size() * levels.size(); ++i) {
        // A column reads its values as they were written.
        zve::Column read(levels[i % levels.size()].type());
        read.append(texts[i].empty() ? zve::Value() : zve::Value(texts[i].substr(1)));
        combinations[i / levels.size()].push_back(read.value(0));
    }
    return combinations;
}

}  // namespace

std::unique_ptr<Crosstab> Crosstab::of(const ZVE_OBJECT& object) {
    if (zve::processingOf(object.object) != zve::Processing::Crosstab) return nullptr;
    std::unique_ptr<Crosstab> crosstab(new Crosstab);
    return crosstab->read(object) ? std::move(crosstab) : nullptr;
}

bool Crosstab::read(const ZVE_OBJECT& object) {
    const Element* section = object.object.first(Section::CROSSTAB);
    if (!section || !object.object.first(Section::TABLE)) return false;
    const std::vector<std::string> data = zveGetObjectHeader(&object).crosstabData;
    const std::size_t sources = zveGetCrosstabAttrs(&object, *section).sourceNames.size();
    if (data.size() < sources) return false;
    described = zveCrosstabSource(object);
    const zve::ObjectScope scope(described);
    const auto compile = [&](std::string_view list, std::vector<zve::Expression>& expressions) {
        std::string error;
        const auto items = zve::Expression::compileList(list, scope, error);
        if (!items) return false;
        for (const auto& item : *items) expressions.push_back(item.expression);
        return true;
    };
    if (!compile(section->value("rows"), expressions_.rows) ||
        !compile(section->value("columns"), expressions_.columns) ||
        !compile(section->value("values"), expressions_.values))
        return false;
    results_ = {static_cast<int>(expressions_.rows.size()), static_cast<int>(expressions_.columns.size()),
                static_cast<int>(expressions_.values.size())};
    if (data.size() > sources) fixed_ = ReadFixed(std::span(data).subspan(sources), expressions_.columns);
    const int needed = fixed_ ? results_.valueIn(fixed_->size(), 0) : results_.count();
    if (static_cast<int>(object.object.tableColumnCount()) < needed) return false;
    design.reset(zveCopyObject(&object));
    source = EmptyRows(described.object);
    return true;
}

std::vector<int> Crosstab::sourceColumns() const {
    std::vector<int> columns(static_cast<std::size_t>(source->columnCount()));
    std::iota(columns.begin(), columns.end(), 1);
    return columns;
}

void Crosstab::addSavedRows(std::string rows, const std::function<bool()>& goesOn) {
    described.object.savedRows = std::move(rows);
    ReadSavedRows(described.object, *source, goesOn);
    described.object.savedRows.clear();
}

std::shared_ptr<zve::Rows> Crosstab::rowsOf(Crossed& crossed, const zve::Object& object,
                                            const std::function<bool()>& goOn) const {
    std::shared_ptr<zve::Rows> rows = EmptyRows(object);
    auto cell = crossed.cells.begin();
    for (const Combination& row : crossed.down) {
        for (int i = 0; i < results_.rows; ++i)
            rows->arriving(i + 1).append(row[static_cast<std::size_t>(i)]);
        for (std::size_t across = 0; across < crossed.across.size(); ++across)
            for (int i = 1; i <= results_.values; ++i)
                rows->arriving(results_.valueIn(across, i)).append(std::move(*cell++));
        for (int i = 1; i <= results_.values; ++i) rows->arriving(results_.total(i)).append(*cell++);
        rows->arrived();
        if (!goOn()) break;
    }
    return rows;
}

// What it becomes is a crosstab too, whose columns stay: so it can be kept with its rows.
Report::Object Crosstab::objectFor(const std::vector<Combination>& across,
                                   std::vector<std::size_t>& origins) const {
    Report::Object object(zveCopyObject(design.get()));
    origins = Expand(*object, results_, across);
    for (Element& element : object->object.elements)
        std::erase_if(element.attributes, [](const zve::Attribute& attribute) {
            return attribute.property == zve::PropertyId("crosstab.repeat");
        });
    std::vector<std::string> data = zveGetObjectHeader(design.get()).crosstabData;
    for (std::string& text : WriteFixed(across)) data.push_back(std::move(text));
    zve::setCrosstabData(*object->object.first(Section::TABLE), data);
    return object;
}

bool Crosstab::make(Report& report, const std::function<bool()>& goOn, std::string& refusal) {
    bool complete = true;
    const auto looks = [&] { return complete = complete && goOn(); };
    Crossed crossed =
        Cross(expressions_, *source, report.placement.arguments, fixed_ ? &*fixed_ : nullptr, looks);
    if (!complete) return false;
    if (!crossed.refusal.empty()) {
        refusal = crossed.refusal;
        return false;
    }
    if (std::exchange(fixesColumns_, false)) {
        design = fixedFor(crossed.across);
        fixed_ = crossed.across;
    }
    std::vector<std::size_t> origins;
    Report::Object object =
        fixed_ ? Report::Object(zveCopyObject(design.get())) : objectFor(crossed.across, origins);
    std::shared_ptr<zve::Rows> rows = rowsOf(crossed, object->object, looks);
    if (!complete) return false;
    origins_ = std::move(origins);
    across_ = std::move(crossed.across);
    rowsWithoutColumn_ = crossed.rowsLeftOut;
    object->object.view = report.object->object.view;
    report.become(std::move(object), std::move(rows));
    report.crosstabColumns = shownColumns(*report.object);
    return true;
}

std::vector<ShownColumn> Crosstab::shownColumns(const ZVE_OBJECT& made) const {
    const std::vector<ZVE_COLUMN> all = zveGetColumns(&made);
    std::vector<ShownColumn> shown;
    const auto add = [&](int number) -> ShownColumn& {
        shown.push_back({all[static_cast<std::size_t>(number) - 1]});
        return shown.back();
    };
    for (int number = 1; number <= results_.rows; ++number) add(number);
    const std::vector<Combination>& across = fixed_ ? *fixed_ : across_;
    for (std::size_t i = 0; i < across.size(); ++i) {
        const std::string heading = HeadingOf(design->object, results_, across[i]);
        for (int number = 1; number <= results_.values; ++number) {
            ShownColumn& column = add(results_.valueIn(i, number));
            column.across = heading;
            const std::string value = all[static_cast<std::size_t>(results_.value(number)) - 1].name;
            column.name = results_.values == 1 ? heading : heading + ' ' + value;
        }
    }
    for (int number = 1; number <= results_.values; ++number) add(results_.total(number));
    return shown;
}

void Crosstab::resizeColumn(const GridColumn& shown, int width) {
    const std::size_t designed = shown.control < origins_.size() ? origins_[shown.control] : shown.control;
    const std::vector<GridColumn> columns = GridColumns(*design);
    const auto column = std::ranges::find(columns, designed, &GridColumn::control);
    if (column == columns.end()) return;
    // It may be wider than designed, for what stands above it.
    const std::int64_t scaled = std::int64_t{column->right - column->left} * width;
    ResizeGridColumn(*design, *column, static_cast<int>(scaled / std::max(shown.right - shown.left, 1)));
}

void Crosstab::moveColumn(std::size_t from, std::size_t to) {
    if (fixed_) MoveGridColumn(*design, from, to);
}

std::unique_ptr<Crosstab> Crosstab::redefined(const ZVE_OBJECT& base, std::string& told) const {
    const Report::Object built(zveBuildCrosstab(base, design.get(), told));
    std::unique_ptr<Crosstab> made = built ? of(*built) : nullptr;
    if (!made) return nullptr;
    made->source = source;
    made->fixesColumns_ = !base.object.first(Section::OBJECT)->flag("crosstab.dynamic");
    if (made->fixesColumns_ && !source->count()) {
        told = "Static crosstab needs data for its definition.";
        return nullptr;
    }
    return made;
}

Report::Object Crosstab::fixedFor(const std::vector<Combination>& across) const {
    std::vector<std::size_t> origins;
    Report::Object object = objectFor(across, origins);
    object->object.need(Section::OBJECT).set("crosstab.dynamic", "no");
    return object;
}

Report::Object Crosstab::withFixedColumns(const std::function<bool()>& goOn) const {
    bool complete = true;
    const Crossed crossed = Cross(expressions_, *source, {}, nullptr, [&] { return complete = goOn(); });
    return complete && !crossed.across.empty() ? fixedFor(crossed.across) : nullptr;
}

}  // namespace control
