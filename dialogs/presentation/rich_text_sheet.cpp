/*
 * Shows a property sheet of four pages for a rich text and hands back what was entered.
 * pzvRichTextSheet copies the settings and the painter's computed fields into one record per page,
 * and the pages edit these copies. The field page keeps each field's former name beside its
 * present one, so that once the sheet has closed NewNames can tell renames and deletions by
 * comparing the list before with the list after. A cancelled sheet leaves the caller's settings as
 * they were.
 */
#include "dialogs/presentation/rich_text_sheet.h"

#include <utility>

#include "dialogs/form/expressions.h"
#include "dialogs/form/lists.h"
#include "dialogs/presentation/rename.h"
#include "engine/property/letter_case.h"
#include "resources/texts.h"

namespace {

constexpr unsigned kTopic = 244;

// ---- Its computed fields, also those that don't stand in the text

using enum rich_text_sheet::Id;

constexpr DialogControl kChanges[] = {
    dialog::button(kRename, "&Rename...").at(0, 0),
    dialog::button(kDelete, "&Delete").at(0, 1),
};
constexpr DialogControl kFieldControls[] = {
    dialog::control(WC_LISTVIEW, kFields, "", WS_TABSTOP | WS_BORDER | LVS_REPORT | LVS_SINGLESEL)
        .at(0, 0)
        .size(60, 12),
    dialog::panel(kChanges).at(1, 0),
};
constexpr DialogTemplate kFieldLayout{"Computed Fields", kFieldControls};
constexpr unsigned kFieldPage = 8374;
const zvDialogResource kKnownFields{kFieldPage, kFieldLayout};

// former stays what it was when the sheet opened, while name follows each renaming. A deleted
// field leaves the vector altogether.
struct Computed {
    std::string former, name, expression;
};
struct FieldPage {
    const PZV_PAINTER* painter = nullptr;
    std::vector<Computed> fields{};
    // Index into fields, -1 when no row is selected. It counts list rows and vector elements
    // alike, so List must add the fields in vector order.
    int row = -1;
    bool hasColumns = false;
};
constexpr forms::Field<FieldPage> kFieldFields[] = {{forms::Row{kFields}, &FieldPage::row}};

void AllowChanges(HWND dialog, const FieldPage& page) {
    for (const int button : {kRename, kDelete}) EnableWindow(GetDlgItem(dialog, button), page.row >= 0);
}

void List(HWND dialog, const FieldPage& page) {
    const HWND list = GetDlgItem(dialog, kFields);
    SendMessage(list, LVM_DELETEALLITEMS, 0, 0);
    int row = 0;
    for (const Computed& field : page.fields) forms::AddRow(list, row++, {field.name, field.expression});
}

void OpenFields(const forms::Place& place, FieldPage& page) {
    const HWND list = GetDlgItem(place.dialog, kFields);
    // exchange yields the old flag, so the columns are added at the first opening only; a later
    // one just refills the rows.
    if (!std::exchange(page.hasColumns, true)) {
        constexpr int kNameWidth = 150, kExpressionWidth = 280;
        forms::AddColumn(list, 0, kNameWidth, "Name");
        forms::AddColumn(list, 1, kExpressionWidth, "Expression");
    }
    List(place.dialog, page);
    AllowChanges(place.dialog, page);
}

// Those that there are now, those that there were, and those of columns, date and page. A field may have its
// own back.
PZV_NAMETABLE NamesTaken(const FieldPage& page, const Computed& renamed) {
    // The order matters: for a field renamed from a to b, a is erased first and b added after. If
    // another field has become a in the meantime, the loop puts a back as taken. Names of fields
    // deleted on the page aren't taken out.
    PZV_NAMETABLE names = page.painter->names;
    names.erase(renamed.former);
    for (const Computed& field : page.fields) names.try_emplace(field.name);
    for (const ZVE_COMMONFIELD& field : {ZVE_DATEFIELD, ZVE_PAGEFIELD})
        names.try_emplace(std::string(field.name));
    for (const PZV_TABLECOLUMN& column : page.painter->object->table.columns)
        names.try_emplace(zve::lowerCase(column.name));
    return names;
}

bool UseFields(HWND dialog, FieldPage& page, int control, unsigned notification) {
    AllowChanges(dialog, page);
    const bool isPressed = notification == BN_CLICKED && page.row >= 0;
    if (!isPressed || (control != kRename && control != kDelete)) return false;
    // page.row is at least 0 from here on. The erase below makes this iterator invalid, so nothing
    // may use it after that.
    const auto field = page.fields.begin() + page.row;
    if (control == kRename && !pzvRenameDialog(*page.painter, field->name, dialog, NamesTaken(page, *field)))
        return false;
    if (control == kDelete) {
        page.fields.erase(field);
        // The old index would now mean the next field or the end of the vector.
        page.row = -1;
    }
    List(dialog, page);
    AllowChanges(dialog, page);
    return true;
}

const forms::Form<FieldPage> kFieldForm{
    .fields = kFieldFields, .help = {0, kTopic}, .open = OpenFields, .used = UseFields};

std::intptr_t FieldProcedure(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerPage(kFieldForm, page, message, wParam, lParam);
}

// former and name start out equal, which NewNames later reads as unchanged. Each listed name must
// have a control in the object, since its expression is read at once.
std::vector<Computed> ComputedFields(const PZV_PAINTER& painter) {
    std::vector<Computed> fields;
    for (const std::string& name : pzvListNames(painter, {.computes = true}))
        fields.push_back(
            {name, name, std::string(painter.object->source->object.control(name)->value("expression"))});
    return fields;
}

// Enters every old field with an empty name first, then overwrites those that are still there.
// With a, b and c before, a renamed to x and b deleted, the map becomes a: x, b: empty, c: c, and
// the last step drops c as unchanged.
std::map<std::string, std::string, std::less<>> NewNames(const std::vector<Computed>& before,
                                                         const std::vector<Computed>& after) {
    std::map<std::string, std::string, std::less<>> names;
    for (const Computed& field : before) names[field.name];
    for (const Computed& field : after) names[field.former] = field.name;
    std::erase_if(names, [](const auto& entry) { return entry.first == entry.second; });
    return names;
}

// ---- The mouse pointer over it

enum PointerId { kPointer = 110 };

constexpr DialogControl kPointerControls[] = {
    dialog::label("&Pointer:").at(0, 0),
    dialog::comboBox(kPointer, CBS_DROPDOWN).at(0, 1).size(30),
};
constexpr DialogTemplate kPointerLayout{"Pointer", kPointerControls};
constexpr unsigned kPointerPage = 8375;
const zvDialogResource kKnownPointers{kPointerPage, kPointerLayout};

struct PointerPage {
    std::string pointer;
};
constexpr std::string_view kPointers[] = {"", "Arrow!", "Beam!", "Cross!", "HourGlass!", "Hand!"};
constexpr forms::Field<PointerPage> kPointerFields[] = {
    {forms::Word{kPointer, kPointers}, &PointerPage::pointer}};
const forms::Form<PointerPage> kPointerForm{.fields = kPointerFields, .help = {0, kTopic}};

std::intptr_t PointerProcedure(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerPage(kPointerForm, page, message, wParam, lParam);
}

}  // namespace

