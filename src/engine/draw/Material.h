#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Math.h"
#include "engine/draw/Texture.h"

namespace Engine {

struct Look;

// How something is painted: a look with its properties and keywords. Whoever holds the same material sees its changes;
// Copy() gives one of one's own.
class Material {
 public:
  // The shared material of that name. An unknown name gives the plain one and one log line.
  static std::shared_ptr<Material> Find(std::string_view name);
  static const std::shared_ptr<Material>& Plain();
  std::shared_ptr<Material> Copy() const { return std::make_shared<Material>(*this); }

  const std::string& Name() const { return _name; }

  // Properties by name, "_ShineAmount". One that the look does not know is ignored, and reads as 0.
  bool Has(std::string_view property) const;
  Color GetColor(std::string_view property) const;
  void SetColor(std::string_view property, Color color);
  float GetFloat(std::string_view property) const;
  void SetFloat(std::string_view property, float value);
  Vec4 GetVector(std::string_view property) const;
  void SetVector(std::string_view property, Vec4 value);
  const std::shared_ptr<Texture>& GetTexture() const { return _texture; }
  void SetTexture(std::shared_ptr<Texture> texture) { _texture = std::move(texture); }

  bool HasKeyword(std::string_view keyword) const;
  void SetKeyword(std::string_view keyword, bool on);

  // Equal ones are drawn in one go.
  bool LooksLike(const Material& other) const;

  explicit Material(const Look& look);

 private:
  friend class Device;

  static constexpr int Room = 8;

  const Look* _look;
  std::string _name;
  std::array<Vec4, Room> _values{};
  std::uint32_t _keywords = 0;
  std::shared_ptr<Texture> _texture;  // a second picture, beside that of what is drawn
};

}  // namespace Engine
