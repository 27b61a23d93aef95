/*
 * Runs one lane of the level race: the zeppelin's flight, its idle bobbing and the claim button of
 * a racer who has finished. Flight and button move along x, the bobbing along y, so the tweens do
 * not disturb one another. AnimateTo turns the score into a position in the lane, and ResetItem
 * brings the lane back to its start so that it can be used again.
 */
#include "events/races/screens/LevelRaceEventPlayerUIItem.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/data/CurveOf.h"
#include "events/races/LevelRaceEventManager.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(LevelRaceEventPlayerUIItem);

namespace {

constexpr float NarrowestCanvas = 887;
constexpr float FlightBeyondFinish = 450;

}  // namespace

// The lane grows by as much as the canvas is wider than the narrowest one. A finish at 600 becomes
// 1000 - 887 + 600 = 713 on a canvas 1000 wide.
float LevelRaceEventPlayerUIItem::FinishX() const {
  return UIFrameHelper::GetUIFrameCanvasWidth() - NarrowestCanvas + zeppelinFinishPosX;
}

void LevelRaceEventPlayerUIItem::OnCreated() {
  ARacePlayerUIItem::OnCreated();
  claimButton->Clicked.Add(this, [this] { OnClaimButtonClicked.Raise(); });
  _zeppelinInitialLocalPosY = zeppelin->GetTransform().LocalPosition().y;
}

void LevelRaceEventPlayerUIItem::OnEnabled() {
  // The time for one direction, so a speed of 1 takes 3 seconds up and 3 down. The speed must not
  // be 0. The random starting moment keeps the lanes from bobbing in step.
  const float seconds = 3 / idleAnimSpeed;
  _idleTween = Engine::Tweens::MoveLocalY(zeppelin, _zeppelinInitialLocalPosY + idleAnimDistance, seconds)
                   .SetEase(idleAnimationCurve)
                   .SetLoops(-1, Engine::LoopType::Yoyo)
                   .GoTo(Engine::VisualRandom().Range(0.0f, seconds));
}

void LevelRaceEventPlayerUIItem::OnDisabled() {
  ARacePlayerUIItem::OnDisabled();
  _idleTween.Kill();
  _claimTween.Kill();
  // Only the height is restored, so the zeppelin keeps its progress. Otherwise the next idle tween
  // would start from a height in mid-swing and bob over a shorter distance.
  Vec3 position = zeppelin->GetTransform().LocalPosition();
  position.y = _zeppelinInitialLocalPosY;
  zeppelin->GetTransform().SetLocalPosition(position);
}

void LevelRaceEventPlayerUIItem::ArrangeLook() {
  frameImage->sprite = IsPlayer ? playerFrameSprite : defaultFrameSprite;
  scoreFrame->sprite = IsPlayer ? playerScoreFrame : defaultScoreFrame;
  zeppelinImage->sprite = IsPlayer ? playerZeppelinSprite : defaultZeppelinSprite;
  playerName->color = IsPlayer ? playerNameTextColor : defaultNameTextColor;
  playerScore->color = IsPlayer ? playerScoreColor : defaultScoreColor;
}

void LevelRaceEventPlayerUIItem::UpdateItem(const std::string& username, int score, int rank) {
  ARacePlayerUIItem::UpdateItem(username, score, rank);
  // Turns the rank into an index from 0 to 2; a rank of 0 gives 0 and a rank of 5 gives 2. Both
  // lists need three entries, as at() throws beyond the end.
  const std::size_t prize = std::clamp(rank, 1, 3) - 1;
  if (HasBadge()) badgeImage->sprite = badgeRankSprites.at(prize);
  if (score == LevelRaceEventManager::GetFinishScore()) claimButtonChests.at(prize)->SetActive(true);
}

// The target must be above 0, since the score is divided by it. From 0 to a finish at 700, a score
// of 2 out of 5 leads to 280. On reaching the target the zeppelin flies 450 further, out of the
// lane.
void LevelRaceEventPlayerUIItem::AnimateTo(int target) {
  const float way = FinishX() - zeppelinStartPosX;
  const bool hasFinished = Score == target;
  float x = zeppelinStartPosX + way * std::clamp(static_cast<float>(Score) / static_cast<float>(target), 0.0f, 1.0f);
  if (hasFinished) x += FlightBeyondFinish;
  moveTween.Kill();
  // The time depends on the distance still to fly: 280 of 700 at a speed of 0.5 lanes per second
  // takes 0.8 seconds. The last flight takes half its time.
  const float seconds = std::abs(x - zeppelin->GetRect().AnchoredX()) / way / zeppelinSpeed;
  moveTween = Engine::Tweens::AnchorX(zeppelin->GetRect(), x, hasFinished ? seconds / 2 : seconds)
                  .SetEase(Engine::Ease::InOutSine);
}

void LevelRaceEventPlayerUIItem::AnimateClaimButton() {
  claimButtonRT->SetActive(true);
  _claimTween.Kill();
  // The slide plays once until ResetItem; a later call puts the button straight at its target.
  if (std::exchange(_isClaimButtonAnimationPlayed, true))
    return claimButtonRT->GetRect().SetAnchoredX(claimButtonTargetAnchoredPosX);
  // The further the zeppelin still has to fly, the later the button follows. On the narrowest
  // canvas, with the start at 0, the finish at 600 and the zeppelin there, 450 are left, and a
  // speed of 0.5 gives a delay of 0.525 seconds.
  const float left = std::abs(zeppelinFinishPosX + FlightBeyondFinish - zeppelin->GetRect().AnchoredX());
  _claimTween = Engine::Tweens::AnchorX(claimButtonRT->GetRect(), claimButtonTargetAnchoredPosX, 0.4f)
                    .SetEase(Engine::Ease::OutBack)
                    .SetDelay(left * 0.35f / (zeppelinSpeed * std::abs(FinishX() - zeppelinStartPosX)));
}

void LevelRaceEventPlayerUIItem::ResetItem() {
  ARacePlayerUIItem::ResetItem();
  // Stopped before the button is moved back, or the tween would pull it to its target again.
  _claimTween.Kill();
  _isClaimButtonAnimationPlayed = false;
  claimButtonRT->GetRect().SetAnchoredX(claimButtonInitialAnchoredPosX);
  claimButtonRT->SetActive(false);
  for (const Ref<Object>& chest : claimButtonChests) chest->SetActive(false);
  zeppelin->GetRect().SetAnchoredX(zeppelinStartPosX);
}
