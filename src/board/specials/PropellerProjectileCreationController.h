#pragma once
#include "board/pool/APoolable.h"

// How a propeller's rocket comes into being.
class PropellerProjectileCreationController : public APoolable {
 public:
  void SetTriggerForAnimType(bool /*isTriplePlane*/) {}

  BOOST_DESCRIBE_CLASS(PropellerProjectileCreationController, (APoolable), (), (), ())
};
