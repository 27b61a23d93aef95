/*
 * Takes the finished or cancelled link out of the shared LinkStack and decides what becomes of it.
 * FinishLink sends it to the super power, the tutorial, a single tap, a combination of special
 * pieces or an ordinary link, and puts back a link that is too short. The cancelling methods
 * return the pieces to the board without spending a move. Each path first calls TakeLink, so the
 * later steps work on a copy while the link input is already reset.
 */
#include "board/link/LinkFinish.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/effects/particles/ParticleManager.h"
#include "board/grid/LinkRules.h"
#include "board/hints/HintSystemRemoteSettings.h"
#include "board/pieces/Piece.h"
#include "board/play/ApsStatus.h"
#include "board/play/BoardManager.h"
#include "board/replay/ErrorReport.h"
#include "board/specials/SpecialPieceManager.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/BoardSignals.h"
#include "guidance/haptics/HapticManager.h"
#include "guidance/tutorials/TutorialManager.h"

namespace {

using Pieces = LinkFinish::Pieces;

// The pulse is only ever on the last piece, so the others need no call.
void StopPulse(const Pieces& link, bool isLinkFinished) {
  if (!link.empty())
    link.back()->StopAddedToLinkAnim(isLinkFinished, PieceState::Stationary, BoardLinkController::PulseInterval);
}

// Makes the pieces stationary and unselected again, so that they can be linked anew. An empty list
// is allowed.
void PutBack(const Pieces& link, bool shouldResetSortingOrders) {
  for (const auto& piece : link) {
    piece->ChangeSelectedState(false, true, shouldResetSortingOrders);
    piece->UpdatePieceState(PieceState::Stationary);
  }
  StopPulse(link, false);
  ParticleManager::ForgetLink();
}

bool IsBlaster(const Ref<Piece>& piece) { return BoardUtils::IsAnyColorBlasterPieceType(piece->GetPieceType()); }

bool IsRainbowPair(const Pieces& link) {
  return RemoteConfigs::RainbowBlasterIsActive && link.size() == 2 &&
         (link[0]->GetPieceType() == PieceType::RainbowBlaster || link[1]->GetPieceType() == PieceType::RainbowBlaster);
}

}  // namespace

void LinkFinish::FinishLink() {
  // Read before TakeLink, because its Reset clears the selected cell.
  const Ref<BoardCell> target = _board.Link.GetSelectedNonPieceBoardCellForSuperPower;
  Pieces link = TakeLink();
  // When ApsStatus is active, its own list replaces the link, but TakeLink has still reset the
  // input.
  if (ApsStatus::isActive) link = ApsStatus::CurrentMoveLinkStack;
  // Also true for an empty link, since 0 equals 0; the branch below therefore tests for emptiness
  // as well.
  const bool areAllSpecial = BoardUtils::FindSpecialPieceCountInPieceList(link) == static_cast<int>(link.size());
  const bool isInTutorial = TutorialManager::IsRunning();
  ErrorReport::BeginMove(++_board.LinkCount);
  const int turnId = ++_turnId;

  // Comes before the tutorial and length checks, as a super power may have one target or only a
  // cell.
  if (_board.BoardState == BoardState::SuperPowerSelected)
    return _board.SuperPowers.FinishLinkForSuperPower(link, target, isInTutorial);
  if (isInTutorial) {
    if (link.empty()) return;
    // This can empty the list when the tutorial wanted something else. The rest then treats it as
    // too short, and no move is spent.
    ResetOrFinishLinkOnTutorial(link, false);
  }
  // Returns before the dispatch at the end, because the single piece path dispatches LinkFinished
  // itself.
  if (link.size() == 1) return FinishLinkForSinglePiece(turnId, link);

  // With a minimum of 3, two blue pieces are put back, but a blue piece with a rainbow blaster is
  // handled here before the minimum applies. The lower bound of 1 in the next test stops an empty
  // link if the configured minimum is 0.
  if ((areAllSpecial && !link.empty()) || IsRainbowPair(link)) {
    FinishLinkForMultipleSpecialPieces(turnId, link);
  } else if (static_cast<int>(link.size()) >= std::max(RemoteConfigs::MinAcceptedBasicPieceLinkCount, 1)) {
    FinishLinkForMultiplePieces(turnId, link);
  } else {  // too short: no move is spent
    PutBack(link, true);
    _board.Shift();
  }
  Signals::Get<LinkFinished>().Dispatch();
}

Pieces LinkFinish::TakeLink() {
  // Has to be a copy, since Reset clears the static list.
  Pieces link = BoardLinkController::LinkStack;
  _board.LinkAoe.FinishLink();
  _board.Link.Reset();
  return link;
}

// Removes the selected look at once. The caller decides what happens to the pieces.
void LinkFinish::FinishLinkPreLinkStackControl(const Pieces& link, bool isLinkFinished) {
  for (const auto& piece : link) piece->ChangeSelectedState(false, true, false);
  StopPulse(link, isLinkFinished);
}

void LinkFinish::SpendMove() {
  _board.End.DecreaseMoveCountByOne(true, DiffReason::gameplay, DiffReasonAction::made_link);
}

