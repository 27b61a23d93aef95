#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/data/JsonOf.h"
#include "engine/draw/Texture.h"

namespace Engine {

// The nine-slice borders of a sprite, in pixels from each edge.
struct Border {
  float left = 0, bottom = 0, right = 0, top = 0;
  constexpr bool operator==(const Border&) const = default;
};

// A region of a texture with a size, a pivot and borders. It is a cheap handle: copies refer to the same sprite, and an
// empty one converts to false and draws nothing.
class Sprite {
 public:
  Sprite() = default;
  Sprite(std::nullptr_t) {}

  // Finds a sprite by its atlas name, such as "pieces/red". An unknown name logs an error and gives an empty sprite.
  static Sprite Find(std::string_view name);
  static bool Exists(std::string_view name);
  static std::vector<std::string> Names();
  // `part` is in pixels from the lower left of the texture; the pivot runs from 0 to 1.
  static Sprite Make(std::shared_ptr<Texture> texture, Rect part, Vec2 pivot, float pixelsPerUnit, Border border = {});
  static Sprite Make(std::shared_ptr<Texture> texture, float pixelsPerUnit = 100);

  explicit operator bool() const { return _info != nullptr; }
  friend bool operator==(const Sprite& a, const Sprite& b) { return a._info == b._info; }

  const std::string& Name() const;
  Vec2 Size() const;       // in pixels, including the transparent edges that the atlas trimmed
  Vec2 WorldSize() const;  // in world units
  Vec2 Pivot() const;      // 0 to 1
  Border GetBorder() const;
  float PixelsPerUnit() const;
  const std::shared_ptr<Texture>& GetTexture() const;

  // The trimmed rectangle within Size(), from the lower left, and the matching texture region. Texture coordinates run
  // from 0 to 1 with y down, so the height of `Coordinates` is negative.
  const Rect& Drawn() const;
  const Rect& Coordinates() const;
  // The trimmed rectangle relative to the pivot, in world units.
  Rect WorldRect() const;
  // Returns the texture coordinates of a pixel within Size(), extrapolated outside the trimmed rectangle.
  Vec2 CoordinatesAt(Vec2 pixel) const;

 private:
  struct Info;
  friend class Atlas;
  explicit Sprite(std::shared_ptr<const Info> info) : _info(std::move(info)) {}
  const Info& Get() const;

  std::shared_ptr<const Info> _info;
};

// A sprite is serialized by name.
template <>
struct JsonOf<Sprite> {
  static void Read(const JsonValue& from, Sprite& into, JsonReader& reader);
  static JsonValue Write(const Sprite& value, JsonWriter& writer);
};

}  // namespace Engine
