#include "engine/expression/request.h"

#include <algorithm>

#include "engine/expression/entered_dates.h"
#include "engine/property/letter_case.h"

namespace {

using zve::Expression;
using zve::Reference;
using zve::Type;

bool isNamed(const std::string& name, std::string_view lowerCase) {
    return name.size() == lowerCase.size() && zve::lowerCase(name) == lowerCase;
}

class RequestScope : public zve::Scope {
  public:
    explicit RequestScope(const PZV_EXPRREQUEST& request) : request_(request) {}

    std::optional<Reference> findName(std::string_view name) const override {
        const auto& columns = request_.columns;
        const auto column = std::find_if(columns.begin(), columns.end(),
                                         [&](const auto& c) { return isNamed(c.name, name); });
        if (column != columns.end()) return findColumn(static_cast<int>(column - columns.begin()) + 1);
        const auto computed = findComputed(name);
        return computed ? computed : findArgument(name);
    }

    std::optional<Reference> findColumn(int number) const override {
        if (number < 1 || static_cast<std::size_t>(number) > request_.columns.size()) return std::nullopt;
        const auto type = static_cast<Type>(request_.columns[static_cast<std::size_t>(number) - 1].type);
        return Reference{Reference::Kind::Column, number, type};
    }

    int groupCount() const override { return request_.groupCount; }

  private:
    std::optional<Reference> findComputed(std::string_view name) const {
        if (!request_.names) return std::nullopt;
        const auto control = request_.names->find(std::string(name));
        if (control == request_.names->end() || control->second.nameClass != kComputedNameClass)
            return std::nullopt;
        // A computed field whose own expression is invalid has no type that could be checked.
        const auto type =
            control->second.extra == 0xFFFF ? Type::None : static_cast<Type>(control->second.extra);
        return Reference{Reference::Kind::Computed, 0, type};
    }

    std::optional<Reference> findArgument(std::string_view name) const {
        if (!request_.arguments) return std::nullopt;
        const auto& entries = request_.arguments->entries;
        const auto found = std::find_if(entries.begin(), entries.end(),
                                        [&](const auto& e) { return isNamed(e.name, name); });
        if (found == entries.end()) return std::nullopt;
        return zve::argumentReference(found->type, static_cast<int>(found - entries.begin()));
    }

    const PZV_EXPRREQUEST& request_;
};

int parse(PZV_EXPRREQUEST& request, Expression::Purpose purpose) {
    request.error.clear();
    const auto expression = Expression::compile(request.text, RequestScope(request), request.error, purpose);
    if (!expression) return 0;
    request.resultType = static_cast<std::uint8_t>(expression->type());
    return 1;
}

}  // namespace

namespace zve {

Reference argumentReference(std::uint8_t code, int index) {
    constexpr Type kTypes[] = {Type::Number, Type::String, Type::DateTime, Type::Date, Type::Time};
    const bool known = code >= 1 && code <= 10;
    return {Reference::Kind::Argument, index, known ? kTypes[(code - 1) / 2] : Type::None,
            known && code % 2 == 0};
}

}  // namespace zve

int zveParseExpression(PZV_EXPRREQUEST& request) {
    return parse(request, Expression::Purpose::Value);
}
int zveParseCondition(PZV_EXPRREQUEST& request) {
    return parse(request, Expression::Purpose::Condition);
}

std::optional<std::vector<std::string>> zveParseExpressionList(PZV_EXPRREQUEST& request) {
    request.error.clear();
    auto items = Expression::compileList(request.text, RequestScope(request), request.error);
    if (!items) return std::nullopt;
    request.resultType = static_cast<std::uint8_t>(items->front().expression.type());
    std::vector<std::string> texts;
    for (auto& item : *items) texts.push_back(std::move(item.text));
    return texts;
}

std::optional<std::string> zveWithOwnMoments(PZV_EXPRREQUEST& request) {
    return zve::withOwnMoments(request.text, RequestScope(request), request.error);
}
std::string zveWithWholeDays(const PZV_EXPRREQUEST& request, std::string_view former) {
    return zve::withWholeDays(request.text, former, RequestScope(request));
}
