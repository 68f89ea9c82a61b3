#pragma once

// The engine finds nested reports and drop-down objects in the program's libraries from now on.
void ReadLibrariesForEngine();
