/*
 * Shows how far the current scene's tasks are done and picks what a click leads to: the tasks, the
 * next chapter or a notice that more is to come. UpdateMetaProgress is the centre, as signals and
 * ShowNewChapter both go through it to redraw the button from the saved task list and the scene
 * manager. The pulse and its particles are separate state, changed only by SetNextChapterPulse.
 */
#include "ui/menu/home/MainMenuMetaButton.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/utils/Looks.h"
#include "meta/scenes/MetaSceneLandingConfiguration.h"
#include "meta/scenes/MetaSceneManager.h"
#include "meta/scenes/MetaSceneSaveData.h"
#include "meta/scenes/screens/MetaSceneTaskPopupProperties.h"
#include "player/GlobalSaveData.h"
#include "ui/widgets/images/ImageExtensions.h"

ENGINE_COMPONENT(MainMenuMetaButton);

namespace {

constexpr float ProgressTextDelay = 0.25f, ProgressFillSeconds = 0.5f;

// Popup request and click event stay together here, so that a click which has to wait for loading
// is reported only when the popup is really requested.
void RequestNextChapterPopup(bool isNextSceneReady) {
  Signals::Get<RequestMetaSceneUnlockNextChapterPopup>().Dispatch(isNextSceneReady);
  TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::MetaNextChapter);
}

}  // namespace

void MainMenuMetaButton::OnCreated() {
  metaButton->Clicked.Add(this, &MainMenuMetaButton::OnClicked);
  Signals::Get<MetaSceneInitialLoadingCompleted>().AddListener(this, [this] { UpdateMetaProgress(false); });
  Signals::Get<MetaSceneResetted>().AddListener(this, [this] {
    // Redrawing the progress does not touch the pulse, so a reset has to stop it explicitly.
    SetNextChapterPulse(false);
    UpdateMetaProgress(false);
  });
  Signals::Get<RequestMainMenuPanelMetaSceneProgress>().AddListener(this, &MainMenuMetaButton::UpdateMetaProgress);
  Signals::Get<RequestChangeMetaNextChapterParticleDisplayState>().AddListener(
      this, &MainMenuMetaButton::SetNextChapterPulse);
}

// While the button offers the next chapter, the sign stands for that offer and not for a task.
void MainMenuMetaButton::ArrangeExclamationSign() {
  MetaSceneManager& scenes = *MetaSceneManager::Instance();
  // For a task, the sign lights as soon as the stars reach the minimum: with a minimum of 2, a
  // player with 2 stars sees it.
  metaExclamationSignGo->SetActive(metaNextChapterContainer->IsSetActive()
                                       ? !scenes.AreaAllScenesCompleted()
                                       : GlobalSaveData::PlayerStar() >= scenes.GetMinimumStarToCompleteATask());
}

void MainMenuMetaButton::UpdateMetaProgress(bool shouldAnimate, const Action<>& onComplete) {
  MetaSceneManager& scenes = *MetaSceneManager::Instance();
  const int completed = static_cast<int>(MetaSceneSaveData::_completedTaskIds.size());
  const int total = scenes.GetCurrentMetaSceneTaskCount();
  // With 3 of 4 tasks done the fill is 0.75 and the text "3/4". A scene without tasks gives 0
  // instead of a division by zero.
  const float fill = total > 0 ? static_cast<float>(completed) / static_cast<float>(total) : 0;
  // The numbers are captured by value, so the delayed text shows the state at the time of this
  // call.
  const Action<> writeText(this,
                           [this, completed, total] { metaProgressText->text = Format("{}/{}", completed, total); });
  if (shouldAnimate) {
    // The text changes after 0.25 seconds, halfway through the 0.5 second fill.
    Game::Common::Utils::DelayedCall(ProgressTextDelay, writeText);
    Game::Common::DOFillAmount(*metaProgressBarImage, fill, ProgressFillSeconds).OnComplete(onComplete);
  } else {
    metaProgressBarImage->SetFillAmount(fill);
    writeText();
  }
  metaCurrentSceneLevelText->text =
      Format("{} {}", metaSceneNameLocalization.Text(), MetaSceneSaveData::GetMetaSceneLevel());

  // An animated update keeps the progress bar visible even when the last task has just completed
  // the scene, so that the player sees it fill. The offer of the next chapter appears with a later
  // update that does not animate.
  const bool showsNextChapter = scenes.IsSceneCompleted() && !shouldAnimate;
  metaButtonInsideContainerGo->SetActive(!showsNextChapter);
  metaNextChapterContainer->SetActive(showsNextChapter);
  metaButton->GetObject().Get<Engine::Image>()->sprite =
      scenes.AreaAllScenesCompleted() ? comingSoonButtonSprite : buttonSprite;
  metaNextChapterText->text =
      (scenes.AreaAllScenesCompleted() ? metaNextChapterComingSoonLocalizedString : metaNextChapterLocalizedString)
          .Text();
  metaExclamationSignText->GetObject().SetActive(!showsNextChapter);
  metaExclamationExclamationText->GetObject().SetActive(showsNextChapter);
  // This must come after the containers are switched, because it reads whether the next chapter
  // container is active.
  ArrangeExclamationSign();
}

