// What the host itself does with the program's connection to a database.
#pragma once

#include "host/frame.h"

namespace host {

void ChooseDatabase(KX_APPRECORD* app);
void EndConnection(KX_APPRECORD* app);  // whoever made it
// A document has gone, which may have been the last one that read over a connection whose maker had gone
// before.
void EndUnusedConnection(KX_APPRECORD* app);

}  // namespace host
