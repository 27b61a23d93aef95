// Hits the pieces of a finished link.
#include "analytics/TallymetricEventHelper.h"
#include "board/grid/BoardCell.h"
#include "board/grid/BoardSettings.h"
#include "board/grid/LinkRules.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/replay/ErrorReport.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/propeller/PropellerSpawnController.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "guidance/haptics/HapticManager.h"
#include "guidance/tutorials/TutorialManager.h"

// The state of one finished link. The last piece is kept separately, because it is hit after all the others.
struct LinkFinish::Record {
  // The other pieces are known only by their cells and locations. Cells and Locations leave this
  // last one out, so both are one shorter than the link.
  Ref<Piece> LastPiece;
  Ref<BoardCell> LastPieceBoardCell;
  PieceType LastPieceType = {};
  Vec3 LastPiecePosition;
  BoardCells Cells;
  std::vector<Vec2Int> Locations;
  // Started counts the hits that have begun and Hit those that have reported back. Both are
  // measured against Cells.size(), so the last piece is never counted.
  std::size_t Started = 0, Hit = 0;
  int TurnId = -1, DamageId = 0;
  PieceType SpecialPieceType = {};
  bool IsSpecial = false;  // the link ends in an existing special piece
  bool WillMakeSpecial = false;
};

namespace {

// Gives -1 when links make no special pieces. During a replay the limit comes from the error
// report, so the replayed links are judged as the recorded ones were.
int SmallestSpecialLink() {
  return ErrorReport::IsActiveTest ? ErrorReport::GetMinSpecialPieceCount()
                                   : BoardUtils::GetMinimumSpecialPieceRequirement();
}

}  // namespace

// Needs at least two pieces: without LinkInstantDestroy, the last piece is handled only once the
// hits of the pieces before it have reported back.
void LinkFinish::FinishLinkForMultiplePieces(int turnId, const Pieces& pieces) {
  SpendMove();
  FinishLinkPreLinkStackControl(pieces, true);
  if (!RemoteConfigs::LinkInstantDestroy)
    for (const auto& piece : pieces) piece->ActivateBeforeDamageAnimation();

  const auto link = std::make_shared<Record>();
  Piece& last = *pieces.back();
  const int count = static_cast<int>(pieces.size());
  TallymetricEventHelper::AddLink(count);
  link->LastPiece = last;
  link->LastPieceBoardCell = last.CurrentBoardCell;
  // Type and position are copied now because End announces them after the hits, when the piece may
  // have been destroyed or turned into a special one.
  link->LastPieceType = last.GetPieceType();
  link->LastPiecePosition = last.GetTransform().Position();
  link->TurnId = turnId;
  // All hits of this link share one new damage id, which is also the key under which NearbyDamage
  // stores the link's type.
  link->DamageId = ++Level::DamageID;
  link->IsSpecial = last.IsSpecial;
  // The -1 has to be tested separately, since any count is greater than -1 and every link would
  // otherwise make a special piece.
  if (!link->IsSpecial) link->WillMakeSpecial = SmallestSpecialLink() != -1 && count >= SmallestSpecialLink();
  // An error report records only the links that made a special piece.
  const int recorded = link->WillMakeSpecial ? ErrorReport::TakeGeneratedSpecialPieceId() : -1;
  link->SpecialPieceType = BoardUtils::GetSpecialPieceTypeForCurrentLinkCount(count, last, recorded, pieces);
  // Recorded now, since a later and shorter link may make its special piece before this one does.
  if (link->WillMakeSpecial) ErrorReport::AddGeneratedSpecialPieceId(link->SpecialPieceType);
  ErrorReport::EndChoice();
  // Stops before the last piece. A link of five pieces gives four cells, with indices 0 to 3.
  for (std::size_t i = 0; i + 1 < pieces.size(); ++i) {
    link->Cells.push_back(pieces[i]->CurrentBoardCell);
    link->Locations.push_back(pieces[i]->Location);
  }
  Reserve(*link);
  Schedule(link);
}

// The whole link is reserved first, so that none of it falls when the board shifts.
void LinkFinish::Reserve(const Record& link) {
  const int turnId = link.TurnId;
  link.LastPieceBoardCell->OccupyBoardCell(turnId);
  for (const auto& cell : link.Cells) cell->OccupyBoardCell(turnId);
  // A link that ends in an existing special piece reserves no neighbours and asks for no shift
  // here.
  if (link.IsSpecial) return;
  // The type must be set before BeginLink, which stores whatever type is the latest under the
  // damage id.
  _board.Nearby.ChangeLatestLinkNearbyDamageType(link.LastPieceType);
  _board.Nearby.BeginLink(link.DamageId);
  // Only the call for the last piece asks for a shift, so the board moves once, after every
  // neighbour has been reserved.
  for (const Vec2Int location : link.Locations)
    _board.Nearby.FindAndOccupyBoardCellsTakingNearbyDamage(location, turnId, false);
  _board.Nearby.FindAndOccupyBoardCellsTakingNearbyDamage(link.LastPieceBoardCell->Location(), turnId, true);
}

