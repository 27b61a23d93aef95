/*
 * Holds what the rows of the store list share, while subclasses fill in their own widgets in
 * OnInitialized. Initialize has to run before the product data is read or the button is used,
 * because those go through the purchase handler, which does not exist until then. Visibility
 * depends on the collapsed flag, the stock and the prerequisites, and is applied only when
 * CheckVisibility runs.
 */
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/text/Label.h"
#include "store/purchases/IAPPurchaseHandler.h"
#include "ui/widgets/controls/GenericButton.h"

// Base of one product in the store list. It shows the price, starts the purchase and decides whether it is visible.
class AStoreUIItem : public Component {
 public:
  Ref<GenericButton> buyButton;
  Ref<Engine::Label> costText;

  Iap::ItemType IAPItemType = Iap::ItemType::IapItem;
  bool IsOffer = false;
  std::vector<IAPItemReward> IAPItemRewards;
  Event<AStoreUIItem&> OnItemPurchased;

  void Initialize(Iap::ItemType itemType, int sortNumber, const std::string& productId, bool isOffer);
  void CheckVisibility() { GetObject().SetActive(IsVisible()); }
  // Only stores the flag. The row changes when CheckVisibility is called next.
  void SetIsCollapsed(bool isCollapsed) { _isCollapsed = isCollapsed; }

  const std::string& ProductId() const { return _productId; }
  // The result can be null, so test it before use.
  const IAPProductData* ProductData() const { return IAPPurchaseHandler->IAPProductData(); }
  std::string Title() const;  // in the current language; empty without a catalogue record

  virtual int SortNumber() const { return _sortNumber; }
  virtual bool AreTimesInSeconds() const { return false; }
  virtual bool ShouldSaveRewards() const { return true; }  // false: the item's manager grants
  virtual bool HasStock() const;
  virtual bool IsVisible() const;
  virtual bool IsPurchasing() const { return IAPPurchaseHandler->IsPurchasing(); }
  virtual void OnIAPInfoUpdated() {}

  void OnCreated() override { buyButton->Clicked.Add(this, &AStoreUIItem::OnBuyButtonClicked); }

 protected:
  static constexpr const char* PurchaseScreenName = "store_panel";

  virtual void OnBuyButtonClicked() { IAPPurchaseHandler->Purchase(PurchaseScreenName); }
  // Called last by Initialize, when the handler, the rewards and the visibility are already set.
  virtual void OnInitialized() = 0;

  // The member has the same name as its type, so the type needs the leading colons.
  std::shared_ptr<::IAPPurchaseHandler> IAPPurchaseHandler;

 private:
  bool OnPurchased();

  std::string _productId;
  int _sortNumber = 0;
  bool _isCollapsed = false;

  BOOST_DESCRIBE_CLASS(AStoreUIItem, (Component), (buyButton, costText), (), ())
};
