/*
 * Runs the piggy bank from unlocking to payout: won levels and rewarded ads put gold into the
 * saved jar, and a purchase pays it out and starts the next one. Loading reads the remote values,
 * sets up the jar and then registers the product. The deposits here go through Add, which saves
 * and signals a change of the claimable state; its callers then dispatch PiggyBankDataUpdated,
 * with true when the gain is to be animated. OnPurchased must fix the payout before Restart,
 * because Restart removes the jar.
 */
#include "store/piggy_bank/PiggyBankManager.h"

#include <algorithm>

#include "analytics/GameScreenNames.h"
#include "analytics/service/SessionHelperSave.h"
#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/device/DebugOption.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "meta/rewards/RewardGrants.h"
#include "meta/rewards/floating/FloatingRewardSource.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"
#include "store/purchases/IAPPurchaseHandler.h"
#include "store/purchases/StoreRewards.h"

ENGINE_COMPONENT(PiggyBankManager);

namespace {

using PiggyConfig = PiggyBankRemoteConfig;
using PiggySave = PiggyBankSaveData;

constexpr int NoAutoPopup = 0, CappedAutoPopup = 2;

const FloatingRewardSource PiggyBankSource(
    MenuRewardsType::PiggyBank, {.CanPlayEarnAnimationAfterLevelFinished = &PiggyBankManager::HasEarnAnimation,
                                 .LastLevelGain = [] { return PiggyBankManager::Instance()->LastLevelGainAmount(); }});

void SetPiggyBankGold(int gold) {
  const Ref<PiggyBankManager>& manager = PiggyBankManager::Instance();
  Engine::DebugOption::Require(manager && manager->Available(), "the piggy bank is not available");
  manager->Unlock();
  // Unlock has just put an empty jar in place, so this sets the gold rather than adding to it:
  // 5000 ends as 3000 with a capacity of 3000. Passing gold twice works because the amount is
  // copied before Add zeroes its second argument.
  manager->Add(gold, gold);
  Signals::Get<PiggyBankDataUpdated>().Dispatch(false);
  manager->OnIAPItemUpdated.Raise();
}

const auto piggyGoldOption = Engine::DebugOption::Number(
    "Offers", "piggy-gold", 0, 100'000,
    [] { return PiggySave::piggyBankSaveItem.value_or(PiggyBankSaveItem()).amount; }, SetPiggyBankGold, 500);

}  // namespace

void PiggyBankManager::OnCreated() {
  OfflineBaseEventManager::OnCreated();
  HasAutoUIAnimationMenuRewardSequence = true;
  // Only the instance in use listens, or a second one would put the same gold in again.
  if (!IsInstance()) return;
  Signals::Get<ConnectItemGameModeLevelFinished>().AddListener(this, [this] { OnLevelFinished(true); });
  Signals::Get<WonLevelYieldedMoreGold>().AddListener(this, &PiggyBankManager::OnWonLevelYieldedMoreGold);
}

void PiggyBankManager::OnLoadingCompleted() {
  const std::optional<PiggyBankRemoteData> remote = PiggyConfig::PiggyBankRemoteData();
  _hasRemoteData = remote.has_value();
  if (!remote) return Log::Error("PiggyBankDataJson is empty or unreadable, so the piggy bank is off");
  // The jar is set up before the product is registered, because OnPurchased returns false when
  // there is none.
  Initialize();
  const auto announce = [this] { OnIAPItemUpdated.Raise(); };
  ConfigureForIAP({remote->iapId}, [this](const std::string&) { return OnPurchased(); }, {this, announce},
                  {this, announce});
  announce();  // the handler's own announcements may have come before it was stored
}

void PiggyBankManager::Initialize() {
  if (!Available()) return;
  if (Locked() && GlobalSaveData::Level() >= PiggyConfig::PiggyBankUnlockLevel) Unlock();
  if (!Locked()) UpdateSaveItem();
}

// With a cycle count of 3, the piggy bank is open at 0, 1 and 2 purchases and closes after the
// third.
bool PiggyBankManager::Available() const {
  return _hasRemoteData && PiggyConfig::PiggyBankAvailable &&
         PiggySave::timesPiggyBankOpened < PiggyConfig::PiggyBankCycleCount;
}

bool PiggyBankManager::IAPAvailable() const { return IAPPurchaseHandler() && IAPPurchaseHandler()->IsAvailable(); }

float PiggyBankManager::IAPPrice() const {
  return IAPPurchaseHandler() ? IAPPurchaseHandler()->IAPProductMeta().price : 0;
}

std::string PiggyBankManager::IAPCurrencyCode() const {
  return IAPPurchaseHandler() ? IAPPurchaseHandler()->IAPProductMeta().currencyCode : "";
}

