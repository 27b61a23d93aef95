/*
 * Connects the gold, star and health displays to the signals of the game. Gold and stars each go
 * through an AmountCounter, while health keeps its own queue of snapshots. In history mode a
 * change is only stored, and a later update signal shows it, so that the display can move together
 * with a reward animation. The labels are bound before the listeners are added, because the
 * handlers write to them. Going from the menu into a level drops what is queued and shows the
 * present amounts.
 */
#include "ui/hud/CurrencyHudWidget.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/draw/Screen.h"
#include "foundation/delayed/MicroDelayedCall.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "foundation/utils/DisplayTexts.h"
#include "foundation/utils/Texts.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "meta/rewards/PlayerHealthRemoteConfigs.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "meta/rewards/items/MenuParticleManager.h"
#include "meta/scenes/MetaSceneLandingConfiguration.h"
#include "meta/scenes/MetaSceneManager.h"
#include "meta/scenes/MetaSceneRemoteSettings.h"
#include "meta/scenes/screens/MetaSceneTaskPopupProperties.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "social/teams/TeamManager.h"
#include "store/purchases/StorePopupProps.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/menu/home/MainMenuMetaButton.h"
#include "ui/menu/home/MainMenuPanel.h"

ENGINE_COMPONENT(CurrencyHudWidget);

namespace {

constexpr float HealthFontSize = 34, LongHealthTimeFontSize = 25;

// The three values are read together, so a queued snapshot later shows the health and times of the
// moment it was taken.
Game::PlayerHealth::PlayerHealthDataContainer CurrentHealth() {
  return {PlayerHealthSaveData::PlayerHealth(), PlayerHealthManager::RemainingTime(),
          PlayerHealthManager::UnlimitedRemainingTime()};
}

// Health above the configured maximum counts as full too.
bool IsHealthFull(int health) { return health >= PlayerHealthRemoteConfigs::GetMaxPlayerHealth(); }

}  // namespace

void CurrencyHudWidget::OnCreated() {
  _gold.Bind(goldAmount);
  _stars.Bind(starAmount);
  // The template is the first star of the pool, so a request for one star needs no copy.
  _metaStarForUseAnimations.push_back(useAnimationStartImageTemplate);
  ListenToGold();
  ListenToStars();
  ListenToHealth();
  Signals::Get<GameStateChanged>().AddListener(this, &CurrencyHudWidget::OnGameStateChanged);
  // A canvas that is raised above the popups is outside the frame's input block.
  Signals::Get<UIFrameInputBlocked>().AddListener(this, [this](bool takesInput) {
    graphicRaycaster->takesTouches = goldContainerCanvas->takesTouches = starContainerCanvas->takesTouches = takesInput;
  });
  // A new screen shape moves the icons, and rewards would otherwise fly to their old places.
  Engine::Screen::Current().Changed.Add(this, &CurrencyHudWidget::PublishIconPositions);
  MarketingSDK::RemoteConfig().ListenToLoadingCompleted({this, &CurrencyHudWidget::OnLoadingCompleted});
}

void CurrencyHudWidget::ListenToGold() {
  goldButton->Clicked.Add(this, [] {
    Signals::Get<RequestShowStorePopup>().Dispatch(
        std::make_shared<StorePopupProps>(true, true, Action<>(), GameScreenNames::CurrencyHudWidget));
  });
  Signals::Get<RequestPlayGoldHudParticle>().AddListener(this, [this] { PlayBurst(*goldImageRT); });
  // The given duration replaces the one that depends on the size of the change, and no burst is
  // played here.
  Signals::Get<UpdateGoldWidgetWithDuration>().AddListener(this, [this](float seconds) { _gold.Step(seconds); });
  Signals::Get<UpdateGoldWidget>().AddListener(this, &CurrencyHudWidget::UpdateGoldHudWidget);
  // In history mode the amount just joins the queue and waits for an update signal. Otherwise it
  // is shown at once.
  Signals::Get<PlayerGoldChanged>().AddListener(this, [this] {
    if (!_gold.QueueChange()) UpdateGoldHudWidget();
  });
  Signals::Get<RequestGoldWidgetUseHistory>().AddListener(this, [this] { _gold.UseHistory(); });
  Signals::Get<ResetGoldHistory>().AddListener(this, [this] { _gold.ResetHistory(); });
  // It flies into the counter with the level's other gold, before what an event has paid for the win.
  Signals::Get<WonLevelYieldedMoreGold>().AddListener(this, [this] { _gold.MergeLastChangeIntoFirst(); });
  Signals::Get<ForceUpdateGoldWidgetGoldAmount>().AddListener(this, &CurrencyHudWidget::ForceUpdateGoldAmount);
  Signals::Get<CurrencyHudGoldChangeOverridingStateRequested>().AddListener(goldContainerCanvas.Get(),
                                                                            &Engine::Canvas::SetOverridesSorting);
}

