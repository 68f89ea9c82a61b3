#include "win32/gdi/system_look.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QDialogButtonBox>
#include <QFontInfo>
#include <QPainter>
#include <QPalette>
#include <QProxyStyle>
#include <QScreen>
#include <QStyleOption>
#include <algorithm>
#include <cmath>

#include "win32/controls/image_list.h"
#include "win32/gdi/objects.h"
#include "win32/gdi/qt_bridge.h"
#include "win32/text_size.h"

namespace {

struct SystemColor {
    int index;
    COLORREF color;
};
constexpr SystemColor kSystemColors[] = {
    {COLOR_SCROLLBAR, RGB(0xE8, 0xEB, 0xEE)},     {COLOR_BACKGROUND, RGB(0x5B, 0x6B, 0x7D)},
    {COLOR_ACTIVECAPTION, RGB(0x2F, 0x62, 0xA8)}, {COLOR_MENU, RGB(0xFA, 0xFB, 0xFC)},
    {COLOR_WINDOW, RGB(0xFF, 0xFF, 0xFF)},        {COLOR_WINDOWFRAME, RGB(0x7C, 0x85, 0x8F)},
    {COLOR_MENUTEXT, RGB(0x00, 0x00, 0x00)},      {COLOR_WINDOWTEXT, RGB(0x00, 0x00, 0x00)},
    {COLOR_CAPTIONTEXT, RGB(0xFF, 0xFF, 0xFF)},   {COLOR_ACTIVEBORDER, RGB(0xC4, 0xCA, 0xD1)},
    {COLOR_APPWORKSPACE, RGB(0xC9, 0xCF, 0xD6)},  {COLOR_HIGHLIGHT, RGB(0x24, 0x68, 0xC8)},
    {COLOR_HIGHLIGHTTEXT, RGB(0xFF, 0xFF, 0xFF)}, {COLOR_BTNFACE, RGB(0xF1, 0xF3, 0xF5)},
    {COLOR_BTNSHADOW, RGB(0xA6, 0xAE, 0xB7)},     {COLOR_GRAYTEXT, RGB(0x7F, 0x87, 0x90)},
    {COLOR_BTNTEXT, RGB(0x00, 0x00, 0x00)},       {COLOR_BTNHIGHLIGHT, RGB(0xFF, 0xFF, 0xFF)},
    {COLOR_3DDKSHADOW, RGB(0x6B, 0x74, 0x7E)},    {COLOR_3DLIGHT, RGB(0xE3, 0xE7, 0xEB)},
};

struct SystemMetric {
    int index;
    int pixels;
};
constexpr SystemMetric kSystemMetrics[] = {
    {SM_CXVSCROLL, 16}, {SM_CYHSCROLL, 16}, {SM_CYCAPTION, 24}, {SM_CXBORDER, 1}, {SM_CYBORDER, 1},
    {SM_CXSIZE, 24},    {SM_CYSIZE, 24},    {SM_CXFRAME, 4},    {SM_CYFRAME, 4},
};

constexpr int kUsualTextSize = 12;

}  // namespace

COLORREF GetSysColor(int index) {
    for (const SystemColor& entry : kSystemColors)
        if (entry.index == index) return entry.color;
    return 0;
}

int GetSystemMetrics(int index) {
    if (index == SM_CXSCREEN || index == SM_CYSCREEN) {
        const QSize size = QGuiApplication::primaryScreen()->size();
        return index == SM_CXSCREEN ? size.width() : size.height();
    }
    for (const SystemMetric& entry : kSystemMetrics)
        if (entry.index == index) return entry.pixels;
    return 0;
}

int BesideTexts(int usual) {
    return usual * -win32::DefaultFont()->description().lfHeight / kUsualTextSize;
}

