// Writing a letter in the design view.
#include "painter/editing/rich_text_design.h"

#include <algorithm>
#include <fstream>

#include "dialogs/columns/display_format.h"
#include "dialogs/columns/expression_parts.h"
#include "dialogs/columns/validation.h"
#include "dialogs/form/expressions.h"
#include "dialogs/presentation/input_field.h"
#include "dialogs/presentation/print_options.h"
#include "dialogs/presentation/rename.h"
#include "dialogs/presentation/rich_text.h"
#include "dialogs/presentation/rich_text_sheet.h"
#include "engine/source/writer.h"
#include "host/commands.h"
#include "painter/commands/command.h"
#include "painter/editing/editable_fields.h"
#include "painter/editing/rich_text_fields.h"
#include "painter/editing/table_columns.h"
#include "painter/object/expressions.h"
#include "painter/parts/design.h"
#include "tests/content.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/program.h"
#include "tests/temporary_folder.h"
#include "win32/testing_choosers.h"

namespace {

class RichTextDesign : public ProgramTest {
  public:
    RichTextDesign() {
        painter = open("welcome_letter");
        SetFocus(text());
        KeyPress(VK_HOME, MK_CONTROL);
    }
    HWND text() const { return painter->object->richText->active(); }
    void command(unsigned id) const {
        SendMessage(document, WM_COMMAND, id, 0);
        PumpMessages();
    }
    std::string written() const { return zve::writeObject(pzvWrittenObject(*painter)->object); }

