/*
 * Runs the season pass on the client: it fetches seasons, adds the points of won levels, grants
 * claims, handles the premium purchase and decides which popup comes next. Signals from buttons
 * and popups lead here; the methods change the saved season, store the change and then announce
 * it, so the views can read the new state. The current and the ended season lie in the static save
 * data, which the button reads as well. An ended season with rewards comes before the current one
 * wherever a popup is chosen.
 */
#include "store/season_pass/JourneyPassEventManager.h"

#include <algorithm>

#include "analytics/TallymetricEventHelper.h"
#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/device/DebugOption.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/enums/GameState.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "foundation/utils/RewardKinds.h"
#include "guidance/tutorials/TutorialManager.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "meta/rewards/RewardGrants.h"
#include "meta/rewards/floating/FloatingRewardSource.h"
#include "player/BoosterUtils.h"
#include "player/OwnedChange.h"
#include "sdk/core/analytics/tallymetric/TallymetricManager.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/save/SaveTransaction.h"
#include "store/purchases/IAPManagerSaveData.h"
#include "store/purchases/IAPPurchaseHandler.h"
#include "store/purchases/StoreRewards.h"
#include "store/season_pass/JourneyPassAnalytics.h"
#include "store/season_pass/JourneyPassPopupProperties.h"
#include "ui/menu/pager/MenuBlock.h"

ENGINE_COMPONENT(JourneyPassEventManager);

namespace {

using SeasonSave = JourneyPassEventSaveData;
using SeasonSettings = JourneyPassEventRemoteSettings;

std::optional<JourneyPassEventData>& CurrentSeason() { return SeasonSave::JourneyPassEventData; }
std::optional<JourneyPassEventData>& PreviousSeason() { return SeasonSave::PreviousJourneyPassEventData; }

const FloatingRewardSource SeasonPointsSource(
    MenuRewardsType::JourneyPassEvent,
    {.CanPlayEarnAnimationAfterLevelFinished = &JourneyPassEventManager::HasEarnAnimation});

const auto SeasonPointsOption =
    Engine::DebugOption::Command("Events", "season-points", "POINTS", [](const std::string& text) {
      const std::optional<int> points = EventUtils::ParseWholeNumber(text);
      const auto& manager = JourneyPassEventManager::Instance();
      // Checked here because ProcessGainedPoints simply returns when no points can be earned, and
      // the command would then seem to have worked.
      Engine::DebugOption::Require(points && manager && manager->CanEarnPoint(), "no season can take the points now");
      manager->ProcessGainedPoints(*points);
      manager->ResetHasEarnedPointInThisLevel();  // no end of a level shows them
    });
// Sends the same signal that the home page button listens to, so the view is reset along with the
// data.
const auto SeasonResetOption = Engine::DebugOption::Command("Events", "season-reset", "", [](const std::string&) {
  Signals::Get<JourneyPassEventDataResetRequested>().Dispatch();
});

}  // namespace

void JourneyPassEventManager::OnCreated() {
  using Self = JourneyPassEventManager;
  OnlineBaseEventManager::OnCreated();
  // Only the instance in use may listen. With two listeners, one request for the bonus bank could
  // pay two bars.
  if (!IsInstance()) return;
  Signals::Get<LevelChanged>().AddListener(this, &Self::OnLevelChanged);
  Signals::Get<JourneyPassEventFreeRewardsAreCollected>().AddListener(this,
                                                                      &Self::OnJourneyPassFreeRewardsAreCollected);
  Signals::Get<JourneyPassEventPremiumRewardsAreCollected>().AddListener(
      this, &Self::OnJourneyPassPremiumRewardsAreCollected);
  Signals::Get<JourneyPassEventDataResetRequested>().AddListener(this, &Self::OnJourneyPassEventDataResetRequested);
  Signals::Get<RequestJourneyPassEventBonusBankClaim>().AddListener(this,
                                                                    &Self::OnRequestJourneyPassEventBonusBankClaim);
  Signals::Get<RequestJourneyPassEventSendQuery>().AddListener(this, [this] {
    // Set before the fetch, so that the mark is in place whenever the answer arrives.
    _isPlayerWaiting = true;
    FetchDataFromBackend();
  });
  Signals::Get<RequestedJourneyPassEventPremiumPurchaseStartOperation>().AddListener(
      this, &Self::OnRequestedJourneyPassEventPremiumPurchaseStartOperation);
  Signals::Get<GameStateChanged>().AddListener(this, [this](GameState before, GameState now) {
    // An earn animation that was not played in the menu is dropped when the next level starts.
    if (before == GameState::Menu && now == GameState::Gameplay) ResetHasEarnedPointInThisLevel();
  });
  MarketingSDK::IAP().OnIAPInfoUpdated.Add(this, &Self::OnIAPInfoUpdated);
}

