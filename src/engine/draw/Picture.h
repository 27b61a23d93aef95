#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"

namespace Engine {

// An image in memory: RGBA bytes with the top row first and straight (not premultiplied) alpha.
struct Picture {
  int width = 0, height = 0;
  std::vector<std::uint8_t> bytes;

  Picture() = default;
  Picture(int width, int height) : width(width), height(height), bytes(std::size_t(width) * height * 4) {}
  bool IsEmpty() const { return bytes.empty(); }

  std::uint8_t* At(int x, int y) { return bytes.data() + (std::size_t(y) * width + x) * 4; }
  const std::uint8_t* At(int x, int y) const { return bytes.data() + (std::size_t(y) * width + x) * 4; }

  // Decodes PNG or JPEG data. Other or damaged data gives an empty picture and a logged error that starts with `name`.
  static Picture Decode(std::string_view file, std::string_view name = "A picture");
  static Picture Read(const std::string& path);
  std::string ToPng() const;
  std::string ToJpeg(int quality = 75) const;
  bool Write(const std::string& path) const;  // the file extension selects PNG or JPEG

  Picture Scaled(int newWidth, int newHeight) const;  // box filter
  void MultiplyByAlpha();
};

// Returns the difference of two pictures in their worst block of pixels, from 0 to 255. Edges shifted by one pixel, as
// different drivers may draw them, are ignored. Pictures of different sizes give 255.
float Difference(const Picture& a, const Picture& b);

}  // namespace Engine
