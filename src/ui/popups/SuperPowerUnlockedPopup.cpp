/*
 * Opens on RequestShowSuperPowerUnlockedPopup, shows the panel of the unlocked power with its
 * count, and hands the gift to the rewards screen when the player leaves. The route wraps the type
 * from the signal in the properties, and Gifts() links each type to its reward, count and widgets
 * for both display and claim. The claim button, the decline button and the back key all end in
 * Claim, and differ just in the button name sent to analytics.
 */
#include <algorithm>
#include <array>
#include <vector>

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/text/Label.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/economy/EventTypeAmount.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/enums/RewardTypes.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "meta/rewards/MenuRewardsData.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/framework/WindowProperties.h"
#include "ui/popups/BasePopupController.h"
#include "ui/widgets/controls/GenericButton.h"

namespace {

// Names the super power that was unlocked.
class SuperPowerUnlockedPopupProperties : public WindowProperties {
 public:
  explicit SuperPowerUnlockedPopupProperties(Game::Enum::SuperPowerType type = {}) : SuperPowerType(type) {
    isPopup = closeOnBackgroundClick = hideOnForegroundLost = true;
  }

  // The type is written with its namespace because the member bears the same name.
  Game::Enum::SuperPowerType SuperPowerType;
};

// Presents the free super powers that come with an unlock. They were credited before; claiming only animates them.
class SuperPowerUnlockedPopup : public AWindowController<SuperPowerUnlockedPopupProperties> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<Object> tileBreakerPanelGo, rowBreakerPanelGo, columnBreakerPanelGo;
  Ref<Engine::Label> tileBreakerCountText, rowBreakerCountText, columnBreakerCountText;
  Ref<GenericButton> claimButton;

  // Left empty so that a tap beside the popup does not close it past Claim, although the
  // properties set closeOnBackgroundClick.
  void On_BackgroundClickClose() override {}
  bool OnBackKey() override {
    Claim(ClickButtonNames::ExitButton);
    // Reports the key as handled.
    return true;
  }

 protected:
  void AddListeners() override {
    basePopupController->DeclineButtonClicked.Add(this, [this] { Claim(ClickButtonNames::ExitButton); });
    claimButton->Clicked.Add(this, [this] { Claim(ClickButtonNames::Claim); });
  }

  void OnPropertiesSet() override {
    basePopupController->Show(true, "", false);
    // All three panels are set each time, so one left on by an earlier opening is switched off.
    for (const Gift& gift : Gifts()) {
      gift.Panel->SetActive(gift.Type == Properties().SuperPowerType);
      gift.CountText->text = Format("x{}", gift.Count);
    }
  }

 private:
  struct Gift {
    SuperPowerType Type;
    EventRewardType Reward;
    int Count;
    Ref<Object> Panel;
    Ref<Engine::Label> CountText;
  };

  // Built anew on each call, so the counts are the RemoteConfigs values of that moment. A new
  // power needs a row here, and the array size must grow with it.
  std::array<Gift, 3> Gifts() const {
    return {{{SuperPowerType::TileBreaker, EventRewardType::TileBreakerPower, RemoteConfigs::TileBreakerUnlockCount,
              tileBreakerPanelGo, tileBreakerCountText},
             {SuperPowerType::RowBreaker, EventRewardType::RowBreakerPower, RemoteConfigs::RowBreakerUnlockCount,
              rowBreakerPanelGo, rowBreakerCountText},
             {SuperPowerType::ColumnBreaker, EventRewardType::ColumnBreakerPower,
              RemoteConfigs::ColumnBreakerUnlockCount, columnBreakerPanelGo, columnBreakerCountText}}};
  }

  void Claim(const char* buttonName) {
    UI_Close();
    std::vector<EventTypeAmount> items;
    // Makes one item of amount 1 for each piece instead of one item with the whole amount: a count
    // of 3 gives three items. A negative count is raised to 0, because assign takes an unsigned
    // size; the list is then empty, but the reward is still sent.
    for (const Gift& gift : Gifts())
      if (gift.Type == Properties().SuperPowerType) items.assign(std::max(gift.Count, 0), {gift.Reward, 1});
    const auto reward = std::make_shared<BoardElementEarnData>(MenuRewardsType::BoardElementEarn, 1, items);
    // Must be set before the dispatch, which hands the reward over.
    reward->UpdateSplitSameTypeItems(true);
    Signals::Get<RequestShowMenuRewardsDataImmediate>().Dispatch({reward}, {});
    TallymetricEventHelper::SendClickEvent(GameScreenNames::SuperPowerUnlocked, buttonName);
  }

  using Base = AWindowController<SuperPowerUnlockedPopupProperties>;
  BOOST_DESCRIBE_CLASS(SuperPowerUnlockedPopup, (Base),
                       (basePopupController, tileBreakerPanelGo, rowBreakerPanelGo, columnBreakerPanelGo,
                        tileBreakerCountText, rowBreakerCountText, columnBreakerCountText, claimButton),
                       (), ())
};
ENGINE_COMPONENT(SuperPowerUnlockedPopup);

const ScreenRoute SuperPowerUnlockedRoute = ScreenRoute::Open<RequestShowSuperPowerUnlockedPopup>(
    "SuperPowerUnlockedPopup",
    [](SuperPowerType type) { return std::make_shared<SuperPowerUnlockedPopupProperties>(type); });

}  // namespace