void JourneyPassEventManager::OnLoadingCompleted() {
  OnIAPInfoUpdated();  // after a reload of the scene the catalogue is known already
  FetchDataFromBackend();
  // The menu can load more than once; stopping the earlier routine keeps a single one asking.
  _endRoutine.Stop();
  _endRoutine = StartRoutine(FetchAfterTheEnd());
}

// Asks for the next season as soon as this one has ended, until the backend answers.
Engine::Task<> JourneyPassEventManager::FetchAfterTheEnd() {
  constexpr float SecondsBetweenAttempts = 30;
  for (;;) {
    co_await Engine::Seconds(1);
    // A running season is looked at once a second. While an ended one stays in place, the next
    // attempt comes after 31 seconds: 30 below and 1 at the top of the loop.
    if (!CurrentSeason() || CurrentSeason()->IsRunning()) continue;
    Engine::Guarded([this] { FetchDataFromBackend(); });
    co_await Engine::Seconds(SecondsBetweenAttempts);
  }
}

// The season is fetched early enough for the teaser button, and from the unlock on until there is one: a backend that
// hears of the new level late still has none for the player.
void JourneyPassEventManager::OnLevelChanged() {
  const int level = GlobalSaveData::Level();
  const int teaserLevel = UnlockLevel() - MainMenuFloatingButtonRemoteSettings::FloatingForeshadowingMaxDifference;
  // With an unlock level of 37 and a difference of 5, this asks at level 32 exactly, and from 37
  // on at each new level while there is no season.
  if (level == teaserLevel || (level >= UnlockLevel() && !CurrentSeason()))
    Engine::Tweens::Call(0.5f, this, [this] { FetchDataFromBackend(); });  // a level change drops all delayed calls
}

// Points.

void JourneyPassEventManager::OnLevelFinished(bool isSuccess) {
  if (!isSuccess || !CanEarnPoint()) return;
  // The doubling is done before the points are handed on, so ProcessGainedPoints works with the
  // final number.
  ProcessGainedPoints(DoubleRewardsManager::Doubled(PointsForLevel(LevelManager::LastWonLevelDifficulty())));
}

// A season that was not joined takes no points. After the last step they count only while the bank
// can be filled, which needs the premium and a bank that is not full.
bool JourneyPassEventManager::CanEarnPoint() const {
  const auto& season = CurrentSeason();
  if (!SeasonSettings::JourneyPassIsActive || !season || !season->isJourneyPassEventPopupTutorialShown) return false;
  if (LevelManager::LastWonLevelDifficulty() == LevelDifficulty::CI) return false;
  return !season->AreAllStepsCompleted() || season->CanFillBonusBank();
}

// Spreads the points over the steps and puts what is left after the last one into the bank. With 7
// of 10 points in a step and a gain of 5, 3 fill that step and 2 go into the next.
void JourneyPassEventManager::ProcessGainedPoints(int pointGain) {
  if (!CanEarnPoint()) return;
  JourneyPassEventData& season = *CurrentSeason();
  // The state must be noted before any point is added, since the button animates from it and shows
  // the old count until then.
  _hasEarnedPointInThisLevel = true;
  _beforeEarnPointState = season.GetCurrentStateMinifiedData();
  _beforeEarnPointUnclaimedRewardCount = season.GetUnClaimedRewardCount();

  // Each round either uses up the points or moves on by one step, so the counter is only a stop
  // for data that would keep the loop running.
  int safetyCounter = 999'999;
  for (; pointGain >= 1 && safetyCounter >= 1 && !season.AreAllStepsCompleted(); --safetyCounter) {
    JourneyPassEventStepData& step = season.GetCurrentStepData();
    // A step that is full already is passed over without taking points and without a second finish
    // event.
    if (!step.CanCollectFreeRewards()) {
      pointGain = step.AddPointsAndReturnRemainingAmountIfLeft(pointGain);
      // A step that is still open has taken all the points, so nothing is left for the bank below.
      if (!step.CanCollectFreeRewards()) break;
      SendEvent(HasPremium() ? "iap" : "free", step.stepId, "finish", season.GetClaimRewardsCount());
    }
    season.IncrementCurrentStepIndex();
  }
  if (safetyCounter == 0) Log::Error("SafetyCounter reached zero ! Possible Infinite Loop !");
  // Without the premium the rest after the last step lapses.
  if (season.CanFillBonusBank()) season.bonusBankCollectedPoint += pointGain;
  SeasonSave::Save();
  AnnounceUpdate();
}

