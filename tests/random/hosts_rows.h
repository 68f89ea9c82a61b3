// A host changes rows by messages, in objects and tables that don't take everything. What the table holds is
// compared after each update.
#pragma once

#include <fstream>
#include <map>
#include <optional>

#include "place.h"

class HostsRows {
  public:
    explicit HostsRows(Round& round) : round_(round), place_(round) {
        place_.connect(db_);
        place_.connect(rows_);
        round.next();
        makeTable();
        running_.emplace(source(), db_);
        retrieve();
    }

    void act() {
        using Act = void (HostsRows::*)();
        constexpr Act acts[] = {&HostsRows::change,         &HostsRows::change,   &HostsRows::change,
                                &HostsRows::insert,         &HostsRows::remove,   &HostsRows::import,
                                &HostsRows::filter,         &HostsRows::update,   &HostsRows::update,
                                &HostsRows::reopen,         &HostsRows::retrieve, &HostsRows::trade,
                                &HostsRows::deleteElsewhere};
        (this->*round_.oneOf(acts))();
        check();
    }
    void update() {
        const vector<string> reasons = whyRefused();
        round_.tell("update" + (reasons.empty() ? "" : ", to be refused: " + reasons.front()));
        const auto before = table();
        const long waiting = waitingCount(), saved = running_->send(ZVEM_UPDATE);
        const string told = zveLastMessage(running_->control);
        if ((saved >= 0) != reasons.empty())
            return fail(saved < 0 ? "rows are refused" : "wrong rows count as saved", told);
        if (saved < 0) return afterRefusal(before, told);
        if (saved != waiting)
            fail("another number is saved", std::to_string(saved) + " instead of " + std::to_string(waiting));
        Table wanted;
        for (auto& [key, row] : all_) {
            for (int column = kCode; column < kColumns; ++column)
                if (!isSaved_[column] && row.isNew) row.now[column].reset();
            row.stored = row.now;
            row.isNew = false;
            if (!row.isGone) wanted[key] = row.now;
        }
        deleted_.clear();
        compare(table(), wanted);
    }

  private:
    enum Column { kCode, kName, kNote, kQuantity, kColumns };
    static constexpr const char* kNames[] = {"code", "name", "note", "qty"};
    using Cell = std::optional<string>;
    using Cells = vector<Cell>;
    using Table = std::map<string, Cells>;
    struct Row {
        Cells now, stored;
        bool isNew = false;
        bool isGone = false;  // somebody else deleted it
        bool isChanged() const { return isNew || now != stored; }
    };

    void makeTable() {
        const bool isSqlite = !place_.isServer(), isMySql = place_.isServer() && !place_.isPostgres();
        isOfBytes_ = round_.onceIn(2);
        const string bytes = isSqlite ? "BLOB" : isMySql ? "VARBINARY(20)" : "BYTEA";
        const string engine =
            isMySql ? string(" ENGINE=") + round_.oneOf(vector<string>{"InnoDB", "MyISAM"}) : "";
        keepsRows_ = engine.ends_with("MyISAM");
        Place::run(rows_, "DROP TABLE IF EXISTS kx_kept");
        Place::run(rows_, "CREATE TABLE kx_kept (code " + (isOfBytes_ ? bytes : "VARCHAR(20)") +
                              " NOT NULL PRIMARY KEY, name VARCHAR(30), note VARCHAR(30), qty INTEGER)" +
                              engine);
        for (int row = 0; row < 12; ++row) {
            KX_DBROW values{bound(newKey()), "name " + std::to_string(row), KX_DBVALUE(), std::int64_t{row}};
            if (isSqlite && row % 5 == 4) values[kQuantity] = row + .5;
            if (isSqlite && row % 5 == 3) values[kName] = KX_DBBYTES{"n\xC3\xA4me " + std::to_string(row)};
            Place::run(rows_, "INSERT INTO kx_kept VALUES (?, ?, ?, ?)", values);
        }
    }
    KX_DBVALUE bound(const string& key) const {
        return isOfBytes_ ? KX_DBVALUE(KX_DBBYTES{key}) : KX_DBVALUE(key);
    }
    string newKey() {
        const string number = std::to_string(++lastKey_);
        return isOfBytes_ ? "\xFF" + number + "\x01\xC0" : "k" + number;
    }

