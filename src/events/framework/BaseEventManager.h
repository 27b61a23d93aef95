#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "events/framework/EventSystemController.h"
#include "events/framework/IBaseEventManager.h"
#include "foundation/enums/RewardTypes.h"
#include "foundation/managers/Singleton.h"
#include "foundation/signals/GameFlowSignals.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"

class IAPPurchaseHandler;
struct IAPProductMeta;

// Base of the manager of a live event or an offer. Put the component into a template in assets/templates/managers/;
// it registers itself for the automatic popups.
template <class T>
class BaseEventManager : public Singleton<T>, public IBaseEventManager {
 public:
  const std::shared_ptr<::IAPPurchaseHandler>& IAPPurchaseHandler() const { return _iapPurchaseHandler; }

  virtual bool CanPlayEarnAnimationAfterLevelFinished() { return false; }
  static bool HasEarnAnimation() {
    return Singleton<T>::Instance() && Singleton<T>::Instance()->CanPlayEarnAnimationAfterLevelFinished();
  }
  virtual Game::MenuRewards::MenuRewardsAcquireType GetEventMenuRewardType(int /*userRank*/) {
    return Game::MenuRewards::MenuRewardsAcquireType::Default;
  }

  void OnCreated() override {
    Singleton<T>::OnCreated();
    if (!this->IsInstance()) return;
    EventSystemController::Register(*this);
    Signals::Get<::GameIsClosedOrCrashedOnGameplay>().AddListener(this,
                                                                  &BaseEventManager::GameIsClosedOrCrashedOnGameplay);
    ListenToLevelFinished();
    MarketingSDK::RemoteConfig().OnLoadingCompleted.Add(this, [this] {
      ListenToLevelFinished();
      OnLoadingCompleted();
    });
  }

 protected:
  virtual void OnLoadingCompleted() = 0;             // The remote values and the saves can be read.
  virtual void OnLevelFinished(bool isSuccess) = 0;  // After a win the player's level is already the next one.
  virtual void GameIsClosedOrCrashedOnGameplay() {}

  // Replaces the purchase handler. `onPurchased` returns whether it granted. The caller includes the handler's header.
  template <class Handler = ::IAPPurchaseHandler, class Meta = IAPProductMeta>
  void ConfigureForIAP(std::vector<std::string> productIds, std::function<bool(const std::string&)> onPurchased,
                       std::type_identity_t<Action<std::string, Meta>> onUpdated,
                       std::type_identity_t<Action<Handler&>> onInitialized) {
    if (Handler* old = _iapPurchaseHandler.get()) old->Dispose();
    _iapPurchaseHandler = std::make_shared<Handler>(std::move(productIds), std::move(onPurchased), std::move(onUpdated),
                                                    std::move(onInitialized));
  }

 private:
  // Subscribing again when loading is done puts the manager behind the game manager and before the registry, whatever
  // the order of creation was.
  void ListenToLevelFinished() {
    Signals::Get<LevelFinished>().RemoveListener(this, &BaseEventManager::OnLevelFinished);
    Signals::Get<LevelFinished>().AddListener(this, &BaseEventManager::OnLevelFinished);
  }

  std::shared_ptr<::IAPPurchaseHandler> _iapPurchaseHandler;
};

// Base of an event that is simulated on the device.
template <class T>
class OfflineBaseEventManager : public BaseEventManager<T> {};