// Claims. The mark and the rewards are saved in one transaction, before anything is shown.

void JourneyPassEventManager::OnJourneyPassFreeRewardsAreCollected(const JourneyPassEventStepData& step) {
  ClaimStep(step.stepId, false);
}

void JourneyPassEventManager::OnJourneyPassPremiumRewardsAreCollected(const JourneyPassEventStepData& step) {
  ClaimStep(step.stepId, true);
}

void JourneyPassEventManager::ClaimStep(int stepId, bool isPremium) {
  // The step is looked up by its id, so the mark lands in the saved season and not in the object
  // that came with the signal.
  JourneyPassEventStepData* step = CurrentSeason() ? CurrentSeason()->FindStep(stepId) : nullptr;
  // The mark is set and tested at once: a second signal for the same step finds it set and pays
  // nothing.
  if (!step || std::exchange(isPremium ? step->premiumRewardsAreCollected : step->freeRewardsAreCollected, true))
    return;
  // The reason names the season, the step and the side, as in "id/3/premium", and goes along with
  // each reward of this claim.
  const DiffInfo diffInfo = CurrentSeason()->StepReason(stepId, isPremium);
  {
    const SaveTransaction transaction;
    SaveManager::SaveClass<SeasonSave>();
    // Timed rewards are kept in seconds and granted in minutes: 1800 becomes 30. Other amounts go
    // through unchanged.
    for (const auto& [type, amount] : isPremium ? step->premiumRewards : step->freeRewards)
      Game::Common::Utils::SaveEventRewardType(type, Game::Common::IsTimedReward(type) ? amount / 60 : amount, diffInfo,
                                               true);
  }
  StoreRewards::RefreshCounters();
  // Sent after the mark is set, so the number of claimed rewards includes this one.
  SendEvent(isPremium ? "iap" : "free", stepId, "claimed", CurrentSeason()->GetClaimRewardsCount());
  AnnounceUpdate();
}

// Expects seasons whose claims were already marked by CollectAndGetUnClaimRewards. The marks and
// the rewards are then stored together; saved apart, an interruption could lose rewards or pay
// them twice.
void JourneyPassEventManager::GrantClaims(const std::vector<JourneyPassEventData::Claim>& claims, bool isShownLater) {
  const SaveTransaction transaction;
  SaveManager::SaveClass<SeasonSave>();
  for (const auto& [rewards, diffInfo] : claims)
    Game::Common::Utils::SaveRewards(rewards, isShownLater, diffInfo, true);
}

std::vector<EventTypeAmount> JourneyPassEventManager::ClaimAllRewards() {
  if (!CurrentSeason()) return {};
  const auto [claims, amounts] = CurrentSeason()->CollectAndGetUnClaimRewards();
  // The caller is expected to ask only when something waits, so an empty result is logged and
  // nothing is saved or announced.
  if (claims.empty()) {
    Log::Error("Wrong calculation at CollectAndGetUnClaimRewards method !");
    return {};
  }
  GrantClaims(claims, false);
  StoreRewards::RefreshCounters();
  AnnounceUpdate();
  Signals::Get<JourneyPassEventClaimAllCompleted>().Dispatch();
  // The rewards are granted by now; the merged amounts are only for showing them.
  return Game::Common::Utils::MergeEventTypeAmounts(amounts);
}

void JourneyPassEventManager::OnRequestJourneyPassEventBonusBankClaim() {
  auto& season = CurrentSeason();
  // One request pays one bar, even if several wait. The check also keeps ClaimBankStep from
  // dividing by a bar size of 0.
  if (!season || season->GetClaimableBonusBankStepCount() < 1) return;
  DiffInfo reason = season->ClaimBankStep();
  // The reason keeps the bar's own text from ClaimBankStep; only this field is replaced for a
  // claim by button.
  reason.reasonId = "bonusbank";
  {
    const SaveTransaction transaction;
    SaveManager::SaveClass<SeasonSave>();
    Game::Common::Utils::SaveEventRewardType(EventRewardType::Gold, season->bonusBankBonusCoin, reason, true);
  }
  Signals::Get<UpdateGoldWidget>().Dispatch();
  Signals::Get<JourneyPassEventBonusBankClaimed>().Dispatch();
}

