#include <random>

#include "engine/source/compiled.h"
#include "engine/source/writer.h"
#include "tests/engine/compiled.h"
#include "tests/objects.h"

namespace {

TEST(CompiledForm, LoadsAsItWasStored) {
    for (const std::string& file : ObjectFiles()) {
        const Compiled object = compile(ContentOf(file));
        ASSERT_TRUE(object) << file;
        object->object.elements.back().attributes.emplace_back().foreignName =
            std::make_shared<const std::string>("later.key");
        zve::Object loaded;
        ASSERT_TRUE(zve::loadCompiled(zve::storeCompiled(object->object), loaded)) << file;
        EXPECT_EQ(zve::writeObject(loaded), zve::writeObject(object->object));
    }
}

TEST(CompiledForm, SurvivesDamage) {
    const Compiled object = compile(ContentOf(kEverything));
    const std::string stored = zve::storeCompiled(object->object);
    std::mt19937 random(1);
    for (int i = 0; i < 3000; ++i) {
        std::string damaged = stored.substr(0, i % 2 ? stored.size() : random() % stored.size());
        if (!damaged.empty()) damaged[random() % damaged.size()] = static_cast<char>(random());
        zve::Object loaded;
        if (zve::loadCompiled(damaged, loaded)) zve::writeObject(loaded);
    }
    zve::Object loaded;
    EXPECT_FALSE(zve::loadCompiled(stored.substr(0, stored.size() - 1), loaded));
    zve::Object empty;
    EXPECT_FALSE(zve::loadCompiled(zve::storeCompiled({}), empty)) << "every object tells of itself";
    EXPECT_FALSE(zve::isCompiledHere("release 9;"));
}

}  // namespace
