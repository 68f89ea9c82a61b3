#include "dialogs/columns/expression.h"

#include <vector>

#include "dialogs/columns/expression_parts.h"
#include "dialogs/form/expressions.h"
#include "dialogs/form/form.h"
#include "dialogs/form/insert_template.h"
#include "engine/expression/entered_dates.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace {

using namespace expression;
constexpr int kHelp = 120;

constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kVerify, "&Verify"),
                                      dialog::button(kHelp, "&Help")};

constexpr DialogControl kExpression[] = {
    dialog::label("&Expression:").at(0, 0),
    dialog::textBox(kText, 5).at(1, 0),
    dialog::panel(kCalculations).at(2, 0),
    dialog::panel(kLists).at(3, 0),
};
constexpr DialogTemplate kExpressionLayout{"Modify Expression", kExpression, kButtons};

constexpr DialogControl kComparisons[] = {Operator(0, "<"),  Operator(1, ">"), Operator(2, "<="),
                                          Operator(3, ">="), Operator(4, "("), Operator(5, ")")};
constexpr DialogControl kFilter[] = {
    dialog::textBox(kText, 5).at(0, 0),
    dialog::panel(kComparisons).at(1, 0),
    dialog::panel(kLists).at(2, 0),
};
constexpr DialogTemplate kFilterLayout{"Specify Filter", kFilter, kButtons};

struct Entered {
    std::string text;
};
constexpr forms::Field<Entered> kFields[] = {{forms::Lines{{kText}}, &Entered::text}};

// What the two dialogs do differently.
struct Purpose {
    const DialogTemplate& layout;
    unsigned helpTopic;
    PZV_CHECK check;
    unsigned validText;
};
constexpr Purpose kForExpression{kExpressionLayout, 120, PZV_CHECK::EXPRESSION, texts::kExpressionIsOk};
constexpr Purpose kForFilter{kFilterLayout, 119, PZV_CHECK::CONDITION, texts::kFilterIsOk};

std::vector<std::string> OfferedNames(const PZV_PAINTER& painter, const PZV_ASKEDEXPRESSION& asked) {
    if (asked.graph) return {"category", "series", "title", "values"};
    std::vector<std::string> names =
        pzvListNames(painter, {.columns = true, .computes = true, .arguments = true}, nullptr, asked.field);
    if (asked.repeats) std::erase_if(names, asked.repeats);
    return names;
}

class Editor {
  public:
    Editor(const PZV_PAINTER& painter, const Purpose& purpose, const PZV_ASKEDEXPRESSION& asked)
        : painter_(painter),
          purpose_(purpose),
          asked_(asked),
          parts_(OfferedNames(painter, asked), asked.functionsFor) {}

    std::optional<std::string> run(HWND owner) const {
        const forms::Form<Entered> form{
            .fields = kFields,
            .help = {kHelp, purpose_.helpTopic},
            .open = [this](const forms::Place& place, Entered&) { open(place.dialog); },
            .refuse = [this](HWND dialog, Entered& entered) { return refuse(dialog, entered); },
            .used =
                [this](HWND dialog, Entered& entered, int control, unsigned notification) {
                    use(dialog, entered.text, control, notification);
                    return false;
                }};
        Entered entered{asked_.text};
        if (!forms::EditInDialog(purpose_.layout, form, owner, entered)) return std::nullopt;
        return entered.text;
    }

  private:
    void open(HWND dialog) const {
        if (!asked_.title.empty()) SetWindowText(dialog, asked_.title);
        parts_.open(dialog);
        pzvBeginInserting(dialog, kText, asked_.text);
    }

    PZV_CHECKED checkGraphText(HWND dialog, const std::string& text) const {
        if (zve::isCommentedOut(text)) return PZV_CHECKED::BLANK;
        const std::string problem = zveValidateExpression(*zveGraphGetExprContext(*asked_.graph), text);
        if (problem.empty()) return PZV_CHECKED::VALID;
        MessageBox(dialog, problem, painter_.title, MB_ICONHAND);
        return PZV_CHECKED::INVALID;
    }

    PZV_CHECKED check(HWND dialog, std::string& text) const {
        if (asked_.graph) return checkGraphText(dialog, text);
        PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter_);
        const PZV_CHECKED checked = pzvCheckExpression(painter_, request, text, dialog, purpose_.check);
        if (checked == PZV_CHECKED::VALID && asked_.repeats && asked_.repeats(text)) {
            pzvMessageFromId(painter_, dialog, MB_ICONEXCLAMATION, texts::kFilterOfRowsOnly);
            return PZV_CHECKED::INVALID;
        }
        if (checked != PZV_CHECKED::BLANK || asked_.mayBeEmpty) return checked;
        pzvMessageFromId(painter_, dialog, MB_ICONEXCLAMATION, texts::kNoExpression);
        return PZV_CHECKED::INVALID;
    }

    int refuse(HWND dialog, Entered& entered) const {
        const PZV_CHECKED checked = check(dialog, entered.text);
        if (checked == PZV_CHECKED::BLANK) entered.text.clear();
        if (checked == PZV_CHECKED::VALID && &purpose_ == &kForFilter) {
            PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter_);
            request.text = entered.text;
            entered.text = zveWithWholeDays(request, asked_.text);
        }
        return checked == PZV_CHECKED::INVALID ? int{kText} : 0;
    }

    void use(HWND dialog, std::string& text, int control, unsigned notification) const {
        if (control != kVerify) return parts_.use(dialog, control, notification);
        if (check(dialog, text) == PZV_CHECKED::VALID)
            pzvMessageFromId(painter_, dialog, MB_ICONEXCLAMATION, purpose_.validText);
    }

    const PZV_PAINTER& painter_;
    const Purpose& purpose_;
    const PZV_ASKEDEXPRESSION& asked_;
    Parts parts_;
};

}  // namespace

std::optional<std::string> pzvExpressionDialog(const PZV_PAINTER& painter, HWND owner,
                                               const PZV_ASKEDEXPRESSION& asked) {
    return Editor(painter, kForExpression, asked).run(owner);
}

std::optional<std::string> pzvRunFilterDialog(const PZV_PAINTER& painter,
                                              const std::function<bool(const std::string& text)>& repeats) {
    const PZV_ASKEDEXPRESSION asked{
        .text = painter.object->table.filter, .mayBeEmpty = true, .repeats = repeats};
    return Editor(painter, kForFilter, asked).run(painter.designWindow);
}
