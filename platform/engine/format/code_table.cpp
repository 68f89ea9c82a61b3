#include "engine/format/code_table.h"

#include <algorithm>

#include "ascii/ascii.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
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

namespace {

// Tells whether an entry may be meant by the text.
auto shownAs(std::span<const Code> codes, std::string_view text) {
    const bool isSpelledSo = std::ranges::find(codes, text, &Code::display) != codes.end();
    return [isSpelledSo, name = isSpelledSo ? std::string(text) : asLookedFor(text)](const Code& code) {
        return isSpelledSo ? code.display == name : asLookedFor(code.display) == name;
    };
}

}  // namespace

const Code* codeShownAs(std::span<const Code> codes, std::string_view text) {
    const auto code = std::ranges::find_if(codes, shownAs(codes, text));
    return code == codes.end() ? nullptr : &*code;
}

std::vector<Code> codesShownAs(std::span<const Code> codes, std::string_view text) {
    std::vector<Code> meant;
    std::ranges::copy_if(codes, std::back_inserter(meant), shownAs(codes, text));
    return meant;
}

bool isWithoutZeros(std::string_view typed, std::string_view code) {
    const std::size_t last = std::max<std::size_t>(code.size(), 1) - 1;  // people type it also where it is 0
    const std::size_t zeros = std::min(code.find_first_not_of('0'), last);
    return zeros && std::ranges::all_of(typed, ascii::isDigit) && code.substr(zeros) == typed;
}

std::string withAccentsOf(std::span<const Code> codes, const std::string& typed) {
    const std::string sought = asLookedFor(typed);
    const Code* found = nullptr;
    for (const Code& code : codes) {
        const auto match = findWithoutAccents(sought, asLookedFor(code.display));
        if (!match || !match->isAll) continue;
        if (found && found->display != code.display) return typed;
        found = &code;
    }
    return found ? found->display : typed;
}

namespace {

bool isNumber(std::string_view text) {
    const bool isOfDigits = !text.empty() && std::ranges::all_of(text, ascii::isDigit);  // however long
    return isOfDigits || !isNull(writtenValue(text, Type::Decimal));
}

bool hasZeros(std::string_view code) {
    return code.size() > 1 && code[0] == '0' && ascii::isDigit(code[1]);
}

// What is stored with zeros before it is a code by itself, which people know.
bool isOtherKey(const Code& code) {
    const std::string& key = code.stored();
    const bool isName = std::ranges::any_of(code.display, isLetter);  // long lists have thousands
    if (key == code.display || hasZeros(key) || isName || !isNumber(code.display)) return false;
    const Value stored = numberFromPlainText(key);
    return !isNull(stored) &&
           compare(stored, writtenValue(code.display, Type::Decimal)) != std::strong_ordering::equal;
}

// Lists come from other countries, too: in Germany "$1,000" is no dollar.
bool mayPartThousands(std::string_view number) {
    constexpr std::string_view kDigits = "0123456789";
    const std::size_t first = number.find_first_of(kDigits);
    const std::size_t sign = number.find(formatSettings().decimalPoint, std::min(first, number.size()));
    if (sign == number.npos || number[first] == '0') return false;
    const std::size_t end = std::min(number.find_first_not_of(kDigits, sign + 1), number.size());
    return sign - first <= 3 && end - sign == 4;
}

// The one entry that shows the number, however it is written there. Zeros are a part of codes.
const Code* codeOfNumber(std::span<const Code> codes, std::string_view typed) {
    const Value number = hasZeros(typed) ? Value() : writtenValue(typed, Type::Decimal);
    if (isNull(number) || !hidesKeys(codes)) return nullptr;
    const Code* found = nullptr;
    for (const Code& code : codes) {
        const bool isIt =
            !hasZeros(code.display) && !mayPartThousands(code.display) &&
            compare(writtenValue(code.display, Type::Decimal), number) == std::strong_ordering::equal;
        if (isIt && found && found->display != code.display) return nullptr;
        if (isIt) found = &code;
    }
    return found;
}

}  // namespace

bool hidesKeys(std::span<const Code> codes) {
    return 2 * std::ranges::count_if(codes, isOtherKey) > std::ssize(codes);
}

std::string asInList(std::span<const Code> codes, const std::string& typed) {
    if (codeShownAs(codes, typed)) return typed;
    const auto code =
        std::ranges::find_if(codes, [&](const Code& each) { return isWithoutZeros(typed, each.display); });
    if (code != codes.end()) return code->display;
    const Code* const same = codeOfNumber(codes, typed);
    return same ? same->display : typed;
}

bool isUnknownNumber(std::span<const Code> codes, std::string_view called) {
    return isNumber(called) && !codeShownAs(codes, called) && hidesKeys(codes);
}

bool isHiddenKey(std::span<const Code> codes, std::string_view called) {
    if (!isUnknownNumber(codes, called)) return false;
    const Value number = writtenValue(called, Type::Decimal);
    return std::ranges::any_of(codes, [&](const Code& each) {
        return compare(numberFromPlainText(each.stored()), number) == std::strong_ordering::equal;
    });
}

bool isNameOfSeveral(std::span<const Code> codes, std::string_view text) {
    const auto isMeant = shownAs(codes, text);
    const auto first = std::ranges::find_if(codes, isMeant);
    return std::any_of(first, codes.end(),
                       [&](const Code& each) { return each.stored() != first->stored() && isMeant(each); });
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
