#include "win32/menus/tracking.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMenuBar>
#include <QPointer>
#include <QTimer>
#include <algorithm>

#include "win32/menus/menu.h"
#include "win32/open_menu.h"
#include "win32/testing_menus.h"
#include "win32/window.h"

namespace win32 {
namespace {

struct Visit {
    HWND owner = nullptr;
    bool isInside = false;
    // TrackPopupMenu answers the command itself.
    bool answersCommand = false;
    bool hasLitItem = false;
};
Visit visit;

PopupMenuAnswers* answers = nullptr;

unsigned PositionInParent(const Menu& menu) {
    const Menu* parent = FindMenu(menu.parent);
    if (!parent) return 0;
    const std::vector<MenuItem*> items = parent->items();
    return static_cast<unsigned>(std::ranges::find(items, menu.handle, &MenuItem::popup) - items.begin());
}

void TellOpening(HMENU popup) {
    const Menu* root = FindMenu(RootOf(popup));
    if (!root) return;
    if (root->window) EnterMenu(root->window, root->handle);
    const Menu* menu = FindMenu(popup);
    if (menu)
        SendMessage(visit.owner, WM_INITMENUPOPUP, reinterpret_cast<WPARAM>(popup),
                    MAKELPARAM(PositionInParent(*menu), 0));
}

void TellSelection(const MenuItem& item) {
    visit.hasLitItem = true;
    const Menu* popup = FindMenu(item.popup);
    SendMessage(visit.owner, WM_MENUSELECT,
                MAKEWPARAM(popup ? PositionInParent(*popup) : item.id, item.state()),
                reinterpret_cast<LPARAM>(item.menu));
}

void TellNothingSelected() {
    if (std::exchange(visit.hasLitItem, false)) SendMessage(visit.owner, WM_MENUSELECT, 0, 0);
}

// Qt tells when an item lights up, and not when it goes out because the mouse has left it.
class MouseInMenu final : public QObject {
  public:
    explicit MouseInMenu(QMenu* menu) : QObject(menu), menu_(menu) { menu->installEventFilter(this); }
    bool eventFilter(QObject*, QEvent* event) override {
        if (event->type() == QEvent::MouseMove || event->type() == QEvent::Leave)
            QTimer::singleShot(0, this, [this] {
                if (QApplication::activePopupWidget() == menu_ && !menu_->activeAction())
                    TellNothingSelected();
            });
        return false;
    }

  private:
    QMenu* menu_;
};

void Choose(MenuItem& item) {
    // A click flips a marked item by itself; only the owner may.
    if (item.isCheckable()) item.setChecked(true);
    const unsigned command = item.id;
    LeaveMenu();
    if (!visit.answersCommand) PostMessage(visit.owner, WM_COMMAND, MAKEWPARAM(command, 0), 0);
}

// As if the person had gone through the popups to the item.
bool ChooseByCommand(HMENU menu, unsigned command) {
    std::vector<HMENU> way;
    const MenuItem* item = FindItem(menu, command, MF_BYCOMMAND);
    for (const Menu* step = item ? FindMenu(item->menu) : nullptr; step; step = FindMenu(step->parent))
        if (step->handle != menu || !step->window) way.push_back(step->handle);
    for (auto popup = way.rbegin(); popup != way.rend(); ++popup) TellOpening(*popup);
    MenuItem* now = FindItem(menu, command, MF_BYCOMMAND);
    const bool usable = now && IsUsable(*now);
    if (usable) now->trigger();
    LeaveMenu();
    return usable;
}

unsigned Run(HMENU menu, QPoint place) {
    if (answers) {
        const unsigned command = answers->answer(menu);
        return command && ChooseByCommand(menu, command) ? command : 0;
    }
    const QPointer<QMenu> popup = FindMenu(menu)->popup.get();
    const auto* chosen = static_cast<const MenuItem*>(popup->exec(place));
    return popup && chosen ? chosen->id : 0;
}

}  // namespace

void TrackPopup(const Menu& menu) {
    QObject::connect(menu.popup.get(), &QMenu::aboutToShow, [popup = menu.handle] { TellOpening(popup); });
    QObject::connect(menu.popup.get(), &QMenu::aboutToHide, LeaveMenuSoon);
    new MouseInMenu(menu.popup.get());
}

void TrackItem(MenuItem& item) {
    QObject::connect(&item, &QAction::hovered, [&item] { TellSelection(item); });
    QObject::connect(&item, &QAction::triggered, [&item] { Choose(item); });
}

void EnterMenu(HWND owner, HMENU menu) {
    if (visit.isInside && visit.owner == owner) return;
    LeaveMenu();
    visit = {owner, true};
    SendMessage(owner, WM_INITMENU, reinterpret_cast<WPARAM>(menu), 0);
}

void LeaveMenu() {
    constexpr unsigned kClosed = 0xFFFF;
    if (std::exchange(visit.isInside, false))
        SendMessage(visit.owner, WM_MENUSELECT, MAKEWPARAM(0, kClosed), 0);
}

void LeaveMenuSoon() {
    QTimer::singleShot(0, qApp, [] {
        const QWidget* open = QApplication::activePopupWidget();
        if (!open) return LeaveMenu();
        // The item that led to the popup is lit again.
        const auto* menu = qobject_cast<const QMenu*>(open);
        const auto* lit = menu ? dynamic_cast<const MenuItem*>(menu->activeAction()) : nullptr;
        if (lit && visit.isInside) TellSelection(*lit);
    });
}

}  // namespace win32

using namespace win32;

int TrackPopupMenu(HMENU menu, UINT flags, int x, int y, HWND owner) {
    LeaveMenu();
    EnterMenu(owner, menu);
    if (!FindMenu(menu)) return 0;
    visit.answersCommand = (flags & TPM_RETURNCMD) != 0;
    const unsigned command = Run(menu, QPoint(x, y));
    LeaveMenu();
    return visit.answersCommand ? static_cast<int>(command) : 1;
}

bool IsMenuOpen() {
    return QApplication::activePopupWidget() != nullptr;
}

bool ChooseMenuCommand(HWND window, unsigned command) {
    const HMENU menu = GetMenu(window);
    if (!menu) return false;
    EnterMenu(window, menu);
    return ChooseByCommand(menu, command);
}

void TypeIntoMenuBar(HWND window, char letter) {
    QMenuBar* bar = BarOf(window);
    bar->setFocus(Qt::MenuBarFocusReason);
    QKeyEvent event(QEvent::KeyPress, letter, Qt::NoModifier, QString(QChar::fromLatin1(letter)));
    QApplication::sendEvent(bar, &event);
}

void PassOverOpenMenu() {
    auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
    if (!menu) return;
    menu->setActiveAction(menu->actions().front());
    QEvent leave(QEvent::Leave);
    QApplication::sendEvent(menu, &leave);
    QApplication::processEvents();
    menu->close();
}

PopupMenuAnswers::PopupMenuAnswers(std::function<unsigned(HMENU)> answer)
    : answer_(std::move(answer)), outer_(std::exchange(answers, this)) {}

PopupMenuAnswers::~PopupMenuAnswers() {
    answers = outer_;
}
