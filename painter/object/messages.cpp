#include "painter/object/messages.h"

#include "engine/engine.h"
#include "resources/resources.h"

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

std::string pzvOpenFailure(std::string_view name) {
    const ZVE_ERROR& error = zveLastError();
    std::string text = LoadString(zvResources(), 3238) + ".\n\n" + std::string(name);
    if (error.text.empty()) return text;
    text += "\n\n";
    if (error.line > 0) text += "Line " + std::to_string(error.line) + ": ";
    return text + error.text;
}
