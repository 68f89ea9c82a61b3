#include "engine/expression/aggregate.h"

#include <algorithm>
#include <cmath>

namespace zve {
namespace {

bool isLess(const Value& left, const Value& right) {
    return compare(left, right) == std::strong_ordering::less;
}

int kindOf(const Value& value) {
    if (toDouble(value)) return 0;
    switch (typeOf(value)) {
        case Type::Date:
        case Type::DateTime:
            return 1;
        case Type::Time:
            return 2;
        default:
            return 3;
    }
}

// An order for sorting also when a source mixes kinds that cannot be compared.
bool sortsBefore(const Value& left, const Value& right) {
    const int a = kindOf(left);
    const int b = kindOf(right);
    return a != b ? a < b : isLess(left, right);
}

}  // namespace

void Accumulator::add(Value value) {
    const auto* real = std::get_if<double>(&value);
    if (isNull(value) || (real && std::isnan(*real))) return;
    ++count_;
    switch (kind_) {
        case AggregateKind::Count:
            break;
        case AggregateKind::Sum:
        case AggregateKind::Average:
            addUp(std::move(value));
            break;
        case AggregateKind::First:
            if (count_ == 1) kept_ = std::move(value);
            break;
        case AggregateKind::Last:
            kept_ = std::move(value);
            break;
        case AggregateKind::Minimum:
            if (count_ == 1 || isLess(value, kept_)) kept_ = std::move(value);
            break;
        case AggregateKind::Maximum:
            if (count_ == 1 || isLess(kept_, value)) kept_ = std::move(value);
            break;
        case AggregateKind::Median:
        case AggregateKind::Mode:
            values_.push_back(std::move(value));
            break;
        case AggregateKind::Deviation:
        case AggregateKind::PopulationDeviation:
        case AggregateKind::Variance:
        case AggregateKind::PopulationVariance:
            addDistance(toDouble(value).value_or(0));
            break;
    }
}

void Accumulator::addDistance(double number) {
    const double distance = number - mean_;
    mean_ += distance / static_cast<double>(count_);
    squares_ += distance * (number - mean_);
}

void Accumulator::addUp(Value value) {
    auto* sum = std::get_if<double>(&kept_);
    const auto* real = std::get_if<double>(&value);
    if (!sum || !real) {
        kept_ = count_ == 1 ? std::move(value) : zve::add(kept_, value);
        return;
    }
    const double before = *sum, larger = std::max(std::fabs(before), std::fabs(*real));
    *sum += *real;
    lost_ += larger == std::fabs(before) ? before - *sum + *real : *real - *sum + before;
    largest_ = std::max({largest_, larger, std::fabs(*sum)});
}

Value Accumulator::sum() const {
    const auto* real = std::get_if<double>(&kept_);
    if (!real || largest_ == 0) return kept_;
    const double whole = *real + lost_;
    return std::isfinite(whole) ? Value(withoutNoise(whole, largest_)) : Value();
}

Value Accumulator::result() {
    if (count_ == 0 && kind_ != AggregateKind::Count) return {};
    switch (kind_) {
        case AggregateKind::Count:
            return count_;
        case AggregateKind::Average:
            return divide(sum(), count_);
        case AggregateKind::Sum:
            return sum();
        case AggregateKind::Median:
            return median();
        case AggregateKind::Mode:
            return mode();
        case AggregateKind::Deviation:
        case AggregateKind::PopulationDeviation:
        case AggregateKind::Variance:
        case AggregateKind::PopulationVariance:
            return variance();
        case AggregateKind::First:
        case AggregateKind::Last:
        case AggregateKind::Minimum:
        case AggregateKind::Maximum:
            return kept_;
    }
    return {};
}

Value Accumulator::variance() const {
    const bool population =
        kind_ == AggregateKind::PopulationDeviation || kind_ == AggregateKind::PopulationVariance;
    const bool root = kind_ == AggregateKind::Deviation || kind_ == AggregateKind::PopulationDeviation;
    const std::int64_t divisor = population ? count_ : count_ - 1;
    if (divisor == 0) return {};
    const double result = squares_ / static_cast<double>(divisor);
    return root ? std::sqrt(result) : result;
}

Value Accumulator::median() {
    const auto middle = values_.begin() + static_cast<std::ptrdiff_t>(values_.size() / 2);
    std::nth_element(values_.begin(), middle, values_.end(), sortsBefore);
    if (values_.size() % 2) return *middle;
    const auto below = std::max_element(values_.begin(), middle, sortsBefore);
    return divide(zve::add(*below, *middle), std::int64_t{2});
}

// Of several values that are equally frequent, the smallest.
Value Accumulator::mode() {
    std::sort(values_.begin(), values_.end(), sortsBefore);
    const Value* best = &values_.front();
    std::size_t most = 0;
    for (std::size_t first = 0, next = 0; first < values_.size(); first = next) {
        while (next < values_.size() && !sortsBefore(values_[first], values_[next])) ++next;
        if (next - first > most) most = next - first, best = &values_[first];
    }
    return *best;
}

}  // namespace zve
