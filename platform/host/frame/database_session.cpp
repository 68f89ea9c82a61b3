#include "host/database_session.h"

#include <algorithm>

#include "database/database.h"
#include "database/reads.h"
#include "database/time_zone.h"
#include "host/frame/connect_dialog.h"
#include "host/frame/database_session.h"
#include "host/frame/status_bar.h"
#include "runtime/preferences/section.h"

namespace {

constexpr std::string_view kSection = "database";
constexpr std::string_view kRecentSection = "recent database ";
constexpr std::size_t kMostRecent = 6;

KX_DBLOGIN standardLogin;
// Left alone by an exit that doesn't end the frame, as when the display goes away: Qt's databases go before.
std::unique_ptr<KX_TRANSACTION>& transaction = *new std::unique_ptr<KX_TRANSACTION>;
bool isChosen = false;  // by the person
bool isLeft = false;    // by whoever connected, while others read

// Without a database: there is none in that section.
KX_DBLOGIN ReadLogin(KX_APPRECORD* app, std::string_view section) {
    const auto text = [&](std::string_view key) { return kxsysProfileGetString(app, section, key, ""); };
    KX_DBLOGIN login;
    login.database = text("Database");
    if (const std::string kind = text("Kind"); !kind.empty()) login.kind = kind;
    login.host = text("Host");
    login.port = kxsysProfileGetInt(app, section, "Port", 0);
    login.user = text("User");
    login.options = text("Options");
    login.encrypted = kxsysProfileGetInt(app, section, "Encrypted", 0) != 0;
    return login;
}

// Not its options: a password may stand there.
void KeepLogin(std::string_view section, const KX_DBLOGIN& login) {
    kxvmProfileSetStrings(section, {{"Kind", login.kind},
                                    {"Database", login.database},
                                    {"Host", login.host},
                                    {"Port", std::to_string(login.port)},
                                    {"User", login.user},
                                    {"Encrypted", login.encrypted ? "1" : "0"}});
}

bool IsSame(const KX_DBLOGIN& one, const KX_DBLOGIN& other) {
    return one.kind == other.kind && one.user == other.user && kxvmDbNameOf(one) == kxvmDbNameOf(other);
}

std::string RecentSection(std::size_t number) {
    return std::string(kRecentSection) + std::to_string(number + 1);
}

KX_DBLOGIN UsualLogin(KX_APPRECORD* app) {
    for (const std::string& section : {std::string(kSection), RecentSection(0)})
        if (KX_DBLOGIN login = ReadLogin(app, section); !login.database.empty()) return login;
    return standardLogin;
}

// The last one first, and the usual one too.
std::vector<KX_DBLOGIN> KnownLogins(KX_APPRECORD* app) {
    std::vector<KX_DBLOGIN> known;
    for (std::size_t i = 0; i < kMostRecent; ++i)
        if (KX_DBLOGIN login = ReadLogin(app, RecentSection(i)); !login.database.empty())
            known.push_back(std::move(login));
    // Only the preferences tell its options.
    KX_DBLOGIN usual = UsualLogin(app);
    const auto used =
        std::ranges::find_if(known, [&](const KX_DBLOGIN& login) { return IsSame(login, usual); });
    if (used != known.end())
        *used = std::move(usual);
    else if (!usual.database.empty())
        known.push_back(std::move(usual));
    return known;
}

void NoteRecent(KX_APPRECORD* app, const KX_DBLOGIN& login) {
    std::vector<KX_DBLOGIN> known = KnownLogins(app);
    std::erase_if(known, [&](const KX_DBLOGIN& each) { return IsSame(each, login); });
    known.insert(known.begin(), login);
    for (std::size_t i = 0; i < std::min(known.size(), kMostRecent); ++i)
        KeepLogin(RecentSection(i), known[i]);
}

void Use(KX_APPRECORD* app, std::unique_ptr<KX_TRANSACTION> connected, bool chosen) {
    transaction = std::move(connected);
    isChosen = chosen;
    app->transaction = transaction.get();
    host::ShowConnection(transaction->login);
}

bool Connect(KX_APPRECORD* app, const KX_DBLOGIN& login, std::string& error) {
    auto connected = std::make_unique<KX_TRANSACTION>();
    if (!kxvmDbConnect(*connected, login)) {
        error = connected->errorText;
        return false;
    }
    Use(app, std::move(connected), false);
    return true;
}

bool AsksForNothing(const KX_DBLOGIN& login) {
    return login.kind == KX_DBLOGIN{}.kind && !login.database.empty() && login.user.empty();
}

// What is connected stays so until another one is.
bool AskAndConnect(KX_APPRECORD* app, std::string_view caption, HWND owner) {
    auto connected = host::AskConnection(owner, caption, KnownLogins(app));
    if (const std::string fault = connected ? kxvmDbZoneFault(*connected) : ""; !fault.empty())
        MessageBox(owner, fault, caption, MB_ICONEXCLAMATION);
    if (!connected || !kxsysGetApp()) return false;
    const auto next = reinterpret_cast<LPARAM>(&connected->login);
    if (app->transaction && kxsysSendToSheets(app, KXFM_QUERYDISCONNECT, 0, next)) return false;
    NoteRecent(app, connected->login);
    host::EndConnection(app);
    Use(app, std::move(connected), true);
    return true;
}

}  // namespace

void host::EndConnection(KX_APPRECORD* app) {
    isChosen = isLeft = false;
    if (!app->transaction) return;
    kxsysSendToSheets(app, KXFM_DISCONNECTING, 0, reinterpret_cast<LPARAM>(app->transaction));
    app->transaction = nullptr;
    kxvmDbDisconnect(*transaction);
    transaction.reset();
    ShowConnection({});
}

void host::ChooseDatabase(KX_APPRECORD* app) {
    if (AskAndConnect(app, "Connect to Database", app->frameWindow))
        kxsysSendToSheets(app, KXFM_CONNECTED, 0, 0);
}

void kxdtsSetStandardLogin(const KX_DBLOGIN& login) {
    standardLogin = login;
}

KX_DBLOGIN kxdtsUsualLogin(KX_APPRECORD* app) {
    return UsualLogin(app);
}

bool kxdtsConnect(KX_APPRECORD* app, std::string_view caption, HWND owner) {
    if (app->transaction) return false;
    const HWND asker = owner ? owner : app->frameWindow;
    const KX_DBLOGIN login = UsualLogin(app);
    std::string error;
    if (AsksForNothing(login)) {
        if (Connect(app, login, error)) return true;
        MessageBox(asker, error, caption, MB_ICONEXCLAMATION);
    }
    return AskAndConnect(app, caption, asker);
}

bool kxdtsConnectQuietly(KX_APPRECORD* app) {
    const KX_DBLOGIN login = UsualLogin(app);
    std::string error;
    return !app->transaction && AsksForNothing(login) && Connect(app, login, error);
}

void kxdtsDisconnect(KX_APPRECORD* app) {
    isLeft = !isChosen && transaction;
    host::EndUnusedConnection(app);
}

void host::EndUnusedConnection(KX_APPRECORD* app) {
    if (isLeft && !kxvmDbHasReads(*transaction)) host::EndConnection(app);
}

std::optional<std::string> kxdtsResolveFormat(KX_APPRECORD* app, std::string_view format, KX_FORMATKIND kind,
                                              HWND owner, std::string_view caption) {
    const std::string fault = kxvmFaultOfFormat(format, kind);
    if (fault.empty()) return std::string(format);
    MessageBox(owner ? owner : app->frameWindow, fault, caption, MB_ICONEXCLAMATION);
    return std::nullopt;
}
