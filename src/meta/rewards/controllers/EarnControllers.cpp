/*
 * Flies earned items from the reward overlay into the play button or the double-rewards indicator.
 * Each OnShow clears the previous flight, takes items from the pool and gives them a tween
 * sequence that backs away and then dives at the target. The shared list _cachedItems holds what
 * is still in the air: Land removes an item and returns it to the pool, and OnHide returns the
 * rest. The controller finishes from the tween's completion, so paths without a flight must end
 * the show themselves.
 */
#include "meta/rewards/controllers/EarnControllers.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/delayed/MicroDelayedCall.h"
#include "foundation/signals/RewardSignals.h"
#include "guidance/audio/AudioManager.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "meta/rewards/items/MenuPoolManager.h"
#include "ui/menu/home/MainMenuPanel.h"

ENGINE_COMPONENT(BoardElementEarnController);
ENGINE_COMPONENT(DoubleRewardsMenuController);

// The list is emptied before the pool gets the items, so nothing that runs during the return finds
// them still listed. Landed items have left the list already and are not returned twice.
void EarnControllerBase::OnHide() {
  MenuPoolManager::Instance()->ReturnRewardAnimationItemsToPool(std::exchange(_cachedItems, {}));
  MicroDelayedCall::FinishGroupInstantly(GroupId());
}

// Moves 1.5 units straight away from the target. An item at (0, 0) with its target at (0, -3) has
// the direction (0, 1) and backs up to (0, 1.5).
Vec3 EarnControllerBase::BackedAway(const BaseRewardAnimationUIItem& item, Vec3 target) {
  const Vec3 position = item.GetTransform().Position();
  return position + Normalized(position - target) * 1.5f;
}

// The item leaves the list first, so a hide caused by anything below cannot return it a second
// time, and callers can test the list for emptiness afterwards. Its event fires while the item is
// still out of the pool.
void EarnControllerBase::Land(BaseRewardAnimationUIItem& item, Vec3 target, MenuParticleType particle) {
  std::erase(_cachedItems, &item);
  PlayRewardLandingHaptic();
  MenuParticleManager::PlayParticleAtPosition(particle, *particlesParent, target, -1, {}, GroupId());
  AudioManager::Play(Game::Audio::AudioEnum::RewardReached);
  item.FireReachedTargetEvent();
  MenuPoolManager::Instance()->ReturnRewardAnimationItemToPool(item);
  Signals::Get<RewardVisuallyFinished>().Dispatch();
}

void BoardElementEarnController::OnShow() {
  // TakeItems overwrites the list, so items of an earlier show have to go back to the pool before
  // that.
  OnHide();
  TakeItems(DataAs<BoardElementEarnData>());
  const Object* button = MainMenuPanel::GetActivePlayButton();
  // Without a button or an item there is no landing that could finish the controller, so the show
  // ends here.
  if (!button || _cachedItems.empty()) return Hide();
  float startTime = 0;
  for (std::size_t k = 0; k < _cachedItems.size(); ++k) {
    // The gaps widen by 0.1 seconds each time: four items start at 0, 0.2, 0.5 and 0.9 seconds.
    if (k > 0) startTime += static_cast<float>(k + 1) * 0.1f;
    Fly(*_cachedItems[k], button->GetTransform().Position(), startTime);
  }
}

void BoardElementEarnController::TakeItems(const BoardElementEarnData& data) {
  MenuPoolManager& pool = *MenuPoolManager::Instance();
  if (data.GetPlacedItemsFromPool) {
    _cachedItems = pool.GetTemporarilyStoredAnimationItems(*itemsParent);
    // The double booster is left to DoubleRewardsMenuController, which fetches it by its type. The
    // other stored items return early below and so keep the position and scale they were placed
    // with.
    std::erase_if(_cachedItems,
                  [](const auto& item) { return item->EventRewardType() == EventRewardType::DoubleBoosterTimed; });
    return;
  }
  _cachedItems = pool.GetConfiguredItemsFromPool(data, *itemsParent).value();
  const Vec3 center = GetTransform().Position();
  const Vec2 scale = MenuRewardsManager::Instance()->GetPlacement(std::ssize(_cachedItems)).GetItemScale(false);
  Engine::RandomSource& random = Engine::VisualRandom();
  for (const Ref<BaseRewardAnimationUIItem>& item : _cachedItems) {
    const bool isStacked = data.SplitSameTypeItems;
    // Split items start on top of each other at full size. Others scatter up to 1.5 units from the
    // world origin on both axes, at the controller's depth, and are scaled for their number.
    item->GetTransform().SetPosition(isStacked ? center
                                               : Vec3{random.Range(-1.5f, 1.5f), random.Range(-1.5f, 1.5f), center.z});
    item->GetTransform().SetLocalScale(Vec3(isStacked ? Vec2(1, 1) : scale, 1));
  }
}

