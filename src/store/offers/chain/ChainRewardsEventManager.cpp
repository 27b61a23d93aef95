/*
 * Keeps the saved chain in step with the backend and grants its steps. An answer is checked, the
 * old chain is closed if its id differs, and the new data is merged into the saved steps. Paid
 * steps come in through Buy and are granted in OnPurchased, free ones through the signal of a
 * collected step; both end in Collect, which marks the step and grants its rewards in one
 * transaction. All of it works on the static saved chain, so step pointers hold only until an
 * answer or a reset changes that chain.
 */
#include "store/offers/chain/ChainRewardsEventManager.h"

#include <algorithm>

#include "analytics/service/SessionHelperSave.h"
#include "engine/assets/RegisterComponent.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/utils/RewardKinds.h"
#include "meta/rewards/RewardGrants.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"
#include "store/offers/backend/BackendOffer.h"
#include "store/offers/chain/ChainRewardsEventPopupProperties.h"
#include "store/purchases/StoreRewards.h"

ENGINE_COMPONENT(ChainRewardsEventManager);

namespace {

using ChainSettings = ChainRewardsEventRemoteSettings;
using ChainSave = ChainRewardsEventSaveData;

std::optional<ChainRewardsEventData>& SavedChain() { return ChainSave::chainRewardsEventData; }

// Says what makes a chain unusable; null if nothing does.
const char* FindFault(const ChainReward& chain) {
  if (chain.id.empty()) return "no id";
  if (chain.chainRewards.empty()) return "no steps";
  if (chain.chainRewards.size() > BackendOffer::MostParts) return "too many steps";
  // UpdateChain dereferences the same reading without a test and relies on this check.
  if (!BackendOffer::ReadEndTime(chain.end_time)) return "no readable end_time";
  return nullptr;
}

// Null if there is none.
ChainRewardsEventStepData* FindStep(int stepId) {
  if (!SavedChain()) return nullptr;
  auto& steps = SavedChain()->chainRewardsEventStepDatas;
  const auto found = std::ranges::find(steps, stepId, &ChainRewardsEventStepData::stepId);
  return found == steps.end() ? nullptr : &*found;
}

// Merges by step id, so what the answer does not carry, such as isCollected and the price,
// survives. With step 1 saved as collected and an answer of steps 1 to 3, step 1 stays collected
// and 2 and 3 are added. Saved steps that the answer lacks are kept.
void UpdateChain(ChainRewardsEventData& saved, const ChainReward& answer) {
  saved.eventId = answer.id;
  saved.endDateTime = *BackendOffer::ReadEndTime(answer.end_time);
  saved.chainRewardEventType =
      answer.eventType == "type1" ? ChainRewardEventType::Linked : ChainRewardEventType::Vertical;
  if (ChainSettings::UseTempForcedEventType) saved.chainRewardEventType = ChainSettings::tempForcedEventType;

  auto& steps = saved.chainRewardsEventStepDatas;
  for (const ChainRewardsInfo& info : answer.chainRewards) {
    auto step = std::ranges::find(steps, info.step, &ChainRewardsEventStepData::stepId);
    if (step == steps.end()) step = steps.emplace(step);
    step->stepId = info.step;
    step->iapKey = info.iapKey;
    step->iapKeyData = info.iapKeyData;
    step->rewards = BackendOffer::ReadRewards(info.rewards);
  }
  // GetCurrentStepIndex and CollectOpenedSteps depend on the order of the ids, while new steps
  // were added at the end.
  std::ranges::stable_sort(steps, {}, &ChainRewardsEventStepData::stepId);
}

void ShowLateRewards(const std::vector<EventTypeAmount>& rewards) {
  StoreRewards::ShowLatePurchase(Game::Common::Utils::GetMenuRewardsDatas(rewards, true), "");
}

}  // namespace

