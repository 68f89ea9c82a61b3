#include "painter/commands/context_menu.h"

#include <algorithm>

#include "host/commands.h"
#include "painter/commands/states.h"
#include "painter/commands/subjects.h"
#include "painter/editing/edit.h"
#include "painter/editing/rich_text_design.h"
#include "painter/selection/selection.h"
#include "propmodel/follow.h"
#include "resources/menus.h"
#include "resources/resources.h"
#include "win32/owned.h"

namespace {

unsigned ControlMenu(const PZV_PAINTER& painter, PZV_KIND kind) {
    const bool alone = pzvIsWholeObject(painter, painter.current);
    switch (kind) {
        case PZV_KIND::BITMAP:
        case PZV_KIND::BUTTON:
            return menus::kPicture;
        case PZV_KIND::GRAPH:
            return alone ? menus::kWholeGraph : menus::kControl;
        case PZV_KIND::REPORT:
            return menus::kNestedReport;
        case PZV_KIND::OLE:
            return alone ? menus::kWholeOle : menus::kOle;
        default:
            return menus::kControl;
    }
}

// What the menu's commands work on is kept with the painter.
unsigned BandMenu(PZV_PAINTER& painter) {
    const PZV_OBJECTDEF& object = *painter.object;
    painter.contextBand = painter.selectedBand;
    const auto group = std::ranges::find(object.groups, painter.contextBand, &PZV_GROUP::header);
    painter.contextGroup =
        group == object.groups.end() ? -1 : static_cast<int>(group - object.groups.begin());
    if (painter.contextBand == object.detail) return menus::kDetail;
    return painter.contextGroup >= 0 ? menus::kGroupBand : menus::kBand;
}

unsigned EmptySpaceMenu(PZV_PAINTER& painter) {
    painter.contextBand = nullptr;
    switch (painter.style()) {
        case PZV_STYLE::GRID:
            return menus::kGrid;
        case PZV_STYLE::COMPOSITE:
            return menus::kComposite;
        case PZV_STYLE::LABEL:
            return menus::kLabel;
        case PZV_STYLE::CROSSTAB:
            return menus::kCrosstab;
        case PZV_STYLE::RICHTEXT: {
            return menus::kRichTextDetail + painter.object->richText->activePart();
        }
        default:
            return menus::kObject;
    }
}

}  // namespace

void pzvShowContextMenu(PZV_PAINTER& painter) {
    if (!painter.object) return;
    const std::vector<PZV_CONTROL*> selected = pzvSelectedControls(painter);
    const unsigned id = !selected.empty()      ? ControlMenu(painter, selected.front()->kind)
                        : painter.selectedBand ? BandMenu(painter)
                                               : EmptySpaceMenu(painter);
    if (id == menus::kObject) pzvSelectObjectProperties(painter);
    const win32::Owned menu(LoadMenu(zvResources(), id));
    if (!menu) return;
    constexpr int kMap = 1;
    const bool isMap = !selected.empty() && selected.front()->kind == PZV_KIND::OLE &&
                       selected.front()->number("type") == kMap;
    if (!isMap) DeleteMenu(menu, IDM_PIN_DATA, MF_BYCOMMAND);
    pzvShowCommandStates(painter, menu);
    POINT point;
    GetCursorPos(&point);
    TrackPopupMenu(GetSubMenu(menu, 0), TPM_RIGHTBUTTON, point.x, point.y, painter.app->frameWindow);
}

// ---- Commands that only these menus offer ----

namespace {

using namespace commands;

bool ShowsPicture(const PZV_CONTROL& control) {
    return (control.kind == PZV_KIND::BITMAP || control.kind == PZV_KIND::BUTTON) &&
           !control.value("filename").empty();
}
bool HasPicture(Painter painter) {
    const std::vector<PZV_CONTROL*> controls = pzvSelectedControls(painter);
    return CanArrange(painter) &&
           std::ranges::any_of(controls, [](const PZV_CONTROL* control) { return ShowsPicture(*control); });
}

// The surface reads the picture anew and makes the control as large.
void UsePictureSize(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    std::vector<PZV_CONTROL*> controls = pzvSelectedControls(painter);
    std::erase_if(controls, [](const PZV_CONTROL* control) { return !ShowsPicture(*control); });
    pzvEdit(painter, PZVSTEP_MOVE, pzvTargetsOf(controls), [&] {
        for (const PZV_CONTROL* control : controls)
            if (control->kind == PZV_KIND::BITMAP)
                kxDrawSetTextString(painter.surface, control->gob, nullptr, true);
            else
                kxDrawSetPicture(painter.surface, control->gob, nullptr, true, true);
    });
}

void EditRichText(PZV_PAINTER& painter, const PZV_COMMANDRECORD&) {
    const auto richText = painter.object->richText;
    richText->editProperties();
}

constexpr PZV_COMMAND kCommands[] = {
    {IDM_ORIGINAL_SIZE, "Original Size", UsePictureSize, HasPicture, kDesign},
    {IDM_PIN_DATA, "Pin Data...", nullptr, HasSelection, kDesign | kDialog},
    {IDM_RICHTEXT_PROPERTIES, "P&roperties...", EditRichText, IsRichText, kDesign | kDialog, kOnlyInRichText},
    {IDM_RICHTEXT_PROPERTIES_3131, "", EditRichText, IsRichText, kDesign | kDialog, kOnlyInRichText},
};

}  // namespace

std::span<const PZV_COMMAND> commands::context() {
    return kCommands;
}
