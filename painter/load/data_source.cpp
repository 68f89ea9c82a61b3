#include "painter/load/data_source.h"

#include "dialogs/datasource/procedure_call.h"
#include "dialogs/datasource/question.h"
#include "dialogs/datasource/sql_select.h"
#include "dialogs/presentation/grid_options.h"
#include "dialogs/rows/governor_refusals.h"
#include "engine/iterator/lists.h"
#include "generate/crosstab.h"
#include "generate/data_source.h"
#include "painter/editing/apply_select.h"
#include "painter/editing/group_order.h"
#include "painter/load/crosstab.h"
#include "painter/load/painter_record.h"
#include "painter/load/question.h"
#include "painter/object/messages.h"
#include "painter/parts/design.h"
#include "resources/texts.h"

namespace {

// It has no rows until somebody asks for them.
void TellRebuilt(const PZV_PAINTER& painter, HWND owner = nullptr) {
    if (pzvIsViewOpen(pzvPublisherOf(painter), PZVIEW_PREVIEW) &&
        !pzvReadGridOptions(painter.app).retrievesOnPreview)
        pzvMessageFromId(painter, owner, MB_ICONEXCLAMATION, texts::kPreviewRebuilt);
}

// A crosstab's definition and its SELECT only make sense together. False: the database or the person refused.
bool Replace(PZV_PAINTER& painter, HWND owner, const PZV_SQLSELECT& select) {
    const PZV_DESIGNSOURCE before = painter.object->source;
    const bool isAccepted = painter.style() == PZV_STYLE::CROSSTAB
                                ? pzvCrosstabDialog(painter, owner, select)
                                : pzvApplySelect(painter, owner, select.sql,
                                                 zve::argumentList(select.arguments), select.question);
    if (painter.object->source == before) return isAccepted;
    pzvOrderChanged(painter);
    TellRebuilt(painter, owner);
    return isAccepted;
}

// False: nothing changed.
bool Apply(PZV_PAINTER& painter, const PZV_SQLSELECT& select) {
    const PZV_DESIGNSOURCE before = painter.object->source;
    return Replace(painter, painter.designWindow, select) && painter.object->source != before;
}

bool AskAgain(PZV_PAINTER& painter, PZV_SQLSELECT select) {
    const PZV_TABLEDEF& table = painter.object->table;
    if (!pzvAskQuestion(painter.app, painter.designWindow, select)) return false;
    if (select.sql != table.retrieve) return Apply(painter, select);
    if (select.question == table.language) return false;
    pzvSetSelect(painter, select.sql, zve::argumentList(select.arguments), select.question);
    return true;
}

bool EditSelect(PZV_PAINTER& painter, PZV_SQLSELECT select) {
    KX_TRANSACTION& transaction = *painter.app->transaction;
    const auto isAllowed = [&](HWND dialog, const std::string& sql) {
        return pzvGovernorAllows(painter.app, dialog, transaction, sql);
    };
    const auto fault = [&](const std::vector<KX_DBCOLUMN>& columns) {
        return painter.style() == PZV_STYLE::CROSSTAB ? std::string() : pzvColumnsFault(painter, columns);
    };
    select.keepsRows = pzvGovernorKeepsRows(painter.app);
    const PZV_SELECTED changed =
        pzvSqlSelectDialog(painter.designWindow, transaction, select, isAllowed, fault);
    const bool isCrosstab = painter.style() == PZV_STYLE::CROSSTAB;
    // The tables may have got other columns, or the same ones other types.
    const bool isSame = changed == PZV_SELECTED::SAME && isCrosstab;
    if (changed == PZV_SELECTED::CANCELLED || isSame) return false;
    if (!isCrosstab || changed == PZV_SELECTED::COLUMNS) return Apply(painter, select);
    pzvSetSelect(painter, select.sql, zve::argumentList(select.arguments));
    TellRebuilt(painter);
    return true;
}

bool EditSelectOrQuestion(PZV_PAINTER& painter) {
    if (!pzvConnect(painter)) return false;
    const PZV_TABLEDEF& table = painter.object->table;
    const PZV_SQLSELECT select{table.retrieve, table.arguments};
    if (table.language.empty()) return EditSelect(painter, select);
    const unsigned refusal = EwizRefusal(painter.app, painter.designWindow);
    if (!refusal) return AskAgain(painter, {select.sql, select.arguments, table.language});
    pzvMessageFromId(painter, nullptr, MB_ICONEXCLAMATION, texts::kQuestionAsSelect,
                     {pzvFormatFromId(refusal)});
    return EditSelect(painter, select);
}

// Without the arguments, and with the number of the result that is read.
std::string_view CalledIn(std::string_view call) {
    return call.substr(0, call.find_first_of(";=:'\""));
}

// What a crosstab is made of stands in no table.
PZV_RESULTSET ResultSetOf(const PZV_PAINTER& painter) {
    if (painter.style() != PZV_STYLE::CROSSTAB) return pzvResultSetIn(painter.object->source->object);
    const PZV_COMPILED crosstab = pzvWrittenObject(painter);
    std::string error;
    const PZV_COMPILED base = pzvCrosstabBase(painter.app->transaction, *crosstab, error);
    return base ? pzvResultSetIn(base->object) : PZV_RESULTSET{};
}

bool DescribeResultSet(PZV_PAINTER& painter, PZV_RESULTSET resultSet) {
    if (!pzvModifyResultSetDialog(painter.designWindow, painter.app->transaction, resultSet)) return false;
    if (painter.style() != PZV_STYLE::CROSSTAB) {
        pzvApplyResultSet(painter, painter.designWindow, resultSet);
    } else {
        std::vector<ZVE_NEWCOLUMN> columns;
        for (const PZV_DESCRIBEDCOLUMN& column : resultSet.columns) columns.push_back(column.column);
        const PZV_SQLSELECT source{resultSet.call, resultSet.arguments};
        if (!pzvCrosstabDialog(painter, painter.designWindow, source, columns)) return false;
    }
    TellRebuilt(painter);
    return true;
}

bool EditCall(PZV_PAINTER& painter) {
    if (!pzvConnect(painter)) return false;
    KX_TRANSACTION& transaction = *painter.app->transaction;
    const PZV_TABLEDEF& table = painter.object->table;
    PZV_SQLSELECT call{table.retrieve, table.arguments};
    if (!pzvProcedureCallDialog(painter.designWindow, transaction, call.sql, call.arguments) ||
        (call.sql == table.retrieve && call.arguments == table.arguments))
        return false;
    const bool mustDescribe = CalledIn(call.sql) != CalledIn(table.retrieve) &&
                              !pzvTellsColumns(transaction, call.sql, zve::argumentList(call.arguments));
    if (!mustDescribe) return Apply(painter, call);
    PZV_RESULTSET resultSet = ResultSetOf(painter);
    resultSet.call = call.sql;
    resultSet.arguments = call.arguments;
    return DescribeResultSet(painter, std::move(resultSet));
}

bool ApplyText(PZV_PAINTER& painter, HWND dialog, const PZV_SELECTCHANGE& entered) {
    const PZV_TABLEDEF& table = painter.object->table;
    const bool isSame = entered.sql == table.retrieve && entered.arguments == table.arguments;
    if (isSame && painter.style() == PZV_STYLE::CROSSTAB) return true;
    return pzvConnect(painter) &&
           pzvGovernorAllows(painter.app, dialog, *painter.app->transaction, entered.sql) &&
           Replace(painter, dialog, {entered.sql, entered.arguments, isSame ? table.language : ""});
}

}  // namespace

