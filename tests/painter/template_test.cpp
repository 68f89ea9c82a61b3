// XML templates: the document behind the view, and the view as a person uses it.
#include <algorithm>
#include <filesystem>
#include <fstream>

#include "control/control.h"
#include "dialogs/template/template_dialogs.h"
#include "host/commands.h"
#include "painter/editing/column_map.h"
#include "painter/editing/erase.h"
#include "painter/editing/rename.h"
#include "painter/selection/selection.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/program.h"
#include "tests/temporary_folder.h"
#include "views/template/new_template.h"

using xmltemplate::Document;

namespace {

ZVE_XMLTEMPLATE Stored(const std::string& xml) {
    ZVE_XMLTEMPLATE stored;
    stored.name = "t";
    stored.xml = xml;
    return stored;
}

std::string TextOf(const Document& document) {
    return document.stored().xml;
}

// ---- The tree in a document window ----

HWND TreeIn(HWND window) {
    if (GetClassName(window) == WC_TREEVIEW) return window;
    for (HWND child = GetWindow(window, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
        if (const HWND tree = TreeIn(child)) return tree;
    return nullptr;
}

HTREEITEM Next(HWND tree, HTREEITEM item, WPARAM relation) {
    return reinterpret_cast<HTREEITEM>(
        SendMessage(tree, TVM_GETNEXTITEM, relation, reinterpret_cast<LPARAM>(item)));
}

TVITEM ItemOf(HWND tree, HTREEITEM handle) {
    TVITEM item;
    item.mask = TVIF_TEXT | TVIF_PARAM;
    item.hItem = handle;
    SendMessage(tree, TVM_GETITEM, 0, reinterpret_cast<LPARAM>(&item));
    return item;
}

// "a(b,c)" for an item and those in it.
std::string Shape(HWND tree, HTREEITEM item) {
    std::string shape = ItemOf(tree, item).pszText;
    const HTREEITEM first = Next(tree, item, TVGN_CHILD);
    for (HTREEITEM child = first; child; child = Next(tree, child, TVGN_NEXT))
        shape += (child == first ? "(" : ",") + Shape(tree, child);
    return first ? shape + ")" : shape;
}

// Behind the declaration.
HTREEITEM RootOf(HWND tree) {
    return Next(tree, Next(tree, nullptr, TVGN_ROOT), TVGN_NEXT);
}

HTREEITEM Find(HWND tree, HTREEITEM item, const std::string& text) {
    if (ItemOf(tree, item).pszText == text) return item;
    for (HTREEITEM child = Next(tree, item, TVGN_CHILD); child; child = Next(tree, child, TVGN_NEXT))
        if (const HTREEITEM found = Find(tree, child, text)) return found;
    return nullptr;
}

void Select(HWND tree, const std::string& text) {
    SendMessage(tree, TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(Find(tree, RootOf(tree), text)));
}

// Which commands the menu of an item offers, and which are marked.
struct Offered {
    std::vector<unsigned> usable, marked;
};
void Collect(HMENU menu, Offered& offered) {
    for (int i = 0; i < GetMenuItemCount(menu); ++i) {
        if (const HMENU popup = GetSubMenu(menu, i)) {
            Collect(popup, offered);
            continue;
        }
        const int state = GetMenuState(menu, static_cast<unsigned>(i), MF_BYPOSITION);
        const auto id = static_cast<unsigned>(GetMenuItemID(menu, i));
        if (id && !(state & MF_GRAYED)) offered.usable.push_back(id);
        if (state & MF_CHECKED) offered.marked.push_back(id);
    }
}
// On the label of an item, which is selected then.
POINT PlaceOf(HWND tree, const std::string& text) {
    Select(tree, text);
    SendMessage(tree, TVM_ENSUREVISIBLE, 0, SendMessage(tree, TVM_GETNEXTITEM, TVGN_CARET, 0));
    RECT area;
    GetClientRect(tree, &area);
    for (int y = 0; y < area.bottom; y += 4)
        for (int x = 0; x < area.right; x += 8) {
            TVHITTESTINFO hit;
            hit.pt = {x, y};
            SendMessage(tree, TVM_HITTEST, 0, reinterpret_cast<LPARAM>(&hit));
            if (hit.flags & TVHT_ONITEMLABEL && hit.hItem == Next(tree, nullptr, TVGN_CARET)) return hit.pt;
        }
    ADD_FAILURE() << text << " isn't there";
    return {};
}
Offered MenuOf(HWND tree, const std::string& text) {
    Offered offered;
    const PopupMenuAnswers answers([&](HMENU menu) {
        Collect(menu, offered);
        return 0u;
    });
    const POINT place = PlaceOf(tree, text);
    MouseClick(tree, place.x, place.y, MouseButton::Right);
    return offered;
}

// As it is dragged out of the list of columns.
void DropColumn(const PZV_PAINTER& painter, WORD column, HWND tree, const std::string& element) {
    static HWND source, target;
    static POINT place;
    source = painter.designWindow;
    target = tree;
    place = PlaceOf(tree, element);
    MousePress(source, 5, 5);
    SetTimer(source, 99, 1, [](HWND window, UINT, std::uintptr_t id, DWORD) {
        KillTimer(window, id);
        POINT point = place;
        ClientToScreen(target, &point);
        ScreenToClient(source, &point);
        MouseMove(source, point.x, point.y);
        MouseRelease(source, point.x, point.y);
    });
    painter.registry->QueryService<IKX_DropService>()->StartDrag(source,
                                                                 {.format = KXDRAG_COLUMN, .column = column});
    PumpMessages();
}

void RunCommand(HWND tree, unsigned command) {
    SendMessage(GetParent(tree), WM_COMMAND, command, 0);
    PumpMessages();
}

void TypeLabel(const std::string& text) {
    TypeText(text);
    KeyPress(VK_RETURN);
    PumpMessages();
}

ZVE_XMLTEMPLATES TemplatesOf(const PZV_PAINTER& painter) {
    return zveGetExportSettings(painter.object->source.get()).templates;
}

void Save(HWND tree, const std::string& name) {
    During([&] { RunCommand(tree, IDM_SAVE_AS_3258); },
           [&](HWND dialog) {
               SetDlgItemText(dialog, save_template::kName, "");
               SetFocus(GetDlgItem(dialog, save_template::kName));
               TypeText(name);
               Press(dialog, IDOK);
           });
}

void Rename(PZV_PAINTER& painter, const std::string& from, const std::string& to) {
    pzvEdit(painter, PZVSTEP_CHANGE, {}, [&] {
        pzvEditControls(painter, PZVSTEP_CHANGE, {&Control(painter, from)},
                        [&](PZV_SAVEDCONTROL& control) { control.rename(to); });
        const auto column = static_cast<std::size_t>(Control(painter, to).number("id") - 1);
        pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
            object.first(zve::Section::TABLE)->children[column].set("name", to);
        });
        pzvRenameReferences(painter, from, to);
    });
}

}  // namespace

