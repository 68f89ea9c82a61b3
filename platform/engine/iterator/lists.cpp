#include "engine/iterator/lists.h"

#include "engine/engine.h"

#include <algorithm>
#include <iterator>

#include "engine/property/letter_case.h"
#include "engine/source/escape.h"
#include "engine/source/parser.h"
#include "engine/source/scanner.h"

namespace zve {
namespace {

// Cuts a sort text into words, quoted texts, comments, parenthesised parts and single characters.
class SortScanner {
  public:
    explicit SortScanner(std::string_view text) : text_(text) {}

    bool atEnd() const { return at_ >= text_.size(); }
    std::size_t position() const { return at_; }

    std::string_view next() {
        const std::size_t begin = at_;
        for (int open = 0; !atEnd();) {
            const char c = text_[at_];
            if (c == '(') ++open;
            if (c == ')') --open;
            skipOne();
            if (open <= 0) break;
        }
        return text_.substr(begin, at_ - begin);
    }

  private:
    void skipOne() {
        const char first = text_[at_];
        if (first == '"' || first == '\'') {
            Scanner quoted(text_.substr(at_ + 1));
            quoted.quoted(first);
            at_ += 1 + quoted.position();
        } else if (text_.substr(at_, 2) == "/*") {
            const std::size_t end = text_.find("*/", at_ + 2);
            at_ = end == text_.npos ? text_.size() : end + 2;
        } else if (isOfWord(first)) {
            while (!atEnd() && isOfWord(text_[at_])) ++at_;
        } else {
            ++at_;
        }
    }

    static bool isOfWord(char c) {
        return !isBlank(c) && std::string_view("()\"',/").find(c) == std::string_view::npos;
    }

