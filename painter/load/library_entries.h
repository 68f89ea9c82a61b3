// Where nested reports and drop-down objects are found: in the program's libraries, compiled or, where that
// is out of date or damaged, by their source.
#pragma once

// From now on the engine looks for them there.
void ReadLibrariesForEngine();
