/*
 * Gives store entries their common widgets, a click handler and an entrance. OnCreated connects
 * the button to OnClick, and subclasses may replace the showing, the hiding, the click and the
 * motion.
 */
#pragma once
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "store/shop/BadgeController.h"
#include "store/shop/ItemAnimator.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/images/MirroredSlicedImage.h"

// Base of a store entry that slides in from the edge of the screen. The store list uses AStoreUIItem instead.
class BaseStoreItem : public Component {
 public:
  Ref<Object> itemRect;
  // May be unset, in which case no click is connected.
  Ref<GenericButton> button;
  Ref<Engine::Label> costText;
  Ref<Engine::Image> priceSprite;
  Ref<MirroredSlicedImage> backgroundImage;
  Ref<BadgeController> badgeController;
  Ref<ItemAnimator> animator;
  // The resting x at which Animate ends.
  float InitialX = 0;

  virtual bool CanShow() const { return true; }
  virtual void Show() {}
  virtual void Hide() { GetObject().SetActive(false); }
  // The entry jumps to its starting place at the call, even when the delay holds back the motion.
  virtual Engine::Tween Animate(float duration, float delay);

  void OnCreated() override;

 protected:
  virtual void OnClick();

 private:
  BOOST_DESCRIBE_CLASS(BaseStoreItem, (Component),
                       (itemRect, button, costText, priceSprite, backgroundImage, badgeController, animator, InitialX),
                       (), ())
};
