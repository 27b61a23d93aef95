#pragma once
#include <hb.h>

#include <string>
#include <vector>

#include "engine/base/Math.h"

namespace Engine {

// One font file: it shapes text and gives glyph outlines. All lengths are in ems.
class FontFile {
 public:
  // `name` is relative to the system's shared data folder. A missing file logs an error once and gives null.
  static const FontFile* Open(const std::string& name);
  ~FontFile() { hb_font_destroy(_shaping); }
  FontFile(const FontFile&) = delete;
  FontFile& operator=(const FontFile&) = delete;

  bool Has(char32_t letter) const;
  float CapitalHeight() const { return _capitalHeight; }
  float Weight() const { return _weight; }         // 400 is regular, 800 very bold
  hb_font_t* Shaping() const { return _shaping; }  // works in font design units
  float Unit() const { return _unit; }             // one design unit in ems

  // Outline returns a glyph's closed contours as line segments that deviate from its curves by less than `tolerance`.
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
