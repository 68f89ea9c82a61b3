// Where the painter keeps what a person chose for all objects.
#pragma once

constexpr const char* PZV_PREFERENCES = "zevo form";  // the section
