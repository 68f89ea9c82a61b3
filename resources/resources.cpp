#include "resources/resources.h"

#include <map>

#include "resources/pictures.h"
#include "resources/tables.h"

namespace {

std::map<unsigned, const DialogTemplate*>& Dialogs() {
    static std::map<unsigned, const DialogTemplate*> dialogs;
    return dialogs;
}

struct CommandMenus {
    zvMenuResources::Menus menus = nullptr;
    zvMenuResources::Keys keys = nullptr;
};
CommandMenus& PainterMenus() {
    static CommandMenus menus;
    return menus;
}

class PainterResources final : public ResourceModule {
  public:
    std::string_view text(unsigned id) const override { return ResourceText(id); }
    const DialogTemplate* dialog(unsigned id) const override {
        const auto found = Dialogs().find(id);
        return found == Dialogs().end() ? nullptr : found->second;
    }
    const MenuTemplate* menu(unsigned id) const override {
        const auto painters = PainterMenus().menus;
        const MenuTemplate* menu = painters ? painters(id) : nullptr;
        return menu ? menu : ResourceMenu(id);
    }
    std::span<const AcceleratorEntry> accelerators(unsigned id) const override {
        const auto painters = PainterMenus().keys;
        const auto keys = painters ? painters(id) : std::span<const AcceleratorEntry>();
        return keys.empty() ? ResourceRunKeys(id) : keys;
    }
    const PictureResource* bitmap(unsigned id) const override { return BitmapPicture(id); }
    const PictureResource* icon(unsigned id) const override { return BitmapPicture(id); }
    const PictureResource* cursor(unsigned id) const override { return CursorPicture(id); }
};

}  // namespace

HINSTANCE zvResources() {
    static const PainterResources resources;
    return &resources;
}

zvDialogResource::zvDialogResource(unsigned id, const DialogTemplate& layout) {
    Dialogs()[id] = &layout;
}

zvMenuResources::zvMenuResources(Menus menus, Keys keys) {
    PainterMenus() = {menus, keys};
}