    PZV_PAINTER* painter = nullptr;
};

TEST_F(RichTextDesign, KeepsWhatIsWrittenAsOneStep) {
    const std::string before = written();
    EXPECT_EQ(GetWindowText(text()).substr(0, 16), "Dear {emp_name},");
    TypeText("My ");
    pzvPublisherOf(*painter).Publish(nullptr, PZVOC_FINISHEDITS, 0, 0);
    EXPECT_NE(written().find("My Dear "), std::string::npos);
    EXPECT_NE(written().find("fldinst emp_name}"), std::string::npos);
    EXPECT_EQ(written().find("{emp_name}"), std::string::npos);  // only the window shows it so
    command(IDM_UNDO);
    EXPECT_EQ(written(), before);
    EXPECT_EQ(GetWindowText(text()).substr(0, 5), "Dear ");
}

TEST_F(RichTextDesign, SetsTabsOnItsRuler) {
    HWND ruler = GetWindow(painter->surface, GW_CHILD);
    while (ruler && GetClassName(ruler) != "KXRTCBARS80") ruler = GetWindow(ruler, GW_HWNDNEXT);
    ASSERT_TRUE(ruler);
    const std::string before = written();
    constexpr int kOrigin = 8, kInch = 96, kScale = 15;
    MousePress(ruler, kOrigin + kInch, kScale);
    for (const int inches : {3, 2}) MouseMove(ruler, kOrigin + inches * kInch, kScale);
    MouseRelease(ruler, kOrigin + 2 * kInch, kScale);
    EXPECT_EQ(richtext::GetDocument(text()).front().layout.tabs, std::vector<richtext::Tab>({{2880}}));
    command(IDM_UNDO);
    EXPECT_EQ(written(), before);
    EXPECT_EQ(richtext::GetDocument(text()).front().layout.tabs, std::vector<richtext::Tab>());
}

TEST_F(RichTextDesign, AFieldCanBeTypedAsItIsShown) {
    TypeText("{hire_date}{this} {{emp_name}, {");
    pzvPublisherOf(*painter).Publish(nullptr, PZVOC_FINISHEDITS, 0, 0);
    const richtext::Document shown = richtext::GetDocument(text());
    std::string pieces;
    for (const richtext::Piece& piece : shown.front().pieces)
        pieces += piece.field + (piece.field.empty() ? piece.text : "") + '|';
    EXPECT_EQ(pieces.substr(0, 44), "hire_date|{this} {|emp_name|, {Dear |emp_nam");
    TypeText("ok");
    EXPECT_EQ(GetWindowText(text()).substr(0, 39), "{hire_date}{this} {{emp_name}, {okDear ");
}

TEST_F(RichTextDesign, AFieldCanBeTypedAnewOverItself) {
    for (const int fields : {1, 2}) {
        KeyPress('A', MK_CONTROL);
        TypeText(fields == 1 ? "{emp_name}" : "{emp_name} {hire_date}");
        pzvPublisherOf(*painter).Publish(nullptr, PZVOC_FINISHEDITS, 0, 0);
        const std::vector<richtext::Piece> pieces = richtext::GetDocument(text()).front().pieces;
        EXPECT_EQ(std::ranges::count(pieces, "", &richtext::Piece::field), fields - 1);
        EXPECT_EQ(pieces.front().field, "emp_name");
    }
}

TEST_F(RichTextDesign, WhoTypesAFieldOverItselfTakesNothingElseBack) {
    TypeText("My ");
    pzvPublisherOf(*painter).Publish(nullptr, PZVOC_FINISHEDITS, 0, 0);
    const std::string before = written();
    for (int i = 0; i < 8; ++i) KeyPress(VK_RIGHT);
    SendMessage(text(), RTCM_SELECTWORD, 0, 0);
    TypeText("{emp_name}");
    command(IDM_UNDO);
    EXPECT_EQ(written(), before);
    command(IDM_REDO);
    EXPECT_EQ(written(), before);
}

TEST_F(RichTextDesign, BracesThatStoodInALetterStay) {
    pzvEditDesign(*painter, PZVSTEP_CHANGE, [](zve::Object& object) {
        object.need(zve::Section::DETAIL).set("text", "{\\rtf1 Write \\{emp_name\\} here.}");
    });
    PumpMessages();
    ASSERT_EQ(GetWindowText(text()).substr(0, 22), "Write {emp_name} here.");
    const auto fields = [&] {
        pzvPublisherOf(*painter).Publish(nullptr, PZVOC_FINISHEDITS, 0, 0);
        const richtext::Document shown = richtext::GetDocument(text());
        return std::ranges::count_if(shown.front().pieces,
                                     [](const richtext::Piece& piece) { return !piece.field.empty(); });
    };
    for (const int end : {VK_HOME, VK_END}) {
        KeyPress(end, MK_CONTROL);
        TypeText("!");
        EXPECT_EQ(fields(), 0);
    }
    TypeText("{emp_name}");
    EXPECT_EQ(fields(), 1);
}

TEST_F(RichTextDesign, TakesBackTheFirstLetter) {
    const std::string before = written();
    TypeText("M");
    const PZV_COMMAND& undo = *pzvFindCommand(IDM_UNDO);
    EXPECT_TRUE(pzvIsCommandEnabled(*painter, undo));
    command(IDM_UNDO);
    EXPECT_EQ(written(), before);
    EXPECT_FALSE(pzvIsCommandEnabled(*painter, undo));
}

TEST_F(RichTextDesign, PeopleGoOnTypingWhereTheyTookSomethingBack) {
    const auto firstLine = [&] { return GetWindowText(text()).substr(0, 26); };
    KeyPress(VK_END);
    TypeText(" welcome");
    command(IDM_UNDO);
    command(IDM_REDO);
    TypeText("!");
    EXPECT_EQ(firstLine(), "Dear {emp_name}, welcome!\n");
    command(IDM_UNDO);
    command(IDM_UNDO);
    TypeText("!");
    EXPECT_EQ(firstLine().substr(0, 18), "Dear {emp_name},!\n");
}

TEST_F(RichTextDesign, WhatIsSelectedStaysSoWhenItsLookIsTakenBack) {
    KeyPress('A', MK_CONTROL);
    KeyPress('B', MK_CONTROL);
    command(IDM_UNDO);
    TypeText("Hello");
    EXPECT_EQ(GetWindowText(text()), "Hello") << "all was selected";
}

TEST_F(RichTextDesign, UndoSaysWhatItTakesBack) {
    const auto undoText = [&] {
        const HMENU menu = kxsysGetFrameMenu(app, document);
        SendMessage(document, WM_INITMENU, reinterpret_cast<WPARAM>(menu), 0);
        const std::string text = GetMenuString(menu, IDM_UNDO, MF_BYCOMMAND);
        return text.substr(0, text.find('\t'));
    };
    const auto selectAll = [&] { SendMessage(text(), RTCM_SELECTALL, 0, 0); };
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[] { TypeText("My "); }, "&Undo Character Insert"},
        {[] { KeyPress(VK_BACK); }, "&Undo Backspace"},
        {[] { KeyPress(VK_DELETE); }, "&Undo Character Delete"},
        {[] { KeyPress(VK_RETURN); }, "&Undo Line Insert"},
        {[&] { selectAll(), KeyPress(VK_DELETE); }, "&Undo Line Delete"},
        {[&] { command(IDM_UNDO), selectAll(), command(IDM_CUT); }, "&Undo Block Cut"},
        {[&] { command(IDM_PASTE); }, "&Undo Block Paste"},
        {[&] { selectAll(), command(IDM_DELETE); }, "&Undo Block Clear"},
    };
    for (const auto& [act, expected] : cases) {
        act();
        EXPECT_EQ(undoText(), expected) << "while it is written";
        pzvPublisherOf(*painter).Publish(nullptr, PZVOC_FINISHEDITS, 0, 0);
        EXPECT_EQ(undoText(), expected) << "afterwards";
    }
}

