/*
 * Turns an edit, a row of before and after states, into one string of assignments, each a path, a
 * quoted value and a space. Saved controls are compared in their written form, saved designs by
 * band heights and then element by element, and both rest on AssignChanges for attributes. The
 * helpers append to one shared string and answer false once a difference can't be put as an
 * assignment. What was appended until then is dropped by pzvAssignmentsOf, so half a change never
 * leaves here.
 */
#include "propmodel/changes_for_preview.h"

#include <algorithm>

#include "engine/iterator/edit_style.h"
#include "painter/parts/design.h"

namespace {

using zve::Attribute;
using zve::Element;
using zve::Section;

// Path a.b with value 5 and expression e gives a.b="5~te" and a space, without an expression
// a.b="5". Both parts are escaped on their own, so that the ~t between them stays a bare
// separator.
void Assign(std::string& assignments, const std::string& path, std::string_view value,
            std::string_view expression) {
    assignments += path + "=\"" + zveEscapeText(value);
    if (!expression.empty()) assignments += "~t" + zveEscapeText(expression);
    assignments += "\" ";
}

// What differs between two forms of an element. An attribute that went is as good as one that says what a
// missing one means.
void AssignChanges(std::string& assignments, const std::string& prefix, const Element& before,
                   const Element& after) {
    const auto path = [&](const Attribute& attribute) { return prefix + std::string(attribute.name()); };
    for (const Attribute& now : after.attributes) {
        // Attributes with an unknown property are passed over in both loops, so they don't count
        // as a difference for IsSame either.
        if (!now.property.known()) continue;
        const Attribute* former = before.attribute(now.property);
        if (!former || former->value != now.value || former->expression != now.expression)
            Assign(assignments, path(now), now.value, now.expression);
    }
    // The first loop sees only what the later form has; this one finds what is in the former form
    // alone.
    for (const Attribute& former : before.attributes)
        if (former.property.known() && !after.has(former.property))
            Assign(assignments, path(former), after.value(former.property), "");
}

// A list that went has no value that says so.
bool LosesList(const Element& before, const Element& after) {
    return std::ranges::any_of(before.attributes, [&](const Attribute& former) {
        // The row is looked up by the section of the former element, and a property without a row
        // doesn't count as a list. A list that was added is no loss and goes out as an ordinary
        // assignment.
        const zve::PropertyRow* row = zve::propertyRow(former.property, before.section);
        return row && row->kind == zve::ValueKind::LIST && !after.has(former.property);
    });
}

bool AssignControl(const PZV_PAINTER& painter, const PZV_SAVEDCONTROL& before, const PZV_SAVEDCONTROL& after,
                   std::string& assignments) {
    // An option of one style would bring that style back.
    if (zve::editStyleOf(*before.record.source) != zve::editStyleOf(*after.record.source)) return false;
    if (LosesList(*before.record.source, *after.record.source)) return false;
    // The path takes the name from before the change, as the preview still holds the control in
    // that state. Place and source both go into the compared forms.
    AssignChanges(assignments, before.record.name + ".",
                  pzvWrittenControl(painter, *before.record.source, before.place),
                  pzvWrittenControl(painter, *after.record.source, after.place));
    return true;
}

// Groups have no path of their own, and neither has what belongs to the data source.
std::optional<std::string> PrefixOf(const Element& element) {
    switch (element.section) {
        case Section::OBJECT:
            return "zevoform.";
        case Section::HEADER:
            // Level 0 gives "zevoform.header.", level 2 gives "zevoform.header[2].".
            return element.level ? "zevoform.header[" + std::to_string(element.level) + "]."
                                 : "zevoform.header.";
        case Section::DETAIL:
        case Section::SUMMARY:
        case Section::FOOTER:
        case Section::HTMLTABLE:
        case Section::HTMLGEN:
        case Section::EXPORT_XML:
        case Section::IMPORT_XML:
        case Section::EXPORT_PDF:
            return "zevoform." + std::string(zve::keywordOf(element.section)) + ".";
        case Section::BACKGROUND:
        case Section::FOREGROUND:
            return std::string(zve::keywordOf(element.section)) + ".";
        default:
            return std::nullopt;
    }
}

// AssignChanges writes at least a path and quotes for each difference, so an empty scratch string
// means equal attributes. Children are compared by position: two that changed places make the
// elements differ.
bool IsSame(const Element& a, const Element& b) {
    std::string changes;
    AssignChanges(changes, "", a, b);
    if (!changes.empty() || a.children.size() != b.children.size()) return false;
    for (std::size_t i = 0; i < a.children.size(); ++i)
        if (!IsSame(a.children[i], b.children[i])) return false;
    return true;
}

// False where more has changed than how values are shown and typed: that is another data source.
bool AssignColumn(const std::string& path, Element before, Element after, std::string& assignments) {
    constexpr zve::PropertyId kOfValues[] = {"values", "initial", "validation", "validationmsg",
                                             "criteria.dialog"};
    for (const zve::PropertyId property : kOfValues) {
        const std::string_view value = after.value(property);
        if (before.value(property) != value)
            Assign(assignments, path + std::string(zve::nameOf(property)), value, "");
        // Both are copies, so the property can be taken out of them once it is dealt with. If only
        // "initial" differs, it is assigned here and IsSame then finds the rest equal.
        before.unset(property);
        after.unset(property);
    }
    return IsSame(before, after);
}

bool AssignTable(const Element& before, const Element& after, std::string& assignments) {
    // Columns are paired by index, which needs equal counts. The paths count from 1: index 0 is
    // "#1.".
    if (before.children.size() != after.children.size()) return false;
    for (std::size_t i = 0; i < after.children.size(); ++i) {
        const std::string path = "#" + std::to_string(i + 1) + ".";
        if (!IsSame(before.children[i], after.children[i]) &&
            !AssignColumn(path, before.children[i], after.children[i], assignments))
            return false;
    }
    // A scratch string again: a changed attribute of the table itself is not assigned but makes
    // the answer false.
    std::string others;
    AssignChanges(others, "", before, after);
    return others.empty();
}

// Also those that were dragged, of which the source says nothing yet.
void AssignHeights(const PZV_PAINTER& painter, const PZV_SAVEDDESIGN& before, const PZV_SAVEDDESIGN& after,
                   std::string& assignments) {
    if (painter.style() == PZV_STYLE::LABEL) return;  // a label's is its own
    const HWND surface = painter.surface;
    // The bands are walked on the surface in step with the saved heights, so both must have the
    // same order. AssignDesign has already made sure that the two lists of heights are equally
    // long.
    HSECTION band = kxDrawGetSectionFirst(surface);
    for (std::size_t i = 0; i < after.bandHeights.size(); ++i, band = kxDrawGetSectionNext(surface, band))
        if (before.bandHeights[i] != after.bandHeights[i])
            Assign(assignments, "zevoform." + pzvBandName(painter, band) + ".height",
                   std::to_string(kxDrawGetPYtoLY(surface, after.bandHeights[i])), "");
}

bool AssignDesign(const PZV_PAINTER& painter, const PZV_SAVEDDESIGN& before, const PZV_SAVEDDESIGN& after,
                  std::string& assignments) {
    const std::vector<Element>& former = before.source->object.elements;
    const std::vector<Element>& now = after.source->object.elements;
    if (before.bandHeights.size() != after.bandHeights.size() || former.size() != now.size()) return false;
    // All measures are others then.
    if (zveGetObjectSettings(before.source.get()).units != zveGetObjectSettings(after.source.get()).units)
        return false;
    AssignHeights(painter, before, after, assignments);
    for (std::size_t i = 0; i < now.size(); ++i) {
        // Elements with a path get assignments, a table goes column by column, and whatever else
        // there is must be unchanged.
        const std::optional<std::string> prefix = PrefixOf(now[i]);
        if (prefix && former[i].section == now[i].section)
            AssignChanges(assignments, *prefix, former[i], now[i]);
        else if (now[i].section == Section::TABLE ? !AssignTable(former[i], now[i], assignments)
                                                  : !IsSame(former[i], now[i]))
            return false;
    }
    return true;
}

bool AssignEdited(const PZV_PAINTER& painter, const PZV_EDITED& edited, std::string& assignments) {
    if (!edited.before || !edited.after) return false;
    // Both states must be of the same kind: std::get throws when the later one holds the other.
    if (const auto* control = std::get_if<PZV_SAVEDCONTROL>(&*edited.before))
        return AssignControl(painter, *control, std::get<PZV_SAVEDCONTROL>(*edited.after), assignments);
    return AssignDesign(painter, std::get<PZV_SAVEDDESIGN>(*edited.before),
                        std::get<PZV_SAVEDDESIGN>(*edited.after), assignments);
}

}  // namespace

// An edit in which nothing differs gives an empty string as well.
std::string pzvAssignmentsOf(const PZV_PAINTER& painter, const PZV_EDIT& edit) {
    std::string assignments;
    for (const PZV_EDITED& edited : edit)
        if (!AssignEdited(painter, edited, assignments)) return {};
    return assignments;
}
