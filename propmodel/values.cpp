// Where the values of properties live, and how they are shown.
#include <algorithm>

#include "engine/access/path.h"
#include "engine/access/property_values.h"
#include "engine/iterator/edit_style.h"
#include "engine/property/letter_case.h"
#include "painter/object/expressions.h"
#include "painter/object/measures.h"
#include "painter/object/messages.h"
#include "painter/parts/columns.h"
#include "painter/parts/design.h"
#include "painter/parts/edit_style.h"
#include "propmodel/graph_parts.h"
#include "propmodel/property.h"
#include "resources/texts.h"

namespace {

using zve::Element;
using zve::PropertyId;

// Controls have elements of their own; all else stands in the rest of the design.
struct Home {
    PropertyId property;
    const Element* element = nullptr;  // null: the object doesn't have this section yet
    const zve::PropertyRow* known = nullptr;
    std::optional<zve::Place> place{};  // in the design
};

const zve::Object& DesignOf(const PZV_ITEM& item) {
    return item.painter.object->source->object;
}

Home HomeInDesign(const PZV_ITEM& item, const std::string& path) {
    const std::vector<zve::Place> places = zve::findPlaces(DesignOf(item), path);
    if (places.empty()) return {};
    const zve::Place& place = places.front();
    return {place.property, zve::elementAt(DesignOf(item), place), &place.row(), place};
}

// The code table stands with the column, not with the control that shows it.
Home HomeInColumn(const PZV_ITEM& item, PropertyId property) {
    const int number = item.control->number("id");
    const Element* column = DesignOf(item).tableColumn(number);
    const zve::PropertyRow* known = zve::propertyRow(property, zve::Section::TABLE_COLUMN);
    if (!column || !known) return {};
    return {property, column, known,
            zve::Place{zve::Place::Home::TableColumn, static_cast<std::size_t>(number - 1),
                       zve::Section::TABLE_COLUMN, property}};
}

Home HomeOf(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    const std::string_view name = row.more.engineName.empty() ? row.name : row.more.engineName;
    if (!item.control) return HomeInDesign(item, pzvPathOf(item) + "." + std::string(name));
    const PropertyId property =
        row.more.part == PZV_GRAPHPART::NONE ? row.property : pzvPartProperty(item, row);
    const Element& control = *item.control->source;
    if (const zve::PropertyRow* known = zve::propertyRow(property, control.section))
        return {property, &control, known};
    if (const Home home = HomeInColumn(item, property); home.known) return home;
    return HomeInDesign(item, "zevoform." + std::string(name));
}

// ---- Shown ----

constexpr std::string_view kCases[] = {"any", "upper", "lower"};

// What the engine writes in small letters.
constexpr std::string_view kSpellings[] = {"No",     "AllAbove",  "DirectlyAbove", "Default!",
                                           "Fixed!", "Variable!", "AnyFont!",      "Roman!",
                                           "Swiss!", "Modern!",   "Script!",       "Decorative!"};

std::string Spelled(std::string_view word) {
    const auto found = std::ranges::find_if(
        kSpellings, [word](std::string_view spelling) { return zve::sameName(spelling, word); });
    return std::string(found == std::end(kSpellings) ? word : *found);
}

std::string ShownWord(const zve::PropertyRow& known, zve::Section section, const std::string& value) {
    using enum zve::Choices;
    switch (known.choices) {
        case CASE:
            for (const std::string_view& letters : kCases)
                if (letters == value) return std::to_string(&letters - kCases);
            return "0";
        case CHARSET:
        case PITCH:
        case FAMILY: {
            // The texts of a graph are shown by their numbers.
            const std::string_view word =
                section == zve::Section::GRAPH ? "" : zve::keywordOfValue(known.choices, value);
            return word.empty() ? value : Spelled(word);
        }
        case SLIDE_UP:
            return Spelled(value);
        case NAME_OR_NONE:
            return std::string(zve::givenName(value));
        default:
            return value;
    }
}

bool IsMeasure(const PZV_ITEM& item, PropertyId property) {
    return item.control && pzvMeasureOf(item.painter, *item.control, property);
}

// ---- Kept ----

void MoveControl(const PZV_ITEM& item, PropertyId property, const std::string& value) {
    pzvEditControls(item.painter, PZVSTEP_CHANGE, {item.control}, [&](PZV_SAVEDCONTROL& control) {
        Element written = pzvWrittenControl(item.painter, *control.record.source, control.place);
        written.set(property, value, std::string(written.expression(property)));
        control.place.rect = pzvSaidPlace(item.painter, written).rect;
        control.record.source = std::make_shared<const Element>(std::move(written));
    });
}

void Keep(const PZV_ITEM& item, const Home& home, const std::string& value, const std::string& expression) {
    // What is usual needn't be said.
    if (home.element && home.element->value(home.property) == value &&
        home.element->expression(home.property) == expression)
        return;
    if (home.place)
        pzvEditDesign(item.painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
            zve::needElementAt(object, *home.place).set(home.property, value, expression);
        });
    else
        pzvEditControls(item.painter, PZVSTEP_CHANGE, {item.control},
                        [&](PZV_SAVEDCONTROL& control) { control.set(home.property, value, expression); });
}

std::string ExpressionIn(const Home& home) {
    return home.element ? std::string(home.element->expression(home.property)) : std::string();
}

