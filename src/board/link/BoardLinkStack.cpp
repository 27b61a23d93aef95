// Decides which pieces may join the link, and which special piece the link would make.
#include "board/grid/BoardSettings.h"
#include "board/grid/LinkRules.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/haptics/HapticManager.h"
#include "guidance/tutorials/TutorialManager.h"

namespace {

bool IsRainbow(const Piece& piece) { return piece.GetPieceType() == PieceType::RainbowBlaster; }

// Called with 1 for an added piece and -1 for a removed one, which keeps the tutorial index in
// step with the link. LinkFinish later compares that index with the number of tutorial cells.
void MoveTutorialOn(int by) {
  if (TutorialManager::IsRunning()) TutorialManager::Instance()->ChangeForcedTutorialLocationCurrentIndex(by);
}

}  // namespace

PieceType BoardLinkController::GetRocketToGenerateRandomInLink() { return BoardUtils::GetRandomRocketType(); }

bool BoardLinkController::CanAddBoardCellPieceToLink(const BoardCell& boardCell) const {
  // The cell must hold a piece; the callers test this first.
  const Piece& piece = *boardCell.Piece();
  // Falling or otherwise busy pieces are refused, while a piece in the link passes although its
  // state is Linking.
  if (piece.PieceState != PieceState::Stationary && !Game::Common::Contains(LinkStack, &piece)) return false;
  const bool mustWait = BoardSettings::BlockUserUntilBoardStabilized && !_board.AreAllColumnsStabilized;
  // While special pieces cannot be linked, one may still start a link as a tap, without the
  // CanBeAddedToLink test. If a hiding shield covers it, the ordinary rules below decide.
  if (!RemoteConfigs::AreSpecialPiecesLinkable && piece.IsSpecial && LinkStack.empty()) {
    if (mustWait && !BoardSettings::AllowSpecialPieceTapEvenWaitForStabilizationCondition) return false;
    if (!boardCell.HasAnyHidingShield()) return true;  // a tap on a special piece
  }
  if (mustWait || !boardCell.CanBeAddedToLink()) return false;
  return LinkStack.empty() || CanFollow(boardCell);
}

// A link has pieces of one kind. A rainbow blaster links with one piece of any colour, or with other special pieces.
bool BoardLinkController::CanFollow(const BoardCell& boardCell) const {
  // Needs a link that is not empty, because the last piece decides what may come next.
  const Piece &piece = *boardCell.Piece(), &end = *LinkStack.back();
  if (!end.CurrentBoardCell) return false;
  const auto isLinkable = [&] { return end.CurrentBoardCell->IsLinkable(boardCell); };
  if (!RemoteConfigs::RainbowBlasterIsActive) return isLinkable();

  const bool isNeighbour = end.CurrentBoardCell->CanLinkStep(boardCell);
  const bool hasRainbow =
      std::any_of(LinkStack.begin(), LinkStack.end(), [](const Ref<Piece>& linked) { return IsRainbow(*linked); });
  // Without a rainbow blaster in the link, one may follow a basic piece or coin only as the second
  // piece. Other cases go by the ordinary rule.
  if (!hasRainbow) return end.IsBasicOrCoin() && IsRainbow(piece) ? LinkStack.size() == 1 && isNeighbour : isLinkable();
  if (piece.IsBasicOrCoin()) return LinkStack.size() == 1 && isNeighbour;
  // From here the link has a rainbow blaster and the candidate is special. A link of one blue
  // piece and a rainbow blaster is complete: a second blue fails on the size above, a rocket fails
  // here. A rainbow blaster with a rocket can still take more special neighbours.
  const bool hasPlain =
      std::any_of(LinkStack.begin(), LinkStack.end(), [](const Ref<Piece>& linked) { return linked->IsBasicOrCoin(); });
  return !hasPlain && isNeighbour;
}

