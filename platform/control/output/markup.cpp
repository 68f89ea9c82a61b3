#include "control/output/markup.h"

#include "runtime/runtime.h"

namespace control {

std::string EscapedMarkup(std::string_view text) {
    std::string html;
    for (const char c : text) {
        switch (c) {
            case '&':
                html += "&amp;";
                break;
            case '<':
                html += "&lt;";
                break;
            case '>':
                html += "&gt;";
                break;
            case '"':
                html += "&quot;";
                break;
            case '\n':
                html += "<br>";
                break;
            case '\r':
                break;
            default:
                html += c;
        }
    }
    return html;
}

std::string MarkupColor(DWORD number) {
    const COLORREF color = kxvmColorTranslate(number);
    constexpr char kDigits[] = "0123456789abcdef";
    std::string text = "#";
    for (const BYTE part : {GetRValue(color), GetGValue(color), GetBValue(color)})
        text += {kDigits[part >> 4], kDigits[part & 15]};
    return text;
}

}  // namespace control
