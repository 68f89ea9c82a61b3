#include "painter/load/container.h"

#include <algorithm>

#include "control/control.h"
#include "engine/source/embedded.h"
#include "generate/save.h"
#include "host/commands.h"
#include "painter/load/ask_new_object.h"
#include "painter/load/new_object.h"
#include "painter/load/open_object.h"
#include "painter/object/window_messages.h"
#include "resources/resources.h"
#include "runtime/library/library.h"
#include "scope/raised.h"

namespace {

constexpr DWORD kContent = 1;  // no other aspect: no icon, no thumbnail

struct Form {
    PZV_OLEFORMAT format;
    void (*render)(HWND control, SIZE size, PZV_OLEDATA& data);
};
constexpr Form kForms[] = {
    {{3, kContent, 32},
     [](HWND control, SIZE size, PZV_OLEDATA& data) {
         constexpr int kMost = 32767;
         data.picture =
             zveMetafilePicture(control, {std::min<int>(size.cx, kMost), std::min<int>(size.cy, kMost)});
     }},
    {{1, kContent, 1},
     [](HWND control, SIZE, PZV_OLEDATA& data) { data.text = zveDescribe(control, "zevoform.data"); }},
};

const Form* FormOf(const PZV_OLEFORMAT& wanted) {
    const auto found = std::ranges::find_if(kForms, [&](const Form& form) {
        return form.format.format == wanted.format && form.format.aspect == wanted.aspect &&
               form.format.media & wanted.media;
    });
    return found == std::end(kForms) ? nullptr : found;
}

// Nobody sees it: it has the rows that are stored with the object.
HWND RunHidden(const PZV_PAINTER& painter) {
    PZV_COMPILED object = pzvWrittenObject(painter);
    const HWND control = zveCreateWindow("kxzv90", "", WS_CHILD, 0, 0, 1, 1, painter.designWindow, 1000,
                                         zvResources(), object.get());
    if (control) object.release();
    return control;
}

// What the other program does while it is asked, such as to close its editor, would have it asked again.
std::function<int(unsigned)> OneAtATime(std::function<int(unsigned)> callback) {
    if (!callback) return callback;
    return [callback = std::move(callback), isRunning = std::make_shared<bool>(false)](unsigned code) {
        if (*isRunning) return 0;
        const scope::Raised running(*isRunning);
        return callback(code);
    };
}

}  // namespace

bool PZV_ole_create(HWND window, std::function<int(unsigned code)> callback) {
    PZV_PAINTER* painter = pzvPainterOf(window);
    if (!painter) return false;
    painter->heldByContainer = true;
    painter->container = OneAtATime(std::move(callback));
    return true;
}

bool PZV_ole_destroy(HWND window) {
    PZV_PAINTER* painter = pzvPainterOf(window);
    if (painter) painter->container = nullptr;
    return painter != nullptr;
}

int PZV_ole_notify(HWND window, unsigned code) {
    const PZV_PAINTER* painter = pzvPainterOf(window);
    // While it is called it may be taken back or replaced.
    const auto callback = painter ? painter->container : nullptr;
    return callback ? callback(code) : 0;
}

bool PZV_ole_loadfromstorage(HWND window, const KX_LIBOBJECT& storage) {
    PZV_PAINTER* painter = pzvPainterOf(window);
    const PZV_COMPILED object(painter ? zveCompile(storage.source) : nullptr);
    if (!object) return false;
    zve::readEmbedded(object->object, storage.oleData);
    zveSetLibraryList(object.get(), kxvmLibListGet());
    pzvOpenCompiled(*painter, object.get(), PZV_ORIGIN::EMBEDDED);
    pzvPublisherOf(*painter).Publish(nullptr, PZVE_STYLECHANGE, 0, 0);
    return true;
}

bool PZV_ole_savetostorage(HWND window, KX_LIBOBJECT& storage) {
    PZV_PAINTER* painter = pzvPainterOf(window);
    return painter && painter->object && pzvSaveReport(*painter, storage);
}

bool PZV_ole_initnew(HWND window) {
    PZV_PAINTER* painter = pzvPainterOf(window);
    const auto made = painter ? pzvAskNewObject(painter->app, painter->namesColumns) : nullptr;
    if (!made || !pzvInstallNewObject(*painter, *made)) return false;
    SendMessage(painter->documentWindow, WM_COMMAND, IDM_SHOW_WITH_DATA, 0);
    return true;
}

bool PZV_ole_getextent(HWND window, DWORD aspect, SIZE* extent) {
    if (!pzvPainterOf(window) || aspect != kContent) return false;
    *extent = {1000, 1000};
    return true;
}

bool PZV_ole_querygetdata(HWND window, const PZV_OLEFORMAT& format) {
    return pzvPainterOf(window) && FormOf(format);
}

bool PZV_ole_getdata(HWND window, const PZV_OLEFORMAT& format, SIZE size, PZV_OLEDATA* data) {
    const PZV_PAINTER* painter = pzvPainterOf(window);
    const Form* form = FormOf(format);
    if (!painter || !form) return false;
    if (const HWND control = painter->object ? RunHidden(*painter) : nullptr) {
        form->render(control, size, *data);
        DestroyWindow(control);
    }
    return true;
}

bool PZV_ole_sethostnames(HWND window, const std::string& objectName) {
    PZV_PAINTER* painter = pzvPainterOf(window);
    if (!painter || objectName.empty()) return false;
    painter->objectName = objectName;
    const PZV_OBJECTNAMED named{{}, objectName, painter};
    SendMessage(painter->documentWindow, PZVM_OBJECTNAMED, 0, reinterpret_cast<LPARAM>(&named));
    return true;
}
