/*
 * Turns the pointer position of one frame into changes of the shared LinkStack. CheckAndAddToLink
 * first deals with completed missions and super power targets, then hands the world point to
 * CheckAndManagePiecesInRangeRecursive, which begins, extends or shortens the link and lets
 * GoTowards bridge skipped cells. These methods can call each other, so one frame may add or
 * remove several pieces. The tutorial hand takes a separate path that only adds. Initialize has to
 * run before the first link, because the preview of the special piece follows the signal it
 * subscribes to.
 */
#include "board/link/BoardLinkController.h"

#include "board/grid/LinkDirections.h"
#include "board/items/PieceMeta.h"
#include "board/items/Shield.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "engine/draw/Camera.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/Constants.h"
#include "foundation/managers/InputHandler.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/haptics/HapticManager.h"
#include "guidance/tutorials/TutorialManager.h"

using Brivanta::Utility::GenericUtilities::InputHandler;
using Game::Common::Constants::BoardCellSize;

// Follows the pointer; BoardLinkStack.cpp maintains the link itself.

namespace {

constexpr float MaxPointerDistanceInCells = 2.96f;  // cell diagonals from the end of the link to the finger
constexpr float MinSkipDistance = 1;                // at this distance the finger has left the last piece

// Without a tutorial every cell passes; otherwise the tutorial decides by the location of the
// cell.
bool Allows(const BoardCell& boardCell) {
  return !TutorialManager::IsRunning() ||
         TutorialManager::Instance()->IsLinkingCorrectForForcedTutorial(boardCell.Location());
}

Vec2 PlaceOf(const Piece& piece) { return piece.GetTransform().Position(); }

}  // namespace

void BoardLinkController::Initialize() {
  Signals::Get<LinkStackChanged>().AddListener(this, &BoardLinkController::OnLinkStackChanged);
}

void BoardLinkController::CheckAndAddToLink(const Engine::Camera& camera, BoardState boardState,
                                            SuperPowerType selectedSuperPower, bool isDebug,
                                            std::optional<Vec2> customMousePosition) {
  // The missions can complete while the finger is still down, so this comes before any other
  // input. CancelLink gets false and does not shift the board; the stabilization check takes that
  // place.
  if (LevelManager::Instance()->CurrentLevel()->IsAllMissionsCompleted()) {
    _board.CancelLink(false);
    // The link may have been the only thing that kept the board from settling.
    return _board.CheckForAllColumnsStabilization();
  }
  const bool isSuperPower = boardState == BoardState::SuperPowerSelected;
  // A super power takes one target. Once a piece or a cell is held, further frames with the finger
  // down must not replace it.
  if (isSuperPower && CanTakeInputOnSuperPowerSelection()) return;

  // A debug call without a position falls back to the zero vector, not to the real pointer.
  const Vec2 screen = isDebug ? customMousePosition.value_or(Vec2()) : Vec2(InputHandler::GetMousePosition());
  const Vec2 point = camera.ScreenToWorld(screen);
  const auto mode = LinkStack.empty() ? LinkCheckCoverageMode::Normal : LinkCheckCoverageMode::ForLinking;
  if (BoardCell* cell = BoardUtils::TryGetBoardCellFromWorldPosition(point, false, mode)) {
    // Over an unlinkable cell the frame ends here, so the link neither grows nor is tested for
    // distance.
    if (!cell->IsBoardCellLinkable) return;
    if (isSuperPower) return SelectSuperPowerTarget(*cell, selectedSuperPower);
  }
  if (isSuperPower) return;
  CheckAndManagePiecesInRangeRecursive(point);
  // The call above may have emptied the link, and IsTooFarFromLink reads its last piece, so
  // emptiness is tested again.
  if (!LinkStack.empty() && !RemoteConfigs::IsLinkCancelOnReturnToFirstActive && IsTooFarFromLink(point))
    _board.Finish.AbandonLink();
}

