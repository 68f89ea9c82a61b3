// The runtime's one face.
#pragma once

#include "runtime/catalogue/catalogue.h"
#include "runtime/drawing/drawing.h"
#include "runtime/edit_mask/masked_field.h"
#include "runtime/files/extension.h"
#include "runtime/files/own_copies.h"
#include "runtime/formats/locale_formats.h"
#include "runtime/formats/value_formats.h"
#include "runtime/preferences/preferences.h"
#include "runtime/xml/xml.h"
