/*
 * Draws a mesh or a square with a sprite or texture, applying repeat and offset on the CPU. Draw
 * picks one of three paths: tiles for a sprite on the square, a copy with remapped coordinates, or
 * the mesh itself if nothing needs changing. The first two rebuild _built on every call.
 */
#include "engine/draw/MeshRenderer.h"

#include "engine/draw/DrawList.h"
#include "engine/objects/Object.h"

namespace Engine {

namespace {
constexpr Rect Square{-0.5f, -0.5f, 1, 1};
}

// Tiles the square with one quad per repeat, because a sprite shares its atlas page and cannot use texture wrapping.
void MeshRenderer::BuildTiles() {
  _built.Clear();
  if (textureRepeat.x <= 0 || textureRepeat.y <= 0) return;
  const Vec2 size = sprite.Size(), from = textureOffset, to = from + textureRepeat;
  const Rect drawn = sprite.Drawn();
  for (float row = std::floor(from.y); row < to.y; ++row)
    for (float column = std::floor(from.x); column < to.x; ++column) {
      // Positions here count repeats. If a 100 wide sprite has its drawn part from 10 to 90,
      // column 2 covers 2.1 to 2.9, cut off at the ends of the requested range.
      const Vec2 low(std::max(from.x, column + drawn.x / size.x), std::max(from.y, row + drawn.y / size.y));
      const Vec2 high(std::min(to.x, column + (drawn.x + drawn.width) / size.x),
                      std::min(to.y, row + (drawn.y + drawn.height) / size.y));
      if (low.x >= high.x || low.y >= high.y) continue;
      const Vec2 uvLow = sprite.CoordinatesAt((low - Vec2(column, row)) * size);
      const Vec2 uvHigh = sprite.CoordinatesAt((high - Vec2(column, row)) * size);
      // Scales repeats back to the square: with offset 0.5 and repeat 2, position 1 lies at (1 -
      // 0.5) / 2 = 0.25 of its width.
      const Vec2 corner((low.x - from.x) / textureRepeat.x, (low.y - from.y) / textureRepeat.y);
      _built.AddQuad({Square.x + corner.x, Square.y + corner.y, (high.x - low.x) / textureRepeat.x,
                      (high.y - low.y) / textureRepeat.y},
                     {uvLow.x, uvLow.y, uvHigh.x - uvLow.x, uvHigh.y - uvLow.y});
    }
}

// Copies the mesh and maps its texture coordinates into `uv`.
void MeshRenderer::BuildCopy(const Rect& uv) {
  if (mesh)
    _built = *mesh;
  else
    _built.Clear(), _built.AddQuad(Square, {0, 1, 1, -1});
  for (Vertex& vertex : _built.vertices) {
    const Vec2 at = vertex.uv * textureRepeat + textureOffset;
    vertex.uv = {uv.x + at.x * uv.width, uv.y + at.y * uv.height};
  }
}

void MeshRenderer::Draw(DrawList& list) {
  const Matrix& place = GetTransform().ToWorld();
  if (sprite && !mesh) {
    BuildTiles();
  } else if (sprite) {
    const Rect uv = sprite.Coordinates();
    // The negative height flips y: a vertex with v = 0 gets uv.y + uv.height, and one with v = 1
    // gets uv.y.
    BuildCopy({uv.x, uv.y + uv.height, uv.width, -uv.height});
  } else if (!mesh || textureRepeat != Vec2(1, 1) || textureOffset != Vec2()) {
    BuildCopy({0, 0, 1, 1});
  } else {
    list.Add(*mesh, place, texture.get(), color, material.get());
    return;
  }
  list.Add(_built, place, (sprite ? sprite.GetTexture() : texture).get(), color, material.get());
}

// Tiles are cut to the square, so repeat and offset don't affect the bounds.
Rect MeshRenderer::Bounds() const { return Around(mesh ? mesh->Bounds() : Square, GetTransform().ToWorld()); }

}  // namespace Engine
