/*
 * Animates the points bar from the state the player saw last to the present one.
 * DoProgressBarAnimation picks the starting step, and AnimateProgressBar calls itself once for
 * each step until it reaches the present one. The waiting time and the fills take turns in _tween,
 * so killing that one tween halts the run wherever it is.
 */
#include "store/season_pass/JourneyPassPointsBar.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"
#include "store/season_pass/JourneyPassEventData.h"

ENGINE_COMPONENT(JourneyPassPointsBar);

void JourneyPassPointsBar::OnCreated() {
  // Until a state has been saved, the bar starts from this fixed one.
  Show(JourneyPassEventSaveData::PopupLastAnimatedStepMinifiedData.value_or(JourneyPassEventStepMinifiedData{1, 0, 3}));
}

void JourneyPassPointsBar::Show(const JourneyPassEventStepMinifiedData& state) {
  progressBarTargetStepIndexText->text = Engine::ToText(state.StepId);
  progressBarImage->SetFillAmount(state.Progress());
  progressBarText->text = Format("{0}/{1}", state.CollectedPoint, state.TargetPoint);
}

void JourneyPassPointsBar::DoProgressBarAnimation(const Action<>& onComplete) {
  const auto& season = JourneyPassEventSaveData::JourneyPassEventData;
  if (!season) return onComplete();
  const JourneyPassEventStepMinifiedData current = season->GetCurrentStateMinifiedData();
  // With nothing saved yet, the previous state equals the current one, and the bar is shown
  // without an animation.
  const auto previous = JourneyPassEventSaveData::PopupLastAnimatedStepMinifiedData.value_or(current);
  JourneyPassEventSaveData::PopupLastAnimatedStepMinifiedData = current;
  JourneyPassEventSaveData::Save();
  // The player waits for the bar, so that after a long time it fills only for the last steps.
  constexpr int MostSteps = 5;
  // Going from step 2 to step 12 is a distance of 10, so the bar starts at step 7. If that step
  // has no data, it starts from the state seen last.
  const auto first = current.StepId - previous.StepId > MostSteps
                         ? season->GetGivenStepIdMinifiedData(current.StepId - MostSteps).value_or(previous)
                         : previous;
  Show(first);
  if (previous.StepId == current.StepId && previous.CollectedPoint == current.CollectedPoint) return onComplete();
  _tween = Engine::Tweens::Call(0.5f, this, [this, previous, first, current, onComplete] {
    AnimateProgressBar(previous, first, current, onComplete);
  });
}

Engine::Tween JourneyPassPointsBar::FillTo(float fill, int target) {
  // The time follows the distance within limits: from 0.2 to 0.95 takes 0.75 seconds, while from
  // 0.6 to 0.95 would take 0.35 and is raised to 0.5.
  const float seconds = std::clamp(std::min(fill, 1.0f) - progressBarImage->FillAmount(), 0.5f, 0.75f);
  return Engine::Tweens::Fill(*progressBarImage, fill, seconds).OnUpdate(this, [this, target] {
    // Rounding up counts a point as soon as its part begins to fill. The small subtraction keeps a
    // float error just above a whole number, such as 2.0001, from showing 3.
    const float points = std::ceil(progressBarImage->FillAmount() * static_cast<float>(target) - 0.001f);
    progressBarText->text = Format("{0}/{1}", std::max(points, 0.0f), target);
  });
}

void JourneyPassPointsBar::AnimateProgressBar(const JourneyPassEventStepMinifiedData& initialStart,
                                              const JourneyPassEventStepMinifiedData& from,
                                              const JourneyPassEventStepMinifiedData& to, const Action<>& onComplete) {
  progressBarTargetStepIndexText->text = Engine::ToText(from.StepId);
  if (from.StepId < to.StepId) {
    // A fill of 0.95 already reads as complete for small targets: with 3 points it gives 2.85,
    // shown as 3/3.
    _tween = FillTo(0.95f, from.TargetPoint).OnComplete(this, [this, initialStart, from, to, onComplete] {
      progressBarImage->SetFillAmount(0);
      HapticManager::PlayEmphasisHaptic(0.2704f, 0.3181f, 1, 0);
      AudioManager::Play(Game::Audio::AudioEnum::PropellerFill);
      PlayProgressBarParticlesOnly();
      const auto& season = JourneyPassEventSaveData::JourneyPassEventData;
      const auto next = season ? season->GetGivenStepIdMinifiedData(from.StepId + 1) : std::nullopt;
      // A missing next step, or one that does not advance, leads straight to the final state, so
      // the recursion ends.
      AnimateProgressBar(initialStart, next && next->StepId > from.StepId ? *next : to, to, onComplete);
    });
    return;
  }
  _tween = FillTo(to.Progress(), to.TargetPoint).OnComplete(this, [this, initialStart, to, onComplete] {
    Show(to);
    // The trail flies to the row of the step seen last, even if the run was shortened. Within one
    // step there is no trail.
    JourneyPassEventRewardUIItem* row = initialStart.StepId != to.StepId ? stepList->Row(initialStart.StepId) : nullptr;
    row ? PlayProgressBarParticles(row->GetObject(), onComplete) : onComplete();
  });
}

// The opening goes on even if the trail cannot fly.
void JourneyPassPointsBar::PlayProgressBarParticles(const Object& targetTransformToReach, const Action<>& onComplete) {
  PlayProgressBarParticlesOnly();
  if (!journeyPassTrailParticle->PlayJourneyPassTrailParticle(
          progressBarText->GetTransform().Position(), targetTransformToReach.GetTransform().Position(), onComplete))
    onComplete();
}

void JourneyPassPointsBar::PlayProgressBarParticlesOnly() {
  progressBarUIParticle->Play();
  progressBarUIParticle2->Play();
}

void JourneyPassPointsBar::StopAnimations() {
  _tween.Kill();
  journeyPassTrailParticle->Stop();
}
