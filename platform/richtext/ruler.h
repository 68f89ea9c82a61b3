// The ruler above a text: its scale with the paragraph's indents, and its tabs. All are set and moved with
// the mouse.
#pragma once

#include <QPointer>
#include <QWidget>
#include <optional>

#include "richtext/editor.h"

namespace richtext {

class Ruler final : public QWidget {
  public:
    Ruler(const Bars& bars, QWidget* parent);
    void follow(Editor* editor);

  protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    bool event(QEvent* event) override;

  private:
    enum class Part { Nothing, First, Hanging, Left, Right, Tab };
    // Positions are twentieths of a point.
    struct Handle {
        Part part = Part::Nothing;
        int position = 0;
        TabKind kind = TabKind::Left;
        QRect place;
    };
    struct Drag {
        Handle handle;
        int revision = 0;      // of the text, as the latest move left it
        bool undoes = true;    // the text by itself, or its owner
        bool changed = false;  // by that move, which the next one takes back
    };

    bool isUsable() const { return editor_ && !editor_->isReadOnly(); }
    std::pair<int, int> lineEnds() const;  // in pixels, as all that follow
    int xOf(int position) const;
    int positionAt(int x) const;  // on the next mark
    bool isForTabs(QPoint point) const;
    Handle makeHandle(Part part, int position, TabKind kind = TabKind::Left) const;
    std::vector<Handle> handles() const;
    Handle handleAt(QPoint point) const;  // a new tab where there is room for one
    void dragTo(QPoint point);
    void endDrag();
    Layout moved(Layout layout, const Handle& handle, int to) const;
    QString hint(const Handle& handle) const;
    void paintScale(QPainter& painter) const;

    QPointer<Editor> editor_;
    bool isMetric_;
    int scaleHeight_;
    int tabTop_;
    std::optional<Drag> drag_;
};

}  // namespace richtext
