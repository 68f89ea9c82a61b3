// Draws the rows of the property grid.
#pragma once

#include <QPainter>

#include "host/propertyview/property_list.h"

class QWidget;

namespace host {

constexpr int kIndent = 18;     // before names; groups have their sign there
constexpr int kTextMargin = 4;  // between a cell's edge and its text
constexpr int kSignWidth = 22;  // for the sign of an expression, in rows that take one

// What stands before a value's text: a colour or a choice's picture.
int PictureWidth(PropertyEntry& entry, int rowHeight);

int SignWidth(const PropertyEntry& entry);

struct RowLook {
    bool inHand = false;
    bool focused = false;  // the view has the keys
    int split = 0;
};
class RowPainter {
  public:
    RowPainter(QPainter& painter, const QWidget& widget) : painter_(painter), widget_(widget) {}
    void drawGroup(const QRect& row, const QString& title, bool folded, const RowLook& look);
    void drawDivider(const QRect& row, const QString& title);
    void drawEntry(const QRect& row, PropertyEntry& entry, const RowLook& look);

  private:
    void drawName(const QRect& cell, const PropertyEntry& entry, const RowLook& look);
    void drawValue(const QRect& cell, PropertyEntry& entry);
    void drawFlag(const QRect& cell, PropertyEntry& entry);
    void drawCommand(const QRect& cell, const PropertyEntry& entry);
    int drawPicture(const QRect& cell, PropertyEntry& entry);
    void drawSign(const QRect& cell, PropertyEntry& entry);
    void drawText(const QRect& cell, const QString& text);

    QPainter& painter_;
    const QWidget& widget_;
};

}  // namespace host
