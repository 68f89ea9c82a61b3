#include "host/look/color_choice.h"

#include <QButtonGroup>
#include <QGridLayout>
#include <QKeyEvent>
#include <QMenu>
#include <QPainter>
#include <QToolButton>
#include <QWidgetAction>
#include <algorithm>

#include "win32/gdi/qt_bridge.h"

namespace host {
namespace {

constexpr COLORREF kColors[] = {
    RGB(0, 0, 0),       RGB(68, 68, 68),    RGB(102, 102, 102), RGB(153, 153, 153), RGB(192, 192, 192),
    RGB(221, 221, 221), RGB(240, 240, 240), RGB(255, 255, 255), RGB(128, 0, 0),     RGB(192, 57, 43),
    RGB(255, 0, 0),     RGB(230, 126, 34),  RGB(255, 165, 0),   RGB(241, 196, 15),  RGB(255, 255, 0),
    RGB(255, 251, 200), RGB(0, 64, 0),      RGB(0, 128, 0),     RGB(46, 160, 90),   RGB(0, 255, 0),
    RGB(190, 235, 200), RGB(0, 128, 128),   RGB(0, 190, 190),   RGB(0, 255, 255),   RGB(0, 0, 128),
    RGB(0, 0, 255),     RGB(36, 104, 200),  RGB(110, 170, 240), RGB(210, 228, 250), RGB(128, 0, 128),
    RGB(255, 0, 255),   RGB(235, 200, 245),
};
constexpr int kColumns = 8;

struct NamedColor {
    const char* name;
    DWORD number;
};
constexpr NamedColor kMainColors[] = {
    {"Window Text", COLORNUMBER_WINDOWTEXT},
    {"Window Background", COLORNUMBER_WINDOW},
    {"Button Face", COLORNUMBER_BTNFACE},
};
constexpr NamedColor kTransparent = {"Transparent", COLORNUMBER_TRANSPARENT};
constexpr NamedColor kSystemColors[] = {
    {"Application Workspace", COLORNUMBER_APPWORKSPACE},
    {"Scroll Bar", COLORNUMBER_SYSTEM + COLOR_SCROLLBAR},
    {"Active Title Bar", COLORNUMBER_SYSTEM + COLOR_ACTIVECAPTION},
    {"Active Title Bar Text", COLORNUMBER_SYSTEM + COLOR_CAPTIONTEXT},
    {"Active Border", COLORNUMBER_SYSTEM + COLOR_ACTIVEBORDER},
    {"Menu Bar", COLORNUMBER_SYSTEM + COLOR_MENU},
    {"Menu Text", COLORNUMBER_SYSTEM + COLOR_MENUTEXT},
    {"Highlight", COLORNUMBER_SYSTEM + COLOR_HIGHLIGHT},
    {"Highlight Text", COLORNUMBER_SYSTEM + COLOR_HIGHLIGHTTEXT},
    {"Disabled Text", COLORNUMBER_SYSTEM + COLOR_GRAYTEXT},
    {"Button Shadow", COLORNUMBER_SYSTEM + COLOR_BTNSHADOW},
    {"Button Text", COLORNUMBER_SYSTEM + COLOR_BTNTEXT},
};

template <class Ask>
const NamedColor* FindNamed(const Ask& ask) {
    for (const NamedColor& color : kMainColors)
        if (ask(color)) return &color;
    for (const NamedColor& color : kSystemColors)
        if (ask(color)) return &color;
    return ask(kTransparent) ? &kTransparent : nullptr;
}

constexpr QSize kSwatch(16, 16);

// Enter chooses as it does among a menu's lines.
class ColorCell final : public QToolButton {
  public:
    using QToolButton::QToolButton;

