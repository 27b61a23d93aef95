/*
 * Adjusts a destroy effect to the length of the link by rescaling its particle systems from values
 * remembered at the start. Initialize must run once before Configure: it records the original
 * sizes and bursts and sorts the range limits. Configure then finds the range of a link and
 * applies its settings, which stay in force until another call.
 */
#include "board/effects/particles/BasicPieceDestroyParticle.h"

#include "board/effects/camera/CameraManager.h"
#include "board/effects/camera/ScreenShaker.h"
#include "board/effects/particles/ParticleSystemEmitter.h"
#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(BasicPieceDestroyParticle);

void BasicPieceDestroyParticle::Initialize(std::shared_ptr<BasicPieceDestroyParticleData> data) {
  _data = std::move(data);
  if (rootParticle)
    for (Engine::ParticleSystem* system : rootParticle->GetAllInChildren<Engine::ParticleSystem>()) {
      // A system without bursts is stored with 0, and Configure leaves its emission alone.
      const auto& bursts = system->emission.bursts;
      _childParticles.push_back({system, system->startSize.Multiplier(),
                                 bursts.empty() ? 0 : static_cast<int>(bursts.front().count.Multiplier())});
    }
  // The flag includes inactive systems, which matters because Configure switches the extras on and
  // off.
  if (extraParticlesRoot)
    for (Engine::ParticleSystem* system : extraParticlesRoot->GetAllInChildren<Engine::ParticleSystem>(true))
      _extras.emplace_back(system);
  if (!_data) return;
  for (const auto& entry : _data->intervalParticleDictionary) _configOrderList.push_back(entry.first);
  std::sort(_configOrderList.begin(), _configOrderList.end());
}

void BasicPieceDestroyParticle::Configure(int linkSize) {
  // Picks the smallest limit that is not below the link size: with limits 3, 6 and 9, a link of 4
  // uses 6. A link of 10 finds none and keeps the previous settings, as does any link when there
  // is no data.
  const auto interval = std::lower_bound(_configOrderList.begin(), _configOrderList.end(), linkSize);
  if (interval == _configOrderList.end()) return;
  const IntervalConfigs& config = _data->intervalParticleDictionary.at(*interval);
  for (const Child& child : _childParticles) {
    Engine::ParticleSystem& system = *child.System;
    // Multiplying the original value keeps repeated calls from adding up: a burst of 10 with
    // amount 2 is 20 every time.
    system.startSize.SetMultiplier(child.InitialSize * config.startSize);
    if (!system.emission.bursts.empty())
      system.emission.bursts.front().count.SetMultiplier(static_cast<float>(child.InitialBurst * config.burstAmount));
    system.speedLimit.isOn = config.limitVelocityOverLifetime;
    system.velocityOverLifetime.multiplier = config.velocityOverLifeTimeMultiplier;
    // This comes after the burst has changed, so that the emitter counts with the new value.
    if (auto* emitter = system.GetObject().Get<ParticleSystemEmitter>()) emitter->CalculateEmitCount();
  }
  for (const auto& extra : _extras) extra->GetObject().SetActive(config.shouldPlayExtras);

  if (!CameraManager::BoardCamera) return;
  Engine::Camera& camera = *CameraManager::BoardCamera;
  if (config.shakeScreenLow) ScreenShaker::ScreenShakeLow(camera);
  if (config.shakeScreenMedium) ScreenShaker::ScreenShakeMedium(camera);
  if (config.shakeScreenHigh) ScreenShaker::ScreenShakeHigh(camera);
}