void CurrencyHudWidget::ListenToStars() {
  starButton->Clicked.Add(this, &CurrencyHudWidget::OnStarButtonClicked);
  Signals::Get<RequestPlayStarHudParticle>().AddListener(this, [this] { PlayBurst(starImage->GetObject()); });
  Signals::Get<UpdateStarWidget>().AddListener(this, &CurrencyHudWidget::UpdateStarHudWidget);
  Signals::Get<PlayerStarChanged>().AddListener(this, [this] {
    if (!_stars.QueueChange()) UpdateStarHudWidget();
  });
  Signals::Get<RequestStarWidgetUseHistory>().AddListener(this, [this] { _stars.UseHistory(); });
  Signals::Get<ResetStarHistory>().AddListener(this, [this] { _stars.ResetHistory(); });
  Signals::Get<CurrencyHudStarChangeOverridingStateRequested>().AddListener(starContainerCanvas.Get(),
                                                                            &Engine::Canvas::SetOverridesSorting);
  Signals::Get<CurrencyHudStarPlayUseAnimationRequested>().AddListener(this, &CurrencyHudWidget::PlayStarUseAnimation);
}

void CurrencyHudWidget::ListenToHealth() {
  healthButton->Clicked.Add(this, &CurrencyHudWidget::OnHealthButtonClicked);
  Signals::Get<RequestPlayHealthHudParticle>().AddListener(this, [this] { PlayBurst(healthImage->GetObject()); });
  Signals::Get<UpdateHealthWidget>().AddListener(this, &CurrencyHudWidget::UpdateHealth);
  // The leading colons name the signal. Without them the name would mean this class's own method.
  Signals::Get<::ResetHealthHistory>().AddListener(this, &CurrencyHudWidget::ResetHealthHistory);
  Signals::Get<RequestHealthWidgetUseHistory>().AddListener(this, [this] { _useHealthHistory = true; });
  // Nothing is drawn here. A queued snapshot waits for UpdateHealthWidget, and outside history
  // mode the increase appears with the next UpdateHealth.
  Signals::Get<PlayerUnlimitedHealthIncreased>().AddListener(this, [this] {
    if (GetObject().IsActive() && isHealthDisplayed && _useHealthHistory)
      _playerHealthChangeHistory.push_back(CurrentHealth());
  });
  // UpdateHealth takes a snapshot off the queue, so a tick of the timer in history mode would show
  // a reward before its turn.
  Signals::Get<PlayerHealthChangedByTimer>().AddListener(this, [this] {
    if (isHealthDisplayed && !_useHealthHistory) UpdateHealth();
  });
  Signals::Get<TeamFreeLiveDataUpdated>().AddListener(this, [this] {
    if (isHealthDisplayed) UpdateTeamBadge();
  });
  // Of the health texts only the one for full health is translated. The test matches the case in
  // which ShowHealth writes it.
  Signals::Get<LanguageChangedSignal>().AddListener(this, [this] {
    const HealthSnapshot now = CurrentHealth();
    if (isHealthDisplayed && now.UnlimitedRemainingTime < 1 && IsHealthFull(now.health)) ShowHealthIsFull();
  });
}

// Starts from the amounts that were last shown, not the saved ones, so that a change made in the
// meantime can still be counted up.
void CurrencyHudWidget::Show() {
  _gold.ShowLastAmount();
  _stars.ShowLastAmount();
  // In history mode the health is left as it was, because UpdateHealth would use up the first
  // queued snapshot.
  if (!isHealthDisplayed)
    healthButton->GetObject().SetActive(false);
  else if (!_useHealthHistory)
    UpdateHealth();
  // Activated last, when the texts are already in place.
  GetObject().SetActive(true);
}

