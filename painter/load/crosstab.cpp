#include "painter/load/crosstab.h"

#include "engine/iterator/lists.h"
#include "engine/source/writer.h"
#include "generate/crosstab.h"
#include "generate/data_source.h"
#include "painter/load/open_object.h"
#include "painter/load/painter_record.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace {

bool Define(PZV_PAINTER& painter, HWND owner, const PZV_COMPILED& base, const std::string& error,
            const PZV_COMPILED& before) {
    if (!base) {
        const std::string text = pzvFormatFromId(texts::kCannotRecreateEnvironment);
        MessageBox(owner, error.empty() ? text : text + "\r\n\r\n" + error, painter.title, MB_OK);
        return false;
    }
    const PZV_COMPILED made = pzvDefineCrosstab({.app = painter.app,
                                                 .owner = owner,
                                                 .title = painter.title,
                                                 .base = base.get(),
                                                 .before = before.get()});
    if (made && zve::writeObject(made->object) != zve::writeObject(before->object))
        pzvReplaceDesign(painter, *made);
    return made != nullptr;
}

}  // namespace

bool pzvCrosstabDialog(PZV_PAINTER& painter) {
    const PZV_COMPILED before = pzvWrittenObject(painter);
    const bool hasSource = !pzvSourceIn(*before->object.first(zve::Section::TABLE)).empty();
    const bool isReady = !hasSource || pzvConnect(painter);
    std::string error;
    const PZV_COMPILED base = isReady ? pzvCrosstabBase(painter.app->transaction, *before, error) : nullptr;
    return Define(painter, painter.designWindow, base, error, before);
}

bool pzvCrosstabDialog(PZV_PAINTER& painter, HWND owner, const PZV_SQLSELECT& other,
                       std::span<const ZVE_NEWCOLUMN> described) {
    const PZV_COMPILED before = pzvWrittenObject(painter);
    const std::string arguments = zve::argumentList(other.arguments);
    PZV_COMPILED base;
    std::string error;
    if (pzvConnect(painter))
        base =
            pzvOtherCrosstabBase(*painter.app->transaction, other.sql, arguments, described, *before, error);
    if (base) pzvSetSource(base->object.need(zve::Section::TABLE), other.sql, arguments, other.question);
    return Define(painter, owner, base, error, before);
}
