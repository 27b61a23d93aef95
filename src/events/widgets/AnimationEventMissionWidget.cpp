/*
 * Shows a mission icon with an amount and animates both parts of its lower area. Setting the data
 * puts the label and flags at full opacity; later calls either count the label up or fade it
 * together with the flags. The two animations run in separate sequences, so starting one does not
 * stop the other.
 */
#include "events/widgets/AnimationEventMissionWidget.h"

#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/tween/Tweens.h"
#include "meta/rewards/RewardSpriteManager.h"

ENGINE_COMPONENT(AnimationEventMissionWidget);

void AnimationEventMissionWidget::SetData(Game::EventSystem::ProgressiveEvent::EventMissionType missionType,
                                          int amount) {
  iconImage->sprite = RewardSpriteManager::GetMissionSprite(static_cast<int>(missionType));
  ShowAmount(amount);
  // A widget that was faded out earlier becomes visible again when it gets new data.
  SetFadeBottomArea(1);
}

void AnimationEventMissionWidget::ShowAmount(int amount) { amountText->text = Format("{0}", amount); }

void AnimationEventMissionWidget::TweenAmountText(int fromAmount, int toAmount) {
  namespace Tweens = Engine::Tweens;
  Object& text = amountText->GetObject();
  const Vec3 scale = text.GetTransform().LocalScale();
  const Color color = amountText->color;
  _amountSequence.Kill();
  _amountSequence = Tweens::NewSequence();
  // The count lasts longest, 0.5 s. The label grows to 1.4 times its size by 0.15 s and settles at
  // 1.15 times by 0.45 s, so completion still has to put back the captured scale and color.
  _amountSequence
      .Insert(
          0, Tweens::To(
                 this, [fromAmount] { return fromAmount; }, [this](int amount) { ShowAmount(amount); }, toAmount, 0.5f))
      .Insert(0, Tweens::Tint(*amountText, _doublingColor, 0.4f))
      .Insert(0, Tweens::Scale(text, scale * 1.4f, 0.15f).SetEase(Engine::Ease::OutBack))
      .Insert(0.15f, Tweens::Scale(text, scale * 1.15f, 0.3f).SetEase(Engine::Ease::OutBounce))
      .OnComplete(this, [this, scale, color] {
        amountText->GetTransform().SetLocalScale(scale);
        amountText->color = color;
      });
}

void AnimationEventMissionWidget::FadeBottomArea(float val, float from, Engine::Ease ease, float duration) {
  // This also kills the previous fade, so its sequence can be replaced below.
  SetFadeBottomArea(from);
  val = std::clamp(val, 0.0f, 1.0f);
  _fadeSequence = Engine::Tweens::NewSequence();
  _fadeSequence.Insert(0, Engine::Tweens::Fade(*amountText, val, duration).SetEase(ease));
  for (const Ref<Engine::Image>& flag : bottomFlags)
    _fadeSequence.Insert(0, Engine::Tweens::Fade(*flag, val, duration).SetEase(ease));
}

void AnimationEventMissionWidget::SetFadeBottomArea(float val) {
  // A fade still running would overwrite the opacity set here.
  _fadeSequence.Kill();
  val = std::clamp(val, 0.0f, 1.0f);
  amountText->color.a = val;
  for (const Ref<Engine::Image>& flag : bottomFlags) flag->color.a = val;
}
