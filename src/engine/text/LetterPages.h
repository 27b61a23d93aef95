#pragma once
#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/draw/Texture.h"

namespace Engine {

class FontFile;

// The location of a glyph in the glyph atlas.
struct LetterPicture {
  int page = -1;  // -1 for whitespace
  Rect place;     // relative to the glyph's origin, in ems
  Rect uv;        // 0 to 1 with y down, so its height is negative
};

// The glyph atlas. A glyph is rendered into it when it is first needed.
class LetterPages {
 public:
  static LetterPages& Get();

  const LetterPicture& Find(const FontFile& file, std::uint32_t glyph, std::uint8_t bolder);
  const Texture& Page(int index) const { return *_pages[index]; }

 private:
  static constexpr int Size = 1024;

  struct Key {
    const FontFile* File;
    std::uint32_t Glyph;
    std::uint8_t Bolder;  // in hundredths of the size
    bool operator==(const Key&) const = default;
  };
  struct Hash {
    std::size_t operator()(const Key& key) const {
      return std::hash<const void*>()(key.File) ^ (key.Glyph * 2654435761u + key.Bolder);
    }
  };

  LetterPicture Draw(const Key& key);
  Vec2Int Allocate(int width, int height);

  std::unordered_map<Key, LetterPicture, Hash> _pictures;
  std::vector<std::unique_ptr<Texture>> _pages;
  // Glyphs fill the last page row by row.
  int _x = 0, _y = 0, _rowHeight = 0;
};

}  // namespace Engine
