#include "control/data/xml_places.h"

#include <algorithm>
#include <charconv>
#include <set>

#include "engine/access/scope.h"
#include "engine/source/saved_rows_refit.h"
#include "runtime/xml/characters.h"
#include "runtime/xml/xml.h"

namespace control {
namespace {

class Columns {
  public:
    explicit Columns(const ZVE_OBJECT& object)
        : object_(object.object), filled_(zve::filledColumns(object.object)) {}

    // The column that an expression is, whether a control shows it or not.
    int inExpression(std::string_view text) const {
        if (text.starts_with('#')) {
            int number = 0;
            const char* end = text.data() + text.size();
            return std::from_chars(text.data() + 1, end, number).ptr == end ? filled(number) : 0;
        }
        const zve::Element* control = object_.control(text);
        return control ? shownBy(*control) : filled(object_.columnNumber(text));
    }
    // "control~tcondition", or "~texpression".
    int inAttribute(std::string_view text) const {
        if (text.starts_with(kXmlExpressionMark)) return inExpression(text.substr(kXmlExpressionMark.size()));
        const zve::Element* control =
            ControlReferredTo(object_, text.substr(0, text.find(kXmlExpressionMark)));
        return control ? shownBy(*control) : 0;
    }
    int ofElement(std::string_view name) const {
        const int named = object_.columnNumber(name) ? inExpression(name) : 0;
        if (named || !name.starts_with(kNumbered)) return named;
        return inExpression('#' + std::string(name.substr(kNumbered.size())));
    }

    // Computed columns and reports are saved, too.
    bool knows(std::string_view name) const {
        return object_.columnNumber(name) || object_.control(name) || name.starts_with(kNumbered);
    }

  private:
    // Columns without a name that XML allows go by their number.
    static constexpr std::string_view kNumbered = "column_";

    int shownBy(const zve::Element& control) const {
        return control.section == zve::Section::COLUMN ? filled(control.number("id")) : 0;
    }
    int filled(long column) const {
        return std::ranges::find(filled_, column) == filled_.end() ? 0 : static_cast<int>(column);
    }

    const zve::Object& object_;
    const std::vector<int> filled_;
};

// ---- Templates ----

// Other programs may have other prefixes for the same namespaces. They count as they stand on the outermost
// element.
class Prefixes {
  public:
    Prefixes(const IKX_XmlElement& ofTemplate, const IKX_XmlElement& ofDocument)
        : ofTemplate_(declaredBy(ofTemplate)), ofDocument_(declaredBy(ofDocument)) {}

    // As the document writes what the template names.
    std::string elementInDocument(const std::string& name) const {
        return inDocument(name, ofDocument_.begin());
    }
    // Those without a prefix are in no namespace.
    std::string attributeInDocument(const std::string& name) const {
        return name.find(':') == name.npos ? name : inDocument(name, ofDocument_.upper_bound({}));
    }

  private:
    using Declared = std::map<std::string, std::string>;  // addresses by their prefixes

    // With the first of these prefixes that means the same.
    std::string inDocument(const std::string& name, Declared::const_iterator prefixes) const {
        const std::size_t end = name.find(':');
        const std::string prefix = name.substr(0, end == name.npos ? 0 : end);
        const auto meant = ofTemplate_.find(prefix), same = ofDocument_.find(prefix);
        if (meant == ofTemplate_.end() || (same != ofDocument_.end() && same->second == meant->second))
            return name;
        const auto other = std::find_if(
            prefixes, ofDocument_.end(),
            [&](const Declared::value_type& declared) { return declared.second == meant->second; });
        if (other == ofDocument_.end()) return name;
        return (other->first.empty() ? "" : other->first + ':') + name.substr(end == name.npos ? 0 : end + 1);
    }
    static Declared declaredBy(const IKX_XmlElement& element) {
        constexpr std::string_view kDeclaration = "xmlns";
        Declared declared;
        const IKX_XmlNamedNodeMap attributes = element.GetAttributes();
        for (std::size_t i = 0; i < attributes.GetLength(); ++i) {
            const std::string& name = attributes.Item(i)->GetNodeName();
            if (name == kDeclaration || name.starts_with(std::string(kDeclaration) + ':'))
                declared[name.substr(std::min(name.size(), kDeclaration.size() + 1))] =
                    attributes.Item(i)->GetNodeValue();
        }
        return declared;
    }

    const Declared ofTemplate_, ofDocument_;
};

class Template {
  public:
    Template(const ZVE_OBJECT& object, const Prefixes& prefixes) : columns_(object), prefixes_(prefixes) {}

