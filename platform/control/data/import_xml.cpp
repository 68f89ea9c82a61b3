#include <algorithm>
#include <charconv>

#include "control/data/import_trace.h"
#include "control/data/imported_rows.h"
#include "control/data/xml_places.h"
#include "runtime/xml/xml.h"

namespace control {
namespace {

// Null: there is nothing. An empty text is an empty section.
std::optional<std::string> ContentOf(const IKX_XmlNode& element) {
    std::optional<std::string> text;
    for (const IKX_XmlNode* child = element.GetFirstChild(); child; child = child->GetNextSibling())
        if (child->GetNodeType() == KX_XMLNODETYPE::TEXT ||
            child->GetNodeType() == KX_XMLNODETYPE::CDATA_SECTION)
            text = text.value_or("") + child->GetNodeValue();
    return text;
}

class Walk {
  public:
    Walk(ImportedRows& rows, ImportTrace& trace) : rows_(rows), trace_(trace) {}

    void passBy(const MarkupElement& element) const { trace_.tellUnused(std::string(element.name), false); }

    // Rows also have what stands around them, such as the values of their group. False: a value was refused.
    bool enter(const IKX_XmlNode& element, const XmlPlace& place, ImportedRows::Texts texts) {
        if (place.isRow) {
            readAll(element, place, texts);
            trace_.tellRow(texts);
            return rows_.add(texts);
        }
        readAttributes(element, place, texts);
        std::vector<std::pair<const IKX_XmlNode*, const XmlPlace*>> outer;
        eachIn(element, place, [&](const IKX_XmlNode& child, const XmlPlace& its) {
            if (its.holdsRows)
                outer.emplace_back(&child, &its);
            else
                readAll(child, its, texts);
        });
        return std::ranges::all_of(
            outer, [&](const auto& child) { return enter(*child.first, *child.second, texts); });
    }

    void readAttributes(const IKX_XmlNode& element, const XmlPlace& place, ImportedRows::Texts& texts) const {
        const IKX_XmlNamedNodeMap attributes = element.GetAttributes();
        for (std::size_t i = 0; i < attributes.GetLength(); ++i) {
            const IKX_XmlNode& attribute = *attributes.Item(i);
            const auto known = place.attributes.find(attribute.GetNodeName());
            const bool isKnown = known != place.attributes.end();
            if (isKnown && known->second)
                texts[known->second] = attribute.GetNodeValue();
            else
                trace_.tellUnused(element.GetNodeName() + '@' + attribute.GetNodeName(), isKnown);
        }
    }
    void readAll(const IKX_XmlNode& element, const XmlPlace& place, ImportedRows::Texts& texts) const {
        readAttributes(element, place, texts);
        if (place.column)
            texts[place.column] = ContentOf(element);
        else if (place.inner.empty() && !place.hasValues())
            trace_.tellUnused(element.GetNodeName(), place.isKnown);
        eachIn(element, place,
               [&](const IKX_XmlNode& child, const XmlPlace& its) { readAll(child, its, texts); });
    }

  private:
    template <typename Take>
    void eachIn(const IKX_XmlNode& element, const XmlPlace& place, const Take& take) const {
        XmlPlaces places(place);
        for (const IKX_XmlNode* child = element.GetFirstChild(); child; child = child->GetNextSibling()) {
            if (child->GetNodeType() != KX_XMLNODETYPE::ELEMENT) continue;
            if (const XmlPlace* its = places.next(child->GetNodeName()))
                take(*child, *its);
            else
                trace_.tellUnused(child->GetNodeName(), false);
        }
    }

    ImportedRows& rows_;
    ImportTrace& trace_;
};

// A large document is never read as a whole: its large elements are taken apart, and what they hold is read
// piece by piece.
class Reading {
  public:
    Reading(std::string_view document, const Markup& markup, const XmlPlace& places, Walk& walk,
            const GoesOn& goesOn)
        : document_(document), markup_(markup), places_(places), walk_(walk), goesOn_(goesOn) {}

