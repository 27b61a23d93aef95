/*
 * Copies the mesh and texture of a skeleton's current pose and draws that copy, so the skeleton
 * may move on without changing the picture until the next bake.
 */
#include "meta/scenes/items/BakedSkeletonGraphic.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(BakedSkeletonGraphic);

void BakedSkeletonGraphic::BakeCurrent(bool useSkeletonGraphicMaterial) {
  _bakedMesh = skeletonGraphic->GetMesh();
  if (useSkeletonGraphicMaterial) material = skeletonGraphic->material;
  const auto parts = skeletonGraphic->Parts();
  _mainTexture = parts.empty() ? nullptr : parts.front().texture;
  MarkForRedraw();
}

void BakedSkeletonGraphic::SetAnimation(std::string_view animation, float deltaTime) {
  // An animation of 2 seconds with a fraction of 0.25 is advanced by 0.5 seconds.
  skeletonGraphic->Advance(skeletonGraphic->Play(animation).EndTime() * deltaTime);
}

void BakedSkeletonGraphic::BakeAnimation(std::string_view animation, float deltaTime, std::string_view skinName) {
  if (!skinName.empty()) skeletonGraphic->SetSkin(skinName);
  SetAnimation(animation, deltaTime);
  BakeCurrent(false);
}

void BakedSkeletonGraphic::Clear() {
  _bakedMesh.Clear();
  MarkForRedraw();
}

void BakedSkeletonGraphic::BuildMesh(Engine::Mesh& mesh) {
  if (_bakedMesh.IsEmpty()) return;
  mesh.triangles = _bakedMesh.triangles;
  const Rect bounds = _bakedMesh.Bounds();
  for (const Engine::Vertex& vertex : _bakedMesh.vertices) {
    mesh.vertices.push_back({vertex.position, vertex.uv, {}});
    // Where the vertex lies within the whole picture, for materials that wipe across it.
    const Vec2 from = vertex.position - bounds.Min();
    // Runs from 0 to 1 on each axis: in bounds starting at x = -50 with a width of 200, a vertex
    // at x = 50 gets 0.5. A flat picture gets 0 instead of a division by zero.
    const Engine::Vec4 place{bounds.width > 0 ? from.x / bounds.width : 0,
                             bounds.height > 0 ? from.y / bounds.height : 0, 0, 0};
    mesh.more.push_back({{}, place, place, place});
  }
}
