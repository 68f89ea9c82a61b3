#include "painter/load/library_entries.h"
#include "engine/engine.h"
#include "engine/source/compiled.h"
#include "runtime/library/library.h"

void ReadLibrariesForEngine() {
    zveSetEntryReader([](const std::string& path, std::string_view entry) -> std::optional<std::string> {
        const KX_LIBRARYPTR library = kxvmLibOpen(path);
        if (!library) return std::nullopt;
        // Both were stored at once. One that another version compiled, or that is damaged, is as good as
        // none.
        const std::string name(entry);
        std::optional<std::string> compiled = kxvmLibEntryRead(*library, name + ".zvo");
        const bool isUsable =
            compiled && kxvmLibErrorText(*library).empty() && zve::isCompiledHere(*compiled);
        return isUsable ? compiled : kxvmLibEntryRead(*library, name + ".srz");
    });
}
