// A surface inside a window that plays its owner: it notes every notification and answers as told.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <vector>

#include "surface/surface.h"
#include "win32/testing.h"

class SurfaceTest : public testing::Test {
  protected:
    static constexpr int kPixels = 1;
    static constexpr int kControlId = 77;

    void SetUp() override {
        // The static keeps the result of the first registration, as registering the same class
        // name again would fail in the second test. The one window word makes room for the
        // fixture's pointer.
        static const bool registered = RegisterClass({.lpfnWndProc = ownerProcedure,
                                                      .windowWords = 1,
                                                      .hCursor = LoadCursor(nullptr, IDC_ARROW),
                                                      .lpszClassName = "surface_owner"});
        ASSERT_TRUE(registered);
        owner = CreateWindowEx(0, "surface_owner", "", WS_POPUP | WS_VISIBLE, 0, 0, 400, 400, nullptr,
                               nullptr, nullptr, nullptr);
        // Messages sent while the owner is being created arrive before this pointer is stored, so
        // ownerProcedure has to cope with null. It is stored before the surface exists, so that
        // whatever the surface reports from its creation on reaches the test.
        SetWindowLong(owner, 0, reinterpret_cast<std::intptr_t>(this));
        surface = CreateWindowEx(0, SURFACE_CLASS, "", WS_CHILD | WS_VISIBLE, 0, 0, 400, 400, owner,
                                 ChildId(kControlId), nullptr, nullptr);
        // Without snapping, and with one unit for all tests, coordinates come back from the
        // surface exactly as they were given.
        kxDrawSetUnits(surface, kPixels);
        kxDrawSnapGrid(surface, false);
        PumpMessages();
        pen = kxDrawPen(surface, 0, 1, 0);
        background = kxDrawBkgrnd(surface, OPAQUE, 0xFFFFFF);
        brush = kxDrawBrush(surface, 6, 0xC0C0C0);
    }
    // The surface is a child of the owner and is destroyed with it.
    void TearDown() override { DestroyWindow(owner); }

    HGOB box(int x1, int y1, int x2, int y2, HSECTION section = nullptr) {
        return kxDrawRect(surface, section, nullptr, pen, background, brush, x1, y1, x2, y2);
    }
    // The boundary is the place where the band ends, not its height: band(100) followed by
    // band(200) makes a second band from 100 to 200.
    HSECTION band(int boundary) { return kxDrawSection(surface, nullptr, 1, boundary, "band", 0xFFFFFF, ""); }
    RECT rectOf(HGOB gob) const {
        RECT rect;
        kxDrawGetGobRect(surface, gob, &rect);
        return rect;
    }
    // A member of a multiple selection, as a person's painter would gather it.
    HGOB selectionOf(std::initializer_list<HGOB> gobs) {
        const HGOB group = kxDrawGroup(surface, nullptr, nullptr);
        for (const HGOB gob : gobs) {
            kxDrawGroupAdd(surface, group, gob);
        }
        kxDrawHilite(surface, group);
        return group;
    }
    // Both points are places in the surface's window, not on the layout, so zoom and scrolling
    // matter. A drag from (60, 60) to (160, 200) passes through (110, 130).
    void drag(POINT from, POINT to) {
        MousePress(surface, from.x, from.y);
        MouseMove(surface, (from.x + to.x) / 2, (from.y + to.y) / 2, MK_LBUTTON);
        MouseMove(surface, to.x, to.y, MK_LBUTTON);
        MouseRelease(surface, to.x, to.y);
    }
    long times(WORD code) const { return std::count(codes.begin(), codes.end(), code); }
    std::vector<COLORREF> pixels() const {
        // Pending paint messages must be handled first, or the reading would show an older state.
        // The pixel at (x, y) ends up at index y * 400 + x.
        PumpMessages();
        std::vector<COLORREF> all;
        const HDC dc = GetDC(surface);
        for (int y = 0; y < 400; ++y) {
            for (int x = 0; x < 400; ++x) {
                all.push_back(GetPixel(dc, x, y));
            }
        }
        ReleaseDC(surface, dc);
        return all;
    }

    HWND owner = nullptr;
    HWND surface = nullptr;
    HATTR pen = nullptr;
    HATTR background = nullptr;
    HATTR brush = nullptr;
    std::vector<WORD> codes;
    // Runs after the code has been noted, and its result goes back to the surface. While it is
    // empty the owner answers 0. It may call the surface again.
    std::function<LRESULT(WORD)> answer;

  private:
    static LRESULT ownerProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
        auto* test = reinterpret_cast<SurfaceTest*>(GetWindowLong(window, 0));
        if (message == WM_COMMAND && test && LOWORD(wParam) == kControlId) {
            test->codes.push_back(HIWORD(wParam));
            return test->answer ? test->answer(HIWORD(wParam)) : 0;
        }
        if (message == WM_SETFOCUS && test) {
            SetFocus(test->surface);
        }
        return DefWindowProc(window, message, wParam, lParam);
    }
};
