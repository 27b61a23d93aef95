#pragma once
#include <vector>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// One cell of the badge race's strip of multipliers. The marker stands on the cell of the next win.
class BadgeRaceEventPopupMultiplierVisual : public Component {
 public:
  std::vector<Ref<Engine::Label>> multiplierTexts;  // the last one pulses
  Ref<Object> activeGo;                             // the marker
  Ref<Engine::CanvasGroup> canvasGroup;             // on the marker
  Ref<Engine::Image> arrowImage;                    // below the marker

  void SetMultiplierValue(int value);
  void SetDistanceXBetweenTwoMultiplierVisuals(float distance) { _distanceXBetweenTwoMultiplierVisuals = distance; }
  // Shows or hides the marker. If a parent for the slide is given, the marker slides in from the cell on which the
  // player saw it last; meanwhile the cell is below that parent, above its neighbours.
  void SetState(bool isActive, int index, Object* slideAnimParentTransform);

  void OnCreated() override;
  void OnEnabled() override;

 private:
  void PlayActivationAnimation(Object& slideParent);
  void PlayDeactivationAnimation(int previousIndex, Object& slideParent);
  void ReturnToStrip();
  void ResetMarker();

  Engine::Sequence _playSequence;
  Ref<Object> _initialParentTransform;
  int _initialSiblingIndex = 0;
  Vec3 _initialActiveGoLocalPos;
  float _distanceXBetweenTwoMultiplierVisuals = 150;

  BOOST_DESCRIBE_CLASS(BadgeRaceEventPopupMultiplierVisual, (Component),
                       (multiplierTexts, activeGo, canvasGroup, arrowImage), (), ())
};
