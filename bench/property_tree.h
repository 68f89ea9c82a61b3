// The peer of the property view: a tree that reads the same properties and shows as many rows.
#pragma once

#include <QTreeWidget>

#include "host/host.h"
#include "timing.h"

struct Site final : IVS_ViewSite {
    bool QueryShown() override { return true; }
    void StateChanged() override {}
    void ViewGone() override {}
    void BringForward() override {}
    void SetTitle(std::string_view) override {}
    void SetSubtitle(std::string_view) override {}
    void Withdraw() override {}
    void Present() override {}
};

// Nothing when the objects differ.
inline std::string CommonValue(const KX_TYPELIST& types, IMT_VariableQuery& property) {
    std::string common;
    property.GetValue(&common);
    for (std::size_t i = 1; i < types.size(); ++i) {
        std::string value;
        types[i]->GetVariable(property.GetName())->GetValue(&value);
        if (value != common) return {};
    }
    return common;
}

inline QList<QTreeWidgetItem*> FillTree(QTreeWidget& tree, const KX_TYPELIST& types) {
    tree.clear();
    QList<QTreeWidgetItem*> items;
    for (const auto& property : types.front()->EnumVariables())
        items.append(new QTreeWidgetItem({QString::fromStdString(property->GetName()),
                                          QString::fromStdString(CommonValue(types, *property))}));
    tree.addTopLevelItems(items);
    return items;
}