// "{emp_name}" stands in the window, but it is one piece of the text.
TEST_F(RichTextDesign, AFieldIsOnePiece) {
    const auto fields = [&] {
        std::string fields;
        for (const richtext::Paragraph& paragraph : richtext::GetDocument(text()))
            for (const richtext::Piece& piece : paragraph.pieces)
                if (piece.field == "emp_name") fields += piece.text + (piece.format.bold ? "b " : " ");
        return fields;
    };
    const auto selectName = [&] {
        KeyPress(VK_HOME, MK_CONTROL);
        for (int i = 0; i < 8; ++i) KeyPress(VK_RIGHT);
        SendMessage(text(), RTCM_SELECTWORD, 0, 0);
    };
    const std::string plain = fields();
    selectName();
    KeyPress('B', MK_CONTROL);
    const std::string bold = "{emp_name}b " + plain.substr(plain.find(' ') + 1);
    EXPECT_EQ(fields(), bold);
    pzvPublisherOf(*painter).Publish(nullptr, PZVOC_FINISHEDITS, 0, 0);
    EXPECT_EQ(fields(), bold);
    richtext::Document stored =
        richtext::ReadRtf(painter->object->source->object.first(zve::Section::DETAIL)->value("text"));
    EXPECT_TRUE(stored.front().pieces.at(1).format.bold);
    selectName();
    TypeText("Xy");
    pzvPublisherOf(*painter).Publish(nullptr, PZVOC_FINISHEDITS, 0, 0);
    EXPECT_EQ(GetWindowText(text()).substr(0, 8), "Dear Xy,");
}

// Beside other signs a field's brace looks like one word with them.
TEST_F(RichTextDesign, AWordEndsWithItsField) {
    const auto typedOver = [&](const auto& select) {
        KeyPress('A', MK_CONTROL);
        TypeText("({emp_name}).");
        pzvPublisherOf(*painter).Publish(nullptr, PZVOC_FINISHEDITS, 0, 0);
        select();
        TypeText("x");
        return GetWindowText(text());
    };
    const auto selectAt = [&](int place) {
        KeyPress(VK_HOME, MK_CONTROL);
        for (int i = 0; i < place; ++i) KeyPress(VK_RIGHT);
        SendMessage(text(), RTCM_SELECTWORD, 0, 0);
    };
    const std::pair<int, const char*> cases[] = {
        {0, "x{emp_name})."}, {1, "(x)."}, {10, "(x)."}, {11, "({emp_name}x"}};
    for (const auto& [place, left] : cases) EXPECT_EQ(typedOver([&] { selectAt(place); }), left) << place;
    // On the right half of the first letter
    EXPECT_EQ(typedOver([&] { MouseDoubleClick(text(), 12, 15); }), "x{emp_name}).");
}

