#include "dialogs/presentation/graph_data.h"

#include <algorithm>
#include <cctype>

#include "ascii/ascii.h"
#include "dialogs/form/expressions.h"
#include "dialogs/form/form.h"
#include "dialogs/presentation/graph_samples.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace {

using enum graph_data::Id;

constexpr DialogControl kData[] = {
    dialog::label("&Rows:").at(0, 0),
    dialog::comboBox(kRows).at(0, 1).size(30),
    dialog::label("&Category:").at(1, 0),
    dialog::comboBox(kCategory, CBS_DROPDOWN).at(1, 1),
    dialog::label("&Value:").at(2, 0),
    dialog::comboBox(kValue, CBS_DROPDOWN).at(2, 1),
    dialog::check(kUsesSeries, "&Series").at(3, 0),
    dialog::comboBox(kSeries, CBS_DROPDOWN).at(3, 1),
};
constexpr DialogControl kTypeList[] = {
    dialog::label("T&ype:").at(0, 0),
    graphs::TypeListControl(kType).at(1, 0),
};
constexpr DialogControl kPicture[] = {dialog::control("STATIC", kSample, "", SS_BITMAP).at(0, 0)};
constexpr DialogControl kControls[] = {
    dialog::panel(kTypeList).at(0, 0, 2, 1),
    dialog::panel(kData).at(0, 1),
    dialog::group("Sample Graph", kPicture).at(1, 1),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel()};
constexpr DialogTemplate kLayout{"Graph Data", kControls, kButtons};

struct Entered {
    int range = 0;
    std::string category;
    std::string values;
    std::string series;
    bool usesSeries = false;
};
constexpr forms::Field<Entered> kFields[] = {
    {forms::Choice{kRows}, &Entered::range},  {forms::Word{kCategory}, &Entered::category},
    {forms::Word{kValue}, &Entered::values},  {forms::Check{kUsesSeries}, &Entered::usesSeries},
    {forms::Word{kSeries}, &Entered::series},
};

class GraphData {
  public:
    GraphData(const PZV_PAINTER& painter, const ZVE_GRAPH& look, const PZV_GRAPHDATA& data)
        : painter_(painter), sample_(look), type_(pzvGraphTypeOf(data.type)) {
        entered_ = {data.range, data.category, data.values, data.series, !data.series.empty()};
        sample_.title = "Sample Graph";
        sample_.axes[kCategoryAxis].label = "Category";
        sample_.axes[kValuesAxis].label = "Value";
    }

    std::optional<PZV_GRAPHDATA> run() {
        const forms::Form<Entered> form{
            .fields = kFields,
            .open = [this](const forms::Place& place, Entered&) { open(place.dialog); },
            .refuse = [this](HWND dialog, Entered& entered) { return refuse(dialog, entered); },
            .used = [this](HWND dialog, Entered& entered, int control,
                           unsigned) { return use(dialog, entered, control); },
        };
        if (!forms::EditInDialog(kLayout, form, painter_.designWindow, entered_)) return std::nullopt;
        return PZV_GRAPHDATA{pzvGraphTypeCode(type_), entered_.range, entered_.category, entered_.values,
                             entered_.usesSeries ? entered_.series : ""};
    }

  private:
    void open(HWND dialog) {
        const PZV_OBJECTDEF& object = *painter_.object;
        forms::AddChoice(dialog, kRows, "All", 0);
        for (int group = 1; group <= static_cast<int>(object.groups.size()); ++group)
            forms::AddChoice(dialog, kRows, "Group " + std::to_string(group), group);
        forms::AddChoice(dialog, kRows, LoadString(zvResources(), texts::kPageWord), -1);
        EnableWindow(GetDlgItem(dialog, kRows), painter_.style() != PZV_STYLE::GRAPH);
        const std::vector<std::string> columns = pzvGraphColumns(painter_);
        forms::FillWords(dialog, kCategory, columns);
        forms::FillWords(dialog, kSeries, columns);
        forms::FillWords(dialog, kValue, pzvGraphValues(painter_));
        types_.open(dialog, kType, type_);
        show(dialog, entered_.usesSeries);
    }

