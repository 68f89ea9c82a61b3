// The rows of a control into files, and out of them.
#pragma once

#include <functional>
#include <string>

#include "control/control.h"
#include "control/data/import.h"

namespace control {

class ControlWindow;

class RowFiles {
  public:
    explicit RowFiles(ControlWindow& control) : control_(control) {}

    long saveRows(ZVE_SAVED form, std::string path);  // 0: done; an empty path asks for one
    long saveReport(const std::string& path);         // with the rows in it; as saveRows
    long importRows(std::string path);                // the number of rows

  private:
    using Writer = std::function<bool(std::string& out, const GoesOn& goesOn)>;  // false: it was ended
    long write(const std::string& path, const Writer& writer, const std::string* beginning = nullptr);
    bool writeRows(ZVE_SAVED form, std::string& out, const GoesOn& goesOn);
    Imported read(const std::string& path, Answer answer);
    Imported read(const std::string& path, Answer answer, const MayGoOn& reads, const GoesOn& goesOn);
    void check(Imported& imported);

    ControlWindow& control_;
};

}  // namespace control
