// Controls that are made of a text, or look like one: texts, group boxes, buttons, computed fields, columns
// and what stands for a large object.
#include "painter/load/attributes.h"
#include "painter/load/context.h"
#include "painter/parts/columns.h"

namespace {

constexpr int kWordWrapped = 0;
constexpr int kSingleLine = 1;
constexpr int kCentred = 2;
constexpr int kNoTabStop = 32766;

template <class Attributes>
PZV_TEXTLOOK LookOf(const Attributes& attributes) {
    const ZVE_FONT& font = attributes.font;
    PZV_TEXTLOOK look{.border = ExpressionOf(attributes.border),
                      .color = ExpressionOf(attributes.color),
                      .backgroundColor = ExpressionOf(attributes.background.color),
                      .text = {},
                      .alignment = {},
                      .font = {.height = ExpressionOf(font.height),
                               .width = ExpressionOf(font.width),
                               .weight = ExpressionOf(font.weight),
                               .italic = ExpressionOf(font.italic),
                               .underline = ExpressionOf(font.underline),
                               .strikethrough = ExpressionOf(font.strikethrough),
                               .escapement = NumberOf(font.escapement)}};
    if constexpr (requires { attributes.text; }) look.text = ExpressionOf(attributes.text);
    if constexpr (requires { attributes.alignment; }) look.alignment = ExpressionOf(attributes.alignment);
    return look;
}

// A text with a negative size can't be shown; it is left out.
bool HasSize(const ZVE_TEXTUALATTRS& attributes) {
    return attributes.place.width.number() >= 0 && attributes.place.height.number() >= 0;
}

PZV_CONTROL& MakeTextualRecord(PZV_LOADCONTEXT& context, PZV_KIND kind, const ZVE_TEXTUALATTRS& attributes) {
    PZV_CONTROL& record = MakeRecord(context, kind, attributes);
    record.autosizesHeight = attributes.autosizesHeight;
    ReadPlaceExpressions(attributes.place, record);
    return record;
}

DWORD ColorOf(const ZVE_ATTR& color) {
    return static_cast<DWORD>(color.number());
}

DWORD AlignmentAndBorder(int alignment, const ZVE_ATTR& border) {
    return static_cast<DWORD>(
        MAKELONG(static_cast<unsigned>(alignment), static_cast<unsigned>(border.number())));
}

bool StandsInGrid(const PZV_LOADCONTEXT& context) {
    const PZV_OBJECTDEF& object = *context.painter.object;
    const bool isGrid = object.style == PZV_STYLE::GRID || object.style == PZV_STYLE::CROSSTAB;
    return isGrid && context.section == object.detail.section;
}

// Only what the column's own edit style uses is read.
void ReadEditStyle(const ZVE_COLUMNATTRS& attributes, PZV_COLUMNPART& part) {
    const std::uint32_t style = attributes.editStyle;
    part.editStyle = style;
    part.editStyleName = attributes.editStyleName;
    part.limit = attributes.limit;
    if (style & kDropDownChildStyle) {
        part.childObject = attributes.childObjectName;
        part.displayColumn = attributes.displayColumn;
        part.dataColumn = attributes.dataColumn;
        part.childWidthPercent = attributes.childWidthPercent;
        part.childLines = attributes.childLines;
    } else if (style & (kEditStyle | kEditMaskStyle)) {
        part.editFormat = attributes.editFormat;
        part.spinRange = attributes.spinRange;
        part.focusRectangle = attributes.focusRectangle;
    }
    part.imeMode = attributes.imeMode;
}

}  // namespace

void BuildText(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control) {
    const ZVE_TEXTATTRS attributes = zveGetTextAttrs(control);
    if (!HasSize(attributes)) return;
    PZV_CONTROL& record = MakeTextualRecord(context, PZV_KIND::TEXT, attributes);
    record.part = PZV_TEXTPART{LookOf(attributes), HtmlOf(attributes.html)};
    GiveName(context, record, attributes.name);
    const RECT place = PlaceOnSurface(context, attributes.place);
    record.gob = kxDrawText(context.painter.surface, context.section, &record,
                            FontOf(context, attributes.font), BackgroundOf(context, attributes.background),
                            attributes.text.value, ColorOf(attributes.color),
                            AlignmentAndBorder(attributes.alignment.number(), attributes.border), place.left,
                            place.top, place.right, place.bottom, false, kWordWrapped);
}

void BuildGroupBox(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control) {
    const ZVE_GROUPBOXATTRS attributes = zveGetGroupBoxAttrs(control);
    if (!HasSize(attributes)) return;
    PZV_CONTROL& record = MakeTextualRecord(context, PZV_KIND::GROUPBOX, attributes);
    record.part = PZV_GROUPBOXPART{LookOf(attributes), attributes.rightToLeft};
    GiveName(context, record, attributes.name);
    const RECT place = PlaceOnSurface(context, attributes.place);
    record.gob =
        kxDrawGroupBox(context.painter.surface, context.section, &record, FontOf(context, attributes.font),
                       BackgroundOf(context, attributes.background), attributes.text.value,
                       ColorOf(attributes.color), AlignmentAndBorder(0, attributes.border), place.left,
                       place.top, place.right, place.bottom, attributes.rightToLeft);
}

