// What Help says about each dialog and page.
#pragma once

#include <vector>

namespace host {

struct HelpTopic {
    unsigned number;  // by which dialogs ask for it
    const char* title;
    const char* text;  // HTML
};
const std::vector<HelpTopic>& HelpTopics();

}  // namespace host
