#pragma once
#include <cstdint>
#include <future>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/draw/Picture.h"

namespace Engine {

enum class Filter : std::uint8_t { Linear, Point };
// Colours with alpha, or one byte for each pixel, which the font looks read as a distance to the edge of a letter.
enum class PixelKind : std::uint8_t { Color = 4, Single = 1 };

// A picture that can be drawn. It works without a graphics device too; the device takes the pixels over when it first
// draws them.
class Texture {
 public:
  Texture(int width, int height, Filter filter = Filter::Linear, PixelKind kind = PixelKind::Color);
  explicit Texture(const Picture& picture, Filter filter = Filter::Linear);
  ~Texture();
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;

  // A file that is read when it is first drawn, or, once told to load ahead, beside the game.
  static std::shared_ptr<Texture> FromFile(std::string path, int width, int height, bool isPremultiplied = false);
  void LoadAhead();
  void Unload();  // frees the pixels of a file; they are read again when they are next drawn
  bool IsLoaded() const { return _handle || !_bytes.empty() || _coming.valid(); }
  // What a camera can draw into.
  static std::shared_ptr<Texture> ForCamera(int width, int height);
  static const std::shared_ptr<Texture>& White();

  int Width() const { return _width; }
  int Height() const { return _height; }

  // Pixels count from the lower left. A change is seen from the next drawn frame.
  void SetPixel(int x, int y, Color color);
  Color GetPixel(int x, int y) const;
  void SetPicture(const Picture& picture);  // may change the size
  // Writes bytes of the texture's own kind, the top row first; `x` and `y` count from the upper left.
  void SetPart(int x, int y, int width, int height, const std::uint8_t* bytes);

  bool repeats = false;  // beyond its edges the picture begins again
  bool shrinks = true;   // keeps smaller versions of itself, so that it stays smooth when drawn small

  // Gives the memory back; from then on it draws nothing.
  void Free();
  bool IsFree() const { return _width == 0; }

 private:
  friend class Device;

  void Load();
  void Touch(int top, int bottom);

  int _width = 0, _height = 0;
  Filter _filter = Filter::Linear;
  PixelKind _kind = PixelKind::Color;
  bool _isTarget = false, _isPremultiplied = true;
  std::string _path;
  std::future<Picture> _coming;
  std::vector<std::uint8_t> _bytes;  // premultiplied, the top row first; empty while the file has them
  int _changedFrom = 0, _changedTo = 0;  // rows that the device has not got yet
  // What the device keeps for it, and which device.
  std::uint32_t _handle = 0, _frame = 0, _stencil = 0, _device = 0;
};

}  // namespace Engine
