#include "win32/mdi/mdi_client.h"

#include <QApplication>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QPainter>
#include <QPointer>
#include <QStyle>
#include <QTimer>

#include "win32/core/placement.h"
#include "win32/core/window_object.h"
#include "win32/gdi.h"
#include "win32/gdi/qt_bridge.h"
#include "win32/mdi/maximized.h"
#include "win32/menus.h"

namespace win32 {
namespace {

// The subwindow's own widget fills it, so its size is news for the window even when the frame's isn't.
class DocumentFrame final : public QMdiSubWindow {
  public:
    explicit DocumentFrame(HWND window) : window_(window) {}
    HWND window() const { return window_; }

  protected:
    void hideEvent(QHideEvent* event) override;
    void changeEvent(QEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override {
        const bool done = QMdiSubWindow::eventFilter(watched, event);
        if (watched == widget() && event->type() == QEvent::Resize) TellPlacement(window_, false);
        return done;
    }

    // Whoever is hidden passes the focus on.
    bool focusNextPrevChild(bool next) override {
        return !(isHidden() && isShown()) && QMdiSubWindow::focusNextPrevChild(next);
    }

  private:
    // Frames are hidden for a moment, too, while they are maximized or restored.
    bool isShown() const { return GetWindowLong(window_, GWL_STYLE) & WS_VISIBLE; }

    HWND window_;
};

HWND WindowOf(const QMdiSubWindow* frame) {
    const auto* document = dynamic_cast<const DocumentFrame*>(frame);
    return document && IsWindow(document->window()) ? document->window() : nullptr;
}

class MdiClient final : public QMdiArea {
  public:
    explicit MdiClient(QWidget* parent) : QMdiArea(parent) {
        setBackground(ToQColor(GetSysColor(COLOR_APPWORKSPACE)));
        setFrameShape(QFrame::NoFrame);
        setHorizontalScrollBarPolicy(Qt::ScrollBarAsNeeded);
        setVerticalScrollBarPolicy(Qt::ScrollBarAsNeeded);
        connect(this, &QMdiArea::subWindowActivated, this, &MdiClient::noteActive);
        qApp->installEventFilter(this);
    }

    HWND active() const { return IsWindow(active_) ? active_ : nullptr; }

    // The next one below takes the place of a document that goes or is minimized.
    void passOn(HWND document) {
        if (document != active_) return;
        const HWND client = WindowOfWidget(this);
        const auto canFollow = [document](HWND next) {
            return next != document && (GetWindowLong(next, GWL_STYLE) & WS_VISIBLE) && !IsIconic(next);
        };
        HWND next = GetWindow(client, GW_CHILD);
        while (next && !canFollow(next)) next = GetWindow(next, GW_HWNDNEXT);
        const bool isMaximized = IsZoomed(document);
        if (next)
            activate(next);
        else if (IsIconic(document) && IsWindowVisible(document))
            SetFocus(client);
        else
            changeActive(nullptr);
        if (next && isMaximized) ShowWindow(next, SW_MAXIMIZE);
    }

    QRect stair(qsizetype document) const {
        constexpr int kStep = 28;
        constexpr int kStairs = 6;
        const int shift = kStep * static_cast<int>(document % kStairs);
        return QRect(QPoint(shift, shift), viewport()->size() * 3 / 4);
    }

    // The document in front lies on top of the others.
    void cascade() {
        qsizetype place = 0;
        for (QMdiSubWindow* frame : subWindowList(StackingOrder)) {
            if (frame->isHidden() || frame->isMinimized()) continue;
            if (frame->isMaximized()) frame->showNormal();
            frame->setGeometry(stair(place++));
        }
    }

    void mergeCaption() { MergeCaption(*this, frameOf(active())); }

    void activate(HWND document) { turnTo(frameOf(document)); }

    // Brings the document to front that comes so many steps later.
    void turn(qsizetype step) {
        QList<QMdiSubWindow*> frames = subWindowList(activationOrder());
        frames.removeIf([](const QMdiSubWindow* frame) { return frame->isHidden(); });
        const qsizetype count = frames.size(), front = frames.indexOf(activeSubWindow());
        if (count) turnTo(frames[(front + step + count) % count]);
    }

  protected:
    // While there are no documents, the window's text says how to get one.
    void paintEvent(QPaintEvent* event) override {
        QMdiArea::paintEvent(event);
        if (!subWindowList().isEmpty()) return;
        QPainter painter(viewport());
        painter.setPen(ToQColor(GetSysColor(COLOR_BTNTEXT)));
        painter.drawText(viewport()->rect(), Qt::AlignCenter | Qt::TextWordWrap,
                         QString::fromStdString(GetWindowText(WindowOfWidget(this))));
    }

    // A click anywhere in a document brings it forward before its window hears of the click.
    bool eventFilter(QObject* watched, QEvent* event) override {
        const bool isPress = event->type() == QEvent::MouseButtonPress && watched->isWidgetType();
        return (isPress && !bringForward(static_cast<QWidget*>(watched))) ||
               QMdiArea::eventFilter(watched, event);
    }

  private:
    QMdiSubWindow* frameOf(HWND document) const {
        for (QMdiSubWindow* frame : subWindowList())
            if (document && WindowOf(frame) == document) return frame;
        return nullptr;
    }

    bool bringForward(const QWidget* clicked) {
        if (!isAncestorOf(clicked)) return true;
        while (clicked && clicked->parentWidget() != viewport()) clicked = clicked->parentWidget();
        for (QMdiSubWindow* frame : subWindowList())
            if (frame == clicked) return turnTo(frame);
        return true;
    }

