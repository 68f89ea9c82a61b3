// Whether a server keeps to the person's time zone.
#pragma once

#include <string>

struct KX_TRANSACTION;

// What people should know of their connection; empty: all moments are right.
std::string kxvmDbZoneFault(const KX_TRANSACTION& transaction);
