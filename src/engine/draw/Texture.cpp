/*
 * Keeps a texture's pixels in memory and records which rows have changed. A file texture knows its
 * size from the start but has no pixels yet: LoadAhead reads them on another thread, Load takes
 * that result or reads the file itself, and Unload drops them so that they can be read again.
 * Device::Forget is called before pixels are dropped or replaced by a picture of another size.
 */
#include "engine/draw/Texture.h"

#include <algorithm>
#include <chrono>
#include <cstring>

#include "engine/draw/Device.h"
#include "engine/draw/Mipmaps.h"
#include "engine/frame/FrameMeter.h"
#include "engine/frame/Time.h"

namespace Engine {

namespace {

// Reads a picture of this size and makes its mipmaps. It is empty when the file has another size.
Picture ReadFile(const std::string& path, Vec2Int size, bool isPremultiplied, bool isHalfSize) {
  Picture picture = Picture::Read(path);
  // The blank replacement has the expected size, because the mipmaps are computed from `size` and
  // not from the picture.
  if (picture.width != size.x || picture.height != size.y) picture = Picture(size.x, size.y);
  // Must precede the mipmaps: averaging straight alpha would let the colours of transparent pixels
  // bleed into the edges.
  if (!isPremultiplied) picture.MultiplyByAlpha();
  AppendMipmaps(picture.bytes, size, CountMipmaps(size, isHalfSize), static_cast<int>(PixelKind::Color));
  return picture;
}

}  // namespace

// All rows start dirty, so the first upload covers the whole texture.
Texture::Texture(int width, int height, Filter filter, PixelKind kind)
    : _width(width),
      _height(height),
      _filter(filter),
      _kind(kind),
      _bytes(std::size_t(width) * height * static_cast<int>(kind)),
      _changedTo(height) {}

Texture::Texture(const Picture& picture, Filter filter) : _filter(filter) { SetPicture(picture); }

Texture::~Texture() { Device::Forget(*this); }

std::shared_ptr<Texture> Texture::FromFile(std::string path, int width, int height, bool isPremultiplied) {
  // Created with no size so that no pixel memory is allocated; the real size is set afterwards.
  auto texture = std::make_shared<Texture>(0, 0);
  texture->_path = std::move(path);
  texture->_width = width;
  texture->_height = height;
  texture->_changedTo = height;
  texture->_isPremultiplied = isPremultiplied;
  return texture;
}

std::shared_ptr<Texture> Texture::ForCamera(int width, int height) {
  auto texture = std::make_shared<Texture>(0, 0);
  texture->_width = width;
  texture->_height = height;
  texture->_isTarget = true;
  texture->shrinks = false;
  return texture;
}

const std::shared_ptr<Texture>& Texture::White() {
  static const auto white = [] {
    // Its size is no power of two, as with most pictures, because some drivers compile another shader for those.
    auto texture = std::make_shared<Texture>(3, 3, Filter::Point);
    for (int i = 0; i < 9; ++i) texture->SetPixel(i % 3, i / 3, Color::White);
    return texture;
  }();
  return white;
}

void Texture::LoadAhead() {
  if (_path.empty() || _pendingLoad.valid() || !_bytes.empty() || _handle) return;
  // std::async copies the arguments, so the thread never touches the texture itself.
  _pendingLoad = std::async(std::launch::async, ReadFile, _path, StoredSize(), _isPremultiplied, _isHalfSize);
}

void Texture::Unload() {
  // Other textures have no file from which their pixels could come back.
  if (_path.empty()) return;
  Device::Forget(*this);
  // Dropping a future of std::async waits for its thread, so unloading during a read blocks until
  // that read ends.
  _pendingLoad = {};
  std::vector<std::uint8_t>().swap(_bytes);
}

void Texture::PutAway() {
  Unload();
  _isPutAway = true;
}

bool Texture::IsPutAway() {
  if (!_isPutAway || Time::IsStepped()) return false;
  LoadAhead();
  return true;
}

void Texture::SetFile(std::string path, bool isHalfSize) {
  // Comes before the new path is set, or Load would take the old file's pixels or pending result
  // for the new one's.
  Unload();
  _path = std::move(path);
  _isHalfSize = isHalfSize;
}

bool Texture::IsReadyForUpload() const {
  return _pendingLoad.valid() && _pendingLoad.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

void Texture::Load() {
  if (_path.empty() || !_bytes.empty()) return;
  const FrameMeter::Part part(FrameMeter::Work::Assets, "picture file");
  // Taking the result waits for an unfinished read and leaves the future invalid, so LoadAhead can
  // start again after an Unload.
  _bytes =
      (_pendingLoad.valid() ? _pendingLoad.get() : ReadFile(_path, StoredSize(), _isPremultiplied, _isHalfSize)).bytes;
}

void Texture::MarkRowsDirty(int top, int bottom) {
  // The dirty rows are one range whose end is exclusive: 2 to 4 and then 10 to 12 give 2 to 12. An
  // empty range starts at `top`, so that a leftover 0 does not include all rows above.
  _changedFrom = _changedTo > _changedFrom ? std::min(_changedFrom, top) : top;
  _changedTo = std::max(_changedTo, bottom);
}

void Texture::SetPixel(int x, int y, Color color) {
  if (x < 0 || y < 0 || x >= _width || y >= _height || _bytes.empty() || _kind != PixelKind::Color) return;
  const int row = _height - 1 - y;
  std::uint8_t* pixel = _bytes.data() + (std::size_t(row) * _width + x) * 4;
  // Colours are scaled by alpha: full red at alpha 0.5 is stored as red 128 and alpha 128, which
  // GetPixel divides back to red 1.
  const float alpha = Clamp01(color.a) * 255;
  pixel[0] = static_cast<std::uint8_t>(Clamp01(color.r) * alpha + 0.5f);
  pixel[1] = static_cast<std::uint8_t>(Clamp01(color.g) * alpha + 0.5f);
  pixel[2] = static_cast<std::uint8_t>(Clamp01(color.b) * alpha + 0.5f);
  pixel[3] = static_cast<std::uint8_t>(alpha + 0.5f);
  MarkRowsDirty(row, row + 1);
}

Color Texture::GetPixel(int x, int y) const {
  if (x < 0 || y < 0 || x >= _width || y >= _height || _bytes.empty() || _kind != PixelKind::Color) return Color::Clear;
  const std::uint8_t* pixel = _bytes.data() + (std::size_t(_height - 1 - y) * _width + x) * 4;
  if (pixel[3] == 0) return Color::Clear;
  const float alpha = pixel[3];
  return {pixel[0] / alpha, pixel[1] / alpha, pixel[2] / alpha, alpha / 255};
}

void Texture::SetPicture(const Picture& picture) {
  // Compared before the size changes below.
  if (Vec2Int(picture.width, picture.height) != StoredSize()) Device::Forget(*this);
  Picture own = picture;
  own.MultiplyByAlpha();
  _path.clear();
  _kind = PixelKind::Color;
  _isPremultiplied = true;
  _isHalfSize = false;
  _width = own.width;
  _height = own.height;
  _bytes = std::move(own.bytes);
  _changedFrom = 0;
  _changedTo = _height;
}

void Texture::SetPart(int x, int y, int width, int height, const std::uint8_t* bytes) {
  const int size = static_cast<int>(_kind);
  if (x < 0 || y < 0 || x + width > _width || y + height > _height || _bytes.empty()) return;
  // The source rows are packed without gaps, while the target rows are a full texture width apart.
  for (int row = 0; row < height; ++row)
    std::memcpy(_bytes.data() + (std::size_t(y + row) * _width + x) * size, bytes + std::size_t(row) * width * size,
                std::size_t(width) * size);
  MarkRowsDirty(y, y + height);
}

void Texture::Free() {
  Device::Forget(*this);
  _width = _height = _changedFrom = _changedTo = 0;
  // Without a path, neither Load nor LoadAhead can bring the pixels back.
  _path.clear();
  std::vector<std::uint8_t>().swap(_bytes);
}

}  // namespace Engine
