#include "win32/choosers/answers.h"

#include <QApplication>
#include <QDialog>
#include <QPushButton>
#include <utility>

namespace {

ChooserAnswers* innermost = nullptr;

}  // namespace

ChooserAnswers::ChooserAnswers(std::vector<std::string> answers)
    : answers_(std::move(answers)), outer_(std::exchange(innermost, this)) {}

ChooserAnswers::~ChooserAnswers() {
    innermost = outer_;
}

std::string ChooserAnswers::answer(const ShownChooser& chooser) {
    const std::size_t index = shown_.size();
    shown_.push_back(chooser);
    return index < answers_.size() ? answers_[index] : std::string();
}

bool AcceptChooser() {
    auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
    // File dialogs check the name in accept(), which they keep to themselves but for this way.
    return dialog && QMetaObject::invokeMethod(dialog, "accept");
}

bool PressInChooser(std::string_view button) {
    const QWidget* dialog = QApplication::activeModalWidget();
    if (!dialog) return false;
    for (QPushButton* each : dialog->findChildren<QPushButton*>())
        if (each->text().remove('&').toStdString() == button) return each->click(), true;
    return false;
}

std::optional<std::string> win32::AnswerOfTest(const ShownChooser& chooser) {
    if (!innermost) return std::nullopt;
    return innermost->answer(chooser);
}
