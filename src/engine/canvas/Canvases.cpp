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
  // Before anything is laid out, since all sizes follow from theirs.
  loop.In(Phase::Followers).Add(this, &Canvases::Place);
  loop.Get<Screen>().Changed.Add(this, &Canvases::Place);
}

void Canvases::Place() {
  for (Canvas* canvas : _canvases) canvas->Hang();
}

namespace {
// The line from the eye through a point of the screen.
struct Sight {
  Vec3 From, Way;
  Sight(const Camera& camera, Vec2 screen)
      : From(camera.ScreenToWorld(screen)), Way(camera.GetTransform().Rotation() * Vec3(0, 0, 1)) {}

  // Where it meets the plane of a rectangle.
  Vec2 In(const RectTransform& rect) const {
    const Matrix back = rect.ToWorld().Inverse();
    const Vec3 start = back.Point(From), way = back.Direction(Way);
    return way.z != 0 ? start - way * (start.z / way.z) : start;
  }
  bool Meets(const RectTransform& rect) const {
    const Matrix& place = rect.ToWorld();
    return Cross(place.X, place.Y) != Vec3() && rect.LocalRect().Contains(In(rect));  // not what is scaled to nothing
  }
};
}  // namespace

Graphic* Canvases::Hit(Vec2 screen) {
  _sorted.clear();
  for (const Canvas* canvas : _canvases) {
    canvas->Refresh();
    if (!canvas->_isHidden && !canvas->IsPartOfOuter() && canvas->GetCamera()) _sorted.push_back(canvas);
  }
  std::sort(_sorted.begin(), _sorted.end(), [](const Canvas* a, const Canvas* b) {
    const Camera *front = a->GetCamera(), *back = b->GetCamera();
    if (front != back) return front->drawOrder > back->drawOrder;
    return Drawing::IsBehind(*b, *a);
  });
  for (const Canvas* canvas : _sorted) {
    const Sight sight(*canvas->GetCamera(), screen);
    for (std::size_t i = canvas->_items.size(); i-- > 0;) {
      const Canvas::Item& item = canvas->_items[i];
      Graphic* graphic = item.Drawn;
      if (!graphic || !graphic->isTouchTarget || !item.Nearest->takesTouches) continue;
      const RectTransform& rect = graphic->GetRect();
      if (!sight.Meets(rect)) continue;
      bool isCut = false;
      for (int mask = item.Mask; mask >= 0 && !isCut; mask = canvas->_masks[static_cast<std::size_t>(mask)].Outer)
        isCut = !sight.Meets(canvas->_masks[static_cast<std::size_t>(mask)].Which->GetRect());
      if (isCut || !CanvasGroup::TakeTouches(graphic->GetObject()) || !CutOutTouchFilter::Allow(*graphic, screen) ||
          !graphic->IsHit(sight.In(rect)))
        continue;
      return graphic;
    }
  }
  return nullptr;
}

void RectMask::OnSwitched(bool enabled) {
  if (enabled) RectTransform::Of(GetObject());
  Layouts::NoteNewOrder();
}

Vec2 RectTransform::ScreenToLocal(Vec2 screen) const {
  const Canvas* canvas = GetObject().GetInParents<Canvas>();
  const Camera* camera = canvas ? canvas->GetCamera() : nullptr;
  return camera ? Sight(*camera, screen).In(*this) : Vec2(PointToLocal(screen));
}

}  // namespace Engine
