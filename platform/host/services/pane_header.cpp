/*
 * Shows a row of tabs with close boxes and hands clicks on as commands that carry a view's code.
 * show() brings the tab bar in line with a list, which it keeps in tabs_ under the same indexes;
 * the click handlers look the code up there. Neither handler changes the bar itself: a new front
 * tab or a closed one appears with the next show().
 */
#include "host/services/pane_header.h"

#include <QSignalBlocker>
#include <QToolButton>

#include "host/look/glyphs.h"
#include "win32/text_size.h"

namespace host {
namespace {

constexpr int kPadding = 4;

QString StyleOf(bool current) {
    // The selected tab's bottom border has its background's colour, so it seems open to the pane
    // below. Only the line on top tells whether the pane is current.
    return QStringLiteral(
               "QTabBar::tab { background: #e3e7eb; color: #43536b; border: 1px solid #c4cad1; padding: 4px "
               "4px "
               "4px 10px; margin-right: 2px; border-top-left-radius: 3px; border-top-right-radius: 3px; }"
               "QTabBar::tab:hover { background: #eef2f6; }"
               "QTabBar::tab:selected { background: #ffffff; color: #000000; border-bottom-color: #ffffff; "
               "border-top: 2px solid %1; }"
               "QToolButton { border: none; border-radius: 2px; padding: 1px; }"
               "QToolButton:hover { background: #d3dae2; }")
        .arg(current ? "#2468c8" : "#a6aeb7");
}

}  // namespace

PaneHeader::PaneHeader(QWidget* parent, Command choose, Command close)
    : QTabBar(parent), close_(std::move(close)) {
    setDrawBase(false);
    setExpanding(false);
    setElideMode(Qt::ElideRight);
    setUsesScrollButtons(true);
    setFocusPolicy(Qt::TabFocus);
    setStyleSheet(StyleOf(false));
    // The index is -1 for a click beside the tabs. The code is copied because the command may lead
    // to show(), which replaces tabs_.
    connect(this, &QTabBar::tabBarClicked, [this, choose = std::move(choose)](int index) {
        // The command may end this header.
        if (index >= 0 && index < static_cast<int>(tabs_.size()))
            choose(std::string(tabs_[static_cast<std::size_t>(index)].code));
    });
}

void PaneHeader::show(const std::vector<Tab>& tabs, int front, bool current) {
    // Adding, removing and selecting tabs here must not send signals as if a person had done it.
    const QSignalBlocker quiet(this);
    const int count = static_cast<int>(tabs.size());
    while (this->count() > count) removeTab(this->count() - 1);
    while (this->count() < count) addTab({});
    // With an unchanged list the loop is skipped, so arranging repeatedly leaves texts and boxes
    // alone.
    for (int i = 0; tabs != tabs_ && i < count; ++i) {
        const Tab& tab = tabs[static_cast<std::size_t>(i)];
        const QString text =
            tab.subtitle.isEmpty() ? tab.title : tab.title + QStringLiteral("  –  ") + tab.subtitle;
        // A tab reads "&" as the mark of a shortcut.
        setTabText(i, QString(text).replace('&', "&&"));
        setTabToolTip(i, text);
        showCloseBox(i, tab.closable);
    }
    tabs_ = tabs;
    setCurrentIndex(front);
    // Setting a style sheet restyles the whole bar, so it is done only on a change.
    if (std::exchange(current_, current) != current) setStyleSheet(StyleOf(current));
    QTabBar::show();
}

void PaneHeader::showCloseBox(int index, bool shown) {
    const QWidget* present = tabButton(index, RightSide);
    // A box is a QToolButton and a gap a plain QWidget, which tells them apart; a new tab has
    // neither.
    if (present && shown == (qobject_cast<const QToolButton*>(present) != nullptr)) return;
    QToolButton* box = makeCloseBox();
    if (shown) {
        setTabButton(index, RightSide, box);
        return;
    }
    // In its place, so that all tabs are equally high.
    auto* gap = new QWidget(this);
    // The box is made even when it isn't shown, to take its height from.
    gap->setFixedSize(kPadding, box->sizeHint().height());
    setTabButton(index, RightSide, gap);
    delete box;
}

QToolButton* PaneHeader::makeCloseBox() {
    auto* box = new QToolButton(this);
    box->setIcon(GlyphIcon(Glyph::Close));
    box->setIconSize(QSize(BesideTexts(12), BesideTexts(12)));
    box->setToolTip(tr("Close"));
    box->setAccessibleName(box->toolTip());
    box->setFocusPolicy(Qt::NoFocus);
    box->setCursor(Qt::ArrowCursor);
    connect(box, &QToolButton::clicked, this, [this, box] {
        // The tab is searched at the click and its code read from tabs_, because show() may have
        // given the tab another view since the box was made. Nothing is touched after the command,
        // which may change the tabs.
        for (int i = 0; i < count(); ++i)
            if (tabButton(i, RightSide) == box) {
                close_(std::string(tabs_[static_cast<std::size_t>(i)].code));
                return;
            }
    });
    return box;
}

}  // namespace host
