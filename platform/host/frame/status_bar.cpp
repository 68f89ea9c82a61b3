#include "host/frame/status_bar.h"

#include <QHelpEvent>
#include <QPainter>
#include <QTimer>
#include <QToolTip>
#include <algorithm>
#include <filesystem>
#include <utility>

#include "host/look/glyphs.h"
#include "host/look/widget_window.h"
#include "win32/core/qt_values.h"
#include "win32/core/window_object.h"
#include "win32/gdi/qt_bridge.h"

namespace host {
namespace {

constexpr int kPadding = 6;

class StatusBar final : public QWidget {
  public:
    using QWidget::QWidget;

    void showMessage(const QString& text, unsigned flags) {
        message_ = text;
        flags_ = flags;
        showAnew();
    }
    void explainItem(const QString& text) {
        if (std::exchange(explanation_, text) != text) showAnew();
    }
    void showPanes(const PZV_STATUSLAYOUT& layout) {
        layout_ = layout;
        update();
    }
    void showConnection(const QString& name, const QString& fullName) {
        connection_ = name;
        connectionHint_ = fullName;
        update();
    }
    int roomForPanes() const {
        if (connection_.isEmpty()) return width();
        constexpr int kMostOfTheBar = 4;
        return width() -
               std::min(fontMetrics().horizontalAdvance(connection_) + 2 * kPadding, width() / kMostOfTheBar);
    }

  protected:
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        painter.fillRect(rect(), win32::ToQColor(GetSysColor(COLOR_BTNFACE)));
        painter.setPen(win32::ToQColor(GetSysColor(COLOR_ACTIVEBORDER)));
        painter.drawLine(0, 0, width(), 0);
        const std::vector<QRect> rooms = paneRooms();
        for (std::size_t i = 0; i < rooms.size(); ++i)
            drawPane(painter, rooms[i], QString::fromStdString(layout_.panes[i].text));
        if (!connection_.isEmpty()) drawPane(painter, connectionRoom(), connection_);
        drawMessage(painter);
    }

    // Texts that are cut off can be read in full.
    bool event(QEvent* event) override {
        if (event->type() != QEvent::ToolTip) return QWidget::event(event);
        const auto* help = static_cast<QHelpEvent*>(event);
        QString text = messageRoom().contains(help->pos()) ? shownText() : QString();
        const std::vector<QRect> rooms = paneRooms();
        for (std::size_t i = 0; i < rooms.size(); ++i)
            if (rooms[i].contains(help->pos())) text = QString::fromStdString(layout_.panes[i].text);
        if (connectionRoom().contains(help->pos())) text = connectionHint_;
        QToolTip::showText(help->globalPos(), text, this);
        return true;
    }

  private:
    const QString& shownText() const { return explanation_.isEmpty() ? message_ : explanation_; }
    void showAnew() {
        setAccessibleDescription(shownText());
        update();
    }
    // Panes grow to the left when their texts need more room than the layout gives them.
    std::vector<QRect> paneRooms() const {
        std::vector<QRect> rooms(layout_.panes.size());
        int end = roomForPanes();
        for (std::size_t i = rooms.size(); i-- > 0;) {
            const PZV_STATUSLAYOUT::Pane& pane = layout_.panes[i];
            end = std::min(end, pane.start + pane.width);
            const int needed =
                fontMetrics().horizontalAdvance(QString::fromStdString(pane.text)) + 2 * kPadding;
            const int start = std::min(pane.start, end - needed);
            rooms[i] = QRect(start, 0, end - start, height());
            end = start;
        }
        return rooms;
    }
    QRect messageRoom() const {
        const std::vector<QRect> rooms = paneRooms();
        const int end = rooms.empty() ? roomForPanes() : rooms.front().left();
        return {kPadding, 0, end - 2 * kPadding, height()};
    }
    QRect connectionRoom() const {
        const int start = roomForPanes();
        return {start, 0, width() - start, height()};
    }
    void drawPane(QPainter& painter, const QRect& room, const QString& text) const {
        painter.setPen(win32::ToQColor(GetSysColor(COLOR_ACTIVEBORDER)));
        painter.drawLine(room.left(), 4, room.left(), height() - 4);
        painter.setPen(win32::ToQColor(GetSysColor(COLOR_BTNTEXT)));
        drawText(painter, room.adjusted(kPadding, 0, -kPadding / 2, 0), text);
    }
    void drawMessage(QPainter& painter) const {
        QRect room = messageRoom();
        const unsigned flags = explanation_.isEmpty() ? flags_ : KXMSG_PLAIN;
        if (flags & (KXMSG_ERROR | KXMSG_WARNING)) {
            const int side = fontMetrics().height();
            const Glyph glyph = flags & KXMSG_ERROR ? Glyph::Error : Glyph::Warning;
            GlyphIcon(glyph).paint(&painter, room.x(), (height() - side) / 2 + 1, side, side);
            room.setLeft(room.left() + side + kPadding);
        }
        painter.setPen(flags & KXMSG_ERROR ? QColor(0xb0, 0x22, 0x18)
                                           : win32::ToQColor(GetSysColor(COLOR_BTNTEXT)));
        drawText(painter, room, shownText());
    }
    void drawText(QPainter& painter, const QRect& room, const QString& text) const {
        QString line = text;
        line.replace(QLatin1String("\r\n"), QLatin1String(" ")).replace('\n', ' ');
        painter.drawText(room.adjusted(0, 1, 0, 0), Qt::AlignVCenter,
                         fontMetrics().elidedText(line, Qt::ElideRight, room.width()));
    }

