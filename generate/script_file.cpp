#include "generate/script_file.h"

#include <algorithm>

#include "engine/property/letter_case.h"
#include "generate/web_lists.h"

namespace {

struct Option {
    std::string_view name;
    bool ZVE_JSOPTIONS::*flag;
};
constexpr Option kOptions[] = {
    {"CommonFunctions", &ZVE_JSOPTIONS::commonFunctions},
    {"DatetimeFunctions", &ZVE_JSOPTIONS::datetimeFunctions},
    {"NumberFunctions", &ZVE_JSOPTIONS::numberFunctions},
    {"StringFunctions", &ZVE_JSOPTIONS::stringFunctions},
    {"ClientEvents", &ZVE_JSOPTIONS::clientEvents},
    {"ClientScripts", &ZVE_JSOPTIONS::clientScripts},
    {"Version40", &ZVE_JSOPTIONS::version40},
};

// Empty when the file is there.
std::string Generate(const std::vector<std::string>& names, const std::vector<std::string>& values) {
    static ZVE_JSOPTIONS options;  // what a call doesn't name stays as the last one set it
    std::string file;
    for (std::size_t i = 0; i < names.size(); ++i) {
        const auto isNamed = [&](const Option& option) { return zve::sameName(option.name, names[i]); };
        const auto option = std::ranges::find_if(kOptions, isNamed);
        if (option != std::end(kOptions))
            options.*option->flag = zve::sameName(values[i], "yes") || zve::sameName(values[i], "true");
        else if (zve::sameName(names[i], "JSFileName"))
            file = values[i];
    }
    return pzvGenerateScriptFile(file, options);
}

}  // namespace

std::string pzvGenerateScriptFile(const std::string& path, const ZVE_JSOPTIONS& options) {
    if (path.empty()) return "Output File Name Cannot be empty";
    if (!zveGenerateJSFile(path, options)) return "Could not open Output File";
    pzvRegAddJSFile(path);
    return {};
}

bool kxzv_gen_jsfile(KX_CALL& call) {
    if (call.arguments.size() != 3) return false;
    const auto* names = std::get_if<std::vector<std::string>>(&call.arguments[0]);
    const auto* values = std::get_if<std::vector<std::string>>(&call.arguments[1]);
    auto* error = std::get_if<std::string>(&call.arguments[2]);
    if (!names || !values || !error || names->size() != values->size()) return false;
    *error = Generate(*names, *values);
    call.result = error->empty() ? 1 : -1;
    return true;
}
