// "BUTTON": push buttons, check boxes, radio buttons, group boxes and buttons that the parent paints.
#pragma once

#include <QCheckBox>
#include <QGroupBox>
#include <QPushButton>
#include <QRadioButton>

#include "win32/controls/control.h"

namespace win32 {

QWidget* MakeButton(const CREATESTRUCT& create, QWidget* parent);

class ButtonControl : public Control {
  protected:
    explicit ButtonControl(const CREATESTRUCT& create) : kind_(create.style & BS_TYPEMASK) {}

    virtual QAbstractButton& button() = 0;
    virtual WPARAM check() const { return BST_UNCHECKED; }
    virtual void setCheck(WPARAM) {}

    void connectClicks();
    QString text() const override;
    void setText(const QString& text) override;
    std::optional<LRESULT> answer(UINT message, WPARAM wParam, LPARAM lParam) override;
    void focusChanged(bool gained) override;
    DWORD kind() const { return kind_; }
    // By the program. What Qt calls down ends with the focus.
    bool isPushed() const { return isPushed_; }
    // Qt shows the press for a while first; the next key would come before the click.
    bool clicksByLetter(const QEvent& event);
    // After a click of the person's, before the parent hears of it.
    virtual void clicked() {}

  private:
    LRESULT setImage(WPARAM type, LPARAM handle);

    DWORD kind_;
    LPARAM image_ = 0;
    bool isPushed_ = false;
};

class PushButton final : public QPushButton, public ButtonControl {
  public:
    PushButton(const CREATESTRUCT& create, QWidget* parent);

  protected:
    QAbstractButton& button() override { return *this; }
    std::optional<LRESULT> answer(UINT message, WPARAM wParam, LPARAM lParam) override;
    bool event(QEvent* event) override { return clicksByLetter(*event) || QPushButton::event(event); }
    void focusChanged(bool gained) override;
    void initStyleOption(QStyleOptionButton* option) const override;
    void paintEvent(QPaintEvent* event) override;
};

class CheckBox final : public QCheckBox, public ButtonControl {
  public:
    CheckBox(const CREATESTRUCT& create, QWidget* parent);

  protected:
    QAbstractButton& button() override { return *this; }
    WPARAM check() const override;
    void setCheck(WPARAM state) override;
    void nextCheckState() override;
    bool event(QEvent* event) override { return clicksByLetter(*event) || QCheckBox::event(event); }
};

// Auto radio buttons exclude each other within their group: from one with WS_GROUP to the next.
class RadioButton final : public QRadioButton, public ButtonControl {
  public:
    RadioButton(const CREATESTRUCT& create, QWidget* parent);

  protected:
    QAbstractButton& button() override { return *this; }
    WPARAM check() const override { return isChecked() ? BST_CHECKED : BST_UNCHECKED; }
    void setCheck(WPARAM state) override;
    void nextCheckState() override {}
    void clicked() override;
    bool event(QEvent* event) override { return clicksByLetter(*event) || QRadioButton::event(event); }
    void keyPressEvent(QKeyEvent* event) override;

  private:
    std::vector<RadioButton*> group() const;
    void moveTabStop(bool checked);
};

class GroupBox final : public QGroupBox, public Control {
  public:
    GroupBox(const CREATESTRUCT& create, QWidget* parent);

  protected:
    bool event(QEvent* event) override;
    QString text() const override { return title(); }
    void setText(const QString& text) override { setTitle(text); }
    std::optional<LRESULT> answer(UINT, WPARAM, LPARAM) override { return std::nullopt; }
};

}  // namespace win32
