#pragma once
#include "board/pool/ObjectPools.h"
#include "board/pool/ParticlePools.h"
#include "board/pool/SpinePools.h"
#include "foundation/managers/ManagerBase.h"

// The entry point to all pools of the board. It counts as initialised when all pools are filled.
class PoolManager : public ManagerBase<PoolManager>, public ObjectPools, public SpinePools, public ParticlePools {
 public:
  // Set by the template of the game's scene.
  Ref<Object> particleParentT, spineParentT;

  // Returns the objects that were still flying when their level ended.
  static void ReturnActiveRocketsAndPropellersToPool();

  void OnCreated() override;

 protected:
  void Initialize() override;
  void ResetStaticVariables() override;

 private:
  void OnLevelCreated();

  BOOST_DESCRIBE_CLASS(PoolManager, (Component), (particleParentT, spineParentT), (), ())
};
