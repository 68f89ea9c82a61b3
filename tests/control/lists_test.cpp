// Cells with a list: what is typed finds its entry, and codes stand for their texts.
#include <map>

#include "control/data/saved_tables.h"
#include "editing.h"
#include "long_work.h"
#include "win32/testing_dialogs.h"

namespace {

// The column holds numbers, so 001, 01 and 1 are one value. The entry whose code is spelled "1",
// as the number is written, gives the name wherever it stands. Without such an entry the first
// equal one does: "Old" for 001 before 01.
TEST(Editing, ANumberHasTheNameOfTheCodeThatIsWrittenAsIt) {
    for (const auto& [values, name] : {std::pair("Old\t001/Former\t01/Own\t1/", "Own"),
                                       {"Own\t1/Former\t01/", "Own"},
                                       {"Old\t001/Former\t01/", "Old"}}) {
        const Running running(
            "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=long name=a "
            "values=\"" +
            std::string(values) +
            "\"))\ndata(1,)column(band=detail id=1 name=a tabsequence=10 x=\"2\" y=\"2\" "
            "height=\"16\" width=\"90\" ddlb.limit=0)");
        GoTo(running, 1, 1);
        EXPECT_EQ(zveGetEditText(running.control), name) << values;
    }
}

TEST(Editing, AListFiltersAsOneTypesAndTakesNothingElse) {
    const Running running(kSmall);
    running.send(ZVEM_INSERT_ROW);
    GoTo(running, 1, 2);
    // "gre" begins Green and is also within Dark green. Tab takes the entry that begins with it.
    TypeText("gre");
    KeyPress(VK_TAB);
    EXPECT_EQ(running.text(1, 2), "G") << "a beginning is nearer";
    GoTo(running, 1, 2);
    // Selects what the field has, so that the next letters replace it.
    KeyPress('A', MK_CONTROL);
    TypeText("gre");
    // From Green, the best one, Down goes on to Dark green, whose code is D.
    KeyPress(VK_DOWN);
    KeyPress(VK_RETURN);
    EXPECT_EQ(running.text(1, 2), "D");
    // Nothing in the list fits "blue", so accepting it below fails with a negative result. The
    // handler answers the notice about a dialog with action code 1.
    Running::heard = [&](int code) {
        if (code == ZVEN_OWN_DIALOG) zveSetActionCode(running.control, 1);
    };
    KeyPress('A', MK_CONTROL);
    TypeText("blue");
    EXPECT_LT(running.send(ZVEM_ACCEPT_EDIT), 0);
    // Gives up the refused text; after that there is nothing left to object to.
    KeyPress(VK_ESCAPE);
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);

    zveClearValues(running.control, 2);
    // A slash ends an entry in the values, so one within a text is written twice there: Blue/Grey
    // comes back as Blue//Grey.
    zveSetValue(running.control, 2, 1, "Blue/Grey\tB");
    EXPECT_EQ(zveDescribe(running.control, "kind.values"), "Blue//Grey\tB/");
    // The field is still the one from before the list was changed, and has to find the new entry.
    KeyPress('A', MK_CONTROL);
    TypeText("blue");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 2), "B");
}

// R and G are both called Aaa here. Whoever looks for the marked line by its text alone finds R,
// and would change a cell that has G without anybody's choice.
TEST(Editing, AListMarksTheValueAmongEqualTextsAndFindsAnyLetter) {
    std::string source = kSmall;
    const std::string_view list = "Red	R/Green	G/";
    // Needs kSmall to contain the list exactly as written above: replace() throws if find() comes
    // back with npos.
    source.replace(source.find(list), list.size(), "Aaa	R/Aaa	G/Österreich AG	O/");
    const Running running(source);
    const long row = running.send(ZVEM_INSERT_ROW);
    zveSetItemString(running.control, row, 2, "G");
    GoTo(running, row, 2);
    // F4 opens the list and Enter takes the marked line, which has to be the second Aaa.
    KeyPress(VK_F4);
    KeyPress(VK_RETURN);
    EXPECT_EQ(running.text(row, 2), "G");
    KeyPress('A', MK_CONTROL);
    TypeText("aa");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(row, 2), "G") << "the cell keeps its own of several with one name";
    KeyPress('A', MK_CONTROL);
    // A small ö has to find the capital one of Österreich.
    TypeText("öst");
    KeyPress(VK_RETURN);
    EXPECT_EQ(running.text(row, 2), "O");
}

// In place of what is there.
void TypeIntoFirst(const Running& running, std::string_view typed) {
    GoTo(running, 1, 1);
    KeyPress('A', MK_CONTROL);
    TypeText(typed);
    // This helper suits texts that the cell takes; a refused one fails here already.
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
}

// The names are chosen to contain the codes of others: "at" is in United States, which stands
// before Austria, "de" is in Sweden and begins Denmark, "se" begins the second word of New
// Sealand. M and m are two codes that differ in nothing but their case, while "us" still finds US.
// "AU" is no code, so it counts as the beginning of Austria.
TEST(Editing, AWholeCodeIsMeantBeforeNamesThatHaveItWithin) {
    const std::string before =
        "release 9;\nzevoform(units=1) detail(height=20)\n"
        "table(column=(type=char(2) name=country values=\"United States\tUS/Sweden\tSE/"
        "Austria\tAT/Denmark\tDK/Germany\tDE/New Sealand\tNZ/minute\tm/Month\tM/\"))\n"
        "column(band=detail id=1 name=country tabsequence=10 x=\"0\" y=\"0\" "
        "height=\"16\" width=\"100\" ";
    // The first style takes entries of the list, the second other texts as well. A code comes
    // first in both.
    for (const char* style : {"ddlb.required=yes", "ddlb.allowedit=yes"}) {
        const Running running(before + style + ")\ndata(\"\")");
        for (const auto& [typed, code] : {std::pair("AT", "AT"),
                                          {"DE", "DE"},
                                          {"SE", "SE"},
                                          {"M", "M"},
                                          {"m", "m"},
                                          {"AU", "AT"},
                                          {"us", "US"}}) {
            SCOPED_TRACE(std::string(style) + ": " + typed);
            TypeIntoFirst(running, typed);
            EXPECT_EQ(running.text(1, 1), code);
        }
    }
}

TEST(Editing, ABlankGoesOnWithTheWordAlsoWhereThatIsWhatTheCellHad) {
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=20)\n"
        "table(column=(type=long name=menu values=\"Table\t1/Table set\t2/\"))\n"
        "column(band=detail id=1 name=menu tabsequence=10 x=\"0\" y=\"0\" height=\"16\" width=\"100\" "
        "ddlb.allowedit=no)\ndata(1)");
    // The cell holds 1 and shows "Table". After five letters the field reads as it did before
    // typing, and the blank then has to go on with the word instead of counting as a first key,
    // which would drop down the list. The whole text means 2.
    GoTo(running, 1, 1);
    TypeText("Table set");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 1), "2");
}

