// Metafiles in running objects, in letters and in what is saved of both.
#include <filesystem>
#include <fstream>

#include "control/window/control_window.h"
#include "running.h"
#include "tests/metafile.h"
#include "tests/temporary_folder.h"

namespace {

// Its left half is red, in units of which few are on an inch.
std::string HalfRed() {
    return metafile::Pen(PS_NULL, 0)
        .add(metafile::Select(0))
        .add(metafile::Brush(0, 0x00FF, 0))
        .add(metafile::Select(1))
        .add(0x041B, {2, 2, 0, 0})
        .placeable(4, 2, 4);
}

COLORREF PixelOf(const std::string& path, int x, int y) {
    const HDC dc = CreateCompatibleDC(nullptr);
    const HBITMAP picture = LoadPictureFile(path);
    SelectObject(dc, picture);
    const COLORREF color = GetPixel(dc, x, y);
    DeleteDC(dc);
    DeleteObject(picture);
    return color;
}

TEST(Metafiles, ShowInObjectsAndTheirPages) {
    const TemporaryFolder folder;
    const std::string picture = folder / "half.wmf", shown = folder / "shown.png";
    std::ofstream(picture, std::ios::binary) << HalfRed();
    const auto objectWith = [](const std::string& file) {
        return "release 9;\r\nzevoform(units=1)\r\ndetail(height=200)\r\n"
               "table(column=(type=long name=id))\r\ndata(1)\r\n"
               "bitmap(band=detail name=logo filename=\"" +
               file + "\" x=\"0\" y=\"0\" width=\"400\" height=\"200\")";
    };
    const Running running(objectWith(picture));
    PumpMessages();
    SaveWindowPicture(running.parent(), shown);
    // Sharp, though the picture alone is a quarter as large.
    EXPECT_EQ(PixelOf(shown, 198, 100), RGB(255, 0, 0));
    EXPECT_EQ(PixelOf(shown, 201, 100), RGB(255, 255, 255));

    // Browsers read no metafiles, and may run where the file isn't.
    for (const std::string& file : {picture, shown}) {
        const Running saved(objectWith(file));
        const std::string page = folder / "page.html";
        EXPECT_EQ(zveSendMessage(saved.control, ZVEM_SAVE_ROWS, ZVE_SAVED_HTML,
                                 reinterpret_cast<LPARAM>(page.c_str())),
                  0);
        std::ifstream written(page);
        const std::string text{std::istreambuf_iterator<char>(written), {}};
        EXPECT_NE(text.find("<img src=\"data:image/png;base64,"), std::string::npos) << file;
        EXPECT_NE(text.find("width=\"400\" height=\"200\""), std::string::npos) << file;
    }
}

// Paper has many more pixels, and each takes its time.
TEST(Metafiles, ShowOnPaperWhatTheyShowOnTheScreen) {
    const TemporaryFolder folder;
    const std::string picture = folder / "dense.wmf";
    MadeMetafile layers, texts = metafile::Font(-12, 0, "Arial").add(metafile::Select(0));
    for (int i = 0; i < 600; ++i) layers.add(0x061D, {0x0021, 0x00F0, 300, 400, 0, 0});
    for (int i = 0; i < 1500; ++i) texts.add(metafile::Text(i % 300, i % 280, "Name of a town"));
    for (const MadeMetafile& dense : {layers, texts}) {
        std::ofstream(picture, std::ios::binary) << dense.placeable(400, 300);
        for (const int width : {400, 2400}) EXPECT_TRUE(kxvmPictureLoad({picture, width, width})) << width;
    }
}

TEST(Metafiles, ShowInLetters) {
    const TemporaryFolder folder;
    const std::string shown = folder / "shown.png";
    std::string digits;
    for (const unsigned char byte : HalfRed().substr(22)) {
        constexpr char kDigits[] = "0123456789abcdef";
        digits.append({kDigits[byte / 16], kDigits[byte % 16]});
    }
    const Running running(
        "release 9; zevoform(units=2 processing=7) header(text=\"\") footer(text=\"\")"
        "detail(text=\"{\\rtf1{\\pict\\wmetafile8\\picw4\\pich2\\picwgoal3000\\pichgoal1500 " +
        digits + "}}\")table(column=(type=long name=id))data(1)");
    PumpMessages();
    SaveWindowPicture(running.parent(), shown);
    EXPECT_EQ(PixelOf(shown, 190, 90), RGB(255, 0, 0));
}

}  // namespace
