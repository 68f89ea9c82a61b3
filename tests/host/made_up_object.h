// An object with every kind of property, and somebody who owns it, for tests and pictures of the property
// view.
#pragma once

#include <algorithm>
#include <functional>
#include <map>

#include "host/propertyview.h"

// What happened, in order, as short texts.
using EventLog = std::vector<std::string>;

struct MadeUpProperty final : IMT_VariableQuery,
                              IMT_VariableModify,
                              IKX_PropertySet,
                              IKX_VariableExprHandler,
                              IMT_Notify {
    std::string GetName() const override { return name; }
    HRESULT GetValue(std::string* result) override {
        if (!readable) return E_FAIL;
        *result = value;
        return S_OK;
    }
    HRESULT GetExpression(std::string* result) override {
        if (expression.empty()) return E_FAIL;
        *result = expression;
        return S_OK;
    }
    std::shared_ptr<IMT_TypeQuery> GetType() const override { return nullptr; }
    HRESULT SetValue(std::string_view text) override {
        log->push_back("set " + name + "=" + std::string(text));
        if (text == refused) return E_FAIL;
        change(text);
        if (onSet) onSet();
        return S_OK;
    }
    HRESULT SetExpression(const std::optional<std::string>& text) override {
        expression = text.value_or("");
        return S_OK;
    }
    std::optional<std::string> QueryProperty(std::string_view what) const override {
        return what == "kx_format" ? std::optional(descriptor) : std::nullopt;
    }
    bool EditExpression(bool) override {
        log->push_back("expression of " + name);
        expression = "if(salary > 0, 1, 0)";
        return true;
    }
    void Advise(IMT_VariableCallback* callback) override { callbacks.push_back(callback); }
    void Unadvise(IMT_VariableCallback* callback) override { std::erase(callbacks, callback); }

    // As when the object is changed elsewhere.
    void change(std::string_view text) {
        value = text;
        for (IMT_VariableCallback* callback : std::vector(callbacks)) callback->OnValueChanged(*this);
    }

    std::string name, descriptor, value, expression;
    std::string refused = "refuse me";
    bool readable = true;
    std::function<void()> onSet;
    std::vector<IMT_VariableCallback*> callbacks;
    EventLog* log = nullptr;
};

struct MadeUpObject final : IMT_TypeQuery {
    MadeUpObject(std::string itsName, EventLog& itsLog) : name(std::move(itsName)), log(itsLog) {}

    MadeUpProperty& add(std::string property, std::string descriptor, std::string value = "") {
        auto made = std::make_shared<MadeUpProperty>();
        made->name = std::move(property);
        made->descriptor = std::move(descriptor);
        made->value = std::move(value);
        made->log = &log;
        properties.push_back(made);
        return *made;
    }
    MadeUpProperty& operator[](std::string_view property) const {
        return *std::ranges::find(properties, property, [](const auto& each) -> const std::string& {
                    return each->name;
                })->get();
    }

    std::string GetName() const override { return name; }
    std::shared_ptr<IMT_VariableQuery> GetVariable(std::string_view property) const override {
        for (const auto& each : properties)
            if (each->name == property) return each;
        return nullptr;
    }
    std::vector<std::shared_ptr<IMT_VariableQuery>> EnumVariables() const override {
        return {properties.begin(), properties.end()};
    }

    std::string name;
    EventLog& log;
    std::vector<std::shared_ptr<MadeUpProperty>> properties;
};

