/*
 * Plays the clips of a color blaster together with their skin and particles. An explosion's start
 * clip selects the skin and the particle, and when it completes, the matching loop clip takes
 * over. PlayAnimation records whether the double combo is running, and the later particle calls
 * and the final explosion depend on that flag. Going back to the pool undoes the scaling and
 * switches the particles off.
 */
#include "board/effects/skeletons/ColorBlasterSpineController.h"

#include "board/grid/LinkRules.h"
#include "board/items/Item.h"
#include "board/items/ItemMeta.h"
#include "board/specials/SpecialsUtils.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/SortingOrders.h"

ENGINE_COMPONENT(ColorBlasterSpineController);

using enum SpinePlayAnimationType;
using Clip = ::SpinePlayAnimationType;

namespace {

constexpr float HideDuration = 0.2f;

struct Explosion {
  Clip Start, Loop;
  const char* Skin;
};
// Only start clips are looked up here, so a request for a loop clip does not count as an
// explosion.
constexpr Explosion Explosions[] = {
    {ColorBlasterRedExplosionStart, ColorBlasterRedExplosionLoop, "red"},
    {ColorBlasterGreenExplosionStart, ColorBlasterGreenExplosionLoop, "green"},
    {ColorBlasterBlueExplosionStart, ColorBlasterBlueExplosionLoop, "blue"},
    {ColorBlasterPurpleExplosionStart, ColorBlasterPurpleExplosionLoop, "purple"},
    {ColorBlasterYellowExplosionStart, ColorBlasterYellowExplosionLoop, "yellow"},
    {ColorBlasterCoinExplosionStart, ColorBlasterCoinExplosionLoop, "gold"},
    {ColorBlasterColorBlasterExplosionStart, ColorBlasterColorBlasterExplosionLoop, "colorful"}};

const Explosion* ExplosionOf(Clip start) {
  const auto found = std::find_if(std::begin(Explosions), std::end(Explosions),
                                  [start](const Explosion& explosion) { return explosion.Start == start; });
  return found == std::end(Explosions) ? nullptr : found;
}

// The object is activated before Play because SwitchOff leaves it inactive. Particles that are not
// set are skipped.
void SwitchOnAndPlay(const ColorBlasterSpineController::Particle& particle) {
  if (!particle) return;
  particle->GetObject().SetActive(true);
  particle->Play();
}

void SwitchOff(const ColorBlasterSpineController::Particle& particle) {
  if (particle) particle->GetObject().SetActive(false);
}

}  // namespace

// The item's own skin wins if it is a color blaster with a meta. Otherwise the clip decides, so a
// null item with the red start clip gives "red", and a clip outside the table gives "colorful".
std::string ColorBlasterSpineController::GetColorBlasterSpineSkinName(const Item* item, Clip spinePlayAnimationType) {
  if (item && item->ItemMeta && BoardUtils::IsItemIdColorBlaster(item->ItemId())) return item->ItemMeta->spineSkinName;
  const Explosion* explosion = ExplosionOf(spinePlayAnimationType);
  return explosion ? explosion->Skin : "colorful";
}

// Only "colorful" is swapped on such levels; the single color skins pass through unchanged.
void ColorBlasterSpineController::UpdateSkin(const std::string& skinName) {
  SpineController::UpdateSkin(skinName == "colorful" && SpecialsUtils::IsDoubleColorBlasterLevel() ? "crimson"
                                                                                                   : skinName);
}

void ColorBlasterSpineController::PlayAnimation(Item* item, Clip spinePlayAnimationType, float startDelay,
                                                Clip continueIdlePlayAnimationType, float startFrame,
                                                const Action<>& animationCompleteCallBack) {
  UpdateSkin(GetColorBlasterSpineSkinName(item, spinePlayAnimationType));
  SpineController::PlayAnimation(item, spinePlayAnimationType, startDelay, continueIdlePlayAnimationType, startFrame,
                                 animationCompleteCallBack);
  // Other clips stop here and leave the sorting order, the particles and the combo flag as they
  // were.
  if (!ExplosionOf(spinePlayAnimationType)) return;
  SetSortingOrderWithGivenLayer(ConstantsManager::SortingOrders().specialPieceOnLevelStart,
                                SortingLayerType::Animations);
  // The particle of an earlier explosion may still be on, so all single ones go off before the new
  // one is chosen.
  for (const Particle& particle : SingleParticles()) SwitchOff(particle);
  SwitchOnAndPlay(initParticle);
  _isPlayingDoubleColorblasterCombo = spinePlayAnimationType == ColorBlasterColorBlasterExplosionStart;
  _currentPlayingParticle =
      _isPlayingDoubleColorblasterCombo ? doubleRainbow : SingleParticleOf(spinePlayAnimationType);
  SwitchOnAndPlay(_currentPlayingParticle);
  if (_isPlayingDoubleColorblasterCombo) SwitchOnAndPlay(doubleRingOverTime);
}

