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

// The root of a UI hierarchy. It draws the graphics below it, later siblings over earlier ones.
//
// A canvas with a camera is placed in front of it and fills its screen: 1080 units wide, with the height given by the
// aspect ratio. A nested canvas is part of its outer one, but can be switched off separately (it is then not drawn or
// touched, but still updated and laid out); if it overrides sorting, it is sorted among all renderers by its own layer
// and order. Any other canvas is in world space, for texts and images in the scene.
class Canvas : public Renderer {
 public:
  Canvas() { sortingLayer = SortingLayer::UI; }

  float distance = 100;      // from the camera
  bool takesTouches = true;  // if false, the graphics of this canvas ignore touches

  void SetCamera(Ref<Camera> camera);

  // Only applies to a nested canvas.
  bool OverridesSorting() const { return _overridesSorting; }
  void SetOverridesSorting(bool overrides);

  RectTransform& GetRect() const { return GetObject().GetRect(); }
  float Width() const { return GetRect().Width(); }
  float Height() const { return GetRect().Height(); }

  Canvas* Outer() const;      // the canvas this one is nested in, or null
  Camera* GetCamera() const;  // the camera of the outermost canvas

  void Draw(DrawList& list) override;
  Rect Bounds() const override;
  bool IsSeenBy(const Camera& camera) const override;

 protected:
  void OnSwitched(bool enabled) override;

 private:
  friend class Canvases;

  // One entry of the flattened draw order, which follows the hierarchy.
  struct Item {
    enum Kind : std::uint8_t { Draws, BeginsMask, EndsMask, BeginsLayer, EndsLayer } What;
    int Group;  // index of the group whose alpha applies
    int Mask;   // index of the innermost mask that clips it, or -1
    Graphic* Drawn = nullptr;
    const Canvas* Nearest = nullptr;
  };
  struct Group {
    const CanvasGroup* Source;
    int Outer;
    float Alpha;
  };
  struct Mask {
    const RectMask* Source;
    int Outer;
  };

  void Refresh() const;  // rebuilds the item list if the hierarchy has changed
  void List(const Object& object, int group, int mask, const Canvas* nearest) const;
  bool IsPartOfOuter() const { return _outer && !_overridesSorting; }
  void FitToCamera();  // positions and scales the canvas to fill its camera's view

  Ref<Camera> _camera;
  bool _overridesSorting = false;
  mutable std::uint64_t _listedVersion = 0;
  mutable const Canvas* _outer = nullptr;
  mutable const Canvas* _outermost = nullptr;
  mutable bool _isHidden = false;  // this canvas or an outer one is switched off
  mutable std::vector<Item> _items;
  mutable std::vector<Group> _groups;
  mutable std::vector<Mask> _masks;

 public:
  static constexpr Note Notes[] = {{"_camera", "camera"}, {"_overridesSorting", "overridesSorting"}};
  BOOST_DESCRIBE_CLASS(Canvas, (Renderer), (distance, takesTouches), (), (_camera, _overridesSorting))
};

}  // namespace Engine