// Who sees an entry marked goes on without another look.
TEST(Editing, AListMarksWhatTheCellTakes) {
    // Builds a report with one cell. Its first argument is the yes or no of ddlb.allowedit, its
    // second what the cell holds at first. The entries include two named Roll, one without a code,
    // Malta, whose text is its value, and None, whose code stands for null.
    const auto object = [](const char* style, const char* value) {
        return std::string(
                   "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=char(20) name=code "
                   "values=\"Disco\t00024/Scone\t00136/Roll\t7/Roll\t8/Malta/Free\t000/"
                   "None\tnull!/\"))\n"
                   "column(band=detail id=1 name=code tabsequence=10 x=\"0\" y=\"0\" height=\"16\" "
                   "width=\"100\" ddlb.allowedit=") +
               style + ")\ndata(\"" + value + "\")";
    };
    // What is marked while typing and what Tab stores have to agree. Where others are allowed,
    // "Mal" stays as typed, since Malta has no code; where they aren't, it means Malta. "Roll"
    // over 8 keeps 8 although 7 comes first. "136" finds 00136 without its zeros, but "0136", with
    // some of them, is a text of its own. "0" is the number of code 000. Null reads as an empty
    // text.
    const struct {
        const char *allowsOthers, *before, *typed, *marked, *value;
    } cases[] = {{"yes", "", "sco", "Scone", "00136"},   {"yes", "Sco", "Sco", "", "Sco"},
                 {"yes", "", "Mal", "", "Mal"},          {"no", "", "Mal", "Malta", "Malta"},
                 {"yes", "", "isc", "", "isc"},          {"yes", "", "001", "", "001"},
                 {"yes", "x", "No", "None", ""},         {"yes", "", "scone", "Scone", "00136"},
                 {"yes", "", "00136", "Scone", "00136"}, {"no", "", "Sco", "Scone", "00136"},
                 {"no", "Sco", "Sco", "Scone", "00136"}, {"no", "8", "Roll", "Roll", "8"},
                 {"yes", "8", "Roll", "Roll", "8"},      {"yes", "", "136", "Scone", "00136"},
                 {"yes", "", "0136", "", "0136"},        {"yes", "", "36", "", "36"},
                 {"yes", "", "0", "Free", "000"}};
    for (const auto& [allowsOthers, before, typed, marked, value] : cases) {
        SCOPED_TRACE(std::string(typed) + " over " + before + ", others: " + allowsOthers);
        const Running running(object(allowsOthers, before));
        GoTo(running, 1, 1);
        TypeText(typed);
        // Looks before Tab, because leaving the cell ends the typing.
        EXPECT_EQ(MarkedInList(running.control), marked);
        KeyPress(VK_TAB);
        EXPECT_EQ(running.text(1, 1), value);
    }
    // The cell begins with "Sco", which isn't in the list, and others are allowed. "scox" means no
    // entry until Backspace makes it "sco" and so Scone. The last way types a letter and takes it
    // back, and then the old text has to stay though it is the beginning of Scone.
    const struct {
        const char* typed;
        std::vector<int> keys;
        const char* value;
    } ways[] = {{"isc", {VK_DOWN}, "00024"},  // the best one comes first
                {"scox", {VK_BACK}, "00136"},
                {"sco", {VK_F4}, "00136"},
                {"sco", {VK_RETURN}, "00136"},
                {"", {VK_END, 'X', VK_BACK}, "Sco"}};  // nothing has changed
    for (const auto& [typed, keys, value] : ways) {
        SCOPED_TRACE(typed);
        const Running running(object("yes", "Sco"));
        GoTo(running, 1, 1);
        TypeText(typed);
        for (const int key : keys) KeyPress(key);
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 1), value);
    }
    const Running running(object("yes", ""));
    GoTo(running, 1, 1);
    TypeText("sco");
    // Changing a property of the edit style in the middle of a word makes a new field, and the
    // entry has to be marked there too.
    zveModify(running.control, "code.ddlb.limit=9");
    EXPECT_EQ(MarkedInList(running.control), "Scone") << "a new field goes on with what was typed";
}

TEST(Editing, HalfANameFromAnotherReportIsNoCode) {
    // The report is tried with both values of processing, and the results are the same.
    for (const char* processing : {"0", "1"}) {
        const Running running(
            std::string("release 9;\nzevoform(units=1 processing=") + processing +
            ")\ndetail(height=20)\ntable(column=(type=char(9) name=dept))\ndata(\"\")\n"
            "column(band=detail id=1 name=dept tabsequence=10 x=\"0\" y=\"0\" width=\"200\" "
            "height=\"16\" ddzv.name=dd_departments ddzv.displaycolumn=dept_name "
            "ddzv.datacolumn=dept_id ddzv.allowedit=yes)\n");
        GoTo(running, 1, 1);
        // "Sal" begins Sales and stores its code, 500. No department begins with "Salt", so it is
        // stored as typed, which ddzv.allowedit permits.
        for (const auto& [typed, value] : {std::pair("Sal", "500"), {"Salt", "Salt"}}) {
            KeyPress('A', MK_CONTROL);
            TypeText(typed);
            EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
            EXPECT_EQ(running.text(1, 1), value);
        }
        // Now the displayed column is also the stored one. There is no code behind the name, so
        // "Sal" is a text like others and isn't completed to Sales.
        ASSERT_EQ(zveModify(running.control, "dept.ddzv.datacolumn=dept_name"), "");
        KeyPress('A', MK_CONTROL);
        TypeText("Sal");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 1), "Sal") << "people see what is stored";
    }
}

// Three departments are in Lyon: the list has 800, then 100 and 500.
TEST(Editing, ANameOfSeveralMeansNoneOfThemUntilOneIsChosen) {
    // For the way that types several times in one cell: the next letters replace what is there.
    const auto again = [] { KeyPress('A', MK_CONTROL); };
    // An empty value means that accepting is refused and the cell stays null. isTold is separate
    // from it, because some ways run into the message first and choose an entry afterwards.
    const struct {
        const char* name;
        std::function<void()> act;
        const char* value;
        bool isTold = false;
    } ways[] = {
        {"the name", [] { TypeText("Lyon"); }, "", true},
        {"in small letters", [] { TypeText("lyon"); }, "", true},
        {"half of it", [] { TypeText("ly"); }, "", true},
        {"Enter", [] { TypeText("Lyon"), KeyPress(VK_RETURN); }, "", true},
        {"the list closed", [] { TypeText("Lyon"), KeyPress(VK_F4); }, "", true},
        {"a name that one has", [] { TypeText("porto"); }, "400"},
        {"a code", [] { TypeText("500"); }, "500"},
        {"the first one", [] { TypeText("Lyon"), KeyPress(VK_DOWN); }, "800"},
        {"the next one", [] { TypeText("ly"), KeyPress(VK_DOWN), KeyPress(VK_DOWN); }, "100"},
        {"chosen after all",
         [] { TypeText("Lyon"), KeyPress(VK_TAB), KeyPress(VK_F4), KeyPress(VK_DOWN), KeyPress(VK_RETURN); },
         "800", true},
        {"by the arrow",
         [] {
             // The commas keep the order of the keys. Tab is refused with the message. The first
             // Down then does what F4 does in the way above, it opens the list, and the second one
             // marks the first entry, 800.
             TypeText("Lyon"), KeyPress(VK_TAB), KeyPress(VK_DOWN), KeyPress(VK_DOWN), KeyPress(VK_RETURN);
         },
         "800", true},
        {"its own, typed again",
         [&] {
             // Two times Down takes 100, the second of the three. Tab and Shift+Tab leave the cell
             // and come back, so that 100 is stored. Typing "ly" or "Lyon" again then means the
             // cell's own entry, and nobody is asked.
             TypeText("ly"), KeyPress(VK_DOWN), KeyPress(VK_DOWN), KeyPress(VK_TAB),
                 KeyPress(VK_TAB, MK_SHIFT);
             again(), TypeText("ly"), KeyPress(VK_TAB), KeyPress(VK_TAB, MK_SHIFT);
             again(), TypeText("Lyon");
         },
         "100"},
    };
    // Where others are allowed and the column takes text, "Lyon" could be stored as it is. It is
    // refused there too, as it is the name of entries with codes.
    for (const char* type : {"long", "char(20)"})
        for (const char* takesOthers : {"yes", "no"})
            for (const auto& [name, act, value, isTold] : ways) {
                SCOPED_TRACE(std::string(name) + ", " + type + ", others: " + takesOthers);
                const Running running(
                    "release 9;\nzevoform(units=1)\ndetail(height=20)\ntable(column=(type=" +
                    std::string(type) +
                    " name=dept) column=(type=long name=n))\ndata(null,1)\n"
                    "column(band=detail id=1 name=dept tabsequence=10 x=\"0\" y=\"0\" width=\"200\" "
                    "height=\"16\" ddzv.name=department_grid ddzv.displaycolumn=location "
                    "ddzv.datacolumn=dept_id ddzv.allowedit=" +
                    takesOthers +
                    ")\ncolumn(band=detail id=2 name=n tabsequence=20 x=\"210\" y=\"0\" width=\"50\" "
                    "height=\"16\")\n");
                // Has to exist before the keys are pressed, since Tab may already bring up a
                // message.
                const MessageBoxAnswers boxes;
                GoTo(running, 1, 1);
                act();
                // !*value is true for the empty text, so accepting has to fail exactly in the ways
                // that expect no value.
                EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT) < 0, !*value);
                EXPECT_EQ(running.text(1, 1), value);
                // Covers both directions: a message where one is due, and none where the choice
                // was clear.
                ASSERT_EQ(!boxes.shown().empty(), isTold);
                if (!isTold) continue;
                // Compared from the second letter on, as the name may begin with a capital or a
                // small one. After "ly" the message has the whole name too.
                EXPECT_TRUE(boxes.shown()[0].text.ends_with(
                    "yon\" stands for several values of dept. Choose one from the list."))
                    << boxes.shown()[0].text;
            }
}