bool BoardLinkController::IsTooFarFromLink(Vec2 point) const {
  const Piece& end = *LinkStack.back();
  // Leaving the board ends the link, except when the outer cell setting is on and the last piece
  // lies in an outer cell. Such a link still has the distance limit below.
  const bool isOffBoard = !BoardUtils::IsMousePositionOnBoardWithOffset(point, false);
  if (isOffBoard &&
      !(RemoteConfigs::IsLinkCancelOnlyForOuterCells && BoardUtils::IsLocationOuterBoardCellLocation(end.Location)))
    return true;
  // The limit scales with the cell: for cells of 1 by 1 it is 2.96 times the diagonal of 1.41,
  // about 4.19 units from the last piece.
  if (Engine::Distance(point, PlaceOf(end)) > Engine::Length(BoardCellSize * MaxPointerDistanceInCells)) return true;
  // A link of special pieces that once had two or more and has shrunk to one is given up, not kept
  // as a tap on that piece.
  return LinkStack.size() == 1 && _isSpecialPieceLinkEverExceededOne && end.IsSpecial &&
         RemoteConfigs::AreSpecialPiecesLinkable;
}

void BoardLinkController::SelectSuperPowerTarget(BoardCell& boardCell, SuperPowerType selectedSuperPower) {
  if (!boardCell.IsActive() || !Allows(boardCell)) return;
  Piece* piece = boardCell.Piece();
  // Empty cells, cells with an occupied count other than 1 and unbreakable pieces cannot give a
  // piece as target. The cell itself is stored instead, but only for powers up to ColumnBreaker in
  // the enum order.
  if (!piece || boardCell.OccupiedCount != 1 || !piece->PieceMeta()->isBreakable) {
    if (selectedSuperPower > SuperPowerType::ColumnBreaker || IsNonPieceBoardCellSelectedForSuperPower) return;
    GetSelectedNonPieceBoardCellForSuperPower = boardCell;
    IsNonPieceBoardCellSelectedForSuperPower = true;
    return;
  }
  if (selectedSuperPower == SuperPowerType::TileBreaker &&
      !LiesWithin(DamageType::SuperPowerTileBreaker, piece->PieceMeta()->acceptableDamageType))
    return;
  if (piece->IsBasic) piece->ChangeSelectedState(true, true, false);
  // The piece goes into LinkStack directly, without the pulse and the length flags of
  // AddPieceToLinkStack. The true in the dispatch tells listeners that this is a super power
  // selection.
  LinkStack.emplace_back(piece);
  Signals::Get<LinkStackChanged>().Dispatch(LinkStack, true);
  if (!_board.IsVirtualTutorialLinkPlaying) HapticManager::PlayEmphasisHaptic(0.1936f, 0.5f, 1, 0);
  if (TutorialManager::IsRunning()) TutorialManager::Instance()->ChangeForcedTutorialLocationCurrentIndex(1);
  piece->UpdatePieceState(PieceState::Linking);
}

void BoardLinkController::CheckAndManagePiecesInRangeRecursive(Vec2 point) {
  using enum LinkCheckCoverageMode;
  const auto look = [point](LinkCheckCoverageMode mode) {
    return BoardUtils::TryGetBoardCellFromWorldPosition(point, false, mode);
  };
  const std::size_t count = LinkStack.size();
  BoardCell* cell = look(count > 0 ? ForLinking : Normal);
  if (cell && !cell->IsBoardCellLinkable) return;
  if (count == 0) {
    if (cell) Begin(*cell);
    return;
  }

  if (const Piece* piece = cell ? cell->Piece() : nullptr) {
    // Take four pieces in a square: the fourth touches the first, and without this return a finger
    // passing over the first would cut the link from four pieces to one.
    const bool isFirst = LinkStack.front() == piece;
    // A link that curls back next to its first piece is not undone when the finger passes over that piece.
    if (!RemoteConfigs::IsLinkCancelOnReturnToFirstActive && isFirst && count >= 4 &&
        BoardUtils::AreBoardCellsNeighbour(*piece, *LinkStack.back()))
      return;
    if (Game::Common::Contains(LinkStack, piece)) {
      // Removing uses its own coverage, so the second look can give a different cell or none. With
      // none, nothing is removed here, but GoTowards still runs.
      cell = look(isFirst ? ForUnLinkingFirstPiece : ForUnLinking);
      if (RemoteConfigs::IsUnlinkRadiusAmplified && count >= 2 && LinkStack[count - 2] == piece) return;
      if (RemoteConfigs::IsLinkCancelOnReturnToFirstActive && count >= 2 && cell && cell->Piece() &&
          LinkStack.front() == cell->Piece())
        return _board.Finish.AbandonLink();
    }
  }
  if (cell && cell->Piece() && LinkStack.back() != cell->Piece())
    CheckForBoardCellForPossibleLinkOrUnLink(*cell, point);
  // The call above can abandon the link, and GoTowards needs a last piece.
  if (!LinkStack.empty()) GoTowards(point, cell);
}

