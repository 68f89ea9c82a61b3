// Bands, and the groups that begin with one.
#include <algorithm>

#include "dialogs/presentation/sort_and_group.h"
#include "engine/iterator/lists.h"
#include "painter/editing/group_order.h"
#include "painter/editing/groups.h"
#include "painter/object/measures.h"
#include "painter/parts/design.h"
#include "propmodel/rows/descriptors.h"
#include "propmodel/rows/rows.h"

namespace {

bool IsNoLayer(const PZV_ITEM& item) {
    return item.band != SECTION_BACKGROUND && item.band != SECTION_FOREGROUND;
}
bool IsDetail(const PZV_ITEM& item) {
    return item.band == item.painter.object->detail;
}

std::string TellColor(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return std::to_string(kxDrawGetSectionColor(item.painter.surface, item.band));
}

// ---- Height ----

std::string TellHeight(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return pzvFormatThousandths(pzvBandHeight(item.painter, item.band), item.painter.object->units);
}

bool SetHeight(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    const std::optional<int> height = pzvReadMeasure(item, value);
    if (!height || !pzvStore(item, row, std::to_string(*height))) return false;
    pzvEdit(item.painter, PZVSTEP_CHANGE, {PZV_DESIGN{}}, [&] {
        const HWND surface = item.painter.surface;
        PZV_SAVEDDESIGN saved = pzvSaveDesign(item.painter);
        auto place = saved.bandHeights.begin();
        for (HSECTION band = kxDrawGetSectionFirst(surface); band != item.band;
             band = kxDrawGetSectionNext(surface, band))
            ++place;
        *place = kxDrawGetLYtoPY(surface, *height);
        pzvPlaceDesign(item.painter, saved);
    });
    return true;
}

// ---- Groups ----

// Those of a header; null for other bands.
const PZV_GROUP* GroupOf(const PZV_ITEM& item) {
    const std::vector<PZV_GROUP>& groups = item.painter.object->groups;
    const auto found = std::ranges::find(groups, item.band, &PZV_GROUP::header);
    return found == groups.end() ? nullptr : &*found;
}
bool BeginsGroup(const PZV_ITEM& item) {
    return GroupOf(item) != nullptr;
}

int NumberOfGroup(const PZV_ITEM& item) {
    return static_cast<int>(GroupOf(item) - item.painter.object->groups.data()) + 1;
}

void ChangeGroup(const PZV_ITEM& item, zve::PropertyId property, const std::string& value) {
    pzvSetInGroup(item.painter, NumberOfGroup(item), property, value);
}

template <bool ZVE_GROUP::*Flag>
std::string TellFlag(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return GroupOf(item)->*Flag ? "true" : "false";
}
bool SetFlag(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    if (value != "true" && value != "false") return false;
    ChangeGroup(item, row.property, value == "true" ? "yes" : "no");
    return true;
}
template <bool ZVE_GROUP::*Flag>
constexpr PZV_MORE GroupFlag(std::string_view engineName) {
    return {.engineName = engineName, .exists = BeginsGroup, .tell = TellFlag<Flag>, .set = SetFlag};
}

std::string TellDefinition(const PZV_ITEM& item, const PZV_PROPERTY&) {
    std::string text;
    for (const std::string& column : GroupOf(item)->by)
        text += (text.empty() ? "\"" : ", \"") + column + "\" ";
    return text;
}
std::string TellSort(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return zve::sortText(GroupOf(item)->sort);
}

std::optional<std::string> EditDefinition(const PZV_ITEM& item, HWND owner) {
    std::vector<std::string> by = GroupOf(item)->by;
    if (!pzvGroupColumnsDialog(item.painter, owner, by) || by == GroupOf(item)->by) return std::nullopt;
    ChangeGroup(item, "by", zve::textList(by));
    pzvOrderChanged(item.painter);
    return std::nullopt;
}
std::optional<std::string> EditSort(const PZV_ITEM& item, HWND owner) {
    std::vector<ZVE_SORTKEY> keys = GroupOf(item)->sort;
    if (pzvSortColumnsDialog(item.painter, owner, keys, NumberOfGroup(item)) && keys != GroupOf(item)->sort)
        pzvSetSort(item.painter, keys, NumberOfGroup(item));
    return std::nullopt;
}

const PZV_PROPERTY kBand[] = {
    {"Color",
     FONT("General", "0", "long", "backcolor", "Color") "\tShowTransparent=true\tExpression=true",
     {.exists = IsNoLayer, .tell = TellColor}},
    {"Height", MEASURE("General", "Height"), {.exists = IsNoLayer, .tell = TellHeight, .set = SetHeight}},
    {"Height.AutoSize", SWITCH("General", "Autosize Height", "yes", "no"), {.exists = IsDetail}},
    {"redoGroup_Definition",
     DIALOG("General", "Group Definition"),
     {.exists = BeginsGroup, .tell = TellDefinition, .press = EditDefinition}},
    {"redoGroup_Sort",
     DIALOG("General", "Group Sort"),
     {.exists = BeginsGroup, .tell = TellSort, .press = EditSort}},
    {"redoGroup_ResetPageCount", "DataType=boolean\tGroup=General\tStyle=Boolean\tLabel=Reset Page Count",
     GroupFlag<&ZVE_GROUP::resetPageCount>("resetpagecount")},
    {"redoGroup_Newpage", "DataType=boolean\tGroup=General\tStyle=Boolean\tLabel=New Page on Group Break",
     GroupFlag<&ZVE_GROUP::newPage>("newpage")},
    {"Pointer", POINTER("Pointer") "\tExpression=true"},
};

}  // namespace

PZV_PROPERTIES pzvBandProperties() {
    return kBand;
}
