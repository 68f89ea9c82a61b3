// Wizards of the host, as their scripts run them.
#pragma once

#include "generate/new_object_style.h"
#include "host/commands.h"
#include "painter/object/preferences.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/program.h"
#include "wizard/wizard.h"

// The values keep their order as the call's arguments. A failed call is reported with the
// function's name but doesn't stop the test, so the caller gets whatever result then holds.
template <class... Values>
KX_CALLVALUE CallWizard(std::string_view function, const Values&... values) {
    KX_CALL call{{KX_CALLVALUE(values)...}, {}};
    EXPECT_TRUE(wizard::Call(function, call)) << function;
    return call.result;
}
// A result of another type than text gives a null pointer from get_if. That fails the expectation,
// and the empty text lets the caller go on.
template <class... Values>
std::string TextFromWizard(std::string_view function, const Values&... values) {
    const KX_CALLVALUE result = CallWizard(function, values...);
    const auto* text = std::get_if<std::string>(&result);
    EXPECT_TRUE(text) << function;
    return text ? *text : std::string();
}

inline constexpr PZV_NEWSTYLE kAllStyles[] = {
    PZV_NEWSTYLE::NESTED, PZV_NEWSTYLE::CROSSTAB, PZV_NEWSTYLE::FREEFORM, PZV_NEWSTYLE::GRAPH,
    PZV_NEWSTYLE::GRID,   PZV_NEWSTYLE::GROUP,    PZV_NEWSTYLE::LABEL,    PZV_NEWSTYLE::N_UP,
    PZV_NEWSTYLE::OLE,    PZV_NEWSTYLE::RICHTEXT, PZV_NEWSTYLE::TABULAR};

// It has the columns dept, name and pay.
struct WizardSource {
    std::string text;
    int kind = 0;
    std::string procedureCall{};
};

// As the wizards put their style texts together.
inline std::string StyleInWizard(PZV_NEWSTYLE kind) {
    // The style's number less one is the index, so the order here must follow the numbers of
    // PZV_NEWSTYLE, which have to lie within 1 and 11. Two of the numbers share the type tabular.
    constexpr const char* kTypes[] = {"nested", "crosstab", "form", "graph",    "grid",   "group",
                                      "label",  "tabular",  "ole",  "richtext", "tabular"};
    const bool isFreeform = kind == PZV_NEWSTYLE::FREEFORM;
    std::string text = "style(type=" + std::string(kTypes[static_cast<int>(kind) - 1]) + ") " +
                       TextFromWizard("kxpzv_zv_getstyle", 0, 0, 0, 2, isFreeform);
    if (kind == PZV_NEWSTYLE::N_UP) text += " zevoform(rows_per_detail=2)";
    if (kind == PZV_NEWSTYLE::GROUP) text += " group( 1) title(\"Staff\")";
    return text;
}

class WizardTest : public ProgramTest {
  public:
    // The base class has to provide app before this runs. The destructor writes "no" rather than
    // the value that stood there before.
    WizardTest() { kxsysProfileSetString(app, PZV_PREFERENCES, "PreviewOnNew", "yes"); }
    ~WizardTest() override { kxsysProfileSetString(app, PZV_PREFERENCES, "PreviewOnNew", "no"); }

    // The painter that the last page of a wizard opens.
    PZV_PAINTER* finish(PZV_NEWSTYLE kind, const WizardSource& from) {
        // The lambda below holds these by reference, so it has to run before finish returns.
        const int code = static_cast<int>(kind);
        const std::string style = StyleInWizard(kind);
        const auto open = [&] {
            // A nested object takes nothing from the source or the style text: it gets the names
            // of two reports and their count.
            if (kind == PZV_NEWSTYLE::NESTED)
                CallWizard("kxpzv_zv_painter_composite", "employee_list,phone_list", 2, code);
            else if (kind == PZV_NEWSTYLE::CROSSTAB)
                CallWizard("kxpzv_zv_painter_crosstab", from.text, style, "dept", "sum(pay for crosstab)",
                           "name", code, from.kind, 1, from.procedureCall);
            else if (kind == PZV_NEWSTYLE::GRAPH)
                CallWizard("kxpzv_zv_painter_graph", from.text, style, "dept", "sum(pay for graph)", "", "",
                           1, code, from.kind, from.procedureCall);
            else if (kind == PZV_NEWSTYLE::OLE)
                CallWizard("kxpzv_zv_painter_ole", from.text, style, "name", "dept", code, from.kind,
                           from.procedureCall);
            else
                CallWizard("kxpzv_zv_painter", from.text, style, code, from.kind, from.procedureCall);
            // Messages that opening has posted are handled here, before front() looks for the
            // active window.
            PumpMessages();
            return 0;
        };
        // Such an object asks at once what it is to hold.
        if (kind == PZV_NEWSTYLE::OLE)
            During(open, [](HWND dialog) { Press(dialog, IDCANCEL); });
        else
            open();
        document = front();
        PZV_PAINTER* painter = pzvPainterIn(document);
        // The other styles rely on the preference that the constructor sets; this one gets the
        // command for the preview after its dialog was cancelled.
        if (painter && kind == PZV_NEWSTYLE::OLE) ChooseMenuCommand(app->frameWindow, IDM_PREVIEW);
        return painter;
    }
    // Asks the MDI client for its active child and takes the topmost window inside that. Without
    // an active child the result is null.
    HWND front() const {
        const auto child = reinterpret_cast<HWND>(SendMessage(app->mdiClient, WM_MDIGETACTIVE, 0, 0));
        return child ? GetWindow(child, GW_CHILD) : nullptr;
    }
    static long rowsIn(HWND preview) {
        return zveSendMessage(preview, ZVEM_ROW_COUNT, 0, 0) +
               zveSendMessage(preview, ZVEM_NESTED_COUNT, 0, 0);
    }
};