    // False: something has to be mended first where the person types, and he was told so. Qt would be in the
    // middle of the change.
    bool turnTo(const QPointer<QMdiSubWindow> frame) {
        if (!frame || frame == activeSubWindow()) return true;
        const auto isTypedIn = [this] { return !IsIconic(active()) && IsChild(active(), GetFocus()); };
        if (isTypedIn()) SetFocus(WindowOfWidget(this));
        if (isTypedIn()) return false;
        if (frame) setActiveSubWindow(frame);
        return true;
    }

    void noteActive(QMdiSubWindow* frame) {
        // Another program came to front; the document keeps its place.
        if (frame) changeActive(WindowOf(frame));
    }

    void changeActive(HWND gaining) {
        const HWND losing = std::exchange(active_, gaining);
        if (losing == gaining) return;
        mergeCaption();
        BringWindowToTop(gaining);
        const auto from = reinterpret_cast<WPARAM>(losing);
        const auto to = reinterpret_cast<LPARAM>(gaining);
        SendMessage(losing, WM_MDIACTIVATE, from, to);
        SendMessage(gaining, WM_MDIACTIVATE, from, to);
        const HWND focus = GetFocus();
        if (active() == gaining && focus != gaining && !IsChild(gaining, focus)) SetFocus(gaining);
    }

    HWND active_ = nullptr;
};

void DocumentFrame::hideEvent(QHideEvent* event) {
    QMdiSubWindow::hideEvent(event);
    auto* client = dynamic_cast<MdiClient*>(mdiArea());
    if (client && !isShown()) client->passOn(window_);
}

void DocumentFrame::changeEvent(QEvent* event) {
    auto* client = dynamic_cast<MdiClient*>(mdiArea());
    // Told before the frame lays itself out. The flag alone is changed: the window is neither hidden nor made
    // anew.
    if (client && event->type() == QEvent::WindowStateChange) {
        const bool isMerged = isMaximized() && CanMergeCaption(*client);
        overrideWindowFlags(windowFlags().setFlag(Qt::FramelessWindowHint, isMerged));
    }
    QMdiSubWindow::changeEvent(event);
    if (client && (event->type() == QEvent::WindowStateChange || event->type() == QEvent::WindowTitleChange))
        client->mergeCaption();
    // Qt is still busy with the frame.
    if (client && event->type() == QEvent::WindowStateChange && isMinimized())
        QTimer::singleShot(0, client, [client, window = window_] {
            if (IsIconic(window)) client->passOn(window);
        });
}

MdiClient* ClientOf(HWND window) {
    return dynamic_cast<MdiClient*>(ClientWidget(window));
}

LRESULT ClientProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    MdiClient* client = ClientOf(window);
    if (!client) return DefWindowProc(window, message, wParam, lParam);
    switch (message) {
        case WM_MDIACTIVATE:
            client->activate(reinterpret_cast<HWND>(wParam));
            return 0;
        case WM_MDIGETACTIVE:
            return reinterpret_cast<LRESULT>(client->active());
        case WM_MDITILE:
            client->tileSubWindows();
            return TRUE;
        case WM_MDICASCADE:
            client->cascade();
            return TRUE;
        default:
            return DefWindowProc(window, message, wParam, lParam);
    }
}

QWidget* MakeClient(const CREATESTRUCT&, QWidget* parent) {
    return new MdiClient(parent);
}

// The document window that the window is or lies in; null for none.
HWND DocumentAround(HWND window) {
    while (window && !ClientOf(GetParent(window))) window = GetParent(window);
    return window;
}

// The keys that close the document in front and go on to the next one or back.
bool HandleDocumentKey(const KeyMessage& message) {
    if (message.message != WM_KEYDOWN || GetKeyState(VK_CONTROL) >= 0) return false;
    if (message.wParam != VK_F4 && message.wParam != VK_F6) return false;
    const HWND window = DocumentAround(message.window);
    MdiClient* client = ClientOf(GetParent(window));
    if (!client) return false;
    if (message.wParam == VK_F4)
        PostMessage(window, WM_CLOSE, 0, 0);
    else
        client->turn(GetKeyState(VK_SHIFT) < 0 ? -1 : 1);
    return true;
}

}  // namespace

void RegisterMdiClient() {
    WNDCLASS description;
    description.lpfnWndProc = ClientProcedure;
    description.lpszClassName = "MDICLIENT";
    RegisterWidgetClass(description, MakeClient);
    AddKeyHook(HandleDocumentKey);
}

QWidget* FrameDocument(HWND window, HWND client, QWidget* content) {
    MdiClient* area = ClientOf(client);
    if (!area) return content;
    auto* frame = new DocumentFrame(window);
    frame->setWidget(content);
    area->addSubWindow(frame);
    const QImage icon = ToQImage(FindWindowObject(window)->windowClass->description.hIcon);
    frame->setWindowIcon(icon.isNull() ? frame->style()->standardIcon(QStyle::SP_FileIcon)
                                       : QIcon(QPixmap::fromImage(icon)));
    return frame;
}

HWND BringDocumentForward(HWND window) {
    const HWND document = DocumentAround(window);
    MdiClient* client = ClientOf(GetParent(document));
    const HWND before = client ? client->active() : nullptr;
    if (!client || before == document) return nullptr;
    client->activate(document);
    return before;
}

QRect NextDocumentPlace(HWND client) {
    const MdiClient* area = ClientOf(client);
    if (!area) return {};
    return area->stair(area->subWindowList().size() - 1);
}

}  // namespace win32
