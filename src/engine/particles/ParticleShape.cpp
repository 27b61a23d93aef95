/*
 * Picks where a new particle starts and which way it flies. Draw handles each shape kind and
 * leaves meshes to PlaceOnMesh, which chooses among the weighted pieces that SetMesh stored
 * beforehand; without pieces, particles start at the shape's position.
 */
#include "engine/particles/ParticleShape.h"

#include "engine/particles/RandomUnit.h"

namespace Engine {

namespace {
Vec2 DirectionOf(float degrees) { return {std::cos(degrees * DegreesToRadians), std::sin(degrees * DegreesToRadians)}; }
}  // namespace

void ParticleShape::SetMesh(const Mesh& mesh, MeshPart part) {
  kind = ShapeKind::Mesh;
  meshPart = part;
  _pieces.clear();
  float sum = 0;
  const auto add = [&](Vec2 a, Vec2 b, Vec2 c, float weight) { _pieces.push_back({{a, b, c}, sum += weight}); };
  if (part == MeshPart::Vertex)
    for (const Vertex& vertex : mesh.vertices) add(vertex.position, vertex.position, vertex.position, 1);
  else
    for (std::size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
      const Vec2 a = mesh.vertices[mesh.triangles[i]].position, b = mesh.vertices[mesh.triangles[i + 1]].position,
                 c = mesh.vertices[mesh.triangles[i + 2]].position;
      if (part == MeshPart::Triangle) {
        // This is twice the area; the factor cancels out when the weights are normalized.
        add(a, b, c, std::abs(Cross(b - a, c - a)));
      } else {
        add(a, b, b, Distance(a, b));
        add(b, c, c, Distance(b, c));
        add(c, a, a, Distance(c, a));
      }
    }
  // Weights of 1 and 3 become 0.25 and 1, so a random 0.5 picks the second piece.
  if (sum > 0)
    for (MeshPiece& piece : _pieces) piece.CumulativeWeight /= sum;
}

Vec2 ParticleShape::PlaceOnMesh() const {
  if (_pieces.empty()) return {};
  const auto found = std::lower_bound(_pieces.begin(), _pieces.end(), RandomUnit(),
                                      [](const MeshPiece& piece, float at) { return piece.CumulativeWeight < at; });
  const auto& [a, b, c] = (found == _pieces.end() ? _pieces.back() : *found).Corners;
  float toB = RandomUnit(), toC = meshPart == MeshPart::Triangle ? RandomUnit() : 0;
  // Folds the half of the parallelogram beyond the triangle back into it: 0.75 and 0.5 become 0.25
  // and 0.5.
  if (toB + toC > 1) toB = 1 - toB, toC = 1 - toC;
  return a + (b - a) * toB + (c - a) * toC;
}

ParticleShape::Start ParticleShape::Draw(float among) const {
  const bool isRound = kind == ShapeKind::Point || kind == ShapeKind::Circle;
  Start start;
  start.Direction = DirectionOf(rotation + (isRound ? arc * among : 90 + angle * (1 - 2 * among)));
  switch (kind) {
    case ShapeKind::Point: break;
    case ShapeKind::Circle: {
      const float inner = (1 - thickness) * (1 - thickness);
      // The root spreads the starts evenly over the area. A thickness of 0.5 makes `inner` 0.25,
      // which gives distances from 0.5 to 1 times the radius.
      start.Place = start.Direction * (radius * std::sqrt(inner + (1 - inner) * RandomUnit()));
      break;
    }
    case ShapeKind::Box: {
      const float y = RandomUnit() - 0.5f, x = RandomUnit() - 0.5f;
      start.Place = size * Vec2(x, y);
      break;
    }
    case ShapeKind::Cone: start.Place = {radius * (2 * among - 1), 0}; break;
    case ShapeKind::Mesh: start.Place = PlaceOnMesh(); break;
  }
  // The direction already contains the rotation, and a circle's place follows from it; only the
  // places of the other shapes must still be turned.
  if (!isRound && rotation != 0) {
    const Vec2 x = DirectionOf(rotation);
    start.Place = x * start.Place.x + Vec2(-x.y, x.x) * start.Place.y;
  }
  start.Place += position;
  return start;
}

}  // namespace Engine
