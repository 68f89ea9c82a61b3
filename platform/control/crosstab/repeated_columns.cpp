#include "control/crosstab/repeated_columns.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <optional>
#include <set>

#include "control/data/xml_places.h"
#include "control/layout/measuring.h"
#include "control/layout/plan.h"
#include "control/layout/text_breaking.h"
#include "engine/access/rewrite.h"
#include "engine/access/scope.h"
#include "engine/format/display_format.h"
#include "engine/graph/graph.h"
#include "engine/object/column_type.h"
#include "engine/property/letter_case.h"
#include "newobject/newobject.h"
#include "runtime/xml/xml.h"

namespace control {
namespace {

using zve::Element;
using zve::Section;

bool Repeats(const Element& element) {
    return element.flag("crosstab.repeat");
}

// A value as an expression says it.
std::string Literal(const zve::Value& value, zve::Type type) {
    const auto made = [&](std::string_view function) {
        return std::string(function) + "(\"" + zve::plainText(value) + "\")";
    };
    switch (type) {
        case zve::Type::String:
            // A text is null when what it shows is.
            return zve::isNull(value) ? "string(number(\"\"))"
                                      : '"' + zveEscapeText(zve::plainText(value)) + '"';
        case zve::Type::Date:
            return made("date");
        case zve::Type::Time:
            return made("time");
        case zve::Type::DateTime:
        case zve::Type::Timestamp:
            return made("dateTime");
        default:
            return zve::isNull(value) ? "number(\"\")" : '(' + zve::plainText(value) + ')';
    }
}

// ---- Where things stand, in the object's units ----

struct Span {
    int left = 0;
    int right = 0;
};

// What lies farther away is damage, and would have no room beside itself thousands of times.
int Within(long place) {
    constexpr long kFarthest = 100'000;
    return static_cast<int>(std::clamp(place, -kFarthest, kFarthest));
}

Span SpanOf(const Element& element) {
    if (element.section == Section::LINE) {
        const auto [left, right] = std::minmax({Within(element.number("x1")), Within(element.number("x2"))});
        return {left, right};
    }
    const long x = element.number("x");
    return {Within(x), Within(x + element.number("width"))};
}

void SetNumber(Element& element, zve::PropertyId property, int number) {
    const std::string expression(element.expression(property));
    element.set(property, std::to_string(number), expression);
}

void MoveTo(Element& element, Span span) {
    if (element.section != Section::LINE) {
        SetNumber(element, "x", span.left);
        SetNumber(element, "width", std::max(span.right - span.left, 0));
        return;
    }
    const bool falls = element.number("x1") > element.number("x2");
    SetNumber(element, "x1", falls ? span.right : span.left);
    SetNumber(element, "x2", falls ? span.left : span.right);
}

class Expansion {
  public:
    Expansion(ZVE_OBJECT& design, const ResultColumns& results, const std::vector<Combination>& across)
        : design_(design), results_(results), across_(across) {}

    std::vector<std::size_t> run() {
        findBlock();
        measure();
        nameAll();
        std::vector<Element> expanded;
        std::vector<std::size_t> origins;
        for (const Element& element : design_.object.elements) {
            const auto origin = static_cast<std::size_t>(&element - design_.object.elements.data());
            if (Repeats(element)) {
                repeat(element, expanded);
            } else {
                expanded.push_back(element);
                if (zve::isControl(element.section)) makeRoom(expanded.back());
                if (element.section == Section::GRAPH) drawAll(expanded.back());
            }
            origins.resize(expanded.size(), origin);
        }
        design_.object.elements = std::move(expanded);
        for (Element& element : design_.object.elements)
            if (element.section == Section::EXPORT_XML)
                for (Element& stored : element.children) repeatInTemplate(stored);
        addColumns();
        design_.object.forgetNames();
        return origins;
    }

  private:
    struct Occurrence {
        int left = 0;
        int width = 0;
        std::map<std::string, std::string, std::less<>> names;  // what stands for a name of the design
    };

    int levelOf(const Element& element) const {  // from 1; 0: it says no column value
        const int level =
            element.section == Section::COLUMN ? static_cast<int>(element.number("id")) - results_.rows : 0;
        return level >= 1 && level <= results_.levels ? level : 0;
    }

