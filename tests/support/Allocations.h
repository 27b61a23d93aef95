#pragma once
#include "engine/draw/Drawing.h"

// Counts the allocations of its thread during its lifetime: all of them with sanitizers, otherwise those of `new`.
class Allocations {
 public:
  Allocations();
  int Count() const;
};
