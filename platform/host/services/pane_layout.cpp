#include "host/services/pane_layout.h"

#include "ascii/ascii.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <numeric>
#include <optional>
#include <utility>

namespace host {
namespace {

using Kind = LayoutNode::Kind;

struct Container {
    std::string_view code;
    Kind kind;
};
constexpr Container kContainers[] = {{"KXTR", Kind::Rows}, {"KXTV", Kind::Columns}, {"KXTB", Kind::Tabs}};

class Reader {
  public:
    explicit Reader(std::string_view text) : rest_(text) {}

    LayoutTree readAll() {
        LayoutTree root = node(0);
        return root && rest_.empty() ? std::move(root) : nullptr;
    }

  private:
    static constexpr int kDeepest = 32;

    LayoutTree node(int depth) {
        if (depth > kDeepest || rest_.size() < 5 || rest_[4] != '{') return nullptr;
        auto read = std::make_unique<LayoutNode>();
        read->code = take(4);
        take(1);
        const auto head = number();
        if (!head) return nullptr;
        read->head = *head;
        for (const Container& container : kContainers)
            if (container.code == read->code) read->kind = container.kind;
        const bool complete = read->kind == Kind::View ? viewBody(*read) : children(*read, depth);
        return complete && skip('}') ? std::move(read) : nullptr;
    }

    bool viewBody(LayoutNode& view) {
        const std::size_t end = rest_.find_first_of("{}");
        if (end == std::string_view::npos) return false;
        view.body = take(end);
        return true;
    }

    bool children(LayoutNode& container, int depth) {
        while (!rest_.empty() && rest_[0] != '}' && !ascii::isDigit(rest_[0])) {
            LayoutTree child = node(depth + 1);
            if (!child) return false;
            if (container.isSplit()) {
                const auto share = number();
                if (!share) return false;
                child->share = std::max(1, std::atoi(share->c_str()));
            }
            container.add(std::move(child), container.children.size());
        }
        if (container.children.empty()) return false;
        if (container.kind != Kind::Tabs) return true;
        const auto front = number();
        if (!front) return false;
        const auto index = static_cast<std::size_t>(std::atoi(front->c_str()));
        container.front = container.children[std::min(index, container.children.size() - 1)].get();
        return true;
    }

    // Digits and the blank behind them.
    std::optional<std::string> number() {
        constexpr std::size_t kLongest = 6;
        const std::size_t length = std::min(rest_.find(' '), rest_.size());
        const std::string digits(rest_.substr(0, length));
        const bool valid = !digits.empty() && length <= kLongest && length < rest_.size() &&
                           digits.find_first_not_of("0123456789") == std::string::npos;
        if (!valid) return std::nullopt;
        take(length + 1);
        return digits;
    }

    std::string take(std::size_t length) {
        const std::string taken(rest_.substr(0, length));
        rest_.remove_prefix(length);
        return taken;
    }

    bool skip(char expected) { return !rest_.empty() && take(1)[0] == expected; }

