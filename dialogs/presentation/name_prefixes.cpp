/*
 * Lets the person edit the prefixes for the names of new controls and keeps them in the profile.
 * One number per prefix ties everything together: it is the control on the page, the text resource
 * with the default and, through KeyOf, the way to the profile key. Reading falls back to the
 * resource, and writing first reads what is in force so that only differences are stored.
 */
#include "dialogs/presentation/name_prefixes.h"

#include <algorithm>

#include "host/host.h"
#include "painter/object/names.h"
#include "painter/object/preferences.h"

namespace {

// Serves both as the width of the edit fields and as the limit in the form's text fields, so the
// two stay equal.
constexpr int kLongest = 17;

using enum name_prefixes::Id;

constexpr DialogControl Entry(int id) {
    return dialog::edit(id).size(kLongest);
}
constexpr DialogControl kControls[] = {
    dialog::label("&Text:").at(0, 0),
    Entry(kText).at(0, 1),
    dialog::label("&Computed Field:").at(1, 0),
    Entry(kCompute).at(1, 1),
    dialog::label("&Picture:").at(2, 0),
    Entry(kPicture).at(2, 1),
    dialog::label("&Button:").at(3, 0),
    Entry(kButton).at(3, 1),
    dialog::label("Grou&p Box:").at(4, 0),
    Entry(kGroupBox).at(4, 1),
    dialog::label("&Graph:").at(5, 0),
    Entry(kGraph).at(5, 1),
    dialog::label("R&eport:").at(6, 0),
    Entry(kReport).at(6, 1),
    dialog::label("OLE Ob&ject:").at(7, 0),
    Entry(kOle).at(7, 1),
    dialog::label("&Line:").at(0, 2),
    Entry(kLine).at(0, 3),
    dialog::label("O&val:").at(1, 2),
    Entry(kOval).at(1, 3),
    dialog::label("&Rectangle:").at(2, 2),
    Entry(kRectangle).at(2, 3),
    dialog::label("Rou&nd Rectangle:").at(3, 2),
    Entry(kRoundRectangle).at(3, 3),
    dialog::label("Database Blo&b:").at(4, 2),
    Entry(kBlob).at(4, 3),
    dialog::label("Page N&umber:").at(5, 2),
    Entry(kPage).at(5, 3),
    dialog::label("&Date:").at(6, 2),
    Entry(kDate).at(6, 3),
};
constexpr DialogTemplate kLayout{"Prefixes", kControls};
const zvDialogResource kKnown{PZV_PREFIXPAGE, kLayout};

// Joins a control's number to the member that holds its text; the form, the reading and the
// writing all walk the same table.
struct Prefix {
    int id;
    std::string PZV_PREFIXES::*text;
};
// A prefix without a row here would appear on the page but would be neither filled, read nor
// saved.
constexpr Prefix kPrefixes[] = {
    {kCompute, &PZV_PREFIXES::compute},
    {kGraph, &PZV_PREFIXES::graph},
    {kReport, &PZV_PREFIXES::report},
    {kOle, &PZV_PREFIXES::ole},
    {kBlob, &PZV_PREFIXES::blob},
    {kGroupBox, &PZV_PREFIXES::groupBox},
    {kButton, &PZV_PREFIXES::button},
    {kText, &PZV_PREFIXES::text},
    {kPicture, &PZV_PREFIXES::picture},
    {kLine, &PZV_PREFIXES::line},
    {kOval, &PZV_PREFIXES::oval},
    {kRectangle, &PZV_PREFIXES::rectangle},
    {kRoundRectangle, &PZV_PREFIXES::roundRectangle},
    {kPage, &PZV_PREFIXES::page},
    {kDate, &PZV_PREFIXES::date},
};

// Built on the first call and kept until the program ends, since the static form in the dialog
// procedure is made from it.
const std::vector<forms::Field<PZV_PREFIXES>>& Fields() {
    static const auto fields = [] {
        std::vector<forms::Field<PZV_PREFIXES>> made;
        for (const Prefix& prefix : kPrefixes)
            made.emplace_back(forms::Text{prefix.id, kLongest}, prefix.text);
        return made;
    }();
    return fields;
}

// Every id in kPrefixes needs an entry with that textId in pzvNamePrefixes, because the found
// entry is used directly.
std::string KeyOf(int id) {
    return std::ranges::find(pzvNamePrefixes(), static_cast<unsigned>(id), &PZV_NAMEPREFIX::textId)->key;
}

}  // namespace

PZV_PREFIXES pzvReadNamePrefixes() {
    PZV_PREFIXES prefixes;
    for (const Prefix& prefix : kPrefixes) {
        std::string& text = prefixes.*prefix.text;
        text = kxsysProfileGetString(kxsysGetApp(), PZV_PREFERENCES, KeyOf(prefix.id), "");
        // An empty profile text counts as none, so a person who clears a field gets the default
        // back at the next reading.
        if (text.empty()) text = LoadString(zvResources(), static_cast<unsigned>(prefix.id));
    }
    return prefixes;
}

void pzvWriteNamePrefixes(const PZV_PREFIXES& prefixes) {
    // The comparison is with the effective prefixes, defaults included. A default that was left
    // alone is therefore not written to the profile and still follows the resource.
    const PZV_PREFIXES former = pzvReadNamePrefixes();
    for (const Prefix& prefix : kPrefixes)
        if (prefixes.*prefix.text != former.*prefix.text)
            kxsysProfileSetString(kxsysGetApp(), PZV_PREFERENCES, KeyOf(prefix.id), prefixes.*prefix.text);
}

std::intptr_t PZV_PSXprefixesDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    static const forms::Form<PZV_PREFIXES> form{.fields = Fields(), .help = {0, 348}};
    return forms::AnswerPage(form, page, message, wParam, lParam);
}
