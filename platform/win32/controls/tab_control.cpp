#include "win32/controls/tab_control.h"

#include <algorithm>

#include "win32/tabs.h"

namespace win32 {
namespace {

constexpr char kParameter[] = "lParam";

}  // namespace

TabControl::TabControl(const CREATESTRUCT&, QWidget* parent) : QTabWidget(parent) {
    QObject::connect(this, &QTabWidget::currentChanged, this, [this] {
        if (!isQuiet()) Notify(handle(), TCN_SELCHANGE);
    });
}

LRESULT TabControl::insert(int place, const TCITEM& item) {
    auto* page = new QWidget;
    page->setProperty(kParameter, QVariant::fromValue<qlonglong>(item.lParam));
    return insertTab(std::clamp(place, 0, count()), page, QString::fromStdString(item.pszText));
}

LRESULT TabControl::choose(int place) {
    const int previous = currentIndex();
    if (has(place)) setCurrentIndex(place);
    return previous;
}

void TabControl::shrinkToPage(RECT& room) const {
    const QRect page = currentWidget()
                           ? QRect(currentWidget()->mapTo(this, QPoint(0, 0)), currentWidget()->size())
                           : contentsRect();
    room = {room.left + page.left(), room.top + page.top(), room.right - (width() - page.right() - 1),
            room.bottom - (height() - page.bottom() - 1)};
}

std::optional<LRESULT> TabControl::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    const int place = static_cast<int>(wParam);
    switch (message) {
        case TCM_INSERTITEM:
            return insert(place, *reinterpret_cast<const TCITEM*>(lParam));
        case TCM_DELETEITEM:
            if (!has(place)) return FALSE;
            delete widget(place);
            return TRUE;
        case TCM_GETITEMCOUNT:
            return count();
        case TCM_GETITEM: {
            if (!has(place)) return FALSE;
            auto& item = *reinterpret_cast<TCITEM*>(lParam);
            if (item.mask & TCIF_TEXT) item.pszText = tabText(place).toStdString();
            if (item.mask & TCIF_PARAM)
                item.lParam = static_cast<LPARAM>(widget(place)->property(kParameter).toLongLong());
            return TRUE;
        }
        case TCM_GETCURSEL:
            return currentIndex();
        case TCM_SETCURSEL:
            return choose(place);
        case TCM_ENABLETAB:
            setTabEnabled(place, lParam != 0);
            return has(place);
        case TCM_ADJUSTRECT:
            if (!wParam) shrinkToPage(*reinterpret_cast<RECT*>(lParam));
            return 0;
        default:
            return std::nullopt;
    }
}

}  // namespace win32
