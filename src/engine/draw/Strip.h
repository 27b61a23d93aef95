#pragma once
#include <span>

#include "engine/draw/Mesh.h"
#include "engine/draw/Texture.h"

namespace Engine {

// One point of a triangle strip.
struct StripPoint {
  Vec2 Place;
  float Width;
  Color Tint;
};

// Builds a triangle strip through the points, with the texture stretched once along it. With `isPlain` the strip is
// meant for the SoftDot() texture, which gives it smooth edges and round ends.
void BuildStrip(Mesh& mesh, std::span<const StripPoint> points, const Rect& uv, bool isPlain);

const std::shared_ptr<Texture>& SoftDot();

}  // namespace Engine
