#pragma once
#include "board/pool/APoolable.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/text/WorldLabel.h"
#include "engine/tween/Tween.h"

// Shows the points of an event where they are earned: "+3" rises and fades.
class ProgressiveEventInGameAnimController : public APoolable {
 public:
  // Set by its template.
  Ref<Object> containerTransform;
  Ref<Engine::SpriteRenderer> visualSprite, outline;
  Ref<Engine::WorldLabel> text;

  void InitAnim(Vec3 worldPosition, const Engine::Sprite& sprite, int amount, bool shouldRotate);
  void OnSentBackToPool() override;

 private:
  static constexpr Vec3 _rotatedAngle{0, 0, 45};
  static constexpr Vec3 _initialYOffset{0, 0.2f, 0};
  static constexpr Color _fullAlphaColor{243 / 255.0f, 233 / 255.0f, 194 / 255.0f, 1};

  void BuildSequence();

  Engine::Sequence _animSequence;  // built once per level and then replayed

  BOOST_DESCRIBE_CLASS(ProgressiveEventInGameAnimController, (APoolable),
                       (containerTransform, visualSprite, outline, text), (), ())
};
