#include "richtext/document.h"

#include <algorithm>

namespace richtext {

void Layout::addTab(Tab tab) {
    const auto next = std::ranges::lower_bound(tabs, tab.position, {}, &Tab::position);
    if (next != tabs.end() && next->position == tab.position)
        *next = tab;
    else
        tabs.insert(next, tab);
}

}  // namespace richtext
