#include "dialogs/presentation/rename.h"

#include <algorithm>

#include "dialogs/form/form.h"
#include "engine/property/letter_case.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace {

enum Id { kName = 110, kHelp };

struct Entry {
    std::string name;
};

constexpr DialogControl kControls[] = {dialog::label("&Name:").at(0, 0),
                                       dialog::edit(kName).at(0, 1).size(40)};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"New Name", kControls, kButtons};

constexpr forms::Field<Entry> kFields[] = {{forms::Text{kName}, &Entry::name}};

bool NamesColumn(const PZV_PAINTER& painter, const std::string& name) {
    return painter.object && std::ranges::any_of(painter.object->table.columns, [&](const auto& column) {
               return zve::sameName(column.name, name);
           });
}

}  // namespace

bool pzvRenameDialog(const PZV_PAINTER& painter, std::string& name, HWND owner, const PZV_NAMETABLE& names) {
    const auto refuse = [&](HWND dialog, Entry& entered) {
        entered.name = zve::lowerCase(entered.name);
        if (zve::sameName(entered.name, name)) return 0;
        if (pzvIsName(entered.name) && !names.contains(entered.name) && !NamesColumn(painter, entered.name))
            return 0;
        pzvMessageFromId(painter, dialog, MB_ICONHAND, texts::kNameNotValid, {entered.name});
        return int{kName};
    };
    Entry entry{name};
    if (!forms::EditInDialog(kLayout, {.fields = kFields, .help = {kHelp, 98}, .refuse = refuse}, owner,
                             entry) ||
        zve::sameName(entry.name, name))
        return false;
    name = entry.name;
    return true;
}
