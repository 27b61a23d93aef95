#pragma once
#include <cstdint>
#include <vector>

#include "engine/canvas/RectTransform.h"
#include "engine/data/RecordDescription.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"

namespace Engine {

class CanvasGroup;
class Graphic;
class RectMask;

// Draws the graphics below it, a later sibling over an earlier one.
//
// With a camera it fills that camera's screen and hangs before it: 1080 units wide, as high as the screen's shape asks.
// Below another canvas it is a part of that one, which can be switched off by itself (not drawn or touched, but alive and
// laid out) and, when it overrides sorting, stands in the one list of everything by its own layer and order. Without
// either it is a thing in the world, where a text or image may need one.
class Canvas : public Renderer {
 public:
  Canvas() { sortingLayer = SortingLayer::UI; }

  float distance = 100;      // before the camera
  bool takesTouches = true;  // its own receiver

  void SetCamera(Ref<Camera> camera);

  // Counts for a nested canvas.
  bool OverridesSorting() const { return _overridesSorting; }
  void SetOverridesSorting(bool overrides);

  RectTransform& GetRect() const { return GetObject().GetRect(); }
  float Width() const { return GetRect().Width(); }
  float Height() const { return GetRect().Height(); }

  Canvas* Outer() const;  // the one it is nested in, or none
  Camera* GetCamera() const;  // the one that shows it: its own, or that of the canvas it is nested in

  void Draw(DrawList& list) override;
  Rect Bounds() const override;
  bool IsSeenBy(const Camera& camera) const override;

 protected:
  void OnSwitched(bool enabled) override;

 private:
  friend class Canvases;

  // What it draws, as a flat list in the order of the hierarchy.
  struct Item {
    enum Kind : std::uint8_t { Draws, BeginsMask, EndsMask, BeginsLayer, EndsLayer } What;
    int Group;                     // whose alpha counts
    int Mask;                      // the innermost one that cuts it, or -1
    Graphic* Drawn = nullptr;
    const Canvas* Nearest = nullptr;
  };
  struct Group {
    const CanvasGroup* Which;
    int Outer;
    float Alpha;
  };
  struct Mask {
    const RectMask* Which;
    int Outer;
  };

  void Refresh() const;  // lists anew what changed its order
  void List(const Object& object, int group, int mask, const Canvas* nearest) const;
  bool IsPartOfOuter() const { return _outer && !_overridesSorting; }
  void Hang();  // before its camera

  Ref<Camera> _camera;
  bool _overridesSorting = false;
  mutable std::uint64_t _listed = 0;
  mutable const Canvas* _outer = nullptr;
  mutable const Canvas* _outermost = nullptr;
  mutable bool _isHidden = false;  // by a canvas further out that is off
  mutable std::vector<Item> _items;
  mutable std::vector<Group> _groups;
  mutable std::vector<Mask> _masks;

 public:
  static constexpr Note Notes[] = {{"_camera", "camera"}, {"_overridesSorting", "overridesSorting"}};
  BOOST_DESCRIBE_CLASS(Canvas, (Renderer), (distance, takesTouches), (), (_camera, _overridesSorting))
};

}  // namespace Engine
