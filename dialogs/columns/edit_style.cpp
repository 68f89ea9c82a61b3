#include "dialogs/columns/edit_style.h"

#include <algorithm>

#include "control/control.h"
#include "dialogs/columns/edit_style_cells.h"
#include "dialogs/columns/edit_style_panes.h"
#include "dialogs/columns/edit_style_rules.h"
#include "dialogs/columns/masks.h"
#include "dialogs/form/code_table.h"
#include "dialogs/form/insert_template.h"
#include "engine/access/answer.h"
#include "engine/iterator/edit_options.h"
#include "engine/iterator/edit_style.h"
#include "painter/object/messages.h"
#include "resources/texts.h"
#include "runtime/edit_mask/masked_field.h"
#include "runtime/runtime.h"

namespace {

using namespace edit_style;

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

constexpr DialogControl Below(DialogControl control) {
    ++control.row;
    return control;
}
template <bool IsChosen>
constexpr DialogControl kNamedEntry[] = {
    dialog::label("&Name:").at(0, 0),
    (IsChosen ? dialog::comboBox(kName) : dialog::edit(kName)).at(0, 1).size(24),
    Below(kMaskEntry[0]),
    Below(kMaskEntry[1]),
    Below(kMaskEntry[2]),
    Below(kMaskEntry[3]),
    Below(kMaskEntry[4]),
    Below(kMaskEntry[5]),
};
template <bool IsChosen>
constexpr DialogControl kMaskDialogControls[] = {dialog::panel(kNamedEntry<IsChosen>).at(0, 0),
                                                 kMaskControls[1], dialog::panel(kCodeControls).at(2, 0)};
constexpr DialogTemplate kMaskDialog{"Edit Mask", kMaskDialogControls<true>, kButtons};
constexpr DialogTemplate kNamedMaskDialog{"Edit Mask", kMaskDialogControls<false>, kButtons};

// The pane is that of edit styles, which calls its options otherwise.
void NameMaskOptions(HWND dialog) {
    constexpr std::string_view kNames[][2] = {
        {"efocusrectangle", "Focus Rectangle"}, {"eautoskip", "Autoskip"}, {"ecodetable", "Use Code Table"}};
    for (const auto& [option, name] : kNames)
        zveModify(GetDlgItem(dialog, kMaskPane),
                  zve::assignment(std::string(option) + ".checkbox.text", {std::string(name)}));
}

constexpr forms::Option kKinds[] = {{"Edit", kEditStyle},
                                    {"Check Box", kCheckBoxStyle},
                                    {"DropDownZevoform", kDropDownChildStyle},
                                    {"DropDownList", kDropDownListStyle},
                                    {"Edit Mask", kEditMaskStyle},
                                    {"Radio Buttons", kRadioButtonsStyle}};
using Page = PZV_EDITSTYLEPAGE;
constexpr forms::Field<Page> kEveryPane[] = {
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
constexpr forms::Field<Page> kMasksPane[] = {
    {forms::Grid{kMaskPane}, &Page::options},
    {forms::Text{kMask, 254}, &Page::mask},
    {forms::Grid{kCodes, kAdd, kDelete, kInsert}, &Page::codes},
};
template <class Name, std::size_t Count>
constexpr auto FieldsWith(Name name, const forms::Field<Page> (&others)[Count]) {
    return [&]<std::size_t... I>(std::index_sequence<I...>) {
        return std::array{forms::Field<Page>{name, &Page::name}, others[I]...};
    }
    (std::make_index_sequence<Count>());
}
constexpr forms::Word kChosenName{kName};
constexpr forms::Text kTypedName{kName, 30};
constexpr auto kPageFields = FieldsWith(kChosenName, kEveryPane);
constexpr auto kDialogFields = FieldsWith(kTypedName, kEveryPane);
constexpr auto kMaskFields = FieldsWith(kChosenName, kMasksPane);
constexpr auto kNamedMaskFields = FieldsWith(kTypedName, kMasksPane);

// ---- Between the controls and the style ----

std::vector<PZV_CODEROW> CodesIn(const Page& page) {
    std::vector<PZV_CODEROW> rows;
    for (const forms::Grid::Cells& cells : page.codes) rows.push_back({cells[0], cells[1]});
    // Tab may have begun one row too many.
    while (rows.size() > 1 && rows.back().display.empty() && rows.back().data.empty()) rows.pop_back();
    return rows;
}

PZV_EDITSTYLE Read(const Page& page) {
    PZV_EDITSTYLE style = page.style;
    if (!page.options.empty()) pzvReadCells(page.options.front(), style);
    if (style.style & kEditMaskStyle) style.format = page.mask;
    if (!(style.style & kCheckBoxStyle))
        style.values =
            pzvTakesCodeTable(style)
                ? pzvCodeTableText(pzvTypedCodes(CodesIn(page), static_cast<zve::Type>(style.type)))
                : std::string();
    style.name = page.name;
    return style;
}

// One that an object or a catalogue has without a mask opens with the usual one.
PZV_EDITSTYLE WithMask(PZV_EDITSTYLE style) {
    if ((style.style & kEditMaskStyle) && style.format.empty()) style.format = pzvMaskingOf(style.type).usual;
    return style;
}

void Write(Page& page, const PZV_EDITSTYLE& style) {
    page.kind = static_cast<int>(style.style & kAnyEditStyle);
    page.name = style.name;
    page.options = {pzvCellsOf(style)};
    page.mask = style.style & kEditMaskStyle ? style.format : std::string();
    page.codes.clear();
    if (pzvTakesCodeTable(style))
        for (const PZV_CODEROW& code :
             pzvShownCodes(pzvReadCodeTable(style.values), static_cast<zve::Type>(style.type)))
            page.codes.push_back({code.display, code.data});
    if (pzvTakesCodeTable(style) && page.codes.empty()) page.codes.push_back({"", ""});
    page.style = style;
    page.style = Read(page);
}

// ---- What the controls do ----

KX_TRANSACTION* CatalogueOf(const Page& page) {
    return page.draft->painter.app->transaction;
}

void ListNames(HWND dialog, const Page& page) {
    KX_TRANSACTION* transaction = CatalogueOf(page);
    if (!transaction) return;
    std::vector<std::string> names;
    for (const auto& [name, style] : kxvmLoadEditStyleCatalog(*transaction))
        if ((style.style & page.offered) && kxvmEditStyleFits(style, page.draft->type)) names.push_back(name);
    forms::FillWords(dialog, kName, names);
}

// The database's users may have changed it since the column took it.
void ReadNamedMask(Page& page) {
    KX_TRANSACTION* transaction = CatalogueOf(page);
    if (page.kind != kEditMaskStyle || page.name.empty() || !transaction) return;
    std::optional<PZV_EDITSTYLE> named = kxvmGetEditStyle(*transaction, page.name);
    if (!named || !(named->style & kEditMaskStyle)) return;
    named->type = page.draft->type;
    Write(page, WithMask(*named));
}

void OpenPage(const forms::Place& place, Page& page) {
    const PZV_WORKING working(page.draft->painter, texts::kRetrievingEditStyles);
    ListNames(place.dialog, page);
    ReadNamedMask(page);
    pzvShowMasks(place.dialog, page.style.type);
}

void OpenMask(const forms::Place& place, Page& page) {
    NameMaskOptions(place.dialog);
    OpenPage(place, page);
}

void Leave(Page& page) {
    PZV_EDITSTYLE left = Read(page);
    left.name = page.style.name;
    page.left[static_cast<int>(left.style & kAnyEditStyle)] = std::move(left);
}

bool Use(HWND dialog, Page& page, int control, unsigned notification) {
    if (control == kTest && notification == EN_SETFOCUS) {
        // What is still being typed counts for it, too.
        for (const int grid : {kMaskPane, kCodes}) forms::Grid{grid}.accept({dialog});
        return false;
    }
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
        Leave(page);
        const auto known = page.left.find(page.kind);
        PZV_EDITSTYLE style = known == page.left.end() ? pzvNewEditStyle(kind, before.type) : known->second;
        if (page.isNamed) style.name = page.name;
        Write(page, style);
    } else {
        PZV_EDITSTYLE style = Read(page);
        pzvSettleEditStyle(before, style);
        if (style == before) return false;
        // Rows that aren't whole yet stay as they are being written.
        forms::Grid::Value codes = std::move(page.codes);
        Write(page, style);
        if (pzvTakesCodeTable(style) && !codes.empty()) page.codes = std::move(codes);
    }
    if (page.style.type != before.type) pzvShowMasks(dialog, page.style.type);
    return true;
}

bool UsePage(HWND dialog, Page& page, int control, unsigned notification) {
    if (control == kName && notification == CBN_SELCHANGE) {
        KX_TRANSACTION* transaction = CatalogueOf(page);
        std::optional<PZV_EDITSTYLE> named =
            transaction ? kxvmGetEditStyle(*transaction, page.name) : std::nullopt;
        if (!named) return false;
        Leave(page);
        named->type = page.draft->type;
        Write(page, WithMask(*named));
        return true;
    }
    const std::uint32_t kind = page.style.style & kAnyEditStyle;
    if (!Use(dialog, page, control, notification)) return false;
    if (page.name.empty() || !(page.style.style & kind)) return true;
    // It isn't the named one any more.
    ListNames(dialog, page);
    page.name = page.style.name = "";
    return true;
}

// ---- What is refused ----

struct Problem {
    unsigned message = 0;
    int control = 0;
    int cell = 0;  // of a pane
    int row = 1;
    std::string text{};  // that is wrong
};

enum CodeCell { kDisplay = 1, kData };
enum BoxCell { kOn = 6, kOff, kOther };  // of the check box's pane

Problem StateProblemOf(const Page& page, const PZV_EDITSTYLE& style) {
    const forms::Grid::Cells& cells = page.options.front();
    std::vector<PZV_CODEROW> states{{"", cells[kOn - 1]}, {"", cells[kOff - 1]}};
    if (style.style & zve::CHECK_BOX_THREE_STATES) states.push_back({"", cells[kOther - 1]});
    const int wrong = pzvWrongCode(states, static_cast<zve::Type>(style.type));
    if (wrong < 0) return {};
    return {texts::kNoValue, kCheckBoxPane, kOn + wrong, 1, states[static_cast<std::size_t>(wrong)].data};
}

// A named style without a mask is for columns of any type.
Problem CodeProblemOf(const Page& page) {
    const PZV_EDITSTYLE style = Read(page);
    const bool hasType = !page.isNamed || page.kind == kEditMaskStyle;
    if (hasType && page.kind == kCheckBoxStyle) return StateProblemOf(page, style);
    if (!pzvTakesCodeTable(style) || !hasType) return {};
    const std::vector<PZV_CODEROW> codes = CodesIn(page);
    const int wrong = pzvWrongCode(codes, static_cast<zve::Type>(style.type));
    if (wrong < 0) return {};
    const PZV_CODEROW& code = codes[static_cast<std::size_t>(wrong)];
    const bool hasData = !code.data.empty();
    return {texts::kNoValue, kCodes, hasData ? kData : kDisplay, wrong + 1,
            hasData ? code.data : code.display};
}

Problem MaskProblemOf(HWND dialog, const PZV_EDITSTYLE& style, const std::string& before) {
    enum { kIncrement = 6, kLowest = 9 };
    if (style.format.empty()) return {texts::kInvalidEditMask, kMask};
    if (std::string fault = pzvFaultOfMask(style.format, style.type, before); !fault.empty())
        return {.message = texts::kReason, .control = kMask, .text = std::move(fault)};
    if (!(style.style & zve::MASK_SPINS)) return {};
    const auto [lowest, highest] = pzvReadSpinRange(style.spinRange);
    if (!kxvmEditMaskCheckRange(GetDlgItem(dialog, kTest), lowest, highest))
        return {texts::kInvalidSpinRange, kMaskPane, kLowest};
    if (style.limit < 0) return {texts::kInvalidSpinIncrement, kMaskPane, kIncrement};
    if (pzvTakesCodeTable(style) && style.values.empty()) return {texts::kSpinNeedsDisplayValues, kCodes};
    return {};
}

Problem StyleProblemOf(HWND dialog, const Page& page) {
    const PZV_EDITSTYLE style = Read(page);
    const std::vector<PZV_CODEROW> codes = CodesIn(page);
    if (const int gap = pzvCodeTableGap(codes); gap >= 0 && pzvTakesCodeTable(style))
        return {texts::kDisplayValuesMissing, kCodes, kDisplay, gap + 1};
    const bool hasCodes = !style.values.empty();
    const forms::Grid::Cells& cells = page.options.front();
    switch (page.kind) {
        case kEditStyle:
            if (pzvTakesCodeTable(style) && !hasCodes) return {texts::kDisplayValuesMissing, kCodes};
            break;
        case kDropDownListStyle:
            if (!hasCodes && codes != std::vector<PZV_CODEROW>(1))
                return {texts::kDisplayValuesMissing, kCodes};
            break;
        case kRadioButtonsStyle:
            if (!hasCodes || codes.size() < 2) return {texts::kTwoDisplayValuesNeeded, kCodes};
            break;
        case kDropDownChildStyle:
            if (style.childObject.empty()) return {texts::kChildObjectMissing, kChildPane, 1};
            if (style.displayColumn.empty()) return {texts::kDisplayColumnMissing, kChildPane, 2};
            if (style.dataColumn.empty()) return {texts::kDataColumnMissing, kChildPane, 3};
            break;
        case kCheckBoxStyle:
            if ((style.style & zve::CHECK_BOX_THREE_STATES) && cells[kOther - 1].empty())
                return {texts::kOtherValueMissing, kCheckBoxPane, kOther};
            if (cells[kOn - 1].empty()) return {texts::kOnValueMissing, kCheckBoxPane, kOn};
            if (cells[kOff - 1].empty()) return {texts::kOffValueMissing, kCheckBoxPane, kOff};
            break;
        default:
            return MaskProblemOf(dialog, style, page.draft->style.format);
    }
    return {};
}

Problem ProblemOf(HWND dialog, const Page& page) {
    const Problem problem = StyleProblemOf(dialog, page);
    return problem.message ? problem : CodeProblemOf(page);
}

// Answers the control to go back to, after the person was told; or 0.
int Tell(HWND dialog, const Page& page, const Problem& problem) {
    if (!problem.message) return 0;
    pzvMessageFromId(page.draft->painter, dialog, MB_ICONHAND, problem.message, {problem.text, "the column"});
    if (problem.cell) zveSetCurrentCell(GetDlgItem(dialog, problem.control), problem.row, problem.cell);
    return problem.control;
}

void Keep(const Page& page) {
    PZV_COLUMNDRAFT& draft = *page.draft;
    const PZV_EDITSTYLE style = Read(page);
    // Nobody has changed it: it stays as it was written.
    if (style == pzvEditStylePage(draft).style) return;
    const PZV_EDITSTYLE before = std::exchange(draft.style, style);
    const auto isPassword = [](const PZV_EDITSTYLE& each) {
        return pzvHasOption(each, kEditStyle, zve::EDIT_PASSWORD);
    };
    if (isPassword(before) != isPassword(style))
        draft.format = pzvFormatWithPassword(isPassword(style), draft.format);
}

int RefusePage(HWND dialog, Page& page) {
    return Tell(dialog, page, ProblemOf(dialog, page));
}

// Display values can still come later, in the property view.
int RefuseMask(HWND dialog, Page& page) {
    const Problem problem = ProblemOf(dialog, page);
    if (problem.message != texts::kSpinNeedsDisplayValues) return Tell(dialog, page, problem);
    constexpr UINT kAsks = MB_OKCANCEL | MB_DEFBUTTON2 | MB_ICONHAND;
    const int answer = pzvMessageFromId(page.draft->painter, dialog, kAsks, problem.message);
    return answer == IDOK ? 0 : problem.control;
}

const forms::Form<Page> kForm{.fields = kPageFields,
                              .help = {0, 303},
                              .open = OpenPage,
                              .arrange = pzvShowEditStylePane,
                              .refuse = RefusePage,
                              .keep = Keep,
                              .used = UsePage};

}  // namespace

