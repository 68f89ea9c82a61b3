#include "painter/object/modify.h"

#include "control/control.h"
#include "engine/engine.h"

namespace {

bool IsAccepted(const std::string& error, const std::string& assignments) {
    if (error.empty()) return true;
    MessageBox(GetActiveWindow(), error, "zvModify Error", MB_OK);
    MessageBox(GetActiveWindow(), assignments, "zvModify Syntax", MB_OK);
    return false;
}

}  // namespace

bool pzvModify(ZVE_OBJECT* object, const std::string& assignments) {
    return IsAccepted(zveModify(object, assignments), assignments);
}

bool pzvModify(HWND control, const std::string& assignments) {
    return IsAccepted(zveModify(control, assignments), assignments);
}
