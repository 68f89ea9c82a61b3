#include "views/columns/column_view.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "dialogs/columns/expression.h"
#include "dialogs/form/expressions.h"
#include "engine/object/model.h"
#include "engine/property/letter_case.h"
#include "engine/source/scanner.h"
#include "host/commands.h"
#include "painter/editing/edit.h"
#include "painter/editing/table_columns.h"
#include "painter/load/data_source.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "resources/menus.h"
#include "resources/texts.h"
#include "scope/raised.h"
#include "views/turn_pages.h"

namespace {

constexpr long kMostColumns = 1000;

bool HoldsExpression(PZV_COLUMNCELL column) {
    return column == PZVCELL_VALIDATION || column == PZVCELL_MESSAGE;
}

std::string GridFor(const PZV_OBJECTDEF& object) {
    if (object.style == PZV_STYLE::CROSSTAB) return "view_column_fields_crosstab";
    return object.table.dataSource == ZVE_DATASOURCE::SELECT ? "view_column_fields"
                                                             : "view_column_fields_external";
}

// Cells without text are empty, not blank.
void ShowCell(HWND grid, long row, int column, const std::string& text) {
    std::string shown;
    zveGetItemString(grid, row, column, &shown);
    if (shown != text) zveSetItemString(grid, row, column, text.empty() ? nullptr : text.c_str());
}

}  // namespace

std::shared_ptr<IVS_ViewWindow> KXWS_CreateColumnSpecificationView(
    std::shared_ptr<KXServiceRegistry> registry, std::shared_ptr<IVS_ViewSite> site, HWND parent) {
    auto view = std::make_shared<CKXWS_ColumnSpecificationView>(std::move(registry), std::move(site));
    return view->create(parent) ? view : nullptr;
}

CKXWS_ColumnSpecificationView::CKXWS_ColumnSpecificationView(std::shared_ptr<KXServiceRegistry> services,
                                                             std::shared_ptr<IVS_ViewSite> itsSite)
    : CKXWS_GridView(std::move(services), std::move(itsSite), PZVIEW_COLUMNS, texts::kColumnsView) {}

void CKXWS_ColumnSpecificationView::onCreate() {
    registry().QueryService<IKX_DropService>()->RegisterDropTarget(window(), this);
    CKXWS_GridView::onCreate();
}

void CKXWS_ColumnSpecificationView::onDestroy() {
    if (const auto service = registry().QueryService<IKX_DropService>()) service->RevokeDropTarget(window());
    CKXWS_GridView::onDestroy();
}

bool CKXWS_ColumnSpecificationView::isSelected() const {
    return painter()->object->table.dataSource == ZVE_DATASOURCE::SELECT;
}

// ---- From the design to the grid

void CKXWS_ColumnSpecificationView::followDesign() {
    const PZV_OBJECTDEF& object = *painter()->object;
    if (object.source == shownDesign_) return;
    shownDesign_ = object.source;
    if (const std::string name = GridFor(object); name != shownObject_) BuildGrid(name);
    showRows();
}

void CKXWS_ColumnSpecificationView::BuildGrid(const std::string& objectName) {
    const std::string library = "kxzvo90.dll";
    showObject(PZV_COMPILED(zveCreateFromLibrary({&library, 1}, objectName)));
    zveFollowTextSize(grid());
    FitColumns();
    shownObject_ = objectName;
    if (painter()->companionMode)
        zveModify(grid(),
                  "initial_t.visible=0 initial.visible=0 validation_t.visible=0 validation.visible=0 "
                  "message_t.visible=0 message.visible=0");
}

void CKXWS_ColumnSpecificationView::showRows() {
    rows_ = pzvColumnRows(painter()->object->table, isSelected() ? PZV_TYPETEXT::WHOLE : PZV_TYPETEXT::PARTS);
    for (long count = countRows(); count > std::ssize(rows_); --count)
        zveSendMessage(grid(), ZVEM_DELETE_ROW, 0, count);
    for (long count = countRows(); count < std::ssize(rows_); ++count)
        zveSendMessage(grid(), ZVEM_INSERT_ROW, 0, 0);
    for (long row = 1; const PZV_COLUMNROW& shown : rows_) {
        for (int column = 1; const std::string& text : shown.cells) ShowCell(grid(), row, column++, text);
        ++row;
    }
}

