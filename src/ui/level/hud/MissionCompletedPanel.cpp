/*
 * Runs the celebration as steps that are all started when the panel opens, each with its own delay
 * counted from that moment. Closing stops the particles and resets the skeleton, so the next
 * opening does not begin with remains of the last one. The sorting override of the board window is
 * requested on opening and given back on closing, so the two calls must stay paired.
 */
#include "ui/level/hud/MissionCompletedPanel.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

ENGINE_COMPONENT(MissionCompletedPanel);

namespace {

constexpr float LogoParticlesDelay = 1.25f;

void PlayAgain(Engine::ParticleGraphic& particles) {
  // Stopping first lets a system that is still running start over.
  if (particles.IsPlaying()) particles.Stop();
  particles.Play();
}

}  // namespace

void MissionCompletedPanel::On_UIOPen() {
  APanelController::On_UIOPen();
  CallWhileOpen(0, Action<>(this, &MissionCompletedPanel::ExplodeFireworks));
  skeleton->Play(logoAnimation);
  skeleton->Advance(0);
  Engine::Tweens::Kill(logoText);
  // Scale 0 hides the text during its delay. With the default delay it grows from 1.36 s to 1.61
  // s, starting 0.11 s after the logo's particles.
  logoText->GetTransform().SetLocalScale(0);
  Engine::Tweens::Scale(logoText, 1, 0.25f).SetEase(Engine::Ease::OutBack).SetDelay(logoTextDelay);
  AudioManager::FadeOutMusic(0.5f);
  AudioManager::Play(Game::Audio::AudioEnum::LevelComplete);
  CallWhileOpen(LogoParticlesDelay, Action<>(this, [this] {
                  for (const auto& particles : logoParticles) PlayAgain(*particles);
                }));
  CallWhileOpen(ConstantsManager::UIAnimationConstants().logoFinishedDelay,
                Action<>(this, [] { HapticManager::PlayEmphasisHaptic(0.16f, 0.85f, 1, 0); }));
  Signals::Get<RequestBoardGamePlayWindowOverrideSorting>().Dispatch(true);
}

// The player may skip the celebration, so its remaining steps must be cancelled.
void MissionCompletedPanel::CallWhileOpen(float delay, const Action<>& action) {
  StartRoutine([delay, action]() -> Engine::Task<> {
    co_await Engine::Seconds(delay);
    action();
  });
}

void MissionCompletedPanel::ExplodeFireworks() {
  // Positions are reused when there are more fireworks: with 3 positions, index 4 takes position 4
  // % 3 = 1. The test for an empty list keeps the modulo from dividing by zero.
  for (std::size_t i = 0; i < fireworkParticles.size() && !fireworkPositions.empty(); ++i) {
    const float aside = Engine::VisualRandom().Range(-fireworksFireRange, fireworksFireRange);
    Engine::ParticleGraphic& firework = *fireworkParticles[i];
    firework.GetTransform().SetPosition(fireworkPositions[i % fireworkPositions.size()] + Vec3(aside, aside, 0));
    PlayAgain(firework);
  }
}

void MissionCompletedPanel::On_UIClose() {
  for (const auto* all : {&logoParticles, &fireworkParticles})
    for (const auto& particles : *all) particles->StopAndClear();
  skeleton->ClearTrack();
  skeleton->SetupPose();
  Signals::Get<RequestBoardGamePlayWindowOverrideSorting>().Dispatch(false);
}
