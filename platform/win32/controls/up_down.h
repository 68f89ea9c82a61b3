// "msctls_updown32": two arrows that count in the entry field beside them, their buddy.
#pragma once

#include <QWidget>

#include "win32/controls/control.h"

namespace win32 {

class UpDown final : public QWidget, public Control {
  public:
    UpDown(const CREATESTRUCT& create, QWidget* parent);

    QSize sizeHint() const override;

  protected:
    void created() override;
    std::optional<LRESULT> answer(UINT message, WPARAM wParam, LPARAM lParam) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

  private:
    void setBuddy(HWND buddy);
    void step(int delta);
    int position() const;
    LRESULT setPosition(int position);

    HWND buddy_ = nullptr;
    int least_ = 0;
    int most_ = 100;
    int position_ = 0;
};

}  // namespace win32
