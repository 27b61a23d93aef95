/*
 * Chooses between an item's two sets of destroy animations, falling back to the full set when the
 * light one is empty, and reads a glow's id.
 */
#include "board/items/ItemMeta.h"

#include "engine/objects/Object.h"
#include "foundation/config/RemoteConfigs.h"

const std::vector<std::shared_ptr<AnimationBase::Meta>>& ItemMeta::GetDestroyAnimationMetas() const {
  const bool isLight = RemoteConfigs::FewBasicParticlesActive && !LightDestroyAnimationMetas.empty();
  return isLight ? LightDestroyAnimationMetas : DestroyAnimationMetas;
}

int CellMeta::SelectedParticleSystemID() const { return selectedParticle ? selectedParticle->Id() : 0; }