void JourneyPassEventManager::CollectPreviousUnClaimRewards() {
  if (!PreviousSeason()) return OnAutoUIDismissed();
  // The claims are marked while the season is still in its slot, so the copy that Drop keeps knows
  // that they were paid.
  const auto [claims, amounts] = PreviousSeason()->CollectAndGetUnClaimRewards();
  // The name must be built before the next line empties the slot that holds the theme id.
  const std::string title = GetJourneyPassEventName(PreviousSeason()->metaId) + " " + rewardsLocalizedString.Text();
  // Dropping before GrantClaims lets the emptied slot, the marks and the rewards be saved in one
  // transaction.
  SeasonSave::Drop(*std::exchange(PreviousSeason(), {}));
  GrantClaims(claims, true);
  AnnounceUpdate();
  const MenuRewardsDatas records = Game::Common::Utils::GetMenuRewardsDatas(amounts, true);
  // With nothing to show, the automatic popups must be told to go on here. Otherwise they are
  // resumed by the callback given to ShowBundle.
  if (records.empty()) {
    OnAutoUIDismissed();
  } else {
    HasAutoUIAnimationMenuRewardSequence = true;
    Game::Common::Utils::JoinCounterSteps();
    ShowBundle(records, StoreRewards::PurchaseLook(MenuRewardsAcquireType::ChestGold, title),
               StoreRewards::ResumeAutoPopups(*this));
  }
  // Asked last, when the slot for an ended season is free again.
  FetchDataFromBackend();
}

// The premium.

bool JourneyPassEventManager::HasPremium() {
  return CurrentSeason() && CurrentSeason()->HasJourneyPassPremiumFromBackendOrSaveData();
}

// Empty until ConfigureForIAP has set up the handler; the purchase start takes that as having no
// connection to the store.
std::string JourneyPassEventManager::IAPId() const {
  return IAPPurchaseHandler() ? IAPPurchaseHandler()->ProductId() : "";
}

bool JourneyPassEventManager::IsPurchasing() const {
  return IAPPurchaseHandler() && IAPPurchaseHandler()->IsPurchasing();
}

void JourneyPassEventManager::OnIAPInfoUpdated() {
  // This runs after loading and on each update of the catalogue, but the handler is set up only
  // once. OnPurchased tells it by its result whether the purchase was taken.
  if (!IAPPurchaseHandler())
    ConfigureForIAP({PremiumProductId}, [this](const std::string&) { return OnPurchased(); }, {}, {});
}

void JourneyPassEventManager::OnRequestedJourneyPassEventPremiumPurchaseStartOperation(const Action<bool>& onResult) {
  if (IAPId().empty()) return ShowInfoDialog(internetConnectionNeededLocalizedString.Text());
  // Builds the closing action for either result. The caller hears the result first, then a pending
  // purchase is explained, and only then is a waiting backend answer applied, so the season does
  // not change under the caller.
  const auto finish = [this, onResult](bool isSuccess) {
    return [this, onResult, isSuccess] {
      onResult(isSuccess);
      if (IAPManagerSaveData::IsPending(PremiumProductId)) ShowInfoDialog(premiumWaitsLocalizedString.Text());
      ApplyWaitingAnswer();
    };
  };
  // The popup may have been open for a while, so the conditions are checked again. If a purchase
  // is pending, only the message in the closing action appears and not the one about the season's
  // end.
  if (!CanBeShownAtOutOfMovePanel()) {
    const bool isOver = !CurrentSeason() || !CurrentSeason()->IsRunning();  // since the popup has opened
    if (isOver && !IAPManagerSaveData::IsPending(PremiumProductId)) ShowInfoDialog(seasonOverLocalizedString.Text());
    return finish(false)();
  }
  IAPPurchaseHandler()->Purchase("store_panel", {this, finish(true)}, {this, finish(false)});
}