void MainMenuMetaButton::ShowNewChapter() {
  UpdateMetaProgress(false);
  newChapterTransitionFxContainerGo->SetActive(true);
  newChapterTransitionFx->Play();
  // The last particle can appear at the end of the duration and then live its full lifetime, so
  // both are added: 2 seconds and 1 second keep the container on for 3.
  Game::Common::Utils::DelayedCall(
      newChapterTransitionFx->LongestDuration() + newChapterTransitionFx->LongestLifetime(),
      {this, [this] { newChapterTransitionFxContainerGo->SetActive(false); }});
}

void MainMenuMetaButton::SetNextChapterPulse(bool isOn) {
  metaNextChapterParticleContainer->SetActive(isOn && GetObject().IsSetActive());
  // The old pulse is ended before the scale is reset, as it would otherwise go on changing it, and
  // a second one would run beside it.
  _pulse.Kill();
  GetTransform().SetLocalScale(1);
  if (isOn)
    _pulse = Engine::Tweens::Scale(GetObject(), metaButtonIdleTweeningScale, metaButtonIdleTweeningDuration)
                 .SetEase(Engine::Ease::InOutSine)
                 .SetLoops(-1, Engine::LoopType::Yoyo);
}

void MainMenuMetaButton::OnClicked() {
  MetaSceneManager& scenes = *MetaSceneManager::Instance();
  // This is tested first, so a fully completed area leads to the notice whatever the state of the
  // current scene.
  if (scenes.AreaAllScenesCompleted()) {
    ShowInfoDialog(metaNextChapterComingSoonWarningLocalizedString.Text());
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::MetaPopupComingSoon);
  } else if (!scenes.IsSceneCompleted()) {
    const bool forceBuy =
        MetaSceneLandingConfiguration::CurrentMetaSceneLandingStepType() == MetaSceneLandingStepType::ForceBuyMetaStep1;
    Signals::Get<ShowMetaSceneTaskPopupRequested>().Dispatch(
        std::make_shared<MetaSceneTaskPopupProperties>(forceBuy, -1));
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::MetaPopup);
  } else if (scenes.IsNextMetaSceneReady()) {
    RequestNextChapterPopup(true);
  } else {
    // The next scene is not ready yet, so the popup waits for OnNextSceneLoaded.
    scenes.TryLoadingNextMetaScene(true, {this, &MainMenuMetaButton::OnNextSceneLoaded});
  }
}

void MainMenuMetaButton::OnNextSceneLoaded(bool success) {
  if (!success) Log::Error("Loading Next MetaScene is failed !");
  // A failed load still opens the popup, with false for its readiness. If the game has left the
  // menu by the time loading ends, nothing is opened.
  if (GameStatus::CurrentGameState == GameState::Menu) RequestNextChapterPopup(success);
}
