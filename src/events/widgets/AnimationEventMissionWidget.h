/*
 * Ties an icon, an amount label and a set of flags together: the label and the flags share one
 * opacity, while counting affects the label alone.
 */
#pragma once
#include <vector>

#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"
#include "foundation/enums/RewardTypes.h"

// The icon of a mission with an amount that can count up.
class AnimationEventMissionWidget : public Component {
 public:
  Ref<Engine::Image> iconImage;
  std::vector<Ref<Engine::Image>> bottomFlags;
  Ref<Engine::Label> amountText;

  void SetData(Game::EventSystem::ProgressiveEvent::EventMissionType missionType, int amount);
  void TweenAmountText(int fromAmount, int toAmount);
  // Jumps to `from` at once, then fades to `val`; both are clamped to 0..1.
  void FadeBottomArea(float val, float from, Engine::Ease ease, float duration);
  void SetFadeBottomArea(float val);

  void OnDisabled() override { _fadeSequence.Kill(); }

 private:
  void ShowAmount(int amount);

  // Each is killed before it is replaced.
  Engine::Sequence _fadeSequence, _amountSequence;
  // Bytes scaled to 0..1, so 186 becomes about 0.73.
  Color _doublingColor{186 / 255.0f, 161 / 255.0f, 47 / 255.0f, 1};

  BOOST_DESCRIBE_CLASS(AnimationEventMissionWidget, (Component), (iconImage, bottomFlags, amountText), (), ())
};
