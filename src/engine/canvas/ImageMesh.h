#pragma once
#include <vector>

#include "engine/draw/Mesh.h"
#include "engine/draw/Sprite.h"

namespace Engine {

// Maps a range of sprite pixels to a range of canvas units along one axis. A reversed range mirrors the sprite.
struct Span {
  float fromPixel, toPixel, from, to;
};
using Spans = std::vector<Span>;

// Returns the canvas units per sprite pixel.
inline float UnitsPerPixel(const Sprite& sprite) { return 100 / sprite.PixelsPerUnit(); }

Spans StretchedSpans(float pixels, float from, float to);
// Nine-slice spans: the borders keep their size of `scale` units per pixel, and shrink only if they do not fit.
Spans SlicedSpans(float pixels, float lowBorder, float highBorder, float from, float to, float scale);
// Like SlicedSpans, but the middle is tiled instead of stretched.
Spans TiledSpans(float pixels, float lowBorder, float highBorder, float from, float to, float scale);

// Adds one quad for every pair of a horizontal and a vertical span, optionally leaving out the middle.
void AddPieces(Mesh& mesh, const Sprite& sprite, const Spans& across, const Spans& up, bool fillsMiddle = true);

// Clips the mesh to the half-plane through `point` that `direction` points into.
void CutStraight(Mesh& mesh, Vec2 point, Vec2 direction);
// Clips the mesh to the sector that sweeps `degrees` clockwise from the start angle; negative sweeps counterclockwise.
void CutRadial(Mesh& mesh, Vec2 center, float start, float degrees);

}  // namespace Engine
