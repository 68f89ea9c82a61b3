// Commands on all controls of an object, with all its views open, beside a scene and a tree of the same
// items.
#include <QGraphicsScene>
#include <QGraphicsTextItem>
#include <QGraphicsView>
#include <QTreeWidget>
#include <cstdio>
#include <fstream>

#include "host/commands.h"
#include "many_texts.h"
#include "painter/frame/entry.h"
#include "painter/object/painter.h"
#include "painter/selection/selection.h"
#include "resources/resources.h"
#include "timing.h"
#include "win32/win32.h"

namespace {

PZV_PAINTER* PainterIn(HWND document) {
    for (HWND window = GetWindow(document, GW_CHILD); window; window = GetWindow(window, GW_HWNDNEXT)) {
        if (PZV_PAINTER* painter = pzvPainterOf(window)) return painter;
        if (PZV_PAINTER* painter = PainterIn(window)) return painter;
    }
    return nullptr;
}

template <class Work>
double Time(const Work& work) {
    return Milliseconds([&] {
        work();
        PumpMessages();
    });
}

struct Times {
    double selectAll = 0;
    double selectOne = 0;
    double remove = 0;
};

Times InProgram(KX_APPRECORD* app, const std::string& path) {
    const HWND document = PZV_Create(0, {{}, path, KXOBJECT_FILE, {}, KXWINDOW_PAINTER}, app);
    PumpMessages();
    PZV_PAINTER* painter = PainterIn(document);
    const HGOB first = pzvTopLevelGobs(*painter).front();
    const auto run = [&](WPARAM command) {
        return Time([&] { SendMessage(document, WM_COMMAND, command, 0); });
    };
    Times times;
    times.selectAll = run(IDM_SELECT_ALL);
    times.selectOne = Time([&] { pzvSelectGobs(*painter, {first}); });
    run(IDM_SELECT_ALL);
    times.remove = run(IDM_DELETE);
    painter->modified = false;
    painter->undoStack->MarkSaved();
    DestroyWindow(GetParent(document));
    PumpMessages();
    return times;
}

Times InScene(int count) {
    QGraphicsScene scene;
    QTreeWidget tree;
    tree.setSelectionMode(QAbstractItemView::ExtendedSelection);
    for (int i = 0; i < count; ++i) {
        QGraphicsItem* item = scene.addText(QString("Text %1").arg(i));
        item->setPos(i % 10 * 100, i / 10 * 20);
        item->setFlag(QGraphicsItem::ItemIsSelectable);
        tree.addTopLevelItem(new QTreeWidgetItem({QString("t_%1").arg(i)}));
    }
    QGraphicsView view(&scene);
    view.resize(1000, 700);
    view.show();
    tree.show();
    PumpMessages();
    const auto selectAll = [&] {
        for (QGraphicsItem* item : scene.items()) item->setSelected(true);
        tree.selectAll();
    };
    Times times;
    times.selectAll = Time(selectAll);
    times.selectOne = Time([&] {
        scene.clearSelection();
        tree.clearSelection();
        scene.items().front()->setSelected(true);
        tree.topLevelItem(0)->setSelected(true);
    });
    selectAll();
    times.remove = Time([&] {
        scene.clear();
        tree.clear();
    });
    return times;
}

}  // namespace

int main(int argc, char** argv) {
    const Win32Session session(argc, argv);
    PZV_Startup();
    KX_APPRECORD* app = kxsysStartFrame(zvResources(), PZV_Create);
    std::printf("milliseconds in the program, in the scene, and their ratio\n%8s  %-24s %-24s %-24s\n",
                "controls", "select all", "select one", "delete all");
    for (const int count : {250, 1000, 4000}) {
        const std::string path = GetTempPath() + "many.srz";
        std::ofstream(path) << SourceWithTexts(count);
        const Times ours = InProgram(app, path);
        const Times peer = InScene(count);
        std::printf("%8d", count);
        for (double Times::*time : {&Times::selectAll, &Times::selectOne, &Times::remove})
            std::printf("  %8.1f %7.1f %7.2f", ours.*time, peer.*time, ours.*time / peer.*time);
        std::printf("\n");
    }
    kxsysEndFrame();
}
