#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// Slides a panel whose parent has its pivot on the left edge in from the right.
class ItemAnimator : public Component {
 public:
  void Animate(float extraTime);

 private:
  Engine::Tween _slide;

  BOOST_DESCRIBE_CLASS(ItemAnimator, (Component), (), (), ())
};
