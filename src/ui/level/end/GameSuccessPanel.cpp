/*
 * Shows what a won level has earned and leads the player back to the menu. Opening fills in the
 * gold, then starts the fireworks, the sound and the title animation, which plays an initial track
 * once and hands over to a looping idle one. Continue works in two steps: the click sends the menu
 * signals and queues GoToMenu, and GoToMenu changes the game state and stops the animation.
 * _isLeaving blocks further clicks from the first one until the next opening.
 */
#include "ui/level/end/GameSuccessPanel.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/enums/GameState.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "meta/scenes/MetaSceneLandingConfiguration.h"
#include "meta/scenes/MetaSceneManager.h"

ENGINE_COMPONENT(GameSuccessPanel);

void GameSuccessPanel::AddListeners() {
  continueButton->Clicked.Add(this, &GameSuccessPanel::HandleEvent_ContinueButtonClicked);
  // Both values must be read before a tween has moved the slider, because PlaySpineAnimation
  // returns to this position at each start.
  _maskSliderWidth = maskSlider->GetRect().Width();
  _maskSliderInitialPos = maskSlider->GetTransform().LocalPosition();
}

void GameSuccessPanel::On_UIOPen() {
  AWindowController::On_UIOPen();
  // Without this reset a second opening would ignore Continue.
  _isLeaving = false;
  // A star needs both a gain of at least 1 and a meta scene that can play its animation. The same
  // flag drives both containers, so exactly one of them is shown.
  const bool hasStar = LevelManager::LastWonLevelStarGain() >= 1 && MetaSceneManager::CanPlayStarAnimation();
  earningContainerWithMeta->SetActive(hasStar);
  earningContainerWithoutMeta->SetActive(!hasStar);
  const std::string gold = Engine::ToText(LevelManager::Instance()->CurrentLevel()->GetLevelEndingGoldAmount());
  goldAmountWithMeta->text = goldAmountWithoutMeta->text = gold;
  fireworks->Restart();
  AudioManager::Play(Game::Audio::AudioEnum::WellDoneSuccess);
  PlaySpineAnimation();
}

void GameSuccessPanel::PlaySpineAnimation() {
  skeleton->SetupPose();
  _trackEntry = skeleton->Play(initialAnimation);
  _trackEntry.OnComplete(this, [this](const Engine::SkeletonEntry&) { OnTrackOnComplete(); });
  skeleton->Advance(0);
  _isInitialTrackFinished = false;

  _maskSliderTween.Kill();
  // A replay would otherwise begin wherever the earlier tween had left the slider.
  maskSlider->GetTransform().SetLocalPosition(_maskSliderInitialPos);
  _maskSliderTween = Engine::Tweens::MoveLocalX(maskSlider, _maskSliderWidth, maskSliderDuration)
                         .SetDelay(maskSliderDelay)
                         .SetEase(Engine::Ease::Linear);
}

void GameSuccessPanel::OnTrackOnComplete() {
  // Done before the entry is replaced, since _trackEntry is the handle through which the listener
  // is removed.
  _trackEntry.RemoveListeners();
  _isInitialTrackFinished = true;
  _trackEntry = skeleton->Play(idleAnimation, true);
  skeleton->Advance(0);
}

void GameSuccessPanel::StopSpineAnimation() {
  // The listener is still attached only while the initial track runs. Setting the flag in the same
  // step makes a second stop skip the removal.
  if (!std::exchange(_isInitialTrackFinished, true)) _trackEntry.RemoveListeners();
  skeleton->ClearTrack();
  _maskSliderTween.Kill();
}

// Creating the next level and showing the menu would together hold up a frame for too long. What is queued runs before
// the next touch.
void GameSuccessPanel::HandleEvent_ContinueButtonClicked() {
  if (std::exchange(_isLeaving, true)) return;  // two touches in one frame
  // Stored while the panel is still open, as the queued GoToMenu closes it.
  MenuRewardsManager::MetaRewardBounds = metaRewardImage->GetRect().WorldBounds();
  if (MetaSceneManager::CanPlayStarAnimation()) Signals::Get<RequestInTransitionDelay>().Dispatch();
  Signals::Get<MenuShownAfterLevelFinished>().Dispatch(true);
  Engine::PostToMain(Action<>(this, &GameSuccessPanel::GoToMenu));
}

// The change to the menu closes the panel.
void GameSuccessPanel::GoToMenu() {
  Signals::Get<RequestChangeGameState>().Dispatch(GameState::Menu);
  HapticManager::FakeButtonClickRequested(ButtonClickType::ButtonClick);
  // The landing index moves on only from a cut scene; at another type of step it stays where it
  // is.
  if (MetaSceneLandingConfiguration::CurrentMetaSceneLandingStepType() == MetaSceneLandingStepType::CutScene)
    MetaSceneLandingConfiguration::IncrementIndex();
  StopSpineAnimation();
  TallymetricEventHelper::SendClickEvent(GameScreenNames::LevelSuccess, ClickButtonNames::Continue);
}
