#include "control/output/xml.h"

#include <algorithm>
#include <filesystem>

#include "control/data/xml_places.h"
#include "control/output/html_markup.h"
#include "control/output/may_replace_file.h"
#include "control/output/xml_schema.h"
#include "engine/access/scope.h"
#include "engine/source/escape.h"
#include "runtime/xml/characters.h"
#include "runtime/xml/encoding.h"
#include "runtime/xml/xml.h"
#include "win32/text_marks.h"
#include "win32/whole_file.h"

namespace control {
namespace {

using Evaluator = std::unique_ptr<zve::Evaluator>;

// A node of the template, ready to be written again and again.
struct Part {
    enum Kind { Fixed, Value, Section, Report, Element } kind = Fixed;
    std::string name;                // of an element, an attribute or a report's control
    std::string text;                // fixed: as it stands in the document
    Evaluator value;                 // in the place of the text
    std::unique_ptr<RowCells> cell;  // likewise: a column or a field, as files without layout have it
    Evaluator condition;             // without which it is left out
    std::vector<Part> attributes, children;
    enum Repeats { Once, EachRow, EachGroup } repeats = Once;
    int level = 0;  // of the group, from 1
};

class PartMaker {
  public:
    explicit PartMaker(control::Report& report) : report_(report), scope_(*report.object) {}

    // Without those that stand too deep.
    std::vector<Part> childrenOf(const IKX_XmlNode& parent) {
        std::vector<Part> parts;
        if (depth_ == kDeepestXml) {
            isTooDeep |= parent.HasChildNodes();
            return parts;
        }
        ++depth_;
        for (const IKX_XmlNode* node = parent.GetFirstChild(); node; node = node->GetNextSibling())
            parts.push_back(partOf(*node));
        --depth_;
        return parts;
    }
    Evaluator compiled(std::string_view text) const {
        std::string error;
        auto expression = zve::Expression::compile(text, scope_, error);
        return expression ? std::make_unique<zve::Evaluator>(std::move(*expression), report_.placement)
                          : nullptr;
    }

    bool isTooDeep = false;

  private:
    Part partOf(const IKX_XmlNode& node) {
        Part part;
        switch (node.GetNodeType()) {
            case KX_XMLNODETYPE::ELEMENT:
                return elementOf(node);
            case KX_XMLNODETYPE::TEXT:
                part.kind = Part::Value;
                part.text = node.GetNodeValue();
                if (!refersToControl(part) && !refersToColumn(part, part.text))
                    part.value = compiled(part.text);
                return part;
            case KX_XMLNODETYPE::CDATA_SECTION:
                part.kind = Part::Section;
                part.text = node.GetNodeValue();
                readCondition(part);
                return part;
            case KX_XMLNODETYPE::XML_DECLARATION:  // the document is in another encoding than the template
                return part;
            default:
                part.text = kxvmXmlNodeText(node);
                return part;
        }
    }

    Part elementOf(const IKX_XmlNode& node) {
        Part element;
        element.kind = Part::Element;
        element.name = node.GetNodeName();
        const IKX_XmlNamedNodeMap attributes = node.GetAttributes();
        for (std::size_t i = 0; i < attributes.GetLength(); ++i) {
            const std::string &name = attributes.Item(i)->GetNodeName(),
                              &value = attributes.Item(i)->GetNodeValue();
            if (name == kXmlBandMark) {
                element.repeats = value == "detail" ? Part::EachRow : Part::EachGroup;
                continue;
            }
            Part& attribute = element.attributes.emplace_back();
            attribute.name = name;
            attribute.text = value;
            readCondition(attribute);
            refersToControl(attribute);
        }
        element.children = childrenOf(node);
        return element;
    }

    // "value~tcondition"; "~texpression" alone is a value.
    void readCondition(Part& part) const {
        const std::size_t separator = part.text.find(kXmlExpressionMark);
        if (separator == std::string::npos) return;
        (separator == 0 ? part.value : part.condition) =
            compiled(part.text.substr(separator + kXmlExpressionMark.size()));
        part.text.resize(separator);
    }

