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

// The format of the distance field font pages: a glyph is `Em` texels high, and values go from 0 (outside) to 255
// (inside) over `Range` texels, with the edge at 128.
struct LetterPage {
  static constexpr int Em = 64, Range = 24;
};

// A shader (Look) with values for its properties and keywords. Changes affect everything that shares the material; use
// Copy() to get a separate one.
class Material : public Tracked {
 public:
  static bool Exists(std::string_view name);
  // Returns the shared material with this name: a file in assets/materials, such as {"look": "Font", "_OutlineWidth":
  // 0.1}, or a look with its defaults. An unknown name logs an error and gives the default material.
  static std::shared_ptr<Material> Find(std::string_view name);
  static const std::shared_ptr<Material>& Plain();
  std::shared_ptr<Material> Copy() const { return std::make_shared<Material>(*this); }

  const std::string& Name() const { return _name; }
  const Look& GetLook() const { return *_look; }

  // Properties are accessed by name, such as "_ShineAmount". Unknown ones are ignored when set and read as 0.
  bool Has(std::string_view property) const;
  Color GetColor(std::string_view property) const;
  void SetColor(std::string_view property, Color color);
  float GetFloat(std::string_view property) const;
  void SetFloat(std::string_view property, float value);
  Vec4 GetVector(std::string_view property) const;
  void SetVector(std::string_view property, Vec4 value);
  // Every look has this property. When set, it replaces the texture of whatever is drawn with the material.
  static constexpr std::string_view PictureProperty = "_Picture";
  std::shared_ptr<Texture> GetTexture(std::string_view property) const;
  void SetTexture(std::string_view property, std::shared_ptr<Texture> texture);

  void SetKeyword(std::string_view keyword, bool on);

  // Returns whether both materials render identically, so that they can share a draw call.
  bool LooksLike(const Material& other) const;

  Material(const Look& look, std::string name);

 private:
  friend class Device;
  friend class DrawList;

  static constexpr int MaxProperties = 8;
  Vec4* ValueOf(std::string_view property);
  const Vec4* ValueOf(std::string_view property) const { return const_cast<Material*>(this)->ValueOf(property); }

  const Look* _look;
  std::string _name;
  std::array<Vec4, MaxProperties> _values{};
  std::uint32_t _keywords = 0;
  std::shared_ptr<Texture> _texture;
};

// A material is serialized by name. Copies of a record share it.
template <>
struct JsonOf<std::shared_ptr<Material>> {
  static void Read(const JsonValue& from, std::shared_ptr<Material>& into, JsonReader& reader);
  static JsonValue Write(const std::shared_ptr<Material>& value, JsonWriter& writer);
};

}  // namespace Engine
