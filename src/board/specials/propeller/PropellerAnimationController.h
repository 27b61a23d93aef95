#pragma once
#include "board/grid/BoardCell.h"
#include "board/pool/APoolable.h"
#include "board/specials/propeller/PropellerAnimationType.h"

// A stand-alone launcher: it flies one projectile and only reports the cell reached, without damage or turn
// bookkeeping. Pieces, combos and spawners launch through PropellerUtils instead.
class PropellerAnimationController : public APoolable {
 public:
  void FirePropeller(Vec2Int start, PropellerAnimationType type, bool isEngagedRocketAlready,
                     const Action<Ref<BoardCell>>& callback);
  static void PlayExplodeParticle(Vec3 position);

  void OnSentBackToPool() override;

 private:
  void Launch(Vec2Int location, const Action<Ref<BoardCell>>& callback);

  bool _isInPool = true;
  PropellerAnimationType _propellerAnimationType = {};

  BOOST_DESCRIBE_CLASS(PropellerAnimationController, (APoolable), (), (), ())
};
