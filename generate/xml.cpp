#include "generate/xml.h"

#include <algorithm>

#include "ascii/capitals.h"
#include "engine/engine.h"
#include "engine/format/code_table.h"
#include "engine/iterator/lists.h"
#include "engine/object/processing.h"
#include "engine/property/letter_case.h"
#include "generate/xml_names.h"
#include "runtime/xml/characters.h"
#include "runtime/xml/encoding.h"

namespace {

using zve::Attribute;
using zve::Element;
using zve::Section;

// ---- Characters ----

enum class Place { Content, Attribute };

// Readers take blanks in attributes for spaces.
std::string_view EntityFor(char c, Place place) {
    switch (c) {
        case '&':
            return "&amp;";
        case '\'':
            return "&apos;";
        case '<':
            return "&lt;";
        case '>':
            return "&gt;";
        case '"':
            return "&quot;";
        case '\r':
            return "&#13;";
        case '\t':
            return place == Place::Attribute ? "&#9;" : "";
        case '\n':
            return place == Place::Attribute ? "&#10;" : "";
        default:
            return "";
    }
}

// What XML has no character for would spoil the whole document: letters of an older encoding are known by
// what they look like, the rest leaves a mark.
std::string Repaired(std::string_view text) {
    const std::string decoded = kxxml::decoded(text);
    std::string repaired;
    for (std::string_view rest = decoded; !rest.empty();) {
        const char32_t character = kxxml::readCharacter(rest);
        kxxml::appendCharacter(repaired, kxxml::isAllowed(character) ? character : U'\xFFFD');
    }
    return repaired;
}

void AppendEscaped(std::string& out, std::string_view text, Place place = Place::Content) {
    if (kxxml::findForbidden(text) != text.npos) return AppendEscaped(out, Repaired(text), place);
    std::size_t plain = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] > '>') continue;  // all letters
        const std::string_view entity = EntityFor(text[i], place);
        if (entity.empty()) continue;
        out.append(text, plain, i - plain).append(entity);
        plain = i + 1;
    }
    out.append(text, plain);
}

// "header[2]" and "header.2" are both told by their level.
std::string BandText(std::string_view band) {
    std::string name(band.substr(0, band.find_first_of("[.")));
    if (!name.empty()) name[0] = ascii::toUpper(name[0]);
    const std::string_view level = band.substr(std::min(name.size() + 1, band.size()));
    return level.empty() ? name : name + " level=\"" + std::string(level.substr(0, level.find(']'))) + '"';
}

// ---- The document ----

// A key as it is called within the elements that are open around it.
struct Key {
    std::string_view name;
    const Attribute* attribute;
};
using Keys = std::vector<Key>;

// Takes out the keys that the condition holds for.
template <typename Condition>
Keys Take(Keys& keys, Condition isTaken) {
    Keys taken;
    for (Key& key : keys)
        if (key.attribute && isTaken(key.name)) {
            taken.push_back(key);
            key.attribute = nullptr;
        }
    return taken;
}

class Writer {
  public:
    explicit Writer(const zve::Object& object) {
        isRichText_ = zve::processingOf(object) == zve::Processing::RichText;
        out_ =
            "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<!DOCTYPE Orvane_eZevoform>\n<Orvane_eZevoform>\n";
        line("Release", object.release);
        bool rowsWritten = object.savedRows.empty();
        for (const Element& element : object.elements) {
            section(element);
            if (rowsWritten || element.section != Section::TABLE) continue;
            line("SaveData", object.savedRows);
            rowsWritten = true;
        }
        if (!rowsWritten) line("SaveData", object.savedRows);
        out_ += "</Orvane_eZevoform>\n";
    }

    std::string take() { return std::move(out_); }

  private:
    // ---- Lines ----

    void indent() { out_.append(depth_, '\t'); }
    void open(std::string_view name, std::string_view attributes = {}) {
        indent();
        out_.append("<").append(name).append(attributes).append(">\n");
        ++depth_;
    }
    void close(std::string_view name) {
        --depth_;
        indent();
        out_.append("</").append(name).append(">\n");
    }
    void line(std::string_view name, std::string_view value, std::string_view attributes = {}) {
        indent();
        out_.append("<").append(name).append(attributes).append(">");
        AppendEscaped(out_, value);
        out_.append("</").append(name).append(">\n");
    }
    static std::string attribute(std::string_view name, std::string_view value) {
        std::string text = " " + std::string(name) + "=\"";
        AppendEscaped(text, value, Place::Attribute);
        return text + '"';
    }
    void items(std::string_view name, const std::vector<std::string>& texts, std::string_view item = "item") {
        open(name);
        for (const std::string& text : texts) line(item, text);
        close(name);
    }

    // ---- Sections ----

