#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "engine/text/FontFile.h"

namespace Engine {

// A signed distance field of a glyph: each texel holds its distance from the edge, so that one small image draws crisp
// letters, outlines and shadows at any size. LetterPage gives the scale and the range.
struct DistanceField {
  int width = 0, height = 0;
  Vec2 corner;                      // the lower left corner, in ems
  std::vector<std::uint8_t> bytes;  // the top row first; empty for whitespace

  // `bolder` moves the edge outwards, in ems.
  static DistanceField Of(std::vector<FontFile::Piece> outline, float bolder = 0);
};

}  // namespace Engine