    string source() {
        constexpr const char* kTypes[] = {"char(20)", "char(30)", "char(30)", "long"};
        savesRows_ = !round_.onceIn(6);
        string columns, told;
        for (int column = 0; column < kColumns; ++column) {
            const bool isUpdated = savesRows_ && (column <= kName || round_.onceIn(2));
            isSaved_[column] = isUpdated;
            columns += string("column=(type=") + kTypes[column] + " name=" + kNames[column] +
                       " dbname=\"kx_kept." + kNames[column] + "\" updatewhereclause=yes" +
                       (isUpdated ? " update=yes" : "") + (savesRows_ && column == kCode ? " key=yes" : "") +
                       ")\n";
            if (isUpdated) told += string(" ") + kNames[column];
        }
        const string where = std::to_string(round_.below(3)), inPlace = round_.onceIn(2) ? "yes" : "no";
        // Otherwise the database has to change the keys by itself.
        mayTrade_ = inPlace == "no" && !keepsRows_ && savesRows_;
        round_.tell("an object that saves" + (told.empty() ? " nothing" : told) + ", by keys" +
                    (isOfBytes_ ? " of bytes" : "") + ", where " + where + (keepsRows_ ? ", for good" : ""));
        return "release 9;\nzevoform(units=1)\ndetail(height=20)\ntable(" + columns +
               " retrieve=\"SELECT code, name, note, qty FROM kx_kept\" updatewhere=" + where +
               " updatekeyinplace=" + inPlace + (savesRows_ ? " update=\"kx_kept\"" : "") + ")\n";
    }

    // ---- What the table and the control have

    static Cell textOf(const KX_DBVALUE& value) {
        if (const auto* text = std::get_if<string>(&value)) return *text;
        if (const auto* bytes = std::get_if<KX_DBBYTES>(&value)) return bytes->data;
        if (const auto* whole = std::get_if<std::int64_t>(&value)) return std::to_string(*whole);
        if (const auto* real = std::get_if<double>(&value)) return zve::plainText(zve::Value(*real));
        return {};
    }
    Table table() {
        Table table;
        Place::run(rows_, "SELECT code, name, note, qty FROM kx_kept");
        for (KX_DBROW row; kxvmDbFetch(rows_, row);) {
            Cells& cells = table[*textOf(row[kCode])];
            for (const KX_DBVALUE& value : row) cells.push_back(textOf(value));
        }
        kxvmDbRollback(rows_);
        return table;
    }
    Cells cellsOf(long row) const {
        Cells cells;
        for (int column = 1; column <= kColumns; ++column) {
            zve::Value value;
            zveGetItem(running_->control, row, column, &value);
            cells.push_back(zve::isNull(value) ? Cell() : Cell(zve::plainText(value)));
        }
        return cells;
    }
    static string described(const Cells& cells) {
        string text;
        for (const Cell& cell : cells) text += cell.value_or("null") + "|";
        return text;
    }
    void fail(const string& kind, const string& details) { round_.differs(kind, details); }
    void compare(const Table& is, const Table& wanted) {
        for (const auto& [key, cells] : wanted)
            if (!is.contains(key) || is.at(key) != cells)
                fail("the table holds something else",
                     (is.contains(key) ? described(is.at(key)) : "nothing") + " instead of " +
                         described(cells));
        if (is.size() > wanted.size()) fail("the table holds too many rows", "");
    }
    void check() {
        const long count = running_->send(ZVEM_ROW_COUNT) + running_->send(ZVEM_FILTERED_COUNT);
        if (count != long(all_.size())) fail("another number of rows", std::to_string(count));
        for (long row = 1; row <= running_->send(ZVEM_ROW_COUNT); ++row) {
            const Cells is = cellsOf(row);
            const auto wanted = all_.find(is[kCode].value_or(""));
            if (wanted == all_.end() || wanted->second.now != is)
                fail("a row has other values",
                     described(is) +
                         (wanted == all_.end() ? "" : " instead of " + described(wanted->second.now)));
        }
        const long waiting = running_->send(ZVEM_MODIFIED_COUNT) + running_->send(ZVEM_DELETED_COUNT);
        if (waiting != waitingCount())
            fail("another number of rows waits",
                 std::to_string(waiting) + " instead of " + std::to_string(waitingCount()));
    }
    long waitingCount() const {
        return std::ranges::count_if(all_, [](const auto& each) { return each.second.isChanged(); }) +
               long(deleted_.size());
    }

