// Dialogs and property pages that edit one record. A dialog says which control holds which member; filling,
// reading, OK, Cancel, Apply and Help are the same for all:
//
//     constexpr forms::Field<Grid> kFields[] = {
//         {forms::Check{kSnap}, &Grid::snaps},
//         {forms::Number{kX, 4}, &Grid::x},
//     };
//     bool changed = forms::EditInDialog(kLayout, {.fields = kFields, .help = {kHelp, 100}}, owner, grid);
//
// A dialog changes nothing but its record; whoever opened it applies that.
#pragma once

#include <functional>
#include <memory>
#include <variant>

#include "dialogs/form/fields.h"
#include "resources/resources.h"

namespace forms {

template <class Record>
class Field {
  public:
    template <class Kind>
    constexpr Field(Kind kind, typename Kind::Value Record::*member) : held_(Held<Kind>{kind, member}) {}

    void open(const Place& place) const {
        std::visit([&](const auto& held) { held.kind.open(place); }, held_);
    }
    void show(const Place& place, const Record& record) const {
        std::visit([&](const auto& held) { held.kind.show(place, record.*held.member); }, held_);
    }
    bool read(const Place& place, Record& record) const {
        return std::visit([&](const auto& held) { return held.kind.read(place, record.*held.member); },
                          held_);
    }
    // What is still being typed counts from now on; false when it is refused.
    bool accept(const Place& place) const {
        return std::visit(
            [&](const auto& held) {
                if constexpr (requires { held.kind.accept(place); }) return held.kind.accept(place);
                return true;
            },
            held_);
    }
    // What the control leaves to whoever owns it.
    void use(const Place& place, int used, unsigned notification) const {
        std::visit(
            [&](const auto& held) {
                if constexpr (requires { held.kind.use(place, used, notification); })
                    held.kind.use(place, used, notification);
            },
            held_);
    }
    bool isChange(int used, unsigned notification) const {
        return std::visit([&](const auto& held) { return held.kind.isChange(used, notification); }, held_);
    }
    int control() const {
        return std::visit([](const auto& held) { return ControlOf(held.kind); }, held_);
    }

  private:
    template <class Kind>
    struct Held {
        Kind kind;
        typename Kind::Value Record::*member;
    };
    template <class Kind>
    static int ControlOf(const Kind& kind) {
        if constexpr (requires { kind.control; })
            return kind.control;
        else
            return kind.buttons.front().control;
    }

    std::variant<Held<Text>, Held<Lines>, Held<Number>, Held<Count>, Held<Measure>, Held<Check>, Held<Either>,
                 Held<Radios>, Held<Choice>, Held<Word>, Held<Selection>, Held<Row>, Held<Grid>, Held<Color>>
        held_;
};

struct Help {
    int button = 0;  // pages have none: their sheet has it
    unsigned topic = 0;
};

template <class Record>
struct Form {
    std::span<const Field<Record>> fields;
    Help help{};
    // Before the fields are shown: fills lists, hides what doesn't apply.
    std::function<void(const Place& place, Record& record)> open{};
    // The same, but each time that they are shown: what of the dialog there is for this record. Who hides the
    // control with the focus hears nothing of it.
    std::function<void(HWND dialog, Record& record)> arrange{};
    // What no single field can tell: the control to go back to, after the person was told why; or 0.
    std::function<int(HWND dialog, Record& entered)> refuse{};
    // Nothing was refused: stores what belongs elsewhere than in the record.
    std::function<void(Record& accepted)> keep{};
    // A control was used, as WM_COMMAND or WM_NOTIFY says. `entered` holds what can be read of all fields;
    // true: it was changed, and is shown anew.
    std::function<bool(HWND dialog, Record& entered, int control, unsigned notification)> used{};
};

// ---- What stands behind every form ----
class Talk {
  public:
    Talk(Help help, int units) : help_(help), units_(units) {}
    virtual ~Talk() = default;
    Talk(const Talk&) = delete;
    Talk& operator=(const Talk&) = delete;

