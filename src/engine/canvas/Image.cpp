/*
 * Builds an image's mesh in two steps: the sprite is laid over the rectangle from Place as spans
 * along each axis, then a partly filled image is cut down to its visible share. The virtual
 * methods let subclasses change the first step without touching the cut.
 */
#include "engine/canvas/Image.h"

#include <algorithm>

namespace Engine {

Vec2 Image::NaturalSize() const { return PictureSize() * UnitsPerPixel(sprite); }

bool Image::HasChanged() {
  const ImageFields& now = *this;
  if (now == _built) return false;
  _built = now;
  return true;
}

Rect Image::Place() const {
  const Rect place = GetRect().LocalRect();
  const Vec2 size = sprite ? PictureSize() : Vec2();
  const bool isWhole = type == ImageType::Simple || type == ImageType::Filled;
  if (!keepsAspect || !isWhole || size.x <= 0 || size.y <= 0) return place;
  // A 200 x 100 picture in a 100 x 100 rectangle is scaled by min(0.5, 1) to 100 x 50; the pivot
  // divides the 50 units left over.
  const Vec2 pivot = GetRect().Pivot(), fitted = size * std::min(place.width / size.x, place.height / size.y);
  const Vec2 corner = place.Min() + (place.Size() - fitted) * pivot;
  return {corner.x, corner.y, fitted.x, fitted.y};
}

Spans Image::SpansAlong(int axis, float from, float to) const {
  const Vec2 size = sprite.Size();
  const float pixels = axis == 0 ? size.x : size.y;
  if (type != ImageType::Sliced && type != ImageType::Tiled) return StretchedSpans(pixels, from, to);
  const Border border = sprite.GetBorder();
  const auto spans = type == ImageType::Sliced ? SlicedSpans : TiledSpans;
  // The lower limit prevents a division by zero.
  const float scale = UnitsPerPixel(sprite) / std::max(MultiplierAlong(axis), 0.01f);
  return axis == 0 ? spans(pixels, border.left, border.right, from, to, scale)
                   : spans(pixels, border.bottom, border.top, from, to, scale);
}

void Image::BuildMesh(Mesh& mesh) {
  const Rect place = Place();
  const Vec2 end = place.Max();
  if (!sprite)
    mesh.AddQuad(place, {0, 0, 1, 1});
  else
    AddPieces(mesh, sprite, SpansAlong(0, place.x, end.x), SpansAlong(1, place.y, end.y), fillsMiddle);
  if (type != ImageType::Filled || fillAmount >= 1) return;
  const float amount = Clamp01(fillAmount);
  if (amount == 0) {
    mesh.Clear();
  } else if (fillMethod == FillMethod::Radial) {
    CutRadial(mesh, place.Center(), fillAngle, fillsClockwise ? 360 * amount : -360 * amount);
  } else {
    const Vec2 way(std::cos(fillAngle * DegreesToRadians), std::sin(fillAngle * DegreesToRadians));
    const float reach = (std::abs(way.x) * place.width + std::abs(way.y) * place.height) / 2;
    // Keeps what lies behind the cut. With a width of 200, angle 0 and amount 0.25, reach is 100
    // and the cut lies 50 left of the centre, which leaves the left quarter.
    CutStraight(mesh, place.Center() + way * (reach * (2 * amount - 1)), -way);
  }
}

}  // namespace Engine