TEST(Editing, HalfANameMeansTheFirstOneInTheList) {
    // "7" begins 7 Dwarfs, whose code is 9, and is also the code of Olga Petersen. A list that
    // requires an entry goes by the name and takes 9; one that allows others goes by the code and
    // takes 7.
    for (const auto& [style, seven] : {std::pair("required=yes", "9"), {"allowedit=yes", "7"}}) {
        SCOPED_TRACE(style);
        const Running running(
            "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=long name=customer "
            "values=\"Anna Berg\t3/Olga Petersen\t7/Olga Nowak\t8/7 Dwarfs\t9/\"))\n"
            "column(band=detail id=1 name=customer tabsequence=10 x=\"0\" y=\"0\" height=\"16\" "
            "width=\"100\" "
            "ddlb." +
            std::string(style) + ")\ndata(null )");
        const MessageBoxAnswers told;
        // "Olga" begins two names, and 7 comes before 8 in the list. Unlike a name that several
        // entries have in full, half a name needs no choice.
        for (const auto& [typed, customer] : {std::pair("Olga", "7"), {"anna b", "3"}, {"7", seven}}) {
            TypeIntoFirst(running, typed);
            EXPECT_EQ(running.text(1, 1), customer);
        }
    }
}

// Whoever looks into the list means this row, and goes on with Tab to its next column.
TEST(Editing, EnterStaysInTheRowOfALineThatWasChosen) {
    // The second loop tries the cell with its list closed, for 0, and opened before typing, for
    // VK_F4.
    for (const char* style : {"required=yes", "allowedit=yes"})
        for (const int opens : {0, VK_F4}) {
            SCOPED_TRACE(style + std::to_string(opens));
            const Running running(
                "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=long name=article "
                "values=\"Leek\t3/White cabbage\t7/White beans\t8/\") column=(type=long name=pieces))\n"
                "column(band=detail id=1 name=article tabsequence=10 x=\"0\" y=\"0\" height=\"16\" "
                "width=\"100\" ddlb." +
                std::string(style) +
                ")\ncolumn(band=detail id=2 name=pieces tabsequence=20 x=\"100\" y=\"0\" height=\"16\" "
                "width=\"50\")\ndata(null,1,null,2 )");
            GoTo(running, 1, 1);
            if (opens) KeyPress(opens);
            TypeText("Whi");
            // "Whi" marks White cabbage, the first that fits. Down goes on to White beans, code 8,
            // and that makes it a chosen line.
            KeyPress(VK_DOWN);
            KeyPress(VK_RETURN);
            // If Enter had gone down to row 2, Tab would lead to the pieces of that row, and the 5
            // would replace its 2: "8 1 5" instead of "8 5 2".
            KeyPress(VK_TAB);
            TypeText("5");
            EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
            EXPECT_EQ(running.text(1, 1) + ' ' + running.text(1, 2) + ' ' + running.text(2, 2), "8 5 2");
        }
}

// Who reads from paper sees neither the list nor the cursor.
TEST(Editing, EnterLeadsOnFromEachNameThatIsTyped) {
    // The beginnings of the two kinds of list: entries written in the column, and rows of another
    // report. The cases add to them whether others are allowed.
    const std::string entries = "ddlb.limit=0 ", report =
                                                     "ddzv.name=dd_departments ddzv.displaycolumn=dept_name "
                                                     "ddzv.datacolumn=dept_id ";
    // One value for each of four rows, either nothing or Sales in all of them. With the second,
    // typing Sales changes nothing, and Enter has to go on all the same.
    const std::string empty = R"("","","","")", sales = R"("500","500","500","500")";
    const struct {
        const char* name;
        std::string style, before;
        int opens;
    } cases[] = {{"entries", entries, empty, 0},
                 {"that all cells have", entries, sales, 0},
                 {"entries or others", entries + "ddlb.allowedit=yes", sales, 0},
                 {"a report", report, empty, 0},
                 {"a report or others", report + "ddzv.allowedit=yes", sales, 0},
                 {"a list that always shows", entries + "ddlb.showlist=yes", empty, 0},
                 {"a list that was opened", entries, sales, VK_F4}};
    for (const auto& [name, style, before, opens] : cases) {
        SCOPED_TRACE(name);
        // The entries are in the column for the cases with a report too. Both lists need the same
        // codes for these names, as the cases share one result.
        const Running running(
            "release 9;\nzevoform(units=1)\ndetail(height=20)\n"
            "table(column=(type=char(9) name=dept "
            "values=\"Sales\t500/Finance\t700/Research\t100/\"))\ndata(" +
            before +
            ")\ncolumn(band=detail id=1 name=dept tabsequence=10 x=\"0\" y=\"2\" width=\"200\" "
            "height=\"16\" " +
            style + ")\n");
        GoTo(running, 1, 1);
        if (opens) KeyPress(opens);
        // Nothing is selected by hand between the names: Enter goes to the next row, where typing
        // replaces what the cell has. "fin" means Finance, 700; "S" means Sales, 500; "Rese" means
        // Research, 100. No arrow key is used, so even a list that was opened doesn't hold Enter
        // in its row.
        for (const char* typed : {"fin", "Sales", "S", "Rese"}) {
            TypeText(typed);
            KeyPress(VK_RETURN);
        }
        std::string all;
        for (long row = 1; row <= 4; ++row) all += running.text(row, 1) + ' ';
        // Names that ended up in one cell, or skipped a row, would show here as a missing or
        // repeated code.
        EXPECT_EQ(all, "700 500 500 100 ");
    }
}

// Also after one that the cell has already.
TEST(Editing, EnterLeadsDownAColumnAfterEachNameOfAListThatTakesOthers) {
    // In the second round the cells have Choir already. Its second and fourth row get the same
    // name again, which is no change, and still the next name has to go one row further down.
    for (const char* before : {"\"\",\"\",\"\",\"\"", R"("Choir","Choir","Choir","Choir")"}) {
        SCOPED_TRACE(before);
        const Running running(
            "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=char(20) name=team "
            "values=\"Choir\tChoir/Dance\tDance/\"))\n"
            "column(band=detail id=1 name=team tabsequence=10 x=\"0\" y=\"0\" height=\"16\" width=\"100\" "
            "ddlb.allowedit=yes)\ndata(" +
            std::string(before) + ",)");
        GoTo(running, 1, 1);
        // Other is no entry. The list takes others, so it is stored as typed, between two names
        // that are entries.
        const std::vector<std::string> names{"Dance", "Choir", "Other", "Choir"};
        for (const std::string& name : names) {
            TypeText(name);
            KeyPress(VK_RETURN);
        }
        // The cell of the last name may still be in the field, so it is accepted before the rows
        // are read.
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        for (int row = 1; row <= 4; ++row)
            EXPECT_EQ(running.text(row, 1), names[static_cast<std::size_t>(row) - 1]);
    }
}

TEST(Editing, AListTakesNoEntryThatNobodyMeant) {
    // The style both requires an entry and allows others to be typed. The column is a number, so a
    // text without an entry can't be stored as it is.
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=long name=customer "
        "values=\"Anna Berg\t3/Olga Petersen\t7/\"))\n"
        "column(band=detail id=1 name=customer tabsequence=10 x=\"0\" y=\"0\" height=\"16\" width=\"100\" "
        "ddlb.required=yes ddlb.allowedit=yes)\ndata(7 )");
    const MessageBoxAnswers told;
    GoTo(running, 1, 1);
    // Nothing at all means no entry, and "e" is within both names but begins neither. Taking the
    // first one that contains it would change the customer to 3 unasked. Both are refused, and the
    // cell keeps 7.
    for (const char* typed : {"", "e"}) {
        SCOPED_TRACE(typed);
        KeyPress('A', MK_CONTROL);
        KeyPress(VK_DELETE);
        TypeText(typed);
        KeyPress(VK_RETURN);
        EXPECT_EQ(running.text(1, 1), "7");
    }
    // One message for each of the two attempts.
    EXPECT_EQ(told.shown().size(), 2u);

    TypeText("Anna");
    // The focus leaves in the middle of a word and comes back. If the field selected its text on
    // return, the blank would replace "Anna" instead of going on behind it.
    SetFocus(running.parent());  // as for a dialog
    SetFocus(running.control);
    TypeText(" ");
    EXPECT_EQ(zveGetEditText(running.control), "Anna ");
}

