/*
 * Decides what the home page shows and ties it to the game's signals. Opening the page, or new
 * user data while it is active, runs Refresh, which arranges the buttons, restarts the league
 * countdown and updates the double-rewards indicator. Many signals lead straight to
 * ArrangePlayButtons, which works the layout out anew from the managers' state and stores it
 * nowhere but in the active flags of the containers. ShownPlayButton reads those flags back, so
 * whatever depends on it must run after the arrangement. Other code reaches the page's parts
 * through static accessors that go by the single _instance.
 */
#include "ui/menu/home/MainMenuPanel.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/data/EnumWords.h"
#include "engine/objects/EverySecond.h"
#include "engine/tween/Tweens.h"
#include "events/progressive/ProgressiveEventBar.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "meta/rewards/DoubleRewardsSaveData.h"
#include "meta/rewards/floating/AFloatingRewardControllerBase.h"
#include "meta/scenes/MetaSceneManager.h"
#include "meta/scenes/MetaSceneRemoteSettings.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/util/TimeManager.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "ui/hud/CurrencyHudWidget.h"
#include "ui/menu/floating/MainMenuFloatingButtonController.h"
#include "ui/menu/home/MainMenuLeagueButton.h"
#include "ui/menu/home/MainMenuMetaButton.h"
#include "ui/menu/home/MainMenuPlayButton.h"
#include "ui/menu/pager/MenuTransitions.h"

ENGINE_COMPONENT(MainMenuPanel);

namespace {

// Both in seconds. The skip button can be tapped once the two have passed, 1.5 + 0.5 = 2 seconds
// after it appears.
constexpr float ReplaySkipDelay = 1.5f, ReplaySkipGrowSeconds = 0.5f;

// The two forced meta cases are tested first and win over everything else, because the player must
// then reach the normal meta button. Otherwise the league layout is used when the leaderboard
// popup is due, or when the player is in the league and has already entered its meta scene. Being
// in the league is not enough by itself.
bool UsesLeagueLayout(MetaSceneManager& scenes) {
  if (scenes.ShouldForceMetaButtonInEndlessLeague() || scenes.ShouldForceMetaUpgradeBeforeEndlessLeague()) return false;
  return EndlessLeagueManager::ShouldForceShowEndlessLeagueLeaderboardPopup() ||
         (EndlessLeagueManager::IsInEndlessLeague() && EndlessLeagueSaveData::IsEndlessLeagueMetaSceneEntered);
}

}  // namespace

Object* MainMenuPanel::MetaSceneSpineControllersParentTransform() {
  return _instance ? _instance->metaSceneSpineControllersParent.Get() : nullptr;
}

Object* MainMenuPanel::EndlessLeagueMetaSceneSpineControllersParentTransform() {
  return _instance ? _instance->endlessLeagueMetaSceneSpineControllersParent.Get() : nullptr;
}

Object* MainMenuPanel::MetaSceneBgFxOverlayTransform() {
  return _instance ? _instance->metaSceneBgFxOverlayContainer.Get() : nullptr;
}

Engine::Image* MainMenuPanel::MetaSceneBgImage() { return _instance ? _instance->metaSceneBgImage.Get() : nullptr; }

Object* MainMenuPanel::MetaSceneButtonRectTransform() {
  return _instance ? &_instance->metaButtonContainer->GetObject() : nullptr;
}

// The sign belongs to the meta button, so both metaButtonContainer and the page must be there
// before it can be read.
Object* MainMenuPanel::MetaSceneExclamationRectTransform() {
  return _instance ? _instance->metaButtonContainer->metaExclamationSignGo.Get() : nullptr;
}

Object* MainMenuPanel::SinglePlayButtonContainerRectTransform() {
  return _instance ? &_instance->singlePlayButtonContainer->GetObject() : nullptr;
}

Object* MainMenuPanel::PlayButtonContainerRectTransform() {
  return _instance ? &_instance->playButtonContainer->GetObject() : nullptr;
}

Object* MainMenuPanel::MetaProgressBarFxTransform() {
  return _instance ? _instance->metaButtonContainer->metaProgressBarFxTransform.Get() : nullptr;
}

// ArrangePlayButtons leaves either the single button or the group switched on, so the league
// button is the answer only while neither flag is set. In the league layout the result is still
// the smaller play button, since the group is on.
Object* MainMenuPanel::GetActivePlayButton() {
  if (!_instance) return nullptr;
  const MainMenuPlayButton* shown = _instance->ShownPlayButton();
  return shown ? &shown->GetObject() : &_instance->endlessLeagueButtonContainer->GetObject();
}

