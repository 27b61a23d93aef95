#pragma once
#include "board/effects/particles/ParticlePlayback.h"
#include "board/obstacles/collection/CollectionObstacle.h"
#include "engine/draw/SpriteMask.h"

// An oven that bakes one pie per hit and leaves the board when the pie mission is done.
class DestroyableCollectionTarget : public CollectionObstacle {
 public:
  Ref<Engine::SpriteMask> spriteMask;  // set by the template; clips the damage particle to the oven's mouth

  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void ResetItem() override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  void PlayNotLinkableAnimation(bool shouldResetToOneVisualSpriteRendererScale) override;
  void OnLevelMissionUpdated(const Ref<LevelMission>& levelMission, bool shouldIgnoreAnimDelay) override;
  void DisableItem() override;

 private:
  void Bake();
  void ScheduleFlight(float delay);
  void BeginMissionElementInGameAnimation(int itemId, Vec2Int location);
  void RestoreSortingOrder();

  int _damageParticleIndex = 0;  // neighbouring rows use different effects, so that their masks do not mix
  ParticlePlayback _damageParticle;
  bool _isPlayingTakeDamageAnimation = false;
  int _missionElementDelayId = -1;

  BOOST_DESCRIBE_CLASS(DestroyableCollectionTarget, (CollectionObstacle), (spriteMask), (), ())
};
