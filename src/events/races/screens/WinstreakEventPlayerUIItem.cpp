/*
 * Moves the balloon of one lane: it flies to the height that stands for the score and bobs there
 * at rest. OnFrame and the tween both write the balloon's Y, and _isMoving keeps them apart.
 * UpdateItem stops the bobbing, so AnimateTo is to follow it and start the flight or release the
 * balloon.
 */
#include "events/races/screens/WinstreakEventPlayerUIItem.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/data/CurveOf.h"

ENGINE_COMPONENT(WinstreakEventPlayerUIItem);

// A random phase keeps the balloons from bobbing in step.
void WinstreakEventPlayerUIItem::OnEnabled() { _idleAnimTimer = Engine::VisualRandom().Range(0.0f, 1.0f); }

void WinstreakEventPlayerUIItem::OnDisabled() { moveTween.Kill(true); }

void WinstreakEventPlayerUIItem::OnFrame() {
  if (_isMoving) return;
  _idleAnimTimer += Time::Delta() * idleAnimSpeed;
  // Subtracting keeps the remainder, so 1.03 goes on at 0.03 and the rhythm does not stumble.
  if (_idleAnimTimer >= 1) _idleAnimTimer -= 1;
  balloon->GetRect().SetAnchoredY(idleAnimCurve.At(_idleAnimTimer) * idleAnimDistance + _targetAnchoredPosY);
}

void WinstreakEventPlayerUIItem::ArrangeLook() {
  playerBgImage->SetActive(IsPlayer);
  balloonImage->sprite = IsPlayer ? playerBalloonSprite : defaultBalloonSprite;
}

void WinstreakEventPlayerUIItem::UpdateItem(const std::string& username, int score, int rank) {
  ARacePlayerUIItem::UpdateItem(username, score, rank);
  _isMoving = true;  // until the next animation
}

void WinstreakEventPlayerUIItem::AnimateTo(int target) {
  if (!GetObject().IsSetActive()) return;
  constexpr float flightBeyondTarget = 450;
  // Without the test for a positive target, a score of 0 would win against a target of 0.
  const bool hasWon = target > 0 && Score == target && HasBadge();
  const float way = balloonMaxHeight - balloonMinHeight;
  const float part = target > 0 ? static_cast<float>(Score) / static_cast<float>(target) : 0;
  // With heights from 100 to 500, a score of 5 out of 10 gives 300, and the winner at 10 gets 500
  // + 450 = 950.
  _targetAnchoredPosY = balloonMinHeight + way * std::clamp(part, 0.0f, 1.0f) + (hasWon ? flightBeyondTarget : 0);
  moveTween.Kill();
  const float distance = std::abs(_targetAnchoredPosY - balloon->GetRect().AnchoredY());
  // A way shorter than the bobbing needs no flight.
  _isMoving = distance >= idleAnimDistance;
  if (!_isMoving) return;
  _idleAnimTimer = 0;
  // Half a lane at a speed of 0.5 takes one second, and the winner needs 0.66 of that.
  moveTween = Engine::Tweens::AnchorY(balloon->GetRect(), _targetAnchoredPosY,
                                      distance / way / balloonSpeed * (hasWon ? 0.66f : 1))
                  .SetDelay(0.2f)
                  .OnComplete(this, [this] { _isMoving = false; });
}

void WinstreakEventPlayerUIItem::ResetItem() {
  ARacePlayerUIItem::ResetItem();
  _isMoving = false;
  _targetAnchoredPosY = balloonMinHeight;
  balloon->GetRect().SetAnchoredY(balloonMinHeight);
}
