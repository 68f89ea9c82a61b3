// How long it takes from the selection of controls until all their properties are seen, beside a tree that
// reads the same properties and shows as many rows.
#include <cstdio>

#include "many_texts.h"
#include "painter/load/open_object.h"
#include "painter/load/painter_record.h"
#include "painter/selection/selection.h"
#include "property_tree.h"
#include "propmodel/propmodel.h"
#include "propmodel/session.h"

namespace {

constexpr int kRounds = 10;

void ShowInTree(QTreeWidget& tree, PZV_PAINTER& painter, const std::vector<PZV_CONTROL*>& controls,
                bool withEditors) {
    KX_TYPELIST types;
    for (const PZV_CONTROL* control : controls)
        types.push_back(PZV_PROPERTYSESSION::of(painter).typeOf(control->id));
    const QList<QTreeWidgetItem*> items = FillTree(tree, types);
    if (withEditors)
        for (QTreeWidgetItem* item : items) tree.openPersistentEditor(item, 1);
    PumpMessages();
    tree.viewport()->repaint();
}

}  // namespace

int main(int argc, char** argv) {
    const Win32Session session(argc, argv);
    KXZVD_Init(nullptr);
    KX_APPRECORD app;
    RegisterClass({.lpfnWndProc = DefWindowProc, .lpszClassName = "bench_window"});
    const auto createWindow = [](int width, int height) {
        return CreateWindowEx(0, "bench_window", "", WS_POPUP | WS_VISIBLE, 0, 0, width, height, nullptr,
                              nullptr, nullptr, nullptr);
    };
    const HWND design = createWindow(1000, 700), frame = createWindow(300, 1600);
    auto record = pzvCreatePainterRecord(&app, pzvCreateServices(&app), design, design);
    PZV_PAINTER& painter = *record;
    const auto view = kxdevPropertyViewCreate(painter.registry, std::make_shared<Site>(), frame);
    view->SetRect({0, 0, 300, 1600});
    QTreeWidget tree;
    tree.setColumnCount(2);
    tree.setUniformRowHeights(true);
    tree.resize(300, 1600);
    tree.show();

    std::printf("%9s %12s %12s %8s %12s %8s\n", "controls", "view ms", "tree ms", "ratio", "with editors",
                "ratio");
    for (const int count : Sizes({1, 10, 100, 1000})) {
        const PZV_COMPILED object(zveCompile(SourceWithTexts(count)));
        pzvOpenCompiled(painter, object.get(), PZV_ORIGIN::CREATED);
        pzvSelectByCommand(painter, PZV_SELECT::ALL);
        const double ours = BestOf(kRounds, [&] {
            pzvPublishSelection(painter, painter.current);
            PumpMessages();
        });
        const auto peer = [&](bool withEditors) {
            return BestOf(kRounds,
                          [&] { ShowInTree(tree, painter, pzvSelectedControls(painter), withEditors); });
        };
        const double rows = peer(false), editors = peer(true);
        std::printf("%9d %12.2f %12.2f %8.2f %12.2f %8.2f\n", count, ours, rows, ours / rows, editors,
                    ours / editors);
    }
    view->DestroyView();
    record.reset();
    DestroyWindow(design);
}