// Names and types take the room that the others leave.
void CKXWS_ColumnSpecificationView::FitColumns() {
    const int line = painter()->characterHeight;
    const auto setWidths = [&](int room) {
        constexpr int kGap = 3;
        zveModify(grid(), "var_row.width=" + std::to_string(2 * line - kGap) +
                              " var_name.width=" + std::to_string(12 * line + room - room / 4 - kGap) +
                              " var_type.width=" + std::to_string(8 * line + room / 4 - kGap) +
                              " var_dec.width=" + std::to_string(4 * line));
    };
    setWidths(0);
    if (const int room = zveGetRoomWidth(grid()) - zveGetObjectWidth(grid()); room > 0) setWidths(room);
    // Rows are known by number and name, wherever the others have scrolled.
    zveModify(grid(), "zevoform.horizontalscrollsplit=" + zveDescribe(grid(), "var_type.x"));
}

// ---- From the grid to the design

CKXWS_ColumnSpecificationView::Cell CKXWS_ColumnSpecificationView::currentCell() const {
    long row = 0;
    int column = 0;
    zveGetCurrentCell(grid(), &row, &column);
    return {row, static_cast<PZV_COLUMNCELL>(column)};
}

// Tells the person what is wrong, and leads back to it.
bool CKXWS_ColumnSpecificationView::accepts(Cell cell, std::string text) {
    const int number = rowOf(cell).number;
    const std::string& present = rowOf(cell)[cell.column];
    if (text == present || (cell.column == PZVCELL_NAME && zve::sameName(text, present))) return true;
    const bool isName = cell.column == PZVCELL_NAME || cell.column == PZVCELL_DBNAME;
    const bool isInitial = cell.column == PZVCELL_INITIAL;
    if (!isName && !isInitial && (!HoldsExpression(cell.column) || text.empty())) return true;
    const bool isValid = scope::raisedDuring(isAsking_, [&] {
        return isName      ? acceptsName(cell.column, number, text)
               : isInitial ? acceptsInitial(rowOf(cell), text)
                           : acceptsExpression(cell.column, text);
    });
    if (!isValid && window()) ::SetFocus(grid());
    return isValid;
}

bool CKXWS_ColumnSpecificationView::acceptsName(PZV_COLUMNCELL column, int number, const std::string& text) {
    const bool isFree = column == PZVCELL_DBNAME || pzvValidateName(*painter(), text, true, number);
    if (isFree && pzvIsOwnColumnName(*painter(), number, text)) return true;
    pzvMessageFromId(*painter(), window(), MB_ICONEXCLAMATION, texts::kNameNotValid, {text});
    return false;
}

bool CKXWS_ColumnSpecificationView::acceptsInitial(const PZV_COLUMNROW& row, const std::string& text) {
    if (pzvInitialValue(*painter(), text, row.number)) return true;
    pzvMessageFromId(*painter(), window(), MB_ICONEXCLAMATION, texts::kNoValue, {text, row[PZVCELL_NAME]});
    return false;
}

bool CKXWS_ColumnSpecificationView::acceptsExpression(PZV_COLUMNCELL column, std::string& text) {
    const PZV_CHECK check = column == PZVCELL_VALIDATION ? PZV_CHECK::CONDITION : PZV_CHECK::EXPRESSION;
    return pzvAcceptsValidation(*painter(), text, window(), check);
}

