// Where an axis of a graph begins and ends, whether zero belongs to it, and at which values it has marks.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/graph/graph.h"

namespace looks::graph {

// By which shares differ that are the same, and miss zero where they add up to it.
constexpr double kTrace = 1e-12;

// Where an axis that doesn't scale itself says that it begins and ends.
struct Ends {
    bool hasLow = false, hasHigh = false;
    double low = 0, high = 0;
};
// Numbers that weren't given are kept as 0, which is one where the values stay on its side.
Ends EndsOf(const ZVE_GRAPHAXIS& axis, double lowest, double highest);

// Whether zero belongs to an axis with these values. Those that have their base there need it; a curve that
// stays far from it would look flat.
bool HasZero(std::span<const double> values, bool hasBase);

class Scale {
  public:
    struct Wish {
        bool zero = false;  // belongs to the axis
        bool base = false;  // the lowest value needs room below it
        int marks = 5;      // at most
        double step = 0;    // the shortest that the texts can tell
    };
    // Unless the axis says where it begins and ends, it reaches as far as the values.
    Scale(const ZVE_GRAPHAXIS& axis, std::span<const double> values, Wish wish);

    // Where a value stands between the ends, 0 and 1; what has no logarithm has no place.
    std::optional<double> at(double value) const;
    // Where bars begin: at zero, or at the end that is nearest to it.
    double origin() const;

    const std::vector<double>& major() const { return major_; }
    const std::vector<double>& minor() const { return minor_; }
    // What a mark says. Beside times of a day that is none of another one; lengths of time may be longer.
    double told(double mark) const;
    // The format that shows a mark without needless digits.
    std::string formatOf(double mark, bool mayBeYear) const;

  private:
    enum class Kind { Linear, Logarithm, Calendar };
    void fit(std::span<const double> values, bool zero);
    void fixEnds();
    bool isFixed() const { return fixedLow_ && fixedHigh_; }
    void markLinear(int marks);
    void divide(int divisions);
    void markRoundly();
    void roundMarks();
    void markLogarithm(int marks, bool hasBase);
    void markCalendar(int marks, bool hasBase);
    void markBetween();
    double placeOf(double value) const;
    std::string momentFormat() const;

    const ZVE_GRAPHAXIS& axis_;
    Kind kind_ = Kind::Linear;
    double base_ = 10;  // of the logarithm
    double low_ = 0;
    double high_ = 1;
    // By the axis; otherwise by the values, and rounded.
    bool fixedLow_ = false;
    bool fixedHigh_ = false;
    bool whole_ = true;  // no value has a fraction
    bool areInDay_ = false;
    double shortest_;  // step that the texts can tell
    double step_ = 1;
    std::vector<double> major_;
    std::vector<double> minor_;
};

}  // namespace looks::graph
