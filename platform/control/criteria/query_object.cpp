#include "control/criteria/query_object.h"

#include <algorithm>

#include "control/window/control_window.h"
#include "engine/access/check_box.h"
#include "engine/format/written_value.h"
#include "engine/iterator/edit_options.h"
#include "engine/iterator/edit_style.h"
#include "engine/iterator/tab_stop.h"
#include "win32/text_marks.h"

namespace control {
namespace {

using zve::Element;
using zve::Section;

constexpr std::size_t kLines = 8;
constexpr const char* kFreeText = "char(32766)";
constexpr const char* kPaper = "14745599";  // a light yellow: these are no rows

std::uint32_t WithoutDemands(std::uint32_t style) {
    if (style & kEditStyle)
        return style & ~std::uint32_t{zve::EDIT_REQUIRED | zve::EDIT_DISPLAY_ONLY | zve::EDIT_VALIDATES_CODE};
    if (style & kDropDownListStyle) return style & ~std::uint32_t{zve::LIST_REQUIRED};
    if (style & kDropDownChildStyle) return style & ~std::uint32_t{zve::CHILD_REQUIRED};
    if (style & kEditMaskStyle) return style & ~std::uint32_t{zve::MASK_REQUIRED};
    return style;
}

constexpr std::uint32_t kEmptiableList =
    kDropDownListStyle | zve::LIST_EMPTY_IS_NULL | zve::LIST_AS_BORDER | zve::LIST_DOWN_BAR;

// One that is neither on nor off holds an empty text, and asks for nothing.
void AddThirdState(Element& checkBox, Element& column) {
    checkBox = zve::withStates(checkBox, column.value("values"));
    if (!checkBox.has("checkbox.other")) checkBox.set("checkbox.other", "");
    checkBox.set("checkbox.threestates", "yes");
    column.set("type", kFreeText);
}

// Whatever is entered can be taken back: nobody does that with a radio button.
void SetEditStyle(Element& control, const AskedColumn& column, Asked asked, zve::Object& object) {
    const Element before = control;  // the attributes are views of it
    ZVE_COLUMNATTRS attributes = zveGetColumnAttrs(before);
    const bool isChosen = asked == Asked::Criteria && column.entry == Entry::Chosen;
    if (isChosen && attributes.editStyle & kCheckBoxStyle)
        return AddThirdState(control, object.need(Section::TABLE).children.at(column.number - 1u));
    if (asked == Asked::Order || (isChosen && attributes.editStyle & kRadioButtonsStyle))
        attributes.editStyle = kEmptiableList;
    else if (column.entry == Entry::Free)
        attributes.editStyle = kEditStyle | zve::EDIT_SCROLLS_ACROSS | zve::EDIT_AUTO_SELECT;
    else
        attributes.editStyle = WithoutDemands(attributes.editStyle);
    if (attributes.editStyle & (kEditStyle | kDropDownListStyle)) attributes.limit = 0;
    zve::writeEditStyle(attributes, control);
}

struct Setting {
    zve::PropertyId property;
    const char* value;
};
constexpr Setting kEntryLook[] = {
    {"protect", "0"},      {"visible", "1"},         {"bitmapname", "no"},         {"format", "[general]"},
    {"color", "33554432"}, {"background.mode", "0"}, {"background.color", kPaper},
};

void SetAll(Element& element, std::span<const Setting> settings) {
    for (const Setting& setting : settings) element.set(setting.property, setting.value);
}

void SetEntries(Element& control, const AskedColumn& column, Asked asked, zve::Object& object) {
    SetEditStyle(control, column, asked, object);
    SetAll(control, kEntryLook);
}

// Only the columns: neither where rows come from, nor what is made of them.
void DescribeAll(Element& table, const std::vector<AskedColumn>& columns, Asked asked) {
    table.attributes.clear();
    int number = 0;
    for (Element& column : table.children) {
        const auto found = std::ranges::find(columns, ++number, &AskedColumn::number);
        const std::string name(column.value("name")), type(column.value("type")),
            values(column.value("values"));
        const bool isValue = found == columns.end() || found->entry == Entry::Chosen;
        column.attributes.clear();
        column.place = 0;
        column.set("name", name);
        column.set("type", asked == Asked::Order ? "char(1)" : isValue ? type : kFreeText);
        column.set("values", asked == Asked::Order ? "Ascending\tA/Descending\tD/" : values);
    }
}

bool StandsInQuery(const Element& element) {
    constexpr Section kGone[] = {Section::GROUP,     Section::COMPUTE, Section::GRAPH,  Section::CROSSTAB,
                                 Section::TABLEBLOB, Section::REPORT,  Section::SPARSE, Section::OLE};
    if (std::ranges::find(kGone, element.section) != std::end(kGone)) return false;
    const std::string_view band = element.value("band");
    const bool isOfRows = band == "summary" || band.find('.') != band.npos;  // or of a group
    return !zve::isControl(element.section) || !isOfRows;
}

std::string TextOf(const ControlWindow& control, long row, int column) {
    return zve::plainText(control.report.rows->value(row, column));
}

TypedConditions ReadCell(const ControlWindow& control, long row, const AskedColumn& column,
                         const RefuseName& refuseName) {
    const std::string text = TextOf(control, row, column.number);
    if (text.empty()) return {};
    const auto named = control.askedNamesakes.find({row, column.number});
    const bool isNamed = named != control.askedNamesakes.end();
    if (column.entry == Entry::Chosen || isNamed) {
        Condition chosen{column.place, "=", zve::storedValue(text, column.type)};
        if (isNamed) chosen.namesakes = named->second;
        return {{std::move(chosen)}, {}};
    }
    TypedConditions read = ReadConditions(column, text, refuseName != nullptr);
    for (const Condition& condition : read.conditions)
        if (read.problem.empty() && !condition.name.empty()) read.problem = refuseName(condition.name);
    return read;
}

void Fill(ControlWindow& control, long lines, const std::function<void(zve::Rows& rows)>& write) {
    control.editing.drop();
    control.report.rows->removeAll();
    for (long line = 0; line < lines; ++line) control.report.rows->insert(0);
    write(*control.report.rows);
    control.editing.refresh();
}

}  // namespace

Report::Object MakeQueryObject(const ZVE_OBJECT& shown, const std::vector<AskedColumn>& columns,
                               Asked asked) {
    Report::Object query(zveCopyObject(&shown));
    zve::Object& object = query->object;
    zveSetLibraryList(query.get(), shown.libraries);
    object.savedRows.clear();
    object.view.set("readonly", "no");
    object.view.set("print.preview", "no");
    std::erase_if(object.elements, [](const Element& element) { return !StandsInQuery(element); });
    DescribeAll(object.need(Section::TABLE), columns, asked);
    long stop = 1;
    for (Element& element : object.elements) {
        for (zve::Attribute& attribute : element.attributes) attribute.expression.clear();
        if (element.section != Section::COLUMN) continue;
        const auto number = static_cast<int>(element.number("id"));
        const auto column = std::ranges::find(columns, number, &AskedColumn::number);
        const bool isAsked = column != columns.end();
        if (isAsked) SetEntries(element, *column, asked, object);
        // Those that the keyboard passes by elsewhere follow the one before them.
        if (const long own = element.number("tabsequence"); zve::isTabStop(own)) stop = own;
        element.set("tabsequence", std::to_string(isAsked ? stop : 0));
    }
    object.forgetNames();
    return query;
}

namespace {

// In thousandths of an inch.
constexpr int kColumn = 1560, kBeside = 20;

constexpr Setting kGridLook[] = {
    {"y", "15"},
    {"height", "170"},
    {"width", "1540"},
    {"visible", "1"},
    {"color", "33554432"},
    {"font.face", "Arial"},
    {"font.height", "-9"},
    {"font.weight", "400"},
    {"border", "0"},
    {"background.mode", "1"},
    {"background.color", "536870912"},
};

Element& Add(zve::Object& object, Section section, const char* band, std::string name, int x) {
    Element& element = object.elements.emplace_back(section);
    element.set("band", band);
    element.set("name", std::move(name));
    element.set("x", std::to_string(x));
    SetAll(element, kGridLook);
    return element;
}

}  // namespace

Report::Object MakeCriteriaGrid(const ZVE_OBJECT& shown, const std::vector<AskedColumn>& columns) {
    Report::Object grid(
        zveCompile("release 9;\r\nzevoform(units=2 color=1073741824 processing=1)\r\n"
                   "header(height=200 color=\"16117480\")\r\ndetail(height=200)\r\n"));
    zveSetLibraryList(grid.get(), shown.libraries);
    zve::Object& object = grid->object;
    Element& table = object.need(Section::TABLE);
    table.children = shown.object.first(Section::TABLE)->children;
    DescribeAll(table, columns, Asked::Criteria);
    int x = kBeside;
    for (const AskedColumn& column : columns) {
        Add(object, Section::TEXT, "header", column.name + "_t", x)
            .set("text", GetUnmarkedText(LabelOf(shown.object, column.name)));
        Element& cell = Add(object, Section::COLUMN, "detail", column.name, x);
        if (const Element* control = shown.object.columnControl(column.number))
            std::ranges::copy_if(
                control->attributes, std::back_inserter(cell.attributes),
                [](const zve::Attribute& attribute) { return zve::editStyleOf(attribute.property) != 0; });
        cell.set("id", std::to_string(column.number));
        SetEntries(cell, column, Asked::Criteria, object);
        cell.set("tabsequence", std::to_string(x));
        cell.set("background.mode", "1");
        x += kColumn;
    }
    object.forgetNames();
    return grid;
}

void ShowCriteria(ControlWindow& control, const std::vector<AskedColumn>& columns, const Criteria& criteria) {
    const std::size_t count = std::max<std::size_t>(kLines, criteria.size() + 1);
    const auto isCheckBox = [&](const AskedColumn& column) {
        const Element* const cell = control.report.object->object.columnControl(column.number);
        return cell && zve::editStyleOf(*cell) == kCheckBoxStyle;
    };
    for (const AskedColumn& column : columns) control.askedTypes[column.number] = column.type;
    control.askedNamesakes.clear();
    for (std::size_t line = 0; line < criteria.size(); ++line)
        for (const Condition& condition : criteria[line]) {
            const auto column = std::ranges::find(columns, condition.place, &AskedColumn::place);
            if (column != columns.end() && !condition.namesakes.empty())
                control.askedNamesakes[{static_cast<long>(line) + 1, column->number}] = condition.namesakes;
        }
    Fill(control, static_cast<long>(count), [&](zve::Rows& rows) {
        for (std::size_t line = 0; line < count; ++line)
            for (const AskedColumn& column : columns) {
                const std::string text =
                    line < criteria.size() ? TextOfConditions(column, criteria[line]) : std::string();
                if (!text.empty() || isCheckBox(column))
                    rows.initialise(static_cast<long>(line) + 1, column.number, text);
            }
    });
}

std::optional<Criteria> ReadCriteria(ControlWindow& control, const std::vector<AskedColumn>& columns,
                                     const RefuseName& refuseName) {
    Criteria criteria;
    for (long row = 1; row <= control.report.rows->count(); ++row) {
        std::vector<Condition> line;
        for (const AskedColumn& column : columns) {
            TypedConditions read = ReadCell(control, row, column, refuseName);
            if (!read.problem.empty()) {
                control.setCurrentCell(row, column.number);
                MessageBox(control.window, read.problem, "Retrieval Criteria", MB_OK | MB_ICONEXCLAMATION);
                return std::nullopt;
            }
            std::ranges::move(read.conditions, std::back_inserter(line));
        }
        if (!line.empty()) criteria.push_back(std::move(line));
    }
    return criteria;
}

void ShowOrder(ControlWindow& control, const std::vector<AskedColumn>& columns,
               const std::vector<ZVE_SORTKEY>& order) {
    Fill(control, 1, [&](zve::Rows& rows) {
        for (const ZVE_SORTKEY& key : order)
            for (const AskedColumn& column : columns)
                if (column.name == key.expression)
                    rows.initialise(1, column.number, std::string(key.descending ? "D" : "A"));
    });
}

std::vector<ZVE_SORTKEY> ReadOrder(const ControlWindow& control, const std::vector<AskedColumn>& columns) {
    std::vector<ZVE_SORTKEY> order;
    for (const AskedColumn& column : columns)
        if (const std::string way = TextOf(control, 1, column.number); !way.empty())
            order.push_back({column.name, way == "D"});
    return order;
}

}  // namespace control
