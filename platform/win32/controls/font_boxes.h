// Where a person chooses a face and its size, in the toolbars of the frame as in those of a text.
#pragma once

#include <QFontComboBox>
#include <functional>

namespace win32 {

class FaceBox : public QFontComboBox {
  public:
    FaceBox(QWidget* parent, std::function<void(const QString& face)> chosen);
    void showFace(const QString& face);
};

class PointsBox : public QComboBox {
  public:
    PointsBox(QWidget* parent, std::function<void(int points)> chosen);
    void showPoints(int points);  // 0: nothing
};

}  // namespace win32
