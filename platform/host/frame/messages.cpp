// Texts for the person, and the preferences.
#include "host/frame/program.h"
#include "host/frame/status_bar.h"
#include "runtime/runtime.h"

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

int kxsysMessageBoxById(KX_APPRECORD* app, HWND owner, std::string_view caption, UINT flags, HINSTANCE module,
                        unsigned textId, std::span<const std::string> arguments) {
    return MessageBox(owner ? owner
                      : app ? app->frameWindow
                            : nullptr,
                      kxsysFormat(LoadString(module, textId), arguments), caption, flags);
}

int kxsysProfileGetInt(KX_APPRECORD* app, std::string_view section, std::string_view key, int defaultValue) {
    const std::string text = kxsysProfileGetString(app, section, key, "");
    char* end = nullptr;
    const long value = std::strtol(text.c_str(), &end, 10);
    return end == text.c_str() ? defaultValue : static_cast<int>(value);
}

std::string kxsysProfileGetString(KX_APPRECORD*, std::string_view section, std::string_view key,
                                  std::string_view defaultText) {
    return kxvmProfileReadString(section, key, defaultText);
}

bool kxsysProfileSetString(KX_APPRECORD*, std::string_view section, std::string_view key,
                           std::string_view text) {
    return kxvmProfileSetString(section, key, text);
}