void ChainRewardsEventManager::OnCreated() {
  using Self = ChainRewardsEventManager;
  BackendOfferManager::OnCreated();
  // A further object that is not the instance must not listen, or each request would be handled
  // twice.
  if (!IsInstance()) return;
  Signals::Get<RequestChainRewardsEventIAPBuyOperation>().AddListener(this, &Self::Buy);
  Signals::Get<ChainRewardsEventStepDataCollected>().AddListener(this, &Self::OnChainRewardsEventStepDataCollected);
  Signals::Get<LevelChanged>().AddListener(this, &Self::OnLevelChanged);
  Signals::Get<RequestResetChainRewardEventData>().AddListener(this, &Self::Reset);
  HasAutoUIAnimationMenuRewardSequence = true;
}

ManagerIdentifierName ChainRewardsEventManager::GetManagerIdentifierName() const {
  const bool isVertical = SavedChain() && SavedChain()->chainRewardEventType == ChainRewardEventType::Vertical;
  return isVertical ? ManagerIdentifierName::ChainRewardsEventType2 : ManagerIdentifierName::ChainRewardsEventType1;
}

bool ChainRewardsEventManager::CanShowInMainMenu(EventButtonShowType) {
  return ChainSettings::ChainRewardsEventActive && SavedChain() && !SavedChain()->AreAllStepsCollected() &&
         TimeManager::GetSystemTime() < SavedChain()->endDateTime;
}

void ChainRewardsEventManager::FetchDataFromBackend() {
  if (ChainSettings::ChainRewardsEventActive && GlobalSaveData::Level() != 1) Fetch("chainRewardAction");
}

// Level 2 starts a fetch in any case, as FetchDataFromBackend does nothing at level 1. Other
// levels do so only while no chain is saved and the unlock level is reached: with 25, level 24
// does nothing and level 25 fetches. The default serves until an answer has brought the level.
void ChainRewardsEventManager::OnLevelChanged() {
  constexpr int DefaultUnlockLevel = 25;
  const int level = GlobalSaveData::Level();
  const int unlockLevel = _unlockLevel == UnknownLevel ? DefaultUnlockLevel : _unlockLevel;
  if (level != 2 && (SavedChain() || level < unlockLevel)) return;
  // The object is a parameter and not a capture: the coroutine's frame keeps its parameters, but
  // captures would be gone with the lambda when it resumes after the second.
  const auto fetchLater = [](ChainRewardsEventManager& self) -> Engine::Task<> {
    co_await Engine::Seconds(1);
    self.FetchDataFromBackend();
  };
  _delayedFetch.Stop();
  _delayedFetch = StartRoutine(fetchLater(*this));
}

void ChainRewardsEventManager::ApplyAnswer(const ChainRewardsEventBackendData& answer) {
  _unlockLevel = answer.eventMinLevel;
  const bool hasChain = answer.statusCode == 0 && answer.chainReward;
  if (hasChain) {
    // Returns before the saved chain is touched, so a faulty answer neither replaces nor ends it.
    if (const char* fault = FindFault(*answer.chainReward))
      return Log::Error("The chain of rewards \"{}\" of the backend has {}, so it is ignored", answer.chainReward->id,
                        fault);
  }
  // Read before the drop: the session number is recorded only if no chain was saved when the
  // answer came.
  const bool hadChain = SavedChain().has_value();
  const std::string id = hasChain ? answer.chainReward->id : "";
  if (hadChain && SavedChain()->eventId != id) {
    // With the end set to now, OnPurchased takes a purchase granted on this chain afterwards as
    // late and adds the free steps behind it.
    SavedChain()->endDateTime = TimeManager::GetSystemTime();  // for purchases that are still to be granted
    if (const auto rewards = CollectOpenedSteps(); !rewards.empty()) ShowLateRewards(rewards);
  }
  DropOtherOffer(id, SavedChain(), ChainSave::droppedEventData);
  if (hasChain) {
    if (!SavedChain()) {
      if (!hadChain) ChainSave::unlockedSessionId = SessionHelperSave::SessionCount;
      SavedChain().emplace();
    }
    UpdateChain(*SavedChain(), *answer.chainReward);
  }
  SaveManager::SaveClassAtFrameEnd<ChainSave>();
}

void ChainRewardsEventManager::AnnounceUpdate() { Signals::Get<ChainRewardsEventDataUpdated>().Dispatch(); }

