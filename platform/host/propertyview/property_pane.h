// The property view's window: the rows, and below them what the row in hand means.
#pragma once

#include <QWidget>

#include "host/propertyview/property_grid.h"

class QLabel;

namespace host {

class PropertyPane final : public QWidget {
  public:
    explicit PropertyPane(QWidget* parent);
    PropertyGrid& grid() { return *grid_; }

  protected:
    void resizeEvent(QResizeEvent* event) override;
    void changeEvent(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

  private:
    void describe(const PropertyEntry* entry);
    void showFont();
    void arrange();

    QLabel* title_;
    QLabel* help_;
    PropertyGrid* grid_;
};

HWND CreatePropertyPane(HWND parent);
PropertyPane* PropertyPaneOf(HWND window);

}  // namespace host
