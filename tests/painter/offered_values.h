// What a person finds in the property view to choose from.
#pragma once

#include "host/testing_propertyview.h"
#include "painter/selection/selection.h"
#include "propmodel/session.h"

// Nothing for a row that is greyed or not there.
inline std::vector<std::string> OfferedValues(PZV_PAINTER& painter, const PZV_VARIABLE& variable) {
    const std::optional<PZV_ITEM> item = PZV_PROPERTYSESSION::of(painter).find(variable.row().subject);
    const PZV_MORE& more = variable.row()->more;
    const bool isGreyed = more.enabled && !more.enabled(*item);
    if (isGreyed || (more.shown && !more.shown(*item))) return {};
    return OfferedValues(variable.row()->descriptor, [&](IKX_ChoiceList& list) {
        if (more.choices) more.choices(*item, list);
    });
}

struct Choice {
    std::string what;
    bool isTaken;
};
// Gives a row of what is selected, or of a band or the whole object when nothing is, something out of its
// list; `below` chooses. Nothing for a row without one.
inline std::optional<Choice> ChooseAnything(PZV_PAINTER& painter, const std::function<int(int end)>& below) {
    const auto oneOf = [&](auto& all) -> auto& {
        return all[static_cast<std::size_t>(below(static_cast<int>(all.size())))];
    };
    std::vector<PZV_SUBJECT> subjects;
    const std::vector<PZV_CONTROL*> selected = pzvSelectedControls(painter);
    if (!selected.empty()) {
        subjects.emplace_back(selected.front()->id);
    } else {
        subjects.emplace_back(PZV_DESIGN{});
        for (const KXDRAW_BANDPLACE& band : kxDrawGetSectionPlaces(painter.surface))
            subjects.emplace_back(band.section);
    }
    const auto type = PZV_PROPERTYSESSION::of(painter).typeOf(oneOf(subjects));
    PZV_VARIABLE& variable = oneOf(type->variables());
    const std::vector<std::string> offered = OfferedValues(painter, variable);
    if (offered.empty()) return std::nullopt;
    const std::string& value = oneOf(offered);
    const std::string what = type->GetName() + '.' + variable.GetName() + " becomes \"" + value + '"';
    return Choice{what, variable.SetValue(value) == S_OK};
}
