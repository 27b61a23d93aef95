/*
 * Turns a line of points into a textured band of triangles, and makes the round dot that gives
 * plain bands soft edges. BuildStrip first measures the whole length, then adds a pair of vertices
 * across the line at each point.
 */
#include "engine/draw/Strip.h"

namespace Engine {

const std::shared_ptr<Texture>& SoftDot() {
  static const auto dot = [] {
    constexpr int Size = 64;
    auto texture = std::make_shared<Texture>(Size, Size);
    for (int y = 0; y < Size; ++y)
      for (int x = 0; x < Size; ++x) {
        const float reach = Length(Vec2(x + 0.5f, y + 0.5f) - Vec2(Size / 2.0f, Size / 2.0f));
        // Opaque up to 30 pixels from the centre and clear from 31, so the fade ends inside the
        // texture.
        texture->SetPixel(x, y, Color::White.WithAlpha(Clamp01(Size / 2.0f - 1 - reach)));
      }
    return texture;
  }();
  return dot;
}

void BuildStrip(Mesh& mesh, std::span<const StripPoint> points, const Rect& uv, bool isPlain) {
  mesh.Clear();
  if (points.size() < 2) return;
  float length = 0;
  for (std::size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1].Place, points[i].Place);

  const auto add = [&](Vec2 center, Vec2 side, float along, Color tint) {
    const float u = uv.x + uv.width * along;
    mesh.vertices.push_back({center - side, {u, uv.y}, tint});
    mesh.vertices.push_back({center + side, {u, uv.y + uv.height}, tint});
    const auto corner = static_cast<std::uint16_t>(mesh.vertices.size());
    if (corner < 4) return;
    // Joins the new pair to the previous one. With 4 vertices the indices are 0, 1, 3 and 0, 3, 2.
    for (const int back : {4, 3, 1, 4, 1, 2}) mesh.triangles.push_back(static_cast<std::uint16_t>(corner - back));
  };

  Vec2 before, after;
  float gone = 0;
  for (std::size_t i = 0; i < points.size(); ++i) {
    const StripPoint& point = points[i];
    if (i > 0) gone += Distance(points[i - 1].Place, point.Place);
    // Points that coincide take the direction of their neighbours.
    after = {};
    for (std::size_t next = i + 1; next < points.size() && after == Vec2(); ++next)
      after = Normalized(points[next].Place - point.Place);
    if (after == Vec2()) after = before;
    if (i == 0) before = after;
    const Vec2 middle = Normalized(before + after);
    // The sum is zero where the line turns straight back; the new direction then serves alone.
    const Vec2 way = middle == Vec2() ? after : middle;
    // Miter: keeps the width around a corner.
    const float stretch = std::min(1.6f, 1 / std::max(0.1f, Dot(way, after)));
    // A right-angled turn stretches by 1 / 0.71 = 1.41; the limit of 1.6 keeps sharp corners from
    // becoming spikes.
    const Vec2 side = Vec2(-way.y, way.x) * (point.Width / 2 * stretch);
    const float along = isPlain ? 0.5f : (length > 0 ? gone / length : 0);
    // The extra pairs at both ends carry the halves of the dot as caps, while the points between
    // use its middle column.
    if (isPlain && i == 0) add(point.Place - way * (point.Width / 2), side, 0, point.Tint);
    add(point.Place, side, along, point.Tint);
    if (isPlain && i + 1 == points.size()) add(point.Place + way * (point.Width / 2), side, 1, point.Tint);
    before = after;
  }
}

}  // namespace Engine
