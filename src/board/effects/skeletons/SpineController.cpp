/*
 * Turns requests for clips into track entries and reports their end. PlayAnimation remembers a
 * request and starts it at once or after a delay; PlayLatest then plays the clip and attaches the
 * listeners, and OnTrackEntryOnComplete resets the state, runs the callback and may go on to the
 * idle routine. Separate entries hold the requested clip, the idle clip and the clip without
 * callbacks. Init has to run first, because it finds the skeleton and records the values that the
 * return to the pool restores.
 */
#include "board/effects/skeletons/SpineController.h"

#include "board/items/Item.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/data/EnumWords.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/SortingOrders.h"

ENGINE_COMPONENT(SpineController);

using Engine::SkeletonEntry;
using enum SpinePlayAnimationType;

void SpineController::Init(::SpineAnimationType spineAnimationType) {
  // Runs again at each reuse, but the initial values are read just once, from the untouched
  // template state.
  if (std::exchange(_isInitialized, true)) return;
  _spineAnimationType = spineAnimationType;
  SkeletonComponent = GetObject().GetInChildren<Engine::SkeletonRenderer>(true);
  if (!SkeletonComponent) return;
  InitialSortingOrder = SkeletonComponent->order;
  InitialSortingLayer = SkeletonComponent->sortingLayer;
  InitialTimeScale = SkeletonComponent->timeScale;
  _initialSpriteMaskInteraction = SkeletonComponent->maskMode;
}

void SpineController::UpdateSkin(const std::string& skinName) {
  if (SkeletonComponent && !skinName.empty()) SkeletonComponent->SetSkin(skinName);
}

std::string SpineController::ClipOf(::SpinePlayAnimationType type) const {
  const auto named = spinePlayAnimationTypeDictionary.find(type);
  // A type without an entry uses its own name, so Escape looks for a clip called "Escape".
  return named != spinePlayAnimationTypeDictionary.end() ? named->second : Engine::EnumName(type);
}

bool SpineController::HasAnimation(::SpinePlayAnimationType type) const {
  return SkeletonComponent && SkeletonComponent->HasAnimation(ClipOf(type));
}

bool SpineController::IsSpinePlayAnimationTypeIdle(::SpinePlayAnimationType type) {
  // IdleSelfLoopOnHp1 does not count, so naming it as the type to continue with starts no idling.
  return type == Idle || type == IdleOnHp2 || type == IdleOnHp3;
}

void SpineController::PlayAnimation(Item* item, ::SpinePlayAnimationType spinePlayAnimationType, float startDelay,
                                    ::SpinePlayAnimationType continueIdlePlayAnimationType, float startFrame,
                                    const Action<>& animationCompleteCallBack) {
  _currentItem = item;
  if (_spinePlayAnimationType == Escape) return animationCompleteCallBack();  // an escape is never interrupted
  if (_spinePlayAnimationType == spinePlayAnimationType)
    return ContinueCurrentClip(startFrame, animationCompleteCallBack);
  // Remembered before the delay, so that a repeated request during the wait finds its type already
  // set and does not start a second time.
  Remember(spinePlayAnimationType, continueIdlePlayAnimationType, animationCompleteCallBack);
  // A start still waiting from an earlier request would otherwise cut into the new clip.
  AnimationStartTween.Kill();
  if (startDelay > 0)
    AnimationStartTween = Engine::Tweens::Call(startDelay, this, [this, startFrame] { Start(startFrame); });
  else
    Start(startFrame);
}

void SpineController::Remember(::SpinePlayAnimationType type, ::SpinePlayAnimationType continueIdleType,
                               const Action<>& callback) {
  // Each new request raises the counter, cancels a pending completion without a clip and replaces
  // the callback. The callback of an unfinished earlier request is therefore dropped, not run.
  ++_requests;
  _endWithoutClip.Kill();
  _spinePlayAnimationType = type;
  AnimationCompletedCallBack = callback;
  ContinueWithIdleOnComplete = IsSpinePlayAnimationTypeIdle(continueIdleType);
  // Without a valid idle type the old one stays, since PlayIdle can still be called directly or
  // from EndWithoutClip.
  if (ContinueWithIdleOnComplete) idleType = continueIdleType;
}

// A request for the clip that is already playing still gets its completion callback.
void SpineController::ContinueCurrentClip(float startFrame, const Action<>& callback) {
  // An empty callback leaves the earlier one in place.
  if (callback) AnimationCompletedCallBack = callback;
  if (startFrame != 0) SetAnimationsCurrentFrame(startFrame);
}

void SpineController::Start(float startFrame) {
  // Comes before the check for the clip, so that nothing of the previous clip can report its end
  // even if the new one is missing.
  StopIdleAndClearEventListeners();
  const ::SpinePlayAnimationType type = _spinePlayAnimationType;
  if (!HasAnimation(type)) return EndWithoutClip(type);
  ArrangeFor(type);
  PlayLatest(type, type == IdleSelfLoopOnHp1, startFrame);
}

