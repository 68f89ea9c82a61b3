// What stands on the surface is compared with what the engine says of the same source.
#include <algorithm>
#include <cstdlib>

#include "generate/save.h"
#include "painter/parts/columns.h"
#include "surface/objects.h"
#include "tests/objects.h"
#include "tests/painter/opened_object.h"

namespace {

class Sample : public testing::TestWithParam<std::string> {
  protected:
    void SetUp() override {
        ASSERT_TRUE(pzvOpenFile(*opened.painter, GetParam())) << zveLastError().text;
        source.reset(zveCreateFromEntryName(GetParam()));
        surface = opened.painter->surface;
    }
    std::string said(const PZV_CONTROL& control, std::string_view attribute) const {
        std::string value = zveDescribe(source.get(), control.name + "." + std::string(attribute));
        if (value == "?" || value == "!") return "";
        // With an expression the two stand between quotes.
        const std::size_t tab = value.find('\t');
        return tab == std::string::npos ? value : value.substr(1, tab - 1);
    }
    int number(const PZV_CONTROL& control, std::string_view attribute) const {
        return std::atoi(said(control, attribute).c_str());
    }
    // Of a column the field that stands for it.
    HGOB shown(const PZV_CONTROL& control) const {
        return control.kind == PZV_KIND::COLUMN ? pzvColumnField(*opened.painter, control.gob) : control.gob;
    }

    void expectPlace(const PZV_CONTROL& control) const {
        RECT rect;
        kxDrawGetGobRect(surface, shown(control), &rect);
        const int top = kxDrawGetSectionStart(surface, kxDrawGetSection(surface, control.gob));
        const bool isLine = control.kind == PZV_KIND::LINE;
        const int x = number(control, isLine ? "x1" : "x");
        const int y = number(control, isLine ? "y1" : "y");
        const int right = isLine ? number(control, "x2") : x + number(control, "width");
        const int bottom = isLine ? number(control, "y2") : y + number(control, "height");
        const int pixelX = kxDrawGetPXtoLX(surface, 1) + 1;
        const int pixelY = kxDrawGetPYtoLY(surface, 1) + 1;
        EXPECT_NEAR(rect.left, x, pixelX);
        EXPECT_NEAR(rect.right, right, pixelX);
        EXPECT_NEAR(rect.top - top, y, pixelY);
        EXPECT_NEAR(rect.bottom - top, bottom, pixelY);
    }
    void expectLook(const PZV_CONTROL& control) const {
        const HGOB gob = shown(control);
        KXDRAW_FONTINFO font;
        kxDrawGetFont(surface, kxDrawGetTextFont(surface, gob), &font);
        EXPECT_EQ(font.face, said(control, "font.face"));
        EXPECT_EQ(font.height, number(control, "font.height"));
        EXPECT_EQ(font.weight, number(control, "font.weight"));
        EXPECT_EQ(font.italic != 0, number(control, "font.italic") != 0);
        EXPECT_EQ(static_cast<int>(kxDrawGetTextColor(surface, gob)), number(control, "color"));
        KXDRAW_BKINFO background;
        kxDrawGetBk(surface, kxDrawGetGobBk(surface, gob), &background);
        EXPECT_EQ(static_cast<int>(background.color), number(control, "background.color"));
    }

    OpenedObject opened;
    PZV_COMPILED source;
    HWND surface = nullptr;
};

bool HasFont(PZV_KIND kind) {
    return kind == PZV_KIND::TEXT || kind == PZV_KIND::BUTTON || kind == PZV_KIND::GROUPBOX ||
           kind == PZV_KIND::COMPUTE || kind == PZV_KIND::COLUMN;
}

TEST_P(Sample, ShowsEachControlAsItsSourceSays) {
    const auto onlyObject = {opened.painter->object->graphOnly, opened.painter->object->oleOnly};
    for (const auto& [id, record] : opened.painter->controls) {
        const PZV_CONTROL& control = *record;
        SCOPED_TRACE(control.name);
        ASSERT_TRUE(control.gob);
        EXPECT_EQ(pzvControlOf(*opened.painter, control.gob), record.get());
        if (std::ranges::find(onlyObject, control.gob) == onlyObject.end()) expectPlace(control);
        if (HasFont(control.kind)) expectLook(control);
        const char* text = control.kind == PZV_KIND::COMPUTE  ? "expression"
                           : control.kind == PZV_KIND::BITMAP ? "filename"
                                                              : "text";
        if (control.kind != PZV_KIND::COLUMN && !said(control, text).empty()) {
            EXPECT_EQ(kxDrawGetText(surface, control.gob), said(control, text));
        }
        if (control.kind != PZV_KIND::COLUMN && !said(control, "border").empty()) {
            EXPECT_EQ(kxDrawGetTextAccent(surface, control.gob), number(control, "border"));
        }
    }
    EXPECT_FALSE(pzvHasChanges(*opened.painter));
}

INSTANTIATE_TEST_SUITE_P(Samples, Sample, testing::ValuesIn(SampleFiles()), NameOfObjectFile);

}  // namespace