// Without a running season the purchase stays pending until there is one.
bool JourneyPassEventManager::OnPurchased() {
  if (!CurrentSeason() || !CurrentSeason()->IsRunning()) return false;
  // If the waiting answer would end this season, the premium is not spent on it either.
  if (_waitingAnswer && EndsSeason(*_waitingAnswer)) return false;
  JourneyPassEventData& season = *CurrentSeason();
  // Buying also counts as joining and as having seen the tutorial, so neither is asked for again.
  SeasonSave::IsTutorialShown = true;
  season.SetHasJourneyPassPremiumFromBuyProcess();
  season.isJourneyPassEventPopupTutorialShown = true;
  // The counting and collecting code leaves the premium side of step 0 out, so the purchase marks
  // it here.
  if (!season.journeyPassEventStepDatas.empty())
    season.journeyPassEventStepDatas.front().premiumRewardsAreCollected = true;
  // The premium is stored with SaveClass here, not with the Save that waits for the end of the
  // frame.
  SaveManager::SaveClass<SeasonSave>();

  const DiffInfo diffInfo{DiffReason::journeypass, DiffReasonAction::iap_claim, season.eventId, 0};
  SyncOwned("journeyPass", 1, 1, diffInfo, true);  // by which the backend knows the player's premium
  if (IsPurchasing()) Signals::Get<RequestHealthWidgetUseHistory>().Dispatch();
  Signals::Get<RequestIncreasePlayerHealth>().Dispatch(season.MaxHealth(), diffInfo, true);
  // A purchase that arrives outside a running purchase, such as a pending one that completes
  // later, has no popup waiting for its result, so it brings its own.
  if (!IsPurchasing())
    StoreRewards::ShowLatePurchase({this, [] {
                                      Signals::Get<RequestShowJourneyPassEventPremiumRewardsPopup>().Dispatch(
                                          std::make_shared<JourneyPassEventPremiumRewardsPopupProperties>(true));
                                    }});
  AnnounceUpdate();
  SendEvent("iap", 0, "start", season.GetClaimRewardsCount());
  Signals::Get<JourneyPassEventPremiumPurchasedCompleted>().Dispatch();
  return true;
}

// Shows the perks and then calls back. When it continues, it also opens the season and blocks
// scrolling from here until that popup has been requested.
void JourneyPassEventManager::GivePremiumRewards(bool continueByShowingPopup,
                                                 const Action<>& rewardAnimationShowingCompletedCallback) {
  constexpr int ShownLives = 8;
  const auto block = continueByShowingPopup ? MenuBlock::Begin(MainMenuScrollBlockReasons::AutoUIPopups) : nullptr;
  const auto finish = [this, rewardAnimationShowingCompletedCallback, block] {
    rewardAnimationShowingCompletedCallback();
    if (!block) return;
    // The block is released only after this call, so the menu cannot scroll between the perks and
    // the season popup.
    ShowSeason();
    block->Set(false);
  };
  const MenuRewardsDatas perks{
      std::make_shared<GoldenProfileRewardData>(MenuRewardsType::GoldenProfile, 1, Vec3(-2.5f, 0, 0)),
      std::make_shared<HudRewardData>(MenuRewardsType::MaxHealth, ShownLives),
      std::make_shared<TeamGiftRewardData>(MenuRewardsType::TeamGift, 1, Vec3(2.5f, 0, 0))};
  Signals::Get<RequestShowMenuRewardsDataImmediate>().Dispatch(
      perks, {this, [this, finish] { Engine::Tweens::Call(0.1f, this, finish); }});
}

// The season may have ended while the perks were shown, so the ended one is looked at first. If
// neither is there, the automatic popups go on.
void JourneyPassEventManager::ShowSeason() {
  if (PreviousSeason()) return Signals::Get<RequestShowJourneyPassEventCollectPreviousRewardsPopup>().Dispatch();
  if (!CurrentSeason()) return OnAutoUIDismissed();
  Join();  // it may be the next one already
  Signals::Get<RequestShowJourneyPassEventPopup>().Dispatch(std::make_shared<JourneyPassEventPopupWindowProperties>());
}

std::optional<EventPopup> JourneyPassEventManager::GetPopupNameIfWillShowUIAfterLevelCompleteAndBeforeMenuRewards() {
  // The mark is read and cleared in one step, so the popup comes once after a purchase in the
  // out-of-moves panel.
  if (!std::exchange(IsJourneyPassPurchasedFromOutofMovePanelButAnimationDidntPlayAtMenu, false)) return {};
  return EventPopup("JourneyPassEventPremiumRewardsPopup",
                    std::make_shared<JourneyPassEventPremiumRewardsPopupProperties>(false));
}

