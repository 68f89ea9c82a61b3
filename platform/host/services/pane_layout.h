// How the panes of a document window share its room, and the text that says so.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace host {

struct LayoutNode {
    enum class Kind { Rows, Columns, Tabs, View };

    bool isSplit() const { return kind == Kind::Rows || kind == Kind::Columns; }
    int indexOf(const LayoutNode* child) const;
    LayoutNode* add(std::unique_ptr<LayoutNode> child, std::size_t position);

    Kind kind = Kind::View;
    std::string code;        // four letters
    std::string head = "0";  // what stands behind the opening brace
    std::string body;        // a view's own
    // Of its split, in relation to its neighbours' shares.
    double share = 100;
    // Of a split: the room for which the shares were chosen; 0 until it is first laid out.
    int chosenRoom = 0;
    // The tab in front.
    LayoutNode* front = nullptr;
    // A closed view's place, kept for when it is opened again; it isn't in the text.
    bool closed = false;
    LayoutNode* parent = nullptr;
    std::vector<std::unique_ptr<LayoutNode>> children;
};
using LayoutTree = std::unique_ptr<LayoutNode>;

// Null for a text that can't be read, names a view twice or holds none.
LayoutTree ReadLayout(std::string_view text);
std::string WriteLayout(const LayoutNode& root);
// With the places of closed views, so that they open where they were.
std::string WritePlaces(const LayoutNode& root);

std::vector<LayoutNode*> ViewsOf(LayoutNode& node);
LayoutNode* FindViewNode(LayoutNode& root, std::string_view code);
// Gives each view of `home` that the tree doesn't have a closed place where its neighbours from home are.
void AddPlacesFrom(LayoutTree& tree, LayoutNode& home);
// A closed place at the right for a view that no layout knows.
LayoutNode* AddPlace(LayoutTree& tree, std::string_view code);

}  // namespace host
