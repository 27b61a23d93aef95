#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "engine/draw/Mesh.h"

namespace Engine {

enum class ShapeKind : std::uint8_t { Point, Circle, Box, Cone, Mesh };
BOOST_DESCRIBE_ENUM(ShapeKind, Point, Circle, Box, Cone, Mesh)
enum class MeshPart : std::uint8_t { Vertex, Edge, Triangle };
BOOST_DESCRIBE_ENUM(MeshPart, Vertex, Edge, Triangle)

// The emitter shape: where particles start and in which direction. They fly outwards from a point or circle, and up
// from a box, cone or mesh.
struct ParticleShape {
  ShapeKind kind = ShapeKind::Point;
  float radius = 0.5f;  // of a circle, or of a cone's base
  float thickness = 1;  // of a circle, from the rim inwards; 0 emits on the rim only
  float arc = 360;      // of a circle or point, counter-clockwise from the right
  Vec2 size{1, 1};      // of a box
  float angle = 0;      // the largest deviation from straight up, to either side
  Vec2 position;
  float rotation = 0;
  MeshPart meshPart = MeshPart::Vertex;

  // Copies the geometry it needs from the mesh, in the mesh's local coordinates.
  void SetMesh(const Mesh& mesh, MeshPart part);

  struct Start {
    Vec2 Place, Direction;
  };
  // Picks a random start. `among` runs from 0 to 1 over the particles of one emission, so that they spread evenly.
  Start Draw(float among) const;

 private:
  Vec2 PlaceOnMesh() const;
  struct MeshPiece {
    Vec2 Corners[3];
    float CumulativeWeight;  // cumulative weight, from 0 to 1
  };
  std::vector<MeshPiece> _pieces;
};
BOOST_DESCRIBE_STRUCT(ParticleShape, (), (kind, radius, thickness, arc, size, angle, position, rotation, meshPart))

}  // namespace Engine