bool PiggyBankManager::IsClaimable() const {
  return !Locked() && PiggyBankSaveItem() && CurrentPiggyBankAmount() >= BreakableAmountMin() && IAPAvailable();
}

std::int64_t PiggyBankManager::AddibleRvAmount() const {
  const auto& jar = PiggyBankSaveItem();
  // With a capacity of 3000, 2700 gold inside and an ad reward of 500, the result is 300.
  return jar ? std::min(jar->breakableAmountMax - jar->amount, jar->rvRewardAmount) : 0;
}

void PiggyBankManager::Unlock() {
  PiggySave::unlocked = true;
  PiggySave::unlockedSessionId = SessionHelperSave::SessionCount;
  Log::Info("PiggyBankSaveData.unlockedSessionId : {}", PiggySave::unlockedSessionId);
  ResetSaveItem();
  UpdateSaveItem();
}

void PiggyBankManager::ResetSaveItem() {
  // There is no jar when the signals below go out, so IsClaimable gives false and listeners must
  // cope with an empty PiggyBankSaveItem.
  PiggySave::RemoveJar();
  Signals::Get<PiggyBankClaimableChanged>().Dispatch(IsClaimable());
  Signals::Get<PiggyBankDataUpdated>().Dispatch(false);
}

void PiggyBankManager::UpdateSaveItem() {
  if (!PiggyBankSaveItem()) PiggyBankSaveItem().emplace();
  PiggyBankSaveItem()->UpdateRemoteValues(PiggyConfig::PiggyBankRemoteData());
  SaveManager::SaveClassAtFrameEnd<PiggySave>();
}

void PiggyBankManager::Restart() {
  ResetSaveItem();
  Available() ? UpdateSaveItem() : Lock();
  // ResetSaveItem has already signalled, but while there was no jar; this one lets listeners see
  // the new jar or the lock.
  Signals::Get<PiggyBankDataUpdated>().Dispatch(false);
}

bool PiggyBankManager::LastLevelFinishedWasFitForEarningProgress(LevelDifficulty difficulty) {
  return difficulty <= LevelDifficulty::M;
}

void PiggyBankManager::OnLevelFinished(bool isSuccess) {
  if (!Available()) return;
  // Cleared first, so that a lost or unfit level does not replay the gain of the one before.
  _lastLevelGainAmount = 0;
  const bool isEligible = GlobalSaveData::Level() >= PiggyConfig::PiggyBankUnlockLevel;
  if (!isSuccess) {
    if (isEligible && !Locked()) Signals::Get<PiggyBankDataUpdated>().Dispatch(false);
    return;
  }
  // Unlocking comes before the deposit, so the gold of the level that unlocks the piggy bank
  // already goes in.
  if (isEligible && Locked()) Unlock();
  if (PiggyBankSaveItem() && LastLevelFinishedWasFitForEarningProgress(LevelManager::LastWonLevelDifficulty()))
    AddLevelEndAmount(LevelManager::LastWonLevelGoldGain() * PiggyBankSaveItem()->multiplier);
}

void PiggyBankManager::OnWonLevelYieldedMoreGold(int gold) {
  if (!Available() || !PiggyBankSaveItem()) return;
  int added = 0;
  Add(gold * PiggyBankSaveItem()->multiplier, added);
  // Joined to the level's own gain so that the button counts both up together: 50 and then 20 give
  // 70. Add overwrites its second argument, hence the local variable.
  _lastLevelGainAmount += added;
  Signals::Get<PiggyBankDataUpdated>().Dispatch(true);
}

bool PiggyBankManager::CanPlayEarnAnimationAfterLevelFinished() {
  return CanShowInMainMenu(EventButtonShowType::Normal) && _lastLevelGainAmount > 0 &&
         LastLevelFinishedWasFitForEarningProgress(LevelManager::LastWonLevelDifficulty());
}

void PiggyBankManager::AddLevelEndAmount(int amount) {
  if (Locked()) return;
  Add(amount, _lastLevelGainAmount);
  Signals::Get<PiggyBankDataUpdated>().Dispatch(true);
  --PiggySave::autoPopupRemainingLevelToShow;
}

void PiggyBankManager::AddRewardedAmount() {
  if (Locked() || !PiggyBankSaveItem()) return;
  int added = 0;
  Add(PiggyBankSaveItem()->rvRewardAmount, added);
  Signals::Get<PiggyBankDataUpdated>().Dispatch(false);
}

