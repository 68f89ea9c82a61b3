// The whole program with the sample library, as a person starts it.
#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <stdexcept>

#include "dialogs/columns/display_format.h"
#include "dialogs/columns/tool_function.h"
#include "host/database_session.h"
#include "painter/frame/entry.h"
#include "painter/object/painter.h"
#include "painter/views/design_view.h"
#include "resources/resources.h"
#include "runtime/library/library.h"
#include "tests/samples.h"
#include "win32/system.h"
#include "win32/testing.h"
#include "win32/testing_dialogs.h"
#include "win32/testing_menus.h"

class ProgramTest : public testing::Test {
  public:
    ProgramTest() {
        PZV_Startup();
        kxvmLibListSet({SampleLibrary()});
        app = kxsysStartFrame(zvResources(), PZV_Create, {pzvNamedFormatDlg, pzvToolFunctionDlg});
        PumpMessages();
    }
    ~ProgramTest() override {
        kxsysEndFrame();
        PumpMessages();
        kxdtsSetStandardLogin({});
        // What people prefer stays; the next test begins without it.
        std::filesystem::remove(GetConfigurationFolder() + "/preferences.ini");
    }

    PZV_PAINTER* open(const std::string& entry) {
        document = kxsysOpenObject(app, kxvmLibJoinName(SampleLibrary(), entry));
        PumpMessages();
        return pzvPainterIn(document);
    }
    static PZV_PAINTER* pzvPainterIn(HWND document) {
        for (HWND window = GetWindow(document, GW_CHILD); window; window = GetWindow(window, GW_HWNDNEXT)) {
            if (PZV_PAINTER* painter = pzvPainterOf(window)) return painter;
            if (PZV_PAINTER* painter = pzvPainterIn(window)) return painter;
        }
        return nullptr;
    }
    // As with the caption's close box. False when the document stays.
    bool close() const {
        const HWND caption = GetParent(document);
        SendMessage(caption, WM_CLOSE, 0, 0);
        PumpMessages();
        return !IsWindow(caption);
    }
    int documents() const {
        int count = 0;
        for (HWND child = GetWindow(app->mdiClient, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
            ++count;
        return count;
    }

    KX_APPRECORD* app = nullptr;
    HWND document = nullptr;
};

inline void PumpFor(int milliseconds) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
    while (std::chrono::steady_clock::now() < end) PumpMessages();
}

// The control in which the preview shows the object's rows; null when none came.
inline HWND PreviewOf(const PZV_PAINTER& painter) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (std::chrono::steady_clock::now() < end) {
        PumpMessages();
        if (const auto shown = pzvAsk(pzvPublisherOf(painter), PZVE_PREVIEW))
            return reinterpret_cast<HWND>(shown);
    }
    return nullptr;
}

inline POINT CentreOf(const PZV_PAINTER& painter, const PZV_CONTROL& control) {
    RECT rect;
    kxDrawGetGobWindowRect(painter.surface, control.gob, &rect);
    return {(rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2};
}

inline PZV_CONTROL& Control(const PZV_PAINTER& painter, std::string_view name) {
    for (const auto& [id, control] : painter.controls)
        if (control->name == name) return *control;
    throw std::out_of_range(std::string(name));
}

inline void Click(const PZV_PAINTER& painter, std::string_view name, WPARAM keys = 0) {
    const POINT point = CentreOf(painter, Control(painter, name));
    MouseClick(painter.surface, point.x, point.y, MouseButton::Left, keys);
    PumpMessages();
}
