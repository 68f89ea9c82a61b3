#include "dialogs/columns/display_format.h"

#include <algorithm>
#include <utility>

#include "dialogs/form/lists.h"
#include "host/host.h"
#include "resources/texts.h"
#include "runtime/runtime.h"

KX_FORMATKIND pzvFormatKindOf(int columnType) {
    const auto type = zve::Type(columnType);
    if (zve::isNumeric(type)) return KXFK_NUMBER;
    return type == zve::Type::DateTime ? KXFK_DATETIME
           : type == zve::Type::Date   ? KXFK_DATE
           : type == zve::Type::Time   ? KXFK_TIME
                                       : KXFK_STRING;
}

namespace {

struct Kind {
    int kind;
    unsigned name;
    const char* usual;   // for values whose format nobody has said
    int moment;          // as kxvmDateTimeFromText takes it; 0: it is none
    const char* prefix;  // by which the host knows it
};
constexpr Kind kKinds[] = {{KXFK_DATE, texts::kDateType, "[shortdate]", 2, "d,"},
                           {KXFK_DATETIME, texts::kDateTimeType, "[shortdate] [time]", 1, "dt,"},
                           {KXFK_NUMBER, texts::kNumberType, "[general]", 0, "n,"},
                           {KXFK_STRING, texts::kStringType, "[general]", 0, "s,"},
                           {KXFK_TIME, texts::kTimeType, "[time]", 3, "t,"}};
const Kind& KindOf(int kind) {
    return *std::ranges::find(kKinds, kind, &Kind::kind);
}
std::string NameOf(const Kind& kind) {
    return LoadString(zvResources(), kind.name);
}

}  // namespace

std::string pzvTypeName(int columnType) {
    return NameOf(KindOf(pzvFormatKindOf(columnType)));
}

