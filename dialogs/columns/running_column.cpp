#include "dialogs/columns/running_column.h"

#include "ascii/ascii.h"
#include "control/control.h"
#include "painter/object/modify.h"

namespace {

std::string Tell(HWND control, const std::string& path, const char* unset) {
    const std::string value = zveDescribe(control, path);
    return value == "?" || value == "!" ? unset : value;
}

std::string Assignment(const std::string& path, std::string_view value) {
    return path + "=\"" + zveEscapeText(value) + "\" ";
}

}  // namespace

std::string pzvDescribeFormat(HWND control, const std::string& column) {
    return Tell(control, column + ".format", "[general]");
}

PZV_VALIDATION pzvDescribeValidation(HWND control, const std::string& column) {
    return {Tell(control, column + ".validation", ""), Tell(control, column + ".validationmsg", "")};
}

bool pzvModifyFormat(HWND control, const std::string& column, const std::string& format) {
    return pzvModify(control, Assignment(column + ".format", format));
}

bool pzvModifyValidation(HWND control, const std::string& column, const PZV_VALIDATION& validation) {
    return pzvModify(control, Assignment(column + ".validation", validation.rule) +
                                  Assignment(column + ".validationmsg", ascii::trimmed(validation.message)));
}