Object* MainMenuPanel::GetDoubleBoosterMenuItem() {
  const DoubleBoostMenuItemAnimator* animator = GetDoubleBoostMenuItemAnimator();
  return animator ? &animator->GetObject() : nullptr;
}

// Gives the animator of whichever play button is shown, so the result can change with each
// arrangement and should not be kept for long.
DoubleBoostMenuItemAnimator* MainMenuPanel::GetDoubleBoostMenuItemAnimator() {
  const MainMenuPlayButton* shown = _instance ? _instance->ShownPlayButton() : nullptr;
  return shown ? shown->doubleBoostMenuItem.Get() : nullptr;
}

Object* MainMenuPanel::GetGoldIconTransform() {
  return _instance ? &_instance->currencyHudWidget->GetGoldImageTransform() : nullptr;
}

Object* MainMenuPanel::GetStarIconTransform() {
  return _instance ? &_instance->currencyHudWidget->starImage->GetObject() : nullptr;
}

Object* MainMenuPanel::GetHealthIconTransform() {
  return _instance ? &_instance->currencyHudWidget->healthImage->GetObject() : nullptr;
}

AEventButton* MainMenuPanel::GetEventButton(KnotwellEventType type) {
  return _instance ? _instance->mainMenuFloatingButtonController->GetEventButton(type) : nullptr;
}

// The search goes by type through the controllers' own lookup and does not use _instance. A type
// without a controller is logged and gives null, so callers have to test the result.
AFloatingRewardControllerBase* MainMenuPanel::GetFloatingRewardController(Game::MenuRewards::MenuRewardsType type) {
  AFloatingRewardControllerBase* controller = AFloatingRewardControllerBase::Find(type);
  if (!controller) Log::Error("Unhandled case for {0} in GetFloatingRewardController method!", Engine::EnumName(type));
  return controller;
}

ProgressiveEventBar* MainMenuPanel::GetProgressiveEventBar() {
  if (!_instance) return nullptr;
  // Looked up on each call and not stored, so a bar added to the top bar later is still found.
  // Null means there is none, which Refresh allows for.
  return _instance->mainMenuFloatingButtonController->topBar->GetInChildren<ProgressiveEventBar>(true);
}

void MainMenuPanel::OnCreated() {
  // The first page keeps the role. A second one destroys itself and returns before it adds
  // floating elements or runs the base class's setup.
  if (_instance) return GetObject().Destroy();
  _instance = this;
  mainMenuFloatingButtonController->AddRegisteredElements();
  AMainMenuPanelController::OnCreated();
}

void MainMenuPanel::AddListeners() {
  AMainMenuPanelController::AddListeners();
  menuOptionsButton->Clicked.Add(this, [] {
    Signals::Get<RequestMenuOptionsPopup>().Dispatch();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::Options);
  });
  metaSceneReplaySkipButton->Clicked.Add(this, [] { Signals::Get<MetaSceneReplaySkipButtonClicked>().Dispatch(); });

  // One handler serves all the signals that can change the layout. It recomputes everything from
  // current state, so the signals may come in any order or more than once.
  const Action<> arrange(this, &MainMenuPanel::ArrangePlayButtons);
  Signals::Get<EndlessLeagueDataFetched>().AddListener(arrange);
  Signals::Get<LevelCreated>().AddListener(arrange);
  Signals::Get<RequestArrangeMainMenuPlayButtons>().AddListener(arrange);
  Signals::Get<RequestSwitchToNormalMetaScenesFromEndlessMetaScene>().AddListener(arrange);
  Signals::Get<MetaSceneInitialLoadingCompleted>().AddListener(arrange);  // the meta button waits for the first scene
  Signals::Get<LanguageChangedSignal>().AddListener(arrange);
  Signals::Get<EndlessLeagueFinished>().AddListener(this, [arrange] {
    // The handler goes along with the fetch and is also called at once, so the buttons change now
    // without waiting for the leaderboard.
    MainMenuLeagueButton::FetchLeaderboard(arrange);
    arrange();
  });
  Signals::Get<MetaSceneIndexChanged>().AddListener(this, [this] {
    // The chapter is changed on the button first, and the arrangement then decides whether that
    // button is visible at all.
    metaButtonContainer->ShowNewChapter();
    ArrangePlayButtons();
  });

  // The caller's onComplete is handed on to the transition, so whoever asked for the animation can
  // wait for its end.
  Signals::Get<RequestMainMenuOpenAnimation>().AddListener(
      this, [this](const Action<>& onComplete) { mainMenuPanelInTransition->Animate(GetTransform(), onComplete); });
  Signals::Get<RequestMainMenuCloseAnimation>().AddListener(this, [this](const Action<>& onComplete) {
    mainMenuFloatingButtonController->FoldColumns();  // a second column would stay in the picture
    mainMenuPanelOutTransition->Animate(GetTransform(), onComplete);
  });
  // The same end state as the animated close, but without a callback: the page is already in its
  // final place when Dispatch returns.
  Signals::Get<RequestInstantMainMenuCloseAnimation>().AddListener(this, [this] {
    mainMenuFloatingButtonController->FoldColumns();
    mainMenuPanelOutTransition->AnimateToEndInstant();
  });

  Signals::Get<RequestArrangeDoubleBoostIndicator>().AddListener(this, &MainMenuPanel::ArrangeDoubleBoostIndicator);
  Signals::Get<RequestUpdateDoubleBoost>().AddListener(this, &MainMenuPanel::UpdateDoubleBoostTimer);
  Signals::Get<RequestChangeVisibilityMetaSceneReplaySkipButton>().AddListener(this,
                                                                               &MainMenuPanel::ShowReplaySkipButton);
  Signals::Get<UserDataUpdatedByBackend>().AddListener(this, [this] {
    // A page that is not active can skip this, because On_UIOPen refreshes it anyway.
    if (GetObject().IsActive()) Refresh();
  });
}