void ColorBlasterSpineController::OnTrackEntryOnComplete(const Engine::SkeletonEntry& entry) {
  // Looked up before the base call, so that the loop belongs to the clip that has just ended even
  // if the callback changes _spinePlayAnimationType.
  const Explosion* explosion = ExplosionOf(_spinePlayAnimationType);
  SpineController::OnTrackEntryOnComplete(entry);
  // The callback may have returned it to its pool.
  if (explosion && GetObject().IsActive()) PlayClip(explosion->Loop, true);
  Advance(0);
}

ColorBlasterSpineController::Particle ColorBlasterSpineController::SingleParticleOf(Clip type) const {
  switch (type) {
    case ColorBlasterRedExplosionStart: return singleRedParticle;
    case ColorBlasterGreenExplosionStart: return singleGreenParticle;
    case ColorBlasterBlueExplosionStart: return singleBlueParticle;
    case ColorBlasterPurpleExplosionStart: return singlePurpleParticle;
    case ColorBlasterYellowExplosionStart: return singleYellowParticle;
    case ColorBlasterCoinExplosionStart: return singleCoinParticle;
    // The double combo start also ends up here, since its effect is doubleRainbow.
    default: return nullptr;
  }
}

std::array<ColorBlasterSpineController::Particle, 6> ColorBlasterSpineController::SingleParticles() const {
  return {singleRedParticle,    singleGreenParticle,  singleBlueParticle,
          singlePurpleParticle, singleYellowParticle, singleCoinParticle};
}

// Acts on the current single particle, not on initParticle. In the double combo it does nothing,
// so doubleRainbow plays on.
void ColorBlasterSpineController::StopInitialParticle() {
  if (_isPlayingDoubleColorblasterCombo || !_currentPlayingParticle) return;
  _currentPlayingParticle->Stop();
  SwitchOff(_currentPlayingParticle);
}

// Leaves _currentPlayingParticle as it is, so StopInitialParticle does not reach a different
// particle switched on here, but HideAll does.
void ColorBlasterSpineController::UpdateColorBlasterParticle(Clip spinePlayAnimationType) {
  if (!_isPlayingDoubleColorblasterCombo) SwitchOnAndPlay(SingleParticleOf(spinePlayAnimationType));
}

void ColorBlasterSpineController::PlayFinalExplosion(bool shouldScaleToZeroAndHideAll, bool forcePlaySingle) {
  if (shouldScaleToZeroAndHideAll) {
    Engine::Tweens::Scale(GetObject(), 0, HideDuration);
    // Must come before the final explosion is switched on below, because HideAll switches that off
    // too.
    HideAll();
  }
  const bool isSingle =
      forcePlaySingle || !_isPlayingDoubleColorblasterCombo;  // its start clip may have ended long ago
  SwitchOnAndPlay(isSingle ? singleFinalExplosion : doubleFinalExplosion);
}

// Changes neither the combo flag nor _currentPlayingParticle, so PlayFinalExplosion can still read
// the flag after hiding.
void ColorBlasterSpineController::HideAll() {
  for (const Particle& particle : SingleParticles()) SwitchOff(particle);
  for (const Particle& particle :
       {initParticle, singleFinalExplosion, doubleRainbow, doubleRingOverTime, doubleFinalExplosion})
    SwitchOff(particle);
}

void ColorBlasterSpineController::OnSentBackToPool() {
  SpineController::OnSentBackToPool();
  // Tweens end before the scale is reset, since a shrink from PlayFinalExplosion that still ran
  // would pull the scale back towards zero.
  Engine::Tweens::Kill(GetTransform());
  ResetScaleToOne();
  HideAll();
}
