// Compiles and writes objects of growing size. The peer reads the same object as an XML document.
#include <malloc.h>

#include <QDomDocument>
#include <QXmlStreamWriter>
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <functional>
#include <iterator>

#include "engine/engine.h"
#include "engine/object/model.h"
#include "engine/source/writer.h"

namespace {

double seconds(const std::function<void()>& work) {
    double best = 1e9;
    for (int run = 0; run < 5; ++run) {
        const auto start = std::chrono::steady_clock::now();
        work();
        best =
            std::min(best, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
    return best;
}

// The sample's own controls over and over, each with a name of its own.
zve::Object grown(const zve::Object& sample, int controls) {
    zve::Object object = sample;
    std::erase_if(object.elements, [](const zve::Element& element) { return isControl(element.section); });
    for (int made = 0; made < controls;)
        for (const zve::Element& element : sample.elements) {
            if (!isControl(element.section) || made == controls) continue;
            object.elements.push_back(element);
            object.elements.back().set("name", "control_" + std::to_string(++made));
        }
    return object;
}

QString toQt(std::string_view text) {
    return QString::fromUtf8(text.data(), qsizetype(text.size()));
}

void writeXml(const zve::Element& element, QXmlStreamWriter& xml) {
    xml.writeStartElement(toQt(keywordOf(element.section)));
    for (const zve::Attribute& attribute : element.attributes) {
        xml.writeStartElement(toQt(attribute.name()));
        if (!attribute.expression.empty()) xml.writeAttribute("expression", toQt(attribute.expression));
        xml.writeCharacters(toQt(attribute.value));
        xml.writeEndElement();
    }
    for (const zve::Element& child : element.children) writeXml(child, xml);
    xml.writeEndElement();
}

QByteArray xmlOf(const zve::Object& object) {
    QByteArray text;
    QXmlStreamWriter xml(&text);
    xml.writeStartDocument();
    xml.writeStartElement("object");
    for (const zve::Element& element : object.elements) writeXml(element, xml);
    xml.writeEndDocument();
    return text;
}

ZVE_OBJECT* compileFile(const char* path) {
    std::ifstream file(path, std::ios::binary);
    return zveCompile(std::string(std::istreambuf_iterator<char>(file), {}));
}

}  // namespace

int main(int count, char** arguments) {
    ZVE_OBJECT* sample = compileFile(count > 1 ? arguments[1] : "samples/employee_card.srz");
    if (!sample) return std::printf("%s\n", zveLastError().text.c_str()), 1;

    // Freed memory stays with the program: fetching its pages anew would outweigh the work of both sides.
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    mallopt(M_MMAP_THRESHOLD, 1 << 30);

    std::printf("%9s %12s %12s %12s %24s\n", "controls", "compile us", "write us", "peer us",
                "compile + write : peer");
    for (const int controls : {100, 1000, 10000}) {
        const zve::Object object = grown(sample->object, controls);
        const std::string source = writeObject(object);
        const QByteArray xml = xmlOf(object);
        const double compile = seconds([&] { zveDestroyObject(zveCompile(source)); });
        const double write = seconds([&] { writeObject(object); });
        const double peer = seconds([&] {
            QDomDocument document;
            if (!document.setContent(xml)) std::abort();
        });
        // Times are for each control, so that linear growth shows as equal numbers.
        std::printf("%9d %12.2f %12.2f %12.2f %24.2f\n", controls, compile / controls * 1e6,
                    write / controls * 1e6, peer / controls * 1e6, (compile + write) / peer);
    }
    zveDestroyObject(sample);
}
