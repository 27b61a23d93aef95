#pragma once
#include <span>

#include "engine/draw/Mesh.h"
#include "engine/draw/Texture.h"

namespace Engine {

// One place along a band.
struct StripPoint {
  Vec2 Place;
  float Width;
  Color Tint;
};

// Lays a band through the points. The picture runs along it once; without one of its own (`isPlain`) the band takes the
// texture of SoftDot(), which gives it smooth edges and round ends.
void BuildStrip(Mesh& mesh, std::span<const StripPoint> points, const Rect& uv, bool isPlain);

const std::shared_ptr<Texture>& SoftDot();

}  // namespace Engine