bool pzvEditDataSource(PZV_PAINTER& painter) {
    switch (painter.object->table.dataSource) {
        case ZVE_DATASOURCE::SELECT:
            return EditSelectOrQuestion(painter);
        case ZVE_DATASOURCE::PROCEDURE:
            return EditCall(painter);
        default:
            return false;
    }
}

bool pzvResultSetDialog(PZV_PAINTER& painter) {
    const ZVE_DATASOURCE source = painter.object->table.dataSource;
    if (source == ZVE_DATASOURCE::SELECT || (source == ZVE_DATASOURCE::PROCEDURE && !pzvConnect(painter)))
        return false;
    return DescribeResultSet(painter, ResultSetOf(painter));
}

PZV_SELECTCHANGE pzvSelectChangeOf(PZV_PAINTER& painter) {
    return {
        .sql = painter.object->table.retrieve,
        .arguments = painter.object->table.arguments,
        .verify =
            [&painter](HWND dialog, const PZV_SELECTCHANGE& entered) {
                if (pzvConnect(painter))
                    pzvVerifySelect(painter, dialog, entered.sql, zve::argumentList(entered.arguments));
            },
        .apply = [&painter](HWND dialog,
                            const PZV_SELECTCHANGE& entered) { return ApplyText(painter, dialog, entered); }};
}
