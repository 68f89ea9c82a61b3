#include "runtime/library/library.h"

#include "database/database.h"

#include "tests/content.h"
#include "tests/temporary_folder.h"

#include <gtest/gtest.h>

#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <random>
#include <thread>

namespace {

class LibraryTest : public testing::Test {
  protected:
    TemporaryFolder folder;
    std::string path = (folder / "objects (old).kxl").string();
};

TEST_F(LibraryTest, ASaveReplacesAllEntriesOfItsObjectAndNoOther) {
    auto library = kxvmLibCreate(path);
    ASSERT_TRUE(library);
    const std::string bytes("\0\xff text\r\n", 9);
    ASSERT_TRUE(kxvmLibObjectSave(*library, "Mitarbeiter_Übersicht", {bytes, "compiled", "ole", "first", 0}));
    ASSERT_TRUE(kxvmLibObjectSave(*library, "other", {"o", "", "", "", 0}));
    const auto first = kxvmLibObjectRead(*library, "mitarbeiter_übersicht");
    ASSERT_TRUE(first);
    EXPECT_EQ(*first, (KX_LIBOBJECT{bytes, "compiled", "ole", "first", first->time}));

    ASSERT_TRUE(kxvmLibObjectSave(*library, "MITARBEITER_ÜBERSICHT", {"new", "", "", "second", 0}));
    const auto second = kxvmLibObjectRead(*library, "Mitarbeiter_Übersicht");
    ASSERT_TRUE(second);
    EXPECT_EQ(*second, (KX_LIBOBJECT{"new", "", "", "second", second->time}));
    EXPECT_GT(second->time, first->time);
    EXPECT_EQ(kxvmLibEntryRead(*library, "OTHER.SRZ"), "o");

    EXPECT_TRUE(kxvmLibObjectDelete(*library, "mitarbeiter_übersicht"));
    EXPECT_FALSE(kxvmLibObjectDelete(*library, "mitarbeiter_übersicht"));
    EXPECT_EQ(kxvmLibErrorText(*library), "");
    EXPECT_EQ(kxvmLibEnumEntries(*library).size(), 1u);
}

TEST_F(LibraryTest, ARefusedSaveKeepsTheOldObject) {
    auto library = kxvmLibCreate(path);
    ASSERT_TRUE(kxvmLibObjectSave(*library, "a", {"old", "", "", "", 0}));
    EXPECT_FALSE(kxvmLibObjectSave(*library, "a", {}));
    EXPECT_NE(kxvmLibErrorText(*library), "");
    EXPECT_FALSE(kxvmLibObjectSave(*library, "a.b", {"x", "", "", "", 0}));
    EXPECT_EQ(kxvmLibEntryRead(*library, "a.srz"), "old");
    EXPECT_EQ(kxvmLibEnumEntries(*library).size(), 1u);
}

TEST_F(LibraryTest, ACompiledFormIsKeptOnlyForTheSourceItCameFrom) {
    auto library = kxvmLibCreate(path);
    ASSERT_TRUE(kxvmLibObjectSave(*library, "a", {"one", "", "", "c", 0}));
    const std::int64_t compiledFrom = kxvmLibEntryInfo(*library, "a.srz")->time;
    EXPECT_TRUE(kxvmLibStoreCompiled(*library, "a", "compiled one", compiledFrom));
    EXPECT_EQ(kxvmLibEntryInfo(*library, "a.zvo")->time, compiledFrom);
    EXPECT_EQ(kxvmLibEnumEntries(*library, ".zvo").size(), 1u);

    ASSERT_TRUE(kxvmLibObjectSave(*library, "a", {"two", "", "", "", 0}));
    EXPECT_FALSE(kxvmLibStoreCompiled(*library, "a", "compiled one", compiledFrom));
    EXPECT_FALSE(kxvmLibEntryInfo(*library, "a.zvo"));
}

TEST_F(LibraryTest, OnlyLibrariesOpen) {
    EXPECT_FALSE(kxvmLibOpen(path));
    EXPECT_FALSE(std::filesystem::exists(path));

    const std::string text = (folder / "notes.txt").string();
    std::ofstream(text) << std::string(5000, 'x');
    EXPECT_FALSE(kxvmLibOpen(text));
    EXPECT_FALSE(kxvmLibCreate(text));

    KX_TRANSACTION database;
    const std::string other = (folder / "sales.db").string();
    ASSERT_TRUE(kxvmDbConnect(database, {.database = other, .create = true}));
    ASSERT_TRUE(kxvmDbPrepare(database, "CREATE TABLE sale (id INT)") && kxvmDbExecute(database));
    EXPECT_FALSE(kxvmLibOpen(other));
    EXPECT_FALSE(kxvmLibCreate(other));
    EXPECT_EQ(kxvmDbTableList(database).size(), 1u);
}

TEST_F(LibraryTest, EntriesThatTheFileDoesNotHoldAreNone) {
    constexpr const char* kMadeUp[] = {
        "CREATE VIEW entry AS SELECT *, rowid FROM e",
        "CREATE TABLE entry (object, extension, name AS (hex(zeroblob(9999))), comment, time, content,"
        " PRIMARY KEY (object, extension))"};
    for (const std::string entries : kMadeUp) {
        std::filesystem::remove(path);
        ASSERT_TRUE(kxvmLibObjectSave(*kxvmLibCreate(path), "a", {"x", "", "", "", 0}));
        KX_TRANSACTION db;
        ASSERT_TRUE(kxvmDbConnect(db, {.database = path}));
        for (const std::string& statement : {std::string("ALTER TABLE entry RENAME TO e"), entries})
            ASSERT_TRUE(kxvmDbPrepare(db, statement) && kxvmDbExecute(db)) << db.errorText;
        EXPECT_FALSE(kxvmLibOpen(path)) << entries;
    }
}

TEST_F(LibraryTest, ALockedLibrarySaysSoWithoutALongWait) {
    auto library = kxvmLibCreate(path);
    ASSERT_TRUE(kxvmLibObjectSave(*library, "a", {"x", "", "", "", 0}));
    KX_TRANSACTION other;
    ASSERT_TRUE(kxvmDbConnect(other, {.database = path}));
    ASSERT_TRUE(kxvmDbPrepare(other, "BEGIN EXCLUSIVE") && kxvmDbExecute(other));
    const auto start = std::chrono::steady_clock::now();
    std::string reason;
    EXPECT_FALSE(kxvmLibOpen(path, &reason));
    EXPECT_NE(reason.find("Another program"), std::string::npos) << reason;
    EXPECT_FALSE(kxvmLibEntryRead(*library, "a.srz"));
    EXPECT_NE(kxvmLibErrorText(*library).find("Another program"), std::string::npos);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(4));
}