PZV_EDITSTYLEPAGE pzvEditStylePage(PZV_COLUMNDRAFT& draft) {
    Page page{.draft = &draft};
    PZV_EDITSTYLE style = draft.style;
    style.type = draft.type;
    Write(page, WithMask(style));
    return page;
}

std::intptr_t PZV_PropColEditStyleProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerPage(kForm, page, message, wParam, lParam);
}

bool pdoColEditMaskDialog(HWND owner, PZV_COLUMNDRAFT& draft) {
    PZV_COLUMNDRAFT entered = draft;
    Page page = pzvEditStylePage(entered);
    page.offered = kEditMaskStyle;
    const forms::Form<Page> form{.fields = kMaskFields,
                                 .help = {kHelp, 113},
                                 .open = OpenMask,
                                 .arrange = pzvShowEditStylePane,
                                 .refuse = RefuseMask,
                                 .keep = Keep,
                                 .used = UsePage};
    if (!forms::EditInDialog(kMaskDialog, form, owner, page)) return false;
    draft.style = std::move(entered.style);
    return true;
}

namespace {

// A draft of what no object has yet.
struct HostsDraft {
    HostsDraft(const std::string& caption, const PZV_EDITSTYLE& style)
        : nobody(kxsysGetApp(), std::make_shared<KXServiceRegistry>()),
          draft{nobody, style.type ? style.type : static_cast<int>(zve::Type::String), style} {
        nobody.title = caption;
    }
    PZV_PAINTER nobody;
    PZV_COLUMNDRAFT draft;
};

}  // namespace

