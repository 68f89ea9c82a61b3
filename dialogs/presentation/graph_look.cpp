/*
 * Lets a person edit how a graph looks in one of two modal dialogs, one for its type and texts,
 * the other for its angles and depth, each beside a live sample. Both entry points call Edit with
 * their own layout and field table. Edit works on a copy of the graph: the form fills the copy's
 * fields, settle carries over what no field holds, and the sample is redrawn when the graph part
 * differs from what was last drawn. The caller's graph is assigned only after the dialog has
 * succeeded.
 */
#include "dialogs/presentation/graph_look.h"

#include <algorithm>

#include "dialogs/form/form.h"
#include "dialogs/presentation/graph_samples.h"

namespace {

using enum graph_look::Id;
using enum graph_look::ViewId;

constexpr DialogControl kPicture[] = {dialog::control("STATIC", kSample, "", SS_BITMAP).at(0, 0)};
// Both layouts take this same group, so show can address kSample whichever dialog is open.
constexpr DialogControl kSampleGroup = dialog::group("Sample Graph", kPicture);
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel()};

constexpr DialogControl kTypes[] = {
    dialog::label("T&ype:").at(0, 0),
    graphs::TypeListControl(kType).at(1, 0),
};
constexpr DialogControl kTexts[] = {
    dialog::label("&Title:").at(0, 0),          dialog::edit(kTitle).at(0, 1).size(30),
    dialog::label("&Legend:").at(1, 0),         dialog::comboBox(kLegend).at(1, 1),
    dialog::label("&Category Label:").at(2, 0), dialog::edit(kCategory).at(2, 1),
    dialog::label("&Value Label:").at(3, 0),    dialog::edit(kValues).at(3, 1),
};
constexpr DialogControl kDefinitionControls[] = {
    dialog::panel(kTypes).at(0, 0, 2, 1),
    dialog::panel(kTexts).at(0, 1),
    kSampleGroup.at(1, 1),
};
constexpr DialogTemplate kDefinition{"Graph Definition", kDefinitionControls, kButtons};

constexpr DialogControl kAngles[] = {
    dialog::label("&Perspective:").at(0, 0), dialog::edit(kPerspective).at(0, 1).size(6),
    dialog::label("&Elevation:").at(1, 0),   dialog::edit(kElevation).at(1, 1).size(6),
    dialog::label("&Rotation:").at(2, 0),    dialog::edit(kRotation).at(2, 1).size(6),
    dialog::label("&Depth:").at(3, 0),       dialog::edit(kDepth).at(3, 1).size(6),
};
constexpr DialogControl kViewControls[] = {dialog::panel(kAngles).at(0, 0), kSampleGroup.at(0, 1)};
constexpr DialogTemplate kView{"3D View", kViewControls, kButtons};

// The two labels stand apart because a field needs a pointer to a direct member, and in the graph
// they lie inside elements of the axes array. Edit copies them out at the start and settle puts
// them back.
struct Entered : ZVE_GRAPH {
    std::string category;
    std::string valuesLabel;
};
constexpr forms::Option kLegends[] = {{"None", kNoLegend},
                                      {"Left", kLegendLeft},
                                      {"Right", kLegendRight},
                                      {"Top", kLegendAbove},
                                      {"Bottom", kLegendBelow}};
constexpr forms::Field<Entered> kDefinitionFields[] = {
    {forms::Text{kTitle}, &Entered::title},
    {forms::Choice{kLegend, kLegends}, &Entered::legend},
    {forms::Text{kCategory}, &Entered::category},
    {forms::Text{kValues}, &Entered::valuesLabel},
};
// The ranges are those of the properties.
constexpr forms::Field<Entered> kViewFields[] = {
    {forms::Number{kPerspective, 1, 100}, &Entered::perspective},
    {forms::Number{kElevation, 1, 100}, &Entered::elevation},
    {forms::Number{kRotation, -90, 90}, &Entered::rotation},
    {forms::Number{kDepth, 0, 100}, &Entered::depth},
};

// In the graph's own proportions.
SIZE SampleSize(SIZE graph) {
    // The tighter side decides: a graph of 680 by 230 gives min(0.5, 1.0), so the sample is 340 by
    // 115. A small graph is enlarged too: 170 by 115 becomes 340 by 230. A side of 0 is divided by
    // as 1.
    constexpr SIZE kMost{340, 230};
    const double scale = std::min(static_cast<double>(kMost.cx) / std::max(graph.cx, 1),
                                  static_cast<double>(kMost.cy) / std::max(graph.cy, 1));
    // The cast cuts off fractions, so a very flat graph could end at 0 pixels: 10000 by 20 has the
    // scale 0.034 and a height of 0.68. Such a side becomes 1, which keeps the bitmap from being
    // empty.
    return {std::max(static_cast<int>(graph.cx * scale), 1), std::max(static_cast<int>(graph.cy * scale), 1)};
}

bool Edit(const DialogTemplate& layout, std::span<const forms::Field<Entered>> fields, HWND owner, SIZE size,
          ZVE_GRAPH& graph) {
    graphs::TypeList types;
    graphs::Sample sample;
    // The graph as the sample shows it now; used compares against it to avoid drawing again when
    // nothing visible has changed.
    ZVE_GRAPH shown;
    const auto show = [&](HWND dialog, const ZVE_GRAPH& entered) {
        shown = entered;
        sample.show(dialog, kSample, entered, SampleSize(size));
    };
    const auto settle = [&](HWND dialog, Entered& entered) {
        // The 3D view has no list of types, and a list may have no row selected; in both cases the
        // type stays as it was.
        if (GetDlgItem(dialog, kType)) entered.type = types.chosen().value_or(entered.type);
        entered.axes[kCategoryAxis].label = entered.category;
        entered.axes[kValuesAxis].label = entered.valuesLabel;
    };
    const forms::Form<Entered> form{
        .fields = fields,
        .open =
            [&](const forms::Place& place, Entered& entered) {
                if (GetDlgItem(place.dialog, kType)) types.open(place.dialog, kType, entered.type);
                show(place.dialog, entered);
            },
        .refuse =
            [&](HWND dialog, Entered& entered) {
                // Nothing is turned down here, the result is 0 in every case. The call is there to
                // bring the type and the labels into the graph part.
                settle(dialog, entered);
                return 0;
            },
        .used =
            [&](HWND dialog, Entered& entered, int, unsigned) {
                settle(dialog, entered);
                // Only the graph part is compared, so settle has to run first: a label that is
                // still outside the axes would not count as a change.
                if (shown != entered) show(dialog, entered);
                // settle writes the type and the labels of the axes, none of which is bound to a
                // field, so no control has to follow.
                return false;
            },
    };
    Entered entered{graph, graph.axes[kCategoryAxis].label, graph.axes[kValuesAxis].label};
    if (!forms::EditInDialog(layout, form, owner, entered)) return false;
    // Only the graph part is assigned and the two separate labels are dropped; what was typed
    // there survives through the axes alone.
    graph = entered;
    return true;
}

}  // namespace

bool pzvGraphDefinitionDialog(HWND owner, SIZE size, ZVE_GRAPH& graph) {
    return Edit(kDefinition, kDefinitionFields, owner, size, graph);
}

bool pzvGraph3DDialog(HWND owner, SIZE size, ZVE_GRAPH& graph) {
    return Edit(kView, kViewFields, owner, size, graph);
}
