// The controls of the toolbars. Each shows what the document set and reports what the person does.
#pragma once

#include <QToolButton>
#include <QWidget>

#include "host/frame/program.h"

namespace host {

class ToolbarControl {
  public:
    virtual ~ToolbarControl() = default;
    virtual void showState(const Document& document) = 0;
};

// Never null; the text box is an empty place that the area fills with its EDIT window.
QWidget* MakeToolbarControl(const Document& document, unsigned command, QWidget* parent);

// By the document's menu and what it said of the command.
bool CanRun(const Document& document, unsigned command);
// Buttons also wait until a new document has said what can run.
bool IsButtonEnabled(const Document& document, unsigned command);

// Sends a toolbar's command to the document in front.
void PostToolbarCommand(unsigned command, unsigned notification = 0);
void SendTextStyle(const KXTEXTSTYLE& style);
void SendColorChoice(unsigned control, COLORREF color);

int ToolbarIconSide(const QWidget& widget);

}  // namespace host
