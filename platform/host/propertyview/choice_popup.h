// The list that drops down below a value.
#pragma once

#include <QListWidget>
#include <functional>

#include "host/look/spelled_list.h"

namespace host {

struct PopupItem {
    QString text;
    QPixmap picture;
};

class ChoicePopup final : public SpelledList<QListWidget> {
  public:
    // Keys go on to `keeper`, which has the focus, unless they move in the list. `choose` is told the index.
    ChoicePopup(QWidget* keeper, std::function<void(int)> choose);
    void fill(const std::vector<PopupItem>& items, int current);
    void open(const QRect& screenRow);
    // True when the key was the list's.
    bool handleKey(const QKeyEvent& event);

  protected:
    void keyPressEvent(QKeyEvent* event) override;
    bool event(QEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void hideEvent(QHideEvent* event) override;

  private:
    void take(int row);

    std::function<void(int)> choose_;
};

}  // namespace host
