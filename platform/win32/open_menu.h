// For windows that change by themselves.
#pragma once

// Any menu, or a list that drops down: what it is about has to stay until the person has chosen.
bool IsMenuOpen();
