#include "painter/editing/new_control.h"

#include <algorithm>
#include <limits>

#include "engine/iterator/tab_stop.h"
#include "newobject/newobject.h"
#include "painter/object/band_places.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "painter/object/shown_objects.h"
#include "painter/parts/columns.h"
#include "painter/parts/design.h"
#include "painter/parts/kinds.h"
#include "resources/texts.h"
#include "runtime/runtime.h"

namespace {

constexpr int kUnnamedRow = 0;
constexpr SIZE kSmall{30, 30};

// A control under construction: its element, and its defaults.
class Draft {
  public:
    Draft(const PZV_PAINTER& painter, PZV_KIND kind)
        : painter_(painter), element_(pzvFindKind(kind)->section), groups_(pzvControlKindGroups(kind)) {
        control_.kind = kind;
    }

    Draft& set(zve::PropertyId property, std::string value) {
        element_.set(property, std::move(value));
        return *this;
    }
    Draft& set(zve::PropertyId property, int value) { return set(property, std::to_string(value)); }
    Draft& border() { return set("border", painter_.defaults.borders.at(Index(groups_.border))); }
    Draft& color() { return setColor("color", foreground()); }
    Draft& background() { return background(painter_.defaults.backgroundColors.at(Index(groups_.color))); }
    Draft& background(DWORD color) {
        set("background.mode", pzvBackgroundMode(color, {}));
        return setColor("background.color", color);
    }
    Draft& pen(DWORD color) {
        constexpr int kSolid = 0;
        constexpr int kNone = 5;
        set("pen.style", color & COLORNUMBER_TRANSPARENT ? kNone : kSolid);
        set("pen.width", kxDrawGetPXtoLX(painter_.surface, 1));
        return setColor("pen.color", color);
    }
    Draft& brush(DWORD color) {
        constexpr int kSolid = 6;
        constexpr int kNone = 7;
        set("brush.hatch", color & COLORNUMBER_TRANSPARENT ? kNone : kSolid);
        return setColor("brush.color", color);
    }
    Draft& font() {
        const PZV_TEXTSTYLE& text = painter_.text;
        set("font.face", text.face).set("font.height", text.height).set("font.weight", weight());
        if (text.italic) set("font.italic", "1");
        if (text.underline) set("font.underline", "1");
        return set("font.family", text.pitchAndFamily >> 4)
            .set("font.pitch", text.pitchAndFamily & kPitch)
            .set("font.charset", text.charset);
    }

    ZVE_CONTROL& element() { return element_; }
    DWORD foreground() const { return painter_.defaults.textColors.at(Index(groups_.color)); }
    DWORD backgroundColor() const { return painter_.defaults.backgroundColors.at(Index(groups_.color)); }

    // Pixels.
    SIZE sizeOf(std::string_view text) const {
        const PZV_TEXTSTYLE& style = painter_.text;
        const HATTR font = kxDrawFont(painter_.surface, style.height, 0, weight(), style.italic,
                                      style.underline, false, style.charset, style.pitchAndFamily & kPitch,
                                      style.pitchAndFamily >> 4, style.face, true);
        int height = 0;
        int width = 0;
        kxDrawTextSize(painter_.surface, text, font, &height, &width);
        constexpr int kRoundedAway = 1;
        return {kxDrawGetLXtoPX(painter_.surface, width) + kRoundedAway,
                kxDrawGetLYtoPY(painter_.surface, height) + kRoundedAway};
    }

    PZV_SAVEDCONTROL sized(SIZE size) {
        set("visible", "1");
        control_.source = std::make_shared<ZVE_CONTROL>(std::move(element_));
        return {control_, {.section = painter_.object->detail, .rect = {0, 0, size.cx, size.cy}}};
    }

  private:
    static constexpr int kPitch = 3;
    static std::size_t Index(int group) { return static_cast<std::size_t>(group); }
    int weight() const { return painter_.text.bold ? 700 : 400; }
    Draft& setColor(zve::PropertyId property, DWORD color) { return set(property, std::to_string(color)); }