    QString message_;
    unsigned flags_ = KXMSG_PLAIN;
    QString explanation_;  // of a menu's item; covers the message, which may change meanwhile
    PZV_STATUSLAYOUT layout_;
    QString connection_;
    QString connectionHint_;
};

unsigned messageCount = 0;

StatusBar* TheBar() {
    const Program* program = TheProgram();
    return program ? dynamic_cast<StatusBar*>(win32::ClientWidget(program->statusBar)) : nullptr;
}

}  // namespace

HWND CreateStatusBar(HWND frame) {
    return CreateWidgetWindow<StatusBar>("KXSTATUSBAR", frame);
}

int StatusBarHeight() {
    const StatusBar* bar = TheBar();
    return bar ? bar->fontMetrics().height() + 10 : 0;
}

int RoomForPanes() {
    const StatusBar* bar = TheBar();
    return bar ? bar->roomForPanes() : 0;
}

// Of a file its name is enough.
void ShowConnection(const KX_DBLOGIN& login) {
    StatusBar* bar = TheBar();
    if (!bar) return;
    const std::string fullName = kxvmDbNameOf(login);
    const std::string name =
        login.host.empty() ? std::filesystem::path(fullName).filename().string() : fullName;
    bar->showConnection(QString::fromStdString(name), QString::fromStdString(fullName));
    SendMessage(TheProgram()->app.frameWindow, WM_SIZE, 0, 0);
}

void ShowStatusOf(const DocumentPointer& document) {
    StatusBar* bar = TheBar();
    if (!bar) return;
    bar->showPanes(document ? document->status : PZV_STATUSLAYOUT());
    if (document && !document->message.empty())
        bar->showMessage(win32::ToQString(document->message), document->messageFlags);
}

unsigned CountStatusMessages() {
    return messageCount;
}

bool HasWarning(const Document& document) {
    return document.messageFlags & (KXMSG_WARNING | KXMSG_ERROR);
}

void ShowStatusMessage(std::string_view text, unsigned flags) {
    ++messageCount;
    const DocumentPointer document = ActiveDocument();
    if (document && !(flags & KXMSG_PASSING && HasWarning(*document))) {
        document->message = text;
        document->messageFlags = flags;
    }
    if (StatusBar* bar = TheBar()) bar->showMessage(win32::ToQString(text), flags);
}

void KeepStatusError() {
    const DocumentPointer document = ActiveDocument();
    if (!document || !(document->messageFlags & KXMSG_ERROR)) return;
    const auto show = [document, text = document->message, flags = document->messageFlags] {
        if (document == ActiveDocument()) ShowStatusMessage(text, flags);
    };
    QTimer::singleShot(0, show);
}

}  // namespace host

using namespace host;

void kxsysExplainMenuItem(KX_APPRECORD*, std::string_view text) {
    if (StatusBar* bar = TheBar()) bar->explainItem(win32::ToQString(text));
}

void kxsysSetStatusLayout(KX_APPRECORD*, HWND window, const PZV_STATUSLAYOUT& layout) {
    const DocumentPointer document = DocumentOf(window);
    if (!document) return;
    // A new width changes the places, not what stands in them.
    PZV_STATUSLAYOUT next = layout;
    for (std::size_t i = 0; i < next.panes.size() && i < document->status.panes.size(); ++i)
        if (next.panes[i].text.empty()) next.panes[i].text = document->status.panes[i].text;
    document->status = std::move(next);
    if (document == ActiveDocument()) ShowStatusOf(document);
}

void kxsysSetStatusPane(KX_APPRECORD*, HWND window, unsigned pane, std::string_view text) {
    const DocumentPointer document = DocumentOf(window);
    if (!document || pane >= document->status.panes.size()) return;
    document->status.panes[pane].text = text;
    if (document == ActiveDocument()) ShowStatusOf(document);
}