// The home page and the automatic popups.

bool JourneyPassEventManager::CanShowInMainMenu(EventButtonShowType eventButtonShowType) {
  if (!SeasonSettings::JourneyPassIsActive) return false;
  if (eventButtonShowType == EventButtonShowType::Normal) return CurrentSeason() || PreviousSeason();
  // The teaser needs no season. It is shown before any answer has come, with status 0, or when the
  // backend has said that there is none; other statuses hide it.
  return _lastStatusCodeForJourneyPassData == 0 || _lastStatusCodeForJourneyPassData == JourneyPassAction::NoSeason;
}

bool JourneyPassEventManager::ShouldBlockMenuRewardsUI() {
  // At the unlock level, after a win, the first season may still be on its way, so the menu
  // rewards are held back although there is nothing to show yet.
  const bool isFirstSeasonComing = GlobalSaveData::Level() == UnlockLevel() && !CurrentSeason() &&
                                   EventSystemController::EventSystemState() == EventSystemState::LevelEndWin;
  return isFirstSeasonComing || WillMakeActionAfterMenuRewards();
}

bool JourneyPassEventManager::WillMakeActionAfterMenuRewards() {
  const EventSystemState state = EventSystemController::EventSystemState();
  if (state == EventSystemState::LevelEndLose) return false;
  // Rewards of an ended season are offered even if the season pass has been switched off; the
  // switch is tested only for the current one.
  if (PreviousSeason()) return true;
  if (!CurrentSeason() || !SeasonSettings::JourneyPassIsActive) return false;
  // A due tutorial is shown after any state but a loss, while the plain invitation to join needs a
  // win.
  return IsTutorialDue() ||
         (!CurrentSeason()->isJourneyPassEventPopupTutorialShown && state == EventSystemState::LevelEndWin);
}

void JourneyPassEventManager::EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType) {
  HasAutoUIAnimationMenuRewardSequence = false;
  // The same order as in WillMakeActionAfterMenuRewards: the ended season, the tutorial, then
  // joining.
  if (PreviousSeason()) return Signals::Get<RequestShowJourneyPassEventCollectPreviousRewardsPopup>().Dispatch();
  if (IsTutorialDue()) return ShowJourneyPassEventTutorial();
  Join();
  Signals::Get<RequestShowJourneyPassEventStartPopup>().Dispatch();
}

void JourneyPassEventManager::ShowJourneyPassEventTutorial() {
  Signals::Get<RequestStartJourneyPassEventTutorial>().Dispatch();
}

// Can be called repeatedly, since it only sets the mark again. The signal makes the button replace
// its join text.
void JourneyPassEventManager::Join() {
  if (!CurrentSeason()) return;
  CurrentSeason()->isJourneyPassEventPopupTutorialShown = true;
  SeasonSave::Save();
  Signals::Get<RequestJourneyPassButtonUpdateView>().Dispatch();
}

bool JourneyPassEventManager::IsTutorialDue() {
  return !SeasonSave::IsTutorialShown && !TutorialManager::AreTutorialsDisabled;
}

void JourneyPassEventManager::SetTutorialShown() {
  SeasonSave::IsTutorialShown = true;
  SeasonSave::Save();
}

void JourneyPassEventManager::OnJourneyPassEventDataResetRequested() {
  // The tutorial mark is kept across seasons, so a reset has to clear it separately.
  SeasonSave::IsTutorialShown = false;
  ResetJourneyPassEventData(true, true);
}

// What other screens ask.

bool JourneyPassEventManager::CanBeShownAtOutOfMovePanel() {
  // A pending purchase rules the offer out just as an owned premium does, so it cannot be bought
  // twice.
  return SeasonSettings::JourneyPassIsActive && CurrentSeason() && CurrentSeason()->IsRunning() && !HasPremium() &&
         !IAPManagerSaveData::IsPending(PremiumProductId);
}

