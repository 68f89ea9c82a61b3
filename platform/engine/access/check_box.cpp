#include "engine/access/check_box.h"

#include <algorithm>

#include "engine/iterator/edit_style.h"

namespace zve {
namespace {

constexpr PropertyId VALUES[] = {"checkbox.on", "checkbox.off", "checkbox.other"};

bool isOfCodeTable(PropertyId property) {
    for (const PropertyId value : VALUES)
        if (property == value) return true;
    return property == PropertyId("checkbox.text");
}

bool saysStates(const Element& control) {
    return std::ranges::any_of(VALUES, [&](PropertyId value) { return control.has(value); });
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

Element withStates(Element control, std::string_view table) {
    constexpr PropertyId TEXT("checkbox.text"), THIRD("checkbox.other");
    if (editStyleOf(control) != kCheckBoxStyle || saysStates(control) || table.empty()) return control;
    const std::string own(control.value(TEXT));
    readCodeTable(table, control);
    if (table.find('\t') == std::string_view::npos) control.set(TEXT, own);
    if (!control.flag("checkbox.threestates"))
        std::erase_if(control.attributes, [=](const Attribute& known) { return known.property == THIRD; });
    return control;
}

std::optional<Element> controlWithStates(const Object& object, const Place& place) {
    if (place.home != Place::Home::Element || !isOfCodeTable(place.property)) return std::nullopt;
    const Element& control = object.elements[place.index];
    const Element* column = object.tableColumn(control.number("id"));
    if (!column || saysStates(control)) return std::nullopt;
    return withStates(control, column->value("values"));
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