void BuildButton(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control) {
    const ZVE_BUTTONATTRS attributes = zveGetButtonAttrs(control);
    if (!HasSize(attributes)) return;
    PZV_CONTROL& record = MakeTextualRecord(context, PZV_KIND::BUTTON, attributes);
    record.part = PZV_BUTTONPART{.look = LookOf(attributes),
                                 .action = ExpressionOf(attributes.action),
                                 .verticalAlignment = ExpressionOf(attributes.verticalAlignment),
                                 .horizontalAlignment = ExpressionOf(attributes.horizontalAlignment),
                                 .picture = ExpressionOf(attributes.fileName),
                                 .defaultPicture = attributes.defaultPicture,
                                 .suppressEventProcessing = attributes.suppressEventProcessing,
                                 .enabled = attributes.enabled};
    GiveName(context, record, attributes.name);
    const std::string picture(attributes.fileName.value);
    const KXDRAW_BUTTONLOOK look{.action = attributes.action.number(),
                                 .horizontalAlignment = attributes.horizontalAlignment.number(),
                                 .verticalAlignment = attributes.verticalAlignment.number(),
                                 .pictureFile = picture.empty() ? nullptr : picture.c_str(),
                                 .defaultPicture = attributes.defaultPicture,
                                 .suppressEvents = attributes.suppressEventProcessing,
                                 .enabled = attributes.enabled};
    const RECT place = PlaceOnSurface(context, attributes.place);
    record.gob = kxDrawButton(
        context.painter.surface, context.section, &record, FontOf(context, attributes.font),
        BackgroundOf(context, attributes.background), attributes.text.value, ColorOf(attributes.color),
        AlignmentAndBorder(0, attributes.border), place.left, place.top, place.right, place.bottom, look);
}

void BuildCompute(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control) {
    const ZVE_COMPUTEATTRS attributes = zveGetComputeAttrs(context.object, control);
    if (!HasSize(attributes)) return;
    PZV_CONTROL& record = MakeTextualRecord(context, PZV_KIND::COMPUTE, attributes);
    const RECT place = PlaceOnSurface(context, attributes.place);
    const HWND surface = context.painter.surface;
    record.part = PZV_COMPUTEPART{
        .look = LookOf(attributes),
        .expression = std::string(attributes.expression.value),
        .format = TextOf(attributes.format),
        .html = HtmlOf(attributes.html),
        .alignment = attributes.alignment.number(),
        .border = attributes.border.number(),
        .resultType = attributes.resultType,
        .gridColumn = StandsInGrid(context) ? kxDrawColumn(surface, place.left, place.right, 0) : nullptr,
        .crosstabRepeat = attributes.crosstabRepeat};
    GiveName(context, record, attributes.name);
    record.gob = kxDrawText(surface, context.section, &record, FontOf(context, attributes.font),
                            BackgroundOf(context, attributes.background), attributes.expression.value,
                            ColorOf(attributes.color), AlignmentAndBorder(0, attributes.border), place.left,
                            place.top, place.right, place.bottom, false, kSingleLine);
}

void BuildColumn(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control) {
    const ZVE_COLUMNATTRS attributes = zveGetColumnAttrs(control);
    if (!HasSize(attributes)) return;
    PZV_CONTROL& record = MakeTextualRecord(context, PZV_KIND::COLUMN, attributes);
    auto& part = record.as<PZV_COLUMNPART>();
    part.look = LookOf(attributes);
    part.format = TextOf(attributes.format);
    part.html = HtmlOf(attributes.html);
    if (attributes.protect.isSet) part.protect = NumberOf(attributes.protect);
    part.alignment = attributes.alignment.number();
    part.border = attributes.border.number();
    part.columnNumber = SumWithin(attributes.columnNumber, -1);
    part.tabSequence = attributes.tabSequence;
    part.rowInDetail = attributes.rowInDetail;
    ReadEditStyle(attributes, part);
    part.accelerator = std::string(attributes.accelerator);
    part.bitmapName = attributes.bitmapName;
    part.criteriaRequired = attributes.criteriaRequired;
    part.criteriaOverrideEdit = attributes.criteriaOverrideEdit;
    part.crosstabRepeat = attributes.crosstabRepeat;
    part.rightToLeft = attributes.rightToLeft;
    GiveOwnName(context, record, attributes.name);
    pzvCreateColumnGob(context.painter, record,
                       {.band = context.section,
                        .font = FontOf(context, attributes.font),
                        .background = BackgroundOf(context, attributes.background),
                        .textColor = ColorOf(attributes.color),
                        .place = PlaceOnSurface(context, attributes.place)});
    kxDrawSetTabOrder(context.painter.surface, record.gob,
                      part.tabSequence == kNoTabStop ? 0 : part.tabSequence);
}

void BuildTableBlob(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control) {
    const ZVE_TABLEBLOBATTRS attributes = zveGetTableBlobAttrs(context.object, control);
    PZV_CONTROL& record = MakeRecord(context, PZV_KIND::TABLEBLOB, attributes);
    ReadPlaceExpressions(attributes.place, record);
    record.part = PZV_TABLEBLOBPART{.table = std::string(attributes.table),
                                    .dbColumn = std::string(attributes.dbColumn),
                                    .keyClause = std::string(attributes.keyClause),
                                    .templateName = std::string(attributes.templateName),
                                    .clientName = std::string(attributes.clientName),
                                    .oleClass = std::string(attributes.oleClass),
                                    .border = ExpressionOf(attributes.border)};
    GiveName(context, record, attributes.name);
    const HWND surface = context.painter.surface;
    const RECT place = PlaceOnSurface(context, attributes.place);
    record.gob = kxDrawText(surface, context.section, &record, PlaceholderFont(context.painter),
                            kxDrawBkgrnd(surface, 0, RGB(255, 255, 255)), "Blob", RGB(0, 0, 0),
                            AlignmentAndBorder(kCentred, attributes.border), place.left, place.top,
                            place.right, place.bottom, false, kWordWrapped);
}