void CurrencyHudWidget::Hide() {
  MicroDelayedCall::FinishGroupInstantly(DelayedCallGroup());
  GetObject().SetActive(false);
}

// Whether there are stars at all depends on the remote settings, so the star container is decided
// here and not in OnCreated.
void CurrencyHudWidget::OnLoadingCompleted() {
  const bool hasStars = MetaSceneRemoteSettings::GetMetaOption() == MetaOptions::Full;
  _gold.ShowSavedAmount();
  if (hasStars) _stars.ShowSavedAmount();
  starContainerGo->SetActive(hasStars);
  PublishIconPositions();
}

// The positions are those of a centred page, wherever the pager is when the window changes its shape.
void CurrencyHudWidget::PublishIconPositions() const {
  const UIScreen* page = GetObject().GetInParents<UIScreen>();
  // MenuRewardsManager holds a single set of positions, so only the reference widget may write
  // them. Without a page or a frame there is nothing to measure the shift from.
  if (!useAsMenuRewardsAnimationReference || !page || !UIFrameHelper::UIFrame) return;
  // If the canvas is at x 0 and the page is scrolled to -10, the shift is 10, and an icon at -7 is
  // published at 3.
  const Vec3 shift = UIFrameHelper::UIFrame->MainCanvas().GetTransform().Position() - page->GetTransform().Position();
  MenuRewardsManager::GoldImagePos = goldImageRT->GetTransform().Position() + shift;
  MenuRewardsManager::StarImagePos = starImage->GetTransform().Position() + shift;
  MenuRewardsManager::HealthImagePos = healthImage->GetTransform().Position() + shift;
}

void CurrencyHudWidget::OnGameStateChanged(GameState before, GameState now) {
  if (before != GameState::Menu || now != GameState::Gameplay) return;
  // The histories go first. With amounts still queued, the updates below would show the next
  // queued step instead of the present state.
  _gold.ResetHistory();
  _stars.ResetHistory();
  ResetHealthHistory();
  UpdateGoldHudWidget();
  UpdateStarHudWidget();
  UpdateHealth();
}

// Signals also arrive while the widget is hidden, so the check is made here for all icons.
void CurrencyHudWidget::PlayBurst(Object& icon) const {
  if (GetObject().IsActive())
    MenuParticleManager::PlayParticleAtPosition(MenuParticleType::Star_Burst_Small, icon, -1, {}, DelayedCallGroup());
}

// The burst belongs to a count upwards. With 3 shown, a saved 5 counts and bursts, while a saved 1
// is written without a burst.
void CurrencyHudWidget::UpdateStarHudWidget() {
  if (_stars.Step()) PlayBurst(starImage->GetObject());
}

// Chooses by what the player can afford. While tasks are available and the cheapest costs 3 stars,
// 4 stars lead to the task popup and 2 to the popup about missing stars.
void CurrencyHudWidget::OnStarButtonClicked() {
  // The task popup raises the counter to show it. A tap there would stack a second popup on the first.
  if (starContainerCanvas->OverridesSorting()) return;
  using Step = MetaSceneLandingStepType;
  const Step step = MetaSceneLandingConfiguration::CurrentMetaSceneLandingStepType();
  if (step == Step::ForceBuyMetaStep1 || step == Step::ForcePressLevel1 || step == Step::ForcePressLevel2) return;
  MetaSceneManager& scenes = *MetaSceneManager::Instance();
  // Enough stars in a completed area, or before the scenes are fetched, fall through to the next
  // branch. It repeats the star test so that the player is not told that stars are missing.
  if (!scenes.AreaAllScenesCompleted() && GlobalSaveData::PlayerStar() >= scenes.GetMinimumStarToCompleteATask() &&
      scenes.IsInitialSceneFetchSuccess()) {
    Signals::Get<ShowMetaSceneTaskPopupRequested>().Dispatch(std::make_shared<MetaSceneTaskPopupProperties>(false, -1));
    TallymetricEventHelper::SendClickEvent(GameScreenNames::CurrencyHudWidget, ClickButtonNames::MetaPopup);
  } else if (scenes.GetAvailableTasks().empty() ||
             GlobalSaveData::PlayerStar() >= scenes.GetMinimumStarToCompleteATask()) {
    // More stars would not help. The home page's button leads to the next place, if there is one.
    const MainMenuPanel* home = MainMenuPanel::Instance();
    // Without a home page or with its button hidden, the tap does nothing.
    if (home && home->metaButtonContainer->GetObject().IsActive()) home->metaButtonContainer->metaButton->Click();
  } else {
    Signals::Get<ShowMetaSceneNotEnoughStarPopupRequested>().Dispatch();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::CurrencyHudWidget, ClickButtonNames::NotEnoughStar);
  }
}

