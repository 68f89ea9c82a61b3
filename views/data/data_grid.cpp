#include "views/data/data_grid.h"

#include "control/all_rows.h"
#include "control/kept_reports.h"
#include "engine/iterator/lists.h"
#include "engine/object/model.h"
#include "engine/source/escape.h"
#include "generate/data_source.h"
#include "painter/object/names.h"
#include "resources/resources.h"
#include "win32/owned.h"

namespace {

// Columns that can't be named are known by their places.
std::string NameOf(const PZV_PAINTER& painter, const PZV_TABLECOLUMN& column) {
    for (const std::string& name : {column.name, column.dbName})
        if (pzvValidateName(painter, name, false)) return name;
    return "column_" + std::to_string(column.number - 1);
}

std::string FontOf(HDC dc) {
    constexpr int kPointsInAnInch = 72;
    TEXTMETRIC metrics;
    GetTextMetrics(dc, &metrics);
    const int points =
        MulDiv(metrics.tmHeight - metrics.tmInternalLeading, kPointsInAnInch, GetDeviceCaps(dc, LOGPIXELSY));
    return "font.height=-" + std::to_string(points) + " font.weight=" + std::to_string(metrics.tmWeight) +
           " font.face=\"" + zve::escapeQuoted(GetTextFace(dc)) + "\" ";
}

}  // namespace

PZV_DATAGRID pzvDescribeDataGrid(const PZV_PAINTER& painter) {
    PZV_DATAGRID grid;
    const PZV_TABLEDEF& table = painter.object->table;
    for (const PZV_TABLECOLUMN& column : table.columns) {
        if (!column.computeExpression.empty()) continue;
        const std::string name = NameOf(painter, column);
        const std::string& heading = pzvBeginsName(column.name) ? column.name : column.dbName;
        grid.columns.push_back({name, column.type, column.length, column.decimals, heading});
        grid.dbNames.push_back(column.dbName);
    }
    grid.source = table.dataSource;
    grid.retrieve = table.retrieve;
    if (!grid.canRetrieve()) return grid;
    grid.arguments = painter.object->source->object.first(zve::Section::TABLE)->value("arguments");
    return grid;
}

PZV_COMPILED pzvMakeDataGrid(const PZV_DATAGRID& grid, HDC dc, const std::string& rows) {
    if (grid.columns.empty()) return nullptr;
    const std::string font = FontOf(dc);
    const std::string style = "zevoform(units=1 color=67108864) text(" + font +
                              "border=6 alignment=0) column(" + font + ") style(type=spreadsheet)";
    std::string error;
    const std::string source =
        pzvSyntaxOfDescribed(grid.columns, grid.retrieve, grid.arguments, style, error);
    PZV_COMPILED object(source.empty() ? nullptr : zveCompile(source));
    if (!object) return nullptr;
    object->object.first(zve::Section::DETAIL)->set("color", "1073741824");  // like a window
    std::vector<zve::Element>& columns = object->object.need(zve::Section::TABLE).children;
    for (std::size_t i = 0; i < columns.size(); ++i) columns[i].set("dbname", grid.dbNames[i]);
    object->object.savedRows = rows;
    return object;
}

namespace {

void CopyRows(HWND grid, HWND from) {
    const auto count = [](HWND control) { return zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0); };
    const LRESULT rows = count(from);
    while (count(grid) > rows) zveSendMessage(grid, ZVEM_DELETE_ROW, 0, count(grid));
    while (count(grid) < rows) zveSendMessage(grid, ZVEM_INSERT_ROW, 0, 0);
    std::string shown, wanted;
    zve::Value value;
    for (long row = 1; row <= rows; ++row)
        for (int column = 1; zveGetColumnType(from, column); ++column) {
            const bool isSame =
                zveGetItemString(grid, row, column, &shown) == zveGetItemString(from, row, column, &wanted);
            if (isSame && shown == wanted) continue;
            zveGetItem(from, row, column, &value);
            zveSetItem(grid, row, column, value);
        }
}

}  // namespace

void pzvShowDataRows(HWND grid, const PZV_DATAGRID& description, const std::string& rows) {
    PZV_COMPILED object = pzvMakeDataGrid(description, win32::WindowDC(grid), rows);
    const win32::Owned source(
        zveCreateWindow("kxzv90", "", WS_CHILD, 0, 0, 0, 0, GetParent(grid), 0, zvResources(), object.get()));
    if (!source) return;
    object.release();
    // Cell by cell people keep their place. But a retrieval that brought only some leaves rows that nobody
    // could store.
    if (zveFetchRows(grid))
        CopyRows(grid, source);
    else
        zveShareData(source, grid);
    zveWantAllRows(grid);
    zveKeepRows(grid, ZVE_ROWS::SHOWN);
}

void pzvSortDataGrid(HWND grid, const PZV_PAINTER& painter) {
    const std::string order = zve::sortText(painter.object->table.sort);
    if (!order.empty() &&
        zveSendMessage(grid, ZVEM_SET_SORT, 0, reinterpret_cast<LPARAM>(order.c_str())) >= 0)
        zveSendMessage(grid, ZVEM_SORT, 0, 0);
}
