#include "dialogs/presentation/graph_data.h"

#include <algorithm>
#include <cctype>

#include "ascii/ascii.h"
#include "dialogs/form/expressions.h"
#include "dialogs/form/form.h"
#include "looks/graph/graph.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace {

enum Id { kSample = 110, kSeries, kCategory, kValue, kRows, kUsesSeries, kType };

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
    dialog::control(WC_LISTVIEW, kType, "",
                    WS_TABSTOP | WS_BORDER | LVS_ICON | LVS_SINGLESEL | LVS_SHOWSELALWAYS)
        .at(1, 0)
        .size(56, 18),
};
constexpr DialogControl kPicture[] = {dialog::control("STATIC", kSample, "", SS_BITMAP).at(0, 0)};
constexpr DialogControl kControls[] = {
    dialog::panel(kTypeList).at(0, 0, 2, 1),
    dialog::panel(kData).at(0, 1),
    dialog::group("Sample Graph", kPicture).at(1, 1),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel()};
constexpr DialogTemplate kLayout{"Graph Data", kControls, kButtons};

// The type as the source numbers it, and as the engine does.
struct Type {
    const char* name;
    int code;
    int type;
};
constexpr Type kTypes[] = {
    {"Area", 1, 0},
    {"Bar", 2, 1},
    {"Column", 7, 6},
    {"Line", 12, 11},
    {"Pie", 13, 12},
    {"Scatter", 14, 13},
    {"3D Area", 15, 15},
    {"3D Bar", 3, 2},
    {"3D Column", 8, 7},
    {"3D Line", 16, 16},
    {"3D Pie", 17, 14},
    {"Stacked Bar", 5, 4},
    {"Stacked Column", 10, 9},
    {"Solid Bar", 4, 3},
    {"Solid Column", 9, 8},
    {"Solid Stacked Bar", 6, 5},
    {"Solid Stacked Column", 11, 10},
};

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
        : painter_(painter), sample_(look) {
        const auto chosen = std::ranges::find(kTypes, data.type, &Type::code);
        if (chosen != std::end(kTypes)) type_ = chosen - kTypes;
        entered_ = {data.range, data.category, data.values, data.series, !data.series.empty()};
        sample_.title = "Sample Graph";
        sample_.axes[kCategoryAxis].label = "Category";
        sample_.axes[kValuesAxis].label = "Value";
    }
    ~GraphData() {
        if (picture_) DeleteObject(picture_);
        if (icons_) ImageList_Destroy(icons_);
    }
    GraphData(const GraphData&) = delete;
    GraphData& operator=(const GraphData&) = delete;

    std::optional<PZV_GRAPHDATA> run() {
        const forms::Form<Entered> form{
            .fields = kFields,
            .open = [this](const forms::Place& place, Entered&) { open(place.dialog); },
            .refuse = [this](HWND dialog, Entered& entered) { return refuse(dialog, entered); },
            .used = [this](HWND dialog, Entered& entered, int control,
                           unsigned) { return use(dialog, entered, control); },
        };
        if (!forms::EditInDialog(kLayout, form, painter_.designWindow, entered_)) return std::nullopt;
        return PZV_GRAPHDATA{kTypes[type_].code, entered_.range, entered_.category, entered_.values,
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
        listTypes(dialog);
        show(dialog, entered_.usesSeries);
    }

    void listTypes(HWND dialog) {
        constexpr SIZE kIcon{32, 32};
        icons_ = ImageList_Create(kIcon.cx, kIcon.cy, 0, static_cast<int>(std::size(kTypes)), 1);
        for (const Type& type : kTypes) {
            const HBITMAP icon = draw(dialog, IconOf(type.type), kIcon);
            ImageList_Add(icons_, icon);
            DeleteObject(icon);
        }
        SendDlgItemMessage(dialog, kType, LVM_SETIMAGELIST, LVSIL_NORMAL, reinterpret_cast<LPARAM>(icons_));
        for (int i = 0; i < static_cast<int>(std::size(kTypes)); ++i) {
            const bool isChosen = i == type_;
            const LVITEM item{.mask = LVIF_TEXT | LVIF_IMAGE | LVIF_STATE,
                              .iItem = i,
                              .state = isChosen ? LVIS_SELECTED | LVIS_FOCUSED : 0,
                              .stateMask = LVIS_SELECTED | LVIS_FOCUSED,
                              .pszText = kTypes[i].name,
                              .iImage = i};
            SendDlgItemMessage(dialog, kType, LVM_INSERTITEM, 0, reinterpret_cast<LPARAM>(&item));
        }
        SendDlgItemMessage(dialog, kType, LVM_ENSUREVISIBLE, static_cast<WPARAM>(type_), 0);
    }

    // Only its values, in two series where these make the difference.
    static ZVE_GRAPH IconOf(int type) {
        ZVE_GRAPH icon;
        icon.type = type;
        icon.backColor = COLORNUMBER_TRANSPARENT;
        for (ZVE_GRAPHAXIS& axis : icon.axes) axis.majorTic = 0;
        constexpr int kStacked[] = {4, 5, 9, 10};
        icon.useSeries = std::ranges::find(kStacked, type) != std::end(kStacked);
        return icon;
    }

    static HBITMAP draw(HWND dialog, const ZVE_GRAPH& graph, SIZE size) {
        const HDC window = GetDC(dialog);
        const HDC dc = CreateCompatibleDC(window);
        const HBITMAP picture = CreateCompatibleBitmap(window, size.cx, size.cy);
        SelectObject(dc, picture);
        {
            looks::Canvas canvas({}, dc, looks::Canvas::Device::Screen, {}, {}, {0, 0, size.cx, size.cy});
            canvas.fill(canvas.area(), GetSysColor(COLOR_WINDOW));
            const auto points = looks::graph::ExamplePoints(graph);
            looks::graph::Draw(canvas, looks::graph::LayOut(graph, points, size), {});
        }
        DeleteDC(dc);
        ReleaseDC(dialog, window);
        return picture;
    }

    void show(HWND dialog, bool usesSeries) {
        constexpr SIZE kSize{340, 230};
        EnableWindow(GetDlgItem(dialog, kSeries), usesSeries);
        zveGraphSetType(sample_, kTypes[type_].type);
        zveGraphUseSeries(sample_, usesSeries);
        const HBITMAP picture = draw(dialog, sample_, kSize);
        SendDlgItemMessage(dialog, kSample, STM_SETIMAGE, IMAGE_BITMAP, reinterpret_cast<LPARAM>(picture));
        if (picture_) DeleteObject(picture_);
        picture_ = picture;
    }

    bool use(HWND dialog, Entered& entered, int control) {
        if (control != kType && control != kUsesSeries) return false;
        const LRESULT chosen =
            SendDlgItemMessage(dialog, kType, LVM_GETNEXTITEM, static_cast<WPARAM>(-1), LVNI_SELECTED);
        if (chosen >= 0) type_ = chosen;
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
    std::ptrdiff_t type_ = 2;
    Entered entered_;
    HBITMAP picture_ = nullptr;
    HIMAGELIST icons_ = nullptr;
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

int pzvGraphTypeCode(int engineType) {
    const auto found = std::ranges::find(kTypes, engineType, &Type::type);
    return found == std::end(kTypes) ? 0 : found->code;
}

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
