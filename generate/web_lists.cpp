#include "generate/web_lists.h"

#include <algorithm>

#include "engine/property/letter_case.h"
#include "win32/system.h"

namespace {

constexpr const char* kFile = "weblists.ini";
constexpr const char* kScripts = "JavaScriptFiles";
constexpr const char* kBases = "ResourceBaseURLs";

std::vector<std::string> Entries(const char* list) {
    std::vector<std::string> entries;
    for (const std::string& key : GetPrivateProfileKeys(list, kFile))
        entries.push_back(GetPrivateProfileString(list, key, "", kFile));
    return entries;
}

bool Add(const char* list, std::string_view entry) {
    if (entry.empty()) return false;
    const std::vector<std::string> entries = Entries(list);
    const auto isEntry = [entry](const std::string& other) { return zve::sameName(other, entry); };
    // An address may hold characters that a key can't.
    return std::ranges::any_of(entries, isEntry) ||
           WritePrivateProfileString(list, std::to_string(entries.size() + 1), entry, kFile);
}

}  // namespace

std::vector<std::string> pzvRegEnumJSFiles() {
    return Entries(kScripts);
}

std::vector<std::string> pzvRegEnumResourceBases() {
    return Entries(kBases);
}

bool pzvRegAddJSFile(std::string_view file) {
    const bool isAddress = file.find("//") != file.npos;
    return Add(kScripts, isAddress ? file : file.substr(file.find_last_of("/\\") + 1));
}

bool pzvRegAddResourceBase(std::string_view address) {
    return Add(kBases, address);
}
