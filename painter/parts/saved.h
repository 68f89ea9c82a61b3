// A control, or the rest of the design, as a plain value that can be kept and compared. Loading, undo, the
// clipboard, the tools and the property view all bring controls onto the surface from it. Its copies share
// what the source says, so a value costs next to nothing.
#pragma once

#include <optional>
#include <variant>

#include "painter/object/painter.h"

struct PZV_SAVEDCONTROL {
    PZV_CONTROL record;  // without an id: a new control
    KXDRAW_PLACE place;
    bool operator==(const PZV_SAVEDCONTROL& other) const {
        return record.id == other.record.id && record.name == other.record.name &&
               record.source == other.record.source && place == other.place;
    }

    void set(zve::PropertyId property, std::string value) {
        set(property, std::move(value), std::string(record.expression(property)));
    }
    void set(zve::PropertyId property, std::string value, std::string expression);
    // Only what controls of its kind have, and what isn't so already.
    void setWhereItFits(zve::PropertyId property, std::string value) {
        if (record.takes(property) && record.value(property) != value) set(property, std::move(value));
    }
    void unset(zve::PropertyId property);
    void hold(std::shared_ptr<const std::string> object);  // an OLE control; null: nothing
    void rename(const std::string& name);                  // a valid one; without one the painter finds one
};

// All but the controls: settings, table, groups and bands.
struct PZV_SAVEDDESIGN {
    PZV_DESIGNSOURCE source;
    std::vector<HSECTION> bands;   // from the top; null for one that is to be made
    std::vector<int> bandHeights;  // layout pixels
    std::vector<KXDRAW_COLUMNPLACE> gridColumns;
    bool operator==(const PZV_SAVEDDESIGN&) const = default;

    // The object that the changes go to; the other copies keep theirs.
    zve::Object& change();
};

// What can be changed, and what it is before and after.
struct PZV_DESIGN {
    bool operator==(const PZV_DESIGN&) const = default;
};
using PZV_TARGET = std::variant<PZV_CONTROLID, PZV_DESIGN>;
using PZV_SAVED = std::variant<PZV_SAVEDCONTROL, PZV_SAVEDDESIGN>;

// The present value of a control or of the design; nothing for a control that is gone.
std::optional<PZV_SAVED> pzvSave(const PZV_PAINTER& painter, PZV_TARGET target);
PZV_SAVEDCONTROL pzvSaveControl(const PZV_PAINTER& painter, const PZV_CONTROL& control);
PZV_SAVEDDESIGN pzvSaveDesign(const PZV_PAINTER& painter);

// Changes what is there, or makes it. False when its band is gone.
bool pzvPlace(PZV_PAINTER& painter, const PZV_SAVED& saved);
// The control, or null. One that comes back has its former handle.
PZV_CONTROL* pzvPlaceControl(PZV_PAINTER& painter, const PZV_SAVEDCONTROL& saved);
void pzvPlaceDesign(PZV_PAINTER& painter, const PZV_SAVEDDESIGN& saved);
// Deletes a control, which must not be selected. Its name becomes free.
void pzvDropControl(PZV_PAINTER& painter, PZV_CONTROLID id);
// After a change of what it shows beside its own source, such as its column's name.
void pzvRedrawControl(PZV_PAINTER& painter, PZV_CONTROL& control);
