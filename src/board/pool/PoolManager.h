#pragma once
#include "board/pool/ObjectPools.h"
#include "board/pool/ParticlePools.h"
#include "board/pool/SpinePools.h"
#include "foundation/managers/ManagerBase.h"

// Where every object of the board comes from and goes back to. It is initialised when all pools are filled.
class PoolManager : public ManagerBase<PoolManager>, public ObjectPools, public SpinePools, public ParticlePools {
 public:
  // Set by the template of the game's scene.
  Ref<Object> particleParentT, spineParentT;

  // What was in flight when its level ended.
  static void ReturnActiveRocketsAndPropellersToPool();

  void OnCreated() override;

 protected:
  void Initialize() override;
  void ResetStaticVariables() override;

 private:
  void OnLevelCreated();

  BOOST_DESCRIBE_CLASS(PoolManager, (Component), (particleParentT, spineParentT), (), ())
};
