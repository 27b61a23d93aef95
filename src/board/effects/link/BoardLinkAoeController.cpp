/*
 * Keeps the pieces next to the link's last piece leaning, and lets go of those the link has moved
 * away from. Each change of the link stack yields a new set of neighbours, which is compared with
 * the stored one; FinishLink releases whatever is left in the store. A new level also runs
 * FinishLink, so no piece is carried over.
 */
#include "board/effects/link/BoardLinkAoeController.h"

#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardSettings.h"
#include "board/pieces/Piece.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/utils/Lists.h"

void BoardLinkAoeController::Initialize() {
  Signals::Get<LinkStackChanged>().AddListener(this, &BoardLinkAoeController::OnLinkStackChanged);
  Signals::Get<LevelCreated>().AddListener(this, &BoardLinkAoeController::FinishLink);
}

bool BoardLinkAoeController::IsAnySpecialPieceExistsInGivenList(const std::vector<Ref<Piece>>& pieces) {
  return std::any_of(pieces.begin(), pieces.end(), [](const Ref<Piece>& piece) { return piece && piece->IsSpecial; });
}

// Keeps just neighbours with a stationary piece. The first setting limits them to the centre's
// type and takes precedence; the second drops that type; with neither, all stationary ones stay.
BoardCells BoardLinkAoeController::GetCandidateAoeNeighbours(const BoardCell& centerBoardCell) {
  const Piece* center = centerBoardCell.Piece();
  const PieceType type = center ? center->GetPieceType() : PieceType::None;
  BoardCells found = BoardUtils::GetNeighbours(centerBoardCell);
  std::erase_if(found, [type](const Ref<BoardCell>& cell) {
    const Piece* piece = cell->Piece();
    if (!piece || piece->PieceState != PieceState::Stationary) return true;
    if (BoardSettings::LinkAoeOnlyLinkableActive) return piece->GetPieceType() != type;
    return BoardSettings::LinkAoeExceptLinkableActive && piece->GetPieceType() == type;
  });
  return found;
}

void BoardLinkAoeController::OnLinkStackChanged(const std::vector<Ref<Piece>>& linkStack, bool isSuperPowerSelected) {
  if (!RemoteConfigs::LinkAoeActive || isSuperPowerSelected || IsAnySpecialPieceExistsInGivenList(linkStack)) return;
  std::vector<Ref<Piece>> leaning;
  // An empty stack leaves the new set empty, so all leaning pieces are released below.
  if (!linkStack.empty() && linkStack.back()->CurrentBoardCell)
    for (const auto& cell : GetCandidateAoeNeighbours(*linkStack.back()->CurrentBoardCell))
      leaning.emplace_back(cell->Piece());
  // Takes pieces that go on leaning out of the old list, so FinishLink releases just the others.
  // From A, B, C to B, C, D it releases A; then B, C and D all lean away from the new end.
  Game::Common::RemoveRangeIfExists(_leaningPieces, leaning);
  FinishLink();
  for (const auto& piece : leaning) piece->MakeAoeMoveForPieceAroundPiece(*linkStack.back());
  _leaningPieces = std::move(leaning);
}

void BoardLinkAoeController::FinishLink() {
  for (const auto& piece : _leaningPieces)
    if (piece) piece->ReleaseAoeMove();
  _leaningPieces.clear();
}
