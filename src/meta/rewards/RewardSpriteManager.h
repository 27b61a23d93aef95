#pragma once
#include "engine/draw/Sprite.h"
#include "foundation/enums/RewardTypes.h"
#include "foundation/records/SerializedDictionary.h"

using Game::EventSystem::ProgressiveEvent::EventMissionType;
using Game::EventSystem::ProgressiveEvent::EventRewardType;

using RewardSpriteDatabase = SerializedDictionary<EventRewardType, Engine::Sprite>;
using MissionSpriteDatabase = SerializedDictionary<EventMissionType, Engine::Sprite>;

struct RewardAndMissionSpriteHolder {
  RewardSpriteDatabase rewardSpriteDatabase;
  MissionSpriteDatabase missionSpriteDatabase;
  Engine::Sprite engagedRocketSprite;

  BOOST_DESCRIBE_CLASS(RewardAndMissionSpriteHolder, (),
                       (rewardSpriteDatabase, missionSpriteDatabase, engagedRocketSprite), (), ())
};

// Looks up the sprites of rewards and missions. A missing sprite is logged and returned empty.
class RewardSpriteManager {
 public:
  static void Initialize();
  static Engine::Sprite GetRewardSprite(EventRewardType rewardType);
  static Engine::Sprite GetMissionSprite(int missionType);  // for a board item or an event mission
  static Engine::Sprite GetEngagedRocketSprite();

 private:
  static inline std::shared_ptr<RewardAndMissionSpriteHolder> _holder;
};
