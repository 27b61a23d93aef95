/*
 * Shows during a link which pieces can still be reached and how long the link has become. The
 * first basic piece triggers a search for its connected group, which is kept in
 * _linkableBoardCells and decides about hints, dark background and faded icons. Every change of
 * the link also updates the line and, if configured, scales the effects with the length.
 * OnLinkFinished takes the fading, darkening and hints back and empties the group.
 */
#include "board/link/LinkHighlight.h"

#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardSettings.h"
#include "board/grid/LinkRules.h"
#include "board/hints/HintSystemRemoteSettings.h"
#include "board/level/LevelErrorPrefix.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "engine/base/Guard.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/enums/EnumExtensions.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/tutorials/TutorialManager.h"

using Game::Common::Contains;

bool LinkHighlight::CanMakeSpecial(std::size_t count) {
  // A requirement of -1 has to be excluded, because any count would pass the comparison. With a
  // requirement of 5, four pieces give false and five give true.
  const int requirement = BoardUtils::GetMinimumSpecialPieceRequirement();
  return requirement != -1 && static_cast<int>(count) >= requirement;
}

void LinkHighlight::OnLinkStackChanged(const std::vector<Ref<Piece>>& piecesOnStack, bool isSuperpowerSelection) {
  // The group depends on the first piece alone, so it is worked out at length one, not for each
  // added piece. A link that shrinks back to one piece works it out again.
  if (piecesOnStack.size() == 1 && piecesOnStack[0]->IsLinkable() && !piecesOnStack[0]->IsSpecial)
    CalculateLinkableBoardCells(true);
  _board.LinkLine.LinkStackChanged(piecesOnStack, isSuperpowerSelection);
  if (RemoteConfigs::LongLinkVfx && !isSuperpowerSelection) ApplyLongLinkVFX(piecesOnStack);
}

void LinkHighlight::CalculateLinkableBoardCells(bool isFromLinking) {
  Engine::Guarded([&] {  // an error in the visuals must not end the link
    if (TutorialManager::IsRunning()) return HintTutorialCells();
    if (BoardSettings::MaskTypeOnLink == MaskTypeOnLink::None || _board.IsLinkStackEmpty()) return;
    // Remembered before the list is cleared. A recalculation during the link requests new hints
    // only if the size differs: a group that had 6 cells and still has 6 sends nothing.
    const std::size_t before = _linkableBoardCells.size();
    _linkableBoardCells.clear();
    // The list is already empty here, so no group from an earlier link is left over.
    if (_board.BoardState == BoardState::SuperPowerSelected) return;
    const Ref<BoardCell> first = BoardLinkController::LinkStack.front()->CurrentBoardCell;
    if (!first) return;
    FindBasicLinkableBoardCells(*first, _linkableBoardCells);
    // The search can reach the first cell again through a neighbour, hence the check for
    // duplicates. A piece without matching neighbours would otherwise be missing from its own
    // group.
    Game::Common::AddIfNotExists(_linkableBoardCells, first);

    if (CanMakeSpecial(_linkableBoardCells.size()) && (isFromLinking || _linkableBoardCells.size() != before))
      Signals::Get<RequestUpdateHintForGivenBoardCells>().Dispatch(_linkableBoardCells, !isFromLinking,
                                                                   HintSystemRemoteSettings::SpecialHintsDuringLink);
    if (isFromLinking && BoardSettings::MaskTypeOnLink == MaskTypeOnLink::DarkBg && _board.backgroundManager)
      _board.backgroundManager->ChangeDarkeningState(true);
    FadeOutUnreachable();
  });
}

// Hints the cells the tutorial asks for, not the group of the first piece. LinkFinish takes these
// hints back.
void LinkHighlight::HintTutorialCells() const {
  if (_board.IsVirtualTutorialLinkPlaying || !HintSystemRemoteSettings::SpecialHintsDuringLink) return;
  const BoardCells& cells = TutorialManager::Instance()->TutorialCellBoardCells;
  if (CanMakeSpecial(cells.size())) Signals::Get<RequestUpdateHintForGivenBoardCells>().Dispatch(cells, false, true);
}