  protected:
    void keyPressEvent(QKeyEvent* event) override {
        if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)
            click();
        else
            QToolButton::keyPressEvent(event);
    }
    void paintEvent(QPaintEvent* event) override {
        QToolButton::paintEvent(event);
        if (!hasFocus()) return;
        // Among colours a thin line can't be found.
        QPainter painter(this);
        painter.setPen(
            QPen(palette().color(QPalette::Highlight), 2, Qt::SolidLine, Qt::SquareCap, Qt::MiterJoin));
        painter.drawRect(rect().adjusted(1, 1, -1, -1));
    }
};

void AddPalette(QMenu& menu, const std::function<void(DWORD)>& choose) {
    auto* table = new QWidget(&menu);
    auto* grid = new QGridLayout(table);
    grid->setSpacing(1);
    grid->setContentsMargins(6, 6, 6, 6);
    auto* cells = new QButtonGroup(table);  // among which the arrow keys go in all directions
    cells->setExclusive(false);
    int index = 0;
    for (const COLORREF color : kColors) {
        auto* cell = new ColorCell(table);
        cells->addButton(cell);
        cell->setAutoRaise(true);
        cell->setIcon(ColorSwatch(color, kSwatch));
        cell->setToolTip(ColorName(color));
        cell->setAccessibleName(cell->toolTip());
        QObject::connect(cell, &QToolButton::clicked, &menu, [&menu, choose, color] {
            menu.close();
            choose(color);
        });
        grid->addWidget(cell, index / kColumns, index % kColumns);
        ++index;
    }
    table->setFocusPolicy(Qt::StrongFocus);
    table->setFocusProxy(cells->buttons().front());
    auto* colors = new QWidgetAction(&menu);
    colors->setDefaultWidget(table);
    menu.addAction(colors);
}

void AddNamed(QMenu& menu, const NamedColor& color, const std::function<void(DWORD)>& choose) {
    QObject::connect(menu.addAction(ColorSwatch(color.number, kSwatch), QObject::tr(color.name)),
                     &QAction::triggered, &menu, [choose, number = color.number] { choose(number); });
}

void ChooseOwnColor(DWORD current, const std::function<void(DWORD)>& choose) {
    CHOOSECOLOR request;
    request.rgbResult = kxvmColorTranslate(current);
    if (kxvmChooseColor(&request)) choose(request.rgbResult);
}

}  // namespace

QPixmap ColorSwatch(DWORD number, const QSize& size) {
    QPixmap picture(size);
    picture.fill(win32::ToQColor(kxvmColorTranslate(number)));
    QPainter painter(&picture);
    if (number & COLORNUMBER_TRANSPARENT) {
        painter.fillRect(picture.rect(), Qt::white);
        painter.setPen(Qt::red);
        painter.drawLine(0, size.height() - 1, size.width() - 1, 0);
    }
    painter.setPen(win32::ToQColor(GetSysColor(COLOR_BTNSHADOW)));
    painter.drawRect(0, 0, size.width() - 1, size.height() - 1);
    return picture;
}

QString ColorName(DWORD number) {
    const DWORD known = number & COLORNUMBER_TRANSPARENT ? COLORNUMBER_TRANSPARENT : number;
    if (const NamedColor* named =
            FindNamed([known](const NamedColor& color) { return color.number == known; }))
        return QObject::tr(named->name);
    const COLORREF color = kxvmColorTranslate(number);
    return QStringLiteral("%1, %2, %3").arg(GetRValue(color)).arg(GetGValue(color)).arg(GetBValue(color));
}

std::optional<DWORD> ColorOfName(const QString& text) {
    const QString name = text.trimmed();
    if (const NamedColor* named = FindNamed([&name](const NamedColor& color) {
            return QObject::tr(color.name).compare(name, Qt::CaseInsensitive) == 0;
        }))
        return named->number;
    bool isNumber = false;
    if (const uint number = name.toUInt(&isNumber); isNumber) return number;
    const QStringList parts = name.split(',');
    unsigned values[3] = {};
    bool isTriple = parts.size() == 3;
    for (int i = 0; isTriple && i < 3; ++i) {
        values[i] = parts[i].trimmed().toUInt(&isTriple);
        isTriple = isTriple && values[i] <= 255;
    }
    if (isTriple) return RGB(values[0], values[1], values[2]);
    const QColor color(name);
    return color.isValid() ? std::optional<DWORD>(win32::FromQColor(color)) : std::nullopt;
}

void FillColorMenu(QMenu& menu, const ColorMenuOptions& options, std::function<DWORD()> current,
                   std::function<void(DWORD)> choose) {
    AddPalette(menu, choose);
    for (const NamedColor& color : kMainColors) AddNamed(menu, color, choose);
    if (options.transparent) AddNamed(menu, kTransparent, choose);
    if (options.systemColors) {
        QMenu* system = menu.addMenu(QObject::tr("System Colors"));
        for (const NamedColor& color : kSystemColors) AddNamed(*system, color, choose);
    }
    menu.addSeparator();
    QObject::connect(menu.addAction(QObject::tr("Other Color...")), &QAction::triggered, &menu,
                     [current = std::move(current), choose] { ChooseOwnColor(current(), choose); });
}

}  // namespace host
