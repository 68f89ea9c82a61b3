// The program's one connection to a database, app->transaction.
#pragma once

#include <utility>

#include "host/frame.h"
#include "runtime/formats/value_formats.h"

struct KX_DBLOGIN;  // database.h

// Sent to document windows when another database is about to take the place of the connected one; lParam: its
// KX_DBLOGIN*. The answer 1 refuses it.
constexpr UINT KXFM_QUERYDISCONNECT = WM_USER + 74;
constexpr UINT KXFM_CONNECTED = WM_USER + 75;  // sent to them once a person has chosen a database

// The database that serves until the person chooses one, which serves from then on, or the preferences
// (section "database": Kind, Database, Host, Port, User, Options) name another one. Passwords are asked for
// and never kept.
void kxdtsSetStandardLogin(const KX_DBLOGIN& login);
KX_DBLOGIN kxdtsUsualLogin(KX_APPRECORD* app);  // the one that serves
// True when this call connected: who got true disconnects later. The person is asked where no database
// answers by itself.
bool kxdtsConnect(KX_APPRECORD* app, std::string_view caption, HWND owner);
// Connects only where it takes neither a question nor a server. A failure is left for the next kxdtsConnect
// to tell.
bool kxdtsConnectQuietly(KX_APPRECORD* app);
// Leaves a database that the person chose: that one serves until he chooses another, or the program ends.
void kxdtsDisconnect(KX_APPRECORD* app);

namespace host {

// The program's connection for as long as somebody needs it. Who had to connect disconnects when this goes,
// unless another one has taken that over.
class Connected {
  public:
    Connected() = default;
    Connected(HWND owner, std::string_view caption) { need(kxsysGetApp(), caption, owner); }
    ~Connected() { end(); }
    Connected(Connected&& other) noexcept { takeOver(other); }
    Connected& operator=(Connected&& other) noexcept {
        takeOver(other);
        return *this;
    }

    bool need(KX_APPRECORD* app, std::string_view caption, HWND owner) {  // false: there is none
        if (kxdtsConnect(app, caption, owner)) connectedHere_ = app;
        return app->transaction != nullptr;
    }
    void needQuietly(KX_APPRECORD* app) {
        if (kxdtsConnectQuietly(app)) connectedHere_ = app;
    }
    void takeOver(Connected& other) {
        if (other.connectedHere_) connectedHere_ = std::exchange(other.connectedHere_, nullptr);
    }
    void end() {
        if (KX_APPRECORD* const app = std::exchange(connectedHere_, nullptr)) kxdtsDisconnect(app);
    }
    void wasEnded() { connectedHere_ = nullptr; }  // by somebody else

  private:
    KX_APPRECORD* connectedHere_ = nullptr;  // null: whoever connected it sees to its end
};

}  // namespace host

// The display format, when it can show values of the kind; otherwise the person is told, and it is nothing.
std::optional<std::string> kxdtsResolveFormat(KX_APPRECORD* app, std::string_view format, KX_FORMATKIND kind,
                                              HWND owner, std::string_view caption);
