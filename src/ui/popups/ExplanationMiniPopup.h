/*
 * Defines the data and the bound parts of a tooltip with a short text. The caller fills
 * ExplanationMiniPopupProperties, the base class BaseTooltipPopup handles opening, touches and
 * closing, and its On_UIOPen calls UpdateDisplay, the one step that this class supplies.
 */
#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "ui/popups/BaseTooltipPopup.h"

// The text, position and look of the explanation tooltip.
class ExplanationMiniPopupProperties : public BaseTooltipProperties {
 public:
  ExplanationMiniPopupProperties() { isPopup = true; }
  // The requesting button and the two callbacks belong to the base class, so they are assigned in
  // the body and not in the initialiser list. The touch flag is stored as a negative: true for
  // ignoresTouches makes UpdateDisplay switch takesTouches off.
  ExplanationMiniPopupProperties(Ref<GenericButton> button, std::string explanation, Action<> onOpen, Action<> onClose,
                                 bool gold, int alignment, bool flipped, Vec3 at, bool overridesSorting,
                                 bool ignoresTouches)
      : text(std::move(explanation)),
        position(at),
        alignmentPosType(alignment),
        useGoldOutline(gold),
        isFlipped(flipped),
        canvasOverrideSorting(overridesSorting),
        disableInputReceive(ignoresTouches) {
    requestingButton = std::move(button);
    OnOpen = std::move(onOpen);
    OnClose = std::move(onClose);
    isPopup = true;
  }

  std::string text;
  Vec3 position;             // in the world
  int alignmentPosType = 0;  // where the pointer sits: -1 left, 0 in the middle, 1 right
  bool useGoldOutline = false;
  bool isFlipped = false;  // it points upwards
  bool canvasOverrideSorting = false;
  bool disableInputReceive = false;
};

// A tooltip that shows a short text.
class ExplanationMiniPopup : public BaseTooltipPopup<ExplanationMiniPopupProperties> {
 public:
  Ref<Engine::Canvas> canvas;
  Ref<Engine::Canvas> graphicRaycaster;  // the canvas that takes touches
  Ref<Object> explanationRectTransform;
  Ref<Engine::Label> explanationText;
  // The name gives outline, direction and part: Bg0 goes to the first two images of a container,
  // and Bg1 to the third, the pointer.
  Engine::Sprite purpleOutlineBg0, purpleOutlineBg1, purpleOutlineFlippedBg0, purpleOutlineFlippedBg1;
  Engine::Sprite goldOutlineBg0, goldOutlineBg1, goldOutlineFlippedBg0, goldOutlineFlippedBg1;
  Ref<Object> leftAlignedContainerGo, centerAlignedContainerGo, rightAlignedContainerGo;
  // In each set of three, the first image also gives the text its x position, so its order
  // matters.
  Ref<Engine::Image> leftAlignedImage1, leftAlignedImage2, leftAlignedImage3;
  Ref<Engine::Image> centerAlignedImage1, centerAlignedImage2, centerAlignedImage3;
  Ref<Engine::Image> rightAlignedImage1, rightAlignedImage2, rightAlignedImage3;
  // The height of the text for the normal and for the flipped tooltip. Both come from the bound
  // data, since flipping turns the containers and the text needs its own place.
  float explanationDefaultYPos = 0, flippedDefaultYPos = 0;

 protected:
  // Runs on every opening, after OnOpen and after the requesting button was disabled, so it must
  // set each part anew and not rely on the state of the last showing.
  void UpdateDisplay() override;

 private:
  using Base = BaseTooltipPopup<ExplanationMiniPopupProperties>;
  BOOST_DESCRIBE_CLASS(ExplanationMiniPopup, (Base),
                       (canvas, graphicRaycaster, explanationRectTransform, explanationText, purpleOutlineBg0,
                        purpleOutlineBg1, purpleOutlineFlippedBg0, purpleOutlineFlippedBg1, goldOutlineBg0,
                        goldOutlineBg1, goldOutlineFlippedBg0, goldOutlineFlippedBg1, leftAlignedContainerGo,
                        centerAlignedContainerGo, rightAlignedContainerGo, leftAlignedImage1, leftAlignedImage2,
                        leftAlignedImage3, centerAlignedImage1, centerAlignedImage2, centerAlignedImage3,
                        rightAlignedImage1, rightAlignedImage2, rightAlignedImage3, explanationDefaultYPos,
                        flippedDefaultYPos),
                       (), ())
};