void BoardLinkController::AddPieceToLinkStack(Piece& piece) {
  piece.ChangeSelectedState(true, true, false);
  // Only the last piece pulses, so the old end has to stop before the new piece is appended and
  // becomes back().
  if (!LinkStack.empty()) LinkStack.back()->StopAddedToLinkAnim(false, PieceState::Linking, PulseInterval);
  piece.StartAddedToLinkAnim(PulseInterval);
  LinkStack.emplace_back(piece);
  // Set before the dispatch, so that listeners find the piece in its new state. LinkHighlight
  // leaves out pieces that are Linking when it fades.
  piece.UpdatePieceState(PieceState::Linking);
  Signals::Get<LinkStackChanged>().Dispatch(LinkStack, false);
  // The flags stay set when the link shrinks again, until Reset. They tell a link that has
  // returned to one piece from one that has just begun.
  if (LinkStack.size() >= 2)
    (piece.IsSpecial ? _isSpecialPieceLinkEverExceededOne : _isBasicPieceLinkEverExceededOne) = true;
  if (!_board.IsVirtualTutorialLinkPlaying) HapticManager::PlayEmphasisHaptic(0.1936f, 0.5f, 1, 0);
  MoveTutorialOn(1);
}

void BoardLinkController::RemoveBoardCellPieceFromLink(const BoardCell& boardCell) {
  // Takes pieces off the end until the given one is last: in a link A, B, C, D a finger on B
  // removes D and then C. Each removal is dispatched separately.
  const Ref<Piece> newEnd = boardCell.Piece();
  while (!LinkStack.empty() && LinkStack.back() != newEnd) RemoveLastPiece();
  if (LinkStack.empty()) return;
  newEnd->StartAddedToLinkAnim(PulseInterval);

  const bool wasLonger = newEnd->IsSpecial
                             ? _isSpecialPieceLinkEverExceededOne && RemoteConfigs::AreSpecialPiecesLinkable
                             : _isBasicPieceLinkEverExceededOne && newEnd->IsBasic;
  // Going back to the first piece gives up the whole link when this setting is on. AbandonLink
  // empties LinkStack, so callers must test it before they use the last piece.
  if (RemoteConfigs::IsLinkCancelOnReturnToFirstActive && LinkStack.size() == 1 && wasLonger)
    _board.Finish.AbandonLink();
}

void BoardLinkController::RemoveLastPiece() {
  // The copy is needed because pop_back destroys the element in the list.
  const Ref<Piece> piece = LinkStack.back();
  if (!_board.IsVirtualTutorialLinkPlaying) HapticManager::PlayEmphasisHaptic(0.1936f, 0.48f, 1, 0);
  piece->ChangeSelectedState(false, true, false);
  piece->UpdatePieceState(PieceState::Stationary);
  piece->StopAddedToLinkAnim(false, PieceState::Stationary, PulseInterval);
  LinkStack.pop_back();
  // Dispatched after pop_back, so listeners see the shortened link.
  Signals::Get<LinkStackChanged>().Dispatch(LinkStack, false);
  MoveTutorialOn(-1);
}

void BoardLinkController::OnLinkStackChanged(const Pieces&, bool isSuperpowerSelection) {
  // A super power target makes no special piece, so it leaves the preview alone.
  if (!isSuperpowerSelection &&
      (_board.BoardState == BoardState::UserControl || _board.BoardState == BoardState::Shifting))
    UpdateSpecialPieceTypeForCurrentLink();
}

void BoardLinkController::UpdateSpecialPieceTypeForCurrentLink() {
  const int count = static_cast<int>(LinkStack.size());
  const PieceType special = BoardUtils::GetSpecialPieceTypeForLinkLength(count);
  // Dispatches only when the type changes, so a link that grows within one reward step stays
  // quiet. The first piece is read only when there is a special type, so length zero has to give
  // None.
  if (special != _specialPieceTypeForCurrentLink)
    ChangePreview(special == PieceType::None ? PieceType::None : LinkStack.front()->GetPieceType(), special,
                  BoardUtils::CountReachedLinkRewards(count));
}

void BoardLinkController::ChangePreview(PieceType linked, PieceType special, int index) {
  // Stored before the dispatch, so the next comparison already uses the new value.
  _specialPieceTypeForCurrentLink = special;
  Signals::Get<SpecialPieceTypeChangedForCurrentLink>().Dispatch(linked, special, index);
}

void BoardLinkController::Reset() {
  // LinkStackChanged is not dispatched for this clearing. Listeners to the preview still get None
  // if a special piece was on show.
  LinkStack.clear();
  IsNonPieceBoardCellSelectedForSuperPower = false;
  GetSelectedNonPieceBoardCellForSuperPower = nullptr;
  _isSpecialPieceLinkEverExceededOne = _isBasicPieceLinkEverExceededOne = false;
  if (_specialPieceTypeForCurrentLink != PieceType::None) ChangePreview(PieceType::None, PieceType::None, 0);
}