void CKXWS_ColumnSpecificationView::ApplyCellEdit(Cell cell) {
    PZV_COLUMNROW row = rowOf(cell);
    std::string& text = row[cell.column];
    zveGetItemString(grid(), cell.row, cell.column, &text);
    if (HoldsExpression(cell.column) && zve::trimmed(text).empty()) text.clear();
    if (HoldsExpression(cell.column) && !text.empty()) acceptsExpression(cell.column, text);
    switch (cell.column) {
        case PZVCELL_NAME:
            pzvRenameTableColumn(*painter(), row.number, text);
            break;
        case PZVCELL_TYPE:
        case PZVCELL_LENGTH:
        case PZVCELL_DECIMALS:
            pzvRetypeTableColumn(*painter(), row.number, pzvTypeOfRow(row));
            break;
        case PZVCELL_CRITERIA:
            pzvSetTableColumn(*painter(), row.number, "criteria.dialog", text == "1" ? "yes" : "no");
            break;
        case PZVCELL_INITIAL:
            pzvSetTableColumn(*painter(), row.number, "initial",
                              pzvInitialValue(*painter(), text, row.number).value_or(row.initial));
            break;
        case PZVCELL_VALIDATION:
            pzvSetTableColumn(*painter(), row.number, "validation", text);
            break;
        case PZVCELL_MESSAGE:
            pzvSetTableColumn(*painter(), row.number, "validationmsg", text);
            break;
        case PZVCELL_DBNAME:
            pzvEdit(*painter(), PZVSTEP_CHANGE, {}, [&] {
                pzvSetTableColumn(*painter(), row.number, "dbname", text);
                if (row[PZVCELL_NAME].empty()) pzvRenameTableColumn(*painter(), row.number, text);
            });
            break;
    }
    // The design may have taken it in another form, or not at all.
    if (painter() && painter()->object) showRows();
}

void CKXWS_ColumnSpecificationView::editExpression() {
    const Cell cell = currentCell();
    std::string text;
    zveGetItemString(grid(), cell.row, cell.column, &text);
    if (editor()) text = zveGetEditText(grid());  // the person may have begun already
    const std::optional<std::string> entered = scope::raisedDuring(isAsking_, [&] {
        return pzvExpressionDialog(*painter(), window(), {.text = text, .mayBeEmpty = true});
    });
    if (!entered || !window()) return;
    ::SetFocus(grid());
    zveSetEditText(grid(), *entered);
}

void CKXWS_ColumnSpecificationView::InsertColumnDefinition(long beforeRow) {
    if (!acceptEdit() || std::ssize(rows_) >= kMostColumns) return;
    const bool appends = beforeRow < 1 || beforeRow > std::ssize(rows_);
    const long row = appends ? std::ssize(rows_) + 1 : beforeRow;
    // Computed columns stay behind all others.
    const int last = rows_.empty() ? 0 : rows_.back().number;
    pzvInsertTableColumn(*painter(), appends ? last + 1 : rowOf({beforeRow}).number);
    zveSetCurrentCell(grid(), row, PZVCELL_NAME);
    ::SetFocus(grid());
}

void CKXWS_ColumnSpecificationView::DeleteColumnDefinition() {
    if (!acceptEdit()) return;
    zveSendMessage(grid(), ZVEM_SHOW_ROW, 0, 0);
    pzvDeleteTableColumn(*painter(), rowOf(currentCell()).number);
    if (window()) ::SetFocus(grid());
}

void CKXWS_ColumnSpecificationView::gridNotified(unsigned notification) {
    switch (notification) {
        case ZVEN_ITEM_CHANGING:
            edited_ = currentCell();
            if (!accepts(edited_, zveGetEditText(grid()))) zveSetActionCode(grid(), 1);
            return;
        case ZVEN_ITEM_CHANGED:
            ApplyCellEdit(edited_);
            return;
        case ZVEN_FOCUS_LOST:
            if (isAsking_) return;
            break;
        case ZVEN_DOUBLE_CLICK:
            if (!canRun(IDM_EXPRESSION)) return;
            zveSetActionCode(grid(), 1);
            editExpression();
            return;
        case ZVEN_ENTER:  // who confirms a value wants no other column
            if (currentRow() == std::ssize(rows_)) zveSetActionCode(grid(), 1);
            return;
        case ZVEN_TAB_OUT:
        case ZVEN_PAST_END:
            if (canRun(IDM_APPEND_ROW)) run(IDM_APPEND_ROW);
            return;
        case ZVEN_CLICK:
            armDrag();
            break;
        case ZVEN_MOUSE_MOVE:
            dragIfMoved();
            return;
        case ZVEN_BUTTON_UP:
            draggedColumn_ = 0;
            return;
        default:
            break;
    }
    CKXWS_GridView::gridNotified(notification);
}

