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
// RGBA, or one byte per pixel, which the font shader reads as the distance to a glyph's edge.
enum class PixelKind : std::uint8_t { Color = 4, Single = 1 };

// A texture. It also works without a GPU, because its pixels are uploaded only when it is first drawn.
class Texture {
 public:
  Texture(int width, int height, Filter filter = Filter::Linear, PixelKind kind = PixelKind::Color);
  explicit Texture(const Picture& picture, Filter filter = Filter::Linear);
  ~Texture();
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;

  // Creates a texture whose file is read when it is first drawn, or in the background after LoadAhead.
  static std::shared_ptr<Texture> FromFile(std::string path, int width, int height, bool isPremultiplied = false);
  void LoadAhead();
  void Unload();  // frees the pixels of a file texture; they are read again when it is next drawn
  // Unloads it for being out of sight. When it is drawn again, it comes back some frames later instead of stopping the
  // game; with a stepped clock it does not, so that pictures are complete.
  void PutAway();
  bool IsPutAway();  // also starts loading it
  // Changes the file of a file texture. One of half the width and height is stretched over the same coordinates.
  void SetFile(std::string path, bool isHalfSize);
  bool IsReadyForUpload() const;  // LoadAhead has read the file
  bool IsLoaded() const { return _handle || !_bytes.empty() || _pendingLoad.valid(); }
  // Creates a render target for a camera.
  static std::shared_ptr<Texture> ForCamera(int width, int height);
  static const std::shared_ptr<Texture>& White();

  int Width() const { return _width; }
  int Height() const { return _height; }
  bool IsUploaded() const { return _handle != 0; }
  bool IsDrawnSince(double time) const { return _lastDrawn >= time; }
  Vec2Int StoredSize() const { return _isHalfSize ? Vec2Int(_width / 2, _height / 2) : Vec2Int(_width, _height); }

  // Pixel coordinates start at the lower left. A change is visible in the next drawn frame.
  void SetPixel(int x, int y, Color color);
  Color GetPixel(int x, int y) const;
  void SetPicture(const Picture& picture);  // may change the size
  // Writes raw bytes in the texture's PixelKind, top row first. `x` and `y` start at the upper left.
  void SetPart(int x, int y, int width, int height, const std::uint8_t* bytes);

  bool repeats = false;  // wraps around instead of clamping at the edges
  bool shrinks = true;   // generates mipmaps, so that it stays smooth when drawn small

  // Frees the memory for good; the texture then draws nothing.
  void Free();
  bool IsFree() const { return _width == 0; }

 private:
  friend class Device;

  void Load();
  void MarkRowsDirty(int top, int bottom);

  int _width = 0, _height = 0;
  Filter _filter = Filter::Linear;
  PixelKind _kind = PixelKind::Color;
  bool _isTarget = false, _isPremultiplied = true, _isHalfSize = false, _isPutAway = false;
  double _lastDrawn = 0;  // by Time::Real
  std::string _path;
  std::future<Picture> _pendingLoad;
  std::vector<std::uint8_t> _bytes;      // premultiplied, top row first; empty if only in the file or on the GPU
  int _changedFrom = 0, _changedTo = 0;  // the dirty rows, not yet uploaded
  // The OpenGL handles, and the id of the Device they belong to.
  std::uint32_t _handle = 0, _frame = 0, _stencil = 0, _device = 0;
};

}  // namespace Engine
