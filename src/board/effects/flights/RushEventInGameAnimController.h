#pragma once
#include "board/pool/APoolable.h"
#include "engine/text/WorldLabel.h"
#include "engine/tween/Tween.h"

// Shows the hit count above a firing colour blaster during the rush event.
class RushEventInGameAnimController : public APoolable {
 public:
  // Set by its template.
  Ref<Object> containerTransform, visualSpriteTransform;
  Ref<Engine::WorldLabel> text;

  void InitAnim(Vec3 worldPosition, int amount);
  void IncreaseAmountText();
  void StopAnim();  // the exit waits for the entry animation to end

  void OnCreated() override;
  void OnDisabled() override { _stopper.Stop(); }
  void OnSentBackToPool() override;

 private:
  static constexpr Vec3 _initialYOffset{0, 0.55f, 0};
  static constexpr float _initialScale = 0.5f;
  static constexpr Vec3 _shakeVector{0.0215f, 0.0215f, 0};

  void ShowAmount() { text->text = Format("+{}", _amount); }
  void PlayInitial();
  void PlayFinal();
  void Leave();
  void GoBack();

  Vec3 _initialTextScale, _initialSpriteScale;
  Engine::Sequence _initialAnimSequence, _finalAnimSequence;  // built once per level and then replayed
  Engine::Routine _stopper;
  int _amount = 0;
  float _beginAnimTotalDuration = 0;  // seconds left of the entry animation

  BOOST_DESCRIBE_CLASS(RushEventInGameAnimController, (APoolable), (containerTransform, visualSpriteTransform, text),
                       (), ())
};
