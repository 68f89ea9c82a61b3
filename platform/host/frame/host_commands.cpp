#include <algorithm>
#include <iterator>

#include "host/commands.h"
#include "host/frame/database_session.h"
#include "host/frame/host_menus.h"
#include "host/frame/opened_objects.h"
#include "host/frame/toolbar_controls.h"
#include "host/library_dialogs.h"

namespace host {
namespace {

void ActivateAt(std::size_t index) {
    const Program* program = TheProgram();
    if (index < program->documents.size())
        SendMessage(program->app.mdiClient, WM_MDIACTIVATE,
                    reinterpret_cast<WPARAM>(program->documents[index]->child), 0);
}

void ActivateNext() {
    const auto& documents = TheProgram()->documents;
    for (std::size_t i = 0; i < documents.size(); ++i)
        if (documents[i] == ActiveDocument()) {
            ActivateAt((i + 1) % documents.size());
            return;
        }
}

// Who keeps his changes in one document still saves the others.
void SaveAll() {
    SettleDocuments([](HWND document) {
        SendMessage(document, WM_COMMAND, IDM_SAVE_ALL, 0);
        return true;
    });
}

void ChangeSelection(unsigned command) {
    const DocumentPointer document = ActiveDocument();
    if (!document || !CanRun(*document, command)) return;
    const auto& [format, function] = TheProgram()->dialogs;
    const HWND frame = TheProgram()->app.frameWindow;
    const bool isFormat = command == IDM_DISPLAY_FORMAT;
    std::string present;
    if (isFormat) SendMessage(document->window, KXFM_GETFORMAT, 0, reinterpret_cast<LPARAM>(&present));
    const std::optional<std::string> chosen = isFormat ? format(frame, present) : function(frame);
    if (chosen)
        SendMessage(document->window, KXFM_8, isFormat ? KXAPPLY_FORMAT : KXAPPLY_AGGREGATE,
                    reinterpret_cast<LPARAM>(chosen->c_str()));
}

}  // namespace

void RunHostCommand(unsigned command) {
    Program* program = TheProgram();
    constexpr unsigned kWithDialogs[] = {kNewCommand, kOpenCommand, kConnectCommand, kAddedCommand};
    const DocumentPointer front = ActiveDocument();
    const bool opensDialog = std::ranges::find(kWithDialogs, command) != std::end(kWithDialogs);
    if (opensDialog && front && SendMessage(front->window, KXFM_QUERYDIALOG, 0, 0)) return;
    switch (command) {
        case kNewCommand:
            NewObject();
            return;
        case kOpenCommand:
            OpenObject();
            return;
        case kCloseCommand:
            if (const DocumentPointer document = ActiveDocument()) CloseDocument(document);
            return;
        case kConnectCommand:
            ChooseDatabase(&program->app);
            return;
        case kAddedCommand:
            program->added.run();
            return;
        case kSaveAllCommand:
            SaveAll();
            return;
        case kExitCommand:
            SendMessage(program->app.frameWindow, WM_CLOSE, 0, 0);
            return;
        case kCascadeCommand:
            SendMessage(program->app.mdiClient, WM_MDICASCADE, 0, 0);
            return;
        case kTileCommand:
            SendMessage(program->app.mdiClient, WM_MDITILE, 0, 0);
            return;
        case kNextDocumentCommand:
            ActivateNext();
            return;
        case IDM_DISPLAY_FORMAT:
        case IDM_FUNCTION:
            ChangeSelection(command);
            return;
        case kHelpCommand:
            kxsysShowHelpTopic(&program->app, 0);
            return;
        default:
            break;
    }
    if (command >= kRecentCommands) {
        const std::vector<std::string> names = RecentObjects();
        if (command - kRecentCommands < names.size())
            kxsysOpenObject(&program->app, names[command - kRecentCommands]);
    } else if (command >= kDocumentCommands) {
        ActivateAt(command - kDocumentCommands);
    }
}

}  // namespace host
