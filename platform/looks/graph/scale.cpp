/*
 * Works out how far an axis reaches and where its marks stand, then turns values into places on it
 * and picks the formats of its marks. The constructor does this in a fixed order: choose the kind,
 * take the ends from the values and the axis, set the main marks and widen loose ends to them,
 * round the marks, and last divide the gaps. These steps share low_, high_, step_ and major_, so
 * each relies on what the earlier ones left there. Calendar axes count in seconds, but step by
 * real months. Afterwards the const methods only read.
 */
#include "looks/graph/scale.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/format/calendar.h"
#include "looks/graph/table.h"

namespace looks::graph {
namespace {

constexpr int kMostMarks = 1000;

// The next of 1, 2, 5, 10, 20 … that isn't smaller.
double RoundStep(double least) {
    // Written as a negation, so that NaN ends here along with zero and less, before the logarithm
    // is taken.
    if (!(least > 0)) return 1;
    const double power = std::pow(10, std::floor(std::log10(least)));
    // For 3 the power is 1 and 5 is the first that reaches it; for 60 the power is 10, even 50 is
    // too small, and the line below gives 100. The tolerance keeps a 2 with a rounding error from
    // becoming 5.
    for (const double times : {1.0, 2.0, 5.0})
        if (times * power >= least * (1 - 1e-9)) return times * power;
    return 10 * power;
}

double RoundDown(double value, double step) {
    // 0.3 / 0.1 comes out just below 3, and without the small addition it would round down to 0.2.
    return std::floor(value / step + 1e-9) * step;
}
double RoundUp(double value, double step) {
    return std::ceil(value / step - 1e-9) * step;
}

// Behind the point, so that three digits count.
int DigitsOf(double power) {
    // 0.05 has the logarithm -1.3, so the floor is -2 and it gets 4 digits; from 100 on there are
    // none.
    return std::max(2 - static_cast<int>(std::floor(std::log10(power))), 0);
}

// As its text says it; what an expression makes of it would have all digits otherwise.
double AsWritten(double power) {
    constexpr int kMostDigits = 300;
    const int digits = DigitsOf(power);
    // e becomes 2.72. Near 300 digits the power of ten would leave the range of a double, so such
    // tiny numbers stay as they are.
    return digits < kMostDigits ? std::round(power * std::pow(10, digits)) / std::pow(10, digits) : power;
}

// ---- Steps of the calendar: months differ in length

struct CalendarStep {
    double seconds = 1;  // about
    int months = 0;      // 0: the seconds are exact
};
constexpr double kMinute = 60, kHour = 3600, kDay = 86400, kMonth = 30.4 * kDay, kYear = 365.25 * kDay;
// Must stay in ascending order, because the search takes the first step that is long enough.
constexpr CalendarStep kCalendarSteps[] = {
    {1},
    {5},
    {15},
    {30},
    {kMinute},
    {5 * kMinute},
    {15 * kMinute},
    {30 * kMinute},
    {kHour},
    {3 * kHour},
    {6 * kHour},
    {12 * kHour},
    {kDay},
    {7 * kDay},
    {kMonth, 1},
    {3 * kMonth, 3},
    {6 * kMonth, 6},
    {kYear, 12},
};

CalendarStep CalendarStepOf(double least) {
    // A wish of 31 days shrinks to 29.45 and still gets the month of 30.4 days; unshrunk it would
    // get a quarter.
    least *= 0.95;  // months differ in length
    for (const CalendarStep& step : kCalendarSteps)
        if (step.seconds >= least) return step;
    // Beyond the table the years go 1, 2, 5, 10 and so on; the count is limited before the cast so
    // that the months fit an int.
    const double years = RoundStep(least / kYear);
    return {years * kYear, static_cast<int>(std::min(years, 10000.0)) * 12};
}

// As many of the largest unit as come nearest.
CalendarStep DividedStep(double wanted) {
    constexpr CalendarStep kUnits[] = {{kYear, 12}, {kMonth, 1}, {kDay}, {kHour}, {kMinute}};
    // Half a unit is enough to take it: 200 days are 0.55 years and give one year, while 45 days
    // round to no year but to one month.
    for (const auto& [seconds, months] : kUnits)
        if (const int times = static_cast<int>(std::lround(wanted / seconds)); times > 0)
            return {seconds * times, months * times};
    return {std::max(std::round(wanted), 1.0)};
}

// As axes number the units to which they round.
CalendarStep CalendarStepOf(int unit, double count) {
    constexpr double kSeconds[] = {kDay, kYear, kMonth, kDay, kHour, kMinute, 1, 1e-6};
    // A count below 1, also one left at 0, means one unit. The months drop a fraction that the
    // seconds keep.
    const double times = std::clamp(count, 1.0, 10000.0);
    const int months = unit == 1 ? 12 : unit == 2 ? 1 : 0;
    return {kSeconds[std::clamp(unit, 0, 7)] * times, months * static_cast<int>(times)};
}

double MonthAt(int months) {
    // Months count from January of year 0, so March 2024 is 2024 * 12 + 2. Limiting the year means
    // that a step past 9999 doesn't advance, which markCalendar takes as the end.
    const int year = std::clamp(months / 12, 1, 9999);
    return static_cast<double>(zve::dayNumber(
               {static_cast<std::int16_t>(year), static_cast<std::uint8_t>(months % 12 + 1), 1})) *
           kDay;
}

int MonthOf(double seconds) {
    const auto date = zve::dateFromDayNumber(static_cast<long>(std::floor(seconds / kDay)));
    // A day outside the calendar counts as January of year 1, the earliest month that MonthAt
    // gives.
    return date ? date->year * 12 + date->month - 1 : 12;
}

double RoundDown(double value, const CalendarStep& step) {
    // By quarters, May 2024 is month 24292, which rounds down to 24291, April. Multiples count
    // from year 0, so quarters and years begin where the calendar has them.
    return step.months ? MonthAt(MonthOf(value) / step.months * step.months) : RoundDown(value, step.seconds);
}

double Next(double value, const CalendarStep& step) {
    return step.months ? MonthAt(MonthOf(value) + step.months) : value + step.seconds;
}

}  // namespace

// Keeps a reference to the axis, which must therefore outlive the scale.
Scale::Scale(const ZVE_GRAPHAXIS& axis, std::span<const double> values, Wish wish)
    : axis_(axis), shortest_(wish.step) {
    constexpr int kNatural = 2;
    // Only actual values of a date or time type are moments; shown as shares they are plain
    // numbers. This choice goes before a logarithm.
    if (axis.dataType >= kMoment && axis.dataType <= kTime && axis.scaleValue == kActual)
        kind_ = Kind::Calendar;
    else if (axis.scaleType)
        kind_ = Kind::Logarithm;
    if (axis.scaleType == kNatural) base_ = std::numbers::e;
    const int marks = std::clamp(wish.marks, 1, kMostMarks);
    fit(values, wish.zero && kind_ == Kind::Linear);
    if (kind_ == Kind::Linear) markLinear(marks);
    if (kind_ == Kind::Logarithm) markLogarithm(marks, wish.base);
    if (kind_ == Kind::Calendar)
        markCalendar(marks, wish.base);
    else if (shortest_ > 0)
        roundMarks();
    markBetween();
}

bool HasZero(std::span<const double> values, bool hasBase) {
    // Otherwise 50 to 100 takes zero in, since 50 is below 60, and 70 to 100 doesn't. A negative
    // lowest value always passes the test.
    if (hasBase || values.empty()) return true;
    const auto [low, high] = std::ranges::minmax_element(values);
    return *low < *high * 0.6;
}

Ends EndsOf(const ZVE_GRAPHAXIS& axis, double lowest, double highest) {
    if (axis.autoScale) return {};
    if (axis.dataType >= kMoment && axis.dataType <= kTime) {
        // A time is one of any day.
        const auto measured = [&](const zve::DateTime& end) {
            return Measured(axis.dataType == kTime ? zve::Value(end.time) : zve::Value(end)).value_or(0);
        };
        const auto &low = axis.minValDateTime, &high = axis.maxValDateTime;
        return {low.has_value(), high.has_value(), low ? measured(*low) : 0, high ? measured(*high) : 0};
    }
    const double low = axis.minimumValue, high = axis.maximumValue;
    // With values from 3 up, a minimum of 0 and a maximum of 50 are both taken as given; with
    // values from -3 the 0 counts as not given.
    return {low != 0 || (lowest >= 0 && high > 0), high != 0 || (highest <= 0 && low < 0), low, high};
}

void Scale::fit(std::span<const double> values, bool zero) {
    bool found = false;
    for (const double value : values) {
        // Skipped values must not touch low_ either, since its logarithm is taken later.
        if (kind_ == Kind::Logarithm && value <= 0) continue;
        whole_ = whole_ && value == std::floor(value);
        low_ = found ? std::min(low_, value) : value;
        high_ = found ? std::max(high_, value) : value;
        found = true;
    }
    // Asked before zero or the axis moves the ends, so it speaks of the values alone.
    areInDay_ = low_ >= 0 && high_ < kDay;
    // The default low end of 0 has no logarithm.
    if (!found && kind_ == Kind::Logarithm) low_ = 1, high_ = base_;
    if (zero) low_ = std::min(low_, 0.0), high_ = std::max(high_, 0.0);
    fixEnds();
}

// Ends that leave no room between them are none.
void Scale::fixEnds() {
    const Ends ends = EndsOf(axis_, low_, high_);
    const bool isLogarithm = kind_ == Kind::Logarithm;
    // Both ends are dropped then, and the axis follows the values.
    if (ends.hasLow && ends.hasHigh && ends.low >= ends.high) return;
    fixedLow_ = ends.hasLow && (!isLogarithm || ends.low > 0);
    fixedHigh_ = ends.hasHigh && (!isLogarithm || ends.high > 0);
    if (fixedLow_) low_ = ends.low;
    if (fixedHigh_) high_ = ends.high;
    // One given end can lie beyond all values: a minimum of 100 over values up to 80 moves the
    // high end to 150. If neither end is given, equal ends are left to the mark methods.
    if (low_ < high_) return;
    if (fixedLow_)
        high_ = low_ + std::max(std::abs(low_) / 2, 1.0);
    else if (fixedHigh_)
        low_ = isLogarithm ? high_ / base_ : high_ - std::max(std::abs(high_) / 2, 1.0);
}

// As many as are asked for, and equally long.
void Scale::divide(int divisions) {
    // One alone can't begin at a multiple of its length and reach over zero.
    const double part = divisions == 1 && low_ < 0 && high_ > 0 ? 0.1 : 1;
    // Depends on step_, so it is asked anew after each change. A given end holds, and the other
    // follows from the number of divisions.
    const auto begin = [&] {
        return fixedLow_ ? low_ : fixedHigh_ ? high_ - divisions * step_ : RoundDown(low_, step_ * part);
    };
    while (begin() + divisions * step_ < high_ - step_ * 1e-6) step_ = RoundStep(step_ * 1.5);
    low_ = begin();
    if (!fixedHigh_) high_ = low_ + divisions * step_;
}

void Scale::markLinear(int marks) {
    const int divisions = std::min(axis_.majorDivisions, kMostMarks);
    // Takes fewer parts where the texts couldn't tell them apart: 0 to 3 in 5 parts with a
    // shortest step of 1 ends at 3 parts.
    const auto partOfAll = [&] {
        int parts = divisions;
        while (parts > 1 && (high_ - low_) / parts < shortest_) --parts;
        return (high_ - low_) / parts;
    };
    if (std::abs(high_ - low_) <= kTrace * std::abs(high_)) {
        // A single value stands in the middle of something.
        const double around = low_ == 0 ? 1 : std::abs(low_) / 2;
        // 50 alone gives 25 to 75, and 0 alone gives 0 to 1.
        if (low_ != 0) low_ -= around;
        high_ += around;
    }
    // With both ends and a number of parts given nothing is left to round: 0 to 100 in 3 parts has
    // steps of 33.3.
    if (isFixed() && divisions > 0) {
        step_ = partOfAll();
    } else {
        step_ = RoundStep(std::max((high_ - low_) / (divisions > 0 ? divisions : marks), shortest_));
        if (whole_) step_ = std::max(step_, 1.0);
    }
    // Values from 3 to 47 rounded to 20 reach from 0 to 60, and a step of 10 becomes 20. A unit
    // that would fit a million times or more is ignored.
    if (!isFixed() && axis_.roundTo > 0 && (high_ - low_) / axis_.roundTo < 1e6) {
        if (!fixedLow_) low_ = RoundDown(low_, axis_.roundTo);
        if (!fixedHigh_) high_ = RoundUp(high_, axis_.roundTo);
        step_ = divisions > 0 ? partOfAll() : RoundUp(step_, axis_.roundTo);
    } else if (!isFixed() && divisions > 0) {
        divide(divisions);
    } else if (!isFixed()) {
        if (!fixedLow_) low_ = RoundDown(low_, step_);
        if (!fixedHigh_) high_ = RoundUp(high_, step_);
    }
    // An axis fixed to begin at 3 with steps of 10 has its first mark at 10, unless divisions are
    // asked for, which count from the end itself.
    const double first = fixedLow_ && divisions <= 0 ? RoundUp(low_, step_) : low_;
    for (int i = 0; i <= kMostMarks; ++i) {
        // Multiplied instead of added up, so that rounding errors don't grow from mark to mark.
        const double mark = first + i * step_;
        if (mark > high_ + step_ * 1e-6) break;
        // -0.3 + 3 * 0.1 leaves about 5.6e-17, which would otherwise be written as a number of its
        // own.
        major_.push_back(std::abs(mark) < step_ * 1e-9 ? 0 : mark);
    }
}

// One or two powers alone would say little.
void Scale::markRoundly() {
    // Goes by powers of ten whatever the base is. An axis from 10 to 100 gets 10, 20, 50 and 100.
    for (double power = std::pow(10, std::floor(std::log10(low_) + 1e-9)); power <= high_ * (1 + 1e-9);
         power *= 10)
        for (const double times : {1, 2, 5})
            if (const double mark = times * power; mark >= low_ * (1 - 1e-9) && mark <= high_ * (1 + 1e-9))
                major_.push_back(mark);
}

void Scale::markLogarithm(int marks, bool hasBase) {
    const double perPower = std::log(base_);
    // Exponents of the powers around the values: 3 to 4000 gives 0 and 4, so the axis runs from 1
    // to 10000.
    int first = static_cast<int>(std::floor(std::log(low_) / perPower + 1e-9));
    int last = static_cast<int>(std::ceil(std::log(high_) / perPower - 1e-9));
    constexpr double kLowest = 0.02;  // of the axis: a lower bar couldn't be seen
    // A lowest bar of exactly 10 would have no length on an axis from 10, so the axis begins at 1.
    if (!fixedLow_ && hasBase && std::log(low_) / perPower - first < kLowest * std::max(last - first, 1))
        --first;
    if (first == last) ++last;
    if (!fixedLow_) low_ = std::pow(base_, first);
    if (!fixedHigh_) high_ = std::pow(base_, last);
    // Ends that are given can lie between powers. With a minimum of 3 the power 1 is outside, and
    // the marks begin at 10.
    if (std::pow(base_, first) < low_ * (1 - 1e-9)) ++first;
    if (std::pow(base_, last) > high_ * (1 + 1e-9)) --last;
    if (last - first < (base_ == 10 ? 2 : 1)) return markRoundly();
    // Rounded up, so that 9 powers at 4 marks go by threes. From here on step_ counts powers, not
    // values.
    const int every = std::max((last - first + marks - 1) / marks, 1);
    step_ = every;
    for (int power = first; power <= last; power += every)
        major_.push_back(AsWritten(std::pow(base_, power)));
}

// To what their texts say; what these can't tell apart has one mark.
void Scale::roundMarks() {
    std::vector<double> told;
    for (const double mark : major_) {
        // With a shortest step of 1 the marks 0, 0.5, 1, 1.5 and 2 become 0, 1, 1, 2 and 2, of
        // which 0, 1 and 2 remain.
        const double rounded = std::round(mark / shortest_) * shortest_;
        if (!told.empty() && rounded <= told.back()) continue;
        if (kind_ == Kind::Logarithm && rounded <= 0) continue;
        if ((fixedLow_ && rounded < low_) || (fixedHigh_ && rounded > high_)) continue;
        told.push_back(rounded);
    }
    // Beside small values a power that is told at all may be alone.
    while (kind_ == Kind::Logarithm && !fixedHigh_ && told.size() < 2)
        told.push_back(told.empty() ? shortest_ : told.back() * base_);
    // A lone mark shows no scale, so the unrounded ones stay.
    if (told.size() < 2) return;
    major_ = std::move(told);
    low_ = std::min(low_, major_.front());
    high_ = std::max(high_, major_.back());
}

void Scale::markCalendar(int marks, bool hasBase) {
    if (low_ == high_) high_ += kDay;
    const int divisions = std::min(axis_.majorDivisions, kMostMarks);
    CalendarStep step =
        divisions > 0 ? DividedStep((high_ - low_) / divisions) : CalendarStepOf((high_ - low_) / marks);
    if (axis_.dataType == kDate && step.seconds < kDay) step = {kDay};
    if (axis_.roundToUnit || axis_.roundTo > 0) {
        constexpr int kDays = 3, kHours = 4;
        const int usual = axis_.dataType == kTime ? kHours : kDays;
        const CalendarStep own = CalendarStepOf(axis_.roundToUnit ? axis_.roundToUnit : usual, axis_.roundTo);
        // A unit finer than the step chosen above would bring more marks than wanted, so it only
        // replaces a step that isn't longer.
        if (own.seconds >= step.seconds) step = own;
    }
    step_ = step.seconds;
    // The earliest bar has a length as well.
    double mark = RoundDown(hasBase && !fixedLow_ ? low_ - 1 : low_, step);
    if (!fixedLow_) low_ = mark;
    // Runs up to the first mark at or past the high end. Values from 5 January to 20 March by
    // months give the first of January, February, March and April, and a loose end moves to April.
    while (static_cast<int>(major_.size()) < kMostMarks) {
        if (mark >= low_ && (!fixedHigh_ || mark <= high_)) major_.push_back(mark);
        const double next = Next(mark, step);
        // A step that doesn't advance means that the calendar has ended.
        if (mark >= high_ || next <= mark) break;
        mark = next;
    }
    if (!fixedHigh_) high_ = std::max(high_, major_.empty() ? high_ : major_.back());
}

void Scale::markBetween() {
    const bool isWanted = axis_.minorTic || axis_.minorGridLine != 5 || axis_.minorDivisions > 0;
    if (!isWanted || major_.size() < 2) return;
    constexpr int kUsual = 5, kMost = 50;
    const int parts = axis_.minorDivisions > 0 ? std::min(axis_.minorDivisions, kMost) : kUsual;
    // Equal parts of the values on every kind of axis: between 1 and 10 five parts give 2.8, 4.6,
    // 6.4 and 8.2, also on a logarithmic one. Nothing is set outside the outermost main marks.
    for (std::size_t i = 0; i + 1 < major_.size(); ++i)
        for (int part = 1; part < parts; ++part)
            minor_.push_back(major_[i] + (major_[i + 1] - major_[i]) * part / parts);
}

double Scale::placeOf(double value) const {
    const bool isLogarithm = kind_ == Kind::Logarithm;
    const double low = isLogarithm ? std::log(low_) : low_;
    const double high = isLogarithm ? std::log(high_) : high_;
    // The base cancels out in the quotient, so the natural logarithm serves all of them: 10 is at
    // 0.5 between 1 and 100.
    return ((isLogarithm ? std::log(value) : value) - low) / (high - low);
}

std::optional<double> Scale::at(double value) const {
    if (kind_ == Kind::Logarithm && value <= 0) return std::nullopt;
    // Sums that should reach an end may miss it by a hair.
    constexpr double kHair = 1e-9;
    const double place = placeOf(value);
    // Other places aren't limited; a value beyond an end gets one below 0 or above 1.
    return std::abs(place) < kHair ? 0 : std::abs(place - 1) < kHair ? 1 : place;
}

double Scale::origin() const {
    // From -50 to 150 bars begin at 0.25, from 20 to 80 at 0, and from -80 to -20 at 1.
    return kind_ == Kind::Linear ? std::clamp(placeOf(0), 0.0, 1.0) : 0;
}

double Scale::told(double mark) const {
    const bool isInDay = kind_ == Kind::Calendar && axis_.dataType == kTime && areInDay_;
    // The mark at 25 hours says 1 hour, and the one at 24 hours says 0.
    return isInDay ? mark - std::floor(mark / kDay) * kDay : mark;
}

std::string Scale::momentFormat() const {
    if (axis_.dataType == kDate || step_ < kMinute) return {};
    if (axis_.dataType == kTime) return "hh:mm";
    return step_ < kDay ? "[shortdate] hh:mm" : "[shortdate]";
}

std::string Scale::formatOf(double mark, bool mayBeYear) const {
    constexpr double kPlainFrom = 1e-6, kPlainTo = 1e12, kAfterYears = 10000;
    const double largest = std::max(std::abs(low_), std::abs(high_));
    if (kind_ == Kind::Calendar) return momentFormat();
    const double smallest = kind_ == Kind::Logarithm ? low_ : step_;
    if (smallest < kPlainFrom || largest >= kPlainTo) return mark == 0 ? "0" : "0.###E+0";
    // Years would look wrong with a separator, so 2024 isn't shown as 2,024.
    std::string format = mayBeYear && largest < kAfterYears ? "0" : "#,##0";
    int digits = 0;
    if (kind_ == Kind::Logarithm) {
        digits = DigitsOf(mark);
    } else {
        // Shifts the step until it is whole: 0.25, 2.5, 25 makes two digits, so all marks show
        // equally many.
        for (double part = step_; digits < 6 && std::abs(part - std::round(part)) > 1e-6 * part; part *= 10)
            ++digits;
    }
    if (digits)
        format += '.' + std::string(static_cast<std::size_t>(digits), kind_ == Kind::Logarithm ? '#' : '0');
    return format;
}

}  // namespace looks::graph
