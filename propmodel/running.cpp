#include "propmodel/running.h"

#include <algorithm>

#include "control/control.h"
#include "dialogs/columns/expression.h"
#include "dialogs/columns/masks.h"
#include "engine/access/answer.h"
#include "engine/property/letter_case.h"
#include "painter/parts/design.h"
#include "propmodel/rows/rows.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "runtime/drawing/drawing.h"

namespace {

constexpr unsigned kPropertyChanged = 0x935;

// What has the properties; they share this, and one of them changes the name.
struct Owner {
    std::string name;
    std::weak_ptr<IMT_TypeQuery> type{};
};
using OwnerPointer = std::shared_ptr<Owner>;

class RunningVariable final : public IMT_VariableQuery,
                              public IMT_VariableModify,
                              public IKX_PropertySet,
                              public IKX_VariableExprHandler,
                              public IMT_Notify,
                              public std::enable_shared_from_this<RunningVariable> {
  public:
    RunningVariable(const std::shared_ptr<KXServiceRegistry>& registry, HWND control, OwnerPointer owner,
                    const PZV_PROPERTY& row)
        : registry_(registry), control_(control), owner_(std::move(owner)), row_(row) {}

    void moveTo(HWND control) { control_ = control; }

    std::string GetName() const override { return std::string(row_.name); }
    HRESULT GetValue(std::string* value) override {
        const std::optional<zve::Answer> told = read();
        if (told) *value = shown(told->value);
        return told ? S_OK : E_FAIL;
    }
    HRESULT GetExpression(std::string* expression) override {
        const std::optional<zve::Answer> told = read();
        if (!told || told->expression.empty()) return E_FAIL;
        *expression = told->expression;
        return S_OK;
    }
    std::shared_ptr<IMT_TypeQuery> GetType() const override { return owner_->type.lock(); }
    HRESULT SetValue(std::string_view value) override {
        const std::optional<zve::Answer> told = read();
        return told ? change(*told, {taken(value), told->expression}) : E_FAIL;
    }
    HRESULT SetExpression(const std::optional<std::string>& expression) override {
        const std::optional<zve::Answer> told = read();
        return told ? change(*told, {told->value, expression.value_or("")}) : E_FAIL;
    }
    std::optional<std::string> QueryProperty(std::string_view name) const override {
        return zve::sameName(name, "kx_format") ? std::optional(pzvFormatOf(row_)) : std::nullopt;
    }
    bool EditExpression(bool fresh) override {
        const ZVE_OBJECT* object = zveGetControlObject(control_);
        const std::optional<zve::Answer> told = read();
        if (!object || !told) return false;
        const auto record = pzvRecordOf(kxsysGetApp(), LoadString(zvResources(), texts::kTitle), *object);
        const std::optional<std::string> edited = pzvExpressionDialog(
            *record, GetParent(control_),
            {.text = fresh ? std::string() : told->expression, .title = path(), .mayBeEmpty = true});
        return edited && *edited != told->expression && !FAILED(SetExpression(edited));
    }
    void Advise(IMT_VariableCallback* callback) override { callbacks_.push_back(callback); }
    void Unadvise(IMT_VariableCallback* callback) override { std::erase(callbacks_, callback); }

    HRESULT assign(const zve::Answer& told) {
        if (!zveModify(control_, assignments(told)).empty()) return E_FAIL;
        if (row_.property == zve::PropertyId("name")) owner_->name = told.value;
        SendMessage(GetParent(control_), WM_COMMAND,
                    MAKEWPARAM(static_cast<unsigned>(GetDlgCtrlID(control_)), kPropertyChanged),
                    reinterpret_cast<LPARAM>(control_));
        for (IMT_VariableCallback* callback : std::vector(callbacks_)) callback->OnValueChanged(*this);
        return S_OK;
    }

  private:
    std::optional<zve::Answer> read() const {
        if (!IsWindow(control_)) return std::nullopt;
        std::optional<zve::Answer> told = zve::readAnswer(row_.property, zveDescribe(control_, path()));
        if (told && isBackground() && zveDescribe(control_, modePath()) == std::to_string(TRANSPARENT))
            told->value = std::to_string(COLORNUMBER_TRANSPARENT);
        return told;
    }
    // A colour shows only behind what isn't transparent.
    std::string assignments(const zve::Answer& told) const {
        const std::string text = zve::assignment(path(), told);
        if (!isBackground()) return text;
        const int mode = pzvBackgroundMode(static_cast<DWORD>(zve::numberIn(told.value)), told.expression);
        return modePath() + '=' + std::to_string(mode) + ' ' + text;
    }
    bool isBackground() const { return row_.property == zve::PropertyId("background.color"); }
    std::string path() const {
        return owner_->name + '.' +
               std::string(row_.more.engineName.empty() ? row_.name : row_.more.engineName);
    }
    std::string modePath() const { return owner_->name + ".background.mode"; }
    bool isSpinRange() const { return row_.property == zve::PropertyId("editmask.spinrange"); }
    // The view's choices are numbers where the engine has words.
    std::string shown(const std::string& value) const {
        if (row_.name.ends_with(".Case")) return value == "upper" ? "1" : value == "lower" ? "2" : "0";
        const bool isOpenTable = row_.name == "Values" && !value.empty() && !value.ends_with('/');
        return isSpinRange() ? zveEscapeText(value) : isOpenTable ? value + '/' : value;
    }
    std::string taken(std::string_view value) const {
        return isSpinRange() ? pzvSpinRangeText(pzvReadSpinRange(value)) : std::string(value);
    }
    HRESULT change(const zve::Answer& before, const zve::Answer& after);

    std::weak_ptr<KXServiceRegistry> registry_;  // its undo steps keep this
    HWND control_;
    OwnerPointer owner_;
    const PZV_PROPERTY& row_;
    std::vector<IMT_VariableCallback*> callbacks_;
};

class UndoAssignment final : public IKX_Undo {
  public:
    UndoAssignment(std::shared_ptr<RunningVariable> variable, zve::Answer before, zve::Answer after)
        : variable_(std::move(variable)), before_(std::move(before)), after_(std::move(after)) {}
    HRESULT Undo() override { return variable_->assign(before_); }
    HRESULT Redo() override { return variable_->assign(after_); }
    std::string Describe() const override { return LoadString(zvResources(), PZVSTEP_CHANGE); }

