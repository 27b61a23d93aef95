#pragma once
#include <vector>

#include "engine/draw/Mesh.h"
#include "engine/draw/Sprite.h"

namespace Engine {

// How a sprite is laid over a rectangle, one axis at a time: which of its pixels lie from where to where. Spans that run
// backwards mirror it.
struct Span {
  float fromPixel, toPixel, from, to;
};
using Spans = std::vector<Span>;

// One pixel is this many canvas units.
inline float UnitsPerPixel(const Sprite& sprite) { return 100 / sprite.PixelsPerUnit(); }

Spans StretchedSpans(float pixels, float from, float to);
// Borders keep their size, `scale` units a pixel, as long as there is room for them.
Spans SlicedSpans(float pixels, float lowBorder, float highBorder, float from, float to, float scale);
// The same, with what lies between the borders repeated at its own size.
Spans TiledSpans(float pixels, float lowBorder, float highBorder, float from, float to, float scale);

// Every pair of spans is a piece; the middle is left out on request.
void AddPieces(Mesh& mesh, const Sprite& sprite, const Spans& across, const Spans& up, bool fillsMiddle = true);

// Keeps what lies on the side of the point that the direction shows to.
void CutStraight(Mesh& mesh, Vec2 point, Vec2 direction);
// Keeps what a hand covers that turns clockwise from the start angle, in degrees; backwards with negative ones.
void CutRadial(Mesh& mesh, Vec2 center, float start, float degrees);

}  // namespace Engine
