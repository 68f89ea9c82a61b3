// The frame's menu bars: a document's menus with the host's own items round them.
#pragma once

#include "host/frame/program.h"

namespace host {

// Commands of a document lie below.
constexpr unsigned kFirstHostCommand = 40000;
constexpr unsigned kNewCommand = 40001;
constexpr unsigned kOpenCommand = 40002;
constexpr unsigned kExitCommand = 40003;
constexpr unsigned kCascadeCommand = 40004;
constexpr unsigned kTileCommand = 40005;
constexpr unsigned kHelpCommand = 40006;
constexpr unsigned kNextDocumentCommand = 40007;
constexpr unsigned kConnectCommand = 40008;  // the next two are in commands.h
constexpr unsigned kAddedCommand = 40011;
constexpr unsigned kDocumentCommands = 40100;  // one for each open document
constexpr unsigned kRecentCommands = 40200;    // one for each recent object
// Two commands of the host that documents name, too.
constexpr unsigned kSaveAllCommand = 167;
constexpr unsigned kCloseCommand = 2290;

bool IsHostCommand(unsigned command);
// Puts the host's items round those of a document's menu; with a null module they are all.
HMENU MakeFrameMenu(HINSTANCE module, unsigned menu);
HACCEL MakeFrameAccelerators(HINSTANCE module, unsigned accelerators);
// The lists of documents and recent objects are made when their menu opens.
void FillHostPopup(HMENU popup);

}  // namespace host
