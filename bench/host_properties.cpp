// How long a selection takes until its properties are on the screen, beside a tree that reads and shows the
// same values.
#include <QElapsedTimer>
#include <QHeaderView>
#include <QTreeWidget>
#include <cstdio>

#include "tests/host/made_up_object.h"
#include "win32/win32.h"

namespace {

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

constexpr int kRounds = 20;

template <class Act>
double Milliseconds(const Act& act) {
    act();
    double best = 1e9;
    for (int i = 0; i < kRounds; ++i) {
        QElapsedTimer timer;
        timer.start();
        act();
        best = std::min(best, timer.nsecsElapsed() / 1e6);
    }
    return best;
}

// Nothing when the objects differ.
std::string CommonValue(const KX_TYPELIST& types, IMT_VariableQuery& property) {
    std::string common;
    property.GetValue(&common);
    for (std::size_t i = 1; i < types.size(); ++i) {
        std::string value;
        types[i]->GetVariable(property.GetName())->GetValue(&value);
        if (value != common) return {};
    }
    return common;
}

double ShowInTree(QTreeWidget& tree, const KX_TYPELIST& types) {
    return Milliseconds([&] {
        tree.clear();
        QList<QTreeWidgetItem*> items;
        for (const auto& property : types.front()->EnumVariables())
            items.append(new QTreeWidgetItem({QString::fromStdString(property->GetName()),
                                              QString::fromStdString(CommonValue(types, *property))}));
        tree.addTopLevelItems(items);
        PumpMessages();
    });
}

}  // namespace

int main(int argc, char** argv) {
    const Win32Session session(argc, argv);
    RegisterClass({.lpfnWndProc = DefWindowProc, .lpszClassName = "bench_frame"});
    const HWND frame = CreateWindowEx(0, "bench_frame", "", WS_POPUP | WS_VISIBLE, 0, 0, 300, 900, nullptr,
                                      nullptr, nullptr, nullptr);
    const auto registry = std::make_shared<KXServiceRegistry>();
    const auto publisher = kxdevPublisherCreate();
    registry->RegisterService(publisher);
    const auto view = kxdevPropertyViewCreate(registry, std::make_shared<Site>(), frame);
    view->SetRect({0, 0, 300, 900});
    QTreeWidget tree;
    tree.setColumnCount(2);
    tree.setUniformRowHeights(true);
    tree.resize(300, 900);
    tree.show();

    std::printf("%8s %8s %12s %12s %8s\n", "objects", "rows", "view ms", "tree ms", "ratio");
    for (const auto& [objects, rows] :
         {std::pair(1, 100), {1, 300}, {1, 1000}, {1, 3000}, {100, 40}, {1000, 40}}) {
        EventLog log;
        KX_TYPELIST types;
        for (int i = 0; i < objects; ++i) {
            auto object = std::make_shared<MadeUpObject>("object", log);
            for (int row = 0; row < rows; ++row)
                object->add("property" + std::to_string(row),
                            "DataType=string\tGroup=General\tOrder=0\tStyle=EditText\tLabel="
                            "Property\tExpression=true",
                            "value");
            types.push_back(std::move(object));
        }
        const double ours = Milliseconds([&] {
            publisher->Publish(nullptr, KXPL_SELECTION, reinterpret_cast<WPARAM>(&types), 0);
            PumpMessages();
        });
        const double peer = ShowInTree(tree, types);
        std::printf("%8d %8d %12.2f %12.2f %8.2f\n", objects, rows, ours, peer, ours / peer);
    }
    view->DestroyView();
}
