#include "dialogs/columns/display_format.h"

#include <algorithm>
#include <array>

#include "ascii/ascii.h"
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
    KX_FORMATKIND kind;
    unsigned name;
    unsigned formats;    // as the dialog's title names them
    const char* usual;   // for values whose format nobody has said
    int moment;          // as kxvmDateTimeFromText takes it; 0: it is none
    const char* prefix;  // by which the host knows it
};
constexpr Kind kKinds[] = {
    {KXFK_DATE, texts::kDateType, texts::kDateFormats, "[shortdate]", 2, "d,"},
    {KXFK_DATETIME, texts::kDateTimeType, texts::kDateTimeFormats, "[shortdate] [time]", 1, "dt,"},
    {KXFK_NUMBER, texts::kNumberType, texts::kNumberFormats, "[general]", 0, "n,"},
    {KXFK_STRING, texts::kStringType, texts::kStringFormats, "[general]", 0, "s,"},
    {KXFK_TIME, texts::kTimeType, texts::kTimeFormats, "[time]", 3, "t,"}};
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

using enum display_format::Id;

constexpr int kMostCharacters = 254;
constexpr int kMostInName = 60;

constexpr DialogControl kNewNames[] = {
    dialog::edit(kName).at(0, 0).size(24),
    dialog::button(kAdd, "&Add to List").at(0, 1),
};
constexpr DialogControl kTests[] = {
    dialog::label("Test &Value:").at(0, 0),
    dialog::edit(kSample).at(0, 1).size(24),
    dialog::button(kTest, "&Test").at(0, 2),
    dialog::label("Result:").at(1, 0),
    dialog::control("STATIC", kResult, "", SS_OWNERDRAW).at(1, 1, 1, 2).size(24, 1),
};
constexpr auto Controls(std::string_view typeLabel) {
    return std::to_array<DialogControl>({
        dialog::label("&Format:").at(0, 0),
        dialog::edit(kFormat).at(0, 1).size(40),
        dialog::label(typeLabel).at(1, 0),
        dialog::comboBox(kType).at(1, 1),
        dialog::control(WC_LISTVIEW, kFormats, "", WS_TABSTOP | WS_BORDER | LVS_REPORT | LVS_SINGLESEL)
            .at(2, 0, 1, 2)
            .size(60, 15),
        dialog::label("&Name:").at(3, 0),
        dialog::panel(kNewNames).at(3, 1),
        dialog::group("Test", kTests).at(4, 0, 1, 2),
    });
}
constexpr auto kPageControls = Controls("Type:");
constexpr DialogTemplate kPage{"Display %s Formats", kPageControls};
const zvDialogResource kKnown{PZV_FORMATPAGEID, kPage};
constexpr auto kDialogControls = Controls("T&ype:");
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kDialog{"Display %s Formats", kDialogControls, kButtons};

constexpr forms::Field<PZV_FORMATPAGE> kFields[] = {
    {forms::Text{kFormat, kMostCharacters}, &PZV_FORMATPAGE::format},
    {forms::Text{kSample, kMostCharacters}, &PZV_FORMATPAGE::sample},
    {forms::Choice{kType}, &PZV_FORMATPAGE::kind},
};

using Tell = std::function<void(const std::string& reason)>;

std::vector<KX_DISPLAYFORMAT> FormatsFor(int kind, const Tell& tell) {
    KX_TRANSACTION* transaction = kxsysGetApp()->transaction;
    if (!transaction) return {};
    std::vector<KX_DISPLAYFORMAT> formats = kxvmLoadFormatCatalog(*transaction);
    if (transaction->errorCode) tell(transaction->errorText);
    std::erase_if(formats, [&](const KX_DISPLAYFORMAT& format) { return format.kind != kind; });
    return formats;
}

Tell InBox(HWND owner, const std::string& caption) {
    return [=](const std::string& reason) { MessageBox(owner, reason, caption, MB_ICONHAND); };
}

void List(HWND dialog, PZV_FORMATPAGE& page) {
    page.listedKind = page.kind;
    const std::string formats = LoadString(zvResources(), KindOf(page.kind).formats);
    SetWindowText(dialog, kxsysFormat(kPage.title, std::array{formats}));
    page.listed = FormatsFor(page.kind, InBox(dialog, page.caption));
    const HWND list = GetDlgItem(dialog, kFormats);
    SendMessage(list, LVM_DELETEALLITEMS, 0, 0);
    int row = 0;
    for (const KX_DISPLAYFORMAT& format : page.listed)
        forms::AddRow(list, row++, {format.name, format.format});
}

