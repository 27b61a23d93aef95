/*
 * Draws one segment of the link with a parent and a child particle system. Callers set its
 * direction and scale, its length, and its particle sizes; a system is restarted when its live
 * particles could not show the change. The size methods multiply the starting values recorded by
 * SetInitialValues, so that must run before them.
 */
#include "board/effects/link/BoardLinkLine.h"

#include "board/effects/particles/ParticleManager.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/constants/Constants.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/SortingOrders.h"

ENGINE_COMPONENT(BoardLinkLine);

namespace {

// A particle keeps its start size, and these particles live as long as the line.
void Renew(Engine::ParticleSystem& particles) {
  if (!particles.IsAlive()) return;
  particles.StopAndClear(false);
  particles.Play(false);
}

}  // namespace

void BoardLinkLine::InitializeForPool() {
  if (ParticleManager::Instance())
    ParticleManager::Instance()->OnBoardLinkLineIsCalledFromPool(*this);
  else
    UpdateSortingOrder();
}

// Restarts the particles just when the x angle has changed by more than one degree since the last
// restart, so small updates do not make the line flicker.
void BoardLinkLine::UpdateLinkDirectionAndScale(Vec3 localScale, Vec3 localEulerAngles) {
  GetTransform().SetLocalScale(localScale);
  GetTransform().SetLocalEuler(localEulerAngles);
  if (std::abs(localEulerAngles.x - _lastXAngle) <= 1) return;
  Object& child = childLinkParticleSystem->GetObject();
  parentParticleSystem->Pause(false);
  child.SetActive(false);
  child.SetActive(true);  // the sprite rotates with the segment
  childLinkParticleSystem->Play();
  parentParticleSystem->Play();
  _lastXAngle = localEulerAngles.x;
}

void BoardLinkLine::SetLength(float length) {
  Transform& stretched = lengthwise->GetTransform();
  // Divides by the segment's own z scale to cancel it, so UpdateLinkDirectionAndScale has to come
  // first. With a cell width of 1, a length of 2 and a z scale of 0.5, the stretch is 4.
  const float along = length / (Game::Common::Constants::BoardCellSize.x * GetTransform().LocalScale().z);
  stretched.SetLocalScale({along, 1, 1});
}

void BoardLinkLine::UpdateLinkLineSizeY(float multiplier) {
  auto& height = childLinkParticleSystem->startSizeY;
  const float size = _childInitialStartSizeMultiplier * multiplier;
  // Does nothing without a separate height, and skips the restart when the size is unchanged. The
  // comparison can be exact because the same inputs give the same product.
  if (!height || height->Multiplier() == size) return;
  height->SetMultiplier(size);
  Renew(*childLinkParticleSystem);
}

void BoardLinkLine::UpdateLinkLineParticlesSizeAndSpeed(float sizeMultiplier, float speedMultiplier) {
  // Speed applies to the running system, so unlike size it needs no restart.
  parentParticleSystem->simulationSpeed = speedMultiplier;
  const float size = _parentInitialStartSizeMultiplier * sizeMultiplier;
  if (parentParticleSystem->startSize.Multiplier() == size) return;
  parentParticleSystem->startSize.SetMultiplier(size);
  Renew(*parentParticleSystem);
}

void BoardLinkLine::UpdateSortingOrder() {
  childLinkParticleSystem->order = parentParticleSystem->order = ConstantsManager::SortingOrders().linkLine;
}

void BoardLinkLine::SetInitialValues() {
  // Just the first call reads the sizes. A later one could find values that are already
  // multiplied, and the scaling would build up.
  if (std::exchange(_isInitValuesSet, true)) return;
  _parentInitialStartSizeMultiplier = parentParticleSystem->startSize.Multiplier();
  // Without a separate height, the child's general start size serves as the base.
  const auto& height = childLinkParticleSystem->startSizeY;
  _childInitialStartSizeMultiplier = (height ? *height : childLinkParticleSystem->startSize).Multiplier();
}

// Clearing the flag makes the next SetInitialValues read the sizes again; until then the bases are
// 0.
void BoardLinkLine::ResetStaticVariables() {
  _isInitValuesSet = false;
  _parentInitialStartSizeMultiplier = _childInitialStartSizeMultiplier = 0;
}
