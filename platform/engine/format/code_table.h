// Code tables, by which a column shows one text and stores another. They are written display TAB data /
// display TAB data …, where a "/" within a text is doubled.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace zve {

struct Code {
    std::string display;
    std::string data;
    bool hasData = false;  // false: the entry is a text without a TAB
    const std::string& stored() const { return hasData ? data : display; }
};
std::vector<Code> parseCodeTable(std::string_view values);
// The entry that a person means by its text, in letters of any case where none is spelled so. Null: there is
// none.
const Code* codeShownAs(std::span<const Code> codes, std::string_view text);
// All of them: people may have the same name.
std::vector<Code> codesShownAs(std::span<const Code> codes, std::string_view text);
// People leave out the zeros before a code such as 00417. Whoever types some of them means another code.
bool isWithoutZeros(std::string_view typed, std::string_view code);
// What is typed, as the entry is called that means it: 37 for 000037 and, where keys are hidden, 5 for $5.00.
std::string asInList(std::span<const Code> codes, const std::string& typed);
// What is typed, with the accents of the one entry that is called so without them.
std::string withAccentsOf(std::span<const Code> codes, const std::string& typed);
// Whether most entries are called by numbers, as 00000069, and have others behind them, as 333. Whoever types
// a number there means one that he sees: a key would be quite another entry.
bool hidesKeys(std::span<const Code> codes);
// Whether what is typed, called as in the list, is a number that such a list doesn't show.
bool isUnknownNumber(std::span<const Code> codes, std::string_view called);
// Whether one of its entries has it as its key, so that no cell shows it.
bool isHiddenKey(std::span<const Code> codes, std::string_view called);
// Whether entries with other data are called so, too.
bool isNameOfSeveral(std::span<const Code> codes, std::string_view text);
std::string codeTableText(const std::vector<Code>& codes);
void appendCodeText(std::string& values, std::string_view text);  // one of its texts

}  // namespace zve
