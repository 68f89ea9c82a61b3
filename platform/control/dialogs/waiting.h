// A server that is silent stops nobody: all talk with one shows after a while that it waits, and can be
// cancelled.
#pragma once

namespace control {

void LiveWhileServersWork();

}  // namespace control
