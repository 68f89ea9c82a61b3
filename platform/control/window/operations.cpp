// The operations of control.h, each on the control that the window is.
#include <algorithm>
#include <cmath>

#include "control/all_rows.h"
#include "control/data/kept_nested.h"
#include "control/data/kept_rows.h"
#include "control/layout/filled_rows.h"
#include "control/layout/grid.h"
#include "control/richtext/rich_text.h"
#include "control/shown_values.h"
#include "control/typing.h"
#include "control/window/control_window.h"
#include "engine/property/letter_case.h"
#include "engine/property/letters.h"

using control::ControlWindow;

namespace {

// The cell, when there is one.
struct Cell {
    Cell(HWND window, long row, int column) : control(ControlWindow::of(window)) {
        exists = control && row >= 1 && row <= control->report.rows->count() && column >= 1 &&
                 column <= control->report.rows->columnCount();
        if (exists) value = control->report.placement.value({zve::Reference::Kind::Column, column}, row);
    }
    std::shared_ptr<ControlWindow> control;
    bool exists = false;
    zve::Value value;
};

template <class Record>
int Give(const Cell& cell, const std::optional<Record>& found, Record* out) {
    if (!cell.exists || !found) return ZVE_NO_VALUE;
    *out = *found;
    return 0;
}

}  // namespace

std::string zveDescribe(HWND window, std::string_view paths) {
    const auto control = ControlWindow::of(window);
    return control ? zve::describe(*control->report.object, paths, control.get()) : "!";
}

std::string zveModify(HWND window, std::string_view assignments) {
    const auto control = ControlWindow::of(window);
    if (!control) return "There is no such control.";
    ZVE_OBJECT* object = control->report.object.get();
    const unsigned before = object->object.revision;
    const control::GridWidths widths(*object);
    const bool changesLists = zve::lowerCase(assignments).find("ddzv.") != std::string::npos;
    const control::ListSources lists =
        changesLists ? control::ListSourcesOf(*object) : control::ListSources();
    std::string refused = zveModify(object, assignments);
    if (refused.empty()) control->changeCrosstab(assignments);
    if (object->object.revision != before) {
        widths.follow(*object);
        control->planAnew();
    } else {
        control->viewChanged();
    }
    control->aside.useModified();
    if (changesLists && refused.empty()) control->followLists(lists);
    return refused;
}

void zveResetRows(HWND window) {
    if (const auto control = ControlWindow::of(window)) {
        control->report.placement.rowsReordered();
        control->rowsReordered();
    }
}

std::string zveAllSavedRows(HWND window) {
    const auto control = ControlWindow::of(window);
    if (!control) return {};
    return control->fetchRows() ? control->savedRows(ControlWindow::Which::All) : "!";
}

void zveAddSavedRows(HWND window, std::string rows) {
    if (const auto control = ControlWindow::of(window)) control->addSavedRows(std::move(rows));
}

int zveGetObjectWidth(HWND window) {
    const auto control = ControlWindow::of(window);
    return control ? control->report.plan.width : 0;
}

int zveGetRoomWidth(HWND window) {
    const auto control = ControlWindow::of(window);
    RECT client;
    return control && GetClientRect(window, &client) ? client.right * control::kUnzoomed / control->zoom()
                                                     : 0;
}

void zveFollowTextSize(HWND window) {
    if (const auto control = ControlWindow::of(window)) control->followTextSize();
}

void zveSetTransObject(HWND window, KX_TRANSACTION* transaction) {
    if (const auto control = ControlWindow::of(window)) control->connect(transaction);
}

void zveEndRetrieve(HWND window) {
    zveEndRetrieve(window, {});
}

void zveEndRetrieve(HWND window, std::string why) {
    if (const auto control = ControlWindow::of(window)) control->endRetrieve(std::move(why));
}

bool zveFetchRows(HWND window) {
    const auto control = ControlWindow::of(window);
    return control && control->fetchRows();
}

bool zveFetchAll(HWND window) {
    const auto control = ControlWindow::of(window);
    return control && control->fetchAll();
}

bool zveHasWaitingRows(HWND window) {
    const auto control = ControlWindow::of(window);
    return control && control->report.rows->missing.waiting;
}

bool zveLacksRows(HWND window) {
    const auto control = ControlWindow::of(window);
    return control && !control->report.rows->missing.why.empty();
}

