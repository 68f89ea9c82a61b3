// How the texts of a template refer to the design, and how they follow it.
#pragma once

#include "painter/editing/edit.h"
#include "views/template/document.h"

namespace xmltemplate {

// Whether controls of the kind have something to export.
bool canBeReferredTo(PZV_KIND kind);

// What the texts of templates can name.
class References {
  public:
    explicit References(const PZV_PAINTER& painter);

    PZV_KIND controlNamed(const std::string& text) const;  // NONE: none that can be referred to
    // Whether a value names a control; it may have a condition behind it.
    bool isBound(const std::string& value) const {
        return controlNamed(splitValue(value).text) != PZV_KIND::NONE;
    }
    bool isExpression(const std::string& text) const;
    // A text that stands for the column: its number, where its name would be something else.
    std::string textFor(const PZV_TABLECOLUMN& column) const;

  private:
    std::unordered_map<std::string, PZV_KIND> controls_;
    mutable PZV_EXPRREQUEST request_;
};

// Controls that can be referred to, and columns: what an edit did to their names.
struct NameChanges {
    explicit NameChanges(const PZV_EDIT& edit);

    struct Rename {
        std::string from, to;
    };
    std::vector<Rename> renamed;
    std::vector<std::string> gone, back;  // new ones count as such that came back
    bool any() const { return !renamed.empty() || !gone.empty() || !back.empty(); }
};

void followRenames(Document& document, const PZV_PAINTER& painter,
                   const std::vector<NameChanges::Rename>& renamed);

// What stood there for a control that is gone.
struct LostReference {
    IKX_XmlElement* element;
    std::string attribute;  // empty: the element's text
    std::string value;
    IKX_XmlNode* next;  // behind the text
};
// Takes the references away, and empties the attributes that named the controls.
std::vector<LostReference> dropReferences(Document& document, const std::vector<std::string>& gone);
// Puts back those to the controls, where nothing else stands by now.
void restoreReferences(Document& document, std::vector<LostReference>& lost,
                       const std::vector<std::string>& back);

}  // namespace xmltemplate
