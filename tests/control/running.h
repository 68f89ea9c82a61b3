// A sample object in a control of its own, connected to the sample database.
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <memory>

#include "control/control.h"
#include "tests/samples.h"
#include "win32/testing.h"

// The entry that is marked in the list under the control's cell; empty for none.
inline std::string MarkedInList(HWND control) {
    RECT field;
    GetWindowRect(reinterpret_cast<HWND>(zveSendMessage(control, ZVEM_EDITOR, 0, 0)), &field);
    const HWND list = WindowFromPoint({field.left + 5, field.bottom + 8});
    const long row = zveSendMessage(list, ZVEM_CURRENT_ROW, 0, 0);
    std::string text;
    if (list != control && row > 0) zveGetItemString(list, row, 1, &text);
    return text;
}

class Running {
  public:
    // Its window is a document there, or else stands alone.
    explicit Running(const std::string& sample, SIZE size = {900, 700}, HWND documents = nullptr)
        : parent_(makeParent(size, documents)) {
        db = std::make_unique<KX_TRANSACTION>();
        EXPECT_TRUE(kxvmDbConnect(*db, {.database = SampleDatabase()}));
        const std::string library = SampleLibrary();
        ZVE_OBJECT* object = zveCreateFromLibrary({&library, 1}, sample);
        if (!object) object = zveCompile(sample);
        EXPECT_TRUE(object) << zveLastError().text;
        zveSetLibraryList(object, {&library, 1});
        control = zveCreateWindow("kxzv90", "", WS_CHILD | WS_VISIBLE | WS_VSCROLL | WS_HSCROLL, 0, 0,
                                  size.cx, size.cy, parent_, 5007, nullptr, object);
        zveSetTransObject(control, db.get());
    }
    ~Running() {
        heard = nullptr;
        DestroyWindow(parent_);
    }

    long retrieve(std::vector<zve::Value> values = {}) const {
        const PZVT_ARGVALUES arguments{std::move(values)};
        return zveSendMessage(control, ZVEM_RETRIEVE, 1, reinterpret_cast<LPARAM>(&arguments));
    }
    long send(UINT message, LPARAM lParam = 0) const { return zveSendMessage(control, message, 0, lParam); }
    std::string text(long row, int column) const {
        std::string cell;
        zveGetItemString(control, row, column, &cell);
        return cell;
    }
    HWND parent() const { return parent_; }

    HWND control = nullptr;
    std::unique_ptr<KX_TRANSACTION> db;
    inline static std::function<void(int code)> heard;

  private:
    static LRESULT procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
        if (message != WM_COMMAND) return DefWindowProc(window, message, wParam, lParam);
        if (heard) heard(HIWORD(wParam));
        return 0;
    }
    static HWND makeParent(SIZE size, HWND documents) {
        static const bool registered = [] {
            WNDCLASS description;
            description.lpfnWndProc = procedure;
            description.lpszClassName = "RunningParent";
            return RegisterClass(description);
        }();
        EXPECT_TRUE(registered);
        return CreateWindowEx(documents ? WS_EX_MDICHILD : 0, "RunningParent", "",
                              (documents ? WS_CHILD : WS_POPUP) | WS_VISIBLE, 0, 0, size.cx, size.cy,
                              documents, nullptr, nullptr, nullptr);
    }

    HWND parent_;
};
