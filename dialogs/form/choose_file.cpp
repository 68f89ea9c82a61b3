#include "dialogs/form/choose_file.h"

#include "resources/resources.h"
#include "resources/texts.h"
#include "runtime/runtime.h"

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

WPARAM pzvFormOfText(const std::string& path) {
    constexpr WPARAM kPlainText = 1, kRichText = 3;
    return kxvmHasExtension(path, ".rtf") ? kRichText : kPlainText;
}
