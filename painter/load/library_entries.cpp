#include "painter/load/library_entries.h"
#include "engine/engine.h"
#include "runtime/library/library.h"

void ReadLibrariesForEngine() {
    zveSetEntryReader([](const std::string& path, std::string_view entry) -> std::optional<std::string> {
        const KX_LIBRARYPTR library = kxvmLibOpen(path);
        if (!library) return std::nullopt;
        return kxvmLibEntryRead(*library, std::string(entry) + ".srz");
    });
}