TEST(Editing, AnEmptyTextOfAListIsAValueOfNewRows) {
    // The second round puts an entry with an empty text and an empty code in front of Red. The
    // numbers are the modified rows expected at the end.
    for (const auto& [entry, changed] : {std::pair("", 0), std::pair("\t/", 1)}) {
        const Running running(
            "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=char(9) name=color "
            "values=\"" +
            std::string(entry) +
            "Red\tR/\"))\ncolumn(band=detail id=1 name=color tabsequence=10 x=\"0\" y=\"0\" height=\"16\" "
            "width=\"100\" ddlb.allowedit=yes)");
        running.send(ZVEM_INSERT_ROW);
        GoTo(running, 1, 1);
        TypeText("Red");
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 1), "R");
        KeyPress('A', MK_CONTROL);
        // Cuts the selected text, so that the field is empty.
        KeyPress('X', MK_CONTROL);
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(running.text(1, 1), "");
        // The cell reads as empty in both rounds, so only this count tells them apart. Without the
        // entry the new row is back at what it began with and counts as unmodified. With it, the
        // emptiness is a value that was chosen.
        EXPECT_EQ(running.send(ZVEM_MODIFIED_COUNT), changed);
    }
}

TEST(Editing, HalfAWordMeansItsEntryHoweverOneGoesOn) {
    // F4 does both, depending on whether the list is open, so two calls in a row close and open
    // it.
    const auto openOrClose = [] { KeyPress(VK_F4); };
    // The cell begins with G. "re" begins Red and is within Green, so its value is R, whichever
    // way the typing ends. "x" means nothing: with the list open, Down goes to the first entry, R;
    // without that the cell keeps G.
    const struct {
        const char* name;
        std::function<void(const Running& running)> act;
        const char* value;
    } cases[] = {
        {"a click elsewhere",
         [](const Running& running) { TypeText("re"), MouseClick(running.control, 20, 30); }, "R"},
        {"the list closed", [&](const Running&) { TypeText("re"), openOrClose(); }, "R"},
        {"the list closed and opened", [&](const Running&) { TypeText("re"), openOrClose(), openOrClose(); },
         "R"},
        {"after another entry",
         [&](const Running&) { openOrClose(), KeyPress(VK_DOWN), KeyPress(VK_DOWN), TypeText("re"); }, "R"},
        {"the first one below a word that means none",
         [&](const Running&) { TypeText("x"), openOrClose(), KeyPress(VK_DOWN); }, "R"},
        {"a word that means none", [&](const Running&) { TypeText("x"), openOrClose(); }, "G"},
        {"a look at another window, and on",
         [](const Running& running) {
             // The word is finished after the focus was elsewhere. "dark" and " green" have to
             // become one text, with the blank between them, to mean D.
             TypeText("dark"), SetFocus(running.parent()), SetFocus(running.control), TypeText(" green");
         },
         "D"},
    };
    for (const auto& [name, act, value] : cases) {
        SCOPED_TRACE(name);
        const Running running(kSmall);
        running.send(ZVEM_INSERT_ROW);
        zveSetItemString(running.control, 1, 2, "G");
        // Set up before act(), as a click elsewhere or a closed list can end the typing and bring
        // up the message itself.
        const MessageBoxAnswers told;
        GoTo(running, 1, 2);
        act(running);
        running.send(ZVEM_ACCEPT_EDIT);
        EXPECT_EQ(running.text(1, 2), value);
        // G stays in exactly one case, the word that means none, and that is also the one with a
        // message.
        EXPECT_EQ(told.shown().size(), *value == 'G' ? 1u : 0u);
    }
}

TEST(Editing, ANewRowBeginsWithItsInitialValuesAndAListInItsOrder) {
    const Running running("employee_list");
    running.retrieve();
    const long added = running.send(ZVEM_INSERT_ROW, 0);
    // Nobody typed this; it comes from the column's initial value.
    EXPECT_EQ(running.text(added, 3), "A");
    // Compared inside the report, so that the test needs no date format. True reads as "1".
    EXPECT_EQ(zveDescribe(running.control, "evaluate('hire_date = today()', " + std::to_string(added) + ")"),
              "1");
    // Asks for the window of the list behind column 4. The list isn't dropped down for that.
    const auto list = reinterpret_cast<HWND>(zveSendMessage(running.control, ZVEM_CHILD, 4, 0));
    std::string first;
    zveGetItemString(list, 1, zveFindColumnRef(list, "dept_name"), &first);
    EXPECT_EQ(first, "Engineering");
}

// The list opens by a click on the text, which is then as good as chosen: a letter begins another one.
TEST(Editing, WhatIsTypedIntoAClickedListReplacesItsText) {
    const Running running(kSmall);
    running.send(ZVEM_INSERT_ROW, 0);
    zveSetItemString(running.control, 1, 2, "R");
    GoTo(running, 1, 2);
    // The click goes to the edit field and not to the control, so its coordinates count from the
    // corner of the field.
    const HWND field = reinterpret_cast<HWND>(running.send(ZVEM_EDITOR));
    MouseClick(field, 40, 5);
    TypeText("Gr");
    // With a mere cursor at the place of the click, "Gr" would have been put into "Red" and not in
    // its place.
    EXPECT_EQ(zveGetEditText(running.control), "Gr");
}

TEST(Editing, AnEntryOfAListMayBeLongerThanWhatOneMayType) {
    const Running running(kShown);
    GoTo(running, 2, 2);
    KeyPress('A', MK_CONTROL);
    // Three letters are typed. Down has the list put in all ten of "Dark green", and Tab stores
    // its code.
    TypeText("dar");
    KeyPress(VK_DOWN);
    EXPECT_EQ(zveGetEditText(running.control), "Dark green");
    KeyPress(VK_TAB);
    EXPECT_EQ(running.text(2, 2), "D");
}

TEST(Editing, ACodeIsAsGoodAsItsText) {
    // The code table belongs to a plain edit field here, without a list to drop down, and
    // validatecode limits it to the entries.
    const Running running(R"source(release 9;
zevoform(units=1) detail(height=20)
table(column=(type=char(1) name=kind values="Dark green	D/Red	R/"))
column(band=detail id=1 name=kind tabsequence=10 x="0" y="0" height="16" width="100" edit.codetable=yes edit.validatecode=yes)
data("D"))source");
    GoTo(running, 1, 1);
    KeyPress('A', MK_CONTROL);
    TypeText("R");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    // The code was typed, but after accepting the field shows the text that stands for it.
    EXPECT_EQ(zveGetEditText(running.control), "Red");
}

