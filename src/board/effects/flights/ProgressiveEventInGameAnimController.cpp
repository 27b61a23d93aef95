/*
 * Shows a "+amount" label with an event's sprite that pops up, rises, fades and returns itself to
 * the pool. InitAnim sets the contents and the starting pose, then builds the sequence or replays
 * the one already kept. OnSentBackToPool undoes the fades and the rotation, so the next use starts
 * from a full image.
 */
#include "board/effects/flights/ProgressiveEventInGameAnimController.h"

#include "board/level/LevelManager.h"
#include "board/pool/PoolManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/draw/DrawTweens.h"
#include "foundation/delayed/DelayedCall.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(ProgressiveEventInGameAnimController);

using Engine::Ease;
namespace Tweens = Engine::Tweens;

namespace {
constexpr float Height = 2.2f, ShownFor = 1.4f, FadeDelay = 0.55f, FadeDuration = 0.55f;
}

void ProgressiveEventInGameAnimController::InitAnim(Vec3 worldPosition, const Engine::Sprite& sprite, int amount,
                                                    bool shouldRotate) {
  GetTransform().SetPosition(UIFrameHelper::GetWorldToUIPosition(worldPosition + _initialYOffset));
  visualSprite->sprite = outline->sprite = sprite;
  text->text = Format("+{}", amount);
  if (shouldRotate)
    for (const auto& turned : {visualSprite, outline}) turned->GetTransform().SetLocalEuler(_rotatedAngle);
  // The position and scale are set before the sequence is built, because its tweens start from the
  // values they find.
  containerTransform->GetTransform().SetLocalPosition({});
  containerTransform->GetTransform().SetLocalScale(0);
  if (_animSequence)
    _animSequence.Restart();
  else
    BuildSequence();
  // The rise ends last, at 0.25 + 1.1 = 1.35 s, and the fades at 1.1 s, so 1.4 s lets everything
  // finish before the return.
  Game::Common::Utils::DelayedCall(ShownFor, Action<>(this, [this] { PoolManager::ReturnToPool(*this); }),
                                   LevelManager::LevelUniqueId);
}

void ProgressiveEventInGameAnimController::BuildSequence() {
  const auto fade = [](auto& drawn, Ease ease) {
    return Tweens::Fade(drawn, 0, FadeDuration).SetDelay(FadeDelay).SetEase(ease);
  };
  _animSequence = Tweens::NewSequence()
                      .Append(Tweens::Scale(containerTransform, 1, 0.4f).SetEase(Ease::Linear))
                      .Join(Tweens::MoveLocalY(containerTransform, Height, 1.1f).SetDelay(0.25f).SetEase(Ease::Linear))
                      .Join(fade(*visualSprite, Ease::Linear))
                      .Join(fade(*outline, Ease::OutCirc))
                      .Join(fade(*text, Ease::Linear))
                      .SetId(LevelManager::LevelUniqueId)
                      .Keep();
}

void ProgressiveEventInGameAnimController::OnSentBackToPool() {
  // Rewinds before setting the colours, so that these values stand whatever the rewind puts back.
  _animSequence.Rewind();
  visualSprite->color = text->color = _fullAlphaColor;
  outline->color = Color::Black;
  for (const auto& turned : {visualSprite, outline}) turned->GetTransform().SetLocalRotation({});
}
