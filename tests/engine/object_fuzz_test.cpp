// Damages the sample objects and what callers ask of them. OBJECT_FUZZ_ROUNDS makes it run longer, and
// OBJECT_FUZZ_SEED starts it elsewhere.

#include <gtest/gtest.h>

#include "engine/object/model.h"
#include "engine/source/writer.h"
#include "tests/damage.h"
#include "tests/engine/compiled.h"
#include "tests/objects.h"

namespace {

// clang-format off
constexpr std::string_view kPieces[] = {
    "\"", "~", "~t", "(", ")", "=", ",", ";", "\r\n", "-1", "2147483648", "/*", "\xC3", "[9]", "(2)",
    "column=(", "group(", "data(", "level=0 ", "id=0 ", "band=header.7 ", "name=dept_id ", "sort=\"a A\""};
// clang-format on

class Mutator : Damage {
  public:
    explicit Mutator(unsigned seed) : Damage(seed, kPieces) {
        for (const std::string& file : SampleFiles()) samples_.push_back(ContentOf(file));
    }

    std::string source() {
        std::string text = oneOf(samples_);
        for (std::size_t changes = below(5); changes > 0; --changes) damage(text);
        return text;
    }

    std::string assignments(const zve::Object& object) {
        std::string text;
        for (std::size_t count = 1 + below(2); count > 0; --count) {
            const char quote = oneOf(std::string_view("'\" "));
            text += path(object) + oneOf(std::string_view("======== ")) + quote +
                    std::string(below(3) ? "1" : oneOf(kValues)) + quote + ' ';
        }
        if (below(4) == 0) damage(text);
        return text;
    }

    // Of something that the object has, and mostly with a property that it takes.
    std::string path(const zve::Object& object) {
        const zve::Element& element = oneOf(object.elements);
        const std::string_view name = zve::isControl(element.section) ? element.value("name") : "";
        std::string text =
            name.empty() ? "zevoform." + std::string(keywordOf(element.section)) : std::string(name);
        if (element.section == zve::Section::OBJECT) text = "zevoform";
        zve::PropertyId property;
        for (int tries = 0; tries < 100 && !propertyRow(property, element.section); ++tries)
            property = zve::PropertyId(std::uint16_t(below(zve::PROPERTY_ROW_COUNT)));
        text += '.';
        text += nameOf(property);
        if (below(8) == 0) damage(text);
        return text;
    }

  private:
    // clang-format off
    static constexpr std::string_view kValues[] = {
        "", "1", "-5", "yes", "no", "upper", "RGB(1,2,3)", "0~tif(1 = 1, 2, 3)", "a~~b", "~\"", "(\"a\")",
        "((((", "emp_name", "99999999999", "ä\tb", "foreground", "data(1,", "header.1"};
    // clang-format on

    std::vector<std::string> samples_;
};

void ReadEverything(const ZVE_OBJECT* object) {
    zveGetObjectSettings(object);
    zveGetHtmlSettings(object);
    zveGetRichTextSettings(object);
    zveGetExportSettings(object);
    zveGetImportSettings(object);
    zveGetObjectHeader(object);
    zveGetColumns(object);
    for (const ZVE_BAND& band : zveGetBands(object))
        for (const ZVE_CONTROL* control : band.controls) {
            zveGetColumnAttrs(*control);
            zveGetReportAttrs(*control);
            zveGetComputeAttrs(*control);
            zveGetResultType(object, *control);
            zveGetTableBlobAttrs(object, *control);
            zveGetCrosstabAttrs(object, *control);
            zveGetGraphAttrs(object, *control);
        }
}

void ExpectToSurviveWriting(const ZVE_OBJECT* object) {
    const std::string written = zve::writeObject(object->object);
    const Compiled again(zveCompile(written));
    ASSERT_TRUE(again) << zveLastError().line << ": " << zveLastError().text << "\n" << written;
    ASSERT_EQ(zve::writeObject(again->object), written);
}

TEST(ObjectFuzz, DamagedObjectsAndRequestsDoNoHarm) {
    Mutator mutator(setting("OBJECT_FUZZ_SEED", 1));
    int compiled = 0, modified = 0;
    for (unsigned round = setting("OBJECT_FUZZ_ROUNDS", 400); round > 0; --round) {
        const std::string source = mutator.source();
        SCOPED_TRACE(source);
        const Compiled object(zveCompile(source));
        if (!object) continue;
        ++compiled;
        ReadEverything(object.get());
        ASSERT_NO_FATAL_FAILURE(ExpectToSurviveWriting(object.get()));
        for (int request = 0; request < 5; ++request) {
            const std::string assignments = mutator.assignments(object->object);
            SCOPED_TRACE(assignments);
            const std::string before = zve::writeObject(object->object);
            if (zveModify(object.get(), assignments).empty()) {
                ++modified;
                ASSERT_NO_FATAL_FAILURE(ExpectToSurviveWriting(object.get()));
            } else {
                ASSERT_EQ(zve::writeObject(object->object), before);
            }
            zveDescribe(object.get(),
                        mutator.path(object->object) + '\t' + mutator.path(object->object) + '\t');
        }
        ReadEverything(object.get());
    }
    EXPECT_GT(compiled, 0);
    EXPECT_GT(modified, 0);
}

}  // namespace
