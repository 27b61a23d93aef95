/*
 * Plays the life of a floating icon as one tween sequence: it pops up and fades in, waits, squats,
 * jumps along a path and reports its landing. Each public play method first calls BeginSequence,
 * which replaces the running sequence, and then appends the fade-in, the jump or both to
 * _rewardSequence. OnCreated must have run before, because the later steps build on the resting
 * look that it stores. ResetItem returns to that look and to the first parent, so the icon can be
 * used again.
 */
#include "meta/rewards/items/FloatingRewardItem.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "guidance/audio/AudioManager.h"

ENGINE_COMPONENT(FloatingRewardItem);

void FloatingRewardItem::OnCreated() {
  _cachedParent = GetObject().Parent();
  const Engine::RectTransform& icon = imageComponent->GetRect();
  _originalImageAnchoredPosition = icon.AnchoredPosition();
  _originalImageLocalScale = icon.LocalScale();
  _originalImageSizeDelta = icon.SizeDelta();
  _originalImagePivot = icon.Pivot();
  _originalImageColor = imageComponent->color;
}

// A jumping icon is squashed and stretched from its bottom edge.
void FloatingRewardItem::ToggleImagePivot(bool isJumping) {
  // With the pivot at the bottom the icon would shift up by half its height, so its position is
  // lowered by the same amount. A centred icon 80 high moves down by 40 and looks unmoved.
  Engine::RectTransform& icon = imageComponent->GetRect();
  icon.SetPivot(isJumping ? Vec2(0.5f, 0) : _originalImagePivot);
  icon.SetAnchoredPosition(_originalImageAnchoredPosition - Vec2(0, isJumping ? _originalImageSizeDelta.y / 2 : 0));
}

// Killing the former sequence first keeps two sequences from driving the same icon.
void FloatingRewardItem::BeginSequence(Object& parent, Engine::TweenKey id) {
  GetObject().SetParent(&parent);
  _rewardSequence.Kill();
  _rewardSequence = Engine::Tweens::NewSequence().SetId(id);
}

void FloatingRewardItem::AppendFadeIn(Vec2 start, bool isFirstItem) {
  Object& icon = imageComponent->GetObject();
  GetTransform().SetLocalPosition(start);
  // The item stays at this scale through the jump, until ResetItem sets it back to 1. The pop
  // itself scales only the icon.
  GetTransform().SetLocalScale(0.75f);
  icon.GetTransform().SetLocalScale(initialScale);
  imageComponent->color = _originalImageColor.WithAlpha(0);
  GetObject().SetActive(true);
  if (isFirstItem) _rewardSequence.AppendCall(this, [] { AudioManager::Play(Game::Audio::AudioEnum::FloatingFadeIn); });
  // The two scales and the wait run one after the other, while the fade is inserted at 0 and runs
  // beside them. It therefore doesn't lengthen the sequence unless it outlasts them.
  _rewardSequence
      .Append(
          Engine::Tweens::Scale(icon, _originalImageLocalScale + scaleUpOffset, scaleUpDuration).SetEase(scaleUpEase))
      .Append(Engine::Tweens::Scale(icon, _originalImageLocalScale, scaleUpDuration).SetEase(scaleUpEase))
      .AppendInterval(spawnWaitInterval)
      .Insert(0, Engine::Tweens::Fade(*imageComponent, _originalImageColor.a, fadeInDuration));
}

void FloatingRewardItem::AppendJump(std::vector<Vec3> path, Game::Audio::AudioEnum sound, const Done& onComplete) {
  namespace Tweens = Engine::Tweens;
  Object& icon = imageComponent->GetObject();
  const Vec3 rest = _originalImageLocalScale;
  // Each half takes half of the path's time, so the icon is back at its resting scale on landing.
  // A path of 0.6 s gives 0.3 s of stretching and 0.3 s of returning.
  const Engine::Sequence stretch =
      Tweens::NewSequence()
          .Append(Tweens::Scale(icon, rest + jumpStretchOffset, pathMoveDuration / 2).SetEase(jumpStretchEase))
          .Append(Tweens::Scale(icon, rest, pathMoveDuration / 2).SetEase(jumpStretchEase));
  _rewardSequence
      .AppendCall(this,
                  [this] {
                    ToggleImagePivot(true);
                    AudioManager::Play(Game::Audio::AudioEnum::FloatingJump);
                  })
      .Append(Tweens::Scale(icon, rest + jumpSquatOffset, jumpSquatDuration).SetEase(jumpSquatEase))
      .Append(stretch)
      .Join(Tweens::PathLocal(GetObject(), std::move(path), pathMoveDuration, Engine::PathShape::Smooth, pathResolution)
                .SetEase(pathEase))
      .OnComplete(this, [this, sound, onComplete] {
        // The pivot is restored before onComplete, which comes last so that the owner may reset or
        // reuse the item there.
        ToggleImagePivot(false);
        AudioManager::Play(sound);
        onComplete(*this);
      });
}

void FloatingRewardItem::PlayTween(Vec2 start, Vec2 peak, Vec2 target, Game::Audio::AudioEnum sound, bool isFirstItem,
                                   Object& parent, Engine::TweenKey id, const Done& onComplete) {
  BeginSequence(parent, id);
  AppendFadeIn(start, isFirstItem);
  AppendJump({peak, target}, sound, onComplete);
}

void FloatingRewardItem::PlayFadeInTween(Vec2 start, bool isFirstItem, Object& parent, Engine::TweenKey id,
                                         const Action<>& onComplete) {
  BeginSequence(parent, id);
  AppendFadeIn(start, isFirstItem);
  _rewardSequence.OnComplete(onComplete);
}

void FloatingRewardItem::PlayJumpTween(Vec2 start, Vec2 peak, Vec2 target, Game::Audio::AudioEnum sound, Object& parent,
                                       Engine::TweenKey id, const Done& onComplete) {
  BeginSequence(parent, id);
  // A path begins where the item stands.
  std::vector<Vec3> path{peak, target};
  // Measured after the change of parent, since start is a point in the new one. An item at (0, 0)
  // with a start of (0, 5) passes through start first; within one unit the extra point is left
  // out.
  if (Distance(Vec2(GetTransform().LocalPosition()), start) > 1) path.insert(path.begin(), start);
  AppendJump(std::move(path), sound, onComplete);
}

void FloatingRewardItem::ResetItem() {
  // A sequence that still ran would overwrite the values restored below.
  _rewardSequence.Kill();
  ToggleImagePivot(false);
  imageComponent->GetRect().SetSizeDelta(_originalImageSizeDelta);
  imageComponent->GetTransform().SetLocalScale(_originalImageLocalScale);
  imageComponent->color = _originalImageColor;
  GetObject().SetParent(_cachedParent.Get(), false);
  GetTransform().SetLocalPosition({});
  GetTransform().SetLocalAngle(0);
  GetTransform().SetLocalScale(1);
  GetObject().SetActive(false);
}
