#include "painter/load/library_entries.h"

#include "engine/engine.h"
#include "engine/source/compiled.h"
#include "host/library_dialogs.h"
#include "painter/object/messages.h"
#include "painter/object/titles.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "runtime/library/library.h"

// Where the grids of views and dialogs are looked for.
constexpr std::string_view kBuiltIn = "kxzvo90.dll";

void ReadLibrariesForEngine() {
    zveSetEntryReader([](const std::string& path, std::string_view entry) -> std::optional<ZVE_ENTRY> {
        if (path == kBuiltIn) {
            const std::string_view source = zvBuiltInObject(entry);
            return source.empty() ? std::nullopt : std::optional<ZVE_ENTRY>(std::string(source));
        }
        const KX_LIBRARYPTR library = kxvmLibOpen(path);
        if (!library) return std::nullopt;
        // Both were stored at once. One that another version compiled, or that is damaged, is as good as
        // none.
        const std::string name(entry);
        std::optional<std::string> compiled = kxvmLibEntryRead(*library, name + ".zvo");
        const bool isUsable =
            compiled && kxvmLibErrorText(*library).empty() && zve::isCompiledHere(*compiled);
        std::optional<std::string> text = isUsable ? compiled : kxvmLibEntryRead(*library, name + ".srz");
        if (!text) return std::nullopt;
        return ZVE_ENTRY(std::move(*text), kxvmLibEntryRead(*library, name + ".bin").value_or(""));
    });
}

std::string pzvEntryFailure(const std::string& library, const std::string& entry) {
    std::string reason;
    const KX_LIBRARYPTR open = kxvmLibOpen(library, &reason);
    if (!open) return pzvFormatFromId(texts::kCannotOpenLibrary, {library}) + "\n\n" + reason;
    if (kxvmLibEntryRead(*open, entry + ".zvo") || kxvmLibEntryRead(*open, entry + ".srz")) return {};
    reason = kxvmLibErrorText(*open);
    return pzvFormatFromId(texts::kCannotOpenEntry, {entry, library}) + "\n\n" +
           (reason.empty() ? pzvFormatFromId(texts::kNoSuchEntry) : reason);
}

std::optional<PZV_OPENREQUEST> pzvSelectLibraryEntry(const PZV_PAINTER& painter) {
    while (auto chosen = kxlibSelectEntryDialog(painter.app, painter.documentWindow)) {
        chosen->entryName = pzvWithoutExtension(chosen->entryName);
        const std::string failure =
            chosen->entryName.empty() ? std::string() : pzvEntryFailure(chosen->path, chosen->entryName);
        if (failure.empty()) return chosen;
        MessageBox(painter.documentWindow, failure, painter.title, MB_ICONEXCLAMATION);
    }
    return std::nullopt;
}
