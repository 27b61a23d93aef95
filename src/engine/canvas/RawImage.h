#pragma once
#include <memory>

#include "engine/canvas/Graphic.h"
#include "engine/draw/Texture.h"

namespace Engine {

// A graphic that shows a texture, or a part of it given in coordinates from 0 to 1 from the lower left.
class RawImage : public Graphic {
 public:
  std::shared_ptr<Texture> texture;
  Rect part{0, 0, 1, 1};

  const Texture* GetTexture() const override { return texture.get(); }

 protected:
  void BuildMesh(Mesh& mesh) override {
    mesh.AddQuad(GetRect().LocalRect(), {part.x, 1 - part.y, part.width, -part.height});
  }
  bool HasChanged() override { return std::exchange(_built, part) != part; }

 private:
  Rect _built = part;
  BOOST_DESCRIBE_CLASS(RawImage, (Graphic), (), (), ())
};

}  // namespace Engine
