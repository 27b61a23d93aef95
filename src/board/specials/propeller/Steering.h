#pragma once
#include <cmath>

#include "engine/objects/Transform.h"

// Turns an object that points up by a fraction of the angle to the aim point, the shorter way, and moves it forward.
inline void SteerTowards(Engine::Transform& transform, Engine::Vec2 aimPoint, float turnFraction, float distance) {
  const Engine::Vec2 way = aimPoint - Engine::Vec2(transform.Position());
  const float wanted = std::atan2(way.y, way.x) * Engine::RadiansToDegrees - 90, current = transform.Angle();
  transform.SetAngle(current + std::remainder(wanted - current, 360.0f) * Engine::Clamp01(turnFraction));
  transform.SetPosition(transform.Position() + transform.Up() * distance);
}