void SpineController::ArrangeFor(::SpinePlayAnimationType type) {
  // Without an item, or with one that forbids it, the clip keeps the current sorting and mask.
  if (!_currentItem || !_currentItem->CanChangeSpineSortingOrder()) return;
  const SortingOrders& orders = ConstantsManager::SortingOrders();
  if (type == InGameGeneration || type == OnLevelStartGeneration) {
    SetSortingOrder(type == InGameGeneration ? orders.specialPieceInGameGeneration : orders.specialPieceOnLevelStart);
    SetMaskInteraction(Engine::MaskMode::Ignore);
  } else if (type == Escape) {
    SetSortingOrder(orders.birdEscapeAnim);
  }
}

// Falls back to the idle clip. The callback runs in the next frame, unless another clip is requested before that.
void SpineController::EndWithoutClip(::SpinePlayAnimationType type) {
  if (SkeletonComponent) Log::Warning("{} has no clip {}", GetObject().Name(), Engine::EnumName(type));
  _spinePlayAnimationType = None;  // so that a second request does not wait for this clip
  // Idling starts here even if the request named no idle type.
  PlayIdle();
  // Held in a tween so that Remember and OnSentBackToPool can cancel the callback by killing it.
  if (AnimationCompletedCallBack) _endWithoutClip = Engine::Tweens::Call(0, AnimationCompletedCallBack).SetUnscaled();
}

SkeletonEntry SpineController::PlayClip(::SpinePlayAnimationType type, bool loop) {
  return SkeletonComponent ? SkeletonComponent->Play(ClipOf(type), loop) : SkeletonEntry();
}

void SpineController::PlayLatest(::SpinePlayAnimationType type, bool loop, float startFrame) {
  LatestTrackEntry = PlayClip(type, loop);
  // The listeners are attached before the advance, so that events or an end passed by a start
  // frame can reach them.
  LatestTrackEntry.OnComplete(this, &SpineController::OnTrackEntryOnComplete);
  LatestTrackEntry.OnEvent(this, &SpineController::OnTrackEntryEvent);
  Advance(startFrame);
}

void SpineController::Advance(float seconds) {
  if (SkeletonComponent) SkeletonComponent->Advance(seconds);
}

void SpineController::OnTrackEntryOnComplete(const SkeletonEntry&) {
  const ::SpinePlayAnimationType type = _spinePlayAnimationType;
  if (_currentItem && _currentItem->CanChangeSpineSortingOrder() &&
      (type == InGameGeneration || type == OnLevelStartGeneration)) {
    SetSortingOrder(InitialSortingOrder);
    // The mask follows the item's own sprite rather than the template's initial value, so that
    // both are masked alike on the board.
    SetMaskInteraction(_currentItem->visualSpriteRenderer->maskMode);
  }
  LatestTrackEntry.RemoveListeners();
  // Cleared before the callback, because clearing afterwards would wipe the entry of a clip that
  // the callback starts.
  LatestTrackEntry = {};
  // A changed speed lasts for one clip only.
  SetTimeScale(InitialTimeScale);
  _isPlayingTakeDamageAnimation = false;

  const int request = _requests;
  const Action<> callback = AnimationCompletedCallBack;  // the callback may request another clip
  callback();
  // If the counter was 4 and the callback requests another clip, Remember makes it 5, and the type
  // and the idling now belong to that request. A return to the pool raises it as well, so a pooled
  // skeleton does not start to idle.
  if (request != _requests) return;
  _spinePlayAnimationType = None;
  if (ContinueWithIdleOnComplete) PlayIdle();
}

void SpineController::PlayIdle() {
  if (!GetObject().IsActive() || !HasAnimation(idleType)) return;
  // A second call would otherwise leave two routines playing idle clips over each other.
  _idlePlayCoroutine.Stop();
  // Reports Idle whichever idle type plays, and already during the wait before the first idle
  // clip.
  _spinePlayAnimationType = Idle;
  _idlePlayCoroutine = StartRoutine(PlayIdleClipPeriodically());
}

// Loops until _idlePlayCoroutine is stopped. The pause between clips counts from the start of a
// clip, not from its end.
Engine::Task<> SpineController::PlayIdleClipPeriodically() {
  co_await Engine::Seconds(Engine::VisualRandom().Range(2, 5));
  while (true) {
    IdleLoopTrackEntry = PlayClip(idleType, false);
    // Emptied at the end of the clip, so that CurrentEntry does not return a finished idle clip.
    IdleLoopTrackEntry.OnComplete(this, [this] { IdleLoopTrackEntry = {}; });
    Advance(0);
    co_await Engine::Seconds(Engine::VisualRandom().Range(5, 10));
  }
}

