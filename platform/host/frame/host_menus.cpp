#include "host/frame/host_menus.h"

#include <filesystem>

#include "host/frame/opened_objects.h"
#include "runtime/library/library.h"
#include "win32/text_marks.h"

namespace host {
namespace {

struct HostItem {
    std::string_view text;  // empty: a separator
    unsigned command = 0;
};
// The document's menus are found by where they stand: nothing may come before them but in the File menu.
constexpr HostItem kFileTop[] = {{"&New...\tCtrl+N", kNewCommand},
                                 {"&Open...\tCtrl+O", kOpenCommand},
                                 {"Connect to &Database...", kConnectCommand},
                                 {"&Close\tCtrl+W", kCloseCommand},
                                 {}};
constexpr HostItem kFileEnd[] = {{}, {"E&xit\tCtrl+Q", kExitCommand}};
constexpr HostItem kWindowItems[] = {
    {"&Cascade", kCascadeCommand}, {"&Tile", kTileCommand}, {"&Next Window\tCtrl+F6", kNextDocumentCommand}};
constexpr HostItem kHelpItems[] = {{"&Contents\tF1", kHelpCommand}};

constexpr AcceleratorEntry kHostKeys[] = {
    {.key = 'N', .control = true, .command = kNewCommand},
    {.key = 'O', .control = true, .command = kOpenCommand},
    {.key = 'W', .control = true, .command = kCloseCommand},
    {.key = 'Q', .control = true, .command = kExitCommand},
    {.key = VK_F1 + 5, .control = true, .command = kNextDocumentCommand},
    {.key = VK_F1, .command = kHelpCommand},
};

class Keys final : public ResourceModule {
  public:
    Keys(HINSTANCE module, unsigned id) : entries_(std::begin(kHostKeys), std::end(kHostKeys)) {
        if (!module) return;
        const auto own = module->accelerators(id);
        entries_.insert(entries_.begin(), own.begin(), own.end());
    }
    std::string_view text(unsigned) const override { return {}; }
    const DialogTemplate* dialog(unsigned) const override { return nullptr; }
    const MenuTemplate* menu(unsigned) const override { return nullptr; }
    std::span<const AcceleratorEntry> accelerators(unsigned) const override { return entries_; }
    const PictureResource* bitmap(unsigned) const override { return nullptr; }
    const PictureResource* icon(unsigned) const override { return nullptr; }
    const PictureResource* cursor(unsigned) const override { return nullptr; }

  private:
    std::vector<AcceleratorEntry> entries_;
};

void Append(HMENU menu, std::span<const HostItem> items) {
    for (const HostItem& item : items)
        AppendMenu(menu, item.text.empty() ? MF_SEPARATOR : MF_STRING, item.command, item.text);
}

HMENU AppendPopup(HMENU bar, std::string_view text, std::span<const HostItem> items) {
    const HMENU popup = CreatePopupMenu();
    Append(popup, items);
    AppendMenu(bar, MF_POPUP, reinterpret_cast<std::uintptr_t>(popup), text);
    return popup;
}

bool Holds(HMENU popup, unsigned command) {
    for (int i = 0; i < GetMenuItemCount(popup); ++i)
        if (GetMenuItemID(popup, i) == static_cast<int>(command)) return true;
    return false;
}

void RemoveList(HMENU popup, unsigned first) {
    for (int i = GetMenuItemCount(popup); i-- > 0;) {
        const auto id = static_cast<unsigned>(GetMenuItemID(popup, i));
        if (id >= first && id < first + 100) DeleteMenu(popup, static_cast<unsigned>(i), MF_BYPOSITION);
    }
}

std::string NumberedItem(std::size_t index, std::string_view text) {
    return (index < 9 ? "&" : "") + std::to_string(index + 1) + " " + GetUnmarkedText(text);
}

void ListDocuments(HMENU popup) {
    RemoveList(popup, kDocumentCommands);
    const auto& documents = TheProgram()->documents;
    if (!documents.empty() && GetMenuItemCount(popup) == std::ssize(kWindowItems))
        AppendMenu(popup, MF_SEPARATOR, 0, "");
    for (std::size_t i = 0; i < documents.size(); ++i) {
        const Document& document = *documents[i];
        AppendMenu(
            popup, documents[i] == ActiveDocument() ? MF_CHECKED : MF_STRING, kDocumentCommands + i,
            NumberedItem(i, document.menuTitle.empty() ? GetWindowText(document.child) : document.menuTitle));
    }
}

// Short enough for a menu: the folders say little.
std::string ShortName(const std::string& name) {
    const auto entry = kxvmLibSplitName(name);
    const std::filesystem::path path(entry ? entry->library : name);
    return entry ? entry->entry + " (" + path.stem().string() + ")" : path.filename().string();
}

void ListRecentObjects(HMENU popup) {
    RemoveList(popup, kRecentCommands);
    const std::vector<std::string> names = RecentObjects();
    // Above the separator and Exit.
    const auto place = static_cast<unsigned>(GetMenuItemCount(popup)) - std::size(kFileEnd);
    for (std::size_t i = names.size(); i-- > 0;)
        InsertMenu(popup, place, MF_BYPOSITION, kRecentCommands + i, NumberedItem(i, ShortName(names[i])));
}

}  // namespace

bool IsHostCommand(unsigned command) {
    return command >= kFirstHostCommand || command == kSaveAllCommand || command == kCloseCommand;
}

HMENU MakeFrameMenu(HINSTANCE module, unsigned id) {
    HMENU bar = module ? LoadMenu(module, id) : nullptr;
    if (!bar) bar = CreateMenu();
    const bool hasDocument = module != nullptr;
    const HMENU file = GetMenuItemCount(bar) > 0 ? GetSubMenu(bar, 0) : AppendPopup(bar, "&File", {});
    unsigned position = 0;
    for (const HostItem& item : kFileTop) {
        if (!hasDocument && (item.text.empty() || item.command == kCloseCommand)) continue;
        InsertMenu(file, position++, MF_BYPOSITION | (item.text.empty() ? MF_SEPARATOR : MF_STRING),
                   item.command, item.text);
        if (const AddedCommand& added = TheProgram()->added; item.command == kConnectCommand && added.run)
            InsertMenu(file, position++, MF_BYPOSITION, kAddedCommand, added.text);
    }
    AppendMenu(file, MF_SEPARATOR, 0, "");
    Append(file, kFileEnd);
    if (hasDocument) AppendPopup(bar, "&Window", kWindowItems);
    AppendPopup(bar, "&Help", kHelpItems);
    return bar;
}

HACCEL MakeFrameAccelerators(HINSTANCE module, unsigned id) {
    const Keys keys(module, id);
    return LoadAccelerators(&keys, id);
}

void FillHostPopup(HMENU popup) {
    if (Holds(popup, kTileCommand)) ListDocuments(popup);
    if (Holds(popup, kExitCommand)) ListRecentObjects(popup);
}

}  // namespace host
