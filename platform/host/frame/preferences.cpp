#include <cstdlib>

#include "host/frame.h"
#include "runtime/runtime.h"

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
