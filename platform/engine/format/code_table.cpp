#include "engine/format/code_table.h"

#include <algorithm>

#include "engine/property/letters.h"

namespace zve {

std::vector<Code> parseCodeTable(std::string_view values) {
    std::vector<Code> codes;
    Code code;
    const auto endCode = [&] {
        if (code.hasData || !code.display.empty()) codes.push_back(code);
        code = {};
    };
    for (std::size_t i = 0; i < values.size(); ++i) {
        const char c = values[i];
        const bool doubled = c == '/' && i + 1 < values.size() && values[i + 1] == '/';
        if (c == '/' && !doubled) {
            endCode();
        } else if (c == '\t' && !code.hasData) {
            code.hasData = true;
        } else {
            (code.hasData ? code.data : code.display) += c;
            i += doubled;
        }
    }
    endCode();
    return codes;
}

// Behind the "/" of a pair, or at the very start, a display text that begins with one would read otherwise.
void appendCodeText(std::string& values, std::string_view text) {
    if (text.starts_with('/') && !values.ends_with('\t')) values += ' ';
    for (const char c : text) values.append(c == '/' ? 2 : 1, c);
}

const Code* codeShownAs(std::span<const Code> codes, std::string_view text) {
    auto code = std::ranges::find(codes, text, &Code::display);
    if (code == codes.end())
        code = std::ranges::find_if(codes, [plain = asLookedFor(text)](const Code& each) {
            return asLookedFor(each.display) == plain;
        });
    return code == codes.end() ? nullptr : &*code;
}

std::string codeTableText(const std::vector<Code>& codes) {
    std::string values;
    for (const Code& code : codes) {
        appendCodeText(values, code.display);
        if (code.hasData) values += '\t';
        appendCodeText(values, code.data);
        values += '/';
    }
    return values;
}

}  // namespace zve
