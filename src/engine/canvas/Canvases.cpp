/*
 * Keeps enabled canvases fitted to their cameras and finds the graphic under a screen point. Hit
 * refreshes the canvases, sorts those that draw their own list from front to back, and walks each
 * list backwards until a graphic passes all tests. Screen points become local ones through a ray
 * from the camera, which RectTransform::ScreenToLocal uses too.
 */
#include "engine/canvas/Canvases.h"

#include <algorithm>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/CutOut.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Layouts.h"
#include "engine/canvas/PointerRouter.h"
#include "engine/canvas/RectMask.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Screen.h"

namespace Engine {

Canvases::Canvases(Loop& loop) : Service(loop) {
  loop.Get<PointerRouter>();
  // Canvases are placed before the layout phase, because all other sizes depend on theirs.
  loop.In(Phase::Followers).Add(this, &Canvases::FitAllToCameras);
  loop.Get<Screen>().Changed.Add(this, &Canvases::FitAllToCameras);
}

void Canvases::FitAllToCameras() {
  for (Canvas* canvas : _canvases) canvas->FitToCamera();
}

namespace {
// The ray from the camera through a screen point.
struct ScreenRay {
  Vec3 From, Direction;
  // Rays of one camera are parallel, along its forward axis; only their start depends on the
  // screen point.
  ScreenRay(const Camera& camera, Vec2 screen)
      : From(camera.ScreenToWorld(screen)), Direction(camera.GetTransform().Rotation() * Vec3(0, 0, 1)) {}

  // Returns where the ray intersects the plane of a rectangle, in local coordinates.
  Vec2 In(const RectTransform& rect) const {
    const Matrix back = rect.ToWorld().Inverse();
    const Vec3 start = back.Point(From), way = back.Direction(Direction);
    // In local coordinates the rectangle lies at z = 0. From (3, 4, -10) with direction (0, 0, 2),
    // the factor is -5 and the result (3, 4). A ray parallel to the plane never meets it, so its
    // start is used instead of dividing by zero.
    return way.z != 0 ? start - way * (start.z / way.z) : start;
  }
  bool Hits(const RectTransform& rect) const {
    const Matrix& place = rect.ToWorld();
    // A rectangle scaled to zero is never hit.
    return Cross(place.X, place.Y) != Vec3() && rect.LocalRect().Contains(In(rect));
  }
};
}  // namespace

Graphic* Canvases::Hit(Vec2 screen) {
  _sorted.clear();
  for (const Canvas* canvas : _canvases) {
    canvas->Refresh();
    // Nested canvases without their own sorting are left out because their graphics are in the
    // list of an outer one.
    if (!canvas->_isHidden && !canvas->IsPartOfOuter() && canvas->GetCamera()) _sorted.push_back(canvas);
  }
  std::sort(_sorted.begin(), _sorted.end(), [](const Canvas* a, const Canvas* b) {
    const Camera *front = a->GetCamera(), *back = b->GetCamera();
    // Cameras drawn later cover earlier ones, so the higher drawOrder comes first.
    if (front != back) return front->drawOrder > back->drawOrder;
    return Drawing::IsBehind(*b, *a);
  });
  for (const Canvas* canvas : _sorted) {
    const ScreenRay ray(*canvas->GetCamera(), screen);
    // Later items are drawn over earlier ones, so the first match from the end is the topmost.
    for (std::size_t i = canvas->_items.size(); i-- > 0;) {
      const Canvas::Item& item = canvas->_items[i];
      Graphic* graphic = item.Drawn;
      // Mask and layer items have no graphic and a null Nearest, so the test for the graphic must
      // come first.
      if (!graphic || !graphic->isTouchTarget || !item.Nearest->takesTouches) continue;
      const RectTransform& rect = graphic->GetRect();
      if (!ray.Hits(rect)) continue;
      bool isClipped = false;
      // Follows the masks outwards until -1; the point must lie within all of them.
      for (int mask = item.Mask; mask >= 0 && !isClipped; mask = canvas->_masks[static_cast<std::size_t>(mask)].Outer)
        isClipped = !ray.Hits(canvas->_masks[static_cast<std::size_t>(mask)].Source->GetRect());
      if (isClipped || !CanvasGroup::TakeTouches(graphic->GetObject()) || !CutOutTouchFilter::Allow(*graphic, screen) ||
          !graphic->IsHit(ray.In(rect)))
        continue;
      return graphic;
    }
  }
  return nullptr;
}

void RectMask::OnSwitched(bool enabled) {
  if (enabled) RectTransform::Of(GetObject());
  // Only enabled masks are listed, so the canvases must rebuild their lists.
  Layouts::MarkHierarchyChanged();
}

Vec2 RectTransform::ScreenToLocal(Vec2 screen) const {
  const Canvas* canvas = GetObject().GetInParents<Canvas>();
  const Camera* camera = canvas ? canvas->GetCamera() : nullptr;
  return camera ? ScreenRay(*camera, screen).In(*this) : Vec2(PointToLocal(screen));
}

}  // namespace Engine
