#include "generate/crosstab.h"

#include <algorithm>

#include "control/control.h"
#include "dialogs/columns/expression.h"
#include "dialogs/presentation/rename.h"
#include "engine/engine.h"
#include "newobject/newobject.h"
#include "painter/object/messages.h"
#include "painter/parts/design.h"
#include "resources/resources.h"
#include "resources/texts.h"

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
            SetWindowLong(dialog, GWL_USERDATA, lParam);
            SetTimer(dialog, kBegin, kOnceShown, nullptr);
            return true;
        case WM_TIMER:
            KillTimer(dialog, kBegin);
            zveSendMessage(control, ZVEM_RETRIEVE, 0, 0);
            EndDialog(dialog, zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0) > 0);
            return true;
        case WM_COMMAND:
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
            .mustBeComplete = request_.mustBeComplete,
            .rename = [this](HWND owner, const ZVE_OBJECT& base,
                             const std::string& name) { return rename(owner, base, name); },
            .edit =
                [this](HWND owner, const ZVE_OBJECT& base, const std::string& text) {
                    constexpr int kForCrosstab = -3;
                    return pzvExpressionDialog(*painterOf(base), owner,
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
        return zveEditCrosstab(request_.owner, *request_.base, dialog) ? std::move(built_) : nullptr;
    }

  private:
    // For dialogs that offer an object's columns: here they are those of the base.
    std::unique_ptr<PZV_PAINTER> painterOf(const ZVE_OBJECT& base) const {
        auto painter = std::make_unique<PZV_PAINTER>(request_.app, std::make_shared<KXServiceRegistry>());
        painter->title = request_.title;
        painter->object = std::make_unique<PZV_OBJECTDEF>();
        painter->object->table = pzvReadTableDefinition(&base);
        return painter;
    }

    std::optional<std::string> rename(HWND owner, const ZVE_OBJECT& base, const std::string& name) const {
        const auto painter = painterOf(base);
        std::string renamed = name;
        return pzvRenameDialog(*painter, renamed, owner, painter->names) ? std::optional(renamed)
                                                                         : std::nullopt;
    }

    void refuse(HWND owner, const std::string& list, const std::string& reason) const {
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
        std::string error;
        built_.reset(zveBuildCrosstab(base, request_.before, error));
        if (!built_) tell(owner, texts::kCrosstabFailed, MB_ICONEXCLAMATION);
        const bool isDynamic = base.object.first(Section::OBJECT)->flag("crosstab.dynamic");
        if (built_ && !isDynamic) built_ = withFixedColumns(owner, base);
        return built_ != nullptr;
    }

    PZV_COMPILED withFixedColumns(HWND owner, const ZVE_OBJECT& base) const {
        constexpr int kControlId = 2000;
        PZV_COMPILED rows(zveCopyObject(&base));
        const HWND control =
            zveCreateWindow("kxzv90", "", WS_CHILD, 0, 0, 0, 0, owner, kControlId, zvResources(), rows.get());
        if (!control) return nullptr;
        rows.release();
        zveSetTransObject(control, request_.app->transaction);
        PZV_COMPILED fixed;
        if (DialogBoxIndirectParam(zvResources(), kRetrievalLayout, owner, RetrievalProcedure,
                                   reinterpret_cast<LPARAM>(control)) == 1) {
            kxsysMessageById(request_.app, zvResources(), texts::kBuildingCrosstab, KXMSG_PLAIN);
            fixed.reset(zveBuildStaticCrosstab(control, *built_));
            kxsysMessageById(request_.app, zvResources(), texts::kReady, KXMSG_PLAIN);
        } else {
            tell(owner, texts::kCrosstabNeedsData, MB_OK);
        }
        DestroyWindow(control);
        return fixed;
    }

    const PZV_CROSSTABREQUEST& request_;
    PZV_COMPILED built_;
};

// The columns keep the names that the person gave them.
void TakeDefinition(ZVE_OBJECT& base, const ZVE_OBJECT& before) {
    const Element* definition = before.object.first(Section::CROSSTAB);
    base.object.need(Section::OBJECT) = *before.object.first(Section::OBJECT);
    if (!definition) return;
    base.object.need(Section::CROSSTAB) = *definition;
    Element& table = base.object.need(Section::TABLE);
    for (const zve::Attribute& attribute : before.object.first(Section::TABLE)->attributes)
        if (attribute.property.known() && !table.has(attribute.property))
            table.attributes.push_back(attribute);
    const std::vector<std::string> names = zveGetCrosstabAttrs(&before, *definition).sourceNames;
    std::vector<Element>& columns = table.children;
    for (std::size_t i = 0; i < std::min(columns.size(), names.size()); ++i) columns[i].set("name", names[i]);
    base.object.forgetNames();
}

}  // namespace

PZV_COMPILED pzvCrosstabBase(KX_TRANSACTION& transaction, const std::string& select,
                             std::string_view arguments, const ZVE_OBJECT* before) {
    std::string error;
    const std::string source =
        zveSyntaxFromSQL(transaction, select, arguments, "style(type=crosstab)", error);
    PZV_COMPILED base(source.empty() ? nullptr : zveCompile(source));
    if (!base) return nullptr;
    if (before) TakeDefinition(*base, *before);
    return base;
}

PZV_COMPILED pzvDefineCrosstab(const PZV_CROSSTABREQUEST& request) {
    return Defining(request).run();
}
