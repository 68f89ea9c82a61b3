// Objects whose rows answer a question in plain words.
#include "dialogs/datasource/question.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "database/database.h"
#include "dialogs/datasource/new_object.h"
#include "generate/new_object_style.h"
#include "painter/frame/questions.h"
#include "painter/load/data_source.h"
#include "runtime/files/code_library.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/opened_object.h"
#include "tests/painter/program.h"
#include "tests/question_library/script.h"
#include "tests/temporary_folder.h"
#include "win32/testing_choosers.h"

namespace {

constexpr const char* kSection = "database";
constexpr const char* kStaff = "SELECT employee.emp_id, employee.emp_name FROM employee";

QuestionScript& Script() {
    static const std::shared_ptr<void> library = kxvmLoadLibrary(QUESTION_LIBRARY);
    return *reinterpret_cast<QuestionScript* (*)()>(kxvmLibraryFunction(library, "EWTestScript"))();
}

void Configure(const std::string& library, const std::string& dictionary) {
    kxsysProfileSetString(nullptr, kSection, "QuestionLibrary", library);
    kxsysProfileSetString(nullptr, kSection, "lexicon", dictionary);
    Script() = {};
}

std::string Lexicon() {
    return kxsysProfileGetString(nullptr, kSection, "lexicon", "");
}

struct Dictionary {
    Dictionary() { std::ofstream(path) << "words"; }
    TemporaryFolder folder;
    std::string path = folder / "staff words";
};

class Question : public testing::Test {
  protected:
    Question() {
        Configure(QUESTION_LIBRARY, dictionary.path);
        EXPECT_TRUE(kxvmDbConnect(transaction, {.database = SampleDatabase()}));
        opened.app.transaction = &transaction;
        EXPECT_TRUE(pzvOpenSource(
            *opened.painter,
            "release 9;zevoform(units=1 )header(height=20 )detail(height=60 )table("
            "column=(type=long updatewhereclause=yes name=emp_id dbname=\"employee.emp_id\" )"
            "column=(type=char(40) updatewhereclause=yes name=emp_name dbname=\"employee.emp_name\" )"
            "retrieve=\"" +
                std::string(kStaff) +
                "\" language=\"Who works here?\" )column(band=detail name=emp_name id=2 x=\"2\" y=\"0\" "
                "width=\"40\" height=\"15\" ) "));
    }
    ~Question() override { Configure("", ""); }

    bool edit() { return pzvEditDataSource(*opened.painter); }
    const PZV_TABLEDEF& table() const { return opened.painter->object->table; }

