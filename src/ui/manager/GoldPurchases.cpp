/*
 * Turns purchase signals into gold spent and goods granted. A click on a super power either
 * selects it, if the player owns one, or puts the board into the purchase state and opens the
 * purchase popup; the popup's buy signal then comes back here. Each purchase for a super power or
 * booster first checks the gold, then dispatches the spending and the increase with the same
 * DiffInfo, and then closes the popup. Board state ties the two super power steps together: what
 * the click sets, the purchase has to leave again.
 */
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
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "meta/rewards/PlayerHealthRemoteConfigs.h"
#include "player/BoosterUtils.h"
#include "player/GlobalSaveData.h"
#include "player/SuperPowerSaveData.h"
#include "store/purchases/GoldPack.h"
#include "store/purchases/PurchasePopupProperties.h"
#include "store/purchases/StoreForGold.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

using Game::Common::Utils::Convert;

// Sells boosters, super powers and life refills for gold.
class GoldPurchases : public Component {
 public:
  void OnCreated() override {
    // Static handlers need no instance, but are still registered under this component as their
    // listener.
    Signals::Get<SuperPowerPanelButtonClickSignal>().AddListener(this, &SuperPowerPanel_OnSuperPowerClicked);
    Signals::Get<SuperPowerBuySignal>().AddListener(this, &GoldPurchases::BuySuperPower);
    // A booster click goes straight to the popup: unlike a super power click, it has no count,
    // panel or board state to look at.
    Signals::Get<UI::Popups::Booster::BoosterUIItemPurchasePopSignal>().AddListener(
        this, [](BoosterType type) { OpenPurchasePopup(Convert(type)); });
    Signals::Get<BoosterBuySignal>().AddListener(this, &GoldPurchases::BuyBooster);
    Signals::Get<NoMoreLivesRefillSignal>().AddListener(this, &NoMoreLivesPopup_OnRefill);
  }

 private:
  // The UI frame must exist before any of these signals arrives, because the pointer is not
  // tested.
  static UIFrame& Frame() { return *UIFrameHelper::UIFrame; }

  // Stamps a transaction with both the id of the current level and the player's level number. It
  // reads the current level, so one has to be created even for a sale outside the board.
  static DiffInfo SaleInfo(DiffReason reason, DiffReasonAction action) {
    return {reason, action, LevelManager::Instance()->CurrentLevel()->id, GlobalSaveData::Level()};
  }

  // None for an unknown type, which is logged.
  static const char* PanelOf(SuperPowerType type) {
    // There is no default case, so that a compiler can warn when a new enumerator has no panel. A
    // value outside the enum falls through to the log.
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

  // With a count of 2 the power is selected and its panel shown; with 0 the popup opens instead,
  // provided that the board may change its state.
  static void SuperPowerPanel_OnSuperPowerClicked(SuperPowerType type) {
    BoardManager& board = *BoardManager::Instance();
    const char* panel = PanelOf(type);
    // A click is dropped while a power is already selected or while links are still on the stack.
    // These tests come before the count, so they hold back the purchase as well.
    if (!panel || board.BoardState == BoardState::SuperPowerSelected || !board.IsLinkStackEmpty()) return;
    if (SuperPowerSaveData::GetSuperPowerCount(type) >= 1) {
      // The board may refuse the selection, and then no panel appears.
      if (board.SuperPowers.SuperPowerSelected(type)) Frame().ShowPanel(panel);
    } else if (board.CanSwitchBoardState()) {
      // Requested before the popup opens. BuySuperPower looks for this very state when it has to
      // hand the board back.
      Signals::Get<UIManagerRequestBoardStateChangeSignal>().Dispatch(BoardState::InGamePurchase);
      OpenPurchasePopup(Convert(type));
    }
  }

  void BuySuperPower(SuperPowerType type) {
    const char* panel = PanelOf(type);
    if (!panel) return;
    const GoldPack pack = GoldPack::Of(Convert(type));
    // If the gold does not suffice, nothing has been changed yet. The callback runs the whole
    // method again, so the gold is checked anew and not taken for granted after a visit to the
    // store.
    if (!HasGoldOrOpenStore(pack.Cost, pack.CallerScreen, {this, [this, type] { BuySuperPower(type); }})) return;
    const DiffInfo diffInfo = SaleInfo(DiffReason::store_currency, DiffReasonAction::purchase_super_power);
    // Spending and gain share one diffInfo, so both sides of the sale carry the same reason and
    // level.
    Signals::Get<RequestSpendGold>().Dispatch(pack.Cost, diffInfo, true);
    Signals::Get<RequestIncreaseSuperPowerCount>().Dispatch(type, pack.Amount, diffInfo, true);
    Frame().CloseWindow("PurchasePopup");
    Frame().ShowPanel(panel);
    // A board that refuses the selection must not stay in the purchase state.
    BoardManager& board = *BoardManager::Instance();
    // The selection is tried in every case. The state test comes second and leaves a board alone
    // that has meanwhile gone on to another state.
    if (!board.SuperPowers.SuperPowerSelected(type) && board.BoardState == BoardState::InGamePurchase)
      Signals::Get<UIManagerRequestBoardStateChangeSignal>().Dispatch(BoardState::UserControl);
  }

  void BuyBooster(BoosterType type) {
    // Relies on the order of the enum: Rocket must stay the first booster on sale and ColorBlaster
    // the last. A type outside this range is ignored without a log entry.
    if (type < BoosterType::Rocket || type > BoosterType::ColorBlaster) return;
    const GoldPack pack = GoldPack::Of(Convert(type));
    // As with super powers, the callback starts the purchase over, including this check.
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
    GameManager& game = *GameManager::Instance();
    // Asked only after the lives have been requested, since the refill is what should make a start
    // possible. A refill that was not bought for a start ends here.
    if (isRefillToStartGameplay && game.CanStartGamePlay()) game.StartGameplay();
  }

  BOOST_DESCRIBE_CLASS(GoldPurchases, (Component), (), (), ())
};
// The class sits in an unnamed namespace, so no other file can name it; this registration is what
// makes it known to the engine.
ENGINE_COMPONENT(GoldPurchases);

}  // namespace