// Nothing may end the program or pass for what was saved; what a byte doesn't touch can still be read.
TEST_F(LibraryTest, OneChangedByteIsToldAndLosesLittle) {
    constexpr int kObjects = 12;
    std::map<std::string, std::string> saved;
    {
        const auto library = kxvmLibCreate(path);
        for (int i = 0; i < kObjects; ++i) {
            const std::string name = "object" + std::to_string(i);
            saved[name] = std::string(std::size_t(1) << i, char('a' + i));
            ASSERT_TRUE(kxvmLibObjectSave(*library, name, {saved[name], "compiled", "", "c", 0}));
        }
    }
    const std::string sound = ContentOf(path);
    std::mt19937 random(20240601);
    int opened = 0;
    int unread = 0;
    constexpr int kRounds = 600;
    for (int round = 0; round < kRounds; ++round) {
        std::string bytes = sound;
        const std::size_t at = random() % bytes.size();
        bytes[at] = char(bytes[at] ^ (1 + random() % 255));
        std::ofstream(path, std::ios::binary) << bytes;
        SCOPED_TRACE("byte " + std::to_string(at));

        std::string reason;
        const auto library = kxvmLibOpen(path, &reason);
        EXPECT_EQ(library == nullptr, !reason.empty());
        if (!library) continue;
        ++opened;
        const std::size_t listed = kxvmLibEnumEntries(*library, ".srz").size();
        EXPECT_TRUE(listed == kObjects || !kxvmLibErrorText(*library).empty());
        for (const auto& [name, source] : saved) {
            const auto entry = kxvmLibEntryRead(*library, name + ".srz");
            EXPECT_TRUE(entry == source || !kxvmLibErrorText(*library).empty()) << name;
            const auto object = kxvmLibObjectRead(*library, name);
            EXPECT_TRUE((object && object->source == source) || !kxvmLibErrorText(*library).empty()) << name;
            unread += entry != source;
        }
    }
    EXPECT_GT(opened, kRounds * 9 / 10);
    EXPECT_LT(unread, opened / 2);
}

