#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/objects/EverySecond.h"
#include "events/framework/OnlineBaseEventManager.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/save/SaveTransaction.h"
#include "store/purchases/IAPManagerSaveData.h"
#include "store/purchases/IAPPurchaseHandler.h"
#include "store/purchases/StoreUtils.h"

// Base of the manager of an offer that the backend starts and ends. The derived class keeps the saved offer; this one
// fetches `Answer`, sells the offer's products, and holds an answer back while a purchase of the present offer runs.
template <class T, class Answer>
class BackendOfferManager : public ScorelessOnlineEventManager<T>, public IConditionalAutoPopManagers {
 public:
  bool IsPurchasing() const { return this->IAPPurchaseHandler() && this->IAPPurchaseHandler()->IsPurchasing(); }

  int UnlockLevel() const override { return 0; }

 protected:
  virtual bool HasOffer() const = 0;
  virtual std::vector<std::string> ProductIds() const = 0;  // empty for what cannot be bought
  virtual void ApplyAnswer(const Answer& answer) = 0;       // a broken answer changes nothing
  virtual void AnnounceUpdate() = 0;
  virtual void OnUpdated(const std::string& productId, const IAPProductMeta& meta) = 0;
  virtual bool OnPurchased(const std::string& productId) = 0;  // returns whether it granted

  float QueryToBackendIntervalSeconds() const override { return 0; }
  void OnLoadingCompleted() override { this->FetchDataFromBackend(); }

  // `operation` is the field of the query, which also names the answer.
  void Fetch(const std::string& operation) {
    const std::string query = "mutation " + operation + "($action: String!) { " + operation + "(action: $action) }";
    const auto onAnswer = [this](bool isSuccess, const Answer& answer) {
      if (!isSuccess) return ControlForIAP();  // the saved offer is still for sale
      _waitingAnswer = answer;
      if (!IsPurchasing()) ApplyWaitingAnswer();
    };
    MarketingSDK::BackendServiceManager().template SendQueryForJson<Answer>(operation, query, {this, onAnswer},
                                                                            {{"action", "info"}});
    _secondsRoutine.Stop();
    _secondsRoutine = this->StartRoutine(Engine::EverySecond([this] {
      if (!HasOffer()) return;
      AnnounceUpdate();
      this->DataUpdated();
    }));
  }

  // Sells the products of the present offer. An available handler of the same ones is kept.
  void ControlForIAP() {
    if (IsPurchasing() || !this->CanShowInMainMenu(EventButtonShowType::Normal)) return;
    std::vector<std::string> ids = ProductIds();
    std::erase(ids, "");
    const auto& handler = this->IAPPurchaseHandler();
    if (handler && handler->IsAvailable() && ids == _soldProductIds) return UpdatePrices();
    _soldProductIds = ids;
    this->ConfigureForIAP(std::move(ids), [this](const std::string& id) { return OnPurchased(id); },
                          {this, [this](const std::string& id, const IAPProductMeta& meta) { OnUpdated(id, meta); }},
                          {});
  }

  void Purchase(const std::string& productId, const std::string& screenName, const Action<bool>& onResult) {
    const auto finish = [this, onResult](bool isSuccess) {
      onResult(isSuccess);
      ApplyWaitingAnswer();
    };
    this->IAPPurchaseHandler()->Purchase(productId, screenName, {this, [finish](const std::string&) { finish(true); }},
                                         {this, [finish](const std::string&, IAPFailureReason) { finish(false); }});
  }

  // Drops the saved offer unless it is the answered one. `id` is empty when there is none. An offer that comes back,
  // such as after an error of the backend, still knows what was bought and collected.
  template <class Offer>
  void DropOtherOffer(const std::string& id, std::optional<Offer>& saved, std::optional<Offer>& dropped) {
    if (saved && saved->eventId == id) return;
    if (saved) GrantPendingPurchases();
    const std::optional<Offer> last = std::exchange(saved, {});
    if (dropped && dropped->eventId == id) saved = std::exchange(dropped, {});
    if (last) dropped = last;
  }

 private:
  // Grants what an earlier run has paid for. Later the offer that says what it contains is gone.
  void GrantPendingPurchases() {
    for (const std::string& id : ProductIds())
      while (IAPManagerSaveData::IsPending(id)) {
        const SaveTransaction transaction;
        if (!OnPurchased(id)) break;
        IAPManagerSaveData::GivenRewardsForPurchase(id);
      }
  }

  void ApplyWaitingAnswer() {
    const auto answer = std::exchange(_waitingAnswer, {});
    if (!answer) return;
    ApplyAnswer(*answer);
    ControlForIAP();  // first, so that an open popup draws the prices
    AnnounceUpdate();
    this->BackendAnswered();
  }

  // A new offer of the same products has no prices yet, and the handler tells them only once.
  void UpdatePrices() {
    for (const std::string& id : _soldProductIds)
      if (Iap::ProductInfo info; MarketingSDK::IAP().TryGetProductInfo(id, info))
        OnUpdated(id, StoreUtils::GetMeta(info));
  }

  std::vector<std::string> _soldProductIds;
  std::optional<Answer> _waitingAnswer;
  Engine::Routine _secondsRoutine;
};
