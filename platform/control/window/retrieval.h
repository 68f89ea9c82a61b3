// What goes on while rows are retrieved, and how it ends. Others who ask for the rows are told something
// meanwhile: that is no result of the retrieval.
#pragma once

#include <string>

namespace control {

struct Retrieval {
    bool isRunning = false;
    bool isStopped = false;
    std::string whyStopped{};  // empty: the person or the host wants it so
    std::string error{};       // empty: nothing has failed

    void begin() { *this = {.isRunning = true}; }
};

}  // namespace control
