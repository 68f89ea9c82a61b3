#include "host/frame/connect_dialog.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QElapsedTimer>
#include <QFormLayout>
#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QSpinBox>

#include "win32/choosers.h"
#include "win32/choosers/ask.h"
#include "win32/core/window_object.h"
#include "win32/win32.h"

namespace host {
namespace {

struct Kind {
    const char* driver;
    const char* name;
};
constexpr Kind kKinds[] = {
    {"QPSQL", "PostgreSQL"}, {"QMYSQL", "MariaDB or MySQL"}, {"QSQLITE", "Database file"}};

class ConnectDialog final : public QDialog {
  public:
    ConnectDialog(QWidget* parent, const QString& title, const std::vector<KX_DBLOGIN>& known)
        : QDialog(parent), known_(known), fields_(new QWidget(this)), form_(new QFormLayout(fields_)) {
        setWindowTitle(title);
        for (const KX_DBLOGIN& login : known_)
            connections_->addItem(QString::fromStdString(kxvmDbNameOf(login)));
        for (const Kind& kind : kKinds) kind_->addItem(tr(kind.name), kind.driver);
        port_->setRange(0, 65535);
        port_->setSpecialValueText(tr("Usual"));
        encryption_->addItems({tr("Where the server offers it"), tr("Always")});
        password_->setEchoMode(QLineEdit::Password);
        database_->setMinimumWidth(fontMetrics().averageCharWidth() * 48);
        addRows();
        connect(connections_, &QComboBox::currentIndexChanged, this, [this](int index) { show(index); });
        connect(kind_, &QComboBox::currentIndexChanged, this, [this] {
            // A file's name is no database's, but who comes back finds it again.
            if (browse_->isHidden() == isFile())
                database_->setText(std::exchange(otherDatabase_, database_->text()));
            showFieldsOfKind();
        });
        connect(browse_, &QPushButton::clicked, this, [this] { chooseFile(); });
        connect(buttons_, &QDialogButtonBox::accepted, this, &QDialog::accept);
        connect(buttons_, &QDialogButtonBox::rejected, this, &QDialog::reject);
        show(0);
    }

    std::unique_ptr<KX_TRANSACTION> releaseConnection() { return std::move(connected_); }

    void accept() override {
        if (isConnecting_) return;
        const KX_DBLOGIN wanted = login();
        auto transaction = std::make_unique<KX_TRANSACTION>();
        const QPointer<ConnectDialog> guard = this;
        isConnecting_ = true;
        QElapsedTimer waiting;
        waiting.start();
        const bool done =
            kxvmDbConnect(*transaction, wanted, password_->text().toStdString(), [&guard, &waiting, &wanted] {
                constexpr int kUnnoticed = 300;
                if (guard && waiting.hasExpired(kUnnoticed)) guard->showConnecting(wanted);
                PumpMessages();
                return guard && guard->isConnecting_;
            });
        if (!guard) return;
        const bool isCancelled = !std::exchange(isConnecting_, false);
        setFieldsEnabled(true);
        tell(done || isCancelled ? QString() : QString::fromStdString(transaction->errorText));
        if (!done || isCancelled)
            return password_->isVisible() ? password_->setFocus() : database_->setFocus();
        connected_ = std::move(transaction);
        QDialog::accept();
    }

    // While it connects, only that is cancelled: the person may have mistyped the server's name.
    void reject() override {
        if (!std::exchange(isConnecting_, false)) QDialog::reject();
    }

  private:
    void addRows() {
        auto* file = new QHBoxLayout;
        file->addWidget(database_);
        file->addWidget(browse_);
        databaseLabel_->setBuddy(database_);
        form_->addRow(tr("&Recent:"), connections_);
        form_->addRow(tr("&Kind:"), kind_);
        form_->addRow(tr("&Server:"), host_);
        form_->addRow(tr("P&ort:"), port_);
        form_->addRow(databaseLabel_, file);
        form_->addRow(tr("&User:"), user_);
        form_->addRow(tr("&Password:"), password_);
        form_->addRow(tr("&Encryption:"), encryption_);
        form_->setRowVisible(connections_, known_.size() > 1);
        problem_->setWordWrap(true);
        problem_->setTextInteractionFlags(Qt::TextSelectableByMouse);
        problem_->hide();
        buttons_->button(QDialogButtonBox::Ok)->setText(tr("&Connect"));
        auto* all = new QVBoxLayout(this);
        form_->setContentsMargins({});
        all->addWidget(fields_);
        all->addWidget(problem_);
        all->addWidget(buttons_);
        all->setSizeConstraint(QLayout::SetFixedSize);
    }