// New objects take as many letters as the column.
TEST(Editing, ANameMayBeLongerThanTheCodesOfItsColumn) {
    // Each style ends with the name of its edit style, so that ".limit=1" appended below becomes
    // edit.limit or ddlb.limit.
    for (const char* style : {"edit.codetable=yes edit", "ddlb.allowedit=yes ddlb"}) {
        SCOPED_TRACE(style);
        const Running running(std::string(R"source(release 9;
zevoform(units=1) detail(height=20)
table(column=(type=char(1) name=state values="Open	O/Closed	C/"))
column(band=detail id=1 name=state tabsequence=10 x="0" y="0" height="16" width="100" )source") +
                              style + ".limit=1)\ndata(\"O\")");
        // Returns the result of accepting instead of checking it, since one of the texts has to be
        // refused.
        const auto type = [&](const char* text) {
            GoTo(running, 1, 1);
            KeyPress('A', MK_CONTROL);
            TypeText(text);
            return running.send(ZVEM_ACCEPT_EDIT);
        };
        // Six letters, although the limit and the column have room for one. A field that stopped
        // after the first letter would have "c" and could no longer tell what was meant.
        EXPECT_EQ(type("closed"), 0);
        EXPECT_EQ(running.text(1, 1), "C");
        const MessageBoxAnswers told;
        // Sold is no entry, and as a text of its own it doesn't fit into char(1). It is refused
        // with one message, and C from before stays.
        EXPECT_LT(type("Sold"), 0);
        ASSERT_EQ(told.shown().size(), 1u);
        EXPECT_EQ(running.text(1, 1), "C");
    }
}

// Capitals count in no language.
TEST(Editing, ATextMeansItsCodeHoweverItsLettersAreWritten) {
    // Tried in an edit field with a code table and in a list, which have to agree on this.
    for (const char* style : {"edit.codetable=yes edit.validatecode=yes", "ddlb.allowedit=yes"}) {
        const Running running(std::string(R"source(release 9;
zevoform(units=1) detail(height=20)
table(column=(type=char(20) name=land values="Österreich	AT/İstanbul	IS/Işık	IK/"))
column(band=detail id=1 name=land tabsequence=10 x="0" y="0" height="16" width="100" )source") +
                              style + ")\ndata(\"AT\")");
        for (const auto& [typed, code] : std::map<std::string, std::string>{
                 {"österreich", "AT"}, {"istanbul", "IS"}, {"ışık", "IK"}, {"IŞIK", "IK"}}) {
            TypeIntoFirst(running, typed);
            EXPECT_EQ(running.text(1, 1), code) << typed << ' ' << style;
        }
    }
}

TEST(Editing, AccentsMayBeLeftOutWhereNoEntryHasTheVeryLetters) {
    // Holds pairs that differ by accents alone: Peña and Pena, José and Josè, Núria and the
    // beginning of Nuria Gómez. Ł is special, as Unicode doesn't take it apart into an L and an
    // accent.
    const std::string people =
        "Núria\t3/Nuria Gómez\t4/García Pérez\t5/Peña\t6/Pena\t7/Łukasz\t8/Galván\t9/Álvaro\t10/Muñoz\t11/"
        "José\t12/Josè\t13/";
    // The very letters come first: "nur" means Nuria Gómez, 4, though Núria stands above it, and
    // "pena" means 7, not 6. "Nuria" is the whole of Núria without its accent, which is nearer
    // than the beginning of a longer name. "jose" fits two equally well and takes the first.
    // "alva" begins Álvaro and is merely within Galván.
    const struct {
        std::string type, values, typed, marked, value;
        // The last cases are about this. Häll has no code, so where others are allowed "Hall" may
        // be another place and stays as typed; where they aren't, it can only mean Häll.
        const char* takesOthers = "yes";
    } cases[] = {{"long", people, "Nuria", "Núria", "3"},
                 {"long", people, "nur", "Nuria Gómez", "4"},
                 {"long", people, "García Perez", "García Pérez", "5"},
                 {"long", people, "pena", "Pena", "7"},
                 {"long", people, "peña", "Peña", "6"},
                 {"long", people, "LUKASZ", "Łukasz", "8"},
                 {"long", people, "alva", "Álvaro", "10"},
                 {"long", people, "muno", "Muñoz", "11"},
                 {"long", people, "jose", "José", "12"},
                 {"char(20)", people, "Nuria", "Núria", "3"},
                 {"char(20)", "Häll/Mora/", "Hall", "Häll", "Häll", "no"},
                 {"char(20)", "Häll/Mora/", "Hall", "", "Hall"},
                 {"char(20)", "Häll/Mora/", "Möra", "", "Möra"}};
    for (const auto& [type, values, typed, marked, value, takesOthers] : cases) {
        SCOPED_TRACE(typed + " into " + type + ", others: " + takesOthers);
        const Running running("release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=" + type +
                              " name=who values=\"" + values +
                              "\"))\ncolumn(band=detail id=1 name=who tabsequence=10 x=\"0\" y=\"0\" "
                              "height=\"16\" width=\"100\" ddlb.allowedit=" +
                              takesOthers + ")\ndata(null )");
        GoTo(running, 1, 1);
        TypeText(typed);
        // Has to be read before Tab leaves the cell. Where nothing is marked, the text below has
        // to be stored as it was typed.
        EXPECT_EQ(MarkedInList(running.control), marked);
        const MessageBoxAnswers told;
        KeyPress(VK_TAB);
        EXPECT_EQ(running.text(1, 1), value);
    }
}

// Servers send a decimal with all its places.
TEST(Editing, CodesStandForNumbersHoweverExact) {
    // The codes are 19 and 9.5, but the data have 19.00 and 9.50, with the two places of the
    // column. Comparing them as texts would find no entry for either row.
    const std::string before = R"source(release 9;
zevoform(units=1) detail(height=20)
table(column=(type=decimal(2) name=rate values="Full	19/Half	9.5/") column=(type=char(5) name=other))
column(band=detail id=1 name=rate tabsequence=10 x="0" y="0" height="16" width="100" )source",
                      behind =
                          ")\ncolumn(band=detail id=2 name=other tabsequence=20 x=\"110\" y=\"0\" "
                          "height=\"16\" width=\"50\")\ndata(19.00,\"\",9.50,\"\")";
    // Three ways to show a code by its text: a list, a code table in an edit field, and one in a
    // mask with a spin control. The mask has room for two digits, yet the texts are shown in full.
    for (const char* style : {"ddlb.required=yes", "edit.codetable=yes edit.validatecode=yes",
                              "editmask.mask=\"##\" editmask.codetable=yes editmask.spin=yes"}) {
        SCOPED_TRACE(style);
        const Running running(before + style + behind);
        GoTo(running, 1, 1);
        EXPECT_EQ(zveGetEditText(running.control), "Full");
        // Copies "Full" from row 1 and pastes it over "Half" in row 2. What is pasted is the text
        // and not the number, so accepting it has to find the code again.
        KeyPress('A', MK_CONTROL);
        KeyPress('C', MK_CONTROL);
        GoTo(running, 2, 1);
        EXPECT_EQ(zveGetEditText(running.control), "Half");
        KeyPress('A', MK_CONTROL);
        KeyPress('V', MK_CONTROL);
        EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
        EXPECT_EQ(zveGetEditText(running.control), "Full");
        // Compared as a number, since 19 may be written with or without its places.
        EXPECT_EQ(std::stod(running.text(2, 1)), 19);
    }
    // Radio buttons have no text to type, so an arrow key makes the choice. Row 2 has 9.50, and
    // Left can lead to the first button only if the second one was recognized as chosen.
    const Running buttons(before + "radiobuttons.columns=2" + behind);
    GoTo(buttons, 2, 1);
    KeyPress(VK_LEFT);
    EXPECT_EQ(std::stod(buttons.text(2, 1)), 19) << "from the second button to the first";
}

TEST(Editing, CallersFillTheListOfADropDownReport) {
    const Running running("employee_card");
    running.retrieve({std::int64_t{3}});
    // This window belongs to the list of column 5 and takes the same messages as a control of its
    // own.
    const auto list = reinterpret_cast<HWND>(zveSendMessage(running.control, ZVEM_CHILD, 5, 0));
    const long rows = zveSendMessage(list, ZVEM_ROW_COUNT, 0, 0);
    ASSERT_GT(rows, 1);
    // Inserting before row 0 appends, so the new row is the last one, rows + 1, to which the next
    // two calls write.
    EXPECT_EQ(zveSendMessage(list, ZVEM_INSERT_ROW, 0, 0), rows + 1);
    // Looks up the column by its name, because its number in the other report may differ from that
    // in this one.
    zveSetItemNumber(list, rows + 1, zveFindColumnRef(list, "dept_id"), 77);
    zveSetItemString(list, rows + 1, zveFindColumnRef(list, "dept_name"), "Zoo");
    GoTo(running, 1, 5);
    KeyPress('A', MK_CONTROL);
    TypeText("zoo");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 5), "77");
    // Typing "zoo" hid the other rows. They have to be back after accepting, together with the one
    // that was added.
    EXPECT_EQ(zveSendMessage(list, ZVEM_ROW_COUNT, 0, 0), rows + 1) << "a filter is over with the list";
}

TEST(Editing, ACodeWithoutItsZerosTellsEntriesOfOneNameApart) {
    // Declared before running, so it is destroyed after it: the database is a file in this folder.
    const TemporaryFolder folder;
    const Running running(
        "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=char(9) name=code))\n"
        "data(\"\")\ncolumn(band=detail id=1 name=code tabsequence=10 x=\"0\" y=\"0\" width=\"200\" "
        "height=\"16\" ddzv.name=dd_departments ddzv.displaycolumn=dept_id ddzv.datacolumn=dept_name "
        "ddzv.allowedit=yes)\n");
    KX_TRANSACTION& db = *running.db;
    // Takes the form's own connection and points it to another database before the list is first
    // read, so that the list comes from the two rows below.
    kxvmDbDisconnect(db);
    ASSERT_TRUE(kxvmDbConnect(db, {.database = folder / "own.db", .create = true}));
    for (const char* sql : {"CREATE TABLE department (dept_id INTEGER, dept_name VARCHAR(40))",
                            "INSERT INTO department VALUES (7, '0091'), (7, '0092')"})
        ASSERT_TRUE(kxvmDbPrepare(db, sql) && kxvmDbExecute(db)) << db.errorText;
    const MessageBoxAnswers told;
    GoTo(running, 1, 1);
    // The list shows the number and stores the name, the reverse of the other tests. Both rows
    // show 7, which would be one name for two values. "92" is 0092 without its zeros and fits just
    // one of them, so it is taken without a message.
    TypeText("92");
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_TRUE(told.shown().empty());
    EXPECT_EQ(running.text(1, 1), "0092");
}

