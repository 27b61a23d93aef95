#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "engine/base/Math.h"
#include "engine/draw/Picture.h"

namespace Engine {

enum class Filter : std::uint8_t { Linear, Point };

// A picture that can be drawn. It works without a graphics device too; the device takes the pixels over when it first
// draws them.
class Texture {
 public:
  Texture(int width, int height, Filter filter = Filter::Linear);
  explicit Texture(Picture picture, Filter filter = Filter::Linear);
  ~Texture();
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;

  // A page of the atlas or any other file, read when it is first drawn.
  static std::shared_ptr<Texture> FromFile(std::string path, int width, int height, bool isPremultiplied);
  // What a camera can draw into.
  static std::shared_ptr<Texture> ForCamera(int width, int height);
  static const std::shared_ptr<Texture>& White();

  int Width() const { return _width; }
  int Height() const { return _height; }

  // Pixels count from the lower left. A change is seen from the next drawn frame.
  void SetPixel(int x, int y, Color color);
  Color GetPixel(int x, int y) const;
  void SetPicture(Picture picture);  // may change the size

  bool repeats = false;  // beyond its edges the picture begins again
  bool shrinks = true;   // keeps smaller versions of itself, so that it stays smooth when drawn small

  // Gives the memory back; from then on it draws nothing.
  void Free();
  bool IsFree() const { return _width == 0; }

 private:
  friend class Device;

  int _width = 0, _height = 0;
  Filter _filter = Filter::Linear;
  bool _isTarget = false, _isPremultiplied = false, _changed = true;
  std::string _path;
  Picture _picture;
  // What the device keeps for it.
  std::uint32_t _handle = 0, _frame = 0, _depth = 0;
  std::uint32_t _device = 0;
};

}  // namespace Engine
