#pragma once
#include "foundation/Names.h"
#include "ui/popups/AIndependentUIPanel.h"

enum class OfferBannersPlacement : int { LevelFailPopup, OutOfMovePanel };

class OfferBannersProperties : public IIndependentUIProperties {
 public:
  Action<> onPurchaseCompleted;
  Ref<Object> parent;
  Vec2 anchoredPosition;
  OfferBannersPlacement placement = {};
  int offeredMoveCount = -1;

  Object* Parent() const override { return parent.Get(); }
  bool CheckForAlreadyShown() const override { return false; }
};

// Offers at the end of a level; none as yet.
class OfferBanners : public AIndependentUIPanel<OfferBannersProperties> {
 public:
  static bool CanShowRescueOrLtoBanner(OfferBannersPlacement /*placement*/) { return false; }

 protected:
  void OnShown() override {}
  void OnHidden() override {}

 private:
  using Base = AIndependentUIPanel<OfferBannersProperties>;
  BOOST_DESCRIBE_CLASS(OfferBanners, (Base), (), (), ())
};