// True if winning the level being played would fill the current step or bar: with 7 of 10 points,
// a gain of 3 is enough.
bool JourneyPassEventManager::CanInsistOnGameQuit() {
  const auto& season = CurrentSeason();
  const auto& levels = LevelManager::Instance();
  if (!season || !season->isJourneyPassEventPopupTutorialShown || !levels || !levels->CurrentLevel()) return false;
  // Without this, a finished season would fall through to the error and the placeholder in
  // GetCurrentProgressValueTuple.
  if (season->AreAllStepsCompleted() && !season->CanFillBonusBank()) return false;
  const int pointGain = PointsForLevel(levels->CurrentLevel()->difficulty);
  const auto [collected, target] = GetCurrentProgressValueTuple();
  Log::Info("currentProgressValueTuple : {}-{}, pointGain : {}", collected, target, pointGain);
  return pointGain + collected >= target;
}

std::pair<int, int> JourneyPassEventManager::GetCurrentProgressValueTuple() {
  // Given when there is no progress to report, so that callers still get a target above 0.
  constexpr std::pair NoProgress{9, 10};
  const auto& season = CurrentSeason();
  if (!season) return NoProgress;
  const auto& steps = season->journeyPassEventStepDatas;
  // Searches for the first step that is not filled instead of relying on currentStepIndex.
  const auto open = std::ranges::find_if_not(steps, &JourneyPassEventStepData::CanCollectFreeRewards);
  if (!season->AreAllStepsCompleted() && open != steps.end()) return {open->collectedPoint, open->targetPoint};
  if (season->CanFillBonusBank()) return {season->GetCurrentBonusBankStepCollectedPoint(), season->bonusBankMilesPoint};
  Log::Error("No Result found in method GetCurrentProgressValueTuple !");
  return NoProgress;
}

std::string JourneyPassEventManager::GetJourneyPassEventName(const std::string& metaId) {
  // This is static and may be called before there is a manager; then, or for an unknown theme, the
  // fixed name is used. An empty id stands for the current season's theme.
  if (Instance()) {
    const auto& themes = Instance()->journeyPassEventMetaInformationContainer.JourneyPassEventMetaInformationDictionary;
    const auto theme = themes.find(metaId.empty() && CurrentSeason() ? CurrentSeason()->metaId : metaId);
    if (theme != themes.end()) return theme->second.journeyPassEventName.Text();
  }
  return "Journey Pass";
}

const JourneyPassEventMetaInformation& JourneyPassEventManager::GetCurrentJourneyPassEventMetaInformation() const {
  return ThemeOf(CurrentSeason());
}

const JourneyPassEventMetaInformation& JourneyPassEventManager::GetPreviousJourneyPassEventMetaInformation() const {
  return ThemeOf(PreviousSeason());
}

const JourneyPassEventMetaInformation& JourneyPassEventManager::ThemeOf(
    const std::optional<JourneyPassEventData>& season) const {
  // Callers receive a reference, so the empty theme for an unknown id must live on after the call.
  static const JourneyPassEventMetaInformation none;
  const auto* theme = journeyPassEventMetaInformationContainer.GetTheme(season ? season->metaId : "");
  return theme ? *theme : none;
}

bool JourneyPassEventManager::IsFrameIdPremium(const std::string& logoFrameIdToCheck) {
  return Instance() && Instance()->journeyPassEventMetaInformationContainer.IsCosmeticIdExists(logoFrameIdToCheck);
}

std::string JourneyPassEventManager::GetDefaultCosmeticKey() {
  return Instance() ? Instance()->journeyPassEventMetaInformationContainer.GetDefaultCosmeticKey() : "";
}

// Analytics.

void JourneyPassEventManager::SendJoinedData() { SendEvent("free", 0, "start", 0); }

// Reports on the current season and sends nothing without one. The claimed count comes from the
// caller, who knows whether the claim at hand is already marked.
void JourneyPassEventManager::SendEvent(const char* joinType, int missionId, const char* missionStatus,
                                        int claimedMissions) const {
  const auto& season = CurrentSeason();
  if (!season) return;
  MarketingSDK::Tallymetric().SendEvent(TallymetricHelper::JourneyPassEventEventData(
      joinType, missionId, missionStatus, static_cast<std::int64_t>(season->journeyPassEventStepDatas.size()),
      claimedMissions, season->eventId));
}

// Takes the event id as an argument, so unlike SendEvent it does not depend on a current season.
void JourneyPassEventManager::SendEligibilityData(const std::string& eventId) const {
  MarketingSDK::Tallymetric().SendEvent(TallymetricHelper::JourneyPassEventEventJoinData(eventId));
}
