/*
 * Opens a small object from source text, has its layout written to a file in one mode after
 * another and compares the file with the expected lines. A settings file steers the call: it names
 * the file to write and the object to look for, so each setting has to be written before the call
 * that depends on it.
 */
#include "generate/layout_info.h"

#include "tests/objects.h"
#include "tests/painter/opened_object.h"
#include "tests/temporary_folder.h"
#include "win32/system.h"

namespace {

TEST(LayoutInfo, TellsWhereControlsAndBandsStand) {
    const OpenedObject opened;
    const PZV_PAINTER& painter = *opened.painter;
    ASSERT_TRUE(
        pzvOpenSource(*opened.painter,
                      "release 9;zevoform(units=1 )detail(height=50 )table(unbound=\"yes\")"
                      "text(band=detail text=\"a\" x=\"3\" y=\"4\" height=\"10\" width=\"20\" name=a )"
                      "line(band=detail x1=\"5\" y1=\"6\" x2=\"25\" y2=\"6\" name=b )"));
    const TemporaryFolder folder;
    const std::string file = folder / "info.txt";
    const auto linesOf = [&](int mode) {
        EXPECT_EQ(pzvWriteLayoutInfo(painter, PZV_LAYOUTINFO(mode)), mode > 5 ? PZVLI_UNKNOWNMODE : 0);
        return ContentOf(file);
    };
    const char* kSettings = "vexqati.ini";
    EXPECT_EQ(pzvWriteLayoutInfo(painter, PZV_LAYOUTINFO::ALL), PZVLI_NOTWRITTEN) << "no file is named";
    WritePrivateProfileString("Output", "Filename", file, kSettings);
    WritePrivateProfileString("Object", "ObjectType", "5", kSettings);
    WritePrivateProfileString("Object", "ObjectName", "b", kSettings);
    // Heights count from the top of the surface, bars included: a has y=4 in its band and stands
    // at 19, below the header's bar of 15 pixels, and b goes from 6 to 21.
    const std::string a = "O&a&2&3,19,20,10\r\n", b = "O&b&5&5,21,20,0\r\n", object = "O&&99&0\r\n";
    EXPECT_EQ(linesOf(1), object + a + b);
    EXPECT_EQ(linesOf(2), b);
    EXPECT_EQ(linesOf(3), b);
    const std::string bands = linesOf(4);
    // The header has no height here, so the detail's bar begins at 15 + 50 = 65.
    EXPECT_TRUE(bands.starts_with("B& Header&0&0,0,") && bands.find("B& Detail&0&0,65,") != bands.npos)
        << bands;
    EXPECT_EQ(linesOf(5), object + a + b + bands);
    EXPECT_EQ(linesOf(6), "");
    // The control is called b, so this fails only because case counts.
    WritePrivateProfileString("Object", "ObjectName", "B", kSettings);
    EXPECT_EQ(pzvWriteLayoutInfo(painter, PZV_LAYOUTINFO::NAMEDCONTROL), PZVLI_NOTFOUND);
}

}  // namespace