bool pdoColEditMaskDialog(HWND owner, const std::string& caption, PZV_EDITSTYLE& style,
                          const PZV_MASKNAME& name) {
    HostsDraft hosts(caption, style);
    PZV_COLUMNDRAFT& draft = hosts.draft;
    if (!(style.style & kEditMaskStyle)) draft.style.style = kEditMaskStyle;
    if (style.format.empty()) draft.style.format = pzvMaskingOf(draft.type).usual;
    Page page = pzvEditStylePage(draft);
    page.isNamed = true;
    page.hasEntryOptions = false;  // each column that uses it has its own
    const auto open = [&](const forms::Place& place, Page& shown) {
        EnableWindow(GetDlgItem(place.dialog, kName), name.isEditable);
        NameMaskOptions(place.dialog);
        pzvShowMasks(place.dialog, shown.style.type);
    };
    const auto refuse = [&](HWND dialog, Page& taken) {
        const bool isAccepted = !name.isEditable || !name.isAccepted || name.isAccepted(taken.name);
        return isAccepted ? RefuseMask(dialog, taken) : int{kName};
    };
    const forms::Form<Page> form{.fields = kNamedMaskFields,
                                 .help = {kHelp, 113},
                                 .open = open,
                                 .arrange = pzvShowEditStylePane,
                                 .refuse = refuse,
                                 .keep = Keep,
                                 .used = Use};
    if (!forms::EditInDialog(kNamedMaskDialog, form, owner, page)) return false;
    style = std::move(draft.style);
    return true;
}

