#pragma once
#include "board/pool/APoolable.h"

// The pooled visual of a rocket with a bomb, shown when its skeletal animation is switched off.
class RocketWithBombAnimController : public APoolable {
  BOOST_DESCRIBE_CLASS(RocketWithBombAnimController, (APoolable), (), (), ())
};

// The pooled visual type of two bombs. The combo itself always plays its skeletal animation.
class BombWithBombAnimController : public APoolable {
  BOOST_DESCRIBE_CLASS(BombWithBombAnimController, (APoolable), (), (), ())
};

// Shows the fragments and the explosion of the rocket-with-bomb visual in turn whenever its object is enabled.
class ComboRocketWithBombFxController : public Component {
 public:
  Ref<Object> fragmentGo, explosionGo;

  void OnEnabled() override;

 private:
  int _callCount = 0;

  BOOST_DESCRIBE_CLASS(ComboRocketWithBombFxController, (Component), (fragmentGo, explosionGo), (), ())
};
