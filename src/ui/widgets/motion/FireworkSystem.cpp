/*
 * Takes one firework from launch to reuse. Fire() moves the trail to a random point first, while
 * FireworkExplosionInstant() places it directly; both mark the firework active and end in
 * Explode(), which schedules the colours and the reset. ResetFireworks() parks the trail and makes
 * the firework idle again.
 */
#include "ui/widgets/motion/FireworkSystem.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/tween/Tweens.h"
#include "foundation/delayed/DelayedCall.h"

ENGINE_COMPONENT(FireworkSystem);

using Engine::VisualRandom;
using Game::Common::Utils::DelayedCall;

namespace {
constexpr Vec3 Parked(0, -10, 0);
constexpr float ColorsDelay = 0.15f;
}  // namespace

void FireworkSystem::OnStarted() {
  _trailDuration = VisualRandom().Range(0.5f, 0.75f);
  // It may have been fired before this runs, and its colours are then left as they are.
  if (!_isActive) fireworksColors->SetActive(false);
}

Vec2 FireworkSystem::GetRandomFireworkExplosionPosition() {
  const float x = VisualRandom().Range(-3.0f, 3.0f);
  return {x, VisualRandom().Range(3.0f, 6.0f)};
}

void FireworkSystem::Fire() {
  _isActive = true;
  fireworksTrail->Play();
  Engine::Tweens::Move(fireworksTrail->GetObject(), Vec3(GetRandomFireworkExplosionPosition()), _trailDuration)
      .OnComplete(this, &FireworkSystem::Explode);
}

void FireworkSystem::FireworkExplosionInstant(int positionIndex) {
  _isActive = true;
  // Index 0 is on the left, 2 on the right, and other values give the higher place in the middle.
  const Vec3 place = positionIndex == 0   ? Vec3(-2.8f, 5.3f, 0)
                     : positionIndex == 2 ? Vec3(2.8f, 5.3f, 0)
                                          : Vec3(0, 5.8f, 0);
  fireworksTrail->GetTransform().SetPosition(place);
  Explode();
}

void FireworkSystem::Explode() {
  const Vec3 place = fireworksTrail->GetTransform().Position();
  fireworksTrail->Stop();
  fireworksExplosion->GetTransform().SetPosition(place);
  fireworksExplosion->Play();
  // Each burst takes a new number, and a delayed call acts only while its own is the latest. The
  // reset of burst 1 thus does nothing once burst 2 has begun.
  const int use = ++_use;
  DelayedCall(ColorsDelay, Action<>(this, [this, use, place] {
                if (use != _use || !_isActive) return;
                fireworksColors->GetTransform().SetPosition(place);
                fireworksColors->SetActive(true);
              }));
  DelayedCall(fireworksActiveDurationSeconds, Action<>(this, [this, use] {
                if (use == _use) ResetFireworks();
              }));
}

void FireworkSystem::ResetFireworks() {
  // The move is killed first, or it would carry the parked trail away again and set off another
  // burst on arrival.
  Engine::Tweens::Kill(fireworksTrail->GetObject());
  fireworksTrail->StopAndClear();
  fireworksTrail->GetTransform().SetPosition(Parked);
  _isActive = false;
  fireworksColors->SetActive(false);
}
