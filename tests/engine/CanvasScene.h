#pragma once
#include <ostream>

#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/draw/Screen.h"
#include "engine/input/Touches.h"
#include "engine/objects/Objects.h"

namespace Engine {
inline void PrintTo(const Vec2& v, std::ostream* out) { *out << v.x << ", " << v.y; }
}  // namespace Engine

// A test scene with a camera and a 1080 x 2000 canvas, and helpers to add graphics and touch them.
struct CanvasScene {
  Engine::Camera& Eye = Engine::Object::New("camera").Add<Engine::Camera>();
  Engine::Canvas& Main = Engine::Object::New("canvas").Add<Engine::Canvas>();

  CanvasScene() {
    Engine::Screen::Current().SetWindow({1080, 2000});
    Eye.GetTransform().SetPosition({7, -3, -10});
    Eye.size = 10;
    Main.SetCamera(&Eye);
  }

  // Adds a component on a new object; `place` is measured from the lower left corner of the screen.
  template <class T = Engine::Image>
  T& Add(const char* name, Engine::Rect place, Engine::Object* parent = nullptr) {
    Engine::Object& object = Engine::Object::New(name, parent ? parent : &Main.GetObject());
    Engine::RectTransform& rect = object.GetRect();
    rect.SetSize(place.Size());
    const Engine::Vec2 center = place.Center() - Main.GetRect().Size() / 2;
    rect.SetPosition(Main.GetRect().PointToWorld(center));
    T& made = object.Add<T>();
    return made;
  }

  // Moves a finger to one position per frame and releases it at the last.
  void Swipe(Engine::Loop& world, const std::vector<Engine::Vec2>& places, float frame = 0.02f) {
    auto& touches = Engine::Touches::Current();
    touches.Press(places.front());
    world.Step(frame);
    for (std::size_t i = 1; i < places.size(); ++i) {
      touches.Move(places[i]);
      world.Step(frame);
    }
    touches.Release(places.back());
    world.Step(frame);
  }
  void Tap(Engine::Loop& world, Engine::Vec2 place) { Swipe(world, {place}); }
};
