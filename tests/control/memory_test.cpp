// What becomes of rows that the memory has no room for.
#include <malloc.h>
#include <sys/resource.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "control/all_rows.h"
#include "control/data/memory_room.h"
#include "database/cursor.h"
#include "running.h"
#include "tests/temporary_folder.h"

namespace {

using Blocks = std::vector<std::unique_ptr<char[]>>;

void Take(int megabytes, Blocks& blocks) {
    for (int i = 0; i < megabytes * 10; ++i)
        blocks.push_back(std::make_unique_for_overwrite<char[]>(100'000));
}

// As `ulimit -v` does, for as long as it lives.
class FewMegabytes {
  public:
    // Beside those, the program may fill again what it was given back, and nothing that earlier tests left.
    explicit FewMegabytes(rlim_t more, int givenBack = 0) {
        takeWhatIsFree();
        if (givenBack) giveBack(givenBack);
        getrlimit(RLIMIT_AS, &before_);
        rlim_t pages = 0;
        std::ifstream("/proc/self/statm") >> pages;
        const rlimit few{pages * static_cast<rlim_t>(sysconf(_SC_PAGESIZE)) + (more << 20), before_.rlim_max};
        setrlimit(RLIMIT_AS, &few);
    }
    ~FewMegabytes() { setrlimit(RLIMIT_AS, &before_); }
    FewMegabytes(const FewMegabytes&) = delete;
    FewMegabytes& operator=(const FewMegabytes&) = delete;

  private:
    // What earlier tests gave back stays with the program, and no limit counts it again.
    void takeWhatIsFree() {
        constexpr std::size_t kMost = std::size_t{1} << 28, kLeast = std::size_t{1} << 16;
        for (std::size_t size = kMost; size >= kLeast; size /= 2)
            for (const std::size_t had = ownedByHeap();;) {
                auto block = std::make_unique_for_overwrite<char[]>(size);
                if (ownedByHeap() != had) break;
                taken_.push_back(std::move(block));
            }
    }
    void giveBack(int megabytes) {
        Blocks blocks;
        Take(megabytes, blocks);
        taken_.push_back(std::move(blocks.back()));  // keeps the place of the others
    }
    static std::size_t ownedByHeap() {
        const struct mallinfo2 heap = mallinfo2();
        return heap.arena + heap.hblkhd;
    }

    Blocks taken_;
    rlimit before_{};
};

class Memory : public testing::Test {
  protected:
    void SetUp() override {
#ifdef __SANITIZE_ADDRESS__
        GTEST_SKIP() << "The sanitizer itself takes more than any limit";
#endif
    }
    static std::string objectFor(const std::string& select) {
        return "release 9; zevoform(units=1) detail(height=20) table(column=(type=long name=id) "
               "column=(type=char(40) name=label) retrieve=\"" +
               select + "\")";
    }
};

TEST_F(Memory, EndsARetrievalThatFindsNoMoreWithAMessage) {
    for (const char* select : {
             "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n) SELECT i, 'a' FROM n",
             "SELECT 1, 'a' UNION ALL SELECT 2, hex(zeroblob(60000000))",
         }) {
        SCOPED_TRACE(select);
        const Running other("employee_list"), running(objectFor(select));
        ASSERT_GT(other.retrieve(), 0);
        zveSetItemString(other.control, 1, 2, "unsaved");
        const FewMegabytes few(200);
        EXPECT_EQ(running.retrieve(), -1);
        EXPECT_EQ(zveLastMessage(running.control), kDbNoMemory);
        EXPECT_EQ(running.text(1, 2), "a");
        EXPECT_FALSE(zveFetchAll(running.control));
        EXPECT_EQ(other.text(1, 2), "unsaved");
        // The rows that came can be worked with.
        const long rows = running.send(ZVEM_ROW_COUNT), added = running.send(ZVEM_INSERT_ROW);
        zveSetItemString(running.control, added, 2, "mine");
        EXPECT_EQ(running.text(added, 2), "mine");
        EXPECT_EQ(running.text(added, 1), "");
        EXPECT_EQ(running.send(ZVEM_ROW_COUNT), rows + 1);
    }
}

// Who inserted a row or filtered then ended the program.
TEST_F(Memory, IsShortAlsoWhereRowsFillWhatWasGivenBack) {
    const FewMegabytes few(200, 300);
    control::MemoryRoom room;
    EXPECT_FALSE(room.isShort());
    Blocks blocks;
    Take(250, blocks);
    usleep(50'000);  // it looks now and then
    EXPECT_TRUE(room.isShort());
}

TEST_F(Memory, EndsAnImportThatFindsNoMoreWithAMessage) {
    const TemporaryFolder folder;
    const std::string rows = folder / "rows.csv", line = folder / "line.csv", word = folder / "word.csv";
    {
        std::ofstream many(rows);
        for (int i = 0; i < 12000000; ++i) many << i << ",a\n";
        std::ofstream(line) << "1,a," << std::string(20 << 20, ',') << "\n2,b\n";
        std::ofstream(word) << "1," << std::string(100 << 20, 'a') << "\n2,b\n";
    }
    const Running running(objectFor("SELECT 1, 'came before'"));
    ASSERT_EQ(running.retrieve(), 1);
    const FewMegabytes few(200);
    const auto import = [&](const std::string& path) {
        return running.send(ZVEM_IMPORT, reinterpret_cast<LPARAM>(path.c_str()));
    };
    for (const std::string& path : {rows, word}) {
        EXPECT_EQ(import(path), -1) << path;
        EXPECT_EQ(zveLastMessage(running.control), kDbNoMemory);
        EXPECT_EQ(running.send(ZVEM_ROW_COUNT), 1);
        EXPECT_EQ(running.text(1, 2), "came before");
    }
    EXPECT_EQ(import(line), 2) << zveLastMessage(running.control);
    EXPECT_EQ(running.text(2, 2) + running.text(3, 2), "ab");
}

}  // namespace
