// Which edit style a column has by its source (text box, drop-down, check box, radio buttons or mask), with
// its options. What these do to whoever types: control/edit/terms.h.
#pragma once

#include <string>

#include "engine/iterator/iterator.h"
#include "engine/object/model.h"

// Any of the style bits; what lies above are options.
inline constexpr std::uint32_t kAnyEditStyle = 0x3F;

namespace zve {

// One of the style bits, or 0 when the column has no style.
std::uint32_t editStyleOf(const Element& control);
// The style that a property belongs to, or 0.
std::uint32_t editStyleOf(PropertyId property);
// The name of a style: "edit", "ddlb", …
std::string_view editStyleName(std::uint32_t style);

// Of a drop-down object or one of its columns: empty for "none", which stands for a name that isn't given.
std::string_view givenName(std::string_view name);

// The style, its options and all that depends on it.
void readEditStyle(const Element& control, ZVE_COLUMNATTRS& attributes);
// Writes such attributes into the control. What belonged to another style goes.
void writeEditStyle(const ZVE_COLUMNATTRS& attributes, Element& control);

// A check box has a third state when it has a value for it, unless the object says otherwise.
bool hasThirdState(const Element& control);

// The states of a check box as a code table, each with the text of the box. Empty for any other control.
std::string checkBoxValues(const Element& control);

}  // namespace zve
