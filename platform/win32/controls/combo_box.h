// "COMBOBOX"
#pragma once

#include <QComboBox>

#include "win32/controls/choice_items.h"

namespace win32 {

class ComboBox final : public QComboBox, public Control {
  public:
    ComboBox(const CREATESTRUCT& create, QWidget* parent);

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;
    void showPopup() override;
    void hidePopup() override;

  protected:
    QString text() const override { return currentText(); }
    void setText(const QString& text) override;
    void created() override;
    std::optional<LRESULT> answer(UINT message, WPARAM wParam, LPARAM lParam) override;
    void focusChanged(bool gained) override;
    void paintEvent(QPaintEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

  private:
    std::optional<LRESULT> answerItems(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT choose(int row);
    void limit(int characters);
    void reportChoice();
    // What the parent knows to be chosen.
    void settle();

    ChoiceItems items_;
    bool isOwnerDrawn_;
    int settledRow_ = -1;
    QString settledText_;
    bool dropped_ = false;
};

}  // namespace win32