void LinkHighlight::FindBasicLinkableBoardCells(const BoardCell& controlBoardCell, BoardCells& otherBoardCells) {
  // A depth-first search over the eight directions. Cells already in the list are skipped, which
  // is what ends the recursion.
  for (const Direction direction : BoardUtils::Directions8D) {
    BoardCell* neighbour = BoardUtils::TryGetBoardCellFromDirection(controlBoardCell.Location(), direction);
    if (!neighbour || !controlBoardCell.IsMergeableForBasicPiece(*neighbour) || Contains(otherBoardCells, neighbour))
      continue;
    // Must be added before the recursive call, or two neighbours would keep visiting each other.
    otherBoardCells.emplace_back(neighbour);
    FindBasicLinkableBoardCells(*neighbour, otherBoardCells);
  }
}

void LinkHighlight::FadeOutUnreachable() const {
  for (const auto& cell : BoardUtils::AllBoardCells) {
    Piece* piece = cell->Piece();
    if (!piece || !cell->IsBoardCellLinkable || piece->PieceState == PieceState::Linking) continue;
    // The argument is false only for a linkable piece that is not special and lies outside the
    // group. Pieces of the link were skipped above and keep their look.
    if (piece->PieceMeta())
      piece->FadeOutIcon(!piece->IsLinkable() || piece->IsSpecial || Contains(_linkableBoardCells, cell));
    else
      Log::Error("{} CalculateLinkableBoardCells method has PieceMeta null ! PieceState : {}",
                 Game::Common::Utils::GetLevelInfoForErrorLogging(), Game::Enum::ToStringFast(piece->PieceState));
  }
}

void LinkHighlight::ApplyLongLinkVFX(const std::vector<Ref<Piece>>& piecesOnStack) {
  // Needed before the size is used: the size is unsigned, so 0 - 1 would wrap to a huge number,
  // and front() needs an element.
  if (piecesOnStack.empty()) return;
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  const float longest = static_cast<float>(std::max(constants.maxLinkSizeToApplyAnimChanges - 1, 1));
  // Runs from 0 for one piece to 1 for the configured length. With a maximum of 9, a link of 5
  // gives 4 / 8 = 0.5 and a link of 12 is held at 1. The lower bound of 1 above prevents a
  // division by zero.
  const float t = std::clamp(static_cast<float>(piecesOnStack.size() - 1) / longest, 0.0f, 1.0f);
  piecesOnStack.front()->SetPieceSelectedParticleSize(constants.pieceLinkedSelectedParticleStartSizeMultiplier.At(t));
  // All pieces get the new time scale, not only the last one, so their animations keep a common
  // speed as the link grows or shrinks.
  for (const auto& piece : piecesOnStack)
    piece->SetLinkSequenceTweenTimeScale(constants.pieceLinkedScaleTweenTimeScale.At(t));
  _board.LinkLine.UpdateLinkLineAnimations(constants.pieceLinkedLinkLineStartSizeY.At(t),
                                           constants.pieceLinkedDefaultParticleSizeMultiplier.At(t),
                                           constants.pieceLinkedDefaultParticleSpeedMultiplier.At(t));
}

void LinkHighlight::OnLinkFinished() {
  // In these two cases CalculateLinkableBoardCells fades and darkens nothing, so there is nothing
  // to take back.
  if (TutorialManager::IsRunning() || BoardSettings::MaskTypeOnLink == MaskTypeOnLink::None) return;
  if (BoardSettings::MaskTypeOnLink == MaskTypeOnLink::DarkBg && _board.backgroundManager)
    _board.backgroundManager->ChangeDarkeningState(false);
  // Includes cells above the board and holes, because pieces that spawn during a link start dimmed.
  for (const auto& column : _board.columnManagers)
    for (const auto& cell : column->BoardCells()) {
      Piece* piece = cell->Piece();
      if (!piece) continue;
      piece->FadeInIcon();
      if (HintSystemRemoteSettings::SpecialHintsDuringLink) piece->SetHintVisualStatus(false, true);
    }
  // The next link starts with an empty group, so its first size comparison is against 0.
  _linkableBoardCells.clear();
}
