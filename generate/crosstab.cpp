/*
 * Turns a base object, which holds plain rows and a crosstab definition, into a finished crosstab,
 * and recovers such a base from an existing one. `Defining` runs the definition dialog or skips
 * it; both ways build through `accept`, which keeps the result in `built_` and, unless the
 * crosstab is dynamic, retrieves the rows through a hidden control to fix its columns. For a
 * changed crosstab the base is described anew, then given the old definition and names. With
 * another data source the names must be matched before the list items that no longer compile are
 * dropped.
 */
#include "generate/crosstab.h"

#include <algorithm>

#include "control/control.h"
#include "dialogs/columns/expression.h"
#include "dialogs/presentation/rename.h"
#include "engine/access/scope.h"
#include "engine/engine.h"
#include "engine/object/column_type.h"
#include "engine/property/letter_case.h"
#include "generate/data_source.h"
#include "generate/result_columns.h"
#include "newobject/newobject.h"
#include "painter/object/messages.h"
#include "painter/parts/design.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "win32/owned.h"

namespace {

using zve::Element;
using zve::Section;

// ---- Retrieving the rows of a static one ----

constexpr std::uintptr_t kBegin = 1;
constexpr DialogControl kRetrievalControls[] = {dialog::label("Retrieving data...", 102).at(0, 0).size(30)};
constexpr DialogControl kRetrievalButtons[] = {dialog::cancel()};
constexpr DialogTemplate kRetrievalLayout{"Crosstab Retrieval", kRetrievalControls, kRetrievalButtons,
                                          DialogButtons::Bottom};

// It begins once the dialog shows. Cancel keeps what has come.
std::intptr_t RetrievalProcedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    constexpr UINT kOnceShown = 10;
    const auto control = reinterpret_cast<HWND>(GetWindowLong(dialog, GWL_USERDATA));
    switch (message) {
        case WM_INITDIALOG:
            // The control's handle comes as the dialog's parameter and is kept here for the
            // messages that follow.
            SetWindowLong(dialog, GWL_USERDATA, lParam);
            // Retrieving right here would hold up WM_INITDIALOG, and the dialog wouldn't show
            // until the rows were there.
            SetTimer(dialog, kBegin, kOnceShown, nullptr);
            return true;
        case WM_TIMER:
            // A timer repeats until it is killed. Left running, it could start a second retrieval
            // while the first one still handles messages.
            KillTimer(dialog, kBegin);
            // Ends with 1 when the retrieval succeeded and 0 when it gave a negative result.
            // `withFixedColumns` compares with 1, since a dialog that can't be opened may return
            // -1.
            EndDialog(dialog, zveSendMessage(control, ZVEM_RETRIEVE, 0, 0) >= 0);
            return true;
        case WM_COMMAND:
            // Doesn't close the dialog: the retrieval is told to stop, and the timer's branch ends
            // the dialog once ZVEM_RETRIEVE returns.
            if (LOWORD(wParam) == IDCANCEL) zveEndRetrieve(control);
            return true;
        default:
            return false;
    }
}

// ---- The definition ----

class Defining {
  public:
    explicit Defining(const PZV_CROSSTABREQUEST& request) : request_(request) {}

    PZV_COMPILED run() {
        const ZVE_CROSSTABDIALOG dialog{
            .rename = [this](HWND owner, const ZVE_OBJECT& base,
                             const std::string& name) { return rename(owner, base, name); },
            .edit =
                [this](HWND owner, const ZVE_OBJECT& base, const std::string& text) {
                    constexpr int kForCrosstab = -3;
                    return pzvExpressionDialog(*pzvRecordOf(request_.app, request_.title, base), owner,
                                               {.text = text, .functionsFor = kForCrosstab});
                },
            .refuse = [this](HWND owner, const std::string& list,
                             const std::string& reason) { refuse(owner, list, reason); },
            .accept = [this](HWND owner, const ZVE_OBJECT& base) { return accept(owner, base); },
            .help =
                [this] {
                    constexpr unsigned kTopic = 104;
                    kxsysShowHelpTopic(request_.app, kTopic);
                }};
        // `accept` fills `built_` while the dialog runs; when the dialog returns false, whatever
        // was built is dropped with this object.
        return zveEditCrosstab(request_.owner, *request_.base, dialog) ? std::move(built_) : nullptr;
    }
    PZV_COMPILED build() { return accept(request_.owner, *request_.base) ? std::move(built_) : nullptr; }

