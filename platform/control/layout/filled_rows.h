// What comes on paper and into files. A row that began by itself, behind the last cell, and in which nothing
// was set since, is as good as not there. Rows that somebody inserted count: blank ones skip labels that are
// used up.
#pragma once

#include <vector>

namespace control {

class Placement;

// While it lives, its report has no such rows, unless it has no others: blank forms are printed so.
class FilledRows {
  public:
    explicit FilledRows(Placement& placement);
    ~FilledRows();
    FilledRows(const FilledRows&) = delete;
    FilledRows& operator=(const FilledRows&) = delete;

    // Messages come through: whoever gets one finds all rows, and people go on typing into them.
    class Pause {
      public:
        Pause();
        ~Pause();
        Pause(const Pause&) = delete;
        Pause& operator=(const Pause&) = delete;

      private:
        std::vector<FilledRows*> paused_;
    };

  private:
    void begin();
    void end();

    Placement& placement_;
    bool leavesOut_ = false;
};

}  // namespace control
