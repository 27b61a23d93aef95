/*
 * Plays the entrance that all lose contents share: the mascot slides in, the speech bubble may
 * appear, and the content's own Show runs beside it. Initialize must come first, as it hands over
 * the host's mascot and bubble.
 */
#include "ui/level/lose/ALoseContent.h"

#include "engine/canvas/CanvasTweens.h"
#include "engine/tween/Ease.h"

namespace Tweens = Engine::Tweens;

void ALoseContent::Initialize(Object& mascotTransform, Object& mascotTargetPos, Engine::Label& alertText,
                              Engine::Image& textBubble) {
  _mascotTransform = mascotTransform;
  _mascotTargetPos = mascotTargetPos;
  AlertText = alertText;
  TextBubble = textBubble;
}

Engine::Tween ALoseContent::MoveMascotIn() {
  return Tweens::MoveLocal(_mascotTransform, _mascotTargetPos->GetTransform().LocalPosition(), 0.35f);
}

// The bubble ends up turned over, so its sprite is drawn mirrored and the text is not its child.
Engine::Sequence ALoseContent::FadeTextBubble(const std::string& targetText, float duration) {
  // The start pose is set at once, but the alpha is not. The host must have set it to 0 for the
  // fade to be seen.
  Object& bubble = TextBubble->GetObject();
  AlertText->text = targetText;
  bubble.GetTransform().SetLocalScale(0.5f);
  bubble.GetTransform().SetLocalEuler({0, 0, 15});
  return Tweens::NewSequence()
      .Append(Tweens::Fade(*TextBubble, 1, duration))
      .Join(Tweens::Fade(*AlertText, 1, duration))
      .Join(Tweens::Scale(bubble, 1, duration).SetEase(Engine::Ease::OutBack))
      .Join(Tweens::RotateLocal(bubble, {0, -180, 0}, duration).SetEase(Engine::Ease::OutBack));
}

// Both old tweens are killed first, or they would go on moving the same objects. Join starts with
// the last appended tween, so with a text the content starts at 0.35 seconds, beside the bubble,
// and without one at 0, beside the mascot.
Engine::Sequence ALoseContent::Present(int count, const std::string& bubbleText) {
  _showSequence.Kill();
  _idleTween.Kill();
  GetObject().SetActive(true);
  _showSequence = Tweens::NewSequence().Append(MoveMascotIn());
  if (!bubbleText.empty()) _showSequence.Append(FadeTextBubble(bubbleText, 0.3f));
  return _showSequence.Join(Show(count));
}

Engine::Tween ALoseContent::PopIn(Object& object, float duration) {
  object.GetTransform().SetLocalScale(0);
  return Tweens::Scale(object, 1, duration).SetEase(Engine::Ease::OutBack);
}

// Also stops the endless idle tween, which would not end by itself.
void ALoseContent::Hide() {
  _showSequence.Kill();
  _idleTween.Kill();
  GetObject().SetActive(false);
}