// What differs otherwise within the selection still does.
TEST_F(RichTextDesign, ChangesOnlyWhatWasChosenOnTheToolbar) {
    SendMessage(text(), RTCM_SELECTWORD, 0, 0);
    for (const int key : {'B', 'I', 'U'}) KeyPress(key, MK_CONTROL);
    SendMessage(text(), RTCM_SETCHARFORMAT, RTCS_BOLD | RTCS_ITALIC | RTCS_UNDERLINE | RTCS_STRIKEOUT, 20);
    SendMessage(text(), RTCM_SETFACENAME, 0, reinterpret_cast<LPARAM>("Courier New"));
    KeyPress(VK_END, MK_CONTROL);
    SendMessage(text(), RTCM_SELECTALL, 0, 0);
    PumpMessages();
    const auto formats = [&] {
        std::vector<richtext::Format> formats;  // of each letter
        for (const richtext::Paragraph& paragraph : richtext::GetDocument(text()))
            for (const richtext::Piece& piece : paragraph.pieces)
                formats.insert(formats.end(), std::max<std::size_t>(piece.text.size(), 1), piece.format);
        return formats;
    };
    const struct {
        unsigned changed;
        std::function<void(richtext::Format&, const richtext::Format& now)> change;
    } choices[] = {
        {KXSTYLE_UNDERLINE, [](auto& format, const auto& now) { format.underline = now.underline; }},
        {KXSTYLE_ITALIC, [](auto& format, const auto& now) { format.italic = now.italic; }},
        {KXSTYLE_STRIKEOUT, [](auto& format, const auto& now) { format.strikeOut = now.strikeOut; }},
        {KXSTYLE_SIZE, [](auto& format, const auto&) { format.halfPoints = 28; }},
        {KXSTYLE_FACE, [](auto& format, const auto&) { format.face = "Arial"; }},
        {KXSTYLE_BOLD, [](auto& format, const auto& now) { format.bold = now.bold; }},
    };
    for (const auto& choice : choices) {
        const std::vector<richtext::Format> before = formats();
        KXTEXTSTYLE style{.header = {nullptr, 0, KXN_TEXTSTYLE}, .height = -14, .face = "Arial"};
        style.changed = choice.changed;
        SendMessage(document, WM_NOTIFY, 0, reinterpret_cast<LPARAM>(&style));
        PumpMessages();
        std::vector<richtext::Format> expected = before;
        for (richtext::Format& format : expected) choice.change(format, formats().back());
        EXPECT_NE(formats(), before) << choice.changed;
        EXPECT_EQ(formats(), expected) << choice.changed;
    }
}

TEST_F(RichTextDesign, ShowsItsColorsOnTheToolbar) {
    using Colors = std::pair<DWORD, DWORD>;
    constexpr DWORD kRed = 0x0000FF, kYellow = 0x80FFFF, kGray = 0xC0C0C0;
    const auto shown = [&] {
        PumpMessages();
        constexpr std::size_t kWithoutControl = 4;
        return Colors(painter->defaults.textColors[kWithoutControl],
                      painter->defaults.backgroundColors[kWithoutControl]);
    };
    const auto choose = [&](unsigned box, COLORREF color) {
        KXCOLORCHOICE choice{.header = {nullptr, box, KXN_COLORCHOSEN}, .color = color};
        SendMessage(document, WM_NOTIFY, box, reinterpret_cast<LPARAM>(&choice));
    };
    choose(IDM_BACKGROUND_COLOR, kYellow);
    SendMessage(text(), RTCM_SELECTWORD, 0, 0);
    choose(IDM_TEXT_COLOR, kRed);
    EXPECT_EQ(shown(), Colors(kRed, kYellow));
    KeyPress(VK_HOME, MK_CONTROL);
    for (int i = 0; i < 8; ++i) KeyPress(VK_RIGHT);
    choose(IDM_BACKGROUND_COLOR, kGray);
    EXPECT_EQ(shown(), Colors(0, kGray)) << "a field has its own ground";
    KeyPress(VK_HOME, MK_CONTROL);
    EXPECT_EQ(shown(), Colors(kRed, kYellow));
    command(IDM_UNDO);
    command(IDM_UNDO);
    EXPECT_EQ(shown(), Colors(0, kYellow));
}

TEST_F(RichTextDesign, AnEmptiedTextKeepsItsLayout) {
    command(IDM_SELECT_ALL);
    SendMessage(text(), RTCM_SETALIGNMENT, 2, 0);
    command(IDM_DELETE);
    ASSERT_EQ(GetWindowText(text()), "");
    const auto stored =
        richtext::ReadRtf(painter->object->source->object.first(zve::Section::DETAIL)->value("text"));
    EXPECT_EQ(stored.front().layout.alignment, richtext::Alignment::Right);
}

