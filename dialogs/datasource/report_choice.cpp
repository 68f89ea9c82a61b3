#include "dialogs/datasource/report_choice.h"

#include <algorithm>

#include "control/shown_reports.h"
#include "dialogs/columns/child_objects.h"
#include "dialogs/form/form.h"
#include "engine/engine.h"
#include "engine/object/processing.h"
#include "engine/property/letter_case.h"
#include "painter/object/compiled.h"
#include "painter/object/messages.h"
#include "painter/object/shown_objects.h"
#include "resources/texts.h"

namespace {

using enum report_choice::Id;
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel()};

constexpr unsigned kReportHelp = 204;
constexpr DialogControl kReportButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogControl kReportControls[] = {dialog::listBox(kObjects, 14).at(0, 0).size(40, 14)};
constexpr DialogTemplate kReportLayout{"Select Report", kReportControls, kReportButtons};

constexpr DialogControl kObjectControls[] = {
    dialog::label("&Reports to show, side by side while they fit:").at(0, 0),
    dialog::listBox(kObjects, 12, LBS_MULTIPLESEL).at(1, 0).size(40, 12),
};
constexpr DialogTemplate kObjectLayout{"Select Reports", kObjectControls, kButtons};

struct Objects {
    std::vector<int> rows;
};
constexpr forms::Field<Objects> kObjectFields[] = {{forms::Selection{kObjects}, &Objects::rows}};

void FillObjects(HWND dialog, const std::vector<std::string>& names) {
    for (const std::string& name : names)
        SendDlgItemMessage(dialog, kObjects, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(name.c_str()));
}

void Tell(HWND dialog, const std::string& reason) {
    MessageBox(dialog, reason, LoadString(zvResources(), texts::kTitle), MB_ICONHAND);
}

}  // namespace

std::string pzvCheckNestedReport(const std::string& name, const PZV_REPORTPLACE& place) {
    const PZV_COMPILED object(zveCreateFromLibrary(place.libraries, name));
    if (!object) return pzvFormatFromId(texts::kNestedReportNotLoaded, {name});
    const zve::Processing style = zve::processingOf(object->object);
    if (style == zve::Processing::RichText) return pzvFormatFromId(texts::kRichTextCannotBeNested, {name});
    if (style == zve::Processing::Crosstab && !place.inComposite &&
        !zveGetObjectHeader(object.get()).arguments.entries.empty())
        return pzvFormatFromId(texts::kCrosstabCannotBeNested, {name});
    const auto shows = [&](const std::string& library, const std::string& entry) {
        return zveContainsReport(*object, library, entry);
    };
    const bool isEndless = zve::sameName(name, place.around) || shows(object->libraries.front(), name) ||
                           (!place.around.empty() && shows(place.libraries.front(), place.around));
    return isEndless ? pzvEndlessReportText(name) : std::string();
}

std::optional<std::string> pzvSelectReportDialog(HWND owner, const PZV_REPORTPLACE& place,
                                                 const std::string& chosen, const PZV_CHECKREPORT& check) {
    const std::vector<std::string> names = pzvObjectsOfLibraries(place.libraries, place.around);
    const auto nameOf = [&](const Objects& objects) {
        return names[static_cast<std::size_t>(objects.rows.front())];
    };
    const forms::Form<Objects> form{
        .fields = kObjectFields,
        .help = {kHelp, kReportHelp},
        .open = [&](const forms::Place& opened, Objects&) { FillObjects(opened.dialog, names); },
        .refuse =
            [&](HWND dialog, Objects& objects) {
                const std::string reason =
                    objects.rows.empty() || !check ? std::string() : check(nameOf(objects), place);
                if (!reason.empty()) Tell(dialog, reason);
                return objects.rows.empty() || !reason.empty() ? int{kObjects} : 0;
            },
        .used =
            [](HWND dialog, Objects&, int control, unsigned notification) {
                if (control == kObjects && notification == LBN_DBLCLK)
                    PostMessage(dialog, WM_COMMAND, IDOK, 0);
                return false;
            },
    };
    Objects objects;
    const auto present =
        std::ranges::find_if(names, [&](const std::string& name) { return zve::sameName(name, chosen); });
    if (present != names.end()) objects.rows = {static_cast<int>(present - names.begin())};
    if (!forms::EditInDialog(kReportLayout, form, owner, objects)) return std::nullopt;
    return nameOf(objects);
}

std::vector<std::string> pzvNestedObjectsDialog(HWND owner) {
    const std::vector<std::string> names = pzvObjectsOfLibraries(kxvmLibListGet());
    const forms::Form<Objects> form{
        .fields = kObjectFields,
        .open = [&](const forms::Place& place, Objects&) { FillObjects(place.dialog, names); },
        .refuse =
            [&](HWND dialog, Objects& objects) {
                std::string reason =
                    objects.rows.empty() ? LoadString(zvResources(), texts::kChooseReports) : std::string();
                for (const int row : objects.rows)
                    if (reason.empty())
                        reason =
                            pzvCheckNestedReport(names[static_cast<std::size_t>(row)], {.inComposite = true});
                if (!reason.empty()) Tell(dialog, reason);
                return reason.empty() ? 0 : int{kObjects};
            },
    };
    Objects objects;
    std::vector<std::string> chosen;
    if (forms::EditInDialog(kObjectLayout, form, owner, objects))
        for (const int row : objects.rows) chosen.push_back(names[static_cast<std::size_t>(row)]);
    return chosen;
}

bool PZV_DDZVList(HWND owner, std::string& name) {
    const std::optional<std::string> chosen = pzvSelectReportDialog(owner, {}, name);
    if (chosen) name = *chosen;
    return chosen.has_value();
}