    // What repeats, and the distance to what stands beside it.
    void findBlock() {
        std::optional<Span> block;
        const auto add = [&](const Span& span) {
            block = block ? Span{std::min(block->left, span.left), std::max(block->right, span.right)} : span;
        };
        for (const Element& element : design_.object.elements) {
            if (!Repeats(element) || element.section != Section::COLUMN) continue;
            const Span span = SpanOf(element);
            add(span);
            if (element.number("id") == results_.value(1)) first_ = span;
        }
        // A field that stands somewhere else repeats there.
        for (const Element& element : design_.object.elements) {
            const Span span = SpanOf(element);
            if (Repeats(element) && (!block || (span.left < block->right && span.right > block->left)))
                add(span);
        }
        block_ = block.value_or(Span());
        std::optional<int> before, behind;
        for (const Element& element : design_.object.elements) {
            if (!zve::isControl(element.section) || Repeats(element)) continue;
            const Span span = SpanOf(element);
            if (span.left >= block_.right)
                behind = std::min(behind.value_or(span.left), span.left);
            else if (span.right <= block_.left)
                before = std::max(before.value_or(span.right), span.right);
        }
        gap_ = behind ? *behind - block_.right : before ? block_.left - *before : 0;
    }

    // They are as wide as the values above them need.
    void measure() {
        occurrences_.assign(across_.size(), {0, block_.right - block_.left, {}});
        looks::AttributeSet attributes;
        TextBreaker breaker(ScreenResolution().cy);
        const Measuring dc;
        const FormReader reader(design_, attributes);
        for (int level = results_.levels; level >= 1; --level)
            for (const Element& element : design_.object.elements)
                if (Repeats(element) && levelOf(element) == level)
                    makeRoomFor(
                        element, [&](looks::Look& look) { return breaker.textSize(dc, look, kAnyWidth).cx; },
                        reader.read(element));
        int left = block_.left;
        for (Occurrence& occurrence : occurrences_) {
            occurrence.left = left;
            left += occurrence.width + gap_;
        }
        grown_ = left - block_.right - gap_;
    }

    // What is missing those below a value share, within reason.
    template <class Measure>
    void makeRoomFor(const Element& column, const Measure& widthOf, Form form) {
        constexpr int kWidest = 3;  // times as in the design
        const int designed = std::max(block_.right - block_.left, 0);
        const int pixels = std::max<int>(form.place.right - form.place.left, 1);
        const Span own = SpanOf(column), reach = reachOf(column);
        for (std::size_t first = 0, last = 0; first < across_.size(); first = last + 1) {
            last = lastBelow(first, levelOf(column));
            form.look.text = shown(column, across_[first]);
            const std::int64_t needed =
                std::int64_t{widthOf(form.look) + kSlack} * (own.right - own.left) / pixels;
            const auto count = static_cast<std::int64_t>(last - first + 1);
            std::int64_t missing = needed - (reach.right - reach.left) + designed - (count - 1) * gap_;
            for (std::size_t i = first; i <= last; ++i) missing -= occurrences_[i].width;
            if (missing <= 0) continue;
            for (std::size_t i = first; i <= last; ++i) {
                const std::int64_t width = occurrences_[i].width + (missing + count - 1) / count;
                occurrences_[i].width = static_cast<int>(std::min<std::int64_t>(width, kWidest * designed));
            }
        }
    }

    // An outer value stands once over all that belong to it.
    std::size_t lastBelow(std::size_t first, int level) const {
        std::size_t last = first;
        while (level < results_.levels && last + 1 < across_.size() && beginsAlike(first, last + 1, level))
            ++last;
        return last;
    }

    std::string shown(const Element& column, const Combination& combination) const {
        const int level = levelOf(column);
        return ShownValue(design_.object, results_.level(level),
                          combination[static_cast<std::size_t>(level) - 1]);
    }

    // ---- Names

    std::string freeName(const std::string& wanted, std::size_t number) {
        std::string name = wanted + '_' + std::to_string(number);
        while (!taken_.insert(zve::lowerCase(name)).second) name = wanted + '_' + std::to_string(++number);
        return name;
    }

