// The tree control that shows a template.
#pragma once

#include "views/template/references.h"
#include "win32/owned.h"

namespace xmltemplate {

// Their order is that of the pictures.
enum class Kind {
    Declaration,
    DocumentType,
    Root,
    Detail,
    Element,
    Column,
    Compute,
    Report,
    Label,  // a text control
    Expression,
    Text,
    Cdata,
    Comment,
    Instruction,
    Group,
};
constexpr bool isElement(Kind kind) {
    return kind == Kind::Root || kind == Kind::Detail || kind == Kind::Element || kind == Kind::Group;
}

class Tree {
  public:
    void create(HWND parent);
    void destroy();
    HWND window() const { return window_; }

    // Brings the tree in line with the document. Items that stay remain open or closed, selected or not.
    void show(const Document& document, const References& references);
    // Before the document goes.
    void clear();

    // Null for an item whose name is still being typed, and for none.
    IKX_XmlNode* nodeOf(HTREEITEM item) const;
    Kind kindOf(HTREEITEM item) const;
    IKX_XmlNode* selected() const { return nodeOf(next(nullptr, TVGN_CARET)); }
    HTREEITEM selectedItem() const { return next(nullptr, TVGN_CARET); }
    void select(const IKX_XmlNode* node);
    // On its picture or label, at a point of the screen; with `onLabel` on the label only.
    HTREEITEM itemAt(POINT point, bool onLabel = false) const;

    void editLabel(HTREEITEM item) const;
    void finishLabel() const;  // as if the person had pressed Enter
    bool isLabelTyped() const { return SendMessage(window_, EM_GETMODIFY, 0, 0) > 0; }
    // A new item at the place, whose label the person types; it has no node.
    void typeLabel(const Place& place, Kind kind);
    void removeItem(HTREEITEM item);
    // What the item is drawn like; the answer to NM_CUSTOMDRAW.
    LRESULT draw(NMTVCUSTOMDRAW& stage) const;

  private:
    HTREEITEM next(HTREEITEM item, WPARAM relation) const;
    HTREEITEM find(const IKX_XmlNode* node) const;
    HTREEITEM insert(HTREEITEM parent, HTREEITEM before) const;
    HTREEITEM itemFor(const IKX_XmlNode& node, HTREEITEM parent, HTREEITEM reached) const;
    void showChildren(const IKX_XmlNode& node, HTREEITEM parent, const Document& document,
                      const References& references, int depth) const;
    void assign(HTREEITEM item, const IKX_XmlNode* node, Kind kind, const std::string& label) const;
    void expand(HTREEITEM item) const;

    HWND window_ = nullptr;
    win32::Owned<HIMAGELIST> images_;
};

}  // namespace xmltemplate
