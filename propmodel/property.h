// The properties of what is selected. Each is a row of a table: its value is an attribute of the object's
// source, found by the row's name, and the engine's property table tells what it may be. Only what the view
// does otherwise stands in the row.
#pragma once

#include <span>
#include <variant>

#include "host/propertyview.h"
#include "painter/editing/edit.h"

// What the rows that several parts share stand for just now.
struct PZV_CHOSEN {
    std::string axis = "category";
    int graphText = 1;
    bool withSeries = false;  // before there is an expression for it
    int exportFormat = 0;     // 0 XML, 1 PDF
    bool operator==(const PZV_CHOSEN&) const = default;
};

// What can be selected: a control, a band, the object as a whole.
using PZV_SUBJECT = std::variant<PZV_DESIGN, PZV_CONTROLID, HSECTION>;

// A selected thing as the functions of a property's row get it. It is good for one call: the thing may go
// afterwards.
struct PZV_ITEM {
    PZV_PAINTER& painter;
    PZV_CHOSEN& chosen;
    PZV_CONTROL* control = nullptr;  // null of a band and of the whole object
    HSECTION band = nullptr;         // null of a control and of the whole object
};

struct PZV_PROPERTY;

// The axes of a graph share their rows, and so do its texts.
enum class PZV_GRAPHPART { NONE, AXIS, TEXT };

// The parts of a row that most rows leave out.
struct PZV_MORE {
    std::string_view engineName{};  // where the view has another one
    PZV_GRAPHPART part = PZV_GRAPHPART::NONE;
    bool isExpression = false;  // a constant is one, too: value and expression say the same
    bool isForOne = false;      // several things that are selected together don't show it
    bool (*exists)(const PZV_ITEM& item) = nullptr;
    // Shows something else than the attribute.
    std::string (*tell)(const PZV_ITEM& item, const PZV_PROPERTY& row) = nullptr;
    // Takes a value in its own way, as pzvStore does it. False when it refuses: then the former value stays,
    // or one that is possible stands there, and the status line may say why.
    bool (*set)(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) = nullptr;
    // The descriptor of all that hosts may give it by its name, where the view offers less.
    std::string_view takes{};
    // After a new value or expression: changes what depends on it.
    void (*follow)(const PZV_ITEM& item) = nullptr;
    bool (*enabled)(const PZV_ITEM& item) = nullptr;
    bool (*shown)(const PZV_ITEM& item) = nullptr;
    void (*choices)(const PZV_ITEM& item, IKX_ChoiceList& list) = nullptr;
    // Opens the dialog behind the row's button, and answers the new value, if there is one.
    std::optional<std::string> (*press)(const PZV_ITEM& item, HWND owner) = nullptr;
};

struct PZV_PROPERTY {
    std::string_view name;
    std::string_view descriptor{};  // how the view shows and edits it; empty: it is reached by its name only
    PZV_MORE more{};
    zve::PropertyId property = zve::findProperty(more.engineName.empty() ? name : more.engineName);
};
// What a graph's axes and texts share needs one that is chosen.
constexpr bool pzvIsForOne(const PZV_PROPERTY& row) {
    return row.more.isForOne || row.more.part != PZV_GRAPHPART::NONE;
}
using PZV_PROPERTIES = std::span<const PZV_PROPERTY>;

// What a property answers when it is asked how it is shown.
inline std::string pzvFormatOf(const PZV_PROPERTY& row) {
    return row.descriptor.empty() ? "none" : std::string(row.descriptor);
}

// In the order in which the view shows them; without those that the item doesn't have.
std::vector<const PZV_PROPERTY*> pzvPropertiesOf(const PZV_ITEM& item);

// The name of its kind, such as "Zevoform_text".
std::string pzvTypeName(const PZV_ITEM& item);
// What the engine calls the item: "emp_name", "zevoform.header.2".
std::string pzvPathOf(const PZV_ITEM& item);

// The value of a property as the view shows it.
std::string pzvTellValue(const PZV_ITEM& item, const PZV_PROPERTY& row);
std::string pzvTellExpression(const PZV_ITEM& item, const PZV_PROPERTY& row);  // empty: none
// Gives a property the value that a person has typed. False when it is refused.
bool pzvSetValue(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value);
bool pzvSetExpression(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& expression);

// ---- For the rows themselves ----
// The value of a property as the object keeps it.
std::string pzvStoredValue(const PZV_ITEM& item, const PZV_PROPERTY& row);
int pzvStoredNumber(const PZV_ITEM& item, const PZV_PROPERTY& row);
// Keeps the value when it is one for the property; its expression stays.
bool pzvStore(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value);
// Sets another attribute of the control.
void pzvStoreInControl(const PZV_ITEM& item, zve::PropertyId property, const std::string& value);

// The value of a property that is a length, in the object's units.
std::string pzvTellMeasure(const PZV_ITEM& item, const PZV_PROPERTY& row);
std::optional<int> pzvReadMeasure(const PZV_ITEM& item, const std::string& value);  // none in an empty text
bool pzvSetMeasure(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value);

// Tells on the status line why a value is refused. Always false, for the caller to return.
bool pzvRefuse(const PZV_ITEM& item, unsigned textId, const std::string& argument = {});
bool pzvRefuseFor(const PZV_ITEM& item, const std::string& reason);