void PiggyBankManager::Add(int amount, int& added) {
  added = 0;
  if (Locked() || !PiggyBankSaveItem()) return;
  // Taken before the deposit, so that the signal goes out only when the state flips. With a
  // minimum of 3000, going from 2950 to 3000 does so if the product is available.
  const bool wasClaimable = IsClaimable();
  PiggyBankSaveItem()->Add(amount, added);
  // A purchase that is granted after a crash pays out the saved content.
  SaveManager::SaveClassAtFrameEnd<PiggySave>();
  if (IsClaimable() != wasClaimable) Signals::Get<PiggyBankClaimableChanged>().Dispatch(IsClaimable());
}

void PiggyBankManager::SetPayout() {
  const auto& jar = PiggyBankSaveItem();
  _eventTypeAmounts = {{EventRewardType::Gold, jar ? jar->amount * jar->multiplier : 0}};
}

void PiggyBankManager::Purchase(const Action<std::string>& resultAction) {
  SetPayout();
  const auto onSuccess = [this, resultAction](const std::string& productId) {
    StoreRewards::ShowSuccessPopup({this, &PiggyBankManager::ShowPayout});
    resultAction(productId);
  };
  const auto onFailure = [resultAction](const std::string& productId, IAPFailureReason) { resultAction(productId); };
  IAPPurchaseHandler()->Purchase(GameScreenNames::PiggyBankPopup, {this, onSuccess}, {this, onFailure});
}

bool PiggyBankManager::OnPurchased() {
  if (!PiggyBankSaveItem()) return false;
  // From here on the payout is held in _eventTypeAmounts, from which ShowPayout can still show it
  // after Restart has removed the jar.
  SetPayout();
  const bool playsRewards = IAPPurchaseHandler()->IsPurchasing();  // not for a purchase of an earlier run
  Game::Common::Utils::SaveRewards(Game::Common::Utils::GetMenuRewardsDatas(_eventTypeAmounts, false), playsRewards,
                                   DiffInfo{DiffReason::piggy_bank, DiffReasonAction::piggy_bank_claim}, true);
  // The count goes up before Restart, which uses Available to choose between a new jar and
  // locking.
  ++PiggySave::timesPiggyBankOpened;
  SaveManager::SaveClass<PiggySave>();
  Restart();
  // For a purchase made in this run, the success callback of Purchase shows the payout; a late one
  // has no such callback, so it is shown here.
  if (!playsRewards) StoreRewards::ShowLatePurchase({this, &PiggyBankManager::ShowPayout});
  return true;
}

void PiggyBankManager::ShowPayout() {
  ShowBundle(Game::Common::Utils::GetMenuRewardsDatas(_eventTypeAmounts, false),
             StoreRewards::PurchaseLook(MenuRewardsAcquireType::PiggyBank, rewardsLocalizedString),
             StoreRewards::ResumeAutoPopups(*this));
}

bool PiggyBankManager::WillMakeActionAfterMenuRewards() {
  // After an unlock in session 7, the start of a session compares 8 with the present session, so
  // the unlock popup can come at the start of session 8. After a won level it compares 7 and can
  // come within the same session.
  const EventSystemState state = EventSystemController::EventSystemState();
  return state != EventSystemState::LevelEndLose &&
         CanShowAutoPopup(PiggySave::unlockedSessionId + (state == EventSystemState::SessionStart ? 1 : 0));
}

bool PiggyBankManager::CanShowAutoPopup(int sessionToCheckForUnlock) {
  const int type = PiggyConfig::PiggyBankAutoPopType;
  if (type == NoAutoPopup || !PiggyBankSaveItem() || !CanShowInMainMenu(EventButtonShowType::Normal)) return false;
  // The unlock popup is decided before the limits below, so neither the gold limit nor the level
  // interval holds it back.
  if (sessionToCheckForUnlock == SessionHelperSave::SessionCount && !PiggySave::isAutoPopupShownForUnlock) return true;
  if (type == CappedAutoPopup && CurrentPiggyBankAmount() > PiggyConfig::PiggyBankAutoPopMaxGold) return false;
  if (PiggySave::autoPopupRemainingLevelToShow > 0) return false;
  if (!PiggyConfig::PiggyBankRewardedAdActive) return IsClaimable();
  // With rewarded ads active the jar need not be claimable: at a minimum of 3000 and a threshold
  // of 1000, 2000 gold is enough.
  return BreakableAmountMin() - CurrentPiggyBankAmount() <= PiggyConfig::PiggyBankAlmostFullThreshold;
}

void PiggyBankManager::ShownAutoPiggyBankPopup() {
  // An interval of 5 blocks the popup until five deposits by AddLevelEndAmount have lowered the
  // count to 0.
  PiggySave::autoPopupRemainingLevelToShow = PiggyConfig::PiggyBankAutoPopLevelInterval;
  SaveManager::SaveClassAtFrameEnd<PiggySave>();
  Signals::Get<PiggyBankPopupRequested>().Dispatch();
}
