/*
 * Opens font files with HarfBuzz, reads their basic measures and flattens glyph outlines into line
 * segments. Open keeps one object for each name until the program ends, so other code can hold
 * plain pointers to it. For an outline, HarfBuzz calls the draw functions with points in design
 * units, and a Pen converts them to ems, splits the curves and collects the pieces.
 */
#include "engine/text/FontFile.h"

#include <hb-ot.h>

#include <map>
#include <memory>

#include "engine/base/Log.h"

namespace Engine {

const FontFile* FontFile::Open(const std::string& name) {
  static std::map<std::string, std::unique_ptr<FontFile>> files;
  // The entry exists before the file is read, so a failure stays as null and is neither tried nor
  // logged again.
  const auto [at, isNew] = files.try_emplace(name);
  if (!isNew) return at->second.get();

  const std::string path = std::string(KNOTWELL_FONTS) + "/" + name;
  hb_blob_t* blob = hb_blob_create_from_file(path.c_str());
  hb_face_t* face = hb_face_create(blob, 0);
  // HarfBuzz returns an empty face instead of null for a file that it cannot read, so the glyph
  // count is what tells.
  if (hb_face_get_glyph_count(face) > 0)
    at->second.reset(new FontFile(face));
  else
    Log::Error("The font {} cannot be read", path);
  // The font holds its own reference to the face, and the face to the blob.
  hb_face_destroy(face);
  hb_blob_destroy(blob);
  return at->second.get();
}

FontFile::FontFile(hb_face_t* face)
    : _shaping(hb_font_create(face)),
      _unit(1.0f / static_cast<float>(hb_face_get_upem(face))),
      _weight(hb_style_get_value(_shaping, HB_STYLE_TAG_WEIGHT)) {
  hb_position_t height = 0;
  // Without a usable height in the file the default of the field stays.
  if (hb_ot_metrics_get_position(_shaping, HB_OT_METRICS_TAG_CAP_HEIGHT, &height) && height > 0)
    _capitalHeight = static_cast<float>(height) * _unit;
}

bool FontFile::Has(char32_t letter) const {
  hb_codepoint_t glyph;
  return hb_font_get_nominal_glyph(_shaping, letter, &glyph);
}

namespace {
struct Pen {
  std::vector<FontFile::Piece>& Pieces;
  float Unit, Tolerance;
  Vec2 At{};

  void LineTo(Vec2 to) {
    // Pieces without length are dropped, since DistanceField divides by the squared length.
    if (!(to == At)) Pieces.push_back({At, to});
    At = to;
  }
  // `bend` is the greatest second derivative: how fast the curve leaves its chord.
  template <class Curve>
  void CurveTo(float bend, Vec2 end, Curve curve) {
    // A curve cut into n steps leaves its chords by at most bend / (8 n²). A bend of 0.12 and a
    // tolerance of 0.0015 give 4 steps and an error of about 0.0009.
    const int steps = std::clamp(static_cast<int>(std::sqrt(bend / (8 * Tolerance))) + 1, 1, 32);
    for (int i = 1; i < steps; ++i) LineTo(curve(static_cast<float>(i) / static_cast<float>(steps)));
    // Uses the exact end point, so that rounding opens no gap before the next piece.
    LineTo(end);
  }
};
}  // namespace

std::vector<FontFile::Piece> FontFile::Outline(std::uint32_t glyph, float tolerance) const {
  // The functions hold no state of their own, as the pen comes in through `data`, so one set
  // serves all fonts.
  static hb_draw_funcs_t* const moves = [] {
    hb_draw_funcs_t* made = hb_draw_funcs_create();
    hb_draw_funcs_set_move_to_func(
        made,
        [](hb_draw_funcs_t*, void* data, hb_draw_state_t*, float x, float y, void*) {
          auto& pen = *static_cast<Pen*>(data);
          // A move adds no piece. HarfBuzz itself draws the line that closes a contour.
          pen.At = Vec2(x, y) * pen.Unit;
        },
        nullptr, nullptr);
    hb_draw_funcs_set_line_to_func(
        made,
        [](hb_draw_funcs_t*, void* data, hb_draw_state_t*, float x, float y, void*) {
          auto& pen = *static_cast<Pen*>(data);
          pen.LineTo(Vec2(x, y) * pen.Unit);
        },
        nullptr, nullptr);
    hb_draw_funcs_set_quadratic_to_func(
        made,
        [](hb_draw_funcs_t*, void* data, hb_draw_state_t*, float x1, float y1, float x2, float y2, void*) {
          auto& pen = *static_cast<Pen*>(data);
          // `a` is a copy, because LineTo moves pen.At while the curve is still being evaluated.
          const Vec2 a = pen.At, b = Vec2(x1, y1) * pen.Unit, c = Vec2(x2, y2) * pen.Unit;
          pen.CurveTo(2 * Length(a - 2 * b + c), c, [&](float t) {
            const float s = 1 - t;
            return a * (s * s) + b * (2 * s * t) + c * (t * t);
          });
        },
        nullptr, nullptr);
    hb_draw_funcs_set_cubic_to_func(
        made,
        [](hb_draw_funcs_t*, void* data, hb_draw_state_t*, float x1, float y1, float x2, float y2, float x3, float y3,
           void*) {
          auto& pen = *static_cast<Pen*>(data);
          const Vec2 a = pen.At, b = Vec2(x1, y1) * pen.Unit, c = Vec2(x2, y2) * pen.Unit, d = Vec2(x3, y3) * pen.Unit;
          // The second derivative of a cubic runs linearly between these two values, so the
          // greater one bounds it.
          pen.CurveTo(6 * std::max(Length(a - 2 * b + c), Length(b - 2 * c + d)), d, [&](float t) {
            const float s = 1 - t;
            return a * (s * s * s) + b * (3 * s * s * t) + c * (3 * s * t * t) + d * (t * t * t);
          });
        },
        nullptr, nullptr);
    return made;
  }();
  std::vector<Piece> pieces;
  Pen pen{pieces, _unit, tolerance};
  hb_font_get_glyph_shape(_shaping, glyph, moves, &pen);
  return pieces;
}

}  // namespace Engine
