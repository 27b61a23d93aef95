#pragma once
#include <cstdint>
#include <memory>

#include "engine/base/Describe.h"
#include "engine/data/JsonOf.h"
#include "engine/draw/Texture.h"
#include "engine/objects/Component.h"

namespace Engine {

class Drawing;

// A set of render layers, numbered 0 to 31.
struct LayerSet {
  std::uint32_t bits = 0;
  constexpr LayerSet() = default;
  constexpr LayerSet(std::initializer_list<int> layers) {
    for (const int layer : layers) Set(layer, true);
  }
  static constexpr LayerSet All() {
    LayerSet all;
    all.bits = ~0u;
    return all;
  }
  constexpr bool Has(int layer) const { return bits >> (layer & 31) & 1; }
  constexpr void Set(int layer, bool on) {
    const std::uint32_t bit = 1u << (layer & 31);
    bits = on ? bits | bit : bits & ~bit;
  }
};

// An orthographic camera. `size` is half the visible height at the reference aspect ratio; every other aspect ratio
// shows the same width. Screen points are in canvas units from the lower left.
class Camera : public Component {
 public:
  float size = 5;
  int drawOrder = 0;                  // lower ones are drawn first
  LayerSet layers = LayerSet::All();  // the layers it draws
  bool clears = false;                // clears to `background` before it draws
  Color background = Color::Black;
  std::shared_ptr<Texture> target;  // the render target; null for the screen

  bool Shows(int layer) const { return layers.Has(layer); }

  Vec2 HalfSize() const;  // half the visible area, in world units
  Rect Bounds() const;    // the axis-aligned bounds of the visible area in the world

  Vec2 WorldToViewport(Vec3 world) const;  // 0 to 1
  Vec2 WorldToScreen(Vec3 world) const;
  // The inverse conversions, to a point `depth` units in front of the camera.
  Vec3 ViewportToWorld(Vec2 point, float depth = 0) const;
  Vec3 ScreenToWorld(Vec2 point, float depth = 0) const;

 protected:
  void OnSwitched(bool enabled) override;

 private:
  Ref<Drawing> _drawing;
  BOOST_DESCRIBE_CLASS(Camera, (Component), (size, drawOrder, layers, clears, background), (), ())
};

// A list of layers: [0, 1].
template <>
struct JsonOf<LayerSet> {
  static void Read(const JsonValue& from, LayerSet& into, JsonReader& reader);
  static JsonValue Write(LayerSet value, JsonWriter& writer);
};

}  // namespace Engine
