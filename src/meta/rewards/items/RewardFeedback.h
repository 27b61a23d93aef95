#pragma once
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// The haptic of a reward that has landed.
void PlayRewardLandingHaptic();

// Punches the scale of the object that a reward lands on. The scale is restored however the punch ends.
class ScalePunch {
 public:
  void Play(Object* target, Vec3 restingScale, float amount, float duration, int vibrato, float elasticity = 1);
  void Stop() { _tween.Kill(); }

 private:
  Engine::Tween _tween;
};

// A "+N" text that counts up, rises and fades. All operations do nothing without a label.
class RewardAmountLabel {
 public:
  void Bind(const Ref<Engine::Label>& label);  // remembers how the label looks at rest

  void CountAndRise(int from, int to, float countDuration, float riseAt);
  void CountAndStay(int from, int to, float countDuration);
  void CountDoubledAndRise(int from, int to, float countDuration);  // grows and turns green
  void FadeOut(float duration);
  void Hide();

 private:
  void Start(int amount);
  void Restore();
  Engine::Tween Count(int to, float duration);
  void AddRise(float at);

  Ref<Engine::Label> _label;
  Vec3 _position, _scale;
  Color _color;
  int _shown = 0;
  Engine::Sequence _sequence;
};
