/*
 * Turns the particles of a system into textured quads and trail strips in a draw list. A lone
 * system is drawn through Draw, one below a canvas graphic through DrawTinted. Trails go in first,
 * then one batch of quads for each texture in use. Particles are kept in particle space, and the
 * matrix from ParticlesToWorld takes them to world space at the end. Follow records the past
 * places that DrawTrails joins into strips.
 */
#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Strip.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/particles/ParticleSystem.h"

namespace Engine {

namespace {

// A sprite's texture, quad and texture coordinates, scaled for a particle of size 1.
struct ParticleQuad {
  const Texture* Page;
  Rect Box, Uv;
};

// Unless the particle has its own height (`fills`), its size is the longer side of the sprite.
ParticleQuad Prepare(const Sprite& sprite, bool fills) {
  const Vec2 size = sprite.WorldSize();
  const float longer = std::max(size.x, size.y);
  // A 2 by 1 sprite gets a box 1 wide and 0.5 high, so a single size keeps its proportions. With
  // `fills` both sides become 1, and the particle's own width and height set the shape.
  const Vec2 unit = fills ? size : Vec2(longer, longer);
  const Rect box = sprite.WorldRect();
  return {sprite.GetTexture().get(),
          {box.x / unit.x, box.y / unit.y, box.width / unit.x, box.height / unit.y},
          sprite.Coordinates()};
}

}  // namespace

// Below a graphic the camera must skip the system, because ParticleGraphic::Draw already draws it.
bool ParticleSystem::IsSeenBy(const Camera& camera) const { return !_graphic && Renderer::IsSeenBy(camera); }

Rect ParticleSystem::Bounds() const { return {-1e9f, -1e9f, 2e9f, 2e9f}; }  // the draw list does the culling

void ParticleSystem::Draw(DrawList& list) { DrawTinted(list, Color::White); }

void ParticleSystem::DrawTinted(DrawList& list, Color tint) {
  if (_particles.empty()) return;
  const Matrix place = ParticlesToWorld();
  if (!_trails.empty()) DrawTrails(list, place, tint);

  static std::vector<ParticleQuad> quads;
  quads.clear();
  for (const Sprite& sprite : sprites)
    if (sprite) quads.push_back(Prepare(sprite, startSizeY.has_value()));
  if (quads.empty()) quads.push_back({SoftDot().get(), {-0.5f, -0.5f, 1, 1}, {0, 1, 1, -1}});

  const auto pictureOf = [&](const Particle& particle) -> const ParticleQuad& {
    if (quads.size() == 1) return quads[0];
    std::size_t index = particle.Picture;
    if (pictures == ParticlePictures::Sequence) {
      // Only the fraction of the round counts: with 4 sprites and 2 cycles, a particle at 0.625 of
      // its life is at round 1.25 and shows sprite 1.
      const float round = particle.Age / particle.Lifetime * cycles;
      index = static_cast<std::size_t>((round - std::floor(round)) * static_cast<float>(quads.size()));
    }
    // Picture was drawn from all entries of `sprites`, but empty ones have no quad here, so the
    // index can lie past the end and is held to the last quad.
    return quads[std::min(index, quads.size() - 1)];
  };

  const Vec2 right = place.X, up = place.Y, origin = place.Origin;
  const auto fill = [&](Vertex* v, const Particle& particle, const ParticleQuad& picture) {
    const float time = particle.Age / particle.Lifetime;
    Vec2 size = particle.Size;
    if (!sizeOverLifetime.IsEmpty()) size *= sizeOverLifetime.At(time);
    if (!sizeYOverLifetime.IsEmpty()) size.y *= sizeYOverLifetime.At(time);
    Vec2 x{1, 0};
    if (look == ParticleLook::Stretched) {
      const float speed = Length(particle.Speed);
      if (speed > 0) x = particle.Speed / speed;
      size.x += speed * stretch;
    } else if (particle.Angle != 0) {
      const float angle = particle.Angle * DegreesToRadians;
      x = {std::cos(angle), std::sin(angle)};
    }
    // This is x turned 90 degrees counter-clockwise. It must be taken before x is scaled, or the
    // width would get into the height.
    const Vec2 y = Vec2(-x.y, x.x) * size.y;
    x *= size.x;
    Vec2 corner = particle.Place + x * picture.Box.x + y * picture.Box.y;
    Vec2 along = x * picture.Box.width, across = y * picture.Box.height;
    if (space != ParticleSpace::World) {
      corner = right * corner.x + up * corner.y + origin;
      along = right * along.x + up * along.y;
      across = right * across.x + up * across.y;
    }
    const PackedColor color = tint * particle.Tint * colorOverLifetime.At(time);
    const Rect& uv = picture.Uv;
    v[0] = {corner, {uv.x, uv.y}, color};
    v[1] = {corner + across, {uv.x, uv.y + uv.height}, color};
    v[2] = {corner + across + along, {uv.x + uv.width, uv.y + uv.height}, color};
    v[3] = {corner + along, {uv.x + uv.width, uv.y}, color};
  };

  for (std::size_t i = 0; i < quads.size(); ++i) {
    const Texture* page = quads[i].Page;
    const auto isOnPage = [page](const ParticleQuad& picture) { return picture.Page == page; };
    // A texture is handled at its first quad: with pages A, B, A the third round is skipped.
    if (std::any_of(quads.begin(), quads.begin() + static_cast<std::ptrdiff_t>(i), isOnPage)) continue;
    const bool isOnlyPage = std::all_of(quads.begin(), quads.end(), isOnPage);
    // The count must match the particles that the loop below fills, as it writes 4 vertices for
    // each; both therefore ask pictureOf.
    const auto count = isOnlyPage ? static_cast<std::ptrdiff_t>(_particles.size())
                                  : std::count_if(_particles.begin(), _particles.end(), [&](const Particle& particle) {
                                      return isOnPage(pictureOf(particle));
                                    });
    const auto corners = list.AddQuads(static_cast<int>(count), page, material.get());
    if (corners.empty()) continue;
    Vertex* at = corners.data();
    for (const Particle& particle : _particles) {
      const ParticleQuad& picture = pictureOf(particle);
      if (!isOnlyPage && !isOnPage(picture)) continue;
      fill(at, particle, picture);
      at += 4;
    }
  }
}

void ParticleSystem::TrailPoints::Follow(Vec2 place, float seconds, float length) {
  const float step = length / (Capacity - 1);
  Since += seconds;
  if (Count > 0 && Since < step) return;
  // Carries the remainder over to keep the points evenly spaced in time: with a step of 0.02 s and
  // 0.03 s elapsed, 0.01 s is kept. After two steps or more it is dropped, since a call adds only
  // one point.
  Since = Count > 0 && Since < 2 * step ? Since - step : 0;
  Count = std::min(Count + 1, Capacity);
  // Shifts the points one slot back, starting at the end because the ranges overlap; a full trail
  // loses its oldest point.
  std::copy_backward(Places.begin(), Places.begin() + Count - 1, Places.begin() + Count);
  Places[0] = place;
}

void ParticleSystem::DrawTrails(DrawList& list, const Matrix& place, Color tint) {
  static std::vector<StripPoint> points;
  static Mesh mesh;
  const Texture* page = (trail.sprite ? trail.sprite.GetTexture() : SoftDot()).get();
  const Rect uv = trail.sprite ? trail.sprite.Coordinates() : Rect{0, 0, 1, 1};
  for (std::size_t i = 0; i < _particles.size(); ++i) {
    const Particle& particle = _particles[i];
    const float time = particle.Age / particle.Lifetime;
    const Color color = tint * particle.Tint * colorOverLifetime.At(time);
    float width = particle.Size.y * trail.width;
    if (!sizeOverLifetime.IsEmpty()) width *= sizeOverLifetime.At(time);
    points.clear();
    for (int back = _trails[i].Count; back-- > 0;) {
      // Points run from the oldest to the newest while width and opacity grow: in a full trail
      // `left` is 0 for the oldest and 11/12 for the newest, and the particle itself follows at
      // full width.
      const float left = 1 - static_cast<float>(back + 1) / TrailPoints::Capacity;
      points.push_back(
          {_trails[i].Places[static_cast<std::size_t>(back)], width * left, color.WithAlpha(color.a * left)});
    }
    points.push_back({particle.Place, width, color});
    BuildStrip(mesh, points, uv, !trail.sprite);
    list.Add(mesh, place, page, Color::White, material.get());
  }
}

}  // namespace Engine
