#include "win32/choosers/answers.h"

#include <QApplication>
#include <QDialog>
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

std::optional<std::string> win32::AnswerOfTest(const ShownChooser& chooser) {
    if (!innermost) return std::nullopt;
    return innermost->answer(chooser);
}
