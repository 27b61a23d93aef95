#pragma once
#include "foundation/Names.h"

// Pieces around the end of the link make room; not yet.
class BoardLinkAoeController : public Tracked {
 public:
  void Initialize() {}
  void FinishLink() {}
};