    std::string_view text_;
    std::size_t at_ = 0;
};

// Whether an expression can end with this part, comments apart.
bool endsValue(std::string_view part) {
    for (std::string_view word : {"and", "or", "not", "like", "in"})
        if (sameName(part, word)) return false;
    return std::string_view("+-*/^=<>").find(part.back()) == std::string_view::npos;
}

template <typename Code>
struct Word {
    std::string_view word;
    Code code;
};

template <typename Code, std::size_t Count>
Code codeOf(const Word<Code> (&words)[Count], std::string_view word, Code otherwise) {
    const auto* found =
        std::find_if(words, words + Count, [&](const auto& row) { return sameName(row.word, word); });
    return found == words + Count ? otherwise : found->code;
}

constexpr Word<std::uint8_t> kArgumentTypes[] = {
    {"number", 1},       {"numberlist", 2}, {"string", 3},   {"stringlist", 4}, {"datetime", 5},
    {"datetimelist", 6}, {"date", 7},       {"datelist", 8}, {"time", 9},       {"timelist", 10},
};

constexpr Word<ZVE_ARGUMENTSOURCE> kArgumentSources[] = {
    {"column", ZVE_ARGUMENTSOURCE::COLUMN},
    {"compute", ZVE_ARGUMENTSOURCE::COMPUTE},
    {"expression", ZVE_ARGUMENTSOURCE::EXPRESSION},
};

constexpr Word<ZVE_ARGUMENTDIRECTION> kArgumentDirections[] = {
    {"in", ZVE_ARGUMENTDIRECTION::IN},
    {"out", ZVE_ARGUMENTDIRECTION::OUT},
    {"inout", ZVE_ARGUMENTDIRECTION::INOUT},
};

template <typename Code, std::size_t Count>
std::string wordOf(const Word<Code> (&words)[Count], Code code) {
    return std::string(std::ranges::find(words, code, &Word<Code>::code)->word);
}

std::string methodValue(const ZVE_UPDATEMETHOD::Argument& argument) {
    if (argument.source == ZVE_ARGUMENTSOURCE::UNUSED) return "unused";
    std::string text =
        wordOf(kArgumentSources, argument.source) + "=(\"" + escapeQuoted(argument.value) + '"';
    if (argument.source == ZVE_ARGUMENTSOURCE::COLUMN)
        text +=
            (argument.originalValue ? ",orig," : ",new,") + wordOf(kArgumentDirections, argument.direction);
    return text + ')';
}

ZVE_UPDATEMETHOD::Argument methodArgument(const std::vector<ListEntry>& parts) {
    ZVE_UPDATEMETHOD::Argument argument;
    argument.name = parts[0].value;
    if (parts.size() < 2 || parts[1].key.empty()) return argument;
    argument.source = codeOf(kArgumentSources, parts[1].key, ZVE_ARGUMENTSOURCE::UNUSED);
    const std::vector<ListEntry> value = listEntries(parts[1].value);
    if (!value.empty()) argument.value = value[0].value;
    if (value.size() > 1) argument.originalValue = sameName(value[1].value, "orig");
    if (value.size() > 2)
        argument.direction = codeOf(kArgumentDirections, value[2].value, argument.direction);
    return argument;
}

}  // namespace

std::vector<ZVE_SORTKEY> parseSort(std::string_view sort) {
    std::vector<ZVE_SORTKEY> keys;
    std::size_t start = 0;
    bool isWhole = false;  // what stands since the start is an expression
    const auto endKey = [&](std::size_t end, std::size_t next, bool descending) {
        const std::string_view expression = trimmed(sort.substr(start, end - start));
        if (!expression.empty()) keys.push_back({std::string(expression), descending});
        start = next;
        isWhole = false;
    };
    for (SortScanner scanner(sort); !scanner.atEnd();) {
        const std::size_t begin = scanner.position();
        const std::string_view part = scanner.next();
        const std::size_t end = scanner.position();
        if (part == ",") {
            endKey(begin, end, false);
            continue;
        }
        const bool standsAlone = begin > start && isBlank(sort[begin - 1]) &&
                                 (end == sort.size() || isBlank(sort[end]) || sort[end] == ',');
        const bool isDirection = sameName(part, "a") || sameName(part, "d");
        if (standsAlone && isDirection && isWhole)
            endKey(begin, end, sameName(part, "d"));
        else if (!isBlank(part.front()) && !part.starts_with("/*"))
            isWhole = endsValue(part);
    }
    endKey(sort.size(), sort.size(), false);
    return keys;
}

std::vector<std::string> listTexts(std::string_view list) {
    std::vector<std::string> texts;
    for (ListEntry& entry : listEntries(list)) {
        if (entry.isList) {
            std::vector<ListEntry> inner = listEntries(entry.value);
            texts.push_back(inner.empty() ? std::string() : std::move(inner[0].value));
        } else {
            texts.push_back(std::move(entry.value));
        }
    }
    return texts;
}

std::vector<std::string> splitNames(std::string_view names) {
    std::vector<std::string> parts;
    while (!names.empty()) {
        const std::size_t comma = std::min(names.find(','), names.size());
        if (const std::string_view name = trimmed(names.substr(0, comma)); !name.empty())
            parts.emplace_back(name);
        names.remove_prefix(std::min(comma + 1, names.size()));
    }
    return parts;
}

void setCrosstabData(Element& table, const std::vector<std::string>& texts) {
    static constexpr PropertyId kData = "crosstabdata";
    std::erase_if(table.attributes, [](const Attribute& attribute) { return attribute.property == kData; });
    for (const std::string& text : texts) {
        Attribute& made = table.attributes.emplace_back();
        made.property = kData;
        made.index = static_cast<std::uint16_t>(&text - texts.data());
        made.form = Form::QUOTED;
        made.value = text;
    }
}

PZV_ARGLIST parseArguments(std::string_view list) {
    PZV_ARGLIST arguments;
    for (const ListEntry& entry : listEntries(list)) {
        const std::vector<ListEntry> parts = listEntries(entry.value);
        if (parts.size() == 2)
            arguments.entries.push_back(
                {parts[0].value, codeOf(kArgumentTypes, parts[1].value, std::uint8_t(0))});
    }
    return arguments;
}

std::string argumentGrid(std::string_view list) {
    std::string grid;
    for (const PZV_ARGLIST::Entry& entry : parseArguments(list).entries) {
        const auto* type = std::ranges::find(kArgumentTypes, entry.type, &Word<std::uint8_t>::code);
        if (type == std::end(kArgumentTypes)) continue;
        if (!grid.empty()) grid += '|';
        grid += entry.name + '|' + std::string(type->word);
    }
    return grid;
}

std::string argumentList(const PZV_ARGLIST& arguments) {
    std::string list;
    for (const PZV_ARGLIST::Entry& entry : arguments.entries) {
        const auto* type = std::ranges::find(kArgumentTypes, entry.type, &Word<std::uint8_t>::code);
        if (type == std::end(kArgumentTypes)) continue;
        list += (list.empty() ? "(\"" : ",(\"") + escapeQuoted(entry.name) + "\", " +
                std::string(type->word) + ')';
    }
    return list.empty() ? list : '(' + list + ')';
}

std::string argumentsOfGrid(std::string_view grid) {
    const auto next = [&] {
        const std::size_t end = std::min(grid.find('|'), grid.size());
        const std::string_view part = trimmed(grid.substr(0, end));
        grid.remove_prefix(std::min(end + 1, grid.size()));
        return part;
    };
    PZV_ARGLIST arguments;
    while (!grid.empty()) {
        const std::string_view name = next(), type = next();
        if (const std::uint8_t code = codeOf(kArgumentTypes, type, std::uint8_t(0)); code && !name.empty())
            arguments.entries.push_back({std::string(name), code});
    }
    return arguments.entries.empty() ? "()" : argumentList(arguments);
}

std::vector<ZVE_UPDATEMETHOD::Argument> parseMethodArguments(std::string_view list) {
    std::vector<ZVE_UPDATEMETHOD::Argument> arguments;
    for (const ListEntry& entry : listEntries(list))
        if (const std::vector<ListEntry> parts = listEntries(entry.value); !parts.empty())
            arguments.push_back(methodArgument(parts));
    return arguments;
}

std::string methodArgumentList(const std::vector<ZVE_UPDATEMETHOD::Argument>& arguments) {
    std::string list;
    for (const ZVE_UPDATEMETHOD::Argument& argument : arguments)
        list += (list.empty() ? "(\"" : ",(\"") + escapeQuoted(argument.name) + "\"," +
                methodValue(argument) + ')';
    return list.empty() ? list : '(' + list + ')';
}

std::string sortText(const std::vector<ZVE_SORTKEY>& keys) {
    std::string text;
    for (const ZVE_SORTKEY& key : keys) text += key.expression + (key.descending ? " D " : " A ");
    return text;
}

std::string textList(const std::vector<std::string>& texts) {
    std::string list = "(";
    for (const std::string& text : texts) {
        if (list.size() > 1) list += ", ";
        list += '"' + zveEscapeText(text) + "\" ";
    }
    return list + ")";
}

}  // namespace zve
