/*
 * Draws the event's progress, next reward and countdown, in one of two ways. ShowSavedProgress
 * stops a running fill and jumps to the saved state. After a won level, OnPlayerProgressed only
 * notes the change, and DoFillAnimation later replays it step by step from _currentStep, with
 * _virtualDeltaStep as the number of full bars still to come. The reward flow waits for
 * OnFinishedFillAnim, so each way out of a fill has to lead to that event.
 */
#include "events/progressive/ProgressiveEventBar.h"

#include <cmath>

#include "board/items/ThemeManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/objects/EverySecond.h"
#include "engine/text/Terms.h"
#include "engine/text/Typing.h"
#include "engine/tween/Tweens.h"
#include "events/progressive/PlayerEventProgression.h"
#include "events/progressive/PlayerEventSaveData.h"
#include "events/progressive/ProgressiveEventManager.h"
#include "events/progressive/ProgressiveEventRemoteSettings.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/utils/DisplayTexts.h"
#include "guidance/audio/AudioManager.h"
#include "meta/rewards/RewardSpriteManager.h"
#include "meta/rewards/items/MenuParticleManager.h"

ENGINE_COMPONENT(ProgressiveEventBar);

namespace {

Engine::Tween PunchBarIcon(Object& icon) { return Engine::Tweens::PunchScale(icon, {0.4f, -0.2f, 0}, 0.25f, 1, 1); }

void PlayBarBurst(Object& anchor) {
  MenuParticleManager::PlayParticleAtPosition(MenuParticleType::Star_Burst_Medium, anchor);
}

}  // namespace

void ProgressiveEventBar::OnCreated() {
  Signals::Get<MissionStartedSignal>().AddListener(this, [this] { Configure(); });
  Signals::Get<FinishedEventSignal>().AddListener(this, &ProgressiveEventBar::Configure);
  Signals::Get<PlayerProgressed>().AddListener(this, &ProgressiveEventBar::OnPlayerProgressed);
  Signals::Get<::OnMenuHidden>().AddListener(this, &ProgressiveEventBar::OnMenuHidden);
  Signals::Get<LevelEventProgressAnimFinished>().AddListener(this, &ProgressiveEventBar::DoFillAnimation);
  Signals::Get<RequestPlayEventProgressTargetReach>().AddListener(this, &ProgressiveEventBar::OnTargetReached);
  // With a single completed step, the bar stays full and without its reward until this signal
  // moves it on to the new step.
  Signals::Get<FinishedSingleProgressBarReward>().AddListener(this, [this] { HandleMissionComplete(_data.newStep); });
  // An interrupted flow drops the records that would have moved the bar, and some levels queue none.
  Signals::Get<OnMenuRewardsAreInterrupted>().AddListener(this, &ProgressiveEventBar::ShowSavedProgress);
  Signals::Get<MenuRewardsDataAnimationFinished>().AddListener(this, &ProgressiveEventBar::ShowSavedProgress);
  Signals::Get<OnProgressiveEventTutorialShown>().AddListener(this, [this] { canvas->SetOverridesSorting(true); });
  Signals::Get<ProgressiveRewardsTutorialFinished>().AddListener(this, [this] { canvas->SetOverridesSorting(false); });
  Engine::Terms::Current().LanguageChanged.Add(this, &ProgressiveEventBar::OnLocalized);
}

void ProgressiveEventBar::OnEnabled() {
  OnLocalized();
  OnMenuShown();
}

void ProgressiveEventBar::OnLocalized() {
  foreshadowText->text = Engine::Replace(foreshadowString.Text(), "{{UnlockLevel}}",
                                         Engine::ToText(ProgressiveEventRemoteSettings::ProgressiveEventStartLevel));
  // Typing the finished text also ends here through OnKill, which puts the whole text in place.
  // The flag keeps that from overwriting the numbers of a new event.
  if (_showsFinished) progressText->text = finishedString.Text();
}

// The countdown also runs for a finished event, because it is what starts the next one.
void ProgressiveEventBar::OnMenuShown() {
  if (!_currentEvent || !IsEnabled()) return;
  const auto countDown = [this] {
    clockIconAnimator->TriggerChange();
    ShowRemainingTime();
  };
  // Configure and OnEnabled both lead here, so a countdown that is already running is kept and not
  // doubled.
  if (!_timer.IsRunning()) _timer = StartRoutine(Engine::EverySecond(countDown));
  ShowRemainingTime();
}

void ProgressiveEventBar::ShowRemainingTime() {
  // The remaining time can be below zero when an event has just ended, and is then shown as zero.
  const auto remaining = std::max(ProgressiveEventManager::GetRemainingTime(), std::chrono::microseconds(0));
  timeText->text = Game::Common::ToDisplayTimeWithDay(remaining, -1);
}

