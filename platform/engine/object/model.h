// An object in memory, with everything that its source text says: sections, such as bands and controls, and
// their attributes. Which attributes there are: property/rows.h.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/object/section.h"
#include "engine/property/table.h"

namespace zve {

enum class Form : std::uint8_t {
    BARE,    // key=value
    QUOTED,  // key="value~texpression"
    LIST,    // key=(…), the value keeps its parentheses
    FLAG,    // key alone
    LOOSE,   // "value" alone
};

struct Attribute {
    PropertyId property;      // not known() when the table doesn't have it: then it goes by its foreign name
    std::uint16_t index = 0;  // the n of key(n)
    Form form = Form::BARE;
    std::string value;  // without quotes and escapes
    std::string expression;
    std::shared_ptr<const std::string> foreignName;

    std::string_view name() const;
};

// How a value reads as a switch, and as the number that it begins with; a switch that is on counts as 1.
bool flagIn(std::string_view text);
std::int32_t numberIn(std::string_view text);
// Numbers have 32 bits; some programs write colours without their sign.
constexpr bool fitsNumber(std::int64_t number) {
    return number >= INT32_MIN && number <= UINT32_MAX;
}

// A section of an object with its attributes in written order.
struct Element {
    explicit Element(Section section = Section::UNKNOWN) : section(section) {}

    Section section;
    int level = 0;        // the n of header[n]; 0 without one
    std::string keyword;  // only of an unknown section
    std::vector<Attribute> attributes;
    std::vector<Element> children;  // columns of the table, templates of an export
    std::size_t place = 0;          // of a child: how many of its parent's attributes stand before it
    std::shared_ptr<const std::string> embedded{};  // the object that an OLE control holds; null: none

    const Attribute* attribute(PropertyId id) const;
    Attribute* attribute(PropertyId id);
    bool has(PropertyId id) const { return attribute(id) != nullptr; }

    // The value, or what the property table tells of an unset one.
    std::string_view value(PropertyId id) const;
    std::string_view expression(PropertyId id) const;
    long number(PropertyId id) const;
    bool flag(PropertyId id) const;  // yes, 1 or true

    // Replaces the value and the expression, or appends the attribute.
    void set(PropertyId id, std::string value, std::string expression = {});
    void unset(PropertyId id);
};

class Object {
  public:
    std::string release = "9";
    std::vector<Element> elements;  // in written order: bands, table, groups, controls, …
    std::string savedRows;          // as written, from its first parenthesis on
    Element view{Section::VIEW};
    unsigned revision = 0;  // grows with each change of anything but the view

    const Element* first(Section section) const;
    Element* first(Section section);
    // The section, made when the object has none.
    Element& need(Section section);
    const Element* band(Section section, int level) const;
    const Element* group(int level) const;
    // Columns are numbered from 1; null beyond the last one.
    const Element* tableColumn(long number) const;
    std::size_t tableColumnCount() const;
    // The control of a name in any letter case; null when there is none.
    const Element* control(std::string_view name) const;
    // The number of a column by its name in any letter case; 0 when there is none.
    long columnNumber(std::string_view name) const;
    // The name that a control goes by: its own, or that of its column.
    std::string_view nameOfControl(const Element& control) const;
    // The control that shows a column of the table; null when none does.
    const Element* columnControl(long number) const;

    // To be called after elements were added or moved, or a name or column number changed.
    void forgetNames() { indexed_ = false; }

  private:
    const Element* table() const;
    void indexNames() const;
    void indexBaseNames() const;

    // Where the table was last seen, and among how many elements it was looked for in vain.
    mutable std::size_t tablePlace_ = 0, withoutTable_ = 0;
    mutable bool indexed_ = false;
    mutable std::unordered_map<std::string, std::size_t> byName_;
    mutable std::unordered_map<long, std::size_t> byColumn_;
    mutable std::unordered_map<std::string, long> columnNumbers_;
};

}  // namespace zve

// The compiled object as its callers hold it. A control that shows one works on a copy of `object`.
struct ZVE_OBJECT {
    zve::Object object;
    std::vector<std::string> libraries;
    std::string folder{};  // in which it is stored
};
