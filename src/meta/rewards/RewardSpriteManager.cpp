/*
 * Answers sprite requests for rewards and missions from one holder asset kept in a static pointer.
 * Initialize has to run first, because the getters return an empty sprite, without logging, while
 * the pointer is unset. Failed dictionary lookups are logged by the shared Find template.
 */
#include "meta/rewards/RewardSpriteManager.h"

#include "board/items/MetaManager.h"
#include "engine/data/Record.h"
#include "foundation/Names.h"

ENGINE_RECORD(std::shared_ptr<RewardAndMissionSpriteHolder>);

namespace {

template <class Sprites, class Key>
Engine::Sprite Find(const Sprites& sprites, Key key, const char* what) {
  if (const auto found = sprites.find(key); found != sprites.end()) return found->second;
  Log::Error("There is no picture of {} {}", what, static_cast<int>(key));
  return {};
}

}  // namespace

void RewardSpriteManager::Initialize() {
  _holder = Engine::Resources::Load<RewardAndMissionSpriteHolder>("RewardAndMissionSpriteHolder");
}

Engine::Sprite RewardSpriteManager::GetRewardSprite(EventRewardType rewardType) {
  return _holder ? Find(_holder->rewardSpriteDatabase, rewardType, "reward") : Engine::Sprite();
}

Engine::Sprite RewardSpriteManager::GetMissionSprite(int missionType) {
  // 1000 itself still counts as an event mission, while 1001 is looked up as an item id. The item
  // lookup does not need the holder.
  if (missionType > 1000) return Find(MetaManager::ItemIdsToSpritesDict(), missionType, "item");
  return _holder ? Find(_holder->missionSpriteDatabase, static_cast<EventMissionType>(missionType), "mission")
                 : Engine::Sprite();
}

Engine::Sprite RewardSpriteManager::GetEngagedRocketSprite() {
  return _holder ? _holder->engagedRocketSprite : Engine::Sprite();
}