void AllowButtons(HWND dialog, const PZV_FORMATPAGE& page) {
    EnableWindow(GetDlgItem(dialog, kTest), !page.sample.empty());
    const bool isNamed = !ascii::trimmed(GetDlgItemText(dialog, kName)).empty();
    EnableWindow(GetDlgItem(dialog, kAdd), isNamed && !page.format.empty() && kxsysGetApp()->transaction);
}

void Open(const forms::Place& place, PZV_FORMATPAGE& page) {
    const HWND dialog = place.dialog;
    AllowButtons(dialog, page);
    if (page.listedKind == 0) {
        for (const Kind& kind : kKinds) forms::AddChoice(dialog, kType, NameOf(kind), kind.kind);
        SendDlgItemMessage(dialog, kName, EM_LIMITTEXT, kMostInName, 0);
        constexpr int kNameWidth = 190, kFormatWidth = 230;
        const HWND list = GetDlgItem(dialog, kFormats);
        forms::AddColumn(list, 0, kNameWidth, "Name");
        forms::AddColumn(list, 1, kFormatWidth, "Format");
    }
    if (page.listedKind != page.kind) List(dialog, page);
}

void OpenPage(const forms::Place& place, PZV_FORMATPAGE& page) {
    page.format = page.before = page.draft->format;
    page.kind = pzvFormatKindOf(page.draft->type);
    page.caption = page.draft->painter.title;
    EnableWindow(GetDlgItem(place.dialog, kType), false);
    Open(place, page);
}

// False after the person was told.
bool CanShow(HWND dialog, const PZV_FORMATPAGE& page, const std::string& format) {
    return kxdtsResolveFormat(kxsysGetApp(), format, KindOf(page.kind).kind, dialog, page.caption)
        .has_value();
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
        const unsigned reason = texts::kInvalidDay - 1 + static_cast<unsigned>(problem);
        InBox(dialog, page.caption)(LoadString(zvResources(), reason));
        SetFocus(GetDlgItem(dialog, kFormat));
        return {};
    }
    return kxvmFormatDateTime(format, moment);
}

void AddToCatalogue(HWND dialog, PZV_FORMATPAGE& page) {
    if (!CanShow(dialog, page, page.format)) return;
    KX_TRANSACTION& transaction = *kxsysGetApp()->transaction;
    const std::string name(ascii::trimmed(GetDlgItemText(dialog, kName)));
    if (!kxvmAddDisplayFormat(transaction, {name, page.format, KindOf(page.kind).kind}))
        return InBox(dialog, page.caption)(transaction.errorText);
    List(dialog, page);
    SendDlgItemMessage(dialog, kFormats, LVM_ENSUREVISIBLE, page.listed.size() - 1, 0);
    SetDlgItemText(dialog, kName, "");
}

// As if it was typed: the page is changed by it.
void UseListed(HWND dialog, const PZV_FORMATPAGE& page) {
    int row = -1;
    forms::Row{kFormats}.read({dialog}, row);
    if (row >= 0) SetDlgItemText(dialog, kFormat, page.listed.at(static_cast<std::size_t>(row)).format);
}

bool Use(HWND dialog, PZV_FORMATPAGE& page, int control, unsigned notification) {
    AllowButtons(dialog, page);
    if (control == kType && page.listedKind != page.kind) List(dialog, page);
    if (control == kTest && notification == BN_CLICKED) {
        const KX_SHOWNVALUE result = ResultOf(dialog, page);
        forms::ShowInColor(dialog, kResult, result.text, result.color);
    }
    if (control == kAdd && notification == BN_CLICKED) AddToCatalogue(dialog, page);
    if (control == kFormats && notification == LVN_ITEMCHANGED) UseListed(dialog, page);
    // Who goes through the list by keys stays there.
    if (control == kFormats && notification == NM_CLICK) SetFocus(GetDlgItem(dialog, kFormat));
    return false;
}

int Refuse(HWND dialog, PZV_FORMATPAGE& page) {
    return page.format.empty() || CanShow(dialog, page, page.format) ? 0 : int{kFormat};
}

// Another page has said otherwise since this one was left.
bool IsOutdated(const PZV_FORMATPAGE& page) {
    return page.draft->format != page.before;
}

// Nobody has to mend first how an older object parts its decimals.
int RefusePage(HWND dialog, PZV_FORMATPAGE& page) {
    const bool isUntouched = page.format == page.before && kxvmIsFormat(page.format, KindOf(page.kind).kind);
    return isUntouched || IsOutdated(page) ? 0 : Refuse(dialog, page);
}

