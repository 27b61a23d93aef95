// Rates a cell as a propeller target and counts the propellers that fly to it.
#include "board/grid/BoardCell.h"
#include "board/grid/BoardScans.h"
#include "board/items/ObstacleMeta.h"
#include "board/items/Shield.h"
#include "board/level/LevelManager.h"
#include "board/obstacles/Obstacle.h"
#include "board/pieces/Piece.h"
#include "board/specials/propeller/PropellerUtils.h"
#include "engine/data/EnumWords.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/PropellerAIConstants.h"
#include "foundation/utils/Lists.h"

// Works out the cells for an effect type once and keeps them until Init clears the map. A missing
// entry without isAdding is logged, yet it is still computed, so the caller gets a usable list.
const BoardCells& BoardCell::OtherCellsOfStrike(ProjectileEffectType projectileEffectType, bool isAdding) {
  auto& known = _projectileEffectTypeBoardCellListDictionary;
  if (const auto found = known.find(projectileEffectType); found != known.end()) return found->second;
  if (!isAdding) Log::Error("Dictionary must be filled before Targeting : {}", Engine::EnumName(projectileEffectType));
  return known
      .emplace(projectileEffectType,
               PropellerUtils::GetPropellerInDirectlyEffectedBoardCells(*this, projectileEffectType))
      .first->second;
}

// Each reservation needs one release with the same effect type, since the release counts down over
// the same lists that were counted up.
void BoardCell::SetTargetedFromPropeller(bool state, ProjectileEffectType projectileEffectType) {
  const auto count = [state](BoardCell& cell) {
    // The count decides whether a cell is still worth a target, so its rating has to be worked out
    // again.
    cell._targetedFromPropellerCount += state ? 1 : -1;
    cell.PriorityCalculationNeeded();
  };
  count(*this);
  const BoardCells& others = OtherCellsOfStrike(projectileEffectType, state);
  for (const auto& other : others) count(*other);

  // The item may be gone by the release, so the cells that it added are remembered.
  if (state) {
    // An entry is added even if no cell qualifies, so each release finds one to take off. Cells
    // already among the others are skipped, or one propeller would count twice there.
    BoardCells& added = _propellerReservationsOfBigItem.emplace_back();
    for (const auto& other : BigObstacleOtherBoardCells)
      if (Cell && !Game::Common::Contains(others, other) && Cell->CanTakeDamageOtherCellAtSameTime(other->Cell.Get()))
        added.push_back(other);
  }
  if (_propellerReservationsOfBigItem.empty()) return;
  for (const auto& other : _propellerReservationsOfBigItem.back()) count(*other);
  if (!state) _propellerReservationsOfBigItem.pop_back();
}

// Tells whether enough propellers are on their way to use the item up. With a health of 2 under a
// hiding shield, 2 + 1 = 3 are needed. The test for more than 0 matters at zero health, where 0 >=
// 0 would hold without any propeller.
bool BoardCell::IsTargetedFromPropeller() const {
  if (!Cell || (IsObstacle() && !Obstacle()->ObstacleMeta()->isBreakable)) return false;
  return _targetedFromPropellerCount > 0 &&
         _targetedFromPropellerCount >= Cell->CurrentHealth + (HasAnyHidingShield() ? 1 : 0);
}

// The rating is worked out only when it is asked for and something has changed since the last
// time.
int BoardCell::GetPriorityValue() {
  if (_isPriorityCalculationNeeded) ForcePriorityUpdateForInitialize();
  return BoardPriorityValue + PiecePriorityValue;
}

void BoardCell::ForcePriorityUpdateForInitialize() {
  UpdatePriorityValue();
  _isPriorityCalculationNeeded = false;
}

// Both values start at zero, and stay there for a cell that is inactive, empty or already targeted
// by enough propellers, so nothing carries over from an earlier rating.
void BoardCell::UpdatePriorityValue() {
  BoardPriorityValue = PiecePriorityValue = 0;
  if (!IsActive() || !Cell || IsTargetedFromPropeller()) return;
  const Level& level = *LevelManager::Instance()->CurrentLevel();
  const Game::Common::PropellerAIConstants& constants = ConstantsManager::PropellerAIConstants();
  const Vec2Int at = Location();
  const bool isHidden = HasAnyHidingShield();
  const ::Obstacle* obstacle = Obstacle();
  const ::Piece* piece = Piece();

  const bool obstacleCounts =
      !isHidden && obstacle && obstacle->CurrentHealth >= 1 && obstacle->ObstacleState != ObstacleState::Exploding;
  if (obstacleCounts) {
    BoardPriorityValue += obstacle->GetPropellerPriorityPoint(at.x, at.y);
    // Raises the value by the row, so of two equal obstacles the one at y = 5 beats the one at y =
    // 2 by 3 points.
    if (RemoteConfigs::AboveObstacleHasHigherPriority) BoardPriorityValue += at.y;
  }

  const bool pieceCounts = !isHidden && piece && piece->PieceState != PieceState::InPool &&
                           CanTakeDamage(DamageType::SpecialPiecePropeller, -1, false);
  if (pieceCounts) {
    PiecePriorityValue += piece->GetPropellerPriorityPoint(at.x, at.y);
    if (level.IsPieceInNotCompletedMission(piece->GetPieceType()) ||
        level.HasAnyItemWithMissionTarget(piece->GetPieceType()))
      PiecePriorityValue += constants.propellerPriorityTargetPiece;
  }

  // Runs for hidden items too, so a cloud gives its cell a value although the item beneath adds
  // none.
  if (const Shield* shield = GetShieldHighestPriority()) {
    const auto type = static_cast<ShieldType>(shield->ItemId());
    if (type == ShieldType::Cloud || (type == ShieldType::Bubble && piece && piece->IsFree()))
      BoardPriorityValue += shield->GetPropellerPriorityPoint(at.x, at.y);
  }

  // The bonus goes to the value that belongs to the item in the cell, and only if that item was
  // counted above.
  if (obstacleCounts || pieceCounts) {
    const int above = BoardUtils::HasColumnMovementTargetAndCellIsBelowOfIt(at);
    int& value = piece ? PiecePriorityValue : BoardPriorityValue;
    if (above == 1) value += constants.propellerPriorityMovementTarget;
    if (above == 2) value += constants.propellerPriorityLargeMovementTarget;
  }

  // Once all missions are complete a spawner may not attract propellers: 30 becomes 0, while -5
  // stays as it is.
  if (obstacle && obstacle->ObstacleMeta()->IsSpawner() && level.IsAllMissionsCompleted()) {
    BoardPriorityValue = std::min(BoardPriorityValue, 0);
    PiecePriorityValue = std::min(PiecePriorityValue, 0);
  }
}
