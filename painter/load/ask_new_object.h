#pragma once

#include <memory>

#include "generate/new_object.h"

// Asks what a new object is to be and to show, and generates it. Null when the person gave it up.
std::shared_ptr<const PZV_WIZARDREQUEST> pzvAskNewObject(KX_APPRECORD* app);
