/*
 * Plays a looping hand that presses, follows a path and fades out, while a virtual link on the
 * board follows it. One tween sequence drives both: a timed call starts the link, path updates
 * move its input position, and a call before the fade ends it. While the board takes real input,
 * the link is neither started nor moved, though the hand goes on. The loop has no end of its own,
 * so Stop must be called to end the hand and the link.
 */
#include "guidance/tutorials/screens/TutorialHand.h"

#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "guidance/tutorials/TutorialManager.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(TutorialHand);

namespace {
// The diagonal time is the straight one times the square root of 2, so the hand keeps about the
// same speed in both directions.
constexpr float StraightStepDuration = 0.25f, DiagonalStepDuration = 0.3535f;
constexpr float HandFadeDuration = 0.2f, HandPressDuration = 0.425f, PressedHandScale = 0.75f;
constexpr float HandPressStart = HandFadeDuration + 0.25f;
// Comes to 0.75 s, while the press runs from 0.45 s to 0.875 s. The link thus begins before the
// hand sets off at 1.15 s.
constexpr float VirtualLinkStart = HandPressStart + 0.3f;
constexpr float SameCoordinate = 1e-3f;
}  // namespace

float TutorialHand::GetMoveDuration(const std::vector<Vec3>& uiPositions) {
  float duration = 0;
  // A single position gives 0. One straight and one diagonal step give 0.25 + 0.3535 = 0.6035 s.
  for (std::size_t i = 1; i < uiPositions.size(); ++i) {
    const Vec3 step = uiPositions[i] - uiPositions[i - 1];
    const bool isDiagonal = std::abs(step.x) > SameCoordinate && std::abs(step.y) > SameCoordinate;
    duration += isDiagonal ? DiagonalStepDuration : StraightStepDuration;
  }
  return duration;
}

void TutorialHand::PlayHandAnimation(const std::vector<Vec3>& uiPositions) {
  namespace Tweens = Engine::Tweens;
  using Engine::Ease;
  Stop();
  // The list must hold at least one position.
  const Vec3 start = uiPositions.front();
  ResetHand(start);
  Object& hand = handImage->GetObject();
  _tutorialSequence = Tweens::NewSequence()
                          .Append(Tweens::Fade(*handImage, 1, HandFadeDuration).SetEase(Ease::OutSine))
                          .AppendInterval(HandPressStart - HandFadeDuration)
                          .Append(Tweens::Scale(hand, PressedHandScale, HandPressDuration).SetEase(Ease::OutSine))
                          .InsertCall(VirtualLinkStart, this, &TutorialHand::StartVirtualLink)
                          .AppendInterval(0.275f);
  // The hand already stands on the first position, so the path starts with the second. With just
  // one position it only presses.
  if (uiPositions.size() > 1)
    _tutorialSequence.Append(
        Tweens::Path(hand, {uiPositions.begin() + 1, uiPositions.end()}, GetMoveDuration(uiPositions))
            .SetEase(ConstantsManager::ParticleConstants().tutorialHandMoveEase)
            .OnUpdate(this, &TutorialHand::MoveVirtualLink));
  // The hand returns to the start after it has faded out, so the jump is not seen.
  _tutorialSequence.AppendInterval(0.12f)
      .Append(Tweens::Scale(hand, 1, HandPressDuration).SetEase(Ease::InSine))
      .AppendInterval(0.225f)
      .AppendCall(this, [] { FinishVirtualLink(); })
      .Append(Tweens::Fade(*handImage, 0, HandFadeDuration).SetEase(Ease::InSine))
      .AppendCall(this, [this, start] { ResetHand(start); })
      .AppendInterval(1)
      .SetLoops(-1);
}

void TutorialHand::Stop() {
  if (!_tutorialSequence) return;
  _tutorialSequence.Kill();
  FinishVirtualLink();
}

void TutorialHand::ResetHand(Vec3 uiPosition) const {
  handImage->color = Color::White.WithAlpha(0);
  handImage->GetTransform().SetLocalScale(1);
  handImage->GetTransform().SetPosition(uiPosition);
}

void TutorialHand::StartVirtualLink() const {
  BoardManager& board = *BoardManager::Instance();
  if (board.IsTakingBoardInput) return;
  board.SetIsVirtualTutorialLinkPlaying(true);
  // Sets the input position at once, since the path's updates begin only later.
  MoveVirtualLink();
}

void TutorialHand::MoveVirtualLink() const {
  BoardManager& board = *BoardManager::Instance();
  if (board.IsTakingBoardInput) return;
  const Vec2 screen = UIFrameHelper::GetWorldToScreenPointUICamera(handImage->GetTransform().Position());
  board.SetVirtualTutorialLinkInputPosition(UIFrameHelper::GetUIToWorldPosition(screen));
}

void TutorialHand::FinishVirtualLink() {
  const Ref<BoardManager>& board = BoardManager::Instance();
  if (!board) return;  // the scene is being unloaded
  // This test has to come before the flag is cleared below. It cancels only a link that the hand
  // was playing, not one that the player draws.
  if (board->IsVirtualTutorialLinkPlaying && !board->IsLinkStackEmpty() && TutorialManager::IsRunning())
    board->Finish.CancelLinkOnTutorial();
  board->SetIsVirtualTutorialLinkPlaying(false);
}
