/*
 * Fits the offer of bundles into the common handling of backend offers: the overrides are the
 * points at which BackendOfferManager asks for data, product ids and grants. The offer itself is
 * not a member but static saved data, so the popup and this class look at the same optional and no
 * copy has to be kept in step.
 */
#pragma once
#include <string>
#include <vector>

#include "store/offers/backend/BackendOfferManager.h"
#include "store/offers/bundles/MultiBundleOfferEventBackendData.h"
#include "store/offers/bundles/MultiBundleOfferEventData.h"

// Runs the offer of several bundles: fetches it, sells the bundles and grants them.
class MultiBundleOfferEventManager
    : public BackendOfferManager<MultiBundleOfferEventManager, MultiBundleOfferEventBackendData> {
 public:
  // The handler may be null, so it is tested before it is asked; both a missing and an unavailable
  // handler give false.
  bool IsIAPInitialized() const { return IAPPurchaseHandler() && IAPPurchaseHandler()->IsAvailable(); }
  // The text in the current language, or an empty one.
  static std::string GetTitleFromLangTitleContainers(const std::vector<LangTitleContainer>& titles);

  KnotwellEventType EventType() const override { return KnotwellEventType::None; }
  ManagerIdentifierName GetManagerIdentifierName() const override {
    return ManagerIdentifierName::MultiBundleOfferEvent;
  }
  bool CanShowInMainMenu(EventButtonShowType) override;
  bool WillMakeActionAfterMenuRewards() override;
  bool SellsInAutoPopup() const override { return true; }
  void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType trigger) override;
  int GetConditionalAutoPopRemainingLevelsToShow() override;

  void OnCreated() override;

 protected:
  void FetchDataFromBackend() override;
  void OnLevelFinished(bool isSuccess) override;
  // True for as long as an offer is saved, without a look at its end time; the popup asks
  // CanShowInMainMenu before it shows anything.
  bool HasOffer() const override { return MultiBundleOfferEventSaveData::multiBundleOfferEventData.has_value(); }
  std::vector<std::string> ProductIds() const override;
  void ApplyAnswer(const MultiBundleOfferEventBackendData& answer) override;
  void AnnounceUpdate() override;
  void OnUpdated(const std::string& productId, const IAPProductMeta& meta) override;
  bool OnPurchased(const std::string& productId) override;

 private:
  static MultiBundleOfferEventSingleOfferData* GetOfferDataFromIapKey(const std::string& productId);
  void Buy(const MultiBundleOfferEventSingleOfferData& bundle, const std::string& screenName,
           const Action<bool>& onResult);
  void Reset();

  BOOST_DESCRIBE_CLASS(MultiBundleOfferEventManager, (Component), (), (), ())
};