    std::string_view rest_;
};

bool HasOpenView(const LayoutNode& node) {
    if (node.kind == Kind::View) return !node.closed;
    return std::ranges::any_of(node.children, [](const auto& child) { return HasOpenView(*child); });
}

// Whole numbers that add up to 100; those that do already stay as they are.
std::vector<int> Percents(const std::vector<const LayoutNode*>& nodes) {
    const double sum =
        std::accumulate(nodes.begin(), nodes.end(), 0.0,
                        [](double total, const LayoutNode* node) { return total + node->share; });
    std::vector<int> percents;
    std::vector<std::pair<double, std::size_t>> remainders;
    int left = 100;
    for (const LayoutNode* node : nodes) {
        const double exact = node->share * 100 / sum;
        // Guards a share like 52 against coming out as 51.9999.
        const int whole = std::max(1, static_cast<int>(std::floor(exact + 1e-9)));
        remainders.emplace_back(whole - exact, percents.size());
        percents.push_back(whole);
        left -= whole;
    }
    std::ranges::sort(remainders);
    for (std::size_t i = 0; left > 0; i = (i + 1) % remainders.size(), --left)
        ++percents[remainders[i].second];
    if (left < 0) *std::ranges::max_element(percents) += left;
    return percents;
}

std::string Write(const LayoutNode& node, bool withClosed) {
    std::string text = node.code + '{' + node.head + ' ';
    if (node.kind == Kind::View) return text + node.body + '}';
    std::vector<const LayoutNode*> shown;
    for (const auto& child : node.children)
        if (withClosed || HasOpenView(*child)) shown.push_back(child.get());
    if (shown.empty()) return {};
    const std::vector<int> percents = Percents(shown);
    for (std::size_t i = 0; i < shown.size(); ++i) {
        text += Write(*shown[i], withClosed);
        if (node.isSplit()) text += std::to_string(percents[i]) + ' ';
    }
    if (node.kind == Kind::Tabs) {
        const auto front = std::ranges::find(shown, node.front);
        text += std::to_string(front == shown.end() ? 0 : front - shown.begin()) + ' ';
    }
    return text + '}';
}

LayoutNode* SmallestWith(LayoutNode& root, const std::vector<LayoutNode*>& views) {
    const auto holdsAll = [&views](LayoutNode* node) {
        return std::ranges::all_of(views, [node](const LayoutNode* view) {
            while (view && view != node) view = view->parent;
            return view != nullptr;
        });
    };
    LayoutNode* found = &root;
    for (auto inner = found->children.begin(); inner != found->children.end();) {
        if (!holdsAll(inner->get())) {
            ++inner;
            continue;
        }
        found = inner->get();
        inner = found->children.begin();
    }
    return found;
}

std::string_view CodeOf(Kind kind) {
    return std::ranges::find(kContainers, kind, &Container::kind)->code;
}

// Puts a container where the node was and the node into it.
LayoutNode* Wrap(LayoutTree& tree, LayoutNode* node, Kind kind) {
    auto container = std::make_unique<LayoutNode>();
    container->kind = kind;
    container->code = CodeOf(kind);
    container->share = std::exchange(node->share, 100);
    LayoutNode* parent = node->parent;
    LayoutTree& place = parent ? parent->children[static_cast<std::size_t>(parent->indexOf(node))] : tree;
    if (parent && parent->front == node) parent->front = container.get();
    container->parent = parent;
    LayoutTree inner = std::exchange(place, std::move(container));
    place->add(std::move(inner), 0);
    place->front = kind == Kind::Tabs ? node : nullptr;
    return place.get();
}

// Room in per cent of the container that the new view and its neighbours fill.
LayoutNode* PutBeside(LayoutTree& tree, LayoutNode* neighbour, Kind kind, std::string_view code,
                      double percent, bool before) {
    // Beside a tab means beside its group.
    while (kind != Kind::Tabs && neighbour->parent && neighbour->parent->kind == Kind::Tabs)
        neighbour = neighbour->parent;
    LayoutNode* container = neighbour->kind == kind ? neighbour : neighbour->parent;
    if (!container || container->kind != kind) container = Wrap(tree, neighbour, kind);
    const int index = container == neighbour ? static_cast<int>(container->children.size())
                                             : container->indexOf(neighbour) + 1;
    double sum = 0;
    for (const auto& child : container->children) sum += child->share;
    auto view = std::make_unique<LayoutNode>();
    view->code = code;
    view->closed = true;
    view->share = sum * percent / std::max(1.0, 100 - percent);
    const int position = before ? (container == neighbour ? 0 : index - 1) : index;
    return container->add(std::move(view), static_cast<std::size_t>(position));
}

void PlaceAsAtHome(LayoutTree& tree, const LayoutNode& homeView) {
    const LayoutNode* branch = &homeView;
    for (const LayoutNode* around = branch->parent; around; branch = around, around = around->parent) {
        std::vector<LayoutNode*> neighbours;
        bool before = false;
        bool passed = false;
        for (const auto& child : around->children) {
            if (child.get() == branch) {
                passed = true;
                before = neighbours.empty();
                continue;
            }
            for (const LayoutNode* view : ViewsOf(*child))
                if (LayoutNode* found = FindViewNode(*tree, view->code)) neighbours.push_back(found);
        }
        if (neighbours.empty() || !passed) continue;
        PutBeside(tree, SmallestWith(*tree, neighbours), around->kind, homeView.code, branch->share, before);
        return;
    }
}

}  // namespace

int LayoutNode::indexOf(const LayoutNode* child) const {
    const auto found = std::ranges::find(children, child, &LayoutTree::get);
    return static_cast<int>(found - children.begin());
}

LayoutNode* LayoutNode::add(std::unique_ptr<LayoutNode> child, std::size_t position) {
    child->parent = this;
    return children.insert(children.begin() + static_cast<std::ptrdiff_t>(position), std::move(child))->get();
}

LayoutTree ReadLayout(std::string_view text) {
    LayoutTree root = Reader(text).readAll();
    if (!root) return nullptr;
    std::vector<std::string> codes;
    for (const LayoutNode* view : ViewsOf(*root)) codes.push_back(view->code);
    std::ranges::sort(codes);
    const bool twice = std::ranges::adjacent_find(codes) != codes.end();
    return codes.empty() || twice ? nullptr : std::move(root);
}

std::string WriteLayout(const LayoutNode& root) {
    return Write(root, false);
}

std::string WritePlaces(const LayoutNode& root) {
    return Write(root, true);
}

std::vector<LayoutNode*> ViewsOf(LayoutNode& node) {
    if (node.kind == Kind::View) return {&node};
    std::vector<LayoutNode*> views;
    for (const auto& child : node.children)
        for (LayoutNode* view : ViewsOf(*child)) views.push_back(view);
    return views;
}

LayoutNode* FindViewNode(LayoutNode& root, std::string_view code) {
    const std::vector<LayoutNode*> views = ViewsOf(root);
    const auto found = std::ranges::find(views, code, &LayoutNode::code);
    return found == views.end() ? nullptr : *found;
}

void AddPlacesFrom(LayoutTree& tree, LayoutNode& home) {
    for (const LayoutNode* view : ViewsOf(home))
        if (!FindViewNode(*tree, view->code)) PlaceAsAtHome(tree, *view);
}

LayoutNode* AddPlace(LayoutTree& tree, std::string_view code) {
    constexpr double kPercent = 25;
    return PutBeside(tree, tree.get(), Kind::Columns, code, kPercent, false);
}

}  // namespace host
