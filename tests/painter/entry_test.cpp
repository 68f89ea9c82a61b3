// What the host asks of the painter's library beside painters.
#include <cstdlib>

#include "database/database.h"
#include "host/database_session.h"
#include "tests/content.h"
#include "tests/painter/program.h"
#include "win32/whole_file.h"

namespace {

class Entry : public ProgramTest {};

TEST_F(Entry, IsPrintedWithoutAPainter) {
    const std::string path = testing::TempDir() + "entry.pdf";
    const HDC printer = CreatePrinterDC(path);
    // Everything printed below goes into this one job, so the test stops here if the job can't be
    // started.
    ASSERT_GT(StartDoc(printer, {"Entry"}), 0);
    {
        // The block keeps the box count to the missing entry alone: one failed print, one box that
        // names 'gone'.
        const MessageBoxAnswers told;
        EXPECT_FALSE(PZV_PrintLibraryEntry(app, SampleLibrary(), "gone", app->frameWindow, printer));
        ASSERT_EQ(told.shown().size(), 1u);
        EXPECT_NE(told.shown()[0].text.find("Unable to open entry 'gone'"), std::string::npos);
    }
    EXPECT_TRUE(PZV_PrintLibraryEntry(app, SampleLibrary(), "employee_list.srz", app->frameWindow, printer));
    EXPECT_GT(EndDoc(printer), 0);
    DeleteDC(printer);
    // The PDF is converted only after EndDoc has finished the job. A nonzero exit, as when
    // pdftotext isn't installed, ends the test before the text is read.
    ASSERT_EQ(std::system(("pdftotext '" + path + "' '" + path + ".txt'").c_str()), 0);
    const std::string printed = ContentOf(path + ".txt");
    EXPECT_NE(printed.find("All people on the payroll"), std::string::npos) << printed;
}

TEST_F(Entry, OfNoLibraryIsNotBlamedWithAnEarlierFailure) {
    const std::string path = testing::TempDir() + "no_library.kxl";
    ASSERT_TRUE(kxvmWriteWholeFile(path, "a text"));
    ASSERT_FALSE(zveCompile("nonsense"));
    // Copied before PZV_Create runs, which may set an error of its own. Were this text empty, find
    // would return 0 for each box and the loop below would fail.
    const std::string earlier = zveLastError().text;
    const MessageBoxAnswers told;
    EXPECT_FALSE(PZV_Create(0, {"list", path, KXOBJECT_ENTRY, {}, 0}, app));
    // With no box at all the loop would check nothing and pass.
    ASSERT_FALSE(told.shown().empty());
    for (const auto& box : told.shown()) EXPECT_EQ(box.text.find(earlier), std::string::npos) << box.text;
}

TEST_F(Entry, ConnectsToADatabaseThatAsksForNothing) {
    const std::string file = SampleDatabase();
    // Only the bare file of the sample database connects. The others each spoil something: a file
    // that isn't there, a user the database didn't ask for, a host under the reserved name
    // .invalid, which doesn't resolve, and a login with nothing in it.
    const struct {
        KX_DBLOGIN login;
        bool connects;
    } cases[] = {
        {{.database = file}, true},
        {{.database = file + ".gone"}, false},
        {{.database = file, .user = "somebody"}, false},
        {{.kind = "QPSQL", .database = "far", .host = "example.invalid"}, false},
        {{}, false},
    };
    for (const auto& [login, connects] : cases) {
        kxdtsSetStandardLogin(login);
        // Opening has to succeed even where the login fails; just the transaction tells the two
        // apart. Closing clears it, so no case inherits the connection of the one before.
        ASSERT_TRUE(open("employee_list"));
        EXPECT_EQ(app->transaction != nullptr, connects) << login.database;
        EXPECT_TRUE(close());
        EXPECT_FALSE(app->transaction);
    }
}

}  // namespace
