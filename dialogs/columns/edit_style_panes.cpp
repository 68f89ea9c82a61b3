#include "dialogs/columns/edit_style_panes.h"

#include <algorithm>
#include <array>

#include "control/control.h"
#include "dialogs/columns/child_objects.h"
#include "dialogs/columns/display_format.h"
#include "dialogs/columns/edit_style_rules.h"
#include "dialogs/columns/masks.h"
#include "engine/format/edit_mask.h"
#include "engine/iterator/edit_options.h"
#include "engine/iterator/edit_style.h"
#include "painter/object/messages.h"
#include "painter/object/shown_objects.h"
#include "resources/texts.h"
#include "runtime/edit_mask/masked_field.h"
#include "runtime/library/library.h"
#include "win32/choosing_keys.h"

namespace {

using namespace edit_style;
using Page = PZV_EDITSTYLEPAGE;

struct PaneOf {
    int kind;
    int control;
};
constexpr PaneOf kPanes[] = {
    {kEditStyle, kEditPane},         {kCheckBoxStyle, kCheckBoxPane}, {kDropDownChildStyle, kChildPane},
    {kDropDownListStyle, kListPane}, {kEditMaskStyle, kMaskPane},     {kRadioButtonsStyle, kRadioPane},
};

// The field behaves as the column will. A mask that it refuses leaves it the one before.
void ShowTest(HWND dialog, const Page& page) {
    const HWND field = GetDlgItem(dialog, kTest);
    const PZV_EDITSTYLE& style = page.style;
    kxvmEditMaskSet(field, style.format,
                    static_cast<KX_MASKKIND>(zve::maskKindOf(static_cast<zve::Type>(style.type))));
    kxvmEditMaskSetSkip(field, style.style & zve::MASK_AUTO_SKIP);
    if (!(style.style & zve::MASK_SPINS)) return kxvmEditMaskSpinOff(field);
    kxvmEditMaskSpinOn(field);
    const unsigned flags = (style.style & zve::MASK_READ_ONLY ? KXEM_READONLY : 0) |
                           (style.style & zve::MASK_CODE_TABLE ? KXEM_CODETABLE : 0);
    kxvmEditMaskSetSpin(field, {style.spinRange, std::max(style.limit, 1), style.values}, flags);
}

void ListChildren(HWND dialog, Page& page) {
    enum { kObject = 1, kDisplayColumn, kDataColumn };
    if (!page.listedChild) {
        // An object can't drop down from itself.
        const PZV_PAINTER& painter = page.draft->painter;
        const auto own = kxvmLibSplitName(painter.objectName);
        const PZV_WORKING working(painter, texts::kRetrievingObjects);
        forms::FillCellList(dialog, kChildPane, kObject,
                            pzvObjectsOfLibraries(pzvLibrariesFor(painter),
                                                  own ? own->entry.substr(0, own->entry.find('.')) : ""));
    }
    const std::string& child = page.style.childObject;
    if (page.listedChild == child) return;
    const std::vector<std::string> columns = pzvChildColumns(page.draft->painter, child);
    for (const int column : {kDisplayColumn, kDataColumn})
        forms::FillCellList(dialog, kChildPane, column, columns);
    page.listedChild = child;
}

bool IsNamed(const Page& page) {
    return page.isNamed;
}
bool HasEntryOptions(const Page& page) {
    return page.hasEntryOptions;
}
bool HasCodeTable(const Page& page) {
    return pzvTakesCodeTable(page.style);
}
bool IsTyped(const Page& page) {
    return page.style.style & zve::CHILD_EDITABLE;
}
bool HasThirdState(const Page& page) {
    return page.style.style & zve::CHECK_BOX_THREE_STATES;
}
bool Spins(const Page& page) {
    return page.style.style & zve::MASK_SPINS;
}
bool CanHaveRange(const Page& page) {
    return Spins(page) && pzvFormatKindOf(page.style.type) != KXFK_STRING;
}
bool SpinsThroughRange(const Page& page) {
    return CanHaveRange(page) && !HasCodeTable(page);
}

// Cells that say nothing while another option is off.
struct Dependent {
    int pane;
    bool (*counts)(const Page& page);
    std::string_view cell;
    std::array<std::string_view, 2> labels{};  // where the cell has none of its own
};
constexpr Dependent kDependents[] = {
    {kEditPane, HasCodeTable, "evalidate"},
    {kCheckBoxPane, HasThirdState, "other_value", {"otherlabel"}},
    {kChildPane, IsTyped, "ecase", {"ecase_t"}},
    {kMaskPane, IsNamed, "etype", {"etype_t"}},
    {kMaskPane, HasEntryOptions, "efocusrectangle"},
    {kMaskPane, HasEntryOptions, "erequired"},
    {kMaskPane, CanHaveRange, "ecodetable"},
    {kMaskPane, Spins, "ereadonly"},
    {kMaskPane, SpinsThroughRange, "espinincrement", {"espinincrement_t"}},
    {kMaskPane, CanHaveRange, "espinmin", {"espinmin_t", "spin_range_t"}},
    {kMaskPane, CanHaveRange, "espinmax", {"espinmax_t"}},
};

void AllowDependents(HWND dialog, Page& page) {
    constexpr std::string_view kText = "33554432", kGrey = "8421504";
    std::string cells;
    int pane = 0;
    for (const Dependent& each : kDependents) {
        if (std::ranges::find(kPanes, each.pane, &PaneOf::control)->kind != page.kind) continue;
        pane = each.pane;
        const bool counts = each.counts(page);
        const std::string color = ".color=\"" + std::string(counts ? kText : kGrey) + "\" ";
        cells += std::string(each.cell) + ".protect=\"" + (counts ? "0" : "1") + "\" ";
        cells += std::string(each.cell) + color;
        for (const std::string_view label : each.labels)
            if (!label.empty()) cells += std::string(label) + color;
    }
    if (cells != page.dependents && pane) zveModify(GetDlgItem(dialog, pane), cells);
    page.dependents = cells;
}

}  // namespace

void pzvShowEditStylePane(HWND dialog, Page& page) {
    const auto show = [&](int control, bool shown) {
        ShowWindow(GetDlgItem(dialog, control), shown ? SW_SHOW : SW_HIDE);
    };
    for (const auto& [kind, control] : kPanes) show(control, kind == page.kind);
    for (const int control : {kMask, kMaskLabel, kTest, kTestLabel, kMasks, kMasksLabel})
        show(control, page.kind == kEditMaskStyle);
    for (const int control : {kCodes, kAdd, kDelete, kInsert}) show(control, pzvTakesCodeTable(page.style));
    if (page.kind == kEditMaskStyle) ShowTest(dialog, page);
    if (page.kind == kDropDownChildStyle) ListChildren(dialog, page);
    AllowDependents(dialog, page);
}

void pzvShowMasks(HWND dialog, int columnType) {
    ChooseByEnter(GetDlgItem(dialog, kMasks));
    SendDlgItemMessage(dialog, kMasks, LB_RESETCONTENT, 0, 0);
    for (const std::string_view choice : pzvMaskingOf(columnType).choices)
        SendDlgItemMessage(dialog, kMasks, LB_ADDSTRING, 0,
                           reinterpret_cast<LPARAM>(std::string(choice).c_str()));
}
