// A table with many rows, a report over it, and the peer that shows the same rows.
#pragma once

#include <malloc.h>
#include <unistd.h>

#include <QApplication>
#include <QHeaderView>
#include <QSqlQuery>
#include <QSqlQueryModel>
#include <QTableView>
#include <cstdio>
#include <fstream>
#include <string>

#include "control/control.h"
#include "timing.h"

constexpr const char* kQuery = "SELECT id, dept, name, amount, hired, rate, note FROM pay ORDER BY id";
constexpr int kColumns = 7;
constexpr int kWidth = 860, kHeight = 780;

inline void fill(KX_TRANSACTION& db, int rows) {
    const std::string statements[] = {
        "CREATE TABLE pay (id INTEGER PRIMARY KEY, dept VARCHAR(20), name VARCHAR(30), amount DECIMAL(10,2),"
        " hired DATE, rate DOUBLE, note TEXT)",
        "WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < " + std::to_string(rows) +
            ") INSERT INTO pay SELECT i, 'Department ' || (i / 40), 'Name of ' || i, (i * 7919 % 1000000) / "
            "100.0,"
            " date('2000-01-01', '+' || (i % 9000) || ' days'), i / 7.0, substr('Paid after the second "
            "reminder; the"
            " customer asked for a copy of the order and of all letters that went out before', 1, 5 + i * 31 "
            "% 35)"
            " FROM n"};
    for (const std::string& sql : statements)
        if (!kxvmDbPrepare(db, sql) || !kxvmDbExecute(db)) GiveUp(db.errorText.c_str());
}

// Groups of forty rows with their totals, and a total of all.
inline std::string report() {
    const char* names[kColumns] = {"id", "dept", "name", "amount", "hired", "rate", "note"};
    const char* types[kColumns] = {"long", "char(20)", "char(30)", "decimal(2)",
                                   "date", "number",   "char(200)"};
    const auto place = [](int x, int width) {
        return " x=\"" + std::to_string(x) + "\" y=\"1\" width=\"" + std::to_string(width - 4) +
               "\" height=\"16\" font.face=\"Arial\" font.height=\"-9\"";
    };
    std::string table, controls;
    for (int i = 0, x = 0; i < kColumns; ++i) {
        const int width = i == kColumns - 1 ? 240 : 90;
        table += std::string("column=(type=") + types[i] + " name=" + names[i] + " dbname=\"pay." + names[i] +
                 "\")";
        controls += "column(band=detail id=" + std::to_string(i + 1) + " name=" + names[i] + place(x, width) +
                    ")\r\n";
        x += width;
    }
    return "release 9;\r\nzevoform(units=1 print.paper.size=9)\r\ndetail(height=18)\r\nsummary(height=20)\r\n"
           "group(level=1 header.height=0 trailer.height=20 by=(\"dept\"))\r\ntable(" +
           table + " retrieve=\"" + kQuery + "\")\r\n" + controls +
           "compute(band=trailer.1 name=t1 expression=\"sum(amount for group 1)\"" + place(270, 90) +
           ")\r\n" + "compute(band=summary name=t2 expression=\"sum(amount for all)\"" + place(270, 90) +
           ")\r\n";
}

// By itself it hears the notifications and does nothing.
inline HWND makeParent(WNDPROC procedure = [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    return message == WM_COMMAND ? 0 : DefWindowProc(window, message, wParam, lParam);
}) {
    WNDCLASS description;
    description.lpfnWndProc = procedure;
    description.lpszClassName = "BenchParent";
    RegisterClass(description);
    return CreateWindowEx(0, "BenchParent", "", WS_POPUP | WS_VISIBLE, 0, 0, kWidth, kHeight, nullptr,
                          nullptr, nullptr, nullptr);
}

inline HWND makeControl(HWND parent, KX_TRANSACTION& db) {
    const HWND control = zveCreateWindow("kxzv90", "", WS_CHILD | WS_VISIBLE | WS_VSCROLL, 0, 0, kWidth,
                                         kHeight, parent, 5007, nullptr, zveCompile(report()));
    zveSetTransObject(control, &db);
    return control;
}

inline double megabytes() {
    malloc_trim(0);
    std::ifstream file("/proc/self/statm");
    long all = 0, resident = 0;
    file >> all >> resident;
    return static_cast<double>(resident) * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

struct Peer {
    QSqlQueryModel model;
    QTableView view;

    explicit Peer(const QSqlDatabase& db) {
        QSqlQuery query(db);
        query.exec(kQuery);
        model.setQuery(std::move(query));
        view.resize(kWidth, kHeight);
        // Nothing but the rows, as the report shows them.
        view.horizontalHeader()->hide();
        view.verticalHeader()->hide();
        view.setShowGrid(false);
        view.setFrameShape(QFrame::NoFrame);
        view.setTextElideMode(Qt::ElideNone);
        view.verticalHeader()->setMinimumSectionSize(10);
        view.verticalHeader()->setDefaultSectionSize(18);
        view.setModel(&model);
        for (int i = 0; i < kColumns; ++i) view.setColumnWidth(i, i == kColumns - 1 ? 240 : 90);
        view.show();
    }
    void fetchAll() {
        for (int round = 0; model.canFetchMore(); ++round) {
            model.fetchMore();
            if (round % 64 == 0) QApplication::processEvents();
        }
        QApplication::processEvents();
    }
};
