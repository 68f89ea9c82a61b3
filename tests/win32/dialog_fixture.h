// A module with a few dialogs, and procedures that note what they hear.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "win32/testing.h"
#include "win32/testing_dialogs.h"
#include "win32/win32.h"

class TemplateModule final : public ResourceModule {
  public:
    explicit TemplateModule(std::map<unsigned, const DialogTemplate*> dialogs)
        : dialogs_(std::move(dialogs)) {}

    std::string_view text(unsigned) const override { return {}; }
    const DialogTemplate* dialog(unsigned id) const override {
        const auto found = dialogs_.find(id);
        return found == dialogs_.end() ? nullptr : found->second;
    }
    const MenuTemplate* menu(unsigned) const override { return nullptr; }
    std::span<const AcceleratorEntry> accelerators(unsigned) const override { return {}; }
    const PictureResource* bitmap(unsigned) const override { return nullptr; }
    const PictureResource* icon(unsigned) const override { return nullptr; }
    const PictureResource* cursor(unsigned) const override { return nullptr; }

  private:
    std::map<unsigned, const DialogTemplate*> dialogs_;
};

inline LPARAM Text(const char* text) {
    return reinterpret_cast<LPARAM>(text);
}

inline LPARAM Address(const auto& value) {
    return reinterpret_cast<LPARAM>(&value);
}
