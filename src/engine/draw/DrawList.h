#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/Math.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"

namespace Engine {

class Camera;

// What one frame draws. Everything is copied into one big vertex buffer; neighbours that look alike become one call,
// and so do things further apart when nothing between them would be covered.
class DrawList {
 public:
  // The camera that is being drawn, and whether it shows objects of a layer.
  const Camera& GetCamera() const { return *_camera; }
  bool Shows(int layer) const;

  // Without a material the plain look; without a texture plain white.
  void Add(const Sprite& sprite, const Matrix& place, Color color = Color::White, const Material* material = nullptr);
  void Add(const Mesh& mesh, const Matrix& place, const Texture* texture, Color tint = Color::White,
           const Material* material = nullptr);
  // Room for quads that the caller fills in world units before the next call: four corners each, in the order lower
  // left, upper left, upper right, lower right.
  std::span<Vertex> AddQuads(int count, const Texture* texture, const Material* material = nullptr);
  // The same for any triangles; `triangles` points into the vertices that are returned.
  std::span<Vertex> AddTriangles(int vertices, std::span<const std::uint16_t> triangles, const Texture* texture,
                                 const Material* material = nullptr);

  // What follows is cut off outside a rectangle of the world, and outside those that were pushed before it.
  void PushClip(const Rect& area);
  void PopClip();

  // What stands between the two is drawn as one picture and laid over the rest with this alpha. A material with the
  // look "Erase" takes away from that picture, which makes holes in it.
  void BeginLayer();
  void EndLayer(float alpha = 1);

 private:
  friend class Drawing;
  friend class Device;
  const Camera* _camera = nullptr;
};

}  // namespace Engine
