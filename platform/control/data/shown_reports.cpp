#include "control/shown_reports.h"

#include <algorithm>
#include <filesystem>
#include <vector>

#include "control/report.h"
#include "engine/property/letter_case.h"

namespace {

struct Shown {
    std::string name;
    std::vector<std::string> libraries;  // where it is looked for
    bool operator==(const Shown&) const = default;
};

void AddReportsOf(const ZVE_OBJECT& around, std::vector<Shown>& shown) {
    for (const zve::Element& element : around.object.elements) {
        if (element.section != zve::Section::REPORT) continue;
        Shown one{zve::lowerCase(element.value("dataobject")), around.libraries};
        if (std::ranges::find(shown, one) == shown.end()) shown.push_back(std::move(one));
    }
}

bool IsSameFile(const std::string& one, const std::string& other) {
    std::error_code error;
    return one == other || std::filesystem::equivalent(one, other, error);
}

}  // namespace

bool zveContainsReport(const ZVE_OBJECT& object, const std::string& library, const std::string& entry) {
    std::vector<Shown> shown;
    AddReportsOf(object, shown);
    for (std::size_t i = 0; i < shown.size(); ++i) {
        const Shown one = shown[i];
        const control::Report::Object found(zveCreateFromLibrary(one.libraries, one.name));
        // Up to the first library that has one of the name.
        const auto end =
            found ? std::ranges::find(one.libraries, found->libraries.front()) : one.libraries.end();
        const auto isIt = [&](const std::string& looked) { return IsSameFile(looked, library); };
        const bool isBefore = std::any_of(one.libraries.begin(), end, isIt) || (found && isIt(*end));
        if (zve::sameName(one.name, entry) && isBefore) return true;
        if (found) AddReportsOf(*found, shown);
    }
    return false;
}