std::vector<std::string> ChainRewardsEventManager::ProductIds() const {
  std::vector<std::string> ids;
  if (!SavedChain()) return ids;
  for (const ChainRewardsEventStepData& step : SavedChain()->chainRewardsEventStepDatas)
    if (!step.IsFree()) ids.push_back(step.GetPlatformIAPKey());
  return ids;
}

// Of several steps with one product, the first that is not bought yet.
ChainRewardsEventStepData* ChainRewardsEventManager::GetChainRewardsEventStepData(const std::string& productId) {
  ChainRewardsEventStepData* found = nullptr;
  if (!SavedChain() || productId.empty()) return found;
  for (ChainRewardsEventStepData& step : SavedChain()->chainRewardsEventStepDatas) {
    if (step.IsFree() || step.GetPlatformIAPKey() != productId) continue;
    // If steps 2 and 5 share a product and 2 is bought, 5 is returned. If both are bought, it is 2
    // and not null, so OnPurchased still grants the purchase.
    if (!step.isCollected) return &step;
    if (!found) found = &step;
  }
  return found;
}

bool ChainRewardsEventManager::IsIAPInitialized() {
  if (IAPPurchaseHandler() && IAPPurchaseHandler()->IsAvailable()) return true;
  ControlForIAP();
  return false;
}

void ChainRewardsEventManager::OnUpdated(const std::string& productId, const IAPProductMeta& meta) {
  if (!SavedChain()) return;
  for (ChainRewardsEventStepData& step : SavedChain()->chainRewardsEventStepDatas) {
    if (step.IsFree() || step.GetPlatformIAPKey() != productId) continue;
    step.price = meta.price;
    step.currencyCode = meta.currencyCode;
  }
}

void ChainRewardsEventManager::Buy(const std::string& screenName, const ChainRewardsEventStepData& step,
                                   const Action<bool>& onResult) {
  // The step passed in may be an older copy, so whether it is collected is read from the saved
  // one. Neither early return calls onResult.
  const ChainRewardsEventStepData* saved = FindStep(step.stepId);
  if (!saved || saved->isCollected) return;  // The popup may not show yet that an earlier purchase was granted.
  if (!IsIAPInitialized() || !MarketingSDK::IsConnectedToInternet())
    return ShowInfoDialog(internetConnectionNeededLocalizedString);
  Purchase(step.GetPlatformIAPKey(), screenName, onResult);
}

bool ChainRewardsEventManager::OnPurchased(const std::string& productId) {
  ChainRewardsEventStepData* step = GetChainRewardsEventStepData(productId);
  if (!step) return false;
  std::vector<EventTypeAmount> rewards = step->rewards;
  Collect(*step);
  // After the end, the free steps behind a paid one are granted with it: for paid 1, free 2 and
  // paid 3, buying 1 gives the rewards of 1 and 2.
  if (TimeManager::GetSystemTime() >= SavedChain()->endDateTime)
    for (const EventTypeAmount& reward : CollectOpenedSteps()) rewards.push_back(reward);
  // With no purchase running, no caller is waiting for a result to show the rewards, so it is done
  // here.
  if (!IsPurchasing()) ShowLateRewards(rewards);
  return true;
}

// The popup may still show a chain that has been replaced, or send a tap twice.
void ChainRewardsEventManager::OnChainRewardsEventStepDataCollected(const ChainRewardsEventStepData& step) {
  ChainRewardsEventStepData* saved = FindStep(step.stepId);
  if (saved && saved->IsFree() && !saved->isCollected) Collect(*saved);
}

void ChainRewardsEventManager::Collect(ChainRewardsEventStepData& step) {
  // Lives until the method returns, so the flag, the rewards and the save fall within one
  // transaction.
  const SaveTransaction transaction;
  step.isCollected = true;
  DiffInfo diffInfo{DiffReason::chain_rewards_event,
                    step.IsFree() ? DiffReasonAction::free_claim : DiffReasonAction::iap_claim, SavedChain()->eventId,
                    step.stepId};
  // What two devices have paid for, both get.
  if (step.IsFree()) diffInfo.claimId = Format("{}/{}", diffInfo.reasonId, step.stepId);
  // Timed rewards are stored in seconds and granted in minutes: 1800 becomes 30, while 1800 of an
  // untimed reward stays 1800.
  for (const auto& [type, amount] : step.rewards)
    Game::Common::Utils::SaveEventRewardType(type, Game::Common::IsTimedReward(type) ? amount / 60 : amount, diffInfo,
                                             true);
  SaveManager::SaveClass<ChainSave>();
}

