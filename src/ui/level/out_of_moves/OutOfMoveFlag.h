/*
 * Declares a window that plays one banner flight and then reports back through the callback in its
 * properties. The look and timing are public fields listed in the class description, while the
 * running flight and the flag for its completion are private state that opening and closing share.
 */
#pragma once
#include <vector>

#include "engine/base/Curve.h"
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "ui/framework/AWindowController.h"

// Holds the callback that runs after the banner has passed.
class OutOfMoveFlagControllerProperties : public WindowProperties {
 public:
  Action<> OnClose;
};

// The banner that drops through the screen when the last move is spent. It closes itself.
class OutOfMoveFlag : public AWindowController<OutOfMoveFlagControllerProperties> {
 public:
  // In the order of the flight: wait, move in, hold, move out. The pause before the move in also
  // delays its sound.
  float initialDelay = 0, moveInDuration = 0, waitDelayForMoveOut = 0, moveOutDuration = 0;
  Engine::Curve moveInAnimationCurve, moveOutAnimationCurve;
  Ref<Engine::Image> bgImage;
  Ref<Object> rectTransform;
  // Blue, red and purple belong to the normal, hard and very hard skins, here and in the inner
  // text materials.
  Engine::Sprite bgBlueSprite, bgRedSprite, bgPurpleSprite;
  std::vector<Ref<Engine::Label>> titleTexts;
  Ref<Engine::Label> innerText;
  std::shared_ptr<Engine::Material> innerTextRedMaterial, innerTextBlueMaterial, innerTextPurpleMaterial;

 protected:
  void On_UIOPen() override;
  void On_UIClose() override;

 private:
  void ApplySkin();

  Engine::Sequence _flight;
  // True just between the end of the flight and the closing that follows; an early closing finds
  // it false.
  bool _hasPassed = false;

  using Base = AWindowController<OutOfMoveFlagControllerProperties>;
  BOOST_DESCRIBE_CLASS(OutOfMoveFlag, (Base),
                       (initialDelay, moveInDuration, waitDelayForMoveOut, moveOutDuration, moveInAnimationCurve,
                        moveOutAnimationCurve, bgImage, rectTransform, bgBlueSprite, bgRedSprite, bgPurpleSprite,
                        titleTexts, innerText, innerTextRedMaterial, innerTextBlueMaterial, innerTextPurpleMaterial),
                       (), ())
};