    void section(const Element& element) {
        section_ = element.section;
        const bool isKnown = element.section != Section::UNKNOWN;
        const std::string_view name =
            isKnown ? xml_names::elementOf(element.section, isRichText_) : std::string_view("section");
        std::string attributes;
        if (!isKnown) attributes += attribute("name", element.keyword);
        if (element.level != 0) attributes += attribute("level", std::to_string(element.level));
        open(name, attributes);
        if (name == "Band") line("name", xml_names::elementOf(element.section, false));
        Keys all;
        all.reserve(element.attributes.size());
        for (const Attribute& attribute : element.attributes) all.push_back({attribute.name(), &attribute});
        putInOrder(all);
        // As in the object language, its columns stand behind the procedures that save rows.
        const bool isTable = element.section == Section::TABLE;
        if (isTable) {
            keys(Take(all, isOfMethod));
            children(element);
        }
        if (element.section == Section::BITMAP)
            pictureKeys(std::move(all));
        else
            keys(std::move(all));
        if (!isTable) children(element);
        close(name);
    }
    static bool isOfMethod(std::string_view key) { return key.find(".method") != key.npos; }
    // Two pairs stand the other way round than in the object language.
    static void putInOrder(Keys& all) {
        constexpr std::pair<std::string_view, std::string_view> kSwapped[] = {
            {"print.printername", "print.documentname"}, {"print.canusedefaultprinter", "print.prompt"}};
        for (const auto& [first, second] : kSwapped) {
            const auto one = std::ranges::find(all, first, &Key::name);
            const auto other = std::ranges::find(all, second, &Key::name);
            if (one < other && other != all.end()) std::iter_swap(one, other);
        }
    }
    void children(const Element& element) {
        for (const Element& child : element.children) section(child);
        section_ = element.section;
    }

    // The element for its link is there also when it has none.
    void pictureKeys(Keys all) {
        const bool hasLink =
            std::ranges::any_of(all, [](const Key& key) { return key.name.starts_with("html."); });
        if (hasLink) return keys(std::move(all));
        const auto border = std::ranges::find(all, "border", &Key::name);
        const auto behind = border == all.end() ? border : border + 1;
        keys({all.begin(), behind});
        open("html");
        close("html");
        keys({behind, all.end()});
    }

    void keys(Keys all) {
        for (std::size_t i = 0; i < all.size(); ++i) {
            if (!all[i].attribute) continue;
            const std::string_view name = all[i].name;
            if (section_ == Section::COLUMN && !xml_names::editStyleOf(name).empty()) {
                editStyle(
                    Take(all, [](std::string_view key) { return !xml_names::editStyleOf(key).empty(); }));
            } else if (section_ == Section::TABLE && isOfMethod(name)) {
                const std::string_view kind = name.substr(0, name.find('.'));
                method(kind, Take(all, [kind](std::string_view key) {
                           return key.starts_with(kind) && key.substr(kind.size()).starts_with(".method");
                       }));
            } else if (const xml_names::Family* family = xml_names::familyOf(name)) {
                Keys members =
                    Take(all, [family](std::string_view key) { return key.starts_with(family->prefix); });
                for (Key& member : members) member.name.remove_prefix(family->prefix.size());
                open(family->element);
                keys(std::move(members));
                close(family->element);
            } else {
                key(name, *all[i].attribute);
            }
        }
    }

    // The name of a stored style stands beside the keys that it gave.
    void editStyle(Keys all) {
        const Keys named = Take(all, [](std::string_view key) { return key == "edit.name"; });
        std::string name = named.empty() ? "" : attribute("name", named[0].attribute->value);
        for (const Key& first : all) {
            if (!first.attribute) continue;
            const std::string_view style = xml_names::editStyleOf(first.name);
            open("EditStyle", name + attribute("style", style));
            name.clear();
            for (const Key& member :
                 Take(all, [style](std::string_view key) { return xml_names::editStyleOf(key) == style; }))
                key(member.name == "ddzv.name" ? "ddzv_name" : member.name.substr(style.size() + 1),
                    *member.attribute);
            close("EditStyle");
        }
        if (name.empty()) return;
        indent();
        out_ += "<EditStyle" + name + "/>\n";
    }

    // ---- Keys ----

    void key(std::string_view name, const Attribute& attribute) {
        const std::string_view word =
            section_ == Section::GRAPH ? xml_names::graphWord(name, attribute.value) : std::string_view();
        std::string attributes;
        if (attribute.index != 0) attributes = this->attribute("level", std::to_string(attribute.index));
        if (!attribute.expression.empty()) attributes += this->attribute("expression", attribute.expression);
        if (!word.empty())
            line(name, word, attributes);
        else if (attribute.property == "band")
            line(name, section_ == Section::CROSSTAB ? attribute.value : BandText(attribute.value));
        else if (attribute.property == "usetemplate")
            line("UseTemplate", attribute.value, attributes);
        else if (!attribute.property.known())
            line("key", attribute.value, this->attribute("name", name) + attributes);
        else if (!list(name, attribute))
            line(name, plainValue(attribute), attributes);
    }

