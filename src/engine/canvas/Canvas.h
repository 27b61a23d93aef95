#pragma once
#include <vector>

#include "engine/canvas/RectTransform.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"

namespace Engine {

class CanvasGroup;
class Graphic;

// Draws the graphics below it, a later sibling over an earlier one.
//
// With a camera it fills that camera's screen and hangs before it: 1080 units wide, as high as the screen's shape asks.
// Below another canvas it is a part of that one, which can be switched off by itself (not drawn or touched, but alive and
// laid out) and, when it overrides sorting, stands in the one list of everything by its own layer and order. Without
// either it is a thing in the world, where a text or image may need one.
class Canvas : public Renderer {
 public:
  Canvas() { sortingLayer = SortingLayer::UI; }

  Ref<Camera> camera;
  float distance = 100;           // before the camera
  bool overridesSorting = false;  // of a nested canvas
  bool takesTouches = true;       // its own receiver

  RectTransform& GetRect() const { return GetObject().GetRect(); }
  float Width() const { return GetRect().Width(); }
  float Height() const { return GetRect().Height(); }

  Canvas* Outer() const;  // the one it is nested in, or none
  Canvas& Outermost();
  Camera* GetCamera();    // the one that shows it

  void Draw(DrawList& list) override;
  Rect Bounds() const override;
  bool IsSeenBy(const Camera& camera) const override;
};

}  // namespace Engine
