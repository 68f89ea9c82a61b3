#include "control/data/imported_rows.h"

#include <algorithm>
#include <ranges>

#include "ascii/ascii.h"
#include "control/data/update.h"
#include "control/edit/tab_order.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "engine/source/scanner.h"

namespace control {
namespace {

// What programs write comes before what people do: "1.234" is one and a bit in any country.
zve::Value Read(const std::string& text, zve::Type type) {
    if (!zve::isNumeric(type)) return FileCountry().read(text, type);
    const zve::Value number = zve::numberFromPlainText(text);
    return zve::isNull(number) ? zve::writtenValue(text, zve::Type::Decimal) : number;
}

bool IsText(zve::Type type) {
    return !zve::isNumeric(type) && type != zve::Type::Date && type != zve::Type::Time &&
           type != zve::Type::DateTime;
}

bool IsCheckBox(const Report& report, int column) {
    const Item* const item = ItemOf(report, column);
    return item && item->editStyle & kCheckBoxStyle;
}

// Databases have ticks as 1 and 0, and write words into their files.
zve::Value YesOrNo(const std::string& said) {
    constexpr std::pair<std::string_view, std::int64_t> kWords[] = {
        {"true", 1}, {"t", 1}, {"false", 0}, {"f", 0}};
    const auto isSaid = [&](const auto& word) { return ascii::sameName(word.first, said); };
    const auto* const word = std::ranges::find_if(kWords, isSaid);
    return word == std::end(kWords) ? zve::Value() : zve::Value(word->second);
}

// MariaDB counts more hours than a day has, as in 25:10:00, or back from its beginning.
zve::Value BeyondDay(const std::string& text) {
    constexpr auto kColons = 2;
    return std::ranges::count(text, ':') == kColons ? zve::writtenLength(text) : zve::Value();
}

}  // namespace

void Refusals::add(long row, const std::string& why) {
    rows_.insert(rows_.end(), row);
    std::string& told = whys_[row];
    told += (told.empty() ? "" : "\n") + why;
    if (whys_.size() > kMostTold) whys_.erase(std::prev(whys_.end()));
}

// Each with its place: Update saves them all, and nobody finds them later.
std::string Refusals::told() const {
    if (rows_.empty()) return {};
    const auto told = [&](const auto& refusal) {
        const long place = places_[static_cast<std::size_t>(refusal.first) - 1];
        return std::to_string(place) + " of the file: " + refusal.second;
    };
    if (rows_.size() == 1) return "A new row breaks a rule, row " + told(*whys_.begin());
    std::string all = std::to_string(rows_.size()) + " new rows break a rule.";
    for (const auto& refusal : whys_) all += "\nRow " + told(refusal);
    const std::size_t others = rows_.size() - whys_.size();
    return others ? all + "\nAnd " + std::to_string(others) + " more." : all;
}

ImportedRows::ImportedRows(Report& report) : report_(report), resets_(report.rows->resets()) {
    for (int column = 1; column <= report.rows->columnCount(); ++column)
        if (const Item* item = ItemOf(report, column)) cells_.try_emplace(column, report, *item);
}

std::optional<zve::Value> ImportedRows::read(int column, const std::string& text) {
    const zve::Column& cells = report_.rows->column(column);
    const bool isText = IsText(cells.type());
    const std::string said(isText ? text : zve::trimmed(text));
    if (said.empty() && !isText) return zve::Value();
    zve::Value value = isText     ? zve::Value(said)
                       : country_ ? country_->read(said, cells.type())
                                  : Read(said, cells.type());
    if (zve::isNull(value) && zve::isNumeric(cells.type()) && IsCheckBox(report_, column))
        value = YesOrNo(said);
    if (zve::isNull(value) && cells.type() == zve::Type::Time) {
        value = BeyondDay(said);
        if (!report_.takesLengths && !zve::isNull(value)) {
            refusals_.add('"' + said + "\" is no time of a day.");
            return value;
        }
    }
    if (const auto cell = cells_.find(column); cell != cells_.end()) {
        std::optional<Typed> typed = cell->second.read(said, std::move(value));
        if (!typed) return std::nullopt;
        if (!typed->problem.empty()) refusals_.add(typed->problem);
        return cells.fitting(typed->value);
    }
    return zve::isNull(value) ? std::nullopt : cells.fitting(value);
}

bool ImportedRows::add(const Texts& texts, long place) {
    zve::Rows& rows = *report_.rows;
    refusals_.nextRow(place);
    for (const auto& [column, text] : texts) {
        const std::optional<zve::Value> value = text ? read(column, *text) : zve::Value();
        rows.arriving(column).appendAgain(value.value_or(zve::Value()));
        if (value) continue;
        const zve::Object& object = report_.object->object;
        const std::string name(object.tableColumn(column)->value("name"));
        error_ = "Row " + std::to_string(place) + ": " +
                 CannotBe(*text, LabelOf(object, name), rows.column(column).type());
        break;
    }
    for (const auto& [column, value] : report_.newBoxes)
        if (!texts.contains(column)) rows.arriving(column).append(value);
    rows_.push_back(rows.arrivedUnseen(zve::RowState::NewModified));
    const auto named = std::views::keys(texts);
    rows.noteCameWith(rows_.back(), {named.begin(), named.end()});
    return error_.empty();
}

bool ImportedRows::takes(const Texts& texts) const {
    ImportedRows trial(report_);  // reading notes what is wrong
    trial.country_ = country_;
    return std::ranges::all_of(
        texts, [&](const auto& cell) { return !cell.second || trial.read(cell.first, *cell.second); });
}

Imported ImportedRows::finish() {
    if (!error_.empty()) return {0, error_, {}};
    // Another control that shows the rows may have done so.
    if (report_.rows->resets() != resets_) return {0, "The rows were retrieved anew meanwhile.", {}};
    report_.rows->show(rows_);
    Imported imported{static_cast<long>(rows_.size()), {}, {}};
    if (country_)
        for (const std::string& guess : country_->guesses()) imported.add(guess);
    imported.refusals = std::move(refusals_);
    if (const std::string unsaved = UnsavedValues(report_, rows_); !unsaved.empty()) imported.add(unsaved);
    return imported;
}

}  // namespace control
