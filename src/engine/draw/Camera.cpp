/*
 * Converts between world, viewport and screen positions for an orthographic camera. HalfSize is
 * the base of the other methods, so the visible bounds and the conversions in both directions
 * agree on the same area.
 */
#include "engine/draw/Camera.h"

#include "engine/draw/Drawing.h"
#include "engine/draw/Screen.h"
#include "engine/objects/Object.h"

namespace Engine {

void Camera::OnSwitched(bool enabled) { Drawing::Switch(*this, _drawing, enabled); }

Vec2 Camera::HalfSize() const {
  const float width = size * Screen::Width / Screen::ReferenceHeight;
  // Height follows from width, so another aspect ratio changes only the height.
  const float shape = target && !target->IsFree() ? static_cast<float>(target->Height()) / target->Width()
                                                  : Screen::Current().Height() / Screen::Width;
  return {width, width * shape};
}

Rect Camera::Bounds() const {
  const Vec2 half = HalfSize(), center = GetTransform().Position();
  const Vec2 right = GetTransform().Right(), up = GetTransform().Up();
  // The box around a rotated rectangle: half sizes 2 and 1 turned by 45 degrees reach about 2.12
  // both ways.
  const Vec2 reach(std::abs(right.x) * half.x + std::abs(up.x) * half.y,
                   std::abs(right.y) * half.x + std::abs(up.y) * half.y);
  return {center.x - reach.x, center.y - reach.y, 2 * reach.x, 2 * reach.y};
}

Vec2 Camera::WorldToViewport(Vec3 world) const {
  const Vec2 half = HalfSize();
  const Vec3 seen = GetTransform().Rotation().Inverse() * (world - GetTransform().Position());
  // From -half to half becomes 0 to 1, so the camera's center is at 0.5.
  return {(seen.x / half.x + 1) / 2, (seen.y / half.y + 1) / 2};
}

Vec2 Camera::WorldToScreen(Vec3 world) const { return WorldToViewport(world) * Screen::Current().Size(); }

Vec3 Camera::ViewportToWorld(Vec2 point, float depth) const {
  const Vec2 half = HalfSize();
  const Vec3 seen((2 * point.x - 1) * half.x, (2 * point.y - 1) * half.y, depth);
  return GetTransform().Position() + GetTransform().Rotation() * seen;
}

Vec3 Camera::ScreenToWorld(Vec2 point, float depth) const {
  const Vec2 screen = Screen::Current().Size();
  return ViewportToWorld({point.x / screen.x, point.y / screen.y}, depth);
}

}  // namespace Engine
