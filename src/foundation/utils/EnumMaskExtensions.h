/*
 * Tests and names bit flags by their int values. IsIn wants all bits of the flag to be present,
 * while ToNames is content with one shared bit, and ToNamesStr joins what ToNames finds with
 * commas.
 */
#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "engine/data/EnumWords.h"

// Helpers for enums of bit flags.
namespace Brivanta::Utility::GenericUtilities::EnumMaskExtensions {

template <class E>
constexpr bool IsIn(E values, E val) {
  // With values 6, val 2 passes, but val 3 fails because 6 & 3 is 2. A val of 0 passes for any
  // value.
  return (static_cast<int>(values) & static_cast<int>(val)) == static_cast<int>(val);
}

// Every member that shares a bit with the value, the lowest first.
template <Engine::DescribedEnum E>
std::vector<std::string> ToNames(E val) {
  const Engine::EnumWordList names = Engine::EnumNames<E>();
  std::vector<Engine::EnumWord> sorted(names.First, names.First + names.Count);
  std::stable_sort(sorted.begin(), sorted.end(), [](const auto& a, const auto& b) { return a.Value < b.Value; });
  std::vector<std::string> found;
  // A combined member 3 is listed for value 1, but a member 0 never is.
  for (const Engine::EnumWord& name : sorted)
    if ((static_cast<int>(name.Value) & static_cast<int>(val)) >= 1) found.emplace_back(name.Word);
  return found;
}

template <Engine::DescribedEnum E>
std::string ToNamesStr(E val) {
  std::string joined;
  for (const std::string& name : ToNames(val)) joined += (joined.empty() ? "" : ",") + name;
  return joined;
}

}  // namespace Brivanta::Utility::GenericUtilities::EnumMaskExtensions
