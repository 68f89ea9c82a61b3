// A painter's record with its surface in a plain window, as the design view would have it.
#pragma once

#include <gtest/gtest.h>

#include <memory>

#include "engine/source/writer.h"
#include "painter/load/client_area.h"
#include "painter/load/open_object.h"
#include "painter/load/painter_record.h"
#include "painter/parts/design.h"
#include "painter/selection/selection.h"

class OpenedObject {
  public:
    static constexpr int kWidth = 1000;
    static constexpr int kHeight = 700;

    OpenedObject() {
        static const bool registered =
            RegisterClass({.lpfnWndProc = DefWindowProc, .lpszClassName = "painter_test_design"});
        EXPECT_TRUE(registered);
        app.serviceRegistry = std::make_shared<KXServiceRegistry>();
        app.newControlDefaults.emplace();
        window = CreateWindowEx(0, "painter_test_design", "", WS_POPUP | WS_VISIBLE, 0, 0, kWidth, kHeight,
                                nullptr, nullptr, nullptr, nullptr);
        painter = pzvCreatePainterRecord(&app, pzvCreateServices(&app), window, window);
        pzvResizeSurface(*painter, kWidth, kHeight, SIZE_RESTORED);
    }
    ~OpenedObject() {
        painter.reset();
        DestroyWindow(window);
    }
    OpenedObject(const OpenedObject&) = delete;
    OpenedObject& operator=(const OpenedObject&) = delete;

    PZV_CONTROL* control(std::string_view name) const {
        for (const auto& [id, control] : painter->controls)
            if (control->name == name) return control.get();
        return nullptr;
    }

    KX_APPRECORD app;
    HWND window = nullptr;
    std::unique_ptr<PZV_PAINTER> painter;
};

// As a new object.
inline bool pzvOpenSource(PZV_PAINTER& painter, std::string_view source) {
    const PZV_COMPILED object(zveCompile(source));
    if (object) pzvOpenCompiled(painter, object.get(), PZV_ORIGIN::CREATED);
    return object != nullptr;
}

inline std::vector<std::string> SelectedNames(const PZV_PAINTER& painter) {
    std::vector<std::string> names;
    for (const PZV_CONTROL* control : pzvSelectedControls(painter)) names.push_back(control->name);
    return names;
}

// As its source would be saved now.
inline std::string Written(const PZV_PAINTER& painter) {
    return zve::writeObject(pzvWrittenObject(painter)->object);
}
