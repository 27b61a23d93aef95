/*
 * Turns a bundle of rewards into pooled items, shows them through shared popup properties, and
 * passes the rewards on by signal once the popup has closed. A filled _properties means that the
 * popup is waiting or open. Closing and hiding both take it with an exchange, so just one of them
 * settles the items and reports the popup as gone.
 */
#include "engine/assets/RegisterComponent.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/utils/RewardKinds.h"
#include "meta/rewards/MenuRewardControllerBase.h"
#include "meta/rewards/items/MenuPoolManager.h"
#include "meta/rewards/popup/BaseRewardEarnPopup.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

// Shows a bundle in the reward popup, and hands its contents to their own controllers when the popup closes.
class PopupRewardEarnController : public MenuRewardControllerBase {
 protected:
  void OnShow() override {
    const PopupRewardEarnData& data = DataAs<PopupRewardEarnData>();
    auto items = MenuPoolManager::Instance()->GetConfiguredItemsFromPool(data.RewardDatas, GetObject());
    // With no items there is no popup: the contents play directly, and _properties stays null, so
    // OnHide skips its popup part.
    if (!items || items->empty()) return PlayContents();

    const PopupShowProperties& show = data.ShowProperties;
    _properties = std::make_shared<BaseRewardEarnPopupProperties>(
        Action<>(this, &PopupRewardEarnController::OnPopupClosed), std::move(*items), show.AcquireType, show.Title,
        show.Description, show.AnimateTitle, show.ShouldSkewText);
    // Sent before the delay, so the popup already counts as shown while it waits. The matching
    // false comes from OnPopupClosed or OnHide.
    Signals::Get<RewardEarnPopupStateChanged>().Dispatch(true);
    const Action<> open = WhileShown([this] { Signals::Get<RequestShowRewardEarnPopup>().Dispatch(_properties); });
    if (show.PopupDelay > 0)
      Game::Common::Utils::DelayedCall(show.PopupDelay, open);
    else
      open();
  }

  void OnHide() override {
    MenuPoolManager& pool = *MenuPoolManager::Instance();
    if (const auto properties = std::exchange(_properties, nullptr)) {
      // Emptied before CloseWindow, so that a forced close does not call back into OnPopupClosed
      // and play the contents of a controller that is being hidden.
      properties->CloseAction = {};
      UIFrameHelper::UIFrame->CloseWindow(BaseRewardEarnPopup::Id, true);
      pool.ReturnRewardAnimationItemsToPool(properties->AnimationItems);
      Signals::Get<RewardEarnPopupStateChanged>().Dispatch(false);
    }
    // Items that have landed are no longer in the store, and may be in use elsewhere by now.
    pool.ReturnRewardAnimationItemsToPool(pool.GetTemporarilyStoredAnimationItems(GetObject()));
  }

 private:
  void OnPopupClosed() {
    // A second call, or one that arrives after OnHide, finds null here and returns before it can
    // give items back twice.
    const auto properties = std::exchange(_properties, nullptr);
    if (!properties) return;
    Signals::Get<RewardEarnPopupStateChanged>().Dispatch(false);

    MenuPoolManager& pool = *MenuPoolManager::Instance();
    RewardAnimationItems flyingOn;
    for (const Ref<BaseRewardAnimationUIItem>& item : properties->AnimationItems) {
      if (Game::Common::IsHudReward(item->EventRewardType())) {
        pool.ReturnRewardAnimationItemToPool(*item);  // The counter controllers fly items of their own.
      } else {
        // This is the same object that OnHide passes to the pool when it asks for the stored
        // items.
        item->GetObject().SetParent(&GetObject());
        flyingOn.push_back(item);
      }
    }
    // Storing the items and updating the two reward types below come before PlayContents, because
    // the contents may start within its dispatch.
    pool.TemporarilyStoreAnimationItems(std::move(flyingOn));
    for (const std::shared_ptr<MenuRewardsData>& data : DataAs<PopupRewardEarnData>().RewardDatas) {
      if (auto* elements = dynamic_cast<BoardElementEarnData*>(data.get())) elements->UpdateGetPlaedItemsFromPool(true);
      if (auto* boost = dynamic_cast<DoubleBoosterRewardData*>(data.get())) boost->UpdateGetPlacedItemFromPool(true);
    }
    PlayContents();
  }

  // Reached after the popup or instead of it. The callback calls Hide, so this controller stays
  // shown until the receiver of the signal runs it.
  void PlayContents() {
    Signals::Get<RequestShowMenuRewardsDataImmediate>().Dispatch(DataAs<PopupRewardEarnData>().RewardDatas,
                                                                 WhileShown([this] { Hide(); }));
  }

  std::shared_ptr<BaseRewardEarnPopupProperties> _properties;  // while the popup waits or is open

  BOOST_DESCRIBE_CLASS(PopupRewardEarnController, (MenuRewardControllerBase), (), (), ())
};
ENGINE_COMPONENT(PopupRewardEarnController);

}  // namespace
