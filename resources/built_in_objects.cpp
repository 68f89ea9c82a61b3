#include "resources/resources.h"

#include <algorithm>

namespace {

struct BuiltInObject {
    std::string_view name;
    std::string_view source;
};
// The files of resources/objects, written by the build.
constexpr BuiltInObject kObjects[] = {
#include "objects.inc"
};

}  // namespace

std::string_view zvBuiltInObject(std::string_view name) {
    if (name.ends_with(')')) {
        name.remove_suffix(1);
        name.remove_prefix(name.find('(') + 1);
    }
    // Both kinds of dialogs that define edit styles show the same table.
    if (name == "codetbl") name = "es_codetbl";
    const auto found = std::ranges::find(kObjects, name, &BuiltInObject::name);
    return found == std::end(kObjects) ? std::string_view() : found->source;
}
