#pragma once
#include <string>
#include <vector>

#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/text/TextLayout.h"

namespace Engine {

class DrawList;

// How one character is shown, beside its place in the text.
struct CharacterLook {
  Vec2 offset;
  float angle = 0;
  float scale = 1;  // around its middle
  float alpha = 1;
};

struct TextGradient {
  Color topLeft, topRight, bottomLeft, bottomRight;
  bool operator==(const TextGradient&) const = default;
};
BOOST_DESCRIBE_STRUCT(TextGradient, (), (topLeft, topRight, bottomLeft, bottomRight))

// A text as a thing to be shown, on a canvas or in the world. Its fields may be written at any time: it is laid out
// again when it is next measured or drawn, and only then.
class TextBody : public TextStyle {
 public:
  std::string text;
  std::string term;  // shows the translation of this term, also after a change of language, until `text` is written
  bool hasGradient = false;
  TextGradient gradient;  // across each character, times the colour

  virtual ~TextBody() = default;

  const TextLayout& Layout();
  // How large it would like to be: in as many lines as it has, or within a width.
  Vec2 WishedSize();
  Vec2 WishedSize(float width);

  // Lines have the count of their characters and of the visible ones; a character is found by its index in the whole
  // text. Its look lasts until the text changes; one that is gone may be written without effect.
  const std::vector<TextLayout::Line>& Lines() { return Layout().Lines(); }
  int CharacterCount() { return static_cast<int>(Layout().Characters().size()); }
  bool IsVisible(int character) { return Layout().Characters().at(character).isVisible; }
  CharacterLook& Look(int character);

 protected:
  virtual Rect Room() const = 0;

  // Whether it would be drawn in another way than it was built.
  bool NeedsBuilding(Color color, const Material& material);
  void Build(Color color, const Material& material);
  // One mesh for each page of letters that it needs.
  void DrawParts(DrawList& list, const Matrix& place, float alpha, const Material& material) const;
  const std::string& LinkAtLocal(Vec2 point) { return Layout(), _layout.LinkAt(point); }
  void ForgetLinks() { Layout(), _layout.ClearLinks(); }
  void ReadTerm();

  static const std::shared_ptr<Material>& PlainLetters();
  static const Material& LookOf(const std::shared_ptr<Material>& material) {
    return material ? *material : *PlainLetters();
  }

 private:
  struct Part {
    int page;
    Mesh mesh;
  };
  // What stands over what: the outline of a letter must not cover its neighbour.
  enum class Layer { Face, Outline, Shadow, ColoredFace };

  void Read();
  void AddGlyph(const TextLayout::Character& character, const CharacterLook* look, const TextLayout::Glyph& glyph,
                Layer layer, Color color);
  Mesh& PartFor(int page);

  struct Wish {
    float width = -1;
    Vec2 size;
  };
  Vec2 Measure(Wish& wish, float width);

  TextLayout _layout;
  std::vector<CharacterLook> _looks;  // empty while all are plain
  std::vector<Part> _parts;
  Wish _wish, _wishWithin;

  // What the layout and the parts were made of.
  std::string _readText, _readTerm, _termText;
  TextStyle _readStyle;
  Rect _room;
  TextGradient _builtGradient;
  Color _builtColor;
  int _termVersion = 0;
  bool _isRead = false, _isArranged = false, _isBuilt = false;
  bool _hadGradient = false, _hadOutline = false, _hadShadow = false;
  BOOST_DESCRIBE_CLASS(TextBody, (TextStyle), (text, term, hasGradient, gradient), (), ())
};

}  // namespace Engine