    void begin(HWND dialog);
    // False, and the person back at the control, when one was refused.
    bool accept();
    void cancel();
    void command(int control, unsigned notification);
    void end(int answer);
    void showHelp() const;
    // What a dialog hears before it is taken for a command; true: that was all.
    virtual bool handle(UINT message, WPARAM wParam, LPARAM lParam);
    // What dialogs and pages answer alike; false for other messages.
    bool answer(UINT message, LPARAM lParam) const;
    HWND dialog() const { return place_.dialog; }
    // A pane tells its end so: nothing waits for it.
    std::function<void(int answer)> ended{};

  protected:
    virtual void open(const Place& place) = 0;
    virtual void show(const Place& place) = 0;
    // The control whose content was refused, or 0.
    virtual int read(const Place& place) = 0;
    virtual bool use(const Place& place, int control, unsigned notification) = 0;
    virtual bool isChange(int control, unsigned notification) const = 0;
    virtual void changed() {}
    // Asked before the person leaves without OK.
    virtual bool mayCancel(const Place&) { return true; }
    void showAll();
    void showAgain();

  private:
    Help help_;
    int units_;
    Place place_;
    bool showing_ = false;
};

template <class Record, class Base = Talk>
class TalkOf : public Base {
  public:
    template <class... More>
    TalkOf(const Form<Record>& form, Record& entered, More&&... more)
        : Base(form.help, std::forward<More>(more)...), form_(form), entered_(entered) {}

  protected:
    void open(const Place& place) override {
        for (const auto& field : form_.fields) field.open(place);
        if (form_.open) form_.open(place, entered_);
    }
    void show(const Place& place) override {
        if (form_.arrange) form_.arrange(place.dialog, entered_);
        for (const auto& field : form_.fields) field.show(place, entered_);
    }
    int read(const Place& place) override {
        for (const auto& field : form_.fields)
            if (!field.accept(place)) return field.control();
        Record taken = entered_;
        for (const auto& field : form_.fields)
            if (!field.read(place, taken)) return field.control();
        if (const int refused = form_.refuse ? form_.refuse(place.dialog, taken) : 0) return refused;
        entered_ = std::move(taken);
        if (form_.keep) form_.keep(entered_);
        return 0;
    }
    bool use(const Place& place, int control, unsigned notification) override {
        for (const auto& field : form_.fields) field.use(place, control, notification);
        if (!form_.used) return false;
        for (const auto& field : form_.fields) field.read(place, entered_);
        if (!form_.used(place.dialog, entered_, control, notification)) return false;
        this->changed();
        return true;
    }
    bool isChange(int control, unsigned notification) const override {
        for (const auto& field : form_.fields)
            if (field.isChange(control, notification)) return true;
        return false;
    }

    const Form<Record>& form_;
    Record& entered_;
};

// ---- Dialogs ----
bool RunDialog(const DialogTemplate& layout, HWND owner, Talk& talk);
// The dialog as a pane inside its owner, with which it goes. `talk->ended` hears of OK and Cancel. Null when
// it can't be made.
HWND OpenPane(DialogTemplate layout, HWND owner, std::shared_ptr<Talk> talk);

// False, and the record as it was, when the person cancelled. Lengths are in the units given.
template <class Record>
bool EditInDialog(const DialogTemplate& layout, const Form<Record>& form, HWND owner, Record& record,
                  int units = 2) {
    Record entered = record;
    TalkOf<Record> talk(form, entered, units);
    if (!RunDialog(layout, owner, talk)) return false;
    record = std::move(entered);
    return true;
}

// ---- Dialogs that others run by their number, with a procedure of their own
void BeginDialog(HWND dialog, std::shared_ptr<Talk> talk);
std::intptr_t AnswerDialog(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);

// The parameter of WM_INITDIALOG is the record. It holds what is entered, and outlives the dialog as the form
// does.
template <class Record>
std::intptr_t AnswerDialog(const Form<Record>& form, HWND dialog, UINT message, WPARAM wParam,
                           LPARAM lParam) {
    constexpr int kUnits = 2;
    if (message != WM_INITDIALOG) return AnswerDialog(dialog, message, wParam, lParam);
    BeginDialog(dialog, std::make_shared<TalkOf<Record>>(form, *reinterpret_cast<Record*>(lParam), kUnits));
    return true;
}

}  // namespace forms