bool zveSplitsGroups(HWND window) {
    const auto control = ControlWindow::of(window);
    if (!control) return false;
    const control::FilledRows rows(control->report.placement);
    return control->report.placement.splitLevel() > 0;
}

long zveJoinGroups(HWND window, const std::vector<int>& columnsOfGroups) {
    const auto control = ControlWindow::of(window);
    return control ? control->joinGroups(columnsOfGroups) : -1;
}

std::vector<ZVE_SORTKEY> zveOrderOfRows(HWND window) {
    const auto control = ControlWindow::of(window);
    return control ? control->query.order() : std::vector<ZVE_SORTKEY>();
}

std::function<bool()> zveWayBack(HWND window) {
    const auto control = ControlWindow::of(window);
    if (!control) return [] { return false; };
    control->fetchWaiting(true);
    return [window, rows = control::ShownRows(control->report.rows)] {
        const auto now = ControlWindow::of(window);
        return now && now->showAgain(rows);
    };
}

std::function<std::vector<long>()> zveFollowOrder(HWND window) {
    const auto control = ControlWindow::of(window);
    if (!control) return [] { return std::vector<long>(); };
    control->fetchWaiting(true);
    const std::shared_ptr<zve::Rows> rows = control->report.rows;
    std::unordered_map<zve::RowId, long> numbers;
    for (long row = 1; row <= rows->count(); ++row) numbers[rows->id(row)] = row;
    return [rows, resets = rows->resets(), numbers = std::move(numbers)] {
        std::vector<long> order;
        for (long row = 1; row <= rows->count() && rows->resets() == resets; ++row)
            if (const auto known = numbers.find(rows->id(row)); known != numbers.end())
                order.push_back(known->second);
        return order;
    };
}

void zveArrangeRows(HWND window, const std::vector<long>& numbers) {
    if (const auto control = ControlWindow::of(window)) control->arrange(numbers);
}

ZVE_NEWROW zveNewRowAt(HWND window, long row) {
    const auto control = ControlWindow::of(window);
    if (!control || row < 1 || row > control->report.rows->count()) return {};
    const zve::Rows& rows = *control->report.rows;
    const zve::RowId id = rows.id(row);
    ZVE_NEWROW found;
    found.cameWhole = rows.cameWhole(id);
    for (int column = 1; column <= rows.columnCount(); ++column) {
        found.values.push_back(rows.value(row, column));
        if (rows.cameWith(id, column) || rows.isModified(id, column)) found.given.push_back(column);
    }
    return found;
}

void zveInsertRows(HWND window, const std::map<long, ZVE_NEWROW>& inserted) {
    const auto control = ControlWindow::of(window);
    if (!control || control->readOnly() || control->work.keepsPlaces()) return;
    zve::Rows& rows = *control->report.rows;
    std::vector<zve::RowId> order, arrived;  // all at once: there may be very many
    long next = 1;
    for (const auto& [row, made] : inserted) {
        while (std::ssize(order) + 1 < row && next <= rows.count()) order.push_back(rows.id(next++));
        const int columns = std::min(rows.columnCount(), static_cast<int>(made.values.size()));
        for (int column = 1; column <= columns; ++column)
            rows.arriving(column).appendAgain(made.values[static_cast<std::size_t>(column) - 1]);
        arrived.push_back(rows.arrivedUnseen(zve::RowState::NewModified));
        rows.noteCameWith(arrived.back(), made.given);
        order.push_back(arrived.back());
    }
    const bool isOne = arrived.size() == 1;  // of many that come back one after the other
    rows.show(arrived, isOne ? inserted.begin()->first : 0);
    if (!isOne) rows.arrange(order);
    control->editing.refresh();
}

bool zveIsAsRetrieved(HWND window) {
    const auto control = ControlWindow::of(window);
    if (!control || control->isBusy()) return false;
    if (control->reportsWithin.areNeeded() && control::HoldsReports(control->report.plan)) return false;
    const zve::Rows& rows = *control->report.rows;
    const auto areAsRetrieved = [&](zve::Buffer buffer) {
        for (long row = 1; row <= rows.count(buffer); ++row)
            if (rows.state(rows.id(row, buffer)) != zve::RowState::NotModified) return false;
        return true;
    };
    return areAsRetrieved(zve::Buffer::Primary) && areAsRetrieved(zve::Buffer::Filtered) &&
           !rows.count(zve::Buffer::Deleted) && control->report.objection().empty();
}

