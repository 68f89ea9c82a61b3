// Fills the records of iterator.h from the attributes of a control or section, by tables that pair a
// property with a member.
#pragma once

#include <string_view>
#include <variant>

#include "engine/iterator/iterator.h"
#include "engine/object/model.h"

namespace zve {

// An attribute that is stated with an empty value still has isSet true, which tells it from a
// missing one.
inline ZVE_ATTR attributeOf(const Element& element, PropertyId property) {
    const Attribute* attribute = element.attribute(property);
    if (!attribute) return {};
    return {attribute->value, attribute->expression, true};
}

// The kinds of member that a table can name. A further one needs its own overload in ValueReader,
// whose non-const references allow no conversion.
template <typename Record>
using Member = std::variant<ZVE_ATTR Record::*, std::string_view Record::*, std::string Record::*,
                            int Record::*, bool Record::*, std::uint32_t Record::*>;

template <typename Record>
struct Field {
    PropertyId property;
    Member<Record> member;
};

// The member's type selects the conversion. Only a ZVE_ATTR keeps the expression and whether the
// attribute was set; the other types hold just a value.
struct ValueReader {
    const Element& element;
    PropertyId property;

    void operator()(ZVE_ATTR& member) const { member = attributeOf(element, property); }
    void operator()(std::string_view& member) const { member = element.value(property); }
    void operator()(std::string& member) const { member = element.value(property); }
    void operator()(int& member) const { member = int(element.number(property)); }
    void operator()(bool& member) const { member = element.flag(property); }
    void operator()(std::uint32_t& member) const { member = std::uint32_t(element.number(property)); }
};

// Assigns every member in the table, also when its property is absent. A default set before the
// call therefore survives only in members that the table doesn't name.
template <typename Record, typename Fields>
void readFields(const Element& element, const Fields& fields, Record& record) {
    for (const auto& field : fields)
        std::visit([&](auto member) { ValueReader{element, field.property}(record.*member); }, field.member);
}

// What every control on a band has.
void readCommon(const Element& control, ZVE_COMMONATTRS& attributes);
void readPlace(const Element& control, ZVE_PLACE& place);

}  // namespace zve
