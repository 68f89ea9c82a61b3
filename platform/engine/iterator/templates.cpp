#include "engine/iterator/templates.h"

#include <algorithm>

#include "engine/object/model.h"
#include "engine/property/letter_case.h"

namespace zve {
namespace {

struct TemplateField {
    PropertyId property;
    std::string ZVE_XMLTEMPLATE::*member;
};

// In the order in which they are written.
constexpr TemplateField kFields[] = {
    {"comment", &ZVE_XMLTEMPLATE::comment},
    {"encoding", &ZVE_XMLTEMPLATE::encoding},
    {"internalsubset", &ZVE_XMLTEMPLATE::internalSubset},
    {"name", &ZVE_XMLTEMPLATE::name},
    {"publicid", &ZVE_XMLTEMPLATE::publicId},
    {"systemid", &ZVE_XMLTEMPLATE::systemId},
    {"xml", &ZVE_XMLTEMPLATE::xml},
    {"options", &ZVE_XMLTEMPLATE::options},
};

template <typename Templates>
auto findIn(Templates& templates, std::string_view name) {
    return std::ranges::find(templates, lowerCase(name),
                             [](const ZVE_XMLTEMPLATE& known) { return lowerCase(known.name); });
}

}  // namespace

ZVE_XMLTEMPLATE readTemplate(const Element& item) {
    ZVE_XMLTEMPLATE read;
    for (const auto& [property, member] : kFields) read.*member = item.value(property);
    return read;
}

}  // namespace zve

const ZVE_XMLTEMPLATE* ZVE_XMLTEMPLATES::find(std::string_view name) const {
    const auto found = zve::findIn(all_, name);
    return found == all_.end() ? nullptr : &*found;
}

void ZVE_XMLTEMPLATES::store(ZVE_XMLTEMPLATE changed) {
    const auto known = zve::findIn(all_, changed.name);
    if (known == all_.end())
        all_.push_back(std::move(changed));
    else
        *known = std::move(changed);
}

bool ZVE_XMLTEMPLATES::remove(std::string_view name) {
    const auto known = zve::findIn(all_, name);
    if (known == all_.end()) return false;
    all_.erase(known);
    return true;
}

void zveWriteTemplates(const ZVE_XMLTEMPLATES& templates, zve::Element& section) {
    section.children.clear();
    for (const ZVE_XMLTEMPLATE& of : templates.all()) {
        zve::Element& item = section.children.emplace_back(zve::Section::TEMPLATE);
        item.place = section.attributes.size();
        for (const auto& [property, member] : zve::kFields)
            if (!(of.*member).empty()) item.set(property, of.*member);
    }
}

std::string_view zveGetDefaultXmlEncoding() {
    return "UTF-8";
}
