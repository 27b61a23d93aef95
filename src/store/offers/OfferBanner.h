#pragma once
#include <string>

#include "engine/canvas/Pointer.h"
#include "engine/canvas/RectTransform.h"
#include "engine/text/Label.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/controls/TimerWidget.h"

enum class OfferPlacementType { None, NoMoreLivesPopup, OutOfMovePopup, LevelFailPopup };
// The names are the keys of the remote priorities.
BOOST_DEFINE_ENUM_CLASS(OfferBannersType, RescueOffer, LimitedTimeOffer, JourneyPassOffer)

std::string GetOfferScreenName(OfferPlacementType placement);  // for analytics; empty for None

// Base of the banners in the carousel of the level-end screens.
class OfferBanner : public Component, public Engine::PressHandler {
 public:
  Ref<Engine::Label> titleText, descriptionText, costText;
  Ref<TimerWidget> timerWidget;
  Ref<GenericButton> activateButton;

  Event<> OnOfferPurchaseCompleted;
  int OfferedMoveCount = 0;
  ::OfferPlacementType OfferPlacementType = ::OfferPlacementType::None;

  virtual bool CanBeShown(::OfferPlacementType offerPlacementType) = 0;
  virtual void CheckForDisplay(int offeredMoveCount, ::OfferPlacementType offerPlacementType) = 0;  // shows or hides
  virtual OfferBannersType GetOfferBannersType() const = 0;
  virtual std::string DisplayedProductId() const { return {}; }  // of an offer that is reported to analytics

  Engine::RectTransform& RectTransform() const { return GetObject().GetRect(); }
  bool IsDisplaying() const { return GetObject().IsActive(); }

  void OnCreated() override;
  void OnPointerDown(Engine::PointerEvent&) override;

  static constexpr Engine::Note Notes[] = {{"descriptionText", Engine::MayBeUnbound}};

 protected:
  virtual void OnActivateButtonClicked() = 0;

 private:
  BOOST_DESCRIBE_CLASS(OfferBanner, (Component), (titleText, descriptionText, timerWidget, activateButton, costText),
                       (), ())
};
