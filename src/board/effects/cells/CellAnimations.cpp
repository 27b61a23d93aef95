/*
 * Plays the particle, scale and spine animations of items. The factory picks a shared player by
 * the actual type of the meta, and DoAnimate prepares the work and hands it to After, which runs
 * it now or after the start delay. What a delayed call needs is captured in its closure and not
 * stored in the player, so one player can serve many items at once. The meta's list of healths is
 * not checked here.
 */
#include "board/effects/cells/CellAnimations.h"

#include "board/effects/cells/AnimationFactory.h"
#include "board/effects/particles/ParticleManager.h"
#include "board/items/Item.h"
#include "board/items/ItemMeta.h"
#include "board/level/LevelManager.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/Constants.h"
#include "foundation/delayed/DelayedCall.h"

namespace {

// The call is tied to the current level.
void After(float delay, const Action<>& action) {
  // Without a delay the action runs inside this call, not on a later frame.
  if (delay > 0)
    Game::Common::Utils::DelayedCall(delay, action, LevelManager::LevelUniqueId, false);
  else
    action();
}

}  // namespace

int ParticleMeta::ParticleSystemID() const { return particleSystem ? particleSystem->Id() : -1; }

AnimationBase& AnimationFactory::GetCellAnimationBase(const AnimationBase::Meta& meta) {
  static ParticleCellAnimation particle;
  static ScaleCellAnimation scale;
  static SpineCellAnimation spine;
  if (dynamic_cast<const ParticleMeta*>(&meta)) return particle;
  if (dynamic_cast<const SpineMeta*>(&meta)) return spine;
  // Whatever is neither particle nor spine is treated as scale and cast to ScaleMeta without a
  // check, so a new kind of meta needs its own test above.
  return scale;
}

void ParticleCellAnimation::DoAnimate(Item& target, const Meta& meta) {
  if (!ParticleManager::Instance()) return;
  const auto& particleMeta = static_cast<const ParticleMeta&>(meta);
  const ParticleManager::Group group = ParticleManager::GetParticle(particleMeta.ParticleSystemID());
  if (!group) {
    Log::Error("No Particle Found for : {}", target.GetObject().Name());
    return;
  }
  // The position is read now, so a delayed effect appears where the item was when it was hit, even
  // if it has moved since.
  Vec3 offset = target.GetTransform().LocalPosition();
  if (!particleMeta.hasCustomOffset) {
    // Moves the effect from the anchor cell to the middle of the item. A 2 by 2 item gives (1, 1)
    // * 0.5, half a cell each way; a 1 by 1 item gives no shift.
    const Vec2 others = target.ItemMeta->size - Vec2Int(1, 1);
    offset += others * 0.5f * Game::Common::Constants::BoardCellSize;
  }
  After(meta.startDelay, Action<>(group.Get(), [group, offset] { group->Play(nullptr, offset, nullptr, true); }));
}

void ScaleCellAnimation::DoAnimate(Item& target, const Meta& meta) {
  const float whole = target.ItemMeta->animationOnCompleteTime;
  // The delay is taken out of the item's total time, so the scaling ends on time. With a total of
  // 0.5 and a delay of 0.2 it lasts 0.3; a delay above 0.5 leaves 0.
  const float duration = meta.startDelay > 0 ? std::clamp(whole - meta.startDelay, 0.0f, whole) : whole;
  const auto scale = [&target, duration, to = static_cast<const ScaleMeta&>(meta).targetScale] {
    Engine::Tweens::Scale(target.GetObject(), to, duration).SetId(LevelManager::LevelUniqueId);
  };
  After(meta.startDelay, Action<>(&target, scale));
}

void SpineCellAnimation::DoAnimate(Item& target, const Meta& meta) {
  // The meta is copied into the closure, so the delayed call does not depend on the caller's
  // object.
  const auto play = [&target, spine = static_cast<const SpineMeta&>(meta)] {
    target.PlayTakeDamageSpineAnimation(spine.timeScale, spine.spinePlayAnimationType, spine.sortingOrder,
                                        spine.sortingLayer);
  };
  // A delay as long as the item's whole animation or longer is dropped, and the spine plays at
  // once. With a total of 0.5, a delay of 0.6 becomes 0, while 0.3 is kept.
  const bool isLate = meta.startDelay >= target.ItemMeta->animationOnCompleteTime;
  After(isLate ? 0 : meta.startDelay, Action<>(&target, play));
}
