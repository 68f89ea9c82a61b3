#include <QApplication>

#include "win32/gdi/font.h"
#include "win32/gdi/objects.h"
#include "win32/gdi/qt_bridge.h"
#include "win32/gdi/system_look.h"
#include "win32/testing_texts.h"

using namespace win32;

namespace {

void WriteTexts(int pixels) {
    LOGFONT description = StockDescription(StockFont::DefaultGui);
    description.lfHeight = -pixels;
    *FindObject<FontPointer>(GetStockObject(StockFont::DefaultGui)) = std::make_shared<Font>(description);
    QApplication::setFont(ToQFont(nullptr));
}

}  // namespace

TextHeight::TextHeight(int pixels) {
    WriteTexts(pixels);
}

TextHeight::~TextHeight() {
    WriteTexts(DesktopTextSize());
}