namespace {

enum Id { kFormat = 111, kSample, kTest, kResult = 116, kFormats, kHelp, kType = 120 };

constexpr int kMostCharacters = 254;

constexpr DialogControl kTests[] = {
    dialog::label("Test &Value:").at(0, 0),
    dialog::edit(kSample).at(0, 1).size(24),
    dialog::button(kTest, "&Test").at(0, 2),
    dialog::label("Result:").at(1, 0),
    dialog::control("STATIC", kResult, "", SS_OWNERDRAW).at(1, 1, 1, 2).size(24, 1),
};
constexpr DialogControl kControls[] = {
    dialog::label("&Format:").at(0, 0),
    dialog::edit(kFormat).at(0, 1).size(40),
    dialog::label("Type:").at(1, 0),
    dialog::comboBox(kType).at(1, 1),
    dialog::control(WC_LISTVIEW, kFormats, "", WS_TABSTOP | WS_BORDER | LVS_REPORT | LVS_SINGLESEL)
        .at(2, 0, 1, 2)
        .size(60, 15),
    dialog::group("Test", kTests).at(3, 0, 1, 2),
};
constexpr DialogTemplate kPage{"Display Formats", kControls};
const zvDialogResource kKnown{PZV_FORMATPAGEID, kPage};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kDialog{"Display Formats", kControls, kButtons};

constexpr forms::Field<PZV_FORMATPAGE> kFields[] = {
    {forms::Text{kFormat, kMostCharacters}, &PZV_FORMATPAGE::format},
    {forms::Text{kSample, kMostCharacters}, &PZV_FORMATPAGE::sample},
    {forms::Choice{kType}, &PZV_FORMATPAGE::kind},
};

std::vector<KX_DISPLAYFORMAT> FormatsFor(const PZV_FORMATPAGE& page) {
    KX_TRANSACTION* transaction = kxsysGetApp()->transaction;
    if (!transaction) return {};
    std::vector<KX_DISPLAYFORMAT> formats = kxvmLoadFormatCatalog(*transaction);
    std::erase_if(formats, [&](const KX_DISPLAYFORMAT& format) { return format.kind != page.kind; });
    return formats;
}

void ListFormats(HWND dialog, PZV_FORMATPAGE& page) {
    if (std::exchange(page.listedKind, page.kind) == page.kind) return;
    const HWND list = GetDlgItem(dialog, kFormats);
    SendMessage(list, LVM_DELETEALLITEMS, 0, 0);
    int row = 0;
    for (const KX_DISPLAYFORMAT& format : FormatsFor(page))
        forms::AddRow(list, row++, {format.name, format.format});
}

void Open(const forms::Place& place, PZV_FORMATPAGE& page) {
    const HWND dialog = place.dialog;
    EnableWindow(GetDlgItem(dialog, kTest), !page.sample.empty());
    if (page.listedKind == 0) {
        for (const Kind& kind : kKinds) forms::AddChoice(dialog, kType, NameOf(kind), kind.kind);
        EnableWindow(GetDlgItem(dialog, kType), page.draft == nullptr);
        // The last column takes all the room, and would keep it when another one comes behind it.
        constexpr int kNameWidth = 190, kFormatWidth = 230;
        const HWND list = GetDlgItem(dialog, kFormats);
        forms::AddColumn(list, 0, kFormatWidth, "Format");
        forms::AddColumn(list, 0, kNameWidth, "Name");
    }
    ListFormats(dialog, page);
}

void OpenPage(const forms::Place& place, PZV_FORMATPAGE& page) {
    page.format = page.before = page.draft->format;
    page.kind = pzvFormatKindOf(page.draft->type);
    Open(place, page);
}

void Tell(HWND dialog, const std::string& text) {
    MessageBox(dialog, text, LoadString(zvResources(), texts::kTitle), MB_ICONHAND);
}

// False after the person was told.
bool CanShow(HWND dialog, const PZV_FORMATPAGE& page, const std::string& format) {
    if (kxvmIsFormat(format, static_cast<KX_FORMATKIND>(page.kind))) return true;
    Tell(dialog, "\"" + format + "\" can't show a " + NameOf(KindOf(page.kind)) + ".");
    return false;
}

// Of texts that are no value of the kind the person is told; the result is nothing then.
KX_SHOWNVALUE ResultOf(HWND dialog, const PZV_FORMATPAGE& page) {
    const Kind& kind = KindOf(page.kind);
    const std::string format = page.format.empty() ? kind.usual : page.format;
    if (!CanShow(dialog, page, format)) return {};
    if (page.kind == KXFK_NUMBER)
        return kxvmFormatNumber(format, std::atof(kxvmNumTextToC(page.sample).c_str()));
    if (!kind.moment) return kxvmFormatString(format, page.sample);
    KX_DATETIME moment;
    if (const int problem = kxvmDateTimeFromText(moment, page.sample, kind.moment)) {
        Tell(dialog, LoadString(zvResources(), texts::kInvalidDay - 1 + static_cast<unsigned>(problem)));
        SetFocus(GetDlgItem(dialog, kFormat));
        return {};
    }
    return kxvmFormatDateTime(format, moment);
}

bool Use(HWND dialog, PZV_FORMATPAGE& page, int control, unsigned notification) {
    if (control == kSample) EnableWindow(GetDlgItem(dialog, kTest), !page.sample.empty());
    if (control == kType) ListFormats(dialog, page);
    if (control == kTest && notification == BN_CLICKED) {
        const KX_SHOWNVALUE result = ResultOf(dialog, page);
        forms::ShowInColor(dialog, kResult, result.text, result.color);
    }
    if (control != kFormats || notification != LVN_ITEMCHANGED) return false;
    int row = -1;
    forms::Row{kFormats}.take({dialog}, row);
    const std::vector<KX_DISPLAYFORMAT> formats = FormatsFor(page);
    if (row >= 0 && row < static_cast<int>(formats.size()))
        // As if it was typed: the page is changed by it.
        SetDlgItemText(dialog, kFormat, formats[static_cast<std::size_t>(row)].format);
    return false;
}

int Refuse(HWND dialog, PZV_FORMATPAGE& page) {
    return page.format.empty() || CanShow(dialog, page, page.format) ? 0 : int{kFormat};
}

int RefusePage(HWND dialog, PZV_FORMATPAGE& page) {
    // Another page has said otherwise since this one was left.
    if (page.draft->format != page.before) return 0;
    if (const int control = Refuse(dialog, page)) return control;
    page.draft->format = page.before = page.format;
    return 0;
}

const forms::Form<PZV_FORMATPAGE> kForm{
    .fields = kFields, .help = {0, 116}, .open = OpenPage, .refuse = RefusePage, .used = Use};
const forms::Form<PZV_FORMATPAGE> kDialogForm{
    .fields = kFields, .help = {kHelp, 116}, .open = Open, .refuse = Refuse, .used = Use};

}  // namespace

std::intptr_t PZV_PSXfmtdDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerPage(kForm, page, message, wParam, lParam);
}

std::optional<std::string> shFormatDlg(HWND owner, const std::string& format) {
    PZV_FORMATPAGE chosen{.format = format, .kind = KXFK_NUMBER};
    if (!kxsysGetApp()->transaction || !forms::EditInDialog(kDialog, kDialogForm, owner, chosen))
        return std::nullopt;
    return KindOf(chosen.kind).prefix + chosen.format;
}
