#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "engine/text/FontFile.h"

namespace Engine {

// A picture of a shape that says for each texel how far it is from the edge, so that one small picture draws crisp
// letters of any size, their outlines and shadows too. Scale and range are those of LetterPage.
struct DistanceField {
  int width = 0, height = 0;
  Vec2 corner;                      // the lower left one, in parts of the letter size
  std::vector<std::uint8_t> bytes;  // the top row first; empty for a blank

  // `bolder` moves the edge outwards, in parts of the letter size.
  static DistanceField Of(std::vector<FontFile::Piece> outline, float bolder = 0);
};

}  // namespace Engine
