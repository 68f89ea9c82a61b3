#include "control/data/xml_markup.h"

#include <algorithm>

#include "runtime/xml/subset.h"

namespace control {
namespace {

constexpr std::size_t kNone = std::string_view::npos;

std::size_t Behind(std::string_view text, std::string_view ending, std::size_t from) {
    const std::size_t at = text.find(ending, from);
    return at == kNone ? kNone : at + ending.size();
}

// Of what begins there with "<". A ">" between quotes belongs to a value.
std::size_t EndOfMarkup(std::string_view text, std::size_t at) {
    const std::string_view rest = text.substr(at);
    if (rest.starts_with("<!--")) return Behind(text, "-->", at + 4);
    if (rest.starts_with("<![CDATA[")) return Behind(text, "]]>", at);
    if (rest.starts_with("<?")) return Behind(text, "?>", at);
    const bool isType = rest.starts_with("<!");
    while (true) {
        at = text.find_first_of(isType ? "\"'>[" : "\"'>", at);
        if (at == kNone || text[at] == '>') return at == kNone ? kNone : at + 1;
        const std::size_t length =
            text[at] == '[' ? kxxml::scanSubset(text.substr(at + 1)).end : text.substr(at + 1).find(text[at]);
        if (length == kNone) return kNone;
        at += length + 2;
    }
}

}  // namespace

std::string_view MarkupElement::inside() const {
    const std::size_t end = std::max(text.rfind("</"), tag.size());
    return tag.ends_with("/>") ? std::string_view() : text.substr(tag.size(), end - tag.size());
}

std::string_view Markup::nameIn(std::string_view tag) {
    tag.remove_prefix(tag.starts_with("</") ? 2 : 1);
    return tag.substr(0, tag.find_first_of(" \t\r\n/>"));
}

Markup::Result Markup::eachTag(const std::function<void(std::string_view tag)>& take) const {
    return eachTag(document_, [&](std::string_view tag) { return take(tag), Result::All; });
}

std::string_view Markup::firstTag() const {
    std::string_view first;
    eachTag(document_, [&](std::string_view tag) { return first = tag, Result::Ended; });
    return first;
}

// As long as it is to go on `take` answers All.
Markup::Result Markup::eachTag(std::string_view part,
                               const std::function<Result(std::string_view tag)>& take) const {
    constexpr int kOften = 256;
    const auto place = part.data() - document_.data();
    int seen = 0;
    for (std::size_t at = part.find('<'), end = 0; at != kNone; at = part.find('<', end)) {
        end = EndOfMarkup(part, at);
        if (end == kNone) return Result::Unbalanced;
        if (++seen % kOften == 0 &&
            !goesOn_(place + static_cast<long>(at), static_cast<long>(document_.size())))
            return Result::Ended;
        const std::string_view tag = part.substr(at, end - at);
        if (tag.starts_with("<!") || tag.starts_with("<?")) continue;
        if (const Result result = take(tag); result != Result::All) return result;
    }
    return Result::All;
}

Markup::Result Markup::eachElement(std::string_view part,
                                   const std::function<bool(const MarkupElement&)>& take) const {
    MarkupElement element;
    const char* begin = nullptr;
    int depth = 0;
    const Result result = eachTag(part, [&](std::string_view tag) {
        const bool closes = tag.starts_with("</");
        if (closes && depth == 0) return Result::Unbalanced;
        if (!closes && depth == 0) {
            element = {{}, tag, nameIn(tag), false};
            begin = tag.data();
        } else if (!closes) {
            element.holdsElements = true;
        }
        depth += closes ? -1 : tag.ends_with("/>") ? 0 : 1;
        if (depth > 0) return Result::All;
        if (closes && nameIn(tag) != element.name) return Result::Unbalanced;
        element.text = {begin, tag.data() + tag.size()};
        return take(element) ? Result::All : Result::Ended;
    });
    return result == Result::All && depth != 0 ? Result::Unbalanced : result;
}

}  // namespace control
