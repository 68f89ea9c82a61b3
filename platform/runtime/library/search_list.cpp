#include "library.h"

#include "engine/property/letter_case.h"

#include <filesystem>

namespace {

constexpr std::string_view kStyleLibrary = "lxstyle9.kxl";

std::vector<std::string>& SearchList() {
    static std::vector<std::string> paths;
    return paths;
}

}  // namespace

const std::vector<std::string>& kxvmLibListGet() {
    return SearchList();
}

void kxvmLibListSet(std::vector<std::string> paths) {
    SearchList() = std::move(paths);
}

std::vector<std::string> kxvmLibListOfObjects(std::vector<std::string> libraries) {
    std::erase_if(libraries, [](const std::string& path) {
        return zve::beginsWithName(std::filesystem::path(path).filename().string(), kStyleLibrary);
    });
    return libraries;
}

std::vector<KX_LISTEDENTRY> kxvmLibListEntries(std::string_view extension,
                                               const std::vector<std::string>& libraries) {
    std::vector<KX_LISTEDENTRY> found;
    for (const std::string& path : kxvmLibListOfObjects(libraries)) {
        const KX_LIBRARYPTR library = kxvmLibOpen(path);
        if (!library) continue;
        for (const KX_LIBENTRYINFO& info : kxvmLibEnumEntries(*library, extension))
            // The sign marks what a program stores for itself.
            if (info.name.find('@') == std::string::npos)
                found.push_back({info.name.substr(0, info.name.size() - extension.size()), path});
    }
    return found;
}

std::string kxvmLibQualifiedName(std::string_view name) {
    const std::vector<std::string> paths = kxvmLibListOfObjects();
    return paths.empty() ? std::string(name) : kxvmLibJoinName(paths.front(), name);
}

std::optional<std::string> kxvmLibListFind(std::string_view entry,
                                           const std::vector<std::string>& libraries) {
    for (const std::string& path : libraries)
        if (const KX_LIBRARYPTR library = kxvmLibOpen(path); library && kxvmLibEntryInfo(*library, entry))
            return path;
    return {};
}