    const PZV_PAINTER& painter_;
    ZVE_CONTROL element_;
    PZV_KINDGROUPS groups_;
    PZV_CONTROL control_;
};

// The next column that Tab reaches; none while Tab reaches no column at all.
int NextTabSequence(const PZV_PAINTER& painter) {
    constexpr int kStep = 10;
    int last = 0;
    for (const auto& [id, control] : painter.controls)
        if (control->kind == PZV_KIND::COLUMN && control->number("tabsequence") != kNoTabStop)
            last = std::max(last, control->number("tabsequence"));
    return last ? last + kStep : 0;
}

constexpr int kUsualLength = 8;

std::int64_t WidthOfLetters(const Draft& draft, std::int64_t count) {
    constexpr std::string_view kLetters = "abcdefghijklmnopqrstuvwxyz";
    return draft.sizeOf(kLetters).cx * count / static_cast<int>(kLetters.size());
}

int ColumnWidth(const Draft& draft, const PZV_TABLECOLUMN& column) {
    const std::int64_t width = WidthOfLetters(draft, column.length ? column.length : kUsualLength);
    return static_cast<int>(std::min<std::int64_t>(width, GetSystemMetrics(SM_CXSCREEN) * 3 / 4));
}

constexpr int kBesideSeparator = 2;

void FillGridColumn(HWND surface, HGRIDCOLUMN column, RECT& rect) {
    int left = 0;
    int width = 0;
    if (!kxDrawColumnPosition(surface, column, &left, &width)) return;
    const int begin = kxDrawGetLXtoPX(surface, left);
    rect.left = begin + kBesideSeparator;
    rect.right = std::max(rect.left + 1, begin + kxDrawGetLXtoPX(surface, width) - 1);
}

// Above and below the detail a column stands where its like stands in the detail.
void StandBelowOrAbove(const PZV_PAINTER& painter, PZV_SAVEDCONTROL& field) {
    const HGRIDCOLUMN column =
        kxDrawColumnGet(painter.surface, kxDrawGetPXtoLX(painter.surface, field.place.rect.left));
    for (const auto& [id, control] : painter.controls)
        if (column && control->gridColumn == column && control->kind == PZV_KIND::COLUMN) {
            const RECT rect = kxDrawGetGobPlace(painter.surface, control->gob).rect;
            field.place.rect.left = rect.left;
            field.place.rect.right = rect.right;
        }
}

const PZV_CONTROL* HeadingOf(const PZV_PAINTER& painter, const PZV_CONTROL& field) {
    const RECT below = kxDrawGetGobPlace(painter.surface, field.gob).rect;
    for (const auto& [id, control] : painter.controls) {
        if (control->kind != PZV_KIND::TEXT) continue;
        const auto [section, rect, order] = kxDrawGetGobPlace(painter.surface, control->gob);
        if (section == painter.object->headers.back() && rect.left < below.right && rect.right > below.left)
            return control.get();
    }
    return nullptr;
}

}  // namespace

PZV_SAVEDCONTROL pzvNewText(const PZV_PAINTER& painter, const std::string& text) {
    Draft draft(painter, PZV_KIND::TEXT);
    draft.set("alignment", painter.text.alignment).set("text", text);
    return draft.border().color().font().background().sized(draft.sizeOf(text));
}

PZV_SAVEDCONTROL pzvNewColumn(const PZV_PAINTER& painter, int number, int rowInDetail) {
    Draft draft(painter, PZV_KIND::COLUMN);
    draft.set("id", number).set("alignment", 0).set("tabsequence", NextTabSequence(painter));
    if (rowInDetail != kUnnamedRow) draft.set("row_in_detail", rowInDetail);
    draft.border().color().set("format", "[general]");
    draft.set("edit.limit", 0).set("edit.case", "any").set("edit.autoselect", "yes").font().background();
    const PZV_TABLECOLUMN& column =
        *std::ranges::find(painter.object->table.columns, number, &PZV_TABLECOLUMN::number);
    PZV_SAVEDCONTROL made = draft.sized({ColumnWidth(draft, column), draft.sizeOf("A").cy});
    if (rowInDetail != kUnnamedRow && pzvBeginsName(column.name))
        made.record.name = column.name + "_" + std::to_string(rowInDetail);
    return made;
}

