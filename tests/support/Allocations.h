#pragma once
#include "engine/draw/Drawing.h"

// Counts what its thread allocates while it lives: with the sanitizers everything, else what comes from `new`.
class Allocations {
 public:
  Allocations();
  int Count() const;
};
