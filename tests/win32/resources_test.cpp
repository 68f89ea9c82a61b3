#include <gtest/gtest.h>

#include <string_view>

#include "win32/testing.h"
#include "win32/win32.h"

namespace {

constexpr std::string_view kHalfRed =
    R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 2 1"><path fill="#f00" d="M0 0h1v1H0z"/></svg>)";

class Module final : public ResourceModule {
  public:
    explicit Module(const PictureResource& picture = {kHalfRed, 32, 16, {3, 4}}) : picture_(picture) {}
    std::string_view text(unsigned id) const override { return id == 7 ? "Seven" : ""; }
    const DialogTemplate* dialog(unsigned) const override { return nullptr; }
    const MenuTemplate* menu(unsigned) const override { return nullptr; }
    std::span<const AcceleratorEntry> accelerators(unsigned) const override { return {}; }
    const PictureResource* bitmap(unsigned id) const override { return id == 7 ? &picture_ : nullptr; }
    const PictureResource* icon(unsigned id) const override { return bitmap(id); }
    const PictureResource* cursor(unsigned id) const override { return bitmap(id); }

  private:
    PictureResource picture_;
};

TEST(Resources, AreFoundByNumberAndDrawnAtTheirSize) {
    const Module module;
    EXPECT_EQ(LoadString(&module, 7), "Seven");
    EXPECT_EQ(LoadString(&module, 8), "");
    EXPECT_EQ(LoadBitmap(&module, 8), nullptr);
    EXPECT_EQ(LoadBitmap(nullptr, 7), nullptr);

    const HDC dc = CreateCompatibleDC(nullptr);
    const HBITMAP page = CreateCompatibleBitmap(dc, 40, 40);
    SelectObject(dc, page);
    FillRect(dc, {0, 0, 40, 40}, GetStockObject(StockBrush::White));
    const HICON icon = LoadIcon(&module, 7);
    EXPECT_TRUE(DrawIcon(dc, 2, 2, icon));
    EXPECT_EQ(GetPixel(dc, 2 + 14, 2 + 15), RGB(255, 0, 0));
    EXPECT_EQ(GetPixel(dc, 2 + 18, 2 + 15), RGB(255, 255, 255));
    EXPECT_EQ(GetPixel(dc, 2 + 14, 2 + 16), RGB(255, 255, 255));
    EXPECT_TRUE(DestroyIcon(icon));
    EXPECT_FALSE(DrawIcon(dc, 2, 2, icon));

    const HBITMAP bitmap = LoadBitmap(&module, 7);
    BITMAP size;
    ASSERT_TRUE(GetBitmapSize(bitmap, &size));
    EXPECT_EQ(size.bmWidth, 32);
    EXPECT_EQ(size.bmHeight, 16);
    DeleteObject(bitmap);
    DeleteDC(dc);
    DeleteObject(page);
}

// Stripes as wide as one dot of the screen would run into grey if the icon had fewer.
TEST(Resources, IconsHaveAsManyDotsAsTheScreen) {
    constexpr int kSize = 32;
    const std::string path = testing::TempDir() + "icon.png";
    const HWND window = CreateWindowEx(0, "STATIC", "", WS_POPUP | WS_VISIBLE | SS_ICON, 0, 0, kSize, kSize,
                                       nullptr, nullptr, nullptr, nullptr);
    const auto shown = [&] {
        EXPECT_TRUE(SaveWindowPicture(window, path));
        return LoadPictureFile(path);
    };
    BITMAP dots;
    const HBITMAP empty = shown();
    ASSERT_TRUE(GetBitmapSize(empty, &dots));
    DeleteObject(empty);
    const std::string side = std::to_string(dots.bmWidth);
    std::string stripes = "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 " + side + " " + side + "'>";
    for (int x = 0; x < dots.bmWidth; x += 2)
        stripes += "<path d='M" + std::to_string(x) + " 0h1v" + side + "h-1z'/>";
    stripes += "</svg>";
    const Module module({stripes, kSize, kSize, {}});
    const HICON icon = LoadIcon(&module, 7);
    SendMessage(window, STM_SETICON, reinterpret_cast<WPARAM>(icon), 0);
    const HBITMAP picture = shown();
    const HDC dc = CreateCompatibleDC(nullptr);
    SelectObject(dc, picture);
    EXPECT_EQ(GetPixel(dc, 20, 20), RGB(0, 0, 0));
    EXPECT_NE(GetPixel(dc, 21, 20), GetPixel(dc, 20, 20));
    EXPECT_EQ(GetPixel(dc, 22, 20), RGB(0, 0, 0));
    DeleteDC(dc);
    DeleteObject(picture);
    DestroyIcon(icon);
    DestroyWindow(window);
}

TEST(Resources, StripsHoldAPictureInEachOfTheirParts) {
    constexpr int kSize = 16, kCount = 3;
    const HWND window = CreateWindowEx(0, "STATIC", "", WS_POPUP | WS_VISIBLE, 0, 0, kSize, kSize, nullptr,
                                       nullptr, nullptr, nullptr);
    const HDC dc = GetDC(window);
    const HBITMAP strip = CreateCompatibleBitmap(dc, kCount * kSize, kSize);
    const HIMAGELIST images = ImageList_Create(kSize, kSize, 0, kCount, 0);
    EXPECT_EQ(ImageList_Add(images, strip), 0);
    EXPECT_EQ(ImageList_Add(images, strip), kCount);
    ImageList_Destroy(images);
    DeleteObject(strip);
    ReleaseDC(window, dc);
    DestroyWindow(window);
}

// A line in the colour of the selection would vanish in it.
TEST(Resources, PicturesOfSelectedRowsStandOut) {
    const HWND list = CreateWindowEx(0, WC_LISTVIEW, "", WS_POPUP | WS_VISIBLE | LVS_REPORT, 0, 0, 100, 60,
                                     nullptr, nullptr, nullptr, nullptr);
    const DWORD ground = GetSysColor(COLOR_HIGHLIGHT);
    const std::string color = std::to_string(GetRValue(ground)) + "," + std::to_string(GetGValue(ground)) +
                              "," + std::to_string(GetBValue(ground));
    const std::string line = "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 4 4'><path fill='rgb(" +
                             color + ")' d='M1 0h2v4h-2z'/></svg>";
    const Module module({line, 16, 16, {}});
    const HIMAGELIST images = ImageList_Create(16, 16, 0, 1, 0);
    ImageList_AddIcon(images, LoadIcon(&module, 7));
    SendMessage(list, LVM_SETIMAGELIST, LVSIL_SMALL, reinterpret_cast<LPARAM>(images));
    LVCOLUMN column;
    column.cx = 90;
    SendMessage(list, LVM_INSERTCOLUMN, 0, reinterpret_cast<LPARAM>(&column));
    LVITEM item;
    item.mask = LVIF_IMAGE | LVIF_STATE;
    item.state = item.stateMask = LVIS_SELECTED;
    SendMessage(list, LVM_INSERTITEM, 0, reinterpret_cast<LPARAM>(&item));
    SetFocus(list);

    const std::string path = testing::TempDir() + "selected.png";
    ASSERT_TRUE(SaveWindowPicture(list, path));
    const HDC dc = CreateCompatibleDC(nullptr);
    const HBITMAP picture = LoadPictureFile(path);
    SelectObject(dc, picture);
    int changes = 0;
    for (int y = 0; y < 60; ++y)
        for (int x = 1; x < 24; ++x) {
            const DWORD left = GetPixel(dc, x - 1, y), right = GetPixel(dc, x, y);
            changes += left == ground && GetGValue(right) > GetGValue(ground) + 40;
        }
    EXPECT_GT(changes, 8);
    DeleteDC(dc);
    DeleteObject(picture);
    DestroyWindow(list);
    ImageList_Destroy(images);
}

TEST(Resources, SystemCursorsLast) {
    const HCURSOR arrow = LoadCursor(nullptr, IDC_ARROW);
    ASSERT_TRUE(arrow);
    EXPECT_TRUE(DestroyCursor(arrow));
    EXPECT_EQ(LoadCursor(nullptr, IDC_ARROW), arrow);
    const Module module;
    const HCURSOR own = LoadCursor(&module, 7);
    EXPECT_TRUE(DestroyCursor(own));
    EXPECT_FALSE(DestroyCursor(own));
}

}  // namespace
