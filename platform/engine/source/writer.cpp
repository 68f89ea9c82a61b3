#include "engine/source/writer.h"

#include "engine/source/escape.h"
#include "engine/source/scanner.h"
#include "engine/source/spacing.h"

namespace zve {
namespace {

void writeQuoted(const Attribute& attribute, std::string& out) {
    out += '"';
    appendEscaped(out, attribute.value);
    if (!attribute.expression.empty()) {
        out += "~t";
        appendEscaped(out, attribute.expression);
    }
    out += '"';
}

void writeValue(const Attribute& attribute, const Spacing& spacing, std::string& out) {
    const bool isQuoted = spacing.isQuoted || attribute.form == Form::LOOSE || attribute.form == Form::QUOTED;
    if (isQuoted || (attribute.form == Form::BARE && !readsAsBareValue(attribute.value)))
        writeQuoted(attribute, out);
    else if (attribute.form != Form::FLAG)
        out += attribute.value;
}

// A value without quotes would run into the next key.
bool endsOpen(std::string_view text) {
    return std::string_view(" \n\"()").find(text.back()) == std::string_view::npos;
}

void writeAttribute(const Attribute& attribute, Section section, std::string& out) {
    const Spacing spacing = spacingOf(attribute.property, section);
    out += spacing.before.empty() && endsOpen(out) ? " " : spacing.before;
    out += attribute.name();
    if (attribute.index != 0) out += '(' + std::to_string(attribute.index) + ')';
    if (attribute.form != Form::FLAG && attribute.form != Form::LOOSE) out += spacing.equals;
    writeValue(attribute, spacing, out);
    out += spacing.after;
}

void writeItems(const Element& element, std::string& out) {
    auto child = element.children.begin();
    for (std::size_t i = 0; i <= element.attributes.size(); ++i) {
        for (; child != element.children.end() && child->place <= i; ++child) {
            out += keywordOf(child->section);
            out += "=(";
            writeItems(*child, out);
            out += ")\r\n ";
        }
        if (i < element.attributes.size()) writeAttribute(element.attributes[i], element.section, out);
    }
}

void writeSection(const Element& element, std::string& out) {
    out +=
        element.section == Section::UNKNOWN ? std::string_view(element.keyword) : keywordOf(element.section);
    if (element.level != 0) out += '[' + std::to_string(element.level) + ']';
    out += '(';
    writeItems(element, out);
    out += ")\r\n";
}

}  // namespace

std::string writeObject(const Object& object) {
    constexpr std::size_t USUAL_ATTRIBUTE = 22;
    std::size_t attributes = 0;
    for (const Element& element : object.elements) attributes += element.attributes.size() + 1;
    std::string out;
    out.reserve(attributes * USUAL_ATTRIBUTE);
    out += "release " + object.release + ";\r\n";
    bool rowsWritten = object.savedRows.empty();
    for (const Element& element : object.elements) {
        writeSection(element, out);
        if (rowsWritten || element.section != Section::TABLE) continue;
        out += object.savedRows + "\r\n";
        rowsWritten = true;
    }
    if (!rowsWritten) out += object.savedRows + "\r\n";
    return out;
}

}  // namespace zve
