/*
 * Applies the rules of a barrier that covers its pivot cell and a line of cells beyond it.
 * Initialize finds the free line, places the obstacle in those cells and has the arm built. Each
 * accepted hit lowers the health and starts a retraction, and FinishRetraction releases the
 * outermost cell when the movement ends. Once no arm cell is left, LeaveBoard reports the barrier
 * as exploded and frees the pivot.
 */
#include "board/obstacles/RoadBlockObstacle.h"

#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardGeometry.h"
#include "board/level/LevelErrorPrefix.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/utils/Lists.h"

ENGINE_COMPONENT(RoadBlockObstacle);

void RoadBlockObstacle::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart,
                                   int customHealth) {
  Obstacle::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  if (!CurrentBoardCell) return;
  const auto* extra = dynamic_cast<const RoadBlockObstacleExtra*>(boardCell.BoardCellMeta->extra.get());
  // Only a level start reads the direction and length from the cell's meta; otherwise, or with
  // another kind of extra, the defaults apply.
  _roadBlockExtra = isOnLevelStart && extra ? *extra : RoadBlockObstacleExtra();
  _extraBoardCells = GetExtraCells(boardCell, _roadBlockExtra);
  const int length = static_cast<int>(_extraBoardCells.size());
  if (length < _roadBlockExtra.length)
    Log::Error("{} The road block at ({}, {}) has room for {} of its {} cells",
               Game::Common::Utils::GetLevelInfoForErrorLogging(), Location.x, Location.y, length,
               _roadBlockExtra.length);
  _roadBlockExtra.length = length;
  // Overrides the health set by the base class: 3 arm cells give health 4, so three hits bring it
  // down to 1.
  CurrentHealth = length + 1;
  // Must follow the search, which stops at occupied cells. The steps below need the final health
  // and length.
  for (const auto& cell : _extraBoardCells) cell->PlaceCell(*this);
  UpdateSize();
  InitRetractables();
  Orient();
}

// Stops at the edge of the board and at another item.
BoardCells RoadBlockObstacle::GetExtraCells(const BoardCell& mainCell, const RoadBlockObstacleExtra& extra) {
  // Returns the cells nearest first, without the pivot; FinishRetraction relies on this order. A
  // length of 4 with an item in the third cell gives 2 cells.
  const Vec2Int step = RoadBlockObstacleExtra::GetDirectionMultiplier(extra.direction);
  BoardCells cells;
  Vec2Int location = mainCell.Location();
  while (std::ssize(cells) < extra.length) {
    location = location + step;
    BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation(location);
    if (!cell || cell->Cell) break;
    cells.emplace_back(cell);
  }
  return cells;
}

// Columns read the size to find the first free row above the pivot; an arm that points down adds nothing to it.
void RoadBlockObstacle::UpdateSize() {
  // At health 4 an arm to the left or right gives 4 by 1, one to the top 1 by 4, and one that
  // points down 1 by 1.
  CustomSize = {IsHorizontal() ? CurrentHealth : 1, _roadBlockExtra.direction == Direction::Top ? CurrentHealth : 1};
}

bool RoadBlockObstacle::IsInExtraBoardCells(const BoardCell& cell) const {
  return CurrentBoardCell == &cell || Game::Common::Contains(_extraBoardCells, &cell);
}

bool RoadBlockObstacle::Covers(Vec2Int location) const {
  const BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation(location);
  return cell && IsInExtraBoardCells(*cell);
}

void RoadBlockObstacle::ResetItem() {
  Obstacle::ResetItem();
  // Killed rather than completed, so that no retraction releases cells after the reset.
  _retractSequence.Kill();
  _runningRetractions = 0;
  _extraBoardCells.clear();
  _shouldPlayRetractAnim = false;
  _retractableAnimDurationTimer = _retractSpriteChangeTimer = 0;
  _retractableSpriteIndex = 0;
  spineController->OnSentBackToPool();
}

void RoadBlockObstacle::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  // At health 1 the last retraction has already been started, so there is no arm cell left to
  // take.
  if (CurrentHealth <= 1) return itemDamageParams.OnComplete(false);
  // Counted before the previous retraction completes, so that the board cannot settle between the two.
  ++_runningRetractions;
  // Runs the pending FinishRetraction now, while the health still matches that hit. The count goes
  // from 1 to 2 and back to 1, so the state stays Exploding.
  _retractSequence.Complete();
  --CurrentHealth;
  UpdateObstacleState(::ObstacleState::Exploding);
  _retractSequence =
      StartRetraction().OnComplete(this, [this, itemDamageParams] { FinishRetraction(itemDamageParams); });
}

void RoadBlockObstacle::FinishRetraction(const ItemDamageParams& itemDamageParams) {
  UpdateSize();
  // Cleared first: an effect that still reserves the cell must find it empty.
  BoardCell& released = *_extraBoardCells.back();
  _extraBoardCells.pop_back();
  released.ClearCell();
  released.FreeBoardCellForTurn(itemDamageParams.TurnId);

  // The running count is not lowered on this path, so IsReactingToHit stays true and
  // RecoverFromMissedHit cannot make the dying barrier Stationary. ResetItem clears the count.
  if (_extraBoardCells.empty()) {
    BreakOffEnd();
    TryPlayDestroySound();
    return AfterDestroyAnimation({this, [this, itemDamageParams] { LeaveBoard(itemDamageParams); }});
  }
  // The nearest part has slid into the block; the end part is last in the list and stays until the
  // end.
  ReturnRetractableToPool(*_inUsedRetractables.front());
  itemDamageParams.OnComplete(false);
  if (--_runningRetractions == 0) UpdateObstacleState(::ObstacleState::Stationary);
  ShiftBoard();
}

void RoadBlockObstacle::LeaveBoard(const ItemDamageParams& itemDamageParams) {
  // Comes before the cell is freed, because it still reads the item id and position.
  DispatchItemExploded(itemDamageParams);
  itemDamageParams.OnComplete(false);
  // Set after OnComplete, so the hit completes at health 1 and the pivot is freed here by hand.
  CurrentHealth = 0;
  CurrentBoardCell->FreeBoardCell();
  ShiftBoard();
}

std::vector<Engine::Renderer*> RoadBlockObstacle::GetRenderersForTutorial() const {
  std::vector<Engine::Renderer*> renderers{spineController->GetSkeletonMeshRenderer()};
  for (const auto& part : _inUsedRetractables) renderers.push_back(part->GetRenderer());
  return renderers;
}
