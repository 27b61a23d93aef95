/*
 * Searches a table by value or by word; the first match wins, and nullptr means there is none.
 */
#include "engine/data/EnumWords.h"

namespace Engine {

const char* EnumWordList::Find(std::int64_t value) const {
  for (std::size_t i = 0; i < Count; ++i)
    if (First[i].Value == value) return First[i].Word;
  return nullptr;
}

const EnumWord* EnumWordList::Find(std::string_view word) const {
  for (std::size_t i = 0; i < Count; ++i)
    if (word == First[i].Word) return &First[i];
  return nullptr;
}

}  // namespace Engine
