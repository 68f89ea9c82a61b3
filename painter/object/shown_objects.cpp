#include "painter/object/shown_objects.h"

#include <algorithm>
#include <map>
#include <set>

#include "engine/property/letter_case.h"
#include "painter/object/compiled.h"
#include "painter/object/messages.h"
#include "resources/texts.h"
#include "runtime/library/library.h"

namespace {

constexpr zve::PropertyId kNamesObject[] = {"dataobject", "ddzv.name"};

void AddShownBy(const ZVE_OBJECT& object, std::vector<PZV_OBJECTWITHIN>& shown) {
    for (const zve::Element& element : object.object.elements)
        for (const zve::PropertyId property : kNamesObject) {
            if (!element.has(property)) continue;
            const std::string name(element.value(property));
            const auto isSame = [&](const PZV_OBJECTWITHIN& other) {
                return zve::sameName(other.name, name);
            };
            if (!name.empty() && std::ranges::none_of(shown, isSame)) shown.push_back({name});
        }
}

std::string Listed(const std::vector<std::string>& names) {
    std::string list;
    for (const std::string& name : names) list += (list.empty() ? "" : ", ") + name;
    return list;
}

// By document, in small letters.
std::map<HWND, std::set<std::string>>& Told() {
    static std::map<HWND, std::set<std::string>> told;
    return told;
}

void Tell(HWND document, const std::string& caption, unsigned textId, const std::vector<std::string>& names) {
    if (names.empty()) return;
    MessageBox(document, pzvFormatFromId(textId, {Listed(names)}), caption, MB_ICONEXCLAMATION);
}

}  // namespace

std::vector<std::string> pzvLibrariesFor(const ZVE_OBJECT& object) {
    std::vector<std::string> libraries = object.libraries;
    for (const std::string& path : kxvmLibListGet())
        if (std::ranges::find(libraries, path) == libraries.end()) libraries.push_back(path);
    return libraries;
}

std::vector<std::string> pzvLibrariesFor(const PZV_PAINTER& painter) {
    return pzvLibrariesFor(*painter.object->source);
}

std::vector<PZV_OBJECTWITHIN> pzvShownObjects(const ZVE_OBJECT& object) {
    std::vector<PZV_OBJECTWITHIN> shown;
    AddShownBy(object, shown);
    for (std::size_t i = 0; i < shown.size(); ++i) {
        const PZV_COMPILED found(zveCreateFromLibrary(object.libraries, shown[i].name));
        shown[i].isMissing = !found;
        if (found) AddShownBy(*found, shown);
    }
    return shown;
}

void pzvTellMissingObjects(HWND document, const std::string& caption, const ZVE_OBJECT& object) {
    std::map<HWND, std::set<std::string>>& told = Told();
    std::erase_if(told, [](const auto& known) { return !IsWindow(known.first); });
    std::vector<std::string> missing;
    for (const PZV_OBJECTWITHIN& shown : pzvShownObjects(object))
        if (shown.isMissing && told[document].insert(zve::lowerCase(shown.name)).second)
            missing.push_back(shown.name);
    Tell(document, caption, texts::kMissingObjects, missing);
}

void pzvForgetMissingObjects(HWND document) {
    Told().erase(document);
}

void pzvTellNeededObjects(HWND document, const std::string& caption, const ZVE_OBJECT& object) {
    std::vector<std::string> needed;
    for (const PZV_OBJECTWITHIN& shown : pzvShownObjects(object)) needed.push_back(shown.name);
    Tell(document, caption, texts::kNeededObjects, needed);
}
