#include "painter/load/crosstab.h"

#include "engine/iterator/lists.h"
#include "generate/crosstab.h"
#include "generate/data_source.h"
#include "painter/load/painter_record.h"
#include "painter/load/rebuild.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

bool pzvCrosstabDialog(PZV_PAINTER& painter, const PZV_SQLSELECT* other) {
    const PZV_COMPILED before = pzvWrittenObject(painter);
    const zve::Element& table = before->object.need(zve::Section::TABLE);
    PZV_COMPILED base;
    if (pzvConnect(painter)) {
        KX_TRANSACTION& transaction = *painter.app->transaction;
        base = other ? pzvOtherCrosstabBase(transaction, other->sql, zve::argumentList(other->arguments),
                                            *before)
                     : pzvCrosstabBase(transaction, std::string(pzvSourceIn(table)), table.value("arguments"),
                                       before.get());
    }
    if (base && other)
        pzvSetSource(base->object.need(zve::Section::TABLE), other->sql, zve::argumentList(other->arguments),
                     other->question);
    if (!base) {
        pzvMessageFromId(painter, nullptr, MB_OK, texts::kCannotRecreateEnvironment);
        return false;
    }
    const PZV_COMPILED made = pzvDefineCrosstab({.app = painter.app,
                                                 .owner = painter.designWindow,
                                                 .title = painter.title,
                                                 .base = base.get(),
                                                 .before = before.get()});
    if (made) pzvReplaceDesign(painter, *made);
    return made != nullptr;
}