    // Objects may say a switch that is a number with a word.
    std::string_view plainValue(const Attribute& attribute) const {
        const zve::PropertyRow* row = zve::propertyRow(attribute.property, section_);
        const bool isNumber =
            row && (row->kind == zve::ValueKind::SWITCH || row->kind == zve::ValueKind::TOGGLE);
        const bool isWord = attribute.value == "yes" || attribute.value == "no";
        if (isRichText_ || !isNumber || !isWord) return attribute.value;
        return attribute.value == "yes" ? "1" : "0";
    }

    // False: it has one value.
    bool list(std::string_view name, const Attribute& attribute) {
        const std::string& value = attribute.value;
        if (attribute.property == "by")
            items(name, zve::listTexts(value));
        else if (attribute.property == "nest_arguments")
            items(name, zve::listTexts(value), "arg");
        else if (attribute.property == "arguments")
            retrievalArguments(value);
        else if (attribute.property == "sort" && section_ != Section::GRAPH)
            sort(value);
        else if (section_ == Section::CROSSTAB && attribute.property != "crosstabonly")
            items(name, expressions(value));
        else if (section_ == Section::TABLE_COLUMN && attribute.property == "values")
            codeTable(value);
        else if (section_ == Section::TABLE_COLUMN && attribute.property == "type")
            columnType(value);
        else
            return false;
        return true;
    }

    void sort(std::string_view value) {
        open("sort");
        for (const ZVE_SORTKEY& key : zve::parseSort(value))
            line("expression", key.expression + (key.descending ? " D" : " A"));
        close("sort");
    }
    // Only commas outside of calls part them, as in a sort.
    static std::vector<std::string> expressions(std::string_view value) {
        std::vector<std::string> texts;
        for (ZVE_SORTKEY& key : zve::parseSort(value)) texts.push_back(std::move(key.expression));
        return texts;
    }

    void retrievalArguments(std::string_view value) {
        const std::string grid = zve::argumentGrid(value);
        std::string_view rest = grid;
        const auto next = [&rest] {
            const std::string_view part = rest.substr(0, rest.find('|'));
            rest.remove_prefix(std::min(part.size() + 1, rest.size()));
            return part;
        };
        while (!rest.empty()) {
            open("argument");
            line("name", next());
            line("type", next());
            close("argument");
        }
    }

    void codeTable(std::string_view value) {
        open("values");
        for (const zve::Code& code : zve::parseCodeTable(value)) {
            indent();
            out_ += "<item" + attribute("display", code.display) + attribute("data", code.data) + "/>\n";
        }
        close("values");
    }

    // "char(40)"
    void columnType(std::string_view value) {
        const std::string_view type = value.substr(0, value.find('('));
        const std::string_view size = value.substr(std::min(type.size() + 1, value.size()));
        const std::string_view measure = zve::sameName(type, "decimal") ? "precision" : "size";
        line("type", type, size.empty() ? "" : attribute(measure, size.substr(0, size.find(')'))));
    }

    void method(std::string_view kind, const Keys& all) {
        open(kind);
        open("method");
        for (const Key& key : all) {
            if (key.name.ends_with(".arguments"))
                for (const ZVE_UPDATEMETHOD::Argument& argument :
                     zve::parseMethodArguments(key.attribute->value))
                    methodArgument(argument);
            else
                line(key.name.ends_with(".type") ? "type" : "name", key.attribute->value);
        }
        close("method");
        close(kind);
    }
    void methodArgument(const ZVE_UPDATEMETHOD::Argument& argument) {
        constexpr std::string_view kDirections[] = {"in", "out", "inout"};
        open("argument");
        line("name", argument.name);
        switch (argument.source) {
            case ZVE_ARGUMENTSOURCE::COLUMN:
                open("column");
                line("name", argument.value);
                line("originalvalue", argument.originalValue ? "orig" : "new");
                line("inout", kDirections[static_cast<int>(argument.direction) - 1]);
                close("column");
                break;
            case ZVE_ARGUMENTSOURCE::COMPUTE:
                line("compute", argument.value);
                break;
            case ZVE_ARGUMENTSOURCE::EXPRESSION:
                line("expression", argument.value);
                break;
            default:
                line("unused", "yes");
        }
        close("argument");
    }

    std::string out_;
    std::size_t depth_ = 1;
    Section section_ = Section::UNKNOWN;
    bool isRichText_ = false;
};

}  // namespace

std::string pzvWriteXml(const zve::Object& object) {
    return Writer(object).take();
}