TEST(TemplateDocument, ComesBackAsItWasStored) {
    ZVE_XMLTEMPLATE stored = Stored(
        "<?xml version=\"1.0\" encoding=\"UTF-8\" standalone=\"no\"?><!DOCTYPE r SYSTEM \"r.dtd\"><r><g "
        "__kxband=\"group\"><d __kxband=\"detail\" a=\"1\"><![CDATA[a\nb]]></d></g><!-- x --></r>");
    stored.comment = "c";
    stored.encoding = "latin1";
    stored.systemId = "r.dtd";
    stored.options =
        "<?xml version=\"1.0\" encoding=\"UTF-8\"?><options><schema><prefix></prefix><uri>a&amp;b</uri>"
        "</schema></options>";
    Document document;
    ASSERT_TRUE(document.load(stored)) << document.getLastError();
    EXPECT_EQ(document.stored(), stored);
    EXPECT_EQ(document.schema.uri, "a&b");
    EXPECT_EQ(document.detail()->GetTagName(), "d");
    EXPECT_EQ(document.groupHeaders(), 1);
    EXPECT_EQ(Document::attributesOf(*document.detail()).size(), 1u) << "the band's mark is none";
    EXPECT_FALSE(document.load(Stored("<r>")));
}

TEST(TemplateDocument, RootAndTypeAreCalledAlike) {
    Document document;
    ASSERT_TRUE(document.load(Stored("<r a=\"1\"><b/></r>")));
    document.setDocType("s", "", "s.dtd");
    EXPECT_EQ(TextOf(document), "<!DOCTYPE s SYSTEM \"s.dtd\"><s a=\"1\"><b/></s>");
    document.setElement("t", {.edited = document.root()});
    EXPECT_EQ(TextOf(document), "<!DOCTYPE t SYSTEM \"s.dtd\"><t a=\"1\"><b/></t>");
}