bool pzvRepeats(const PZV_PAINTER& painter, const std::string& expression) {
    return painter.style() == PZV_STYLE::CROSSTAB &&
           zveRepeatsInCrosstab(*pzvWrittenObject(painter), expression);
}

PZV_SAVEDCONTROL pzvNewCompute(const PZV_PAINTER& painter, const std::string& expression,
                               std::string_view sample) {
    Draft draft(painter, PZV_KIND::COMPUTE);
    const bool isNumber = zve::isNumeric(zve::Type(pzvExpressionType(painter, expression)));
    draft.set("alignment", isNumber ? 1 : 0).set("expression", expression).border().color();
    if (pzvRepeats(painter, expression)) draft.set("crosstab.repeat", "yes");
    draft.set("format", "[general]").font().background();
    return draft.sized(draft.sizeOf(sample));
}

std::string pzvPageExpression(const std::string& page, const std::string& count) {
    return "'" + pzvFormatFromId(texts::kPageWord) + " ' + " + page + " + ' " +
           pzvFormatFromId(texts::kOfWord) + " ' + " + count;
}

namespace {

PZV_SAVEDCONTROL Named(PZV_PAINTER& painter, PZV_NAMEKIND kind, PZV_SAVEDCONTROL made) {
    made.record.name = pzvNewName(painter, kind);
    return made;
}

}  // namespace

PZV_SAVEDCONTROL pzvNewToday(PZV_PAINTER& painter) {
    return Named(painter, PZV_NAMEKIND::DATE, pzvNewCompute(painter, "today()", "10/15/1955"));
}

PZV_SAVEDCONTROL pzvNewPageNumber(PZV_PAINTER& painter) {
    return Named(painter, PZV_NAMEKIND::PAGE,
                 pzvNewCompute(painter, pzvPageExpression(), pzvPageExpression("999", "999")));
}

int pzvUsualWidth(const PZV_PAINTER& painter) {
    return static_cast<int>(WidthOfLetters(Draft(painter, PZV_KIND::COMPUTE), kUsualLength));
}

PZV_SAVEDCONTROL pzvNewButton(const PZV_PAINTER& painter) {
    Draft draft(painter, PZV_KIND::BUTTON);
    draft.set("text", "none").set("action", 0).color().font().background();
    return draft.sized({70, 30});
}

PZV_SAVEDCONTROL pzvNewGroupBox(PZV_PAINTER& painter) {
    constexpr int kFrames[] = {2, 5, 6};  // the border styles that frame a group
    int& border = painter.defaults.borders[0];
    if (std::ranges::find(kFrames, border) == std::end(kFrames)) border = kFrames[0];
    Draft draft(painter, PZV_KIND::GROUPBOX);
    return draft.set("text", "none").border().color().font().background().sized({150, 100});
}

PZV_SAVEDCONTROL pzvNewLine(const PZV_PAINTER& painter) {
    Draft draft(painter, PZV_KIND::LINE);
    return draft.pen(draft.foreground()).background().sized({kSmall.cx, 0});
}

PZV_SAVEDCONTROL pzvNewShape(const PZV_PAINTER& painter, PZV_KIND kind) {
    Draft draft(painter, kind);
    draft.brush(draft.foreground()).pen(draft.backgroundColor()).background(draft.foreground());
    if (kind == PZV_KIND::ROUNDRECTANGLE) draft.set("ellipseheight", 36).set("ellipsewidth", 40);
    return draft.sized(kSmall);
}

PZV_SAVEDCONTROL pzvNewPicture(const PZV_PAINTER& painter, const std::string& file) {
    return Draft(painter, PZV_KIND::BITMAP).set("filename", file).border().sized(kSmall);
}

PZV_SAVEDCONTROL pzvNewGraph(const PZV_PAINTER& painter) {
    Draft text(painter, PZV_KIND::TEXT);
    Draft graph(painter, PZV_KIND::GRAPH);
    zveDressGraph(graph.element(), text.color().font().element());
    const std::string color = std::to_string(graph.foreground());
    return graph.set("color", color)
        .set("backcolor", std::to_string(graph.backgroundColor()))
        .set("resizeable", "1")
        .set("moveable", "1")
        .border()
        .sized({90, 90});
}