namespace win32 {

QColor ToQColor(COLORREF color) {
    return QColor(GetRValue(color), GetGValue(color), GetBValue(color));
}

COLORREF FromQColor(const QColor& color) {
    return RGB(static_cast<unsigned>(color.red()), static_cast<unsigned>(color.green()),
               static_cast<unsigned>(color.blue()));
}

QFont ToQFont(HFONT font) {
    const FontPointer* found = FindObject<FontPointer>(font);
    return (found ? *found : DefaultFont())->qfont();
}

int DesktopTextSize() {
    // The application's font is the desktop's only until the look is applied.
    static const int size = std::max(kUsualTextSize, QFontInfo(QGuiApplication::font()).pixelSize());
    return size;
}

LOGFONT StockDescription(StockFont font) {
    LOGFONT description;
    description.lfHeight = font == StockFont::SystemFixed  ? -13
                           : font == StockFont::DefaultGui ? -DesktopTextSize()
                                                           : -12;
    description.lfFaceName = font == StockFont::SystemFixed ? "Courier New" : "MS Sans Serif";
    return description;
}

namespace {

// Without the desktop's icons, which only dialogs of Qt's own would carry.
class PlainButtons final : public QProxyStyle {
  public:
    PlainButtons() : QProxyStyle(QStringLiteral("Fusion")) {}
    // Where a line covers a part of a pixel, what is scrolled would cover it, and its upper end would be cut
    // off.
    int pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const override {
        // The title of a list's column stands in line with the texts below it.
        if (metric == PM_HeaderMargin) return pixelMetric(PM_FocusFrameHMargin, option, widget) + 1;
        const int usual = QProxyStyle::pixelMetric(metric, option, widget);
        constexpr PixelMetric kBesideTexts[] = {PM_IndicatorWidth, PM_IndicatorHeight,
                                                PM_ExclusiveIndicatorWidth, PM_ExclusiveIndicatorHeight};
        if (std::ranges::find(kBesideTexts, metric) != std::end(kBesideTexts)) return BesideTexts(usual);
        return metric == PM_DefaultFrameWidth && hasPartsOfPixels(widget) ? usual + 1 : usual;
    }
    void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                       const QWidget* widget) const override {
        // The rows of a list look the same with and without the keys.
        const bool hasKeys = qobject_cast<const QAbstractItemView*>(widget) && widget->hasFocus();
        if (element != PE_Frame || !(hasKeys || hasPartsOfPixels(widget)))
            return QProxyStyle::drawPrimitive(element, option, painter, widget);
        const QRectF area = option->rect;
        const QColor line = hasKeys ? option->palette.color(QPalette::Highlight)
                                    : option->palette.color(QPalette::Window).darker(140);
        for (const double y : {area.top(), area.bottom() - 1})
            painter->fillRect(QRectF(area.left(), y, area.width(), 1), line);
        for (const double x : {area.left(), area.right() - 1})
            painter->fillRect(QRectF(x, area.top(), 1, area.height()), line);
    }
    // The ground of the item under the pointer is dark.
    void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override {
        const auto* item = qstyleoption_cast<const QStyleOptionMenuItem*>(option);
        const QStyle::State chosen = State_Selected | State_Enabled;
        if (element != CE_MenuItem || !item || item->icon.isNull() || (item->state & chosen) != chosen)
            return QProxyStyle::drawControl(element, option, painter, widget);
        const int size = pixelMetric(PM_SmallIconSize, option, widget);
        const QPixmap picture = item->icon.pixmap(QSize(size, size), painter->device()->devicePixelRatioF());
        QStyleOptionMenuItem light = *item;
        light.icon = ItemIcon(picture.toImage())
                         .pixmap(picture.deviceIndependentSize().toSize(), picture.devicePixelRatio(),
                                 QIcon::Selected);
        QProxyStyle::drawControl(element, &light, painter, widget);
    }
    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* result) const override {
        if (hint == SH_DialogButtonBox_ButtonsHaveIcons) return 0;
        // Each desktop has its own order, and dialogs from templates have one on all.
        if (hint == SH_DialogButtonLayout) return QDialogButtonBox::WinLayout;
        return QProxyStyle::styleHint(hint, option, widget, result);
    }

  private:
    static bool hasPartsOfPixels(const QWidget* widget) {
        const double scale =
            qobject_cast<const QAbstractScrollArea*>(widget) ? widget->devicePixelRatioF() : 1;
        return scale != std::floor(scale);
    }
};

}  // namespace

void ApplySystemLook(QApplication& application) {
    struct Role {
        QPalette::ColorRole role;
        int color;
    };
    constexpr Role kRoles[] = {
        {QPalette::Window, COLOR_BTNFACE},
        {QPalette::WindowText, COLOR_BTNTEXT},
        {QPalette::Base, COLOR_WINDOW},
        {QPalette::AlternateBase, COLOR_BTNFACE},
        {QPalette::Text, COLOR_WINDOWTEXT},
        {QPalette::Button, COLOR_BTNFACE},
        {QPalette::ButtonText, COLOR_BTNTEXT},
        {QPalette::Light, COLOR_BTNHIGHLIGHT},
        {QPalette::Midlight, COLOR_3DLIGHT},
        {QPalette::Dark, COLOR_BTNSHADOW},
        {QPalette::Mid, COLOR_ACTIVEBORDER},
        {QPalette::Shadow, COLOR_3DDKSHADOW},
        {QPalette::Highlight, COLOR_HIGHLIGHT},
        {QPalette::HighlightedText, COLOR_HIGHLIGHTTEXT},
        {QPalette::ToolTipBase, COLOR_WINDOW},
        {QPalette::ToolTipText, COLOR_WINDOWTEXT},
        {QPalette::PlaceholderText, COLOR_GRAYTEXT},
    };
    QPalette palette;
    for (const Role& entry : kRoles) palette.setColor(entry.role, ToQColor(GetSysColor(entry.color)));
    for (const QPalette::ColorRole role :
         {QPalette::WindowText, QPalette::Text, QPalette::ButtonText, QPalette::HighlightedText})
        palette.setColor(QPalette::Disabled, role, ToQColor(GetSysColor(COLOR_GRAYTEXT)));
    // An empty field has no grey letters to tell by.
    palette.setColor(QPalette::Disabled, QPalette::Base, ToQColor(GetSysColor(COLOR_BTNFACE)));
    // Grey letters can't be read on the colour of what can be chosen.
    palette.setColor(QPalette::Disabled, QPalette::Highlight, ToQColor(GetSysColor(COLOR_3DLIGHT)));
    QApplication::setStyle(new PlainButtons);
    QApplication::setPalette(palette);
    application.setFont(ToQFont(nullptr));
}

}  // namespace win32
