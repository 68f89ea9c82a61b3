#include <gtest/gtest.h>

#include "database/database.h"
#include "host/frame/database_session.h"
#include "host/host.h"
#include "tests/temporary_folder.h"
#include "win32/testing.h"
#include "win32/testing_dialogs.h"

namespace {

TEST(DatabaseSession, WhoConnectedDisconnects) {
    KX_APPRECORD* app = kxsysStartFrame(nullptr, nullptr);
    const MessageBoxAnswers boxes;
    const CancelledDialogs nobody;
    kxdtsSetStandardLogin({.database = "/nowhere/at/all.db"});
    EXPECT_FALSE(kxdtsConnect(app, "Data", nullptr));
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_EQ(boxes.shown()[0].caption, "Data");
    EXPECT_FALSE(boxes.shown()[0].text.empty());

    kxdtsSetStandardLogin({.database = ":memory:", .create = true});
    EXPECT_TRUE(kxdtsConnect(app, "Data", nullptr));
    EXPECT_FALSE(kxdtsConnect(app, "Data", nullptr)) << "it is connected already";
    ASSERT_TRUE(app->transaction);
    EXPECT_TRUE(kxvmDbPrepare(*app->transaction, "select 1"));
    kxdtsDisconnect(app);
    EXPECT_FALSE(app->transaction);
    kxdtsDisconnect(app);
    kxsysEndFrame();
}

// As when the display goes away.
TEST(DatabaseSession, AProgramMayExitWhileItIsConnected) {
    KX_APPRECORD* app = kxsysStartFrame(nullptr, nullptr);
    kxdtsSetStandardLogin({.database = ":memory:", .create = true});
    ASSERT_TRUE(kxdtsConnect(app, "Data", nullptr));
    EXPECT_EXIT(std::exit(1), testing::ExitedWithCode(1), "");
    kxdtsDisconnect(app);
    kxsysEndFrame();
}

// After a look at another kind of database.
LRESULT Confirm(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_TIMER) {
        KeyPress(VK_TAB, MK_SHIFT);
        for (const int key : {VK_UP, VK_DOWN, VK_RETURN}) KeyPress(key);
    }
    return DefWindowProc(window, message, wParam, lParam);
}

TEST(DatabaseSession, ADatabaseThatThePersonChoseIsOfferedAgainAndStays) {
    const TemporaryFolder folder;
    const std::string file = (folder.path / "own.db").string();
    KX_TRANSACTION made;
    ASSERT_TRUE(kxvmDbConnect(made, {.database = file, .create = true}));
    WNDCLASS description;
    description.lpfnWndProc = Confirm;
    description.lpszClassName = "CONFIRM";
    RegisterClass(description);
    KX_APPRECORD* app = kxsysStartFrame(nullptr, nullptr);
    const HWND typist =
        CreateWindowEx(0, "CONFIRM", "", WS_CHILD, 0, 0, 0, 0, app->frameWindow, nullptr, nullptr, nullptr);
    kxdtsSetStandardLogin({});
    kxsysProfileSetString(app, "recent database 2", "Database", file);
    SetTimer(typist, 1, 20, nullptr);
    EXPECT_TRUE(kxdtsConnect(app, "Data", nullptr));
    ASSERT_TRUE(app->transaction);
    EXPECT_EQ(app->transaction->login.database, file);
    kxdtsDisconnect(app);
    EXPECT_TRUE(app->transaction);
    EXPECT_EQ(kxsysProfileGetString(app, "recent database 1", "Database", ""), file);
    EXPECT_EQ(kxdtsUsualLogin(app).database, file) << "the next start goes on with it";

    host::EndConnection(app);
    kxsysProfileSetString(app, "recent database 1", "User", "somebody");  // now it is asked for
    kxsysProfileSetString(app, "recent database 2", "Database", (folder.path / "older.db").string());
    EXPECT_TRUE(kxdtsConnect(app, "Data", nullptr));
    ASSERT_TRUE(app->transaction);
    EXPECT_EQ(app->transaction->login.database, file) << "the last one comes first";
    for (const char* section : {"recent database 1", "recent database 2"})
        kxsysProfileSetString(app, section, "Database", "");
    kxsysEndFrame();
}

TEST(DatabaseSession, AFormatThatCannotShowTheValueIsTold) {
    KX_APPRECORD* app = kxsysStartFrame(nullptr, nullptr);
    const MessageBoxAnswers boxes;
    EXPECT_EQ(kxdtsResolveFormat(app, "[SHORTDATE] [TIME]", KXFK_DATETIME, nullptr, "Format"),
              "[SHORTDATE] [TIME]");
    EXPECT_EQ(boxes.shown().size(), 0u);
    EXPECT_FALSE(kxdtsResolveFormat(app, "[shortdat]", KXFK_DATE, nullptr, "Format"));
    ASSERT_EQ(boxes.shown().size(), 1u);
    EXPECT_NE(boxes.shown()[0].text.find("[shortdat]"), std::string::npos);
    kxsysEndFrame();
}

}  // namespace
