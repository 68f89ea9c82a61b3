#include "control/output/html_markup.h"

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

std::string EscapedUrl(std::string_view part) {
    constexpr std::string_view kPlain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";
    constexpr char kDigits[] = "0123456789ABCDEF";
    std::string escaped;
    for (const char c : part) {
        const auto byte = static_cast<unsigned char>(c);
        if (kPlain.find(c) != std::string_view::npos)
            escaped += c;
        else
            escaped.append({'%', kDigits[byte >> 4], kDigits[byte & 15]});
    }
    return escaped;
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
