#include "painter/object/messages.h"

#include "engine/engine.h"
#include "resources/resources.h"
#include "resources/texts.h"

int pzvMessageFromId(const PZV_PAINTER& painter, HWND owner, UINT flags, unsigned textId,
                     std::initializer_list<std::string> arguments) {
    return MessageBox(owner ? owner : painter.designWindow, pzvFormatFromId(textId, arguments), painter.title,
                      flags);
}

std::string pzvFormatFromId(unsigned textId, std::initializer_list<std::string> arguments) {
    return kxsysFormat(LoadString(zvResources(), textId), arguments);
}

void pzvStatusMessage(const PZV_PAINTER& painter, unsigned textId) {
    kxsysMessageById(painter.app, zvResources(), textId, KXMSG_PLAIN);
}

PZV_WORKING::PZV_WORKING(const PZV_PAINTER& painter, unsigned textId)
    : painter_(painter), cursor_(SetCursor(LoadCursor(nullptr, IDC_WAIT))) {
    pzvStatusMessage(painter, textId);
}

PZV_WORKING::~PZV_WORKING() {
    SetCursor(cursor_);
    pzvStatusMessage(painter_, texts::kReady);
}

std::string pzvEngineReason() {
    const ZVE_ERROR& error = zveLastError();
    return error.line > 0 ? "Line " + std::to_string(error.line) + ": " + error.text : error.text;
}

std::string pzvOpenFailure(std::string_view name) {
    std::string text = LoadString(zvResources(), texts::kOpenFailed) + '.';
    if (!name.empty()) text += "\n\n" + std::string(name);
    const std::string reason = pzvEngineReason();
    return reason.empty() ? text : text + "\n\n" + reason;
}
