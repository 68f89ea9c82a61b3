// Evaluates expressions over growing numbers of rows. The peer is the same sum written in C++ over the
// same rows; the cost of a row must not grow with their number.

#include <chrono>
#include <cstdio>
#include <string>

#include "engine/expression/expression.h"

using namespace zve;

namespace {

class Rows : public Scope, public RowSource {
  public:
    explicit Rows(long count) : count_(count) {}
    std::optional<Reference> findName(std::string_view name) const override {
        return findColumn(name == "city" ? 2 : 1);
    }
    std::optional<Reference> findColumn(int number) const override {
        return Reference{Reference::Kind::Column, number, number == 2 ? Type::String : Type::Decimal};
    }
    int groupCount() const override { return 1; }
    long rowCount() const override { return count_; }
    Value value(const Reference& reference, long row) const override {
        if (reference.index == 2) return std::string(row % 2 ? "Bern" : "Basel");
        return Decimal{row % 1000 * 25, 2};
    }
    RowRange groupRows(int, long row) const override {
        return {(row - 1) / 20 * 20 + 1, (row - 1) / 20 * 20 + 20};
    }

  private:
    long count_;
};

template <typename Work>
double nanosecondsPerRow(long rows, Work work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    const std::chrono::duration<double, std::nano> time = std::chrono::steady_clock::now() - start;
    return time.count() / static_cast<double>(rows);
}

}  // namespace

int main() {
    constexpr const char* kTexts[] = {"amount * 1.08", "if(amount > 100 and city = 'Bern', 255, 0)",
                                      "amount / sum(amount for group 1)", "amount / sum(amount for all)",
                                      "city + ': ' + string(amount, '#,##0.00')"};
    for (long count : {10'000L, 100'000L, 1'000'000L}) {
        const Rows rows(count);
        Value total = std::int64_t{0};
        const double peer = nanosecondsPerRow(count, [&] {
            for (long row = 1; row <= count; ++row) total = add(total, rows.value({}, row));
        });
        std::printf("%8ld rows, C++ sum %s: %.0f ns a row\n", count, plainText(total).c_str(), peer);
        for (const char* text : kTexts) {
            std::string error;
            Evaluator evaluator(*Expression::compile(text, rows, error), rows);
            const double time = nanosecondsPerRow(count, [&] {
                for (long row = 1; row <= count; ++row) evaluator.evaluate(row);
            });
            std::printf("  %-45s %6.0f ns a row, %5.1f times the C++ sum\n", text, time, time / peer);
        }
    }
    std::string sum = "1";
    for (long terms : {10'000L, 100'000L}) {
        while (static_cast<long>(sum.size()) < 2 * terms) sum += "+1";
        const Rows rows(1);
        std::string error;
        const double time = nanosecondsPerRow(terms, [&] { Expression::compile(sum, rows, error); });
        std::printf("compile %ld terms: %.0f ns a term\n", terms, time);
    }
}
