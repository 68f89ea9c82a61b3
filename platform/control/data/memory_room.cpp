#include "control/data/memory_room.h"

#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <limits>
#include <string>

namespace control {
namespace {

constexpr std::int64_t kNoLimit = std::numeric_limits<std::int64_t>::max();

// In bytes; nothing where the system doesn't tell.
struct OwnMemory {
    std::int64_t addresses = 0, data = 0;
};

OwnMemory OwnNow() {
    std::ifstream file("/proc/self/statm");
    std::int64_t resident = 0, shared = 0, code = 0, libraries = 0;
    OwnMemory own;
    file >> own.addresses >> resident >> shared >> code >> libraries >> own.data;
    const std::int64_t page = sysconf(_SC_PAGESIZE);
    return {own.addresses * page, own.data * page};
}

std::int64_t LeftOf(decltype(RLIMIT_AS) resource, std::int64_t used) {
    rlimit limit{};
    const bool isLimited = !getrlimit(resource, &limit) && limit.rlim_cur != RLIM_INFINITY;
    return isLimited ? static_cast<std::int64_t>(limit.rlim_cur) - used : kNoLimit;
}

std::int64_t LeftOnMachine() {
    constexpr std::int64_t kKilobyte = 1024;
    std::ifstream file("/proc/meminfo");
    std::int64_t left = 0, amount = 0;
    for (std::string name, unit; file >> name >> amount && std::getline(file, unit);)
        if (name == "MemAvailable:" || name == "SwapFree:") left += amount * kKilobyte;
    return left ? left : kNoLimit;
}

}  // namespace

bool MemoryRoom::isShort() {
    constexpr std::chrono::milliseconds kBetween{20};
    const Clock::time_point now = Clock::now();
    if (isShort_ || now - last_ < kBetween) return isShort_;
    const OwnMemory own = OwnNow();
    if (last_ == Clock::time_point()) before_ = own.addresses;
    last_ = now;
    const std::int64_t left =
        std::min({LeftOf(RLIMIT_AS, own.addresses), LeftOf(RLIMIT_DATA, own.data), LeftOnMachine()});
    isShort_ = left / 2 < own.addresses - before_;
    return isShort_;
}

}  // namespace control
