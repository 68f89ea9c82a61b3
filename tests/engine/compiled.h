#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string_view>

#include "engine/engine.h"

struct DestroyObject {
    void operator()(ZVE_OBJECT* object) const { zveDestroyObject(object); }
};
using Compiled = std::unique_ptr<ZVE_OBJECT, DestroyObject>;

inline Compiled compile(std::string_view source) {
    Compiled object(zveCompile(source));
    EXPECT_TRUE(object) << zveLastError().line << ": " << zveLastError().text;
    return object;
}