inline std::shared_ptr<MadeUpObject> MakeObjectWithAllKinds(std::string name, EventLog& log) {
    auto object = std::make_shared<MadeUpObject>(std::move(name), log);
    const auto add = [&object](const char* property, const char* descriptor, const char* value) {
        object->add(property, descriptor, value);
    };
    add("Name", "DataType=string\tGroup=General\tOrder=0\tStyle=EditText\tLabel=Name", object->name.c_str());
    add("Tag", "DataType=string\tGroup=General\tOrder=0\tStyle=EditText\tLabel=Tag", "");
    add("Text",
        "DataType=string\tGroup=General\tOrder=0\tStyle=EditText\tLabel=Text\tMultiLine=true\tExpression="
        "true",
        "Employees of the department");
    add("Visible",
        "DataType=boolean\tGroup=General\tOrder=0\tStyle=Boolean\tLabel=Visible\ttrue=1\tfalse=0\tExpression="
        "true",
        "1");
    (*object)["Visible"].expression = "if(salary > 1000, 1, 0)";
    add("border",
        "DataType=String\tGroup=General\tOrder=0\tStyle=SingleChoice\tLabel=Border\tItems=NoBorder "
        "(0)|ShadowBox "
        "(1)|Box (2)|ResizeBorder (3)|Underline (4)|Lowered (5)|Raised "
        "(6)\tValues=0|1|2|3|4|5|6\tImages=105|16\tExpression=true",
        "2");
    add("Brush.hatch",
        "DataType=String\tGroup=General\tOrder=0\tStyle=SingleChoice\tLabel=Brush Hatch\tItems=Horizontal "
        "(0)|Bdiagonal (1)|Vertical (2)|Cross (3)\tValues=0|1|2|3\tImages=103|24|3|0|6|5\tExpression=true",
        "3");
    add("background.color",
        "DataType=String\tGroup=General\tOrder=0\tStyle=Color\tLabel=Background "
        "Color\tShowTransparent=true\tExpression=true",
        "536870912");
    add("Pen.Width", "DataType=long\tGroup=General\tOrder=0\tStyle=Number\tLabel=Pen Width\tMin=0\tMax=20",
        "3");
    add("Rotation",
        "DataType=long\tGroup=General\tOrder=0\tStyle=Number\tUI=Slider\tMin=-90\tMax=90\tLabel=Rotation",
        "30");
    add("Filename", "DataType=string\tGroup=General\tOrder=0\tStyle=File\tUI=Picture\tLabel=File Name",
        "pictures/logo.png");
    add("redoDataObject",
        "DataType=String\tGroup=General\tStyle=KXObject\tSystemType=zevoform\tLabel=Report\tHelp=911",
        "employee_list");
    add("Pointer",
        "DataType=string\tGroup=Pointer\tOrder=0\tStyle=Picture\tLabel=Pointer\tHelp=Pointer to display when "
        "cursor "
        "passes over object\tUI=C\tVisibleList=true\tExpression=true",
        "Hand!");
    add("X", "DataType=Long\tGroup=Position\tOrder=0\tStyle=EditText\tLabel=X\tExpression=true", "1.250");
    add("Height", "DataType=Long\tGroup=Position\tOrder=0\tStyle=EditText\tLabel=Height\tReadOnly=true",
        "0.208");
    add("Font.Face",
        "Datatype=string\tGroup=Font\tOrder=1\tStyle=Font\tFontProperty=facename\tLabel=FaceName",
        "DejaVu Sans");
    add("Font.Height",
        "Datatype=integer\tGroup=Font\tOrder=2\tStyle=Font\tFontProperty=textsize\tLabel=Size\tExpression="
        "true",
        "-10");
    add("Font.Weight",
        "Datatype=integer\tGroup=Font\tOrder=3\tStyle=Font\tFontProperty=weight\tLabel=Bold\tExpression=true",
        "700");
    add("Color",
        "Datatype=long\tGroup=Font\tOrder=7\tStyle=Font\tFontProperty=textcolor\tLabel=Text "
        "Color\tExpression=true",
        "13133860");
    add("Font.CharSet",
        "Datatype=FontCharSet\tGroup=Font\tOrder=9\tStyle=Font\tFontProperty=fontcharset\tLabel=CharSet",
        "ansi!");
    add("Expression",
        "DataType=string\tGroup=Data\tStyle=EditDialog\tLabel=Compute "
        "Expression\tReadOnly=false\tMultiLine=true\tLines=4",
        "sum(salary for group 1)");
    add("Values",
        "DataType=string\tGroup=Data\tOrder=0\tStyle=Grid\tStyles=EditText|EditText\tValues="
        "EditMask\tHeaders=Display "
        "Value|Data Value\tLabel=Code Table\t0=Max0\tMax0=255\t1=Max1\tMax1=255",
        "Active\tA/On Leave\tL/Terminated\tT/");
    add("SpinMin",
        "Style=DateTime\tUI=Date\tDataType=Long\tGroup=Data\tOrder=0\tLabel=Spin "
        "Min\tHelp=911\tMin=-2147483648",
        "2026-01-31");
    add("hidden", "none", "never seen");
    return object;
}

// Adds rows of its own to a single object, as a painter does.
struct MadeUpOwner final : IKX_Subscriber, IKX_PropertyCallBack, std::enable_shared_from_this<MadeUpOwner> {
    explicit MadeUpOwner(EventLog& itsLog) : log(itsLog) {}

    HRESULT Notify(unsigned event, WPARAM wParam, LPARAM) override {
        if (event != KXPL_LIST) return S_OK;
        auto& request = *reinterpret_cast<KX_LISTREQUEST*>(wParam);
        request.callback = weak_from_this();
        list = request.list;
        if (request.types.size() != 1) return S_OK;
        const auto format = list->AddEntry("Format",
                                           "DataType=string\tGroup=Format\tStyle=EditMenu\tReplaceSel="
                                           "false\tLabel=Format\tExpression=true\tItems=%s");
        format->GetChoiceList().Clear();
        format->GetChoiceList().AddItem("Style=EditMenu\tItems=[General]|Money\tValues=[General]|#,##0.00",
                                        false);
        format->SetValue("[General]");
        const auto mask =
            list->AddEntry("Mask", "DataType=string\tGroup=Format\tOrder=2\tStyle=EditMenu\tLabel=Mask");
        mask->GetChoiceList().AddItem(
            "Style=EditMenu\tItems=dd - Day of Month|mm - Month Number\tValues=dd|mm", false);
        list->AddEntry("SampleFormat", "DataType=string\tGroup=Format\tStyle=StaticText\tLabel=Sample")
            ->SetValue("1234.5678");
        list->AddEntry(
            "AutoScale",
            "Datatype=String\tGroup=Axis\tOrder=6\tStyle=Boolean\ttrue=1\tfalse=0\tDivider=Scale\tLabel="
            "Auto Scale");
        list->AddEntry("ClearArgs",
                       "DataType=Boolean\tGroup=Axis\tOrder=8\tStyle=Command\tLabel=Clear Arguments");
        return S_OK;
    }
    void OnEntryChanged(const std::shared_ptr<IKX_PropertyEntry>& entry) override {
        log.push_back("changed " + entry->GetName() + "=" + entry->GetValue());
        if (onChange) onChange(*entry);
    }
    void ForwardButton(const std::shared_ptr<IKX_PropertyEntry>& entry, KX_ENTRYBUTTON& button) override {
        log.push_back("button " + entry->GetName());
        if (entry->GetName() == "Expression") button.newValue = "avg(salary)";
    }
    void ForwardNotify(const std::shared_ptr<IKX_PropertyEntry>& entry) override {
        log.push_back("expression of " + entry->GetName());
    }
    std::optional<std::string> OnComputeEdit(const std::shared_ptr<IKX_PropertyEntry>&) override {
        return "its format";
    }

    EventLog& log;
    std::shared_ptr<IKX_PropertyList> list;
    std::function<void(IKX_PropertyEntry&)> onChange;
};