    void show(HWND dialog, bool usesSeries) {
        constexpr SIZE kSize{340, 230};
        EnableWindow(GetDlgItem(dialog, kSeries), usesSeries);
        zveGraphSetType(sample_, type_);
        zveGraphUseSeries(sample_, usesSeries);
        picture_.show(dialog, kSample, sample_, kSize);
    }

    bool use(HWND dialog, Entered& entered, int control) {
        if (control != kType && control != kUsesSeries) return false;
        type_ = types_.chosen().value_or(type_);
        if (!entered.usesSeries) entered.series.clear();
        show(dialog, entered.usesSeries);
        return control == kUsesSeries;
    }

    // A graph without data, or with what the engine can't read, would show nothing.
    int refuse(HWND dialog, Entered& entered) const {
        const struct {
            int control;
            std::string& text;
            bool isNeeded;
        } expressions[] = {{kCategory, entered.category, true},
                           {kValue, entered.values, true},
                           {kSeries, entered.series, entered.usesSeries}};
        for (const auto& [control, text, isNeeded] : expressions) {
            if (!isNeeded) continue;
            PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter_);
            const PZV_CHECKED checked = pzvCheckExpression(painter_, request, text, dialog, PZV_CHECK::LIST);
            if (checked == PZV_CHECKED::BLANK)
                pzvMessageFromId(painter_, dialog, MB_ICONHAND, texts::kDataDefinitionRequired);
            if (checked != PZV_CHECKED::VALID) return control;
        }
        return 0;
    }

    const PZV_PAINTER& painter_;
    ZVE_GRAPH sample_;
    int type_;  // as the engine numbers it
    Entered entered_;
    graphs::TypeList types_;
    graphs::Sample picture_;
};

// A column without a name is called by its number.
std::string ReferenceTo(const PZV_TABLECOLUMN& column) {
    const bool isNumbered = !column.name.empty() && ascii::isDigit(column.name[0]);
    return isNumbered ? "#" + column.name.substr(0, column.name.find('=')) : column.name;
}

// The control that shows a column of a crosstab once for each of its column values; null for any other
// column.
const PZV_CONTROL* RepeatedOf(const PZV_PAINTER& painter, const PZV_TABLECOLUMN& column) {
    const auto found = std::ranges::find_if(painter.controls, [&](const auto& entry) {
        const PZV_CONTROL& control = *entry.second;
        return control.kind == PZV_KIND::COLUMN && control.flag("crosstab.repeat") &&
               control.number("id") == column.number;
    });
    return found == painter.controls.end() ? nullptr : found->second.get();
}

}  // namespace

std::optional<PZV_GRAPHDATA> pzvGraphDataDialog(const PZV_PAINTER& painter, const ZVE_GRAPH& look,
                                                PZV_GRAPHDATA data) {
    return GraphData(painter, look, data).run();
}

std::vector<std::string> pzvGraphColumns(const PZV_PAINTER& painter) {
    std::vector<std::string> texts;
    for (const PZV_TABLECOLUMN& column : painter.object->table.columns)
        if (!RepeatedOf(painter, column)) texts.push_back(ReferenceTo(column));
    return texts;
}

std::vector<std::string> pzvGraphValues(const PZV_PAINTER& painter) {
    std::vector<std::string> texts;
    for (const PZV_TABLECOLUMN& column : painter.object->table.columns) {
        const PZV_CONTROL* repeated = RepeatedOf(painter, column);
        if (repeated && !repeated->gridColumn) continue;  // it heads others, and has no values
        const bool isNumber = zve::isNumeric(static_cast<zve::Type>(column.type));
        texts.push_back(ReferenceTo(column));
        texts.push_back((isNumber ? "sum(" : "count(") + ReferenceTo(column) + " for graph)");
    }
    return texts;
}
