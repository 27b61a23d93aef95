/*
 * Plays the earned items as one sequence: wait, pop up in the middle, count up if the level was
 * doubled, then fly into the bar. Animate resets everything through Hide and lets the Append
 * methods add their parts in order, so their call order is the order on screen. The container
 * carries position and pop-in scale, the widget its matched size. Initialize must have supplied
 * the bar first, because the flight reads its target from it.
 */
#include "events/progressive/level_end/ProgressiveEventTargetAnimator.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/signals/EventSignals.h"
#include "guidance/audio/AudioManager.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "meta/rewards/items/MenuPoolManager.h"

ENGINE_COMPONENT(ProgressiveEventTargetAnimator);

void ProgressiveEventTargetAnimator::Animate(EventMissionType missionType, int amount, float delay,
                                             const Action<>& onComplete) {
  // Leaves the container at scale 0, from which AppendShowUp grows it, and hands back a booster
  // item of an interrupted run.
  Hide();
  const bool wasDoubled = DoubleRewardsManager::WasLastLevelDoubled();
  Object& widget = itemWidget->GetObject();
  itemContainer->GetTransform().SetLocalPosition(PlaceOf(*backParticleParent));
  widget.GetTransform().SetLocalScale(ScaleToMatch(widget, *backParticleParent));
  widget.SetActive(true);
  // The amount already includes the doubling. For 40 doubled items the widget starts at 20, and
  // AppendDoubling counts it up to 40.
  itemWidget->SetData(missionType, wasDoubled ? amount / 2 : amount);
  itemWidget->SetFadeBottomArea(0);
  backgroundImage->SetAlpha(0);
  backgroundImage->GetObject().SetActive(true);

  _sequence = Engine::Tweens::NewSequence().AppendInterval(delay);
  AppendShowUp();
  if (wasDoubled)
    AppendDoubling(amount);
  else
    _sequence.AppendInterval(0.3f);
  _sequence.AppendInterval(waitAfterShowUpDuration);
  AppendFlight(onComplete);
}

void ProgressiveEventTargetAnimator::AppendShowUp() {
  const auto burst = [this] {
    AudioManager::Play(Game::Audio::AudioEnum::GetItem);
    PlayParticle(MenuParticleType::Star_Burst_Large, *backParticleParent);
  };
  // The burst and the shade are joined to the pop-in, so they run beside it instead of making the
  // sequence longer one after the other.
  _sequence.AppendCall(this, [this] { itemWidget->FadeBottomArea(1, 0, Engine::Ease::InQuad, 0.25f); })
      .Append(Engine::Tweens::Scale(itemContainer, 1, showUpDuration).SetEase(Engine::Ease::OutBack))
      .Join(Engine::Tweens::Call(0.2f, this, burst))
      .Join(Engine::Tweens::Fade(*backgroundImage, 0.7f, 0.15f));
}

void ProgressiveEventTargetAnimator::AppendDoubling(int amount) {
  // The item is taken from the pool when the sequence gets here, not while it is built, so a Hide
  // during the delay has nothing to return.
  const auto appear = [this] {
    _doubleBoosterItem = MenuPoolManager::Instance()->GetFloatingRewardsItemFromPool(doubleBoosterSprite, GetObject());
    _doubleBoosterItem->PlayFadeInTween(doubleBoosterAppearOffset, true, GetObject(), this, {});
  };
  // Runs when the jump lands: the booster goes back to the pool and the number rises from the
  // halved to the full amount.
  const auto land = [this, amount](FloatingRewardItem&) {
    ReturnDoubleBoosterItem();
    PlayParticle(MenuParticleType::Star_Burst_Medium, *frontParticleParent);
    itemWidget->TweenAmountText(amount / 2, amount);
  };
  const auto jump = [this, land] {
    _doubleBoosterItem->PlayJumpTween(doubleBoosterAppearOffset, doubleBoosterPeakOffset, {},
                                      Game::Audio::AudioEnum::CollectHeart, GetObject(), this, {this, land});
  };
  // The burst follows 0.2 seconds after the booster appears and the jump after 1. The last second
  // leaves time for the jump, because the sequence does not itself wait for the landing.
  _sequence.AppendCall(this, appear)
      .AppendInterval(0.2f)
      .AppendCall(this, [this] { PlayParticle(MenuParticleType::Star_Burst_Medium, *doubleBoosterParticleParent); })
      .AppendInterval(0.8f)
      .AppendCall(this, jump)
      .AppendInterval(1);
}

void ProgressiveEventTargetAnimator::AppendFlight(const Action<>& onComplete) {
  const Object& target = _fillBar->TargetImage().GetObject();
  // Position changes on the container and size on the widget, so the joined tweens never write the
  // same value.
  _sequence
      .AppendCall(this, [this] { itemWidget->FadeBottomArea(0, 1, Engine::Ease::Linear, fadeTargetAmountDuration); })
      .Append(Fly(followerSplineContainer, *centerTransform, target, moveEaseCurve))
      .Join(Resize(itemWidget->GetObject(), target, scaleCurve))
      .Join(Engine::Tweens::Fade(*backgroundImage, 0, 0.25f))
      .OnComplete(this, [this, onComplete] {
        itemWidget->GetObject().SetActive(false);
        backgroundImage->GetObject().SetActive(false);
        PlayArrivalHaptic();
        AudioManager::Play(Game::Audio::AudioEnum::ProgressEarned);
        Signals::Get<RequestPlayEventProgressTargetReach>().Dispatch();
        // Called last, after the item and shade are hidden, so a callback that starts the next
        // animation does not get its objects switched off.
        onComplete();
      });
}

void ProgressiveEventTargetAnimator::Hide() {
  _sequence.Kill();
  FinishParticles();
  // Zero is also the start value of the next pop-in, which only animates towards 1.
  itemContainer->GetTransform().SetLocalScale(0);
  itemWidget->GetObject().SetActive(false);
  backgroundImage->GetObject().SetActive(false);
  ReturnDoubleBoosterItem();
}

void ProgressiveEventTargetAnimator::ReturnDoubleBoosterItem() {
  // Emptying the member first means an item is returned once, even if landing and Hide both come
  // here. Without a doubling it is null and nothing happens.
  if (const Ref<FloatingRewardItem> item = std::exchange(_doubleBoosterItem, nullptr))
    MenuPoolManager::Instance()->ReturnFloatingRewardsItemToPool(*item);
}