TEST(TemplateDocument, RefusesWithoutAChange) {
    Document document;
    const std::string text = "<r a=\"1\"><b __kxband=\"detail\"><c/></b></r>";
    ASSERT_TRUE(document.load(Stored(text)));
    IKX_XmlElement& edited = *document.detail();
    EXPECT_FALSE(document.setElement("1", {.edited = &edited}));
    EXPECT_FALSE(document.setElement("ok", {{"x", "1"}, {"y z", "2"}}, edited));
    EXPECT_FALSE(document.setProcessingInstruction("XML", "a", {.parent = &edited}));
    EXPECT_FALSE(document.setCDataSection("a", {}));
    EXPECT_FALSE(document.getLastError().empty());
    EXPECT_EQ(TextOf(document), text);
}

TEST(TemplateDocument, TheDetailMovesOnWhenItsElementGoes) {
    Document document;
    ASSERT_TRUE(document.load(Stored("<r><a/><b __kxband=\"detail\"/><!--x--><c/></r>")));
    document.remove(*document.detail());
    EXPECT_EQ(document.detail()->GetTagName(), "c");
    document.remove(*document.detail());
    EXPECT_EQ(document.detail()->GetTagName(), "a");
    document.remove(*document.detail());
    EXPECT_FALSE(document.detail());
}

TEST(TemplateDocument, OnlyOuterElementsStartGroups) {
    Document document;
    ASSERT_TRUE(
        document.load(Stored("<r><outer><beside/><d __kxband=\"detail\"><inner/></d></outer><other/></r>")));
    const auto canStart = [&](const std::string& name) {
        IKX_XmlNode* node = document.root();
        while (node->GetNodeName() != name) node = xmltemplate::nextNode(node, document.root());
        return document.canStartGroupHeader(*node);
    };
    EXPECT_TRUE(canStart("outer") && canStart("other"));
    EXPECT_FALSE(canStart("beside") || canStart("d") || canStart("inner"));
}

TEST_F(ProgramTest, NewTemplatesFollowTheDesign) {
    const std::pair<const char*, const char*> cases[] = {
        {"salaries_by_department",
         "salaries_by_department(salaries_by_department_row(dept_name(dept_name),"
         "salaries_by_department_group1("},
        {"sales_overview", "sales_overview(sales_graph(zv_graph),salaries_by_department(zv_salaries))"},
    };
    for (const auto& [entry, begin] : cases) {
        ASSERT_TRUE(open(entry));
        const HWND tree = TreeIn(document);
        const std::string shape = Shape(tree, RootOf(tree));
        EXPECT_EQ(shape.substr(0, std::string(begin).size()), begin) << shape;
        EXPECT_TRUE(close()) << "nothing to save";
    }
}

TEST_F(ProgramTest, NewTemplatesNameEachColumnSoThatItsValuesCome) {
    const TemporaryFolder folder;
    const std::string path = folder / "odd.srz";
    std::ofstream(path)
        << "release 9;\r\nzevoform(units=1)\r\ndetail(height=20)\r\n"
           "table(column=(type=char(9) name=City)column=(type=long name=like)column=(type=long))"
           "group(level=1 header.height=20 trailer.height=0 by=(\"city\"))"
           "column(band=detail id=1 name=City x=\"0\" y=\"0\" height=\"16\" width=\"90\")";
    document = kxsysOpenObject(app, path);
    PumpMessages();
    const HWND tree = TreeIn(document);
    const std::string shape = Shape(tree, RootOf(tree));
    EXPECT_NE(shape.find("(city(city),odd_group1("), shape.npos) << shape;
    EXPECT_NE(shape.find("(#2)"), shape.npos) << shape;
    EXPECT_NE(shape.find("(#3)"), shape.npos) << shape;
    const MessageBoxAnswers no([](const ShownMessageBox&) { return IDNO; });
    for (const WORD column : {1, 2, 3}) {
        RunCommand(tree, IDM_NEW);
        DropColumn(*pzvPainterIn(document), column, tree, "odd_row");
        const std::string name = column == 1 ? "City" : "#" + std::to_string(column);
        EXPECT_EQ(Shape(tree, RootOf(tree)), "odd(odd_row(" + name + "))");
    }
}