    bool refersToColumn(Part& part, std::string_view text) const {
        for (const ZVE_COLUMN& column : zveGetColumns(report_.object.get()))
            if (text == '#' + std::to_string(column.number))
                part.cell = std::make_unique<RowCells>(report_, Columns{{column}});
        return part.cell != nullptr;
    }

    bool refersToControl(Part& part) const {
        const zve::Element* control = ControlReferredTo(report_.object->object, part.text);
        if (!control) return false;
        switch (control->section) {
            case zve::Section::COLUMN:
                return refersToColumn(part, '#' + std::string(control->value("id")));
            case zve::Section::COMPUTE: {
                Columns field(1);
                field[0].field = control->value("name");
                part.cell = std::make_unique<RowCells>(report_, field);
                return true;
            }
            case zve::Section::TEXT:
                part.text = GetTextWithoutMarks(control->value("text"));
                part.value = compiled(control->expression("text"));
                return true;
            case zve::Section::REPORT:
                if (!part.name.empty()) return false;  // an attribute has no room for rows
                part.kind = Part::Report;
                part.name = part.text;
                return true;
            default:
                return false;
        }
    }

    control::Report& report_;
    zve::ObjectScope scope_;
    int depth_ = 0;
};

class Writer {
  public:
    // `metadata`: of the whole document; a report within it has none.
    Writer(Report& report, std::string& out, const std::string& path, XmlMetadata* metadata,
           std::string& problem, const GoesOn& goesOn)
        : report_(report),
          out_(out),
          path_(path),
          metadata_(metadata),
          problem_(problem),
          goesOn_(goesOn),
          maker_(report),
          settings_(zveGetExportSettings(report.object.get())),
          chosen_(settings_.templates.find(XmlSetting(report_, settings_.useTemplate))),
          spaced_(zve::flagIn(XmlSetting(report_, settings_.includeWhitespace))) {
        if (!chosen_ || !document_.LoadXML(chosen_->xml)) document_.LoadXML(plainTemplate());
        parts_ = maker_.childrenOf(document_);
        for (Part& part : parts_)
            if (part.kind == Part::Element)
                spreadGroups(part, zve::flagIn(XmlSetting(report_, settings_.headGroups)));
    }

    // False: the work was ended.
    bool write() {
        if (maker_.isTooDeep) problem_ = "The export template nests its elements too deep.";
        if (!problem_.empty()) return false;
        if (metadata_) writeBeginning();
        if (metadata_ && !metadata_->problem.empty()) return false;
        for (Part& part : parts_) {
            if (part.kind != Part::Element) {
                if (metadata_) write(part, 1, {}, 0);
                continue;
            }
            out_ += before_;
            write(part, 1, {1, report_.rows->count()}, 0);
            out_ += behind_;
        }
        return !stopped_;
    }

    std::string encoding{zveGetDefaultXmlEncoding()};  // that the document names

  private:
    std::string plainTemplate() const {
        std::string text = "<Zevoform><row __kxband=\"detail\">";
        const auto add = [&](const std::string& name, const std::string& content,
                             const std::string& attributes) {
            const std::string tag = kxxml::isName(name) ? name : "column_" + content.substr(1);
            text += '<' + tag + attributes + '>' + content + "</" + tag + '>';
        };
        const auto addControl = [&](const std::string& name, const std::string& attributes) {
            if (kxxml::isName(name)) add(name, name, attributes);
        };
        const std::vector<ZVE_COLUMN> all = zveGetColumns(report_.object.get());
        for (const ShownColumn& shown : report_.shownColumns()) {
            if (!shown.number) {
                addControl(shown.field, shown.name == shown.field ? "" : headingOf(shown));
                continue;
            }
            const std::string& name = all[static_cast<std::size_t>(shown.number) - 1].name;
            add(name, '#' + std::to_string(shown.number), shown.name == name ? "" : headingOf(shown));
        }
        for (const zve::Element& element : report_.object->object.elements)
            if (element.section == zve::Section::REPORT) addControl(std::string(element.value("name")), {});
        return text + "</row></Zevoform>";
    }

