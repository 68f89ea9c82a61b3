#include "engine/source/parser.h"

#include <algorithm>
#include <charconv>

#include "engine/property/letter_case.h"
#include "engine/source/escape.h"
#include "engine/source/scanner.h"

namespace zve {
namespace {

constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
constexpr std::string_view kExportHeader = "$KXExportHeader$";

// Old files end with Ctrl+Z.
std::string_view withoutEnd(std::string_view source) {
    source = source.substr(0, source.find('\0'));
    const std::size_t end = source.find_last_not_of(" \t\r\n\x1A") + 1;
    return source.substr(0, source.find('\x1A', end));
}

// No section comes near it; it keeps the search for repeated keys short in any text.
constexpr std::size_t kMostProperties = 2000;

std::optional<int> smallNumber(std::string_view digits) {
    int number = 0;
    const auto [end, problem] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    if (problem != std::errc() || end != digits.data() + digits.size() || number < 0 || number > 0xFFFF)
        return std::nullopt;
    return number;
}

Section sectionOf(std::string_view keyword) {
    for (std::size_t i = 0; i < kSectionCount; ++i) {
        const Section section = Section(i);
        if (section == Section::TABLE_COLUMN || section == Section::TEMPLATE) continue;
        if (!keyword.empty() && sameName(kSectionKeywords[i], keyword)) return section;
    }
    return Section::UNKNOWN;
}

Section childSection(Section parent, PropertyId key) {
    if (parent == Section::TABLE && key == PropertyId("column")) return Section::TABLE_COLUMN;
    if (parent == Section::EXPORT_XML && key == PropertyId("template")) return Section::TEMPLATE;
    return Section::UNKNOWN;
}

bool isHugeNumber(const PropertyRow* row, std::string_view value) {
    if (value.size() < 10 || !row || row->kind != ValueKind::NUMBER) return false;
    std::int64_t number = 0;
    const auto [end, problem] = std::from_chars(value.data(), value.data() + value.size(), number);
    return problem == std::errc::result_out_of_range || !fitsNumber(number);
}

class Parser {
  public:
    explicit Parser(std::string_view source) : source_(source), scanner_(source) {}

    bool object(Object& object) {
        skipExportHeader();
        scanner_.skipBlanks();
        if (!sameName(scanner_.word(), "release")) return fail("The text doesn't begin with its release.");
        scanner_.skipBlanks();
        object.release = scanner_.word();
        if (!smallNumber(object.release)) return fail("The release is not a number.");
        scanner_.skipBlanks();
        if (!scanner_.take(';')) return fail("\";\" expected after the release.");
        savedRows_ = &object.savedRows;
        return sections(object.elements) &&
               (object.first(Section::OBJECT) || fail("The text has no \"zevoform\" section."));
    }

    bool sections(std::vector<Element>& sections) {
        for (scanner_.skipBlanks(); !scanner_.atEnd(); scanner_.skipBlanks())
            if (!section(sections)) return false;
        return true;
    }

    SourceError error() const {
        if (unclosed_) return *unclosed_;
        return errorAt(scanner_.position(), problem_);
    }

  private:
    SourceError errorAt(std::size_t position, const std::string& problem) const {
        const std::size_t end = std::min(position, source_.size());
        return {problem, int(1 + std::count(source_.begin(), source_.begin() + end, '\n'))};
    }
    bool fail(std::string problem) {
        problem_ = std::move(problem);
        return false;
    }

    void skipExportHeader() {
        if (source_.starts_with(kByteOrderMark)) scanner_.moveTo(kByteOrderMark.size());
        if (source_.substr(scanner_.position()).starts_with(kExportHeader))
            scanner_.moveTo(std::min(source_.find('\n'), source_.size()));
    }

    bool section(std::vector<Element>& sections) {
        const std::size_t begin = scanner_.position();
        const std::string_view word = scanner_.word();
        if (word.empty()) return fail("A section expected.");
        scanner_.skipBlanks();
        if (scanner_.peek() != '(') return fail("\"(\" expected after \"" + shortened(word) + "\".");
        if (savedRows_ && sameName(word, "data")) return savedRows(begin);
        scanner_.take('(');

        const std::size_t bracket = word.ends_with(']') ? word.find('[') : std::string_view::npos;
        Element& element = sections.emplace_back(sectionOf(word.substr(0, bracket)));
        if (bracket != std::string_view::npos) {
            const auto level = smallNumber(word.substr(bracket + 1, word.size() - bracket - 2));
            if (!level) return fail("\"" + shortened(word) + "\" has no usable number.");
            element.level = *level;
        }
        if (element.section == Section::UNKNOWN) element.keyword = word.substr(0, bracket);
        // Controls come in rows of their like.
        element.attributes.reserve(lastSize_);
        if (!items(element)) return false;
        lastSize_ = element.attributes.size();
        return true;
    }

    bool savedRows(std::size_t begin) {
        if (!scanner_.parenthesised()) return fail("The saved rows have no end.");
        *savedRows_ = source_.substr(begin, scanner_.position() - begin);
        return true;
    }

    // Up to the closing parenthesis of the section.
    bool items(Element& element) {
        for (;;) {
            scanner_.skipBlanks();
            if (scanner_.take(')')) return true;
            if (scanner_.take(',')) continue;
            if (scanner_.atEnd()) return fail("\")\" expected.");
            if (element.attributes.size() == kMostProperties)
                return fail("A section has too many properties.");
            if (!item(element)) return false;
        }
    }

