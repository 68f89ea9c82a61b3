#include "host/frame/program.h"
#include "host/frame/status_bar.h"

std::string kxsysFormat(std::string_view format, std::span<const std::string> arguments) {
    constexpr std::string_view kPlaces[] = {"%%", "%s", "%d", "%ld", "%u", "%c"};
    std::string text;
    std::size_t used = 0;
    while (!format.empty()) {
        std::size_t length = 1;
        for (const std::string_view place : kPlaces)
            if (format.starts_with(place)) length = place.size();
        if (length == 1)
            text += format[0];
        else if (format[1] == '%')
            text += '%';
        else if (used < arguments.size())
            text += arguments[used++];
        format.remove_prefix(length);
    }
    return text;
}

void kxsysMessageById(KX_APPRECORD*, HINSTANCE module, unsigned textId, unsigned flags,
                      std::span<const std::string> arguments) {
    host::ShowStatusMessage(kxsysFormat(LoadString(module, textId), arguments), flags);
}

bool kxsysShowWarningAgain(KX_APPRECORD*) {
    const host::DocumentPointer document = host::ActiveDocument();
    if (!document || !host::HasWarning(*document)) return false;
    host::ShowStatusOf(document);
    return true;
}

int kxsysMessageBoxById(KX_APPRECORD* app, HWND owner, std::string_view caption, UINT flags, HINSTANCE module,
                        unsigned textId, std::span<const std::string> arguments) {
    return MessageBox(owner ? owner
                      : app ? app->frameWindow
                            : nullptr,
                      kxsysFormat(LoadString(module, textId), arguments), caption, flags);
}
