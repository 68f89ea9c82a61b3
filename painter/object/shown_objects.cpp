#include "painter/object/shown_objects.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

#include "ascii/ascii.h"
#include "control/control.h"
#include "engine/iterator/edit_style.h"
#include "engine/iterator/lists.h"
#include "engine/property/letter_case.h"
#include "engine/source/writer.h"
#include "painter/object/compiled.h"
#include "painter/object/messages.h"
#include "painter/object/titles.h"
#include "resources/texts.h"
#include "runtime/files/extension.h"
#include "runtime/library/library.h"
#include "runtime/runtime.h"

namespace {

struct Shown {
    std::string name;
    std::vector<std::string> libraries{};  // where it is looked for; of a picture none
    std::string folder{};                  // of the object that shows it as a picture
    bool isPicture = false;
    bool isMissing = false;  // none of them has it, or it can't be read
    std::string library{};   // that has it
};

void Add(Shown added, std::vector<Shown>& shown) {
    const auto isSame = [&](const Shown& other) {
        return other.isPicture == added.isPicture && other.libraries == added.libraries &&
               other.folder == added.folder && zve::sameName(other.name, added.name);
    };
    if (!added.name.empty() && std::ranges::none_of(shown, isSame)) shown.push_back(std::move(added));
}

void AddShownBy(const ZVE_OBJECT& object, PZV_WITHIN which, std::vector<Shown>& shown) {
    for (const zve::Element& element : object.object.elements) {
        const PZV_COMPILED kept(which == PZV_WITHIN::ALL ? nullptr : zveKeptReport(object, element));
        if (kept) {
            zveSetLibraryList(kept.get(), object.libraries);
            kept->folder = object.folder;
            AddShownBy(*kept, which, shown);
        } else if (which == PZV_WITHIN::ALL || !zveKeepsList(object, element)) {
            Add({std::string(element.value("dataobject")), object.libraries}, shown);
            Add({std::string(zve::givenName(element.value("ddzv.name"))), object.libraries}, shown);
        }
        const bool hasFile = !element.flag("defaultpicture") && element.expression("filename").empty();
        if (hasFile)
            Add({.name = std::string(element.value("filename")), .folder = object.folder, .isPicture = true},
                shown);
    }
}

// Also what the others show in turn.
std::vector<Shown> ShownBy(const ZVE_OBJECT& object, PZV_WITHIN which) {
    std::vector<Shown> shown;
    AddShownBy(object, which, shown);
    for (std::size_t i = 0; i < shown.size(); ++i) {
        if (shown[i].isPicture) {
            shown[i].isMissing = !kxvmPictureIsThere(kxvmPictureBeside(shown[i].folder, shown[i].name));
            continue;
        }
        const PZV_COMPILED found(zveCreateFromLibrary(shown[i].libraries, shown[i].name));
        shown[i].isMissing = !found;
        if (!found) continue;
        shown[i].library = found->libraries.front();
        AddShownBy(*found, which, shown);
    }
    if (which == PZV_WITHIN::PICTURES) std::erase_if(shown, [](const Shown& one) { return !one.isPicture; });
    return shown;
}

std::string Listed(const std::vector<std::string>& names) {
    std::string list;
    for (const std::string& name : names) list += (list.empty() ? "" : ", ") + name;
    return list;
}

// What people know already, for each document: they are told once. Names are in small letters.
std::map<HWND, std::set<std::string>>& Told() {
    static std::map<HWND, std::set<std::string>> told;
    return told;
}

void Tell(HWND document, const std::string& caption, const std::vector<Shown>& shown, unsigned ofObjects,
          unsigned ofPictures) {
    std::vector<std::string> objects, pictures;
    for (const Shown& one : shown) {
        std::vector<std::string>& names = one.isPicture ? pictures : objects;
        if (std::ranges::find(names, one.name) == names.end()) names.push_back(one.name);
    }
    std::string text;
    if (!objects.empty()) text = pzvFormatFromId(ofObjects, {Listed(objects)});
    if (!pictures.empty())
        text += (text.empty() ? "" : "\r\n\r\n") + pzvFormatFromId(ofPictures, {Listed(pictures)});
    if (!text.empty()) MessageBox(document, text, caption, MB_ICONEXCLAMATION);
}

std::vector<std::string> BeforeTheProgramsOwn(std::vector<std::string> libraries) {
    for (const std::string& path : kxvmLibListGet())
        if (std::ranges::find(libraries, path) == libraries.end()) libraries.push_back(path);
    return libraries;
}

std::string SourceOf(const Shown& shown) {
    const PZV_COMPILED found(zveCreateFromLibrary({&shown.library, 1}, shown.name));
    return found ? zve::writeObject(found->object) : std::string();
}

// To compile each object of a large library would take long.
bool MayGiveValues(std::string_view source) {
    constexpr std::string_view kGiven = "nest_arguments";
    const auto isSame = [](char one, char other) { return ascii::toLower(one) == other; };
    return !std::ranges::search(source, kGiven, isSame).empty();
}

bool GivesValues(const ZVE_OBJECT& object, const std::string& library, const std::string& entry) {
    const auto isGiven = [&](const zve::Element& element) {
        return !zve::listTexts(element.value("nest_arguments")).empty() &&
               zve::sameName(pzvWithoutExtension(element.value("dataobject")), entry);
    };
    if (std::ranges::none_of(object.object.elements, isGiven)) return false;
    const auto found = kxvmLibListFind(entry + ".srz", pzvLibrariesFor(object));
    return found && pzvIsSameLibrary(*found, library);
}

}  // namespace