// Nothing where it isn't one that the database has by a name.
std::optional<PZV_EDITSTYLE> NamedStyleOf(const PZV_ITEM& item) {
    if (!item.control || item.control->value("edit.name").empty()) return std::nullopt;
    return pzvReadEditStyle(*item.control->source, pzvTableColumnOf(item.painter, *item.control));
}

// One step, also where a row changes several things.
template <class Change>
bool Edit(const PZV_ITEM& item, const PZV_PROPERTY& row, const Change& change) {
    bool accepted = false;
    pzvEdit(item.painter, PZVSTEP_CHANGE, {}, [&] {
        const std::optional<PZV_EDITSTYLE> before = NamedStyleOf(item);
        accepted = change();
        if (accepted && row.more.follow) row.more.follow(item);
        const std::optional<PZV_EDITSTYLE> after = NamedStyleOf(item);
        // Under the name it would be taken for the one that the database has.
        if (before && after && before->name == after->name && before != after)
            pzvStoreInControl(item, "edit.name", "");
    });
    return accepted;
}

}  // namespace

std::string pzvPathOf(const PZV_ITEM& item) {
    if (item.control) return item.control->name;
    if (!item.band) return "zevoform";
    const bool isLayer = item.band == SECTION_BACKGROUND || item.band == SECTION_FOREGROUND;
    return (isLayer ? "" : "zevoform.") + pzvBandName(item.painter, item.band);
}

std::string pzvStoredValue(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    const Home home = HomeOf(item, row);
    if (item.control)
        if (const auto measure = pzvMeasureOf(item.painter, *item.control, home.property))
            return std::to_string(*measure);
    return std::string(home.element ? home.element->value(home.property)
                       : home.known ? home.known->fallback
                                    : "");
}

int pzvStoredNumber(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    return zve::numberIn(pzvStoredValue(item, row));
}

std::string pzvTellValue(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    if (row.more.tell) return row.more.tell(item, row);
    const Home home = HomeOf(item, row);
    if (!home.known) return {};
    const std::string_view value = home.element ? home.element->value(home.property) : home.known->fallback;
    // These are kept as they are shown.
    if (home.known->kind == zve::ValueKind::TEXT || home.known->kind == zve::ValueKind::EXPRESSION)
        return std::string(value);
    const zve::Section section = item.control ? item.control->source->section : zve::Section::OBJECT;
    return ShownWord(*home.known, section, zve::toldValue(*home.known, value));
}

std::string pzvTellExpression(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    const Home home = HomeOf(item, row);
    std::string expression = ExpressionIn(home);
    if (!row.more.isExpression || !expression.empty() || !home.element) return expression;
    const std::string_view constant = home.element->value(home.property);
    return constant == home.known->fallback ? std::string() : std::string(constant);
}

bool pzvStore(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    const Home home = HomeOf(item, row);
    const std::optional<std::string> stored =
        home.known ? zve::storedValue(*home.known, value) : std::nullopt;
    if (!stored) return false;
    if (IsMeasure(item, home.property))
        MoveControl(item, home.property, *stored);
    else
        Keep(item, home, *stored, ExpressionIn(home));
    return true;
}

void pzvStoreInControl(const PZV_ITEM& item, PropertyId property, const std::string& value) {
    pzvEditControls(item.painter, PZVSTEP_CHANGE, {item.control},
                    [&](PZV_SAVEDCONTROL& control) { control.set(property, value); });
}

bool pzvSetValue(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    const auto choose = [&](IKX_ChoiceList& list) {
        if (row.more.choices) row.more.choices(item, list);
    };
    const std::string_view offers = row.more.takes.empty() ? row.descriptor : row.more.takes;
    if (!offers.empty() && !kxdevOffersValue(offers, value, choose)) return false;
    return Edit(item, row,
                [&] { return row.more.set ? row.more.set(item, row, value) : pzvStore(item, row, value); });
}

bool pzvSetExpression(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    const Home home = HomeOf(item, row);
    if (!home.known || !home.known->takesExpression) return false;
    std::string expression = value;
    if (!expression.empty() && !pzvIsCommentedOut(expression)) {
        PZV_EXPRREQUEST request = pzvNewExpressionRequest(item.painter);
        if (!pzvReadExpression(request, expression)) return pzvRefuseFor(item, request.error);
    }
    return Edit(item, row, [&] {
        const bool isAll = row.more.isExpression;
        Keep(item, home, isAll ? std::string(home.known->fallback) : pzvStoredValue(item, row), expression);
        return true;
    });
}

std::string pzvTellMeasure(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    return pzvFormatThousandths(pzvStoredNumber(item, row), item.painter.object->units);
}

std::optional<int> pzvReadMeasure(const PZV_ITEM& item, const std::string& value) {
    if (value.empty()) return std::nullopt;
    // A text from the view has a point, whatever the locale says.
    std::string text = value;
    if (const std::size_t point = text.find('.'); point != text.npos)
        text.replace(point, 1, pzvDecimalSign());
    return pzvReadThousandths(text, item.painter.object->units);
}
bool pzvSetMeasure(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    const std::optional<int> measure = pzvReadMeasure(item, value);
    return measure && pzvStore(item, row, std::to_string(*measure));
}

bool pzvRefuse(const PZV_ITEM& item, unsigned textId, const std::string& argument) {
    pzvNoteWithEdit(item.painter, KXMSG_ERROR, textId, argument);
    return false;
}

bool pzvRefuseFor(const PZV_ITEM& item, const std::string& reason) {
    return pzvRefuse(item, texts::kReason, reason);
}
