// Pieces that leave their column: through teleports, or as birds that have reached the bottom.
#include "board/effects/flights/MissionElementInGameAnimController.h"
#include "board/grid/BoardCell.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/NavigationItem.h"
#include "board/items/NavigationMeta.h"
#include "board/items/PieceMeta.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/BoardSignals.h"
#include "guidance/audio/AudioManager.h"

namespace {

// Compares squared distances, so 1e-10 allows an offset of less than 0.00001 units. The depth is
// dropped, as it only serves the drawing order.
bool StandsExactlyAt(const Piece& piece, const BoardCell& cell) {
  const Vec2 apart =
      Vec2(piece.GetTransform().LocalPosition()) - Vec2(BoardUtils::GetWorldPositionFromLocation(cell.Location()));
  return Dot(apart, apart) < 1e-10f;
}

}  // namespace

bool BoardCell::IsNavigationOutPoint() const {
  return _navigationItem && _navigationItem->NavigationMeta && !_navigationItem->NavigationMeta->isNavigationInPoint;
}

// A piece stays while an action reserves its cell; otherwise the action would hit a piece that has moved away.
::Piece* BoardCell::PieceThatCanEnterTeleport() const {
  // A pair id of -1 means that the cell has no teleport to enter.
  if (!IsInitiated || GetNavigationPairId() == -1 || IsNavigationOutPoint()) return nullptr;
  ::Piece* piece = Piece();
  // A large piece covers several cells, and only its pivot cell may send it off.
  if (!piece || OccupiedCount != 1 || !IsPivotCell()) return nullptr;
  const BoardManager& board = *BoardManager::Instance();
  return piece->IsFree() && board.BoardState != BoardState::Shuffle && board.CanTeleportPiece(*piece) ? piece : nullptr;
}

// The entrance side: a piece that has come to rest here looks for an exit with the same pair id.
// One that is still sliding into the cell is turned away and needs a later check.
void BoardCell::CheckForTeleportingOutPoint() {
  ::Piece* piece = PieceThatCanEnterTeleport();
  if (!piece || !StandsExactlyAt(*piece, *this)) return;
  const BoardManager& board = *BoardManager::Instance();
  if (BoardCell* exit = board.FindAndGetAnyNavigationBoardCellSuitableOutPointWithId(GetNavigationPairId()))
    piece->TeleportToBoardCell(*exit);
}

// The exit side: announces an empty exit, so that a piece waiting at an entrance for want of room
// can go through HandleBoardCellIsFreeForNavigation.
void BoardCell::CheckForTeleportOutOnFreeBoardCell() {
  if (OccupiedCount == 0 && IsNavigationOutPoint() && GetNavigationPairId() != -1)
    Signals::Get<BoardCellIsFreeForNavigation>().Dispatch(this);
}

// The freed exit has the matching id as well, but PieceThatCanEnterTeleport returns null for
// exits, so it never sends a piece to itself.
void BoardCell::HandleBoardCellIsFreeForNavigation(BoardCell& freedBoardCell) {
  if (GetNavigationPairId() != freedBoardCell.GetNavigationPairId()) return;
  if (::Piece* piece = PieceThatCanEnterTeleport()) piece->TeleportToBoardCell(freedBoardCell);
}

// A piece that accepts no damage type cannot be cleared by hits; it has to be brought down to the
// bottom.
bool BoardCell::HasMovementPieceTarget() const {
  const ::Piece* piece = Piece();
  return piece && piece->PieceState != PieceState::InPool && piece->PieceMeta() &&
         piece->PieceMeta()->acceptableDamageType == DamageType::None;
}

// At the lowest place a teleport entrance does not count, because the piece still travels on from
// there; a teleport exit does.
bool BoardCell::HasMissionObjectAtBottomPlacement() const {
  return !_isCheckedBottomPlacement && HasMovementPieceTarget() &&
         BoardManager::Instance()->IsBoardAtLowestPlace(*this) &&
         (GetNavigationPairId() == -1 || IsNavigationOutPoint());
}

void BoardCell::CheckForMissionObjectBottomPlacement() {
  if (!HasMissionObjectAtBottomPlacement()) return;
  // Set before the escape starts, so that repeated checks during the delay do not start it twice.
  _isCheckedBottomPlacement = true;
  ::Piece& piece = *Piece();
  const bool isBig = piece.IsBigItem();
  AudioManager::Play(isBig ? Game::Audio::AudioEnum::BigBIrdSaved : Game::Audio::AudioEnum::LittleBirdSaved);
  // Paired with the decrease in the delayed call below.
  BoardManager::Instance()->IncreaseNumberOfWaitingMissionPieceAtBottom();
  piece.PlayEscapeAnimation({});

  const auto& constants = ConstantsManager::UIAnimationConstants();
  const float delay =
      isBig ? constants.largeBirdPlayEscapeActionCompleteCallDelay : constants.birdPlayEscapeActionCompleteCallDelay;
  Game::Common::Utils::DelayedCall(delay * constants.birdEscapeAnimationSpeedMultiplier,
                                   Action<>(this,
                                            [this, escaping = Ref<::Piece>(piece)] {
                                              // The cell may hold another item by the time the
                                              // delay ends, and then the escape is not finished.
                                              // The waiting count is lowered and the board shifted
                                              // in either case, or the count would never get back
                                              // to where it was.
                                              if (Cell == escaping.Get()) FinishEscape(*escaping);
                                              BoardManager::Instance()->DecreaseNumberOfWaitingMissionPieceAtBottom();
                                              BoardManager::Instance()->Shift();
                                            }),
                                   LevelManager::LevelUniqueId);
}

// A copy of the bird flies to the mission, and the bird leaves the board.
void BoardCell::FinishEscape(::Piece& piece) {
  const auto& constants = ConstantsManager::UIAnimationConstants();
  const bool isBig = piece.IsBigItem();
  // The flight goes back to its pool through its own completion, independent of the bird, which is
  // released right here.
  auto& flight = PoolManager::Get<MissionElementInGameAnimController>();
  flight.PlayAnimation(piece.GetVisualSpriteTransform(), piece.ItemId(), Location().x,
                       isBig ? constants.largeBirdMissionElementOffSet : constants.eggCrushMissionElementOffset, isBig,
                       constants.largeBirdCustomScale, true, 0,
                       Action<>(&flight, [&flight] { PoolManager::ReturnToPool(flight); }));
  Signals::Get<ItemExploded>().Dispatch(piece.ItemId(), -1, DamageType::None,
                                        BoardUtils::GetWorldPositionFromLocation(Location()));
  piece.HideVisual();
  // At zero health HitItem passes over the bird, so an action that still holds the cell cannot
  // damage it.
  piece.SetHealth(0, false);
  // An action that reserves the cell keeps the hidden bird there; it must not be mistaken for a resting piece.
  if (OccupiedCount > 1) piece.UpdatePieceState(PieceState::Exploding);
  // The bird may have lost its cell already, so the pointer is tested before the cell is freed.
  if (piece.CurrentBoardCell) piece.CurrentBoardCell->FreeBoardCell(true);
}
