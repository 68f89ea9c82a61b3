#include "painter/export_file.h"

#include <filesystem>
#include <fstream>

#include "engine/property/letter_case.h"
#include "painter/messages.h"
#include "runtime/library/library.h"

namespace {

std::string HeaderLine(const PZV_PAINTER& painter) {
    constexpr unsigned kUntitled = 3964;
    constexpr unsigned kLine = 8329;
    constexpr unsigned kMark = 8330;
    const auto name = kxvmLibSplitName(painter.objectName);
    const bool isReport =
        zve::sameName(std::filesystem::path(painter.objectName).extension().string(), ".qrf");
    const std::string entry = name && !isReport ? name->entry : pzvFormatFromId(kUntitled);
    return pzvFormatFromId(kLine, {pzvFormatFromId(kMark), entry + ".srz"});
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
