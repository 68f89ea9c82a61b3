// For whoever shares a connection: others may still read rows from it.
#pragma once

struct KX_TRANSACTION;

bool kxvmDbHasReads(const KX_TRANSACTION& transaction);  // some have begun and not ended
