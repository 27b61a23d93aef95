#include "app/game/GameManager.h"
#include "board/effects/RewardSpriteManager.h"
#include "board/effects/camera/BoardCameraSettings.h"
#include "engine/canvas/Image.h"
#include "engine/data/RegisterComponent.h"
#include "engine/text/Label.h"
#include "foundation/enums/BoardState.h"
#include "foundation/enums/GameState.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "player/GlobalSaveData.h"
#include "store/purchases/GoldPack.h"
#include "store/purchases/PurchasePopupProperties.h"
#include "store/purchases/StoreForGold.h"
#include "ui/framework/AWindowController.h"
#include "ui/popups/BasePopupController.h"
#include "ui/widgets/controls/GenericButton.h"

namespace {

// Offers a pack of boosters or super powers for gold. GoldPurchases carries out the sale.
// STAND-IN: the titles and containers for each type, the difficulty outline and the click events are missing.
class PurchasePopup : public AWindowController<PurchasePopupProperties> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<GenericButton> goldBuyButton, buyButton;
  Ref<Engine::Label> goldAmount, buyPurchaseGoldAmount, amountText;
  Ref<Engine::Image> itemImage;

  void On_BackgroundClickClose() override { OnClickedCloseButton(); }

 protected:
  void AddListeners() override {
    basePopupController->DeclineButtonClicked.Add(this, &PurchasePopup::OnClickedCloseButton);
    buyButton->Clicked.Add(this, &PurchasePopup::OnClickedBuyButton);
    goldBuyButton->Clicked.Add(this,
                               [this] { OpenStoreForGold(Format("{}_gold", GoldPack::Of(Type()).CallerScreen)); });
    Signals::Get<PlayerGoldChanged>().AddListener(this, &PurchasePopup::OnPlayerGoldChanged);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    basePopupController->Show(false, "", false);
    const GoldPack pack = GoldPack::Of(Type());
    itemImage->sprite = RewardSpriteManager::GetRewardSprite(pack.Reward);
    amountText->text = Format("x{}", pack.Amount);
    buyPurchaseGoldAmount->text = Engine::ToText(pack.Cost);
    OnPlayerGoldChanged();
  }

 private:
  PurchasePopupType Type() const { return Properties().PurchasePopupType; }
  bool IsSuperPower() const { return Type() >= PurchasePopupType::TileBreaker; }
  void OnPlayerGoldChanged() { goldAmount->text = Engine::ToText(GlobalSaveData::PlayerGold()); }

  void OnClickedBuyButton() {
    const int index = static_cast<int>(Type()), firstPower = static_cast<int>(PurchasePopupType::TileBreaker);
    if (IsSuperPower())
      Signals::Get<SuperPowerBuySignal>().Dispatch(static_cast<SuperPowerType>(index - firstPower));
    else
      Signals::Get<BoosterBuySignal>().Dispatch(static_cast<BoosterType>(index));
  }

  void OnClickedCloseButton() {
    if (IsSuperPower() && GameManager::CurrentGameState == GameState::Gameplay)
      Signals::Get<UIManagerRequestBoardStateChangeSignal>().Dispatch(BoardState::UserControl);
    UI_Close();
  }

  using Base = AWindowController<PurchasePopupProperties>;
  BOOST_DESCRIBE_CLASS(PurchasePopup, (Base),
                       (basePopupController, goldBuyButton, buyButton, goldAmount, buyPurchaseGoldAmount, amountText,
                        itemImage),
                       (), ())
};
ENGINE_COMPONENT(PurchasePopup);

}  // namespace
