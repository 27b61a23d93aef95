/*
 * Shuffles lists, copies rows and columns out of nested vectors, and declares the transform
 * helpers. The templates are defined here because callers instantiate them with their own types.
 * Shuffle works in place, whereas the two copy functions leave their table untouched.
 */
#pragma once
#include <utility>
#include <vector>

#include "engine/base/Random.h"
#include "engine/objects/Object.h"

namespace Brivanta::Utility::GenericUtilities::Extensions {

// Shuffles from the end. It uses random numbers differently from Game::Common::Shuffle, so both are needed.
template <class List>
void Shuffle(List& list) {
  // The first n items are still to be shuffled, and those from n on are final. Lists of 0 or 1
  // items draw no random number.
  for (int n = static_cast<int>(std::size(list)); n > 1; --n) {
    using std::swap;
    // One number is drawn per step, even if no swap follows, so a list of 5 items uses 4. The item
    // at n - 1 is among the candidates and may stay where it is.
    const int k = Engine::Random().Range(0, n);
    if (k != n - 1) swap(list[k], list[n - 1]);
  }
}

template <class T>
std::vector<T> GetRowCopy(const std::vector<std::vector<T>>& table, std::size_t row) {
  // A row outside the table throws std::out_of_range.
  return table.at(row);
}
template <class T>
std::vector<T> GetColumnCopy(const std::vector<std::vector<T>>& table, std::size_t column) {
  std::vector<T> copy;
  // Rows may differ in length, but one too short for the column throws std::out_of_range. A table
  // without rows gives an empty column.
  for (const auto& row : table) copy.push_back(row.at(column));
  return copy;
}

// Returns the bounds of all renderers on and below an object.
Engine::Rect CalculateCumulativeBoundsByRenderer(const Engine::Object& object);

void SetParentAndResetTransform(Engine::Transform& transform, Engine::Object* parent);
void DestroyAllChildren(Engine::Transform& transform);

void SetPositionX(Engine::Transform& transform, float x);
void SetPositionY(Engine::Transform& transform, float y);
void SetPositionZ(Engine::Transform& transform, float z);
void SetLocalPositionX(Engine::Transform& transform, float x);
void SetLocalPositionY(Engine::Transform& transform, float y);
void SetLocalPositionZ(Engine::Transform& transform, float z);
void SetEulerAnglesX(Engine::Transform& transform, float x);
void SetEulerAnglesY(Engine::Transform& transform, float y);
void SetEulerAnglesZ(Engine::Transform& transform, float z);
void SetLocalEulerAnglesX(Engine::Transform& transform, float x);
void SetLocalEulerAnglesY(Engine::Transform& transform, float y);
void SetLocalEulerAnglesZ(Engine::Transform& transform, float z);
void SetLocalScaleX(Engine::Transform& transform, float x);
void SetLocalScaleY(Engine::Transform& transform, float y);
void SetLocalScaleZ(Engine::Transform& transform, float z);

}  // namespace Brivanta::Utility::GenericUtilities::Extensions
