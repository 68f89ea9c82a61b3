// Bands, and the groups that begin with one.
#include <algorithm>
#include <charconv>

#include "painter/parts/design.h"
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

// What the source says counts until the band is drawn to another one.
std::string TellHeight(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    const HWND surface = item.painter.surface;
    const int said = pzvStoredNumber(item, row);
    const int stands = kxDrawGetSectionHeight(surface, item.band);
    return std::to_string(kxDrawGetLYtoPY(surface, said) == kxDrawGetLYtoPY(surface, stands) ? said : stands);
}

bool TakeHeight(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    int height = -1;
    const char* end = value.data() + value.size();
    if (std::from_chars(value.data(), end, height).ptr != end || height < 0) return false;
    if (!pzvStore(item, row, value)) return false;
    pzvEdit(item.painter, PZVSTEP_CHANGE, {PZV_DESIGN{}}, [&] {
        const HWND surface = item.painter.surface;
        PZV_SAVEDDESIGN saved = pzvSaveDesign(item.painter);
        auto place = saved.bandHeights.begin();
        for (HSECTION band = kxDrawGetSectionFirst(surface); band != item.band;
             band = kxDrawGetSectionNext(surface, band))
            ++place;
        *place = kxDrawGetLYtoPY(surface, height);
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

bool StoreInGroup(const PZV_ITEM& item, zve::PropertyId property, const std::string& value) {
    if (value != "true" && value != "false") return false;
    const auto level = static_cast<int>(GroupOf(item) - item.painter.object->groups.data()) + 1;
    pzvEditDesign(item.painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        const zve::Element* group = object.group(level);
        object.elements[static_cast<std::size_t>(group - object.elements.data())].set(
            property, value == "true" ? "yes" : "no");
    });
    return true;
}

std::string TellNewPage(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return GroupOf(item)->newPage ? "true" : "false";
}
bool TakeNewPage(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    return StoreInGroup(item, "newpage", value);
}
std::string TellReset(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return GroupOf(item)->resetPageCount ? "true" : "false";
}
bool TakeReset(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& value) {
    return StoreInGroup(item, "resetpagecount", value);
}

std::string TellDefinition(const PZV_ITEM& item, const PZV_PROPERTY&) {
    std::string text;
    for (const std::string& column : GroupOf(item)->by)
        text += (text.empty() ? "\"" : ", \"") + column + "\" ";
    return text;
}
std::string TellSort(const PZV_ITEM& item, const PZV_PROPERTY&) {
    std::string text;
    for (const ZVE_SORTKEY& key : GroupOf(item)->sort)
        text += key.expression + (key.descending ? " D " : " A ");
    return text;
}

const PZV_PROPERTY kBand[] = {
    {"Color", 5900, {.exists = IsNoLayer, .tell = TellColor}},
    {"Height", 5901, {.exists = IsNoLayer, .tell = TellHeight, .take = TakeHeight}},
    {"Height.AutoSize", 5902, {.exists = IsDetail}},
    {"redoGroup_Definition", 5903, {.exists = BeginsGroup, .tell = TellDefinition}},
    {"redoGroup_Sort", 5904, {.exists = BeginsGroup, .tell = TellSort}},
    {"redoGroup_ResetPageCount", 5905, {.exists = BeginsGroup, .tell = TellReset, .take = TakeReset}},
    {"redoGroup_Newpage", 5906, {.exists = BeginsGroup, .tell = TellNewPage, .take = TakeNewPage}},
    {"Pointer", 5907},
};

}  // namespace

PZV_PROPERTIES pzvBandProperties() {
    return kBand;
}