  private:
    std::shared_ptr<RunningVariable> variable_;  // also when the host shows something else
    zve::Answer before_, after_;
};

HRESULT RunningVariable::change(const zve::Answer& before, const zve::Answer& after) {
    if (FAILED(assign(after))) return E_FAIL;
    const auto registry = registry_.lock();
    if (const auto undo = registry ? registry->QueryService<IKX_UndoStack>() : nullptr)
        undo->Push(std::make_shared<UndoAssignment>(shared_from_this(), before, after));
    return S_OK;
}

class RunningType final : public IMT_TypeQuery, public IKX_PropertySet {
  public:
    RunningType(const std::shared_ptr<KXServiceRegistry>& registry, HWND control, std::string_view name,
                std::string kind, const std::vector<PZV_PROPERTIES>& tables)
        : owner_(std::make_shared<Owner>(std::string(name))), kind_(std::move(kind)) {
        for (const PZV_PROPERTIES table : tables)
            for (const PZV_PROPERTY& row : table)
                if (isKnown(row) && !GetVariable(row.name))
                    variables_.push_back(std::make_shared<RunningVariable>(registry, control, owner_, row));
    }

    static std::shared_ptr<IMT_TypeQuery> create(const std::shared_ptr<KXServiceRegistry>& registry,
                                                 HWND control, std::string_view name, std::string kind,
                                                 const std::vector<PZV_PROPERTIES>& tables) {
        const auto type = std::make_shared<RunningType>(registry, control, name, std::move(kind), tables);
        type->owner_->type = type;
        return type;
    }

    std::string GetName() const override { return owner_->name; }
    std::optional<std::string> QueryProperty(std::string_view name) const override {
        return name == "kx_help" ? std::optional(kind_) : std::nullopt;
    }
    std::shared_ptr<IMT_VariableQuery> GetVariable(std::string_view name) const override {
        const auto found = std::ranges::find_if(
            variables_, [name](const auto& variable) { return zve::sameName(variable->GetName(), name); });
        return found == variables_.end() ? nullptr : *found;
    }
    std::vector<std::shared_ptr<IMT_VariableQuery>> EnumVariables() const override {
        return {variables_.begin(), variables_.end()};
    }

  private:
    // What only the painter knows is left out, and what only concerns the design.
    static bool isKnown(const PZV_PROPERTY& row) {
        constexpr std::string_view kOfDesigns[] = {"HTML",     "Export",     "Import",    "Print.Columns",
                                                   "Moveable", "Resizeable", "redoUnits", "Nest_Arguments"};
        return row.property.known() && std::ranges::none_of(kOfDesigns, [&](std::string_view begin) {
                   return row.name.starts_with(begin);
               });
    }

    OwnerPointer owner_;
    std::string kind_;
    std::vector<std::shared_ptr<RunningVariable>> variables_;
};

}  // namespace

#define CREATE(NAME, KIND, STYLE)                                                                 \
    PZV_RUNNINGTYPE(NAME) {                                                                       \
        return RunningType::create(registry, control, name, pzvTypeNameOf(PZV_KIND::KIND, STYLE), \
                                   pzvTablesOf(PZV_KIND::KIND, STYLE));                           \
    }
CREATE(PZV_MTCreateText, TEXT, 0)
CREATE(PZV_MTCreateBitmap, BITMAP, 0)
CREATE(PZV_MTCreateCompute, COMPUTE, 0)
CREATE(PZV_MTCreateOval, ELLIPSE, 0)
CREATE(PZV_MTCreateRect, RECTANGLE, 0)
CREATE(PZV_MTCreateRoundRect, ROUNDRECTANGLE, 0)
CREATE(PZV_MTCreateLine, LINE, 0)
CREATE(PZV_MTCreateDDZV, COLUMN, kDropDownChildStyle)
CREATE(PZV_MTCreateDDLB, COLUMN, kDropDownListStyle)
CREATE(PZV_MTCreateEdit, COLUMN, kEditStyle)
CREATE(PZV_MTCreateCheckbox, COLUMN, kCheckBoxStyle)
CREATE(PZV_MTCreateEditMask, COLUMN, kEditMaskStyle)
CREATE(PZV_MTCreateRadioButton, COLUMN, kRadioButtonsStyle)

std::shared_ptr<IMT_TypeQuery> PZV_MTCreateZV(const std::shared_ptr<KXServiceRegistry>& registry,
                                              HWND control) {
    return RunningType::create(registry, control, "Zevoform", "Zevoform_zv",
                               std::vector{pzvObjectProperties()});
}

void PZV_ResetHwnd(const IMT_TypeQuery& type, std::string_view property, HWND control) {
    if (const auto variable = std::dynamic_pointer_cast<RunningVariable>(type.GetVariable(property)))
        variable->moveTo(control);
}
