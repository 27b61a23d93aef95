#pragma once
#include <string>

#include "board/effects/skeletons/SpineTypes.h"
#include "board/pool/APoolable.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/tween/Tween.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/records/SerializedDictionary.h"

class Item;

// Plays the clips of one figure of the board, and lets it stir now and then while nobody asks for anything. A figure
// that lacks a clip, or is not drawn at all, ends it in the next frame, so that nobody waits in vain.
class SpineController : public APoolable {
 public:
  // Set by its template: clips that are not named like what is asked for.
  SerializedDictionary<::SpinePlayAnimationType, std::string> spinePlayAnimationTypeDictionary;

  bool ContinueWithIdleOnComplete = false;
  ::SpinePlayAnimationType idleType = ::SpinePlayAnimationType::Idle;
  int InitialSortingOrder = 0;

  ::SpineAnimationType SpineAnimationType() const { return _spineAnimationType; }
  ::SpinePlayAnimationType SpinePlayAnimationType() const { return _spinePlayAnimationType; }
  ::SpinePlayAnimationType GetCurrentPlayAnimationType() const { return _spinePlayAnimationType; }
  ::SpinePlayAnimationType GetIdleOnCompleteType() const { return idleType; }
  bool IsPlayingTakeDamageAnimation() const { return _isPlayingTakeDamageAnimation; }

  virtual void Init(::SpineAnimationType spineAnimationType);  // whenever it is taken from its pool
  virtual void UpdateSkin(const std::string& skinName);
  // A clip that plays already goes on. With another idle type the figure stirs afterwards.
  virtual void PlayAnimation(Item* item, ::SpinePlayAnimationType spinePlayAnimationType, float startDelay = 0,
                             ::SpinePlayAnimationType continueIdlePlayAnimationType = ::SpinePlayAnimationType::None,
                             float startFrame = 0, const Action<>& animationCompleteCallBack = {});
  virtual Engine::Task<> EnableVisualCoroutine();  // shows it in the next frame
  virtual void PlayFx(Vec3 /*position*/) {}
  virtual void FinishScaleTween() {}
  void OnSentBackToPool() override;

  // Without anything around it.
  void BasicPlayAnimation(::SpinePlayAnimationType spinePlayAnimationType, bool withLoop);
  void SetDefaultSpineAnimationInstantly(::SpinePlayAnimationType spinePlayAnimationType);  // its last frame
  void PlayIdle();
  void StopIdleAndClearEventListeners();

  bool HasAnimation(::SpinePlayAnimationType type) const;
  bool HasDroppingAnimation() const { return HasAnimation(::SpinePlayAnimationType::Dropping); }
  bool HasEscapeAnimation() const { return HasAnimation(::SpinePlayAnimationType::Escape); }
  bool HasNonDamageAnimation() const { return HasAnimation(::SpinePlayAnimationType::NonDamage); }
  static bool IsSpinePlayAnimationTypeIdle(::SpinePlayAnimationType type);

  void SetAnimationsCurrentFrame(float time);  // moves on by so many seconds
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
  void SetSortingLayerWithGivenInt(int layerCode);  // the layer that cameras see
  Engine::Renderer* GetSkeletonMeshRenderer() const { return SkeletonComponent.Get(); }

 protected:
  virtual void ArrangeFor(::SpinePlayAnimationType type);  // where it is drawn while the clip that begins plays
  virtual void OnTrackEntryEvent(const Engine::SkeletonEntry& /*entry*/, const Engine::AnimationEvent& /*event*/) {}
  virtual void OnTrackEntryOnComplete(const Engine::SkeletonEntry& entry);

  // From a request to the clip.
  void Remember(::SpinePlayAnimationType type, ::SpinePlayAnimationType continueIdleType, const Action<>& callback);
  void GoOnPlaying(float startFrame, const Action<>& callback);
  Engine::SkeletonEntry PlayClip(::SpinePlayAnimationType type, bool loop);
  // As the latest one, whose end is listened to.
  void PlayLatest(::SpinePlayAnimationType type, bool loop, float startFrame);
  void EndWithoutClip(::SpinePlayAnimationType type);
  void Advance(float seconds);

  Ref<Engine::SkeletonRenderer> SkeletonComponent;  // none: nobody has drawn it yet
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
  Engine::Task<> StirNowAndThen();

  ::SpineAnimationType _spineAnimationType = {};
  Engine::MaskMode _initialSpriteMaskInteraction = {};
  Engine::Routine _idlePlayCoroutine;
  Engine::Tween _endWithoutClip;
  int _requests = 0;  // tells whether a callback has asked for something new
  bool _isPlayingTakeDamageAnimation = false;
  bool _isInitialized = false;

  BOOST_DESCRIBE_CLASS(SpineController, (APoolable), (spinePlayAnimationTypeDictionary, idleType), (), ())
};
