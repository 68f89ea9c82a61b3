#include <gtest/gtest.h>

#include "control/control.h"
#include "control/dialogs/progress.h"
#include "runtime/library/library.h"

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    const Win32Session session(argc, argv);
    // On a busy machine a dialog that is still being filled would already be used.
    control::Lookout::patience = std::chrono::seconds(1);
    zveSetEntryReader([](const std::string& path, std::string_view entry) -> std::optional<std::string> {
        // The lists of the crosstab's dialog; the program has nicer ones.
        if (path == "kxzvo90.dll")
            return "release 9;\r\nzevoform()\r\ndetail(height=20)\r\n"
                   "table(column=(type=char(300) name=expression))\r\n";
        const KX_LIBRARYPTR library = kxvmLibOpen(path);
        if (!library) return std::nullopt;
        return kxvmLibEntryRead(*library, std::string(entry) + ".srz");
    });
    return RUN_ALL_TESTS();
}
