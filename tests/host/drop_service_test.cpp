#include <gtest/gtest.h>

#include "host/services.h"
#include "win32/testing.h"

namespace {

struct Target final : IKX_DropTarget {
    unsigned DragEnter(const KXDragData& data, POINT point) override { return DragOver(data, point); }
    unsigned DragOver(const KXDragData& data, POINT) override {
        return data.format == KXDRAG_COLUMN ? KXDROP_ACCEPT : KXDROP_NONE;
    }
    void DragLeave() override { ++left; }
    unsigned Drop(const KXDragData& data, POINT) override {
        dropped = data.column;
        return KXDROP_ACCEPT;
    }
    int left = 0;
    int dropped = 0;
};

enum class End { Release, Escape, TargetGone };

class DropServiceTest : public testing::TestWithParam<std::tuple<End, MouseButton>> {
  protected:
    static End end() { return std::get<End>(GetParam()); }
    static MouseButton button() { return std::get<MouseButton>(GetParam()); }
};

TEST_P(DropServiceTest, DragsFromWindowToWindow) {
    WNDCLASS description;
    description.lpfnWndProc = DefWindowProc;
    description.lpszClassName = "KXTESTDRAG";
    RegisterClass(description);
    const auto create = [](DWORD style, int x, HWND parent) {
        return CreateWindowEx(0, "KXTESTDRAG", "", style | WS_VISIBLE, x, 0, 200, 200, parent, nullptr,
                              nullptr, nullptr);
    };
    const HWND frame = create(WS_POPUP, 0, nullptr);
    MoveWindow(frame, 0, 0, 400, 200, false);
    const HWND source = create(WS_CHILD, 0, frame);
    static HWND goal;
    goal = create(WS_CHILD, 200, frame);
    PumpMessages();

    const auto service = kxdevDropServiceCreate();
    Target target;
    service->RegisterDropTarget(goal, &target);

    static HWND from;
    from = source;
    MousePress(source, 50, 50, button());
    // The drag runs between the two ticks.
    SetTimer(frame, 1, 1, [](HWND window, UINT, std::uintptr_t id, DWORD) {
        static int tick = 0;
        if (++tick % 2 == 1) {
            MouseMove(from, 250, 50);
            return;
        }
        KillTimer(window, id);
        if (end() == End::Escape) KeyPress(VK_ESCAPE);
        if (end() == End::TargetGone) DestroyWindow(goal);
        MouseRelease(from, 250, 50, button());
    });
    SetFocus(source);
    const unsigned effect = service->StartDrag(source, {.format = KXDRAG_COLUMN, .column = 7});

    const bool dropped = end() == End::Release;
    EXPECT_EQ(effect, dropped ? KXDROP_ACCEPT : KXDROP_NONE);
    EXPECT_EQ(target.dropped, dropped ? 7 : 0);
    EXPECT_EQ(target.left, dropped ? 0 : 1);
    EXPECT_EQ(service->StartDrag(source, {}), KXDROP_NONE) << "no button is down";
    DestroyWindow(frame);
}

INSTANTIATE_TEST_SUITE_P(Ends, DropServiceTest,
                         testing::Combine(testing::Values(End::Release, End::Escape, End::TargetGone),
                                          testing::Values(MouseButton::Left, MouseButton::Right)));

}  // namespace
