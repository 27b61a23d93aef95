/*
 * Plays one message at a time as a single tween sequence: the panel grows, floats to its target,
 * stays and fades. ShowInfoMessage restarts that sequence, MakeRoom swaps it for a shorter one,
 * and both lead to End. End switches the object off and then shows the message that was left
 * waiting, if there is one.
 */
#include "ui/framework/InfoDialog.h"

#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/frame/Time.h"

ENGINE_COMPONENT(InfoDialog);

namespace Tweens = Engine::Tweens;

void InfoDialog::ShowInfoMessage(const std::string& message) {
  // A different text in the same frame goes to _next, where a third would replace the second. The
  // same text again is dropped.
  if (GetObject().IsActive() && _shownInFrame == Engine::Time::Frame()) {
    if (message != _message) _next = message;
    return;
  }
  _message = message;
  _shownInFrame = Engine::Time::Frame();
  _shownAt = Engine::Time::Now();
  for (const auto& label : {infoMessageTextOuter, infoMessageTextInner})
    if (label) label->text = message;
  _tween.Kill();
  Engine::RectTransform& rect = GetObject().GetRect();
  rect.SetAnchoredPosition(targetPosition + initialOffset);
  rect.SetLocalScale(0);
  infoMessagePanel->alpha = 1;
  GetObject().SetActive(true);
  _tween = Tweens::NewSequence()
               .Append(Tweens::Scale(GetObject(), 1, scaleDuration).SetEase(Engine::Ease::Linear))
               .Append(Tweens::Anchor(rect, targetPosition, animationDuration).SetEase(Engine::Ease::OutSine))
               .AppendInterval(stayDuration)
               .Append(Tweens::Fade(*infoMessagePanel, 0, fadeDuration));
  _tween.OnComplete(this, &InfoDialog::End);
}

void InfoDialog::MakeRoom() {
  if (!GetObject().IsActive()) return;
  _tween.Kill();
  GetObject().GetRect().SetLocalScale(1);
  // With a readingDuration of 1.5, a window that opens 0.4 s after the message leaves 1.1 s. After
  // 2 s the result would be negative, so it is held at 0.
  const float rest = std::max(0.0f, readingDuration - static_cast<float>(Engine::Time::Now() - _shownAt));
  _tween = Tweens::NewSequence()
               .Append(Tweens::Anchor(GetObject().GetRect(), targetPosition, rest).SetEase(Engine::Ease::OutSine))
               .Append(Tweens::Fade(*infoMessagePanel, 0, scaleDuration));
  _tween.OnComplete(this, &InfoDialog::End);
}

void InfoDialog::End() {
  GetObject().SetActive(false);
  // The object is inactive by now, so ShowInfoMessage starts the waiting text instead of queueing
  // it again.
  if (const std::string next = std::exchange(_next, {}); !next.empty()) ShowInfoMessage(next);
}
