/*
 * Declares an icon whose appearance and jump are tuned by the public fields and driven by one
 * private sequence. The play methods share that sequence, so starting one ends the other. The
 * private _original values hold the resting look, against which the scale offsets are measured.
 */
#pragma once
#include "engine/canvas/Image.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"
#include "foundation/enums/AudioEnum.h"

// A small event icon that pops up beside an event button and jumps into it. Points are local positions in `parent`,
// and every tween carries `id`, so that the owner can kill them together.
class FloatingRewardItem : public Component {
 public:
  using Done = Action<FloatingRewardItem&>;

  Ref<Engine::Image> imageComponent;
  // Also the length of the stretch, which runs beside the path.
  float pathMoveDuration = 0;
  int pathResolution = 10;
  Engine::Ease pathEase;
  // initialScale is the icon's scale itself, while scaleUpOffset is added to its resting scale.
  Vec3 initialScale, scaleUpOffset;
  // scaleUpDuration is spent twice, growing and shrinking back. With 0.2 for it and 0.5 for the
  // wait, a jump begins after 0.9.
  float fadeInDuration = 0, scaleUpDuration = 0, spawnWaitInterval = 0;
  Engine::Ease scaleUpEase;
  Vec3 jumpSquatOffset, jumpStretchOffset;
  float jumpSquatDuration = 0;
  Engine::Ease jumpSquatEase, jumpStretchEase;

  void ConfigureItem(const Engine::Sprite& sprite) { imageComponent->sprite = sprite; }
  void PlayTween(Vec2 start, Vec2 peak, Vec2 target, Game::Audio::AudioEnum sound, bool isFirstItem, Object& parent,
                 Engine::TweenKey id, const Done& onComplete);
  // The two halves of PlayTween.
  void PlayFadeInTween(Vec2 start, bool isFirstItem, Object& parent, Engine::TweenKey id, const Action<>& onComplete);
  // Expects an item that is already visible, as after PlayFadeInTween, for it neither activates
  // the item nor restores its alpha.
  void PlayJumpTween(Vec2 start, Vec2 peak, Vec2 target, Game::Audio::AudioEnum sound, Object& parent,
                     Engine::TweenKey id, const Done& onComplete);
  void ResetItem();

  void OnCreated() override;

 private:
  void BeginSequence(Object& parent, Engine::TweenKey id);
  void AppendFadeIn(Vec2 start, bool isFirstItem);
  void AppendJump(std::vector<Vec3> path, Game::Audio::AudioEnum sound, const Done& onComplete);
  void ToggleImagePivot(bool isJumping);

  Engine::Sequence _rewardSequence;
  // The parent at creation, to which ResetItem returns the item.
  Ref<Object> _cachedParent;
  Vec2 _originalImageAnchoredPosition, _originalImageSizeDelta, _originalImagePivot;
  Vec3 _originalImageLocalScale;
  Color _originalImageColor;

  BOOST_DESCRIBE_CLASS(FloatingRewardItem, (Component),
                       (imageComponent, pathMoveDuration, pathResolution, pathEase, initialScale, scaleUpOffset,
                        fadeInDuration, scaleUpDuration, spawnWaitInterval, scaleUpEase, jumpSquatOffset,
                        jumpStretchOffset, jumpSquatDuration, jumpSquatEase, jumpStretchEase),
                       (), ())
};
