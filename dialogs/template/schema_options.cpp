/*
 * Edits a schema's namespace prefix, URI and root element name in one form. Before the record is
 * accepted, the two names go through the caller's `allowsName`; the URI isn't checked here.
 */
#include "dialogs/form/form.h"
#include "dialogs/template/template_dialogs.h"

namespace {

enum Id { kPrefix = 110, kUri, kRootName, kHelp };
constexpr int kMost = 255;

constexpr DialogControl kControls[] = {
    dialog::label("Namespace Prefix").at(0, 0),
    dialog::edit(kPrefix).at(1, 0).size(45),
    dialog::label("Namespace Uniform Resource Identifier").at(2, 0),
    dialog::edit(kUri).at(3, 0),
    dialog::label("Root Element when XML Schema generated inline:").at(4, 0),
    dialog::edit(kRootName).at(5, 0),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Schema Options", kControls, kButtons};

constexpr forms::Field<PZV_XMLSCHEMA> kFields[] = {
    {forms::Text{kPrefix, kMost}, &PZV_XMLSCHEMA::prefix},
    {forms::Text{kUri, kMost}, &PZV_XMLSCHEMA::uri},
    {forms::Text{kRootName, kMost}, &PZV_XMLSCHEMA::rootName},
};

}  // namespace

bool pzvXmlSchemaDialog(HWND owner, PZV_XMLSCHEMA& schema, const PZV_TAKE<std::string>& allowsName) {
    const auto refuse = [&](HWND dialog, const PZV_XMLSCHEMA& entered) {
        // Both names may stay empty, and `allowsName` isn't asked about an empty one. The root
        // element goes first and a refusal returns at once, so when both names are bad the person
        // hears of one at a time.
        if (!entered.rootName.empty() && !allowsName(dialog, entered.rootName)) return int{kRootName};
        return !entered.prefix.empty() && !allowsName(dialog, entered.prefix) ? int{kPrefix} : 0;
    };
    return forms::EditInDialog(kLayout, {.fields = kFields, .help = {kHelp, 663}, .refuse = refuse}, owner,
                               schema);
}
