// How long a selection takes until its properties are on the screen, beside a tree that reads and shows the
// same values.
#include <cstdio>

#include "property_tree.h"
#include "tests/host/made_up_object.h"
#include "win32/win32.h"

namespace {

constexpr int kRounds = 20;

double ShowInTree(QTreeWidget& tree, const KX_TYPELIST& types) {
    return BestOf(kRounds, [&] {
        FillTree(tree, types);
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
         Sizes<std::pair<int, int>>({{1, 100}, {1, 300}, {1, 1000}, {1, 3000}, {100, 40}, {1000, 40}})) {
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
        const double ours = BestOf(kRounds, [&] {
            publisher->Publish(nullptr, KXPL_SELECTION, reinterpret_cast<WPARAM>(&types), 0);
            PumpMessages();
        });
        const double peer = ShowInTree(tree, types);
        std::printf("%8d %8d %12.2f %12.2f %8.2f\n", objects, rows, ours, peer, ours / peer);
    }
    view->DestroyView();
}
