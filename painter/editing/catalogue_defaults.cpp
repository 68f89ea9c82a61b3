#include "painter/editing/catalogue_defaults.h"

#include "engine/iterator/edit_options.h"
#include "engine/object/column_type.h"
#include "generate/result_columns.h"
#include "painter/editing/units.h"
#include "painter/parts/edit_style.h"

namespace refit {

using zve::Element;
using zve::PropertyId;

namespace {

// What the value of a rule is: the text that was entered, as the column's type.
std::string EnteredAs(std::string_view typeText) {
    const zve::Type type = zve::columnType(typeText).type;
    if (zve::isNumeric(type)) return " real(gettext()) ";
    if (type == zve::Type::Date) return " date(gettext()) ";
    if (type == zve::Type::Time) return " time(gettext()) ";
    return type == zve::Type::DateTime ? " datetime(gettext()) " : " gettext() ";
}

}  // namespace

CatalogueDefaults::CatalogueDefaults(KX_TRANSACTION* transaction, const Element& column) {
    const std::string_view dbName = column.value("dbname");
    const std::string table = pzvNameIn(pzvOwnerIn(dbName));
    if (!transaction || table.empty()) return;
    attributes_ = kxvmColumnAttributes(*transaction, table, pzvNameIn(dbName));
    if (attributes_.editStyle.empty()) return;
    style_ = kxvmGetEditStyle(*transaction, attributes_.editStyle);
    const int type = static_cast<int>(zve::columnType(column.value("type")).type);
    if (style_ && !kxvmEditStyleFits(*style_, type)) style_.reset();
}

void CatalogueDefaults::applyToColumn(Element& column) const {
    const auto set = [&](PropertyId property, const std::string& value) {
        if (!value.empty()) column.set(property, value);
    };
    set("initial", attributes_.initial);
    set("validation", kxvmRuleFor(attributes_.rule, EnteredAs(column.value("type"))));
    set("validationmsg", kxvmRuleFor(attributes_.message, " gettext() "));
    if (style_ && !(style_->style & kCheckBoxStyle)) set("values", style_->values);
}

void CatalogueDefaults::applyToField(Element& field) const {
    if (style_) pzvWriteEditStyle(*style_, field);
    if (!attributes_.format.empty()) field.set("format", attributes_.format);
}

void CatalogueDefaults::applySize(const PZV_PAINTER& painter, Element& field) const {
    constexpr int kUsualUnits = 0;
    for (const auto& [property, size] :
         {std::pair(PropertyId("width"), attributes_.width), {PropertyId("height"), attributes_.height}}) {
        if (size <= 0) continue;
        Element measured(zve::Section::COLUMN);
        measured.set(property, std::to_string(size));
        pzvConvertMeasures(painter, measured, kUsualUnits, painter.object->units);
        field.set(property, std::string(measured.value(property)));
    }
}

}  // namespace refit