// Adds up the delays so that each gap is shorter than the one before, down to the end delay. With
// a start delay of 0.10, a decrease of 0.01 and an end delay of 0.05, the hits would begin at 0,
// 0.09, 0.17 and 0.24. With LinkInstantDestroy the delay stays 0.
void LinkFinish::Schedule(const Running& link) {
  float delay = 0;
  for (std::size_t i = 0; i < link->Cells.size(); ++i) {
    if (i > 0 && !RemoteConfigs::LinkInstantDestroy)
      delay += std::max(BoardSettings::PieceLinkDamageStartDelay -
                            BoardSettings::PieceLinkDamageDelayDecreaseAmount * static_cast<float>(i),
                        BoardSettings::PieceLinkDamageEndDelay);
    // Each callback holds its own pointer to the record, which keeps it alive until the last hit
    // has reported back.
    SpecialsUtils::CallLater(delay, this, [this, link, i] { HitNext(link, i); });
  }
  // A last piece that will become special is left out, because MakeSpecialPiece changes it instead
  // of destroying it.
  if (RemoteConfigs::LinkInstantDestroy && !link->WillMakeSpecial)
    SpecialsUtils::CallLater(delay, this, [this, link] { HitLastPiece(link); });
}

void LinkFinish::HitNext(const Running& link, std::size_t index) {
  ++link->Started;
  // Either every piece gives its own haptic, or the whole link gives a single one when its final
  // counted hit begins. Started is raised first, so with four cells the fourth call is the one
  // that matches.
  if (!RemoteConfigs::LinkInstantDestroy || link->IsSpecial)
    HapticManager::PlayEmphasisHaptic(0.2916f, 1, 1, 0);
  else if (link->Started == link->Cells.size() && link->LastPiece->CurrentHealth > 0)
    PlayLastPieceEffects(*link);
  BoardCell& cell = *link->Cells[index];
  cell.Hit(DamageType::Link, link->TurnId, link->DamageId, Action<bool>(&cell, [this, link] { OnPieceHit(link); }));
}

void LinkFinish::PlayLastPieceEffects(const Record& link) {
  link.LastPieceBoardCell->TakeDamageToShield(DamageType::Link, link.DamageId);
  if (link.LastPiece->PlayMissionElementAnim(true, 0))
    link.LastPiece->FinishPieceTypeChangeTween(PieceChangeAnimInterruptType::None);
  HapticManager::PlayEmphasisHaptic(0.2916f, 1, 1, 0);
  link.LastPiece->TryPlayDestroyAnimation();
  link.LastPiece->TryPlayDestroySound();
}

// Acts only on the report that completes the count: with four cells the first three return early.
// With LinkInstantDestroy and no special piece nothing is left to do, as Schedule has already
// arranged the last hit.
void LinkFinish::OnPieceHit(const Running& link) {
  if (++link->Hit != link->Cells.size()) return;
  if (link->WillMakeSpecial) {
    MakeSpecialPiece(*link);
    End(*link);
  } else if (!RemoteConfigs::LinkInstantDestroy) {
    HitLastPiece(link);
  }
}

void LinkFinish::HitLastPiece(const Running& link) {
  BoardCell& cell = *link->LastPieceBoardCell;
  cell.Hit(DamageType::Link, link->TurnId, link->DamageId, Action<bool>(&cell, [this, link] { End(*link); }));
}

void LinkFinish::MakeSpecialPiece(const Record& link) {
  // A last piece without health is not changed, but OnPieceHit still calls End, so the cells are
  // freed all the same.
  if (link.LastPiece->CurrentHealth <= 0) return;
  // With LinkInstantDestroy, PlayLastPieceEffects has already dealt this damage to the shield.
  if (!RemoteConfigs::LinkInstantDestroy) link.LastPieceBoardCell->TakeDamageToShield(DamageType::Link, link.DamageId);
  link.LastPiece->CreateSpecialPieceFromLink(link.SpecialPieceType, link.DamageId, link.TurnId);

  const Ref<TutorialManager>& tutorials = TutorialManager::Instance();
  const bool isKnownLater = link.SpecialPieceType == PieceType::Propeller && PropellerSpawnController::IsMeterUsed();
  if (!tutorials || !tutorials->ShouldTriggerForcedSpecialTutorial || isKnownLater) return;
  // Cleared before the request goes out, so that one tutorial is requested only once. The early
  // return above leaves the flag set for a later special piece.
  tutorials->SetTriggerForcedSpecialTutorial(false);
  Signals::Get<RequestSpecialForcedMechanicsTutorialSignal>().Dispatch(link.LastPiece);
}

// Frees what Reserve occupied for the link's own cells, under the same turn. The neighbours are
// not freed here: NearbyDamage releases each one after its hit.
void LinkFinish::End(const Record& link) {
  link.LastPieceBoardCell->FreeBoardCellForTurn(link.TurnId);
  for (const auto& cell : link.Cells) cell->FreeBoardCellForTurn(link.TurnId);
  // The count adds the last piece back, so five linked pieces report 5 although the list of
  // locations has four entries.
  Signals::Get<LinkFinishedWithBasicPieces>().Dispatch(static_cast<int>(link.LastPieceType), link.LastPiecePosition,
                                                       static_cast<int>(link.Cells.size()) + 1, link.Locations);
  // Has to follow the freeing, or the cells would still be held when the board shifts.
  _board.Shift();
}