void ProgressiveEventBar::OnMenuHidden() {
  _timer.Stop();
  if (!_progressSequence) return;
  // The reward flow goes on while another page of the menu is shown, and it waits for this fill.
  ShowSavedProgress();
  // The fill was killed before its OnComplete could raise the event, so it is raised here for the
  // flow that waits.
  if (GameStatus::CurrentGameState == GameState::Menu) OnFinishedFillAnim.Raise();
}

void ProgressiveEventBar::StopAnimations() {
  _progressSequence.Kill();
  _targetPunchTween.Kill(true);
  _rewardPunchTween.Kill(true);
  // The sequence may have been stopped while the reward was enlarged to 1.25, so its scale is set
  // back.
  rewardWidget->GetTransform().SetLocalScale(1);
}

// Keeps its own copy of the event. Without one the name is emptied, and both calls below return at
// once.
void ProgressiveEventBar::Configure() {
  _currentEvent = PlayerEventProgression::CurrentEvent;
  nameText->text = _currentEvent ? _currentEvent->GetEventName() : "";
  ShowSavedProgress();
  OnMenuShown();
}

void ProgressiveEventBar::ShowSavedProgress() {
  if (!_currentEvent || !ThemeManager::Instance()) return;  // without a theme, the game is closing
  StopAnimations();
  // A change of 0 and no steps to fill discard whatever OnPlayerProgressed had noted, so a later
  // DoFillAnimation starts from the saved state.
  _data = {PlayerEventSaveData::ProgressAmount(), PlayerEventSaveData::CurrentMissionStep(), 0};
  _currentStep = _data.newStep;
  _deltaStep = _virtualDeltaStep = 0;
  if (_currentStep >= _currentEvent->StepCount()) return ShowFinished();
  SetVisuals(_currentStep, false);
  const int count = _currentEvent->Step(_currentStep).missionCount;
  ShowFill(static_cast<float>(_data.newProgress) / static_cast<float>(count), count);
}

// The step after the last one stands for the finished event.
void ProgressiveEventBar::SetVisuals(int step, bool playAnimation) {
  // Set before the typing tween is killed below, because the OnKill of that tween reads this flag.
  _showsFinished = step >= _currentEvent->StepCount();
  rewardCheckmark->GetObject().SetActive(_showsFinished);
  rewardWidget->GetObject().SetActive(!_showsFinished);
  targetImage->GetObject().SetActive(!_showsFinished);
  if (_showsFinished) return;
  _finishedTextTween.Kill();
  targetImage->sprite = RewardSpriteManager::GetMissionSprite(static_cast<int>(_currentEvent->missionType));
  rewardWidget->SetData(_currentEvent->Step(step).Reward());
  // An earlier punch is ended first, or two of them would change the same scale.
  _rewardPunchTween.Kill(true);
  if (playAnimation) _rewardPunchTween = PunchBarIcon(rewardWidget->GetObject());
}

// The text follows the fill, so both move together: 0.75 of 60 shows "45/60". Rounding keeps a
// small float error from turning 45 into 44.
void ProgressiveEventBar::ShowFill(float amount, int count) {
  fillBar->SetFillAmount(amount);
  progressText->text = Format("{0}/{1}", static_cast<int>(std::nearbyint(amount * static_cast<float>(count))), count);
}

void ProgressiveEventBar::HandleMissionComplete(int nextStep) {
  if (!_currentEvent) return;
  if (nextStep >= _currentEvent->StepCount()) return ShowFinished();
  SetVisuals(nextStep, true);
  // The next step starts from an empty bar; DoFillAnimation then fills it to what was carried
  // over.
  ShowFill(0, _currentEvent->Step(nextStep).missionCount);
  AudioManager::Play(Game::Audio::AudioEnum::ProgressiveEventNewMission);
}

void ProgressiveEventBar::ShowFinished() {
  // Several paths lead here for the same finished event, and only the first one starts the typing.
  if (_showsFinished) return;
  SetVisuals(_currentEvent->StepCount(), true);
  fillBar->SetFillAmount(1);
  const auto type = [this] { progressText->text = Engine::TypedText(finishedString.Text(), _typedPart); };
  _typedPart = 0;
  // Called once by hand so that the old numbers vanish at once and not at the tween's first
  // update.
  type();
  _finishedTextTween = Engine::Tweens::To(this, &ProgressiveEventBar::_typedPart, 1.0f, 0.3f)
                           .OnUpdate(this, type)
                           .OnKill(this, &ProgressiveEventBar::OnLocalized);
}

