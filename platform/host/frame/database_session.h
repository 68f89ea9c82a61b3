// What the host itself does with the program's connection to a database.
#pragma once

#include "host/frame.h"

namespace host {

void ChooseDatabase(KX_APPRECORD* app);
void EndConnection(KX_APPRECORD* app);  // whoever made it

}  // namespace host
