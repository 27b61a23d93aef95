/*
 * Builds sprites and answers questions about them from one shared, constant record. Named sprites
 * come from the atlas, others from Make. An empty sprite reads a default record, so the getters
 * need no null check of their own.
 */
#include "engine/draw/Sprite.h"

#include "engine/draw/Atlas.h"

namespace Engine {

const Sprite::Info& Sprite::Get() const {
  static const Info none;
  return _info ? *_info : none;
}

Sprite Sprite::Find(std::string_view name) { return Atlas::Get().Find(name); }
bool Sprite::Exists(std::string_view name) { return Atlas::Get().Has(name); }
std::vector<std::string> Sprite::Names() { return Atlas::Get().Names(); }

Sprite Sprite::Make(std::shared_ptr<Texture> texture, Rect part, Vec2 pivot, float pixelsPerUnit, Border border) {
  auto info = std::make_shared<Info>();
  const Vec2 whole(static_cast<float>(texture->Width()), static_cast<float>(texture->Height()));
  info->Size = part.Size();
  info->Pivot = pivot;
  info->Edges = border;
  info->PixelsPerUnit = pixelsPerUnit;
  info->Drawn = {0, 0, part.width, part.height};
  // Pixels count from the bottom but texture coordinates from the top, so the region starts at its
  // lower edge and has a negative height. A part with y 0 and height 50 in a texture 200 high gets
  // y 1 and height -0.25.
  info->Coordinates = {part.x / whole.x, 1 - part.y / whole.y, part.width / whole.x, -part.height / whole.y};
  info->Picture = std::move(texture);
  return Sprite(std::move(info));
}

Sprite Sprite::Make(std::shared_ptr<Texture> texture, float pixelsPerUnit) {
  const Rect whole{0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
  return Make(std::move(texture), whole, {0.5f, 0.5f}, pixelsPerUnit);
}

const std::string& Sprite::Name() const { return Get().Name; }
Vec2 Sprite::Size() const { return Get().Size; }
Vec2 Sprite::WorldSize() const { return Get().Size / Get().PixelsPerUnit; }
Vec2 Sprite::Pivot() const { return Get().Pivot; }
Border Sprite::GetBorder() const { return Get().Edges; }
float Sprite::PixelsPerUnit() const { return Get().PixelsPerUnit; }
const std::shared_ptr<Texture>& Sprite::GetTexture() const { return Get().Picture; }
const Rect& Sprite::Drawn() const { return Get().Drawn; }
const Rect& Sprite::Coordinates() const { return Get().Coordinates; }

Vec2 Sprite::CoordinatesAt(Vec2 pixel) const {
  const Info& info = Get();
  // A rectangle without area would divide by zero below.
  if (info.Drawn.width <= 0 || info.Drawn.height <= 0) return {};
  return {info.Coordinates.x + (pixel.x - info.Drawn.x) / info.Drawn.width * info.Coordinates.width,
          info.Coordinates.y + (pixel.y - info.Drawn.y) / info.Drawn.height * info.Coordinates.height};
}

Rect Sprite::WorldRect() const {
  const Info& info = Get();
  const float unit = 1 / info.PixelsPerUnit;
  // The pivot is a fraction of the full size, so trimming does not move the sprite. With width
  // 100, pivot 0.5, 100 pixels per unit and a drawn part from 10 to 70, the left edge is at -0.4.
  return {(info.Drawn.x - info.Pivot.x * info.Size.x) * unit, (info.Drawn.y - info.Pivot.y * info.Size.y) * unit,
          info.Drawn.width * unit, info.Drawn.height * unit};
}

}  // namespace Engine
