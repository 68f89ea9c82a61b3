// Files packed into one, as office documents are.
#pragma once

#include <string>
#include <string_view>

namespace control {

class Zip {
  public:
    void add(std::string_view name, std::string_view content);
    std::string finish();

  private:
    std::string file_, directory_;
    unsigned count_ = 0;
};

}  // namespace control