void MainMenuPanel::On_UIOPen() {
  AMainMenuPanelController::On_UIOPen();
  Refresh();
}

// The countdown is not needed while the page is closed. The next opening starts it again through
// Refresh.
void MainMenuPanel::On_UIClose() { _leagueTimer.Stop(); }

void MainMenuPanel::OnDisabled() {
  // The currency bar is tested first, and OnMenuHidden goes out whether or not the bar exists.
  if (currencyHudWidget) currencyHudWidget->Hide();
  Signals::Get<OnMenuHidden>().Dispatch();
}

void MainMenuPanel::OnMainMenuSelectedIndexChanged(bool withNavigationButton) {
  SendSelectionEvent(ClickButtonNames::MainMenu, withNavigationButton);
}

void MainMenuPanel::Refresh() {
  // Without the remote config nothing on the page is touched, and it stays as it was until a later
  // opening or user data update calls Refresh again.
  if (!MarketingSDK::RemoteConfig().IsLoadingCompleted()) return;
  menuOptionsButton->GetObject().SetActive(true);
  endlessLeagueButtonContainer->OnMenuOpened();
  ArrangePlayButtons();
  if (ProgressiveEventBar* bar = GetProgressiveEventBar()) bar->OnMenuShown();
  // ArrangePlayButtons restarts the countdown only in some league states; this covers the others.
  // Restarting twice does no harm, since each start stops the one before.
  RestartLeagueTimer();
  // Has to follow ArrangePlayButtons, whose active flags tell which play button should carry the
  // indicator.
  ArrangeDoubleBoostIndicator();
  mainMenuFloatingButtonController->MainMenuPanelOnUIOpen();
  currencyHudWidget->Show();
}

// Sets the text of both play buttons and then chooses the layout through active flags. With the
// meta option None outside the league, the single button stands alone. In all other cases the
// group is on, with the small play button and at most one of the meta and league buttons beside
// it.
void MainMenuPanel::ArrangePlayButtons() {
  // The layout depends on scene progress, so nothing is changed until the scene manager exists.
  if (!MetaSceneManager::Instance()) return;
  MetaSceneManager& scenes = *MetaSceneManager::Instance();
  const bool isLeague = UsesLeagueLayout(scenes);
  // Both buttons get their text, also the hidden one, so a change of layout cannot bring up an old
  // level.
  singlePlayButtonContainer->ShowLevel(isLeague);
  playButtonContainer->ShowLevel(isLeague);
  metaButtonContainer->ArrangeExclamationSign();

  const bool isSingle = !isLeague && MetaSceneRemoteSettings::GetMetaOption() == MetaOptions::None;
  // In the league the meta button comes back only to open the next chapter.
  const bool showsMeta =
      isLeague ? !scenes.AreaAllScenesCompleted() && scenes.IsSceneCompleted() : scenes.IsInitialSceneFetchSuccess();
  singlePlayButtonContainer->GetObject().SetActive(isSingle);
  multipleButtonContainer->SetActive(!isSingle);
  // Example in the league: with the current scene completed and others in the area still open, the
  // meta button shows and the league button is off. Once the whole area is completed, or while the
  // current scene is unfinished, it is the other way round. Outside the league the meta button
  // appears when the first scenes have been fetched, and the league button stays off.
  metaButtonContainer->GetObject().SetActive(showsMeta);
  endlessLeagueButtonContainer->GetObject().SetActive(isLeague && !showsMeta);
  if (!isLeague) return;
  endlessLeagueButtonContainer->ShowRank();
  // The league layout can also come from a popup that is due, without either of these states. The
  // countdown is then left as it is.
  if (EndlessLeagueManager::IsWaitingForResults() || EndlessLeagueManager::IsInEndlessLeague()) RestartLeagueTimer();
}

