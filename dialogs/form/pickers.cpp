#include "dialogs/form/pickers.h"

#include "painter/object/messages.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "runtime/library/library.h"

namespace {

// False, after a message, when there is no such object.
bool CanRead(const PZV_PAINTER& painter, const PZV_OPENREQUEST& chosen) {
    if (chosen.entryName.empty()) return true;
    const KX_LIBRARYPTR library = kxvmLibOpen(chosen.path);
    if (!library) {
        pzvMessageFromId(painter, nullptr, MB_ICONEXCLAMATION, texts::kCannotOpenLibrary, {chosen.path});
        return false;
    }
    if (kxvmLibEntryInfo(*library, chosen.entryName + ".srz")) return true;
    pzvMessageFromId(painter, nullptr, MB_ICONEXCLAMATION, texts::kCannotOpenEntry,
                     {chosen.entryName, chosen.path});
    return false;
}

}  // namespace

std::optional<std::string> pzvSelectLibraryEntry(const PZV_PAINTER& painter) {
    while (const auto chosen = kxlibSelectEntryDialog(painter.app, painter.designWindow))
        if (CanRead(painter, *chosen))
            return chosen->entryName.empty() ? chosen->path
                                             : kxvmLibJoinName(chosen->path, chosen->entryName);
    return std::nullopt;
}

std::optional<std::string> pzvChooseReportFile(const PZV_PAINTER& painter, bool saves) {
    OPENFILENAME request;
    request.hwndOwner = painter.designWindow;
    request.lpstrFilter = LoadString(zvResources(), texts::kObjectFiles);
    if (saves) request.lpstrFilter += LoadString(zvResources(), texts::kXmlSourceFiles);
    request.lpstrTitle = LoadString(zvResources(), texts::kChooseFile);
    request.lpstrDefExt = "qrf";
    request.Flags = saves ? OFN_OVERWRITEPROMPT : OFN_FILEMUSTEXIST;
    const bool chosen = saves ? GetSaveFileName(&request) : GetOpenFileName(&request);
    return chosen ? std::optional(request.lpstrFile) : std::nullopt;
}

std::optional<std::string> pzvChoosePicture(HWND owner) {
    OPENFILENAME request;
    request.hwndOwner = owner;
    request.Flags = OFN_FILEMUSTEXIST;
    return GetOpenFileName(&request) ? std::optional(request.lpstrFile) : std::nullopt;
}

std::optional<std::string> pzvChooseInsertFile(HWND owner) {
    OPENFILENAME request;
    request.hwndOwner = owner;
    request.lpstrFilter = LoadString(zvResources(), texts::kRichTextFiles);
    request.lpstrTitle = LoadString(zvResources(), texts::kChooseFile);
    request.lpstrDefExt = "rtf";
    request.Flags = OFN_FILEMUSTEXIST;
    return GetOpenFileName(&request) ? std::optional(request.lpstrFile) : std::nullopt;
}
