/*
 * Takes a text from its term to meshes in stages: ReadTerm fetches the translation, Read parses
 * the text and style, Layout arranges the characters in the room, and Build makes the quads. Each
 * stage first runs the one before it and does its work only if its input has changed. A stage that
 * does run clears the flags of the later ones, so this order must be kept. The quads are split
 * into one mesh for each glyph page, because a draw call takes one texture.
 */
#include "engine/text/TextBody.h"

#include "engine/draw/DrawList.h"
#include "engine/text/LetterPages.h"
#include "engine/text/Terms.h"

namespace Engine {

namespace {
constexpr Color SelectionColor{0.13f, 0.45f, 0.8f, 1};

struct Layers {
  // A layer that would not be visible gets no quads.
  bool hasOutline, hasShadow;
  explicit Layers(const Material& material)
      : hasOutline(material.GetFloat("_OutlineWidth") > 0), hasShadow(material.GetColor("_ShadowColor").a > 0) {}
};
}  // namespace

const std::shared_ptr<Material>& TextBody::DefaultMaterial() {
  static const std::shared_ptr<Material> plain = Material::Find("Font");
  return plain;
}

void TextBody::ReadTerm() {
  if (term.empty()) return;
  const Terms& terms = Terms::Current();
  if (term == _readTerm && terms.Version() == _termVersion) {
    // The text is no longer what the term gave, so it was set directly. The term is dropped, or
    // the next change of language would overwrite that text.
    if (text != _termText) term.clear(), _readTerm.clear();
    return;
  }
  text = _termText = terms.Text(term);
  _readTerm = term;
  _termVersion = terms.Version();
}

void TextBody::Read() {
  ReadTerm();
  if (_isRead && text == _readText && static_cast<const TextStyle&>(*this) == _readStyle) return;
  // The looks belong to the characters of the old text. A change of style alone keeps them.
  if (text != _readText) _looks.clear();
  _layout.Read(text, *this);
  _readText = text;
  _readStyle = *this;
  _isRead = true;
  _isArranged = _isBuilt = false;
  _unwrappedSize = _wrappedSize = {};
}

const TextLayout& TextBody::Layout() {
  Read();
  const Rect room = Room();
  if (!_isArranged || !(room == _room)) {
    _layout.Arrange(room, *this);
    _room = room;
    _isArranged = true;
    _isBuilt = false;
  }
  return _layout;
}

// At this width no line wraps. The two kinds of size have separate caches, so asking for them in
// turn does not measure again each time.
Vec2 TextBody::PreferredSize() { return Measure(_unwrappedSize, 1e9f); }
Vec2 TextBody::PreferredSize(float width) { return Measure(_wrappedSize, width); }

Vec2 TextBody::Measure(Measurement& measurement, float width) {
  Read();
  if (measurement.width == width) return measurement.size;
  // Measuring works on the same layout object, so the characters must be arranged again before
  // they are drawn.
  _isArranged = false;
  measurement = {width, _layout.Measure(*this, width)};
  return measurement.size;
}

CharacterLook& TextBody::Look(int character) {
  static CharacterLook gone;
  const int count = CharacterCount();
  // Callers may write to any index without a check. The shared spare is reset on each such call,
  // so nothing written to it lasts.
  if (character < 0 || character >= count) return gone = {};
  _looks.resize(count);
  // The caller may change the look through the reference. A later write through a kept reference
  // goes unnoticed, so call Look for each change.
  _isBuilt = false;
  return _looks[character];
}

bool TextBody::NeedsBuilding(Color color, const Material& material) {
  Layout();
  const Layers layers(material);
  // The alpha is left out of the comparison because DrawParts applies it, so fading a text does
  // not rebuild it.
  return !_isBuilt || !(color.WithAlpha(1) == _builtColor) || hasGradient != _hadGradient ||
         (hasGradient && !(gradient == _builtGradient)) || layers.hasOutline != _hadOutline ||
         layers.hasShadow != _hadShadow || isSelected != _wasSelected;
}

void TextBody::Build(Color color, const Material& material) {
  // This can clear _isBuilt, so it must come before the flag is set below.
  Layout();
  const Layers layers(material);
  _builtColor = color.WithAlpha(1);
  _builtGradient = gradient;
  _hadGradient = hasGradient, _hadOutline = layers.hasOutline, _hadShadow = layers.hasShadow;
  _wasSelected = isSelected;
  _isBuilt = true;

  for (Part& part : _parts) part.mesh.Clear();
  const auto add = [&](Layer layer) {
    // One layer is added for all characters before the next, so within a mesh the shadow of a
    // letter does not cover its neighbour's face.
    for (std::size_t i = 0; i < _layout.Characters().size(); ++i) {
      const TextLayout::Character& character = _layout.Characters()[i];
      const TextMarks& marks = _layout.Marks()[character.marks];
      // Colour tags and the selection affect only the face. The selection wins over a tag.
      const bool isColored = layer == Layer::Face && (marks.hasColor || isSelected);
      const Color faceColor = isSelected ? SelectionColor : marks.color;
      for (int glyph = 0; glyph < character.glyphCount; ++glyph)
        AddGlyph(character, _looks.empty() ? nullptr : &_looks[i], _layout.Glyphs()[character.firstGlyph + glyph],
                 isColored ? Layer::ColoredFace : layer, isColored ? faceColor : _builtColor);
    }
  };
  if (layers.hasShadow) add(Layer::Shadow);
  if (layers.hasOutline) add(Layer::Outline);
  add(Layer::Face);
}

void TextBody::AddGlyph(const TextLayout::Character& character, const CharacterLook* look,
                        const TextLayout::Glyph& glyph, Layer layer, Color color) {
  constexpr float Slant = 0.2f;
  const TextMarks& marks = _layout.Marks()[character.marks];
  const LetterPicture& picture = LetterPages::Get().Find(*glyph.file, glyph.id, glyph.bolder);
  if (picture.page < 0) return;

  const float size = _layout.Size() * marks.scale;
  const Vec2 origin = character.place + glyph.offset * size;
  // The least width keeps the gradient from dividing by zero for characters without a width.
  const Vec2 box(std::max(character.width * size, 1e-3f), _layout.CapitalHeight() * size);
  const Vec2 middle = character.place + box / 2;
  const Quaternion turn = Quaternion::AroundZ(look ? look->angle : 0);
  Vertex corners[4];
  for (int i = 0; i < 4; ++i) {
    // The corners run lower left, upper left, upper right, lower right.
    const Vec2 part(i < 2 ? 0.0f : 1.0f, i == 1 || i == 2 ? 1.0f : 0.0f);
    const Vec2 from = (picture.place.Min() + picture.place.Size() * part) * size;
    Vec2 place = origin + from;
    if (hasGradient) {
      // The gradient spans the character's box, not the glyph's picture. It is computed before the
      // slant and the look, so neither of them shifts the colours.
      const float x = (place.x - character.place.x) / box.x, y = (place.y - character.place.y) / box.y;
      corners[i].color = color * Lerp(Lerp(gradient.bottomLeft, gradient.bottomRight, x),
                                      Lerp(gradient.topLeft, gradient.topRight, x), y);
    } else {
      corners[i].color = color;
    }
    // The shift grows with the height above the baseline: a corner 10 units up moves 2 to the
    // right, one below moves left.
    if (marks.isItalic) place.x += from.y * Slant;
    if (look) {
      // Scales and turns about the middle of the character's box, so the glyphs of one character
      // move together.
      place = middle + Vec2(turn * Vec3((place - middle) * look->scale)) + look->offset;
      corners[i].color.a = PackedColor::Pack(color.a * look->alpha);
    }
    corners[i].position = place;
    // The font shader reads the layer from the integer part of the texture coordinate.
    corners[i].uv = picture.uv.Min() + picture.uv.Size() * part + Vec2(2.0f * static_cast<float>(layer), 0);
  }
  PartFor(picture.page).AddQuad(corners);
}

Mesh& TextBody::PartFor(int page) {
  for (Part& part : _parts)
    if (part.page == page) return part.mesh;
  // Adding a part can move the others, so use the returned mesh before asking for another page.
  return _parts.emplace_back(Part{page, {}}).mesh;
}

void TextBody::DrawParts(DrawList& list, const Matrix& place, float alpha, const Material& material) const {
  // Build empties the parts but keeps them for reuse, so a page that is no longer needed has an
  // empty mesh.
  for (const Part& part : _parts)
    if (!part.mesh.IsEmpty())
      list.Add(part.mesh, place, &LetterPages::Get().Page(part.page), Color::White.WithAlpha(alpha), &material);
}

}  // namespace Engine