void Keep(PZV_FORMATPAGE& page) {
    if (!IsOutdated(page)) page.draft->format = page.before = page.format;
}

const forms::Form<PZV_FORMATPAGE> kForm{
    .fields = kFields, .help = {0, 116}, .open = OpenPage, .refuse = RefusePage, .keep = Keep, .used = Use};

// As lists of the property view are written.
std::string ItemsOf(const std::vector<KX_DISPLAYFORMAT>& formats) {
    std::string names, values;
    for (const auto& [name, format, kind] : formats) {
        // It would be taken for several.
        if ((name + format).find_first_of("|\t") != std::string::npos) continue;
        names += (names.empty() ? "" : "|") + name;
        values += (values.empty() ? "" : "|") + format;
    }
    return "Items=" + names + "\tValues=" + values;
}

}  // namespace

std::intptr_t PZV_PSXfmtdDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerPage(kForm, page, message, wParam, lParam);
}

std::vector<KX_DISPLAYFORMAT> pzvFormatsFor(KX_FORMATKIND kind) {
    return FormatsFor(kind, [](const std::string& reason) {
        kxsysMessageById(kxsysGetApp(), zvResources(), texts::kReason, KXMSG_WARNING, std::array{reason});
    });
}

std::string pzvNamedFormat(KX_FORMATKIND kind, const std::string& format) {
    return KindOf(kind).prefix + format;
}

std::optional<std::string> shFormatDlg(HWND owner, const std::string& caption, const std::string& format,
                                       std::optional<KX_FORMATKIND> kind) {
    const host::Connected connection(owner, caption);
    if (!kxsysGetApp()->transaction) return std::nullopt;
    PZV_FORMATPAGE chosen{.format = format, .kind = kind.value_or(KXFK_NUMBER), .caption = caption};
    const auto open = [&](const forms::Place& place, PZV_FORMATPAGE& page) {
        EnableWindow(GetDlgItem(place.dialog, kType), !kind);
        Open(place, page);
    };
    const auto use = [](HWND dialog, PZV_FORMATPAGE& page, int control, unsigned notification) {
        if (control == kFormats && notification == NM_DBLCLK) PostMessage(dialog, WM_COMMAND, IDOK, 0);
        return Use(dialog, page, control, notification);
    };
    const forms::Form<PZV_FORMATPAGE> form{
        .fields = kFields, .help = {kHelp, 116}, .open = open, .refuse = Refuse, .used = use};
    if (!forms::EditInDialog(kDialog, form, owner, chosen)) return std::nullopt;
    return kind ? chosen.format : pzvNamedFormat(KindOf(chosen.kind).kind, chosen.format);
}

std::optional<std::string> pzvNamedFormatDlg(HWND owner, const std::string& present) {
    const std::string caption = LoadString(zvResources(), texts::kTitle);
    const auto kind =
        std::ranges::find_if(kKinds, [&](const Kind& kind) { return present.starts_with(kind.prefix); });
    std::optional<std::string> chosen;
    if (kind == std::end(kKinds)) {
        chosen = shFormatDlg(owner, caption);
    } else {
        const std::string format = present.substr(std::string_view(kind->prefix).size());
        chosen = shFormatDlg(owner, caption, format, kind->kind);
        if (chosen) chosen = pzvNamedFormat(kind->kind, *chosen);
    }
    // Of several formats the field shows none: left so, it takes none of them away.
    const auto isKindAlone = [&](const Kind& each) { return present.empty() && chosen == each.prefix; };
    return chosen == present || std::ranges::any_of(kKinds, isKindAlone) ? std::nullopt : chosen;
}

void shFormatLoad(HWND owner, const std::string& caption, HWND comboBox, KX_FORMATKIND kind) {
    const host::Connected connection(owner, caption);
    for (const KX_DISPLAYFORMAT& format : FormatsFor(kind, InBox(owner, caption)))
        SendMessage(comboBox, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(format.format.c_str()));
}

std::string shGetFormats(HWND owner, const std::string& caption, int columnType) {
    const host::Connected connection(owner, caption);
    // Hosts know it so: only the plain number has formats for numbers here.
    const bool isOtherNumber = columnType != int(zve::Type::Number) && zve::isNumeric(zve::Type(columnType));
    std::vector<KX_DISPLAYFORMAT> formats =
        pzvFormatsFor(isOtherNumber ? KXFK_STRING : pzvFormatKindOf(columnType));
    if (formats.empty()) formats.push_back({"[General]", "[General]"});
    return ItemsOf(formats);
}