// The group is tested first and stands for its play button. Null means that neither layout is
// switched on, so callers must allow for it.
MainMenuPlayButton* MainMenuPanel::ShownPlayButton() const {
  if (multipleButtonContainer->IsSetActive()) return playButtonContainer.Get();
  return singlePlayButtonContainer->GetObject().IsSetActive() ? singlePlayButtonContainer.Get() : nullptr;
}

void MainMenuPanel::RestartLeagueTimer() {
  // Stopping first keeps a single countdown running however often this is called. On an inactive
  // page it only stops.
  _leagueTimer.Stop();
  if (GetObject().IsActive()) _leagueTimer = StartRoutine(RunLeagueTimer());
}

Engine::Task<> MainMenuPanel::RunLeagueTimer() {
  // A step can fetch the league, whose answer restarts this routine; by then it must be known by its handle.
  co_await Engine::NextFrame();
  co_await Engine::EverySecond([this] { endlessLeagueButtonContainer->UpdateRemainingTime(); }, 0);
}

void MainMenuPanel::ArrangeDoubleBoostIndicator() {
  MainMenuPlayButton* shown = ShownPlayButton();
  if (!GetObject().IsSetActive() || !shown) return;
  // While the reward animation is still to come the indicator stays hidden, so that it does not
  // appear ahead of it. Someone has to send RequestArrangeDoubleBoostIndicator afterwards to bring
  // it up.
  shown->ShowDoubleBoost(DoubleRewardsManager::IsDoubleRewardsActive() && !DoubleRewardsManager::WillShowAnimation());
  UpdateDoubleBoostTimer();  // or the timer would be blank until its next tick
}

// With more than one second left, this writes the time on the shown button but does not make a
// hidden indicator visible. Otherwise it hides the indicator, and only ArrangeDoubleBoostIndicator
// can bring it back. Example: 90 seconds left updates the text; exactly 1 second left hides the
// indicator.
void MainMenuPanel::UpdateDoubleBoostTimer() {
  if (!GetObject().IsActive()) return;
  const bool isActive = DoubleRewardsManager::IsDoubleRewardsActive();
  const auto remaining = DoubleRewardsSaveData::DoubleRewardsDateTime() - TimeManager::GetUtcTime();
  if (isActive && remaining > std::chrono::seconds(1)) {
    if (MainMenuPlayButton* shown = ShownPlayButton()) shown->ShowDoubleBoostTime(remaining);
    return;
  }
  // Both buttons are handled, because the layout may have changed since the indicator was switched
  // on.
  for (const Ref<MainMenuPlayButton>& button : {singlePlayButtonContainer, playButtonContainer}) {
    button->ShowDoubleBoost(false);
    // The text is cleared once the reward has ended. In its last second, while it still counts as
    // active, the indicator is hidden but the text stays.
    if (!isActive) button->doubleBoostTimerText->text.clear();
  }
}

void MainMenuPanel::ShowReplaySkipButton(bool isShown) {
  // An earlier reveal must end here, or its callbacks could show the text or enable the button in
  // the middle of the new wait.
  _replaySkipReveal.Kill();
  metaSceneReplaySkipButton->GetObject().SetActive(isShown);
  if (!isShown) return;
  // The button's object is active at once but does not react. The text appears after 1.5 seconds
  // and grows from nothing for 0.5, and only then do taps count.
  metaSceneReplaySkipButton->interactable = false;
  metaSceneReplaySkipButtonTextTransform->SetActive(false);
  _replaySkipReveal = Engine::Tweens::Scale(*metaSceneReplaySkipButtonTextTransform, 1, ReplaySkipGrowSeconds)
                          .From(Vec3())
                          .SetEase(Engine::Ease::OutCirc)
                          .SetDelay(ReplaySkipDelay)
                          .OnStart(this, [this] { metaSceneReplaySkipButtonTextTransform->SetActive(true); })
                          .OnComplete(this, [this] { metaSceneReplaySkipButton->interactable = true; });
}
