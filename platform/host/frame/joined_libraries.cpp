// Libraries of other people that a person works with.
#include <algorithm>
#include <filesystem>

#include "host/library_dialogs.h"
#include "runtime/library/library.h"
#include "runtime/runtime.h"

namespace {

constexpr std::string_view kSection = "libraries";

std::vector<std::string> Remembered() {
    std::vector<std::string> paths;
    for (std::string path;
         !(path = kxvmProfileReadString(kSection, std::to_string(paths.size() + 1), "")).empty();)
        paths.push_back(std::move(path));
    return paths;
}

bool IsAmong(const std::vector<std::string>& paths, const std::string& path) {
    return std::ranges::any_of(paths, [&](const std::string& other) {
        std::error_code error;
        return other == path || std::filesystem::equivalent(other, path, error);
    });
}

}  // namespace

void kxlibJoinLibrary(const std::string& path) {
    std::vector<std::string> searched = kxvmLibListGet();
    if (IsAmong(searched, path)) return;
    searched.push_back(path);
    kxvmLibListSet(std::move(searched));
    const std::vector<std::string> remembered = Remembered();
    if (!IsAmong(remembered, path))
        kxvmProfileSetString(kSection, std::to_string(remembered.size() + 1), path);
}

std::vector<std::string> kxlibJoinedLibraries() {
    std::vector<std::string> paths = Remembered();
    std::erase_if(paths, [](const std::string& path) {
        std::error_code error;
        return !std::filesystem::is_regular_file(path, error);
    });
    return paths;
}
