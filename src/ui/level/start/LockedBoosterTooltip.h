#pragma once
#include "engine/objects/Component.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// Tells for a moment at which level a locked booster unlocks. It answers while the screen that holds it is open.
class LockedBoosterTooltip : public Component {
 public:
  Ref<Object> fullTooltipRect, leftPart, pointerPart, rightPart;
  Engine::LocalisedText unlocksAtString;
  Ref<Engine::Label> unlocksAtText;
  float rocketBoosterTooltipXPosition = 0, bombBoosterTooltipXPosition = 0, colorBlasterBoosterTooltipXPosition = 0;

  void Show(int toolTipIndex, int unlockLevel);
  void Hide() { fullTooltipRect->SetActive(false); }

  void OnCreated() override;

 private:
  void PlacePointer(int toolTipIndex);

  Engine::Tween _scaleTween;

  BOOST_DESCRIBE_CLASS(LockedBoosterTooltip, (Component),
                       (fullTooltipRect, leftPart, pointerPart, rightPart, unlocksAtString, unlocksAtText,
                        rocketBoosterTooltipXPosition, bombBoosterTooltipXPosition,
                        colorBlasterBoosterTooltipXPosition),
                       (), ())
};
