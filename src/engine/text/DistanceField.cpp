/*
 * Turns the outline of a glyph, given as line segments in ems, into a small image of distances.
 * The segments are scaled to texels and moved so that the image starts at zero. A scan over the
 * rows then finds the winding number of each texel, which tells inside from outside. This must
 * come before inner edges are removed, because the pieces that remain need not form closed
 * contours. At the end each texel takes its distance to the nearest segment, with the sign from
 * the winding.
 */
#include "engine/text/DistanceField.h"

#include "engine/base/BoundingBox.h"
#include "engine/draw/Material.h"

namespace Engine {

namespace {
using Piece = FontFile::Piece;

// Returns the winding number of the outline around a point.
int Winding(std::span<const Piece> outline, Vec2 point) {
  int winding = 0;
  for (const auto& [a, b] : outline) {
    // An end level with the point counts as below it, so a corner shared by two edges is crossed
    // once. Level edges are skipped too, which keeps the division from being by zero.
    if ((a.y <= point.y) == (b.y <= point.y)) continue;
    const float x = a.x + (b.x - a.x) * (point.y - a.y) / (b.y - a.y);
    if (x < point.x) winding += a.y < b.y ? 1 : -1;
  }
  return winding;
}

// Overlapping contours have edges inside the glyph. Only the outer edge may count for the distance.
void RemoveInnerEdges(std::vector<Piece>& outline) {
  constexpr float Longest = 3, Beside = 0.05f;
  std::vector<Piece> pieces;
  for (const auto& [a, b] : outline) {
    // An edge may be only partly covered by another contour, so each part is judged alone. An edge
    // of 7 texels gives 3 parts.
    const int parts = static_cast<int>(Distance(a, b) / Longest) + 1;
    for (int i = 0; i < parts; ++i) {
      const auto at = [&](int part) { return Lerp(a, b, static_cast<float>(part) / static_cast<float>(parts)); };
      const Piece piece{at(i), at(i + 1)};
      const Vec2 middle = (piece.From + piece.To) / 2, along = Normalized(piece.To - piece.From) * Beside;
      const Vec2 side(-along.y, along.x);
      // A piece on the outer edge has winding 0 on one side. The test needs the whole outline, so
      // the kept pieces are gathered apart.
      if (Winding(outline, middle + side) == 0 || Winding(outline, middle - side) == 0) pieces.push_back(piece);
    }
  }
  outline = std::move(pieces);
}
}  // namespace

DistanceField DistanceField::Of(std::vector<Piece> outline, float bolder) {
  DistanceField field;
  if (outline.empty()) return field;
  constexpr float Em = LetterPage::Em, Range = LetterPage::Range;
  constexpr int Margin = LetterPage::Range / 2 + 1;

  BoundingBox box;
  for (auto& [a, b] : outline) {
    a *= Em, b *= Em;
    box.Add(a);
    box.Add(b);
  }
  const Vec2 corner(std::floor(box.Low.x) - Margin, std::floor(box.Low.y) - Margin);
  const int width = static_cast<int>(std::ceil(box.High.x) - corner.x) + Margin;
  const int height = static_cast<int>(std::ceil(box.High.y) - corner.y) + Margin;
  field.width = width, field.height = height, field.corner = corner / Em;
  for (auto& [a, b] : outline) a -= corner, b -= corner;
  const auto count = static_cast<std::size_t>(width) * height;

  // Each crossing of a row of texel centres changes the winding of all that lies right of it.
  std::vector<int> winding(count + 1);
  for (const auto& [a, b] : outline) {
    const Vec2 low = a.y < b.y ? a : b, high = a.y < b.y ? b : a;
    // Takes the rows whose centres lie from low.y up to but not including high.y: 1.2 to 3.5 gives
    // rows 1 and 2. A level edge gives none.
    const int first = static_cast<int>(std::ceil(low.y - 0.5f)), last = static_cast<int>(std::ceil(high.y - 0.5f));
    for (int y = first; y < last; ++y) {
      const float x = low.x + (high.x - low.x) * (static_cast<float>(y) + 0.5f - low.y) / (high.y - low.y);
      // The first texel whose centre is not left of the crossing: x = 2.3 gives 2, x = 2.6 gives
      // 3.
      winding[static_cast<std::size_t>(y) * width + static_cast<int>(std::ceil(x - 0.5f))] += a.y < b.y ? 1 : -1;
    }
  }
  bool hasInnerEdges = false;
  for (std::size_t i = 1; i < count; ++i) {
    // The running sum starts anew in each row.
    if (i % width != 0) winding[i] += winding[i - 1];
    hasInnerEdges = hasInnerEdges || winding[i] > 1 || winding[i] < -1;
  }
  if (hasInnerEdges) RemoveInnerEdges(outline);

  // Texels that no segment reaches keep this distance of twice the margin.
  std::vector<float> squared(count, Margin * Margin * 4.0f);
  for (const auto& [a, b] : outline) {
    const int left = std::max(static_cast<int>(std::min(a.x, b.x)) - Margin, 0);
    const int right = std::min(static_cast<int>(std::max(a.x, b.x)) + Margin + 1, width);
    const int bottom = std::max(static_cast<int>(std::min(a.y, b.y)) - Margin, 0);
    const int top = std::min(static_cast<int>(std::max(a.y, b.y)) + Margin + 1, height);
    // With this scaling the dot product below is 0 at a and 1 at b, so a segment must have a
    // length.
    const Vec2 along = b - a, part = along / Dot(along, along);
    for (int y = bottom; y < top; ++y) {
      float* row = squared.data() + static_cast<std::size_t>(y) * width;
      const float fromY = static_cast<float>(y) + 0.5f - a.y;
      for (int x = left; x < right; ++x) {
        const float fromX = static_cast<float>(x) + 0.5f - a.x;
        const float t = std::min(std::max(fromX * part.x + fromY * part.y, 0.0f), 1.0f);
        const float dx = fromX - along.x * t, dy = fromY - along.y * t;
        row[x] = std::min(row[x], dx * dx + dy * dy);
      }
    }
  }

  field.bytes.resize(count);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const std::size_t from = static_cast<std::size_t>(y) * width + x;
      // Positive inside and negative outside. A distance of 0 becomes byte 128.
      const float distance = std::sqrt(squared[from]) * (winding[from] != 0 ? 1.0f : -1.0f) + bolder * Em;
      field.bytes[static_cast<std::size_t>(height - 1 - y) * width + x] =
          static_cast<std::uint8_t>(std::clamp((distance / Range + 0.5f) * 255 + 0.5f, 0.0f, 255.0f));
    }
  return field;
}

}  // namespace Engine