    bool item(Element& element) {
        if (scanner_.peek() == '"') {
            Attribute& loose = element.attributes.emplace_back();
            loose.form = Form::LOOSE;
            return quotedValue(loose, nullptr);
        }
        const std::string_view key = scanner_.word();
        if (key.empty()) return fail("A property expected.");
        int index = 0;
        if (scanner_.peek() == '(' && !keyIndex(index))
            return fail("\"" + shortened(key) + "\" has no usable number.");
        scanner_.skipBlanks();
        const PropertyId id = findProperty(key);
        if (!scanner_.take('=')) {
            Attribute& flag = newAttribute(element, key, id, index);
            flag.form = Form::FLAG;
            flag.value = "yes";
            return true;
        }
        scanner_.skipBlanks();
        const Section child = childSection(element.section, id);
        if (child != Section::UNKNOWN && scanner_.take('(')) {
            element.children.emplace_back(child).place = element.attributes.size();
            return items(element.children.back());
        }
        return value(newAttribute(element, key, id, index), propertyRow(id, element.section));
    }

    bool keyIndex(int& index) {
        scanner_.take('(');
        const auto number = smallNumber(scanner_.word());
        if (!number || !scanner_.take(')')) return false;
        index = *number;
        return true;
    }

    // Of a repeated key the later one counts.
    Attribute& newAttribute(Element& element, std::string_view key, PropertyId id, int index) {
        if (id.known())
            for (Attribute& known : element.attributes)
                if (known.property == id && known.index == index) {
                    known.value.clear();
                    known.expression.clear();
                    return known;
                }
        Attribute& attribute = element.attributes.emplace_back();
        attribute.property = id;
        attribute.index = std::uint16_t(index);
        if (!id.known()) attribute.foreignName = std::make_shared<const std::string>(key);
        return attribute;
    }

    bool value(Attribute& attribute, const PropertyRow* row) {
        if (scanner_.peek() == '"') {
            attribute.form = Form::QUOTED;
            return quotedValue(attribute, row);
        }
        const bool isList = scanner_.peek() == '(';
        const std::size_t begin = scanner_.position();
        const auto text = isList ? scanner_.parenthesised() : scanner_.bareValue();
        if (!text) scanner_.moveTo(begin);
        if (!text) return fail("The value of \"" + shortened(attribute.name()) + "\" has no end.");
        attribute.form = isList ? Form::LIST : Form::BARE;
        attribute.value = *text;
        return checkNumber(attribute, row);
    }

    bool quotedValue(Attribute& attribute, const PropertyRow* row) {
        const std::size_t begin = scanner_.position();
        scanner_.take('"');
        const auto text = scanner_.quoted('"');
        if (!text) {
            scanner_.moveTo(begin);  // the line of the opening quote is the one to blame
            return fail(unclosed(attribute));
        }
        // It ended with the quote that begins another one: what follows makes no sense from here on.
        if (!unclosed_ && !itemMayFollow()) unclosed_ = errorAt(begin, unclosed(attribute));
        const std::size_t separator = partsAtSeparator(row) ? findSeparator(*text) : std::string_view::npos;
        attribute.value = unescapeQuoted(text->substr(0, separator));
        if (separator != std::string_view::npos)
            attribute.expression = unescapeQuoted(text->substr(separator + 2));
        return checkNumber(attribute, row);
    }

    // Also without a blank: saved objects have such places.
    bool itemMayFollow() const {
        Scanner ahead = scanner_;
        const char next = ahead.peek();
        return ahead.atEnd() || isBlank(next) || next == ')' || next == ',' ||
               (!ahead.word().empty() && ahead.take('='));
    }

    bool checkNumber(const Attribute& attribute, const PropertyRow* row) {
        return !isHugeNumber(row, attribute.value) ||
               fail("The number of \"" + shortened(attribute.name()) + "\" is too large.");
    }

    static std::string unclosed(const Attribute& attribute) {
        return "The text of \"" + shortened(attribute.name()) + "\" has no closing quote.";
    }
    static std::string shortened(std::string_view text) {
        constexpr std::size_t kLongest = 60;
        return std::string(text.substr(0, kLongest)) + (text.size() > kLongest ? "..." : "");
    }

    std::string_view source_;
    Scanner scanner_;
    std::string* savedRows_ = nullptr;
    std::size_t lastSize_ = 0;
    std::string problem_;
    std::optional<SourceError> unclosed_;  // what any later problem comes from
};

}  // namespace

bool parseObject(std::string_view source, Object& object, SourceError& error) {
    Parser parser(withoutEnd(source));
    if (parser.object(object)) return true;
    error = parser.error();
    return false;
}

bool parseSections(std::string_view source, std::vector<Element>& sections, SourceError& error) {
    Parser parser(source.substr(0, source.find('\0')));
    if (parser.sections(sections)) return true;
    error = parser.error();
    return false;
}

std::vector<ListEntry> listEntries(std::string_view list) {
    std::vector<ListEntry> entries;
    if (list.starts_with('(')) list.remove_prefix(1);
    Scanner scanner(list);
    for (;;) {
        scanner.skipBlanks();
        if (scanner.atEnd() || scanner.peek() == ')') return entries;
        if (scanner.take(',')) continue;

        ListEntry& entry = entries.emplace_back();
        const std::string_view word = scanner.word();
        scanner.skipBlanks();
        if (scanner.take('=')) {
            entry.key = word;
            scanner.skipBlanks();
        } else if (!word.empty()) {
            entry.value = word;
            continue;
        }
        if (scanner.take('"')) {
            entry.value = unescapeQuoted(scanner.quoted('"').value_or(""));
        } else if (scanner.peek() == '(') {
            entry.value = scanner.parenthesised().value_or("");
            entry.isList = true;
        } else {
            const std::string_view bare = scanner.word();
            if (bare.empty() && entry.key.empty()) return entries;  // a stray character ends the list
            entry.value = bare;
        }
    }
}

}  // namespace zve
