/*
 * Shrinks textures by averaging blocks of 2 x 2 pixels. Each level is made from the one before it
 * and stored right behind it in the same buffer.
 */
#include "engine/draw/Mipmaps.h"

namespace Engine {

namespace {

constexpr int MostLevels = 2;  // at higher levels, neighbours on an atlas page would bleed

template <int BytesPerPixel>
void Halve(const std::uint8_t* from, Vec2Int fromSize, std::uint8_t* to, Vec2Int toSize) {
  const std::size_t row = std::size_t(fromSize.x) * BytesPerPixel;
  // A side of one pixel has no neighbour, so an offset of 0 reads the same pixel twice instead of
  // running past the end.
  const std::size_t right = fromSize.x > 1 ? BytesPerPixel : 0, below = fromSize.y > 1 ? row : 0;
  for (int y = 0; y < toSize.y; ++y) {
    const std::uint8_t* at = from + std::size_t(2 * y) * row;
    for (int x = 0; x < toSize.x; ++x, at += 2 * BytesPerPixel)
      for (int i = 0; i < BytesPerPixel; ++i, ++to)
        *to = static_cast<std::uint8_t>((at[i] + at[i + right] + at[i + below] + at[i + right + below] + 2) / 4);
  }
}

}  // namespace

// A 256 x 256 texture gets min(2, 8) = 2 levels, and a 1 x 1 texture none.
int CountMipmaps(Vec2Int texture, bool isHalfSize) {
  return std::min(isHalfSize ? MostLevels - 1 : MostLevels,
                  static_cast<int>(std::log2(std::max(texture.x, texture.y))));
}

void AppendMipmaps(std::vector<std::uint8_t>& bytes, Vec2Int texture, int levels, int bytesPerPixel) {
  std::size_t from = 0;
  for (int level = 1; level <= levels; ++level) {
    const Vec2Int size = SizeOfMipmap(texture, level - 1), half = SizeOfMipmap(texture, level);
    const std::size_t to = bytes.size();
    // Resizing can move the buffer, so positions are kept as offsets and data() is called
    // afterwards.
    bytes.resize(to + std::size_t(half.x) * half.y * bytesPerPixel);
    (bytesPerPixel == 4 ? Halve<4> : Halve<1>)(bytes.data() + from, size, bytes.data() + to, half);
    from = to;
  }
}

}  // namespace Engine
