#include "generate/export_file.h"

#include <filesystem>

#include "painter/object/messages.h"
#include "resources/texts.h"
#include "runtime/files/extension.h"
#include "runtime/library/library.h"
#include "win32/whole_file.h"

namespace {

// What the object is to be called in the library that takes the file in.
std::string EntryName(const PZV_PAINTER& painter) {
    if (const auto name = kxvmLibSplitName(painter.objectName)) return name->entry;
    const std::filesystem::path file = painter.objectName;
    return kxvmHasExtension(painter.objectName, ".srz") ? file.stem().string()
                                                        : pzvFormatFromId(texts::kUntitled);
}

std::string HeaderLine(const PZV_PAINTER& painter) {
    return pzvFormatFromId(texts::kExportedLine,
                           {pzvFormatFromId(texts::kExportMark), EntryName(painter) + ".srz"});
}

}  // namespace

bool pzvWriteExportFile(const PZV_PAINTER& painter, const std::string& path, const std::string& text,
                        bool withHeader, std::string* reason) {
    return kxvmWriteWholeFile(path, withHeader ? HeaderLine(painter) + text : text, reason);
}
