/*
 * Gives feedback when a reward lands: a haptic, a punch of the target's scale and a "+N" label
 * that counts. The label keeps its resting look from Bind(), and each new count starts by killing
 * the running sequence and restoring that look, so interrupted animations do not add up. The
 * private helpers expect a label; the public methods check for it first.
 */
#include "meta/rewards/items/RewardFeedback.h"

#include "engine/canvas/CanvasTweens.h"
#include "guidance/haptics/HapticManager.h"

namespace {
// Also added to `riseAt`, which therefore counts from the moment the label appears.
constexpr float AmountLabelDelay = 0.15f;
}  // namespace

void PlayRewardLandingHaptic() { HapticManager::PlayEmphasisHaptic(0.2704f, 0.3181f); }

// The resting scale comes from the caller because the target may be in the middle of an earlier
// punch. That punch is stopped first, even when the new target is null.
void ScalePunch::Play(Object* target, Vec3 restingScale, float amount, float duration, int vibrato, float elasticity) {
  Stop();
  if (!target) return;
  const auto restore = [target, restingScale] { target->GetTransform().SetLocalScale(restingScale); };
  restore();
  _tween = Engine::Tweens::PunchScale(target, {amount, amount, amount}, duration, vibrato, elasticity)
               .OnKill(target, restore);
}

// Call this while the label is at rest, since whatever it looks like now is what Restore() brings
// back.
void RewardAmountLabel::Bind(const Ref<Engine::Label>& label) {
  _label = label;
  if (!_label) return;
  _position = _label->GetTransform().LocalPosition();
  _scale = _label->GetTransform().LocalScale();
  _color = _label->color;
}

void RewardAmountLabel::Restore() {
  _sequence.Kill();
  _label->GetTransform().SetLocalPosition(_position);
  _label->GetTransform().SetLocalScale(_scale);
  _label->color = _color;
}

void RewardAmountLabel::Hide() {
  if (!_label) return;
  Restore();
  _label->GetObject().SetActive(false);
}

void RewardAmountLabel::Start(int amount) {
  Restore();
  _shown = amount;
  _label->text = Format("+{0}", amount);
  _label->GetObject().SetActive(true);
  _sequence = Engine::Tweens::NewSequence();
}

// Counts from `_shown`, which Start() must have set, and keeps it in step with the text.
Engine::Tween RewardAmountLabel::Count(int to, float duration) {
  const auto show = [this](int amount) { _label->text = Format("+{0}", _shown = amount); };
  return Engine::Tweens::To(
      _label.Get(), [this] { return _shown; }, show, to, duration);
}

void RewardAmountLabel::AddRise(float at) {
  constexpr float duration = 0.85f;
  _sequence.Insert(at, Engine::Tweens::MoveLocalY(_label->GetObject(), _position.y + 20, duration))
      .Insert(at, Engine::Tweens::Fade(*_label, 0, duration))
      .OnComplete(_label.Get(), [this] { Hide(); });
}

void RewardAmountLabel::CountAndStay(int from, int to, float countDuration) {
  if (!_label) return;
  Start(from);
  _label->SetAlpha(0);
  _sequence.Insert(AmountLabelDelay, Engine::Tweens::Fade(*_label, 1, 0.05f))
      .Insert(AmountLabelDelay, Count(to, countDuration))
      .Insert(AmountLabelDelay + 0.15f, Engine::Tweens::PunchScale(_label->GetObject(), {0.5f, 0.5f, 0.5f}, 0.3f, 2));
}

// With `riseAt` 1 the label rises at 1.15 s and is hidden 0.85 s later, at 2 s.
void RewardAmountLabel::CountAndRise(int from, int to, float countDuration, float riseAt) {
  CountAndStay(from, to, countDuration);
  if (_label) AddRise(AmountLabelDelay + riseAt);
}

void RewardAmountLabel::CountDoubledAndRise(int from, int to, float countDuration) {
  if (!_label) return;
  Start(from);
  Object& text = _label->GetObject();
  _sequence.Insert(0, Count(to, countDuration))
      .Insert(0, Engine::Tweens::Tint(*_label, {0, 1, 0, 1}, countDuration))
      .Insert(0, Engine::Tweens::Scale(text, _scale * 1.4f, 0.15f).SetEase(Engine::Ease::OutBack))
      .Insert(0.15f, Engine::Tweens::Scale(text, _scale * 1.15f, 0.3f).SetEase(Engine::Ease::OutBounce));
  // The growth ends at 0.45 s, so a count of 0.3 s rises at 0.6 s and one of 1 s at 1.15 s. The
  // rise thus never overlaps the tint or the scaling.
  AddRise(std::max(countDuration, 0.45f) + 0.15f);
}

void RewardAmountLabel::FadeOut(float duration) {
  if (!_label) return;
  // The look is not restored here, so the fade starts from what is on the screen; Hide() restores
  // it at the end.
  _sequence.Kill();
  _sequence =
      Engine::Tweens::NewSequence().Append(Engine::Tweens::Fade(*_label, 0, duration)).OnComplete(_label.Get(), [this] {
        Hide();
      });
}
