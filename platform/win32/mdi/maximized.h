// A maximized document has no caption of its own: the frame window's caption names it, and its buttons stand
// in the frame's menu bar.
#pragma once

class QMdiArea;
class QMdiSubWindow;

namespace win32 {

// The frame can take over for the document's caption.
bool CanMergeCaption(const QMdiArea& client);
// Shows the frame's caption and menu bar as the document in front needs them; null for none.
void MergeCaption(QMdiArea& client, QMdiSubWindow* front);

}  // namespace win32
