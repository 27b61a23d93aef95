/*
 * Keeps a pool of firework copies and runs a routine that sets them off. Starting fills the pool,
 * and Restart() begins the show anew with bursts at fixed places, followed by launches at random
 * intervals until the routine is stopped. A launch takes the first idle firework and adds a copy
 * if there is none, so the pool can outgrow its set size.
 */
#include "ui/widgets/motion/FireworkShow.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"

ENGINE_COMPONENT(FireworkShow);

void FireworkShow::OnStarted() {
  while (std::ssize(_fireworksSystemPool) < fireworksPoolSize) AddNewItemToFireworksPool();
}

void FireworkShow::Restart() {
  // Without this, a second call would leave two endless routines firing side by side.
  StopRoutines();
  StartRoutine(FireworksThread());
}

Engine::Task<> FireworkShow::FireworksThread() {
  for (int position = 0; position < 3; ++position) {
    // The bursts come about 0.2, 0.4 and 0.6 seconds after the start.
    co_await Engine::Seconds(0.2f);
    GetFireworkSystemFromPool().FireworkExplosionInstant(position);
  }
  co_await Engine::Seconds(initialFireDelay);
  while (true) {
    GetFireworkSystemFromPool().Fire();
    co_await Engine::Seconds(Engine::VisualRandom().Range(fireworksFireMinInterval, fireworksFireMaxInterval));
  }
}

FireworkSystem& FireworkShow::GetFireworkSystemFromPool() {
  for (const Ref<FireworkSystem>& firework : _fireworksSystemPool)
    if (!firework->IsActive()) return *firework;
  return AddNewItemToFireworksPool();
}

FireworkSystem& FireworkShow::AddNewItemToFireworksPool() {
  Object& made = fireworksSystemTemplate->GetObject().CopyWith(&GetObject(), [&](Object& copy) {
    copy.SetName(Format("Fireworks_{}", _fireworksSystemPool.size()));
    copy.SetLayer(GetObject().Layer(), true);
    copy.SetActive(true);
  });
  FireworkSystem& firework = *made.Get<FireworkSystem>();
  // Parks the trail and hides the colours, so that the copy enters the pool idle.
  firework.ResetFireworks();
  _fireworksSystemPool.push_back(firework);
  return firework;
}
