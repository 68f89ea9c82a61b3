// The room of a document window's panes on the screen: where each view lies, the headers above them and the
// gaps between, which a person drags.
#pragma once

#include <QWidget>
#include <functional>
#include <optional>

#include "host/services.h"
#include "host/services/pane_header.h"
#include "host/services/pane_layout.h"

namespace host {

struct Pane {
    std::shared_ptr<IVS_ViewWindow> view;
    std::string title;
    std::string subtitle;
    bool withdrawn = false;
};

class PaneOwner {
  public:
    virtual ~PaneOwner() = default;
    virtual LayoutNode* layout() = 0;
    // Null for a view that isn't there to be seen.
    virtual const Pane* seenPane(const LayoutNode& view) const = 0;
    virtual void choose(const std::string& code) = 0;
    virtual void close(const std::string& code) = 0;
    virtual void gapMoved() = 0;
};

class PaneArea final : public QWidget {
  public:
    explicit PaneArea(QWidget* parent);

    // The owner stays until the area is told of another one, or none.
    void setOwner(PaneOwner* owner) { owner_ = owner; }
    // Puts all views and headers where the layout says.
    void arrange();

  protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

  private:
    // Between two neighbours of a split.
    struct Gap {
        QRect place;
        Qt::Orientation direction;  // in which it moves
        LayoutNode* before;
        LayoutNode* behind;
        int room;  // that the two and their neighbours share
        double sharePerPixel;
    };

    bool isSeen(const LayoutNode& node) const;
    void place(LayoutNode& node, const QRect& room);
    void placeSplit(LayoutNode& split, const QRect& room);
    void placeGroup(LayoutNode& group, const std::vector<LayoutNode*>& tabs, const QRect& room);
    void placeView(const LayoutNode& view, const QRect& room);
    void hideView(const LayoutNode& view);
    PaneHeader& nextHeader();
    void chooseShares(const Gap& gap);
    void moveGap(const Gap& gap, int pixels);
    const Gap* gapAt(QPoint point) const;

    PaneOwner* owner_ = nullptr;
    std::vector<PaneHeader*> headers_;
    std::size_t usedHeaders_ = 0;
    std::vector<Gap> gaps_;
    std::vector<QRect> frames_;
    std::vector<std::pair<HWND, QRect>> places_;
    bool wasPainted_ = false;
    std::optional<std::size_t> draggedGap_;
    QPoint dragStart_;
    double startShares_[2] = {};
};

// The area as a child window that fills the document.
HWND CreatePaneArea(HWND document);
PaneArea* PaneAreaOf(HWND window);

}  // namespace host
