#pragma once
#include <vector>

#include "engine/draw/DrawList.h"
#include "engine/frame/Loop.h"

namespace Engine {

class BlurSource;
class Camera;
class SpriteMask;

// Knows everything that can be seen, and draws it at the end of each frame when there is a window.
class Drawing : public Service {
 public:
  explicit Drawing(Loop& loop);
  static Drawing& Current() { return Loop::Of<Drawing>(); }

  // For a fast run: draws only the frames that a blur source needs.
  bool drawsOnlyWhenNeeded = false;

  // Everything as it stands now, sorted and put together; needs no window.
  const DrawList& Collect();
  // Draws it now. What is seen of the game comes back as a picture; an empty one without a window.
  Picture Shoot();

  // Whether one is drawn before the other by the same camera.
  static bool IsBehind(const Renderer& a, const Renderer& b);

  // Cameras, masks and renderers tell when they are switched.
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
  void Sort();
  void Hand(Renderer& renderer, const Camera& camera, const Rect& view);

  std::vector<Entry> _entries;  // in the order they were last drawn in
  std::vector<Camera*> _cameras;
  std::vector<SpriteMask*> _masks;
  DrawList _list;
};

}  // namespace Engine
