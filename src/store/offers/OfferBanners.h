#pragma once
#include "foundation/Names.h"
#include "ui/popups/AIndependentUIPanel.h"

enum class OfferPlacementType { None, NoMoreLivesPopup, OutOfMovePopup, LevelFailPopup };

// Says where the offer banners are shown and what follows a purchase.
class OfferBannersProperties : public IIndependentUIProperties {
 public:
  OfferBannersProperties(Action<> onOfferPurchaseCompleted, Ref<Object> parent, Vec2 anchoredPosition,
                         ::OfferPlacementType offerPlacementType, int offeredMoveCount)
      : OnOfferPurchaseCompleted(std::move(onOfferPurchaseCompleted)),
        AnchoredPosition(anchoredPosition),
        OfferPlacementType(offerPlacementType),
        OfferedMoveCount(offeredMoveCount),
        _parent(parent) {}

  Action<> OnOfferPurchaseCompleted;
  Vec2 AnchoredPosition;
  ::OfferPlacementType OfferPlacementType;
  int OfferedMoveCount;  // -1 except on the out-of-moves panel

  Object* Parent() const override { return _parent.Get(); }
  bool CheckForAlreadyShown() const override { return false; }

 private:
  Ref<Object> _parent;
};

// Offers at the end of a level; none as yet.
class OfferBanners : public AIndependentUIPanel<OfferBannersProperties> {
 public:
  static bool CanShowRescueOrLtoBanner(OfferPlacementType /*placement*/) { return false; }

 protected:
  void OnShown() override {}
  void OnHidden() override {}

 private:
  using Base = AIndependentUIPanel<OfferBannersProperties>;
  BOOST_DESCRIBE_CLASS(OfferBanners, (Base), (), (), ())
};
