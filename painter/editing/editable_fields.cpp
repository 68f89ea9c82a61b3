#include "painter/editing/editable_fields.h"

#include <algorithm>

#include "engine/iterator/tab_stop.h"
#include "newobject/newobject.h"
#include "painter/editing/edit.h"
#include "painter/parts/columns.h"

namespace {

using zve::Element;

bool HasSeveralLines(const PZV_PAINTER& painter, const PZV_CONTROL& field) {
    constexpr int kLeastToScroll = 2;
    int line = 0, width = 0;
    kxDrawTextSize(painter.surface, "A",
                   kxDrawGetTextFont(painter.surface, pzvColumnField(painter, field.gob)), &line, &width);
    const RECT rect = kxDrawGetGobPlace(painter.surface, field.gob).rect;
    return rect.bottom - rect.top > kLeastToScroll * line;
}

// False when the person said that the field is only shown.
bool Open(const PZV_PAINTER& painter, const PZV_CONTROL& control, bool alsoToRead, Element& source) {
    const PZV_TABLECOLUMN& column =
        *std::ranges::find(painter.object->table.columns, control.number("id"), &PZV_TABLECOLUMN::number);
    const ZVE_NEWCOLUMN described{column.name, column.type, column.length, column.decimals};
    return source.number("tabsequence") == 0 &&
           (!source.flag("edit.displayonly") ||
            (alsoToRead && zveTypeInto(source, described, HasSeveralLines(painter, control))));
}

// There is no order among those of a text.
void FollowInRichText(PZV_PAINTER& painter, const std::map<int, bool>& canBeSaved) {
    pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        for (Element& field : object.elements) {
            const auto opened = canBeSaved.find(static_cast<int>(field.number("id")));
            if (field.section == zve::Section::COLUMN && opened != canBeSaved.end())
                field.set("tabsequence", opened->second ? "1" : "0");
        }
    });
}

}  // namespace

void pzvFollowUpdates(PZV_PAINTER& painter, const std::map<int, bool>& canBeSaved, bool alsoToRead) {
    if (painter.style() == PZV_STYLE::RICHTEXT) return FollowInRichText(painter, canBeSaved);
    constexpr int kStep = 10;
    std::map<int, std::vector<const PZV_CONTROL*>> fields;  // in the order in which a new object has them
    int last = 0;
    for (const auto& [id, control] : painter.controls) {
        if (control->kind != PZV_KIND::COLUMN) continue;
        fields[control->number("id")].push_back(control.get());
        if (const int place = control->number("tabsequence"); place != kNoTabStop)
            last = std::max(last, place);
    }
    for (const auto& [number, isOpened] : canBeSaved)
        for (const PZV_CONTROL* control : fields[number]) {
            PZV_SAVEDCONTROL field = pzvSaveControl(painter, *control);
            Element source = *field.record.source;
            if (isOpened ? !Open(painter, *control, alsoToRead, source) : source.number("tabsequence") == 0)
                continue;
            source.set("tabsequence", std::to_string(isOpened ? last += kStep : 0));
            field.record.source = std::make_shared<const ZVE_CONTROL>(std::move(source));
            pzvPlaceControl(painter, field);
        }
}
