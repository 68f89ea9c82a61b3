// Compiles and writes objects of growing size. The peers read the same object from XML, as a tree of nodes
// and as a stream that makes the same elements of it, and write it as XML.
#include <QDomDocument>
#include <QXmlStreamReader>
#include <QXmlStreamWriter>
#include <algorithm>
#include <cstdio>
#include <fstream>
#include <iterator>

#include "engine/engine.h"
#include "engine/object/model.h"
#include "engine/source/compiled.h"
#include "engine/source/writer.h"
#include "timing.h"

namespace {

// The sample's own controls over and over, each with a name of its own.
zve::Object Grown(const zve::Object& sample, int controls) {
    zve::Object object = sample;
    // Everything that is no control stays once, so only the number of controls grows.
    std::erase_if(object.elements, [](const zve::Element& element) { return isControl(element.section); });
    // Goes through the sample as often as needed: with 30 controls in it, 100 take three full
    // passes and ten from a fourth. The sample needs at least one control, or this loop would not
    // end.
    for (int made = 0; made < controls;)
        for (const zve::Element& element : sample.elements) {
            if (!isControl(element.section) || made == controls) continue;
            object.elements.push_back(element);
            object.elements.back().set("name", "control_" + std::to_string(++made));
        }
    return object;
}

QString ToQt(std::string_view text) {
    return QString::fromUtf8(text.data(), qsizetype(text.size()));
}

// An element becomes a node named by its keyword, and each attribute a node inside it with the
// value as its text. ObjectOf reads just this form, so the two have to be changed together.
void WriteXml(const zve::Element& element, QXmlStreamWriter& xml) {
    xml.writeStartElement(ToQt(keywordOf(element.section)));
    for (const zve::Attribute& attribute : element.attributes) {
        xml.writeStartElement(ToQt(attribute.name()));
        // Has to come before the characters, since the writer can add an XML attribute only right
        // after the start of its element. ObjectOf reads a missing one as an empty text.
        if (!attribute.expression.empty()) xml.writeAttribute("expression", ToQt(attribute.expression));
        xml.writeCharacters(ToQt(attribute.value));
        xml.writeEndElement();
    }
    for (const zve::Element& child : element.children) WriteXml(child, xml);
    xml.writeEndElement();
}

QByteArray XmlOf(const zve::Object& object) {
    QByteArray text;
    QXmlStreamWriter xml(&text);
    xml.writeStartDocument();
    xml.writeStartElement("object");
    for (const zve::Element& element : object.elements) WriteXml(element, xml);
    xml.writeEndDocument();
    return text;
}

// Keeps all that a compiled object keeps.
zve::Object ObjectOf(const QByteArray& text) {
    zve::Object object;
    QXmlStreamReader xml(text);
    // The path of elements that are open now, the innermost last. The pointers stay good because
    // only the vectors of the innermost element grow while it is open.
    std::vector<zve::Element*> open;
    while (!xml.atEnd()) {
        const QXmlStreamReader::TokenType token = xml.readNext();
        // The end of the root finds the path empty, hence the check.
        if (token == QXmlStreamReader::EndElement && !open.empty()) open.pop_back();
        if (token != QXmlStreamReader::StartElement || xml.name() == QLatin1String("object")) continue;
        const std::string name = xml.name().toString().toStdString();
        if (open.empty()) {
            // The place of a keyword in the list is taken as the number of its section, so the
            // list has to keep the order of the enum.
            const auto keyword = std::ranges::find(zve::kSectionKeywords, name);
            const auto section = zve::Section(keyword - zve::kSectionKeywords.begin());
            open.push_back(&object.elements.emplace_back(section));
        } else if (const zve::PropertyId property = zve::findProperty(name);
                   property == zve::PropertyId("column") && open.size() == 1) {
            // Only right below a top element does this name start a table column. Further inside
            // it is read as a property.
            open.push_back(&open.back()->children.emplace_back(zve::Section::TABLE_COLUMN));
        } else {
            zve::Attribute& attribute = open.back()->attributes.emplace_back();
            attribute.property = property;
            // Has to be read before the text, because readElementText moves the reader on to the
            // end of the node. So attributes never enter the path and need no pop.
            attribute.expression = xml.attributes().value("expression").toString().toStdString();
            attribute.value = xml.readElementText().toStdString();
        }
    }
    // The loop also ends at broken XML, which would otherwise pass for a shorter object.
    if (xml.hasError()) std::abort();
    return object;
}

ZVE_OBJECT* CompileFile(const char* path) {
    // Binary, so that the line ends reach the compiler as they are in the file.
    std::ifstream file(path, std::ios::binary);
    if (!file) GiveUp((std::string(path) + " can't be read").c_str());
    return zveCompile(std::string(std::istreambuf_iterator<char>(file), {}));
}

}  // namespace

int main(int count, char** arguments) {
    ZVE_OBJECT* sample = CompileFile(count > 1 ? arguments[1] : SAMPLE);
    if (!sample) GiveUp(zveLastError().text.c_str());

    KeepFreedMemory();

    // Times are for each control, so that linear growth shows as equal numbers.
    std::printf("%9s %10s %10s %10s %10s %10s %10s   %s\n", "controls", "compile us", "load us", "tree us",
                "stream us", "write us", "XML us",
                "compile : tree, compile : stream, load : compile, write : XML");
    for (const int controls : Sizes({100, 1000, 10000})) {
        // The source, the XML and the stored form all come from this one object, so every reader
        // has the same content before it.
        const zve::Object object = Grown(sample->object, controls);
        const std::string source = writeObject(object);
        const QByteArray xml = XmlOf(object);
        // Makes sure, before anything is timed, that the stream reader finds as many top elements
        // as were written.
        if (ObjectOf(xml).elements.size() != object.elements.size()) std::abort();
        // Turns milliseconds for all controls into microseconds for one: 5 ms for 1000 controls
        // are 5.00.
        const double unit = 1e3 / controls;
        // Destroying the object is part of the time, here and for the stored form. The peers free
        // their results inside the measured work too.
        const double compile = unit * BestOf(5, [&] { zveDestroyObject(zveCompile(source)); });
        const std::string stored = zve::storeCompiled(object);
        // The same call as for the source: zveCompile is given the stored form in place of the
        // text.
        const double load = unit * BestOf(5, [&] { zveDestroyObject(zveCompile(stored)); });
        const double tree = unit * BestOf(5, [&] {
                                QDomDocument document;
                                if (!document.setContent(xml)) std::abort();
                            });
        const double stream = unit * BestOf(5, [&] { ObjectOf(xml); });
        const double write = unit * BestOf(5, [&] { writeObject(object); });
        const double writtenXml = unit * BestOf(5, [&] { XmlOf(object); });
        std::printf("%9d %10.2f %10.2f %10.2f %10.2f %10.2f %10.2f   %.2f, %.2f, %.2f, %.2f\n", controls,
                    compile, load, tree, stream, write, writtenXml, compile / tree, compile / stream,
                    load / compile, write / writtenXml);
    }
    // Every size is grown from the sample, so it is destroyed only after the last one.
    zveDestroyObject(sample);
}
