#include <cstdlib>

#include "dialogs/presentation/generation_options.h"
#include "dialogs/presentation/wrap_height.h"
#include "host/host.h"
#include "painter/object/preferences.h"
#include "runtime/runtime.h"

namespace {

constexpr const char* kWrapHeight = "new_form_wrap_height";
constexpr const char* kNone = "None";

struct ColorKey {
    const char* name;
    DWORD PZV_STYLELOOK::*color;
    DWORD unset;
};
constexpr ColorKey kColors[] = {
    {"text_color", &PZV_STYLELOOK::textColor, COLORNUMBER_WINDOWTEXT},
    {"column_color", &PZV_STYLELOOK::columnColor, COLORNUMBER_WINDOWTEXT},
    {"color", &PZV_STYLELOOK::background, COLORNUMBER_WINDOW},
};
struct BorderKey {
    const char* name;
    std::string PZV_STYLELOOK::*border;
};
constexpr BorderKey kBorders[] = {{"text_border", &PZV_STYLELOOK::textBorder},
                                  {"column_border", &PZV_STYLELOOK::columnBorder}};

std::string KeyOf(std::size_t style, const char* name) {
    return "new_" + std::string(PZV_LOOKSTYLES[style]) + "_" + name;
}

PZV_STYLELOOK ReadLook(std::size_t style) {
    const auto read = [](const std::string& key, const std::string& unset) {
        return kxsysProfileGetString(kxsysGetApp(), PZV_PREFERENCES, key, unset);
    };
    PZV_STYLELOOK look;
    for (const ColorKey& key : kColors)
        look.*key.color = static_cast<DWORD>(
            std::strtoul(read(KeyOf(style, key.name), std::to_string(key.unset)).c_str(), nullptr, 10));
    for (const BorderKey& key : kBorders) look.*key.border = read(KeyOf(style, key.name), kNone);
    // "None" reads as 0 too.
    if (style == PZV_FORMLOOK) look.wrapHeight = std::atoi(read(kWrapHeight, "0").c_str());
    look.typedWrapHeight = pzvWrapHeightText(look.wrapHeight);
    return look;
}

void WriteLook(std::size_t style, const PZV_STYLELOOK& look) {
    const auto write = [](const std::string& key, const std::string& text) {
        kxsysProfileSetString(kxsysGetApp(), PZV_PREFERENCES, key, text);
    };
    for (const ColorKey& key : kColors) write(KeyOf(style, key.name), std::to_string(look.*key.color));
    for (const BorderKey& key : kBorders) write(KeyOf(style, key.name), look.*key.border);
    if (style == PZV_FORMLOOK)
        write(kWrapHeight, look.wrapHeight > 0 ? std::to_string(look.wrapHeight) : kNone);
}

}  // namespace

PZV_GENOPTIONS pzvReadGenerationOptions(int style) {
    PZV_GENOPTIONS options;
    for (std::size_t i = 0; i < options.looks.size(); ++i) options.looks[i] = ReadLook(i);
    options.style = options.shown = style;
    static_cast<PZV_STYLELOOK&>(options) = options.looks[static_cast<std::size_t>(style)];
    return options;
}

bool pzvInvokeGenOptionsUpdate(const PZV_GENOPTIONS& options) {
    for (std::size_t i = 0; i < options.looks.size(); ++i)
        if (options.looks[i] != ReadLook(i)) WriteLook(i, options.looks[i]);
    return true;
}
