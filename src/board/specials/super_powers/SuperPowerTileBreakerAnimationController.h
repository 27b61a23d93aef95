#pragma once
#include "board/effects/skeletons/SpineController.h"
#include "board/pool/APoolable.h"

class BoardCell;

// The tile breaker: a hammer flies from its button to one cell, hits it and flies back.
class SuperPowerTileBreakerAnimationController : public APoolable {
 public:
  Ref<SpineController> spineController;

  // Calls back when the hammer is at its button again.
  void Fire(int locationX, int locationY, const Action<>& completedCallBack);

  void OnCreated() override;
  void OnSentBackToPool() override;

 private:
  Engine::Tween _flight;

  BOOST_DESCRIBE_CLASS(SuperPowerTileBreakerAnimationController, (APoolable), (spineController), (), ())
};
