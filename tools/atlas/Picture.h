#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

#include "Art.h"

namespace Atlas {

// An RGBA image with premultiplied alpha.
struct Picture {
  int Width = 0;
  int Height = 0;
  std::vector<std::uint32_t> Pixels;

  Picture() = default;
  Picture(int width, int height) : Width(width), Height(height), Pixels(std::size_t(width) * height) {}
  std::uint32_t* Row(int y) { return Pixels.data() + std::size_t(y) * Width; }
  const std::uint32_t* Row(int y) const { return Pixels.data() + std::size_t(y) * Width; }
};

Picture Render(const Drawing& drawing, double scale = 1);
Picture Halved(const Picture& picture);  // box filter; the width and height must be even
void WritePng(const Picture& picture, const std::filesystem::path& path);

}  // namespace Atlas
