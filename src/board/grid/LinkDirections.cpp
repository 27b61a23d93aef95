/*
 * Turns a drag vector into one of eight link directions by comparing its angle with sectors of 45
 * degrees, whose borders the weight moves.
 */
#include "board/grid/LinkDirections.h"

#include "board/grid/BoardSettings.h"

Game::Enum::Direction Game::Common::Utils::GetDirectionFromVector(Engine::Vec2 directionVector, bool isNegativeWeight) {
  using enum Enum::Direction;
  const float weight = BoardSettings::GetNonDiagonalAngleWeight() * (isNegativeWeight ? -1 : 1);
  const float angle = std::atan2(directionVector.y, directionVector.x) * Engine::RadiansToDegrees;
  // With weight 5, Right reaches up to 27.5 degrees; with -5, only to 17.5.
  if (angle >= -22.5f - weight && angle < 22.5f + weight) return Right;
  if (angle >= 22.5f + weight && angle < 67.5f - weight) return RightTop;
  if (angle >= 67.5f - weight && angle <= 112.5f + weight) return Top;
  if (angle >= 112.5f + weight && angle <= 157.5f - weight) return LeftTop;
  if (angle >= 157.5f - weight || angle <= weight - 157.5f) return Left;
  // From here on only upper bounds are tested, so the order matters.
  if (angle <= -112.5f - weight) return LeftDown;
  if (angle <= weight - 67.5f) return Down;
  if (angle <= -22.5f - weight) return RightDown;
  return Down;
}
