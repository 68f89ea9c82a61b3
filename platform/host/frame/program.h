// The running program: its application record, its frame window and the documents in it.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "host/frame.h"
#include "host/frame/toolbar_state.h"

namespace host {

struct Document {
    HWND child = nullptr;   // carries caption and close box
    HWND window = nullptr;  // fills it
    PZV_SHEETDESC description;
    std::string menuTitle;
    // Comes to front when this document has closed.
    HWND openedFrom = nullptr;
    HMENU menu = nullptr;
    HACCEL accelerators = nullptr;
    ToolbarState toolbar;
    PZV_STATUSLAYOUT status;
    std::string message;  // the last one that was shown while it was in front
    unsigned messageFlags = 0;
    bool isUnsettled = false;  // not asked yet, or it has followed a saved object since then
};
using DocumentPointer = std::shared_ptr<Document>;

// What the program brings to the host's own commands.
struct AddedCommand {
    std::string text;
    std::function<void()> run;  // null: nothing
};

struct Program {
    KX_APPRECORD app;
    AddedCommand added;
    KXOpenPainter openPainter;
    KX_PAINTERDIALOGS dialogs;
    HWND toolbars = nullptr;
    HWND statusBar = nullptr;
    // Shown while no document is open.
    HMENU emptyMenu = nullptr;
    HACCEL emptyAccelerators = nullptr;
    // In the order of opening.
    std::vector<DocumentPointer> documents;
    std::weak_ptr<Document> active;
};

// The running program; null while no frame runs.
Program* TheProgram();
// The document that the window is, or lies in. Null for none.
DocumentPointer DocumentOf(HWND window);
DocumentPointer ActiveDocument();

// Closes a document that agrees; false when it stays.
bool CloseDocument(const DocumentPointer& document);
bool CloseAllDocuments();
// Lets each document save or answer, the latest first: an object within another one was opened after it, and
// is saved into it. Who follows an object that is saved after his turn has another. False once one refuses.
bool SettleDocuments(const std::function<bool(HWND document)>& settle);

// Brings menu bar, keys, toolbars and status bar in line with the document in front.
void ShowActiveDocument();
void RunHostCommand(unsigned command);

}  // namespace host
