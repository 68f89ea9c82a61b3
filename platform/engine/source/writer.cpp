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

bool needsQuotes(const Attribute& attribute, Quotes usual) {
    if (!attribute.expression.empty() || attribute.form == Form::LOOSE || usual == Quotes::Always)
        return true;
    if (attribute.form == Form::LIST) return false;
    return (attribute.form == Form::QUOTED && usual != Quotes::Never) || !readsAsBareValue(attribute.value);
}

void writeValue(const Attribute& attribute, Quotes usual, std::string& out) {
    if (needsQuotes(attribute, usual))
        writeQuoted(attribute, out);
    else
        out += attribute.value;
}

// A value without quotes would run into the next key.
bool endsOpen(std::string_view text) {
    return std::string_view(" \n\"()").find(text.back()) == std::string_view::npos;
}

void writeAttribute(const Attribute& attribute, Section section, std::string& out) {
    const Spacing spacing = attribute.expression.empty() ? spacingOf(attribute.property, section) : Spacing();
    out += spacing.before.empty() && endsOpen(out) ? " " : spacing.before;
    out += attribute.name();
    if (attribute.index != 0) out += '(' + std::to_string(attribute.index) + ')';
    if (attribute.form != Form::FLAG) {
        if (attribute.form != Form::LOOSE) out += spacing.equals;
        writeValue(attribute, spacing.quotes, out);
    }
    out += spacing.after;
}

void writeItems(const Element& element, std::string& out);

void writeChild(const Element& child, bool isFirst, std::string& out) {
    const bool isTemplate = child.section == Section::TEMPLATE;
    if (isTemplate) out += isFirst ? " " : "\r\n ";
    out += keywordOf(child.section);
    out += "=(";
    writeItems(child, out);
    out += isTemplate ? ")" : ")\r\n ";
}

void writeNumber(Attribute attribute, Section section, std::string& out) {
    attribute.expression.clear();
    writeAttribute(attribute, section, out);
}

// A graph's size stands in its source twice: first as a number, and again behind its place with what computes
// it.
void writeGraph(const Element& graph, std::string& out) {
    const Attribute* place = graph.attribute("y");
    const auto isRepeated = [place](const Attribute& attribute) {
        return place && &attribute < place &&
               (attribute.property == "height" || attribute.property == "width");
    };
    for (const Attribute& attribute : graph.attributes) {
        if (isRepeated(attribute))
            writeNumber(attribute, graph.section, out);
        else
            writeAttribute(attribute, graph.section, out);
        if (&attribute != place) continue;
        for (const Attribute& size : graph.attributes)
            if (isRepeated(size)) writeAttribute(size, graph.section, out);
    }
}

void writeItems(const Element& element, std::string& out) {
    if (element.section == Section::GRAPH && element.children.empty()) return writeGraph(element, out);
    auto child = element.children.begin();
    for (std::size_t i = 0; i <= element.attributes.size(); ++i) {
        for (; child != element.children.end() && child->place <= i; ++child)
            writeChild(*child, child == element.children.begin(), out);
        if (i < element.attributes.size()) writeAttribute(element.attributes[i], element.section, out);
    }
}

void writeSection(const Element& element, std::string& out) {
    const SectionSpacing spacing = spacingOf(element.section);
    out += spacing.before;
    out +=
        element.section == Section::UNKNOWN ? std::string_view(element.keyword) : keywordOf(element.section);
    if (element.level != 0) out += '[' + std::to_string(element.level) + ']';
    out += spacing.opening;
    writeItems(element, out);
    out += spacing.closing;
}

}  // namespace

void writeObject(const Object& object, std::string& out,
                 const std::function<void(std::string& out)>& writeRows) {
    out += "release " + object.release + ";\r\n";
    bool rowsWritten = false;
    for (const Element& element : object.elements) {
        writeSection(element, out);
        if (rowsWritten || element.section != Section::TABLE) continue;
        writeRows(out);
        rowsWritten = true;
    }
    if (!rowsWritten) writeRows(out);
}

std::string writeObject(const Object& object) {
    constexpr std::size_t kUsualAttribute = 22;
    std::size_t attributes = 0;
    for (const Element& element : object.elements) attributes += element.attributes.size() + 1;
    std::string out;
    out.reserve(attributes * kUsualAttribute + object.savedRows.size());
    writeObject(object, out, [&](std::string& text) {
        if (!object.savedRows.empty()) text.append(object.savedRows).append("\r\n");
    });
    return out;
}

}  // namespace zve
