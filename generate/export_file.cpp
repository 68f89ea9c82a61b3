#include "generate/export_file.h"

#include <filesystem>
#include <fstream>

#include "engine/property/letter_case.h"
#include "painter/object/messages.h"
#include "runtime/library/library.h"

namespace {

// What the object is to be called in the library that takes the file in.
std::string EntryName(const PZV_PAINTER& painter) {
    constexpr unsigned kUntitled = 3964;
    if (const auto name = kxvmLibSplitName(painter.objectName)) return name->entry;
    const std::filesystem::path file = painter.objectName;
    return zve::sameName(file.extension().string(), ".srz") ? file.stem().string()
                                                            : pzvFormatFromId(kUntitled);
}

std::string HeaderLine(const PZV_PAINTER& painter) {
    constexpr unsigned kLine = 8329;
    constexpr unsigned kMark = 8330;
    return pzvFormatFromId(kLine, {pzvFormatFromId(kMark), EntryName(painter) + ".srz"});
}

}  // namespace

bool pzvWriteExportFile(const PZV_PAINTER& painter, const std::string& path, std::string_view source,
                        bool withHeader) {
    const std::string unfinished = path + ".new";
    std::ofstream file(unfinished, std::ios::binary);
    if (withHeader) file << HeaderLine(painter);
    file << source;
    file.close();
    std::error_code error;
    if (file) std::filesystem::rename(unfinished, path, error);
    if (file && !error) return true;
    std::filesystem::remove(unfinished, error);
    return false;
}
