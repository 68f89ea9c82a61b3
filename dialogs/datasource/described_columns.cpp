#include "dialogs/datasource/described_columns.h"

#include <algorithm>

#include "dialogs/form/form.h"
#include "engine/format/value.h"
#include "engine/property/letter_case.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "resources/texts.h"

namespace {

enum Id { kList = 110, kName, kType, kLength, kDecimals, kAdd, kDelete };

constexpr DialogControl kColumn[] = {
    dialog::label("&Name:").at(0, 0),     dialog::edit(kName).at(0, 1).size(24),
    dialog::label("&Type:").at(1, 0),     dialog::comboBox(kType).at(1, 1),
    dialog::label("&Length:").at(2, 0),   dialog::edit(kLength, ES_NUMBER).at(2, 1).size(6),
    dialog::label("&Decimals:").at(3, 0), dialog::edit(kDecimals, ES_NUMBER).at(3, 1).size(6),
};
constexpr DialogControl kChanges[] = {
    dialog::button(kAdd, "&Add").at(0, 0),
    dialog::button(kDelete, "D&elete").at(0, 1),
};
constexpr DialogControl kControls[] = {
    dialog::listBox(kList, 10).at(0, 0, 2, 1).size(28, 10),
    dialog::group("Column", kColumn).at(0, 1),
    dialog::panel(kChanges).at(1, 1),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel()};
constexpr DialogTemplate kLayout{"Result Set Description", kControls, kButtons};

constexpr int Code(zve::Type type) {
    return static_cast<int>(type);
}
constexpr forms::Option kTypes[] = {
    {"string", Code(zve::Type::String)},      {"number", Code(zve::Type::Number)},
    {"decimal", Code(zve::Type::Decimal)},    {"long", Code(zve::Type::Long)},
    {"ulong", Code(zve::Type::UnsignedLong)}, {"real", Code(zve::Type::Real)},
    {"date", Code(zve::Type::Date)},          {"time", Code(zve::Type::Time)},
    {"datetime", Code(zve::Type::DateTime)},
};

// The fields show one column at a time.
struct Entered {
    std::string name;
    int type = Code(zve::Type::String);
    int length = 20;
    int decimals = 2;
};
constexpr int kMostLength = 32766;
constexpr int kMostDecimals = 30;
constexpr forms::Field<Entered> kFields[] = {
    {forms::Text{kName, 40}, &Entered::name},
    {forms::Choice{kType, kTypes}, &Entered::type},
    {forms::Number{kLength, 0, kMostLength}, &Entered::length},
    {forms::Number{kDecimals, 0, kMostDecimals}, &Entered::decimals},
};

class Columns {
  public:
    explicit Columns(std::vector<ZVE_NEWCOLUMN> columns) : columns_(std::move(columns)) {
        if (columns_.empty()) add();
    }

    bool run(HWND owner) {
        const forms::Form<Entered> form{
            .fields = kFields,
            .open = [this](const forms::Place& place, Entered& entered) { open(place.dialog, entered); },
            .refuse = [this](HWND dialog, Entered& entered) { return refuse(dialog, entered); },
            .used = [this](HWND dialog, Entered& entered, int control,
                           unsigned notification) { return use(dialog, entered, control, notification); },
        };
        Entered entered;
        return forms::EditInDialog(kLayout, form, owner, entered);
    }
    const std::vector<ZVE_NEWCOLUMN>& columns() const { return columns_; }

  private:
    // Like the one before it, but for the name.
    void add() {
        const Entered usual;
        ZVE_NEWCOLUMN column{{},
                             static_cast<std::uint8_t>(usual.type),
                             static_cast<std::uint32_t>(usual.length),
                             static_cast<std::uint16_t>(usual.decimals)};
        if (!columns_.empty()) column = columns_[current_];
        column.name = "column_" + std::to_string(columns_.size() + 1);
        current_ = columns_.size();
        columns_.push_back(std::move(column));
    }

    // The move of the focus reports what the fields hold, so the name comes first.
    void beginName(HWND dialog) const {
        SetDlgItemText(dialog, kName, columns_[current_].name);
        SendDlgItemMessage(dialog, kName, EM_SETSEL, 0, -1);
        SetFocus(GetDlgItem(dialog, kName));
    }

    void open(HWND dialog, Entered& entered) {
        list(dialog);
        beginName(dialog);
        show(dialog, entered);
    }

    void list(HWND dialog) const {
        SendDlgItemMessage(dialog, kList, LB_RESETCONTENT, 0, 0);
        for (const ZVE_NEWCOLUMN& column : columns_)
            SendDlgItemMessage(dialog, kList, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(column.name.c_str()));
        SendDlgItemMessage(dialog, kList, LB_SETCURSEL, current_, 0);
    }

    void show(HWND dialog, Entered& entered) const {
        const ZVE_NEWCOLUMN& column = columns_[current_];
        entered = {column.name, column.type, static_cast<int>(column.length), column.decimals};
        allow(dialog, entered.type);
    }

    void allow(HWND dialog, int type) const {
        EnableWindow(GetDlgItem(dialog, kLength), type == Code(zve::Type::String));
        EnableWindow(GetDlgItem(dialog, kDecimals), type == Code(zve::Type::Decimal));
        EnableWindow(GetDlgItem(dialog, kDelete), columns_.size() > 1);
    }

    void keep(const Entered& entered) {
        columns_[current_] = {entered.name, static_cast<std::uint8_t>(entered.type),
                              static_cast<std::uint32_t>(entered.length),
                              static_cast<std::uint16_t>(entered.decimals)};
    }

    bool use(HWND dialog, Entered& entered, int control, unsigned notification) {
        keep(entered);
        if (control == kName && notification == EN_CHANGE) list(dialog);
        if (control == kType) allow(dialog, entered.type);
        const bool isChosen = control == kList && notification == LBN_SELCHANGE;
        if (isChosen)
            current_ = static_cast<std::size_t>(SendDlgItemMessage(dialog, kList, LB_GETCURSEL, 0, 0));
        if (control == kAdd) add();
        if (control == kDelete) {
            columns_.erase(columns_.begin() + static_cast<std::ptrdiff_t>(current_));
            current_ = std::min(current_, columns_.size() - 1);
        }
        if (control == kAdd || control == kDelete) list(dialog);
        if (!isChosen && control != kAdd && control != kDelete) return false;
        if (control == kAdd) beginName(dialog);
        show(dialog, entered);
        return true;
    }

    int refuse(HWND dialog, const Entered& entered) {
        keep(entered);
        for (std::size_t i = 0; i < columns_.size(); ++i) {
            const std::string& name = columns_[i].name;
            const auto isSame = [&](const ZVE_NEWCOLUMN& other) { return zve::sameName(other.name, name); };
            if (pzvIsName(name) && std::ranges::count_if(columns_, isSame) == 1) continue;
            current_ = i;
            list(dialog);
            beginName(dialog);
            MessageBox(dialog, pzvFormatFromId(texts::kNameNotValid, {name}), kLayout.title, MB_ICONHAND);
            return kName;
        }
        return 0;
    }

    std::vector<ZVE_NEWCOLUMN> columns_;
    std::size_t current_ = 0;
};

}  // namespace

bool pzvDescribeColumnsDialog(HWND owner, std::vector<ZVE_NEWCOLUMN>& columns) {
    Columns edited(columns);
    if (!edited.run(owner)) return false;
    columns = edited.columns();
    return true;
}
