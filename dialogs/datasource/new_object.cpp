/*
 * Asks for the presentation style and data source of a new object and remembers both in the
 * program's profile. The kept values are read over the caller's choice first, then the dialog
 * edits that choice, and it is saved again only after OK. While the dialog is up, the style
 * decides whether the source buttons can be used.
 */
#include "dialogs/datasource/new_object.h"

#include <charconv>

#include "dialogs/datasource/question.h"
#include "dialogs/form/form.h"
#include "host/host.h"
#include "painter/object/preferences.h"

namespace {

using enum new_object::Id;

// Style codes and button ids differ by a fixed offset: code 11 has button 131. Codes 1 to 11
// therefore occupy the ids 121 to 131, which other controls must not use.
constexpr int StyleButton(int code) {
    return kFirstStyle + code;
}

// The last source is folded away at first and is shown on opening only where EwizIsInstalled says
// so.
constexpr DialogControl kSources[] = {
    dialog::radio(kQuickSelect, "&Quick Select").at(0, 0),
    dialog::radio(kSqlSelect, "SQL &Select").at(1, 0),
    dialog::radio(kQuery, "Quer&y").at(2, 0),
    dialog::radio(kExternal, "&External").at(3, 0),
    dialog::radio(kProcedure, "Stored &Procedure").at(4, 0),
    dialog::radio(kQuestion, "&Veridiz Iriviv").at(5, 0).fold(),
};
constexpr DialogControl kStyles[] = {
    dialog::radio(StyleButton(11), "&Tabular").at(0, 0),
    dialog::radio(StyleButton(5), "Gr&id").at(1, 0),
    dialog::radio(StyleButton(3), "&Freeform").at(2, 0),
    dialog::radio(StyleButton(6), "Gr&oup").at(3, 0),
    dialog::radio(StyleButton(8), "&N-Up").at(0, 1),
    dialog::radio(StyleButton(7), "&Label").at(1, 1),
    dialog::radio(StyleButton(2), "&Crosstab").at(2, 1),
    dialog::radio(StyleButton(4), "Gr&aph").at(3, 1),
    dialog::radio(StyleButton(1), "Co&mposite").at(0, 2),
    dialog::radio(StyleButton(10), "&RichText").at(1, 2),
    dialog::radio(StyleButton(9), "OLE 2.0").at(2, 2),
};
constexpr DialogControl kControls[] = {
    dialog::group("Presentation Style", kStyles).at(0, 0),
    dialog::group("Data Source", kSources).at(1, 0),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel()};
constexpr DialogTemplate kLayout{"New Zevoform", kControls, kButtons};

// Pairs each button with the PZV_DATASOURCE value stored in the choice. That number also goes into
// the profile, so reordering the enumeration would change the meaning of choices already saved.
constexpr forms::Radio kSourceButtons[] = {
    {kQuery, static_cast<int>(PZV_DATASOURCE::QUERY)},
    {kExternal, static_cast<int>(PZV_DATASOURCE::EXTERNAL)},
    {kSqlSelect, static_cast<int>(PZV_DATASOURCE::SQL_SELECT)},
    {kProcedure, static_cast<int>(PZV_DATASOURCE::PROCEDURE)},
    {kQuestion, static_cast<int>(PZV_DATASOURCE::QUESTION)},
    {kQuickSelect, static_cast<int>(PZV_DATASOURCE::QUICK_SELECT)},
};
constexpr forms::Radio kStyleButtons[] = {
    {StyleButton(1), 1}, {StyleButton(2), 2},   {StyleButton(3), 3},   {StyleButton(4), 4},
    {StyleButton(5), 5}, {StyleButton(6), 6},   {StyleButton(7), 7},   {StyleButton(8), 8},
    {StyleButton(9), 9}, {StyleButton(10), 10}, {StyleButton(11), 11},
};
constexpr forms::Field<PZV_NEWCHOICE> kFields[] = {
    {forms::Radios{kSourceButtons}, &PZV_NEWCHOICE::source},
    {forms::Radios{kStyleButtons}, &PZV_NEWCHOICE::style},
};

// A composite has no rows of its own, so all source buttons are disabled for it. The chosen source
// itself is left alone and counts again once another style is picked.
void AllowSources(HWND dialog, int style) {
    for (const forms::Radio& source : kSourceButtons)
        EnableWindow(GetDlgItem(dialog, source.control), style != PZV_COMPOSITESTYLE);
}

// ---- Kept between uses ----

struct Kept {
    const char* key;
    int PZV_NEWCHOICE::*value;
};
// One table serves both reading and saving, so the keys can't drift apart.
constexpr Kept kKept[] = {{"new_source", &PZV_NEWCHOICE::source}, {"new_style", &PZV_NEWCHOICE::style}};

}  // namespace

bool pzvNewObjectDialog(HWND owner, PZV_NEWCHOICE& choice) {
    KX_APPRECORD* app = kxsysGetApp();
    // The caller's value is the default, and stays when the profile has no such entry.
    for (const Kept& kept : kKept)
        choice.*kept.value = kxsysProfileGetInt(app, PZV_PREFERENCES, kept.key, choice.*kept.value);
    const bool hasQuestions = EwizIsInstalled(app);
    // The kept source may come from a time when the question source was available. Its button is
    // now hidden, so the choice falls back to QUICK_SELECT.
    if (!hasQuestions && choice.source == static_cast<int>(PZV_DATASOURCE::QUESTION))
        choice.source = PZV_NEWCHOICE().source;
    const forms::Form<PZV_NEWCHOICE> form{
        .fields = kFields,
        .open =
            [&](const forms::Place& place, PZV_NEWCHOICE& shown) {
                // Needed here as well as in the handler below, because the remembered style may
                // already be the composite.
                AllowSources(place.dialog, shown.style);
                if (hasQuestions) ShowWindow(GetDlgItem(place.dialog, kQuestion), SW_SHOW);
            },
        .used =
            [](HWND dialog, PZV_NEWCHOICE& entered, int, unsigned) {
                AllowSources(dialog, entered.style);
                return false;
            },
    };
    if (!forms::EditInDialog(kLayout, form, owner, choice)) return false;
    // Reached only after OK, so a cancelled dialog leaves the profile as it was.
    for (const Kept& kept : kKept)
        kxsysProfileSetString(app, PZV_PREFERENCES, kept.key, std::to_string(choice.*kept.value));
    return true;
}
