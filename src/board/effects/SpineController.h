/*
 * Keeps a figure's type and sorting order, and answers the calls about its clips without playing
 * any. The clip calls leave no state behind, and the queries give fixed answers. Subclasses can
 * replace the virtual methods to add behaviour of their own.
 */
#pragma once
#include <string>

#include "board/effects/SpineTypes.h"
#include "board/pool/APoolable.h"
#include "engine/draw/Renderer.h"
#include "foundation/enums/GameTypes.h"

class Item;

// Plays the clips of one figure of the board. There is no figure yet: whoever waits for a clip hears at once.
class SpineController : public APoolable {
 public:
  bool ContinueWithIdleOnComplete = false;
  SpinePlayAnimationType idleType = SpinePlayAnimationType::Idle;
  // Kept apart from _sortingOrder, which the setters below change, so that a subclass can return
  // to it, as the ticket box does for its Close clip.
  int InitialSortingOrder = 0;

  ::SpineAnimationType SpineAnimationType() const { return _spineAnimationType; }
  virtual void Init(::SpineAnimationType spineAnimationType) { _spineAnimationType = spineAnimationType; }
  virtual void UpdateSkin(const std::string& /*skinName*/) {}
  virtual void PlayAnimation(Item* /*item*/, SpinePlayAnimationType /*spinePlayAnimationType*/,
                             float /*startDelay*/ = 0,
                             SpinePlayAnimationType /*continueIdlePlayAnimationType*/ = SpinePlayAnimationType::None,
                             float /*startFrame*/ = 0, const Action<>& animationCompleteCallBack = {}) {
    // The callback runs before PlayAnimation returns, even when a start delay is given. A caller
    // must therefore have its own state ready before the call.
    animationCompleteCallBack();
  }
  void BasicPlayAnimation(SpinePlayAnimationType /*spinePlayAnimationType*/, bool /*withLoop*/) {}
  virtual void FinishScaleTween() {}

  bool HasDroppingAnimation() const { return false; }
  bool HasEscapeAnimation() const { return false; }
  bool HasNonDamageAnimation() const { return false; }

  void SetAnimationsCurrentFrame(float /*time*/) {}
  float GetAnimationsCurrentFrame() const { return 0; }
  void ForceAnimationToLastFrame() {}
  void SetTimeScale(float /*timeScale*/) {}
  void SetIsPlayingTakeDamageAnimation(bool /*status*/) {}

  void ShowSpineVisual() {}
  void HideSpineVisual() {}
  void SetMaskInteraction(Engine::MaskMode /*maskMode*/) {}
  int GetSortingOrder() const { return _sortingOrder; }
  void SetSortingOrder(int sortingOrder) { _sortingOrder = sortingOrder; }
  // The layer has no effect here, so this does the same as SetSortingOrder.
  void SetSortingOrderWithGivenLayer(int sortingOrder, SortingLayerType /*layer*/) { _sortingOrder = sortingOrder; }
  // Null for every figure, so callers must test it before use.
  Engine::Renderer* SkeletonMeshRenderer() const { return nullptr; }

 private:
  ::SpineAnimationType _spineAnimationType = {};
  int _sortingOrder = 0;

  // No field is listed, so code that walks the description finds none of this class's own state.
  BOOST_DESCRIBE_CLASS(SpineController, (APoolable), (), (), ())
};
