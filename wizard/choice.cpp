#include "wizard/choice.h"

#include "host/host.h"
#include "resources/resources.h"
#include "resources/texts.h"

namespace wizard {

void Choice::readSource(PZV_ARGLIST itsArguments) {
    arguments = std::move(itsArguments);
    awaitsSelect = false;
}

Choice& TheChoice() {
    // Left alone by an exit that doesn't end the frame: what it connected went before.
    static Choice& choice = *new Choice;
    return choice;
}

HWND ActiveWindow() {
    const HWND active = GetActiveWindow();
    return active ? active : kxsysGetApp()->frameWindow;
}

void Tell(unsigned textId, std::span<const std::string> arguments) {
    kxsysMessageBoxById(kxsysGetApp(), ActiveWindow(), LoadString(zvResources(), texts::kWizardTitle),
                        MB_ICONHAND, zvResources(), textId, arguments);
}

bool Connect(HWND owner) {
    const bool isConnected =
        TheChoice().connected.need(kxsysGetApp(), LoadString(zvResources(), texts::kWizardTitle), owner);
    if (!isConnected) Tell(texts::kNotConnected);
    return isConnected;
}

}  // namespace wizard
