/*
 * Flies a reward to a counter in one of two ways, both held in MoveSequence. Play scatters a coin
 * around its start and then sends it to the target with a trail, while GoToTarget moves and scales
 * the whole item in a straight line. The spinning coin and the reward's picture are alternatives,
 * so the code that shows one hides the other or leaves it hidden. Both ways end in
 * FireReachedTargetEvent, which prepares the trail's remaining time before the base class takes
 * over.
 */
#include "meta/rewards/items/GoldHudRewardAnimationUIItem.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/utils/Looks.h"
#include "guidance/audio/AudioManager.h"
#include "meta/rewards/items/RewardFeedback.h"

ENGINE_COMPONENT(GoldHudRewardAnimationUIItem);

namespace {

void PlayCoinLanding() {
  PlayRewardLandingHaptic();
  const Ref<AudioManager>& audio = AudioManager::Instance();
  if (audio && audio->SoundController) audio->SoundController->PlaySingleGoldSound();
}

// Takes x and y as the two ends of a range: (0.2, 0.6) with a random share of 0.5 gives 0.4.
float RandomWithin(Vec2 range) { return Engine::Lerp(range.x, range.y, Engine::VisualRandom().Range(0.0f, 1.0f)); }

}  // namespace

void GoldHudRewardAnimationUIItem::Initialize(::EventRewardType rewardType, int amount, bool isTimed) {
  HudRewardAnimationUIItemBase::Initialize(rewardType, amount, isTimed);
  // An item starts out as the reward's picture. The coin's alpha and scale are restored too, since
  // Play leaves it at endScale.
  ShowCoin(false);
  iconImage->SetAlpha(1);
  iconImage->GetTransform().SetLocalScale(1);
  RewardVisual->ToggleRays(true);
}

void GoldHudRewardAnimationUIItem::ShowCoin(bool isShown) {
  spinnerGo->SetActive(isShown);
  iconImage->GetObject().SetActive(isShown);
}

void GoldHudRewardAnimationUIItem::StopTrail() {
  trailParticle->StopAndClear();
  trailParticle->GetObject().SetActive(false);
}

Engine::Sequence GoldHudRewardAnimationUIItem::Play(Vec3 startLocalPosition, const Object& target, float delay) {
  namespace Tweens = Engine::Tweens;
  PrepareFlight(startLocalPosition);
  StopTrail();
  // PrepareFlight has just activated the item and its picture. Both are hidden again so that
  // nothing shows during the delay; the call after the wait brings back the item with the coin
  // only.
  GetObject().SetActive(false);
  RewardVisual->GetObject().SetActive(false);

  const GoldCollectibleHudItemData& data = hudItemData;
  const float scaleTime = RandomWithin(data.scaleTime);
  const Vec2 offset{RandomWithin(data.firstMoveXPosition), RandomWithin(data.firstMoveYPosition)};
  // Four points trace the scatter: x grows evenly while y follows the curve. With an offset of
  // (40, 60), the second point lies 20 to the side and 60 times the curve's value at 0.5 up.
  std::vector<Vec3> path;
  for (const float part : {0.25f, 0.5f, 0.75f, 1.0f})
    path.push_back(startLocalPosition + Vec3(offset.x * part, offset.y * data.firstMoveYCurve.At(part)));

  Object& coin = iconImage->GetObject();
  return MoveSequence.AppendInterval(delay)
      .AppendCall(this,
                  [this] {
                    GetObject().SetActive(true);
                    ShowCoin(true);
                    // The trail starts only once its item is active and in place.
                    Game::Common::PlayAtPosition(*trailParticle, GetTransform().Position());
                  })
      .Append(Tweens::Scale(coin, initialEndScale, scaleTime).From(data.scaleFrom).SetEase(data.scaleEase))
      .Join(Tweens::Fade(*iconImage, 1, scaleTime / 1.5f).From(0))
      .Join(Tweens::PathLocal(GetObject(), std::move(path), data.firstMoveSpeed, Engine::PathShape::Smooth, 5)
                .SetEase(data.firstMoveEase))
      .Append(Tweens::MoveLocal(GetObject(), target.GetTransform().LocalPosition(), data.secondMoveSpeed)
                  .SetEase(data.secondMoveEase)
                  .OnComplete(this,
                              [this] {
                                // This hangs on the move and not on the sequence, so the landing
                                // doesn't wait for the joined scale. With a move of 0.5 and an
                                // endScaleDuration of 0.6, the coin lands at 0.5 and the scale,
                                // delayed by 0.1, ends at 0.7.
                                PlayCoinLanding();
                                FireReachedTargetEvent();
                              }))
      .Join(Tweens::Scale(coin, endScale, endScaleDuration).SetEase(endScaleEase).SetDelay(0.1f));
}

Engine::Sequence GoldHudRewardAnimationUIItem::GoToTarget(const Object& target, float delay, float finalScale,
                                                          bool shouldSpin) {
  // PrepareFlight isn't used here, so the item leaves from wherever it stands, and the old
  // sequence must be killed by hand.
  MoveSequence.Kill();
  GetTransform().SetLocalScale(startScale);
  GetObject().SetActive(true);
  if (shouldSpin) {
    RewardVisual->GetObject().SetActive(false);
    ShowCoin(true);
  }
  return MoveSequence =
             Engine::Tweens::NewSequence()
                 .Insert(delay, Engine::Tweens::Move(GetObject(), target.GetTransform().Position(), duration))
                 .Insert(delay, Engine::Tweens::Scale(GetObject(), finalScale, duration))
                 .OnComplete(this, [this] {
                   // The item may carry rewards other than gold, so the feedback depends on the
                   // type; other types land silently.
                   if (EventRewardType() == EventRewardType::Gold) PlayCoinLanding();
                   if (EventRewardType() == EventRewardType::UnlimitedHealthBooster) {
                     PlayRewardLandingHaptic();
                     AudioManager::Play(Game::Audio::AudioEnum::Hearth);
                   }
                   // Undoes finalScale before listeners hear of the landing.
                   GetTransform().SetLocalScale(startScale);
                   FireReachedTargetEvent();
                 });
}

void GoldHudRewardAnimationUIItem::FireReachedTargetEvent() {
  // Set before the base call so that the value is in place when the base handles the arrival; it
  // spans the longest life of a trail particle.
  disableInterval = Game::Common::GetLongestLifetime(*trailParticle);
  HudRewardAnimationUIItemBase::FireReachedTargetEvent();
}

void GoldHudRewardAnimationUIItem::ResetItem() {
  HudRewardAnimationUIItemBase::ResetItem();
  ShowCoin(false);
}

void GoldHudRewardAnimationUIItem::ResetItemCompleted() {
  HudRewardAnimationUIItemBase::ResetItemCompleted();
  StopTrail();
}
