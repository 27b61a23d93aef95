#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "engine/draw/Mesh.h"

namespace Engine {

enum class ShapeKind : std::uint8_t { Point, Circle, Box, Cone, Mesh };
BOOST_DESCRIBE_ENUM(ShapeKind, Point, Circle, Box, Cone, Mesh)
enum class MeshPart : std::uint8_t { Vertex, Edge, Triangle };
BOOST_DESCRIBE_ENUM(MeshPart, Vertex, Edge, Triangle)

// Where particles are born, and which way they fly: outwards from a point or circle, up from a box, cone or mesh.
struct ParticleShape {
  ShapeKind kind = ShapeKind::Point;
  float radius = 0.5f;      // of a circle, and half the foot of a cone
  float thickness = 1;      // of a circle, from the rim inwards; 0: on the rim only
  float arc = 360;          // of a circle or point, counter-clockwise from the right
  Vec2 size{1, 1};          // of a box
  float angle = 0;          // how far from up they stray to both sides
  Vec2 position;
  float rotation = 0;
  MeshPart meshPart = MeshPart::Vertex;

  // Keeps what it needs of the mesh, which lies as it does on its own object.
  void SetMesh(const Mesh& mesh, MeshPart part);

  struct Start {
    Vec2 Place, Direction;
  };
  // `among` goes from 0 to 1 through those that are born together, so that they spread evenly.
  Start Draw(float among) const;

 private:
  Vec2 PlaceOnMesh() const;
  struct MeshPiece {
    Vec2 Corners[3];
    float Upto;  // the share of all pieces so far
  };
  std::vector<MeshPiece> _pieces;
};
BOOST_DESCRIBE_STRUCT(ParticleShape, (), (kind, radius, thickness, arc, size, angle, position, rotation, meshPart))

}  // namespace Engine