    void nameAll() {
        const zve::Object& object = design_.object;
        std::set<std::string> repeated;
        for (const Element& element : object.elements) {
            const std::string name = zve::lowerCase(object.nameOfControl(element));
            taken_.insert(name);
            if (Repeats(element) && !levelOf(element)) repeated.insert(name);
        }
        for (int number = 1; number <= results_.count(); ++number)
            taken_.insert(zve::lowerCase(nameOf(number)));
        for (int number = 1; number <= results_.values; ++number)
            repeated.insert(zve::lowerCase(nameOf(results_.value(number))));
        for (std::size_t i = 0; i < across_.size(); ++i) {
            auto& names = occurrences_[i].names;
            for (int level = 1; level <= results_.levels; ++level) {
                const Element* column = object.tableColumn(results_.level(level));
                names[zve::lowerCase(column->value("name"))] =
                    Literal(across_[i][static_cast<std::size_t>(level) - 1],
                            zve::columnType(column->value("type")).type);
            }
            if (i)
                for (const std::string& name : repeated) names[name] = freeName(name, i + 1);
        }
    }

    std::string nameOf(int column) const {
        return std::string(design_.object.tableColumn(column)->value("name"));
    }

    // ---- Controls

    void repeat(const Element& element, std::vector<Element>& expanded) {
        const int level = levelOf(element);
        for (std::size_t i = 0; i < across_.size(); ++i) {
            if (!level) {
                expanded.push_back(occurrence(element, i));
                continue;
            }
            const std::size_t last = lastBelow(i, level);
            expanded.push_back(saying(element, i, last));
            if (i)
                expanded.back().set("name",
                                    freeName(std::string(design_.object.nameOfControl(element)), i + 1));
            i = last;
        }
    }

    bool beginsAlike(std::size_t left, std::size_t right, int levels) const {
        return std::equal(across_[left].begin(), across_[left].begin() + levels, across_[right].begin(),
                          [](const zve::Value& a, const zve::Value& b) {
                              return zve::plainText(a) == zve::plainText(b) &&
                                     zve::isNull(a) == zve::isNull(b);
                          });
    }

    Span placeIn(const Occurrence& occurrence, Span designed) const {
        const int width = std::max(block_.right - block_.left, 1);
        const auto moved = [&](int x) {
            return occurrence.left +
                   static_cast<int>(std::int64_t{x - block_.left} * occurrence.width / width);
        };
        return {moved(designed.left), moved(designed.right)};
    }

    static std::string speakingOf(const Occurrence& occurrence, const std::string& expression) {
        return zve::replaceWords(expression, [&](const zve::Lexer& lexer) -> std::optional<std::string> {
            const auto found = occurrence.names.find(zve::nameAt(lexer));
            return found == occurrence.names.end() ? std::nullopt : std::optional(found->second);
        });
    }

    // It stands there once, so it shows each combination under its own name.
    void drawAll(Element& graph) const {
        std::string error, all;
        const auto values =
            zve::Expression::compileList(graph.value("values"), zve::ObjectScope(design_), error);
        if (!values || across_.empty()) return;
        const auto add = [&](const std::string& value) { all += (all.empty() ? "" : ", ") + value; };
        for (const zve::Expression::ListItem& value : *values) {
            if (!zveRepeatsInCrosstab(design_, value.text)) {
                add(value.text);
                continue;
            }
            const std::string own = values->size() > 1 ? ' ' + zveGraphValueOf(value).name : "";
            for (std::size_t i = 0; i < across_.size(); ++i) {
                std::string name = HeadingOf(design_.object, results_, across_[i]) + own;
                std::ranges::replace(name, '*', ' ');  // it must not end the comment
                add(speakingOf(occurrences_[i], value.text) + " /* " + name + " */");
            }
        }
        // The design had one name, which needs no legend.
        if (all != graph.value("values") && !graph.number("legend") && !IsPie(graph))
            graph.set("legend", std::to_string(kLegendBelow));
        graph.set("values", all);
    }

    Element occurrence(const Element& element, std::size_t number) const {
        const Occurrence& occurrence = occurrences_[number];
        Element made = element;
        MoveTo(made, placeIn(occurrence, SpanOf(element)));
        zve::rewriteExpressions(made, [&](const std::string& expression, const zve::Use&) {
            return speakingOf(occurrence, expression);
        });
        if (const auto name = occurrence.names.find(zve::lowerCase(design_.object.nameOfControl(element)));
            name != occurrence.names.end() && number)
            made.set("name", name->second);
        const int value = static_cast<int>(element.number("id")) - results_.rows - results_.levels;
        if (element.section == Section::COLUMN && value >= 1 && value <= results_.values)
            made.set("id", std::to_string(results_.valueIn(number, value)));
        return made;
    }

