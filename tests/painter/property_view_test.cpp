// The property view in its place in the program.
#include "tests/host/made_up_object.h"
#include "tests/painter/program.h"

namespace {

// ZEVOFORM_PICTURES names the folder in which to keep the picture.
TEST_F(ProgramTest, ShowsAnObjectWithEveryKindOfProperty) {
    PZV_PAINTER* painter = open("employee_list");
    ASSERT_TRUE(painter);

    EventLog log;
    const KX_TYPELIST types{MakeObjectWithAllKinds("salary_t", log)};
    const auto publisher = painter->registry->QueryService<IKX_Publisher>();
    publisher->Publish(nullptr, KXPL_SELECTION, reinterpret_cast<WPARAM>(&types), 0);
    PumpMessages();
    EXPECT_GT(types.front().use_count(), 1) << "no view keeps the object";
    if (const char* folder = std::getenv("ZEVOFORM_PICTURES")) {
        EXPECT_TRUE(SaveWindowPicture(app->frameWindow, std::string(folder) + "/program-properties.png"));
    }
    EXPECT_TRUE(close());
    EXPECT_EQ(types.front().use_count(), 1) << "the view has gone and keeps the object";
}

}  // namespace
