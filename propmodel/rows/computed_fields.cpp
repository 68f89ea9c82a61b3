#include "ascii/ascii.h"
#include "dialogs/columns/column_sheet.h"
#include "dialogs/columns/expression.h"
#include "painter/editing/compute_width.h"
#include "painter/editing/new_control.h"
#include "painter/object/bands.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "propmodel/rows/descriptors.h"
#include "propmodel/rows/rows.h"
#include "resources/texts.h"

namespace {

// A format is for values of one type.
bool SetExpression(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(item.painter);
    std::string expression = value;
    if (ascii::trimmed(value).empty()) return pzvRefuse(item, texts::kNoExpression);
    if (!pzvReadExpression(request, expression)) return pzvRefuseFor(item, request.error);
    const int typeBefore = item.control->resultType;
    const SIZE resultBefore = pzvSizeOfResult(item.painter, *item.control);
    if (!pzvStore(item, row, expression)) return false;
    if (item.control->resultType != typeBefore) pzvStoreInControl(item, "format", "[General]");
    if (!item.control->flag("crosstab.repeat") && pzvRepeats(item.painter, expression))
        pzvStoreInControl(item, "crosstab.repeat", "yes");
    pzvWidenWithResult(item.painter, *item.control, resultBefore);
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
    pzvListFormats(item.control->resultType, std::string(item.control->value("format")), list);
}
bool SetFormat(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    return pzvSetFormat(item, row, value, item.control->resultType);
}
std::string TellSample(const PZV_ITEM& item, const PZV_PROPERTY&) {
    return pzvSampleOf(std::string(item.control->value("format")), item.control->resultType);
}

std::optional<std::string> ChooseFormat(const PZV_ITEM& item, HWND owner) {
    const std::string before(item.control->value("format"));
    PZV_COLUMNDRAFT draft{.painter = item.painter, .type = item.control->resultType, .format = before};
    if (!pzvColumnSheet(owner, draft, PZV_COLUMNPAGE::FORMAT) || draft.format == before) return std::nullopt;
    return draft.format;
}

const PZV_PROPERTY kCompute[] = {
    {"Alignment", ALIGNMENT},
    {"Height.AutoSize", SWITCH("Position", "Autosize Height", "yes", "no")},
    {"border", BORDER},
    {"Expression",
     "DataType=string\tGroup=General\tStyle=EditDialog\tLabel=Compute "
     "Expression\tReadOnly=false\tMultiLine=true\tLines=4",
     {.set = SetExpression, .press = EditExpression}},
    {"Format", DISPLAY_FORMAT, {.set = SetFormat, .choices = ListFormats, .press = ChooseFormat}},
    {"SampleFormat", SAMPLE, {.isForOne = true, .tell = TellSample}},
};

}  // namespace

PZV_PROPERTIES pzvComputeProperties() {
    return kCompute;
}
