#pragma once
#include <cstdint>
#include <memory>

#include "engine/draw/Texture.h"
#include "engine/objects/Component.h"

namespace Engine {

class Drawing;

// Shows part of the world. Its size is half the height it shows on a screen of the reference shape; every other shape
// shows the same width. Screen points count canvas units from the lower left.
class Camera : public Component {
 public:
  float size = 5;
  int drawOrder = 0;             // lower ones are drawn first
  std::uint32_t layers = ~0u;    // one bit for each render layer of objects
  bool clears = false;           // fills its screen before it draws
  Color background = Color::Black;
  std::shared_ptr<Texture> target;  // none: the screen

  bool Shows(int layer) const { return layers >> (layer & 31) & 1; }
  void SetShows(int layer, bool shown);

  Vec2 HalfSize() const;  // what it shows, in units
  Rect Bounds() const;    // the same in the world, and around it when the camera is turned

  Vec2 WorldToViewport(Vec3 world) const;  // 0 to 1
  Vec2 WorldToScreen(Vec3 world) const;
  // The way back, `depth` units in front of the camera.
  Vec3 ViewportToWorld(Vec2 point, float depth = 0) const;
  Vec3 ScreenToWorld(Vec2 point, float depth = 0) const;

 protected:
  void OnSwitched(bool enabled) override;

 private:
  Ref<Drawing> _drawing;
};

}  // namespace Engine
