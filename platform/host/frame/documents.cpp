// Document windows: a child window of the frame with its caption, and the window that fills it.
#include <QApplication>
#include <QWidget>
#include <algorithm>
#include <utility>

#include "host/frame/database_session.h"
#include "host/frame/host_menus.h"
#include "host/frame/program.h"
#include "host/frame/toolbars.h"
#include "host/look/glyphs.h"
#include "win32/core/window_object.h"

using namespace host;

namespace {

// Runs while the content window is going away. The caller's own pointer keeps the document alive
// after the list lets go of it, so the later steps can still read it. The caption is closed by a
// posted message, so that happens only after the current destruction has run its course.
void Forget(const DocumentPointer& document) {
    Program* program = TheProgram();
    std::erase(program->documents, document);
    if (ActiveDocument() == document || program->active.expired()) {
        program->active.reset();
        ShowActiveDocument();
    }
    // The exchange leaves null behind, so kxsysGetFrameMenu can't hand out a destroyed menu and a
    // second pass has no old handle to destroy.
    DestroyMenu(std::exchange(document->menu, nullptr));
    DestroyAcceleratorTable(std::exchange(document->accelerators, nullptr));
    // The caption without its document would be an empty shell.
    PostMessage(document->child, WM_CLOSE, 0, 0);
    // Goes back to the document from which this one was opened, as kxsysSetFrameValue recorded it.
    // Nothing happens when no document belongs to that window any more.
    kxsysShowOwnerWindow(&program->app, reinterpret_cast<WPARAM>(document->openedFrom));
}

// Answers that mean something of their own, 0 included.
bool IsAnsweredByOwner(UINT message) {
    return message == WM_CLOSE || message == WM_QUERYENDSESSION || message == WM_COMMAND ||
           message == WM_NOTIFY || message >= WM_USER;
}

// The owner hears each message first; the default procedure follows unless the message is one
// whose answer belongs to the owner alone.
LRESULT WindowProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (!TheProgram()) return DefWindowProc(window, message, wParam, lParam);
    DocumentPointer document = DocumentOf(window);
    // The parameter points to the local pointer in kxsysCreateSheet, which is valid because this
    // message arrives before CreateWindowEx returns. The handle is stored before the owner hears
    // of the creation, so it can already be used there.
    if (message == WM_CREATE) {
        const auto* create = reinterpret_cast<const CREATESTRUCT*>(lParam);
        document = *static_cast<const DocumentPointer*>(create->lpCreateParams);
        document->window = window;
    }
    if (!document || !document->description.owner) return DefWindowProc(window, message, wParam, lParam);
    // Any message may be the last one that the owner hears.
    const std::shared_ptr<KXDocumentOwner> owner = document->description.owner;
    const LRESULT answer = owner->DocumentProc(window, message, wParam, lParam);
    // The program is looked up again because the owner's code has run in between. The document
    // drops its owner first, but the local copy holds the owner until this procedure returns, thus
    // beyond the check of the connection.
    if (message == WM_NCDESTROY && TheProgram()) {
        document->description.owner.reset();
        Forget(document);
        EndUnusedConnection(&TheProgram()->app);
    }
    // The default handling of WM_CLOSE would destroy the window even though the owner had refused.
    if (IsAnsweredByOwner(message)) return answer;
    const LRESULT standard = DefWindowProc(window, message, wParam, lParam);
    return answer ? answer : standard;
}

LRESULT ChildProcedure(HWND child, UINT message, WPARAM wParam, LPARAM lParam) {
    const DocumentPointer document = TheProgram() ? DocumentOf(child) : nullptr;
    // Without a document the switch sees WM_NULL and takes the default branch, which still passes
    // on the real message.
    switch (document ? message : WM_NULL) {
        case WM_SIZE:
            // The new size comes packed in lParam, width in the low word: 0x01F40320 means 800
            // wide and 500 high.
            MoveWindow(document->window, 0, 0, LOWORD(static_cast<WPARAM>(lParam)),
                       HIWORD(static_cast<WPARAM>(lParam)), true);
            return 0;
        case WM_SETFOCUS:
            SetFocus(document->window);
            return 0;
        case WM_MDIACTIVATE:
            // Both the child that loses activation and the one that gains it get this message;
            // lParam names the one that gains it.
            if (reinterpret_cast<HWND>(lParam) == child) {
                TheProgram()->active = document;
                ShowActiveDocument();
            }
            return 0;
        case WM_CLOSE:
            CloseDocument(document);
            return 0;
        default:
            return DefWindowProc(child, message, wParam, lParam);
    }
}

bool RegisterDocumentClasses() {
    const auto add = [](std::string_view name, WNDPROC procedure) {
        WNDCLASS description;
        description.lpfnWndProc = procedure;
        description.hCursor = LoadCursor(nullptr, IDC_ARROW);
        description.lpszClassName = name;
        // What lies in them covers them: a plain window's picture would never be seen.
        return win32::RegisterWidgetClass(
            description, [](const CREATESTRUCT&, QWidget* parent) { return new QWidget(parent); });
    };
    return add("KXDOCUMENT", ChildProcedure) && add("KXDOCUMENTWINDOW", WindowProcedure);
}

