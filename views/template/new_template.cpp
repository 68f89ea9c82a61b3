/*
 * Builds the templates that a person can start from. A bare one has a root and, unless the object
 * is a composite, a row element that starts the detail. The default one begins as the bare one and
 * is then filled from the design: group columns first, nesting one element for each group, then
 * the remaining columns, then the nested reports. The parent element moves inwards during the
 * first step, so the later steps land in the innermost element.
 */
#include "views/template/new_template.h"

#include <algorithm>

#include "engine/format/value.h"
#include "engine/property/letter_case.h"
#include "painter/object/titles.h"
#include "views/control_list.h"

namespace xmltemplate {
namespace {

// An element, and in it the name of what it holds.
void AddField(Document& document, IKX_XmlElement* parent, const std::string& name, const std::string& text) {
    // The name has to be turned into one that an element may have, while the text goes in as it
    // is, because it must still refer to the control or column.
    IKX_XmlElement* field = document.setElement(elementName(name), {.parent = parent});
    document.setControlReference(text, {.parent = field});
}

// Fills a document that already has its root, and its detail if it is to have one. It is made for
// a single run, since parent_ and grouped_ change on the way.
class Filling {
  public:
    Filling(Document& document, const PZV_PAINTER& painter)
        : document_(document),
          painter_(painter),
          references_(painter),
          parent_(document.detail() ? document.detail() : document.root()) {}

    // Groups come first: addColumns needs the innermost parent_ and the names in grouped_. A
    // composite gets its reports only, directly in the root, since newTemplate starts no detail
    // for it.
    void run() {
        if (painter_.style() != PZV_STYLE::COMPOSITE) {
            addGroups();
            addColumns();
        }
        addReports();
    }

  private:
    void addGroups() {
        const std::string root = defaultRootName(painter_);
        const std::size_t count = painter_.object->groups.size();
        for (std::size_t level = 1; level <= count; ++level) {
            // The columns of a group go into the element around the one for that group, so they
            // stand beside what the group repeats.
            for (const std::string& named : painter_.object->groups[level - 1].by) {
                const std::string column = controlFor(named);
                if (column.empty()) continue;
                AddField(document_, parent_, column, column);
                grouped_.push_back(column);
            }
            // With two groups and a root called orders, the first group's columns stay in
            // orders_row, the second's go into orders_group1, and all others into orders_group2.
            // The first new element starts a group and the last one the detail. Without groups the
            // loop doesn't run and orders_row stays the detail.
            parent_ = document_.setElement(elementName(root + "_group" + std::to_string(level)),
                                           {.parent = parent_});
            if (level < count)
                document_.startGroup(*parent_, true);
            else
                document_.startDetail(parent_);
        }
    }

    // Groups may write the name in other letters.
    std::string controlFor(const std::string& column) const {
        // The control's own spelling is returned, because it becomes the reference. A group
        // without a column control gives an empty name and is skipped by addGroups.
        for (const PZV_CONTROLROW& control : pzvListControls(painter_))
            if (control.kind == PZV_KIND::COLUMN && zve::sameName(control.name, column)) return control.name;
        return {};
    }
    bool isGrouped(const std::string& column) const {
        return std::ranges::any_of(
            grouped_, [&](const std::string& grouped) { return zve::sameName(grouped, column); });
    }

    void addColumns() {
        const auto isText = [](const PZV_TABLECOLUMN& column) {
            return static_cast<zve::Type>(column.type) != zve::Type::Blob;
        };
        // Computed columns, blobs and columns already placed with their group are left out.
        for (const PZV_TABLECOLUMN& column : painter_.object->table.columns)
            if (column.computeExpression.empty() && isText(column) && !isGrouped(column.name))
                AddField(document_, parent_, column.name, references_.textFor(column));
    }

    void addReports() {
        // The element is called after the report's dataobject, but what it holds is the name of
        // the control, which is what a reference needs.
        for (const PZV_CONTROLROW& row : pzvListControls(painter_))
            if (row.kind == PZV_KIND::REPORT)
                AddField(document_, parent_,
                         std::string(painter_.controls.at(row.control)->value("dataobject")), row.name);
    }

    Document& document_;
    const PZV_PAINTER& painter_;
    const References references_;
    IKX_XmlElement* parent_;
    std::vector<std::string> grouped_;
};

}  // namespace

// A title such as Orders (2) becomes "orders 2" before elementName makes a valid name of it. An
// empty result is passed on as it is, so that newTemplate can choose its own names.
std::string defaultRootName(const PZV_PAINTER& painter) {
    const std::string own = pzvObjectName(painter);
    std::string name = zve::lowerCase(own.empty() ? painter.title : own);
    std::erase_if(name, [](char c) { return c == '(' || c == ')'; });
    return name.empty() ? name : elementName(name);
}

Document newTemplate(const PZV_PAINTER& painter) {
    Document document;
    const std::string root = defaultRootName(painter);
    // The root has to be set first: the row element below is placed into it.
    document.setElement(root.empty() ? "Zevoform" : root, {});
    document.setXmlDeclaration("1.0", std::string(zveGetDefaultXmlEncoding()), "no");
    if (painter.style() != PZV_STYLE::COMPOSITE)
        document.startDetail(
            document.setElement(root.empty() ? "row" : root + "_row", {.parent = document.root()}));
    return document;
}

Document newDefaultTemplate(const PZV_PAINTER& painter) {
    Document document = newTemplate(painter);
    Filling(document, painter).run();
    return document;
}

}  // namespace xmltemplate
