/*
 * Finds, creates, changes and renames the elements that describe the fields of a rich text; the
 * name links such an element to the text. pzvNewRichTextField() builds a description outside the
 * design, and pzvSetRichTextField() brings it in, replacing one of the same name or inserting it.
 * Editing turns the element into a PZV_INPUTFIELD for the dialog and back. A new name is applied
 * last, since the steps before it find the field by the old one.
 */
#include "painter/editing/rich_text_fields.h"

#include <algorithm>
#include <array>

#include "dialogs/presentation/input_field.h"
#include "engine/object/column_type.h"
#include "engine/property/letter_case.h"
#include "engine/source/written_order.h"
#include "painter/editing/catalogue_defaults.h"
#include "painter/editing/column_map.h"
#include "painter/editing/table_columns.h"
#include "painter/object/expressions.h"
#include "painter/object/names.h"

namespace {

using zve::Element;
using zve::Section;

bool IsField(const Element& element, std::string_view name) {
    return (element.section == Section::COLUMN || element.section == Section::COMPUTE) &&
           zve::sameName(element.value("name"), name);
}

// A text may name today's date and its page without a field of the object.
bool IsInText(const zve::Object& object, std::string_view field) {
    const auto names = [&](const richtext::Piece& piece) { return zve::sameName(piece.field, field); };
    const auto holds = [&](Section band) {
        const Element* element = object.first(band);
        return element && std::ranges::any_of(richtext::ReadRtf(element->value("text")),
                                              [&](const richtext::Paragraph& paragraph) {
                                                  return std::ranges::any_of(paragraph.pieces, names);
                                              });
    };
    return std::ranges::any_of(std::array{Section::DETAIL, Section::HEADER, Section::FOOTER}, holds);
}

Element Usual(Section section, std::string_view name) {
    Element field(section);
    field.set("name", std::string(name));
    zve::completeInRichText(field);
    return field;
}

}  // namespace

// The pointer leads into object.elements, so it ends with the next insertion or removal there.
const Element* pzvFindRichTextField(const zve::Object& object, std::string_view name) {
    const auto found =
        std::ranges::find_if(object.elements, [&](const Element& element) { return IsField(element, name); });
    return found == object.elements.end() ? nullptr : &*found;
}

Element pzvNewRichTextField(const PZV_PAINTER& painter, const std::string& name) {
    // Columns win: if one is called like the date or page field, the column is described.
    // Otherwise a common name gets its expression, and other names get none here. The design isn't
    // changed.
    for (const PZV_TABLECOLUMN& column : painter.object->table.columns)
        if (zve::sameName(column.name, name)) return pzvNewRichTextField(painter, column);
    Element field = Usual(Section::COMPUTE, name);
    for (const ZVE_COMMONFIELD& common : {ZVE_DATEFIELD, ZVE_PAGEFIELD})
        if (zve::sameName(common.name, name)) field.set("expression", std::string(common.expression));
    return field;
}

// An unnamed column needs a name in the text.
Element pzvNewRichTextField(const PZV_PAINTER& painter, const PZV_TABLECOLUMN& column) {
    const std::string number = std::to_string(column.number);
    // Column 3 without a usable name becomes column_3; if that is taken, the search starts again
    // at column_1.
    Element field =
        Usual(Section::COLUMN,
              pzvBeginsName(column.name) ? column.name : pzvFreeFieldName(painter, "column_" + number));
    field.set("id", number);
    field.set("tabsequence", column.update ? "1" : "0");
    const Element& described = *painter.object->source->object.tableColumn(column.number);
    // A format from the catalogue goes first; a time column without one gets [time], and other
    // types keep the usual format.
    const std::string agreed = refit::CatalogueDefaults(painter.app->transaction, described).format();
    if (!agreed.empty())
        field.set("format", agreed);
    else if (zve::columnType(described.value("type")).type == zve::Type::Time)
        field.set("format", "[time]");
    return field;
}

std::string pzvFreeFieldName(const PZV_PAINTER& painter, std::string name) {
    const zve::Object& object = painter.object->source->object;
    // Trailing digits are cut off and counting starts at 1: if compute_7 is taken, compute_1 is
    // tried, then compute_2 and so on. A name of digits alone leaves an empty stem. A free name is
    // returned as it came.
    const std::string stem = name.substr(0, name.find_last_not_of("0123456789") + 1);
    const auto isTaken = [&] {
        return pzvFindRichTextField(object, name) || object.columnNumber(name) || IsInText(object, name);
    };
    for (int number = 1; isTaken(); ++number) name = stem + std::to_string(number);
    return name;
}

void pzvSetRichTextField(PZV_PAINTER& painter, PZV_STEP step, const Element& field) {
    pzvEditDesign(painter, step, [&](zve::Object& object) {
        // A known field is replaced as a whole but keeps its place among the elements; values that
        // the new description lacks are gone afterwards.
        const auto known = std::ranges::find_if(
            object.elements, [&](const Element& element) { return IsField(element, field.value("name")); });
        if (known != object.elements.end()) {
            *known = field;
            return;
        }
        // Behind the table, before what is said of other forms of the object.
        const auto place = std::ranges::find_if(
            object.elements, [](const Element& element) { return element.section > Section::GROUPBOX; });
        // Sections are compared by their enum value. If none lies above GROUPBOX, the place is the
        // end and the field is appended.
        object.elements.insert(place, field);
        object.forgetNames();
    });
}

