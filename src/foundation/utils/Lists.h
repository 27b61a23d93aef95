#pragma once
#include <algorithm>
#include <utility>
#include <vector>

#include "engine/base/Random.h"
#include "foundation/utils/SeededRandom.h"

// List helpers. Objects are compared by identity.
namespace Game::Common {
inline namespace Extensions {

template <class List, class T>
bool Contains(const List& list, const T& item) {
  return std::find(std::begin(list), std::end(list), item) != std::end(list);
}

template <class T>
void AddIfNotExists(std::vector<T>& list, const std::type_identity_t<T>& item) {
  if (!Contains(list, item)) list.push_back(item);
}

template <class T, class Items>
void AddRangeIfNotExists(std::vector<T>& list, const Items& items) {
  for (const auto& item : items) AddIfNotExists(list, item);
}

template <class T, class Items>
void RemoveRangeIfExists(std::vector<T>& list, const Items& items) {
  for (const auto& item : items) {
    const auto found = std::find(list.begin(), list.end(), item);
    if (found != list.end()) list.erase(found);
  }
}

// False for an empty list.
template <class T>
bool ContainsOnly(const std::vector<T>& list, const std::type_identity_t<T>& value) {
  return !list.empty() && std::all_of(list.begin(), list.end(), [&](const T& item) { return item == value; });
}

template <class T>
void ToAllValue(std::vector<std::vector<T>>& table, const std::type_identity_t<T>& value) {
  for (auto& row : table) std::fill(row.begin(), row.end(), value);
}

// Shuffles from the front. Gameplay with a fixed seed depends on the order of the random numbers it uses.
template <class List>
void Shuffle(List& list) {
  const int count = static_cast<int>(std::size(list));
  for (int i = 0; i + 1 < count; ++i) {
    using std::swap;
    swap(list[i], list[Engine::Random().Range(i, count)]);
  }
}

// A seed gives the same permutation for every list of the same length, on every device.
template <class List>
void ShuffleWithSeed(List& list, std::int32_t seed) {
  SeededRandom random(seed);
  std::vector<std::pair<std::int32_t, std::size_t>> keys;
  for (std::size_t i = 0; i < std::size(list); ++i) keys.emplace_back(random.Next(), i);
  std::sort(keys.begin(), keys.end());  // equal keys keep their order
  List sorted;
  for (const auto& [key, index] : keys) sorted.push_back(std::move(list[index]));
  list = std::move(sorted);
}

// Whether the second list contains every item of the first. False if it is shorter.
template <class T>
bool AreSameListOrSubsetOfOther(const std::vector<T>& firstList, const std::vector<T>& secondList) {
  return secondList.size() >= firstList.size() &&
         std::all_of(firstList.begin(), firstList.end(), [&](const T& item) { return Contains(secondList, item); });
}

// Returns the items of the second list that are also in the first, in the second list's order.
template <class T>
std::vector<T> GetExistingBoardCells(const std::vector<T>& firstList, const std::vector<T>& secondList) {
  std::vector<T> shared;
  std::copy_if(secondList.begin(), secondList.end(), std::back_inserter(shared),
               [&](const T& item) { return Contains(firstList, item); });
  return shared;
}

}  // namespace Extensions
}  // namespace Game::Common
