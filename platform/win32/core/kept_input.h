// Input that waits until some work has ended.
#pragma once

class QEvent;
class QObject;

namespace win32 {

bool IsInputKept();
bool IsKeptInputDue();  // the work has ended, and not all has been given back yet
// Whether the event was put aside for later.
bool KeepInput(QObject* receiver, const QEvent& event);

}  // namespace win32
