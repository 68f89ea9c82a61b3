// How long work takes, in milliseconds.
#pragma once

#include <malloc.h>

#include <algorithm>
#include <chrono>

template <class Work>
double Milliseconds(const Work& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// Whatever else the machine does takes time from some rounds, and never gives any.
template <class Work>
double BestOf(int rounds, const Work& work) {
    double best = Milliseconds(work);
    for (int round = 1; round < rounds; ++round) best = std::min(best, Milliseconds(work));
    return best;
}

// Otherwise fetching the pages of freed memory anew would outweigh the work of both sides.
inline void KeepFreedMemory() {
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    mallopt(M_MMAP_THRESHOLD, 1 << 30);
}
