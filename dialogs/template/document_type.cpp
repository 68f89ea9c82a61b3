#include "dialogs/form/form.h"
#include "dialogs/template/template_dialogs.h"

namespace {

enum Id { kName = 110, kSystem, kPublic, kSystemId, kPublicId, kPublicSystemId, kSubset, kHelp };

struct Entered {
    std::string name{};
    bool isSystem = false, isPublic = false;  // at most one of them
    std::string systemId{}, publicId{}, publicSystemId{};
    std::string subset{};
};

// A choice that is pressed again is taken back.
constexpr DialogControl Radio(int id, std::string_view text) {
    return dialog::control("BUTTON", id, text, WS_TABSTOP | BS_RADIOBUTTON);
}
constexpr DialogControl kControls[] = {
    dialog::label("! DOCTYPE").at(0, 0),
    dialog::edit(kName).at(0, 2).size(45),
    Radio(kSystem, "SYSTEM").with(WS_GROUP).at(1, 0),
    dialog::label("\"").at(1, 1),
    dialog::edit(kSystemId).at(1, 2),
    dialog::label("\"").at(1, 3),
    Radio(kPublic, "PUBLIC").at(2, 0),
    dialog::label("\"").at(2, 1),
    dialog::edit(kPublicId).at(2, 2),
    dialog::label("\"").at(2, 3),
    dialog::label("\"").at(3, 1),
    dialog::edit(kPublicSystemId).at(3, 2),
    dialog::label("\"").at(3, 3),
    dialog::label("[").at(4, 1),
    dialog::textBox(kSubset, 7, ES_WANTRETURN | ES_AUTOHSCROLL).at(4, 2),
    dialog::label("]").at(4, 3),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Document Type Declaration", kControls, kButtons};

constexpr forms::Field<Entered> kFields[] = {
    {forms::Text{kName}, &Entered::name},         {forms::Check{kSystem}, &Entered::isSystem},
    {forms::Check{kPublic}, &Entered::isPublic},  {forms::Text{kSystemId}, &Entered::systemId},
    {forms::Text{kPublicId}, &Entered::publicId}, {forms::Text{kPublicSystemId}, &Entered::publicSystemId},
    {forms::Lines{{kSubset}}, &Entered::subset},
};

void EnableIds(HWND dialog, const Entered& entered) {
    EnableWindow(GetDlgItem(dialog, kSystemId), entered.isSystem);
    for (const int id : {kPublicId, kPublicSystemId}) EnableWindow(GetDlgItem(dialog, id), entered.isPublic);
}

Entered Shown(const PZV_XMLDOCTYPE& type) {
    Entered shown{.name = type.name, .subset = type.internalSubset};
    shown.isPublic = !type.publicId.empty();
    shown.isSystem = !shown.isPublic && !type.systemId.empty();
    shown.publicId = type.publicId;
    (shown.isPublic ? shown.publicSystemId : shown.systemId) = type.systemId;
    return shown;
}

PZV_XMLDOCTYPE Taken(const Entered& entered) {
    PZV_XMLDOCTYPE type{.name = entered.name, .internalSubset = entered.subset};
    if (entered.isPublic) type.publicId = entered.publicId;
    if (entered.isPublic || entered.isSystem)
        type.systemId = entered.isPublic ? entered.publicSystemId : entered.systemId;
    return type;
}

}  // namespace

bool pzvXmlDocTypeDialog(HWND owner, const PZV_XMLDOCTYPE& type, const PZV_TAKE<PZV_XMLDOCTYPE>& take) {
    const auto open = [](const forms::Place& place, Entered& entered) { EnableIds(place.dialog, entered); };
    const auto used = [](HWND dialog, Entered& entered, int control, unsigned notification) {
        if (notification != BN_CLICKED || (control != kSystem && control != kPublic)) return false;
        entered.isSystem = control == kSystem && !entered.isSystem;
        entered.isPublic = control == kPublic && !entered.isPublic;
        EnableIds(dialog, entered);
        return true;
    };
    const auto refuse = [&](HWND dialog, Entered& entered) {
        return take(dialog, Taken(entered)) ? 0 : int{kName};
    };
    Entered entered = Shown(type);
    return forms::EditInDialog(
        kLayout, {.fields = kFields, .help = {kHelp, 633}, .open = open, .refuse = refuse, .used = used},
        owner, entered);
}