    Element saying(const Element& column, std::size_t first, std::size_t last) const {
        const Element moved = occurrence(column, first);
        Element text(Section::TEXT);
        for (const zve::Attribute& attribute : moved.attributes)
            if (attribute.property.known() && zve::propertyRow(attribute.property, Section::TEXT))
                text.attributes.push_back(attribute);
        const std::string value = shown(column, across_[first]);
        // In what an expression says a "&" marks no letter.
        const bool isExpression = value.find('&') != std::string::npos;
        text.set("text", value, isExpression ? Literal(value, zve::Type::String) : std::string());
        const Span end = placeIn(occurrences_[last], reachOf(column));
        MoveTo(text, {SpanOf(moved).left, end.right});
        return text;
    }

    // What stands behind the block moves on, and what lies around it grows. Places and widths are rounded
    // each by itself: a line over all of the block may end a unit before it.
    void makeRoom(Element& element) const {
        Span span = SpanOf(element);
        const bool isWithin = span.left > block_.left + kRounding && span.left < block_.right;
        if (span.right <= block_.left || isWithin) return;
        if (namesAll(element)) {
            span.right = endOver(element);
        } else {
            if (span.left >= block_.right) span.left += grown_;
            if (span.right >= block_.right - kRounding) span.right += grown_;
        }
        MoveTo(element, span);
    }

    bool isOverFirst(const Span& span) const {
        return std::abs(span.left - first_.left) <= kRounding &&
               std::abs(span.right - first_.right) <= kRounding;
    }

    // A value stands over all that belongs to it, also where it is narrowed with the first column.
    Span reachOf(const Element& value) const {
        const Span own = SpanOf(value);
        return isOverFirst(own) ? block_ : own;
    }

    // A heading that is narrowed with the first column, but tells what all of them are.
    bool namesAll(const Element& heading) const {
        return heading.section == Section::TEXT && heading.value("band").starts_with("header") &&
               isOverFirst(SpanOf(heading));
    }

    // It ends with the columns, or with its letters, but before what stands beside it.
    int endOver(const Element& heading) const {
        const Span span = SpanOf(heading);
        const long top = heading.number("y"), bottom = top + heading.number("height");
        int end = std::max(block_.right + grown_, span.left + widthOfLetters(heading));
        for (const Element& other : design_.object.elements) {
            const long otherTop = other.number("y");
            if (!zve::isControl(other.section) || other.value("band") != heading.value("band") ||
                otherTop >= bottom || otherTop + other.number("height") <= top)
                continue;
            const int left = SpanOf(other).left;
            if (left >= span.right) end = std::min(end, left >= block_.right ? left + grown_ : left);
        }
        return end;
    }

    int widthOfLetters(const Element& text) const {
        looks::AttributeSet attributes;
        Form form = FormReader(design_, attributes).read(text);
        const int pixels = std::max<int>(form.place.right - form.place.left, 1);
        const int letters = TextBreaker(ScreenResolution().cy).textSize(Measuring(), form.look, kAnyWidth).cx;
        const Span own = SpanOf(text);
        return static_cast<int>(std::int64_t{letters + kSlack} * (own.right - own.left) / pixels);
    }

    // ---- XML templates

    // Elements that say something of a combination follow each other once for each.
    void repeatInTemplate(Element& stored) const {
        IKX_XmlDocument document;
        if (across_.empty() || !document.LoadXML(stored.value("xml"))) return;
        repeatWithin(*document.GetDocumentElement());
        stored.set("xml", document.WriteToString());
    }

    void repeatWithin(IKX_XmlNode& parent) const {
        std::vector<IKX_XmlNode*> block;
        for (IKX_XmlNode* child = parent.GetFirstChild(); child;) {
            IKX_XmlNode* const next = child->GetNextSibling();
            if (repeatsInTemplate(*child)) {
                block.push_back(child);
            } else if (child->GetNodeType() == KX_XMLNODETYPE::ELEMENT) {
                repeatBlock(parent, std::exchange(block, {}), child);
                repeatWithin(*child);
            }
            child = next;
        }
        repeatBlock(parent, block, nullptr);
    }

