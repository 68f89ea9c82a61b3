// "KXRTC80": Qt's editor with fields in its text.
#pragma once

#include <QPointer>
#include <QTextEdit>
#include <map>

#include "richtext/marks.h"
#include "richtext/richtext.h"
#include "win32/controls/control.h"

namespace richtext {

using Fields = std::map<std::string, Piece, std::less<>>;  // by their names

class Editor final : public QTextEdit, public win32::Control {
  public:
    Editor(const CREATESTRUCT& create, QWidget* parent);

    void show(const Document& document, Shows shows = Shows::Other);
    void setPaperWidth(int pixels);
    void setFields(KnowsField knows, FillField fill) {
        knows_ = std::move(knows);
        fill_ = std::move(fill);
    }

    // ---- How that looks which is selected, or typed next
    Format format() const;
    Layout layout() const;  // of the first paragraph
    void changeFormat(const QTextCharFormat& change);
    void changeLayout(const std::function<void(Layout& layout)>& change);
    // In pixels of the viewport: where lines without indents begin and end.
    std::pair<int, int> lineEnds() const;

    // ---- What the messages ask for
    bool insertFile(bool isRich, const QString& path);
    bool insertField(const QString& name);
    bool insertPicture(const QString& path);
    void extend(QTextCursor::MoveOperation movement);
    void selectLine();
    void selectWord();
    void setOption(WPARAM option, LPARAM value);
    void cutSelection();
    void removeSelection();
    bool canUndo() const { return !isReadOnly() && document()->isUndoAvailable(); }

    // ---- Looking for texts (search.cpp)
    void searchFor(const QString& text, bool matchesCase);
    bool findNext(bool backward = false);  // also from the other end on
    bool replaceFound(const QString& by);
    int replaceAll(const QString& by);
    const QString& searched() const { return searched_; }

  protected:
    QString text() const override;
    void setText(const QString& text) override;
    void created() override;
    void focusChanged(bool gained) override;
    std::optional<LRESULT> answer(UINT message, WPARAM wParam, LPARAM lParam) override;

    bool event(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void dragMoveEvent(QDragMoveEvent* event) override;
    void dropEvent(QDropEvent* event) override;
    void timerEvent(QTimerEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    QMimeData* createMimeDataFromSelection() const override;
    bool canInsertFromMimeData(const QMimeData* source) const override;
    void insertFromMimeData(const QMimeData* source) override;
    QVariant loadResource(int type, const QUrl& name) override;

  private:
    void joinLetters(int from, int to);
    void remove(QTextCursor::MoveOperation way);  // what is selected, or else stands there
    void wrap();
    void showBeginning();
    bool prepareTyping();  // false: nobody may type there
    bool prepareInsertion();
    int room() const;  // for a line, in twentieths of a point
    int lastMarked() const;
    void insert(Document document);
    bool insertPicture(Piece piece);
    void insertValue(QString text);
    void insertData(const QMimeData& source);
    void pasteStep(const std::function<void()>& paste);
    bool mayDrop(const QDropEvent& event) const;
    void selectWhole();
    QTextCursor letterAt(QPoint point) const;
    void selectWordAt(QPoint point);
    Fields fields() const;  // and those that people copied or cut, with what they said
    void beginParagraph(bool onNewPage);
    bool removePageBreak();
    void showMenu(LPARAM place);  // menu.cpp
    QTextCursor found(const QTextCursor& start, bool backward) const;
    bool isFound() const;

    QString searched_;
    bool matchesCase_ = false;
    QColor fieldColor_;
    KnowsField knows_;
    FillField fill_;
    mutable Fields copied_;            // all that the text had when people copied, cut or dragged some of it
    std::optional<int> composedOver_;  // the text's revision when something went for what is composed now
    QTextCursor clickedWord_;          // as Qt selects it anew while the pointer moves within it
    Marks marks_;
    bool wrapsAtWindow_ = true;
    int paperWidth_ = 0;
    bool hasMenu_ = false;
};

// What comes for a selection is one step with what goes, or just went.
class Replacement {
  public:
    explicit Replacement(QTextEdit& editor, bool hasGone = false)
        : editor_(&editor), cursor_(editor.textCursor()), replaces_(hasGone || cursor_.hasSelection()) {
        if (hasGone)
            cursor_.joinPreviousEditBlock();
        else if (replaces_)
            cursor_.beginEditBlock();
    }
    ~Replacement() {
        if (!replaces_) return;
        cursor_.endEditBlock();
        if (editor_) editor_->ensureCursorVisible();  // only now lines have their places
    }
    Replacement(const Replacement&) = delete;
    Replacement& operator=(const Replacement&) = delete;

  private:
    const QPointer<QTextEdit> editor_;
    QTextCursor cursor_;
    const bool replaces_;
};

// Asks what to look for, and by what to replace it; then looks.
void AskToFind(HWND window, Editor& editor);
void AskToReplace(HWND window, Editor& editor);

}  // namespace richtext
