// The line below the documents: messages to the person at the left, the document's panes behind them.
#pragma once

#include "database/database.h"
#include "host/frame/program.h"

namespace host {

HWND CreateStatusBar(HWND frame);
int StatusBarHeight();
int RoomForPanes();                            // the width that the document's panes have
void ShowConnection(const KX_DBLOGIN& login);  // none has no database
// Null for none.
void ShowStatusOf(const DocumentPointer& document);
void ShowStatusMessage(std::string_view text, unsigned flags);
bool HasWarning(const Document& document);  // or an error
// Since the program started: tells whether somebody has spoken meanwhile.
unsigned CountStatusMessages();
// Shows an error that was just told again once the event at hand is over, as others may speak until then.
void KeepStatusError();

}  // namespace host