// The first libraries have no checksums; damage may make a newer one look like them.
TEST_F(LibraryTest, OnlyTheFirstLibrariesGoUnchecked) {
    ASSERT_TRUE(kxvmLibObjectSave(*kxvmLibCreate(path), "a", {"some letters", "", "", "", 0}));
    std::string bytes = ContentOf(path);
    for (const auto& [was, is] : {std::pair("checksum INTEGER", "chacksum INTEGER"), {"letters", "lettuce"}})
        bytes.replace(bytes.find(was), std::strlen(is), is);
    const std::string damaged = folder / "damaged.kxl";
    std::ofstream(damaged, std::ios::binary) << bytes;
    const auto library = kxvmLibOpen(damaged);
    EXPECT_TRUE(!library || !kxvmLibEntryRead(*library, "a.srz") || !kxvmLibErrorText(*library).empty());

    KX_TRANSACTION db;
    ASSERT_TRUE(kxvmDbConnect(db, {.database = path}) &&
                kxvmDbPrepare(db, "ALTER TABLE entry DROP COLUMN checksum") && kxvmDbExecute(db))
        << db.errorText;
    const auto first = kxvmLibOpen(path);
    ASSERT_TRUE(first);
    EXPECT_EQ(kxvmLibEntryRead(*first, "a.srz"), "some letters");
    EXPECT_EQ(kxvmLibErrorText(*first), "");
}

TEST_F(LibraryTest, TheSearchListGivesTheFirstLibraryThatHoldsTheEntry) {
    const std::string second = (folder / "second.kxl").string();
    for (const std::string& each : {path, second})
        ASSERT_TRUE(kxvmLibObjectSave(*kxvmLibCreate(each), "shared", {"x", "", "", "", 0}));
    ASSERT_TRUE(kxvmLibObjectSave(*kxvmLibOpen(second), "own", {"x", "", "", "", 0}));
    kxvmLibListSet({(folder / "missing.kxl").string(), path, second});
    EXPECT_EQ(kxvmLibListFind("shared.srz"), path);
    EXPECT_EQ(kxvmLibListFind("own.srz"), second);
    EXPECT_FALSE(kxvmLibListFind("none.srz"));
    kxvmLibListSet({});
}

TEST(LibraryName, IsSplitAtItsLastBrackets) {
    const struct {
        const char* text;
        const char* library;  // null: not a qualified name
        const char* entry;
    } cases[] = {
        {"/home/a (old)/b.kxl(list)", "/home/a (old)/b.kxl", "list"},
        {"ab(c)", "ab", "c"},
        {"a(c)", nullptr, nullptr},
        {"ab()", nullptr, nullptr},
        {"/home/a (old)/b.kxl", nullptr, nullptr},
        {"ab)", nullptr, nullptr},
        {"", nullptr, nullptr},
    };
    for (const auto& each : cases) {
        const auto name = kxvmLibSplitName(each.text);
        ASSERT_EQ(name.has_value(), each.library != nullptr) << each.text;
        if (name) {
            EXPECT_EQ(name->library, each.library);
            EXPECT_EQ(name->entry, each.entry);
            EXPECT_EQ(kxvmLibJoinName(name->library, name->entry), each.text);
        }
    }
}

// ---- Saves that are cut short ----

constexpr int kObjectCount = 3;

std::string ObjectName(int index) {
    return "object" + std::to_string(index % kObjectCount);
}

// Every part tells its version from the first byte to the last.
std::string Part(int version, std::size_t length) {
    const std::string word = std::to_string(version) + ';';
    std::string text;
    while (text.size() < length) text += word;
    return text;
}

KX_LIBOBJECT ObjectOf(int version) {
    // Odd versions have no OLE data, so that a left-over of the old one would show.
    return {Part(version, 60000), Part(version, 90000), version % 2 ? "" : Part(version, 120000),
            std::to_string(version), 0};
}

int WholeVersion(KX_LIBRARY& library, const std::string& name) {
    auto object = kxvmLibObjectRead(library, name);
    if (!object) return -1;
    const int version = std::stoi(object->comment);
    object->time = 0;
    return *object == ObjectOf(version) ? version : -1;
}

pid_t InChild(const std::function<bool()>& work) {
    const pid_t child = fork();
    if (child == 0) _exit(work() ? 0 : 1);
    return child;
}