// Behind each lot stands a number that nobody sees, and that looks like another one's code.
TEST(Editing, ANumberMeansTheCodeThatTheListShows) {
    // Number, text and check differ in these four styles, but the shown text has to win in each of
    // them.
    for (const char* style : {"ddlb.required=yes", "ddlb.allowedit=yes", "edit.codetable=yes",
                              "edit.codetable=yes edit.validatecode=yes"}) {
        const Running running(
            std::string("release 9;\nzevoform(units=1) detail(height=20)\n"
                        "table(column=(type=long name=lot values=\"001369\t37/000037\t12/000012\t5/\"))\n"
                        "column(band=detail id=1 name=lot tabsequence=10 x=\"0\" y=\"0\" height=\"16\" "
                        "width=\"100\" ") +
            style + ")\ndata(null)\n");
        // 37 is the hidden value of lot 001369 and at the same time what lot 000037 shows without
        // its zeros. The shown one counts, so 12 is stored. In the same way "12" means 000012 and
        // stores 5, and "1369" stores 37.
        for (const auto& [typed, lot] :
             {std::pair("37", "12"), {"12", "5"}, {"1369", "37"}, {"000037", "12"}}) {
            SCOPED_TRACE(std::string(style) + ": " + typed);
            TypeIntoFirst(running, typed);
            EXPECT_EQ(running.text(1, 1), lot);
        }
    }
}

// A slip would be the key of another house, or a part of its code. Half a code is one as it's written.
TEST(Editing, ANumberThatTheListDoesNotShowIsRefused) {
    // Declared before the connection, which has a file open in it and so has to be gone first.
    const TemporaryFolder folder;
    KX_TRANSACTION db;
    ASSERT_TRUE(kxvmDbConnect(db, {.database = folder / "own.db", .create = true}));
    for (const char* sql : {"CREATE TABLE department (dept_id INTEGER, dept_name VARCHAR(40))",
                            "INSERT INTO department VALUES (333, '00000069'), (68, '09981555'), "
                            "(39, '04182236'), (5, '68001234'), (0, 'None')"})
        ASSERT_TRUE(kxvmDbPrepare(db, sql) && kxvmDbExecute(db)) << db.errorText;
    kxvmDbCommit(db);
    // The same five entries as in the table above, so that lists written in the column and lists
    // from the report can share the cases below.
    const std::string values = " values=\"00000069\t333/09981555\t68/04182236\t39/68001234\t5/None\t0/\"",
                      report =
                          "ddzv.name=dd_departments ddzv.displaycolumn=dept_name ddzv.datacolumn=dept_id ";
    for (const std::string& style :
         {std::string("ddlb.required=yes"), std::string("ddlb.allowedit=yes"), report + "ddzv.required=yes",
          report + "ddzv.allowedit=yes", std::string("edit.codetable=yes"),
          std::string("edit.codetable=yes edit.validatecode=yes")})
        for (const char* type : {"long", "char(9)"}) {
            // Styles that begin with the report's properties get no values in the column; their
            // entries come from the database.
            const Running running("release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=" +
                                  (type + (" name=house" + (style.starts_with(report) ? "" : values))) +
                                  "))\ncolumn(band=detail id=1 name=house tabsequence=10 x=\"0\" y=\"0\" "
                                  "height=\"16\" width=\"100\" " +
                                  style + ")\ndata(null)\n");
            // Has to come before the cell is entered, so that the list is read from this
            // connection.
            zveSetTransObject(running.control, &db);
            // "0998" is the beginning of 09981555. A list completes it to that entry, 68, while an
            // edit field with a code table completes nothing and refuses it.
            const char* const half = style.starts_with("edit") ? "" : "68";
            // "68" is the hidden value of 09981555 and the beginning of 68001234, and is refused
            // as either. "333" is a hidden value too. "69" and "4182236" are shown codes without
            // their zeros and are taken. "069" leaves out just some of the zeros and is refused.
            // "none" is a name and no number, so capitals don't matter.
            for (const auto& [typed, house] :
                 std::initializer_list<std::pair<const char*, const char*>>{{"00000068", ""},
                                                                            {"68", ""},
                                                                            {"00000039", ""},
                                                                            {"039", ""},
                                                                            {"069", ""},
                                                                            {"333", ""},
                                                                            {"00559787", ""},
                                                                            {"68001235", ""},
                                                                            {"69", "333"},
                                                                            {"4182236", "39"},
                                                                            {"none", "0"},
                                                                            {"0998", half}}) {
                SCOPED_TRACE(style + ", " + type + ": " + typed);
                // Empty where a value is expected. This one text therefore decides whether
                // accepting has to succeed and whether a message is due.
                const std::string refusal =
                    *house ? "" : '"' + std::string(typed) + "\" isn't among the values of house.";
                const MessageBoxAnswers told;
                // Empties the cell first. Otherwise the value of the case before would still be
                // there after a refusal and look like a wrong result.
                zveSetItemString(running.control, 1, 1, "");
                GoTo(running, 1, 1);
                KeyPress('A', MK_CONTROL);
                TypeText(typed);
                EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT) == 0, refusal.empty());
                EXPECT_EQ(running.text(1, 1), house);
                EXPECT_EQ(told.shown().empty() ? "" : told.shown()[0].text, refusal);
                // A refused text is still in the field and would be in the way of the next case.
                KeyPress(VK_ESCAPE);
                KeyPress(VK_ESCAPE);
            }
            // The control was given the address of db, so it lets go of it before this round's
            // Running ends.
            zveSetTransObject(running.control, nullptr);
        }
}

TEST(Editing, ANumberMeansItsEntryHoweverThatWritesIt) {
    for (const char* style : {"ddlb.required=yes", "ddlb.allowedit=yes", "edit.codetable=yes"}) {
        const Running running(
            "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=long name=price "
            "values=\"$5\t500/$7.50\t750/$1,000\t5/\"))\ncolumn(band=detail id=1 name=price tabsequence=10 "
            "x=\"0\" y=\"0\" height=\"16\" width=\"100\" " +
            std::string(style) + ")\ndata(null)\n");
        // "5" is what $5 says without its sign, so it means 500, although 5 is also the hidden
        // value of $1,000. "7.5" equals $7.50 without its last zero, and "1000" equals $1,000
        // without sign and comma.
        for (const auto& [typed, cents] : {std::pair("5", "500"), {"7.5", "750"}, {"1000", "5"}}) {
            SCOPED_TRACE(std::string(style) + ": " + typed);
            TypeIntoFirst(running, typed);
            EXPECT_EQ(running.text(1, 1), cents);
        }
    }
}

// Two columns of a table of the same name.
std::string SavingTo(const std::string& table) {
    // Makes a form that can save. The name goes into the select, the update and both dbname
    // properties as it is, so it has to be a plain one. The key is the id.
    return "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=long update=yes key=yes "
           "name=id "
           "dbname=\"" +
           table + ".dept_id\") column=(type=char(40) update=yes name=name dbname=\"" + table +
           ".dept_name\") retrieve=\"SELECT dept_id, dept_name FROM " + table + "\" update=\"" + table +
           "\" updatewhere=0)\n";
}