PZV_SAVEDCONTROL pzvNewReport(const PZV_PAINTER& painter, const std::string& entry) {
    Draft draft(painter, PZV_KIND::REPORT);
    draft.set("dataobject", entry).border();
    const PZV_COMPILED object(zveCreateFromLibrary(pzvLibrariesFor(painter), entry));
    if (!object) return draft.sized(kSmall);
    pzvArrangeAsReport(*object, draft.element());
    return draft.sized(pzvSizeAsReport(*object));
}

PZV_SAVEDCONTROL pzvNewOle(const PZV_PAINTER& painter) {
    Draft draft(painter, PZV_KIND::OLE);
    zveDressOle(draft.element());
    PZV_SAVEDCONTROL made = draft.border().sized({200, 150});
    made.place.section = SECTION_FOREGROUND;
    return made;
}

PZV_SAVEDCONTROL pzvNewBlob(const PZV_PAINTER& painter, const PZV_LARGEOBJECT& object) {
    Draft draft(painter, PZV_KIND::TABLEBLOB);
    draft.set("table", object.table).set("keyclause", object.keyClause);
    draft.set("template", object.fileTemplate).set("oleclass", object.oleClass);
    return draft.set("clientname", object.clientNameExpression).border().sized(kSmall);
}

bool pzvMakesGridColumn(const PZV_PAINTER& painter, const PZV_SAVEDCONTROL& control) {
    const bool isField = control.record.kind == PZV_KIND::COLUMN || control.record.kind == PZV_KIND::COMPUTE;
    return isField && pzvHasGrid(painter) && control.place.section == painter.object->detail;
}

void pzvMakeGridColumn(const PZV_PAINTER& painter, PZV_SAVEDCONTROL& field) {
    const HWND surface = painter.surface;
    const RECT& rect = field.place.rect;
    const int x = kxDrawGetPXtoLX(surface, rect.left);
    const int width = kxDrawGetPXtoLX(surface, rect.right - rect.left + kBesideSeparator);
    field.record.gridColumn = kxDrawColumn(surface, x, x + width, width);
}

void pzvStandInGridColumn(const PZV_PAINTER& painter, PZV_SAVEDCONTROL& field) {
    if (field.record.gridColumn)
        FillGridColumn(painter.surface, field.record.gridColumn, field.place.rect);
    else
        StandBelowOrAbove(painter, field);
}

void pzvSlideBelowOthers(const PZV_PAINTER& painter, PZV_SAVEDCONTROL& added) {
    if (added.record.slidesUp() != PZV_SLIDEUP::NO) return;
    const auto isField = [](PZV_KIND kind) { return kind == PZV_KIND::COLUMN || kind == PZV_KIND::COMPUTE; };
    const auto isText = [&](PZV_KIND kind) { return kind == PZV_KIND::TEXT || isField(kind); };
    const PZV_KIND kind = added.record.kind;
    const bool isOnLabel = painter.style() == PZV_STYLE::LABEL;
    // A label can't grow: a picture at its foot would take the room for a long name's second line.
    if (isOnLabel && !isText(kind)) return;
    std::vector<RECT> still;                         // texts that stay where they are
    int firstEnd = std::numeric_limits<int>::max();  // of what grows or slides
    for (const auto& [id, control] : painter.controls) {
        const KXDRAW_PLACE place = kxDrawGetGobPlace(painter.surface, control->gob);
        if (place.section != added.place.section) continue;
        const RECT rect = OrderedRect(place.rect);
        const bool slides = control->slidesUp() != PZV_SLIDEUP::NO;
        if (slides || control->flag("height.autosize")) firstEnd = std::min<int>(firstEnd, rect.bottom);
        if (!slides && isText(control->kind)) still.push_back(rect);
    }
    const RECT own = OrderedRect(added.place.rect);
    const auto isBeside = [&](const RECT& rect) {
        return rect.top >= firstEnd && rect.top < own.bottom && own.top < rect.bottom;
    };
    if (own.top < firstEnd || std::ranges::any_of(still, isBeside)) return;
    added.set("slideup", "allabove");
    // Its empty lines leave no gap; elsewhere an empty field shows where to type.
    if (isOnLabel && isField(kind)) added.set("height.autosize", "yes");
}

