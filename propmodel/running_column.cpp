#include "propmodel/running_column.h"

#include <algorithm>

#include "ascii/ascii.h"
#include "control/control.h"
#include "engine/access/answer.h"
#include "engine/access/path.h"
#include "painter/object/expressions.h"
#include "painter/object/modify.h"
#include "painter/parts/design.h"
#include "painter/parts/edit_style.h"

namespace {

zve::Answer Tell(HWND control, const std::string& column, zve::PropertyId property) {
    const std::string path = column + '.' + std::string(zve::nameOf(property));
    return zve::readAnswer(property, zveDescribe(control, path)).value_or(zve::Answer());
}

// The field that shows the column; null when none does.
const zve::Element* FieldOf(HWND control, const std::string& column) {
    const ZVE_OBJECT* object = zveGetControlObject(control);
    const zve::Element* found = object ? zve::findItem(object->object, column + '.').element : nullptr;
    const bool isField =
        found && (found->section == zve::Section::COLUMN || found->section == zve::Section::COMPUTE);
    return isField ? found : nullptr;
}

std::string FormatAssignment(HWND control, const std::string& column, const std::string& format) {
    return zve::assignment(column + ".format", {format, Tell(control, column, "format").expression});
}

}  // namespace

std::unique_ptr<PZV_RUNNINGCOLUMN> pzvRunningColumn(HWND control, const std::string& column,
                                                    const std::string& caption) {
    const zve::Element* field = FieldOf(control, column);
    if (!field) return nullptr;
    std::unique_ptr<const PZV_PAINTER> names =
        pzvRecordOf(kxsysGetApp(), caption, *zveGetControlObject(control));
    PZV_COLUMNDRAFT draft{.painter = *names, .format = pzvDescribeFormat(control, column)};
    if (field->section == zve::Section::COLUMN) {
        draft.style = pzvDescribeEditStyle(control, column);
        draft.type = draft.style.type;
        draft.validation = pzvDescribeValidation(control, column);
    } else {
        draft.type = pzvExpressionType(*names, field->value("expression"));
    }
    return std::make_unique<PZV_RUNNINGCOLUMN>(std::move(names), std::move(draft));
}

std::string pzvDescribeFormat(HWND control, const std::string& column) {
    const std::string format = Tell(control, column, "format").value;
    return format.empty() ? "[general]" : format;
}

PZV_VALIDATION pzvDescribeValidation(HWND control, const std::string& column) {
    return {Tell(control, column, "validation").value, Tell(control, column, "validationmsg").value};
}

PZV_EDITSTYLE pzvDescribeEditStyle(HWND control, const std::string& column) {
    const zve::Element* field = FieldOf(control, column);
    if (!field) return {.style = kEditStyle};
    const ZVE_OBJECT* object = zveGetControlObject(control);
    const std::vector<ZVE_COLUMN> columns = zveGetColumns(object);
    const auto shown = std::ranges::find(columns, field->number("id"), &ZVE_COLUMN::number);
    PZV_EDITSTYLE style = pzvReadEditStyle(*field, shown == columns.end() ? nullptr : &*shown);
    style.columnName = object->object.nameOfControl(*field);
    return style;
}

bool pzvModifyFormat(HWND control, const std::string& column, const std::string& format) {
    return pzvModify(control, FormatAssignment(control, column, format));
}

bool pzvModifyValidation(HWND control, const std::string& column, const PZV_VALIDATION& validation) {
    return pzvModify(control, zve::assignment(column + ".validation", {validation.rule}) + ' ' +
                                  zve::assignment(column + ".validationmsg",
                                                  {std::string(ascii::trimmed(validation.message))}));
}

bool pzvModifyEditStyle(HWND control, const std::string& column, const PZV_EDITSTYLE& style,
                        const std::string& format) {
    const zve::Element* field = FieldOf(control, column);
    zve::Element written = field ? *field : zve::Element(zve::Section::COLUMN);
    pzvWriteWholeEditStyle(style, written);
    std::string assignments = FormatAssignment(control, column, format);
    const auto assign = [&](std::string_view property, const std::string& value) {
        assignments += ' ' + zve::assignment(column + '.' + std::string(property), {value});
    };
    for (const zve::Attribute& attribute : written.attributes)
        if (pzvIsOfEditStyle(attribute.property)) assign(attribute.name(), attribute.value);
    // Behind the style, since those of a check box are its texts.
    if (style.values != pzvDescribeEditStyle(control, column).values) assign("values", style.values);
    return pzvModify(control, assignments);
}