TEST_F(ProgramTest, TemplatesAreStoredInTheObjectAndCanBeUndone) {
    PZV_PAINTER* painter = open("employee_list");
    const HWND tree = TreeIn(document);
    Save(tree, "Mine");
    ASSERT_TRUE(TemplatesOf(*painter).find("mine"));
    SetFocus(tree);
    Select(tree, "emp_id");
    KeyPress(VK_F1 + 1);
    PumpMessages();
    TypeLabel("number");
    RunCommand(tree, IDM_SAVE_3257);
    EXPECT_NE(TemplatesOf(*painter).find("mine")->xml.find("<number>"), std::string::npos);
    painter->undoStack->Undo();
    EXPECT_EQ(TemplatesOf(*painter).find("mine")->xml.find("<number>"), std::string::npos);
    {
        MessageBoxAnswers answers({IDCANCEL});
        EXPECT_FALSE(close()) << "the template is unsaved again";
        EXPECT_EQ(answers.shown().front().text, "Save changes to\r\nmine?");
    }
    MessageBoxAnswers answers({IDNO, IDNO});
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, NewNodesAreTypedInTheTree) {
    open("employee_list");
    const HWND tree = TreeIn(document);
    SetFocus(tree);
    Select(tree, "emp_name");
    const std::string before = Shape(tree, RootOf(tree));
    RunCommand(tree, IDM_ELEMENT_3276);
    KeyPress(VK_ESCAPE);
    PumpMessages();
    EXPECT_EQ(Shape(tree, RootOf(tree)), before) << "given up";
    {
        MessageBoxAnswers answers({IDOK});
        RunCommand(tree, IDM_ELEMENT_3276);
        TypeLabel("no name");
        EXPECT_EQ(answers.shown().size(), 1u);
        TypeLabel("extra");
    }
    EXPECT_NE(Shape(tree, RootOf(tree)).find("emp_id(emp_id),extra,emp_name("), std::string::npos)
        << Shape(tree, RootOf(tree));
    MessageBoxAnswers answers({IDNO});
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, UndoInTheTreeTakesBackWhatWasDoneThere) {
    PZV_PAINTER* painter = open("employee_list");
    const HWND tree = TreeIn(document);
    const auto shape = [&] { return Shape(tree, RootOf(tree)); };
    const auto press = [&](int key) {
        KeyPress(key, MK_CONTROL);
        PumpMessages();
        return shape();
    };
    pzvEditDesign(*painter, PZVSTEP_CHANGE,
                  [](zve::Object& object) { object.need(zve::Section::OBJECT).set("color", "255"); });
    const unsigned long designs = painter->undoStack->StepToUndo();
    const std::string whole = shape();
    SetFocus(tree);
    {
        MessageBoxAnswers answers({IDYES});
        Select(tree, "emp_id");
        KeyPress(VK_DELETE);
        PumpMessages();
    }
    const std::string without = shape();
    Save(tree, "mine");
    RunCommand(tree, IDM_ELEMENT);
    TypeLabel("more");
    const std::string more = shape();
    EXPECT_EQ(press('Z'), without);
    EXPECT_TRUE(TemplatesOf(*painter).find("mine"));
    EXPECT_EQ(press('Z'), without) << "stored no more";
    EXPECT_FALSE(TemplatesOf(*painter).find("mine"));
    EXPECT_EQ(press('Z'), whole);
    EXPECT_EQ(ItemOf(tree, Next(tree, nullptr, TVGN_CARET)).pszText, "emp_id");
    EXPECT_EQ(press('Z'), whole);
    EXPECT_EQ(painter->undoStack->StepToUndo(), designs) << "of another view";
    press('Y');
    press('Y');
    EXPECT_EQ(press('Y'), more);
    // Its steps would bring back the former name.
    Click(*painter, "emp_name");
    Rename(*painter, "emp_name", "person");
    SetFocus(tree);
    const std::string renamed = shape();
    EXPECT_NE(renamed, more);
    EXPECT_EQ(press('Z'), renamed);
    MessageBoxAnswers answers({IDNO, IDNO});
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, TheEditMenuDeletesTheNodeThatItsKeyDeletes) {
    open("employee_list");
    const HWND tree = TreeIn(document);
    SetFocus(tree);
    SendMessage(tree, TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(RootOf(tree)));
    EXPECT_FALSE(ChooseMenuCommand(app->frameWindow, IDM_DELETE)) << "the root stays";
    Select(tree, "emp_id");
    const MessageBoxAnswers answers({IDYES, IDNO});
    EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_DELETE));
    PumpMessages();
    EXPECT_EQ(Shape(tree, RootOf(tree)).find("emp_id"), std::string::npos);
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, UndoTakesBackTheFirstNameWhileItIsTyped) {
    ASSERT_TRUE(open("employee_list"));
    const HWND tree = TreeIn(document);
    const std::string before = Shape(tree, RootOf(tree));
    SetFocus(tree);
    Select(tree, "emp_name");
    RunCommand(tree, IDM_ELEMENT_3276);
    EXPECT_FALSE(ChooseMenuCommand(app->frameWindow, IDM_UNDO)) << "nothing is typed yet";
    TypeText("extra");
    EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_UNDO));
    PumpMessages();
    EXPECT_EQ(Shape(tree, RootOf(tree)), before);
    EXPECT_TRUE(ChooseMenuCommand(app->frameWindow, IDM_REDO)) << "it was a step";
}