  private:
    std::optional<std::string> rename(HWND owner, const ZVE_OBJECT& base, const std::string& name) const {
        const auto painter = pzvRecordOf(request_.app, request_.title, base);
        // The rename dialog works on a copy, so a cancelled one leaves nothing changed and gives
        // no name.
        std::string renamed = name;
        return pzvRenameDialog(*painter, renamed, owner, painter->names) ? std::optional(renamed)
                                                                         : std::nullopt;
    }

    void refuse(HWND owner, const std::string& list, const std::string& reason) const {
        // An empty list counts as blank too. The person is then asked for an expression instead of
        // being shown the engine's reason.
        const bool isBlank = list.find_first_not_of(' ') == std::string::npos;
        if (isBlank)
            tell(owner, texts::kNoExpression, MB_ICONEXCLAMATION);
        else
            MessageBox(owner, reason + pzvFormatFromId(texts::kCorrectReferences, {list}), request_.title,
                       MB_ICONHAND);
    }

    void tell(HWND owner, unsigned text, UINT flags) const {
        MessageBox(owner, LoadString(zvResources(), text), request_.title, flags);
    }

    bool accept(HWND owner, const ZVE_OBJECT& base) {
        std::string told;
        // Replaces what an earlier attempt left. `told` can hold text although the crosstab was
        // built; it is then shown as a warning and the work goes on.
        built_.reset(zveBuildCrosstab(base, request_.before, told));
        if (!built_)
            tell(owner, texts::kCrosstabFailed, MB_ICONEXCLAMATION);
        else if (!told.empty())
            MessageBox(owner, told, request_.title, MB_ICONEXCLAMATION);
        const bool isDynamic = base.object.first(Section::OBJECT)->flag("crosstab.dynamic");
        // `withFixedColumns` still reads `built_`, which is replaced after it returns. Its null
        // makes the whole attempt fail.
        if (built_ && !isDynamic) built_ = withFixedColumns(owner, base);
        return built_ != nullptr;
    }

    PZV_COMPILED withFixedColumns(HWND owner, const ZVE_OBJECT& base) const {
        constexpr int kControlId = 2000;
        // The control gets a copy, because it takes the object over while `base` stays the
        // caller's.
        PZV_COMPILED rows(zveCopyObject(&base));
        const win32::Owned control(zveCreateWindow("kxzv90", "", WS_CHILD, 0, 0, 0, 0, owner, kControlId,
                                                   zvResources(), rows.get()));
        if (!control) return nullptr;
        // Must come after the check: until the window exists the copy is still ours to free, and
        // from then on freeing it here would be a second time.
        rows.release();
        // Needed before the dialog opens, as its timer starts the retrieval on this transaction.
        zveSetTransObject(control, request_.app->transaction);
        PZV_COMPILED fixed;
        const bool isRetrieved =
            DialogBoxIndirectParam(zvResources(), kRetrievalLayout, owner, RetrievalProcedure,
                                   reinterpret_cast<LPARAM>(control.get())) == 1;
        // A retrieval without rows isn't enough, since the fixed columns are made from the data.
        // The person is then told that data is needed, with the last message added if there is
        // one.
        if (isRetrieved && zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0) > 0) {
            kxsysMessageById(request_.app, zvResources(), texts::kBuildingCrosstab, KXMSG_PLAIN);
            fixed.reset(zveBuildStaticCrosstab(control, *built_));
            kxsysMessageById(request_.app, zvResources(), texts::kReady, KXMSG_PLAIN);
        } else {
            const std::string reason = zveLastMessage(control);
            const std::string text = LoadString(zvResources(), texts::kCrosstabNeedsData);
            MessageBox(owner, reason.empty() ? text : text + "\n\n" + reason, request_.title, MB_OK);
        }
        return fixed;
    }

    // Held by reference, so the request must outlive this object.
    const PZV_CROSSTABREQUEST& request_;
    PZV_COMPILED built_;
};

