// Describe: what programs are told when they ask an object for "emp_name.color" or "zevoform.syntax", also
// where no property of that name is kept.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/expression/expression.h"

struct ZVE_OBJECT;

namespace zve {

// What only a control that shows the object with its rows can tell.
class LiveState {
  public:
    virtual ~LiveState() = default;
    virtual const RowSource& rows() const = 0;
    virtual const RowSource& allRows() const = 0;  // also those that waited until somebody needs them
    // Answers a path "zevoform.…", given without that word and in lower case; nothing when the object itself
    // is to answer.
    virtual std::optional<std::string> describe(std::string_view path) const = 0;
};

// Answers one path, or several with a TAB behind each; then every answer has a line of its own.
std::string describe(const ZVE_OBJECT& object, std::string_view paths, const LiveState* live = nullptr);

}  // namespace zve
