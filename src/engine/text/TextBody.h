#pragma once
#include <string>
#include <vector>

#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/text/TextLayout.h"

namespace Engine {

class DrawList;

// The offset, rotation, scale and alpha of one character, applied on top of the layout.
struct CharacterLook {
  Vec2 offset;
  float angle = 0;
  float scale = 1;  // around its middle
  float alpha = 1;
};

// The colours at the four corners of each character.
struct TextGradient {
  Color topLeft, topRight, bottomLeft, bottomRight;
  bool operator==(const TextGradient&) const = default;
};
BOOST_DESCRIBE_STRUCT(TextGradient, (), (topLeft, topRight, bottomLeft, bottomRight))

// The base of Label and WorldLabel: it lays out a text and builds its meshes. Its fields may be changed at any time;
// the layout is redone only when the text is next measured or drawn.
class TextBody : public TextStyle {
 public:
  std::string text;
  std::string term;  // if set, its translation is shown in the current language, until `text` is assigned
  bool hasGradient = false;
  TextGradient gradient;  // across each character, multiplied by the colour
  bool isSelected = false;  // shown in the colour of selected texts

  virtual ~TextBody() = default;

  const TextLayout& Layout();
  // The preferred size: without wrapping, or wrapped to a width.
  Vec2 PreferredSize();
  Vec2 PreferredSize(float width);

  // Characters are addressed by their index in the whole text. A character's look lasts until the text changes. Writing
  // to the look of an index out of range has no effect.
  const std::vector<TextLayout::Line>& Lines() { return Layout().Lines(); }
  int CharacterCount() { return static_cast<int>(Layout().Characters().size()); }
  bool IsVisible(int character) { return Layout().Characters().at(character).isVisible; }
  CharacterLook& Look(int character);

 protected:
  virtual Rect Room() const = 0;

  // Whether the meshes are out of date.
  bool NeedsBuilding(Color color, const Material& material);
  void Build(Color color, const Material& material);
  // Draws one mesh for each glyph atlas page in use.
  void DrawParts(DrawList& list, const Matrix& place, float alpha, const Material& material) const;
  const std::string& LinkAtLocal(Vec2 point) { return Layout(), _layout.LinkAt(point); }
  void ForgetLinks() { Layout(), _layout.ClearLinks(); }
  void ReadTerm();

  static const std::shared_ptr<Material>& DefaultMaterial();
  static const Material& MaterialOrDefault(const std::shared_ptr<Material>& material) {
    return material ? *material : *DefaultMaterial();
  }

 private:
  struct Part {
    int page;
    Mesh mesh;
  };
  // Layers are drawn one after another, so that a letter's outline does not cover its neighbour.
  enum class Layer { Face, Outline, Shadow, ColoredFace };

  void Read();
  void AddGlyph(const TextLayout::Character& character, const CharacterLook* look, const TextLayout::Glyph& glyph,
                Layer layer, Color color);
  Mesh& PartFor(int page);

  struct Measurement {
    float width = -1;
    Vec2 size;
  };
  Vec2 Measure(Measurement& measurement, float width);

  TextLayout _layout;
  std::vector<CharacterLook> _looks;  // empty until Look() is called
  std::vector<Part> _parts;
  Measurement _unwrappedSize, _wrappedSize;

  // The inputs of the current layout and meshes, kept to detect changes.
  std::string _readText, _readTerm, _termText;
  TextStyle _readStyle;
  Rect _room;
  TextGradient _builtGradient;
  Color _builtColor;
  int _termVersion = 0;
  bool _isRead = false, _isArranged = false, _isBuilt = false;
  bool _hadGradient = false, _hadOutline = false, _hadShadow = false, _wasSelected = false;
  BOOST_DESCRIBE_CLASS(TextBody, (TextStyle), (text, term, hasGradient, gradient), (), ())
};

}  // namespace Engine
