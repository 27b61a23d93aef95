#pragma once
#include "board/pool/APoolable.h"
#include "engine/base/OrderedMap.h"

class CurtainShield;

// Flies a copy of an item to its mission. It does not fly yet: it is there at once.
class MissionElementInGameAnimController : public APoolable {
 public:
  static inline Engine::OrderedMap<int, int> MissionItemIdToActiveCountDict;  // those in the air
  static void ResetMissionElementLevelSpecifics() { MissionItemIdToActiveCountDict.clear(); }

  void PlayAnimation(Transform& /*visual*/, int /*itemId*/, int /*column*/, Vec2 /*offset*/, bool /*hasCustomScale*/,
                     Vec2 /*startScale*/, bool /*isFirstDownMoveActive*/, float /*scaleDownDuration*/,
                     const Action<>& onComplete) {
    onComplete();
  }
  void PlayAnimationForCollectionShield(Transform& /*visual*/, int /*targetId*/, Vec2Int /*startLocation*/,
                                        CurtainShield& /*curtain*/, float /*scaleDownDuration*/,
                                        const Action<>& onComplete) {
    onComplete();
  }

  BOOST_DESCRIBE_CLASS(MissionElementInGameAnimController, (APoolable), (), (), ())
};
