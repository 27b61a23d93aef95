/*
 * Connects the home page with the popup of the chain: it shows the time left and an exclamation
 * sign, and a tap sends the request that opens the popup. The state is the saved chain, read
 * afresh on each call, so both methods first check that there still is one.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "events/framework/AEventButton.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"
#include "store/offers/chain/ChainRewardsEventManager.h"
#include "store/offers/chain/ChainRewardsEventPopupProperties.h"
#include "ui/menu/floating/HomePageElement.h"

namespace {

// The button of the chain of rewards on the home page.
class ChainRewardsEventButton : public AEventButton {
 public:
  IBaseEventManager* BaseEventManager() const override { return ChainRewardsEventManager::Instance().Get(); }

 protected:
  using AEventButton::UpdateView;

  void UpdateView() override {
    const auto& chain = ChainRewardsEventSaveData::chainRewardsEventData;
    if (!chain) return;
    // The sign is per chain: a new one starts with the flag unset and shows it again.
    ChangeExclamationSignState(!chain->isPopupEverOpened);
    UpdateView(chain->endDateTime - TimeManager::GetSystemTime());
  }

  void OnGenericButtonClicked() override {
    auto& chain = ChainRewardsEventSaveData::chainRewardsEventData;
    if (!chain) return;
    ChangeCanvasOverridingState(false);
    Signals::Get<RequestHideTutorial>().Dispatch();
    // The second flag belongs to the feature, not to the chain. With it set,
    // ChainRewardsEventManager skips the first-time pointer at the button, which a player who has
    // just tapped it does not need.
    chain->isPopupEverOpened = ChainRewardsEventSaveData::IsAutoPopupShown = true;
    SaveManager::SaveClassAtFrameEnd<ChainRewardsEventSaveData>();
    ChangeExclamationSignState(false);
    Signals::Get<RequestShowChainRewardsEventPopup>().Dispatch(std::make_shared<ChainRewardsEventPopupProperties>());
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::ChainRewards);
  }

 private:
  BOOST_DESCRIBE_CLASS(ChainRewardsEventButton, (AEventButton), (), (), ())
};
ENGINE_COMPONENT(ChainRewardsEventButton);

const HomePageElement ChainButton({HomeSlot::RightColumn, "store/ChainRewardsButton",
                                   KnotwellEventType::ChainRewardsEvent});

}  // namespace
