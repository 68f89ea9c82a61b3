// The strip above a pane: titles of the views that share it, the one in front, and how to close them.
#pragma once

#include <QTabBar>
#include <functional>
#include <string>
#include <vector>

class QToolButton;

namespace host {

class PaneHeader final : public QTabBar {
  public:
    struct Tab {
        std::string code;  // of the view that the tab brings forward
        QString title;
        QString subtitle;
        bool closable;
        bool operator==(const Tab&) const = default;
    };
    using Command = std::function<void(const std::string& code)>;

    PaneHeader(QWidget* parent, Command choose, Command close);

    // `current`: the painter's active view is in this pane.
    void show(const std::vector<Tab>& tabs, int front, bool current);

  private:
    void showCloseBox(int index, bool shown);
    QToolButton* makeCloseBox();

    std::vector<Tab> tabs_;
    Command close_;
    bool current_ = false;
};

}  // namespace host
