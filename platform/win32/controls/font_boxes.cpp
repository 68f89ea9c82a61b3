#include "win32/controls/font_boxes.h"

#include <QIntValidator>
#include <QLineEdit>

namespace win32 {
namespace {

// Qt takes a text that isn't the current entry's for a choice as soon as the list opens or the focus leaves.
void Show(QComboBox& box, const QString& text) {
    const QSignalBlocker quiet(box);
    box.setCurrentIndex(box.findText(text));
    box.setEditText(text);
}

}  // namespace

FaceBox::FaceBox(QWidget* parent, std::function<void(const QString& face)> chosen) : QFontComboBox(parent) {
    setFontFilters(QFontComboBox::ScalableFonts);
    setFixedWidth(fontMetrics().averageCharWidth() * 26);
    QObject::connect(this, &QComboBox::textActivated, this, std::move(chosen));
}

void FaceBox::showFace(const QString& face) {
    Show(*this, face);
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
    Show(*this, points ? QString::number(points) : QString());
}

}  // namespace win32
