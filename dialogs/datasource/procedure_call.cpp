#include "dialogs/datasource/procedure_call.h"

#include <algorithm>

#include "control/control.h"
#include "dialogs/datasource/arguments.h"
#include "dialogs/form/form.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace {

enum Id { kArguments = 115, kPaste, kCall, kProcedures, kResult = 122, kHelp };

constexpr DialogControl kDetails[] = {
    dialog::label("&Result Set:").at(0, 0),
    dialog::edit(kResult, ES_NUMBER).at(0, 1).size(5),
    dialog::label("Pa&ste Arguments:").at(0, 2),
    dialog::comboBox(kPaste).at(0, 3).size(24),
};
constexpr DialogControl kControls[] = {
    dialog::label("&Edit Execute:").at(0, 0),
    dialog::textBox(kCall, 6).at(1, 0).size(64, 6),
    dialog::panel(kDetails).at(2, 0),
};
constexpr DialogControl kButtons[] = {
    dialog::ok(), dialog::cancel(), dialog::button(kProcedures, "&Procedures..."),
    dialog::button(kArguments, "&Arguments..."), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Modify Stored Procedure Data Source", kControls, kButtons};

struct Entered {
    std::string call;
    int result = 1;
    PZV_ARGLIST arguments{};
};
constexpr forms::Field<Entered> kFields[] = {
    {forms::Lines{{kCall}}, &Entered::call},
    {forms::Count{kResult}, &Entered::result},
};

// The number of the result set stands before the call itself.
Entered Parted(const std::string& call, const PZV_ARGLIST& arguments) {
    const std::size_t begin = std::min(call.find_first_not_of("0123456789 "), call.size());
    return {call.substr(begin), std::max(std::atoi(call.c_str()), 1), arguments};
}
std::string Joined(const Entered& entered) {
    return std::to_string(std::max(entered.result, 1)) + ' ' + entered.call;
}

void ListArguments(HWND dialog, const Entered& entered) {
    std::vector<std::string> places;
    for (const PZV_ARGLIST::Entry& argument : entered.arguments.entries)
        places.push_back(':' + argument.name);
    forms::FillWords(dialog, kPaste, places);
    EnableWindow(GetDlgItem(dialog, kPaste), !places.empty());
}

void Paste(HWND dialog) {
    const std::string place = GetDlgItemText(dialog, kPaste);
    SendDlgItemMessage(dialog, kCall, EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(place.c_str()));
    SendDlgItemMessage(dialog, kPaste, CB_SETCURSEL, static_cast<WPARAM>(-1), 0);
    SetFocus(GetDlgItem(dialog, kCall));
}

bool Use(HWND dialog, KX_TRANSACTION& transaction, Entered& entered, int control, unsigned notification) {
    if (control == kPaste && notification == CBN_SELCHANGE) Paste(dialog);
    if (notification != BN_CLICKED) return false;
    if (control == kArguments) {
        if (!pzvArgListDialog(dialog, entered.arguments)) return false;
    } else if (control == kProcedures) {
        const std::optional<PZV_PROCEDURE> chosen = pzvSelectStoredProcedure(dialog, transaction);
        if (!chosen) return false;
        entered = Parted(chosen->call, chosen->callArguments);
    } else {
        return false;
    }
    ListArguments(dialog, entered);
    return true;
}

int Refuse(HWND dialog, KX_TRANSACTION& transaction, const Entered& entered) {
    int index = 0;
    zveSelectToSQL(transaction, Joined(entered), entered.arguments, index);
    if (index != ZVE_UNDEFINED_ARGUMENT) return 0;
    MessageBox(dialog, pzvFormatFromId(texts::kCallArgumentNotDefined), kLayout.title, MB_ICONHAND);
    return kCall;
}

}  // namespace

bool pzvProcedureCallDialog(HWND owner, KX_TRANSACTION& transaction, std::string& call,
                            PZV_ARGLIST& arguments) {
    const forms::Form<Entered> form{
        .fields = kFields,
        .help = {kHelp, 109},
        .open = [](const forms::Place& place, Entered& entered) { ListArguments(place.dialog, entered); },
        .refuse = [&](HWND dialog, Entered& entered) { return Refuse(dialog, transaction, entered); },
        .used =
            [&](HWND dialog, Entered& entered, int control, unsigned notification) {
                return Use(dialog, transaction, entered, control, notification);
            },
    };
    Entered entered = Parted(call, arguments);
    if (!forms::EditInDialog(kLayout, form, owner, entered)) return false;
    call = Joined(entered);
    arguments = entered.arguments;
    return true;
}
