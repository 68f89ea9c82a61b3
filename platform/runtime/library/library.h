// Object libraries. A library is one file; the entries of an object have its name and an extension:
// ".srz" source, ".zvo" compiled form, ".bin" data of OLE controls; a stored query is an entry ".srq". Names
// are found without regard to case. An open library belongs to the thread that opened it.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct KX_LIBRARY;

void kxvmLibClose(KX_LIBRARY* library);

struct KX_LIBCLOSER {
    void operator()(KX_LIBRARY* library) const { kxvmLibClose(library); }
};
using KX_LIBRARYPTR = std::unique_ptr<KX_LIBRARY, KX_LIBCLOSER>;

struct KX_LIBENTRYINFO {
    std::string name;  // with its extension
    std::string comment;
    std::int64_t time = 0;  // milliseconds since 1970; each save of an object gets a later one
    std::uint64_t length = 0;
};

// All that is stored of one object. Empty parts have no entry.
struct KX_LIBOBJECT {
    std::string source;
    std::string compiled;
    std::string oleData;
    std::string comment;
    std::int64_t time = 0;  // set by reading
    std::string query{};    // of a stored query: its SELECT
    bool operator==(const KX_LIBOBJECT&) const = default;
};

// Nothing, and the reason, when it is no library or can't be used.
KX_LIBRARYPTR kxvmLibOpen(const std::string& path, std::string* reason = nullptr);
// Makes a library, or opens the one that is there already.
KX_LIBRARYPTR kxvmLibCreate(const std::string& path, std::string* reason = nullptr);

// Why the last operation failed; empty when it succeeded or only found nothing. Of a damaged library the
// operations give what they can still read, and this tells that it isn't all, or not as it was saved.
const std::string& kxvmLibErrorText(const KX_LIBRARY& library);

// The entries with the extension, or all of them, by name.
std::vector<KX_LIBENTRYINFO> kxvmLibEnumEntries(KX_LIBRARY& library, std::string_view extension = {});
std::optional<KX_LIBENTRYINFO> kxvmLibEntryInfo(KX_LIBRARY& library, std::string_view entry);
std::optional<std::string> kxvmLibEntryRead(KX_LIBRARY& library, std::string_view entry);

// Objects are named without an extension. A save replaces all entries of the object or none of them.
bool kxvmLibObjectSave(KX_LIBRARY& library, std::string_view name, const KX_LIBOBJECT& object);
bool kxvmLibObjectDelete(KX_LIBRARY& library, std::string_view name);

// The program's search list: paths of libraries, first one first.
const std::vector<std::string>& kxvmLibListGet();
void kxvmLibListSet(std::vector<std::string> paths);
// The others look through that list, or through the libraries that they are given.
std::vector<std::string> kxvmLibListOfObjects(  // without the library that holds only styles
    std::vector<std::string> libraries = kxvmLibListGet());
struct KX_LISTEDENTRY {
    std::string name;  // without its extension
    std::string library;
};
// What a person can choose in these; not what programs store for themselves.
std::vector<KX_LISTEDENTRY> kxvmLibListEntries(std::string_view extension,
                                               const std::vector<std::string>& libraries = kxvmLibListGet());
std::optional<std::string> kxvmLibListFind(  // the first library that holds it
    std::string_view entry, const std::vector<std::string>& libraries = kxvmLibListGet());

// "library(entry)", whose library part may itself hold brackets.
struct KX_QUALIFIEDNAME {
    std::string library;
    std::string entry;
};
std::optional<KX_QUALIFIEDNAME> kxvmLibSplitName(std::string_view text);
std::string kxvmLibJoinName(std::string_view library, std::string_view entry);
// The full form of a name. A bare one means an entry of the first library of objects; without a library it
// stays bare.
std::string kxvmLibQualifiedName(std::string_view name);

// ---- Only hosts call these ----
std::optional<KX_LIBOBJECT> kxvmLibObjectRead(KX_LIBRARY& library, std::string_view name);
// Keeps the form compiled from the source of that time; false when the source is another one by now.
bool kxvmLibStoreCompiled(KX_LIBRARY& library, std::string_view name, const std::string& compiled,
                          std::int64_t sourceTime);
