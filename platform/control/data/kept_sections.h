// What an object keeps beside its rows stands in sections of its own, which hold texts.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/object/model.h"
#include "engine/property/letter_case.h"

namespace control {

inline bool IsCalled(const zve::Element& element, std::string_view keyword) {
    return element.section == zve::Section::UNKNOWN && zve::sameName(element.keyword, keyword);
}

inline zve::Element& AddElement(zve::Object& object, std::string_view keyword,
                                const std::vector<std::string>& texts) {
    zve::Element& element = object.elements.emplace_back();
    element.keyword = keyword;
    for (const std::string& text : texts) {
        zve::Attribute& attribute = element.attributes.emplace_back();
        attribute.form = zve::Form::LOOSE;
        attribute.value = text;
    }
    return element;
}

}  // namespace control
