#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/Math.h"

namespace Engine {

// A colour in the GPU's vertex format: 16 bits per channel.
struct PackedColor {
  std::uint16_t r = 0xffff, g = 0xffff, b = 0xffff, a = 0xffff;
  constexpr PackedColor() = default;
  constexpr PackedColor(Color c) : r(Pack(c.r)), g(Pack(c.g)), b(Pack(c.b)), a(Pack(c.a)) {}
  constexpr operator Color() const { return {r / 65535.0f, g / 65535.0f, b / 65535.0f, a / 65535.0f}; }
  constexpr bool operator==(const PackedColor&) const = default;
  static constexpr std::uint16_t Pack(float part) { return static_cast<std::uint16_t>(Clamp01(part) * 65535 + 0.5f); }
};

// One vertex of a mesh.
struct Vertex {
  Vec2 position;
  Vec2 uv;  // 0 to 1, y down
  PackedColor color;
};

// Extra texture coordinates for the few shaders that read them: the second half of set 0, and three more sets.
struct MoreUv {
  Vec2 uv0zw;
  Vec4 uv1, uv2, uv3;
};

// Returns the axis-aligned bounds of a transformed rectangle.
Rect Around(const Rect& local, const Matrix& place);
bool Overlap(const Rect& a, const Rect& b);

// A list of vertices and indexed triangles.
struct Mesh {
  std::vector<Vertex> vertices;
  std::vector<MoreUv> more;  // empty, or one for each vertex
  std::vector<std::uint16_t> triangles;

  void Clear();
  bool IsEmpty() const { return triangles.empty(); }
  Rect Bounds() const;
  // Corners in the order lower left, upper left, upper right, lower right.
  void AddQuad(const Rect& place, const Rect& uv, Color color = Color::White);
  void AddQuad(const Vertex (&corners)[4]);
};

}  // namespace Engine