void CopyDefinition(zve::Object& base, const zve::Object& before) {
    base.need(Section::OBJECT) = *before.first(Section::OBJECT);
    if (const Element* definition = before.first(Section::CROSSTAB))
        base.need(Section::CROSSTAB) = *definition;
    // Fills gaps only: what the new table already has wins. The old arguments are never taken
    // over, because they belong to the old source and the new one may have none.
    Element& table = base.need(Section::TABLE);
    for (const zve::Attribute& attribute : before.first(Section::TABLE)->attributes)
        if (attribute.property.known() && attribute.property != zve::PropertyId("arguments") &&
            !table.has(attribute.property))
            table.attributes.push_back(attribute);
}

// Nothing: the database gives it for the first time.
using Names = std::vector<std::optional<std::string>>;

// The columns keep the names that the person gave them; new ones avoid those.
void KeepNames(zve::Object& base, const Names& names) {
    std::vector<Element>& columns = base.need(Section::TABLE).children;
    const auto isTaken = [&](const std::string& name) {
        return std::ranges::any_of(names,
                                   [&](const auto& other) { return other && zve::sameName(*other, name); });
    };
    // Names and columns are paired by position. Where the counts differ, the columns beyond the
    // shorter list keep the names they have.
    for (std::size_t i = 0; i < std::min(columns.size(), names.size()); ++i) {
        const std::string own(columns[i].value("name"));
        std::string name = names[i].value_or(own);
        // With "total" kept by another column, a new column "total" becomes "total_1", or
        // "total_2" if "total_1" is kept as well. A kept name itself is never numbered.
        for (int number = 1; !names[i] && isTaken(name); ++number) name = own + '_' + std::to_string(number);
        columns[i].set("name", name);
    }
    base.forgetNames();
}

// What can't be made any more would take the rest of its list along.
void DropInvalid(ZVE_OBJECT& base, const ZVE_OBJECT& former) {
    Element& definition = base.object.need(Section::CROSSTAB);
    // Two views of the same lists: `knew` resolves the former columns, `knows` those that are
    // there now.
    const zve::ObjectScope knew(former), knows(base);
    for (const zve::PropertyId list :
         {zve::PropertyId("columns"), zve::PropertyId("rows"), zve::PropertyId("values")}) {
        std::string error, kept;
        // Split with the former columns, as a single missing one would make the whole list fail
        // against the new ones. A list that doesn't even compile here is left as it is.
        const auto items = zve::Expression::compileList(definition.value(list), knew, error);
        if (!items) continue;
        // Each item is tried alone: of "region, sold" with `sold` gone, "region" remains. If none
        // compiles, the list becomes empty.
        for (const auto& item : *items)
            if (zve::Expression::compileList(item.text, knows, error))
                kept += (kept.empty() ? "" : ", ") + item.text;
        definition.set(list, kept);
    }
}

// Of what is reckoned a database may know only that it is a number.
void CopyTypes(zve::Object& base, const ZVE_OBJECT& crosstab) {
    const ZVE_OBJECT source = zveCrosstabSource(crosstab);
    std::vector<Element>& columns = base.need(Section::TABLE).children;
    const std::vector<Element>& before = source.object.first(Section::TABLE)->children;
    // Goes by position, which fits because both sides describe the same source.
    for (std::size_t i = 0; i < std::min(columns.size(), before.size()); ++i) {
        const std::string type(before[i].value("type"));
        const bool isLessExact = zve::columnType(columns[i].value("type")).type == zve::Type::Number;
        // A plain Number takes over the former type if that was numeric too. Any other new type
        // stands, and so does Number where the column used to be text.
        if (isLessExact && zve::isNumeric(zve::columnType(type).type)) columns[i].set("type", type);
    }
}

PZV_COMPILED Described(KX_TRANSACTION& transaction, const std::string& source, std::string_view arguments,
                       std::string& error, std::span<const ZVE_NEWCOLUMN> columns = {}) {
    constexpr std::string_view kStyle = "style(type=crosstab)";
    // Without described columns the database is asked. Either way empty syntax means failure, and
    // null is returned with the reason in `error`.
    const std::string syntax = columns.empty()
                                   ? pzvSyntaxOfSource(transaction, source, arguments, kStyle, error)
                                   : pzvSyntaxOfDescribed(columns, source, arguments, kStyle, error);
    return PZV_COMPILED(syntax.empty() ? nullptr : zveCompile(syntax));
}

