// Pieces that leave their column: through teleports, and birds that have come down.
#include "board/effects/MissionElementInGameAnimController.h"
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

bool CanTravel(const Piece* piece) {
  return piece && (piece->PieceState == PieceState::Stationary || piece->PieceState == PieceState::Moving) &&
         BoardManager::Instance()->BoardState != BoardState::Shuffle;
}

bool StandsExactlyAt(const Piece& piece, const BoardCell& cell) {
  const Vec2 apart =
      Vec2(piece.GetTransform().LocalPosition()) - Vec2(BoardUtils::GetWorldPositionFromLocation(cell.Location()));
  return Dot(apart, apart) < 1e-10f;
}

}  // namespace

bool BoardCell::IsNavigationOutPoint() const {
  return _navigationItem && _navigationItem->NavigationMeta && !_navigationItem->NavigationMeta->isNavigationInPoint;
}

void BoardCell::CheckForTeleportingOutPoint() {
  const int pairId = GetNavigationPairId();
  ::Piece* piece = Piece();
  if (!IsInitiated || pairId == -1 || IsNavigationOutPoint() || !CanTravel(piece) || !StandsExactlyAt(*piece, *this))
    return;
  if (BoardCell* exit = BoardManager::Instance()->FindAndGetAnyNavigationBoardCellSuitableOutPointWithId(pairId))
    piece->TeleportToBoardCell(*exit);
}

void BoardCell::CheckForTeleportOutOnFreeBoardCell() {
  if (OccupiedCount == 0 && IsNavigationOutPoint() && GetNavigationPairId() != -1)
    Signals::Get<BoardCellIsFreeForNavigation>().Dispatch(this);
}

void BoardCell::HandleBoardCellIsFreeForNavigation(BoardCell& freedBoardCell) {
  ::Piece* piece = Piece();
  if (GetNavigationPairId() == freedBoardCell.GetNavigationPairId() && !IsNavigationOutPoint() && CanTravel(piece) &&
      BoardManager::Instance()->CanTeleportPiece(*piece))
    piece->TeleportToBoardCell(freedBoardCell);
}

bool BoardCell::HasMovementPieceTarget() const {
  const ::Piece* piece = Piece();
  return piece && piece->PieceState != PieceState::InPool && piece->PieceMeta() &&
         piece->PieceMeta()->acceptableDamageType == DamageType::None;
}

bool BoardCell::HasMissionObjectAtBottomPlacement() const {
  return !_isCheckedBottomPlacement && HasMovementPieceTarget() &&
         BoardManager::Instance()->IsBoardAtLowestPlace(*this) &&
         (GetNavigationPairId() == -1 || IsNavigationOutPoint());
}

void BoardCell::CheckForMissionObjectBottomPlacement() {
  if (!HasMissionObjectAtBottomPlacement()) return;
  _isCheckedBottomPlacement = true;
  ::Piece& piece = *Piece();
  const bool isBig = piece.IsBigItem();
  AudioManager::Play(isBig ? Game::Audio::AudioEnum::BigBIrdSaved : Game::Audio::AudioEnum::LittleBirdSaved);
  BoardManager::Instance()->IncreaseNumberOfWaitingMissionPieceAtBottom();
  piece.PlayEscapeAnimation({});

  const auto& constants = ConstantsManager::UIAnimationConstants();
  const float delay =
      isBig ? constants.largeBirdPlayEscapeActionCompleteCallDelay : constants.birdPlayEscapeActionCompleteCallDelay;
  Game::Common::Utils::DelayedCall(delay * constants.birdEscapeAnimationSpeedMultiplier,
                                   Action<>(this,
                                            [this, escaping = Ref<::Piece>(piece)] {
                                              if (Cell == escaping.Get()) FinishEscape(*escaping);
                                              BoardManager::Instance()->DecreaseNumberOfWaitingMissionPieceAtBottom();
                                              BoardManager::Instance()->Shift();
                                            }),
                                   LevelManager::LevelUniqueId);
}

// Its picture flies to the mission, and it leaves the board.
void BoardCell::FinishEscape(::Piece& piece) {
  const auto& constants = ConstantsManager::UIAnimationConstants();
  const bool isBig = piece.IsBigItem();
  auto& flight = PoolManager::Get<MissionElementInGameAnimController>();
  flight.PlayAnimation(piece.GetVisualSpriteTransform(), piece.ItemId(), Location().x,
                       isBig ? constants.largeBirdMissionElementOffSet : constants.eggCrushMissionElementOffset, isBig,
                       constants.largeBirdCustomScale, true, 0,
                       Action<>(&flight, [&flight] { PoolManager::ReturnToPool(flight); }));
  Signals::Get<ItemExploded>().Dispatch(piece.ItemId(), -1, DamageType::None,
                                        BoardUtils::GetWorldPositionFromLocation(Location()));
  piece.HideVisual();
  piece.SetHealth(0, false);
  if (piece.CurrentBoardCell) piece.CurrentBoardCell->FreeBoardCell(true);
}
