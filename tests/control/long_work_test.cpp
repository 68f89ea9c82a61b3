// Work with many rows lets messages through, and anything may happen in them.
#include <fstream>

#include "control/all_rows.h"
#include "editing.h"
#include "long_work.h"
#include "tests/samples.h"
#include "tests/temporary_folder.h"

namespace {

std::string ObjectWith(int rows) {
    return "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
           "table(column=(type=long name=n dbname=\"n\") column=(type=char(20) name=label dbname=\"label\") "
           "retrieve=\"WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM c WHERE n < " +
           std::to_string(rows) +
           ") SELECT n, 'Label ' || (n * 7919 % 100000) AS label FROM c\" sort=\"\" filter=\"\")\r\n"
           "column(band=detail id=1 x=\"0\" y=\"0\" width=\"90\" height=\"18\" name=n)\r\n"
           "column(band=detail id=2 x=\"90\" y=\"0\" width=\"90\" height=\"18\" name=label)\r\n";
}

struct Work {
    const char* file;  // that is written, or read
    UINT message;
};
constexpr Work kWorks[] = {
    {"rows.txt", ZVEM_SAVE_ROWS}, {"rows.sql", ZVEM_SAVE_ROWS},  {"rows.xlsx", ZVEM_SAVE_ROWS},
    {"rows.xml", ZVEM_SAVE_ROWS}, {"rows.html", ZVEM_SAVE_ROWS}, {"rows.qrf", ZVEM_SAVE_ROWS},
    {"rows.pdf", ZVEM_SAVE_ROWS}, {"rows.csv", ZVEM_IMPORT},     {"rows.xml", ZVEM_IMPORT},
    {"rows.xlsx", ZVEM_IMPORT},   {nullptr, ZVEM_SORT},          {nullptr, ZVEM_FILTER},
};
constexpr int kRows = 3000;

class LongWork : public testing::TestWithParam<Work> {
  protected:
    // The answer of the control.
    long run(const Running& running) const {
        const Work& work = GetParam();
        if (!work.file) return running.send(work.message);
        return running.send(work.message, reinterpret_cast<LPARAM>((folder / work.file).c_str()));
    }
    void prepare(const Running& running) const {
        ASSERT_EQ(running.retrieve(), kRows);
        if (GetParam().message == ZVEM_IMPORT) {
            const std::string path = folder / GetParam().file;
            ASSERT_EQ(running.send(ZVEM_SAVE_ROWS, reinterpret_cast<LPARAM>(path.c_str())), 0);
        }
        running.send(ZVEM_SET_SORT, reinterpret_cast<LPARAM>("label D"));
        running.send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>("n > 5"));
    }
    // None is left half written, under whatever name.
    long files() const {
        return std::distance(std::filesystem::directory_iterator(folder.path),
                             std::filesystem::directory_iterator());
    }
    const TemporaryFolder folder;
};
INSTANTIATE_TEST_SUITE_P(All, LongWork, testing::ValuesIn(kWorks));

TEST_P(LongWork, EndsWithItsControl) {
    for (const bool takesParent : {false, true}) {
        const Running running(ObjectWith(kRows));
        prepare(running);
        const long before = files();
        const AtFirstLook look(
            [&] { return DestroyWindow(takesParent ? running.parent() : running.control), true; });
        const Impatient impatient;
        run(running);
        EXPECT_TRUE(look.happened());
        EXPECT_FALSE(IsWindow(running.control));
        EXPECT_EQ(files(), before);
    }
}

TEST_P(LongWork, BearsOtherWishesMeanwhile) {
    Running running(ObjectWith(kRows));
    prepare(running);
    const AtFirstLook look([&] {
        EXPECT_LT(running.retrieve(), 0);
        EXPECT_LT(running.send(ZVEM_SORT), 0);
        EXPECT_LT(running.send(ZVEM_PRINT), 0);
        EXPECT_LT(run(running), 0);
        EXPECT_FALSE(zveShareData(running.control, running.control));
        zveSetItemString(running.control, 3, 2, "changed");
        zveModify(running.control, "label.width=120");
        running.send(ZVEM_TRANSACTION_GONE);
        running.db.reset();
        return true;
    });
    const Impatient impatient;
    EXPECT_GE(run(running), 0);
    EXPECT_TRUE(look.happened());
    EXPECT_GE(running.send(ZVEM_ROW_COUNT), kRows - 5);
}

