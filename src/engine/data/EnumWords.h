#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Describe.h"
#include "engine/base/Format.h"

namespace Engine {

// An enum value and the word that stands for it in text.
struct EnumWord {
  std::int64_t Value;
  const char* Word;
};

// A non-owning view of a table of EnumWord entries.
struct EnumWordList {
  const EnumWord* First = nullptr;
  std::size_t Count = 0;

  constexpr EnumWordList() = default;
  template <std::size_t N>
  constexpr EnumWordList(const EnumWord (&words)[N]) : First(words), Count(N) {}

  const char* Find(std::int64_t value) const;
  const EnumWord* Find(std::string_view word) const;
};

template <class E>
concept DescribedEnum = std::is_enum_v<E> && boost::describe::has_describe_enumerators<E>::value;

// Returns the names that were passed to BOOST_DESCRIBE_ENUM.
template <DescribedEnum E>
EnumWordList EnumNames() {
  return []<template <class...> class L, class... D>(L<D...>) {
    static constexpr EnumWord names[] = {{static_cast<std::int64_t>(D::value), D::name}...};
    return EnumWordList(names);
  }(boost::describe::describe_enumerators<E>());
}

// Returns the enumerator's name, or its number if it has no name.
template <DescribedEnum E>
std::string EnumName(E value) {
  const char* name = EnumNames<E>().Find(static_cast<std::int64_t>(value));
  return name ? name : ToText(static_cast<std::int64_t>(value));
}

template <DescribedEnum E>
std::optional<E> EnumFromName(std::string_view name) {
  const EnumWord* found = EnumNames<E>().Find(name);
  return found ? std::optional<E>(static_cast<E>(found->Value)) : std::nullopt;
}

}  // namespace Engine
