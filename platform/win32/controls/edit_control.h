// "EDIT": one line or many. The messages are the same; the two widgets differ.
#pragma once

#include <QBasicTimer>
#include <QLineEdit>
#include <QMenu>
#include <QPlainTextEdit>
#include <optional>
#include <utility>

#include "win32/controls/control.h"
#include "win32/controls/drawn_lines.h"

namespace win32 {

// By how much Qt would put a text higher than it is drawn: letters stand on whole pixels, rounded up.
int HigherThanDrawn(const QWidget& field);
// Puts the text of a line there, past the margins that Qt keeps free.
void PlaceText(QLineEdit& line, const RECT& place);

QWidget* MakeEdit(const CREATESTRUCT& create, QWidget* parent);

class EditControl : public Control {
  protected:
    explicit EditControl(DWORD style) : style_(style) {}

    // Positions are those of Qt's text here.
    virtual std::pair<int, int> selection() const = 0;
    virtual void select(int from, int to) = 0;
    virtual void replaceSelection(const QString& text, bool canUndo) = 0;
    virtual void showCaret() = 0;
    virtual void placeText(const RECT& place) = 0;
    virtual void limit(int characters) = 0;
    virtual int limit() const = 0;
    virtual void setReadOnlyField(bool readOnly) = 0;
    virtual bool isModifiedField() const = 0;
    virtual void setModifiedField(bool modified) = 0;
    virtual bool canUndoField() const = 0;
    virtual bool canRedoField() const { return false; }
    virtual int lineCount() const { return 1; }
    virtual void setWrapMarks(bool /*marked*/) {}
    virtual void copySelection() = 0;
    virtual void cutSelection() = 0;
    virtual void pasteClipboard() = 0;
    virtual void undoEdit() = 0;
    virtual void redoEdit() {}
    virtual void forgetEdits() = 0;  // nothing can be taken back then

    std::optional<LRESULT> answer(UINT message, WPARAM wParam, LPARAM lParam) override;
    void focusChanged(bool gained) override;
    void reportChange();
    void reportCut() const;               // a part of what the person put in is missing
    void leaveOut(const QString& typed);  // as there is no room for it
    // The parent's colours, or grey for a field that only shows.
    void useColors(QWidget& field, bool readOnly) const;
    bool hasStyle(DWORD bits) const { return (style_ & bits) == bits; }
    // In the letters that the style asks for, and no more characters than there is room for.
    QString admitted(QString text, int room) const;
    // Copy, Cut and Paste come as messages also by keys and from the menu: whoever watches the window hears
    // of them.
    bool sendsClipboardKey(const QKeyEvent& event) const;
    void sendFromMenu(const QMenu& menu) const;
    // Whether the key puts a letter into the field, also one beyond the first plane. AltGr types as well.
    static bool types(const QKeyEvent& event);
    // Undo and Redo by the keyboard: what the field can't take back itself may be the owner's.
    bool leavesToOwner(const QEvent& event) const;
    // Qt knows only one of the two keys that people press for Redo.
    bool takesRedo(QEvent& event);

  private:
    bool severalLines() const { return hasStyle(ES_MULTILINE); }
    QString content() const;  // as Qt counts it
    LRESULT giveSelection(WPARAM from, LPARAM to) const;
    void selectText(std::intptr_t from, std::intptr_t to);
    int missing() const;

    DWORD style_;
    int leftOut_ = 0;      // letters
    bool isPart_ = false;  // of another control
};

class EditLine final : public QLineEdit, public EditControl {
  public:
    EditLine(const CREATESTRUCT& create, QWidget* parent);

  protected:
    QString text() const override { return QLineEdit::text(); }
    void setText(const QString& text) override;
    std::pair<int, int> selection() const override;
    void select(int from, int to) override;
    void replaceSelection(const QString& text, bool canUndo) override;
    void showCaret() override {}
    void placeText(const RECT& place) override { PlaceText(*this, place); }
    void limit(int characters) override;
    int limit() const override { return limit_; }
    void setReadOnlyField(bool readOnly) override { setReadOnly(readOnly); }
    bool isModifiedField() const override { return isModified(); }
    void setModifiedField(bool modified) override { setModified(modified); }
    bool canUndoField() const override { return isUndoAvailable(); }
    bool canRedoField() const override { return isRedoAvailable(); }
    void copySelection() override;
    void cutSelection() override;
    void pasteClipboard() override;
    void undoEdit() override { undo(); }
    void redoEdit() override { redo(); }
    void forgetEdits() override;
    bool event(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void dropEvent(QDropEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;

  private:
    QString admitted(const QString& text) const;
    void type(const QString& text);
    void selectAgain();

    int limit_;
    // While another control has the focus. Qt forgets it then, but it is still what the program replaces.
    std::optional<std::pair<int, int>> left_;
};

class EditText final : public QPlainTextEdit, public EditControl {
  public:
    EditText(const CREATESTRUCT& create, QWidget* parent);

    QSize sizeHint() const override;

  protected:
    QString text() const override;
    void setText(const QString& text) override;
    std::optional<LRESULT> answer(UINT message, WPARAM wParam, LPARAM lParam) override;
    void created() override;
    std::pair<int, int> selection() const override;
    void select(int from, int to) override;
    void replaceSelection(const QString& text, bool canUndo) override;
    void showCaret() override { ensureCursorVisible(); }
    void placeText(const RECT& place) override;
    void limit(int characters) override { limit_ = characters; }
    int limit() const override { return limit_; }
    void setReadOnlyField(bool readOnly) override { setReadOnly(readOnly); }
    bool isModifiedField() const override { return document()->isModified(); }
    void setModifiedField(bool modified) override { document()->setModified(modified); }
    bool canUndoField() const override { return document()->isUndoAvailable(); }
    bool canRedoField() const override { return document()->isRedoAvailable(); }
    int lineCount() const override;
    void setWrapMarks(bool marked) override { wrapMarks_ = marked; }
    void copySelection() override { copy(); }
    void cutSelection() override { cut(); }
    void pasteClipboard() override;
    void undoEdit() override { undo(); }
    void redoEdit() override { redo(); }
    void forgetEdits() override { document()->clearUndoRedoStacks(); }
    bool event(QEvent* event) override;
    void changeEvent(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void timerEvent(QTimerEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    QMimeData* createMimeDataFromSelection() const override;
    void insertFromMimeData(const QMimeData* source) override;

  private:
    // How many characters more the person may put in place of the selection.
    int room() const;
    void showBar();

    DrawnLines* lines_;  // the document's
    int limit_ = 0;
    bool wrapMarks_ = false;
    bool isProgramAtWork_ = false;  // on the text or how it looks
    QBasicTimer untilBar_;
};

}  // namespace win32
