#include "painter/object/titles.h"

#include <algorithm>
#include <filesystem>

#include "engine/property/letter_case.h"
#include "host/host_name.h"
#include "painter/object/messages.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "runtime/files/extension.h"
#include "runtime/library/library.h"

namespace {

// An entry's library stands behind its name, because others may hold an entry of that name too.
struct ShownName {
    std::string name;
    std::string library;
};
ShownName NameOf(const PZV_PAINTER& painter) {
    if (painter.objectName.empty()) return {pzvUntitledName(), {}};
    if (painter.boundToFile) return {painter.objectName, {}};
    const auto entry = kxvmLibSplitName(painter.objectName);
    if (!entry || painter.isNew)
        return {zve::lowerCase(painter.fileName.empty() ? pzvUntitledName() : painter.fileName), {}};
    return {zve::lowerCase(pzvWithoutExtension(entry->entry)), entry->library};
}

std::string InBrackets(const std::string& text) {
    return text.empty() ? std::string() : " (" + text + ")";
}

}  // namespace

std::string pzvWithoutExtension(std::string_view entry) {
    return std::string(entry.substr(0, entry.find('.')));
}

std::string pzvUntitledName() {
    return LoadString(zvResources(), texts::kUntitledObject);
}

std::string pzvObjectName(const PZV_PAINTER& painter) {
    // What else stands behind a dot belongs to the name.
    const auto ofFile = [](const std::filesystem::path& path) {
        constexpr std::string_view kExtensions[] = {".srz", ".qrf", ".xml"};
        const bool hasAny = std::ranges::any_of(kExtensions, [&](std::string_view extension) {
            return kxvmHasExtension(path.string(), extension);
        });
        return (hasAny ? path.stem() : path.filename()).string();
    };
    if (painter.boundToFile) return ofFile(painter.objectName);
    const auto entry = painter.isNew ? std::nullopt : kxvmLibSplitName(painter.objectName);
    return entry ? pzvWithoutExtension(entry->entry) : ofFile(painter.fileName);
}

std::string pzvDocumentTitle(const PZV_PAINTER& painter, bool modified) {
    if (painter.heldByContainer) return pzvFormatFromId(texts::kReportIn, {painter.objectName});
    const ShownName shown = NameOf(painter);
    const std::string mark = modified ? " *" : "";
    if (painter.boundToFile) return painter.title + " - " + shown.name + mark;
    const auto host = painter.registry->QueryService<IKX_HostName>();
    return shown.name + mark + InBrackets(host ? host->GetHostName() : "") + InBrackets(shown.library) +
           " - " + painter.title;
}

std::string pzvMenuTitle(const PZV_PAINTER& painter, bool modified) {
    using std::filesystem::path;
    if (painter.heldByContainer) return pzvDocumentTitle(painter, modified);
    const ShownName shown = NameOf(painter);
    const std::string name = painter.boundToFile ? path(shown.name).filename().string() : shown.name;
    return name + (modified ? " *" : "") + InBrackets(path(shown.library).stem().string());
}

std::string pzvViewTitle(const PZV_PAINTER& painter, unsigned viewTextId) {
    const std::string shown =
        painter.heldByContainer ? pzvDocumentTitle(painter, false) : NameOf(painter).name;
    return LoadString(zvResources(), viewTextId) + " - " + shown;
}