// Another control that shows the same rows may do with them what it likes.
constexpr UINT kWishesOfOthers[] = {ZVEM_RETRIEVE, ZVEM_DELETE_ALL};

TEST_P(LongWork, BearsWhatOthersDoWithItsRows) {
    for (const UINT wish : kWishesOfOthers) {
        const Running running(ObjectWith(kRows)), other(ObjectWith(kRows));
        prepare(running);
        ASSERT_TRUE(zveShareData(running.control, other.control));
        const AtFirstLook look([&] { return other.send(wish), true; });
        const Impatient impatient;
        run(running);
        EXPECT_TRUE(look.happened());
        EXPECT_EQ(running.send(ZVEM_ROW_COUNT), other.send(ZVEM_ROW_COUNT));
    }
}

TEST_P(LongWork, StopsWhenThePersonCancels) {
    const Running running(ObjectWith(kRows));
    prepare(running);
    const long before = files();
    const AtFirstLook look(pressCancel);
    const Impatient impatient;
    const long answer = run(running);
    EXPECT_TRUE(look.happened());
    EXPECT_EQ(files(), before);
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), kRows);
    EXPECT_EQ(running.text(1, 1), "1");
    EXPECT_EQ(answer, GetParam().message == ZVEM_IMPORT ? 0 : ZVE_CANCELLED);
}

