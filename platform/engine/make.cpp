#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "ascii/utf8.h"
#include "engine/engine.h"
#include "engine/object/model.h"
#include "engine/source/compiled.h"
#include "engine/source/converter.h"
#include "engine/source/embedded.h"
#include "engine/source/parser.h"

namespace {

thread_local ZVE_ERROR lastError;

ZVE_ENTRY_READER& entryReader() {
    static ZVE_ENTRY_READER reader;
    return reader;
}

ZVE_OBJECT* failure(std::string text) {
    lastError = {std::move(text), 0};
    return nullptr;
}

}  // namespace

ZVE_OBJECT* zveCompile(std::string_view source) {
    auto compiled = std::make_unique<ZVE_OBJECT>();
    if (zve::loadCompiled(source, compiled->object)) return compiled.release();
    compiled->object = {};
    // Older ones were written in the letters of their Windows.
    const auto atOnce = [] { return true; };
    std::string converted;
    if (!ascii::isUtf8(source, atOnce)) source = converted = zve::fromWindowsLetters(source);
    zve::SourceError error;
    if (zve::parseObject(source, compiled->object, error)) return compiled.release();
    lastError = {std::move(error.text), error.line};
    return nullptr;
}

ZVE_OBJECT* zveCreateFromEntryName(const std::string& path, const std::function<bool()>& goesOn) {
    std::error_code unknown;
    std::ifstream file;
    if (std::filesystem::is_regular_file(path, unknown)) file.open(path, std::ios::binary);
    if (!file.is_open()) return failure("The file \"" + path + "\" cannot be opened.");
    std::string source, piece(1 << 20, '\0');
    // To move it all while it grows would take long.
    if (const std::uintmax_t size = std::filesystem::file_size(path, unknown); !unknown) source.reserve(size);
    while (file && goesOn()) {
        file.read(piece.data(), static_cast<std::streamsize>(piece.size()));
        source.append(piece, 0, static_cast<std::size_t>(file.gcount()));
    }
    if (file.bad() || !file.eof()) return failure("The file \"" + path + "\" cannot be read.");
    std::string_view text = source, embedded;
    if (!zve::partWhole(text, embedded, goesOn)) return failure("The file \"" + path + "\" is damaged.");
    ZVE_OBJECT* object = zveCompile(text);
    if (!object) return nullptr;
    zve::readEmbedded(object->object, embedded);
    object->folder = std::filesystem::path(path).parent_path().string();
    return object;
}

ZVE_OBJECT* zveCreateFromLibrary(std::span<const std::string> libraries, std::string_view entry) {
    if (const ZVE_ENTRY_READER& read = entryReader())
        for (const std::string& library : libraries)
            if (const auto stored = read(library, entry)) {
                ZVE_OBJECT* object = zveCompile(stored->text);
                if (!object) return nullptr;
                zve::readEmbedded(object->object, stored->embedded);
                // What it shows in turn is looked for beside it first: there others may bear the same names.
                object->folder = std::filesystem::path(library).parent_path().string();
                zveSetLibraryList(object, libraries);
                const auto own = std::ranges::find(object->libraries, library);
                std::rotate(object->libraries.begin(), own, own + 1);
                return object;
            }
    return failure("There is no object \"" + std::string(entry) + "\" in the libraries.");
}

ZVE_OBJECT* zveCopyObject(const ZVE_OBJECT* object) {
    return object ? new ZVE_OBJECT(*object) : nullptr;
}

void zveDestroyObject(ZVE_OBJECT* object) {
    delete object;
}

const ZVE_ERROR& zveLastError() {
    return lastError;
}

void zveSetEntryReader(ZVE_ENTRY_READER reader) {
    entryReader() = std::move(reader);
}

void zveSetLibraryList(ZVE_OBJECT* object, std::span<const std::string> libraries) {
    if (object) object->libraries.assign(libraries.begin(), libraries.end());
}

void zveObjectChanged(ZVE_OBJECT* object) {
    object->object.forgetNames();
    object->object.view.set("syntax.modified", "yes");
    ++object->object.revision;
}
