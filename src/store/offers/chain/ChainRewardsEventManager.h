/*
 * Plugs the chain of reward steps into BackendOfferManager, which takes this class as its template
 * parameter and is steered through the overridden hooks for fetching, applying an answer,
 * announcing it, updating products and handling a purchase. The chain itself lies in
 * ChainRewardsEventSaveData as an optional, which the popup and its items read directly; the
 * manager's own fields hold the unlock level and a routine.
 */
#pragma once
#include <limits>
#include <string>
#include <vector>

#include "engine/text/LocalisedText.h"
#include "store/offers/backend/BackendOfferManager.h"
#include "store/offers/chain/ChainRewardsEventBackendData.h"
#include "store/offers/chain/ChainRewardsEventData.h"

// Runs the chain of free and paid reward steps: fetches it, sells the paid steps and grants each step.
class ChainRewardsEventManager : public BackendOfferManager<ChainRewardsEventManager, ChainRewardsEventBackendData> {
 public:
  Engine::LocalisedText internetConnectionNeededLocalizedString;

  // Prepares the products again if they are not available.
  bool IsIAPInitialized();

  KnotwellEventType EventType() const override { return KnotwellEventType::ChainRewardsEvent; }
  ManagerIdentifierName GetManagerIdentifierName() const override;
  // ChainRewardsEventPopup asks this too, with the Normal type, to decide whether it may stay
  // open, so a stricter answer here also closes the popup.
  bool CanShowInMainMenu(EventButtonShowType) override;
  bool WillMakeActionAfterMenuRewards() override;
  bool SellsInAutoPopup() const override { return true; }
  void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType trigger) override;
  int GetConditionalAutoPopRemainingLevelsToShow() override;

  void OnCreated() override;

 protected:
  void FetchDataFromBackend() override;
  void OnLevelFinished(bool isSuccess) override;
  bool HasOffer() const override { return ChainRewardsEventSaveData::chainRewardsEventData.has_value(); }
  std::vector<std::string> ProductIds() const override;
  void ApplyAnswer(const ChainRewardsEventBackendData& answer) override;
  void AnnounceUpdate() override;
  void OnUpdated(const std::string& productId, const IAPProductMeta& meta) override;
  bool OnPurchased(const std::string& productId) override;

 private:
  // The largest int stands for a level that has not been set, as no real level comes near it.
  static constexpr int UnknownLevel = std::numeric_limits<int>::max();

  static ChainRewardsEventStepData* GetChainRewardsEventStepData(const std::string& productId);
  void OnLevelChanged();
  void Buy(const std::string& screenName, const ChainRewardsEventStepData& step, const Action<bool>& onResult);
  void OnChainRewardsEventStepDataCollected(const ChainRewardsEventStepData& step);
  // Takes the step by non-const reference so that it can be changed in place. The const step given
  // to OnChainRewardsEventStepDataCollected cannot be passed on as it is.
  static void Collect(ChainRewardsEventStepData& step);
  static std::vector<EventTypeAmount> CollectOpenedSteps();
  void Reset();

  int _unlockLevel = UnknownLevel;  // as the backend has answered
  Engine::Routine _delayedFetch;

  BOOST_DESCRIBE_CLASS(ChainRewardsEventManager, (Component), (internetConnectionNeededLocalizedString), (), ())
};