// ---- Commands

bool CKXWS_ColumnSpecificationView::canRun(unsigned command) const {
    switch (command) {
        case IDM_ROW:
        case IDM_APPEND_ROW:
            return !isSelected() && std::ssize(rows_) < kMostColumns;
        case IDM_DELETE_ROW:
            return !isSelected() && currentRow() > 0;
        case IDM_EXPRESSION:
            return currentRow() > 0 && HoldsExpression(currentCell().column);
        case IDM_STORED_PROCEDURE:
            return painter()->object->table.dataSource == ZVE_DATASOURCE::PROCEDURE;
        default:
            return CKXWS_GridView::canRun(command);
    }
}

void CKXWS_ColumnSpecificationView::run(unsigned command) {
    switch (command) {
        case IDM_ROW:
            InsertColumnDefinition(currentRow());
            break;
        case IDM_APPEND_ROW:
            InsertColumnDefinition(0);
            break;
        case IDM_DELETE_ROW:
            if (pzvSeesCurrentRow(grid())) DeleteColumnDefinition();
            break;
        case IDM_EXPRESSION:
            editExpression();
            break;
        case IDM_STORED_PROCEDURE:
            pzvEditDataSource(*painter());
            break;
        default:
            CKXWS_GridView::run(command);
    }
}

unsigned CKXWS_ColumnSpecificationView::contextMenu() const {
    switch (painter()->object->table.dataSource) {
        case ZVE_DATASOURCE::SELECT:
            return menus::kSelectedColumns;
        case ZVE_DATASOURCE::PROCEDURE:
            return menus::kProcedureColumns;
        default:
            return menus::kColumns;
    }
}

// ---- Dragging a column onto the layout

void CKXWS_ColumnSpecificationView::armDrag() {
    draggedColumn_ = 0;
    const PZV_OBJECTDEF& object = *painter()->object;
    constexpr PZV_STYLE kWithoutColumns[] = {PZV_STYLE::CROSSTAB, PZV_STYLE::COMPOSITE, PZV_STYLE::RICHTEXT};
    if (std::ranges::find(kWithoutColumns, object.style) != std::end(kWithoutColumns) ||
        object.rowsPerDetail > 1)
        return;
    const std::string clicked = zveGetClickedObject(grid());
    const std::string name = clicked.substr(0, clicked.find('\t'));
    // Where names and types can be edited, a press begins an entry.
    if (name != "get_row" && !(isSelected() && (name == "name" || name == "type"))) return;
    const long row = std::atol(clicked.c_str() + name.size());
    if (row < 1 || row > std::ssize(rows_)) return;
    draggedColumn_ = rowOf({row}).number;
    GetCursorPos(&pressedAt_);
}

void CKXWS_ColumnSpecificationView::dragIfMoved() {
    constexpr int kStillAClick = 4;
    POINT point;
    GetCursorPos(&point);
    const bool moved =
        std::abs(point.x - pressedAt_.x) > kStillAClick || std::abs(point.y - pressedAt_.y) > kStillAClick;
    if (!draggedColumn_ || !moved) return;
    ReleaseCapture();
    const auto column = static_cast<WORD>(std::exchange(draggedColumn_, 0));
    registry().QueryService<IKX_DropService>()->StartDrag(window(),
                                                          {.format = KXDRAG_COLUMN, .column = column});
}

unsigned CKXWS_ColumnSpecificationView::DragOver(const KXDragData& data, POINT) {
    return data.format == KXDRAG_COLUMN ? KXDROP_ACCEPT : KXDROP_NONE;
}
