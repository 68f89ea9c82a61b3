// A module with the system's own pictures and nothing else.
#pragma once

#include "resources/pictures.h"

// Just bitmap and cursor look up their id. Other requests get null or an empty view whatever the
// id, so a test that depends on texts, dialogs, menus, accelerators or icons needs a different
// module.
class PicturesModule final : public ResourceModule {
  public:
    std::string_view text(unsigned) const override { return {}; }
    const DialogTemplate* dialog(unsigned) const override { return nullptr; }
    const MenuTemplate* menu(unsigned) const override { return nullptr; }
    std::span<const AcceleratorEntry> accelerators(unsigned) const override { return {}; }
    const PictureResource* bitmap(unsigned id) const override { return BitmapPicture(id); }
    const PictureResource* icon(unsigned) const override { return nullptr; }
    const PictureResource* cursor(unsigned id) const override { return CursorPicture(id); }
};
