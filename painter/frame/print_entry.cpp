#include "painter/frame/entry.h"
#include "painter/load/open_object.h"
#include "painter/load/painter_record.h"
#include "painter/object/titles.h"
#include "painter/printing/printing.h"
#include "runtime/library/library.h"

bool PZV_PrintLibraryEntry(KX_APPRECORD* app, const std::string& library, const std::string& entry,
                           HWND owner, HDC printer) {
    std::unique_ptr<PZV_PAINTER> painter = pzvCreatePrintRecord(app);
    const HWND surface = painter->surface;
    const std::string name = kxvmLibJoinName(library, pzvWithoutExtension(entry));
    const PZV_COMPILED object = pzvLoadLibraryEntry(*painter, name);
    if (object) {
        pzvLoadObject(*painter, object.get());
        painter->objectName = name;
        if (IsWindow(owner)) pzvPrintObjectPages(*painter, printer, owner);
    }
    painter.reset();
    DestroyWindow(surface);
    return object != nullptr;
}
