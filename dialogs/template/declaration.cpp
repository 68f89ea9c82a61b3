#include <algorithm>

#include "dialogs/form/form.h"
#include "dialogs/template/template_dialogs.h"

namespace {

enum Id { kVersion = 110, kEncoding, kStandalone, kHelp };

constexpr std::string_view kEncodings[] = {
    "US-ASCII", "UTF-8",   "latin1",       "IBM819", "ISO-8859-1", "UTF-16LE",     "UCS-4LE",
    "UTF-16BE", "UCS-4BE", "ebcdic-cp-us", "IBM037", "IBM1140",    "windows-1252",
};
constexpr forms::Option kAnswers[] = {{"no", 0}, {"yes", 1}};

struct Entered {
    std::string version, encoding;
    int standalone = 0;
};

constexpr DialogControl kControls[] = {
    dialog::label("?xml &version =").at(0, 0), dialog::label("\"").at(0, 1),
    dialog::edit(kVersion).at(0, 2).size(20),  dialog::label("\"").at(0, 3),
    dialog::label("&encoding =").at(1, 0),     dialog::label("\"").at(1, 1),
    dialog::comboBox(kEncoding).at(1, 2),      dialog::label("\"").at(1, 3),
    dialog::label("&standalone =").at(2, 0),   dialog::label("\"").at(2, 1),
    dialog::comboBox(kStandalone).at(2, 2),    dialog::label("\"?").at(2, 3),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"XML Declaration", kControls, kButtons};

constexpr forms::Field<Entered> kFields[] = {
    {forms::Text{kVersion}, &Entered::version},
    {forms::Word{kEncoding}, &Entered::encoding},
    {forms::Choice{kStandalone, kAnswers}, &Entered::standalone},
};

}  // namespace

bool pzvXmlDeclarationDialog(HWND owner, PZV_XMLDECLARATION declaration,
                             const PZV_TAKE<PZV_XMLDECLARATION>& take) {
    const std::string& own = declaration.encoding;
    const auto open = [&](const forms::Place& place, Entered&) {
        std::vector<std::string> words(std::begin(kEncodings), std::end(kEncodings));
        // One that somebody else chose isn't lost.
        if (!own.empty() && std::ranges::find(words, own) == words.end()) words.push_back(own);
        forms::FillWords(place.dialog, kEncoding, words);
    };
    const auto refuse = [&](HWND dialog, Entered& entered) {
        return take(dialog, {entered.version, entered.encoding, entered.standalone == 1}) ? 0 : int{kVersion};
    };
    Entered entered{declaration.version, own, declaration.isStandalone ? 1 : 0};
    return forms::EditInDialog(
        kLayout, {.fields = kFields, .help = {kHelp, 632}, .open = open, .refuse = refuse}, owner, entered);
}