void zveSetActionCode(HWND window, int code) {
    if (const auto control = ControlWindow::of(window)) control->setActionCode(code);
}

bool zveShareData(HWND source, HWND target) {
    const auto from = ControlWindow::of(source), to = ControlWindow::of(target);
    return from && to && from != to && !to->isBusy() && to->shareWith(*from);
}

// Each keeps what it shows.
void zveShareDataOff(HWND window) {
    const auto control = ControlWindow::of(window);
    if (control) control->fetchWaiting(true);
    if (control && !control->isBusy()) control->share(control->report.rows->copy());
}

std::string zveLastMessage(HWND window) {
    const auto control = ControlWindow::of(window);
    return control ? control->lastMessage : std::string();
}

long zvePrint(HWND window, const control::PrintOrder& order) {
    const auto control = ControlWindow::of(window);
    return control ? control->printing.print(order) : -1;
}
std::string zveProposedFile(HWND window) {
    const auto control = ControlWindow::of(window);
    return control ? control->fileName() : std::string();
}

DEVMODE zvePrinterOf(HWND window) {
    const auto control = ControlWindow::of(window);
    return control ? control->printing.usedPrinter() : DEVMODE();
}

void zveUsePrinter(HWND window, const DEVMODE& printer) {
    if (const auto control = ControlWindow::of(window)) control->printing.usePrinter(printer);
}

long zvePageShown(HWND window) {
    const auto control = ControlWindow::of(window);
    return control ? control->pageShown() : 0;
}

long zvePagesToShow(HWND window) {
    const auto control = ControlWindow::of(window);
    return control ? control->pagesToShow() : 0;
}

std::string zveStatusText(HWND window) {
    const auto control = ControlWindow::of(window);
    return control ? control->statusText() : std::string();
}

ZVE_OBJECT* zveBuildStaticCrosstab(HWND window, const ZVE_OBJECT& crosstab) {
    const auto control = ControlWindow::of(window);
    return control ? control->withFixedColumns(crosstab) : nullptr;
}

// ---- Cells

long zveRestoreRows(HWND window, long before, long count) {
    const auto control = ControlWindow::of(window);
    return control ? control->restoreRows(before, count) : 0;
}

int zveGetColumnType(HWND window, int column) {
    const auto control = ControlWindow::of(window);
    const bool exists = control && column >= 1 && column <= control->report.rows->columnCount();
    return exists ? static_cast<int>(control->report.rows->column(column).type()) : 0;
}

int zveFindColumnRef(HWND window, std::string_view name) {
    const auto control = ControlWindow::of(window);
    return control ? zveFindColumnRef(control->report.object.get(), name) : 0;
}

int zveGetItem(HWND window, long row, int column, zve::Value* value) {
    Cell cell(window, row, column);
    *value = std::move(cell.value);
    return zve::isNull(*value) ? ZVE_NO_VALUE : 0;
}

int zveGetItemString(HWND window, long row, int column, std::string* text) {
    const Cell cell(window, row, column);
    *text = zve::plainText(cell.value);
    return zve::isNull(cell.value) ? ZVE_NO_VALUE : 0;
}

int zveGetItemStringLength(HWND window, long row, int column) {
    const Cell cell(window, row, column);
    return zve::isNull(cell.value) ? ZVE_NO_VALUE : static_cast<int>(zve::plainText(cell.value).size());
}

namespace {

zve::Value NumberIn(const zve::Value& value) {
    const auto* text = std::get_if<std::string>(&value);
    return text ? zve::numberFromPlainText(*text) : value;
}

// As many digits as a decimal has; nothing for what is too large.
std::optional<zve::Decimal> ToDecimal(zve::Value number) {
    if (const auto* real = std::get_if<double>(&number)) number = zve::decimalOf(*real);
    if (const auto* real = std::get_if<double>(&number); real && std::abs(*real) < 1) return zve::Decimal{};
    if (const auto* whole = std::get_if<std::int64_t>(&number)) return zve::Decimal{*whole, 0};
    const auto* decimal = std::get_if<zve::Decimal>(&number);
    return decimal ? std::optional(*decimal) : std::nullopt;
}

}  // namespace

