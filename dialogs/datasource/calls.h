// The call of a stored procedure as dialogs let people edit it: its text, which of its results is read, and
// the arguments that it names.
#pragma once

#include <string>

#include "database/database.h"
#include "dialogs/form/form.h"
#include "engine/expression/request.h"

namespace calls {

struct Call {
    std::string text;
    int result = 1;
    PZV_ARGLIST arguments{};
};
// As an object's source has it: "1 execute name;1 a = :a".
Call CallOf(const std::string& source, const PZV_ARGLIST& arguments);
std::string SourceOf(const Call& call);

enum Id { kArguments = 115, kPaste, kText, kProcedures, kPasteLabel, kTextLabel, kResultLabel, kResult };
inline constexpr DialogControl kDetails[] = {
    dialog::label("&Result Set:", kResultLabel).at(0, 0),
    dialog::edit(kResult, ES_NUMBER).at(0, 1).size(5),
    dialog::label("Pa&ste Arguments:", kPasteLabel).at(0, 2),
    dialog::comboBox(kPaste).at(0, 3).size(24),
};
inline constexpr DialogControl kControls[] = {
    dialog::label("&Edit Execute:", kTextLabel).at(0, 0),
    dialog::textBox(kText, 6).at(1, 0).size(64, 6),
    dialog::panel(kDetails).at(2, 0),
};

void Open(HWND dialog, const Call& call);
// As a form's `used`.
bool Use(HWND dialog, KX_TRANSACTION& transaction, Call& call, int control, unsigned notification);
// As a form's `refuse`, with the caption of messages.
int Refuse(HWND dialog, std::string_view caption, KX_TRANSACTION& transaction, const Call& call);

}  // namespace calls
