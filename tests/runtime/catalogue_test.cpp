#include "runtime/catalogue/catalogue.h"

#include "tests/temporary_folder.h"

#include <gtest/gtest.h>

namespace {

class CatalogueTest : public testing::Test {
  protected:
    TemporaryFolder folder;
    KX_DBLOGIN login{.database = (folder / "a.db").string(), .create = true};
    KX_TRANSACTION db;

    void SetUp() override { ASSERT_TRUE(kxvmDbConnect(db, login)) << db.errorText; }
    bool run(const std::string& sql) { return kxvmDbPrepare(db, sql) && kxvmDbExecute(db); }
};

TEST_F(CatalogueTest, ADatabaseWithoutFormatsGetsSomeThatWork) {
    const auto formats = kxvmLoadFormatCatalog(db);
    for (const KX_FORMATKIND kind : {KXFK_STRING, KXFK_NUMBER, KXFK_DATE, KXFK_TIME, KXFK_DATETIME}) {
        int count = 0;
        for (const KX_DISPLAYFORMAT& each : formats) {
            count += each.kind == kind;
            EXPECT_TRUE(each.kind != kind || kxvmIsFormat(each.format, kind)) << each.name;
        }
        EXPECT_GT(count, 0) << char(kind);
    }
    EXPECT_TRUE(kxvmDbTableList(db).empty()) << "nobody reports on the program's own tables";

    EXPECT_FALSE(run("SELECT * FROM kxcat_formats")) << "nobody has added one";
    ASSERT_TRUE(kxvmAddDisplayFormat(db, {"Our own", "0.000", KXFK_NUMBER})) << db.errorText;
    EXPECT_EQ(kxvmLoadFormatCatalog(db).size(), formats.size() + 1);
    ASSERT_TRUE(run("DELETE FROM kxcat_formats WHERE name <> 'Currency'"));
    EXPECT_EQ(kxvmLoadFormatCatalog(db).size(), formats.size() + 1) << "it is read once";
    ASSERT_TRUE(kxvmDbConnect(db, login));
    EXPECT_EQ(kxvmLoadFormatCatalog(db).size(), 1u);
}

TEST_F(CatalogueTest, AReadOnlyDatabaseHasTheFirstCataloguesToo) {
    ASSERT_TRUE(run("CREATE TABLE pay (id INT)") && run("PRAGMA query_only = ON"));
    EXPECT_FALSE(kxvmLoadFormatCatalog(db).empty());
    EXPECT_FALSE(kxvmLoadEditStyleCatalog(db).empty());
    EXPECT_EQ(db.errorCode, 0);
    EXPECT_FALSE(kxvmSaveEditStyle(db, {{.name = "a", .first = "1", .isNew = true}}));
    EXPECT_NE(db.errorText, "");
}

TEST_F(CatalogueTest, ACatalogueThatCannotBeReadIsAnError) {
    kxvmDbDisconnect(db);
    EXPECT_TRUE(kxvmLoadFormatCatalog(db).empty());
    EXPECT_NE(db.errorCode, 0);
}

TEST_F(CatalogueTest, EachKindOfEditStyleComesBackAsItWasDefined) {
    constexpr std::uint32_t kSpin = 0x20000000;
    constexpr std::uint32_t kCodeTable = 0x00800000;
    const struct {
        std::vector<PZV_ESDEFROW> rows;
        PZV_EDITSTYLE style;
    } cases[] = {
        {{{"it's", "Yes/No", KXSC_CHECKBOX, true, 0x80000000, 1, ""},
          {"it's", "Y", KXSC_CHECKBOX, true, 0, 2, ""},
          {"it's", "N", KXSC_CHECKBOX, true, 0, 3, ""}},
         {.style = 0x80000004, .values = "Yes//No\tY/Yes//No\tN/", .name = "it's"}},
        {{{"edit", "12", KXSC_EDIT, true, kCodeTable, 1, "ü"},
          {"edit", "#,##0", KXSC_EDIT, true, 0, 2, "1"},
          {"edit", "one", KXSC_EDIT, true, 0, 3, ""},
          {"edit", "1", KXSC_EDIT, true, 0, 4, ""}},
         {.style = kCodeTable | 1,
          .values = "one\t1/",
          .format = "#,##0",
          .name = "edit",
          .focusRectangle = true,
          .limit = 12,
          .accelerator = "ü"}},
        {{{"radio", "2", KXSC_RADIOBUTTONS, true, 0, 1, ""},
          {"radio", "a", KXSC_RADIOBUTTONS, true, 0, 2, ""},
          {"radio", "1", KXSC_RADIOBUTTONS, true, 0, 3, ""},
          {"radio", "b", KXSC_RADIOBUTTONS, true, 0, 4, ""},
          {"radio", "2", KXSC_RADIOBUTTONS, true, 0, 5, ""}},
         {.style = 0x08, .values = "a\t1/b\t2/", .name = "radio", .limit = 2}},
        {{{"list", "5", KXSC_DROPDOWNLIST, true, 0, 1, "L"}},
         {.style = 0x02, .name = "list", .limit = 5, .accelerator = "L"}},
        {{{"child", "d_states", KXSC_DROPDOWNCHILD, true, 0x100000, 1, "7"},
          {"child", "code", KXSC_DROPDOWNCHILD, true, 0, 2, "c"},
          {"child", "state", KXSC_DROPDOWNCHILD, true, 0, 3, "150,8"}},
         {.style = 0x100010,
          .childObject = "d_states",
          .displayColumn = "state",
          .dataColumn = "code",
          .name = "child",
          .percentWidth = 150,
          .limit = 7,
          .accelerator = "c",
          .lines = 8}},
        {{{"wide", "d_states", KXSC_DROPDOWNCHILD, true, 0, 1, ""},
          {"wide", "code", KXSC_DROPDOWNCHILD, true, 0, 2, ""},
          {"wide", "state", KXSC_DROPDOWNCHILD, true, 0, 3, "150"}},
         {.style = 0x10,
          .childObject = "d_states",
          .displayColumn = "state",
          .dataColumn = "code",
          .name = "wide",
          .percentWidth = 150}},
        {{{"mask", "###", KXSC_EDITMASK, true, kSpin, 1, "11m"},
          {"mask", "1~10", KXSC_EDITMASK, true, 0, 2, "3"},
          {"mask", "one", KXSC_EDITMASK, true, 0, 3, ""},
          {"mask", "1", KXSC_EDITMASK, true, 0, 4, ""}},
         {.style = kSpin | 0x20,
          .values = "one\t1/",
          .format = "###",
          .spinRange = "1~10",
          .name = "mask",
          .focusRectangle = true,
          .limit = 3,
          .accelerator = "m",
          .type = 2}},
    };
    for (const auto& each : cases)
        ASSERT_TRUE(kxvmSaveEditStyle(db, each.rows)) << each.style.name << db.errorText;
    ASSERT_TRUE(kxvmDbConnect(db, login));
    for (const auto& each : cases) EXPECT_EQ(kxvmGetEditStyle(db, each.style.name), each.style);

    std::vector<PZV_ESDEFROW> changed = cases[3].rows;
    changed[0].first = "9";
    EXPECT_FALSE(kxvmSaveEditStyle(db, changed)) << "a new style took the place of an old one";
    EXPECT_NE(db.errorText, "");
    changed[0].isNew = false;
    EXPECT_TRUE(kxvmSaveEditStyle(db, changed)) << db.errorText;
    EXPECT_EQ(kxvmGetEditStyle(db, "list")->limit, 9);

    const PZV_EDITSTYLE mask = std::end(cases)[-1].style;
    EXPECT_TRUE(kxvmEditStyleFits(mask, 2) && kxvmEditStyleFits(mask, 12) && !kxvmEditStyleFits(mask, 4));
    EXPECT_TRUE(kxvmEditStyleFits(cases[0].style, 4));
}

TEST(ValueFormats, ReadWhatAPersonTypedAndShowItInAFormat) {
    KX_DATETIME moment;
    EXPECT_EQ(kxvmDateTimeFromText(moment, "13/31/2024", 2), 2);
    ASSERT_EQ(kxvmDateTimeFromText(moment, "2024-05-31", 2), 0);
    EXPECT_EQ(kxvmFormatDateTime("[SHORTDATE]", moment).text, "05/31/2024");
    EXPECT_EQ(kxvmFormatDateTime("dd.mm.yyyy", moment).text, "31.05.2024");
    EXPECT_EQ(kxvmNumTextToC("1,234.5"), "1234.5");
    EXPECT_EQ(kxvmNumTextToC("x"), "");
    EXPECT_EQ(kxvmFormatNumber("[General]", 1234.5).text, "1234.5");
    const KX_SHOWNVALUE red = kxvmFormatNumber("0;[red]-0", -3);
    EXPECT_EQ(red.text, "-3");
    EXPECT_EQ(red.color, 0x0000FFu);
    EXPECT_EQ(kxvmFormatString("@@-@", "abc").text, "ab-c");
}

}  // namespace
