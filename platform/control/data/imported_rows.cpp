#include "control/data/imported_rows.h"

#include "control/data/update.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "engine/source/scanner.h"

namespace control {
namespace {

// What programs write comes before what people do: "1.234" is one and a bit in any country.
zve::Value Read(const std::string& text, zve::Type type) {
    if (!zve::isNumeric(type)) return FileCountry().read(text, type);
    const zve::Value number = zve::numberFromPlainText(text);
    return zve::isNull(number) ? zve::parseNumber(text) : number;
}

bool IsText(zve::Type type) {
    return !zve::isNumeric(type) && type != zve::Type::Date && type != zve::Type::Time &&
           type != zve::Type::DateTime;
}

}  // namespace

ImportedRows::ImportedRows(Report& report) : report_(report), resets_(report.rows->resets()) {}

bool ImportedRows::add(const Texts& texts) {
    zve::Rows& rows = *report_.rows;
    for (const auto& [column, text] : texts) {
        zve::Column& cells = rows.arriving(column);
        const bool isBlank = !text || (!IsText(cells.type()) && zve::trimmed(*text).empty());
        const zve::Value value = isBlank                ? zve::Value()
                                 : IsText(cells.type()) ? zve::Value(*text)
                                 : country_             ? country_->read(zve::trimmed(*text), cells.type())
                                            : Read(std::string(zve::trimmed(*text)), cells.type());
        cells.append(cells.fitting(value).value_or(zve::Value()));
        if (isBlank || !cells.isNull(cells.size() - 1)) continue;
        error_ = "Row " + std::to_string(rows_.size() + 1) + ": \"" + *text + "\" can't be a value of " +
                 std::string(report_.object->object.tableColumn(column)->value("name")) + '.';
        break;
    }
    rows_.push_back(rows.arrivedUnseen(zve::RowState::NewModified));
    return error_.empty();
}

Imported ImportedRows::finish() {
    if (!error_.empty()) return {0, error_, {}};
    // Another control that shows the rows may have done so.
    if (report_.rows->resets() != resets_) return {0, "The rows were retrieved anew meanwhile.", {}};
    report_.rows->show(rows_);
    Imported imported{static_cast<long>(rows_.size()), {}, country_ ? country_->guess() : std::string()};
    if (const std::string unsaved = UnsavedValues(report_, rows_); !unsaved.empty()) imported.add(unsaved);
    return imported;
}

}  // namespace control