// With its end, as three clicks mark it.
TEST_F(RichTextDesign, AlignsOnlyTheLineThatIsMarked) {
    KeyPress(VK_HOME, MK_CONTROL);
    TypeText("First");
    KeyPress(VK_RETURN);
    KeyPress(VK_HOME, MK_CONTROL);
    KeyPress(VK_DOWN, MK_SHIFT);
    SendMessage(text(), RTCM_SETALIGNMENT, 2, 0);
    const richtext::Document shown = richtext::GetDocument(text());
    ASSERT_GT(shown.size(), 1u);
    EXPECT_EQ(shown[0].layout.alignment, richtext::Alignment::Right);
    EXPECT_EQ(shown[1].layout.alignment, richtext::Alignment::Left);
}

// Who types on there goes on as in the others.
TEST_F(RichTextDesign, AlignsAnEmptyLastLineWithTheWholeText) {
    command(IDM_SELECT_ALL);
    TypeText("First");
    KeyPress(VK_RETURN);
    TypeText("Second");
    KeyPress(VK_RETURN);
    command(IDM_SELECT_ALL);
    SendMessage(text(), RTCM_SETALIGNMENT, 2, 0);
    const richtext::Document shown = richtext::GetDocument(text());
    ASSERT_EQ(shown.size(), 3u);
    EXPECT_EQ(shown[2].layout.alignment, richtext::Alignment::Right);
}

TEST_F(RichTextDesign, AlignsWhatHostsSend) {
    constexpr std::pair<unsigned, richtext::Alignment> kCommands[] = {
        {IDM_SEND_ALIGN_RIGHT, richtext::Alignment::Right},
        {IDM_SEND_ALIGN_CENTER, richtext::Alignment::Center},
        {IDM_SEND_ALIGN_LEFT, richtext::Alignment::Left}};
    for (const auto& [id, alignment] : kCommands) {
        command(id);
        EXPECT_EQ(richtext::GetLook(text()).alignment, alignment) << id;
    }
}

TEST_F(RichTextDesign, PlacesFieldsWhereThePersonClicks) {
    const std::string before = written();
    for (const char* name : {"zvdate", "zvdate1"}) {
        command(IDM_TODAY);
        MouseClick(text(), 12, 16);
        PumpMessages();
        EXPECT_NE(GetWindowText(text()).find("{" + std::string(name) + "}"), std::string::npos);
        EXPECT_NE(written().find("name=" + std::string(name) + " "), std::string::npos) << written();
        EXPECT_EQ(painter->tool, PZV_KIND::POINTER);
    }
    command(IDM_UNDO);
    command(IDM_UNDO);
    EXPECT_EQ(written(), before);
}

TEST_F(RichTextDesign, LeavesThePageNumberOfItsFooterAlone) {
    ASSERT_NE(written().find("fldinst zvpage}"), std::string::npos);
    command(IDM_PAGE_N_OF_N);
    MouseClick(text(), 12, 16);
    PumpMessages();
    EXPECT_NE(GetWindowText(text()).find("{zvpage1}"), std::string::npos);
    EXPECT_EQ(written().find("name=zvpage "), std::string::npos);
}

TEST_F(RichTextDesign, HasOneSheetForItsSettings) {
    using enum rich_text_sheet::Id;
    using print_options::kLeft, rich_text::kHeaderFooter;
    constexpr WPARAM kComputedPage = 1, kPrintPage = 2;
    const std::string before = written();
    const auto inSheet = [&](const std::function<void(HWND)>& act) {
        During([&] { painter->object->richText->editProperties(); },
               [&](HWND sheet) {
                   act(sheet);
                   PressSheet(sheet, PSBTN_OK);
               });
    };
    inSheet([](HWND) {});
    EXPECT_EQ(written(), before);
    EXPECT_FALSE(painter->undoStack->CanUndo());

    inSheet([&](HWND sheet) {
        Picture(sheet, "letter_definition");
        Press(Holder(sheet, kHeaderFooter), kHeaderFooter);
        SendMessage(sheet, PSM_SETCURSEL, kComputedPage, 0);
        const HWND fields = Holder(sheet, kDelete);
        MouseClick(GetDlgItem(fields, kFields), 20, 26);
        Picture(sheet, "letter_fields");
        Press(fields, kDelete);
        SendMessage(sheet, PSM_SETCURSEL, kPrintPage, 0);
        Picture(sheet, "letter_print");
        SetDlgItemText(Holder(sheet, kLeft), kLeft, "0.5");
    });
    for (const char* words : {"richtext.headerfooter=no", "print.margin.left = 500", "Personnel"})
        EXPECT_NE(written().find(words), std::string::npos) << words << " in " << written();
    EXPECT_EQ(written().find("today_c"), std::string::npos);
    command(IDM_UNDO);
    EXPECT_EQ(written(), before);
}

