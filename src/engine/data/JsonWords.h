#pragma once
#include <cstdint>
#include <string_view>

namespace Engine {

struct JsonWord {
  std::int64_t Value;
  const char* Word;
};

// The words of an enumeration whose JSON names differ from those of its members. It stands beside the enumeration:
//
//   constexpr JsonWord StoreWords[] = {{0, "app_store"}, {1, "test_flight"}};
//   constexpr JsonWordList JsonWords(Store) { return {StoreWords, "Cannot write the store at "}; }
struct JsonWordList {
  const JsonWord* First = nullptr;
  std::size_t Count = 0;
  const char* Error = nullptr;  // for writing a value without a word; none: its number is written

  constexpr JsonWordList() = default;
  template <std::size_t N>
  constexpr JsonWordList(const JsonWord (&words)[N], const char* error = nullptr)
      : First(words), Count(N), Error(error) {}

  constexpr const char* Find(std::int64_t value) const {
    for (std::size_t i = 0; i < Count; ++i)
      if (First[i].Value == value) return First[i].Word;
    return nullptr;
  }
  constexpr const JsonWord* Find(std::string_view word) const {
    for (std::size_t i = 0; i < Count; ++i)
      if (word == First[i].Word) return &First[i];
    return nullptr;
  }
};

}  // namespace Engine
