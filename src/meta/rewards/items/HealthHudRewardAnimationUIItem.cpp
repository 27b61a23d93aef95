/*
 * Builds a heart's flight on the curved base: a rise with a pop and a fade-in, a star burst, then
 * the curve to the counter. The order of calls matters, because Join ties a tween to the latest
 * appended one: joins before AppendFlight accompany the rise, those after it the flight.
 */
#include "meta/rewards/items/HealthHudRewardAnimationUIItem.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "meta/rewards/items/MenuParticleManager.h"

ENGINE_COMPONENT(HealthHudRewardAnimationUIItem);

Engine::Sequence HealthHudRewardAnimationUIItem::Play(Vec3 startLocalPosition, const Object& target, float delay) {
  const float duration = BeginWithRise(startLocalPosition, target, delay);
  GetTransform().SetLocalScale(startMoveScale);
  // The fade-in joined below has to start from an invisible picture.
  FadeOutInstantly();
  MoveSequence
      .Join(Engine::Tweens::Scale(RewardVisual->GetObject(), startMoveScale, startMoveDuration)
                .From(0)
                .SetEase(startMoveEase))
      .Join(Fade(true, 0.36f))
      .InsertCall(0, this, [this] {
        // As a child of the item the burst would fly along.
        MenuParticleManager::PlayParticleAtPosition(MenuParticleType::Star_Burst_Large, *GetObject().Parent(),
                                                    GetTransform().Position());
      });
  AppendFlight(startLocalPosition, target, duration);
  if (EventRewardType() == EventRewardType::UnlimitedHealthBooster) MoveSequence.Join(FadeInfosOut(0.2f));
  // The scale ends 0.1 s before the flight, so a flight of 0.6 s scales for 0.5 s. The lower bound
  // keeps a flight shorter than 0.1 s from getting a negative duration.
  return MoveSequence.Join(
      Engine::Tweens::Scale(GetObject(), endScale, std::max(duration - 0.1f, 0.0f)).SetEase(endScaleEase));
}