void BoardElementEarnController::Fly(BaseRewardAnimationUIItem& item, Vec3 target, float startTime) {
  const Game::Common::UIAnimationConstants& times = ConstantsManager::UIAnimationConstants();
  Object& object = item.GetObject();
  object.SetActive(true);
  // A sequence the item still holds has to stop first, or two of them would move the same object.
  item.MoveSequence.Kill();
  // The start time delays only the backing away, and the dive follows it directly. The shrinking
  // to half size runs beside the dive and ends 0.01 seconds earlier, so the item has its final
  // size when it lands.
  item.MoveSequence =
      Engine::Tweens::NewSequence()
          .Insert(startTime, Engine::Tweens::Move(object, BackedAway(item, target), times.boardElementItemOutDuration))
          .Append(Engine::Tweens::Move(object, target, times.boardElementItemInDuration).SetEase(Engine::Ease::InQuad))
          .Join(Engine::Tweens::Scale(object, object.GetTransform().LocalScale() * 0.5f,
                                      times.boardElementItemInDuration - 0.01f))
          .OnComplete(this, [this, &item, target] {
            // The button is asked for again, since another one may be active by now than at the
            // start of the flight.
            _buttonPunch.Play(MainMenuPanel::GetActivePlayButton(), {1, 1, 1}, 0.15f, 0.15f, 10);
            Land(item, target, MenuParticleType::Star_Burst_Button);
            if (IsShown() && _cachedItems.empty()) FinishController();
          });
}

void DoubleRewardsMenuController::OnShow() {
  OnHide();
  MenuPoolManager& pool = *MenuPoolManager::Instance();
  Ref<BaseRewardAnimationUIItem> item;
  if (DataAs<DoubleBoosterRewardData>().GetPlacedItemFromPool) {
    item = pool.GetTemporarilyStoredAnimationItemOfType(*itemsParent, EventRewardType::DoubleBoosterTimed);
  } else {
    item = pool.GetRewardAnimationItemFromPool(EventRewardType::DoubleBoosterTimed, *itemsParent, cachedData->Amount,
                                               true);
    item->GetTransform().SetPosition({0, 0, GetTransform().Position().z});
    item->GetTransform().SetLocalScale(1.4f);
  }
  // Listed before the checks below, so that OnHide returns the item to the pool when only the
  // indicator is missing.
  if (item) _cachedItems.push_back(item);
  const Object* indicator = MainMenuPanel::GetDoubleBoosterMenuItem();
  if (!item || !indicator) {
    OnHide();
    return Complete();
  }

  using Engine::Ease;
  const Game::Common::UIAnimationConstants& times = ConstantsManager::UIAnimationConstants();
  // Both legs take 70 percent of their configured durations, so 1 second becomes 0.7.
  const float outDuration = 0.7f * times.doubleBoostItemOutDuration,
              inDuration = 0.7f * times.doubleBoostItemInDuration;
  const Vec3 target = indicator->GetTransform().Position() + Vec3(0.15f, -0.3f);
  Object& object = item->GetObject();
  const Vec3 scale = object.GetTransform().LocalScale();
  object.SetActive(true);
  item->MoveSequence.Kill();
  item->MoveSequence =
      Engine::Tweens::NewSequence()
          .Append(Engine::Tweens::Move(object, BackedAway(*item, target), outDuration).SetEase(Ease::OutSine))
          .Join(Engine::Tweens::Scale(object, scale * 1.1f, outDuration).SetEase(Ease::OutSine))
          .Append(Engine::Tweens::Move(object, target, inDuration).SetEase(Ease::InSine))
          .Join(Engine::Tweens::Scale(object, scale * 0.5f, inDuration - 0.01f).SetEase(Ease::InSine))
          .OnComplete(this, [this, item, target] {
            Land(*item, target, MenuParticleType::Star_Burst_Small);
            if (IsShown()) Complete();
          });
}

// The manager is told first, so that whatever follows the finish already finds the boost animation
// marked as complete. OnShow also comes here when there is nothing to fly.
void DoubleRewardsMenuController::Complete() {
  DoubleRewardsManager::SetDoubleBoostAnimationComplete();
  FinishController();
}
