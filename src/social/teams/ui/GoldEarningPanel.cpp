/*
 * Sends a burst of pooled coins from a start position to a target, all joined in one sequence, and
 * has the gold counter refreshed when the first coin lands.
 */
#include "social/teams/ui/GoldEarningPanel.h"

#include "engine/base/Random.h"
#include "engine/tween/Tweens.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "meta/rewards/items/PooledCopy.h"

void GoldEarningPanel::ShowGoldAnimation(const Object& target, int createCount, Vec3 startPosition) {
  Engine::RandomSource& random = Engine::VisualRandom();
  const Engine::Sequence flights = Engine::Tweens::NewSequence().SetDelay(0.1f);
  for (int i = 0; i < createCount; ++i) {
    GoldHudRewardAnimationUIItem& coin = TakePooledCopy(_goldItemPool, *hudRewardAnimationUIItem, *goldItemPoolParent);
    coin.Initialize(EventRewardType::Gold, 1, false);
    coin.RewardVisual->ToggleRays(false);
    coin.ToggleAmount(false);
    coin.IsFirstCreated = i == 0;
    // A single coin leaves exactly from the start position; several are scattered to either side
    // and upwards.
    Vec3 offset;
    if (createCount > 1) {
      const float x = random.Range(0.1f, 0.6f);
      offset.x = random.Range(0, 2) == 1 ? -x : x;
      offset.y = random.Range(0.0f, 0.4f);
    }
    coin.GetTransform().SetPosition(startPosition + offset);
    // The step per coin (0.05, 0.10, 0.15 for three) staggers flights that Join would otherwise
    // start together.
    flights.Join(coin.GoToTarget(target, static_cast<float>(i + 1) * 0.05f, 0.6f, true));
    coin.OnReachedTarget.Add(this, [](const BaseRewardAnimationUIItem& arrived) {
      // One refresh per burst, not one per coin.
      if (arrived.IsFirstCreated) Signals::Get<UpdateGoldWidget>().Dispatch();
    });
  }
}
