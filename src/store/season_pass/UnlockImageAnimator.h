#pragma once
#include <vector>

#include "engine/canvas/Image.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// A lock that breaks open when its reward becomes available, and shakes when somebody taps the locked reward.
class UnlockImageAnimator : public Component {
 public:
  Ref<Object> containerRectTransform;
  std::vector<Ref<Engine::ParticleGraphic>> unlockParticle;
  Ref<Engine::Image> unlockTopImage, unlockBotImage;
  float animDuration = 0.35f;

  void ResetUnlockAnimation();  // closes the lock again, in its own place
  // Keeps the lock above other content while it opens.
  void ChangeParentTransform(Object& newParentTransform);
  void PlayUnlockAnimation(const Action<>& actionWhenAnimationCompleted);
  void PlayLockedAnimation();

  void OnCreated() override;

 private:
  void RestorePose();

  Engine::Sequence _premiumRewardsUnlockAnimSequence, _premiumRewardsLockedAnimSequence;
  Ref<Object> _parent;
  Vec2 _anchoredPosition;
  Vec3 _scale;
  Engine::Quaternion _rotation;

  BOOST_DESCRIBE_CLASS(UnlockImageAnimator, (Component),
                       (containerRectTransform, unlockParticle, unlockTopImage, unlockBotImage, animDuration), (), ())
};
