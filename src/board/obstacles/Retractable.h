#pragma once
#include "engine/draw/SpriteRenderer.h"
#include "foundation/Names.h"

// One cell's length of a road block's arm.
class Retractable : public Component {
 public:
  Ref<Engine::SpriteRenderer> visualSpriteRenderer;  // set by the template
  bool IsTop = false;                                // the end of the arm
  float Distance = 0;                                // from the block when the arm is fully out

  void SetIsTop(bool isTop) { IsTop = isTop; }
  void ChangeSprite(const Engine::Sprite& sprite) { visualSpriteRenderer->sprite = sprite; }
  void SetSortingOrder(int sortingOrder) { visualSpriteRenderer->order = sortingOrder; }
  Engine::Renderer* GetRenderer() const { return visualSpriteRenderer.Get(); }

  BOOST_DESCRIBE_CLASS(Retractable, (Component), (visualSpriteRenderer), (), ())
};
