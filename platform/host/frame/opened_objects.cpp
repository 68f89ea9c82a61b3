#include "host/frame/opened_objects.h"

#include <algorithm>
#include <filesystem>

#include "host/frame/program.h"
#include "host/library_dialogs.h"
#include "runtime/library/library.h"
#include "runtime/preferences/section.h"
#include "runtime/runtime.h"

namespace host {
namespace {

constexpr std::size_t kMostRecent = 6;
constexpr std::string_view kRecentSection = "recent objects";

HWND OpenWith(const PZV_OPENREQUEST& request) {
    Program* program = TheProgram();
    return program->openPainter ? program->openPainter(0, request, &program->app) : nullptr;
}

void Complain(const std::string& text) {
    MessageBox(TheProgram()->app.frameWindow, text, "Zevoform", MB_ICONEXCLAMATION);
}

HWND OpenEntry(const KX_QUALIFIEDNAME& name) {
    std::string reason;
    const KX_LIBRARYPTR library = kxvmLibOpen(name.library, &reason);
    if (!library) {
        Complain("Unable to open library '" + name.library + "'.\n" + reason);
        return nullptr;
    }
    const std::string entry = name.entry.substr(0, name.entry.find('.'));
    const bool found = kxvmLibEntryRead(*library, entry + ".srz").has_value();
    const std::string& damage = kxvmLibErrorText(*library);
    if (!found) {
        Complain("Unable to open entry '" + entry + "' in library '" + name.library + "'.\n" +
                 (damage.empty() ? "The library has no object of that name." : damage));
        return nullptr;
    }
    if (!damage.empty()) Complain("Library '" + name.library + "':\n" + damage);
    return OpenWith({entry, name.library, KXOBJECT_ENTRY, {}, KXWINDOW_PAINTER});
}

std::string Qualified(const std::string& name) {
    std::error_code error;
    if (name.find_first_of("(./") != std::string::npos || std::filesystem::exists(name, error)) return name;
    const std::optional<std::string> library = kxvmLibListFind(name + ".srz");
    return library ? kxvmLibJoinName(*library, name) : kxvmLibQualifiedName(name);
}

HWND OpenFile(const std::string& path) {
    std::error_code error;
    if (!std::filesystem::is_regular_file(path, error)) {
        Complain("There is no file '" + path + "'.");
        return nullptr;
    }
    if (kxvmLibOpen(path)) {
        kxlibJoinLibrary(path);
        Complain("'" + path + "' is a library. Choose one of its objects in File, Open.");
        return nullptr;
    }
    return OpenWith({{}, path, KXOBJECT_FILE, {}, KXWINDOW_PAINTER});
}

void KeepRecentObjects(std::vector<std::string> names) {
    names.resize(kMostRecent);
    std::vector<std::pair<std::string, std::string>> texts;
    for (const std::string& name : names) texts.emplace_back(std::to_string(texts.size() + 1), name);
    kxvmProfileSetStrings(kRecentSection, texts);
}

}  // namespace

std::vector<std::string> RecentObjects() {
    std::vector<std::string> names;
    for (std::size_t i = 1; i <= kMostRecent; ++i) {
        std::string name = kxvmProfileReadString(kRecentSection, std::to_string(i), "");
        if (!name.empty()) names.push_back(std::move(name));
    }
    return names;
}

void ForgetRecentObject(const std::string& name) {
    std::vector<std::string> names = RecentObjects();
    if (std::erase(names, name)) KeepRecentObjects(std::move(names));
}

void NewObject() {
    OpenWith({{}, {}, KXOBJECT_NEW, {}, KXWINDOW_PAINTER});
}

void OpenObject() {
    Program* program = TheProgram();
    const auto choice = kxlibSelectEntryDialog(&program->app, program->app.frameWindow);
    if (!choice) return;
    kxsysOpenObject(&program->app, choice->entryName.empty()
                                       ? choice->path
                                       : kxvmLibJoinName(choice->path, choice->entryName));
}

}  // namespace host

using namespace host;

void kxlibNoteRecentObject(const std::string& name) {
    std::vector<std::string> names = RecentObjects();
    std::erase(names, name);
    names.insert(names.begin(), name);
    KeepRecentObjects(std::move(names));
}

HWND kxsysOpenObject(KX_APPRECORD*, std::string_view name) {
    const std::string text = Qualified(std::string(name));
    const auto entry = kxvmLibSplitName(text);
    // A file may have brackets in its name, too.
    std::error_code error;
    const bool isFile = !entry || std::filesystem::is_regular_file(text, error);
    const HWND window = isFile ? OpenFile(text) : OpenEntry(*entry);
    if (window) kxlibNoteRecentObject(text);
    return window;
}

HWND kxsysOpenObject(KX_APPRECORD*, const PZV_OPENREQUEST& request) {
    return OpenWith(request);
}
