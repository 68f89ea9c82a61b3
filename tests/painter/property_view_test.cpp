// The property view in its place in the program.
#include <gtest/gtest.h>

#include "painter/frame/entry.h"
#include "painter/object/painter.h"
#include "resources/resources.h"
#include "runtime/library/library.h"
#include "tests/host/made_up_object.h"
#include "win32/testing.h"

namespace {

PZV_PAINTER* PainterIn(HWND parent) {
    for (HWND window = GetWindow(parent, GW_CHILD); window; window = GetWindow(window, GW_HWNDNEXT)) {
        if (PZV_PAINTER* painter = pzvPainterOf(window)) return painter;
        if (PZV_PAINTER* painter = PainterIn(window)) return painter;
    }
    return nullptr;
}

// ZEVOFORM_PICTURES names the folder in which to keep the picture.
TEST(PropertyViewInProgram, ShowsAnObjectWithEveryKindOfProperty) {
    PZV_Startup();
    kxvmLibListSet({SAMPLES});
    KX_APPRECORD* app = kxsysStartFrame(zvResources(), PZV_Create);
    const HWND document = kxsysOpenObject(app, kxvmLibJoinName(SAMPLES, "employee_list"));
    PumpMessages();
    PZV_PAINTER* painter = PainterIn(document);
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
    kxsysEndFrame();
    PumpMessages();
    EXPECT_EQ(types.front().use_count(), 1) << "the view has gone and keeps the object";
}

}  // namespace
