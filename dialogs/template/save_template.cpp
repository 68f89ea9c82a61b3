/*
 * Asks for the name and comment under which a template is saved. The list box is filled from a
 * sorted copy of the known templates, and selecting a row copies that template into the entered
 * record. `refuse` then trims and checks the name, confirms a replacement and last hands the
 * record to `take`; it answers 0 to accept, or the control to return to.
 */
#include <algorithm>

#include "ascii/ascii.h"
#include "dialogs/form/form.h"
#include "dialogs/template/template_dialogs.h"
#include "engine/property/letter_case.h"
#include "host/host.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace {

using enum save_template::Id;
constexpr int kLongestName = 40;
constexpr int kLongestComment = 255;
constexpr std::string_view kBlanks = " \t\n\v\f\r";

constexpr DialogControl kControls[] = {
    dialog::label("&Templates:").at(0, 0),   dialog::edit(kName, ES_LOWERCASE).at(1, 0).size(45),
    dialog::listBox(kTemplates, 6).at(2, 0), dialog::label("&Comments:").at(3, 0),
    dialog::textBox(kComment, 3).at(4, 0),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Save Template", kControls, kButtons};

constexpr forms::Field<PZV_XMLTEMPLATENAME> kFields[] = {
    {forms::Text{kName, kLongestName}, &PZV_XMLTEMPLATENAME::name},
    {forms::Lines{{kComment, kLongestComment}}, &PZV_XMLTEMPLATENAME::comment},
};

std::vector<ZVE_XMLTEMPLATE> Sorted(std::vector<ZVE_XMLTEMPLATE> templates) {
    // Compares lower-cased names, so "alpha" comes before "Beta"; plain byte order would put the
    // capital first.
    std::ranges::sort(templates, {}, [](const ZVE_XMLTEMPLATE& each) { return zve::lowerCase(each.name); });
    return templates;
}

}  // namespace

bool pzvXmlSaveTemplateDialog(HWND owner, const ZVE_XMLTEMPLATES& known, PZV_XMLTEMPLATENAME name,
                              const PZV_TAKE<PZV_XMLTEMPLATENAME>& take) {
    const std::string current = name.name;
    const std::vector<ZVE_XMLTEMPLATE> listed = Sorted(known.all());
    const auto text = [](unsigned id, const std::string& of) {
        const std::string arguments[] = {of};
        return kxsysFormat(LoadString(zvResources(), id), arguments);
    };
    const auto open = [&](const forms::Place& place, const PZV_XMLTEMPLATENAME&) {
        // `used` takes a row's number as an index into `listed`, so the rows must go in unskipped
        // and in this order.
        for (const ZVE_XMLTEMPLATE& each : listed)
            SendDlgItemMessage(place.dialog, kTemplates, LB_ADDSTRING, 0,
                               reinterpret_cast<LPARAM>(each.name.c_str()));
    };
    const auto used = [&](HWND dialog, PZV_XMLTEMPLATENAME& entered, int control, unsigned notification) {
        if (control != kTemplates || notification != LBN_SELCHANGE) return false;
        const LRESULT row = SendDlgItemMessage(dialog, kTemplates, LB_GETCURSEL, 0, 0);
        // LB_GETCURSEL gives -1 when no row is selected, which the cast below would turn into a
        // huge index.
        if (row < 0) return false;
        const ZVE_XMLTEMPLATE& chosen = listed[static_cast<std::size_t>(row)];
        entered = {chosen.name, chosen.comment};
        return true;
    };
    const auto refuse = [&](HWND dialog, PZV_XMLTEMPLATENAME& entered) {
        entered.name = ascii::trimmed(entered.name);
        if (entered.name.empty()) {
            // A name of nothing but spaces trims to empty; the box then gets back the name the
            // dialog opened with.
            SetDlgItemText(dialog, kName, current);
            return int{kName};
        }
        // The ends are trimmed already, so this finds blanks inside: " sales " passes as "sales",
        // "my sales" is refused.
        if (entered.name.find_first_of(kBlanks) != entered.name.npos) {
            pzvTellTemplateError(dialog, text(texts::kInvalidTemplateName, entered.name));
            return int{kName};
        }
        // The current name is no exception: saving under it asks too, if it is among the known
        // ones.
        const bool isReplaced = known.find(entered.name) != nullptr;
        if (isReplaced &&
            MessageBox(dialog, text(texts::kReplace, entered.name),
                       LoadString(zvResources(), texts::kProduct), MB_YESNO | MB_ICONQUESTION) != IDYES)
            return int{kName};
        return take(dialog, entered) ? 0 : int{kName};
    };
    return forms::EditInDialog(
        kLayout, {.fields = kFields, .help = {kHelp, 630}, .open = open, .refuse = refuse, .used = used},
        owner, name);
}
