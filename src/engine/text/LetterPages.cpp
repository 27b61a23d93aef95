/*
 * Draws glyphs as distance fields into shared textures and remembers where each one lies. Find
 * returns a known picture or has Draw make the outline and the field, after which Allocate finds
 * room on the last page. Pages are only added, so the page index in a picture stays valid.
 */
#include "engine/text/LetterPages.h"

#include "engine/draw/Material.h"
#include "engine/text/DistanceField.h"
#include "engine/text/FontFile.h"

namespace Engine {

LetterPages& LetterPages::Get() {
  static LetterPages pages;
  return pages;
}

const LetterPicture& LetterPages::Find(const FontFile& file, std::uint32_t glyph, std::uint8_t bolder) {
  const Key key{&file, glyph, bolder};
  const auto found = _pictures.find(key);
  // References into an unordered_map survive its growth. Empty pictures are kept too, so
  // whitespace is drawn once.
  return found != _pictures.end() ? found->second : _pictures.emplace(key, Draw(key)).first->second;
}

LetterPicture LetterPages::Draw(const Key& key) {
  constexpr float Em = LetterPage::Em;
  const auto outline = key.File->Outline(key.Glyph, 0.15f / Em);
  const DistanceField field = DistanceField::Of(outline, key.Bolder / 100.0f);
  // A glyph larger than a page is treated like whitespace.
  if (field.bytes.empty() || std::max(field.width, field.height) > Size) return {};

  const Vec2Int at = Allocate(field.width, field.height);
  _pages.back()->SetPart(at.x, at.y, field.width, field.height, field.bytes.data());

  constexpr float Texel = 1.0f / Size;
  const Vec2 size(static_cast<float>(field.width), static_cast<float>(field.height));
  // The field's top row comes first, so its lower edge has the greater y: 40 rows placed at y =
  // 100 start at 140 / 1024.
  const Vec2 lower = (Vec2(at) + Vec2(0, size.y)) * Texel;
  return {static_cast<int>(_pages.size()) - 1,
          {field.corner.x, field.corner.y, size.x / Em, size.y / Em},
          {lower.x, lower.y, size.x * Texel, -size.y * Texel}};
}

Vec2Int LetterPages::Allocate(int width, int height) {
  // This comes before the check for a new page, because a new row can pass the page's lower end.
  if (_x + width > Size) _x = 0, _y += _rowHeight, _rowHeight = 0;
  if (_pages.empty() || _y + height > Size) {
    _pages.push_back(std::make_unique<Texture>(Size, Size, Filter::Linear, PixelKind::Single));
    _pages.back()->shrinks = false;  // a distance field needs no mipmaps
    _x = _y = _rowHeight = 0;
  }
  const Vec2Int at(_x, _y);
  _x += width;
  _rowHeight = std::max(_rowHeight, height);
  return at;
}

}  // namespace Engine
