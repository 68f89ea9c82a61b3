#include <gtest/gtest.h>

#include "tests/metafile.h"
#include "win32/win32.h"

namespace {

using namespace metafile;

constexpr COLORREF kGround = RGB(0, 255, 255), kRed = RGB(255, 0, 0), kGreen = RGB(0, 255, 0),
                   kBlue = RGB(0, 0, 255), kWhite = RGB(255, 255, 255), kBlack = 0;

// A picture on a ground of another colour.
class Shown {
  public:
    explicit Shown(std::string_view file)
        : picture_(LoadPictureData(file)), dc_(CreateCompatibleDC(nullptr)) {
        GetBitmapSize(picture_, &size);
        page_ = CreateCompatibleBitmap(dc_, std::max(size.bmWidth, 1), std::max(size.bmHeight, 1));
        SelectObject(dc_, page_);
        const HBRUSH ground = CreateSolidBrush(kGround);
        FillRect(dc_, {0, 0, size.bmWidth, size.bmHeight}, ground);
        DeleteObject(ground);
        DrawBitmap(dc_, 0, 0, size.bmWidth, size.bmHeight, picture_);
    }
    ~Shown() {
        DeleteDC(dc_);
        DeleteObject(page_);
        DeleteObject(picture_);
    }
    Shown(const Shown&) = delete;
    Shown& operator=(const Shown&) = delete;

    explicit operator bool() const { return picture_; }
    COLORREF at(int x, int y) const { return GetPixel(dc_, x, y); }

    BITMAP size;

