/*
 * Lets a completion effect emit from the current mesh of a skeleton, by handing a converted copy
 * of that mesh to each particle system before the effect plays.
 */
#include "meta/scenes/items/MetaSceneItemCompletedParticle.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/particles/ParticleSystem.h"

ENGINE_COMPONENT(MetaSceneItemCompletedParticle);
ENGINE_COMPONENT(SpineMetaSceneItemCompletedParticle);

void SpineMetaSceneItemCompletedParticle::PlayOn(Engine::SkeletonGraphic& skeleton, Engine::MeshPart meshShapeType) {
  Engine::Mesh mesh = skeleton.GetMesh();
  // The vertices are relative to the skeleton's rect, but the systems emit relative to the
  // particle's rect.
  for (Engine::Vertex& vertex : mesh.vertices)
    vertex.position = particle->GetRect().FromOther(skeleton.GetRect(), vertex.position);
  for (Engine::ParticleSystem* system : particle->Systems()) system->shape.SetMesh(mesh, meshShapeType);
  Play();
}
