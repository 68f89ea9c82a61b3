#include "host/database_session.h"

#include <QInputDialog>

#include "database/database.h"
#include "win32/core/window_object.h"

namespace {

constexpr std::string_view kSection = "database";

KX_DBLOGIN standardLogin;
std::unique_ptr<KX_TRANSACTION> transaction;

KX_DBLOGIN LoginFromPreferences(KX_APPRECORD* app) {
    const auto text = [app](std::string_view key) { return kxsysProfileGetString(app, kSection, key, ""); };
    KX_DBLOGIN login = standardLogin;
    if (text("Database").empty()) return login;
    login = {};
    login.database = text("Database");
    if (const std::string kind = text("Kind"); !kind.empty()) login.kind = kind;
    login.host = text("Host");
    login.port = kxsysProfileGetInt(app, kSection, "Port", 0);
    login.user = text("User");
    login.options = text("Options");
    return login;
}

// Nothing when the person gave up.
std::optional<std::string> AskPassword(const KX_DBLOGIN& login, HWND owner) {
    if (login.user.empty()) return std::string();
    bool confirmed = false;
    const QString password = QInputDialog::getText(
        win32::ClientWidget(owner), QObject::tr("Connect"),
        QObject::tr("Password of %1 for %2:")
            .arg(QString::fromStdString(login.user), QString::fromStdString(login.database)),
        QLineEdit::Password, {}, &confirmed);
    return confirmed ? std::optional(password.toStdString()) : std::nullopt;
}

bool Connect(KX_APPRECORD* app, const KX_DBLOGIN& login, const std::string& password, std::string& error) {
    auto connected = std::make_unique<KX_TRANSACTION>();
    if (!kxvmDbConnect(*connected, login, password)) {
        error = connected->errorText;
        return false;
    }
    transaction = std::move(connected);
    app->transaction = transaction.get();
    return true;
}

}  // namespace

void kxdtsSetStandardLogin(const KX_DBLOGIN& login) {
    standardLogin = login;
}

bool kxdtsConnect(KX_APPRECORD* app, std::string_view caption, HWND owner) {
    if (app->transaction) return false;
    const HWND asker = owner ? owner : app->frameWindow;
    const KX_DBLOGIN login = LoginFromPreferences(app);
    const std::optional<std::string> password = AskPassword(login, asker);
    if (!password) return false;
    std::string error;
    if (Connect(app, login, *password, error)) return true;
    MessageBox(asker, error, caption, MB_ICONEXCLAMATION);
    return false;
}

bool kxdtsConnectQuietly(KX_APPRECORD* app) {
    if (app->transaction) return false;
    const KX_DBLOGIN login = LoginFromPreferences(app);
    const bool isFile = login.kind == KX_DBLOGIN{}.kind && !login.database.empty();
    std::string error;
    return isFile && login.user.empty() && Connect(app, login, {}, error);
}

void kxdtsDisconnect(KX_APPRECORD* app) {
    if (!app->transaction) return;
    kxsysSendToSheets(app, KXFM_DISCONNECTING, 0, reinterpret_cast<LPARAM>(app->transaction));
    app->transaction = nullptr;
    kxvmDbDisconnect(*transaction);
    transaction.reset();
}

std::optional<std::string> kxdtsResolveFormat(KX_APPRECORD* app, std::string_view format, KX_FORMATKIND kind,
                                              HWND owner, std::string_view caption) {
    if (kxvmIsFormat(format, kind)) return std::string(format);
    const std::string text = "'" + std::string(format) + "' is no display format for this kind of value.";
    MessageBox(owner ? owner : app->frameWindow, text, caption, MB_ICONEXCLAMATION);
    return std::nullopt;
}