    const Dictionary dictionary;
    KX_TRANSACTION transaction;
    OpenedObject opened;
    MessageBoxAnswers boxes;
};

TEST_F(Question, IsAskedAgainAndTakesTheLayoutAlong) {
    const std::string before = Written(*opened.painter);
    Script().typed = {"who earns what", "and when did they come"};
    Script().answers = {{0, "SELECT emp_id, salary FROM employee", "What does each employee earn?"},
                        {0, "SELECT emp_id, salary FROM employee", "Where does \"each\" come from?"}};
    ASSERT_TRUE(edit());
    EXPECT_EQ(Script().calls, (std::vector<std::string>{"DCT=" + dictionary.path + ';', "Who works here?"}));
    EXPECT_EQ(table().language, "What does each employee earn?");
    EXPECT_TRUE(opened.control("salary"));
    EXPECT_FALSE(opened.control("emp_name"));
    const std::string after = Written(*opened.painter);
    ASSERT_TRUE(edit()) << "only the question is another one";
    EXPECT_EQ(Script().calls.back(), "What does each employee earn?");
    EXPECT_EQ(Script().calls.size(), 3u) << "the dictionary is known";
    const std::string saved = Written(*opened.painter);
    ASSERT_TRUE(pzvOpenSource(*opened.painter, saved));
    EXPECT_EQ(table().language, "Where does \"each\" come from?");
    EXPECT_FALSE(edit()) << "the person cancels";
    EXPECT_EQ(Written(*opened.painter), saved);
    EXPECT_TRUE(boxes.shown().empty()) << boxes.shown()[0].text;
}

TEST_F(Question, ChangesInOneStep) {
    const std::string before = Written(*opened.painter);
    Script().answers = {{0, "SELECT emp_id, salary, sex FROM employee", "other"}};
    Script().typed = {"other"};
    ASSERT_TRUE(edit());
    opened.painter->undoStack->Undo();
    EXPECT_EQ(Written(*opened.painter), before);
    EXPECT_FALSE(opened.painter->undoStack->CanUndo());
}

TEST_F(Question, IsAskedUntilAnAnswerCanBeUsed) {
    const std::string before = Written(*opened.painter);
    Script().typed = {"who", "who, then", "all"};
    Script().answers = {{7, "Who is who?"}, {0, kStaff, "all", true}, {0xFFFD, "I give up."}};
    EXPECT_FALSE(edit());
    EXPECT_EQ(Script().calls.back(), "who, then") << "it begins with the last one";
    ASSERT_EQ(boxes.shown().size(), 3u);
    EXPECT_EQ(boxes.shown()[0].text, "Who is who?");
    EXPECT_EQ(boxes.shown()[2].text, "I give up.");
    // The library is no more trusted than whoever else writes an object's SELECT.
    Script().typed = {"dismiss them"};
    Script().answers = {{0, "DELETE FROM employee", "Dismiss all"}};
    EXPECT_FALSE(edit());
    EXPECT_EQ(boxes.shown().size(), 4u);
    EXPECT_EQ(Written(*opened.painter), before);
}

// The person always gets to his data.
TEST_F(Question, LeadsToItsSelectWhereItCannotBeAsked) {
    const std::string relative = std::filesystem::relative(QUESTION_LIBRARY);
    ASSERT_TRUE(std::filesystem::exists(relative));
    const struct {
        std::string library;
        bool refusesDatabase = false;
        std::string reason;
    } cases[] = {{"", false, "isn't installed"},
                 {relative, false, "isn't installed"},
                 {std::string(QUESTION_LIBRARY) + ".missing", false, "isn't installed"},
                 {OTHER_LIBRARY, false, "isn't installed"},
                 {QUESTION_LIBRARY, true, "database connections"},
                 {QUESTION_LIBRARY, false, "Dictionary"}};
    const ChooserAnswers cancelled;
    for (const auto& [library, refuses, reason] : cases) {
        SCOPED_TRACE(library + reason);
        Configure(library, dictionary.path + ".missing");
        Script().refusesDatabase = refuses;
        const std::size_t told = boxes.shown().size();
        bool isSelectShown = false;
        EXPECT_FALSE(During([&] { return edit(); },
                            [&](HWND dialog) {
                                isSelectShown = true;
                                Press(dialog, IDCANCEL);
                            }));
        EXPECT_TRUE(isSelectShown);
        ASSERT_EQ(boxes.shown().size(), told + 1);
        EXPECT_NE(boxes.shown().back().text.find(reason), std::string::npos) << boxes.shown().back().text;
        EXPECT_EQ(Script().open, 0);
    }
}

TEST_F(Question, RemembersTheDictionary) {
    Configure(QUESTION_LIBRARY, "");
    const std::string made = dictionary.folder / "made";
    const ChooserAnswers answers({dictionary.folder / "a;PWD=b", made});
    EXPECT_NE(EwizRefusal(&opened.app, nullptr), 0u) << "that would be two settings";
    EXPECT_EQ(Lexicon(), "");
    EXPECT_EQ(EwizRefusal(&opened.app, nullptr), 0u);
    EXPECT_EQ(Lexicon(), made);
    EXPECT_EQ(Script().open, 2);
    kxvmDbDisconnect(transaction);
    EXPECT_EQ(Script().open, 0) << "it may not use a connection that has ended";
    Configure(QUESTION_LIBRARY, "");
    Script().dictionary = dictionary.path;
    ASSERT_TRUE(kxvmDbConnect(transaction, transaction.login));
    EXPECT_EQ(EwizRefusal(&opened.app, nullptr), 0u);
    EXPECT_EQ(Lexicon(), dictionary.path);
}

// ---- In the program ----

class QuestionInProgram : public ProgramTest {
  protected:
    QuestionInProgram() {
        Configure(QUESTION_LIBRARY, dictionary.path);
        kxdtsSetStandardLogin({.database = SampleDatabase()});
        PZV_OfferQuestions(app);
    }
    ~QuestionInProgram() override { Configure("", ""); }
    void command(unsigned id) const {
        ChooseMenuCommand(app->frameWindow, id);
        PumpMessages();
    }

    const Dictionary dictionary;
    const MessageBoxAnswers boxes;
};

TEST_F(QuestionInProgram, MakesNewObjects) {
    Script().typed = {"Who works here?"};
    Script().answers = {{0, kStaff, "Who are the employees?"}};
    constexpr unsigned kNew = 40001;
    During([&] { command(kNew); },
           [&](HWND dialog) {
               EXPECT_TRUE(IsWindowVisible(GetDlgItem(dialog, new_object::kQuestion)));
               Press(dialog, new_object::kFirstStyle + static_cast<int>(PZV_NEWSTYLE::TABULAR));
               Press(dialog, new_object::kQuestion);
               Picture(dialog, "new_object_from_question");
               Press(dialog, IDOK);
           });
    PumpMessages();
    const PZV_PAINTER* painter = pzvPainterIn(app->mdiClient);
    ASSERT_TRUE(painter);
    EXPECT_EQ(painter->object->table.retrieve, kStaff);
    EXPECT_EQ(painter->object->table.language, "Who are the employees?");
    EXPECT_TRUE(boxes.shown().empty());
    // What was chosen the last time isn't there any more.
    Configure("", "");
    PZV_NEWCHOICE choice;
    EXPECT_TRUE(During([&] { return pzvNewObjectDialog(app->frameWindow, choice); },
                       [](HWND dialog) {
                           EXPECT_FALSE(IsWindowVisible(GetDlgItem(dialog, new_object::kQuestion)));
                           Press(dialog, IDOK);
                       }));
    EXPECT_EQ(choice.source, PZV_NEWCHOICE().source);
}

TEST_F(QuestionInProgram, HasACommandForDictionaryAndQueries) {
    constexpr unsigned kCommand = 40011;
    const auto choose = [&](int button) {
        During([&] { command(kCommand); },
               [&](HWND dialog) {
                   Press(dialog, button);
                   Picture(dialog, "questions");
                   Press(dialog, IDOK);
               });
        PumpMessages();
    };
    choose(questions::kEditor);
    EXPECT_EQ(Script().calls.back(), "* Tables");
    EXPECT_EQ(documents(), 0);
    Script().typed = {"Who works here?"};
    Script().answers = {{0, kStaff}};
    choose(questions::kQuery);
    EXPECT_EQ(documents(), 1);
    EXPECT_TRUE(Script().answers.empty());
    EXPECT_TRUE(boxes.shown().empty()) << boxes.shown()[0].text;
}

}  // namespace