std::vector<std::string> pzvLibrariesFor(const ZVE_OBJECT& object) {
    return BeforeTheProgramsOwn(object.libraries);
}

std::vector<std::string> pzvLibrariesFor(const PZV_PAINTER& painter) {
    return BeforeTheProgramsOwn(painter.libraries);
}

bool pzvIsSameLibrary(const std::string& one, const std::string& other) {
    std::error_code error;
    return std::filesystem::equivalent(one, other, error) || error;
}

bool pzvShowsEntry(const ZVE_OBJECT& object, const std::string& library, const std::string& entry) {
    return std::ranges::any_of(ShownBy(object, PZV_WITHIN::UNKEPT), [&](const Shown& shown) {
        return !shown.isMissing && zve::sameName(shown.name, entry) &&
               pzvIsSameLibrary(library, shown.library);
    });
}

std::string pzvEndlessReportText(const std::string& entry) {
    return "Report " + entry + " would contain itself.";
}

bool pzvIsReportFile(const std::string& path) {
    return !kxvmHasExtension(path, ".srz") && !kxvmHasExtension(path, ".xml");
}

PZV_WITHIN pzvNotStoredIn(const std::string& name, bool isFile) {
    return isFile && pzvIsReportFile(name) ? PZV_WITHIN::PICTURES : PZV_WITHIN::UNKEPT;
}

void pzvTellMissingObjects(HWND document, const std::string& caption, const ZVE_OBJECT& object,
                           PZV_WITHIN which) {
    std::map<HWND, std::set<std::string>>& told = Told();
    std::erase_if(told, [](const auto& known) { return !IsWindow(known.first); });
    std::vector<Shown> missing = ShownBy(object, which);
    std::erase_if(missing, [&](const Shown& shown) {
        return !shown.isMissing || !told[document].insert(zve::lowerCase(shown.name)).second;
    });
    Tell(document, caption, missing, texts::kMissingObjects, texts::kMissingPictures);
}

void pzvForgetMissingObjects(HWND document) {
    Told().erase(document);
}

bool pzvTellOtherObjects(HWND document, const std::string& caption, const ZVE_OBJECT& object,
                         const std::vector<std::string>& formerLibraries) {
    const PZV_COMPILED before(zveCopyObject(&object));
    zveSetLibraryList(before.get(), formerLibraries);
    std::vector<Shown> formers = ShownBy(*before, PZV_WITHIN::ALL);
    std::vector<Shown> others = ShownBy(object, PZV_WITHIN::ALL);
    const auto isNone = [](const Shown& shown) { return shown.isPicture || shown.isMissing; };
    std::erase_if(formers, isNone);
    std::erase_if(others, [&](const Shown& shown) {
        if (isNone(shown)) return true;
        const auto isCalledSo = [&](const Shown& former) { return zve::sameName(former.name, shown.name); };
        const auto isSame = [&](const Shown& former) {
            return isCalledSo(former) &&
                   (former.library == shown.library || SourceOf(former) == SourceOf(shown));
        };
        return std::ranges::none_of(formers, isCalledSo) || std::ranges::any_of(formers, isSame);
    });
    Tell(document, caption, others, texts::kOtherObjects, texts::kMissingPictures);
    return !others.empty();
}

void pzvTellNeededObjects(HWND document, const std::string& caption, const ZVE_OBJECT& object,
                          PZV_WITHIN which) {
    Tell(document, caption, ShownBy(object, which), texts::kNeededObjects, texts::kNeededPictures);
}

void pzvTellWhoGivesValues(HWND document, const std::string& caption, const std::string& library,
                           const std::string& entry) {
    std::vector<Shown> givers;
    std::string path;
    KX_LIBRARYPTR open;
    for (const KX_LISTEDENTRY& listed : kxvmLibListEntries(".srz", BeforeTheProgramsOwn({library}))) {
        if (listed.library != path) open = kxvmLibOpen(path = listed.library);
        const auto source = open ? kxvmLibEntryRead(*open, listed.name + ".srz") : std::nullopt;
        if (!source || !MayGiveValues(*source)) continue;
        const PZV_COMPILED object(zveCreateFromLibrary({&path, 1}, listed.name));
        if (object && GivesValues(*object, library, entry)) givers.push_back({listed.name});
    }
    Tell(document, caption, givers, texts::kGivenByPlace, texts::kMissingPictures);
}
