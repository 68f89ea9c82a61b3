// What "New" asks before there is an object, dialog after dialog: its style, where its rows come from, and
// what that needs.
#pragma once

#include <memory>

#include "generate/new_object.h"

// Null when the person gave it up. `namesColumns`: see pzvDescribeColumnsDialog.
std::shared_ptr<const PZV_WIZARDREQUEST> pzvAskNewObject(KX_APPRECORD* app, bool namesColumns = false);