void CurrencyHudWidget::ResetHealthHistory() {
  _playerHealthChangeHistory.clear();
  _useHealthHistory = false;
}

// Shows one snapshot per call, the oldest first. With two queued, the first call stays in history
// mode and the second ends it. A call in history mode with an empty queue shows the present health
// and ends the mode too.
void CurrencyHudWidget::UpdateHealth() {
  UpdateTeamBadge();
  const bool isQueued = _useHealthHistory && !_playerHealthChangeHistory.empty();
  ShowHealth(isQueued ? _playerHealthChangeHistory.front() : CurrentHealth());
  if (isQueued) _playerHealthChangeHistory.pop_front();
  _useHealthHistory = isQueued && !_playerHealthChangeHistory.empty();
}

// The cases are tested by rank. Unlimited time hides the number and the plus icon whatever the
// health is, then comes full health, and only below the maximum does the time of the snapshot
// count. With a maximum of 5, a health of 3 and 600 seconds left, the player sees 3, the plus icon
// and the time.
void CurrencyHudWidget::ShowHealth(const HealthSnapshot& snapshot) {
  const bool isUnlimited = snapshot.UnlimitedRemainingTime > 0;
  healthImage->sprite = isUnlimited ? unlimitedHealthSprite : normalHealthSprite;
  healthAmount->text = isUnlimited ? "" : Engine::ToText(snapshot.health);
  healthPlusIconObject->SetActive(!isUnlimited && !IsHealthFull(snapshot.health));
  if (isUnlimited) return ShowHealthTime(snapshot.UnlimitedRemainingTime);
  if (IsHealthFull(snapshot.health)) return ShowHealthIsFull();
  if (snapshot.remainingTime > 0) ShowHealthTime(snapshot.remainingTime);
  healthButton->buttonId = Game::Common::Utils::GetButtonIDFromButtonClickType(ButtonClickType::ButtonClick);
}

void CurrencyHudWidget::ShowHealthTime(int seconds) {
  healthRemainingTime->text = Game::Common::ToDisplayTime(seconds, false);
  // Five characters still fit the normal size: a text like 12:34 keeps it, and one like 1:02:03
  // gets the smaller one.
  healthRemainingTime->size = healthRemainingTime->text.size() > 5 ? LongHealthTimeFontSize : HealthFontSize;
}

void CurrencyHudWidget::ShowHealthIsFull() {
  healthRemainingTime->text = fullString.Text();
  // A long time shown before may have left the smaller size.
  healthRemainingTime->size = HealthFontSize;
}

// Below one free life the badge is hidden and its text stays as it was, since nobody sees it.
void CurrencyHudWidget::UpdateTeamBadge() {
  const int count = TeamManager::GetFreeLivesCount();
  teamFreeLivesContainer->SetActive(count >= 1);
  if (count >= 1) teamFreeLivesAmountText->text = Engine::ToText(count);
}

void CurrencyHudWidget::OnHealthButtonClicked() {
  // Unlimited time is tested first because the health may be low while it runs. Even at 0 lives
  // the player then gets the info dialog and not the popup about missing lives.
  if (PlayerHealthManager::UnlimitedRemainingTime() >= 1) return ShowInfoDialog(unlimitedLivesString.Text());
  // The team's free lives are offered only at full health. Below the maximum the tap leads to the
  // other popup, even when free lives are there.
  if (!IsHealthFull(PlayerHealthSaveData::PlayerHealth())) {
    Signals::Get<RequestShowNoMoreLivesPopup>().Dispatch();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::CurrencyHudWidget, ClickButtonNames::Health);
  } else if (TeamManager::GetFreeLivesCount() >= 1) {
    Signals::Get<RequestShowTeamFreeLivesPopup>().Dispatch();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::CurrencyHudWidget, ClickButtonNames::HealthWithFreeLives);
  } else {
    ShowInfoDialog(allLivesString.Text());
  }
}
