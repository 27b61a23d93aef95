#pragma once
#include "board/pool/PoolInformation.h"
#include "engine/objects/Object.h"
#include "foundation/Names.h"

// A component whose object comes from a pool and goes back there. The hooks also run while a pool is filled, on objects
// that were never used. Callbacks that one use left behind end when the next one begins.
class APoolable : public Component {
 public:
  // Set by its template.
  bool IsUIAnimation = false;       // stands on the screens, not on the board
  PoolInformation poolInformation;  // how large its pool is; for items the coming levels decide how many lie ready

  virtual void InitializeForPool() {}
  virtual void OnSentBackToPool() {}

  BOOST_DESCRIBE_CLASS(APoolable, (Component), (IsUIAnimation, poolInformation), (), ())
};
