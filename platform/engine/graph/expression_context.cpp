#include "engine/engine.h"

namespace {

using zve::Reference;
using zve::Type;

// A text of a graph may build on the graph's title and on what its axes show.
class GraphScope : public zve::Scope {
  public:
    explicit GraphScope(const ZVE_GRAPH& graph) {
        for (int axis = 0; axis < kAxisCount; ++axis) {
            const int code = graph.axes[axis].dataType;
            types_[axis] = code > 0 && code <= int(Type::Time) ? Type(code) : Type::None;
        }
        types_[kAxisCount] = Type::String;
    }

    std::optional<Reference> findName(std::string_view name) const override {
        constexpr std::string_view kNames[] = {"series", "category", "values", "title"};
        for (int i = 0; i < int(std::size(kNames)); ++i)
            if (kNames[i] == name) return Reference{Reference::Kind::Column, i, types_[i]};
        return std::nullopt;
    }
    std::optional<Reference> findColumn(int) const override { return std::nullopt; }

  private:
    Type types_[kAxisCount + 1];
};

}  // namespace

std::unique_ptr<zve::Scope> zveGraphGetExprContext(const ZVE_GRAPH& graph) {
    return std::make_unique<GraphScope>(graph);
}

std::string zveValidateExpression(const zve::Scope& context, std::string_view text) {
    std::string error;
    if (!zve::isCommentedOut(text)) zve::Expression::compile(text, context, error);
    return error;
}
