/*
 * Works out where an object shows on the screen, whether a touch there would reach it, and which
 * active objects a name means. SeenRect projects the object through its camera, then clips the
 * result by the screen and by the masks above it. TouchablePoint samples that rectangle and lets
 * the canvases' hit test decide. FindActive walks the object tree and can pass its results to the
 * other two. Nothing is remembered between calls, so a result describes the scene at the moment of
 * the call.
 */
#include "engine/input/Seen.h"

#include <algorithm>

#include "engine/base/BoundingBox.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Canvases.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/RectMask.h"
#include "engine/draw/Screen.h"
#include "engine/objects/Objects.h"

namespace Engine {

namespace {
// The multiplied alpha of the groups must exceed this; a product of exactly 0.02 already counts as
// hidden.
constexpr float Faded = 0.02f;

// The last camera that draws this layer to the screen.
const Camera* CameraOf(int layer) {
  // With equal drawOrder the camera found later wins, because of the >= below. Null when no
  // enabled camera shows the layer.
  const Camera* found = nullptr;
  for (const Camera* camera : Objects::Current().Root().GetAllInChildren<Camera>())
    if (camera->IsEnabled() && !camera->target && camera->Shows(layer) &&
        (!found || camera->drawOrder >= found->drawOrder))
      found = camera;
  return found;
}

template <class Corners>
Rect Around(const Camera& camera, const Corners& corners) {
  BoundingBox box;
  for (const Vec3& corner : corners) box.Add(camera.WorldToScreen(corner));
  return box.ToRect();
}

std::optional<Rect> Cut(const Rect& a, const Rect& b) {
  const float left = std::max(a.x, b.x), bottom = std::max(a.y, b.y);
  const float right = std::min(a.x + a.width, b.x + b.width), top = std::min(a.y + a.height, b.y + b.height);
  // Only a negative size means no overlap. A point at 10, 10 becomes a rectangle of size 0 and
  // must survive, or objects without a size would never be seen.
  if (right < left || top < bottom) return std::nullopt;
  return Rect{left, bottom, right - left, top - bottom};
}

// The object that handles a touch on this one.
const Object* TakerOf(const Object& object) {
  // The search starts at the object itself, so its own enabled handler wins over those of its
  // parents.
  for (const Object* at = &object; at; at = at->Parent())
    for (const auto& component : at->Components())
      if (component->IsEnabled() &&
          (dynamic_cast<ClickHandler*>(component.get()) || dynamic_cast<PressHandler*>(component.get())))
        return at;
  return nullptr;
}

bool Reaches(Vec2 point, const Object& object, bool isInterface) {
  const Graphic* hit = Canvases::Current().Hit(point);
  // Where no graphic is hit, just an object outside the interface can be reached. Any hit graphic
  // covers such an object.
  if (!hit || !isInterface) return !hit && !isInterface;
  const Object& under = hit->GetObject();
  if (&under == &object || under.IsBelow(object)) return true;
  const Object* taker = TakerOf(object);
  // A graphic beside the object also counts when both hand the touch to the same handler. Without
  // the test for null, two objects that have no handler at all would match.
  return taker && taker == TakerOf(under);
}
}  // namespace

std::optional<Rect> SeenRect(const Object& object) {
  if (!object.IsActive()) return std::nullopt;
  const Canvas* canvas = object.GetInParents<Canvas>();
  const Camera* camera = canvas ? canvas->GetCamera() : nullptr;
  // The canvas's own camera comes first; the layer decides only when there is none.
  if (!camera) camera = CameraOf(object.Layer());
  if (!camera || !camera->IsEnabled()) return std::nullopt;

  std::optional<Rect> seen;
  if (const RectTransform* rect = object.GetTransform().AsRect()) {
    seen = Around(*camera, rect->WorldCorners());
  } else {
    const Vec3 place = object.GetTransform().Position();
    const auto* renderer = object.Get<Renderer>();
    const Rect bounds = renderer ? renderer->Bounds() : Rect{place.x, place.y, 0, 0};
    seen = Around(*camera, std::vector<Vec3>{{bounds.x, bounds.y, place.z},
                                             {bounds.x + bounds.width, bounds.y + bounds.height, place.z}});
  }
  // From here on `seen` may be empty, which ends the walk below before it starts.
  seen = Cut(*seen, {0, 0, Screen::Width, Screen::Current().Height()});

  float alpha = 1;
  bool hasOuterGroups = true;
  for (const Object* at = &object; at && seen; at = at->Parent())
    for (const auto& component : at->Components()) {
      // This must stand before the general skip of disabled components: a disabled canvas hides
      // everything below it, while other disabled components merely have no effect.
      if (dynamic_cast<const Canvas*>(component.get()) && !component->IsEnabled()) return std::nullopt;
      if (!component->IsEnabled()) continue;
      if (const auto* group = dynamic_cast<const CanvasGroup*>(component.get()); group && hasOuterGroups) {
        alpha *= group->alpha;
        // The group that ignores outer ones still counts itself. With alpha 0.5 here and 0 further
        // out, the result stays 0.5.
        hasOuterGroups = !group->ignoresOuterGroups;
      }
      // A mask clips what is below its object, not the object itself. `seen` is tested again
      // because an earlier mask on the same object may have emptied it.
      if (at != &object && dynamic_cast<const RectMask*>(component.get()) && seen)
        seen = Cut(*seen, Around(*camera, at->GetRect().WorldCorners()));
    }
  return alpha > Faded ? seen : std::nullopt;
}

std::optional<Vec2> TouchablePoint(const Object& object) {
  const std::optional<Rect> seen = SeenRect(object);
  if (!seen) return std::nullopt;
  const bool isInterface = object.GetTransform().AsRect() && object.GetInParents<Canvas>();
  // Tries points from the centre outwards, since the object may be partly covered.
  for (const float y : {0.5f, 0.25f, 0.75f})
    for (const float x : {0.5f, 0.25f, 0.75f}) {
      // For x = 100 and width = 200 the columns are tried at 200, 150 and 250, first in the middle
      // row. After nine misses the object counts as covered.
      const Vec2 point(seen->x + x * seen->width, seen->y + y * seen->height);
      if (Reaches(point, object, isInterface)) return point;
    }
  return std::nullopt;
}

std::vector<Object*> FindActive(std::string_view name) {
  std::vector<Object*> found;
  const auto matches = [name](const Object& object) {
    if (object.Name() == name) return true;
    if (name.find('/') == name.npos) return false;
    const std::string path = "/" + object.Path();
    // The character before the match must be a slash. "Menu/Play" fits "/Root/Menu/Play" but not
    // "/Root/BigMenu/Play", where a "g" precedes it. The slash put before the path ensures that
    // there is such a character.
    return path.ends_with(name) && path[path.size() - name.size() - (name.front() == '/' ? 0 : 1)] == '/';
  };
  const auto search = [&](const auto& self, Object& at) -> void {
    if (!at.IsActive()) return;
    if (matches(at)) found.push_back(&at);
    for (int i = 0; i < at.ChildCount(); ++i) self(self, at.Child(i));
  };
  if (!name.empty()) search(search, Objects::Current().Root());
  // The walk visits parents before children and earlier siblings before later ones, so reversing
  // it puts what comes last in the tree first.
  std::reverse(found.begin(), found.end());
  // Searching from index 1 keeps a leading slash from being the split. "A/B/c" becomes "A" and
  // "B/c"; the second part is searched in full again, and only objects below some "A" remain.
  if (const std::size_t slash = name.find('/', 1); found.empty() && slash != name.npos) {
    const std::vector<Object*> outers = FindActive(name.substr(0, slash));
    found = FindActive(name.substr(slash + 1));
    std::erase_if(found, [&outers](const Object* object) {
      return std::none_of(outers.begin(), outers.end(),
                          [object](const Object* outer) { return object->IsBelow(*outer); });
    });
  }
  return found;
}

}  // namespace Engine
