#include "painter/load/crosstab.h"

#include "generate/crosstab.h"
#include "painter/load/rebuild.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace {

bool Connect(PZV_PAINTER& painter) {
    KX_APPRECORD* app = painter.app;
    if (!app->transaction && kxdtsConnect(app, painter.title, painter.designWindow))
        painter.connectedHere = true;
    return app->transaction != nullptr;
}

}  // namespace

bool pzvCrosstabDialog(PZV_PAINTER& painter, bool hasOtherSource) {
    const PZV_COMPILED before = pzvWrittenObject(painter);
    const zve::Element& table = before->object.need(zve::Section::TABLE);
    const PZV_COMPILED base =
        Connect(painter) ? pzvCrosstabBase(*painter.app->transaction, std::string(table.value("retrieve")),
                                           table.value("arguments"), before.get())
                         : nullptr;
    if (!base) {
        pzvMessageFromId(painter, nullptr, MB_OK, texts::kCannotRecreateEnvironment);
        return false;
    }
    const PZV_COMPILED made = pzvDefineCrosstab({.app = painter.app,
                                                 .owner = painter.designWindow,
                                                 .title = painter.title,
                                                 .base = base.get(),
                                                 .before = before.get(),
                                                 .mustBeComplete = hasOtherSource});
    if (made) pzvReplaceDesign(painter, *made);
    return made != nullptr;
}
