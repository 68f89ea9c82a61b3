// "KXRTC80": Qt's editor with fields in its text.
#pragma once

#include <QTextEdit>

#include "richtext/richtext.h"
#include "win32/controls/control.h"

namespace richtext {

class Editor final : public QTextEdit, public win32::Control {
  public:
    Editor(const CREATESTRUCT& create, QWidget* parent);

    void show(const Document& document);
    void searchFor(const QString& text, bool matchesCase);
    bool findNext(bool backward = false);  // also from the other end on
    bool replaceFound(const QString& by);
    int replaceAll(const QString& by);
    const QString& searched() const { return searched_; }

  protected:
    QString text() const override { return toPlainText(); }
    void setText(const QString& text) override;
    void created() override;
    void focusChanged(bool gained) override;
    std::optional<LRESULT> answer(UINT message, WPARAM wParam, LPARAM lParam) override;

    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    void insertFromMimeData(const QMimeData* source) override;

  private:
    bool insertFile(bool isRich, const char* path);
    void setOption(WPARAM option, LPARAM value);
    void removeSelection();
    void markFields();
    void wholeFields(bool backward);
    bool leaveField();  // false: the caret stands within a locked one
    bool isFound() const;

    QString searched_;
    bool matchesCase_ = false;
    QColor fieldColor_;
};

// Asks what to look for, and by what to replace it; then looks.
void AskToFind(HWND window, Editor& editor);
void AskToReplace(HWND window, Editor& editor);

}  // namespace richtext
