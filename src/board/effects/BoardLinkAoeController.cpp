/*
 * Makes the pieces next to the end of a link lean away, and lets them go when the end moves on.
 * Each change of the link compares the cells around the previous end, taken from the cached link,
 * with those around the new end. Cells in the first group alone are released, and the second group
 * is told to lean. FinishLink releases what is left and empties the cache, so the next link starts
 * without a previous end.
 */
#include "board/effects/BoardLinkAoeController.h"

#include "app/config/RemoteConfigs.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardSettings.h"
#include "board/pieces/Piece.h"
#include "foundation/extensions/Lists.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"

namespace {

void Release(const BoardCells& cells) {
  for (const auto& cell : cells)
    if (Piece* piece = cell ? cell->Piece() : nullptr) piece->ReleaseAoeMove();
}

}  // namespace

void BoardLinkAoeController::Initialize() {
  Signals::Get<LinkStackChanged>().AddListener(this, &BoardLinkAoeController::OnLinkStackChanged);
  Signals::Get<LevelCreated>().AddListener(this, &BoardLinkAoeController::OnLevelCreated);
}

void BoardLinkAoeController::OnLevelCreated() {
  if (RemoteConfigs::LinkAoeActive) _cachedLinkedStack.clear();
}

bool BoardLinkAoeController::IsAnySpecialPieceExistsInGivenList(const std::vector<Ref<Piece>>& pieces) {
  return std::any_of(pieces.begin(), pieces.end(), [](const Ref<Piece>& piece) { return piece && piece->IsSpecial; });
}

BoardCells BoardLinkAoeController::GetCandidateAoeNeighbours(const BoardCell& centerBoardCell) {
  const Piece* center = centerBoardCell.Piece();
  const PieceType type = center ? center->GetPieceType() : PieceType::None;
  BoardCells found = BoardUtils::GetNeighbours(centerBoardCell);
  // Cells without a stationary piece drop out first. If both settings are on,
  // LinkAoeOnlyLinkableActive wins, and pieces of the centre's type are the ones that stay.
  std::erase_if(found, [type](const Ref<BoardCell>& cell) {
    const Piece* piece = cell->Piece();
    if (!piece || piece->PieceState != PieceState::Stationary) return true;
    if (BoardSettings::LinkAoeOnlyLinkableActive) return piece->GetPieceType() != type;
    return BoardSettings::LinkAoeExceptLinkableActive && piece->GetPieceType() == type;
  });
  return found;
}

// With one piece in the cache, 0 gives the cells around it, and 1 gives an empty list because 1 <=
// 1.
BoardCells BoardLinkAoeController::AroundCached(std::size_t fromEnd) const {
  if (_cachedLinkedStack.size() <= fromEnd) return {};
  const Ref<Piece>& piece = _cachedLinkedStack[_cachedLinkedStack.size() - 1 - fromEnd];
  return piece && piece->CurrentBoardCell ? GetCandidateAoeNeighbours(*piece->CurrentBoardCell) : BoardCells();
}

void BoardLinkAoeController::OnLinkStackChanged(const std::vector<Ref<Piece>>& linkStack, bool isSuperPowerSelected) {
  if (!RemoteConfigs::LinkAoeActive || isSuperPowerSelected || IsAnySpecialPieceExistsInGivenList(linkStack)) return;
  BoardCells leant = AroundCached(0), leaning;
  if (!linkStack.empty() && linkStack.back()->CurrentBoardCell) {
    const Ref<BoardCell>& end = linkStack.back()->CurrentBoardCell;
    // The new end may have leant away from the previous one, so it is released as it joins the
    // link.
    Game::Common::AddIfNotExists(leant, end);
    leaning = GetCandidateAoeNeighbours(*end);
  }
  // A cell near both ends keeps leaning and just gets a new direction, without a release in
  // between.
  std::erase_if(leant, [&leaning](const Ref<BoardCell>& cell) { return Game::Common::Contains(leaning, cell); });
  Release(leant);
  // This is safe for an empty link, because leaning is then empty too. The candidates were
  // filtered to cells that hold a piece.
  for (const auto& cell : leaning) cell->Piece()->MakeAoeMoveForPieceAroundPiece(*linkStack.back());
  _cachedLinkedStack = linkStack;
}

void BoardLinkAoeController::FinishLink() {
  if (!RemoteConfigs::LinkAoeActive) return;
  if (!IsAnySpecialPieceExistsInGivenList(_cachedLinkedStack)) {
    Release(AroundCached(0));
    Release(AroundCached(1));
  }
  _cachedLinkedStack.clear();
}
