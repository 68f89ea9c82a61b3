#include "control/output/links.h"

#include <algorithm>

#include "ascii/ascii.h"
#include "control/output/html_markup.h"
#include "engine/access/scope.h"
#include "engine/source/scanner.h"

namespace control {
namespace {

// The address may come from a row that somebody else wrote. Browsers leave out blanks before they look what
// begins it.
bool IsHarmless(std::string_view address) {
    constexpr std::string_view kKinds[] = {"http", "https", "mailto"};
    std::string kind;
    for (const char c : address) {
        if (c == ':') return std::ranges::find(kKinds, kind) != std::end(kKinds);
        if (c == '/' || c == '?' || c == '#') break;
        if (static_cast<unsigned char>(c) > ' ') kind += ascii::toLower(c);
    }
    return true;
}

}  // namespace

std::string Links::around(const Placed& one, const std::string& contents) {
    const Html html = one.item->in(one.row).html;
    if (html.link.empty()) return contents;
    const auto [found, isNew] = arguments_.try_emplace(one.item);
    if (isNew) found->second = read(one.item->control().value("html.linkargs"));
    const std::string address = addressOf(html.link, found->second, one.row);
    if (!IsHarmless(address)) return contents;
    const std::string target = html.target.empty() ? "" : " target=\"" + EscapedMarkup(html.target) + '"';
    return "<a href=\"" + EscapedMarkup(address) + '"' + target + '>' + contents + "</a>";
}

Links::Arguments Links::read(std::string_view text) const {
    Arguments arguments;
    const zve::ObjectScope scope(*report_.object);
    while (!text.empty()) {
        const std::size_t end = std::min(text.find('|'), text.size());
        const std::string_view entry = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        const std::size_t equals = entry.find('=');
        if (equals == std::string_view::npos) continue;
        const std::string_view quoted = zve::trimmed(entry.substr(equals + 1));
        if (quoted.size() < 2) continue;
        std::string error;
        auto expression = zve::Expression::compile(quoted.substr(1, quoted.size() - 2), scope, error);
        if (expression)
            arguments.push_back(
                {std::string(zve::trimmed(entry.substr(0, equals))),
                 std::make_unique<zve::Evaluator>(std::move(*expression), report_.placement)});
    }
    return arguments;
}

std::string Links::addressOf(const std::string& link, Arguments& arguments, long row) const {
    const std::size_t place = std::min(link.find('#'), link.size());  // of a part within the page
    std::string address = link.substr(0, place);
    for (const Argument& argument : arguments) {
        address += address.find('?') == std::string::npos ? '?' : '&';
        address += EscapedUrl(argument.name) + '=' +
                   EscapedUrl(zve::plainText(argument.value->evaluate(std::max(row, 1L))));
    }
    return address + link.substr(place);
}

}  // namespace control