    bool isFile() const { return kind_->currentData().toString() == "QSQLITE"; }

    void showFieldsOfKind() {
        for (QWidget* field : std::initializer_list<QWidget*>{host_, port_, user_, password_, encryption_})
            form_->setRowVisible(field, !isFile());
        browse_->setVisible(isFile());
        databaseLabel_->setText(isFile() ? tr("&File:") : tr("&Database:"));
    }

    void show(int index) {
        shown_ = index >= 0 && index < std::ssize(known_) ? known_[index] : KX_DBLOGIN();
        const KX_DBLOGIN& login = shown_;
        const QString kind = QString::fromStdString(login.kind);
        if (kind_->findData(kind) < 0) kind_->addItem(kind, kind);
        kind_->setCurrentIndex(kind_->findData(kind));
        host_->setText(QString::fromStdString(login.host));
        port_->setValue(login.port);
        database_->setText(QString::fromStdString(login.database));
        otherDatabase_.clear();
        user_->setText(QString::fromStdString(login.user));
        encryption_->setCurrentIndex(login.encrypted);
        password_->clear();
        showFieldsOfKind();
        (login.user.empty() || isFile() ? database_ : password_)->setFocus();
    }

    KX_DBLOGIN login() const {
        const std::string kind = kind_->currentData().toString().toStdString();
        KX_DBLOGIN login = kind == shown_.kind ? shown_ : KX_DBLOGIN{.kind = kind};
        login.database = database_->text().trimmed().toStdString();
        if (isFile()) return login;
        login.host = host_->text().trimmed().toStdString();
        login.port = port_->value();
        login.user = user_->text().toStdString();
        login.encrypted = encryption_->currentIndex() == 1;
        return login;
    }

    void chooseFile() {
        OPENFILENAME request;
        request.hwndOwner = win32::WindowOfWidget(this);
        request.lpstrTitle = "Database File";
        request.lpstrFilter = "Databases\t*.db;*.sqlite;*.sqlite3\tAll files\t*\t";
        request.lpstrFile = database_->text().toStdString();
        request.Flags = OFN_FILEMUSTEXIST;
        if (GetOpenFileName(&request)) database_->setText(QString::fromStdString(request.lpstrFile));
    }

    void setFieldsEnabled(bool enabled) {
        fields_->setEnabled(enabled);
        buttons_->button(QDialogButtonBox::Ok)->setEnabled(enabled);
    }

    void showConnecting(const KX_DBLOGIN& login) {
        if (!buttons_->button(QDialogButtonBox::Ok)->isEnabled()) return;
        setFieldsEnabled(false);
        tell(tr("Connecting to %1...").arg(QString::fromStdString(kxvmDbNameOf(login))));
    }

    void tell(const QString& text) {
        problem_->setText(text);
        problem_->setVisible(!text.isEmpty());
    }

    std::vector<KX_DBLOGIN> known_;
    KX_DBLOGIN shown_;  // what has no field here stays as it is
    std::unique_ptr<KX_TRANSACTION> connected_;
    bool isConnecting_ = false;
    QString otherDatabase_;  // on a server while a file is asked for, and the other way round

    QWidget* fields_;
    QFormLayout* form_;
    QComboBox* connections_ = new QComboBox(this);
    QComboBox* kind_ = new QComboBox(this);
    QLineEdit* host_ = new QLineEdit(this);
    QSpinBox* port_ = new QSpinBox(this);
    QLabel* databaseLabel_ = new QLabel(this);
    QLineEdit* database_ = new QLineEdit(this);
    QPushButton* browse_ = new QPushButton(tr("&Browse..."), this);
    QLineEdit* user_ = new QLineEdit(this);
    QLineEdit* password_ = new QLineEdit(this);
    QComboBox* encryption_ = new QComboBox(this);
    QLabel* problem_ = new QLabel(this);  // or what it is at
    QDialogButtonBox* buttons_ = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel, this);
};

}  // namespace

std::unique_ptr<KX_TRANSACTION> AskConnection(HWND owner, std::string_view title,
                                              const std::vector<KX_DBLOGIN>& known) {
    auto* dialog = new ConnectDialog(win32::ClientWidget(owner),
                                     QString::fromUtf8(title.data(), qsizetype(title.size())), known);
    auto chosen = win32::Ask(dialog, [dialog](const ConnectDialog&) { return dialog->releaseConnection(); });
    return chosen ? std::move(*chosen) : nullptr;
}

}  // namespace host
