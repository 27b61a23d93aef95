/*
 * Declares the manager that owns the life of the limited-time offer, from the pick to the grant.
 * Other code reaches it through signals, the static IsOfferRunning and the overrides called by the
 * event framework. The offer itself lives in the static save data, so the object holds only its
 * routine and the note of a deferred pick.
 */
#pragma once
#include <string>
#include <vector>

#include "engine/text/LocalisedText.h"
#include "events/framework/OnlineBaseEventManager.h"
#include "store/offers/limited/LimitedTimeOffersEventData.h"
#include "store/purchases/IAPPurchaseHandler.h"

// Keeps the saved limited-time offer in step with the catalogue, sells it and grants it.
class LimitedTimeOffersEventManager : public ScorelessOnlineEventManager<LimitedTimeOffersEventManager>,
                                      public IConditionalAutoPopManagers {
 public:
  // Used both to query the catalogue and to recognise updates, so the three uses must share one
  // spelling.
  static constexpr const char* PlacementName = "limited_offers";

  Engine::LocalisedText internetConnectionNeededLocalizedString;

  static bool IsOfferRunning();  // CanShowInMainMenu, also false without a manager
  // Without a handler this and IsPurchasing are both false, so callers need no null check of their
  // own.
  bool IsIAPInitialized() const { return IAPPurchaseHandler() && IAPPurchaseHandler()->IsAvailable(); }
  bool IsPurchasing() const { return IAPPurchaseHandler() && IAPPurchaseHandler()->IsPurchasing(); }
  // The session number matters only for popup types other than never and after every interval.
  bool CanShowAutoPopup(int sessionToCheck);

  KnotwellEventType EventType() const override { return KnotwellEventType::None; }
  int UnlockLevel() const override { return 0; }
  ManagerIdentifierName GetManagerIdentifierName() const override {
    return ManagerIdentifierName::LimitedTimeOffersBundle;
  }
  bool CanShowInMainMenu(EventButtonShowType) override;
  bool WillMakeActionAfterMenuRewards() override;
  bool SellsInAutoPopup() const override { return true; }
  void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType trigger) override;
  int GetConditionalAutoPopRemainingLevelsToShow() override;

  void OnCreated() override;

 protected:
  // A negative interval goes with the empty fetch below, as the offer's data comes from the IAP
  // catalogue.
  float QueryToBackendIntervalSeconds() const override { return -1; }
  void FetchDataFromBackend() override {}
  void OnLoadingCompleted() override;
  void OnLevelFinished(bool isSuccess) override;

 private:
  void OnIAPInfoUpdated(const std::vector<std::string>& placements);
  void OnAnyProductSucceeded(const std::string& productId, const std::string& screenName);
  void PickOffer();
  void CheckOrUpdateLimitedTimeOffersEventData();
  void ClearOffer();
  void Buy(const std::string& screenName, const Action<bool>& onComplete);
  bool OnPurchased(const std::string& productId);
  void Reset();
  void AnnounceUpdate();

  // Kept so that a repeated loading can stop the old routine before it starts another.
  Engine::Routine _secondsRoutine;
  bool _isPickDeferred = false;  // the catalogue has changed during a purchase

  BOOST_DESCRIBE_CLASS(LimitedTimeOffersEventManager, (Component), (internetConnectionNeededLocalizedString), (), ())
};