    // An element whose text, or that of all elements in it, belongs to a combination.
    bool repeatsInTemplate(const IKX_XmlNode& element) const {
        if (element.GetNodeType() != KX_XMLNODETYPE::ELEMENT) return false;
        bool found = false;
        for (const IKX_XmlNode* child = element.GetFirstChild(); child; child = child->GetNextSibling()) {
            const bool isElement = child->GetNodeType() == KX_XMLNODETYPE::ELEMENT;
            if (isElement ? !repeatsInTemplate(*child) : !isRepeated(child->GetNodeValue())) return false;
            found = true;
        }
        return found;
    }
    bool isRepeated(const std::string& name) const {
        return occurrences_.back().names.contains(zve::lowerCase(name));
    }

    void repeatBlock(IKX_XmlNode& parent, const std::vector<IKX_XmlNode*>& block, IKX_XmlNode* behind) const {
        std::vector<IKX_XmlNode*> copies;
        for (std::size_t i = 1; i < occurrences_.size(); ++i)
            for (IKX_XmlNode* element : block) copies.push_back(element->CloneNode(true));
        for (std::size_t i = 0; i < copies.size(); ++i) {
            parent.InsertBefore(copies[i], behind);
            sayOccurrence(*copies[i], i / block.size() + 1);
        }
        for (IKX_XmlNode* element : block) sayOccurrence(*element, 0);
    }

    void sayOccurrence(IKX_XmlNode& element, std::size_t number) const {
        const auto& names = occurrences_[number].names;
        const IKX_XmlNamedNodeMap attributes = element.GetAttributes();
        for (std::size_t i = 0; i < attributes.GetLength(); ++i)
            if (const auto name = names.find(zve::lowerCase(attributes.Item(i)->GetNodeValue()));
                name != names.end())
                attributes.Item(i)->SetNodeValue(std::string(kXmlExpressionMark) + name->second);
        for (IKX_XmlNode* child = element.GetFirstChild(); child; child = child->GetNextSibling()) {
            if (child->GetNodeType() == KX_XMLNODETYPE::ELEMENT) {
                sayOccurrence(*child, number);
            } else if (const auto name = names.find(zve::lowerCase(child->GetNodeValue()));
                       name != names.end()) {
                child->SetNodeValue(name->second);
            }
        }
    }

    // ---- The table

    void addColumns() {
        Element& table = *design_.object.first(Section::TABLE);
        std::vector<Element> values;
        for (int number = 1; number <= results_.values; ++number)
            values.push_back(*design_.object.tableColumn(results_.value(number)));
        for (std::size_t i = 1; i < across_.size(); ++i)
            for (const Element& value : values) {
                Element& made = table.children.emplace_back(value);
                made.set("name", occurrences_[i].names.at(zve::lowerCase(value.value("name"))));
            }
    }

    static constexpr int kAnyWidth = 100000;
    static constexpr int kSlack = 4;
    static constexpr int kRounding = 1;

    ZVE_OBJECT& design_;
    const ResultColumns& results_;
    const std::vector<Combination>& across_;
    Span block_;
    Span first_;  // of the columns in it
    int gap_ = 0;
    int grown_ = 0;  // how much wider all occurrences are than the one of the design
    std::vector<Occurrence> occurrences_;
    std::set<std::string> taken_;
};

}  // namespace

std::string ShownValue(const zve::Object& design, int column, const zve::Value& value) {
    const Element* const described = design.tableColumn(column);
    const Element* const control = design.columnControl(column);
    const zve::Type type = zve::columnType(described->value("type")).type;
    const Codes codes(zve::parseCodeTable(described->value("values")), type);
    const int code = codes.find(value);
    return code >= 0 ? codes.entries()[static_cast<std::size_t>(code)].display
                     : zve::show(value, control ? control->value("format") : "", type).text;
}

std::string HeadingOf(const zve::Object& design, const ResultColumns& results,
                      const Combination& combination) {
    std::string heading;
    for (int level = 1; level <= results.levels; ++level) {
        const zve::Value& value = combination[static_cast<std::size_t>(level) - 1];
        const std::string shown = ShownValue(design, results.level(level), value);
        heading += heading.empty() ? "" : " ";
        heading += !shown.empty() ? shown : zve::isNull(value) ? "(none)" : "(empty)";
    }
    return heading;
}

std::vector<std::size_t> Expand(ZVE_OBJECT& design, const ResultColumns& results,
                                const std::vector<Combination>& across) {
    return Expansion(design, results, across).run();
}

}  // namespace control
