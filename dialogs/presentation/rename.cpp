/*
 * Asks for a new name in a small dialog and hands it back only if it was accepted and differs from
 * the old one. The dialog works on a copy, and the refuse function checks that copy before the
 * dialog may close.
 */
#include "dialogs/presentation/rename.h"

#include "dialogs/form/form.h"
#include "engine/property/letter_case.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "resources/texts.h"

namespace {

using enum renaming::Id;

struct Entry {
    std::string name;
};

constexpr DialogControl kControls[] = {dialog::label("&Name:").at(0, 0),
                                       dialog::edit(kName).at(0, 1).size(40)};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"New Name", kControls, kButtons};

constexpr forms::Field<Entry> kFields[] = {{forms::Text{kName}, &Entry::name}};

}  // namespace

bool pzvRenameDialog(const PZV_PAINTER& painter, std::string& name, HWND owner, const PZV_NAMETABLE& names) {
    const auto refuse = [&](HWND dialog, Entry& entered) {
        entered.name = zve::lowerCase(entered.name);
        // Must come before the search in the table, where the old name may itself be listed;
        // keeping it is no error.
        if (zve::sameName(entered.name, name)) return 0;
        if (pzvIsName(entered.name) && !names.contains(entered.name) &&
            !pzvIsColumnName(painter, entered.name))
            return 0;
        pzvMessageFromId(painter, dialog, MB_ICONHAND, texts::kNameNotValid, {entered.name});
        // The number of the control tells the form that the entry was refused and where.
        return int{kName};
    };
    Entry entry{name};
    // Cancelling and keeping the old name end alike: false, with name untouched.
    if (!forms::EditInDialog(kLayout, {.fields = kFields, .help = {kHelp, 98}, .refuse = refuse}, owner,
                             entry) ||
        zve::sameName(entry.name, name))
        return false;
    name = entry.name;
    return true;
}
