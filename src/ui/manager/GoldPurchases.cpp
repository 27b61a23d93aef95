#include <optional>
#include <string>
#include <utility>

#include "app/game/GameManager.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/BoardState.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "meta/rewards/PlayerHealthRemoteConfigs.h"
#include "player/BoosterUtils.h"
#include "player/GlobalSaveData.h"
#include "player/SuperPowerSaveData.h"
#include "store/purchases/GoldPack.h"
#include "store/purchases/PurchasePopupProperties.h"
#include "store/purchases/StoreForGold.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/manager/UIInputBlockController.h"
#include "ui/popups/WarningProps.h"

namespace {

using Game::Common::Utils::Convert;
using Game::Modules::InAppPurchasing::PurchaseIAPProductDelayed;
using Game::Modules::InAppPurchasing::PurchaseIAPProductFailed;
using Game::Modules::InAppPurchasing::PurchaseIAPProductSucceeded;
using Game::Modules::InAppPurchasing::PurchaseIAPStarted;

// Sells boosters, super powers and life refills for gold, and shows the wait popup during a store purchase.
class GoldPurchases : public Component {
 public:
  void OnCreated() override {
    Signals::Get<SuperPowerPanelButtonClickSignal>().AddListener(this, &SuperPowerPanel_OnSuperPowerClicked);
    Signals::Get<SuperPowerBuySignal>().AddListener(this, &GoldPurchases::BuySuperPower);
    Signals::Get<UI::Popups::Booster::BoosterUIItemPurchasePopSignal>().AddListener(
        this, [](BoosterType type) { OpenPurchasePopup(Convert(type)); });
    Signals::Get<BoosterBuySignal>().AddListener(this, &GoldPurchases::BuyBooster);
    Signals::Get<NoMoreLivesRefillSignal>().AddListener(this, &NoMoreLivesPopup_OnRefill);
    Signals::Get<PurchaseIAPStarted>().AddListener(this, &GoldPurchases::OnPurchaseIAPStarted);
    Signals::Get<PurchaseIAPProductSucceeded>().AddListener(
        this, [this](const std::string& productId, const std::string&) { EndWait(productId); });
    Signals::Get<PurchaseIAPProductFailed>().AddListener(
        this, [this](const std::string& productId, IAPFailureReason) { EndWait(productId); });
    Signals::Get<PurchaseIAPProductDelayed>().AddListener(this, &GoldPurchases::EndWait);
  }

 private:
  static constexpr const char* WaitReason = "StorePurchaseRequested";

  static UIFrame& Frame() { return *UIFrameHelper::UIFrame; }

  static DiffInfo SaleInfo(DiffReason reason, DiffReasonAction action) {
    return {reason, action, LevelManager::Instance()->CurrentLevel()->id, GlobalSaveData::Level()};
  }

  // None for an unknown type, which is logged.
  static const char* PanelOf(SuperPowerType type) {
    switch (type) {
      case SuperPowerType::TileBreaker: return "TileBreakerPanel";
      case SuperPowerType::RowBreaker: return "RowBreakerPanel";
      case SuperPowerType::ColumnBreaker: return "ColumnBreakerPanel";
    }
    Log::Error("Unknown super power type {}", static_cast<int>(type));
    return nullptr;
  }

  static void OpenPurchasePopup(PurchasePopupType type) {
    Frame().OpenWindow("PurchasePopup", std::make_shared<PurchasePopupProperties>(type));
  }

  static void SuperPowerPanel_OnSuperPowerClicked(SuperPowerType type) {
    BoardManager& board = *BoardManager::Instance();
    const char* panel = PanelOf(type);
    if (!panel || board.BoardState == BoardState::SuperPowerSelected || !board.IsLinkStackEmpty()) return;
    if (SuperPowerSaveData::GetSuperPowerCount(type) >= 1) {
      if (board.SuperPowers.SuperPowerSelected(type)) Frame().ShowPanel(panel);
    } else if (board.CanSwitchBoardState()) {
      Signals::Get<UIManagerRequestBoardStateChangeSignal>().Dispatch(BoardState::InGamePurchase);
      OpenPurchasePopup(Convert(type));
    }
  }

