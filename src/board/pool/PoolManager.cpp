/*
 * Prepares all pools of the board over several frames, tops them up for each new level and empties
 * them on reset.
 */
#include "board/pool/PoolManager.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/objects/Spread.h"
#include "foundation/signals/GameFlowSignals.h"

ENGINE_COMPONENT(PoolManager);

namespace {
constexpr double SecondsPerFrame = 0.008;
}

void PoolManager::OnCreated() {
  ManagerBase::OnCreated();
  // Only the registered instance listens, so a duplicate manager does not fill the pools again.
  if (IsInstance()) Signals::Get<LevelCreated>().AddListener(this, &PoolManager::OnLevelCreated);
}

void PoolManager::Initialize() {
  // The parents come first, since the queued steps create copies beneath them.
  SetParticleParent(particleParentT);
  SetSpineParent(spineParentT);
  std::vector<std::function<void()>> steps;
  QueueObjectPools(steps);
  QueueParticlePools(steps);
  QueueSpinePools(steps);
  // Queued last, so completion is reported after the pools are filled.
  steps.push_back([this] { SetInitializationCompleted(); });
  StartRoutine([steps]() -> Engine::Task<> {
    co_await Engine::NextFrame();
    co_await Engine::Spread(steps, SecondsPerFrame);
  });
}

void PoolManager::ResetStaticVariables() {
  ClearObjectPools();
  ClearParticlePools();
  ClearSpinePools();
}

void PoolManager::OnLevelCreated() {
  FillObjectPools();
  FillSpinePools();
}

void PoolManager::ReturnActiveRocketsAndPropellersToPool() {
  ReturnActiveObjects();
  ReturnActiveSpines();
}
