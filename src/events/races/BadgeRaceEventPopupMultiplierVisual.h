#pragma once
#include <vector>

#include "board/effects/camera/BoardCameraSettings.h"
#include "engine/objects/Component.h"
#include "engine/text/Label.h"
#include "foundation/Names.h"

// One cell of the badge race's strip of multipliers.
// STAND-IN: the marker does not slide from cell to cell.
class BadgeRaceEventPopupMultiplierVisual : public Component {
 public:
  std::vector<Ref<Engine::Label>> multiplierTexts;
  Ref<Object> activeGo;

  void SetMultiplierValue(int value);
  void SetState(bool isActive, int /*index*/, Object* /*slideAnimParentTransform*/) { activeGo->SetActive(isActive); }

 private:
  BOOST_DESCRIBE_CLASS(BadgeRaceEventPopupMultiplierVisual, (Component), (multiplierTexts, activeGo), (), ())
};
