#pragma once
#include <vector>

#include "engine/canvas/Image.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// A hand that draws a link again and again while the board shows it as a virtual link. The player's finger always
// takes over, and hiding the hand cancels its link.
class TutorialHand : public Component {
 public:
  Ref<Engine::Image> handImage;

  void PlayHandAnimation(const std::vector<Vec3>& uiPositions);
  static float GetMoveDuration(const std::vector<Vec3>& uiPositions);

  void OnDisabled() override { Stop(); }

 private:
  void Stop();
  void ResetHand(Vec3 uiPosition) const;
  void StartVirtualLink() const;
  void MoveVirtualLink() const;
  static void FinishVirtualLink();

  Engine::Sequence _tutorialSequence;

  BOOST_DESCRIBE_CLASS(TutorialHand, (Component), (handImage), (), ())
};