  private:
    HBITMAP picture_;
    HDC dc_;
    HBITMAP page_;
};

MadeMetafile Fill(int low, int high) {
    return MadeMetafile().add(Pen(PS_NULL, 0)).add(Select(0)).add(Brush(0, low, high)).add(Select(1));
}
MadeMetafile Box(int left, int top, int right, int bottom) {
    return MadeMetafile().add(0x041B, {bottom, right, top, left});
}
constexpr std::string_view kRedBlue("\0\0\xFF\xFF\0\0\0\0", 8), kBlueRed("\xFF\0\0\0\0\xFF\0\0", 8);
const std::string kLeftRedRightBlue = MadeMetafile::Bitmap(2, 1, kRedBlue);

struct Dot {
    int x, y;
    COLORREF color;
};

// Each picture is 100 pixels wide and high, and has as many units.
TEST(Metafiles, ShowWhatTheirRecordsDraw) {
    const MadeMetafile red = Fill(0x00FF, 0);
    const struct {
        const char* what;
        MadeMetafile records;
        std::vector<Dot> dots;
    } cases[] = {
        {"a box",
         MadeMetafile(red).add(Box(20, 20, 60, 60)),
         {{21, 21, kRed}, {58, 58, kRed}, {70, 70, kGround}}},
        {"a square within another, as a hole",
         MadeMetafile(red).add(0x0538, {2, 4, 4, 0, 0, 90, 0, 90, 90, 0, 90, 30, 30, 60, 30, 60, 60, 30, 60}),
         {{10, 10, kRed}, {45, 45, kGround}}},
        {"the same without a hole",
         MadeMetafile(red)
             .add(0x0106, {2})
             .add(0x0538, {2, 4, 4, 0, 0, 90, 0, 90, 90, 0, 90, 30, 30, 60, 30, 60, 60, 30, 60}),
         {{10, 10, kRed}, {45, 45, kRed}}},
        {"a thick line",
         MadeMetafile()
             .add(Pen(PS_SOLID, 10, 0, 0xFF))
             .add(Select(0))
             .add(0x0214, {50, 0})
             .add(0x0213, {50, 90}),
         {{50, 47, kBlue}, {50, 53, kBlue}, {50, 60, kGround}}},
        {"a line along the far edge",
         MadeMetafile().add(0x0325, {2, 0, 100, 90, 100}),
         {{50, 99, kBlack}, {50, 98, kGround}}},
        {"a quarter of a disc",
         MadeMetafile(red).add(0x081A, {0, 50, 50, 100, 100, 100, 0, 0}),
         {{70, 30, kRed}, {30, 30, kGround}, {70, 70, kGround}}},
        {"a clipped box",
         MadeMetafile(red)
             .add(0x001E, {})
             .add(0x0416, {40, 100, 0, 0})
             .add(0x0415, {100, 20, 0, 0})
             .add(Box(0, 0, 100, 100))
             .add(0x0127, {-1})
             .add(Box(0, 90, 10, 100)),
         {{50, 20, kRed}, {50, 60, kGround}, {10, 20, kGround}, {5, 95, kRed}}},
        {"a region",
         MadeMetafile(red)
             .add(0x06FF, {0, 6, 0, 0, 0, 1, 2, 0, 0, 50, 50, 2, 0, 50, 0, 50, 2})
             .add(0x012C, {2})
             .add(Box(0, 0, 100, 100)),
         {{20, 20, kRed}, {60, 20, kGround}, {20, 60, kGround}}},
        {"other units, which grow upward",
         MadeMetafile(red).add(0x020B, {1000, 0}).add(0x020C, {-1000, 1000}).add(Box(0, 0, 500, 500)),
         {{20, 80, kRed}, {20, 20, kGround}, {80, 80, kGround}}},
        {"a viewport, and another one within it",
         MadeMetafile(red)
             .add(0x020E, {600, 600})
             .add(0x020D, {300, 300})
             .add(0x020E, {300, 300})
             .add(Box(0, 0, 100, 100)),
         {{20, 20, kRed}, {70, 20, kGround}}},
        {"a colour of the palette",
         MadeMetafile()
             .add(0x00F7, {0x300, 2, 0, 0, 0xFF00, 0})
             .add(0x0234, {0})
             .add(Brush(0, 1, 0x100))
             .add(Select(1))
             .add(Box(0, 0, 90, 90)),
         {{20, 20, kGreen}}},
        {"pixels",
         MadeMetafile().add(0x0F43, {0x20, 0xCC, 0, 1, 2, 0, 0, 50, 100, 0, 0}, kLeftRedRightBlue),
         {{10, 10, kRed}, {90, 10, kBlue}, {10, 60, kGround}}},
        {"mirrored pixels",
         MadeMetafile().add(0x0B41, {0x20, 0xCC, 1, 2, 0, 0, 50, -100, 0, 100}, kLeftRedRightBlue),
         {{10, 10, kBlue}, {90, 10, kRed}}},
        {"pixels in their own size",
         MadeMetafile().add(0x0940, {0x20, 0xCC, 0, 0, 1, 2, 10, 10}, kLeftRedRightBlue),
         {{10, 10, kRed}, {11, 10, kBlue}, {12, 10, kGround}, {10, 11, kGround}}},
        {"a picture in two strips, of which the lower one comes first",
         MadeMetafile()
             .add(0x0D33, {0, 1, 0, 0, 0, 2, 2, 0, 0}, MadeMetafile::Bitmap(2, 2, kRedBlue))
             .add(0x0D33, {0, 1, 1, 0, 0, 2, 2, 0, 0}, MadeMetafile::Bitmap(2, 2, kBlueRed)),
         {{0, 1, kRed}, {1, 1, kBlue}, {0, 0, kBlue}, {1, 0, kRed}, {0, 2, kGround}}},
        {"pixels as a pattern",
         MadeMetafile()
             .add(0x0142, {5, 0}, kLeftRedRightBlue)
             .add(Select(0))
             .add(0x061D, {0x21, 0xF0, 50, 100, 0, 0}),
         {{10, 10, kRed}, {11, 10, kBlue}, {12, 10, kRed}, {12, 60, kGround}}},
        {"pixels that let the ground through, by a mask",
         MadeMetafile()
             .add(0x0B41, {0xC6, 0x88, 1, 2, 0, 0, 50, 100, 0, 0},
                  MadeMetafile::Bitmap(2, 1, {"\0\0\0\xFF\xFF\xFF\0\0", 8}))
             .add(0x0B41, {0x86, 0xEE, 1, 2, 0, 0, 50, 100, 0, 0},
                  MadeMetafile::Bitmap(2, 1, {"\0\0\xFF\0\0\0\0\0", 8})),
         {{10, 10, kRed}, {90, 10, kGround}}},
        {"the ground of a text that ends at its place",
         MadeMetafile()
             .add(Font(-40, 0, "Arial"))
             .add(Select(0))
             .add(0x012E, {2})
             .add(0x0201, {0xFF, 0})
             .add(Text(50, 0, "  ")),
         {{45, 20, kRed}, {55, 20, kGround}}},
        {"a text as wide as it says, in its rectangle",
         MadeMetafile()
             .add(Font(-40, 0, "Arial"))
             .add(Select(0))
             .add(0x0201, {0xFF, 0})
             .add(0x0A32, {0, 0, 2, 4, 0, 0, 80, 20, 0x2020, 60, 30}),
         {{70, 10, kRed}, {85, 10, kGround}, {70, 25, kGround}}},
    };
    for (const auto& [what, records, dots] : cases) {
        const Shown shown(records.placeable(100, 100));
        EXPECT_EQ(shown.size.bmWidth, 100) << what;
        for (const Dot& dot : dots)
            EXPECT_EQ(shown.at(dot.x, dot.y), dot.color) << what << ' ' << dot.x << ' ' << dot.y;
    }
}

TEST(Metafiles, AreAsLargeAsTheySay) {
    const MadeMetafile box = Fill(0x00FF, 0).add(Box(100, 100, 400, 200));
    const Shown inches(box.placeable(1440, 720, 720));
    EXPECT_EQ(inches.size.bmWidth, 192);
    EXPECT_EQ(inches.size.bmHeight, 96);
    EXPECT_EQ(inches.at(20, 20), kRed);
    const Shown window(MadeMetafile().add(0x020C, {300, 600}).add(box).plain());
    EXPECT_EQ(window.size.bmWidth, 600);
    EXPECT_EQ(window.at(390, 190), kRed);
    EXPECT_EQ(window.at(410, 190), kGround);
    // Without any word it is as large as what it shows.
    const Shown drawn(box.plain());
    EXPECT_EQ(drawn.size.bmWidth, 300);
    EXPECT_EQ(drawn.at(2, 2), kRed);
    const Shown text(
        MadeMetafile().add(Font(-40, 0, "Arial")).add(Select(0)).add(Text(0, 0, "Wide")).plain());
    EXPECT_GE(text.size.bmWidth, 80);
    EXPECT_GE(text.size.bmHeight, 40);
}

// Half of it would pass for the whole.
TEST(Metafiles, ThatWereCutOffArentShown) {
    for (const std::string& file : {Everything().placeable(400, 300), Everything().plain()}) {
        EXPECT_TRUE(Shown(file));
        for (std::size_t length = 0; length < file.size(); length += 7)
            EXPECT_FALSE(Shown(std::string_view(file).substr(0, length))) << length;
    }
}

TEST(Metafiles, MayBeDense) {
    MadeMetafile frames = Brush(1, 0, 0).add(Select(0));
    for (int i = 0; i < 1000; ++i) frames.add(Box(0, 0, 100, 100));
    EXPECT_TRUE(Shown(frames.placeable(100, 100)));
    std::string curve;
    for (int i = 0; i < 6000; ++i) curve += MadeMetafile::Words({i / 60, i % 2 * 100});
    EXPECT_TRUE(Shown(MadeMetafile().add(0x0325, {6000}, curve).placeable(100, 100)));
}

TEST(Metafiles, AskForNoMoreThanTheyHave) {
    const MadeMetafile bad[] = {
        MadeMetafile().add(0x0325, {0xFFFF, 1, 1}),
        MadeMetafile().add(0x0538, {0xFFFF, 0xFFFF}),
        MadeMetafile().add(0x0521, {0x7FFF}),
        MadeMetafile().add(0x0F43, {0x20, 0xCC, 0, 1, 2, 0, 0, 50, 100, 0, 0},
                           MadeMetafile::Bitmap(0x7FFF, 0x7FFF, "")),
        // Patterns stay in memory, and there may be thousands.
        MadeMetafile().add(0x0142, {5, 0}, MadeMetafile::Bitmap(1200, 1000, std::string(3'600'000, '\0'))),
    };
    for (const MadeMetafile& records : bad) EXPECT_FALSE(Shown(records.placeable(100, 100)));
    // Nobody would wait for a small file that paints everything thousands of times.
    const std::pair<MadeMetafile, int> endless[] = {{Fill(0x00FF, 0), 3000},
                                                    {Brush(2, 0x00FF, 0, 5).add(Select(0)), 200}};
    for (const auto& [brush, times] : endless) {
        MadeMetafile fills = brush;
        for (int i = 0; i < times; ++i) fills.add(Box(0, 0, 100, 100));
        EXPECT_FALSE(Shown(fills.placeable(100, 100))) << times;
    }
    std::string edges;
    for (int i = 0; i < 30'000; ++i) edges += MadeMetafile::Words({i * 37 % 100, i % 2 * 100});
    for (const unsigned shape : {0x0324, 0x0325})
        EXPECT_FALSE(Shown(MadeMetafile().add(shape, {30'000}, edges).placeable(100, 100))) << shape;
    // Objects that aren't there choose nothing, and a window without width stays as it was.
    const MadeMetafile odd =
        MadeMetafile().add(Select(77)).add(0x01F0, {78}).add(0x0127, {5}).add(0x020C, {0, 0});
    EXPECT_EQ(
        Shown(MadeMetafile(odd).add(Fill(0x00FF, 0)).add(Box(0, 0, 90, 90)).placeable(100, 100)).at(5, 5),
        kRed);
}

}  // namespace
