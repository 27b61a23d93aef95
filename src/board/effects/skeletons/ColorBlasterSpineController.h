/*
 * Declares a skeleton controller that adds its own particle systems to the clips of the base
 * class. The particle references come from the template, while the playing particle and the combo
 * flag are run-time state and stay out of the description at the end. The play request, the skin,
 * the end of a clip and the return to the pool are virtual steps of the base class that run
 * through the overrides here.
 */
#pragma once
#include <array>

#include "board/effects/skeletons/SpineController.h"
#include "engine/particles/ParticleSystem.h"

// The skeleton of a colour blaster, with the particles for charging in each colour and for the final explosion, both
// for a single blaster and for two.
class ColorBlasterSpineController : public SpineController {
 public:
  using Particle = Ref<Engine::ParticleSystem>;

  // Set by its template.
  Particle initParticle;
  Particle singleRedParticle, singleGreenParticle, singleBlueParticle, singlePurpleParticle, singleYellowParticle,
      singleCoinParticle, singleFinalExplosion;
  Particle doubleRainbow, doubleRingOverTime, doubleFinalExplosion;

  void UpdateSkin(const std::string& skinName) override;
  // Default arguments are taken from the static type of a call, so these must equal those of
  // SpineController; otherwise the same call would differ through a base reference.
  void PlayAnimation(Item* item, ::SpinePlayAnimationType spinePlayAnimationType, float startDelay = 0,
                     ::SpinePlayAnimationType continueIdlePlayAnimationType = ::SpinePlayAnimationType::None,
                     float startFrame = 0, const Action<>& animationCompleteCallBack = {}) override;
  void OnSentBackToPool() override;

  static std::string GetColorBlasterSpineSkinName(const Item* item, ::SpinePlayAnimationType spinePlayAnimationType);
  void StopInitialParticle();
  void UpdateColorBlasterParticle(::SpinePlayAnimationType spinePlayAnimationType);
  void PlayFinalExplosion(bool shouldScaleToZeroAndHideAll, bool forcePlaySingle);
  void HideAll();
  void ResetScaleToOne() { GetTransform().SetLocalScale(1); }

 protected:
  void OnTrackEntryOnComplete(const Engine::SkeletonEntry& entry) override;

 private:
  Particle SingleParticleOf(::SpinePlayAnimationType type) const;
  // Six is the number of single particles without the explosion, so another colour needs a larger
  // array too.
  std::array<Particle, 6> SingleParticles() const;

  Particle _currentPlayingParticle;
  bool _isPlayingDoubleColorblasterCombo = false;

  BOOST_DESCRIBE_CLASS(ColorBlasterSpineController, (SpineController),
                       (initParticle, singleRedParticle, singleGreenParticle, singleBlueParticle, singlePurpleParticle,
                        singleYellowParticle, singleCoinParticle, singleFinalExplosion, doubleRainbow,
                        doubleRingOverTime, doubleFinalExplosion),
                       (), ())
};