TEST_F(RichTextDesign, RefusesWhatAFieldCannotBe) {
    using enum input_field::Id;
    using display_format::kFormat;
    const std::string before = written();
    const MessageBoxAnswers told;
    SetFocus(GetDlgItem(painter->surface, 102));  // the footer: nobody has described its page
    KeyPress(VK_END, MK_CONTROL);
    During([&] { painter->object->richText->editProperties(); },
           [&](HWND sheet) {
               Picture(sheet, "letter_field");
               const HWND page = Holder(sheet, kExpression);
               EXPECT_EQ(GetDlgItemText(page, kName), "zvpage");
               SetDlgItemText(page, kExpression, "page(");
               PressSheet(sheet, PSBTN_OK);
               EXPECT_TRUE(IsWindow(sheet));
               SetDlgItemText(page, kExpression, "page() + 1");
               SendMessage(sheet, PSM_SETCURSEL, 1, 0);
               Picture(sheet, "letter_format");
               SetDlgItemText(Holder(sheet, kFormat), kFormat, "[nonsense]");
               PressSheet(sheet, PSBTN_OK);
               EXPECT_TRUE(IsWindow(sheet));
               SetDlgItemText(Holder(sheet, kFormat), kFormat, "000");
               PressSheet(sheet, PSBTN_OK);
           });
    EXPECT_EQ(told.shown().size(), 2U);
    EXPECT_NE(written().find("expression=\"page() + 1\""), std::string::npos) << written();
    EXPECT_NE(written().find("format=\"000\""), std::string::npos);
    command(IDM_UNDO);
    EXPECT_EQ(written(), before);
}

TEST_F(RichTextDesign, GivesAColumnItsRuleInTheFieldsSheet) {
    using input_field::kFixed, validation::kMessage;
    constexpr WPARAM kValidationPage = 2;
    const std::string before = written();
    for (int i = 0; i < 6; ++i) KeyPress(VK_RIGHT);
    const MessageBoxAnswers told;
    During([&] { painter->object->richText->editProperties(); },
           [&](HWND sheet) {
               Press(Holder(sheet, kFixed), kFixed);
               SendMessage(sheet, PSM_SETCURSEL, kValidationPage, 0);
               const HWND page = Holder(sheet, expression::kLastOperator);
               Picture(sheet, "letter_validation");
               SetDlgItemText(page, expression::kText, "len(emp_name) >");
               PressSheet(sheet, PSBTN_OK);
               ASSERT_TRUE(IsWindowVisible(sheet));
               SetDlgItemText(page, expression::kText, "len(emp_name) > 1");
               SetDlgItemText(page, kMessage, "'Who?'");
               PressSheet(sheet, PSBTN_OK);
           });
    EXPECT_EQ(told.shown().size(), 1U);
    const PZV_TABLECOLUMN& column = painter->object->table.columns.front();
    EXPECT_EQ(column.validation, "len(emp_name) > 1");
    EXPECT_EQ(column.validationMessage, "'Who?'");
    command(IDM_UNDO);
    EXPECT_EQ(written(), before);
}

// What came with a paste is taken back alone.
TEST_F(RichTextDesign, UndoesAPasteByItself) {
    KeyPress(VK_RIGHT, MK_SHIFT);
    KeyPress('C', MK_CONTROL);
    KeyPress(VK_HOME, MK_CONTROL);
    TypeText("My ");
    KeyPress('V', MK_CONTROL);
    EXPECT_EQ(GetWindowText(text()).substr(0, 9), "My DDear ");
    command(IDM_UNDO);
    EXPECT_EQ(GetWindowText(text()).substr(0, 8), "My Dear ");
    command(IDM_UNDO);
    EXPECT_EQ(GetWindowText(text()).substr(0, 5), "Dear ");
}

