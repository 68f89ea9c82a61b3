// Labels: what they measure, and how they lie on their paper.
#include "painter/editing/labels.h"
#include "propmodel/rows/descriptors.h"
#include "propmodel/rows/rows.h"

namespace {

void FitDetail(const PZV_ITEM& item) {
    pzvFitDetailToLabel(item.painter);
}
void CutFields(const PZV_ITEM& item) {
    pzvCutFieldsAtLabel(item.painter);
}
void FitLabel(const PZV_ITEM& item) {
    FitDetail(item);
    CutFields(item);
}

void ListStocks(const PZV_ITEM&, IKX_ChoiceList& list) {
    for (const std::string& stock : pzvLabelStocks()) list.AddItem(stock, false);
}

// A stock has a unit of its own.
bool SetStock(const PZV_ITEM& item, const PZV_PROPERTY&, const std::string& name) {
    PZV_LABELSPEC stock = pzvReadLabelStock(name);
    stock.stock = name;
    pzvGiveLabels(item.painter, stock);
    return true;
}

std::optional<std::string> OpenLabels(const PZV_ITEM& item, HWND owner) {
    const PZV_LABELSPEC before = pzvLabelSpecOf(item.painter);
    PZV_LABELSPEC labels = before;
    if (pzvEditLabelSpec(owner, labels) && labels != before) pzvSetLabels(item.painter, labels);
    return std::nullopt;
}

const PZV_PROPERTY kLabel[] = {
    {"redoLabel.Name",
     "DataType=String\tDivider=Label ZV\tGroup=General\tOrder=5\tStyle=SingleChoice\tLabel=Predefined Label",
     {.engineName = "label.name",
      .set = SetStock,
      .follow = FitLabel,
      .choices = ListStocks,
      .press = OpenLabels}},
    {"Label.Height",
     "DataType=Decimal\tDivider= "
     "Label\tGroup=General\tOrder=6\tStyle=EditText\tLabel=Height\tMin=0\tMax=32767",
     {.tell = pzvTellMeasure, .set = pzvSetMeasure, .follow = FitDetail}},
    {"Label.Width",
     "DataType=Decimal\tGroup=General\tOrder=7\tStyle=EditText\tLabel=Width\tMin=0\tMax=32767",
     {.tell = pzvTellMeasure, .set = pzvSetMeasure, .follow = CutFields}},
    {"Label.Columns", NUMBER("General", "Labels Across") "\tOrder=8\tMin=1\tMax=32767"},
    {"Label.Rows", NUMBER("General", "Labels Down") "\tOrder=9\tMin=1\tMax=32767"},
    {"Label.Sheet", CHOICE("General", "Paper", "Sheet fed (yes)|Continuous (no)",
                           "yes|no") "\tDivider=Arrangement\tOrder=10"},
    {"Label.TopDown",
     CHOICE("General", "Arrange", "Top To Bottom (yes)|Left To Right (no)", "yes|no") "\tOrder=11"},
    {"Label.Columns.Spacing",
     "DataType=Decimal\tGroup=General\tOrder=16\tStyle=EditText\tLabel=Between Columns\tMin=0\tMax=32767",
     {.tell = pzvTellMeasure, .set = pzvSetMeasure}},
    {"Label.Rows.Spacing",
     "DataType=Decimal\tGroup=General\tOrder=17\tStyle=EditText\tLabel=Between Rows\tMin=0\tMax=32767",
     {.tell = pzvTellMeasure, .set = pzvSetMeasure}},
};

}  // namespace

PZV_PROPERTIES pzvLabelProperties() {
    return kLabel;
}