    // An expression, as a plain text might be the name of a control.
    static std::string headingOf(const ZVE_COLUMN& column) {
        std::string attribute = " heading=\"";
        kxxml::appendEscaped(attribute,
                             std::string(kXmlExpressionMark) + '"' + zveEscapeText(column.name) + '"', true);
        return attribute + '"';
    }

    void writeBeginning() {
        if (chosen_ && kxxml::isKnownEncoding(chosen_->encoding)) encoding = chosen_->encoding;
        out_ += "<?xml version=\"1.0\" encoding=\"" + encoding + '"' + standalone() + "?>";
        const bool declaresType = chosen_ && !(chosen_->publicId.empty() && chosen_->systemId.empty() &&
                                               chosen_->internalSubset.empty());
        if (settings_.metadataType == kSchema) addSchema();
        if (document_.GetDoctype()) return;
        if (declaresType)
            writeType(chosen_->publicId, chosen_->systemId, chosen_->internalSubset);
        else if (settings_.metadataType == kDocumentType)
            addDocumentType();
    }

    std::string standalone() const {
        const auto* declaration = dynamic_cast<const IKX_XmlDeclaration*>(document_.GetFirstChild());
        const std::string said = declaration ? declaration->GetStandalone() : std::string();
        return said.empty() ? said : " standalone=\"" + said + '"';
    }

    void writeType(const std::string& publicId, const std::string& systemId, const std::string& subset) {
        const std::string& name = document_.GetDocumentElement()->GetTagName();
        IKX_XmlDocument type;
        type.InitDocument({}, name, name, publicId, systemId, subset);
        if (type.GetDoctype()) out_ += kxvmXmlNodeText(*type.GetDoctype());
    }

    // ---- What the document may hold

    static constexpr int kSchema = 1, kDocumentType = 2;

    Part& root() { return *std::ranges::find(parts_, Part::Element, &Part::kind); }

    void describe(const Part& part, XmlDescription& description) const {
        XmlDescription::Element element;
        for (const Part& attribute : part.attributes) element.attributes.push_back(attribute.name);
        for (const Part& child : part.children) {
            if (child.kind == Part::Element) {
                element.children.push_back({child.name, child.repeats != Part::Once});
                describe(child, description);
            } else if (child.kind == Part::Report) {
                describeReport(child.name, element, description);
            } else {
                element.holdsText |= child.kind != Part::Fixed || !child.text.starts_with('<');
            }
        }
        description.add(part.name, std::move(element));
    }

    // All rows have the same report there, each with rows of its own.
    void describeReport(const std::string& control, XmlDescription::Element& outer,
                        XmlDescription& description) const {
        Report* inner = report_.nestedIn(1, control);
        if (!inner) return;
        Writer writer(*inner, out_, path_, nullptr, problem_, goesOn_);
        outer.children.push_back({writer.root().name, true});
        writer.describe(writer.root(), description);
    }

    // The name by which the document calls the file.
    std::string putBeside(std::string_view ending, const std::string& text) {
        constexpr std::string_view kHeading =
            "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<!-- Tells what exported rows look like -->\n";
        const std::filesystem::path file = std::filesystem::path(path_).replace_extension(ending);
        metadata_->path = file.string();
        metadata_->text = std::string(kHeading) + text;
        metadata_->problem = WhyNotToReplace(metadata_->path, kHeading);
        return EscapedUrl(file.filename().string());
    }

    void addDocumentType() {
        XmlDescription description;
        describe(root(), description);
        const std::string text = description.documentType();
        if (settings_.saveMetadata)
            writeType({}, putBeside(".dtd", text), {});
        else
            writeType({}, {}, text);
    }

