// The dialog that gives something a new name.
#include <algorithm>

#include "engine/property/letter_case.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "resources/resources.h"

namespace {

constexpr int kName = 110;
constexpr int kHelp = 111;
constexpr unsigned kHelpTopic = 98;
constexpr unsigned kNameNotValid = 3619;

constexpr DialogControl kControls[] = {dialog::label("&Name:").at(0, 0),
                                       dialog::edit(kName).at(0, 1).size(40)};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kTemplate{"New Name", kControls, kButtons};

struct Request {
    const PZV_PAINTER& painter;
    const PZV_NAMETABLE& names;
    std::string name;
};

void Confirm(HWND dialog, Request& request) {
    const std::string name = zve::lowerCase(GetDlgItemText(dialog, kName));
    if (zve::sameName(name, request.name)) {
        EndDialog(dialog, 0);
    } else if (pzvValidateName(request.painter, name, false) && !request.names.contains(name)) {
        request.name = name;
        EndDialog(dialog, 1);
    } else {
        pzvMessageFromId(request.painter, dialog, MB_ICONHAND, kNameNotValid, {name});
    }
}

std::intptr_t DialogProcedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        SetWindowLong(dialog, GWL_USERDATA, lParam);
        SetDlgItemText(dialog, kName, reinterpret_cast<const Request*>(lParam)->name);
        return true;
    }
    if (message != WM_COMMAND) return false;
    const int command = LOWORD(wParam);
    if (command == IDOK) Confirm(dialog, *reinterpret_cast<Request*>(GetWindowLong(dialog, GWL_USERDATA)));
    if (command == IDCANCEL) EndDialog(dialog, 0);
    if (command == kHelp) kxsysShowHelpTopic(kxsysGetApp(), kHelpTopic);
    return true;
}

bool NamesColumn(const PZV_PAINTER& painter, const std::string& name) {
    return painter.object && std::ranges::any_of(painter.object->table.columns, [&](const auto& column) {
               return zve::sameName(column.name, name);
           });
}

}  // namespace

bool pzvRenameDialog(PZV_PAINTER& painter, std::string& name, HWND owner, const PZV_NAMETABLE& names) {
    Request request{painter, names, name};
    if (DialogBoxIndirectParam(zvResources(), kTemplate, owner, DialogProcedure,
                               reinterpret_cast<LPARAM>(&request)) != 1)
        return false;
    painter.modified = true;
    // A column's name stays the column's.
    if (!NamesColumn(painter, request.name)) name = request.name;
    return true;
}
