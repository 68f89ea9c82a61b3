#include "dialogs/form/choose_file.h"

#include "painter/object/titles.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "runtime/drawing/picture_files.h"
#include "runtime/library/library.h"
#include "runtime/runtime.h"

namespace {

// One that has a file already keeps its form.
std::string ProposedFile(const PZV_PAINTER& painter) {
    if (painter.boundToFile) return painter.objectName;
    const auto name = kxvmLibSplitName(painter.objectName);
    return name ? pzvWithoutExtension(name->entry) : std::string();
}

}  // namespace

std::optional<std::string> pzvChooseReportFile(const PZV_PAINTER& painter, PZV_FILEUSE use) {
    const bool saves = use == PZV_FILEUSE::SAVE;
    OPENFILENAME request;
    request.hwndOwner = painter.documentWindow;
    request.lpstrFilter = LoadString(zvResources(), texts::kObjectFiles);
    if (saves) request.lpstrFilter += LoadString(zvResources(), texts::kXmlFiles);
    request.lpstrTitle = LoadString(zvResources(), texts::kChooseFile);
    if (saves) request.lpstrFile = ProposedFile(painter);
    request.lpstrDefExt = "qrf";
    request.Flags = saves ? OFN_OVERWRITEPROMPT : OFN_FILEMUSTEXIST;
    const bool isChosen = saves ? GetSaveFileName(&request) : GetOpenFileName(&request);
    return isChosen ? std::optional(request.lpstrFile) : std::nullopt;
}

std::optional<std::string> pzvChoosePicture(HWND owner) {
    OPENFILENAME request;
    request.hwndOwner = owner;
    request.lpstrFilter = std::string(KXVM_PICTUREFILES) + "All Files\t*\t";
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

WPARAM pzvFormOfText(const std::string& path) {
    constexpr WPARAM kPlainText = 1, kRichText = 3;
    return kxvmHasExtension(path, ".rtf") ? kRichText : kPlainText;
}