    std::unique_ptr<XmlPlace> read(const IKX_XmlNode& element, int depth = 0) const {
        auto place = std::make_unique<XmlPlace>(XmlPlace{.isKnown = true});
        const IKX_XmlNamedNodeMap attributes = element.GetAttributes();
        for (std::size_t i = 0; i < attributes.GetLength(); ++i) {
            const IKX_XmlNode& attribute = *attributes.Item(i);
            if (attribute.GetNodeName() == kXmlBandMark)
                place->isRow = attribute.GetNodeValue() == "detail";
            else
                place->attributes[prefixes_.attributeInDocument(attribute.GetNodeName())] =
                    columns_.inAttribute(attribute.GetNodeValue());
        }
        place->column = contentOf(element);
        place->holdsRows = place->isRow;
        for (const IKX_XmlNode* child = element.GetFirstChild(); child; child = child->GetNextSibling()) {
            if (child->GetNodeType() != KX_XMLNODETYPE::ELEMENT || depth == kDeepestXml) continue;
            XmlPlace::Alike& alike = place->inner[prefixes_.elementInDocument(child->GetNodeName())];
            alike.push_back(read(*child, depth + 1));
            place->holdsRows |= alike.back()->holdsRows;
        }
        return place;
    }

    // A template that doesn't say so has its rows where the first values are.
    static bool findRows(XmlPlace& place) {
        place.isRow = place.hasValues();
        for (const auto& [name, alike] : place.inner)
            for (const auto& inner : alike)
                place.isRow |= inner->inner.empty() && (inner->column || inner->hasValues());
        place.holdsRows = place.isRow;
        if (!place.isRow)
            for (const auto& [name, alike] : place.inner)
                for (const auto& inner : alike) place.holdsRows |= findRows(*inner);
        return place.holdsRows;
    }

  private:
    // A text that is put together of several can't be taken apart again.
    int contentOf(const IKX_XmlNode& element) const {
        int column = 0, texts = 0;
        for (const IKX_XmlNode* child = element.GetFirstChild(); child; child = child->GetNextSibling()) {
            const std::string& text = child->GetNodeValue();
            if (child->GetNodeType() == KX_XMLNODETYPE::TEXT) {
                if (text.find_first_not_of(kxxml::kBlanks) == text.npos) continue;
                column = columns_.inExpression(text);
            } else if (child->GetNodeType() == KX_XMLNODETYPE::CDATA_SECTION) {
                column = text.starts_with(kXmlExpressionMark) ? columns_.inAttribute(text) : 0;
            } else {
                continue;
            }
            ++texts;
        }
        return texts == 1 ? column : 0;
    }

    const Columns columns_;
    const Prefixes& prefixes_;
};

// ---- Documents ----

// What all elements of a name in one place have in common.
struct Seen {
    int column = 0;
    bool isKnown = false;  // or stands in what the object knows
    bool holdsElements = false;
    bool repeats = false;  // within the same element around it
    long around = 0;       // the element in which the latest one stands
    std::map<std::string, Seen, std::less<>> inner{};

    bool holdsValue() const { return column && !holdsElements; }
};

class Looking {
  public:
    explicit Looking(const ZVE_OBJECT& object) : columns_(object) { open_.push_back({&all_, 0}); }

    void take(std::string_view tag) {
        if (tag.starts_with("</")) {
            if (open_.size() > 1) open_.pop_back();
            return;
        }
        const auto [around, number] = open_.back();
        const std::string_view name = Markup::nameIn(tag);
        Seen* seen = around;
        if (open_.size() <= kDeepestXml) {
            const auto known = around->inner.find(name);
            seen = known == around->inner.end() ? &made(*around, name) : &known->second;
            seen->repeats |= seen->around == number;
            seen->around = number;
        }
        around->holdsElements = true;
        if (!tag.ends_with("/>")) open_.push_back({seen, ++count_});
    }

    std::unique_ptr<XmlPlace> places() const {
        std::unique_ptr<XmlPlace> top = placeOf(all_, {});
        // A single row needs no element that comes again.
        if (!top->holdsRows && !columnsIn(all_).empty())
            for (const auto& [name, roots] : top->inner)
                roots.front()->isRow = roots.front()->holdsRows = top->holdsRows = true;
        return top;
    }

  private:
    using Held = std::set<int>;

    Seen& made(Seen& around, std::string_view name) const {
        Seen& seen = around.inner[std::string(name)];
        seen.column = columns_.ofElement(name);
        seen.isKnown = around.isKnown || columns_.knows(name);
        seen.around = -1;
        return seen;
    }

