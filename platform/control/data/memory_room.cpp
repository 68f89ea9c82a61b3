#include "control/data/memory_room.h"

#include <malloc.h>
#include <sys/resource.h>
#include <time.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <limits>
#include <string>

namespace control {
namespace {

constexpr std::int64_t kNoLimit = std::numeric_limits<std::int64_t>::max();

std::int64_t LimitOf(decltype(RLIMIT_AS) resource) {
    rlimit limit{};
    const bool isLimited = !getrlimit(resource, &limit) && limit.rlim_cur != RLIM_INFINITY;
    return isLimited ? static_cast<std::int64_t>(limit.rlim_cur) : kNoLimit;
}

// What was given back stays with the program, and is filled again without new addresses. To count it can take
// as long as the rows themselves: nobody does so without need.
std::int64_t FreeInHeap() {
    const bool isLimited = LimitOf(RLIMIT_AS) != kNoLimit || LimitOf(RLIMIT_DATA) != kNoLimit;
    return isLimited ? static_cast<std::int64_t>(mallinfo2().fordblks) : 0;
}

OwnMemory OwnNow() {
    std::ifstream file("/proc/self/statm");
    std::int64_t shared = 0, code = 0, libraries = 0;
    OwnMemory own;
    file >> own.addresses >> own.resident >> shared >> code >> libraries >> own.data;
    const std::int64_t page = sysconf(_SC_PAGESIZE), free = FreeInHeap();
    return {own.addresses * page - free, own.data * page - free, own.resident * page};
}

std::int64_t LeftOnMachine() {
    constexpr std::int64_t kKilobyte = 1024;
    std::ifstream file("/proc/meminfo");
    std::int64_t left = 0, amount = 0;
    for (std::string name, unit; file >> name >> amount && std::getline(file, unit);)
        if (name == "MemAvailable:" || name == "SwapFree:") left += amount * kKilobyte;
    return left ? left : kNoLimit;
}

// Of a clock that costs next to nothing, for it is read with each row.
std::int64_t Milliseconds() {
    timespec now{};
    clock_gettime(CLOCK_MONOTONIC_COARSE, &now);
    return std::int64_t{now.tv_sec} * 1000 + now.tv_nsec / 1'000'000;
}

}  // namespace

bool MemoryRoom::isShort() {
    constexpr std::int64_t kBetween = 20;
    const std::int64_t now = Milliseconds();
    if (isShort_ || (last_ && now - last_ < kBetween)) return isShort_;
    const OwnMemory own = OwnNow();
    if (!last_) before_ = own;
    last_ = now;
    const auto isTight = [](std::int64_t left, std::int64_t taken) { return left / 2 < taken; };
    isShort_ = isTight(LimitOf(RLIMIT_AS) - own.addresses, own.addresses - before_.addresses) ||
               isTight(LimitOf(RLIMIT_DATA) - own.data, own.data - before_.data) ||
               isTight(LeftOnMachine(), own.resident - before_.resident);
    return isShort_;
}

}  // namespace control
