/*
 * Shows one pack for gold, with the pack's type deciding the visible container, the title, the
 * price and the signal that the buy button sends. Setting the properties arranges the type's look,
 * and opening then fills in the pack sizes and the player's gold, which a signal keeps current.
 * The popup neither checks nor takes gold itself: buying only dispatches a request, and the gold
 * button leads to the store.
 */
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "foundation/enums/BoardState.h"
#include "foundation/enums/GameState.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/records/SerializedDictionary.h"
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
#include "ui/widgets/controls/PriceLook.h"

namespace {

// What the popup shows for one kind of pack.
struct PurchasePopupContent {
  Ref<Object> container;
  Engine::LocalisedText titleDescriptionTextKey;
  Ref<Engine::Label> purchaseAmount;
  BOOST_DESCRIBE_CLASS(PurchasePopupContent, (), (container, titleDescriptionTextKey, purchaseAmount), (), ())
};

// Offers a pack of boosters or super powers for gold. GoldPurchases carries out the sale.
class PurchasePopup : public AWindowController<PurchasePopupProperties> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<GenericButton> goldBuyButton, buyButton;
  Ref<Engine::Label> goldAmount, buyPurchaseGoldAmount;
  Ref<Engine::Image> buyButtonOuterImage;
  // A type without an entry here gets no container and no title of its own.
  SerializedDictionary<PurchasePopupType, PurchasePopupContent> contents;

  // A background click takes the same path as the close button, so the board state is handled
  // there too.
  void On_BackgroundClickClose() override { OnClickedCloseButton(); }

 protected:
  void AddListeners() override {
    basePopupController->DeclineButtonClicked.Add(this, &PurchasePopup::OnClickedCloseButton);
    buyButton->Clicked.Add(this, &PurchasePopup::OnClickedBuyButton);
    goldBuyButton->Clicked.Add(this, &PurchasePopup::OnGoldBuyButtonClicked);
    Signals::Get<PlayerGoldChanged>().AddListener(this, &PurchasePopup::OnPlayerGoldChanged);
  }

  void OnPropertiesSet() override {
    for (const auto& [type, content] : contents) {
      // Each container is switched, not just the matching one, so that one left active by an
      // earlier type disappears.
      content.container->SetActive(type == Type());
      if (type == Type()) basePopupController->UpdateTitleText(content.titleDescriptionTextKey);
    }
    PriceLook::Show(*buyPurchaseGoldAmount, GoldPack::Of(Type()).Cost);
    ArrangeLevelHardnessBasedUI();
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    basePopupController->Show(false, "", false);
    SetPurchaseAmountTextsFromRemote();
    OnPlayerGoldChanged();
  }

 private:
  PurchasePopupType Type() const { return Properties().PurchasePopupType; }
  // This relies on the order of the enum: boosters stand before TileBreaker, and super powers
  // start with it.
  bool IsSuperPower() const { return Type() >= PurchasePopupType::TileBreaker; }
  void OnPlayerGoldChanged() { goldAmount->text = Engine::ToText(GlobalSaveData::PlayerGold()); }

  void SetPurchaseAmountTextsFromRemote() {
    for (const auto& [type, content] : contents)
      content.purchaseAmount->text = Format("x{}", GoldPack::Of(type).Amount);
  }

  void ArrangeLevelHardnessBasedUI() {
    // This difficulty keeps the sprite that the button already has.
    if (CurrentDifficulty() == LevelDifficulty::CI) return;
    const BasePopupController& frame = *basePopupController;
    buyButtonOuterImage->sprite =
        ForSkin(CurrentSkin(), frame.normalLevelConfirmButtonOutSprite, frame.hardLevelConfirmButtonOutSprite,
                frame.veryHardLevelConfirmButtonOutSprite);
  }

  void OnGoldBuyButtonClicked() {
    // The suffix tells the gold button's visits apart from others by the same caller: a
    // CallerScreen of "abc" becomes "abc_gold".
    OpenStoreForGold(contents.contains(Type()) ? Format("{}_gold", GoldPack::Of(Type()).CallerScreen) : "undefined");
  }

  void OnClickedBuyButton() {
    // The types are converted by position, so the boosters and the powers must have the same order
    // in their own enums as in PurchasePopupType. If TileBreaker were 3, type 4 would be sent as
    // power 1, and type 2 as booster 2.
    const int index = static_cast<int>(Type()), firstPower = static_cast<int>(PurchasePopupType::TileBreaker);
    if (IsSuperPower())
      Signals::Get<SuperPowerBuySignal>().Dispatch(static_cast<SuperPowerType>(index - firstPower));
    else
      Signals::Get<BoosterBuySignal>().Dispatch(static_cast<BoosterType>(index));
  }

  void OnClickedCloseButton() {
    // A super power popup can be open in the middle of a level, and the board must then be asked
    // to take the player's moves again. Booster popups, and those outside gameplay, leave the
    // board state alone.
    if (IsSuperPower() && GameStatus::CurrentGameState == GameState::Gameplay)
      Signals::Get<UIManagerRequestBoardStateChangeSignal>().Dispatch(BoardState::UserControl);
    UI_Close();
  }

  using Base = AWindowController<PurchasePopupProperties>;
  // Reflection sees only the fields named here, so a new serialized reference must be added to the
  // list.
  BOOST_DESCRIBE_CLASS(PurchasePopup, (Base),
                       (basePopupController, goldBuyButton, buyButton, goldAmount, buyPurchaseGoldAmount,
                        buyButtonOuterImage, contents),
                       (), ())
};
ENGINE_COMPONENT(PurchasePopup);

}  // namespace
