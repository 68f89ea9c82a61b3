#include "dialogs/columns/edit_style.h"

#include <algorithm>

#include "control/control.h"
#include "dialogs/columns/child_objects.h"
#include "dialogs/columns/edit_style_cells.h"
#include "dialogs/columns/masks.h"
#include "dialogs/form/code_table.h"
#include "engine/iterator/edit_options.h"
#include "engine/iterator/edit_style.h"
#include "painter/object/messages.h"
#include "painter/object/modify.h"
#include "resources/texts.h"
#include "runtime/library/library.h"
#include "runtime/runtime.h"

namespace {

enum Id {
    kName = 111,
    kStyle = 113,
    kCheckBoxPane,
    kEditPane,
    kRadioPane,
    kListPane,
    kChildPane,
    kCodes = 120,
    kAdd,
    kDelete,
    kInsert,
    kMasks,
    kMaskPane,
    kMasksLabel,
    kMask,
    kMaskLabel,
    kTest,
    kHelp,
    kTestLabel,
};

// ---- What it looks like ----

constexpr DialogControl Pane(int id, std::string_view object) {
    return dialog::control("kxzv90", id, object, WS_TABSTOP).hidden();
}

constexpr DialogControl kMaskEntry[] = {
    dialog::label("&Mask:", kMaskLabel).at(0, 0),
    dialog::edit(kMask).at(0, 1).size(24),
    dialog::label("T&est:", kTestLabel).at(1, 0),
    dialog::control(KXEDIT_CLASS, kTest, "", WS_TABSTOP | WS_BORDER).at(1, 1).size(24),
    dialog::label("Mas&ks:", kMasksLabel).at(0, 2),
    dialog::listBox(kMasks, 4).at(0, 3, 3, 1).size(34),
};
constexpr DialogControl kMaskControls[] = {
    dialog::panel(kMaskEntry).at(0, 0),
    Pane(kMaskPane, "zvo(es_emoptions)").at(1, 0).size(64, 12),
};
constexpr DialogControl kCodeControls[] = {
    dialog::control("kxzv90", kCodes, "zvo(es_codetbl)", WS_TABSTOP | WS_BORDER | WS_VSCROLL)
        .at(0, 0, 4, 1)
        .size(48, 7),
    dialog::button(kAdd, "A&dd").at(0, 1),
    dialog::button(kDelete, "De&lete").at(1, 1),
    dialog::button(kInsert, "&Insert").at(2, 1),
};
constexpr DialogControl kBody[] = {
    Pane(kEditPane, "zvo(es_edit)").at(0, 0).size(64, 14),
    Pane(kListPane, "zvo(es_listbox)").at(0, 0),
    Pane(kChildPane, "zvo(es_ddzv)").at(0, 0, 2, 1).size(64, 17),
    Pane(kCheckBoxPane, "zvo(es_checkbox)").at(0, 0),
    Pane(kRadioPane, "zvo(es_radio)").at(0, 0),
    dialog::panel(kMaskControls).at(0, 0),
    dialog::panel(kCodeControls).at(1, 0),
};

constexpr DialogControl kChosen[] = {
    dialog::label("&Name:").at(0, 0),
    dialog::comboBox(kName).at(0, 1).size(26),
    dialog::label("&Style:").at(0, 2),
    dialog::comboBox(kStyle).at(0, 3).size(20),
};
constexpr DialogControl kPageControls[] = {dialog::panel(kChosen).at(0, 0), dialog::panel(kBody).at(1, 0)};
constexpr DialogTemplate kPage{"Edit Style", kPageControls};
const zvDialogResource kKnown{PZV_EDITSTYLEPAGEID, kPage};

constexpr DialogControl kNamed[] = {
    dialog::label("&Name:").at(0, 0),
    dialog::edit(kName).at(0, 1).size(26),
    dialog::label("&Style:").at(0, 2),
    dialog::comboBox(kStyle).at(0, 3).size(20),
};
constexpr DialogControl kNamedControls[] = {dialog::panel(kNamed).at(0, 0), dialog::panel(kBody).at(1, 0)};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kDialog{"Edit Style", kNamedControls, kButtons};

constexpr forms::Option kKinds[] = {{"Edit", kEditStyle},
                                    {"Check Box", kCheckBoxStyle},
                                    {"DropDownZevoform", kDropDownChildStyle},
                                    {"DropDownList", kDropDownListStyle},
                                    {"Edit Mask", kEditMaskStyle},
                                    {"Radio Buttons", kRadioButtonsStyle}};
struct PaneOf {
    int kind;
    int control;
};
constexpr PaneOf kPanes[] = {
    {kEditStyle, kEditPane},         {kCheckBoxStyle, kCheckBoxPane}, {kDropDownChildStyle, kChildPane},
    {kDropDownListStyle, kListPane}, {kEditMaskStyle, kMaskPane},     {kRadioButtonsStyle, kRadioPane},
};

using Page = PZV_EDITSTYLEPAGE;
constexpr forms::Field<Page> kShared[] = {
    {forms::Choice{kStyle, kKinds}, &Page::kind},
    {forms::Grid{kEditPane}, &Page::options},
    {forms::Grid{kCheckBoxPane}, &Page::options},
    {forms::Grid{kChildPane}, &Page::options},
    {forms::Grid{kListPane}, &Page::options},
    {forms::Grid{kMaskPane}, &Page::options},
    {forms::Grid{kRadioPane}, &Page::options},
    {forms::Text{kMask, 254}, &Page::mask},
    {forms::Grid{kCodes, kAdd, kDelete, kInsert}, &Page::codes},
};
template <class Name>
constexpr auto FieldsWith(Name name) {
    return [&]<std::size_t... I>(std::index_sequence<I...>) {
        return std::array{forms::Field<Page>{name, &Page::name}, kShared[I]...};
    }
    (std::make_index_sequence<std::size(kShared)>());
}
constexpr auto kPageFields = FieldsWith(forms::Word{kName});
constexpr auto kDialogFields = FieldsWith(forms::Text{kName, 30});

// ---- Between the controls and the style ----

bool Has(const PZV_EDITSTYLE& style, std::uint32_t kind, std::uint32_t option) {
    return (style.style & kind) && (style.style & option);
}

bool TakesCodes(const PZV_EDITSTYLE& style) {
    return style.style & (kDropDownListStyle | kRadioButtonsStyle) ||
           Has(style, kEditStyle, zve::EDIT_CODE_TABLE) || Has(style, kEditMaskStyle, zve::MASK_CODE_TABLE);
}

std::vector<PZV_CODEROW> CodesIn(const Page& page) {
    std::vector<PZV_CODEROW> rows;
    for (const forms::Grid::Cells& cells : page.codes) rows.push_back({cells[0], cells[1]});
    // Tab may have begun one row too many.
    while (rows.size() > 1 && rows.back().display.empty() && rows.back().data.empty()) rows.pop_back();
    return rows;
}

PZV_EDITSTYLE Read(const Page& page) {
    PZV_EDITSTYLE style = page.style;
    if (!page.options.empty()) pzvTakeCells(page.options.front(), style);
    if (style.style & kEditMaskStyle) style.format = page.mask;
    if (!(style.style & kCheckBoxStyle))
        style.values = TakesCodes(style) ? pzvCodeTableText(CodesIn(page)) : std::string();
    style.name = page.name;
    return style;
}

void Write(Page& page, const PZV_EDITSTYLE& style) {
    page.kind = static_cast<int>(style.style & 0x3F);
    page.name = style.name;
    page.options = {pzvCellsOf(style)};
    page.mask = style.style & kEditMaskStyle ? style.format : std::string();
    page.codes.clear();
    if (TakesCodes(style))
        for (const PZV_CODEROW& code : pzvReadCodeTable(style.values))
            page.codes.push_back({code.display, code.data});
    if (TakesCodes(style) && page.codes.empty()) page.codes.push_back({"", ""});
    page.style = style;
    page.style = Read(page);
}

PZV_EDITSTYLE NewStyle(std::uint32_t kind, int type) {
    PZV_EDITSTYLE style{.style = kind, .focusRectangle = true, .type = type};
    if (kind == kDropDownChildStyle) {
        style.style |= zve::CHILD_AUTO_RETRIEVE;
        style.percentWidth = 100;
    }
    if (kind == kEditMaskStyle) style.format = pzvMaskingOf(type).usual;
    return style;
}

// Options that only make sense with another one go with it.
void Settle(const PZV_EDITSTYLE& before, PZV_EDITSTYLE& style) {
    struct Pair {
        std::uint32_t kind, one, other;
    };
    constexpr Pair kTogether[] = {{kDropDownListStyle, zve::LIST_ALWAYS_SHOWN, zve::LIST_AS_BORDER},
                                  {kDropDownChildStyle, zve::CHILD_ALWAYS_SHOWN, zve::CHILD_AS_BORDER}};
    for (const auto& [kind, one, other] : kTogether)
        if ((style.style & kind) && (before.style & ~style.style & (one | other)))
            style.style &= ~(one | other);
    if (style.childObject != before.childObject) style.displayColumn = style.dataColumn = "";
    if ((style.style & kEditStyle) && !(style.style & zve::EDIT_CODE_TABLE))
        style.style &= ~std::uint32_t{zve::EDIT_VALIDATES_CODE};
    if ((style.style & kEditMaskStyle) && !(style.style & zve::MASK_SPINS))
        style.style &= ~(zve::MASK_CODE_TABLE | zve::MASK_READ_ONLY);
}

// ---- What the controls do ----

// The field behaves as the column will. A mask that it refuses leaves it the one before.
void ShowTest(HWND dialog, const Page& page) {
    const HWND field = GetDlgItem(dialog, kTest);
    const PZV_EDITSTYLE& style = page.style;
    kxvmEditMaskSet(field, style.format, static_cast<KX_MASKKIND>(pzvMaskingOf(style.type).kind));
    if (!(style.style & zve::MASK_SPINS)) return kxvmEditMaskSpinOff(field);
    kxvmEditMaskSpinOn(field);
    const unsigned flags = (style.style & zve::MASK_READ_ONLY ? KXEM_READONLY : 0) |
                           (style.style & zve::MASK_CODE_TABLE ? KXEM_CODETABLE : 0);
    kxvmEditMaskSetSpin(field, {style.spinRange, std::max(style.limit, 1), style.values}, flags);
}

void ShowMasks(HWND dialog, int type) {
    SendDlgItemMessage(dialog, kMasks, LB_RESETCONTENT, 0, 0);
    for (const std::string_view choice : pzvMaskingOf(type).choices)
        SendDlgItemMessage(dialog, kMasks, LB_ADDSTRING, 0,
                           reinterpret_cast<LPARAM>(std::string(choice).c_str()));
}

void ListChildren(HWND dialog, Page& page) {
    enum { kObject = 1, kDisplayColumn, kDataColumn };
    if (!page.listedChild) {
        // An object can't drop down from itself.
        const auto own = kxvmLibSplitName(page.draft->painter.objectName);
        forms::FillCellList(dialog, kChildPane, kObject,
                            pzvObjectsOfLibraries(own ? own->entry.substr(0, own->entry.find('.')) : ""));
    }
    const std::string& child = page.style.childObject;
    if (page.listedChild == child) return;
    const std::vector<std::string> columns = pzvChildColumns(child);
    for (const int column : {kDisplayColumn, kDataColumn})
        forms::FillCellList(dialog, kChildPane, column, columns);
    page.listedChild = child;
}

void ShowPane(HWND dialog, Page& page) {
    const auto show = [&](int control, bool shown) {
        ShowWindow(GetDlgItem(dialog, control), shown ? SW_SHOW : SW_HIDE);
    };
    for (const auto& [kind, control] : kPanes) show(control, kind == page.kind);
    for (const int control : {kMask, kMaskLabel, kTest, kTestLabel, kMasks, kMasksLabel})
        show(control, page.kind == kEditMaskStyle);
    for (const int control : {kCodes, kAdd, kDelete, kInsert}) show(control, TakesCodes(page.style));
    if (page.kind == kEditMaskStyle) ShowTest(dialog, page);
    if (page.kind == kDropDownChildStyle) ListChildren(dialog, page);
}

KX_TRANSACTION* CatalogueOf(const Page& page) {
    return page.draft->painter.app->transaction;
}

void Open(const forms::Place& place, Page& page) {
    ShowMasks(place.dialog, page.style.type);
    ShowPane(place.dialog, page);
}

// The column has its type already.
void OpenPage(const forms::Place& place, Page& page) {
    std::vector<std::string> names;
    if (KX_TRANSACTION* transaction = CatalogueOf(page))
        for (const auto& [name, style] : kxvmLoadEditStyleCatalog(*transaction))
            if (kxvmEditStyleFits(style, page.draft->type)) names.push_back(name);
    forms::FillWords(place.dialog, kName, names);
    zveModify(GetDlgItem(place.dialog, kMaskPane),
              "etype.protect=\"1\" etype.color=\"8421504\" etype_t.color=\"8421504\"");
    Open(place, page);
}

bool Use(HWND dialog, Page& page, int control, unsigned notification) {
    const PZV_EDITSTYLE before = page.style;
    const auto kind = static_cast<std::uint32_t>(page.kind);
    if (control == kMasks && notification == LBN_SELCHANGE) {
        const LRESULT row = SendDlgItemMessage(dialog, kMasks, LB_GETCURSEL, 0, 0);
        const auto choices = pzvMaskingOf(before.type).choices;
        if (row < 0 || row >= static_cast<LRESULT>(choices.size())) return false;
        SendDlgItemMessage(dialog, kMasks, LB_SETCURSEL, static_cast<WPARAM>(-1), 0);
        pzvInsertTemplateText(dialog, kMask, pzvMaskIn(choices[static_cast<std::size_t>(row)]));
        return false;
    }
    if (!(before.style & kind)) {
        Write(page, NewStyle(kind, before.type));
    } else {
        PZV_EDITSTYLE style = Read(page);
        Settle(before, style);
        if (style == before) return false;
        // Rows that aren't whole yet stay as they are being written.
        forms::Grid::Value codes = std::move(page.codes);
        Write(page, style);
        if (TakesCodes(style) && !codes.empty()) page.codes = std::move(codes);
    }
    if (page.style.type != before.type) ShowMasks(dialog, page.style.type);
    ShowPane(dialog, page);
    return true;
}

bool UsePage(HWND dialog, Page& page, int control, unsigned notification) {
    if (control == kName && notification == CBN_SELCHANGE) {
        KX_TRANSACTION* transaction = CatalogueOf(page);
        std::optional<PZV_EDITSTYLE> named =
            transaction ? kxvmGetEditStyle(*transaction, page.name) : std::nullopt;
        if (!named) return false;
        named->type = page.draft->type;
        Write(page, *named);
        ShowPane(dialog, page);
        return true;
    }
    if (!Use(dialog, page, control, notification)) return false;
    // It isn't the named one any more.
    page.name = page.style.name = "";
    return true;
}

// ---- What is refused ----

struct Problem {
    unsigned text = 0;
    int control = 0;
};
Problem ProblemOf(const Page& page, const PZV_EDITSTYLE& style) {
    const std::vector<PZV_CODEROW> codes = CodesIn(page);
    const bool hasCodes = !style.values.empty() && pzvCodeTableGap(codes) < 0;
    const forms::Grid::Cells& cells = page.options.front();
    switch (page.kind) {
        case kEditStyle:
            if (TakesCodes(style) && !hasCodes) return {texts::kDisplayValuesMissing, kCodes};
            break;
        case kDropDownListStyle:
            if (!hasCodes && codes.size() != 1) return {texts::kDisplayValuesMissing, kCodes};
            break;
        case kRadioButtonsStyle:
            if (!hasCodes || codes.size() < 2) return {texts::kTwoDisplayValuesNeeded, kCodes};
            break;
        case kDropDownChildStyle:
            if (style.childObject.empty()) return {texts::kChildObjectMissing, kChildPane};
            if (style.displayColumn.empty()) return {texts::kDisplayColumnMissing, kChildPane};
            if (style.dataColumn.empty()) return {texts::kDataColumnMissing, kChildPane};
            break;
        case kCheckBoxStyle: {
            constexpr std::size_t kOn = 5, kOff = 6, kOther = 7;
            if ((style.style & zve::CHECK_BOX_THREE_STATES) && cells[kOther].empty())
                return {texts::kOtherValueMissing, kCheckBoxPane};
            if (cells[kOn].empty()) return {texts::kOnValueMissing, kCheckBoxPane};
            if (cells[kOff].empty()) return {texts::kOffValueMissing, kCheckBoxPane};
            break;
        }
        default: {
            if (const unsigned text = pzvMaskProblem(style.format, style.type)) return {text, kMask};
            const zve::MaskKind kind = pzvMaskingOf(style.type).kind;
            if (!(style.style & zve::MASK_SPINS)) break;
            if (!style.spinRange.empty() && !zve::readSpinRange(style.spinRange, kind))
                return {texts::kInvalidSpinRange, kMaskPane};
            if (TakesCodes(style) && !hasCodes) return {texts::kSpinNeedsDisplayValues, kCodes};
        }
    }
    return {};
}

// Answers the control to go back to, after the person was told; or 0.
int Check(HWND dialog, const Page& page) {
    const Problem problem = ProblemOf(page, Read(page));
    if (problem.text) pzvMessageFromId(page.draft->painter, dialog, MB_ICONHAND, problem.text);
    return problem.control;
}

// What a password shows instead of itself. The property view writes the second one.
constexpr std::string_view kPasswordFormats[] = {"'*****';'*****'", "*********"};

void FollowPassword(const PZV_EDITSTYLE& before, PZV_COLUMNDRAFT& draft) {
    const bool was = Has(before, kEditStyle, zve::EDIT_PASSWORD);
    const bool is = Has(draft.style, kEditStyle, zve::EDIT_PASSWORD);
    if (is && !was) draft.format = kPasswordFormats[0];
    if (was && !is && std::ranges::count(kPasswordFormats, draft.format)) draft.format = "[general]";
}

int RefusePage(HWND dialog, Page& page) {
    if (const int control = Check(dialog, page)) return control;
    const PZV_EDITSTYLE style = Read(page);
    // Nobody has changed it: it stays as it was written.
    if (style == pzvEditStylePage(*page.draft).style) return 0;
    const PZV_EDITSTYLE before = std::exchange(page.draft->style, style);
    FollowPassword(before, *page.draft);
    return 0;
}

const forms::Form<Page> kForm{
    .fields = kPageFields, .help = {0, 303}, .open = OpenPage, .refuse = RefusePage, .used = UsePage};

}  // namespace

