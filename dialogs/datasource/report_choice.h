// Objects of the program's libraries that can be shown as reports.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "runtime/library/library.h"
#include "win32/types.h"

// The numbers of its controls.
namespace report_choice {
enum Id { kObjects = 110, kHelp = 112 };
}  // namespace report_choice

// The object that is to show a report.
struct PZV_REPORTPLACE {
    std::string around{};  // its name; empty: no library has it
    bool inComposite = false;
    std::vector<std::string> libraries = kxvmLibListGet();  // where it finds the report
};
// Why the entry can't be shown there; empty when it can.
std::string pzvCheckNestedReport(const std::string& name, const PZV_REPORTPLACE& place);

// One object that can be found there, by name; not the one around. What the check refuses isn't taken, and
// the person is told why. Nothing when cancelled.
using PZV_CHECKREPORT = std::function<std::string(const std::string& name, const PZV_REPORTPLACE& place)>;
std::optional<std::string> pzvSelectReportDialog(HWND owner, const PZV_REPORTPLACE& place,
                                                 const std::string& chosen = {},
                                                 const PZV_CHECKREPORT& check = {});

// Names of objects, in the order of their list; none when the person cancelled.
std::vector<std::string> pzvNestedObjectsDialog(HWND owner);

// ---- Only hosts call this ----
// For a drop-down child object: one of all that the libraries have. False, and the name as it was, when the
// person cancelled.
bool PZV_DDZVList(HWND owner, std::string& name);
