#pragma once
#include "engine/text/Label.h"
#include "foundation/Names.h"

class Pulse;

// The counter of the moves that are left.
class MovePanel : public Component {
 public:
  Ref<Engine::Label> remainingMoveCountText, moveText;
  Color lessThanFiveMoveColor;

  // Where the last moves fly from when they turn into pieces.
  static Vec3 GetMoveCountPos();

  void UpdateView(int remainingMoveCount);
  void UpdateFonts(const std::shared_ptr<Engine::Material>& material);

  void OnCreated() override;

 private:
  void SetPulse(bool runs);
  void OnBoardGamePlayWindowAnimFinished() { _moveCount = remainingMoveCountText; }

  static inline Ref<Engine::Label> _moveCount;  // the object, because its position changes with the window size
  Ref<Pulse> _moveCountTweenVisualManager;
  Color _originalColor;

  BOOST_DESCRIBE_CLASS(MovePanel, (Component), (remainingMoveCountText, moveText, lessThanFiveMoveColor), (), ())
};
