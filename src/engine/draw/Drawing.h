#pragma once
#include <vector>

#include "engine/draw/DrawList.h"
#include "engine/frame/Loop.h"

namespace Engine {

class BlurSource;
class Camera;
class Device;
class SpriteMask;

// Tracks all cameras, renderers and masks, and draws them at the end of each frame if there is a window.
class Drawing : public Service {
 public:
  explicit Drawing(Loop& loop);
  static Drawing& Current() { return Loop::Of<Drawing>(); }

  // For fast runs: draws only the frames that a blur source needs.
  bool drawsOnlyWhenNeeded = false;

  // Sorts and batches the current scene. It needs no window.
  const DrawList& Collect();
  // Draws the scene now and returns a screenshot of the game area. The picture is empty if there is no window.
  Picture Shoot();

  // Returns whether `a` is drawn before `b` by the same camera.
  static bool IsBehind(const Renderer& a, const Renderer& b);

  // Cameras, masks and renderers call this when they are enabled or disabled.
  template <class T>
  static void Switch(T& part, Ref<Drawing>& drawing, bool enabled) {
    if (enabled) drawing = Current();
    if (Drawing* known = drawing.Get()) enabled ? known->Attach(part) : known->Detach(part);
  }

 private:
  struct Entry {
    std::uint64_t Key;
    Renderer* What;
  };

  void Attach(Renderer& renderer);
  void Detach(Renderer& renderer);
  void Attach(Camera& camera);
  void Detach(Camera& camera);
  void Attach(SpriteMask& mask) { _masks.push_back(&mask); }
  void Detach(SpriteMask& mask) { std::erase(_masks, &mask); }

  void Step();
  void Draw(Device& device);
  void Sort();
  void Submit(Renderer& renderer, const Camera& camera, const Rect& view);

  std::vector<Entry> _entries;  // in the last frame's draw order
  std::vector<Camera*> _cameras;
  std::vector<SpriteMask*> _masks;
  DrawList _list;
};

}  // namespace Engine