// Nothing is drawn yet. A new step of 3 with 2 completed sets the start to step 1, with two full
// bars to come.
void ProgressiveEventBar::OnPlayerProgressed(int newProgress, int newStep, int deltaProgress, int deltaStep) {
  _data = {newProgress, newStep, deltaProgress};
  _currentStep = newStep - deltaStep;
  _deltaStep = _virtualDeltaStep = deltaStep;
}

// Fills one step. When a level completed several, each one calls this again for the next.
void ProgressiveEventBar::DoFillAnimation() {
  _progressSequence.Kill();
  // With no event or no step left there is nothing to fill, but the waiting flow must still be
  // told.
  if (!_currentEvent || _currentStep >= _currentEvent->StepCount()) {
    if (_currentEvent) ShowFinished();
    return OnFinishedFillAnim.Raise();
  }
  const EventMission& mission = _currentEvent->Step(_currentStep);
  _progressSequence = Engine::Tweens::NewSequence();
  // No full bar is left, so this last fill stops at the remainder: 5 of 30 items fill a sixth of
  // the bar.
  if (_virtualDeltaStep <= 0) {
    const float target = static_cast<float>(_data.newProgress) / static_cast<float>(mission.missionCount);
    _progressSequence.Append(FillBarWithText(target, mission)).OnComplete(this, [this] { OnFinishedFillAnim.Raise(); });
    return;
  }
  _progressSequence.Append(FillBarWithText(1, mission));
  // Lowered only after FillBarWithText has compared it with _deltaStep to recognise the first
  // fill.
  --_virtualDeltaStep;
  ++_currentStep;
  // Tests the total, which stays the same during the replay, so that the last of several steps is
  // not taken for a single one.
  if (_deltaStep == 1)
    AppendSingleRewardPunch();
  else
    AppendMultiRewardPunch();
}

// The reward then leaves the bar for the middle of the screen.
void ProgressiveEventBar::AppendSingleRewardPunch() {
  _progressSequence
      .AppendCall(this,
                  [this] {
                    PlayBarBurst(*rightParticleParent);
                    AudioManager::Play(Game::Audio::AudioEnum::GetItem);
                  })
      .Append(PunchBarIcon(rewardWidget->GetObject()))
      .OnComplete(this, [this] {
        // HandleMissionComplete shows the widget again if another step follows.
        rewardWidget->GetObject().SetActive(false);
        OnFinishedFillAnim.Raise();
      });
}

void ProgressiveEventBar::AppendMultiRewardPunch() {
  Object& reward = rewardWidget->GetObject();
  _progressSequence.Append(Engine::Tweens::Scale(reward, 1.25f, 0.1f).SetEase(Engine::Ease::OutBack))
      .AppendCall(this, [] { AudioManager::Play(Game::Audio::AudioEnum::GetItem); })
      .Append(Engine::Tweens::Scale(reward, 1, 0.15f).SetEase(Engine::Ease::Linear))
      .OnComplete(this, [this] {
        if (_currentStep < _currentEvent->StepCount()) PlayBarBurst(*rightParticleParent);
        // Empties the bar for the next step before the next fill starts. _currentStep was already
        // raised, so it names that step. OnFinishedFillAnim is not raised here, but by the
        // DoFillAnimation call that finds no full bar left.
        HandleMissionComplete(_currentStep);
        DoFillAnimation();
      });
}

// Makes the time fit the distance, so that the bar moves at an even speed. At a fillSpeed of 100,
// a bar at 0.75 needs 0.25 seconds to become full, and the next full one, which starts empty,
// needs 1 second. A closing remainder of 15 out of 60 takes 0.25 seconds.
Engine::Tween ProgressiveEventBar::FillBarWithText(float target, const EventMission& mission) {
  const int count = mission.missionCount;
  // After a completed step the bar starts empty and covers all of the new progress; otherwise it
  // covers only what the level added.
  float part = static_cast<float>(_deltaStep > 0 ? _data.newProgress : _data.deltaProgress) / static_cast<float>(count);
  if (std::abs(target - 1) < 0.01f) part = _virtualDeltaStep == _deltaStep ? 1 - fillBar->FillAmount() : 1;
  const float duration = target <= 0 ? 0 : part * 100 / static_cast<float>(fillSpeed);
  return Engine::Tweens::To(
             this, [this] { return fillBar->FillAmount(); }, [this, count](float amount) { ShowFill(amount, count); },
             target, duration)
      .SetEase(Engine::Ease::Linear);
}

void ProgressiveEventBar::OnTargetReached() {
  PlayBarBurst(*leftParticleParent);
  // The signal may come again while the icon is still moving, so the old punch ends before a new
  // one starts.
  _targetPunchTween.Kill(true);
  _targetPunchTween = PunchBarIcon(targetImage->GetObject());
}
