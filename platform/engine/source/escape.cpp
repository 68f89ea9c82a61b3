#include "engine/source/escape.h"

#include "engine/engine.h"

namespace zve {
namespace {

// What stands behind the tilde for each character.
constexpr std::string_view kEscaped = "~\"'\t\r\n";
constexpr std::string_view kForms = "~\"'trn";

}  // namespace

void appendEscaped(std::string& out, std::string_view text) {
    for (;;) {
        const std::size_t special = text.find_first_of("\"~");
        out.append(text.substr(0, special));
        if (special == std::string_view::npos) return;
        out += '~';
        out += text[special];
        text.remove_prefix(special + 1);
    }
}

std::string escapeQuoted(std::string_view text) {
    std::string out;
    out.reserve(text.size() + 8);
    appendEscaped(out, text);
    return out;
}

std::string unescapeQuoted(std::string_view text) {
    std::string out;
    out.reserve(text.size());
    for (;;) {
        const std::size_t tilde = text.find('~');
        out.append(text.substr(0, tilde));
        if (tilde == std::string_view::npos) return out;
        text.remove_prefix(tilde + 1);
        const std::size_t form = text.empty() ? std::string_view::npos : kForms.find(text.front());
        if (form == std::string_view::npos) {
            out += '~';
            continue;
        }
        out += kEscaped[form];
        text.remove_prefix(1);
    }
}

std::string escapeLine(std::string_view text) {
    std::string out;
    for (char c : text) {
        const std::size_t form = kEscaped.find(c);
        if (form == std::string_view::npos)
            out += c;
        else
            out.append({'~', kForms[form]});
    }
    return out;
}

std::size_t findSeparator(std::string_view escaped) {
    // A tilde takes the character after it along, so "~~t" holds no separator.
    for (std::size_t tilde = escaped.find('~'); tilde != std::string_view::npos && tilde + 1 < escaped.size();
         tilde = escaped.find('~', tilde + 2))
        if (escaped[tilde + 1] == 't') return tilde;
    return std::string_view::npos;
}

}  // namespace zve

std::string zveEscapeText(std::string_view text) {
    return zve::escapeQuoted(text);
}

std::string zveUnescapeText(std::string_view text) {
    return zve::unescapeQuoted(text);
}