// Grants the free steps behind the paid ones, which belong to the purchase. After the end of the chain, the player can
// no longer collect them.
std::vector<EventTypeAmount> ChainRewardsEventManager::CollectOpenedSteps() {
  std::vector<EventTypeAmount> rewards;
  // Follows the last paid step seen. For paid 1 bought, free 2, paid 3 not bought and free 4, step
  // 2 is granted and 4 is not; free steps before the first paid one are left out as well.
  bool isOpened = false;
  for (ChainRewardsEventStepData& step : SavedChain()->chainRewardsEventStepDatas) {
    if (!step.IsFree()) {
      isOpened = step.isCollected;
    } else if (isOpened && !step.isCollected) {
      Collect(step);
      rewards.insert(rewards.end(), step.rewards.begin(), step.rewards.end());
    }
  }
  return rewards;
}

void ChainRewardsEventManager::Reset() {
  // A running purchase still needs its step in the saved chain for OnPurchased to find.
  if (IsPurchasing()) return;
  SavedChain().reset();
  ChainSave::droppedEventData.reset();
  ChainSave::IsAutoPopupShown = false;
  SaveManager::SaveClassAtFrameEnd<ChainSave>();
  FetchDataFromBackend();
}

void ChainRewardsEventManager::OnLevelFinished(bool isSuccess) {
  if (!isSuccess || !CanShowInMainMenu(EventButtonShowType::Normal)) return;
  // Only won levels count, and only while the chain can be shown. The number may fall below zero
  // and is set back when the popup or the pointer comes.
  --SavedChain()->conditionalAutoPopRemainingLevelsToShow;
  SaveManager::SaveClassAtFrameEnd<ChainSave>();
}

int ChainRewardsEventManager::GetConditionalAutoPopRemainingLevelsToShow() {
  return SavedChain() ? SavedChain()->conditionalAutoPopRemainingLevelsToShow
                      : EventSystemRemoteConfigs::AutoPopConditionsMinLevelInterval;
}

bool ChainRewardsEventManager::WillMakeActionAfterMenuRewards() {
  if (!CanShowInMainMenu(EventButtonShowType::Normal)) return false;  // a finished chain stays saved
  if (ChainSave::IsAutoPopupShown || ChainSettings::ChainRewardsForcedPopSession == 0)
    return EventSystemController::ChainRewardsConditions().CanPlayConditionalPop;
  // With a chain that arrived in session 4 and the setting 2, it pops at the start of session 5,
  // as 5 - 4 equals 2 - 1.
  return EventSystemController::EventSystemState() == EventSystemState::SessionStart &&
         SessionHelperSave::SessionCount - ChainSave::unlockedSessionId ==
             ChainSettings::ChainRewardsForcedPopSession - 1;
}

// The first time, a pointer at the button takes the place of the popup.
void ChainRewardsEventManager::EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType trigger) {
  // value() throws without a saved chain, so this must follow a true answer of
  // WillMakeActionAfterMenuRewards.
  SavedChain().value().conditionalAutoPopRemainingLevelsToShow =
      EventSystemRemoteConfigs::AutoPopConditionsMinLevelInterval;
  // exchange returns the old flag while setting it. If the button was tapped before, the flag is
  // already set and the popup opens instead of the pointer.
  const bool isFirst = !std::exchange(ChainSave::IsAutoPopupShown, true);
  SaveManager::SaveClassAtFrameEnd<ChainSave>();
  if (isFirst) return Signals::Get<RequestStartChainRewardsEventTutorial>().Dispatch();
  const char* source = trigger == AutoPopTriggerType::AutoPop       ? "chainRewardsEventStepUIItemAutoPop"
                       : trigger == AutoPopTriggerType::Conditional ? "chainRewardsEventStepUIItemConditional"
                                                                    : "chainRewardsEventStepUIItem";
  Signals::Get<RequestShowChainRewardsEventPopup>().Dispatch(
      std::make_shared<ChainRewardsEventPopupProperties>(source));
}