void pzvDescribeColumnsIn(PZV_PAINTER& painter, const richtext::Document& text) {
    for (const richtext::Paragraph& paragraph : text)
        for (const richtext::Piece& piece : paragraph.pieces) {
            // Looked up anew for each piece, since pzvSetRichTextField() changes the design on the
            // way. A column that occurs twice is thus described once: the second time it is found.
            const zve::Object& object = painter.object->source->object;
            if (!piece.field.empty() && object.columnNumber(piece.field) &&
                !pzvFindRichTextField(object, piece.field))
                pzvSetRichTextField(painter, PZVSTEP_CHANGE, pzvNewRichTextField(painter, piece.field));
        }
}

void pzvRenameRichTextFields(PZV_PAINTER& painter,
                             const std::map<std::string, std::string, std::less<>>& names,
                             const std::function<void()>& more) {
    // Columns aren't renamed here, even if a key fits their name. Keys have to be in lower case,
    // or no field matches them.
    const auto newNameOf = [&](const Element& element) {
        return element.section == Section::COMPUTE ? names.find(zve::lowerCase(element.value("name")))
                                                   : names.end();
    };
    pzvChangeNames(painter, PZVSTEP_CHANGE, {names, {}}, [&] {
        pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
            // The elements are looked at once each, so with a to b and b to c in one call the
            // first ends as b and not as c. An empty new name removes the field.
            std::erase_if(object.elements, [&](Element& element) {
                const auto name = newNameOf(element);
                if (name == names.end()) return false;
                element.set("name", name->second);
                return name->second.empty();
            });
            object.forgetNames();
        });
        if (more) more();
    });
}

namespace {

PZV_INPUTFIELD InputField(const PZV_PAINTER& painter, const Element& field) {
    const std::string name(field.value("name"));
    const bool isComputed = field.section == Section::COMPUTE;
    // Without a column, a field that isn't computed gets type 0, and validation stays empty. The
    // validation rule belongs to the table column, not to the field.
    const Element* column =
        isComputed ? nullptr : painter.object->source->object.tableColumn(field.number("id"));
    return {.name = name,
            .isComputed = isComputed,
            .hasOwnName = isComputed && !pzvIsCommonField(name),
            .type = isComputed ? pzvExpressionType(painter, field.value("expression"))
                    : column   ? static_cast<int>(zve::columnType(column->value("type")).type)
                               : 0,
            .expression = std::string(field.value("expression")),
            .format = std::string(field.value("format")),
            .validation = column ? std::optional(PZV_VALIDATION{std::string(column->value("validation")),
                                                                std::string(column->value("validationmsg"))})
                                 : std::nullopt,
            .hasWidth = !field.flag("width.autosize"),
            .width = static_cast<int>(field.number("width")),
            .alignment = static_cast<int>(field.number("alignment")),
            .isVisible = field.flag("visible"),
            .removesLine = field.flag("lineremove"),
            .hasLines = field.flag("multiline")};
}

// The way back from InputField(), except for the name and the validation: pzvEditRichTextField()
// passes those on separately, because they concern more than this element.
void Describe(const PZV_INPUTFIELD& changed, Element& field) {
    const auto yesNo = [](bool yes) { return std::string(yes ? "yes" : "no"); };
    if (changed.isComputed) field.set("expression", changed.expression);
    field.set("format", changed.format);
    field.set("width.autosize", yesNo(!changed.hasWidth));
    field.set("width", std::to_string(changed.width));
    field.set("alignment", std::to_string(changed.alignment));
    field.set("visible", changed.isVisible ? "1" : "0");
    field.set("lineremove", yesNo(changed.removesLine));
    field.set("multiline", yesNo(changed.hasLines));
}

}  // namespace

// A text may hold fields that nobody has described yet.
void pzvEditRichTextField(PZV_PAINTER& painter, const std::string& name) {
    const Element* known = pzvFindRichTextField(painter.object->source->object, name);
    // A copy: a cancelled or unchanged dialog leaves the design as it is, even if the field wasn't
    // described before.
    Element field = known ? *known : pzvNewRichTextField(painter, name);
    const PZV_INPUTFIELD before = InputField(painter, field);
    PZV_INPUTFIELD changed = before;
    if (!pzvInputFieldSheet(painter, painter.designWindow, changed) || changed == before) return;
    Describe(changed, field);
    pzvEdit(painter, PZVSTEP_CHANGE, pzvAllTargets(painter), [&] {
        // Under the old name, before the renaming: afterwards pzvSetRichTextField() wouldn't find
        // the field and would insert a second one.
        pzvSetRichTextField(painter, PZVSTEP_CHANGE, field);
        if (changed.validation != before.validation)
            pzvSetTableColumnRule(painter, static_cast<int>(field.number("id")), changed.validation->rule,
                                  changed.validation->message);
        if (changed.name != before.name)
            pzvRenameRichTextFields(painter, {{zve::lowerCase(before.name), changed.name}});
    });
}