    static Held columnsIn(const Seen& seen) {
        Held columns;
        if (seen.holdsValue()) columns.insert(seen.column);
        for (const auto& [name, inner] : seen.inner) columns.merge(columnsIn(inner));
        return columns;
    }

    // What an outer element has is no other row's: rows of another object may stand within.
    static std::unique_ptr<XmlPlace> placeOf(const Seen& seen, Held held) {
        auto place = std::make_unique<XmlPlace>();
        Held own;
        for (const auto& [name, inner] : seen.inner)
            if (inner.holdsValue()) own.insert(inner.column);
        Held outer = held;
        outer.insert(own.begin(), own.end());
        std::map<int, int> shared;  // how many of the elements have the column
        for (const auto& [name, inner] : seen.inner)
            if (inner.holdsElements)
                for (const int column : columnsIn(inner)) ++shared[column];
        for (const auto& [name, inner] : seen.inner) {
            if (!inner.holdsElements) {
                const int column = held.contains(inner.column) ? 0 : inner.column;
                place->inner[name].push_back(
                    std::make_unique<XmlPlace>(XmlPlace{.column = column, .isKnown = inner.isKnown}));
                continue;
            }
            XmlPlace& made = *place->inner[name].emplace_back(placeOf(inner, outer));
            Held more = columnsIn(inner);
            std::erase_if(more, [&](int column) { return outer.contains(column); });
            const bool isOneOfMany =
                inner.repeats || std::ranges::any_of(more, [&](int column) { return shared[column] > 1; });
            if (!made.holdsRows && isOneOfMany && !more.empty()) made.isRow = made.holdsRows = true;
            place->holdsRows |= made.holdsRows;
        }
        return place;
    }

    struct Open {
        Seen* seen;
        long number;
    };

    const Columns columns_;
    Seen all_;
    std::vector<Open> open_;
    long count_ = 0;
};

}  // namespace

bool XmlPlace::hasValues() const {
    return std::ranges::any_of(attributes, [](const auto& attribute) { return attribute.second > 0; });
}

const XmlPlace* XmlPlaces::next(std::string_view name) {
    const auto found = around_.inner.find(name);
    if (found == around_.inner.end()) return nullptr;
    const XmlPlace::Alike& alike = found->second;
    return alike.size() == 1 ? alike.front().get() : alike[std::min(seen_[&alike]++, alike.size() - 1)].get();
}

const zve::Element* ControlReferredTo(const zve::Object& object, std::string_view text) {
    const zve::Element* control = text.empty() ? nullptr : object.control(text);
    // Of several side by side the name may be the part that they have in common.
    return control && object.nameOfControl(*control).starts_with(text) ? control : nullptr;
}

std::string XmlSetting(Report& report, const ZVE_ATTR& setting) {
    std::string error;
    auto expression = zve::Expression::compile(setting.expression, zve::ObjectScope(*report.object), error);
    return expression ? zve::plainText(zve::Evaluator(*expression, report.placement).evaluate(1))
                      : std::string(setting.value);
}

std::unique_ptr<XmlPlace> PlacesInTemplate(const ZVE_OBJECT& object, std::string_view name,
                                           const Markup& markup) {
    const ZVE_EXPORTSETTINGS settings = zveGetExportSettings(&object);
    const ZVE_XMLTEMPLATE* chosen = settings.templates.find(name);
    IKX_XmlDocument document;
    if (!chosen || !document.LoadXML(chosen->xml)) return nullptr;
    const IKX_XmlElement& element = *document.GetDocumentElement();
    IKX_XmlDocument outermost;
    const std::string_view tag = markup.firstTag();
    if (!outermost.LoadXML(std::string(tag) + "</" + std::string(Markup::nameIn(tag)) + '>'))
        outermost.LoadXML("<none/>");
    const Prefixes prefixes(element, *outermost.GetDocumentElement());
    auto top = std::make_unique<XmlPlace>();
    XmlPlace& root = *top->inner[prefixes.elementInDocument(element.GetTagName())].emplace_back(
        Template(object, prefixes).read(element));
    top->holdsRows = root.holdsRows || Template::findRows(root);
    return top;
}

std::unique_ptr<XmlPlace> PlacesInDocument(const ZVE_OBJECT& object, const Markup& markup) {
    Looking looking(object);
    const Markup::Result result = markup.eachTag([&](std::string_view tag) { looking.take(tag); });
    return result == Markup::Result::Ended ? nullptr : looking.places();
}

}  // namespace control
