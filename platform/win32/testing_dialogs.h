// For tests: message boxes that answer themselves.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "win32/dialogs.h"

struct ShownMessageBox {
    HWND owner = nullptr;
    std::string text;
    std::string caption;
    UINT flags = 0;
};

// While it lives no message box is shown: each is recorded and gets the next answer, or what `answer` says.
// Without an answer left the box is given its default button's. An answer of 0 shows the box after all.
class MessageBoxAnswers {
  public:
    explicit MessageBoxAnswers(std::vector<int> answers = {});
    explicit MessageBoxAnswers(std::function<int(const ShownMessageBox&)> answer);
    ~MessageBoxAnswers();
    MessageBoxAnswers(const MessageBoxAnswers&) = delete;
    MessageBoxAnswers& operator=(const MessageBoxAnswers&) = delete;

    const std::vector<ShownMessageBox>& shown() const { return shown_; }

  private:
    friend int MessageBox(HWND, std::string_view, std::string_view, UINT);
    int answer(const ShownMessageBox& box);

    std::function<int(const ShownMessageBox&)> answer_;
    std::vector<ShownMessageBox> shown_;
    MessageBoxAnswers* outer_;
};

// While it lives, nobody is there: whatever waits for an answer is cancelled as soon as it shows.
class CancelledDialogs {
  public:
    CancelledDialogs();
    ~CancelledDialogs();
    CancelledDialogs(const CancelledDialogs&) = delete;
    CancelledDialogs& operator=(const CancelledDialogs&) = delete;

  private:
    std::unique_ptr<class QObject> watcher_;
};