    // False: it was ended, a value was refused, or `error` tells what is wrong with the document.
    bool run() {
        MarkupElement root;
        int roots = 0;
        const Markup::Result scanned = markup_.eachElement(document_, [&](const MarkupElement& element) {
            if (++roots == 1) root = element;
            return true;
        });
        if (scanned == Markup::Result::Ended) return false;
        // A schema may stand beside the rows, in an element around both.
        const XmlPlace* known = XmlPlaces(places_).next(root.name);
        const XmlPlace& place = known ? *known : places_;
        if (document_.size() <= kSmall) {
            IKX_XmlDocument whole;
            return load(document_, document_, whole) && walk_.enter(*whole.GetDocumentElement(), place, {});
        }
        const std::string_view before = document_.substr(0, offsetOf(root.text));
        const std::size_t type = before.find("<!DOCTYPE");
        if (type != std::string_view::npos) type_ = before.substr(type);
        if (scanned == Markup::Result::Unbalanced || roots != 1)
            error = "The document has no single root element that holds all others.";
        return error.empty() && enter(root, place, {});
    }
    std::string error;

  private:
    static constexpr std::size_t kSmall = 1 << 16;

    bool enter(const MarkupElement& element, const XmlPlace& place, ImportedRows::Texts texts) {
        if (!goesOn_(static_cast<long>(offsetOf(element.text)), static_cast<long>(document_.size())))
            return false;
        IKX_XmlDocument read;
        if (element.text.size() <= kSmall || place.isRow)
            return load(element.text, element.text, read) &&
                   walk_.enter(*read.GetDocumentElement(), place, std::move(texts));
        const std::string alone = std::string(element.tag) + "</" + std::string(element.name) + '>';
        if (!load(alone, element.text, read)) return false;
        walk_.readAttributes(*read.GetDocumentElement(), place, texts);
        // What holds no rows belongs to all of them, whichever stands first.
        return eachIn(element, place, false,
                      [&](const MarkupElement& child, const XmlPlace& its) {
                          if (!load(child.text, child.text, read)) return false;
                          walk_.readAll(*read.GetDocumentElement(), its, texts);
                          return true;
                      }) &&
               eachIn(element, place, true, [&](const MarkupElement& child, const XmlPlace& its) {
                   return enter(child, its, texts);
               });
    }

    bool eachIn(const MarkupElement& element, const XmlPlace& place, bool holdsRows,
                const std::function<bool(const MarkupElement&, const XmlPlace&)>& take) {
        XmlPlaces places(place);
        return each(element.inside(), [&](const MarkupElement& child) {
            const XmlPlace* its = places.next(child.name);
            if (!its) walk_.passBy(child);
            return !its || its->holdsRows != holdsRows || take(child, *its);
        });
    }

    bool each(std::string_view part, const std::function<bool(const MarkupElement&)>& take) {
        const Markup::Result result = markup_.eachElement(part, take);
        if (result == Markup::Result::Unbalanced) error = "An element isn't closed where it should be.";
        return result == Markup::Result::All;
    }

    std::size_t offsetOf(std::string_view part) const {
        return static_cast<std::size_t>(part.data() - document_.data());
    }
    // `place` is where the text stands in the document.
    bool load(std::string_view text, std::string_view place, IKX_XmlDocument& read) {
        if (read.LoadXML(type_ + std::string(text), KX_XMLENTITIES::READ)) return true;
        const std::string& reason = read.GetLastError();
        constexpr std::string_view kLine = "Line ";
        long line = 0;
        const char* end =
            std::from_chars(reason.data() + kLine.size(), reason.data() + reason.size(), line).ptr;
        line +=
            std::ranges::count(document_.substr(0, offsetOf(place)), '\n') - std::ranges::count(type_, '\n');
        error = std::string(kLine) + std::to_string(line) + end;
        return false;
    }

    std::string_view document_;
    const Markup& markup_;
    const XmlPlace& places_;
    Walk& walk_;
    const GoesOn& goesOn_;
    std::string type_;  // declares entities that any piece may use
};

}  // namespace

Imported ImportXml(Report& report, std::string_view document, const std::string& path, const GoesOn& goesOn) {
    const Markup markup(document, goesOn);
    const std::string name = XmlSetting(report, zveGetImportSettings(report.object.get()).useTemplate);
    std::unique_ptr<XmlPlace> places = PlacesInTemplate(*report.object, name, markup);
    if (!places) places = PlacesInDocument(*report.object, markup);
    if (!places) return {};
    ImportedRows rows(report);
    ImportTrace trace(*report.object, name, path);
    Walk walk(rows, trace);
    Reading reading(document, markup, *places, walk, goesOn);
    Imported imported;
    const bool isWhole = reading.run();
    if (isWhole || rows.wereRefused())
        imported = rows.finish();
    else
        imported.error = reading.error;
    trace.finish(imported);
    if (isWhole && imported.rows == 0 && imported.error.empty() && imported.remark.empty())
        imported.remark = "The file holds no rows that this object could take in.";
    return imported;
}

}  // namespace control