TEST_F(ProgramTest, SavingTakesTheNameThatIsTyped) {
    const TemporaryFolder folder;  // others read the samples
    const std::string library = folder / "objects.kxl";
    std::filesystem::copy_file(SampleLibrary(), library);
    kxvmLibListSet({library});
    document = kxsysOpenObject(app, kxvmLibJoinName(library, "employee_list"));
    PumpMessages();
    PZV_PAINTER* painter = pzvPainterIn(document);
    ASSERT_TRUE(painter);
    const HWND tree = TreeIn(document);
    Save(tree, "mine");
    SetFocus(tree);
    Select(tree, "emp_name");
    RunCommand(tree, IDM_ELEMENT_3276);
    TypeText("extra");
    KeyPress('S', MK_CONTROL);
    PumpMessages();
    EXPECT_NE(TemplatesOf(*painter).find("mine")->xml.find("<extra/>"), std::string::npos);

    const std::string stored = TemplatesOf(*painter).find("mine")->xml;
    RunCommand(tree, IDM_ELEMENT_3276);
    TypeText("no name");
    MessageBoxAnswers answers({IDOK});
    EXPECT_TRUE(pzvAsk(pzvPublisherOf(*painter), PZVOC_FINISHEDITS));
    EXPECT_EQ(answers.shown().size(), 1u);
    PumpMessages();
    KeyPress(VK_ESCAPE);
    PumpMessages();
    EXPECT_EQ(TemplatesOf(*painter).find("mine")->xml, stored);
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, MenusOfferWhatFitsTheNode) {
    open("salaries_by_department");
    const HWND tree = TreeIn(document);
    const auto has = [](const std::vector<unsigned>& commands, unsigned id) {
        return std::ranges::find(commands, id) != commands.end();
    };
    const Offered root = MenuOf(tree, "salaries_by_department");
    EXPECT_TRUE(has(root.usable, IDM_TEXT_3271) && !has(root.usable, IDM_DELETE_3283) &&
                !has(root.usable, IDM_XML_DECLARATION));
    const Offered field = MenuOf(tree, "emp_name");
    EXPECT_TRUE(has(field.usable, IDM_TEXT_3279) && has(field.usable, IDM_DELETE_3283) &&
                field.marked.empty());
    EXPECT_FALSE(has(field.usable, IDM_TEXT_3271)) << "it has one";
    EXPECT_EQ(MenuOf(tree, "salaries_by_department_group1").marked, std::vector{IDM_STARTS_GROUP_HEADER});
    EXPECT_EQ(MenuOf(tree, "salaries_by_department_group2").marked, std::vector{IDM_STARTS_DETAIL});
    EXPECT_TRUE(close());
}

