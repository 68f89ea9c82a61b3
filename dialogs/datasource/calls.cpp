#include "dialogs/datasource/calls.h"

#include <algorithm>

#include "control/control.h"
#include "dialogs/datasource/arguments.h"
#include "dialogs/datasource/procedures.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace calls {
namespace {

void ListArguments(HWND dialog, const PZV_ARGLIST& arguments) {
    std::vector<std::string> places;
    for (const PZV_ARGLIST::Entry& argument : arguments.entries) places.push_back(':' + argument.name);
    forms::FillWords(dialog, kPaste, places);
    EnableWindow(GetDlgItem(dialog, kPaste), !places.empty());
}

void Paste(HWND dialog) {
    const std::string place = GetDlgItemText(dialog, kPaste);
    SendDlgItemMessage(dialog, kText, EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(place.c_str()));
    SendDlgItemMessage(dialog, kPaste, CB_SETCURSEL, static_cast<WPARAM>(-1), 0);
    SetFocus(GetDlgItem(dialog, kText));
}

}  // namespace

Call CallOf(const std::string& source, const PZV_ARGLIST& arguments) {
    const std::size_t begin = std::min(source.find_first_not_of("0123456789 "), source.size());
    return {source.substr(begin), std::max(std::atoi(source.c_str()), 1), arguments};
}

std::string SourceOf(const Call& call) {
    return std::to_string(std::max(call.result, 1)) + ' ' + call.text;
}

void Open(HWND dialog, const Call& call) {
    ListArguments(dialog, call.arguments);
}

bool Use(HWND dialog, KX_TRANSACTION& transaction, Call& call, int control, unsigned notification) {
    if (control == kPaste && notification == CBN_SELCHANGE) Paste(dialog);
    if (notification != BN_CLICKED) return false;
    if (control == kArguments) {
        if (!pzvArgListDialog(dialog, call.arguments)) return false;
    } else if (control == kProcedures) {
        const std::optional<PZV_PROCEDURE> chosen = pzvSelectStoredProcedure(dialog, transaction);
        if (!chosen) return false;
        call = CallOf(chosen->call, chosen->callArguments);
    } else {
        return false;
    }
    ListArguments(dialog, call.arguments);
    return true;
}

int Refuse(HWND dialog, std::string_view caption, KX_TRANSACTION& transaction, const Call& call) {
    int index = 0;
    zveSelectToSQL(transaction, SourceOf(call), call.arguments, index);
    if (index != ZVE_UNDEFINED_ARGUMENT) return 0;
    MessageBox(dialog, pzvFormatFromId(texts::kCallArgumentNotDefined), std::string(caption), MB_ICONHAND);
    return kText;
}

}  // namespace calls
