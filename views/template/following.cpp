// How the templates follow the design.
#include <algorithm>

#include "engine/property/letter_case.h"
#include "views/template/view.h"

using xmltemplate::Document;
using xmltemplate::NameChanges;

namespace {

// What the object had under the name before an edit that changed its templates.
std::optional<ZVE_XMLTEMPLATE> KeptBefore(const PZV_EDIT& edit, const std::string& name) {
    for (const PZV_EDITED& edited : edit)
        if (const auto* design = edited.before ? std::get_if<PZV_SAVEDDESIGN>(&*edited.before) : nullptr) {
            // An empty name, or one that the former design had no template for, gives an empty
            // template. That differs from the nullopt below, which says that the edit saved no
            // former design and lets follow use kept() instead.
            const ZVE_EXPORTSETTINGS settings = zveGetExportSettings(design->source.get());
            const ZVE_XMLTEMPLATE* found = name.empty() ? nullptr : settings.templates.find(name);
            return found ? *found : ZVE_XMLTEMPLATE();
        }
    return std::nullopt;
}

// The kept template is loaded into a second document and both are compared as stored, so that it
// goes through the same writing as the open one. A template that doesn't load is never the same.
bool SayTheSame(const Document& document, const ZVE_XMLTEMPLATE& kept) {
    Document other;
    return other.load(kept) && other.stored() == document.stored();
}

// Whether others are there, not only under other names.
bool ChangesColumnsOrGroups(const PZV_EDITED& edited) {
    const auto* before = edited.before ? std::get_if<PZV_SAVEDDESIGN>(&*edited.before) : nullptr;
    const auto* after = edited.after ? std::get_if<PZV_SAVEDDESIGN>(&*edited.after) : nullptr;
    if (!before || !after) return false;
    const auto sources = [](const zve::Object& object) {
        std::vector<std::string> all;
        // Numbers begin at 1, and the null past the last column ends the loop.
        for (long number = 1; const zve::Element* column = object.tableColumn(number); ++number)
            all.emplace_back(column->value("dbname"));
        return all;
    };
    const auto groups = [](const zve::Object& object) {
        return std::ranges::count(object.elements, zve::Section::GROUP, &zve::Element::section);
    };
    const zve::Object &former = before->source->object, &now = after->source->object;
    // Groups are compared by count, columns by their dbname in table order. A column that only
    // gets another name changes neither, and is left to NameChanges.
    return groups(former) != groups(now) || sources(former) != sources(now);
}

}  // namespace

// The object's own templates have followed by now.
void CKXWS_ExpTemplateXMLView::follow(const PZV_EDIT& edit) {
    // A proposal nobody has touched is made anew for the new columns or groups instead of being
    // patched.
    if (document_.stored() == proposed_ && std::ranges::any_of(edit, ChangesColumnsOrGroups))
        return propose();
    const NameChanges changes(edit);
    if (!changes.any()) return;
    // Both flags compare the stored text, so they have to be read before the calls below change
    // the document.
    const bool wasProposed = document_.stored() == proposed_;
    const bool wasSettled =
        document_.stored() == opened_ && KeptBefore(edit, document_.name).value_or(kept()) == keptAs_;
    xmltemplate::followRenames(document_, *painter_, changes.renamed);
    // What is dropped joins what earlier edits took out. It waits in lost_ until a later edit,
    // such as an undo, brings the name back.
    std::ranges::move(xmltemplate::dropReferences(document_, changes.gone), std::back_inserter(lost_));
    xmltemplate::restoreReferences(document_, lost_, changes.back);
    // What the person hasn't begun to work on needn't be saved.
    const bool isAsKept = (changes.gone.empty() && changes.back.empty()) || SayTheSame(document_, kept());
    if (wasSettled && (document_.name.empty() || isAsKept)) settle();
    // Without this, the next edit would take a proposal that merely followed a rename for the
    // person's own work.
    if (wasProposed) proposed_ = document_.stored();
    if (document_.stored() != latest_) forgetSteps();  // they know the former names
    showTemplate();
}
