#include "control/data/key_moves.h"

#include <algorithm>
#include <ranges>
#include <unordered_map>

#include "engine/format/same_value.h"

namespace control {
namespace {

struct SameKey {
    std::size_t operator()(const Key& key) const {
        constexpr std::size_t kFactor = 31;
        std::size_t hash = 0;
        for (const zve::Value& value : key) hash = hash * kFactor + zve::SameValue()(value);
        return hash;
    }
    bool operator()(const Key& left, const Key& right) const {
        return std::ranges::equal(left, right, zve::SameValue());
    }
};

}  // namespace

std::vector<KeyStep> OrderKeyMoves(const std::vector<KeyMove>& moves) {
    constexpr std::size_t kNobody = ~std::size_t{0};
    std::unordered_map<Key, std::size_t, SameKey, SameKey> holders;
    for (std::size_t i = 0; i < moves.size(); ++i) holders.try_emplace(moves[i].from, i);
    enum class Stage : char { Waits, IsNext, Done };
    std::vector<Stage> stages(moves.size(), Stage::Waits);
    std::vector<KeyStep> steps;
    for (std::size_t first = 0; first < moves.size(); ++first) {
        std::vector<std::size_t> queue;  // each waits for the one behind it
        std::size_t next = first;
        while (next != kNobody && stages[next] == Stage::Waits) {
            stages[next] = Stage::IsNext;
            queue.push_back(next);
            const auto holder = holders.find(moves[next].to);
            next = holder == holders.end() ? kNobody : holder->second;
        }
        if (next != kNobody && stages[next] == Stage::IsNext) steps.push_back({next, true});
        for (const std::size_t move : queue | std::views::reverse) {
            steps.push_back({move, false});
            stages[move] = Stage::Done;
        }
    }
    return steps;
}

}  // namespace control
