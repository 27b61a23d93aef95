/*
 * Turns sprites into quads and cuts meshes to shape. The span functions map sprite pixels to
 * canvas units one axis at a time, and AddPieces combines the two axes into quads. The cuts work
 * on a finished mesh: ReplaceTriangles takes it apart, ClipPolygon trims each triangle and
 * AddPolygon puts the remains back.
 */
#include "engine/canvas/ImageMesh.h"

#include <algorithm>
#include <utility>

namespace Engine {

namespace {

constexpr float MaxTiles = 64;

// Clips a span to a pixel range. Returns false if nothing is left.
bool ClipSpan(Span& span, float low, float high) {
  // Negative for a mirrored span, hence the min and max below. Pixels 0 to 100 over units 0 to
  // 200, clipped to pixels 20 to 80, give a = 0.2 and b = 0.8, so units 40 to 160.
  const float length = span.toPixel - span.fromPixel;
  if (length == 0 || span.from == span.to) return false;
  const auto partAt = [&](float pixel) { return (pixel - span.fromPixel) / length; };
  const float a = Clamp01(std::min(partAt(low), partAt(high))), b = Clamp01(std::max(partAt(low), partAt(high)));
  if (a >= b) return false;
  span = {span.fromPixel + a * length, span.fromPixel + b * length, Lerp(span.from, span.to, a),
          Lerp(span.from, span.to, b)};
  return true;
}

Vertex LerpVertex(const Vertex& a, const Vertex& b, float part) {
  return {Lerp(a.position, b.position, part), Lerp(a.uv, b.uv, part), Lerp(Color(a.color), Color(b.color), part)};
}

using Polygon = std::vector<Vertex>;

// Keeps the corners on the inner side and adds a vertex where an edge crosses the line: at
// distances 3 and -1, that is 3 / 4 along the edge. A corner exactly on the line adds no crossing.
Polygon ClipPolygon(const Polygon& polygon, Vec2 point, Vec2 direction) {
  Polygon kept;
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    const Vertex &a = polygon[i], &b = polygon[(i + 1) % polygon.size()];
    const float insideA = Dot(a.position - point, direction), insideB = Dot(b.position - point, direction);
    if (insideA >= 0) kept.push_back(a);
    if ((insideA > 0 && insideB < 0) || (insideA < 0 && insideB > 0))
      kept.push_back(LerpVertex(a, b, insideA / (insideA - insideB)));
  }
  return kept;
}

// Splits the polygon into a fan around its first corner, which is right only for convex shapes;
// clipped triangles stay convex.
void AddPolygon(Mesh& mesh, const Polygon& polygon) {
  if (polygon.size() < 3) return;
  const std::size_t first = mesh.vertices.size();
  mesh.vertices.insert(mesh.vertices.end(), polygon.begin(), polygon.end());
  for (std::size_t i = 2; i < polygon.size(); ++i)
    for (const std::size_t corner : {first, first + i - 1, first + i})
      mesh.triangles.push_back(static_cast<std::uint16_t>(corner));
}

template <class F>
void ReplaceTriangles(Mesh& mesh, F replace) {
  // Empties the mesh first, because the callback appends to the same mesh while the old triangles
  // are read.
  const Mesh whole = std::exchange(mesh, {});
  for (std::size_t i = 0; i + 2 < whole.triangles.size(); i += 3)
    replace(Polygon{whole.vertices[whole.triangles[i]], whole.vertices[whole.triangles[i + 1]],
                    whole.vertices[whole.triangles[i + 2]]});
}

Vec2 AtAngle(float degrees) { return {std::cos(degrees * DegreesToRadians), std::sin(degrees * DegreesToRadians)}; }

}  // namespace

Spans StretchedSpans(float pixels, float from, float to) { return {{0, pixels, from, to}}; }

Spans SlicedSpans(float pixels, float lowBorder, float highBorder, float from, float to, float scale) {
  const float borders = (lowBorder + highBorder) * scale;
  // Borders of 30 + 30 units in a room of 40 are scaled by 2 / 3 to 20 each, leaving no middle.
  if (borders > to - from) scale *= (to - from) / borders;
  const float low = from + lowBorder * scale, high = to - highBorder * scale;
  return {
      {0, lowBorder, from, low}, {lowBorder, pixels - highBorder, low, high}, {pixels - highBorder, pixels, high, to}};
}

Spans TiledSpans(float pixels, float lowBorder, float highBorder, float from, float to, float scale) {
  const Spans sliced = SlicedSpans(pixels, lowBorder, highBorder, from, to, scale);
  const Span& middle = sliced[1];
  // Tiles grow beyond their natural size when more than MaxTiles would be needed.
  const float room = middle.to - middle.from,
              tile = std::max((middle.toPixel - middle.fromPixel) * scale, room / MaxTiles);
  Spans spans{sliced[0]};
  if (tile > 0)
    for (float at = middle.from; at < middle.to - 1e-3f; at += tile) {
      // The last tile shows only the part that fits: with tiles of 100 in a room of 250, the third
      // gets half the pixels.
      const float part = std::min(1.0f, (middle.to - at) / tile);
      spans.push_back({middle.fromPixel, Lerp(middle.fromPixel, middle.toPixel, part), at, at + tile * part});
    }
  spans.push_back(sliced[2]);
  return spans;
}

void AddPieces(Mesh& mesh, const Sprite& sprite, const Spans& across, const Spans& up, bool fillsMiddle) {
  const Rect& drawn = sprite.Drawn();
  for (std::size_t y = 0; y < up.size(); ++y) {
    Span row = up[y];
    if (!ClipSpan(row, drawn.y, drawn.y + drawn.height)) continue;
    for (std::size_t x = 0; x < across.size(); ++x) {
      // The middle is whatever is neither the first nor the last span on either axis, so a single
      // stretched span always counts as border.
      if (!fillsMiddle && x > 0 && x + 1 < across.size() && y > 0 && y + 1 < up.size()) continue;
      Span column = across[x];
      if (!ClipSpan(column, drawn.x, drawn.x + drawn.width)) continue;
      const Vec2 low = sprite.CoordinatesAt({column.fromPixel, row.fromPixel});
      const Vec2 high = sprite.CoordinatesAt({column.toPixel, row.toPixel});
      mesh.AddQuad({column.from, row.from, column.to - column.from, row.to - row.from},
                   {low.x, low.y, high.x - low.x, high.y - low.y});
    }
  }
}

void CutStraight(Mesh& mesh, Vec2 point, Vec2 direction) {
  ReplaceTriangles(mesh, [&](const Polygon& triangle) { AddPolygon(mesh, ClipPolygon(triangle, point, direction)); });
}

void CutRadial(Mesh& mesh, Vec2 center, float start, float degrees) {
  if (degrees < 0) {  // the same sector, swept from its other edge
    start -= degrees;
    degrees = -degrees;
  }
  if (degrees >= 360) return;
  // Two half-planes can bound a sector of at most 180 degrees, so a sweep of 270 is made of wedges
  // of 180 and 90.
  const auto wedge = [&](const Polygon& triangle, float from, float sweep) {
    if (sweep <= 0) return;
    const Vec2 first = AtAngle(from - 90), last = AtAngle(from - sweep + 90);
    AddPolygon(mesh, ClipPolygon(ClipPolygon(triangle, center, first), center, last));
  };
  ReplaceTriangles(mesh, [&](const Polygon& triangle) {
    wedge(triangle, start, std::min(degrees, 180.0f));
    wedge(triangle, start - 180, degrees - 180);
  });
}

}  // namespace Engine
