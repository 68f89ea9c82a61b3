// Where the controls of a page lead to.
#pragma once

#include <map>
#include <memory>

#include "control/report.h"

namespace control {

class Links {
  public:
    explicit Links(const Report& report) : report_(report) {}
    std::string around(const Placed& one, const std::string& contents);

  private:
    struct Argument {
        std::string name;
        std::unique_ptr<zve::Evaluator> value;
    };
    using Arguments = std::vector<Argument>;
    // Of a text such as "id='order_id'|kind='upper(kind)'".
    Arguments read(std::string_view text) const;
    std::string addressOf(const std::string& link, Arguments& arguments, long row) const;

    const Report& report_;
    std::map<const Item*, Arguments> arguments_;
};

}  // namespace control