// The finger has skipped cells since the last frame, so the link continues to the neighbour in its direction.
void BoardLinkController::GoTowards(Vec2 point, const BoardCell* cellUnderPointer) {
  const Piece& end = *LinkStack.back();
  Vec2 way = point - PlaceOf(end);
  const float length = Engine::Length(way);
  // A finger exactly on the piece has no direction. The test against MinSkipDistance then refuses
  // the step anyway.
  if (length <= 0.00001f) way = {};
  // The direction is worked out with both weightings, and the first neighbour that has the type of
  // the last piece is taken. The cell under the pointer is left out because the caller has already
  // handled it.
  for (const bool isNegativeWeight : {false, true}) {
    const Direction direction = Game::Common::Utils::GetDirectionFromVector(way, isNegativeWeight);
    BoardCell* next = BoardUtils::TryGetBoardCellFromDirection(end.Location, direction);
    if (next && next != cellUnderPointer && next->Piece() && next->Piece()->GetPieceType() == end.GetPieceType() &&
        length >= MinSkipDistance)
      return CheckForBoardCellForPossibleLinkOrUnLink(*next, point);
  }
}

void BoardLinkController::CheckForBoardCellForPossibleLinkOrUnLink(BoardCell& boardCell, Vec2 point) {
  // A piece that is already in the link shortens it back to that piece; another piece is added if
  // the rules and the tutorial allow it. If neither applies, the return also ends the recursion.
  if (Game::Common::Contains(LinkStack, boardCell.Piece()))
    RemoveBoardCellPieceFromLink(boardCell);
  else if (CanAddBoardCellPieceToLink(boardCell) && Allows(boardCell))
    AddPieceToLinkStack(*boardCell.Piece());
  else
    return;
  if (!RemoteConfigs::IsRecursiveLinkActive || LinkStack.empty()) return;
  // Goes on only while the finger is over a cell other than the one just handled. With the finger
  // between cells there is nothing to catch up with.
  const BoardCell* under =
      BoardUtils::TryGetBoardCellFromWorldPosition(point, false, LinkCheckCoverageMode::ForUnLinking);
  if (under && under != &boardCell) CheckAndManagePiecesInRangeRecursive(point);
}

void BoardLinkController::Begin(BoardCell& boardCell) {
  if (boardCell.Piece() && CanAddBoardCellPieceToLink(boardCell)) {
    if (Allows(boardCell)) AddPieceToLinkStack(*boardCell.Piece());
  } else if (InputHandler::GetMouseButtonDown() && !TutorialManager::IsRunning()) {
    if (boardCell.HasAnyHidingShield())
      boardCell.GetShieldHighestPriority()->PlayNotLinkableAnimation(true);
    else if (boardCell.Cell)
      boardCell.Cell->PlayNotLinkableAnimation(true);
  }
}

void BoardLinkController::CheckAndAddToVirtualTutorialLink(Vec2 point) {
  BoardCell* cell = BoardUtils::TryGetBoardCellFromWorldPosition(point, false, LinkCheckCoverageMode::ForLinking);
  if (!cell || !cell->IsBoardCellLinkable || !cell->Piece()) return;
  // While the hand rests on the last piece there is nothing to add.
  if (LinkStack.empty() || LinkStack.back() != cell->Piece()) Engine::Guarded([&] { AddForTutorial(*cell); });
}

// Cells that the tutorial hand has skipped are added in the order that the tutorial expects.
void BoardLinkController::AddForTutorial(BoardCell& boardCell) {
  const TutorialManager& tutorials = *TutorialManager::Instance();
  const std::vector<Vec2Int> wanted = tutorials.TutorialCellLocations;
  const auto reached = std::find(wanted.begin(), wanted.end(), boardCell.Location());
  if (reached == wanted.end()) return;
  // Starts at the location the tutorial has reached. With index 1 and the hand on the location
  // with index 3, the locations 1, 2 and 3 are added in turn. If the hand is behind the index, the
  // loop does not run, so the link is not shortened.
  for (int i = tutorials.TutorialLocationCurrentIndex; i <= reached - wanted.begin(); ++i) {
    BoardCell* next = BoardUtils::TryGetBoardCellFromLocation(wanted.at(static_cast<std::size_t>(i)));
    if (next && next->Piece() && CanAddBoardCellPieceToLink(*next)) AddPieceToLinkStack(*next->Piece());
  }
}