TEST_F(ProgramTest, ReferencesFollowControls) {
    PZV_PAINTER* painter = open("employee_list");
    const HWND tree = TreeIn(document);
    const auto hasReference = [&](const std::string& name) {
        return Shape(tree, RootOf(tree)).find("salary(" + name + ")") != std::string::npos;
    };
    const auto isStoredWith = [&](const std::string& name) {
        return TemplatesOf(*painter).find("first")->xml.find("<salary>" + name) != std::string::npos;
    };
    Save(tree, "first");
    Save(tree, "second");
    Rename(*painter, "salary", "pay");
    EXPECT_TRUE(hasReference("pay") && isStoredWith("pay"));
    painter->undoStack->Undo();
    EXPECT_TRUE(hasReference("salary") && isStoredWith("salary")) << "one step";

    Click(*painter, "salary");
    pzvDeleteSelected(*painter);
    EXPECT_FALSE(hasReference("salary"));
    const auto relabel = [&](const std::string& from, const std::string& to) {
        SetFocus(tree);
        Select(tree, from);
        KeyPress(VK_F1 + 1);
        PumpMessages();
        TypeLabel(to);
    };
    relabel("salary", "pay");
    painter->undoStack->Undo();
    relabel("pay", "salary");
    EXPECT_TRUE(hasReference("salary")) << "whatever has changed since";
    MessageBoxAnswers answers({IDNO, IDNO});
    EXPECT_TRUE(close());
    EXPECT_EQ(answers.shown().size(), 1u) << "only the object has changes";
}

TEST_F(ProgramTest, AStoredTemplateLosesReferencesAsTheViewDoes) {
    PZV_PAINTER* painter = open("salaries_by_department");
    const HWND tree = TreeIn(document);
    SetFocus(tree);
    Select(tree, "salary");
    KeyPress(VK_DOWN);  // from the element to what it holds
    During([&] { RunCommand(tree, IDM_EDIT_3282); },
           [](HWND dialog) {
               SetFocus(GetDlgItem(dialog, control_reference::kControls));
               TypeText("share");
               Press(dialog, IDOK);
           });
    Save(tree, "first");
    const auto holdsShare = [&] { return Shape(tree, RootOf(tree)).find("(share)") != std::string::npos; };
    ASSERT_TRUE(holdsShare()) << Shape(tree, RootOf(tree));
    Click(*painter, "share");
    pzvDeleteSelected(*painter);
    EXPECT_FALSE(holdsShare());
    const MessageBoxAnswers answers({IDNO, IDNO});
    EXPECT_TRUE(close());
    EXPECT_EQ(answers.shown().size(), 1u) << "only the object has changes";
}

TEST_F(ProgramTest, ReferencesStayWhenOtherColumnsComeIn) {
    PZV_PAINTER* painter = open("employee_list");
    const HWND tree = TreeIn(document);
    std::vector<PZV_PLACEDCOLUMN> columns = pzvTableColumns(*painter);
    std::erase_if(columns,
                  [](const PZV_PLACEDCOLUMN& column) { return column.element.value("name") == "status"; });
    columns.push_back({0, columns.front().element});
    columns.back().element.set("name", "place");
    columns.back().element.set("dbname", "department.location");
    {
        const MessageBoxAnswers told;  // what was said of the column
        pzvSetTableColumns(*painter, PZVSTEP_CHANGE, std::move(columns));
    }
    const std::string shape = Shape(tree, RootOf(tree));
    EXPECT_NE(shape.find("salary(salary)"), std::string::npos);
    EXPECT_NE(shape.find("place"), std::string::npos) << "nobody has worked on it yet";
    EXPECT_EQ(shape.find("status"), std::string::npos);
    MessageBoxAnswers answers({IDNO, IDNO});
    EXPECT_TRUE(close());
}

