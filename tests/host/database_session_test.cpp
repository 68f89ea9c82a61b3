#include <gtest/gtest.h>

#include "database/database.h"
#include "host/host.h"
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
