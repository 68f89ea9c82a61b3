// Objects with damage in them, run with their rows. CONTROL_FUZZ_ROUNDS makes it run longer, and
// CONTROL_FUZZ_SEED starts it elsewhere.
#include "running.h"
#include "tests/damage.h"
#include "tests/objects.h"
#include "tests/temporary_folder.h"
#include "win32/testing_dialogs.h"

namespace {

// Samples may ask for criteria, or for more arguments than one.
void CancelDialog(HWND parent, UINT, std::uintptr_t, DWORD) {
    // The timer belongs to the parent, so another active window is taken for a dialog that is
    // waiting for an answer.
    const HWND active = GetActiveWindow();
    if (active && active != parent) SendMessage(active, WM_COMMAND, IDCANCEL, 0);
}

TEST(DamagedObjects, RunWithoutHarm) {
    const MessageBoxAnswers boxes;
    const TemporaryFolder folder;
    const std::string page = folder / "page.html";
    const std::vector<std::string> files = ObjectFiles();
    // The same seed and number of rounds repeat the same run, as every choice comes from this one
    // generator.
    Damage random(setting("CONTROL_FUZZ_SEED", 1), kPiecesOfObjects);
    int ran = 0;
    for (unsigned round = setting("CONTROL_FUZZ_ROUNDS", 60); round > 0; --round) {
        std::string source = ContentOf(random.oneOf(files));
        for (std::size_t changes = 1 + random.below(3); changes > 0; --changes) random.damage(source);
        SCOPED_TRACE(source);
        // Compiled alone first: a source that gives null ends its round here, and only the others
        // get a control.
        ZVE_OBJECT* object = zveCompile(source);
        zveDestroyObject(object);
        if (!object) continue;
        ++ran;
        const Running running(source);
        // Set before retrieving, because a modal dialog would hold up that call until the timer
        // cancels it.
        SetTimer(running.parent(), 1, 10, CancelDialog);
        running.retrieve({std::int64_t{3}});
        PumpMessages();
        for (const int y : {10, 60, 120, 300}) MouseClick(running.control, 30, y);
        TypeText("1");
        running.send(ZVEM_INSERT_ROW);
        running.send(ZVEM_NEXT_PAGE);
        zveModify(running.control, "zevoform.print.preview=yes");
        PumpMessages();
        zveSendMessage(running.control, ZVEM_SAVE_ROWS, ZVE_SAVED_HTML,
                       reinterpret_cast<LPARAM>(page.c_str()));
    }
    // Without this the test would pass even if every damaged source had been refused and nothing
    // had run.
    EXPECT_GT(ran, 0);
}

}  // namespace
