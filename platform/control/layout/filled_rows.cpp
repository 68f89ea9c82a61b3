#include "control/layout/filled_rows.h"

#include <ranges>
#include <utility>

#include "control/layout/placement.h"

namespace control {
namespace {

std::vector<FilledRows*> living;  // each within the one before

}  // namespace

FilledRows::FilledRows(Placement& placement) : placement_(placement) {
    begin();
    living.push_back(this);
}

FilledRows::~FilledRows() {
    living.pop_back();
    end();
}

void FilledRows::begin() {
    leavesOut_ = placement_.leaveOutBegun();
}

void FilledRows::end() {
    if (std::exchange(leavesOut_, false)) placement_.takeInBegun();
}

FilledRows::Pause::Pause() : paused_(std::exchange(living, {})) {
    for (FilledRows* each : paused_ | std::views::reverse) each->end();
}

FilledRows::Pause::~Pause() {
    for (FilledRows* each : paused_) each->begin();
    living = std::move(paused_);
}

}  // namespace control
