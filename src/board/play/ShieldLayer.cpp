/*
 * Puts bubble and cloud shields on the cells handed in and tells the missions how many were added.
 * Bubbles pass over cells that already have a shield, while clouds go through a longer check that
 * may also cancel the player's link.
 */
#include "board/play/ShieldLayer.h"

#include "board/items/MetaManager.h"
#include "board/obstacles/Obstacle.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/utils/Lists.h"

namespace {

constexpr int HighestUsualOrder = 50;

// Sends nothing when the maker has no meta; a count of zero is still sent.
void TellMissions(const Shared<CellMeta>& maker, int shields) {
  if (maker) Signals::Get<LevelMissionUpdateCountRequest>().Dispatch(*maker, shields);
}

}  // namespace

void ShieldLayer::OnBubbleSpawnerExplodeFinished(Vec2Int, const std::vector<int>& damageIds, const BoardCells& cells) {
  int count = 0;
  for (const auto& cell : cells) {
    if (cell->IsShielded()) continue;
    cell->AddShieldToBoardCell(ShieldType::Bubble, damageIds, false);
    ++count;
  }
  TellMissions(MetaManager::TryGetCellMeta(static_cast<int>(PieceType::BubbleSpawnerPiece)), count);
}

void ShieldLayer::OnCloudMakerActionRequested(const std::vector<int>& damageIds, const BoardCells& neighbors,
                                              const BoardCells& makers) {
  int count = 0;
  for (const auto& cell : neighbors) {
    // Done before the check, so a neighbour that is refused a cloud becomes linkable too.
    cell->SetBoardCellLinkable(true);
    if (!CanTakeCloud(*cell, makers)) continue;
    cell->AddShieldToBoardCell(ShieldType::Cloud, damageIds, true);
    // An order of 51 is reset once the cloud is on, while 50 is left as it is.
    if (cell->Cell && cell->Cell->GetCellSortingOrder() > HighestUsualOrder) cell->Cell->ResetSortingOrder();
    ++count;
  }
  Signals::Get<RequestUpdateHint>().Dispatch();
  TellMissions(MetaManager::TryGetCellMeta(static_cast<int>(ObstacleType::CloudMaker)), count);
}

bool ShieldLayer::CanTakeCloud(BoardCell& cell, const BoardCells& makers) {
  if (!cell.IsActive() || cell.IsShielded() || cell.IsInComboFireAction || cell.IsComboCbExplodingBoardCell ||
      cell.IsTargetedFromColorBlaster() || cell.IsBoardCellHavingBubbleSpawned)
    return false;
  const bool isFirm =
      (cell.Obstacle() && !cell.Obstacle()->CellMeta()->isBreakable) || (cell.Cell && cell.Cell->IsBigItem());
  // A cell with an unbreakable obstacle or a big item takes a cloud only if it is itself one of
  // the makers.
  if (isFirm && !Game::Common::Contains(makers, &cell)) return false;
  const Piece* piece = cell.Piece();
  if (!piece || !piece->IsLinkable()) return true;
  // A cloud must not cover a piece that is still part of the player's link, so the whole link is
  // given up first.
  if (piece->PieceState == PieceState::Linking && _board.IsInBoardLinkControllerLinkStack(*piece))
    _board.CancelLink(true);
  // Cancelling the link may have let the piece fall.
  return !cell.Piece() || cell.Piece()->PieceState != PieceState::Merging;
}