void SpineController::StopIdleAndClearEventListeners() {
  _idlePlayCoroutine.Stop();
  for (SkeletonEntry* entry : {&LatestTrackEntry, &IdleLoopTrackEntry, &BasicAnimationTrackEntry}) {
    // The listeners go first, because dropping the entry alone would let the old clip still call
    // back. The pose stays as it is, and a delayed start is not cancelled.
    entry->RemoveListeners();
    *entry = {};
  }
}

void SpineController::BasicPlayAnimation(::SpinePlayAnimationType spinePlayAnimationType, bool withLoop) {
  // A clip from PlayAnimation that is still running loses its listeners here, so its callback will
  // not come from that clip. The remembered type stays unchanged.
  StopIdleAndClearEventListeners();
  BasicAnimationTrackEntry = PlayClip(spinePlayAnimationType, withLoop);
  if (!withLoop) BasicAnimationTrackEntry.OnComplete(this, [this] { BasicAnimationTrackEntry = {}; });
  Advance(0);
}

void SpineController::SetDefaultSpineAnimationInstantly(::SpinePlayAnimationType spinePlayAnimationType) {
  LatestTrackEntry = PlayClip(spinePlayAnimationType, false);
  LatestTrackEntry.OnComplete(this, &SpineController::OnTrackEntryOnComplete);
  // Works on the entry set above, which CurrentEntry prefers to the others.
  ForceAnimationToLastFrame();
}

SkeletonEntry SpineController::CurrentEntry() const {
  // The requested clip comes first, then the idle clip, then the one without callbacks; the result
  // is empty if none is set.
  return LatestTrackEntry ? LatestTrackEntry : IdleLoopTrackEntry ? IdleLoopTrackEntry : BasicAnimationTrackEntry;
}

void SpineController::ForceAnimationToLastFrame() {
  // Advances by the whole length, so it expects a clip that has just started: from 0, a clip of
  // 1.2 seconds lands at 1.2.
  if (const SkeletonEntry entry = CurrentEntry()) Advance(entry.EndTime());
}

void SpineController::SetAnimationsCurrentFrame(float time) {
  AnimationStartTween.Kill(true);
  // The time is added, not set: a clip at 0.5 seconds that gets 0.2 moves to 0.7. Without an entry
  // nothing moves.
  if (CurrentEntry()) Advance(time);
}

float SpineController::GetAnimationsCurrentFrame() const {
  const SkeletonEntry entry = CurrentEntry();
  return entry ? entry.Time() : 0;
}

void SpineController::OnSentBackToPool() {
  // Tells a completion that is still running its callback to stop there.
  ++_requests;
  // Delayed calls and listeners are stopped before the reset, so that none of them acts on a
  // skeleton that lies in the pool or serves another item.
  _endWithoutClip.Kill();
  AnimationStartTween.Kill();
  StopIdleAndClearEventListeners();
  if (SkeletonComponent) {
    SkeletonComponent->ClearTrack();
    SkeletonComponent->SetupPose();
    SetTimeScale(InitialTimeScale);
    SkeletonComponent->order = InitialSortingOrder;
    SkeletonComponent->sortingLayer = InitialSortingLayer;
    SkeletonComponent->maskMode = _initialSpriteMaskInteraction;
  }
  // Also releases whatever the callback has captured. It must not be called for the next user.
  AnimationCompletedCallBack = {};
  _currentItem = nullptr;
  _spinePlayAnimationType = None;
  _isPlayingTakeDamageAnimation = false;
  // Only the rotation is reset here; position and scale stay as they are.
  GetTransform().SetLocalRotation({});
}

void SpineController::SetTimeScale(float timeScale) {
  if (SkeletonComponent) SkeletonComponent->timeScale = timeScale;
}

Engine::Task<> SpineController::EnableVisualCoroutine() {
  co_await Engine::NextFrame();
  ShowSpineVisual();
}

void SpineController::ShowSpineVisual() {
  if (SkeletonComponent) SkeletonComponent->SetOn(true);
}
void SpineController::HideSpineVisual() {
  if (SkeletonComponent) SkeletonComponent->SetOn(false);
}

void SpineController::SetMaskInteraction(Engine::MaskMode maskMode) {
  if (SkeletonComponent) SkeletonComponent->maskMode = maskMode;
}

// Without a skeleton the order reads as 0, which is also a valid order.
int SpineController::GetSortingOrder() const { return SkeletonComponent ? SkeletonComponent->order : 0; }

void SpineController::SetSortingOrder(int sortingOrder) {
  if (SkeletonComponent) SkeletonComponent->order = sortingOrder;
}

void SpineController::SetSortingOrderWithGivenLayer(int sortingOrder, SortingLayerType layer) {
  // The cast relies on both enums giving the same layer the same number, so a change to one needs
  // the same change in the other.
  if (SkeletonComponent) SkeletonComponent->sortingLayer = static_cast<Engine::SortingLayer>(layer);
  SetSortingOrder(sortingOrder);
}

void SpineController::SetSortingLayerWithGivenInt(int layerCode) {
  if (SkeletonComponent) SkeletonComponent->GetObject().SetLayer(layerCode);
}
