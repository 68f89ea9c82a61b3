// A toolbar button that shows a colour and lets the person choose another one.
#pragma once

#include <QToolButton>

#include "host/frame/toolbar_controls.h"

namespace host {

class ColorButton final : public QToolButton, public ToolbarControl {
  public:
    ColorButton(const Document& document, unsigned command, QWidget* parent);
    void showState(const Document& document) override;

  private:
    void choose(COLORREF color);
    void drawIcon();

    unsigned command_;
    COLORREF color_ = 0;
    COLORREF drawn_ = ~0u;
};

}  // namespace host