int ExitCode(pid_t child) {
    int status = 0;
    waitpid(child, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

// As a person would who reads that another program uses the library: one that saves without a pause may keep
// the others waiting.
template <class Action>
auto TriedAgain(const Action& action) {
    auto result = action();
    for (int more = 10; !result && more; --more) result = action();
    return result;
}

bool SaveVersions(const std::string& path, int first, int last, int report) {
    const auto library = TriedAgain([&] { return kxvmLibOpen(path); });
    const auto save = [&](int version) {
        return kxvmLibObjectSave(*library, ObjectName(version), ObjectOf(version));
    };
    for (int version = first; library && version < last; ++version) {
        if (!TriedAgain([&] { return save(version); })) return false;
        if (report >= 0 && write(report, &version, sizeof version) != sizeof version) return false;
    }
    return library != nullptr;
}

TEST_F(LibraryTest, AKilledSaveLeavesTheOldObjectOrTheNewOneWhole) {
    int saved[kObjectCount] = {0, 1, 2};
    ASSERT_TRUE(kxvmLibCreate(path));
    ASSERT_TRUE(SaveVersions(path, 0, kObjectCount, -1));

    std::mt19937 random(20240531);
    int next = kObjectCount;
    int unfinished = 0;
    for (int round = 0; round < 100; ++round) {
        int pipes[2];
        ASSERT_EQ(pipe(pipes), 0);
        const pid_t child = InChild([&] { return SaveVersions(path, next, next + 1000000, pipes[1]); });
        close(pipes[1]);
        const auto takeReport = [&] {
            int version;
            if (read(pipes[0], &version, sizeof version) != sizeof version) return false;
            saved[version % kObjectCount] = version;
            next = version + 1;
            return true;
        };
        ASSERT_TRUE(takeReport());  // on a busy machine the child may start late
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 6000));
        kill(child, SIGKILL);
        ASSERT_EQ(ExitCode(child), -1) << "the saves ended before the kill";
        while (takeReport())
            ;
        close(pipes[0]);
        unfinished += std::filesystem::exists(path + "-journal");

        const auto library = kxvmLibOpen(path);
        ASSERT_TRUE(library) << "round " << round;
        for (int index = 0; index < kObjectCount; ++index) {
            const int version = WholeVersion(*library, ObjectName(index));
            const bool wasInTheMiddle = index == next % kObjectCount && version == next;
            EXPECT_TRUE(version == saved[index] || wasInTheMiddle)
                << "round " << round << ": " << version << " instead of " << saved[index];
            saved[index] = version;
        }
        next += kObjectCount;  // a version is never saved twice
    }
    EXPECT_GT(unfinished, 10) << "too few kills hit a save";
}

TEST_F(LibraryTest, AFullDiskFailsTheSaveAndKeepsTheOldObject) {
    ASSERT_TRUE(kxvmLibCreate(path));
    ASSERT_TRUE(SaveVersions(path, 0, kObjectCount, -1));
    const pid_t child = InChild([&] {
        std::signal(SIGXFSZ, SIG_IGN);
        const rlim_t limit = std::filesystem::file_size(path) + 50000;
        const rlimit full{limit, limit};
        setrlimit(RLIMIT_FSIZE, &full);
        const auto library = kxvmLibOpen(path);
        KX_LIBOBJECT large = ObjectOf(3);
        large.source = Part(3, 2000000);
        return library && !kxvmLibObjectSave(*library, ObjectName(0), large) &&
               !kxvmLibErrorText(*library).empty() && WholeVersion(*library, ObjectName(0)) == 0 &&
               kxvmLibObjectSave(*library, ObjectName(1), {"small", "", "", "", 0});
    });
    EXPECT_EQ(ExitCode(child), 0);
    EXPECT_EQ(WholeVersion(*kxvmLibOpen(path), ObjectName(0)), 0);
}

TEST_F(LibraryTest, TwoProgramsSaveTheSameObjectsAtOnce) {
    ASSERT_TRUE(kxvmLibCreate(path));
    const pid_t one = InChild([&] { return SaveVersions(path, 0, 60, -1); });
    const pid_t two = InChild([&] { return SaveVersions(path, 1000, 1060, -1); });
    EXPECT_EQ(ExitCode(one), 0);
    EXPECT_EQ(ExitCode(two), 0);
    const auto library = kxvmLibOpen(path);
    for (int index = 0; index < kObjectCount; ++index)
        EXPECT_GE(WholeVersion(*library, ObjectName(index)), 0);
}

}  // namespace
