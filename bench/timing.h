// What the programs here share: their sizes, and how long work takes, in milliseconds.
#pragma once

#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <initializer_list>
#include <vector>

using Clock = std::chrono::steady_clock;

// Some sizes take minutes: people and files see each figure as soon as it is known.
inline const int kEachLineAtOnce = std::setvbuf(stdout, nullptr, _IOLBF, 0);

// CI only wants to know whether a program still does its work.
inline bool OnlySmallest() {
    return std::getenv("BENCH_SMALLEST") != nullptr;
}

template <class Size>
std::vector<Size> Sizes(std::initializer_list<Size> growing) {
    return OnlySmallest() ? std::vector{*growing.begin()} : std::vector(growing);
}

// For programs that a person may give one size.
inline int SizeAskedFor(int argc, char** argv, int usual) {
    constexpr int kSmallest = 1000;
    if (argc > 1) return std::atoi(argv[1]);
    return OnlySmallest() ? kSmallest : usual;
}

// Figures of work that wasn't done would mislead.
[[noreturn]] inline void GiveUp(const char* why) {
    std::fprintf(stderr, "%s\n", why);
    std::_Exit(1);
}

inline double MillisecondsSince(Clock::time_point start) {
    return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

template <class Work>
double Milliseconds(const Work& work) {
    const auto start = Clock::now();
    work();
    return MillisecondsSince(start);
}

// Whatever else the machine does takes time from some rounds, and never gives any.
template <class Work>
double BestOf(int rounds, const Work& work) {
    double best = Milliseconds(work);
    for (int round = 1; round < rounds; ++round) best = std::min(best, Milliseconds(work));
    return best;
}

inline double MedianOf(std::vector<double> figures) {
    const auto middle = figures.begin() + static_cast<std::ptrdiff_t>(figures.size() / 2);
    std::ranges::nth_element(figures, middle);
    return *middle;
}

// Otherwise fetching the pages of freed memory anew would outweigh the work of both sides.
inline void KeepFreedMemory() {
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    mallopt(M_MMAP_THRESHOLD, 1 << 30);
}
