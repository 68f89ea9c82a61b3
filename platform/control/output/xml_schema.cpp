#include "control/output/xml_schema.h"

#include <algorithm>

#include "runtime/xml/characters.h"

namespace control {
namespace {

std::string Attribute(std::string_view name, std::string_view value) {
    std::string text = ' ' + std::string(name) + "=\"";
    kxxml::appendEscaped(text, value, true);
    return text + '"';
}

std::string_view PrefixOf(std::string_view name) {
    const std::size_t end = name.find(':');
    return name.substr(0, end == std::string_view::npos ? 0 : end);
}
std::string_view WithoutPrefix(std::string_view name) {
    return name.substr(name.find(':') + 1);
}

bool Contains(const std::vector<XmlDescription::Child>& children, const std::string& name) {
    return std::ranges::find(children, name, &XmlDescription::Child::name) != children.end();
}

}  // namespace

void XmlDescription::add(const std::string& name, Element element) {
    const auto [place, isNew] = elements_.try_emplace(name);
    Described& described = place->second;
    described.isOrdered &= isNew;
    described.holdsText |= element.holdsText;
    for (Child& child : element.children)
        if (Contains(described.children, child.name))
            described.isOrdered = false;
        else
            described.children.push_back(std::move(child));
    for (std::string& each : element.attributes)
        if (std::ranges::find(described.attributes, each) == described.attributes.end())
            described.attributes.push_back(std::move(each));
}

std::string XmlDescription::documentType() const {
    std::string text;
    for (const auto& [name, element] : elements_) {
        const bool isSequence = element.isOrdered && !element.holdsText;
        std::string content = element.holdsText ? "#PCDATA" : "";
        for (const Child& child : element.children) {
            if (!content.empty()) content += isSequence ? ',' : '|';
            content += child.name + (isSequence && child.repeats ? "*" : "");
        }
        const bool isTextOnly = element.holdsText && element.children.empty();
        text += "<!ELEMENT " + name + ' ' +
                (content.empty() ? "EMPTY" : '(' + content + (isSequence || isTextOnly ? ")" : ")*")) + ">\n";
        for (const std::string& each : element.attributes)
            text += "<!ATTLIST " + name + ' ' + each + " CDATA #IMPLIED>\n";
    }
    return text;
}

std::string XmlDescription::schema(const XmlNamespace& space) const {
    const bool hasPrefix = !space.address.empty() && !space.prefix.empty();
    std::string text = "<xs:schema xmlns:xs=\"http://www.w3.org/2001/XMLSchema\"";
    if (!space.address.empty())
        text += Attribute("targetNamespace", space.address) +
                Attribute(hasPrefix ? "xmlns:" + space.prefix : "xmlns", space.address);
    text += ">\n";
    for (const auto& [name, element] : elements_)
        if (PrefixOf(name) == space.ofElements)
            text += "<xs:element" + Attribute("name", WithoutPrefix(name)) + "><xs:complexType" +
                    (element.holdsText ? " mixed=\"true\">" : ">") +
                    childrenOf(element, space, hasPrefix ? space.prefix + ':' : "") + attributesOf(element) +
                    "</xs:complexType></xs:element>\n";
    return text + "</xs:schema>";
}

std::string XmlDescription::childrenOf(const Described& element, const XmlNamespace& space,
                                       const std::string& prefix) {
    if (element.children.empty()) return {};
    const auto isOther = [&](const Child& child) { return PrefixOf(child.name) != space.ofElements; };
    const std::string anyNumber = " minOccurs=\"0\" maxOccurs=\"unbounded\"";
    if (std::ranges::any_of(element.children, isOther))
        return "<xs:sequence><xs:any processContents=\"lax\"" + anyNumber + "/></xs:sequence>";
    const std::string order = element.isOrdered ? "sequence" : "choice";
    std::string text = "<xs:" + order + (element.isOrdered ? "" : anyNumber) + '>';
    for (const Child& child : element.children)
        text += "<xs:element" + Attribute("ref", prefix + std::string(WithoutPrefix(child.name))) +
                (child.repeats && element.isOrdered ? anyNumber : "") + "/>";
    return text + "</xs:" + order + '>';
}

std::string XmlDescription::attributesOf(const Element& element) {
    std::string text;
    bool hasOthers = false;
    for (const std::string& name : element.attributes) {
        const bool isDeclaration = name == "xmlns" || PrefixOf(name) == "xmlns";
        if (isDeclaration) continue;
        if (PrefixOf(name).empty())
            text += "<xs:attribute" + Attribute("name", name) + "/>";
        else
            hasOthers = true;
    }
    return hasOthers ? text + "<xs:anyAttribute processContents=\"lax\"/>" : text;
}

}  // namespace control
