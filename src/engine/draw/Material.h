#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Life.h"
#include "engine/base/Math.h"
#include "engine/data/JsonOf.h"
#include "engine/draw/Texture.h"

namespace Engine {

struct Look;

// How font pages are made: a letter is `Em` texels high, and a byte goes from 0 outside to 255 inside over `Range`
// texels, 128 being the edge.
struct LetterPage {
  static constexpr int Em = 64, Range = 24;
};

// How something is painted: a look with its properties and keywords. Whoever holds the same material sees its changes;
// Copy() gives one of one's own.
class Material : public Tracked {
 public:
  static bool Exists(std::string_view name);
  // The shared material of that name: a file in assets/materials, {"look": "Font", "_OutlineWidth": 0.1}, or a look as
  // it is. An unknown name gives the plain one and one log line.
  static std::shared_ptr<Material> Find(std::string_view name);
  static const std::shared_ptr<Material>& Plain();
  std::shared_ptr<Material> Copy() const { return std::make_shared<Material>(*this); }

  const std::string& Name() const { return _name; }
  const Look& GetLook() const { return *_look; }

  // Properties by name, "_ShineAmount". One that the look does not know is ignored, and reads as 0.
  bool Has(std::string_view property) const;
  Color GetColor(std::string_view property) const;
  void SetColor(std::string_view property, Color color);
  float GetFloat(std::string_view property) const;
  void SetFloat(std::string_view property, float value);
  Vec4 GetVector(std::string_view property) const;
  void SetVector(std::string_view property, Vec4 value);
  // Every look has this one: when it is set it replaces the picture of whatever is drawn with the material.
  static constexpr std::string_view PictureProperty = "_Picture";
  std::shared_ptr<Texture> GetTexture(std::string_view property) const;
  void SetTexture(std::string_view property, std::shared_ptr<Texture> texture);

  bool HasKeyword(std::string_view keyword) const;
  void SetKeyword(std::string_view keyword, bool on);

  // Equal ones are drawn in one go.
  bool LooksLike(const Material& other) const;

  Material(const Look& look, std::string name);

 private:
  friend class Device;
  friend class DrawList;

  static constexpr int Room = 8;
  Vec4* ValueOf(std::string_view property);
  const Vec4* ValueOf(std::string_view property) const { return const_cast<Material*>(this)->ValueOf(property); }

  const Look* _look;
  std::string _name;
  std::array<Vec4, Room> _values{};
  std::uint32_t _keywords = 0;
  std::shared_ptr<Texture> _texture;
};

// By its name; copies go on sharing it.
template <>
struct JsonOf<std::shared_ptr<Material>> {
  static void Read(const JsonValue& from, std::shared_ptr<Material>& into, JsonReader& reader);
  static JsonValue Write(const std::shared_ptr<Material>& value, JsonWriter& writer);
};

}  // namespace Engine
