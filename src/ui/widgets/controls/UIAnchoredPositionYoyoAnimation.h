#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"

// Moves its rectangle back and forth for as long as it is shown, as a pointing arrow does.
class UIAnchoredPositionYoyoAnimation : public Component {
 public:
  Vec2 startAnchorPosition, stopAnchorPosition;
  float duration = 0.5f;  // of one way

  void UpdateStartAnchorXPosition(float x) { startAnchorPosition.x = x; }
  void UpdateStopAnchorXPosition(float x) { stopAnchorPosition.x = x; }
  void UpdateStartAnchorYPosition(float y) { startAnchorPosition.y = y; }
  void UpdateStopAnchorYPosition(float y) { stopAnchorPosition.y = y; }

  void OnEnabled() override { _time = 0; }
  void OnFrame() override;

 private:
  float _time = 0;
  BOOST_DESCRIBE_CLASS(UIAnchoredPositionYoyoAnimation, (Component),
                       (startAnchorPosition, stopAnchorPosition, duration), (), ())
};