PZV_CONTROL* pzvAddControl(PZV_PAINTER& painter, PZV_SAVEDCONTROL added) {
    added.record.id = 0;
    added.record.gob = nullptr;
    added.place.order = 0;
    const int column = added.record.kind == PZV_KIND::COLUMN ? added.record.number("id") : 0;
    const bool isFree = pzvValidateName(painter, added.record.name, true, column);
    added.rename(isFree ? added.record.name : "");
    if (pzvMakesGridColumn(painter, added) && !added.record.gridColumn) pzvMakeGridColumn(painter, added);
    if (added.record.gridColumn || (added.record.kind == PZV_KIND::COLUMN && pzvHasGrid(painter)))
        pzvStandInGridColumn(painter, added);
    return pzvPlaceControl(painter, added);
}

void pzvFillGridColumn(const PZV_PAINTER& painter, RECT& rect) {
    const HWND surface = painter.surface;
    RECT filled = rect;
    FillGridColumn(surface, kxDrawColumnGet(surface, kxDrawGetPXtoLX(surface, rect.left)), filled);
    if (rect.left <= filled.right) rect = filled;  // and not behind the last one
}

void pzvAddHeading(PZV_PAINTER& painter, const PZV_CONTROL& field, const PZV_CONTROL* like,
                   std::string text) {
    const PZV_TABLECOLUMN* column = pzvTableColumnOf(painter, field);
    if (!field.gridColumn || !column || painter.object->headers.empty()) return;
    if (text.empty()) text = pzvAsTitle(column->name.substr(column->name.find('=') + 1));
    PZV_SAVEDCONTROL heading = pzvNewText(painter, text);
    heading.place.section = painter.object->headers.back();
    const RECT below = kxDrawGetGobPlace(painter.surface, field.gob).rect;
    OffsetRect(&heading.place.rect, below.left, 1);
    if (const PZV_CONTROL* other = like ? HeadingOf(painter, *like) : nullptr) {
        const RECT rect = kxDrawGetGobPlace(painter.surface, other->gob).rect;
        pzvCopyLooks(heading, *other);
        heading.place.rect = {below.left, rect.top, below.right, rect.bottom};
    }
    heading.set("alignment", std::string(field.value("alignment")));
    if (!field.name.empty()) heading.record.name = field.name + "_t";
    pzvAddControl(painter, heading);
}

int pzvWidthOfHeading(const PZV_PAINTER& painter, const PZV_CONTROL& like, const std::string& text) {
    constexpr int kRoom = 4;
    const PZV_CONTROL* const other = painter.object->headers.empty() ? nullptr : HeadingOf(painter, like);
    if (!other) return 0;
    int height = 0, width = 0;
    kxDrawTextSize(painter.surface, text, kxDrawGetTextFont(painter.surface, other->gob), &height, &width);
    const RECT rect = kxDrawGetGobPlace(painter.surface, other->gob).rect;
    const bool hasLines = rect.bottom - rect.top >= 2 * kxDrawGetLYtoPY(painter.surface, height);
    return hasLines ? 0 : kxDrawGetLXtoPX(painter.surface, width) + kRoom;
}

void pzvMakeRoom(const PZV_PAINTER& painter, const KXDRAW_PLACE& place) {
    constexpr int kBelow = 4;
    for (const KXDRAW_BANDPLACE& band : kxDrawGetSectionPlaces(painter.surface))
        if (const int missing = std::max(place.rect.top, place.rect.bottom) - (band.end - band.top);
            band.section == place.section && missing > 0)
            kxDrawSectionSize(painter.surface, band.section, missing + kBelow);
}

void pzvCopyLooks(PZV_SAVEDCONTROL& control, const PZV_CONTROL& like) {
    constexpr zve::PropertyId kLooks[] = {
        "font.face",    "font.height",     "font.weight",     "font.family",        "font.pitch",
        "font.charset", "font.italic",     "font.underline",  "font.strikethrough", "border",
        "color",        "background.mode", "background.color"};
    for (const zve::PropertyId property : kLooks)
        control.setWhereItFits(property, std::string(like.value(property)));
}
