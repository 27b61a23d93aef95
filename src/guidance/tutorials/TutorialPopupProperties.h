/*
 * Carries the request for a tutorial popup from its caller to the window: the elements to cut
 * holes over, the sentence and the callback for closing. The constructor fills these basics, and
 * SetCustomValues can then replace the layout of arrow and text and the closing time.
 */
#pragma once
#include <string>
#include <vector>

#include "engine/objects/Object.h"
#include "foundation/Names.h"
#include "ui/framework/WindowProperties.h"

// An element that the tutorial popup cuts a hole over.
struct TutorialPopupTransformData {
  // Padding is given for x and y only; z stays 0.
  TutorialPopupTransformData(Ref<Object> targetRect, float scaleFactor, float paddingX, float paddingY)
      : TargetRect(targetRect), scaleFactor(scaleFactor), positionPadding(paddingX, paddingY, 0) {}

  Ref<Object> TargetRect;
  float scaleFactor;
  Vec3 positionPadding;
};

// What the tutorial popup highlights and says.
class TutorialPopupProperties : public WindowProperties {
 public:
  TutorialPopupProperties() = default;
  // The custom fields keep their defaults here, so useCustomValues stays false until
  // SetCustomValues is called.
  TutorialPopupProperties(std::vector<TutorialPopupTransformData> transformDatas, bool cancelable,
                          std::string description, Action<> onClose)
      : TutorialPopupTransformDatas(std::move(transformDatas)),
        Cancelable(cancelable),
        Description(std::move(description)),
        OnClose(std::move(onClose)) {}

  // Replaces all custom values at once. To leave one at its default, pass that default, such as -1
  // for autoCloseSeconds.
  void SetCustomValues(bool shouldShowDescription, float arrowStartX, float arrowEndX, float arrowStartY,
                       float arrowEndY, float arrowAngle, float descriptionY, float autoCloseSeconds,
                       Ref<Object> arrowParent) {
    useCustomValues = true;
    customShouldShowDescription = shouldShowDescription;
    customArrowPositionStartX = arrowStartX;
    customArrowPositionEndX = arrowEndX;
    customArrowPositionStartY = arrowStartY;
    customArrowPositionEndY = arrowEndY;
    customArrowAngle = arrowAngle;
    customDescriptionYPosition = descriptionY;
    autoCloseTimer = autoCloseSeconds;
    arrowCustomParent = arrowParent;
  }

  std::vector<TutorialPopupTransformData> TutorialPopupTransformDatas;
  bool Cancelable = false;
  std::string Description;
  Action<> OnClose;

  // Check useCustomValues before the other custom fields: customShouldShowDescription is false by
  // default, which alone would read as a wish to hide the text.
  bool useCustomValues = false, customShouldShowDescription = false;
  float customArrowPositionStartX = -1, customArrowPositionEndX = -1;
  float customArrowPositionStartY = -1, customArrowPositionEndY = -1;
  float customArrowAngle = 0;
  float customDescriptionYPosition = -1;  // -1 keeps the computed position
  float autoCloseTimer = -1;              // -1: never
  Ref<Object> arrowCustomParent;
};
