#include "dialogs/form/lists.h"

#include "resources/resources.h"
#include "win32/owned.h"
#include "win32/text_size.h"

namespace forms {

void AddColumn(HWND list, int column, int width, const std::string& title) {
    const LVCOLUMN added{LVCF_WIDTH | LVCF_TEXT, LVCFMT_LEFT, BesideTexts(width), title};
    SendMessage(list, LVM_INSERTCOLUMN, static_cast<WPARAM>(column), reinterpret_cast<LPARAM>(&added));
}

void AddRow(HWND list, int row, const std::vector<std::string>& texts, int image) {
    LVITEM item;
    item.mask = LVIF_TEXT | LVIF_IMAGE;
    item.iItem = row;
    item.iImage = image;
    for (const std::string& text : texts) {
        item.pszText = text;
        if (item.iSubItem == 0)
            SendMessage(list, LVM_INSERTITEM, 0, reinterpret_cast<LPARAM>(&item));
        else
            SendMessage(list, LVM_SETITEMTEXT, static_cast<WPARAM>(row), reinterpret_cast<LPARAM>(&item));
        ++item.iSubItem;
    }
}

win32::Owned<HIMAGELIST> MakePictures(const std::vector<unsigned>& icons) {
    constexpr int kSize = 16;
    win32::Owned pictures(ImageList_Create(kSize, kSize, ILC_MASK, static_cast<int>(icons.size()), 0));
    for (const unsigned icon : icons) {
        ImageList_AddIcon(pictures, win32::Owned(LoadIcon(zvResources(), icon)));
    }
    return pictures;
}

}  // namespace forms