// What operations do with all rows. All of it leaves them as they are when it is stopped.
struct Operation {
    const char* name;
    void (*run)(const Running& running);
};
const Operation kOperations[] = {
    {"find", [](const Running& running) { zveFind(running.control, "n < 0", 1, kRows); }},
    {"tell", [](const Running& running) { zveDescribe(running.control, "zevoform.syntax.data"); }},
    {"clipboard", [](const Running& running) { zveDescribe(running.control, "zevoform.selected.data"); }},
    {"copy",
     [](const Running& running) {
         zveRowsMove(running.control, 1, kRows, running.control, 1, ZVE_COPY_ROWS);
     }},
    {"import",
     [](const Running& running) {
         // Such long texts are asked about while they are converted.
         const TemporaryFolder folder;
         const std::string path = folder / "latin.xml";
         std::ofstream(path) << "<?xml version=\"1.0\" encoding=\"ISO-8859-1\"?><a><r><n>1</n><label>"
                             << std::string(300'000, '\xFC') << "</label></r></a>";
         running.send(ZVEM_IMPORT, reinterpret_cast<LPARAM>(path.c_str()));
     }},
    {"build a crosstab",
     [](const Running& running) {
         const std::unique_ptr<ZVE_OBJECT, decltype(&zveDestroyObject)> crosstab(
             zveCompile("release 9;\r\nzevoform(processing=4)\r\ntable(column=(type=long name=a) "
                        "column=(type=char(9) name=b) column=(type=long name=c) column=(type=long name=d) "
                        "crosstabdata(0)=\"long\" crosstabdata(1)=\"char(20)\")\r\ncrosstab(rows=\"n\" "
                        "columns=\"1\" values=\"1\" sourcenames=\"n, label\")\r\n"),
             zveDestroyObject);
         zveDestroyObject(zveBuildStaticCrosstab(running.control, *crosstab));
     }},
};

class LongOperation : public testing::TestWithParam<Operation> {
  protected:
    static void prepare(const Running& running) {
        ASSERT_EQ(running.retrieve(), kRows);
        zveSendMessage(running.control, ZVEM_SELECT_ROW, 1, 0);
    }
};
INSTANTIATE_TEST_SUITE_P(All, LongOperation, testing::ValuesIn(kOperations));

TEST_P(LongOperation, EndsWithItsControl) {
    const Running running(ObjectWith(kRows));
    prepare(running);
    const AtFirstLook look([&] { return DestroyWindow(running.parent()), true; });
    const Impatient impatient;
    GetParam().run(running);
    EXPECT_TRUE(look.happened()) << GetParam().name;
}

TEST_P(LongOperation, BearsWhatOthersDoWithItsRows) {
    for (const UINT wish : kWishesOfOthers) {
        const Running running(ObjectWith(kRows)), other(ObjectWith(kRows));
        prepare(running);
        ASSERT_TRUE(zveShareData(running.control, other.control));
        const AtFirstLook look([&] { return other.send(wish), true; });
        const Impatient impatient;
        GetParam().run(running);
        EXPECT_TRUE(look.happened()) << GetParam().name;
        EXPECT_EQ(running.send(ZVEM_ROW_COUNT), other.send(ZVEM_ROW_COUNT)) << GetParam().name;
    }
}

TEST_P(LongOperation, StopsWhenThePersonCancels) {
    const Running running(ObjectWith(kRows));
    prepare(running);
    const AtFirstLook look(pressCancel);
    const Impatient impatient;
    GetParam().run(running);
    EXPECT_TRUE(look.happened()) << GetParam().name;
    EXPECT_EQ(running.send(ZVEM_ROW_COUNT), kRows);
    EXPECT_EQ(running.text(kRows, 1), std::to_string(kRows));
}

// Its list comes from the database when it drops down for the first time.
constexpr const char* kWithList =
    "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=long name=dept))\r\n"
    "data(1,)\r\ncolumn(band=detail id=1 name=dept tabsequence=10 x=\"0\" y=\"0\" width=\"200\" "
    "height=\"16\" ddzv.name=dd_departments ddzv.displaycolumn=dept_name ddzv.datacolumn=dept_id "
    "ddzv.allowedit=yes)\r\n";

TEST(FirstListOfADropDown, CanBeStoppedAndGoesOnTheNextTime) {
    const Running running(kWithList);
    SetFocus(running.control);
    const auto rows = [&] {
        return zveSendMessage(reinterpret_cast<HWND>(zveSendMessage(running.control, ZVEM_CHILD, 1, 0)),
                              ZVEM_ROW_COUNT, 0, 0);
    };
    long some = 0;
    {
        const AtFirstLook look([] { return KeyPress(VK_ESCAPE), true; });
        const Impatient impatient;
        KeyPress(VK_F4);
        EXPECT_TRUE(look.happened());
        some = rows();
    }
    KeyPress(VK_ESCAPE);
    KeyPress(VK_F4);
    EXPECT_GT(rows(), some);
}

constexpr const char* kNamesForCodes =
    "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=char(9) name=dept) "
    "column=(type=char(9) name=note))\r\ndata(\"\",\"\")\r\n"
    "column(band=detail id=1 name=dept tabsequence=10 x=\"0\" y=\"0\" width=\"200\" height=\"16\" "
    "ddzv.name=dd_departments ddzv.displaycolumn=dept_name ddzv.datacolumn=dept_id ddzv.allowedit=yes)\r\n"
    "column(band=detail id=2 name=note tabsequence=20 x=\"200\" y=\"0\" width=\"90\" height=\"16\")\r\n";

// Whoever types doesn't wait for it.
TEST(FirstListOfADropDown, SaysWhatHalfANameMeansBeforeThePersonGoesOn) {
    const Running running(kNamesForCodes);
    SetFocus(running.control);
    const AtFirstLook look([&] {
        TypeText("al");
        EXPECT_EQ(GetWindowText(GetFocus()), "Sal");
        KeyPress(VK_TAB);
        TypeText("new");
        EXPECT_EQ(running.text(1, 1), "");
        EXPECT_LT(running.send(ZVEM_ACCEPT_EDIT), 0);
        return true;
    });
    const Impatient impatient;
    TypeText("S");
    EXPECT_TRUE(look.happened());
    PumpMessages();
    EXPECT_EQ(running.text(1, 1), "500");
    EXPECT_EQ(GetWindowText(GetFocus()), "new");
}

TEST(FirstListOfADropDown, StaysForWhoAsksForItWhileItComes) {
    for (const bool clicks : {false, true}) {
        const Running running(kNamesForCodes);
        SetFocus(running.control);
        const AtFirstLook look([&] {
            clicks ? MouseClick(running.control, 194, 8) : KeyPress(VK_F4);
            return true;
        });
        const Impatient impatient;
        TypeText("S");
        EXPECT_TRUE(look.happened());
        PumpMessages();
        EXPECT_EQ(GetWindowText(GetFocus()), "S") << clicks;
        EXPECT_EQ(MarkedInList(running.control), "500") << clicks;
    }
}

TEST(FirstListOfADropDown, LetsNobodyGoOnWhenItIsStopped) {
    const Running running(kNamesForCodes);
    SetFocus(running.control);
    {
        const AtFirstLook look([&] {
            TypeText("al");
            KeyPress(VK_TAB);
            TypeText("new");
            KeyPress(VK_ESCAPE);
            return true;
        });
        const Impatient impatient;
        TypeText("S");
        EXPECT_TRUE(look.happened());
        PumpMessages();
        EXPECT_EQ(GetWindowText(GetFocus()), "Sal");
        const AtFirstLook another([] { return true; });
        TypeText("e");
        EXPECT_FALSE(another.happened()) << "he goes on without it";
    }
    KeyPress(VK_TAB);
    EXPECT_EQ(running.text(1, 1), "Sale");
    GoTo(running, 1, 1);
    TypeText("Sal");
    KeyPress(VK_TAB);
    EXPECT_EQ(running.text(1, 1), "500") << "it comes the next time";
}

TEST(FirstListOfADropDown, EndsWithItsControl) {
    const Running running(kWithList);
    SetFocus(running.control);
    const AtFirstLook look([&] { return DestroyWindow(running.control), true; });
    const Impatient impatient;
    KeyPress(VK_F4);
    EXPECT_TRUE(look.happened());
    EXPECT_FALSE(IsWindow(running.control));
}

// Rows that came with the object need the lists of their columns at once.
TEST(ListsOfAConnectedControl, EndWithItOrWhenThePersonCancels) {
    const Running running("employee_list");
    const std::string library = SampleLibrary();
    for (const bool cancels : {true, false}) {
        ZVE_OBJECT* object = zveCompile(kWithList);
        zveSetLibraryList(object, {&library, 1});
        const HWND control = zveCreateWindow("kxzv90", "", WS_CHILD | WS_VISIBLE, 0, 0, 200, 200,
                                             running.parent(), 1, nullptr, object);
        const AtFirstLook look([&] { return cancels ? pressCancel() : DestroyWindow(control); });
        const Impatient impatient;
        zveSetTransObject(control, running.db.get());
        EXPECT_TRUE(look.happened());
        EXPECT_EQ(IsWindow(control), cancels);
    }
}

TEST(PagesOfAPreview, FollowAlsoWhenOtherWorkComesBetween) {
    constexpr int kMany = 200'000;
    const Running running(ObjectWith(kMany));
    zveModify(running.control, "zevoform.print.preview=yes");
    ASSERT_EQ(running.retrieve(), kMany);
    {
        const Impatient impatient;
        zveFind(running.control, "n = 0", 1, kMany);
    }
    const auto isLastReached = [&] {
        return zveDescribe(running.control, "evaluate('page()', " + std::to_string(kMany) + ')') != "1";
    };
    for (const DWORD begun = GetTickCount(); !isLastReached() && GetTickCount() - begun < 5000;)
        PumpMessages();
    EXPECT_TRUE(isLastReached());
}

// They may be too many to be taken up before the window is there.
TEST(SavedRows, ComeIntoAControlThatMayGo) {
    const Running running(ObjectWith(kRows));
    ASSERT_EQ(running.retrieve(), kRows);
    const std::string rows = zveDescribe(running.control, "zevoform.syntax.data");
    const Running whole(ObjectWith(kRows)), gone(ObjectWith(kRows));
    zveAddSavedRows(whole.control, rows);
    EXPECT_EQ(zveDescribe(whole.control, "zevoform.syntax.data"), rows);
    const AtFirstLook look([&] { return DestroyWindow(gone.control), true; });
    const Impatient impatient;
    zveAddSavedRows(gone.control, rows);
    EXPECT_FALSE(IsWindow(gone.control));
}

// A masked field shows its empty places only while it is typed into.
TEST(FirstListOfADropDown, ShowsAllNamesToWhoComesFromAnEmptyDate) {
    const Running running(
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\ntable(column=(type=char(9) name=dept) "
        "column=(type=date name=since))\r\ndata(\"500\",,\"400\",,)\r\n"
        "column(band=detail id=1 name=dept tabsequence=10 x=\"0\" y=\"0\" width=\"200\" height=\"16\" "
        "ddzv.name=dd_departments ddzv.displaycolumn=dept_name ddzv.datacolumn=dept_id "
        "ddzv.allowedit=yes)\r\n"
        "column(band=detail id=2 name=since tabsequence=20 x=\"200\" y=\"0\" width=\"90\" height=\"16\" "
        "editmask.mask=\"dd/mm/yyyy\")\r\n");
    SetFocus(running.control);
    MouseClick(running.control, 220, 8);
    PumpMessages();
    MouseClick(running.control, 194, 28);
    const auto list = reinterpret_cast<HWND>(zveSendMessage(running.control, ZVEM_CHILD, 1, 0));
    EXPECT_GT(zveSendMessage(list, ZVEM_ROW_COUNT, 0, 0), 1);
}

}  // namespace