int zveGetItemNumber(HWND window, long row, int column, double* number) {
    const Cell cell(window, row, column);
    return Give(cell, zve::toDouble(NumberIn(cell.value)), number);
}

int zveGetItemDecimal(HWND window, long row, int column, zve::Decimal* number) {
    const Cell cell(window, row, column);
    return Give(cell, ToDecimal(NumberIn(cell.value)), number);
}

int zveGetItemDateTime(HWND window, long row, int column, zve::DateTime* moment) {
    const Cell cell(window, row, column);
    std::optional<zve::DateTime> found;
    if (const auto* date = std::get_if<zve::Date>(&cell.value)) found = {*date, {}};
    if (const auto* time = std::get_if<zve::Time>(&cell.value)) found = {{}, *time};
    if (const auto* both = std::get_if<zve::DateTime>(&cell.value)) found = *both;
    return Give(cell, found, moment);
}

int zveSetItem(HWND window, long row, int column, const zve::Value& value) {
    const Cell cell(window, row, column);
    if (!cell.exists || cell.control->work.keepsValues()) return -1;
    cell.control->report.rows->set(row, column, value);
    return 0;
}

int zveSetItemString(HWND window, long row, int column, const char* text) {
    return zveSetItem(window, row, column, text ? zve::Value(std::string(text)) : zve::Value());
}

int zveSetItemNumber(HWND window, long row, int column, double number) {
    return zveSetItem(window, row, column, number);
}

int zveSetItemLong(HWND window, long row, int column, std::int64_t number) {
    return zveSetItem(window, row, column, number);
}

int zveSetItemDecimal(HWND window, long row, int column, const zve::Decimal& number) {
    return zveSetItem(window, row, column, number);
}

int zveSetItemDateTime(HWND window, long row, int column, const zve::DateTime& moment) {
    return zveSetItem(window, row, column, moment);
}

void zveGetCurrentCell(HWND window, long* row, int* column) {
    const auto control = ControlWindow::of(window);
    *row = control ? control->currentRow() : 0;
    *column = control && *row ? control->currentColumn() : 0;
}

int zveSetCurrentCell(HWND window, long row, int column) {
    const auto control = ControlWindow::of(window);
    if (!control) return -1;
    if (!column) {
        const auto first = control::FirstCell(control->report, row);
        if (!first) return control->goToRow(row) ? 0 : -1;
        column = first->column;
    }
    return control->setCurrentCell(row, column) ? 0 : -1;
}

std::string zveGetClickedObject(HWND window) {
    const auto control = ControlWindow::of(window);
    if (!control || control->clicked().name.empty()) return {};
    return control->clicked().name + '\t' + std::to_string(control->clicked().row);
}

long zveFind(HWND window, std::string_view condition, long first, long last) {
    const auto control = ControlWindow::of(window);
    if (!control) return -1;
    return control->find(condition, first, last);
}

std::optional<std::vector<zve::Value>> zveValuesShownAs(HWND window, int column, std::string_view text) {
    const auto control = ControlWindow::of(window);
    if (!control || column < 1 || column > control->report.rows->columnCount()) return std::nullopt;
    control->editing.lists.refresh();
    const std::span<const zve::Code> codes = control->report.plan.codesOf(column);
    control::CellKind kind;
    kind.type = control->report.rows->column(column).type();
    std::vector<zve::Value> values;
    const std::string called = zve::asInList(codes, std::string(text)), plain = zve::asLookedFor(called);
    for (const zve::Code& code : codes)
        if (zve::asLookedFor(code.display) == plain) values.push_back(kind.read(code).value);
    const bool tells = !values.empty() || zve::isHiddenKey(codes, called);
    return tells ? std::optional(std::move(values)) : std::nullopt;
}

// ---- Rows between controls, and beside the program

int zveRowsMove(HWND source, long first, long last, HWND target, long before, ZVE_MOVE mode) {
    const auto from = ControlWindow::of(source), to = ControlWindow::of(target);
    if (!from || !to || from->isBusy() || to->isBusy()) return -1;
    return from->moveRows(first, last, *to, before, mode == ZVE_MOVE_ROWS) ? 0 : -1;
}

bool zveReportDataLoad(HWND window, std::string_view block) {
    const auto control = ControlWindow::of(window);
    return control && control->restoreBlock(block);
}

