#include "runtime/preferences/preferences.h"

#include <filesystem>

#include "runtime/preferences/section.h"
#include "win32/profile_section.h"
#include "win32/win32.h"

namespace {
constexpr std::string_view kPreferencesFile = "preferences.ini";
}

std::string kxvmProfileReadString(std::string_view section, std::string_view key,
                                  std::string_view defaultText) {
    return GetPrivateProfileString(section, key, defaultText, kPreferencesFile);
}

bool kxvmProfileSetString(std::string_view section, std::string_view key, std::string_view text) {
    return WritePrivateProfileString(section, key, text, kPreferencesFile);
}

bool kxvmProfileSetStrings(std::string_view section,
                           const std::vector<std::pair<std::string, std::string>>& texts) {
    return WritePrivateProfileStrings(section, texts, kPreferencesFile);
}

std::string kxvmProgramFolder() {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path().string();
}
