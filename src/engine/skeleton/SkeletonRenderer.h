/*
 * Connects the shared skeleton code to the world renderer, adding a color and the conversion from
 * pixels to world units.
 */
#pragma once
#include "engine/base/Describe.h"
#include "engine/draw/Renderer.h"
#include "engine/skeleton/Skeleton.h"

namespace Engine {

// Draws a skeleton in the world.
class SkeletonRenderer : public Renderer, public Skeleton {
 public:
  Color color;

  Component& GetComponent() override { return *this; }
  Color GetColor() const override { return color; }
  void SetColor(Color value) override { color = value; }

  void Draw(DrawList& list) override;
  Rect Bounds() const override;

 protected:
  void OnSwitched(bool enabled) override;

 private:
  // With 100 pixels per unit, a pixel is 0.01 units. Without data the factor is 1, which avoids
  // reading a null pointer.
  float UnitsPerPixel() const override { return data ? 1 / data->PixelsPerUnit : 1; }
  Matrix Place() const;

  BOOST_DESCRIBE_CLASS(SkeletonRenderer, (Renderer, Skeleton), (color), (), ())
};

}  // namespace Engine
