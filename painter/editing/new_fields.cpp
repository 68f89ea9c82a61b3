#include "painter/editing/new_fields.h"

#include <algorithm>

#include "control/paper.h"
#include "newobject/newobject.h"
#include "painter/editing/catalogue_defaults.h"
#include "painter/editing/edit.h"
#include "painter/editing/heading_model.h"
#include "painter/editing/labels.h"
#include "painter/editing/new_control.h"
#include "painter/editing/table_columns.h"
#include "painter/object/band_places.h"
#include "painter/object/messages.h"
#include "painter/parts/design.h"

namespace refit {

using zve::Element;
using zve::Section;

namespace {

constexpr int kGap = 8;
constexpr int kLineGap = 2;

struct Standing : RECT {
    const PZV_CONTROL* control;
};

std::vector<Standing> ControlsIn(const PZV_PAINTER& painter, HSECTION band) {
    std::vector<Standing> found;
    for (const auto& [id, control] : painter.controls)
        if (const KXDRAW_PLACE place = kxDrawGetGobPlace(painter.surface, control->gob);
            place.section == band)
            found.push_back({place.rect, control.get()});
    return found;
}

std::vector<Standing> FieldsInDetail(const PZV_PAINTER& painter) {
    std::vector<Standing> fields = ControlsIn(painter, painter.object->detail);
    std::erase_if(fields, [](const Standing& one) { return one.control->kind != PZV_KIND::COLUMN; });
    return fields;
}

// From left to right.
std::vector<RECT> PlacesOfFields(const PZV_PAINTER& painter) {
    const std::vector<Standing> fields = FieldsInDetail(painter);
    std::vector<RECT> places(fields.begin(), fields.end());
    std::ranges::sort(places, {}, &RECT::left);
    return places;
}

// How far the controls reach that stand in the band.
RECT RoomTaken(const PZV_PAINTER& painter, HSECTION band) {
    RECT taken{};
    for (const Standing& one : ControlsIn(painter, band)) {
        taken.right = std::max({taken.right, one.left, one.right});
        taken.bottom = std::max({taken.bottom, one.top, one.bottom});
    }
    return taken;
}

// How far all but drawn lines reaches.
int EndOfLine(const PZV_PAINTER& painter, HSECTION band) {
    int end = 0;
    for (const Standing& one : ControlsIn(painter, band))
        if (one.control->kind != PZV_KIND::LINE) end = std::max<int>(end, OrderedRect(one).right);
    return end;
}

bool IsFree(const PZV_PAINTER& painter, HSECTION band, const RECT& rect) {
    return std::ranges::none_of(ControlsIn(painter, band), [&](const Standing& one) {
        RECT taken = OrderedRect(one), common;
        InflateRect(&taken, 1, 1);  // lines have no height
        return IntersectRect(&common, taken, rect);
    });
}

int Rightmost(const PZV_PAINTER& painter) {
    int right = 0;
    for (const auto& [id, control] : painter.controls) {
        const KXDRAW_PLACE place = kxDrawGetGobPlace(painter.surface, control->gob);
        if (!pzvIsLayer(place.section)) right = std::max<int>(right, place.rect.right);
    }
    return right;
}

// A crosstab prints its own columns alone, wherever others stand in its design.
bool AreRowsOnPaper(const PZV_PAINTER& painter) {
    return painter.style() == PZV_STYLE::CROSSTAB ||
           EndOfLine(painter, painter.object->detail) <= zvePaperWidth(*painter.object->source);
}

// As a new object has it; null for what no field can show.
const ZVE_CONTROL* LaidField(const zve::Object& described, int number) {
    const auto laid = std::ranges::find_if(described.elements, [&](const Element& element) {
        return element.section == Section::COLUMN && element.number("id") == number;
    });
    return laid == described.elements.end() ? nullptr : &*laid;
}

const ZVE_CONTROL* LaidHeading(const zve::Object& described, const ZVE_CONTROL& field) {
    const std::string name = std::string(field.value("name")) + "_t";
    const auto laid = std::ranges::find_if(described.elements, [&](const Element& element) {
        return element.section == Section::TEXT && element.value("name") == name;
    });
    return laid == described.elements.end() ? nullptr : &*laid;
}

// The next line below the others, as far as the label reaches.
RECT LineOnLabel(const PZV_PAINTER& painter, const RECT& said, const PZV_CONTROL* like, bool hasOwnHeight) {
    const int taken = RoomTaken(painter, painter.object->detail).bottom;
    RECT line = like ? kxDrawGetGobPlace(painter.surface, like->gob).rect : said;
    const int height = hasOwnHeight ? said.bottom - said.top : line.bottom - line.top;
    line.top = taken ? taken + kLineGap : said.top;
    for (const KXDRAW_BANDPLACE& band : kxDrawGetSectionPlaces(painter.surface))
        line.top = std::clamp<int>(band.end - band.top - height, 0, line.top);
    line.bottom = line.top + height;
    pzvEndAtLabelsEdge(painter, line);
    return line;
}

KXDRAW_PLACE Shifted(KXDRAW_PLACE place, const std::map<HSECTION, POINT>& shifts) {
    if (const auto shift = shifts.find(place.section); shift != shifts.end())
        OffsetRect(&place.rect, shift->second.x, shift->second.y);
    return place;
}

bool AreOnlyRead(const PZV_PAINTER& painter) {
    std::vector<const PZV_CONTROL*> fields;
    for (const auto& [id, control] : painter.controls)
        if (control->kind == PZV_KIND::COLUMN) fields.push_back(control.get());
    return !fields.empty() && std::ranges::all_of(fields, [](const PZV_CONTROL* field) {
        return field->number("tabsequence") == 0;
    });
}

CatalogueDefaults DefaultsOf(const PZV_PAINTER& painter, const zve::Object& described, int number) {
    return {painter.app->transaction, *described.tableColumn(number)};
}

}  // namespace

bool isForm(const PZV_PAINTER& painter) {
    const std::vector<Standing> fields = FieldsInDetail(painter);
    return !fields.empty() && std::ranges::min(fields, {}, &Standing::bottom).bottom <=
                                  std::ranges::max(fields, {}, &Standing::top).top;
}

const PZV_CONTROL* lastField(const PZV_PAINTER& painter) {
    const std::vector<Standing> fields = FieldsInDetail(painter);
    const auto last = std::ranges::max_element(fields, {}, &Standing::right);
    return last == fields.end() ? nullptr : last->control;
}

NewFields::NewFields(PZV_PAINTER& painter, const zve::Object& described)
    : painter_(painter),
      described_(described),
      areOnlyRead_(AreOnlyRead(painter)),
      lines_(painter),
      former_(PlacesOfFields(painter)) {}

void NewFields::place(const std::vector<int>& numbers) const {
    lines_.follow(painter_);  // other columns may have gone, whose room is free now
    const PZV_OBJECTDEF& object = *painter_.object;
    if (numbers.empty() || object.graphOnly || object.oleOnly || object.style == PZV_STYLE::RICHTEXT) return;
    // Only the person knows where each row has room.
    if (object.rowsPerDetail > 1)
        return pzvTellWithEdit(painter_, pzvFormatFromId(texts::kNoFieldsSideBySide));
    const PZV_CONTROL* like = lastField(painter_);
    const bool isLaidOut = !like && !pzvHasGrid(painter_) && object.style != PZV_STYLE::LABEL;
    const HeadingModel headings(painter_);
    const Neighbours neighbours{like, headings, isLaidOut ? shiftsOf(numbers) : Shifts()};
    const bool wereOnPaper = AreRowsOnPaper(painter_);
    for (const int number : numbers) place(number, neighbours);
    lines_.follow(painter_);
    if (wereOnPaper && !AreRowsOnPaper(painter_))
        pzvNoteWithEdit(painter_, KXMSG_WARNING, texts::kPaperIsFull);
}

// So that they don't lie over texts that stay, nor beside the paper.
NewFields::Shifts NewFields::shiftsOf(const std::vector<int>& numbers) const {
    std::map<HSECTION, RECT> laid;
    const auto add = [&](const ZVE_CONTROL* control) {
        if (!control) return;
        const KXDRAW_PLACE place = pzvSaidPlace(painter_, *control);
        RECT& all = laid.try_emplace(place.section, place.rect).first->second;
        UnionRect(&all, all, place.rect);
    };
    for (const int number : numbers) {
        const ZVE_CONTROL* field = LaidField(described_, number);
        add(field);
        if (field) add(LaidHeading(described_, *field));
    }
    const HSECTION detail = painter_.object->detail;
    const RECT taken = RoomTaken(painter_, detail), fields = laid[detail];
    Shifts shifts;
    POINT& shift = shifts[detail];
    if (taken.right) shift.x = taken.right + kGap - fields.left;
    if (shift.x && fields.right + shift.x > zvePaperWidth(*painter_.object->source))
        shift = {0, taken.bottom + kGap - fields.top};
    for (auto& [band, headings] : laid) {
        if (band == detail) continue;
        OffsetRect(&headings, shift.x, 0);
        const int free = RoomTaken(painter_, band).bottom + kGap;
        shifts[band] = {shift.x, IsFree(painter_, band, headings) ? 0 : free - headings.top};
    }
    return shifts;
}

RECT NewFields::rectOf(const RECT& said, const PZV_CONTROL* like, bool hasOwnHeight) const {
    RECT rect = said;
    if (!like) return rect;
    const RECT beside = kxDrawGetGobPlace(painter_.surface, like->gob).rect;
    const bool isInForm = isForm(painter_);
    const int top =
        isInForm ? std::ranges::min(FieldsInDetail(painter_), {}, &Standing::top).top : beside.top;
    OffsetRect(&rect, Rightmost(painter_) + kGap - rect.left, top - rect.top);
    if (!isInForm && !hasOwnHeight) rect.bottom = std::max(rect.bottom, top + beside.bottom - beside.top);
    return rect;
}

// Titles, page numbers and lines between rows often reach to the paper's edge. Behind them a field would need
// sheets of its own, also where its line has room: at the end, or where a column went.
RECT NewFields::onPaper(const RECT& rect, int number, const HeadingModel& headings) const {
    const std::string heading = headingOf(number);
    const int paper = zvePaperWidth(*painter_.object->source), beside = headings.widthBeside(heading);
    const auto startingAt = [&](int left) {
        return RECT{left, rect.top, left + rect.right - rect.left, rect.bottom};
    };
    const RECT behindAll = startingAt(rect.left + beside);
    if (behindAll.right <= paper) return behindAll;
    const HSECTION detail = painter_.object->detail;
    const auto isFree = [&](KXDRAW_PLACE place) {
        InflateRect(&place.rect, -1, -1);  // what only touches it leaves it room
        return IsFree(painter_, place.section, place.rect);
    };
    std::vector<RECT> places{startingAt(EndOfLine(painter_, detail) + kGap + beside)};
    for (const RECT& former : former_)
        if (former.top == rect.top) places.push_back(startingAt(former.left));
    const auto hasRoom = std::ranges::find_if(places, [&](const RECT& place) {
        return place.right <= paper && isFree({detail, place}) &&
               (!headings || isFree(headings.placeFor(place, heading)));
    });
    return hasRoom == places.end() ? behindAll : *hasRoom;
}

void NewFields::showOtherKind(int number) const {
    const ZVE_CONTROL* laid = LaidField(described_, number);
    if (!laid) return;
    ZVE_CONTROL usual = *laid;
    DefaultsOf(painter_, described_, number).applyToField(usual);
    pzvShowColumnLike(painter_, number, usual);
}

// The last ones that Tab reaches, unless nobody could save what is typed there.
std::string NewFields::tabSequenceOf(const Element& laid, const std::string& next) const {
    const bool isFirst = next == "0" && !areOnlyRead_;
    return laid.number("tabsequence") == 0 || isFirst ? std::string(laid.value("tabsequence")) : next;
}

// Format and entry as a new object would have them, and the looks of its neighbours.
void NewFields::place(int number, const Neighbours& neighbours) const {
    const auto& [like, headings, shifts] = neighbours;
    const ZVE_CONTROL* laid = LaidField(described_, number);
    if (!laid) return;
    PZV_SAVEDCONTROL field = pzvNewColumn(painter_, number, 0);
    ZVE_CONTROL source = *laid;
    source.set("tabsequence", tabSequenceOf(source, std::string(field.record.value("tabsequence"))));
    const CatalogueDefaults agreed = DefaultsOf(painter_, described_, number);
    agreed.applyToField(source);
    agreed.applySize(painter_, source);
    RECT said = Shifted(pzvSaidPlace(painter_, source), shifts).rect;
    if (!agreed.hasWidth())
        said.right = std::max<int>(said.right, said.left + widthOfHeading(number, neighbours));
    field.record.source = std::make_shared<ZVE_CONTROL>(std::move(source));
    if (like) pzvCopyLooks(field, *like);
    const bool isOnLabel = painter_.style() == PZV_STYLE::LABEL;
    field.place.rect = isOnLabel ? LineOnLabel(painter_, said, like, agreed.hasHeight())
                                 : rectOf(said, like, agreed.hasHeight());
    if (headings)
        OffsetRect(&field.place.rect, 0, headings.missingAbove(field.place.rect, headingOf(number)));
    if (like && !isOnLabel && !pzvHasGrid(painter_))
        field.place.rect = onPaper(field.place.rect, number, headings);
    if (!like && !isOnLabel) pzvMakeRoom(painter_, field.place);
    pzvSlideBelowOthers(painter_, field);
    const PZV_CONTROL* added = pzvAddControl(painter_, std::move(field));
    if (!added || isOnLabel) return;  // a label has no headings, and stays as high as its paper says
    addHeading(*added, number, neighbours);
    // Else its long texts would end with the row's one line.
    if (added->flag("height.autosize"))
        pzvEditDesign(painter_, PZVSTEP_CHANGE, [](zve::Object& design) {
            design.need(Section::DETAIL).set("height.autosize", "yes");
        });
}

// As a new object writes it, in several lines where it is long.
std::string NewFields::headingOf(int number) const {
    const ZVE_CONTROL* const laid = LaidHeading(described_, *LaidField(described_, number));
    return laid ? std::string(laid->value("text")) : std::string();
}

std::string NewFields::labelOf(int number) const {
    return zveLabelsOf(*described_.first(Section::TABLE))[static_cast<std::size_t>(number - 1)];
}

int NewFields::widthOfHeading(int number, const Neighbours& neighbours) const {
    const auto& [like, headings, shifts] = neighbours;
    if (headings) return headings.widthAbove(headingOf(number));
    return like && pzvHasGrid(painter_) ? pzvWidthOfHeading(painter_, *like, labelOf(number)) : 0;
}

void NewFields::addHeading(const PZV_CONTROL& field, int number, const Neighbours& neighbours) const {
    const auto& [like, headings, shifts] = neighbours;
    const ZVE_CONTROL* const laid = LaidHeading(described_, *LaidField(described_, number));
    if ((like && !headings) || !laid) return pzvAddHeading(painter_, field, like, labelOf(number));
    PZV_SAVEDCONTROL heading = pzvNewText(painter_, std::string(laid->value("text")));
    heading.record.source = std::make_shared<ZVE_CONTROL>(*laid);
    heading.record.name = field.name + "_t";
    heading.place = Shifted(pzvSaidPlace(painter_, *laid), shifts);
    if (headings) headings.applyTo(heading, field);
    if (field.gridColumn) {
        const RECT below = kxDrawGetGobPlace(painter_.surface, field.gob).rect;
        heading.place.rect.left = below.left;
        heading.place.rect.right = below.right;
    }
    pzvMakeRoom(painter_, heading.place);
    pzvSlideBelowOthers(painter_, heading);
    pzvAddControl(painter_, std::move(heading));
}

}  // namespace refit
