#include "dialogs/form/pickers.h"

#include "painter/object/messages.h"
#include "resources/resources.h"
#include "resources/texts.h"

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
