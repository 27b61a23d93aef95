#pragma once
#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/base/Math.h"

namespace Engine {

// The size of a texture's mipmap; level 0 is the texture itself.
inline Vec2Int SizeOfMipmap(Vec2Int texture, int level) {
  return {std::max(1, texture.x >> level), std::max(1, texture.y >> level)};
}

// How many smaller levels a texture gets. The half-size art is level 1 already.
int CountMipmaps(Vec2Int texture, bool isHalfSize = false);

// Appends the smaller levels to the pixels of level 0. The driver could make them too, but only on the main thread.
void AppendMipmaps(std::vector<std::uint8_t>& bytes, Vec2Int texture, int levels, int bytesPerPixel);

}  // namespace Engine
