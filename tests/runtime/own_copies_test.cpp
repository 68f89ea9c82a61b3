#include "runtime/files/own_copies.h"

#include <gtest/gtest.h>

#include <fstream>

#include "tests/content.h"
#include "tests/temporary_folder.h"

namespace {

void Write(const std::filesystem::path& path, const std::string& text) {
    std::ofstream(path, std::ios::binary) << text;
}

TEST(OwnCopies, NewerOriginalsReplaceOnlyWhatNobodyChanged) {
    const TemporaryFolder program;
    const TemporaryFolder home;
    const auto originals = {program / "rows", program / "objects"};
    const auto bring = [&](const std::string& version) {
        for (const auto& original : originals) Write(original, version);
        EXPECT_TRUE(kxvmKeepOwnCopies(originals, home / "own"));
        return ContentOf(home.path / "own/rows") + ' ' + ContentOf(home.path / "own/objects");
    };
    EXPECT_EQ(bring("1"), "1 1");
    EXPECT_EQ(bring("2"), "2 2");
    Write(home.path / "own/objects", "mine");
    EXPECT_EQ(bring("3"), "2 mine") << "new rows don't go with the old objects";
    std::filesystem::remove(home.path / "own/rows");
    EXPECT_EQ(bring("3"), "3 mine");
}

TEST(OwnCopies, AFolderThatCannotBeWrittenIsSaidSo) {
    const TemporaryFolder home;
    Write(home / "original", "1");
    Write(home / "file", "");
    std::string reason;
    EXPECT_FALSE(kxvmKeepOwnCopies({home / "original"}, home.path / "file/own", &reason));
    EXPECT_NE(reason, "");
}

}  // namespace
