/*
 * Shows a growing "+amount" label that enters, shakes until it is stopped, and then leaves and
 * returns to the pool. InitAnim starts the entry and a time limit; IncreaseAmountText changes the
 * number meanwhile; StopAnim leads through PlayFinal and Leave to GoBack. The remaining entry
 * time, counted down while the entry sequence updates, tells StopAnim how long to wait. Both
 * sequences are kept and replayed, so each use must first restore the scales they change.
 */
#include "board/effects/flights/RushEventInGameAnimController.h"

#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/delayed/DelayedCall.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(RushEventInGameAnimController);

using Engine::Ease;
using Game::Common::Utils::DelayedCall;
namespace Tweens = Engine::Tweens;

namespace {

constexpr float EntryDuration = 0.7f, LongestStay = 15, GoneAfter = 0.8f;

bool IsLevelEndSkipped() { return BoardManager::Instance() && BoardManager::Instance()->IsSkipActionTaken; }

}  // namespace

// Saves the template's scales before an animation changes them; InitAnim restores them and
// PlayFinal bases its pop on the text's scale.
void RushEventInGameAnimController::OnCreated() {
  _initialTextScale = text->GetTransform().LocalScale();
  _initialSpriteScale = visualSpriteTransform->GetTransform().LocalScale();
}

void RushEventInGameAnimController::InitAnim(Vec3 worldPosition, int amount) {
  GetTransform().SetPosition(UIFrameHelper::GetWorldToUIPosition(worldPosition + _initialYOffset));
  _amount = amount;
  ShowAmount();
  containerTransform->GetTransform().SetLocalPosition({});
  containerTransform->GetTransform().SetLocalScale(_initialScale);
  visualSpriteTransform->GetTransform().SetLocalScale(_initialSpriteScale);
  text->GetTransform().SetLocalScale(_initialTextScale);
  // Covers the two scaling steps, 0.4 + 0.3 s, but not the shake after them, which may be cut
  // short.
  _beginAnimTotalDuration = EntryDuration;
  PlayInitial();
  _stopper.Stop();
  // Ends the display after 15 s if nobody calls StopAnim before.
  _stopper = StartRoutine([this]() -> Engine::Task<> {
    co_await Engine::Seconds(LongestStay);
    StopAnim();
  });
}

void RushEventInGameAnimController::PlayInitial() {
  if (_initialAnimSequence) {
    _initialAnimSequence.Restart();
    return;
  }
  const auto scale = [this](float to, float seconds) { return Tweens::Scale(containerTransform, to, seconds); };
  const auto rise = [this](float to, float seconds) { return Tweens::MoveLocalY(containerTransform, to, seconds); };
  _initialAnimSequence = Tweens::NewSequence()
                             .Append(scale(1.15f, 0.4f))
                             .Join(rise(1.42f, 0.4f))
                             .Append(scale(1, 0.3f))
                             .Join(rise(1.28f, 0.3f))
                             .Append(Tweens::ShakePosition(containerTransform, _shakeVector, 12, 10, 45, false))
                             .OnUpdate(this, [this] { _beginAnimTotalDuration -= Time::Delta(); })
                             .OnKill(this, &RushEventInGameAnimController::GoBack)  // killed when the level ends
                             .SetId(LevelManager::LevelUniqueId)
                             .Keep();
}

void RushEventInGameAnimController::IncreaseAmountText() {
  ++_amount;
  ShowAmount();
}

// Stopped 0.3 s after the start, it waits the remaining 0.4 s before the exit. Once the shake has
// begun the remaining time is negative, so the shake is paused and the exit is scheduled with no
// delay.
void RushEventInGameAnimController::StopAnim() {
  if (!GetObject().IsActive()) return;
  _stopper.Stop();
  if (_beginAnimTotalDuration < 0) {
    _initialAnimSequence.Pause();
    _beginAnimTotalDuration = 0;
  }
  // When the player skips the level's end, the exit animation is left out.
  if (IsLevelEndSkipped()) return GoBack();
  DelayedCall(_beginAnimTotalDuration, Action<>(this, &RushEventInGameAnimController::PlayFinal),
              LevelManager::LevelUniqueId, false);
}

void RushEventInGameAnimController::PlayFinal() {
  // The instance may have gone back to the pool during the delay.
  if (!GetObject().IsActive()) return;
  // Both sequences scale the container, so the entry has to stand still before the exit plays.
  _initialAnimSequence.Pause();
  if (_finalAnimSequence) {
    _finalAnimSequence.Restart();
    return;
  }
  const auto shrink = [](const Ref<Object>& shrunk, float seconds) {
    return Tweens::Scale(shrunk, 0, seconds).SetEase(Ease::Linear);
  };
  Object& label = text->GetObject();
  // The container grows for 0.25 s, then the text pops and shrinks while the image shrinks. The
  // text ends last, 0.15 + 0.15 s after the pop starts, so the exit takes 0.55 s.
  _finalAnimSequence = Tweens::NewSequence()
                           .Append(Tweens::Scale(containerTransform, 1.2f, 0.25f))
                           .Append(Tweens::Scale(label, _initialTextScale * 1.12f, 0.12f).SetEase(Ease::Linear))
                           .Join(shrink(visualSpriteTransform, 0.25f))
                           .Join(shrink(label, 0.15f).SetDelay(0.15f))
                           .OnComplete(this, &RushEventInGameAnimController::Leave)
                           .SetId(LevelManager::LevelUniqueId)
                           .Keep();
}

void RushEventInGameAnimController::Leave() {
  if (IsLevelEndSkipped()) return GoBack();
  DelayedCall(GoneAfter, Action<>(this, &RushEventInGameAnimController::GoBack), LevelManager::LevelUniqueId);
}

// The kill callback, the delayed call and a skipped level end can all lead here, so the check
// keeps an instance from being returned twice.
void RushEventInGameAnimController::GoBack() {
  if (GetObject().IsActive()) PoolManager::ReturnToPool(*this);
}

void RushEventInGameAnimController::OnSentBackToPool() {
  // Rewound, not killed, because InitAnim and PlayFinal replay these sequences.
  _initialAnimSequence.Rewind();
  _finalAnimSequence.Rewind();
}
