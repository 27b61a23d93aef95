#pragma once
#include <hb.h>

#include <string>
#include <vector>

#include "engine/base/Math.h"

namespace Engine {

// One font file: it shapes runs of letters and gives their outlines. All lengths are parts of the letter size.
class FontFile {
 public:
  // `name` counts from the folder in which the system keeps what programs share. A missing file gives none and one log
  // line.
  static const FontFile* Open(const std::string& name);
  ~FontFile() { hb_font_destroy(_shaping); }
  FontFile(const FontFile&) = delete;
  FontFile& operator=(const FontFile&) = delete;

  bool Has(char32_t letter) const;
  float CapitalHeight() const { return _capitalHeight; }
  float Weight() const { return _weight; }         // 400 is regular, 800 very bold
  hb_font_t* Shaping() const { return _shaping; }  // in units of the design
  float Unit() const { return _unit; }             // one of them

  // The outline of a glyph as closed lines, its curves cut into straight pieces that differ by less than `tolerance`.
  struct Piece {
    Vec2 From, To;
  };
  std::vector<Piece> Outline(std::uint32_t glyph, float tolerance) const;

 private:
  explicit FontFile(hb_face_t* face);

  hb_font_t* _shaping;
  float _unit, _weight, _capitalHeight = 0.7f;
};

}  // namespace Engine
