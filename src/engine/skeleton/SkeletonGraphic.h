#pragma once
#include "engine/base/Describe.h"
#include "engine/canvas/Graphic.h"
#include "engine/skeleton/Skeleton.h"

namespace Engine {

// Draws a skeleton on a canvas, in pixels around the pivot of its rectangle.
class SkeletonGraphic : public Graphic, public Skeleton {
 public:
  Component& GetComponent() override { return *this; }
  Color GetColor() const override { return color; }
  void SetColor(Color value) override { color = value; }

  // The texture of the first mesh part.
  const Texture* GetTexture() const override { return _texture.get(); }

 protected:
  void BuildMesh(Mesh& mesh) override;
  bool HasChanged() override { return Changes() != _builtFor || scale != _builtScale; }
  void Draw(DrawList& list, Color tint) override;
  void OnSwitched(bool enabled) override;

 private:
  float UnitsPerPixel() const override { return 1; }

  std::uint32_t _builtFor = 0;
  Vec2 _builtScale;
  std::shared_ptr<Texture> _texture;

  BOOST_DESCRIBE_CLASS(SkeletonGraphic, (Graphic, Skeleton), (), (), ())
};

}  // namespace Engine
