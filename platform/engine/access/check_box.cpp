#include "engine/access/check_box.h"

#include "engine/iterator/edit_style.h"

namespace zve {
namespace {

constexpr PropertyId VALUES[] = {"checkbox.on", "checkbox.off", "checkbox.other"};

bool isOfCodeTable(PropertyId property) {
    for (const PropertyId value : VALUES)
        if (property == value) return true;
    return property == PropertyId("checkbox.text");
}

}  // namespace

// A doubled "/" belongs to a value, and further texts before a TAB are left out.
void readCodeTable(std::string_view table, Element& control) {
    for (const PropertyId value : VALUES)
        std::erase_if(control.attributes, [&](const Attribute& known) { return known.property == value; });
    control.set("checkbox.text", "");
    if (table.starts_with('/') && !table.starts_with("//")) table.remove_prefix(1);
    std::string piece;
    std::size_t value = 0;
    for (std::size_t i = 0; i < table.size() && value < std::size(VALUES); ++i) {
        const bool isDoubled = table.substr(i, 2) == "//";
        const bool endsValue = table[i] == '/' && !isDoubled;
        if (table[i] == '\t') {
            if (value == 0) control.set("checkbox.text", piece);
            piece.clear();
            continue;
        }
        if (!endsValue) piece += table[i];
        i += isDoubled;
        if (!endsValue && i + 1 < table.size()) continue;
        control.set(VALUES[value++], piece);
        piece.clear();
    }
}

void keepCheckBoxInStep(Object& object, const Place& changed) {
    if (changed.home == Place::Home::Element && isOfCodeTable(changed.property)) {
        const Element& control = object.elements[changed.index];
        const long number = control.number("id");
        if (object.tableColumn(number))
            object.first(Section::TABLE)
                ->children[std::size_t(number - 1)]
                .set("values", checkBoxValues(control));
    } else if (changed.home == Place::Home::TableColumn && changed.property == PropertyId("values")) {
        const Element* control = object.columnControl(long(changed.index) + 1);
        if (control && editStyleOf(*control) == kCheckBoxStyle)
            readCodeTable(object.tableColumn(long(changed.index) + 1)->value("values"),
                          object.elements[std::size_t(control - object.elements.data())]);
    }
}

}  // namespace zve