std::optional<std::string> pdxColEditStyleDialog(HWND owner, const PZV_COLUMNDRAFT& draft) {
    KX_TRANSACTION* transaction = draft.painter.app->transaction;
    if (!transaction) return std::nullopt;
    PZV_COLUMNDRAFT named = draft;
    const std::optional<PZV_EDITSTYLE> known = kxvmGetEditStyle(*transaction, draft.style.name);
    if (known) named.style = *known;
    if (known && known->type) named.type = known->type;
    const bool isNew = !known;
    // Its kind stays, so a mask needs no other pane.
    const bool isMask = known && known->style & kEditMaskStyle;
    const auto open = [&](const forms::Place& place, Page& page) {
        for (const int control : {kName, kStyle}) EnableWindow(GetDlgItem(place.dialog, control), isNew);
        if (isMask) NameMaskOptions(place.dialog);
        pzvShowMasks(place.dialog, page.style.type);
    };
    const auto nameProblem = [&](const Page& page) -> Problem {
        if (page.name.empty()) return {texts::kEditStyleNameMissing, kName};
        if (isNew && kxvmGetEditStyle(*transaction, page.name)) return {texts::kEditStyleExists, kName};
        return {};
    };
    const auto refuse = [&](HWND dialog, Page& page) {
        Problem first = nameProblem(page), second = ProblemOf(dialog, page);
        if (page.kind == kCheckBoxStyle) std::swap(first, second);
        if (const int control = Tell(dialog, page, first.message ? first : second)) return control;
        if (kxvmSaveEditStyle(*transaction, pzvDefinitionOf(Read(page), isNew))) return 0;
        pzvMessageFromId(draft.painter, dialog, MB_ICONHAND,
                         isNew ? texts::kEditStyleAddFailed : texts::kEditStyleUpdateFailed,
                         {page.name, transaction->errorText});
        return int{kName};
    };
    Page page = pzvEditStylePage(named);
    page.isNamed = true;
    forms::Form<Page> form{.fields = kDialogFields,
                           .help = {kHelp, 303},
                           .open = open,
                           .arrange = pzvShowEditStylePane,
                           .refuse = refuse,
                           .used = Use};
    if (isMask) {
        form.fields = kNamedMaskFields;
        form.help.topic = 113;
    }
    if (!forms::EditInDialog(isMask ? kNamedMaskDialog : kDialog, form, owner, page)) return std::nullopt;
    return page.name;
}

std::optional<std::string> pdxColEditStyleDialog(HWND owner, const std::string& caption,
                                                 const std::string& name) {
    return pdxColEditStyleDialog(owner, HostsDraft(caption, {.style = kEditStyle, .name = name}).draft);
}