// A field of the text is a reference like any other.
TEST_F(RichTextDesign, FollowsItsColumns) {
    const std::string before = written();
    pzvRenameTableColumn(*painter, 1, "person");
    EXPECT_NE(written().find("fldinst person}"), std::string::npos) << written();
    EXPECT_NE(written().find("column( name=person id=1 "), std::string::npos) << written();
    EXPECT_EQ(GetWindowText(text()).substr(0, 14), "Dear {person},");
    pzvDeleteTableColumn(*painter, 3);
    EXPECT_EQ(written().find("location"), written().rfind("location")) << "only the SELECT names it still";
    EXPECT_NE(GetWindowText(text()).find("{dept_name} team in ."), std::string::npos);
    command(IDM_UNDO);
    command(IDM_UNDO);
    EXPECT_EQ(written(), before);
}

TEST_F(RichTextDesign, SaysWhichColumnsCanBeSaved) {
    const auto said = [&](const char* name) {
        return pzvFindRichTextField(painter->object->source->object, name)->value("tabsequence");
    };
    EXPECT_EQ(std::string(said("emp_name")) + std::string(said("dept_name")), "10");
    pzvFollowUpdates(*painter, {{1, false}, {2, true}});
    EXPECT_EQ(std::string(said("emp_name")) + std::string(said("dept_name")), "01");
    painter->undoStack->Undo();
    EXPECT_EQ(said("emp_name"), "1");
}

TEST_F(RichTextDesign, KnowsItsComputedFieldsEverywhere) {
    const auto computes = [&] { return pzvListNames(*painter, {.computes = true}); };
    EXPECT_EQ(computes(), std::vector<std::string>{"today_c"});
    EXPECT_EQ(pzvExpressionType(*painter, "string(today_c)"), int(zve::Type::String));

    // One that is asked for by its name is that one.
    const std::string before = written();
    command(IDM_COMPUTED_FIELD);
    During([&] { MouseClick(text(), 12, 16), PumpMessages(); },
           [](HWND dialog) {
               SetDlgItemText(dialog, expression::kText, " today_c");
               Press(dialog, IDOK);
           });
    EXPECT_NE(GetWindowText(text()).find("{today_c}"), std::string::npos);
    EXPECT_EQ(computes().size(), 1U);

    pzvRenameRichTextFields(*painter, {{"today_c", "written_on"}});
    EXPECT_EQ(computes(), std::vector<std::string>{"written_on"});
    EXPECT_NE(GetWindowText(text()).find("{written_on}"), std::string::npos);
    EXPECT_EQ(written().find("today_c"), std::string::npos);
    pzvRenameRichTextFields(*painter, {{"written_on", ""}});
    EXPECT_TRUE(computes().empty());
    EXPECT_EQ(written().find("written_on"), std::string::npos);
    for (int step = 0; step < 3; ++step) command(IDM_UNDO);
    EXPECT_EQ(written(), before);
}

// A computed field can have its first name back before anything is kept.
TEST_F(RichTextDesign, RenamesComputedFieldsInItsSheet) {
    using enum rich_text_sheet::Id;
    zve::Element other = pzvNewRichTextField(*painter, "next_day");
    other.set("expression", "relativeDate(today_c, 1)");
    pzvSetRichTextField(*painter, PZVSTEP_ADD, other);
    const std::string before = written();
    const MessageBoxAnswers told;
    const auto rename = [&](std::initializer_list<const char*> names) {
        During([&] { painter->object->richText->editProperties(); },
               [&](HWND sheet) {
                   SendMessage(sheet, PSM_SETCURSEL, 1, 0);
                   const HWND page = Holder(sheet, kRename);
                   for (const char* name : names) {
                       MouseClick(GetDlgItem(page, kFields), 20, 26);
                       During([&] { Press(page, kRename); },
                              [&](HWND dialog) {
                                  SetDlgItemText(dialog, renaming::kName, name);
                                  Press(dialog, IDOK);
                              });
                   }
                   PressSheet(sheet, PSBTN_OK);
               });
    };
    rename({"written_on", "today_c"});
    EXPECT_TRUE(told.shown().empty());
    EXPECT_EQ(written(), before);
    rename({"zvpage", "emp_name"});
    EXPECT_EQ(told.shown().size(), 2U) << "a page number and a column";
    EXPECT_EQ(written(), before);
    rename({"written_on"});
    EXPECT_NE(written().find("relativeDate(written_on, 1)"), std::string::npos) << written();
    EXPECT_EQ(written().find("today_c"), std::string::npos);
    command(IDM_UNDO);
    EXPECT_EQ(written(), before);
}

