// What the painter knows of a control.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/engine.h"
#include "surface/surface.h"

// The numbers are those of the tools that place the controls.
enum class PZV_KIND : int {
    NONE = 0,
    POINTER = 1,
    TEXT = 2,
    COLUMN = 3,
    RECTANGLE = 4,
    LINE = 5,
    SELECTION = 6,  // several selected controls; lives only as long as they are selected
    BITMAP = 7,
    COMPUTE = 8,
    ELLIPSE = 9,
    ROUNDRECTANGLE = 10,
    TABLEBLOB = 13,
    GRAPH = 14,
    CROSSTAB = 15,
    TODAY = 16,  // tools that place computed fields
    PAGE = 17,
    REPORT = 18,
    OLE = 19,
    BUTTON = 20,
    GROUPBOX = 21,
};

// All that the object's source says of a control, in the engine's own form. Never changed: a changed control
// has another one, so undo steps and the clipboard share what they remember.
using PZV_SOURCE = std::shared_ptr<const ZVE_CONTROL>;

enum class PZV_SLIDEUP { NO, ALLABOVE, DIRECTLYABOVE };

// Says of a control which one it is, for as long as its painter lives: also when it was deleted and came
// back.
using PZV_CONTROLID = std::uint32_t;

struct PZV_CONTROL {
    PZV_KIND kind = PZV_KIND::NONE;
    PZV_CONTROLID id = 0;
    HGOB gob = nullptr;  // its user data is this record

    std::string name;   // lower case; change it with pzvSetControlName
    PZV_SOURCE source;  // where it stands the surface knows better: see pzvWrittenControl

    // What follows from the source and from what is around the control.
    int resultType = 0;  // of a computed field: the engine's column type; 0 while it isn't valid
    HGRIDCOLUMN gridColumn = nullptr;        // of a field in the detail of a grid or crosstab
    std::optional<PZV_ARGLIST> arguments{};  // that a nested report takes; nothing: not asked for yet

    // As the source says it, or what the engine takes for unset. Empty and 0 for a selection.
    std::string_view value(zve::PropertyId property) const {
        return source ? source->value(property) : std::string_view();
    }
    std::string_view expression(zve::PropertyId property) const {
        return source ? source->expression(property) : std::string_view();
    }
    int number(zve::PropertyId property) const {
        return source ? static_cast<int>(source->number(property)) : 0;
    }
    bool flag(zve::PropertyId property) const { return source && source->flag(property); }
    // Whether controls of its kind have such an attribute.
    bool takes(zve::PropertyId property) const {
        return source && zve::propertyRow(property, source->section);
    }
    PZV_SLIDEUP slidesUp() const;
};
