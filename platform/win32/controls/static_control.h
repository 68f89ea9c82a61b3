// "STATIC": texts, pictures, lines and frames that the parent paints.
#pragma once

#include <QImage>
#include <QWidget>

#include "win32/controls/control.h"

class QShortcut;

namespace win32 {

class StaticControl final : public QWidget, public Control {
  public:
    StaticControl(const CREATESTRUCT& create, QWidget* parent);

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;
    bool hasHeightForWidth() const override;
    int heightForWidth(int width) const override;
    // Longer texts are set in several lines, unless there is room for more.
    void setLineCharacters(int characters);

  protected:
    QString text() const override { return text_; }
    void setText(const QString& text) override;
    std::optional<LRESULT> answer(UINT message, WPARAM wParam, LPARAM lParam) override;
    void paintEvent(QPaintEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void changeEvent(QEvent* event) override;

  private:
    bool isKind(DWORD kind) const { return (style_ & SS_TYPEMASK) == kind; }
    bool isPicture() const { return isKind(SS_ICON) || isKind(SS_BITMAP); }
    int textFlags() const;
    QSize textSize(int width) const;
    int frameWidth() const;
    void paintText(QPainter& painter);
    void focusNext();

    DWORD style_;
    int lineCharacters_ = 72;
    QString text_;
    QImage picture_;
    LPARAM pictureHandle_ = 0;
    QShortcut* shortcut_ = nullptr;
};

}  // namespace win32