PZV_EDITSTYLEPAGE pzvEditStylePage(PZV_COLUMNDRAFT& draft) {
    Page page{.draft = &draft};
    PZV_EDITSTYLE style = draft.style;
    style.type = draft.type;
    Write(page, style);
    return page;
}

std::intptr_t PZV_PropColEditStyleProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerPage(kForm, page, message, wParam, lParam);
}

std::optional<std::string> pzvNamedStyleDialog(HWND owner, const PZV_COLUMNDRAFT& draft) {
    KX_TRANSACTION* transaction = draft.painter.app->transaction;
    if (!transaction) return std::nullopt;
    PZV_COLUMNDRAFT named = draft;
    const bool isNew = !kxvmGetEditStyle(*transaction, draft.style.name);
    const auto open = [&](const forms::Place& place, Page& page) {
        for (const int control : {kName, kStyle}) EnableWindow(GetDlgItem(place.dialog, control), isNew);
        Open(place, page);
    };
    const auto refuse = [&](HWND dialog, Page& page) {
        const auto tell = [&](unsigned text, std::initializer_list<std::string> arguments = {}) {
            pzvMessageFromId(draft.painter, dialog, MB_ICONHAND, text, arguments);
            return int{kName};
        };
        if (page.name.empty()) return tell(texts::kEditStyleNameMissing);
        if (isNew && kxvmGetEditStyle(*transaction, page.name)) return tell(texts::kEditStyleExists);
        if (const int control = Check(dialog, page)) return control;
        if (kxvmSaveEditStyle(*transaction, pzvDefinitionOf(Read(page), isNew))) return 0;
        return tell(isNew ? texts::kEditStyleAddFailed : texts::kEditStyleUpdateFailed,
                    {page.name, transaction->errorText});
    };
    Page page = pzvEditStylePage(named);
    const forms::Form<Page> form{
        .fields = kDialogFields, .help = {kHelp, 303}, .open = open, .refuse = refuse, .used = Use};
    if (!forms::EditInDialog(kDialog, form, owner, page)) return std::nullopt;
    return page.name;
}