TEST(Editing, AListHasWhatWasSavedToItsTableSinceItCame) {
    const TemporaryFolder folder;
    // A connection beside those of the forms. They open the same file with its login below.
    KX_TRANSACTION others;
    ASSERT_TRUE(kxvmDbConnect(others, {.database = folder / "own.db", .create = true}));
    // Writes straight to the database, without a form. No list in this program hears of such a
    // change.
    const auto run = [&](const char* sql) {
        EXPECT_TRUE(kxvmDbPrepare(others, sql) && kxvmDbExecute(others)) << others.errorText;
    };
    run("CREATE TABLE department (dept_id INTEGER PRIMARY KEY, dept_name VARCHAR(40))");
    run("CREATE TABLE place (dept_id INTEGER PRIMARY KEY, dept_name VARCHAR(40))");
    run("INSERT INTO department VALUES (500, 'Sales')");
    // Saves a row the way a user does, by ZVEM_UPDATE in a form of its own that is gone
    // afterwards. This is the kind of change that lists have to notice.
    const auto save = [&](const char* table, std::int64_t id, const char* name) {
        const Running form(SavingTo(table));
        EXPECT_TRUE(kxvmDbConnect(*form.db, others.login));
        EXPECT_EQ(form.send(ZVEM_INSERT_ROW), 1);
        zveSetItemNumber(form.control, 1, 1, double(id));
        zveSetItemString(form.control, 1, 2, name);
        EXPECT_EQ(form.send(ZVEM_UPDATE), 1) << zveLastMessage(form.control);
    };

    const Running grid(
        "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=char(9) name=dept))\n"
        "data(\"\")\ncolumn(band=detail id=1 name=dept tabsequence=10 x=\"0\" y=\"0\" width=\"200\" "
        "height=\"16\" ddzv.name=dd_departments ddzv.displaycolumn=dept_name ddzv.datacolumn=dept_id "
        "ddzv.allowedit=yes)\n");
    ASSERT_TRUE(kxvmDbConnect(*grid.db, others.login));
    // Types a text into the grid's cell and returns what was stored for it.
    const auto meantBy = [&](const char* typed) {
        GoTo(grid, 1, 1);
        KeyPress('A', MK_CONTROL);
        TypeText(typed);
        EXPECT_EQ(grid.send(ZVEM_ACCEPT_EDIT), 0);
        return grid.text(1, 1);
    };
    EXPECT_EQ(meantBy("Sal"), "500");
    save("department", 600, "Zoo");
    // The save made the list out of date, but the cell that is being edited still has to show its
    // name.
    EXPECT_EQ(zveGetEditText(grid.control), "Sales");
    // Zoo wasn't there when the list was first read for "Sal", so it has to have been read again.
    EXPECT_EQ(meantBy("Zo"), "600");

    // Garden is added behind the program's back, and the form saves to another table. Neither is a
    // reason to read the list again, so "Gar" finds no entry and stays as typed.
    run("INSERT INTO department VALUES (700, 'Garden')");
    save("place", 1, "Dock");
    EXPECT_EQ(meantBy("Gar"), "Gar") << "this program has saved nothing there";

    // Row 1 of the list is Sales with 500. Once a caller has renamed it, reading the list again
    // would lose the new name, even though a save to department would otherwise call for it. "Sew"
    // still has to find 500.
    const auto list = reinterpret_cast<HWND>(zveSendMessage(grid.control, ZVEM_CHILD, 1, 0));
    zveSetItemString(list, 1, 2, "Sewing");
    save("department", 800, "Yard");
    EXPECT_EQ(meantBy("Sew"), "500") << "callers have filled it";
}

// Each letter would wait for the server.
TEST(Editing, AListThatCantBeReadIsNotAskedForWithEachLetter) {
    const Running grid(
        "release 9;\nzevoform(units=1) detail(height=20)\ntable(column=(type=char(9) name=dept))\n"
        "data(\"\")\ncolumn(band=detail id=1 name=dept tabsequence=10 x=\"0\" y=\"0\" width=\"200\" "
        "height=\"16\" ddzv.name=dd_departments ddzv.displaycolumn=dept_name ddzv.datacolumn=dept_id "
        "ddzv.allowedit=yes)\n");
    const TemporaryFolder folder;
    // The new database has no table yet, so the first attempt to read the list has to fail.
    ASSERT_TRUE(kxvmDbConnect(*grid.db, {.database = folder / "own.db", .create = true}));
    GoTo(grid, 1, 1);
    TypeText("S");
    // The failure is reported in the control's last message, and typing goes on.
    EXPECT_NE(zveLastMessage(grid.control), "");
    // From here on the list could be read. Whether it is read shows if the control tries again.
    for (const char* sql : {"CREATE TABLE department (dept_id INTEGER PRIMARY KEY, dept_name VARCHAR(40))",
                            "INSERT INTO department VALUES (500, 'Sales')"})
        ASSERT_TRUE(kxvmDbPrepare(*grid.db, sql) && kxvmDbExecute(*grid.db)) << grid.db->errorText;
    // Asking for the window and its rows doesn't make the control read the list, or the next check
    // could not find 0.
    const auto entries = [&] {
        const auto list = reinterpret_cast<HWND>(zveSendMessage(grid.control, ZVEM_CHILD, 1, 0));
        return zveSendMessage(list, ZVEM_ROW_COUNT, 0, 0);
    };
    // A second letter makes no new attempt, while F4 below does.
    TypeText("a");
    EXPECT_EQ(entries(), 0);
    KeyPress(VK_F4);
    EXPECT_EQ(entries(), 1) << "who asks for it gets it";
}

TEST(Editing, AListKnowsTheTablesBehindItsSelect) {
    const TemporaryFolder folder;
    KX_TRANSACTION db;
    ASSERT_TRUE(kxvmDbConnect(db, {.database = folder / "own.db", .create = true}));
    // Home, which some of the selects name, is in no database here. The tables are found in the
    // text of the select; the database is needed to know that people is a view of person.
    for (const char* sql : {"CREATE TABLE person (name)", "CREATE VIEW people AS SELECT * FROM person"})
        ASSERT_TRUE(kxvmDbPrepare(db, sql) && kxvmDbExecute(db)) << db.errorText;
    // The first member is what the list reads, the second what was saved to. Schema, brackets,
    // quotes and capitals make no other table of person, and it is found in joins, subqueries and
    // WITH as well. A view and its table count in both directions. In the last case the tables
    // have nothing to do with each other.
    const struct {
        const char *select, *saved;
        bool isAnother = true;
    } cases[] = {{"SELECT name FROM main.person", "person"},
                 {"SELECT h.id FROM home h LEFT JOIN [Person] p ON p.home = h.id", "main.person"},
                 {"SELECT id, (SELECT max(name) FROM person) FROM home", "person"},
                 {"SELECT id FROM home WHERE id IN (SELECT home FROM person)", "person"},
                 {"SELECT name FROM (SELECT name FROM \"person\") p", "person"},
                 {"WITH p AS (SELECT name FROM person) SELECT name FROM p", "person"},
                 {"SELECT name FROM people", "person"},
                 {"SELECT name FROM person", "people"},
                 {"SELECT name FROM person", "home", false}};
    for (const auto& [select, saved, isAnother] : cases) {
        // Begins anew in each round. The rounds before have already noted saves to the same
        // tables, and the first check makes sure that saves from before its creation don't count.
        control::SavedSince since(select, kxvmDbDialect(db));
        EXPECT_FALSE(since.any(db)) << select;
        control::NoteSaved(saved);
        EXPECT_EQ(since.any(db), isAnother) << select << ", saved to " << saved;
    }
}

TEST(Editing, AListComesOnceItsConnectionIsFree) {
    // The second report counts to 300000 within a single select, which keeps its connection busy
    // long enough for something else to happen meanwhile.
    const Running form("employee_card"),
        slow(
            "release 9;\nzevoform()\ndetail(height=20)\ntable(column=(type=long name=a) retrieve=\"WITH "
            "RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 300000) SELECT max(i) FROM "
            "n\")\n");
    form.send(ZVEM_INSERT_ROW);
    // Both use the connection of form from here on, so while slow is being read, the list can't
    // be.
    zveSetTransObject(slow.control, form.db.get());
    // Opens the list, counts its rows and closes it again, so that the next call has to open it
    // anew.
    const auto entries = [&] {
        GoTo(form, 1, 5);
        KeyPress(VK_F4);
        const long count = zveSendMessage(
            reinterpret_cast<HWND>(zveSendMessage(form.control, ZVEM_CHILD, 5, 0)), ZVEM_ROW_COUNT, 0, 0);
        KeyPress(VK_ESCAPE);
        return count;
    };
    {
        const Impatient impatient;
        // Is -1 until the function below has run, so the 0 that is expected later also proves that
        // it ran during the retrieval.
        long before = -1;
        const AtFirstLook look([&] { return before = entries(), true; });
        EXPECT_EQ(slow.retrieve(), 1);
        // The list was asked for while the connection was busy and stayed empty, with a message
        // instead of a wait.
        EXPECT_EQ(before, 0);
        EXPECT_NE(zveLastMessage(form.control), "");
    }
    // The failure must not be kept: the same keys bring the rows now that the connection is free.
    EXPECT_GT(entries(), 1);
}

