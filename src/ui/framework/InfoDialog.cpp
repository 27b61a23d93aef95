#include "ui/framework/InfoDialog.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/frame/Time.h"

ENGINE_COMPONENT(InfoDialog);

namespace Tweens = Engine::Tweens;

void InfoDialog::ShowInfoMessage(const std::string& message) {
  if (GetObject().IsActive() && _shownInFrame == Engine::Time::Frame()) {
    if (message != _message) _next = message;
    return;
  }
  _message = message;
  _shownInFrame = Engine::Time::Frame();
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
  _tween.OnComplete(this, [this] {
    GetObject().SetActive(false);
    if (const std::string next = std::exchange(_next, {}); !next.empty()) ShowInfoMessage(next);
  });
}
