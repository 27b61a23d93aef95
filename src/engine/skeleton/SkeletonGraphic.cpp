/*
 * Hands the pose's parts to a canvas in two ways: BuildMesh merges them into one mesh with the
 * scale already applied, and Draw adds them one by one with the scale in the matrix. BuildMesh
 * also notes the change counter and scale it used, which HasChanged compares.
 */
#include "engine/skeleton/SkeletonGraphic.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/draw/DrawList.h"
#include "engine/objects/Object.h"

namespace Engine {

ENGINE_COMPONENT(SkeletonGraphic);

void SkeletonGraphic::OnSwitched(bool enabled) {
  Graphic::OnSwitched(enabled);
  if (enabled) Prepare();
}

void SkeletonGraphic::BuildMesh(Mesh& mesh) {
  const auto parts = Parts();
  _builtFor = Changes();
  _builtScale = scale;
  _texture = parts.empty() ? nullptr : parts[0].texture;
  for (const SkeletonPose::Part& part : parts) {
    const auto first = static_cast<std::uint16_t>(mesh.vertices.size());
    for (Vertex vertex : part.mesh.vertices) {
      vertex.position = vertex.position * scale;
      mesh.vertices.push_back(vertex);
    }
    // A part's indices count from 0, so they shift by the vertices already merged: after 8
    // vertices, index 2 becomes 10.
    for (const std::uint16_t index : part.mesh.triangles) mesh.triangles.push_back(first + index);
  }
}

void SkeletonGraphic::Draw(DrawList& list, Color tint) {
  // The parts may be on different atlas pages.
  const Matrix place = GetTransform().ToWorld() * Matrix{{scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, 1}, {}};
  for (const SkeletonPose::Part& part : Parts()) list.Add(part.mesh, place, part.texture.get(), tint, material.get());
}

}  // namespace Engine