  void BuySuperPower(SuperPowerType type) {
    const char* panel = PanelOf(type);
    if (!panel) return;
    const GoldPack pack = GoldPack::Of(Convert(type));
    if (!HasGoldOrOpenStore(pack.Cost, pack.CallerScreen, {this, [this, type] { BuySuperPower(type); }})) return;
    const DiffInfo diffInfo = SaleInfo(DiffReason::store_currency, DiffReasonAction::purchase_super_power);
    Signals::Get<RequestSpendGold>().Dispatch(pack.Cost, diffInfo, true);
    Signals::Get<RequestIncreaseSuperPowerCount>().Dispatch(type, pack.Amount, diffInfo, true);
    Frame().CloseWindow("PurchasePopup");
    Frame().ShowPanel(panel);
    // A board that refuses the selection must not stay in the purchase state.
    BoardManager& board = *BoardManager::Instance();
    if (!board.SuperPowers.SuperPowerSelected(type) && board.BoardState == BoardState::InGamePurchase)
      Signals::Get<UIManagerRequestBoardStateChangeSignal>().Dispatch(BoardState::UserControl);
  }

  void BuyBooster(BoosterType type) {
    if (type < BoosterType::Rocket || type > BoosterType::ColorBlaster) return;
    const GoldPack pack = GoldPack::Of(Convert(type));
    if (!HasGoldOrOpenStore(pack.Cost, pack.CallerScreen, {this, [this, type] { BuyBooster(type); }})) return;
    const DiffInfo diffInfo = SaleInfo(DiffReason::store_currency, DiffReasonAction::purchase_booster);
    Signals::Get<RequestSpendGold>().Dispatch(pack.Cost, diffInfo, true);
    Signals::Get<RequestIncreaseBoosterCount>().Dispatch(type, pack.Amount, diffInfo, true);
    Frame().CloseWindow("PurchasePopup");
  }

  // The popup has checked the gold.
  static void NoMoreLivesPopup_OnRefill(bool isRefillToStartGameplay) {
    using Config = PlayerHealthRemoteConfigs;
    const DiffInfo diffInfo = SaleInfo(DiffReason::no_more_life, DiffReasonAction::fill_life_with_gold);
    Signals::Get<RequestSpendGold>().Dispatch(Config::PlayerHealthRefillCost, diffInfo, true);
    Signals::Get<RequestIncreasePlayerHealth>().Dispatch(Config::PlayerHealthRefillAmount, diffInfo, true);
    // The check also records that this level costs a life, which the refused start did not.
    GameManager& game = *GameManager::Instance();
    if (isRefillToStartGameplay && game.CanStartGamePlay()) game.StartGameplay();
  }

  void OnPurchaseIAPStarted(const std::string& productId) {
    if (std::exchange(_awaitedProductId, productId)) return;  // the wait is on already
    _inputBlock.Set(true);
    Signals::Get<MainMenuChangeScrollableStateRequest>().Dispatch(WaitReason, false);
    Frame().OpenWindow("WaitingForPurchasePopup");
  }

  // The store also reports earlier purchases that it delivers late. They must not end this wait.
  void EndWait(const std::string& productId) {
    if (_awaitedProductId != productId) return;
    _awaitedProductId.reset();
    Frame().CloseWindow("WaitingForPurchasePopup");
    _inputBlock.Set(false);
    Signals::Get<MainMenuChangeScrollableStateRequest>().Dispatch(WaitReason, true);
  }

  std::optional<std::string> _awaitedProductId;
  InputBlock _inputBlock{WaitReason};

  BOOST_DESCRIBE_CLASS(GoldPurchases, (Component), (), (), ())
};
ENGINE_COMPONENT(GoldPurchases);

}  // namespace
