#include "painter/load/data_source.h"

#include "dialogs/datasource/procedure_call.h"
#include "dialogs/datasource/question.h"
#include "dialogs/datasource/sql_select.h"
#include "dialogs/rows/governed_select.h"
#include "engine/iterator/lists.h"
#include "painter/editing/apply_select.h"
#include "painter/load/crosstab.h"
#include "painter/load/painter_record.h"
#include "painter/load/question.h"
#include "painter/object/messages.h"
#include "painter/object/preferences.h"
#include "resources/texts.h"

namespace {

// It has no rows until somebody asks for them.
void TellRebuilt(const PZV_PAINTER& painter) {
    if (pzvIsViewOpen(pzvPublisherOf(painter), PZVIEW_PREVIEW) &&
        !kxsysProfileGetInt(painter.app, PZV_PREFERENCES, "PreviewRetrieve", 1))
        pzvMessageFromId(painter, nullptr, MB_ICONEXCLAMATION, texts::kPreviewRebuilt);
}

// A crosstab's definition and its SELECT only make sense together.
bool Apply(PZV_PAINTER& painter, const PZV_SQLSELECT& select) {
    const bool applied = painter.style() == PZV_STYLE::CROSSTAB
                             ? pzvCrosstabDialog(painter, &select)
                             : pzvApplySelect(painter, painter.designWindow, select.sql,
                                              zve::argumentList(select.arguments), select.question);
    if (applied) TellRebuilt(painter);
    return applied;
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
    const PZV_SELECTED changed = pzvSqlSelectDialog(
        painter.designWindow, transaction, select, [&](HWND dialog, const std::string& sql) {
            return pzvGovernorAllows(painter.app, dialog, transaction, sql);
        });
    if (changed == PZV_SELECTED::CANCELLED || changed == PZV_SELECTED::SAME) return false;
    if (painter.style() != PZV_STYLE::CROSSTAB || changed == PZV_SELECTED::COLUMNS)
        return Apply(painter, select);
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

bool EditCall(PZV_PAINTER& painter) {
    if (!pzvConnect(painter)) return false;
    const PZV_TABLEDEF& table = painter.object->table;
    PZV_SQLSELECT call{table.retrieve, table.arguments};
    return pzvProcedureCallDialog(painter.designWindow, *painter.app->transaction, call.sql,
                                  call.arguments) &&
           (call.sql != table.retrieve || call.arguments != table.arguments) && Apply(painter, call);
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
