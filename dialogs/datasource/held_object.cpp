#include "dialogs/datasource/held_object.h"

#include "dialogs/form/form.h"

namespace {

using enum held_object::Id;

struct Answer {
    int source = static_cast<int>(PZV_HELDSOURCE::CREATED);
};

constexpr DialogControl kSources[] = {
    dialog::radio(kCreated, "Create a &new Zevoform").at(0, 0),
    dialog::radio(kStored, "Copy one from a &library or file").at(1, 0),
};
constexpr DialogControl kControls[] = {dialog::group("Object", kSources).at(0, 0)};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel()};
constexpr DialogTemplate kLayout{"Insert Object", kControls, kButtons};

constexpr forms::Radio kChoices[] = {{kCreated, static_cast<int>(PZV_HELDSOURCE::CREATED)},
                                     {kStored, static_cast<int>(PZV_HELDSOURCE::STORED)}};
constexpr forms::Field<Answer> kFields[] = {{forms::Radios{kChoices}, &Answer::source}};

}  // namespace

std::optional<PZV_HELDSOURCE> pzvHeldObjectDialog(HWND owner) {
    Answer answer;
    if (!forms::EditInDialog(kLayout, {.fields = kFields}, owner, answer)) return std::nullopt;
    return static_cast<PZV_HELDSOURCE>(answer.source);
}
