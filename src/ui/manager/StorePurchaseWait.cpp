#include <optional>
#include <string>
#include <utility>

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/StoreSignals.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/menu/pager/MenuBlock.h"

namespace {

using Game::Modules::InAppPurchasing::PurchaseIAPProductDelayed;
using Game::Modules::InAppPurchasing::PurchaseIAPProductFailed;
using Game::Modules::InAppPurchasing::PurchaseIAPProductSucceeded;
using Game::Modules::InAppPurchasing::PurchaseIAPStarted;

// Shows the wait popup and blocks input while the platform store handles a purchase for money.
class StorePurchaseWait : public Component {
 public:
  // Subscribes first, because an exception in another listener would leave input blocked.
  static constexpr int Order = -900;

  void OnCreated() override {
    Signals::Get<PurchaseIAPStarted>().AddListener(this, &StorePurchaseWait::Begin);
    Signals::Get<PurchaseIAPProductSucceeded>().AddListener(
        this, [this](const std::string& productId, const std::string&) { End(productId); });
    Signals::Get<PurchaseIAPProductFailed>().AddListener(
        this, [this](const std::string& productId, IAPFailureReason) { End(productId); });
    Signals::Get<PurchaseIAPProductDelayed>().AddListener(this, &StorePurchaseWait::End);
  }

 private:
  void Begin(const std::string& productId) {
    if (std::exchange(_productId, productId)) return;  // the wait is on already
    _menuBlock.Set(true);
    UIFrameHelper::UIFrame->OpenWindow("WaitingForPurchasePopup");
  }

  // The store also reports earlier purchases that it delivers late. They must not end this wait.
  void End(const std::string& productId) {
    if (_productId != productId) return;
    _productId.reset();
    _menuBlock.Set(false);
    UIFrameHelper::UIFrame->CloseWindow("WaitingForPurchasePopup");
  }

  std::optional<std::string> _productId;
  MenuBlock _menuBlock{MainMenuScrollBlockReasons::StorePurchaseRequested};

  BOOST_DESCRIBE_CLASS(StorePurchaseWait, (Component), (), (), ())
};
ENGINE_COMPONENT(StorePurchaseWait);

}  // namespace