    // Within the document, the schema and the rows stand side by side in an element around both.
    void addSchema() {
        XmlDescription description;
        describe(root(), description);
        const std::string uri = schemaOption("uri"), prefix = schemaOption("prefix"),
                          wrapper = schemaOption("rootname");
        const std::string &name = root().name, ofElements = name.substr(0, name.find(':') + 1);
        XmlNamespace space;
        if (!ofElements.empty()) space.ofElements = ofElements.substr(0, ofElements.size() - 1);
        const std::string declaration = ofElements.empty() ? "xmlns" : "xmlns:" + space.ofElements;
        const auto declared = std::ranges::find(root().attributes, declaration, &Part::name);
        space.address = declared == root().attributes.end() ? uri : declared->text;
        if (kxxml::isName(prefix) && prefix.find(':') == std::string::npos && prefix != "xs")
            space.prefix = prefix;
        if (!space.address.empty()) setAttribute(declaration, space.address);
        const std::string schema = description.schema(space);
        if (!settings_.saveMetadata) {
            const std::string around = kxxml::isName(wrapper) ? wrapper : "document";
            before_ = '<' + around + '>' + schema;
            behind_ = "</" + around + '>';
            return;
        }
        const std::string file = putBeside(".xsd", schema);
        setAttribute("xmlns:xsi", "http://www.w3.org/2001/XMLSchema-instance");
        if (space.address.empty())
            setAttribute("xsi:noNamespaceSchemaLocation", file);
        else
            setAttribute("xsi:schemaLocation", space.address + ' ' + file);
    }

    void setAttribute(const std::string& name, const std::string& text) {
        std::vector<Part>& attributes = root().attributes;
        std::erase_if(attributes, [&](const Part& attribute) { return attribute.name == name; });
        attributes.emplace_back().name = name;
        attributes.back().text = text;
    }

    std::string schemaOption(std::string_view name) const {
        IKX_XmlDocument options;
        if (!chosen_ || !options.LoadXML(chosen_->options)) return {};
        for (const IKX_XmlNode* schema = options.GetDocumentElement()->GetFirstChild(); schema;
             schema = schema->GetNextSibling())
            for (const IKX_XmlNode* option = schema->GetFirstChild(); option;
                 option = option->GetNextSibling())
                if (option->GetNodeName() == name && option->GetFirstChild())
                    return option->GetFirstChild()->GetNodeValue();
        return {};
    }

    // ---- The rows

    // The elements around the rows repeat for their groups: marked ones do, and the outermost when the
    // headers are to come again with each group.
    void spreadGroups(Part& root, bool headGroups) {
        std::vector<Part*> way;
        findRows(root, way);
        if (way.size() < 2) return;
        way.erase(way.begin());
        Part& outermost = *way.front();
        if (headGroups && outermost.repeats == Part::Once) outermost.repeats = Part::EachGroup;
        int level = outermost.repeats == Part::EachGroup ? 0 : 1;
        for (Part* part : way)
            if (part->repeats == Part::EachGroup) part->level = ++level;
        for (Part* part : way)
            if (part->level > static_cast<int>(report_.plan.groups.size())) part->repeats = Part::Once;
    }
    static bool findRows(Part& part, std::vector<Part*>& way) {
        way.push_back(&part);
        if (part.repeats == Part::EachRow) return true;
        for (Part& child : part.children)
            if (child.kind == Part::Element && findRows(child, way)) return true;
        way.pop_back();
        return false;
    }

    void write(Part& part, long row, zve::RowRange rows, int depth) {
        if (part.condition && !part.condition->isTrue(row)) return;
        switch (part.kind) {
            case Part::Element:
                return writeElements(part, row, rows, depth);
            case Part::Value:
                return writeValue(part, row);
            case Part::Section:
                return writeSection(textOf(part, row));
            case Part::Report:
                return writeReport(part.name, row);
            case Part::Fixed:
                out_ += part.text;
        }
    }

    static zve::Value valueOf(Part& part, long row) {
        if (part.cell) return part.cell->of(row).front();
        return part.value ? part.value->evaluate(row) : zve::Value(part.text);
    }