TEST(Editing, TheSpaceBarDropsDownAListAndChoosesNothing) {
    const Running running("employee_card");
    running.retrieve({std::int64_t{3}});
    const std::string before = running.text(1, 5);
    const auto list = reinterpret_cast<HWND>(zveSendMessage(running.control, ZVEM_CHILD, 5, 0));
    const long rows = zveSendMessage(list, ZVEM_ROW_COUNT, 0, 0);
    GoTo(running, 1, 5);
    // As the first key in a cell the blank opens the list. It is no text to look for, so the
    // number of rows stays the same.
    KeyPress(VK_SPACE);
    EXPECT_TRUE(IsWindowVisible(list));
    EXPECT_EQ(zveSendMessage(list, ZVEM_ROW_COUNT, 0, 0), rows);
    KeyPress(VK_TAB);
    // The list was open, but nothing was chosen from it.
    EXPECT_EQ(running.text(1, 5), before);
    GoTo(running, 1, 5);
    KeyPress(VK_DELETE);
    // The field is empty now, and the blank still isn't typed into it.
    KeyPress(VK_SPACE);
    EXPECT_EQ(zveGetEditText(running.control), "");
    KeyPress(VK_F4);
    KeyPress(VK_DOWN);
    // Here the blank comes after letters and has to go into the field. As the words are narrowed
    // down to one row, this is also half a word that can be accepted.
    TypeText("people a");
    EXPECT_EQ(zveSendMessage(list, ZVEM_ROW_COUNT, 0, 0), 1) << "the blank is part of the word";
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0) << "half a word, also after another entry was marked";
}

TEST(Editing, HalfAWordKeepsItsEntryWhileTheMouseCrossesTheList) {
    const Running running("employee_card");
    running.retrieve({std::int64_t{3}});
    const auto list = reinterpret_cast<HWND>(zveSendMessage(running.control, ZVEM_CHILD, 5, 0));
    GoTo(running, 1, 5);
    // "s" leaves Research, which has it within, and Sales, which begins with it. The second row is
    // the nearer one and is marked.
    TypeText("s");
    ASSERT_EQ(zveSendMessage(list, ZVEM_CURRENT_ROW, 0, 0), 2) << "Sales, below Research";
    // Moving over the first row marks Research, but without a click that is no choice. Accepting
    // still goes by what was typed.
    MouseMove(list, 10, 5);
    EXPECT_EQ(zveSendMessage(list, ZVEM_CURRENT_ROW, 0, 0), 1);
    EXPECT_EQ(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(zveGetEditText(running.control), "Sales");
}

TEST(Editing, AColumnDropsDownAnotherReportAtOnce) {
    const Running running("employee_list");
    const long people = running.retrieve();
    // The argument is put at the end of the property list, so it can carry more properties after
    // the name. They are changed in one call, before the cell is entered.
    const auto shown = [&](const std::string& report) {
        EXPECT_EQ(zveModify(running.control, "dept_id.ddzv.name=" + report), "");
        GoTo(running, 1, 4);
        return zveGetEditText(running.control);
    };
    const std::string department = shown("dd_departments");
    // The cell shows the department's name and not the number that it stores.
    EXPECT_NE(department, running.text(1, 4));
    // The list now has the numbers of employees. None of them equals this department's, so the
    // cell shows the bare number.
    EXPECT_EQ(shown("employee_list dept_id.ddzv.displaycolumn=emp_name dept_id.ddzv.datacolumn=emp_id"),
              running.text(1, 4))
        << "nobody has that number";
    KeyPress(VK_F4);
    const auto list = reinterpret_cast<HWND>(zveSendMessage(running.control, ZVEM_CHILD, 4, 0));
    EXPECT_EQ(zveSendMessage(list, ZVEM_ROW_COUNT, 0, 0), people);
    // Scrolls three pages down, closes the list with Escape and opens it again: VK_F1 + 3 is F4.
    for (const int key : {VK_NEXT, VK_NEXT, VK_NEXT, VK_ESCAPE, VK_F1 + 3}) KeyPress(key);
    EXPECT_EQ(zveDescribe(list, "zevoform.firstrowonpage"), "1") << "not where the last look ended";
    KeyPress(VK_ESCAPE);
    // Back at the first report, the name has to be the same as at the beginning.
    EXPECT_EQ(shown("dd_departments dept_id.ddzv.displaycolumn=dept_name dept_id.ddzv.datacolumn=dept_id"),
              department);
}

TEST(Editing, RowsFitTheTextsOfAnotherList) {
    const Running running("employee_list");
    running.retrieve();
    const auto rowsInSight = [&](const std::string& displayed) {
        EXPECT_EQ(zveModify(running.control, "dept_id.ddzv.displaycolumn=" + displayed), "");
        // The rows get their new heights while messages are handled, so the last visible row is
        // asked for after that.
        PumpMessages();
        return std::stoi(zveDescribe(running.control, "zevoform.lastrowonpage"));
    };
    // At a width of 40 the names need several lines, and both the column and the band have to grow
    // with them. Otherwise the rows keep their height whatever they show.
    ASSERT_EQ(zveModify(running.control,
                        "dept_id.width=40 dept_id.height.autosize=yes zevoform.detail.height.autosize=yes"),
              "");
    const int ofNumbers = rowsInSight("dept_id");
    EXPECT_LT(rowsInSight("dept_name"), ofNumbers) << "names take several lines";
    // Rows have to shrink again too when the short numbers return.
    EXPECT_EQ(rowsInSight("dept_id"), ofNumbers);
}

TEST(Editing, AValueOfAnotherKindFromAListEmptiesNoCell) {
    const Running running("employee_card");
    // The list now delivers names for a column of numbers.
    ASSERT_EQ(zveModify(running.control, "dept_id.ddzv.datacolumn=dept_name"), "");
    running.retrieve({std::int64_t{3}});
    const std::string before = running.text(1, 5);
    GoTo(running, 1, 5);
    KeyPress(VK_F4);
    KeyPress(VK_DOWN);
    const MessageBoxAnswers told({IDOK});
    // The name can't become a number. Storing null for it would empty the cell, so the choice is
    // refused and the old number stays.
    EXPECT_LT(running.send(ZVEM_ACCEPT_EDIT), 0);
    EXPECT_EQ(running.text(1, 5), before);
}

TEST(Editing, AListHasRoomForRowsThatGrowWithTheirTexts) {
    const Running running("employee_card");
    running.retrieve({std::int64_t{3}});
    const auto list = reinterpret_cast<HWND>(zveSendMessage(running.control, ZVEM_CHILD, 5, 0));
    // Changes the list's own report and not the one that it drops down from.
    ASSERT_EQ(zveModify(list, "zevoform.detail.height.autosize=yes dept_name.height.autosize=yes"), "");
    // Measures the list while it is open and closes it again, so that each call lays it out
    // afresh.
    const auto heightOfList = [&] {
        GoTo(running, 1, 5);
        KeyPress(VK_F4);
        RECT shown;
        GetClientRect(list, &shown);
        KeyPress(VK_ESCAPE);
        return shown.bottom;
    };
    const int usual = heightOfList();
    zveSetItemString(list, 1, zveFindColumnRef(list, "dept_name"), "One\r\nTwo\r\nThree");
    // The first row has three lines instead of one, and the list has to be higher by more than 20
    // pixels for it.
    EXPECT_GT(heightOfList(), usual + 20);
}

TEST(Editing, AListIsAsWideAsItsEditStyleSaysInPercentOfTheCell) {
    const Running running("employee_card");
    running.retrieve({std::int64_t{3}});
    ASSERT_EQ(zveModify(running.control, "dept_id.width=400"), "");  // less than its names need
    // Takes the window with its frame, as the percentage is about the whole list. It is reopened
    // for each percentage, since the width is that of the opened list.
    const auto widthAt = [&](int percent) {
        EXPECT_EQ(zveModify(running.control, "dept_id.ddzv.percentwidth=" + std::to_string(percent)), "");
        GoTo(running, 1, 5);
        KeyPress(VK_F4);
        RECT shown;
        GetWindowRect(reinterpret_cast<HWND>(zveSendMessage(running.control, ZVEM_CHILD, 5, 0)), &shown);
        KeyPress(VK_ESCAPE);
        return shown.right - shown.left;
    };
    const int cell = widthAt(100);
    EXPECT_EQ(widthAt(300), 3 * cell);
    // At 0 the list is as wide as the cell, even though its names would need more.
    EXPECT_EQ(widthAt(0), cell) << "nobody chose one";
}

}  // namespace
