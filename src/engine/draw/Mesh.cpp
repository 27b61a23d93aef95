/*
 * Builds indexed quads and computes the rectangles that enclose meshes and transformed shapes.
 * Quads are appended, so one mesh can collect many of them until Clear empties it.
 */
#include "engine/draw/Mesh.h"

#include "engine/base/BoundingBox.h"

namespace Engine {

// Adds up how far both half sides reach along each axis. A 4 x 2 rectangle turned by 90 degrees
// reaches 1 and 2, giving 2 x 4.
Rect Around(const Rect& local, const Matrix& place) {
  const Vec2 center = place.Point(local.Center());
  const float x = local.width / 2, y = local.height / 2;
  const Vec2 reach(std::abs(place.X.x * x) + std::abs(place.Y.x * y),
                   std::abs(place.X.y * x) + std::abs(place.Y.y * y));
  return {center.x - reach.x, center.y - reach.y, 2 * reach.x, 2 * reach.y};
}

// Rectangles that merely touch don't overlap.
bool Overlap(const Rect& a, const Rect& b) {
  return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

void Mesh::Clear() {
  vertices.clear();
  more.clear();
  triangles.clear();
}

Rect Mesh::Bounds() const {
  if (vertices.empty()) return {};
  BoundingBox box;
  for (const Vertex& v : vertices) box.Add(v.position);
  return box.ToRect();
}

void Mesh::AddQuad(const Vertex (&corners)[4]) {
  // Indices have 16 bits, so they can address 65536 vertices at most.
  const auto first = static_cast<std::uint16_t>(vertices.size());
  vertices.insert(vertices.end(), corners, corners + 4);
  for (const int corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(static_cast<std::uint16_t>(first + corner));
}

void Mesh::AddQuad(const Rect& place, const Rect& uv, Color color) {
  const Vec2 low = place.Min(), high = place.Max(), uvLow = uv.Min(), uvHigh = uv.Max();
  AddQuad({{low, uvLow, color},
           {{low.x, high.y}, {uvLow.x, uvHigh.y}, color},
           {high, uvHigh, color},
           {{high.x, low.y}, {uvHigh.x, uvLow.y}, color}});
}

}  // namespace Engine
