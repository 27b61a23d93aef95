#include "engine/canvas/Image.h"

#include "engine/canvas/ImageMesh.h"

namespace Engine {

Vec2 Image::NaturalSize() const { return sprite.Size() * UnitsPerPixel(sprite); }

bool Image::HasChanged() {
  const ImageFields& now = *this;
  if (now == _built) return false;
  _built = now;
  return true;
}

void Image::BuildMesh(Mesh& mesh) {
  Rect place = GetRect().LocalRect();
  if (!sprite) {
    mesh.AddQuad(place, {0, 0, 1, 1});
  } else if (type == ImageType::Sliced || type == ImageType::Tiled) {
    const auto spans = type == ImageType::Sliced ? SlicedSpans : TiledSpans;
    const float scale = UnitsPerPixel(sprite) / std::max(pixelsPerUnitMultiplier, 0.01f);
    const Border border = sprite.GetBorder();
    const Vec2 size = sprite.Size(), end = place.Max();
    AddPieces(mesh, sprite, spans(size.x, border.left, border.right, place.x, end.x, scale),
              spans(size.y, border.bottom, border.top, place.y, end.y, scale), fillsMiddle);
  } else {
    const Vec2 size = sprite.Size();
    if (keepsAspect && size.x > 0 && size.y > 0) {
      const Vec2 pivot = GetRect().Pivot(), fitted = size * std::min(place.width / size.x, place.height / size.y);
      const Vec2 corner = place.Min() + (place.Size() - fitted) * pivot;
      place = {corner.x, corner.y, fitted.x, fitted.y};
    }
    AddPieces(mesh, sprite, StretchedSpans(size.x, place.x, place.x + place.width),
              StretchedSpans(size.y, place.y, place.y + place.height));
  }
  if (type != ImageType::Filled || fillAmount >= 1) return;
  const float amount = Clamp01(fillAmount);
  if (amount == 0) {
    mesh.Clear();
  } else if (fillMethod == FillMethod::Radial) {
    CutRadial(mesh, place.Center(), fillAngle, fillsClockwise ? 360 * amount : -360 * amount);
  } else {
    const Vec2 way(std::cos(fillAngle * DegreesToRadians), std::sin(fillAngle * DegreesToRadians));
    const float reach = (std::abs(way.x) * place.width + std::abs(way.y) * place.height) / 2;
    CutStraight(mesh, place.Center() + way * (reach * (2 * amount - 1)), -way);
  }
}

}  // namespace Engine
