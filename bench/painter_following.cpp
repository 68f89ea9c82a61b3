// How fast an open preview follows the design: a column gets another colour, or another place, and the rows
// on the screen show it. The peer is a table view with the same rows that gets another font, or moves a
// column.
#include <QSqlDatabase>
#include <cstdio>
#include <functional>

#include "control/control.h"
#include "host/database_session.h"
#include "painter/editing/edit.h"
#include "painter/frame/entry.h"
#include "painter/object/events.h"
#include "painter/parts/design.h"
#include "pay_report.h"
#include "resources/resources.h"
#include "runtime/library/library.h"

namespace {

constexpr int kRounds = 9;

PZV_PAINTER* PainterIn(HWND document) {
    for (HWND window = GetWindow(document, GW_CHILD); window; window = GetWindow(window, GW_HWNDNEXT)) {
        if (PZV_PAINTER* painter = pzvPainterOf(window)) return painter;
        if (PZV_PAINTER* painter = PainterIn(window)) return painter;
    }
    return nullptr;
}

struct Times {
    double colour = 0, place = 0;
};

class Followed {
  public:
    explicit Followed(HWND document) : painter_(*PainterIn(document)) {}

    double show(const std::string& path, const std::string& value,
                const std::function<void(PZV_SAVEDCONTROL& amount)>& change) {
        return Milliseconds([&] {
            pzvEditControls(painter_, PZVSTEP_CHANGE, {&amount()}, change);
            pzvAsk(pzvPublisherOf(painter_), PZVE_QUERYKEPTROWS);  // follows at once, as for a save
            const HWND shown = preview();
            if (zveDescribe(shown, path) != value) GiveUp("The preview didn't follow.");
            UpdateWindow(shown);
        });
    }
    HWND preview() const { return reinterpret_cast<HWND>(pzvAsk(pzvPublisherOf(painter_), PZVE_PREVIEW)); }

    void forgetChanges() { painter_.undoStack->MarkSaved(); }

  private:
    PZV_CONTROL& amount() const {
        for (const auto& [id, control] : painter_.controls)
            if (control->name == "amount") return *control;
        GiveUp("The report lacks its column.");
    }

    PZV_PAINTER& painter_;
};

template <class Step>
double Best(const Step& step) {
    double best = 1e9;
    for (int round = 0; round < kRounds; ++round) best = std::min(best, step(round));
    return best;
}

}  // namespace

int main(int argc, char** argv) {
    constexpr WPARAM kPreview = 3158;
    const Win32Session session(argc, argv);
    PZV_Startup();
    KX_APPRECORD* app = nullptr;
    std::printf("milliseconds in the preview, in the table view, and their ratio\n%8s  %-24s %-24s\n", "rows",
                "colour", "place");
    for (const int rows : Sizes({1'000, 10'000, 100'000})) {
        const std::string database = GetTempPath() + "following.db", path = GetTempPath() + "following.kxl";
        std::remove(database.c_str());
        std::remove(path.c_str());
        KX_TRANSACTION db;
        if (!kxvmDbConnect(db, {.database = database, .create = true})) return 1;
        fill(db, rows);
        kxvmDbCommit(db);
        const KX_LIBRARYPTR library = kxvmLibCreate(path);
        KX_LIBOBJECT object;
        object.source = report();
        if (!library || !kxvmLibObjectSave(*library, "pay", object)) return 1;
        kxdtsSetStandardLogin({.database = database});
        if (!app) app = kxsysStartFrame(zvResources(), PZV_Create);
        const HWND document = PZV_Create(0, {"pay", path, KXOBJECT_ENTRY, {}, KXWINDOW_PAINTER}, app);
        PumpMessages();
        Followed ours(document);
        if (!ours.preview()) SendMessage(document, WM_COMMAND, kPreview, 0);
        const auto opened = Clock::now();
        while (zveSendMessage(ours.preview(), ZVEM_ROW_COUNT, 0, 0) < rows &&
               MillisecondsSince(opened) < 60'000)
            PumpMessages();
        if (zveSendMessage(ours.preview(), ZVEM_ROW_COUNT, 0, 0) < rows) GiveUp("The rows didn't come.");
        const Times mine{Best([&](int round) {
                             const std::string colour = std::to_string(round + 1);
                             return ours.show("amount.color", colour,
                                              [&](PZV_SAVEDCONTROL& amount) { amount.set("color", colour); });
                         }),
                         Best([&](int round) {
                             const int left = 271 + round;
                             return ours.show(
                                 "amount.x", std::to_string(left), [&](PZV_SAVEDCONTROL& amount) {
                                     OffsetRect(&amount.place.rect, left - amount.place.rect.left, 0);
                                 });
                         })};
        ours.forgetChanges();
        SendMessage(GetParent(document), WM_CLOSE, 0, 0);
        PumpMessages();

        QSqlDatabase peerDb = QSqlDatabase::addDatabase("QSQLITE", "peer" + QString::number(rows));
        peerDb.setDatabaseName(QString::fromStdString(database));
        peerDb.open();
        Peer peer(peerDb);
        peer.fetchAll();
        const auto measure = [&](const auto& change) {
            return Best([&](int round) {
                return Milliseconds([&] {
                    change(round);
                    QApplication::processEvents();
                });
            });
        };
        const Times peers{measure([&](int round) { peer.view.setFont(QFont("Arial", 8 + round % 2)); }),
                          measure([&](int round) { peer.view.setColumnWidth(2, 91 + round); })};
        std::printf("%8d  %8.2f %8.2f %6.2f %8.2f %8.2f %6.2f\n", rows, mine.colour, peers.colour,
                    mine.colour / peers.colour, mine.place, peers.place, mine.place / peers.place);
    }
    kxsysEndFrame();
}
