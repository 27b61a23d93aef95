/*
 * Answers the events of the skeleton's clips with a haptic pulse and a popping sound. PlayLatest
 * registers the handler, so clips from BasicPlayAnimation stay silent.
 */
#include "board/effects/skeletons/ExplosivePieceSpineController.h"

#include "engine/assets/RegisterComponent.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

ENGINE_COMPONENT(ExplosivePieceSpineController);

void ExplosivePieceSpineController::OnTrackEntryEvent(const Engine::SkeletonEntry&,
                                                      const Engine::AnimationEvent& event) {
  // Only events with the value 0 count as pops.
  if (event.Value != 0) return;
  HapticManager::PlayEmphasisHaptic(0.16f, 0.5f);
  AudioManager::Play(Game::Audio::AudioEnum::PopcornBurst);
}
