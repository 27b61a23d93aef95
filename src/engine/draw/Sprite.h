#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/data/JsonOf.h"
#include "engine/draw/Texture.h"

namespace Engine {

// Distances from the edges, in pixels.
struct Border {
  float left = 0, bottom = 0, right = 0, top = 0;
  constexpr bool operator==(const Border&) const = default;
};

// Part of a texture with a size, a pivot and borders. A small value: copies name the same sprite, and an empty one
// tests false and draws nothing.
class Sprite {
 public:
  Sprite() = default;
  Sprite(std::nullptr_t) {}

  // By its name in the atlas, "pieces/red". An unknown name gives an empty sprite and one log line.
  static Sprite Find(std::string_view name);
  static bool Exists(std::string_view name);
  static std::vector<std::string> Names();
  // `part` counts pixels from the lower left of the texture; the pivot counts from 0 to 1.
  static Sprite Make(std::shared_ptr<Texture> texture, Rect part, Vec2 pivot, float pixelsPerUnit, Border border = {});
  static Sprite Make(std::shared_ptr<Texture> texture, float pixelsPerUnit = 100);

  explicit operator bool() const { return _info != nullptr; }
  friend bool operator==(const Sprite& a, const Sprite& b) { return a._info == b._info; }

  const std::string& Name() const;
  Vec2 Size() const;                     // in pixels, with the empty edges that the atlas cut off
  Vec2 WorldSize() const;                // in units
  Vec2 Pivot() const;                    // 0 to 1
  Border GetBorder() const;
  float PixelsPerUnit() const;
  const std::shared_ptr<Texture>& GetTexture() const;

  // What there is to draw: its place within Size() from the lower left, and the matching part of the texture. Texture
  // coordinates run from 0 to 1 with y down, so the height of `Coordinates` is negative.
  const Rect& Drawn() const;
  const Rect& Coordinates() const;
  // Where the drawn part lies around the pivot, in units.
  Rect WorldRect() const;
  // The texture coordinates at a point of Size(), also beyond what is drawn.
  Vec2 CoordinatesAt(Vec2 pixel) const;

 private:
  struct Info;
  friend class Atlas;
  explicit Sprite(std::shared_ptr<const Info> info) : _info(std::move(info)) {}
  const Info& Get() const;

  std::shared_ptr<const Info> _info;
};

// By its name.
template <>
struct JsonOf<Sprite> {
  static void Read(const JsonValue& from, Sprite& into, JsonReader& reader);
  static JsonValue Write(const Sprite& value, JsonWriter& writer);
};

}  // namespace Engine
