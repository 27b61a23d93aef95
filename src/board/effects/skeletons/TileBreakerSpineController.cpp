/*
 * Moves the hit particle to the given position and plays it, stopping a run still in progress;
 * without a particle nothing happens.
 */
#include "board/effects/skeletons/TileBreakerSpineController.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(TileBreakerSpineController);

void TileBreakerSpineController::PlayFx(Vec3 position) {
  if (!hammerHitParticle) return;
  hammerHitParticle->GetTransform().SetPosition(position);
  if (hammerHitParticle->IsPlaying()) hammerHitParticle->Stop();
  hammerHitParticle->Play();
}