void LinkFinish::FinishLinkForSinglePiece(int turnId, const Pieces& link) {
  Piece& piece = *link.front();
  FinishLinkPreLinkStackControl(link, false);
  piece.UpdatePieceState(PieceState::Stationary);
  Signals::Get<LinkFinished>().Dispatch();
  // A lone basic piece is no link: it goes back, and no move is spent.
  if (!piece.IsSpecial) {
    PutBack(link, true);
    return _board.Shift();
  }

  // The move is spent before the activation. If Activate returns false, only the usage events are
  // left out.
  SpendMove();
  if (IsBlaster(link.front())) _board.ShouldWaitStabilizationAfterSpecialPieceAction = true;
  // Read beforehand, so that the event does not depend on what the activation does to the piece.
  const PieceType type = piece.GetPieceType();
  if (!SpecialPieceManager::Activate(piece, !RemoteConfigs::AreSpecialPiecesLinkable, true, turnId, -1)) return;
  if (type == PieceType::Propeller)
    TallymetricEventHelper::UsePlane();
  else
    TallymetricEventHelper::UsedSpecialPiece(type);
}

// Also handles a rainbow blaster that is linked with one basic piece.
void LinkFinish::FinishLinkForMultipleSpecialPieces(int turnId, const Pieces& link) {
  SpendMove();
  FinishLinkPreLinkStackControl(link, true);
  const auto propellers = std::count_if(
      link.begin(), link.end(), [](const Ref<Piece>& piece) { return piece->GetPieceType() == PieceType::Propeller; });
  // One propeller does not set the wait, but two do, and so does a single blaster.
  if (propellers > 1 || std::any_of(link.begin(), link.end(), IsBlaster))
    _board.ShouldWaitStabilizationAfterSpecialPieceAction = true;
  // The last piece is where the combination goes off, and the others are passed as its partners.
  // For a rocket, a propeller and a blaster in this order, the blaster is activated with the first
  // two in the list.
  SpecialPieceManager::ActivateWithSpecificList(*link.back(), Pieces(link.begin(), link.end() - 1), turnId);
}

void LinkFinish::AbandonLink() {
  if (TutorialManager::IsRunning())
    CancelLinkOnTutorial();
  else
    CancelLink(true);
}

void LinkFinish::CancelLink(bool shouldCallShift) {
  Pieces link = TakeLink();
  _board.IsTakingBoardInput = false;
  ResetLink(link, shouldCallShift);
}

void LinkFinish::ResetLink(Pieces& link, bool shouldCallShift) {
  // Pieces can have vanished or returned to the pool while they were linked. They go first,
  // because PutBack dereferences every entry.
  std::erase_if(link, [](const Ref<Piece>& piece) { return !piece || piece->IsInPool; });
  PutBack(link, true);
  if (!link.empty() && !_board.IsVirtualTutorialLinkPlaying) HapticManager::PlayEmphasisHaptic(0.1936f, 0.48f, 1, 0);
  link.clear();
  if (shouldCallShift) _board.Shift();
  Signals::Get<LinkFinished>().Dispatch();
}

void LinkFinish::CancelLinkOnTutorial() {
  Pieces link = TakeLink();
  _board.IsTakingBoardInput = false;
  if (!_board.IsVirtualTutorialLinkPlaying) HapticManager::PlayEmphasisHaptic(0.1936f, 0.48f, 1, 0);
  ResetOrFinishLinkOnTutorial(link, true);
}

// Undoes a link that the tutorial did not ask for, and empties the list.
void LinkFinish::ResetOrFinishLinkOnTutorial(Pieces& link, bool shouldUnlinkInstantly) {
  ResetHintVisualsForTutorial();
  TutorialManager& tutorials = *TutorialManager::Instance();
  // A cancel passes true, so a link with pieces is always undone. A lifted finger passes false,
  // and the link stays filled for FinishLink if the tutorial is a single tap or accepts it.
  if (link.empty() || !shouldUnlinkInstantly) {
    if (tutorials.IsSingleTapTutorial) return;
    if (CountsForTutorial()) return tutorials.LinkFinishedOnTutorial();
  }
  // The index counted the pieces that are now put back, so the tutorial starts again at its first
  // cell.
  tutorials.ResetTutorialLocationCurrentIndex();
  PutBack(link, false);
  link.clear();
  Signals::Get<LinkFinished>().Dispatch();
}

bool LinkFinish::CountsForTutorial() const {
  const TutorialManager& tutorials = *TutorialManager::Instance();
  const int reached = tutorials.TutorialLocationCurrentIndex;
  // A tutorial with three cells needs an index of 3. A dynamic combo check accepts any index, and
  // a requested combo accepts one tapped piece while special pieces cannot be linked.
  return reached == static_cast<int>(tutorials.TutorialCellLocations.size()) ||
         tutorials.IsActiveDynamicSpecialComboCheck ||
         (tutorials.IsAskingForCombo() && !RemoteConfigs::AreSpecialPiecesLinkable && reached == 1);
}

void LinkFinish::ResetHintVisualsForTutorial() {
  if (!HintSystemRemoteSettings::SpecialHintsDuringLink || _board.IsVirtualTutorialLinkPlaying) return;
  const BoardCells& cells = TutorialManager::Instance()->TutorialCellBoardCells;
  // Same conditions as for showing the hints in LinkHighlight::HintTutorialCells, so hints are
  // taken back only where they could have been shown.
  if (!LinkHighlight::CanMakeSpecial(cells.size())) return;
  for (const auto& cell : cells)
    if (Piece* piece = cell->Piece()) piece->SetHintVisualStatus(false, true);
}
