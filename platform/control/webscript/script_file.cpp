#include "control/webscript/script_file.h"

#include <algorithm>
#include <string_view>

#include "win32/whole_file.h"

namespace {

struct Section {
    std::string_view name;
    std::string_view text;
};
// The .js files of this folder, written by the build.
constexpr Section kSections[] = {
#include "webscript.inc"
};

std::string_view TextOf(std::string_view name) {
    return std::ranges::find(kSections, name, &Section::name)->text;
}

}  // namespace

std::string zveJSFunctions(const ZVE_JSOPTIONS& options) {
    const struct {
        bool wanted;
        std::string_view name;
    } parts[] = {
        {true, "begin"},
        {options.commonFunctions, "common"},
        {options.datetimeFunctions, "datetime"},
        {options.numberFunctions, "number"},
        {options.stringFunctions, "string"},
        {options.clientEvents || options.entries, options.version40 ? "listen" : "listen_old"},
        {options.clientEvents, "events"},
        {options.clientScripts, "scripts"},
        {options.entries, "entry"},
    };
    std::string text;
    for (const auto& part : parts)
        if (part.wanted) text += TextOf(part.name);
    return text;
}

bool zveGenerateJSFile(const std::string& path, const ZVE_JSOPTIONS& options) {
    return kxvmWriteWholeFile(path, zveJSFunctions(options));
}
