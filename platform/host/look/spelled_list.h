// A list in which people find an entry by typing it.
#pragma once

#include <QApplication>
#include <QElapsedTimer>
#include <QString>

namespace host {

// Whoever types a whole name there means that entry, and not a longer name on the way to it. `List` is Qt's
// list or tree of items.
template <typename List>
class SpelledList : public List {
  public:
    using List::List;

    void keyboardSearch(const QString& letters) override {
        List::keyboardSearch(letters);
        const bool begins = !typedAt_.isValid() || typedAt_.hasExpired(QApplication::keyboardInputInterval());
        typedAt_.start();
        const bool isAgain = begins && typed_.count(letters, Qt::CaseInsensitive) == typed_.size();
        if (isAgain && !typed_.isEmpty()) return;  // to the next one with that letter
        typed_ = begins ? letters : typed_ + letters;
        auto* const named = this->findItems(typed_, Qt::MatchFixedString).value(0);
        if (named && !named->isHidden()) this->setCurrentItem(named);
    }

  private:
    QString typed_;
    QElapsedTimer typedAt_;
};

}  // namespace host
