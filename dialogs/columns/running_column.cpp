#include "dialogs/columns/running_column.h"

#include "ascii/ascii.h"
#include "control/control.h"
#include "engine/access/answer.h"
#include "painter/object/modify.h"

namespace {

zve::Answer Tell(HWND control, const std::string& column, zve::PropertyId property) {
    const std::string path = column + '.' + std::string(zve::nameOf(property));
    return zve::readAnswer(property, zveDescribe(control, path)).value_or(zve::Answer());
}

}  // namespace

std::string pzvDescribeFormat(HWND control, const std::string& column) {
    const std::string format = Tell(control, column, "format").value;
    return format.empty() ? "[general]" : format;
}

PZV_VALIDATION pzvDescribeValidation(HWND control, const std::string& column) {
    return {Tell(control, column, "validation").value, Tell(control, column, "validationmsg").value};
}

bool pzvModifyFormat(HWND control, const std::string& column, const std::string& format) {
    const std::string expression = Tell(control, column, "format").expression;
    return pzvModify(control, zve::assignment(column + ".format", {format, expression}));
}

bool pzvModifyValidation(HWND control, const std::string& column, const PZV_VALIDATION& validation) {
    return pzvModify(control, zve::assignment(column + ".validation", {validation.rule}) + ' ' +
                                  zve::assignment(column + ".validationmsg",
                                                  {std::string(ascii::trimmed(validation.message))}));
}