bool pzvRichTextSheet(const PZV_PAINTER& painter, HWND owner, PZV_RICHTEXTSETTINGS& settings) {
    // Kept as the state before, while the field page works on a copy of its own.
    const std::vector<Computed> computed = ComputedFields(painter);
    PZV_SHEET<PZV_RTDEFINITION> definition{.record = settings.definition};
    PZV_SHEET<FieldPage> fields{.record = {&painter, computed}};
    PZV_SHEET<PZV_PRINTSPEC> print{.record = settings.print, .units = painter.object->units};
    PZV_SHEET<PointerPage> pointer{.record = {settings.pointer}};
    const PROPSHEETPAGE pages[] = {
        forms::PageOf(PZV_RICHTEXTPAGE, "Definition", pzvRichTextPage, definition),
        forms::PageOf(kFieldPage, "Computed Fields", FieldProcedure, fields),
        forms::PageOf(PZV_PRINTPAGE, LoadString(zvResources(), texts::kPrintPage), PZV_PSXpspecDlgProc,
                      print),
        forms::PageOf(kPointerPage, "Pointer", PointerProcedure, pointer),
    };
    if (!forms::ShowSheet(owner, "RichText Properties", pages)) return false;
    // The values follow the member order of PZV_RICHTEXTSETTINGS. names is output only: what it
    // held on entry is never read.
    settings = {definition.record, NewNames(computed, fields.record.fields), print.record,
                pointer.record.pointer};
    return true;
}
