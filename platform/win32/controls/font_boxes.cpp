#include "win32/controls/font_boxes.h"

#include <QIntValidator>
#include <QLineEdit>

namespace win32 {

FaceBox::FaceBox(QWidget* parent, std::function<void(const QString& face)> chosen) : QFontComboBox(parent) {
    setFontFilters(QFontComboBox::ScalableFonts);
    setFixedWidth(fontMetrics().averageCharWidth() * 26);
    QObject::connect(this, &QComboBox::textActivated, this, std::move(chosen));
}

PointsBox::PointsBox(QWidget* parent, std::function<void(int points)> chosen) : QComboBox(parent) {
    setEditable(true);
    setInsertPolicy(NoInsert);
    setValidator(new QIntValidator(1, 999, this));
    for (const int points : {6, 7, 8, 9, 10, 11, 12, 14, 16, 18, 20, 24, 28, 36, 48, 72})
        addItem(QString::number(points));
    setFixedWidth(fontMetrics().averageCharWidth() * 5 + 30);
    const auto report = [this, chosen = std::move(chosen)] {
        if (const int points = currentText().toInt()) chosen(points);
    };
    QObject::connect(this, &QComboBox::textActivated, this, report);
    QObject::connect(lineEdit(), &QLineEdit::returnPressed, this, report);
}

void PointsBox::showPoints(int points) {
    const QSignalBlocker quiet(this);
    setEditText(points ? QString::number(points) : QString());
}

}  // namespace win32
