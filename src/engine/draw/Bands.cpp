/*
 * Draws lines and trails as strips of triangles. Both renderers fill one shared point buffer and
 * hand it to DrawStrip, which rebuilds the renderer's own mesh and adds it to the draw list. The
 * points of a line are local and placed by its transform, while a trail records world positions in
 * the Followers phase and needs no transform when drawn.
 */
#include "engine/base/BoundingBox.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/LineRenderer.h"
#include "engine/draw/Strip.h"
#include "engine/draw/TrailRenderer.h"
#include "engine/frame/Loop.h"
#include "engine/frame/Time.h"
#include "engine/objects/Object.h"

namespace Engine {

namespace {

// A reused buffer, valid until the next call.
std::vector<StripPoint>& Scratch() {
  // Clearing keeps the capacity, so repeated use seldom allocates.
  static std::vector<StripPoint> points;
  points.clear();
  return points;
}

void DrawStrip(Mesh& mesh, const std::vector<StripPoint>& points, const Sprite& sprite, const Matrix& place,
               DrawList& list, const Material* material) {
  BuildStrip(mesh, points, sprite ? sprite.Coordinates() : Rect{0, 0, 1, 1}, !sprite);
  list.Add(mesh, place, (sprite ? sprite.GetTexture() : SoftDot()).get(), Color::White, material);
}

Rect Grown(const BoundingBox& box, float by) {
  const Rect bounds = box.ToRect();
  return {bounds.x - by, bounds.y - by, bounds.width + 2 * by, bounds.height + 2 * by};
}

}  // namespace

void LineRenderer::Draw(DrawList& list) {
  auto& strip = Scratch();
  for (const Vec3& point : points) strip.push_back({point, width, color});
  DrawStrip(_mesh, strip, sprite, GetTransform().ToWorld(), list, material.get());
}

// The margin is added in local space, before the transform is applied.
Rect LineRenderer::Bounds() const {
  if (points.empty()) return {};
  BoundingBox box;
  for (const Vec3& point : points) box.Add(point);
  return Around(Grown(box, width), GetTransform().ToWorld());
}

void TrailRenderer::OnSwitched(bool enabled) {
  Renderer::OnSwitched(enabled);
  if (enabled) {
    _step = Loop::Current().In(Phase::Followers).Add(Action<>::Persistent(this, &TrailRenderer::Follow));
    return;
  }
  Loop::Current().In(Phase::Followers).Remove(_step);
  if (time > 0) Clear();  // avoids a line from the old position when the trail reappears elsewhere
}

void TrailRenderer::AddPoint(Vec3 world) { _points.push_back({world, Time::Now()}); }

void TrailRenderer::Follow() {
  if (time > 0) std::erase_if(_points, [now = Time::Now(), this](const TrailPoint& p) { return now - p.Born > time; });
  if (!emitting) return;
  const Vec3 place = GetTransform().Position();
  // The first point is stored at once, later ones only after moving at least smallestStep from the
  // last.
  if (_points.empty() || Distance(_points.back().Place, place) >= smallestStep) AddPoint(place);
}

void TrailRenderer::Draw(DrawList& list) {
  auto& strip = Scratch();
  for (const TrailPoint& point : _points) {
    // With time 2, a point born 0.5 seconds ago has age 0.25. A time of 0 keeps points forever and
    // must not be a divisor.
    const float age = time > 0 ? Clamp01(static_cast<float>((Time::Now() - point.Born) / time)) : 0;
    strip.push_back({point.Place, time > 0 ? Lerp(width, endWidth, age) : width, Lerp(color, endColor, age)});
  }
  // Joins the last stored point to the object, which may have moved less than a step since.
  if (emitting) strip.push_back({GetTransform().Position(), width, color});
  DrawStrip(_mesh, strip, sprite, Matrix(), list, material.get());
}

Rect TrailRenderer::Bounds() const {
  BoundingBox box;
  // A trail that stopped emitting may be far from its object, so then only its points count.
  if (emitting || _points.empty()) box.Add(GetTransform().Position());
  for (const TrailPoint& point : _points) box.Add(point.Place);
  return Grown(box, width);
}

}  // namespace Engine
