#include "dialogs/datasource/retrieval_arguments.h"

#include "dialogs/form/form.h"
#include "engine/format/display_format.h"
#include "painter/object/messages.h"

namespace {

constexpr int kFirstValue = 110;

constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel()};

const char* NameOf(zve::Type type) {
    switch (type) {
        case zve::Type::Number:
            return "number";
        case zve::Type::Date:
            return "date";
        case zve::Type::Time:
            return "time";
        default:
            return "date with a time";
    }
}

// Null when one of the texts, separated by commas, is no value of the type.
zve::Value ReadList(std::string_view text, zve::Type type) {
    auto list = std::make_shared<zve::ValueList>();
    for (std::size_t at = 0; at <= text.size();) {
        const std::size_t end = std::min(text.find(',', at), text.size());
        std::string_view item = text.substr(at, end - at);
        item.remove_prefix(std::min(item.find_first_not_of(' '), item.size()));
        item = item.substr(0, item.find_last_not_of(' ') + 1);
        list->items.push_back(zve::parseValue(item, type));
        if (item.empty() || zve::isNull(list->items.back())) return {};
        at = end + 1;
    }
    return zve::List(std::move(list));
}

struct Argument {
    std::string label;
    zve::Type type;
    bool isList;
};

std::vector<Argument> Describe(const PZV_ARGLIST& arguments) {
    std::vector<Argument> described;
    for (const PZV_ARGLIST::Entry& entry : arguments.entries) {
        const zve::Reference reference = zve::argumentReference(entry.type, 0);
        described.push_back(
            {entry.name + (reference.isList ? " (a, b, …):" : ":"), reference.type, reference.isList});
    }
    return described;
}

}  // namespace

bool pzvArgumentsDialog(const PZV_PAINTER& painter, HWND owner, const PZV_ARGLIST& arguments,
                        PZV_ENTEREDARGUMENTS& entered) {
    const std::vector<Argument> described = Describe(arguments);
    const int count = static_cast<int>(described.size());
    std::vector<DialogControl> controls;
    for (int i = 0; i < count; ++i) {
        controls.push_back(dialog::label(described[static_cast<std::size_t>(i)].label).at(i, 0));
        controls.push_back(dialog::edit(kFirstValue + i).at(i, 1).size(30));
    }
    const auto open = [&](const forms::Place& place, PZV_ENTEREDARGUMENTS& record) {
        record.texts.resize(described.size());
        for (int i = 0; i < count; ++i)
            SetDlgItemText(place.dialog, kFirstValue + i, record.texts[static_cast<std::size_t>(i)]);
    };
    const auto refuse = [&](HWND dialog, PZV_ENTEREDARGUMENTS& record) {
        record = {};
        for (int id = kFirstValue; const Argument& argument : described) {
            const std::string& text = record.texts.emplace_back(GetDlgItemText(dialog, id));
            record.values.push_back(argument.isList ? ReadList(text, argument.type)
                                                    : zve::parseValue(text, argument.type));
            if (text.empty())
                pzvMessageFromId(painter, dialog, MB_ICONEXCLAMATION, PZVTEXT_ARGUMENTSMISSING);
            else if (zve::isNull(record.values.back()))
                MessageBox(dialog, "'" + text + "' is no " + NameOf(argument.type) + ".", painter.title,
                           MB_ICONEXCLAMATION);
            if (text.empty() || zve::isNull(record.values.back())) return id;
            ++id;
        }
        return 0;
    };
    const DialogTemplate layout{"Specify Retrieval Arguments", controls, kButtons};
    const forms::Form<PZV_ENTEREDARGUMENTS> form{.fields = {}, .open = open, .refuse = refuse};
    return forms::EditInDialog(layout, form, owner, entered);
}