    // An element without contents holds null; an empty text is an empty section.
    void writeValue(Part& part, long row) {
        const zve::Value value = valueOf(part, row);
        const std::string text = zve::plainText(value);
        if (text.empty() && !zve::isNull(value)) return writeSection({});
        kxxml::appendEscaped(out_, text, false);
    }

    void writeReport(const std::string& control, long row) {
        Report* inner = report_.nestedIn(row, control);
        const GoesOn goesOn = [&](long, long) { return goesOn_(row, report_.rows->count()); };
        if (inner && !stopped_) stopped_ = !Writer(*inner, out_, path_, nullptr, problem_, goesOn).write();
    }

    void writeSection(std::string_view content) {
        constexpr std::string_view kEnd = "]]>";
        std::string text = kxxml::withoutForbidden(content);
        for (std::size_t at = 0; (at = text.find(kEnd, at)) != text.npos; at += kEnd.size())
            text.insert(at + 2, "]]><![CDATA[");
        out_ += "<![CDATA[" + text + "]]>";
    }

    static std::string textOf(Part& part, long row) { return zve::plainText(valueOf(part, row)); }

    void writeElements(Part& part, long row, zve::RowRange rows, int depth) {
        if (part.repeats == Part::Once) return writeElement(part, row, rows, depth);
        for (long next = rows.first; next <= std::min(rows.last, report_.rows->count()) && !stopped_;) {
            zve::RowRange range{next, next};
            if (part.repeats == Part::EachGroup)
                range.last = std::clamp(report_.placement.groupRows(part.level, next).last, next, rows.last);
            writeElement(part, next, range, depth);
            next = range.last + 1;
            stopped_ = !goesOn_(range.last, report_.rows->count());
        }
    }

    void writeElement(Part& part, long row, zve::RowRange rows, int depth) {
        beginLine(depth);
        out_ += '<' + part.name;
        for (Part& attribute : part.attributes) {
            if (attribute.condition && !attribute.condition->isTrue(row)) continue;
            out_ += ' ' + attribute.name + "=\"";
            kxxml::appendEscaped(out_, textOf(attribute, row), true);
            out_ += '"';
        }
        out_ += '>';
        for (Part& child : part.children) write(child, row, rows, depth + 1);
        const bool holdsElements =
            std::ranges::any_of(part.children, [](const Part& child) { return child.kind == Part::Element; });
        if (holdsElements) beginLine(depth);
        out_ += "</" + part.name + '>';
    }

    void beginLine(int depth) {
        if (spaced_) out_.append("\r\n").append(static_cast<std::size_t>(depth), '\t');
    }

    Report& report_;
    std::string& out_;
    const std::string& path_;
    XmlMetadata* metadata_;
    std::string& problem_;
    const GoesOn& goesOn_;
    PartMaker maker_;
    const ZVE_EXPORTSETTINGS settings_;
    const ZVE_XMLTEMPLATE* const chosen_;
    const bool spaced_;
    IKX_XmlDocument document_;
    std::vector<Part> parts_;
    std::string before_, behind_;  // the root element
    bool stopped_ = false;
};

}  // namespace

void XmlMetadata::save() {
    if (!path.empty()) kxvmWriteWholeFile(path, text, &problem);
}

bool WriteXml(Report& report, const std::string& path, std::string& out, XmlMetadata& metadata,
              const GoesOn& goesOn) {
    std::string text;
    std::optional<Writer> writer;
    std::optional<kxxml::Encoder> encoder;
    const auto hand = [&] {
        if (!encoder && writer->encoding != zveGetDefaultXmlEncoding()) encoder.emplace(writer->encoding);
        if (encoder)
            encoder->append(text, out);
        else
            out += text;
        text.clear();
    };
    const GoesOn handsOn = [&](long row, long count) { return hand(), goesOn(row, count); };
    writer.emplace(report, text, path, &metadata, metadata.problem, handsOn);
    const bool isWhole = writer->write();
    hand();
    return isWhole;
}

}  // namespace control
