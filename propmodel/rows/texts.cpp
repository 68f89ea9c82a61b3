// Texts, group boxes and computed fields.
#include "resources/texts.h"
#include "ascii/ascii.h"
#include "dialogs/columns/expression.h"
#include "painter/object/bands.h"
#include "painter/object/messages.h"
#include "painter/object/modify.h"
#include "propmodel/rows/rows.h"

namespace {

const PZV_PROPERTY kText[] = {
    {"border", 4460},
    {"Alignment", 4461},
    {"Text", 4462, {.take = pzvTakeText}},
    {"Height.AutoSize", 4463},
};

const PZV_PROPERTY kGroupBox[] = {
    {"border", 4520},
    {"Text", 4521, {.take = pzvTakeText}},
    {"RightToLeft", 4525},
};

// ---- Computed fields ----

// A format is for values of one type.
bool TakeExpression(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(item.painter);
    request.text = value;
    if (ascii::trimmed(value).empty()) return pzvRefuse(item, texts::kNoExpression);
    if (!zveParseExpression(request)) return pzvRefuseFor(item, request.error);
    const int typeBefore = item.control->resultType;
    if (!pzvStore(item, row, value)) return false;
    if (item.control->resultType != typeBefore) pzvStoreInControl(item, "format", "[General]");
    return true;
}

std::optional<std::string> EditExpression(const PZV_ITEM& item, HWND owner) {
    const PZV_PAINTER& painter = item.painter;
    const HGOB gob = item.control->gob;
    return pzvExpressionDialog(
        painter, owner,
        {.text = std::string(item.control->value("expression")),
         .functionsFor = pzvGroupNumberOf(painter, kxDrawGetGobPlace(painter.surface, gob).section),
         .field = item.control->name});
}

void ListFormats(const PZV_ITEM& item, IKX_ChoiceList& list) {
    pzvListFormats(item, item.control->resultType, std::string(item.control->value("format")), list);
}
std::string TellSample(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return pzvSampleOf(std::string(item.control->value("format")), item.control->resultType);
}

const PZV_PROPERTY kCompute[] = {
    {"Alignment", 4540},
    {"Height.AutoSize", 4541},
    {"border", 4542},
    {"Expression", 4544, {.take = TakeExpression, .press = EditExpression}},
    {"Format", 4543, {.choices = ListFormats}},
    {"SampleFormat", 4545, {.tell = TellSample}},
};

}  // namespace

PZV_PROPERTIES pzvTextProperties() {
    return kText;
}
PZV_PROPERTIES pzvGroupBoxProperties() {
    return kGroupBox;
}
PZV_PROPERTIES pzvComputeProperties() {
    return kCompute;
}
