#include "dialogs/columns/display_format.h"

#include <algorithm>
#include <utility>

#include "dialogs/form/lists.h"
#include "painter/object/messages.h"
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

std::string pzvTypeName(int columnType) {
    constexpr std::pair<KX_FORMATKIND, unsigned> kNames[] = {{KXFK_STRING, texts::kStringType},
                                                             {KXFK_NUMBER, texts::kNumberType},
                                                             {KXFK_DATE, texts::kDateType},
                                                             {KXFK_TIME, texts::kTimeType},
                                                             {KXFK_DATETIME, texts::kDateTimeType}};
    const KX_FORMATKIND kind = pzvFormatKindOf(columnType);
    return LoadString(zvResources(),
                      std::ranges::find(kNames, kind, &std::pair<KX_FORMATKIND, unsigned>::first)->second);
}

namespace {

enum Id { kFormat = 111, kSample, kTest, kResult = 116, kFormats, kType = 120 };

constexpr int kMostCharacters = 254;

constexpr DialogControl kTests[] = {
    dialog::label("Test &Value:").at(0, 0),
    dialog::edit(kSample).at(0, 1).size(24),
    dialog::button(kTest, "&Test").at(0, 2),
    dialog::label("Result:").at(1, 0),
    dialog::control("STATIC", kResult, "", SS_LEFT | SS_NOPREFIX).at(1, 1, 1, 2),
};
constexpr DialogControl kControls[] = {
    dialog::label("&Format:").at(0, 0),
    dialog::edit(kFormat).at(0, 1).size(40),
    dialog::label("Type:").at(1, 0),
    dialog::comboBox(kType).at(1, 1).disabled(),
    dialog::control(WC_LISTVIEW, kFormats, "", WS_TABSTOP | WS_BORDER | LVS_REPORT | LVS_SINGLESEL)
        .at(2, 0, 1, 2)
        .size(60, 15),
    dialog::group("Test", kTests).at(3, 0, 1, 2),
};
constexpr DialogTemplate kPage{"Display Formats", kControls};
const zvDialogResource kKnown{PZV_FORMATPAGEID, kPage};

constexpr forms::Field<PZV_FORMATPAGE> kFields[] = {
    {forms::Text{kFormat, kMostCharacters}, &PZV_FORMATPAGE::format},
    {forms::Text{kSample, kMostCharacters}, &PZV_FORMATPAGE::sample},
};

std::vector<KX_DISPLAYFORMAT> FormatsFor(const PZV_COLUMNDRAFT& draft) {
    KX_TRANSACTION* transaction = draft.painter.app->transaction;
    if (!transaction) return {};
    std::vector<KX_DISPLAYFORMAT> formats = kxvmLoadFormatCatalog(*transaction);
    const KX_FORMATKIND kind = pzvFormatKindOf(draft.type);
    std::erase_if(formats, [kind](const KX_DISPLAYFORMAT& format) { return format.kind != kind; });
    return formats;
}

void Open(const forms::Place& place, PZV_FORMATPAGE& page) {
    page.format = page.before = page.draft->format;
    forms::FillWords(place.dialog, kType, std::vector{pzvTypeName(page.draft->type)});
    SendDlgItemMessage(place.dialog, kType, CB_SETCURSEL, 0, 0);
    EnableWindow(GetDlgItem(place.dialog, kTest), !page.sample.empty());

    const HWND list = GetDlgItem(place.dialog, kFormats);
    const int listed = std::exchange(page.listedType, page.draft->type);
    if (listed == page.draft->type) return;
    if (listed < 0) {
        // The last column takes all the room, and would keep it when another one comes behind it.
        constexpr int kNameWidth = 190, kFormatWidth = 230;
        forms::AddColumn(list, 0, kFormatWidth, "Format");
        forms::AddColumn(list, 0, kNameWidth, "Name");
    }
    SendMessage(list, LVM_DELETEALLITEMS, 0, 0);
    int row = 0;
    for (const KX_DISPLAYFORMAT& format : FormatsFor(*page.draft))
        forms::AddRow(list, row++, {format.name, format.format});
}

// False after the person was told.
bool CanShow(HWND dialog, const PZV_FORMATPAGE& page, const std::string& format) {
    if (kxvmIsFormat(format, pzvFormatKindOf(page.draft->type))) return true;
    MessageBox(dialog, "\"" + format + "\" can't show a " + pzvTypeName(page.draft->type) + ".",
               page.draft->painter.title, MB_ICONHAND);
    return false;
}

// Of texts that are no value of the column's type the person is told; the result is nothing then.
std::string ResultOf(HWND dialog, const PZV_FORMATPAGE& page) {
    struct Moment {
        KX_FORMATKIND type;
        int kind;
        const char* usual;
    };
    constexpr Moment kMoments[] = {
        {KXFK_DATETIME, 1, "[shortdate] [time]"}, {KXFK_DATE, 2, "[shortdate]"}, {KXFK_TIME, 3, "[time]"}};
    const KX_FORMATKIND type = pzvFormatKindOf(page.draft->type);
    const auto found = std::ranges::find(kMoments, type, &Moment::type);
    const bool isMoment = found != std::end(kMoments);
    const std::string format = !page.format.empty() ? page.format : isMoment ? found->usual : "[general]";
    if (!CanShow(dialog, page, format)) return {};
    if (type == KXFK_NUMBER)
        return kxvmFormatNumber(format, std::atof(kxvmNumTextToC(page.sample).c_str())).text;
    if (!isMoment) return kxvmFormatString(format, page.sample).text;
    KX_DATETIME moment;
    if (const int problem = kxvmDateTimeFromText(moment, page.sample, found->kind)) {
        const unsigned text = texts::kInvalidDay - 1 + static_cast<unsigned>(problem);
        pzvMessageFromId(page.draft->painter, dialog, MB_ICONHAND, text);
        SetFocus(GetDlgItem(dialog, kFormat));
        return {};
    }
    return kxvmFormatDateTime(format, moment).text;
}

bool Use(HWND dialog, PZV_FORMATPAGE& page, int control, unsigned notification) {
    if (control == kSample) EnableWindow(GetDlgItem(dialog, kTest), !page.sample.empty());
    if (control == kTest && notification == BN_CLICKED)
        SetDlgItemText(dialog, kResult, ResultOf(dialog, page));
    if (control != kFormats || notification != LVN_ITEMCHANGED) return false;
    int row = -1;
    forms::Row{kFormats}.take({dialog}, row);
    const std::vector<KX_DISPLAYFORMAT> formats = FormatsFor(*page.draft);
    if (row >= 0 && row < static_cast<int>(formats.size()))
        // As if it was typed: the page is changed by it.
        SetDlgItemText(dialog, kFormat, formats[static_cast<std::size_t>(row)].format);
    return false;
}

int Refuse(HWND dialog, PZV_FORMATPAGE& page) {
    // Another page has said otherwise since this one was left.
    if (page.draft->format != page.before) return 0;
    if (!page.format.empty() && !CanShow(dialog, page, page.format)) return kFormat;
    page.draft->format = page.before = page.format;
    return 0;
}

const forms::Form<PZV_FORMATPAGE> kForm{
    .fields = kFields, .help = {0, 116}, .open = Open, .refuse = Refuse, .used = Use};

}  // namespace

std::intptr_t PZV_PSXfmtdDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerPage(kForm, page, message, wParam, lParam);
}