// Whoever wrote the object may have written its names otherwise.
TEST_F(RichTextDesign, ChangesFieldsWithCapitalsInTheirNames) {
    using enum input_field::Id;
    pzvEditDesign(*painter, PZVSTEP_CHANGE, [](zve::Object& object) {
        for (zve::Element& element : object.elements)
            if (element.value("name") == "today_c") element.set("name", "Today_C");
        object.forgetNames();
    });
    const MessageBoxAnswers told;
    SetFocus(GetDlgItem(painter->surface, 101));
    KeyPress(VK_END, MK_CONTROL);
    During([&] { painter->object->richText->editProperties(); },
           [&](HWND sheet) {
               const HWND page = Holder(sheet, kExpression);
               SetDlgItemText(page, kExpression, "today() + 0");
               SetDlgItemText(page, kName, "ZVPage");
               PressSheet(sheet, PSBTN_OK);
               EXPECT_EQ(told.shown().size(), 1U) << "the footer has a page number";
               SetDlgItemText(page, kName, "today_c");
               PressSheet(sheet, PSBTN_OK);
           });
    EXPECT_EQ(told.shown().size(), 1U);
    EXPECT_NE(written().find("today() + 0"), std::string::npos) << written();
}

TEST_F(RichTextDesign, TakesWhatIsTypedWhenAnotherOneWasOpenedInItsPlace) {
    const TemporaryFolder folder;
    const std::string path = folder / "other.srz";
    std::ofstream(path) << written();
    const ChooserAnswers chosen({path});
    command(IDM_OPEN_FILE);
    ASSERT_EQ(painter->objectName, path);
    TypeText("My ");
    EXPECT_EQ(GetWindowText(text()).substr(0, 8), "My Dear ");
}

TEST_F(RichTextDesign, InsertsFilesAndSaysWhenItCannot) {
    const std::string folder = testing::TempDir();
    std::ofstream(folder + "latin.txt") << "Gr\xFC\xDF"
                                           "e";
    std::ofstream(folder + "broken.png") << "no picture";
    const MessageBoxAnswers told;
    const auto insert = [&](unsigned id, const std::string& file) {
        const ChooserAnswers chosen({folder + file});
        command(id);
        if (id == IDM_PICTURE) MouseClick(text(), 12, 16);
        PumpMessages();
        EXPECT_EQ(chosen.shown().at(0).filter.starts_with("Pictures\t"), id == IDM_PICTURE);
    };
    insert(IDM_FILE, "latin.txt");
    EXPECT_EQ(GetWindowText(text()).substr(0, 12), "GrüßeDear ");
    const HWND detail = text();
    insert(IDM_INSERT_FILE_IN_FOOTER, "latin.txt");
    EXPECT_NE(text(), detail);
    EXPECT_NE(GetWindowText(text()).find("GrüßePage"), std::string::npos) << GetWindowText(text());
    EXPECT_TRUE(told.shown().empty());
    insert(IDM_FILE, "missing.txt");
    insert(IDM_PICTURE, "broken.png");
    EXPECT_EQ(told.shown().size(), 2U);
}

TEST_F(RichTextDesign, PrintsItsTextAndFields) {
    const std::string path = testing::TempDir() + "letter.pdf";
    const ChooserAnswers file({path});
    command(IDM_PRINT_DEFINITION);
    ASSERT_EQ(std::system(("pdftotext -layout '" + path + "' '" + path + ".txt'").c_str()), 0);
    const std::string printed = ContentOf(path + ".txt");
    for (const char* words : {"Zevoform: welcome_letter", "Dear {emp_name},", "Page {zvpage}", "Page: 2",
                              "Column: emp_name", "Computed Field: today()"})
        EXPECT_NE(printed.find(words), std::string::npos) << words << " in\n" << printed;
}

}  // namespace
