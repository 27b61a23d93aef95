#pragma once
#include "board/pool/PoolInformation.h"
#include "engine/objects/Object.h"
#include "foundation/Names.h"

// A component whose object is pooled. The hooks also run on unused objects while a pool is filled. Callbacks left over
// from one use are cancelled when the next one begins.
class APoolable : public Component {
 public:
  // Set by its template.
  bool IsUIAnimation = false;       // shown in the UI, not on the board
  PoolInformation poolInformation;  // pool size; for items the coming levels decide how many are prepared

  virtual void InitializeForPool() {}
  virtual void OnSentBackToPool() {}

  BOOST_DESCRIBE_CLASS(APoolable, (Component), (IsUIAnimation, poolInformation), (), ())
};