// A calmer caption than the colour of selections, which the document's own controls keep.
void DressCaption(const Document& document) {
    const win32::WindowObject* child = win32::FindWindowObject(document.child);
    QPalette palette = QApplication::palette();
    palette.setColor(QPalette::Highlight, QColor(0x5b, 0x72, 0x91));
    child->frame->setPalette(palette);
    // Qt hands a palette down to child widgets, so the client area gets the application's palette
    // back explicitly.
    child->client->setPalette(QApplication::palette());
    const QIcon own = CommandIcon(document.description.module, document.description.icon);
    child->frame->setWindowIcon(own.isNull() ? GlyphIcon(Glyph::Object) : own);
}

}  // namespace

// False means that the owner refused by a nonzero answer to WM_CLOSE, and everything stays open.
// Otherwise destroying the child takes a content window that still exists with it, which leads to
// Forget.
bool host::CloseDocument(const DocumentPointer& document) {
    if (IsWindow(document->window) && SendMessage(document->window, WM_CLOSE, 0, 0) != 0) return false;
    DestroyWindow(document->child);
    return true;
}

HWND kxsysCreateSheet(KX_APPRECORD* app, const PZV_SHEETDESC& description) {
    // Registration is tried once per run; if it fails, every later call returns null too.
    static const bool registered = RegisterDocumentClasses();
    if (!registered || !app || !description.owner) return nullptr;
    auto document = std::make_shared<Document>();
    document->description = description;
    document->menu = MakeFrameMenu(description.module, description.menu);
    document->accelerators = MakeFrameAccelerators(description.module, description.accelerators);
    TheProgram()->documents.push_back(document);

    document->child = CreateWindowEx(WS_EX_MDICHILD, "KXDOCUMENT", "", WS_CHILD | WS_CLIPCHILDREN,
                                     CW_USEDEFAULT, CW_USEDEFAULT, CW_USEDEFAULT, CW_USEDEFAULT,
                                     app->mdiClient, nullptr, description.module, nullptr);
    DressCaption(*document);
    RECT room;
    GetClientRect(document->child, &room);
    const HWND window =
        CreateWindowEx(0, "KXDOCUMENTWINDOW", "", WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN, 0, 0, room.right,
                       room.bottom, document->child, nullptr, description.module, &document);
    if (!window) {
        DestroyWindow(document->child);
        return nullptr;
    }
    // The new document is already in the list, so a size of 1 means that no other is open.
    const bool first = TheProgram()->documents.size() == 1;
    ShowWindow(document->child, first ? SW_MAXIMIZE : SW_SHOW);
    SendMessage(app->mdiClient, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(document->child), 0);
    // The owner may have destroyed its window while it handled the messages above; the caller then
    // gets null instead of a dead handle.
    return IsWindow(window) ? window : nullptr;
}

// The menu still belongs to the document and is destroyed with it, so callers mustn't destroy it
// or keep it longer.
HMENU kxsysGetFrameMenu(KX_APPRECORD*, HWND window) {
    const DocumentPointer document = DocumentOf(window);
    return document ? document->menu : nullptr;
}

void kxsysSetMenuTitle(KX_APPRECORD*, HWND window, std::string_view title) {
    if (const DocumentPointer document = DocumentOf(window)) document->menuTitle = title;
}

LRESULT kxsysSendToSheets(KX_APPRECORD*, UINT message, WPARAM wParam, LPARAM lParam) {
    if (!TheProgram()) return 0;
    // Works on a copy, since a receiver may close documents and so change the list. The first
    // nonzero answer ends the round: after 0, 0 and 5 the result is 5, and a fourth document hears
    // nothing.
    const std::vector<DocumentPointer> documents = TheProgram()->documents;
    for (const DocumentPointer& document : documents)
        if (const LRESULT answer = SendMessage(document->window, message, wParam, lParam)) return answer;
    return 0;
}

LRESULT kxsysSendFrameMessage(KX_APPRECORD* app, UINT message, WPARAM wParam, LPARAM lParam) {
    // Every document hears of a saved object.
    if (message == KXFM_OBJECTSAVED) {
        // Here no answer stops the round; a nonzero one only marks its document as unsettled.
        const std::vector<DocumentPointer> documents = TheProgram()->documents;
        for (const DocumentPointer& document : documents)
            if (SendMessage(document->window, message, wParam, lParam)) document->isUnsettled = true;
        return 0;
    }
    return SendMessage(app->frameWindow, message, wParam, lParam);
}

void kxsysSetFrameValue(KX_APPRECORD*, WPARAM value) {
    if (const DocumentPointer document = ActiveDocument())
        document->openedFrom = reinterpret_cast<HWND>(value);
}

void kxsysShowOwnerWindow(KX_APPRECORD* app, WPARAM window) {
    if (const DocumentPointer document = DocumentOf(reinterpret_cast<HWND>(window)))
        SendMessage(app->mdiClient, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(document->child), 0);
}
