#include "ui/level/end/GameSuccessPanel.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/level/LevelManager.h"
#include "engine/base/Random.h"
#include "engine/data/RegisterComponent.h"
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
  _maskSliderWidth = maskSlider->GetRect().Width();
  _maskSliderInitialPos = maskSlider->GetTransform().LocalPosition();
}

void GameSuccessPanel::OnStarted() {
  while (static_cast<int>(_fireworksSystemPool.size()) < fireworksPoolSize) AddNewItemToFireworksPool();
}

void GameSuccessPanel::On_UIOPen() {
  AWindowController::On_UIOPen();
  const bool hasStar = LevelManager::LastWonLevelStarGain() >= 1 && MetaSceneManager::CanPlayStarAnimation();
  earningContainerWithMeta->SetActive(hasStar);
  earningContainerWithoutMeta->SetActive(!hasStar);
  const std::string gold = Engine::ToText(LevelManager::Instance()->CurrentLevel()->GetLevelEndingGoldAmount());
  goldAmountWithMeta->text = goldAmountWithoutMeta->text = gold;
  _fireworks.Stop();
  _fireworks = StartRoutine(FireworksThread());
  AudioManager::Play(Game::Audio::AudioEnum::WellDoneSuccess);
  PlaySpineAnimation();
}

Engine::Task<> GameSuccessPanel::FireworksThread() {
  for (int position = 0; position < 3; ++position) {
    co_await Engine::Seconds(0.2f);
    FireFireworks(true, position);
  }
  co_await Engine::Seconds(initialFireDelay);
  while (true) {
    FireFireworks(false, 0);
    co_await Engine::Seconds(Engine::LooksRandom().Range(fireworksFireMinInterval, fireworksFireMaxInterval));
  }
}

void GameSuccessPanel::FireFireworks(bool explodeInstantly, int positionIndex) {
  FireworkSystem& firework = GetFireworkSystemFromPool();
  if (explodeInstantly)
    firework.FireworkExplosionInstant(positionIndex);
  else
    firework.Fire();
}

FireworkSystem& GameSuccessPanel::GetFireworkSystemFromPool() {
  for (const Ref<FireworkSystem>& firework : _fireworksSystemPool)
    if (!firework->IsActive()) return *firework;
  return AddNewItemToFireworksPool();
}

FireworkSystem& GameSuccessPanel::AddNewItemToFireworksPool() {
  Object& made = fireworksSystemTemplate->GetObject().CopyWith(fireworksSystemTransformParent.Get(), [&](Object& copy) {
    copy.SetName(Format("Fireworks_{}", _fireworksSystemPool.size()));
    copy.SetLayer(GetObject().Layer(), true);
    copy.SetActive(true);
  });
  FireworkSystem& firework = *made.Get<FireworkSystem>();
  firework.ResetFireworks();
  _fireworksSystemPool.push_back(firework);
  return firework;
}

void GameSuccessPanel::PlaySpineAnimation() {
  skeleton->SetupPose();
  _trackEntry = skeleton->Play(initialAnimation);
  _trackEntry.OnComplete(this, [this](const Engine::SkeletonEntry&) { OnTrackOnComplete(); });
  skeleton->Advance(0);
  _isInitialTrackFinished = false;

  _maskSliderTween.Kill();
  maskSlider->GetTransform().SetLocalPosition(_maskSliderInitialPos);
  _maskSliderTween = Engine::Tweens::MoveLocalX(maskSlider, _maskSliderWidth, maskSliderDuration)
                         .SetDelay(maskSliderDelay)
                         .SetEase(Engine::Ease::Linear);
}

void GameSuccessPanel::OnTrackOnComplete() {
  _trackEntry.RemoveListeners();
  _isInitialTrackFinished = true;
  _trackEntry = skeleton->Play(idleAnimation, true);
  skeleton->Advance(0);
}

void GameSuccessPanel::StopSpineAnimation() {
  if (!std::exchange(_isInitialTrackFinished, true)) _trackEntry.RemoveListeners();
  skeleton->ClearTrack();
  _maskSliderTween.Kill();
}

// The change to the menu closes the panel.
void GameSuccessPanel::HandleEvent_ContinueButtonClicked() {
  MenuRewardsManager::MetaRewardBounds = metaRewardImage->GetRect().WorldBounds();
  if (MetaSceneManager::CanPlayStarAnimation()) Signals::Get<RequestInTransitionDelay>().Dispatch();
  Signals::Get<MenuShownAfterLevelFinished>().Dispatch(true);
  Signals::Get<RequestChangeGameState>().Dispatch(GameState::Menu);
  HapticManager::FakeButtonClickRequested(ButtonClickType::ButtonClick);
  if (MetaSceneLandingConfiguration::CurrentMetaSceneLandingStepType() == MetaSceneLandingStepType::CutScene)
    MetaSceneLandingConfiguration::IncrementIndex();
  StopSpineAnimation();
  TallymetricEventHelper::SendClickEvent("level_success", "continue");
}
