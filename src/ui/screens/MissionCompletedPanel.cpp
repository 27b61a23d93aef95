/*
 * Plays the celebration: logo animation, sound, fireworks, then delayed logo particles and a
 * haptic. Opening raises the sorting override of the board window and closing takes it back, so
 * the two must stay paired.
 */
#include "ui/screens/MissionCompletedPanel.h"

#include "engine/base/Random.h"
#include "engine/data/RegisterComponent.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

ENGINE_COMPONENT(MissionCompletedPanel);

using Game::Common::Utils::DelayedCall;

namespace {

// Stops particles that are still running, so that the effect starts over.
void PlayAgain(Engine::ParticleGraphic& particles) {
  if (particles.IsPlaying()) particles.Stop();
  particles.Play();
}

}  // namespace

void MissionCompletedPanel::On_UIOPen() {
  APanelController::On_UIOPen();
  DelayedCall(0, Action<>(this, &MissionCompletedPanel::ExplodeFireworks));
  skeleton->Play(logoAnimation);
  // Advancing by zero applies the first pose now, without waiting for a frame.
  skeleton->Advance(0);
  AudioManager::FadeOutMusic(0.5f);
  AudioManager::Play(Game::Audio::AudioEnum::LevelComplete);
  DelayedCall(1.25f, Action<>(this, [this] {
                for (const auto& particles : logoParticles) PlayAgain(*particles);
              }));
  DelayedCall(ConstantsManager::UIAnimationConstants().logoFinishedDelay,
              Action<>(this, [] { HapticManager::PlayEmphasisHaptic(0.16f, 0.85f, 1, 0); }));
  Signals::Get<RequestBoardGamePlayWindowOverrideSorting>().Dispatch(true);
}

void MissionCompletedPanel::ExplodeFireworks() {
  // Without positions no firework starts, which also keeps the modulo below from dividing by zero.
  for (std::size_t i = 0; i < fireworkParticles.size() && !fireworkPositions.empty(); ++i) {
    const float aside = Engine::LooksRandom().Range(-fireworksFireRange, fireworksFireRange);
    Engine::ParticleGraphic& firework = *fireworkParticles[i];
    // Positions are reused in turn: with 3 positions, the fourth firework takes the first one
    // again.
    firework.GetTransform().SetPosition(fireworkPositions[i % fireworkPositions.size()] + Vec3(aside, aside, 0));
    PlayAgain(firework);
  }
}

void MissionCompletedPanel::On_UIClose() {
  for (const auto* all : {&logoParticles, &fireworkParticles})
    for (const auto& particles : *all)
      if (particles->IsPlaying()) particles->Stop();
  // The track is cleared before the pose is reset, so the next opening starts from the setup pose.
  skeleton->ClearTrack();
  skeleton->SetupPose();
  Signals::Get<RequestBoardGamePlayWindowOverrideSorting>().Dispatch(false);
}
