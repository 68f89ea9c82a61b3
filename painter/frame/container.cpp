#include "painter/frame/container.h"

#include "generate/save.h"
#include "painter/load/rebuild.h"
#include "painter/object/window_messages.h"
#include "runtime/library/library.h"

bool PZV_ole_create(HWND window, std::function<int(unsigned code)> callback) {
    PZV_PAINTER* painter = pzvPainterOf(window);
    if (!painter) return false;
    painter->heldByContainer = true;
    painter->container = std::move(callback);
    return true;
}

bool PZV_ole_destroy(HWND window) {
    PZV_PAINTER* painter = pzvPainterOf(window);
    if (painter) painter->container = nullptr;
    return painter != nullptr;
}

int PZV_ole_notify(HWND window, unsigned code) {
    const PZV_PAINTER* painter = pzvPainterOf(window);
    return painter && painter->container ? painter->container(code) : 0;
}

bool PZV_ole_loadfromstorage(HWND window, const KX_LIBOBJECT& storage) {
    PZV_PAINTER* painter = pzvPainterOf(window);
    const PZV_COMPILED object(painter ? zveCompile(storage.source) : nullptr);
    if (!object) return false;
    pzvOpenCompiled(*painter, object.get(), PZV_ORIGIN::EMBEDDED);
    painter->embeddedData = storage.oleData;
    pzvPublisherOf(*painter).Publish(nullptr, PZVE_STYLECHANGE, 0, 0);
    return true;
}

bool PZV_ole_savetostorage(HWND window, KX_LIBOBJECT& storage) {
    PZV_PAINTER* painter = pzvPainterOf(window);
    return painter && painter->object && pzvSaveReport(*painter, storage);
}

bool PZV_ole_sethostnames(HWND window, const std::string& objectName) {
    PZV_PAINTER* painter = pzvPainterOf(window);
    if (!painter || objectName.empty()) return false;
    painter->objectName = objectName;
    const PZV_OBJECTNAMED named{{}, objectName, painter};
    SendMessage(painter->documentWindow, PZVM_OBJECTNAMED, 0, reinterpret_cast<LPARAM>(&named));
    return true;
}
