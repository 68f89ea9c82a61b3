#include "win32/whole_file.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>

#include "tests/content.h"
#include "tests/temporary_folder.h"

namespace {

namespace fs = std::filesystem;

TEST(WholeFile, KeepsLinkAndPermissions) {
    const TemporaryFolder folder;
    const fs::path file = folder / "Übersicht.srz";
    std::ofstream(file) << "old";
    fs::permissions(file, fs::perms(0640));
    fs::create_symlink(file.filename(), folder / "link.srz");
    ASSERT_TRUE(kxvmWriteWholeFile(folder / "link.srz", "new"));
    EXPECT_TRUE(fs::is_symlink(folder / "link.srz"));
    EXPECT_EQ(ContentOf(file), "new");
    EXPECT_EQ(fs::status(file).permissions(), fs::perms(0640));
}

TEST(WholeFile, ThatDoesNotFitLeavesTheOldOneAlone) {
    const TemporaryFolder folder;
    const fs::path file = folder / "a.srz";
    std::ofstream(file) << "old";
    const auto formerHandler = std::signal(SIGXFSZ, SIG_IGN);
    rlimit former{};
    getrlimit(RLIMIT_FSIZE, &former);
    const rlimit small{1000, former.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    std::string reason;
    const bool written = kxvmWriteWholeFile(file, std::string(100'000, 'x'), &reason);
    setrlimit(RLIMIT_FSIZE, &former);
    std::signal(SIGXFSZ, formerHandler);
    EXPECT_FALSE(written);
    EXPECT_NE(reason, "");
    EXPECT_EQ(ContentOf(file), "old");
    EXPECT_EQ(std::distance(fs::directory_iterator(folder.path), {}), 1) << "nothing half written stays";
}

TEST(WholeFile, IsTheOldOneOrTheNewOneWhenTheProgramIsKilled) {
    const TemporaryFolder folder;
    const std::string file = folder / "a.srz";
    const std::string versions[] = {std::string(1'000'000, 'a'), std::string(1'000'000, 'b')};
    ASSERT_TRUE(kxvmWriteWholeFile(file, versions[0]));
    for (int round = 1; round <= 20; ++round) {
        const pid_t child = fork();
        if (child == 0)
            for (int i = 0;; ++i) kxvmWriteWholeFile(file, versions[i % 2]);
        usleep(static_cast<useconds_t>(round * 1000));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        const std::string content = ContentOf(file);
        EXPECT_TRUE(content == versions[0] || content == versions[1]) << content.size();
    }
}

}  // namespace
