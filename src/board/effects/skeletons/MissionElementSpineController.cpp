/*
 * Loops one named clip on a skeleton graphic and, on its return to the pool, resets the pose and
 * moves the object under the pool's parent.
 */
#include "board/effects/skeletons/MissionElementSpineController.h"

#include "board/pool/PoolManager.h"
#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(MissionElementSpineController);

void MissionElementSpineController::Play() {
  // Clearing the track and the pose first keeps leftovers of an earlier clip out of the new loop.
  skeletonGraphic->ClearTrack();
  skeletonGraphic->SetupPose();
  skeletonGraphic->Play(animationReferenceAsset, true);
  skeletonGraphic->Advance(0);
}

void MissionElementSpineController::OnSentBackToPool() {
  skeletonGraphic->ClearTrack();
  skeletonGraphic->SetupPose();
  GetObject().SetParent(PoolManager::GetSpineParentTTransform());
}
