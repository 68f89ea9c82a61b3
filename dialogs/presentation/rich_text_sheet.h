// What a person says of a rich text as a whole, in one sheet.
#pragma once

#include <map>

#include "dialogs/presentation/print_options.h"
#include "dialogs/presentation/rich_text.h"
#include "painter/object/painter.h"

// The numbers of its controls.
namespace rich_text_sheet {
enum Id { kFields = 110, kRename, kDelete };
}  // namespace rich_text_sheet

struct PZV_RICHTEXTSETTINGS {
    PZV_RTDEFINITION definition;
    // New names of its computed fields, by the former ones; empty: the field is to go.
    std::map<std::string, std::string, std::less<>> names;
    PZV_PRINTSPEC print;
    std::string pointer;  // over the text
};
// False when the person cancelled.
bool pzvRichTextSheet(const PZV_PAINTER& painter, HWND owner, PZV_RICHTEXTSETTINGS& settings);