    // ---- Changes

    long randomRow() {
        const long count = running_->send(ZVEM_ROW_COUNT);
        return count ? 1 + round_.below(int(count)) : 0;
    }
    void set(long row, int column, const Cell& value) {
        const string key = *cellsOf(row)[kCode];
        round_.tell(string("set ") + kNames[column] + " of row " + std::to_string(row) + " to " +
                    value.value_or("null"));
        zveSetItem(running_->control, row, column + 1, value ? zve::Value(*value) : zve::Value());
        auto found = all_.extract(key);
        found.mapped().now[column] = value;
        if (column == kCode) found.key() = *value;
        all_.insert(std::move(found));
    }
    void change() {
        const long row = randomRow();
        if (!row) return;
        const int column = round_.below(10) ? 1 + round_.below(kColumns - 1) : int(kCode);
        // What can't be saved can only be taken back.
        const Row& model = all_.at(*cellsOf(row)[kCode]);
        if (model.now[column] != model.stored[column] && round_.onceIn(2) && column != kCode)
            return set(row, column, model.stored[column]);
        const Cell texts[] = {{}, "O'Neil", "M\xC3\xBCller \"x\" ~", "a\\b"};
        const Cell numbers[] = {{}, "7", "-3"};
        set(row, column,
            column == kCode       ? Cell(newKey())
            : column == kQuantity ? round_.oneOf(numbers)
                                  : round_.oneOf(texts));
    }
    // Rows take each other's keys.
    void trade() {
        const long count = running_->send(ZVEM_ROW_COUNT), first = randomRow();
        if (!mayTrade_ || count < 3) return;
        const int traders = 2 + round_.below(2);
        vector<std::pair<Cell, Row>> rows;
        for (int at = 0; at < traders; ++at) {
            const Cell key = cellsOf((first + at - 1) % count + 1)[kCode];
            rows.emplace_back(key, all_.extract(*key).mapped());
        }
        round_.tell("trade the keys of " + std::to_string(traders) + " rows from " + std::to_string(first) +
                    " on");
        for (int at = 0; at < traders; ++at) {
            const Cell& key = rows[size_t(at + 1) % rows.size()].first;
            zveSetItem(running_->control, (first + at - 1) % count + 1, kCode + 1, zve::Value(*key));
            Row& row = all_[*key] = rows[size_t(at)].second;
            row.now[kCode] = key;
        }
    }
    void deleteElsewhere() {
        vector<KX_DBVALUE> keys;
        Place::run(rows_, "SELECT code FROM kx_kept ORDER BY code");
        for (KX_DBROW row; kxvmDbFetch(rows_, row);) keys.push_back(row[0]);
        if (keys.empty()) return;
        round_.tell("somebody else deletes a row");
        const KX_DBVALUE key = round_.oneOf(keys);
        Place::run(rows_, "DELETE FROM kx_kept WHERE code = ?", {key});
        const auto follow = [gone = textOf(key)](Row& row) {
            if (!row.isNew && row.stored[kCode] == gone) row.isGone = true;
        };
        for (auto& [now, row] : all_) follow(row);
        std::ranges::for_each(deleted_, follow);  // a refused deletion brings it back here
    }
    void insert() {
        const long row = running_->send(ZVEM_INSERT_ROW, randomRow());
        const string key = newKey();
        round_.tell("insert row " + std::to_string(row));
        zveSetItem(running_->control, row, 1, zve::Value(key));
        all_[key] = {{key, {}, {}, {}}, Cells(kColumns), true};
    }
    void remove() {
        const long row = randomRow();
        if (!row) return;
        round_.tell("delete row " + std::to_string(row));
        const string key = *cellsOf(row)[kCode];
        running_->send(ZVEM_DELETE_ROW, row);
        if (!all_.at(key).isNew) deleted_.push_back(all_.at(key));
        all_.erase(key);
    }
    void import() {
        const string path = std::getenv("TMPDIR") + string("/rows.txt"),
                     key = "i" + std::to_string(++lastKey_);
        const Cells cells{key, "imported", "too", "5"};
        std::ofstream(path) << "code\tname\tnote\tqty\n" << key << "\timported\ttoo\t5\n";
        round_.tell("import a row");
        if (running_->send(ZVEM_IMPORT, reinterpret_cast<LPARAM>(path.c_str())) != 1)
            fail("a row isn't imported", zveLastMessage(running_->control));
        all_[key] = {cells, cells, true};
    }
    void filter() {
        const string next = round_.oneOf(vector<string>{"", "qty > 5", "isnull(note)"});
        round_.tell("filter " + next);
        running_->send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>(next.c_str()));
        running_->send(ZVEM_FILTER);
    }
    // In a report file, with all that waits to be saved. Hidden rows of which nothing does stay behind.
    void reopen() {
        running_->send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>(""));
        running_->send(ZVEM_FILTER);
        round_.tell("save as a report, and open that");
        const string path = std::getenv("TMPDIR") + string("/rows.qrf");
        if (zveSendMessage(running_->control, ZVEM_SAVE_ROWS, ZVE_SAVED_REPORT,
                           reinterpret_cast<LPARAM>(path.c_str())))
            return fail("a report isn't saved", zveLastMessage(running_->control));
        ZVE_OBJECT* object = zveCreateFromEntryName(path);
        if (!object) return fail("a report doesn't open", zveLastError().text);
        string rows = std::exchange(object->object.savedRows, {});
        const string text = zveDescribe(object, "zevoform.syntax");
        zveDestroyObject(object);
        running_.emplace(text, db_);
        zveAddSavedRows(running_->control, std::move(rows));
    }
    void retrieve() {
        round_.tell("retrieve");
        if (running_->retrieve() < 0) fail("no rows", zveLastMessage(running_->control));
        all_.clear();
        deleted_.clear();
        for (const auto& [key, cells] : table()) all_[key] = {cells, cells};
    }

    // ---- Refusals

    vector<string> whyRefused() const {
        vector<string> reasons;
        if (!savesRows_ && waitingCount()) reasons.push_back("no updates");
        for (const auto& [key, row] : all_)
            for (int column = 0; column < kColumns; ++column)
                if (!isSaved_[column] && row.now[column] != row.stored[column])
                    reasons.push_back(kNames[column]);
        for (const auto& [key, row] : all_)
            if (row.isGone && row.isChanged()) reasons.push_back("a row that is gone");
        return reasons;
    }
    void afterRefusal(const Table& before, const string& told) {
        if (!told.starts_with("Row ")) fail("a refusal names no row", told);
        if (!savesRows_ && !deleted_.empty()) {  // what can't be deleted shows again, as it was retrieved
            deleted_.front().now = deleted_.front().stored;
            all_[*deleted_.front().now[kCode]] = deleted_.front();
            deleted_.erase(deleted_.begin());
        }
        if (!keepsRows_) {
            const auto isGone = [](const auto& each) { return each.second.isGone; };
            compare(table(), before);
            return std::ranges::any_of(all_, isGone) ? retrieve() : void();
        }
        Table either = before;
        for (const auto& [key, cells] : table()) {
            const bool isOld = before.contains(key) && before.at(key) == cells;
            const bool isNew = all_.contains(key) && all_.at(key).isChanged();
            if (!isOld && !isNew) fail("the table holds something else", described(cells));
        }
        retrieve();
    }

    Round& round_;
    const Place place_;
    KX_TRANSACTION db_, rows_;
    std::optional<Shown> running_;
    bool isOfBytes_ = false, savesRows_ = true, keepsRows_ = false, mayTrade_ = false;
    bool isSaved_[kColumns] = {};
    std::map<string, Row> all_;
    vector<Row> deleted_;
    int lastKey_ = 10;
};

inline int ChangeRowsAsHosts(Round& round) {
    try {
        HostsRows rows(round);
        for (int step = 0; step < 60 && !round.hasDifference(); ++step)
            if (round.next()) rows.act();
        rows.update();
    } catch (const std::exception& thrown) {
        round.differs("doesn't go on", thrown.what());
    }
    return round.hasDifference();
}
