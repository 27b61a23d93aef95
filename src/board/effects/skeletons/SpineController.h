#pragma once
#include <string>

#include "board/effects/skeletons/SpineTypes.h"
#include "board/pool/APoolable.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/tween/Tween.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/records/SerializedDictionary.h"

class Item;

// Plays the clips of one board skeleton, and its idle clip from time to time in between. If the clip or the skeleton is
// missing, the request completes in the next frame, so that no caller hangs.
class SpineController : public APoolable {
 public:
  // Set by its template: the clips whose names differ from their animation type.
  SerializedDictionary<::SpinePlayAnimationType, std::string> spinePlayAnimationTypeDictionary;

  bool ContinueWithIdleOnComplete = false;
  ::SpinePlayAnimationType idleType = ::SpinePlayAnimationType::Idle;
  int InitialSortingOrder = 0;

  ::SpineAnimationType SpineAnimationType() const { return _spineAnimationType; }
  ::SpinePlayAnimationType SpinePlayAnimationType() const { return _spinePlayAnimationType; }
  ::SpinePlayAnimationType GetCurrentPlayAnimationType() const { return _spinePlayAnimationType; }

  virtual void Init(::SpineAnimationType spineAnimationType);  // whenever it is taken from its pool
  virtual void UpdateSkin(const std::string& skinName);
  // A clip that is already playing continues. If an idle type is given, idling starts afterwards.
  virtual void PlayAnimation(Item* item, ::SpinePlayAnimationType spinePlayAnimationType, float startDelay = 0,
                             ::SpinePlayAnimationType continueIdlePlayAnimationType = ::SpinePlayAnimationType::None,
                             float startFrame = 0, const Action<>& animationCompleteCallBack = {});
  virtual Engine::Task<> EnableVisualCoroutine();  // shows it in the next frame
  virtual void PlayFx(Vec3 /*position*/) {}
  virtual void FinishScaleTween() {}
  void OnSentBackToPool() override;

  // Plays the clip without callbacks, sorting changes or idling.
  void BasicPlayAnimation(::SpinePlayAnimationType spinePlayAnimationType, bool withLoop);
  void SetDefaultSpineAnimationInstantly(::SpinePlayAnimationType spinePlayAnimationType);  // its last frame
  void PlayIdle();
  void StopIdleAndClearEventListeners();

  bool HasAnimation(::SpinePlayAnimationType type) const;
  bool HasDroppingAnimation() const { return HasAnimation(::SpinePlayAnimationType::Dropping); }
  bool HasEscapeAnimation() const { return HasAnimation(::SpinePlayAnimationType::Escape); }
  bool HasNonDamageAnimation() const { return HasAnimation(::SpinePlayAnimationType::NonDamage); }
  static bool IsSpinePlayAnimationTypeIdle(::SpinePlayAnimationType type);

  void SetAnimationsCurrentFrame(float time);  // advances by this many seconds
  float GetAnimationsCurrentFrame() const;
  void ForceAnimationToLastFrame();
  void SetTimeScale(float timeScale);
  void SetIsPlayingTakeDamageAnimation(bool status) { _isPlayingTakeDamageAnimation = status; }

  void ShowSpineVisual();
  void HideSpineVisual();
  void SetMaskInteraction(Engine::MaskMode maskMode);
  int GetSortingOrder() const;
  int GetInitialSortingOrder() const { return InitialSortingOrder; }
  void SetSortingOrder(int sortingOrder);
  void SetSortingOrderWithGivenLayer(int sortingOrder, SortingLayerType layer);
  void SetSortingLayerWithGivenInt(int layerCode);  // the render layer that cameras filter by
  Engine::Renderer* GetSkeletonMeshRenderer() const { return SkeletonComponent.Get(); }

 protected:
  virtual void ArrangeFor(::SpinePlayAnimationType type);  // sets the sorting for the clip that starts
  virtual void OnTrackEntryEvent(const Engine::SkeletonEntry& /*entry*/, const Engine::AnimationEvent& /*event*/) {}
  virtual void OnTrackEntryOnComplete(const Engine::SkeletonEntry& entry);

  // The steps from a request to a playing clip.
  void Remember(::SpinePlayAnimationType type, ::SpinePlayAnimationType continueIdleType, const Action<>& callback);
  void ContinueCurrentClip(float startFrame, const Action<>& callback);
  Engine::SkeletonEntry PlayClip(::SpinePlayAnimationType type, bool loop);
  // Plays the clip as the latest track entry and listens for its end.
  void PlayLatest(::SpinePlayAnimationType type, bool loop, float startFrame);
  void EndWithoutClip(::SpinePlayAnimationType type);
  void Advance(float seconds);

  Ref<Engine::SkeletonRenderer> SkeletonComponent;  // empty when the template has no skeleton
  Engine::SkeletonEntry LatestTrackEntry, IdleLoopTrackEntry, BasicAnimationTrackEntry;
  Action<> AnimationCompletedCallBack;
  Engine::Tween AnimationStartTween;
  Engine::SortingLayer InitialSortingLayer = {};
  float InitialTimeScale = 1;
  Ref<Item> _currentItem;
  ::SpinePlayAnimationType _spinePlayAnimationType = ::SpinePlayAnimationType::None;

 private:
  std::string ClipOf(::SpinePlayAnimationType type) const;
  void Start(float startFrame);
  Engine::SkeletonEntry CurrentEntry() const;
  Engine::Task<> PlayIdleClipPeriodically();

  ::SpineAnimationType _spineAnimationType = {};
  Engine::MaskMode _initialSpriteMaskInteraction = {};
  Engine::Routine _idlePlayCoroutine;
  Engine::Tween _endWithoutClip;
  int _requests = 0;  // detects a new request made from a callback
  bool _isPlayingTakeDamageAnimation = false;
  bool _isInitialized = false;

  BOOST_DESCRIBE_CLASS(SpineController, (APoolable), (spinePlayAnimationTypeDictionary, idleType), (), ())
};
