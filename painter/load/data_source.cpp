#include "painter/load/data_source.h"

#include "dialogs/datasource/procedure_call.h"
#include "dialogs/datasource/sql_select.h"
#include "dialogs/rows/governed_select.h"
#include "engine/iterator/lists.h"
#include "painter/editing/apply_select.h"
#include "painter/load/crosstab.h"
#include "painter/load/painter_record.h"
#include "painter/object/messages.h"
#include "painter/object/preferences.h"
#include "resources/texts.h"

namespace {

// Its definition and its SELECT only make sense together.
bool ApplyToCrosstab(PZV_PAINTER& painter, const PZV_SQLSELECT& select, PZV_SELECTED changed) {
    if (changed == PZV_SELECTED::COLUMNS) return pzvCrosstabDialog(painter, &select);
    pzvSetSelect(painter, select.sql, zve::argumentList(select.arguments));
    return true;
}

// It has no rows until somebody asks for them.
void TellRebuilt(const PZV_PAINTER& painter) {
    if (pzvIsViewOpen(pzvPublisherOf(painter), PZVIEW_PREVIEW) &&
        !kxsysProfileGetInt(painter.app, PZV_PREFERENCES, "PreviewRetrieve", 1))
        pzvMessageFromId(painter, nullptr, MB_ICONEXCLAMATION, texts::kPreviewRebuilt);
}

bool EditSelect(PZV_PAINTER& painter) {
    if (!pzvConnect(painter)) return false;
    KX_TRANSACTION& transaction = *painter.app->transaction;
    const PZV_TABLEDEF& table = painter.object->table;
    PZV_SQLSELECT select{table.retrieve, table.arguments};
    const PZV_SELECTED changed = pzvSqlSelectDialog(
        painter.designWindow, transaction, select, [&](HWND dialog, const std::string& sql) {
            return pzvGovernorAllows(painter.app, dialog, transaction, sql);
        });
    if (changed == PZV_SELECTED::CANCELLED || changed == PZV_SELECTED::SAME) return false;
    const bool applied =
        painter.style() == PZV_STYLE::CROSSTAB
            ? ApplyToCrosstab(painter, select, changed)
            : pzvApplySelect(painter, painter.designWindow, select.sql, zve::argumentList(select.arguments));
    if (applied) TellRebuilt(painter);
    return applied;
}

bool EditCall(PZV_PAINTER& painter) {
    if (!pzvConnect(painter)) return false;
    const PZV_TABLEDEF& table = painter.object->table;
    PZV_SQLSELECT call{table.retrieve, table.arguments};
    if (!pzvProcedureCallDialog(painter.designWindow, *painter.app->transaction, call.sql, call.arguments) ||
        (call.sql == table.retrieve && call.arguments == table.arguments))
        return false;
    const bool applied =
        painter.style() == PZV_STYLE::CROSSTAB
            ? pzvCrosstabDialog(painter, &call)
            : pzvApplySelect(painter, painter.designWindow, call.sql, zve::argumentList(call.arguments));
    if (applied) TellRebuilt(painter);
    return applied;
}

}  // namespace

bool pzvEditDataSource(PZV_PAINTER& painter) {
    switch (painter.object->table.dataSource) {
        case ZVE_DATASOURCE::SELECT:
            return EditSelect(painter);
        case ZVE_DATASOURCE::PROCEDURE:
            return EditCall(painter);
        default:
            return false;
    }
}