bool zveReportDataStore(HWND window, std::string* block) {
    const auto control = ControlWindow::of(window);
    if (!control) return false;
    *block = control->keptBlock();
    return true;
}

bool zveReportDataStore(HWND window, const std::string& path) {
    const auto control = ControlWindow::of(window);
    return control && control->files.saveReport(path) == 0;
}

bool zveHasUnsavedTexts(HWND window) {
    const auto control = ControlWindow::of(window);
    return control && control->report.richText && control->report.richText->hasUnsaved();
}

bool zveKeepReportData(HWND window, ZVE_OBJECT* object) {
    const auto control = ControlWindow::of(window);
    if (!control || !control->fetchAll()) return false;
    // Those of a crosstab whose columns were fixed belong to these columns.
    const auto crosstab = control::Crosstab::of(*object);
    if (control->report.rows->count() && crosstab && crosstab->hasFixedColumns())
        object->object = control->report.object->object;
    control->giveRows(object->object);
    return true;
}

void zveKeepRowsOf(const zve::Object& other, zve::Object& object) {
    control::KeepRowsOf(other, object);
}

ZVE_OBJECT* zveKeptReport(const ZVE_OBJECT& object, const ZVE_CONTROL& control) {
    return control.section == zve::Section::REPORT ? control::KeptReport(object.object, control).release()
                                                   : nullptr;
}

bool zveKeepsList(const ZVE_OBJECT& object, const ZVE_CONTROL& control) {
    return control.section == zve::Section::COLUMN && control::KeepsList(object.object, control.number("id"));
}

// ---- Editing

std::string zveGetEditText(HWND window) {
    const auto control = ControlWindow::of(window);
    return control ? control->editing.text() : std::string();
}

void zveSetEditText(HWND window, std::string_view text) {
    if (const auto control = ControlWindow::of(window)) control->editing.setText(std::string(text));
}

bool zveIsTyping(HWND window) {
    const auto control = ControlWindow::of(window);
    return control && control->editing.isTyping();
}

bool zveHasTypedText(HWND window) {
    const auto control = ControlWindow::of(window);
    return control && control->editing.hasTypedText();
}

void zveTakeTypedText(HWND window) {
    if (const auto control = ControlWindow::of(window)) control->editing.acceptSilently();
}

bool zveLeaveQueryMode(HWND window) {
    const auto control = ControlWindow::of(window);
    return !control || control->query.finish();
}

namespace {

template <class Change>
void ChangeCodes(HWND window, int column, const Change& change) {
    const auto control = ControlWindow::of(window);
    zve::Element* table = control ? control->report.object->object.first(zve::Section::TABLE) : nullptr;
    if (!table || column < 1 || column > control->report.rows->columnCount()) return;
    zve::Element& changed = table->children[static_cast<std::size_t>(column) - 1];
    std::vector<zve::Code> codes = zve::parseCodeTable(changed.value("values"));
    change(codes);
    changed.set("values", zve::codeTableText(codes));
    control->planAnew();
}

}  // namespace

void zveClearValues(HWND window, int column) {
    ChangeCodes(window, column, [](std::vector<zve::Code>& codes) { codes.clear(); });
}

void zveSetValue(HWND window, int column, int index, std::string_view text) {
    ChangeCodes(window, column, [&](std::vector<zve::Code>& codes) {
        const std::size_t end = text.find('\t');
        const std::string display(text.substr(0, end));
        const zve::Code code{
            display, end == std::string_view::npos ? display : std::string(text.substr(end + 1)), true};
        if (index >= 1 && static_cast<std::size_t>(index) <= codes.size())
            codes[static_cast<std::size_t>(index) - 1] = code;
        else
            codes.push_back(code);
    });
}

HBITMAP zveMetafilePicture(HWND window, SIZE size) {
    const auto control = ControlWindow::of(window);
    return control ? control->picture(size) : nullptr;
}

// ---- Objects of other programs

bool zveOleDeactivate(HWND) {
    return true;
}
bool zveOleFrameActivate(HWND, bool) {
    return false;
}
bool zveOleFrameMessage(HWND, UINT, WPARAM, LPARAM) {
    return false;
}
ZVE_OLESTATE* zveOleState(HWND) {
    return nullptr;
}