// As the crosstab itself remembers them.
PZV_COMPILED Remembered(const ZVE_OBJECT& crosstab) {
    const ZVE_OBJECT source = zveCrosstabSource(crosstab);
    PZV_COMPILED base(zveCopyObject(&source));
    // The columns' own names serve as their database names too, since no database is asked here.
    for (Element& column : base->object.need(Section::TABLE).children)
        column.set("dbname", std::string(column.value("name")));
    return base;
}

}  // namespace

PZV_COMPILED pzvCrosstabBase(KX_TRANSACTION* transaction, const ZVE_OBJECT& crosstab, std::string& error) {
    const Element& table = *crosstab.object.first(Section::TABLE);
    const std::string source(pzvSourceIn(table));
    PZV_COMPILED base = transaction && !source.empty()
                            ? Described(*transaction, source, table.value("arguments"), error)
                            : nullptr;
    // A crosstab without a source, or over a procedure that couldn't be described, falls back on
    // its own columns. A SELECT that can't be described gives null instead.
    if (!base) return source.empty() || zveIsProcedureCall(source) ? Remembered(crosstab) : nullptr;
    // Comes before the names are read, because `zveGetCrosstabAttrs` works on the definition
    // copied here.
    CopyDefinition(base->object, crosstab.object);
    CopyTypes(base->object, crosstab);
    const std::vector<std::string> names =
        zveGetCrosstabAttrs(&crosstab, base->object.need(Section::CROSSTAB)).sourceNames;
    KeepNames(base->object, Names(names.begin(), names.end()));
    return base;
}

PZV_COMPILED pzvOtherCrosstabBase(KX_TRANSACTION& transaction, const std::string& source,
                                  std::string_view arguments, std::span<const ZVE_NEWCOLUMN> described,
                                  const ZVE_OBJECT& before, std::string& error) {
    // Kept apart from `error`, so that trouble with the old source isn't reported as trouble with
    // the new one.
    std::string formerError;
    const PZV_COMPILED former = pzvCrosstabBase(&transaction, before, formerError);
    PZV_COMPILED base = Described(transaction, source, arguments, error, described);
    if (!base) return nullptr;
    CopyDefinition(base->object, before.object);
    // Without the former columns there is nothing to match names or check expressions against, so
    // the definition stays as copied.
    if (!former) return base;
    const std::string_view sourceBefore = pzvSourceIn(*before.object.first(Section::TABLE));
    const std::vector<Element>& columns = former->object.first(Section::TABLE)->children;
    Names names;
    // A negative place marks a column that is new. With former names "region" and "sales", the
    // places 1 and -1 give "sales" and no name.
    for (const int place : pzvFormerColumns({source, base->object.first(Section::TABLE)->children},
                                            {sourceBefore, columns}, kxvmDbDialect(transaction)))
        names.push_back(
            place < 0 ? std::nullopt
                      : std::optional(std::string(columns[static_cast<std::size_t>(place)].value("name"))));
    // Before `DropInvalid`, since the expressions use the kept names and would otherwise be
    // dropped although their columns are still there.
    KeepNames(base->object, names);
    DropInvalid(*base, *former);
    return base;
}

PZV_COMPILED pzvDefineCrosstab(const PZV_CROSSTABREQUEST& request) {
    return Defining(request).run();
}

PZV_COMPILED pzvBuildCrosstab(const PZV_CROSSTABREQUEST& request, const PZV_CROSSTABLISTS& lists) {
    // Writes into the caller's base, from which `accept` then builds.
    Element& definition = request.base->object.need(Section::CROSSTAB);
    definition.set("band", "foreground");
    definition.set("crosstabonly", "yes");
    definition.set("rows", lists.rows);
    definition.set("values", lists.values);
    definition.set("columns", lists.columns);
    // No definition dialog, but unless the base is marked dynamic the rows are still retrieved and
    // the retrieval dialog shows.
    return Defining(request).build();
}