// Whether a view shows them or not.
TEST_F(ProgramTest, StoredTemplatesFollowNames) {
    PZV_PAINTER* painter = open("employee_list");
    const auto store = [&](const std::string& xml) {
        ZVE_XMLTEMPLATES templates;
        templates.store(Stored(xml));
        pzvEditDesign(*painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
            zveWriteTemplates(templates, object.need(zve::Section::EXPORT_XML));
        });
    };
    const std::pair<const char*, const char*> cases[] = {
        {"<r a=\"salary\"/>", "<r a=\"pay\"/>"},
        {"<r a=\"Salary\"/>", "<r a=\"Salary\"/>"},
        {"<r a=\"~tSalary * 2\" b=\"salary~tsalary &gt; 1\"/>", "<r a=\"~tpay * 2\" b=\"pay~tpay &gt; 1\"/>"},
        {"<r>salary</r>", "<r>pay</r>"},
        {"<r>upper('salary') + string(Salary)</r>", "<r>upper('salary') + string(pay)</r>"},
        {"<r>Monthly salary</r>", "<r>Monthly salary</r>"},
        {"<r><![CDATA[salary~tsalary > 1]]></r>", "<r><![CDATA[salary~tpay > 1]]></r>"},
    };
    for (const auto& [before, after] : cases) {
        store(before);
        Rename(*painter, "salary", "pay");
        EXPECT_EQ(TemplatesOf(*painter).all().front().xml, after);
        painter->undoStack->Undo();
        EXPECT_EQ(TemplatesOf(*painter).all().front().xml, before);
    }
    const std::string all = "<r a=\"salary_total\"><p>salary</p><t>salary_total</t></r>";
    store(all);
    pzvSelectGobs(*painter, {Control(*painter, "salary").gob, Control(*painter, "salary_total").gob});
    pzvDeleteSelected(*painter);
    EXPECT_EQ(TemplatesOf(*painter).all().front().xml, "<r a=\"\"><p>salary</p><t/></r>")
        << "the table still has its column";
    painter->undoStack->Undo();
    EXPECT_EQ(TemplatesOf(*painter).all().front().xml, all);
    MessageBoxAnswers answers({IDNO});
    EXPECT_TRUE(close()) << "only the object has changes";
    EXPECT_EQ(answers.shown().size(), 1u);
}

TEST_F(ProgramTest, AttributesAreEditedInAGrid) {
    open("employee_list");
    const HWND tree = TreeIn(document);
    const auto edit = [&](const std::function<void(HWND dialog, HWND grid)>& act) {
        During([&] { RunCommand(tree, IDM_EDIT_ADD_ATTRIBUTE); },
               [&](HWND dialog) {
                   act(dialog, GetDlgItem(dialog, xml_attributes::kGrid));
                   Press(dialog, IDOK);
               });
        return ItemOf(tree, Next(tree, nullptr, TVGN_CARET)).pszText;
    };
    Select(tree, "emp_id");
    const std::string label = edit([](HWND, HWND grid) {
        zveSetItemString(grid, 1, 1, "a");
        zveSetItemString(grid, 1, 2, "salary");
        zveSetItemString(grid, 1, 4, "salary > 1");
        zveSendMessage(grid, ZVEM_INSERT_ROW, 0, 0);
        zveSetItemString(grid, 2, 1, "b");
        zveSetItemString(grid, 2, 2, "salary");
        zveSetItemString(grid, 2, 3, "text");
    });
    EXPECT_EQ(label, "emp_id a=salary~tsalary > 1 b=\"text\"");
    const std::string without = edit([](HWND dialog, HWND grid) {
        std::string control;
        zveGetItemString(grid, 1, 2, &control);
        EXPECT_EQ(control, "salary");
        zveSetItemString(grid, 1, 1, nullptr);
        SetDlgItemText(dialog, xml_attributes::kName, "id");
    });
    EXPECT_EQ(without, "id b=\"text\"");
    MessageBoxAnswers answers({IDNO});
    EXPECT_TRUE(close());
}
