#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"

namespace Engine {

// An image in memory: red, green, blue and alpha bytes, the top row first, colours not yet multiplied by alpha.
struct Picture {
  int width = 0, height = 0;
  std::vector<std::uint8_t> bytes;

  Picture() = default;
  Picture(int width, int height) : width(width), height(height), bytes(std::size_t(width) * height * 4) {}
  bool IsEmpty() const { return bytes.empty(); }

  std::uint8_t* At(int x, int y) { return bytes.data() + (std::size_t(y) * width + x) * 4; }
  const std::uint8_t* At(int x, int y) const { return bytes.data() + (std::size_t(y) * width + x) * 4; }

  // Reads PNG or JPEG; what is neither, or damaged, gives an empty picture and one log line that begins with `name`.
  static Picture Decode(std::string_view file, std::string_view name = "A picture");
  static Picture Read(const std::string& path);
  std::string ToPng() const;
  std::string ToJpeg(int quality = 75) const;
  bool Write(const std::string& path) const;  // by the ending of the path

  Picture Scaled(int newWidth, int newHeight) const;  // each new pixel is the mean of what it covers
  void MultiplyByAlpha();
};

// How far two pictures are apart in their worst few pixels, 0 to 255. An edge that lies one pixel further, as another
// driver may draw it, does not count. Pictures of different size are 255 apart.
float Difference(const Picture& a, const Picture& b);

}  // namespace Engine
