#include "win32/menus/picture_items.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMenuBar>
#include <QPainter>
#include <QPointer>
#include <QProxyStyle>
#include <QStyleFactory>
#include <QStyleOptionMenuItem>

#include "win32/menus/menu.h"

namespace win32 {
namespace {

constexpr int kPictureLeft = 28;
constexpr int kPictureMargin = 3;

QSize PictureSize(const QIcon& icon) {
    return icon.availableSizes().value(0);
}

// Draws an item without its text, then the picture in the text's place.
class PictureItemStyle final : public QProxyStyle {
  public:
    PictureItemStyle() : QProxyStyle(QStringLiteral("Fusion")) { setParent(qApp); }

    QSize sizeFromContents(ContentsType type, const QStyleOption* option, const QSize& size,
                           const QWidget* widget) const override {
        const auto* item = qstyleoption_cast<const QStyleOptionMenuItem*>(option);
        if (type != CT_MenuItem || !isPicture(item))
            return QProxyStyle::sizeFromContents(type, option, size, widget);
        const QSize picture = PictureSize(item->icon);
        return {picture.width() + 2 * kPictureLeft, picture.height() + 2 * kPictureMargin};
    }

    void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override {
        const auto* item = qstyleoption_cast<const QStyleOptionMenuItem*>(option);
        if (element != CE_MenuItem || !isPicture(item)) {
            QProxyStyle::drawControl(element, option, painter, widget);
            return;
        }
        QStyleOptionMenuItem background = *item;
        background.icon = {};
        QProxyStyle::drawControl(element, &background, painter, widget);
        const QSize size = PictureSize(item->icon);
        const QPoint corner(item->rect.left() + kPictureLeft, item->rect.center().y() - size.height() / 2);
        const bool enabled = item->state & State_Enabled;
        painter->drawPixmap(corner, item->icon.pixmap(size, enabled ? QIcon::Normal : QIcon::Disabled));
    }

  private:
    static bool isPicture(const QStyleOptionMenuItem* item) {
        return item && item->menuItemType == QStyleOptionMenuItem::Normal && item->text.isEmpty() &&
               !item->icon.isNull();
    }
};

QStyle* TheStyle() {
    static QPointer<QStyle> style;
    if (!style) style = new PictureItemStyle;
    return style;
}

void LeaveBar() {
    auto* bar = qobject_cast<QMenuBar*>(QApplication::focusWidget());
    if (!bar) return;
    QKeyEvent escape(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
    QApplication::sendEvent(bar, &escape);
}

class PopupMenu final : public QMenu {
  public:
    PopupMenu() { setStyle(TheStyle()); }

  protected:
    void keyPressEvent(QKeyEvent* event) override {
        const QPointer<PopupMenu> self = this;
        const bool leaves = event->key() == Qt::Key_Escape;
        QMenu::keyPressEvent(event);
        // The bar would keep the keys until a second Escape.
        if (leaves && self && !QApplication::activePopupWidget()) LeaveBar();
    }
    void initStyleOption(QStyleOptionMenuItem* option, const QAction* action) const override {
        QMenu::initStyleOption(option, action);
        if (static_cast<const MenuItem*>(action)->isPicture) option->text.clear();
    }
};

}  // namespace

std::unique_ptr<QMenu> MakePopup() {
    return std::make_unique<PopupMenu>();
}

}  // namespace win32
